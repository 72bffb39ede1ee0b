/** Builds the pages. `buildPages` runs it when they are missing or older than their sources. */
import { build } from 'vite';
import { renewPages } from './build.mjs';

await renewPages(() => build({ logLevel: 'error' }));

/**
 * Every screen in the windows that people have, photographed and measured: `npm run windows` prints what falls short and
 * says where the pictures lie. `npm run windows -- war game` looks only at screens whose name has one of these words.
 */
import { buildPages } from './build.mjs';
import { installPackages } from './install.mjs';

installPackages();
buildPages();
const { register } = await import('tsx/esm/api');
register();
const { look } = await import('./windows/look.ts');
await look(process.argv.slice(2));

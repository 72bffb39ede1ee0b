// Threads start without the loader that reads TypeScript; this hands it to them.
import { register } from 'tsx/esm/api';

register();
await import('./campaign-thread.ts');

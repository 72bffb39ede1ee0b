// Threads start without the loader that reads TypeScript; this hands it to them. They are told which file to run.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
await import(workerData.file);

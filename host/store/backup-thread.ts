/** Makes one backup beside the event loop. */
import { parentPort, workerData } from 'node:worker_threads';
import { makeBackup } from './backup.ts';

parentPort!.postMessage(makeBackup((workerData as { folder: string }).folder));

/** Moves the log into the file whenever it is told to, so that the sockets need not wait for the disk. */
import Database from 'better-sqlite3';
import { parentPort, workerData } from 'node:worker_threads';

const db = new Database((workerData as { path: string }).path);

parentPort!.on('message', () => {
  let error: string | null = null;
  try {
    db.pragma('wal_checkpoint(PASSIVE)');
  } catch (failure) {
    error = String(failure);
  }
  parentPort!.postMessage(error);
});

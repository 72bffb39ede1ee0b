import { startServer } from './server.ts';
import { readRivalry, readSettings } from './settings.ts';

try {
  readRivalry(process.env);
  const settings = readSettings(process.env);
  const app = await startServer(settings).catch((error: NodeJS.ErrnoException) => {
    throw error.code === 'EADDRINUSE'
      ? new Error(
          `Port ${settings.port} is taken by another program. Choose another: PORT=${settings.port + 1} npm start`,
        )
      : error;
  });
  const { port } = app.server.address() as { port: number };
  console.log(`Tarrowen: http://localhost:${port} (Ctrl+C stops it; what was played is kept)`);

  // A fault outside of any request: one campaign or page may feel it, everybody else plays on.
  process.on('uncaughtException', (error) =>
    app.log.fatal({ error: error.stack ?? String(error) }, 'fault in the host'),
  );

  /** Whatever hangs, an operator who stops the host gets his machine back, ms. */
  const patience = 40_000;
  let stopping = false;
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.on(signal, async () => {
      if (stopping) return;
      stopping = true;
      setTimeout(() => {
        console.error('Stopped without waiting any longer; see the log for what was not stored.');
        process.exit(1);
      }, patience).unref();
      await app.close();
      process.exit(0);
    });
} catch (error) {
  // What the operator can mend is said in one sentence; a fault of the game shows where it happened.
  const plain = error instanceof Error && error.constructor === Error;
  console.error(plain ? error.message : error);
  process.exit(1);
}

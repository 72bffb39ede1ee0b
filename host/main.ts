import { startServer } from './server.ts';
import { readSettings } from './settings.ts';

const settings = readSettings(process.env);
try {
  const app = await startServer(settings);
  const { port } = app.server.address() as { port: number };
  console.log(`Tarrowen: http://localhost:${port}`);

  let stopping = false;
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.on(signal, async () => {
      if (stopping) return;
      stopping = true;
      await app.close();
      process.exit(0);
    });
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}

import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { buildMark } from './build-mark.ts';
import { startServer } from './server.ts';
import { readRivalry, readSettings, ROOT, type Settings } from './settings.ts';

/** Why nobody can be heard on a port, for the operator. */
function hindrance({ port, host }: Settings, code?: string): string | undefined {
  if (code === 'EADDRINUSE')
    return `Port ${port} is taken by another program. Choose another: PORT=${port + 1} npm start, or in PowerShell $env:PORT=${port + 1}; npm start`;
  if (code === 'EACCES')
    return `This user may not open port ${port}. Choose one from 1024 on, PORT=8080 npm start, and put a proxy in front.`;
  if (code === 'ENOTFOUND' || code === 'EADDRNOTAVAIL' || code === 'EAI_AGAIN')
    return `HOST is ${host}, which is no address of this machine.`;
  return undefined;
}

/** The commit that runs, or where the history is missing, the mark of its pages. */
function readVersion(): string | null {
  try {
    // By itself git reads no other user's folder, and above a copy without history it would find somebody else's.
    const words = [`--git-dir=${join(ROOT, '.git')}`, 'rev-parse', '--short', 'HEAD'];
    return execFileSync('git', words, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return buildMark;
  }
}

/** An offer that leads nowhere would only annoy players. */
function withdrawMissing(settings: Settings): void {
  const file = join(settings.data, 'android.apk');
  if (!settings.androidVersion || existsSync(file)) return;
  console.error(`ANDROID_VERSION is set, but there is no ${file}: players are offered no application.`);
  settings.androidVersion = undefined;
}

const time = (): string => new Date().toISOString();

// Whoever reads the output may leave, or have no room for it: that is no fault of the game.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {});

try {
  readRivalry(process.env);
  const settings = readSettings(process.env);
  withdrawMissing(settings);
  const app = await startServer(settings).catch((error: NodeJS.ErrnoException) => {
    const sentence = hindrance(settings, error.code);
    throw sentence ? new Error(sentence) : error;
  });
  // A fault outside of any request: one campaign or page may feel it, everybody else plays on.
  process.on('uncaughtException', (error) =>
    app.log.fatal({ error: error.stack ?? String(error) }, 'fault in the host'),
  );

  /** Whatever hangs, an operator who stops the host gets his machine back, ms. */
  const patience = 40_000;
  let stopping = false;
  // The last one comes when the terminal is closed.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.on(signal, async () => {
      if (stopping) return;
      stopping = true;
      setTimeout(() => {
        console.error('Stopped without waiting any longer; see the log for what was not stored.');
        process.exit(1);
      }, patience).unref();
      await app.close();
      console.log(`Stopped ${time()}`);
      // Node.js falls over a terminal that is gone when it wants to tidy it.
      if (signal === 'SIGHUP' && process.stdout.isTTY) process.kill(process.pid, 'SIGKILL');
      process.exit(0);
    });

  const { port } = app.server.address() as { port: number };
  // While it is developed, players' pages have an address of their own.
  if (!process.env.HOST_PORT)
    console.log(`Tarrowen: http://localhost:${port} (Ctrl+C stops it; what was played is kept)`);
  console.log(`Started ${time()}, version ${readVersion()}`);
} catch (error) {
  // What the operator can mend is said in one sentence; a fault of the game shows where it happened.
  const plain = error instanceof Error && error.constructor === Error;
  console.error(plain ? error.message : error);
  process.exit(1);
}

/** The game, from nothing: packages, pages, host. With --dev, pages follow every change and the host starts again. */
import { spawn } from 'node:child_process';
import { relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import { buildHost, buildPages, holdHost } from './build.mjs';
import { installPackages, ROOT } from './install.mjs';

// Whoever reads the output may leave while the game is being built.
process.stdout.on('error', () => {});

installPackages();

if (process.argv.includes('--dev')) await develop();
else {
  buildPages();
  const main = buildHost();
  holdHost(main);
  await import(pathToFileURL(main).href);
}

async function develop() {
  const port = Number(process.env.PORT || 8080);
  process.env.HOST_PORT = String(port + 1);
  const { createServer } = await import('vite');
  const server = await createServer({
    root: ROOT,
    server: { port, strictPort: true, host: process.env.HOST || 'localhost' },
  });
  await server.listen();
  server.printUrls();

  let host = startHost(port + 1);
  let pending;
  /** What follows once the host has left. Whatever is saved until then, the next one reads. */
  let next;
  const end = (then) => {
    const isLeaving = next !== undefined;
    if (next !== leave) next = then;
    if (isLeaving) return;
    const goOn = () => {
      const now = next;
      next = undefined;
      now();
    };
    if (host.exitCode !== null || host.signalCode !== null) return goOn();
    host.once('exit', goOn);
    host.kill('SIGTERM');
  };
  const leave = () => process.exit(0);
  const restart = () => {
    host = startHost(port + 1);
  };
  server.watcher.on('all', (_event, path) => {
    const file = relative(ROOT, path).replaceAll('\\', '/');
    // Screens are the page's business.
    if (!/^(host|shared|classic|front)\/.*\.ts$/.test(file)) return;
    if (/\/(phone|art)\/|(test|panel|renderer|page)\.ts$/.test(file)) return;
    clearTimeout(pending);
    pending = setTimeout(end, 200, restart);
  });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(leave));
}

function startHost(port) {
  return spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    cwd: ROOT,
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, PORT: String(port), HOST: '127.0.0.1' },
  });
}

/*
 * Starts a real development server on a free port and fetches files from it, to prove that stored
 * player data stays private while page sources are served.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { createServer } from 'vite';
import { afterEach, expect, it, vi } from 'vitest';
import { ROOT } from './install.mjs';

afterEach(() => vi.unstubAllEnvs());

it('the development server hands out what pages import, and nothing that players wrote', async () => {
  // Even among the packages, from which pages do import.
  const data = mkdtempSync(join(ROOT, 'node_modules/.stored [1] {a,b} é-'));
  writeFileSync(join(data, 'varrow.db'), 'private');
  // Set before the server is created, so that its configuration can already see the folder.
  vi.stubEnv('DATA_DIR', data);
  const server = await createServer({ root: ROOT, logLevel: 'silent', server: { port: 0, hmr: false, watch: null } });
  try {
    await server.listen();
    const address = server.resolvedUrls!.local[0]!;
    const stored = encodeURI(relative(ROOT, join(data, 'varrow.db')));
    // The stored file is asked for plainly and with three import queries, since each could take
    // another way through the server.
    const expected = {
      'front/app.ts': 200,
      'package.json': 403,
      ...Object.fromEntries(['', '?raw', '?url', '?import&raw'].map((how) => [stored + how, 403])),
    };
    // The path stands in the compared pair so that a failure names it.
    for (const [path, status] of Object.entries(expected))
      expect([path, (await fetch(address + path)).status]).toEqual([path, status]);
  } finally {
    await server.close();
    rmSync(data, { recursive: true });
  }
});

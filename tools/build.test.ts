import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { clearHosts, holdHost } from './build.mjs';

it('clears old hosts away, but never one that runs', () => {
  const hosts = mkdtempSync(join(tmpdir(), 'varrow-'));
  for (const [name, days] of [
    ['running', 30],
    ['left', 30],
    ['tested', 0],
  ] as const) {
    const folder = join(hosts, name);
    mkdirSync(folder);
    writeFileSync(join(folder, 'in-use'), '');
    if (name === 'running') holdHost(join(folder, 'host/main.js'));
    const then = Date.now() / 1000 - days * 86_400;
    utimesSync(folder, then, then);
  }
  clearHosts(hosts);
  expect(readdirSync(hosts)).toEqual(['running', 'tested']);
  rmSync(hosts, { recursive: true });
});

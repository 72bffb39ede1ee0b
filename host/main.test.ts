/*
 * Runs the built host as a process of its own, since closed pipes, signals and exit codes can only
 * be tried from outside.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import { buildHost } from '../tools/build.mjs';

it('serves on when nobody reads any more what it says, and offers no application that is not there', async () => {
  const data = mkdtempSync(join(tmpdir(), 'varrow-'));
  const settings = { PORT: '0', HOST: '127.0.0.1', THREADS: '1', LOG_LEVEL: 'info', ANDROID_VERSION: '9.9.9' };
  const host = spawn(process.execPath, [buildHost()], { env: { ...process.env, DATA_DIR: data, ...settings } });
  const warnings = text(host.stderr);
  const [line] = await once(host.stdout, 'data');
  // From here on the host writes into a closed pipe, and without an error listener that would end
  // it.
  host.stdout.destroy();
  const url = /http:[/\w.]+:\d+/.exec(String(line))![0];
  await expect.poll(async () => (await fetch(`${url}/healthz`)).status).toBe(200);
  expect(await (await fetch(`${url}/api/state`)).json()).not.toHaveProperty('androidVersion');
  host.kill('SIGTERM');
  // Code 0 and no signal: the host closed by itself and was not cut down by SIGTERM.
  expect(await once(host, 'exit')).toEqual([0, null]);
  expect(await warnings).toContain('there is no');
  rmSync(data, { recursive: true });
});

/** Files of rules share their modules and the global names, so each leaves these as it found them. */
import { afterAll, vi } from 'vitest';

const started: ReturnType<typeof setInterval>[] = [];
const { setInterval: start } = globalThis;
globalThis.setInterval = ((...how: Parameters<typeof start>) => {
  const timer = start(...how);
  started.push(timer);
  return timer;
}) as typeof start;

// A module that is replaced for the whole file would be too late here, and stay for all others.
vi.mock = () => {
  throw new Error('Files of rules share their modules. Use vi.doMock as front/shell/confirmations.test.ts does.');
};

afterAll(() => {
  vi.useRealTimers();
  globalThis.setInterval = start;
  started.forEach(clearInterval);
  // Whoever has seen a page may keep pictures of it.
  if ('document' in globalThis) vi.resetModules();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

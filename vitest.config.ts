import { availableParallelism, loadavg } from 'node:os';
import { pathToFileURL } from 'node:url';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import type { Plugin } from 'vite';
import { buildHost } from './tools/build.mjs';
import { LONGEST_TEST, LONGEST_WAIT } from './tests/limits.ts';

/** Browsers and hosts wait for a clock most of the time: begun first, they leave the processors to the worlds. */
const ORDER = ['browser', 'host', 'worlds', 'rules'];

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ project }: TestSpecification) => ORDER.indexOf(project.name);
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}

/** What has not come by then on a quiet machine never comes, ms: the longest wait is a battle of 18 s. */
const QUIET_WAIT = 30_000;
/** Whoever names tests sits before them. */
const isNamed = process.argv.slice(2).some((word) => word !== 'run' && !word.startsWith('-'));
const isQuiet = loadavg()[0]! < availableParallelism() / 2;
const wait = isNamed && isQuiet ? QUIET_WAIT : LONGEST_WAIT;

const limits = {
  testTimeout: LONGEST_TEST,
  hookTimeout: LONGEST_TEST,
  expect: { poll: { timeout: wait } },
  env: { LONGEST_WAIT: String(wait) },
};

/** Hosts that run inside of a test start their threads from what was built, too. */
const builtThreads: Plugin = {
  name: 'built-threads',
  // Later on the address would have another form.
  enforce: 'pre',
  transform(code) {
    const thread = "new URL('../thread.mjs', import.meta.url)";
    if (!code.includes(thread)) return null;
    return code.replace(thread, `new URL('../thread.mjs', ${JSON.stringify(pathToFileURL(buildHost()).href)})`);
  },
};

/** Files that start no process share one, with all that they import. */
const shared = { isolate: false, setupFiles: 'tests/clean.ts' };

export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        test: {
          name: 'rules',
          include: ['shared/**/*.test.ts', 'classic/**/*.test.ts', 'front/**/*.test.ts', 'tools/**/*.test.ts'],
          exclude: ['front/realm/**'],
          ...shared,
          ...limits,
        },
      },
      { test: { name: 'worlds', include: ['front/realm/**/*.test.ts'], ...shared, ...limits } },
      {
        plugins: [builtThreads],
        test: { name: 'host', include: ['host/**/*.test.ts'], globalSetup: 'tests/build.ts', ...limits },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/build.ts',
          setupFiles: 'tests/browser/pictures.ts',
          ...limits,
        },
      },
    ],
  },
});

import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Ends what hangs, and nothing else: on a busy machine everything takes its time. */
const PATIENCE = 600_000;

/** Browsers and hosts wait for a clock most of the time: begun first, they fill the time in which worlds are computed. */
const ORDER = ['browser', 'host', 'worlds', 'rules'];

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ project }: TestSpecification) => ORDER.indexOf(project.name);
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}

const limits = { testTimeout: PATIENCE, hookTimeout: PATIENCE };

export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        test: {
          name: 'rules',
          include: ['shared/**/*.test.ts', 'classic/**/*.test.ts', 'front/**/*.test.ts', 'tools/**/*.test.ts'],
          exclude: ['front/realm/**'],
          isolate: false,
          setupFiles: 'tests/clean.ts',
          ...limits,
        },
      },
      {
        test: {
          name: 'worlds',
          include: ['front/realm/**/*.test.ts'],
          isolate: false,
          setupFiles: 'tests/clean.ts',
          ...limits,
        },
      },
      { test: { name: 'host', include: ['host/**/*.test.ts'], globalSetup: 'tests/build.ts', ...limits } },
      { test: { name: 'browser', include: ['tests/browser/**/*.test.ts'], globalSetup: 'tests/build.ts', ...limits } },
    ],
  },
});

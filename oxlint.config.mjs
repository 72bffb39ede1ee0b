/** Lint. Layers stand in `tools/layers.js`; no imports run in a circle; rules read no page, clock or random source. */
import { defineConfig } from 'oxlint';

const GAME = 'classic/frontier';
const RULES = ['ground', 'progression', 'numbers', 'alliance', 'territory', 'missions', 'events', 'battles', 'engine'];

export default defineConfig({
  plugins: ['typescript', 'import', 'unicorn', 'oxc'],
  jsPlugins: ['./tools/layers.js'],
  categories: { correctness: 'error' },
  env: { browser: true, node: true, es2023: true },
  ignorePatterns: ['dist', 'data', 'node_modules', 'assets/public'],
  rules: {
    'house/layers': 'error',
    'import/no-cycle': ['error', { ignoreTypes: true }],
    'no-control-regex': 'off',
    // A copied list is a list that may be changed while it is walked.
    'unicorn/no-useless-spread': 'off',
    'no-unused-vars': ['error', { args: 'none', ignoreRestSiblings: true, varsIgnorePattern: '^_' }],
  },
  // Later entries win over earlier ones.
  overrides: [
    {
      files: [
        ...RULES.map((folder) => `${GAME}/${folder}/**/*.ts`),
        'shared/*.ts',
        'front/{ground,realm}/**/*.ts',
        'front/**/rules.ts',
      ],
      rules: {
        'no-restricted-globals': [
          'error',
          ...['document', 'window', 'localStorage', 'sessionStorage', 'performance', 'Date', 'setTimeout', 'fetch'].map(
            (name) => ({ name, message: 'Rules read no page and no clock.' }),
          ),
        ],
        'no-restricted-properties': [
          'error',
          { object: 'Math', property: 'random', message: 'Chance comes from the campaign’s own stream.' },
        ],
      },
    },
    {
      // Screens have a page; the host's entries take the present for granted where no time is given.
      files: [
        `${GAME}/**/{panel,screens,renderer}.ts`,
        `${GAME}/**/*-{panel,screens}.ts`,
        '**/*.test.ts',
        '**/fixture.ts',
        `${GAME}/engine/{world-creation,migrate,resume}.ts`,
      ],
      rules: { 'no-restricted-globals': 'off', 'no-restricted-properties': 'off' },
    },
    { files: ['**/*.test.ts', '**/fixture.ts'], rules: { 'house/layers': 'off' } },
  ],
});

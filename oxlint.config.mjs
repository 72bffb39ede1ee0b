/**
 * Lint, and the layers of the game: a lower one never imports a higher one (types are free), and no imports run in a
 * circle. Rules read no page, clock or random source. Later entries of `overrides` win over earlier ones.
 */
import { defineConfig } from 'oxlint';

/* A ban is a list of patterns that an import's own text must not match, and why; `!` takes files back out. */
const ROOM = [
  'commander',
  'diplomacy',
  'world-creation',
  'invasions',
  'production',
  'main-front-transfers',
  'commands',
  'services',
  'act',
  'rollover',
  'snapshots',
  'migrate',
  'world-step',
  'resume',
  'enlist/rules',
  'orders/*',
  'rivals/placement',
  'rivals/growth',
  'rivals/support',
  'rivals/raids',
  'rivals/council',
];
const ASK = 'This belongs to the engine room: take it from the services record, or as an argument.';
const ENGINE_ROOM = [ROOM.map((file) => `**/engine/${file}.ts`), ASK];
const ENGINE_ROOM_NEXT_DOOR = [ROOM.flatMap((file) => [`./${file}.ts`, `../${file}.ts`]), ASK];
const SCREENS = [['**/panel.ts', '**/renderer.ts', '**/phone/**', '**/art/**', '**/*.css'], 'Rules import no screen.'];
const BATTLES = [
  ['**/battles/**', '!**/battles/drone/rules.ts', '!**/battles/**/tables.ts'],
  'Battles stand above this layer: reach them through the services record.',
];
const PLAY = [
  ['**/missions/**', '**/events/**', '!**/tables.ts', '!**/stories.ts', '!**/city-tables.ts'],
  'Missions and events stand above this layer.',
];
const LAND = [
  ['**/alliance/**', '**/territory/**', '!**/territory/season/rules.ts', '!**/tables.ts'],
  'Alliances and territory stand above this layer.',
];
const HOST = [['**/host/**'], 'Screens and rules never import the host.'];
const CODE = [
  ['**/*.ts', '!**/tables.ts', '!**/facilities.ts', '!**/label.ts', '!**/geography.ts'],
  'Tables import nothing that runs.',
];
const LEAVES = [
  'records',
  'label',
  'lookups',
  'messages',
  'random-stream',
  'geography',
  'siege-combat',
  'input-checks',
];

const layer = (files, ...bans) => ({
  files,
  rules: {
    'no-restricted-imports': [
      'error',
      { patterns: bans.map(([group, message]) => ({ group, message, allowTypeImports: true })) },
    ],
  },
});

const GAME = 'classic/frontier';
const RULES = ['progression', 'alliance', 'territory', 'missions', 'events', 'battles', 'engine'].map(
  (folder) => `${GAME}/${folder}/**/*.ts`,
);
const SCREEN_FILES = [
  `${GAME}/**/{panel,renderer}.ts`,
  `${GAME}/**/*-panel.ts`,
  `${GAME}/{art,phone}/**/*.ts`,
  `${GAME}/progression/development/**/*.ts`,
  `${GAME}/battles/siege-film/**/*.ts`,
  `${GAME}/battles/lane/{controls,result,sound}.ts`,
  `${GAME}/events/breach/painters.ts`,
  `${GAME}/progression/formations/drag.ts`,
  `${GAME}/territory/hub/**/*.ts`,
];

export default defineConfig({
  plugins: ['typescript', 'import', 'unicorn', 'oxc'],
  categories: { correctness: 'error' },
  env: { browser: true, node: true, es2023: true },
  ignorePatterns: ['dist', 'data', 'node_modules', 'assets/public'],
  rules: {
    'import/no-cycle': ['error', { ignoreTypes: true }],
    'no-control-regex': 'off',
    // A copied list is a list that may be changed while it is walked.
    'unicorn/no-useless-spread': 'off',
    'no-unused-vars': ['error', { args: 'none', ignoreRestSiblings: true, varsIgnorePattern: '^_' }],
  },
  overrides: [
    {
      files: RULES,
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
    layer([`${GAME}/engine/**/*.ts`], SCREENS, HOST),
    layer(
      ['armies', 'daily-challenges', 'cohesion', 'preset-separation', 'town-plots', 'rivals/pacing', 'economy/*'].map(
        (file) => `${GAME}/engine/${file}.ts`,
      ),
      SCREENS,
      HOST,
      ENGINE_ROOM_NEXT_DOOR,
      BATTLES,
      PLAY,
    ),
    layer([`${GAME}/progression/**/*.ts`], SCREENS, HOST, ENGINE_ROOM, BATTLES, PLAY, LAND),
    layer([`${GAME}/{alliance,territory}/**/*.ts`], SCREENS, HOST, ENGINE_ROOM, BATTLES, PLAY),
    layer([`${GAME}/{missions,events}/**/*.ts`], SCREENS, HOST, ENGINE_ROOM, BATTLES),
    layer([`${GAME}/battles/**/*.ts`], SCREENS, HOST, ENGINE_ROOM),
    layer(
      LEAVES.map((file) => `${GAME}/engine/${file}.ts`),
      [['**/*.ts', ...LEAVES.map((file) => `!./${file}.ts`)], 'Leaves import only leaves.'],
    ),
    layer([`${GAME}/**/tables.ts`, `${GAME}/progression/facilities.ts`], CODE),
    layer(SCREEN_FILES, HOST, ENGINE_ROOM),
    {
      // The host's entries take the present for granted where no time is given.
      files: [...SCREEN_FILES, `${GAME}/**/*.test.ts`, `${GAME}/engine/{world-creation,migrate,resume}.ts`],
      rules: { 'no-restricted-globals': 'off', 'no-restricted-properties': 'off' },
    },
    { files: ['**/*.test.ts', '**/fixture.ts'], rules: { 'no-restricted-imports': 'off' } },
  ],
});

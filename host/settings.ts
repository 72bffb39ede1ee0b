import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { modes, type RivalMode } from '../classic/frontier/numbers/rivals/tables.ts';
import { EXPANSION, type Pace } from '../classic/frontier/territory/expansion/tables.ts';

/** How the computer rivals of all campaigns play. What is left out stays as each campaign has it. */
export interface Rivalry {
  mode?: RivalMode;
  expansion?: Pace;
}

export interface Settings {
  port: number;
  host: string;
  /** The folder of everything that is stored. */
  data: string;
  /** Threads that play campaigns; the main one holds sockets and store. */
  threads: number;
  /** debug, info, warn, error or silent. */
  log: string;
  /** The host stands behind a proxy that names the player's address. */
  proxy: boolean;
  /** Administrators may advance the game's clock, for trials. */
  manualClock: boolean;
  /** New commanders of the main front may bring the city of a classic campaign, by its private code. */
  classicCities?: boolean;
  /** Version of the Android application that lies in the data folder as `android.apk`, "1.2.3". */
  androidVersion?: string;
}

/** The project's folder. A built host stands below it, among what can be made again. */
export const ROOT = fileURLToPath(import.meta.url.replace(/(\.cache\/host\/[^/]+\/)?host\/[^/]+$/, ''));
const project = (path: string) => join(ROOT, path);

/** What the log can be told to hold, from everything to nothing. */
const LEVELS = { trace: 0, debug: 0, info: 0, warn: 0, error: 0, fatal: 0, silent: 0 };

/** The built pages, and the pictures and sounds under their addresses. */
export const PAGES = project('dist');
export const PICTURES = project('assets/public');

/** A setting that was given, or one sentence for the operator who mistyped it: what is left out in silence is found late. */
function read(env: NodeJS.ProcessEnv, name: string, isRight: (value: string) => boolean, rule: string): string {
  const value = env[name] ?? '';
  if (value && !isRight(value)) throw new Error(`${name} is ${rule}.`);
  return value;
}

const choice = <Key extends string>(
  env: NodeJS.ProcessEnv,
  name: string,
  table: Record<Key, unknown>,
): Key | undefined =>
  (read(env, name, (value) => Object.hasOwn(table, value), `one of ${Object.keys(table).join(', ')}`) as Key) ||
  undefined;

const number = (env: NodeJS.ProcessEnv, name: string, most: number): number | undefined => {
  const isRight = (value: string) => /^\d+$/.test(value) && Number(value) <= most;
  const value = read(env, name, isRight, `a whole number from 0 to ${most}`);
  return value ? Number(value) : undefined;
};

const flag = (env: NodeJS.ProcessEnv, name: string): boolean =>
  read(env, name, (value) => ['0', '1'].includes(value), '1 or 0') === '1';

/** Read by every thread that plays campaigns; the main one tells an operator of a mistake. */
export const readRivalry = (env: NodeJS.ProcessEnv): Rivalry => ({
  mode: choice(env, 'RIVALS', modes),
  expansion: choice(env, 'EXPANSION', EXPANSION),
});

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  const isVersion = (value: string) => /^\d+\.\d+\.\d+$/.test(value);
  return {
    port: number(env, 'PORT', 65_535) ?? 8080,
    host: env.HOST || '0.0.0.0',
    data: env.DATA_DIR || project('data'),
    threads: number(env, 'THREADS', 256) || Math.max(1, availableParallelism() - 2),
    log: choice(env, 'LOG_LEVEL', LEVELS) ?? 'warn',
    proxy: flag(env, 'TRUST_PROXY'),
    manualClock: read(env, 'CLOCK', (value) => value === 'manual', 'manual or left out') === 'manual',
    classicCities: flag(env, 'CLASSIC_CITIES'),
    androidVersion: read(env, 'ANDROID_VERSION', isVersion, 'three numbers, such as 1.2.3') || undefined,
  };
}

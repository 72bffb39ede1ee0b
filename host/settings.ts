import { availableParallelism } from 'node:os';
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

const project = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

/** The built pages, and the pictures and sounds under their addresses. */
export const PAGES = project('dist');
export const PICTURES = project('assets/public');

function choice<Key extends string>(
  env: NodeJS.ProcessEnv,
  name: string,
  table: Record<Key, unknown>,
): Key | undefined {
  const value = env[name];
  if (!value || Object.hasOwn(table, value)) return (value || undefined) as Key | undefined;
  throw new Error(`${name} is one of ${Object.keys(table).join(', ')}.`);
}

/** Read by every thread that plays campaigns; the main one tells an operator of a mistake. */
export const readRivalry = (env: NodeJS.ProcessEnv): Rivalry => ({
  mode: choice(env, 'RIVALS', modes),
  expansion: choice(env, 'EXPANSION', EXPANSION),
});

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  return {
    port: Number(env.PORT || 8080),
    host: env.HOST || '0.0.0.0',
    data: env.DATA_DIR || project('data'),
    threads: Number(env.THREADS) || Math.max(1, availableParallelism() - 2),
    log: env.LOG_LEVEL || 'warn',
    proxy: env.TRUST_PROXY === '1',
    manualClock: env.CLOCK === 'manual',
    classicCities: env.CLASSIC_CITIES === '1',
    androidVersion: env.ANDROID_VERSION,
  };
}

import type { MeritRow, Player, Profile, WorldEntry } from './snapshot/account.ts';
import type { ChatReport, Operations } from './snapshot/administration.ts';
import type { EconomyState } from './snapshot/economy.ts';
import type { SocialState } from './snapshot/society.ts';
import type { BriefState, WarState } from './snapshot/war.ts';
import type { WorldState } from './snapshot/world.ts';

export type * from './snapshot/account.ts';
export type * from './snapshot/administration.ts';
export type * from './snapshot/economy.ts';
export type * from './snapshot/orders.ts';
export type * from './snapshot/society.ts';
export type * from './snapshot/war.ts';
export type * from './snapshot/world.ts';

/**
 * What the server sends and what it is asked: types only. Times are Unix milliseconds of the game's clock, points are
 * world units from 0 to 500. Ids are whole numbers from 1; 0 stands for nobody and nothing.
 */
export interface StateSnapshot {
  /** Changes when an administrator restarts the game; every page then loads anew. */
  generation: number;
  now: number;
  /** Only in the first snapshot of a game that was restarted. */
  restarted?: boolean;
  /** New accounts need an invitation. */
  inviteOnly: boolean;
  /** Version of the wrapper application that the server offers, "1.2.3". */
  androidVersion?: string;
  /** A test game beside the usual save. */
  scenario?: boolean;
  /** One shared world only: none can be chosen or made. */
  appOnly?: boolean;
  /** Registration cannot be opened or closed from the page. */
  privateRemote?: boolean;
  /** The clock runs by itself: no advance, no jump. */
  natural?: boolean;
  announcement?: string;
  /** Number of a season that goes on until it is released. */
  heldSeason?: number;

  /** Name of the account; absent when signed out. */
  user?: string;
  admin?: boolean;
  profile?: Profile;
  worlds?: WorldEntry[];
  /** Present in exactly one answer. */
  recoveryCode?: string;
  /** Present in exactly one answer. */
  invitation?: string;

  /** The order had been carried out before: its id was known. */
  repeated?: boolean;

  /** Absent until a world was joined, as everything that follows. */
  player?: Player;
  ranking?: MeritRow[];
  globalRanking?: MeritRow[];
  /** Keys of the parts that may be left out: siege reports, territories, cities. */
  battlesKey?: string;
  mapKey?: string;
  citiesKey?: string;
  war?: WarState;
  world?: WorldState;
  social?: SocialState;
  economy?: EconomyState;
  brief?: BriefState;

  /** For administrators. */
  ops?: Operations;
  reports?: ChatReport[];

  /** Only in a refusal, which carries nothing else. */
  error?: string;
}

/** A snapshot that holds these for certain: a screen is asked about once (`has`), and what it calls need not ask again. */
export type With<K extends keyof StateSnapshot> = StateSnapshot & Required<Pick<StateSnapshot, K>>;

/** What whoever plays in a world gets. */
export type PlayerSnapshot = With<'player' | 'world' | 'social'>;

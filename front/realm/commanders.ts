import { among, between, type Checks, listOf, recordOf, text, whole } from './checks.ts';
import { list, remember, type Realm, type Row, type World } from './record.ts';
import type { Orders, View } from './subject.ts';
import { BEHAVIOURS, type Behaviour } from './simulated.ts';

/** Somebody who plays in a world. */
export interface Commander extends Row {
  /** 0 for simulated commanders. */
  account: number;
  name: string;
  /** 1 to 8. */
  avatar: number;
  gold: number;
  merit: number;
  /** 0 without one; rank 1 to 5, 5 leads. */
  alliance: number;
  rank: number;
  /** Place on the map, 0 to 1999, never shared. */
  slot: number;
  /** Headquarters level, 0 until the city is founded. */
  hq: number;
  /** Soldiers of a simulated commander who are out in the world. */
  away: number;
  /** Empty for players. */
  behaviour: Behaviour | '';
  joined: number;
  seen: number;
}

/** Where an account plays. */
export interface Seat extends Row {
  name: string;
  /** The world that it looks at; 0 before the first. */
  world: number;
  /** Its commander by world. */
  commanders: Record<string, number>;
  /** Last requests, newest last, so that none acts twice. */
  recent: string[];
}

export interface Tables {
  commanders: Commander;
}

export interface CommonTables {
  seats: Seat;
}

export const tables: Checks<Tables> = {
  commanders: {
    account: whole,
    name: text,
    avatar: between(1, 8),
    gold: whole,
    merit: whole,
    alliance: whole,
    rank: between(0, 5),
    slot: between(0, 1999),
    hq: whole,
    away: whole,
    behaviour: among('', ...BEHAVIOURS),
    joined: whole,
    seen: whole,
  },
};

export const commonTables: Checks<CommonTables> = {
  seats: { name: text, world: whole, commanders: recordOf(whole), recent: listOf(text) },
};

/** Places in a world. */
export const CAPACITY = 2000;

export const isSimulated = (commander: Readonly<Commander>): boolean => !commander.account;

/** A commander by number or by name, whatever its case. */
export function find(world: World, target: string): Readonly<Commander> | undefined {
  if (/^\d{1,15}$/.test(target)) return world.commanders[Number(target)];
  const names = remember(
    world,
    'commanders by name',
    ['commanders'],
    () => new Map(list(world, 'commanders').map((row) => [fold(row.name), row])),
  );
  return names.get(fold(target));
}

/** Two names are the same when their folds are. */
export const fold = (name: string): string => name.normalize('NFKC').toLocaleLowerCase('fr').trim();

/** The commander that an account plays now. */
export function seated(realm: Realm, account: number): { world: World; me: Readonly<Commander> } | undefined {
  const seat = realm.common.seats[account];
  const world = seat && realm.worlds[seat.world];
  const me = world?.commanders[seat.commanders[world.id]];
  return me && { world, me };
}

export const orders: Orders = {};

export const view: View = {};

/** What came to the game after a campaign was stored: the campaign gets it as a new one has it. */
import { STAGES as ROADS } from '../battles/expedition/tables.ts';
import * as trail from '../battles/trail/rules.ts';
import { kits } from '../battles/trail/tables.ts';
import * as freight from '../events/freight/offers.ts';
import { HOUSES } from '../events/spire/tables.ts';
import { isRecord } from '../../../shared/input-checks.ts';
import { everyone } from '../ground/lookups.ts';
import type { Commander, World } from '../ground/records.ts';
import * as drone from '../progression/drone/rules.ts';
import { ERAS } from '../progression/eras/tables.ts';
import { SITES } from '../progression/outskirts/tables.ts';
import * as urban from '../progression/urban/rules.ts';
import { createWorld, join } from './world-creation.ts';

type Fields = Record<string, unknown>;

interface Beginning {
  world: Fields;
  seat: Fields;
  rival: Fields;
}
let beginning: Beginning | undefined;

function today(): Beginning {
  if (beginning) return beginning;
  const world = createWorld(1, 0);
  const seat = join(world, 'seat', 'Seat')!;
  const rival = world.bots[0]!;
  // These open late; whoever lacks one goes on without.
  Object.assign(seat, { trail: trail.fresh(), urban: urban.fresh() });
  freight.fresh(rival);
  drone.fresh(rival);
  return (beginning = { world, seat, rival } as unknown as Beginning);
}

/** Fields that a record lacks, also within fields. Play never takes any of them away. */
function complete(stored: Fields, fresh: Fields): void {
  for (const field of Object.keys(fresh)) {
    if (stored[field] === undefined) stored[field] = structuredClone(fresh[field]);
    else if (isRecord(stored[field]) && isRecord(fresh[field])) complete(stored[field], fresh[field]);
  }
}

/** Whole records that are missing are left to their features, which open them in the campaign's own time. */
const completeTop = (stored: Fields, fresh: Fields): void =>
  complete(
    stored,
    Object.fromEntries(Object.entries(fresh).filter(([field, value]) => field in stored || !isObject(value))),
  );

const isObject = (value: unknown): boolean => typeof value === 'object' && value !== null;

function lengthen<T>(list: T[] | undefined, length: number, first: T): void {
  while (list && list.length < length) list.push(first);
}

export function addLatecomers(w: World): void {
  const { world, seat, rival } = today();
  completeTop(w as unknown as Fields, world);
  for (const p of everyone(w)) {
    completeTop(p as unknown as Fields, p.bot ? rival : seat);
    completeLists(p);
  }
}

/** Whether numbers, lists and records of a new campaign are none but these here. An older one may lack some, not spoil them. */
export function isIntact(w: World): boolean {
  const { world, seat, rival } = today();
  return keepsKinds(w, world) && everyone(w).every((p) => keepsKinds(p, p.bot ? rival : seat));
}

const keepsKinds = (stored: unknown, fresh: unknown): boolean => {
  if (stored === undefined) return true;
  if (typeof fresh === 'number') return Number.isFinite(stored);
  if (Array.isArray(fresh)) return Array.isArray(stored);
  if (!isRecord(fresh)) return true;
  return isRecord(stored) && Object.keys(fresh).every((field) => keepsKinds(stored[field], fresh[field]));
};

/** Lists with a place for each entry of a table. */
function completeLists({ charters, charterUntil, elite, outskirts, spire, trail }: Commander): void {
  lengthen(charters, ERAS.length, null);
  lengthen(charterUntil, ERAS.length, 0);
  lengthen(elite?.medals, ROADS, 0);
  lengthen(outskirts?.levels, SITES.length, 0);
  lengthen(spire?.cleared, HOUSES, 0);
  lengthen(trail?.garage, kits.length, 0);
  lengthen(trail?.run?.boost, kits.length, 0);
}

/*
 * Checks the convoy state of a loaded world and answers with one boolean. Missing fields get
 * defaults first, then the deliveries, the running convoy and the marches are tested, escorts
 * against the convoy they belong to. A false result repairs nothing.
 */
import type { March } from '../../battles/march/rules.ts';
import { player } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { sideOf } from '../../ground/sides.ts';
import type { ConvoyDelivery, SupplyConvoy } from './rules.ts';
import { DELIVERY_LIMIT, FIRST_CONVOY, LOADS } from './tables.ts';

/** The convoys' part of the load check. Fills what saves older than the race lack. */
export function soundConvoys(w: World): boolean {
  const state = w.tarrowen;
  state.nextConvoy ??= w.time + FIRST_CONVOY;
  state.deliveries ??= [];
  state.convoy ??= null;
  const { nextConvoy, deliveries, convoy } = state;
  const escorts = w.marches.filter(({ kind }) => kind === 'convoy');
  // An escort without a running convoy fails, while a world with neither passes. Each commander
  // may have one escort, as in dispatchConvoy.
  return (
    Number.isFinite(nextConvoy) &&
    Array.isArray(deliveries) &&
    deliveries.length <= DELIVERY_LIMIT &&
    deliveries.every((row) => soundDelivery(w, row)) &&
    (convoy === null || soundConvoy(w, convoy)) &&
    w.marches.every(soundReturn) &&
    new Set(escorts.map(({ id }) => id)).size === escorts.length &&
    escorts.every((m) => convoy !== null && soundEscort(w, convoy, m))
  );
}

/**
 * A null row yields undefined for its time and fails the first test, so the later reads never
 * touch it.
 */
const soundDelivery = (w: World, row: ConvoyDelivery | null): boolean =>
  Number.isFinite(row?.at) &&
  typeof row!.name === 'string' &&
  Number.isInteger(row!.tile) &&
  w.tiles[row!.tile] !== undefined;

/**
 * The integer test precedes the lookup because a string such as 'length' would also find something
 * in LOADS.
 */
const soundConvoy = (w: World, { id, owner, start, depart, end, think, load, from, tile }: SupplyConvoy): boolean =>
  [start, depart, end, think].every(Number.isFinite) &&
  start < depart &&
  depart < end &&
  typeof id === 'string' &&
  typeof owner === 'string' &&
  Number.isInteger(load) &&
  LOADS[load] !== undefined &&
  w.tiles[from]?.kind === 'base' &&
  w.tiles[tile]?.kind === 'city';

const soundReturn = ({ returnX, returnY }: March): boolean =>
  returnX === undefined || (Number.isFinite(returnX) && Number.isFinite(returnY));

/**
 * These are the values dispatchConvoy writes, where influence is at least 1.
 */
const soundEscort = (w: World, c: SupplyConvoy, m: March): boolean =>
  m.convoyId === c.id &&
  m.tile === c.tile &&
  m.end === c.end &&
  Number.isFinite(m.arrival) &&
  m.start < m.arrival! &&
  m.arrival! < m.end &&
  Number.isInteger(m.influence) &&
  m.influence! >= 1 &&
  m.escort === (sideOf(player(w, m.id)) === c.owner);

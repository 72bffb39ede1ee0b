/*
 * Works out the contracts a commander may dispatch, and creates the shared board and the personal
 * record on first use. Offers are recomputed from cycle, redraw count, seed, home and building
 * levels instead of being saved, so an unchanged state gives the same board. The record is brought
 * to the current cycle before anything is drawn from it.
 */
import { mix } from '../../../../shared/random-stream.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { Cargo, FreightBoard, FreightOffer, ShippingRecord } from './records.ts';
import { CYCLE, FIRST_TURN, type Good, MIN_HQ, OFFERS, ROBBERY } from './tables.ts';

export function fresh(p: Pick<Commander, 'shipping'>): ShippingRecord {
  return (p.shipping ??= { cycle: -1, roll: 0, used: [], ready: 0, delivered: 0, raids: 0, history: [] });
}

/** The world's freight board, created when absent. */
export function pool(w: Pick<World, 'freight' | 'time' | 'seed'>): FreightBoard {
  return (w.freight ??= { trucks: [], archive: [], think: w.time + FIRST_TURN, turn: 0, seed: w.seed });
}

/**
 * The small addition lets a time that rounding left just under a boundary count as the new cycle.
 */
const cycleOf = (w: Pick<World, 'time'>) => Math.floor((w.time + 1e-7) / CYCLE);

/** The commander's freight book, with a fresh board of offers when a cycle has passed. */
export function sync(w: World, p: Commander): ShippingRecord {
  const record = fresh(p);
  const cycle = cycleOf(w);
  // A new record's -1 matches no cycle from zero up, so its first call lands here too. Rest time,
  // totals and history survive the change.
  if (record.cycle !== cycle) Object.assign(record, { cycle, roll: 0, used: [] });
  return record;
}

const hqOf = (p: Commander) => p.buildings.hq ?? 0;
export const garageOf = (p: Commander) => p.buildings.garage ?? 0;
export const tooYoung = (p: Commander) => !p.bot && hqOf(p) < MIN_HQ;

/** What a truck of a grade carries for a headquarters level. */
export function cargo(grade: number, hq: number): Cargo {
  // Growth stops at level 25, where q is 6.75. At level 10 it is 3.3, so grade 1 carries 528
  // metal. Cores that add hq directly keep growing.
  const q = 1 + 0.23 * Math.min(25, hq);
  if (grade === 0) return { food: Math.round(135 * q), metal: Math.round(55 * q) };
  if (grade === 1) return { metal: Math.round(160 * q), cores: 3 };
  if (grade === 2) return { metal: Math.round(75 * q), cores: 9 + hq };
  if (grade === 3) return { parts: 5 + Math.floor(hq / 3), cores: 5 };
  return { tickets: 3, cores: 15 + hq, metal: Math.round(125 * q) };
}

export const goodsOf = (loot: Cargo) => Object.entries(loot) as [Good, number][];

/** What a won interception takes of a good. */
export const share = (amount: number): number => Math.ceil(ROBBERY * amount);

/** The first offer is plain, the second better, the third the best of the board. */
function gradeOf(index: number, draw: number): number {
  if (index === 0) return 0;
  if (index === 1) return draw >= 60 ? 2 : 1;
  return draw < 55 ? 2 : draw < 88 ? 3 : 4;
}

export function offers(w: World, p: Commander): FreightOffer[] {
  const { cycle, roll, used } = sync(w, p);
  if (tooYoung(p)) return [];
  const hq = hqOf(p);
  const garage = garageOf(p);
  const size = w.tiles.length;
  const seed = mix(pool(w).seed + 31 * p.home + 109 * cycle + 3001 * roll);
  // The third field of an id is its slot. Used slots are skipped, not renumbered, so the remaining
  // offers stay as they were.
  const taken = new Set(used.map((id) => Number(id.split(':')[2])));
  const board: FreightOffer[] = [];
  for (let i = 0; i < OFFERS; i++) {
    if (taken.has(i)) continue;
    const draw = mix(seed + 37 * i);
    const grade = gradeOf(i, draw % 100);
    board.push({
      id: [cycle, roll, i, hq, garage, p.home].join(':'),
      grade,
      tile: (p.home + Math.floor(size * 0.21) + (draw % Math.floor(size * 0.57))) % size,
      seconds: Math.max(80, 110 + 17 * grade - 2 * garage),
      loot: cargo(grade, hq),
    });
  }
  return board;
}

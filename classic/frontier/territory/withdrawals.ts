/**
 * Whoever leaves a sector that others border without taking it lets them have their turn. A friend on another side would
 * else keep it busy for ever, with five soldiers that he calls back and sends again.
 */
import { isNumber, isWhole } from '../../../shared/input-checks.ts';
import { neighbours } from '../ground/geography.ts';
import { player, tileOf } from '../ground/lookups.ts';
import type { Commander, World } from '../ground/records.ts';
import { sideOf } from '../ground/sides.ts';
import { holder, network } from './network/rules.ts';

/** Play seconds until the next march there. */
const WAIT = 15;
/** His side may go there that much earlier: one member who calls back without end would else shut his friends out. */
const FRIENDS_FIRST = 5;

export interface Withdrawal {
  tile: number;
  id: string;
  /** His side waits with him; null after a lost fight, so that an ally's second wave comes through. */
  side: string | null;
  /** Play time. */
  until: number;
}

/**
 * A march has ended without taking its sector: `called` back or home with its harvest, or beaten. Or the sector was
 * lost to a `taker`: two friends could else keep it for ever by taking it from each other.
 */
export function note(w: World, p: Commander, tile: number, called: boolean, taker = p): void {
  const side = sideOf(p);
  if (!isBordered(w, tile, [side, sideOf(taker)])) return;
  const open = w.withdrawals.filter(({ until }) => until > w.time);
  w.withdrawals = [...open, { tile, id: p.id, side: called ? side : null, until: w.time + WAIT }];
}

/** Linked land of another side than these touches the sector. */
function isBordered(w: World, tile: number, sides: string[]): boolean {
  const net = network(w);
  const beside = neighbours(w.w).subarray(4 * tile, 4 * tile + 4);
  return beside.some((id) => net.linked.has(id) && !sides.includes(holder(net, tileOf(w, id))!));
}

type Wait = Pick<Withdrawal, 'tile' | 'until'>;

/** Where the commander waits, and until when. */
export function view(w: World, p: Commander): Wait[] {
  return w.withdrawals
    .filter(({ id, side }) => id === p.id || side === sideOf(p))
    .map(({ tile, id, until }) => ({ tile, until: id === p.id ? until : until - FRIENDS_FIRST }))
    .filter(({ until }) => until > w.time);
}

/** Play seconds until an army may leave for the sector; 0 when it may. */
export const left = (waits: readonly Wait[], now: number, tile: number): number =>
  Math.max(0, ...waits.map((wait) => (wait.tile === tile ? wait.until - now : 0)));

export const waits = (w: World, p: Commander, tile: number): boolean => left(view(w, p), w.time, tile) > 0;

export const reason = (seconds: number): [fr: string, en: string] => [
  `Secteur disputé : prochaine marche dans ${Math.ceil(seconds)} s.`,
  `Contested sector: next march in ${Math.ceil(seconds)} s.`,
];

/** Load check. Throws "Invalid withdrawals". */
export function check(w: World): void {
  w.withdrawals ??= [];
  const sound =
    Array.isArray(w.withdrawals) &&
    w.withdrawals.every(
      ({ tile, id, side, until }) =>
        isWhole(tile, 0, w.tiles.length - 1) &&
        player(w, id) !== undefined &&
        (side === null || typeof side === 'string') &&
        isNumber(until, 0, w.time + WAIT),
    );
  if (!sound) throw new Error('Invalid withdrawals');
}

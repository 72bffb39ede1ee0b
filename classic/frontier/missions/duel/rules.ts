import type { Commander, World } from '../../ground/records.ts';
import * as drone from '../../progression/drone/rules.ts';
import { faction, factions, pick } from '../../ground/lookups.ts';
import { report, tell } from '../../ground/messages.ts';
import {
  CAP,
  CUP_ROUNDS,
  cupOf,
  PERIOD,
  PODIUM_TOKENS,
  QUALIFIED,
  ROUNDS,
  SHOP,
  type ShopItem,
  STEPS,
  TABLE_POINTS,
  TROPHY_TOKENS,
} from './tables.ts';

/** After more missed rounds than this, only the running cup is played on. */
const LONG_GAP = 12;

/** Counts stop here. */
const MAX_COUNT = 1e8;

/** A commander's part in the running round. */
export interface CupEntry {
  /** Commander. */
  id: string;
  /** The alliance it scores for, fixed by its first contribution; and that alliance's name then. */
  team: string;
  name: string;
  points: number;
  /** Later points count double. */
  boost: boolean;
  /** Units counted this round, by goal kind. */
  counts: Record<string, number>;
}

/** An alliance on a board or in the cup's table. */
export interface CupStanding {
  id: string;
  name: string;
  points: number;
  /** 0 without points. */
  rank: number;
}

export interface Cup {
  round: number;
  entries: CupEntry[];
  table: CupStanding[];
  /** Closed rounds, newest first, with the alliances that scored. */
  last: { round: number; rows: CupStanding[] }[];
  /** Names of the winners of the last final. */
  champions: string[];
}

export interface CupWallet {
  tokens: number;
  /** Lifetime tokens. */
  earned: number;
  /** Trophies. */
  wins: number;
  /** The cup in which the boost was used, or -1. */
  boost: number;
  last: { round: number; name: string; points: number; rank: number; award: number } | null;
  /** The alliance that represents the commander for the trophy of that cup. */
  contender?: { cup: number; id: string; name: string };
}

/** What a seat sees, as `duel`. */
export interface CupView {
  round: number;
  rows: CupStanding[];
  table: CupStanding[];
  last: Cup['last'];
  champions: string[];
  me?: CupEntry;
  members: { id: string; points: number; boost: boolean }[];
  wallet: CupWallet;
}

/** Gives a commander without one a wallet. */
export function fresh(p: Commander): CupWallet {
  p.cup ??= { tokens: 0, earned: 0, wins: 0, boost: -1, last: null };
  return p.cup;
}

/** The margin keeps a boundary reached by small steps inside the new round. */
export const roundAt = (w: Pick<World, 'time'>): number => Math.floor((w.time + 1e-7) / PERIOD);

const isFinal = (round: number): boolean => round % CUP_ROUNDS === CUP_ROUNDS - 1;

export const freshCup = (round: number): Cup => ({ round, entries: [], table: [], last: [], champions: [] });

/** Sorts a board. A banner without points has no rank, and equal points share one. */
function ranked(rows: CupStanding[]): CupStanding[] {
  rows.sort((a, b) => b.points - a.points || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0));
  for (const row of rows) {
    row.rank = row.points ? 1 + rows.filter((other) => other.points > row.points).length : 0;
  }
  return rows;
}

/** Every banner of the running round: its best member's points, and a quarter of the next two. */
function board(w: World, cup: Cup): CupStanding[] {
  const rows = new Map<string, CupStanding>();
  const enter = (id: string, name: string) => {
    if (!rows.has(id)) rows.set(id, { id, name, points: 0, rank: 0 });
  };
  for (const alliance of factions(w)) enter(alliance.id, alliance.name);
  for (const entry of cup.entries) enter(entry.team, entry.name);
  for (const row of rows.values()) {
    const [best = 0, second = 0, third = 0] = cup.entries
      .filter((entry) => entry.team === row.id)
      .map((entry) => entry.points)
      .sort((a, b) => b - a);
    row.points = best + Math.floor((second + third) / 4);
  }
  return ranked([...rows.values()]);
}

function earn(wallet: CupWallet, tokens: number): void {
  wallet.tokens += tokens;
  wallet.earned += tokens;
}

/** Closes the stored round: table points, podium tokens, and after a final the trophies. */
function finish(w: World, cup: Cup): void {
  const { round } = cup;
  const rows = board(w, cup).filter((row) => row.points > 0);
  for (const { id, name, rank } of rows) {
    let standing = pick(cup.table, id);
    if (!standing) cup.table.push((standing = { id, name, points: 0, rank: 0 }));
    standing.points += TABLE_POINTS[Math.min(rank, TABLE_POINTS.length) - 1]! * (isFinal(round) ? 2 : 1);
  }
  ranked(cup.table);

  for (const entry of cup.entries) {
    const p = pick(w.players, entry.id);
    if (p && entry.points) reward(p, entry, round, pick(rows, entry.team)?.rank ?? 0);
  }
  cup.last = [{ round, rows }, ...cup.last].slice(0, CUP_ROUNDS);
  if (isFinal(round)) crown(w, cup);
  cup.round += 1;
  cup.entries = [];
}

function reward(p: Commander, { team, name, points }: CupEntry, round: number, rank: number): void {
  const wallet = fresh(p);
  const qualified = points >= QUALIFIED;
  const podium = qualified ? (PODIUM_TOKENS[rank - 1] ?? 0) : 0;
  // The first banner of a cup under which a member qualifies represents it for the trophy.
  if (qualified && wallet.contender?.cup !== cupOf(round)) wallet.contender = { cup: cupOf(round), id: team, name };
  earn(wallet, podium);
  const milestones = STEPS.filter((step) => points >= step).length;
  wallet.last = { round, name, points, rank, award: podium + milestones };
}

function crown(w: World, cup: Cup): void {
  const winners = cup.table.filter((row) => row.rank === 1);
  cup.champions = winners.map((row) => row.name);
  for (const p of w.players) {
    const { contender } = fresh(p);
    if (contender?.cup !== cupOf(cup.round) || !pick(winners, contender.id)) continue;
    p.cup.wins += 1;
    earn(p.cup, TROPHY_TOKENS);
    const { name } = contender;
    const [fr, en] = ['Coupe des alliances remportée', 'Alliance cup won'];
    report(w, p, `${fr} · ${name} · +${TROPHY_TOKENS} jetons`, `${en} · ${name} · +${TROPHY_TOKENS} tokens`);
  }
  cup.table = [];
}

/** Brings the cup to the current round, closing the rounds that are over. */
export function tick(w: World): Cup {
  const now = roundAt(w);
  // A campaign whose clock was set back starts a fresh cup.
  if (!w.duel || now < w.duel.round) w.duel = freshCup(now);
  const cup = w.duel;
  while (cup.round < now) {
    finish(w, cup);
    if (now - cup.round <= LONG_GAP) continue;
    cup.round = now - (now % CUP_ROUNDS);
    cup.table = [];
    cup.last = [];
    cup.champions = [];
  }
  return cup;
}

/** The commander's entry, created if needed; null without an alliance, or when it scores for a former one. */
function enter(w: World, p: Commander, cup: Cup): CupEntry | null {
  const alliance = p.alliance ? faction(w, p.alliance) : undefined;
  if (!alliance) return null;
  let entry = pick(cup.entries, p.id);
  if (!entry) {
    entry = { id: p.id, team: alliance.id, name: alliance.name, points: 0, boost: false, counts: {} };
    cup.entries.push(entry);
  }
  return entry.team === alliance.id ? entry : null;
}

function score(p: Commander, entry: CupEntry, amount: number): void {
  const before = entry.points;
  entry.points = Math.min(CAP, before + amount * (entry.boost ? 2 : 1));
  if (!p.bot) earn(fresh(p), STEPS.filter((step) => before < step && entry.points >= step).length);
}

/** Counts a human's units towards the discipline. Points come from whole steps of the running count. */
export function contribution(w: World, p: Commander, kind: string, n: number): void {
  if (!p.alliance || !Number.isSafeInteger(n) || n <= 0) return;
  const cup = tick(w);
  const task = ROUNDS[cup.round % CUP_ROUNDS]!.tasks.find(([goal]) => goal === kind);
  if (!task) return;
  const entry = enter(w, p, cup);
  if (!entry || entry.points >= CAP) return;
  const [, worth, step = 1] = task;
  const before = entry.counts[kind] ?? 0;
  const after = Math.min(MAX_COUNT, before + n);
  entry.counts[kind] = after;
  score(p, entry, (Math.floor(after / step) - Math.floor(before / step)) * worth);
}

/** A computer commander's work for one production visit. */
export function botCycle(w: World, p: Commander): void {
  const cup = tick(w);
  const entry = enter(w, p, cup);
  if (!entry) return;
  const specialties = p.alliance === 'ash' ? [2, 5] : [0, 3];
  const land = w.tiles.filter((tile) => tile.owner === p.id).length;
  const bonuses = [specialties.includes(cup.round % CUP_ROUNDS), p.buildings.hq >= 8, land >= 5];
  score(p, entry, 1 + bonuses.filter(Boolean).length);
}

/** Handles `duelBoost` and `duelBuy`. */
export function order(w: World, p: Commander, { type, id }: { type: string; id?: unknown }): boolean {
  const cup = tick(w);
  if (type === 'duelBoost') return boost(w, p, cup, id);
  return type === 'duelBuy' && typeof id === 'string' && Object.hasOwn(SHOP, id) && buy(w, p, id as ShopItem);
}

/** Once per cup, the rest of the commander's round counts double. */
function boost(w: World, p: Commander, cup: Cup, id: unknown): boolean {
  const wallet = fresh(p);
  const current = cupOf(cup.round);
  if (id !== String(cup.round) || wallet.boost === current) return false;
  const entry = enter(w, p, cup);
  if (!entry || entry.points >= CAP) return false;
  wallet.boost = current;
  entry.boost = true;
  return true;
}

function buy(w: World, p: Commander, id: ShopItem): boolean {
  const wallet = fresh(p);
  const { cost, n, fr, en } = SHOP[id];
  if (wallet.tokens < cost) return false;
  wallet.tokens -= cost;
  if (id === 'parts') {
    drone.fresh(p);
    p.drone!.parts += n;
  } else {
    p[id] += n;
  }
  tell(w, p, `${fr} +${n}`, `${en} +${n}`);
  return true;
}

export function view(w: World, p: Commander): CupView {
  const cup = tick(w);
  const { round, table, last, champions, entries } = cup;
  const me = pick(entries, p.id);
  const banner = me?.team ?? p.alliance;
  const members = entries
    .filter((entry) => entry.team === banner)
    .map(({ id, points, boost: doubled }) => ({ id, points, boost: doubled }));
  return { round, rows: board(w, cup), table, last, champions, ...(me && { me }), members, wallet: fresh(p) };
}

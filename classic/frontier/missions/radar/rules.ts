import { teamOf, tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { March } from '../../battles/march/rules.ts';
import { mix } from '../../../../shared/random-stream.ts';
import {
  boardLeft,
  CLUES,
  MATCH,
  OBSERVATORY,
  PERIOD,
  SEASON_MARGIN,
  type SignalReward,
  SIGNALS,
  TROOPS_PER_RANK,
} from './tables.ts';

/** An incident on the board; once answered it travels with its march. */
export interface RadarSignal {
  id: string;
  tile: number;
  /** Row of `SIGNALS`. */
  kind: number;
  /** 1 to 3. */
  rank: number;
  /** The order being carried out, and whether it has been switched; only once sent. */
  choice?: number;
  changed?: boolean;
}

export interface RadarLog {
  /** Toward the next observatory, 0 to 3. */
  clues: number;
  cleared: number;
  observatories: number;
  /** Signals of the current board already resolved. */
  used: string[];
  /** The last five results, newest first; `at` is play time. */
  recent: { kind: number; choice: number; at: number; loot: SignalReward }[];
}

/** What a seat sees, as `radarBoard`. */
export interface RadarBoard extends RadarLog {
  offers: RadarSignal[];
  /** Play seconds until the next board. */
  left: number;
  active: (RadarSignal & { army: number; kindOfMarch: 'signal' | 'survey'; end: number })[];
}

/** Results that the log keeps, and ordinary signals of one board. */
export const RECENT = 5;
export const MAX_OFFERS = 5;

export function fresh(p: Commander): RadarLog {
  p.radarLog ??= { clues: 0, cleared: 0, observatories: 0, used: [], recent: [] };
  return p.radarLog;
}

const roundOf = (w: Pick<World, 'time'>): number => Math.floor(w.time / PERIOD);

/** Prefix of the ids of a board's ordinary signals. */
const boardId = (w: World): string => `sig:${w.season}:${roundOf(w)}:`;

type SignalMarch = March & { kind: 'signal' | 'survey'; signal: RadarSignal };

/** The commander's marches to signals, and surveys on site. */
const missions = (w: World, p: Commander): SignalMarch[] =>
  w.marches.filter(
    (march): march is SignalMarch =>
      march.id === p.id && (march.kind === 'signal' || march.kind === 'survey') && !!march.signal,
  );

/** Sectors around the home, row by row. Ownership does not count, so that the board stays put while sectors change hands. */
function surroundings(w: World, home: number, reach: number): number[] {
  const { x: column, y: row } = tileOf(w, home);
  const out: number[] = [];
  for (let y = Math.max(0, row - reach); y <= Math.min(w.h - 1, row + reach); y++) {
    for (let x = Math.max(0, column - reach); x <= Math.min(w.w - 1, column + reach); x++) {
      const tile = tileOf(w, x + y * w.w);
      if (tile.kind !== 'base' && tile.id !== home) out.push(tile.id);
    }
  }
  return out;
}

/** The board of the current round, drawn again whenever it is needed. */
function offers(w: World, p: Commander): RadarSignal[] {
  const level = p.buildings.radar;
  if (!level) return [];
  const { clues, observatories, used } = fresh(p);
  const seed = mix(w.season * 1097 + roundOf(w) * 71 + p.home);
  const sectors = surroundings(w, p.home, 4 + Math.floor(level / 3));
  const slots = Math.min(MAX_OFFERS, 3 + Math.floor((level - 1) / 6));
  const ranks = Math.min(3, 1 + Math.floor(level / 4));
  const board: RadarSignal[] = [];
  for (let slot = 0; slot <= slots && sectors.length; slot++) {
    // A slot that offers nothing keeps its sector, so that the others stay where they are.
    const tile = sectors.splice(mix(seed + 13 * slot) % sectors.length, 1)[0]!;
    if (slot === 0) {
      if (clues === CLUES) board.push({ id: `obs:${w.season}:${observatories}`, tile, kind: OBSERVATORY, rank: 3 });
      continue;
    }
    const id = boardId(w) + slot;
    const rank = 1 + (mix(seed + 31 * slot) % ranks);
    if (!used.includes(id)) board.push({ id, tile, kind: (seed + slot) % OBSERVATORY, rank });
  }
  return board;
}

/** What a signal pays for the order chosen, to a squad of these hero branches. */
export function reward(
  { kind, rank, choice = 0 }: Pick<RadarSignal, 'kind' | 'rank' | 'choice'>,
  branches: readonly string[],
): SignalReward {
  const option = SIGNALS[kind]!.options[choice]!;
  const match = branches.includes(option.branch);
  const factor = (1 + 0.45 * (rank - 1)) * (match ? MATCH.factor : 1);
  const loot: SignalReward = {};
  for (const key of Object.keys(option.reward) as (keyof SignalReward)[]) {
    const amount = option.reward[key] ?? 0;
    loot[key] = key === 'tickets' ? amount : Math.ceil(amount * factor);
  }
  if (match) loot.xp = (loot.xp ?? 0) + MATCH.xp;
  return loot;
}

export function view(w: World, p: Commander): RadarBoard {
  const active = missions(w, p);
  return {
    ...fresh(p),
    offers: offers(w, p).filter((offer) => !active.some((march) => march.signal.id === offer.id)),
    left: boardLeft(w.time),
    active: active.map(({ signal, army, kind, end }) => ({ ...signal, army, kindOfMarch: kind, end })),
  };
}

/** Handles `signal` and `redirect`. */
export function order(
  w: World,
  p: Commander,
  { type, id, army, choice }: { type: string; id?: unknown; army?: unknown; choice?: unknown },
  s: Pick<EngineServices, 'canSend' | 'free' | 'march'>,
): boolean {
  if (choice !== 0 && choice !== 1) return false;
  const sent = missions(w, p).find((march) => march.signal.id === id);
  if (type === 'signal') return !sent && answer(w, p, id, army, choice, s);
  if (type !== 'redirect' || sent?.kind !== 'survey') return false;
  const { signal } = sent;
  if (signal.changed || signal.choice === choice) return false;
  signal.choice = choice;
  signal.changed = true;
  return true;
}

function answer(
  w: World,
  p: Commander,
  id: unknown,
  army: unknown,
  choice: number,
  s: Pick<EngineServices, 'canSend' | 'free' | 'march'>,
): boolean {
  if (typeof army !== 'number' || !s.canSend(w, p, army) || w.left < SEASON_MARGIN) return false;
  const offer = offers(w, p).find((entry) => entry.id === id);
  if (!offer) return false;
  const troops = TROOPS_PER_RANK * offer.rank;
  if (s.free(w, p) < troops) return false;
  s.march(w, p, p.home, offer.tile, 'signal', army, troops);
  w.marches.at(-1)!.signal = { ...offer, choice, changed: false };
  return true;
}

type ArrivalServices = Pick<EngineServices, 'branch' | 'experience' | 'march' | 'missionEvent' | 'report'>;

/** Called for an arrived march of the radar, which has already left the list of marches. */
export function radarArrive(w: World, p: Commander, m: March, s: ArrivalServices): void {
  const { signal } = m;
  if (!signal) return;
  if (m.kind === 'signal') {
    const end = w.time + 15 + 5 * signal.rank;
    w.marches.push({ ...m, kind: 'survey', from: m.tile, start: w.time, end });
    return;
  }
  collect(w, p, m.army, signal, s);
  s.march(w, p, m.tile, p.home, 'return', m.army, m.regular, null, m.roster);
}

/** Pays a finished survey and notes it in the log. */
function collect(w: World, p: Commander, army: number, signal: RadarSignal, s: ArrivalServices): void {
  const squad = teamOf(p, army);
  const loot = reward(signal, squad.map(s.branch));
  const { xp = 0, ...stocks } = loot;
  s.experience(p, squad, xp);
  for (const key of Object.keys(stocks) as (keyof typeof stocks)[]) p[key] += stocks[key] ?? 0;

  const log = fresh(p);
  const { id, kind, choice = 0 } = signal;
  log.cleared += 1;
  if (kind === OBSERVATORY) {
    log.observatories += 1;
    log.clues = 0;
  } else {
    log.clues = Math.min(CLUES, log.clues + 1);
  }
  log.used = [...log.used, id].filter((entry) => entry.startsWith(boardId(w)));
  log.recent = [{ kind, choice, at: w.time, loot }, ...log.recent].slice(0, RECENT);

  const { fr, en } = SIGNALS[kind]!.options[choice]!;
  s.report(w, p, `Radar · ${fr} · récompenses reçues`, `Radar · ${en} · rewards received`);
  s.missionEvent(w, p, 'signals');
}

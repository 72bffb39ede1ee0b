import type { Embassy } from '../../alliance/embassy/rules.ts';
import type { JointBoard } from '../../alliance/joint-front/rules.ts';
import { everyone, faction, factions, player, theme } from '../../engine/lookups.ts';
import type { Alliance, Commander, Cost, Realm, Seat, Tile, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { ConvoyDelivery, SupplyConvoy } from '../convoy/rules.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import type { SeasonPaths } from '../passages/rules.ts';
import type { AllianceWar, WarHistoryEntry } from '../war/plans.ts';
import type { SeasonArchive } from './archive.ts';
import {
  CAPITAL_REGION,
  CROWN_EPS,
  CRYSTAL_LEVEL,
  HOLD,
  POLAR_NIGHT,
  PRIORITIES,
  PROJECTS,
  SECTOR_POINTS,
  WAR_MUSTER,
} from './tables.ts';
import type { Priority, ProjectId } from './tables.ts';

/** The side that holds the capital and the needed cities, and since when. */
export interface CrownHold {
  id: string;
  start: number;
}

/** A side's time on the throne this season, in seconds. */
export interface ReignRecord {
  id: string;
  /** Its name when it first reigned. */
  name: string;
  duration: number;
}

/** What a commander did for the season. */
export interface SeasonLedgerRow {
  id: string;
  /** Sectors taken. */
  captures: number;
  /** Headquarters sieges won as attacker and held as defender. */
  sieges: number;
  defenses: number;
  /** Convoys escorted for the winning side. */
  convoys: number;
  /** Alliance wars won with a share in them. */
  wars: number;
  /** Paid for the season's priority. */
  points: number;
  cores: number;
  /** Season points by source, each present once it paid. */
  networkPoints?: number;
  capturePoints?: number;
  crownPoints?: number;
}

export type LedgerCounter = Exclude<keyof SeasonLedgerRow, 'id'>;
/** Sources of season points that the ledger keeps apart. */
export type PointSource = 'networkPoints' | 'capturePoints' | 'crownPoints';

/** The territory season; times are play seconds. */
export interface TarrowenState {
  /** Earliest next working pass. */
  next: number;
  nextIncome: number;
  /** Next attempt of the computer alliances to declare a war. */
  nextWar: number;
  /** Earliest start of the next supply convoy. */
  nextConvoy: number;
  /** Convoys started this season. */
  serial?: number;
  convoy: SupplyConvoy | null;
  /** Finished convoys, newest first. */
  deliveries: ConvoyDelivery[];
  hold: CrownHold | null;
  /** Sides crowned this season, in order. */
  crowned: string[];
  wars: AllianceWar[];
  /** Finished wars, newest first; kept across seasons, like the archives. */
  history: WarHistoryEntry[];
  seasons: SeasonArchive[];
  /** When the ledger began. */
  tracked: number;
  /** It began after the season. */
  partial: boolean;
  /** Points have been credited by source since the season began. */
  tracksPoints?: boolean;
  stats: SeasonLedgerRow[];
  /** The winning side of every war of this season. */
  wins: string[];
  reigns: ReignRecord[];
  /** The side on the throne, and from when its reign counts. */
  reigning: CrownHold | null;
  paths: SeasonPaths;
  joint: JointBoard;
  embassy: Embassy;
}

type Member = Pick<Commander, 'id' | 'alliance'>;

/** Before the id of a commander who is a side of his own. */
export const SOLO = 'solo:';

/** Sides are what the territory season counts: an alliance, or a commander without one. */
export function sideOf(p: Member): string;
export function sideOf(p: Member | null | undefined): string | undefined;
export function sideOf(p: Member | null | undefined): string | undefined {
  return p ? p.alliance || SOLO + p.id : undefined;
}

/** Every commander of a side, in the order of all loops over commanders. */
export function memberOf<P extends Member>(w: { players: P[]; bots?: P[] }, side: string): P[] {
  return everyone(w).filter((p) => sideOf(p) === side);
}

type Sides<P> = Pick<Realm, 'alliances' | 'botAlliances'> & { players: P[]; bots?: P[] };

/** The alliance or the independent commander behind a side. */
export function sideEntity<P extends Seat>(w: Sides<P>, side: string): Alliance | P | undefined {
  if (!side.startsWith(SOLO)) return faction(w, side);
  const p = player(w, side.slice(SOLO.length));
  return p?.alliance ? undefined : p;
}

export function sideName(w: Sides<Seat>, side: string): string {
  return sideEntity(w, side)?.name ?? '—';
}

/** Reports to the human members of an alliance. */
export function reportAlliance(
  w: Pick<World, 'time' | 'players'>,
  alliance: string,
  fr: string,
  en: string,
  s: Pick<EngineServices, 'report'>,
): void {
  for (const p of w.players) if (p.alliance === alliance) s.report(w, p, fr, en);
}

type Place = Pick<Tile, 'x' | 'y' | 'kind'>;
type Board = Pick<Realm, 'w' | 'h'>;

/** A tile's row in `REGIONS`. Diagonals belong to north and south. */
export function regionOf(w: Board, tile: Place): number {
  if (tile.kind === 'core') return CAPITAL_REGION;
  const dx = 2 * tile.x - w.w + 1;
  const dy = 2 * tile.y - w.h + 1;
  if (Math.abs(dx) > Math.abs(dy)) return dx > 0 ? 1 : 3;
  return dy > 0 ? 2 : 0;
}

/** Cities and the capital's core: what sides fight for. */
export function objectiveTile(tile: Pick<Tile, 'kind'> | null | undefined): boolean {
  return tile?.kind === 'city' || tile?.kind === 'core';
}

const compasses = new Map<number, Int16Array>();

/**
 * The neighbours of every tile of a square board, four entries a tile: left, right, up, down; −1 beyond an edge.
 * This order decides all ties between searches. Shared: not to be changed.
 */
export function neighbours(width: number): Int16Array {
  const known = compasses.get(width);
  if (known) return known;
  const table = new Int16Array(4 * width * width).fill(-1);
  for (let id = 0; id < width * width; id++) {
    const x = id % width;
    if (x > 0) table[4 * id] = id - 1;
    if (x < width - 1) table[4 * id + 1] = id + 1;
    if (id >= width) table[4 * id + 2] = id - width;
    if (id < width * (width - 1)) table[4 * id + 3] = id + width;
  }
  compasses.set(width, table);
  return table;
}

/** Ids of the tiles beside a tile: left, right, up, down. */
export function adjacent(w: Pick<Realm, 'w'>, id: number): number[] {
  const table = neighbours(w.w);
  const out: number[] = [];
  for (let i = 4 * id; i < 4 * id + 4; i++) if (table[i] >= 0) out.push(table[i]);
  return out;
}

/** What a linked sector pays its owner at every network payment. */
export function sectorPoints(w: Pick<Realm, 'season'>, tile: Pick<Tile, 'kind' | 'level'>): number {
  const { kind, level } = tile;
  if (kind === 'base') return 0;
  const points = (SECTOR_POINTS[kind] ?? 1) + level - 1;
  return (kind === 'relay' || kind === 'core') && theme(w) === POLAR_NIGHT ? 2 * points : points;
}

export const priorityOf = (w: Pick<Realm, 'season'>): Priority => PRIORITIES[theme(w)];

export function matchesPriority(rule: Priority, tile: Pick<Tile, 'kind' | 'level'>): boolean {
  return rule.kind ? tile.kind === rule.kind : tile.kind !== 'base' && tile.level >= rule.level!;
}

/** Linked sectors of the commander itself that the season's priority pays for. */
export function seasonalSites(
  w: Pick<Realm, 'season' | 'tiles'>,
  p: Pick<Commander, 'id'>,
  net: SupplyNetwork,
): number {
  const rule = priorityOf(w);
  let count = 0;
  for (const tile of w.tiles) {
    if (tile.owner === p.id && matchesPriority(rule, tile) && net.linked.has(tile.id)) count++;
  }
  return count;
}

/** Level of a project of the commander's alliance; 0 for an independent. */
export function projectLevel(
  w: Pick<Realm, 'alliances' | 'botAlliances'>,
  p: Pick<Commander, 'alliance'>,
  id: ProjectId,
): number {
  return (p.alliance && faction(w, p.alliance)?.projects?.[id]?.level) || 0;
}

export function projectCost(id: ProjectId, level: number, count: number): Pick<Cost, 'food' | 'metal' | 'cores'> {
  const { food, metal } = PROJECTS[id];
  return { food: food * count, metal: metal * count, cores: level >= CRYSTAL_LEVEL ? count : 0 };
}

/** Every side by season score, the winner first. Equal scores keep alliances ahead of independents. */
export function seasonOrder<P extends Seat>(w: Sides<P>): (Alliance | P)[] {
  return [...factions(w), ...everyone(w).filter((p) => !p.alliance)].sort((a, b) => b.score - a.score);
}

/** The commander's row in the season ledger, opened on first use. */
export function ledger(w: World, id: string): SeasonLedgerRow {
  const { stats } = w.tarrowen;
  const known = stats.find((row) => row.id === id);
  if (known) return known;
  const row = { id, captures: 0, sieges: 0, defenses: 0, convoys: 0, wars: 0, points: 0, cores: 0 };
  stats.push(row);
  return row;
}

export function credit(w: World, p: Pick<Commander, 'id'>, counter: LedgerCounter, n: number): void {
  const row = ledger(w, p.id);
  row[counter] = (row[counter] ?? 0) + n;
}

/** Deeds earn war points now: the muster is over, and the war is not. */
export const isScored = (w: Pick<World, 'time'>, { legacy, start, end }: AllianceWar): boolean =>
  !legacy && w.time >= start + WAR_MUSTER && w.time < end;

/** True when the side can no longer complete a hold of the crown before the season ends. */
export function tooLate(
  w: { time: number; left: number; tarrowen?: { hold: CrownHold | null } | null },
  side: string,
): boolean {
  const hold = w.tarrowen?.hold;
  return hold?.id === side ? hold.start + HOLD > w.time + w.left + CROWN_EPS : w.left <= HOLD;
}

import type { Embassy } from '../../alliance/embassy/rules.ts';
import type { JointBoard } from '../../alliance/joint-front/rules.ts';
import { theme } from '../../ground/lookups.ts';
import type { Commander, Cost, Realm, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { ConvoyDelivery, SupplyConvoy } from '../convoy/rules.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import type { SeasonPaths } from '../passages/rules.ts';
import type { AllianceWar, WarHistoryEntry } from '../war/plans.ts';
import type { SeasonArchive } from './archive.ts';
import {
  CROWN_EPS,
  CRYSTAL_LEVEL,
  HOLD,
  POLAR_NIGHT,
  PRIORITIES,
  type Priority,
  type ProjectId,
  PROJECTS,
  SECTOR_POINTS,
  WAR_MUSTER,
} from './tables.ts';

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

export function projectCost(id: ProjectId, level: number, count: number): Pick<Cost, 'food' | 'metal' | 'cores'> {
  const { food, metal } = PROJECTS[id];
  return { food: food * count, metal: metal * count, cores: level >= CRYSTAL_LEVEL ? count : 0 };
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

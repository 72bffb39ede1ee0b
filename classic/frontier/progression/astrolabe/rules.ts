import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { type FocusId, type ObjectiveId, type Stage, TRACKS, type TrackId } from './tables.ts';

/** The stage under construction, always the one of index `level`; play seconds. */
export interface AstrolabeJob {
  start: number;
  end: number;
  /** Present and true only when started with the host's fast timers. */
  fast?: true;
}

/** A season's recorded constellation: the three challenges that made it. */
export interface Constellation {
  season: number;
  tracks: TrackId[];
}

/** This season's journal. */
export interface SkyJournal {
  season: number;
  /** Every challenge's progress, 0 to its goal. */
  values: Record<TrackId, number>;
  /** Distinct routes (1 to 60) already counted for the `roads` challenge. */
  roads: number[];
}

export interface AstrolabeRecord {
  /** Stages built, 0 to 6. */
  level: number;
  job: AstrolabeJob | null;
  /** The active alignment, empty below level 6 and until one is chosen. */
  focus: FocusId | '';
  /** Season in which the alignment was last chosen, 0 before. */
  tuned: number;
  /** Constellations recorded over the commander's whole life. */
  count: number;
  /** The newest constellations first, at most 12. */
  history: Constellation[];
  current: SkyJournal;
}

export type AstrolabeCommand =
  | { type: 'wonderBuild'; level: number }
  | { type: 'wonderFocus'; id: FocusId; season: number };

/** What the lookups read of a commander or of a seat's own record. */
export type Stargazer = Partial<Pick<Commander, 'astrolabe'>>;

const freshJournal = (season: number): SkyJournal => ({
  season,
  values: Object.fromEntries(Object.keys(TRACKS).map((id) => [id, 0])) as Record<TrackId, number>,
  roads: [],
});

export function init(w: Pick<World, 'season'>, p: Commander): AstrolabeRecord {
  return (p.astrolabe ??= {
    level: 0,
    job: null,
    focus: '',
    tuned: 0,
    count: 0,
    history: [],
    current: freshJournal(w.season),
  });
}

// stand-in: astrolabe
export function rollover(_w: World): void {}

// stand-in: astrolabe
export function record(_w: World, _p: Commander | undefined, _kind: string, _n = 1, _route?: number): void {}

// stand-in: astrolabe
export function command(_raw: unknown): AstrolabeCommand | null {
  return null;
}

// stand-in: astrolabe
export function order(_w: World, _p: Commander, _action: unknown, _services: Pick<EngineServices, 'pay'>): boolean {
  return false;
}

// stand-in: astrolabe
export function complete(_p: Commander, _now: number): Stage | null {
  return null;
}

// stand-in: astrolabe
export function enabled(_p: Stargazer, _id: FocusId): boolean {
  return false;
}

// stand-in: astrolabe
export function silhouette(_p: Stargazer): number {
  return 0;
}

// stand-in: astrolabe
export function totals(
  _p: Pick<Commander, 'buildings' | 'heroes' | 'research'> & Partial<Pick<Commander, 'front' | 'elite' | 'outskirts'>>,
): Record<ObjectiveId, number> {
  return { buildings: 0, heroes: 0, roads: 0, stars: 0, tech: 0, districts: 0, elite: 0 };
}

// stand-in: astrolabe
export function required(_stage: number): number {
  return 2;
}

// stand-in: astrolabe
export function achieve(_astrolabe: Pick<AstrolabeRecord, 'current'>): TrackId[] {
  return [];
}

// stand-in: astrolabe
export function validate(w: World): void {
  for (const p of w.players) init(w, p);
}

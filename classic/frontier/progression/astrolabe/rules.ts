import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { isDue } from '../deadline.ts';
import {
  CONSTELLATION,
  FOCUS,
  type FocusId,
  HISTORY,
  type ObjectiveId,
  ROUTES,
  type Stage,
  STAGES,
  TRACKS,
  type TrackId,
} from './tables.ts';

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
interface SkyJournal {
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

type AstrolabeCommand = { type: 'wonderBuild'; level: number } | { type: 'wonderFocus'; id: FocusId; season: number };

/** What the lookups read of a commander or of a seat's own record. */
export type Stargazer = Partial<Pick<Commander, 'astrolabe'>>;

/** What the objectives count. */
export type Builder = Pick<Commander, 'buildings' | 'heroes' | 'research'> &
  Partial<Pick<Commander, 'front' | 'elite' | 'outskirts'>>;

export const TRACK_IDS = Object.keys(TRACKS) as TrackId[];

const freshJournal = (season: number): SkyJournal => ({
  season,
  values: Object.fromEntries(TRACK_IDS.map((id) => [id, 0])) as Record<TrackId, number>,
  roads: [],
});

export function fresh(w: Pick<World, 'season'>, p: Commander): AstrolabeRecord {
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

/** Opens every human's journal of the new season. */
export function rollover(w: World): void {
  for (const p of w.players) fresh(w, p).current = freshJournal(w.season);
}

/** Counts an event of the game towards the season's challenges. The third one completed records a constellation. */
export function record(w: World, p: Commander | undefined, kind: string, n = 1, route?: number): void {
  const id = kind === 'buildDone' || kind === 'researchDone' ? 'works' : kind;
  if (!p || p.bot || !isTrack(id) || !isNumber(n, 1)) return;
  const astrolabe = fresh(w, p);
  const { season, values, roads } = astrolabe.current;
  const { goal } = TRACKS[id];
  if (season !== w.season || values[id] >= goal) return;
  if (id === 'roads') {
    if (!isWhole(route, 1, ROUTES) || roads.includes(route)) return;
    roads.push(route);
  }
  values[id] = Math.min(goal, values[id] + (id === 'roads' ? 1 : Math.floor(n)));
  if (values[id] === goal) chart(w, astrolabe);
}

export const isTrack = (id: unknown): id is TrackId => typeof id === 'string' && Object.hasOwn(TRACKS, id);

/** Writes the season's constellation into the journal, once. */
function chart(w: World, astrolabe: AstrolabeRecord): void {
  const done = achieve(astrolabe);
  if (done.length < CONSTELLATION || astrolabe.history[0]?.season === w.season) return;
  astrolabe.count++;
  astrolabe.history.unshift({ season: w.season, tracks: done.slice(0, CONSTELLATION) });
  astrolabe.history.length = Math.min(HISTORY, astrolabe.history.length);
}

/** Reads one of the two astrolabe commands off the wire. */
export function command(raw: unknown): AstrolabeCommand | null {
  if (!isRecord(raw)) return null;
  const { type, level, season, id } = raw;
  if (type === 'wonderBuild' && isWhole(level, 0, STAGES.length - 1)) return { type, level };
  if (type === 'wonderFocus' && isWhole(season, 1) && isFocus(id)) return { type, id, season };
  return null;
}

export const isFocus = (id: unknown): id is FocusId => typeof id === 'string' && Object.hasOwn(FOCUS, id);

export function order(w: World, p: Commander, action: unknown, services: Pick<EngineServices, 'pay'>): boolean {
  const wanted = command(action);
  if (!wanted) return false;
  const astrolabe = fresh(w, p);
  return wanted.type === 'wonderBuild'
    ? build(w, p, astrolabe, wanted.level, services)
    : align(w, astrolabe, wanted.season, wanted.id);
}

function build(
  w: World,
  p: Commander,
  astrolabe: AstrolabeRecord,
  seen: number,
  services: Pick<EngineServices, 'pay'>,
): boolean {
  const stage = STAGES[astrolabe.level];
  if (!stage || seen !== astrolabe.level || astrolabe.job) return false;
  if (astrolabe.count < stage.records || !p.charters[seen] || p.buildings.hq < stage.hq) return false;
  const sums = totals(p);
  const met = Object.entries(stage.goals).filter(([id, least]) => sums[id as ObjectiveId] >= least);
  if (met.length < required(seen)) return false;
  const { food, metal, cores, hq, seconds } = stage;
  if (!services.pay(w, p, { food, metal, cores, hq, seconds })) return false;
  astrolabe.job = { start: w.time, end: w.time + (p.fastTimers ? FAST_WAIT : seconds) };
  if (p.fastTimers) astrolabe.job.fast = true;
  return true;
}

function align(w: World, astrolabe: AstrolabeRecord, season: number, id: FocusId): boolean {
  if (astrolabe.level < STAGES.length || season !== w.season) return false;
  if (astrolabe.tuned === w.season || astrolabe.focus === id) return false;
  astrolabe.focus = id;
  astrolabe.tuned = w.season;
  return true;
}

/** Ends a due stage and hands it out. */
export function complete(p: Commander, now: number): Stage | null {
  const astrolabe = p.astrolabe;
  if (!astrolabe?.job || !isDue(astrolabe.job, now)) return null;
  astrolabe.job = null;
  return STAGES[astrolabe.level++]!;
}

/** Whether an alignment of the finished astrolabe is in effect. */
export const enabled = (p: Stargazer, id: FocusId): boolean =>
  p.astrolabe?.focus === id && p.astrolabe.level === STAGES.length;

/** The stages that everybody sees. */
export const silhouette = (p: Stargazer): number => p.astrolabe?.level ?? 0;

const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0);
const owned = (levels: Record<string, number> | number[]): number =>
  Object.values(levels).filter((level) => level > 0).length;

/** What the stages' objectives count. */
export function totals(p: Builder): Record<ObjectiveId, number> {
  const stars = p.front?.stars ?? [];
  return {
    buildings: owned(p.buildings),
    heroes: owned(p.heroes),
    roads: owned(stars),
    stars: sum(stars),
    tech: sum(Object.values(p.research)),
    districts: owned(p.outskirts?.levels ?? []),
    elite: sum(p.elite?.medals ?? []),
  };
}

/** How many objectives a stage asks for. */
export const required = (stage: number): number => (stage < 4 ? 2 : 3);

/** The season's completed challenges, in table order. */
export const achieve = ({ current }: Pick<AstrolabeRecord, 'current'>): TrackId[] =>
  TRACK_IDS.filter((id) => current.values[id] >= TRACKS[id].goal);

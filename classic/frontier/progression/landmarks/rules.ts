import type { Command, Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { TownLayout } from '../town-layouts/rules.ts';
import type { FairGoal, MonumentGate, MonumentStat } from './tables.ts';

export interface PlazaRecord {
  /** Owned landmarks and their levels, 1 to 5. */
  levels: Record<string, number>;
  seals: number;
  /** Fairs completed. */
  fairs: number;
  /** Allies may visit the town. */
  open: boolean;
  /** Commander whose town this one is visiting. */
  guest: string | null;
  /** Praises received from allies. */
  thanks: number;
  /** Play time from which this commander may praise again. */
  nextVisit: number;
  /** The running fair and its progress, which may hold fractions. */
  goal: FairGoal | null;
  count: number;
  /** Play time from which a new fair may start. */
  ready: number;
  /** Givers of the unopened gift chests, newest first, at most 20. */
  boxes: string[];
  /** Chests opened over time. */
  received: number;
}

/** What a visitor sees of a town: its looks, never its supplies, queues or formations. */
export interface Skyline {
  id: string;
  name: string;
  /** Levels as far as they change a building's picture; the headquarters' is exact. */
  buildings: Record<string, number>;
  layout: TownLayout;
  land: 1;
  plaza: { levels: Record<string, number> };
  astrolabe?: { level: number };
  outskirts?: { levels: number[] };
  elite?: { display: number };
}

export interface VisitView {
  /** Home sectors of the towns that may be visited. */
  towns: number[];
  town: Skyline | null;
}

/** What the bonuses read of a commander or of a seat's own record. */
export type Owner = Partial<Pick<Commander, 'plaza'>>;

/** What the gates read. */
export type Founder = Pick<Commander, 'buildings' | 'research' | 'heroes'> &
  Partial<Pick<Commander, 'plaza' | 'outskirts' | 'front' | 'league' | 'shipping' | 'elite'>>;

/** The engine's placement test. */
export type CanPlace = (p: Commander, id: string, x: number, y: number) => boolean;

// stand-in: landmarks
export function isMonument(_value: unknown): boolean {
  return false;
}

export function init(p: Commander): PlazaRecord {
  return (p.plaza ??= {
    levels: {},
    seals: 0,
    fairs: 0,
    open: false,
    guest: null,
    thanks: 0,
    nextVisit: 0,
    goal: null,
    count: 0,
    ready: 0,
    boxes: [],
    received: 0,
  });
}

// stand-in: landmarks
export function values(_p: Founder): Record<MonumentGate, number> {
  return { hq: 0, sites: 0, science: 0, stars: 0, heroes: 0, league: 0, cargo: 0, fairs: 0, medals: 0 };
}

// stand-in: landmarks
export function bonus(_p: Owner, _stat: MonumentStat): number {
  return 0;
}

// stand-in: landmarks
export function price(_p: Owner, _id: string): { seals: number; metal: number; cores: number } | null {
  return null;
}

// stand-in: landmarks
export function botGift(_w: World, _p: Commander): void {}

// stand-in: landmarks
export function advance(_w: World, _p: Commander, _kind: string, _n: number): void {}

// stand-in: landmarks
export function order(_w: World, _p: Commander, _command: Command, _services: Pick<EngineServices, 'everyone'>): boolean {
  return false;
}

// stand-in: landmarks
export function view(_w: World, _p: Commander, _services: Pick<EngineServices, 'everyone'>): VisitView {
  return { towns: [], town: null };
}

// stand-in: landmarks
export function validate(w: World, _canPlace: CanPlace): void {
  for (const p of w.players) init(p);
}

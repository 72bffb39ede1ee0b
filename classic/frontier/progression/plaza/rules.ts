import { ally } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { silhouette, totals } from '../astrolabe/rules.ts';
import { isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import type { TownLayout } from '../urban/rules.ts';
import {
  FAIR_PAUSE,
  FAIR_SEALS,
  type FairGoal,
  FIRST_GIFT,
  GIFT_PAUSE,
  goals,
  MAX_BOXES,
  MAX_LEVEL,
  type MonumentGate,
  type MonumentId,
  monuments,
  type MonumentStat,
  SEALS,
  STAT_STEP,
} from './tables.ts';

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
type Founder = Pick<Commander, 'buildings' | 'research' | 'heroes'> &
  Partial<Pick<Commander, 'plaza' | 'outskirts' | 'front' | 'league' | 'shipping' | 'elite'>>;

/** The engine's placement test. */
type CanPlace = (p: Commander, id: string, x: number, y: number) => boolean;

export const isMonument = (value: unknown): value is MonumentId =>
  typeof value === 'string' && Object.hasOwn(monuments, value);

const isGoal = (value: unknown): value is FairGoal => typeof value === 'string' && Object.hasOwn(goals, value);

export function fresh(p: Commander): PlazaRecord {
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

/** The progress that the landmarks' gates ask for. */
export function values(p: Founder): Record<MonumentGate, number> {
  const { districts, tech, stars, heroes, elite } = totals(p);
  return {
    hq: p.buildings.hq,
    sites: districts,
    science: tech,
    stars,
    heroes,
    league: p.league?.cleared ?? 0,
    cargo: p.shipping?.delivered ?? 0,
    fairs: p.plaza?.fairs ?? 0,
    medals: elite,
  };
}

/** What the landmarks add to one value of the town, also while they are in storage. */
export function bonus(p: Owner, stat: MonumentStat): number {
  const levels = p.plaza?.levels;
  if (!levels) return 0;
  let total = 0;
  for (const id in levels) if (monuments[id as MonumentId].stat === stat) total += levels[id]!;
  return total * STAT_STEP[stat];
}

/** Price of a landmark's next level; null at the top. The town's first landmark is a gift. */
export function price(p: Owner, id: string): { seals: number; metal: number; cores: number } | null {
  const level = p.plaza?.levels[id] ?? 0;
  if (!isMonument(id) || level >= MAX_LEVEL) return null;
  if (id === 'fountain' && level === 0) return { seals: 0, metal: 0, cores: 0 };
  return { seals: SEALS[level]!, metal: 50 * (level + 1) ** 2, cores: 2 * level };
}

const isAlly = (p: Commander, q: Commander): boolean => p.id !== q.id && ally(p, q);

const mayVisit = (p: Commander, q: Commander): boolean => isAlly(p, q) && (q.bot || q.plaza?.open) === true;

function giveBox(from: Commander, to: Commander): void {
  const plaza = fresh(to);
  plaza.boxes = [from.name, ...plaza.boxes].slice(0, MAX_BOXES);
}

function giveBoxes(w: World, from: Commander): void {
  for (const q of w.players) if (isAlly(from, q)) giveBox(from, q);
}

/** A computer rival that takes a sector sends gifts to its human allies, from time to time. */
export function botGift(w: World, p: Commander): void {
  if (!p.bot || w.time < (p.nextCivicGift ?? FIRST_GIFT)) return;
  p.nextCivicGift = w.time + GIFT_PAUSE;
  giveBoxes(w, p);
}

/** Counts an activity towards the running fair. */
export function advance(w: World, p: Commander, kind: string, n: number): void {
  const plaza = p.plaza;
  if (!plaza?.goal || plaza.goal !== kind || !(n > 0)) return;
  plaza.count += n;
  if (plaza.count < goals[plaza.goal]) return;
  plaza.count = 0;
  plaza.goal = null;
  plaza.ready = w.time + FAIR_PAUSE;
  plaza.fairs++;
  plaza.seals += FAIR_SEALS;
  giveBoxes(w, p);
  tell(
    w,
    p,
    `Fête réussie · +${FAIR_SEALS} sceaux · Cadeaux envoyés aux alliés`,
    `Fair complete · +${FAIR_SEALS} seals · Gifts sent to allies`,
  );
}

type PlazaOrder = Order<
  'plazaFair' | 'plazaLevel' | 'plazaStore' | 'plazaBoxes' | 'plazaVisit' | 'plazaPraise' | 'plazaShare'
>;

export function order(
  w: World,
  p: Commander,
  command: PlazaOrder,
  services: Pick<EngineServices, 'everyone'>,
): boolean {
  const plaza = fresh(p);
  switch (command.type) {
    case 'plazaShare':
      return share(w, p, command.enabled);
    case 'plazaVisit':
      return visit(p, command.tile, host(w, p, command.tile, services));
    case 'plazaPraise':
      return praise(w, p, host(w, p, command.tile, services));
    case 'plazaBoxes':
      return openBoxes(p);
    case 'plazaFair':
      if (!isGoal(command.id) || plaza.ready > w.time || plaza.goal === command.id) return false;
      plaza.goal = command.id;
      plaza.count = 0;
      return true;
    case 'plazaStore':
      if (!isMonument(command.id) || !Object.hasOwn(p.layout, command.id)) return false;
      delete p.layout[command.id];
      return true;
    case 'plazaLevel':
      return isMonument(command.id) && raise(p, command.id, command.level);
  }
}

/** The commander at home on a sector, if its town may be visited. */
const host = (
  w: World,
  p: Commander,
  tile: number,
  services: Pick<EngineServices, 'everyone'>,
): Commander | undefined => services.everyone(w).find((q) => q.home === tile && mayVisit(p, q));

/** Opens the town to allies, or closes it and sends its visitors away. */
function share(w: World, p: Commander, enabled: boolean): boolean {
  p.plaza.open = enabled;
  if (!enabled) for (const q of w.players) if (q.plaza?.guest === p.id) q.plaza.guest = null;
  return true;
}

function visit(p: Commander, tile: number, town: Commander | undefined): boolean {
  if (tile !== -1 && !town) return false;
  p.plaza.guest = town?.id ?? null;
  return true;
}

function praise(w: World, p: Commander, town: Commander | undefined): boolean {
  if (!town || p.plaza.guest !== town.id || w.time < p.plaza.nextVisit) return false;
  p.plaza.nextVisit = w.time + GIFT_PAUSE;
  p.plaza.seals++;
  if (town.bot) return true;
  fresh(town).thanks++;
  giveBox(p, town);
  return true;
}

function openBoxes(p: Commander): boolean {
  const n = p.plaza.boxes.length;
  if (n === 0) return false;
  p.plaza.seals += n;
  p.plaza.received += n;
  p.cores += n;
  p.plaza.boxes = [];
  return true;
}

function raise(p: Commander, id: MonumentId, seen: number): boolean {
  const { plaza } = p;
  const level = plaza.levels[id] ?? 0;
  const cost = price(p, id);
  if (!cost || seen !== level || values(p)[monuments[id].gate] < monuments[id].need) return false;
  if (plaza.seals < cost.seals || p.metal < cost.metal || p.cores < cost.cores) return false;
  plaza.seals -= cost.seals;
  p.metal -= cost.metal;
  p.cores -= cost.cores;
  plaza.levels[id] = level + 1;
  return true;
}

/** The towns that a seat may visit, and the one it is in. */
export function view(w: World, p: Commander, services: Pick<EngineServices, 'everyone'>): VisitView {
  const { guest } = fresh(p);
  const hosts = services.everyone(w).filter((q) => mayVisit(p, q));
  const town = hosts.find((q) => q.id === guest);
  return { towns: hosts.map((q) => q.home), town: town ? skyline(town) : null };
}

/** Levels at which a building's picture changes. */
const shownLevel = (level: number): number => [18, 8, 3].find((step) => level >= step) ?? 1;

/** Built field by field: nothing else of a commander may reach a visitor. */
export function skyline(q: Commander): Skyline {
  const built = Object.entries(q.buildings).filter(([, level]) => level > 0);
  const placed = Object.entries(q.layout).filter(([id]) => isMonument(id) || q.buildings[id]! > 0);
  const level = silhouette(q);
  return {
    id: q.id,
    name: q.name,
    buildings: Object.fromEntries(built.map(([id, reached]) => [id, id === 'hq' ? reached : shownLevel(reached)])),
    layout: Object.fromEntries(placed.map(([id, { x, y }]) => [id, { x, y }])),
    land: 1,
    plaza: { levels: { ...q.plaza?.levels } },
    ...(level > 0 && { astrolabe: { level } }),
    ...(q.outskirts && {
      outskirts: { levels: q.outskirts.levels.map((reached) => (reached >= 4 ? 4 : Math.min(1, reached))) },
    }),
    ...(q.elite && { elite: { display: q.elite.display } }),
  };
}

export function check(w: World, canPlace: CanPlace): void {
  if (!w.players.every((p) => recordHolds(fresh(p)) && monumentsHold(p, canPlace))) {
    throw new Error('Invalid city collection');
  }
}

const recordHolds = (plaza: PlazaRecord): boolean =>
  isRecord(plaza.levels) &&
  Object.entries(plaza.levels).every(([id, level]) => isMonument(id) && isWhole(level, 1, MAX_LEVEL)) &&
  typeof plaza.open === 'boolean' &&
  [plaza.seals, plaza.fairs, plaza.received, plaza.thanks].every((count) => isWhole(count, 0)) &&
  [plaza.nextVisit, plaza.ready, plaza.count].every((amount) => isNumber(amount, 0)) &&
  (plaza.guest === null || typeof plaza.guest === 'string') &&
  (plaza.goal === null || (isGoal(plaza.goal) && plaza.count < goals[plaza.goal])) &&
  Array.isArray(plaza.boxes) &&
  plaza.boxes.length <= MAX_BOXES &&
  plaza.boxes.every((giver) => typeof giver === 'string' && giver.length <= 128);

const monumentsHold = (p: Commander, canPlace: CanPlace): boolean =>
  Object.entries(p.layout).every(
    ([id, spot]) => !isMonument(id) || (p.plaza.levels[id]! >= 1 && canPlace(p, id, spot.x, spot.y)),
  );

import type { Order } from '../../engine/commands.ts';
import type { Commander } from '../../ground/records.ts';
import type { BuildingId } from '../../ground/vocabulary.ts';
import { isNumber, isRecord } from '../../../../shared/input-checks.ts';
import { MAX_XP, PEOPLE, type PersonId, POINTS, POSTS, SETTLE, TRAINING } from './tables.ts';

export interface Resident {
  /** Building id of the post; null while unassigned. */
  site: BuildingId | null;
  /** Seconds spent at a post, 0 to 86400. */
  xp: number;
  /** Seconds since the last change of post, 0 to 45; 0 while unassigned. */
  shift: number;
}

/** Rescued residents by person id, in the order of rescue. */
export type Residents = Partial<Record<PersonId, Resident>>;

/** What the bonus lookups read of a commander or of a seat's own record. */
export type Town = Partial<Pick<Commander, 'residents'>>;

type Counter = 'healed' | 'gathered' | 'signals' | 'contracts' | 'works';

interface Deeds {
  life?: Partial<Record<Counter, number>>;
  chapter?: number;
}

/** The lasting records that rescues ask for; the host's commander and the seat's own record name two of them apart. */
type Achiever = Pick<Commander, 'buildings' | 'research'> & {
  front?: { stars: unknown[] };
  journal?: Deeds;
  operationsBook?: Deeds | null;
  defenseRecord?: { best: number[] };
  breach?: { record?: { best: number[] } | null } | null;
};

/** Slack for seconds added up in fractions. */
const EPSILON = 1e-7;

/** Posted residents' settled bonuses. Almost every formula of the game asks for one, so they are added up once. */
interface BonusTable {
  /** Bonus points by building id. */
  values: Record<string, number>;
  /** Seconds until one of them changes. */
  next: number;
  /** Residents that still earn or settle. */
  active: Resident[];
}

const tables = new WeakMap<Residents, BonusTable>();

function bonuses(residents: Residents): BonusTable {
  const known = tables.get(residents);
  if (known) return known;
  const table: BonusTable = { values: {}, next: Infinity, active: [] };
  for (const [id, resident] of Object.entries(residents) as [PersonId, Resident][]) {
    if (resident.site === null) continue;
    const unsettled = settling(resident);
    const reached = rank(resident);
    if (unsettled > EPSILON) table.next = Math.min(table.next, unsettled);
    else table.values[resident.site] = points(id, resident, resident.site);
    if (reached < TRAINING.length) table.next = Math.min(table.next, TRAINING[reached]! - resident.xp);
    if (reached < TRAINING.length || unsettled > EPSILON) table.active.push(resident);
  }
  tables.set(residents, table);
  return table;
}

const points = (id: PersonId, resident: Resident | undefined, site: BuildingId): number =>
  rank(resident) + POINTS.post + (suited(id, site) ? POINTS.match : 0);

/** The value that each person's goal counts. All of them are lifetime records that only grow. */
export function achievements(p: Achiever): Record<PersonId, number> {
  const deeds = p.journal ?? p.operationsBook;
  const life = deeds?.life ?? {};
  const [first = 0, second = 0, third = 0] = p.defenseRecord?.best ?? p.breach?.record?.best ?? [];
  const stages = p.front?.stars.length ?? 0;
  const studies = Object.values(p.research).reduce((sum, level) => sum + level, 0);
  const signals = life.signals ?? 0;
  const contracts = life.contracts ?? 0;
  return {
    ines: p.buildings.hq,
    tao: studies,
    mara: life.healed ?? 0,
    jules: life.gathered ?? 0,
    nia: stages,
    gus: Object.values(p.buildings).filter((level) => level > 0).length,
    lila: signals,
    kenji: Math.max(first, second, third),
    rami: contracts,
    alba: stages,
    bea: life.works ?? 0,
    ravi: deeds?.chapter ?? 0,
    zoe: signals,
    otis: contracts,
    sora: Math.max(second, third),
    omar: p.buildings.hq,
    yuna: studies,
    felix: third,
    liv: signals,
    dario: stages,
  };
}

/** A resident's rank, 1 to 6. */
export function rank(resident: Pick<Resident, 'xp'> | undefined): number {
  const xp = (resident?.xp ?? 0) + EPSILON;
  let reached = 1;
  while (reached < TRAINING.length && TRAINING[reached]! <= xp) reached++;
  return reached;
}

/** Whether the person's job is the post's. */
export const suited = (id: PersonId, site: BuildingId): boolean => PEOPLE[id].job === POSTS[site].job;

/** Bonus points that a person would give at a post once settled. */
export const potential = (p: Town, id: PersonId, site: BuildingId): number => points(id, p.residents?.[id], site);

/** Seconds of settling left. */
export const settling = (resident: Pick<Resident, 'shift'> | undefined): number =>
  Math.max(0, SETTLE - (resident?.shift ?? 0));

/** The resident posted at a building. */
export function worker(p: Town, site: string): PersonId | undefined {
  const { residents } = p;
  for (const id in residents) if (residents[id as PersonId]!.site === site) return id as PersonId;
  return undefined;
}

/** The settled bonus at a building, as a fraction. */
export const rate = (p: Town, site: string): number =>
  p.residents ? (bonuses(p.residents).values[site] ?? 0) / 100 : 0;

export const factor = (p: Town, site: string): number => 1 + rate(p, site);

/** Seconds until a resident's bonus changes. Production never steps over it. */
export const nextShift = (p: Town): number => (p.residents ? bonuses(p.residents).next : Infinity);

/** Lets play time pass at the posts. */
export function work(p: Town, seconds: number): void {
  if (!p.residents || !(seconds > 0)) return;
  const table = bonuses(p.residents);
  if (table.active.length === 0) return;
  for (const resident of table.active) {
    resident.xp = Math.min(MAX_XP, resident.xp + seconds);
    resident.shift = Math.min(SETTLE, resident.shift + seconds);
  }
  table.next -= seconds;
  if (table.next < EPSILON) tables.delete(p.residents);
}

export function order(p: Commander, command: Order<'rescue' | 'assignResident'>): boolean {
  const { id } = command;
  if (!isPerson(id)) return false;
  const applied = command.type === 'rescue' ? rescue(p, id) : assign(p, id, command.site);
  if (applied) tables.delete(p.residents);
  return applied;
}

/** Whether an id from outside names one of them. */
export const isPerson = (id: string): id is PersonId => Object.hasOwn(PEOPLE, id);

function rescue(p: Commander, id: PersonId): boolean {
  if (p.residents[id] || achievements(p)[id] < PEOPLE[id].goal) return false;
  p.residents[id] = { site: null, xp: 0, shift: 0 };
  return true;
}

function assign(p: Commander, id: PersonId, site: string): boolean {
  const mover = p.residents[id];
  if (!mover) return false;
  const target = site === 'none' ? null : site;
  if (target === mover.site || (target !== null && !stands(p, target))) return false;
  const holder = target === null ? undefined : worker(p, target);
  if (holder) post(p.residents[holder]!, mover.site);
  post(mover, target);
  return true;
}

function post(resident: Resident, site: BuildingId | null): void {
  resident.site = site;
  resident.shift = 0;
}

export const isPost = (site: string): site is BuildingId => Object.hasOwn(POSTS, site);

const stands = (p: Pick<Commander, 'buildings'>, site: string): site is BuildingId =>
  isPost(site) && p.buildings[site] > 0;

export function check(p: Commander): void {
  p.residents ??= {};
  const taken = new Set<string>();
  const holds = ([id, resident]: [string, Resident]): boolean => {
    if (!Object.hasOwn(PEOPLE, id) || !isRecord(resident)) return false;
    const { site, xp, shift } = resident;
    if (!isNumber(xp, 0, MAX_XP) || !isNumber(shift, 0, Math.min(SETTLE, xp))) return false;
    if (site === null) return shift === 0;
    if (typeof site !== 'string' || !stands(p, site) || taken.has(site)) return false;
    taken.add(site);
    return true;
  };
  if (!isRecord(p.residents) || !Object.entries(p.residents).every(holds)) throw new Error('Invalid Varrow residents');
  tables.delete(p.residents);
}

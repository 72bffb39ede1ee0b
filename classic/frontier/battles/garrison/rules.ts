import type { Commander } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import type { SiegeCombat, SiegeFighter, SiegeSide } from '../siege/rules.ts';
import { SHELTER_TIME, STANCE_EFFECT as EFFECT, type StanceId, STANCES } from './tables.ts';

/** How a commander wants its headquarters defended. Private until a siege starts. */
export interface GarrisonPreference {
  stance: StanceId;
  /** Preferred defenders in order: owned heroes, at most the preset size. */
  priority: string[];
}

interface GarrisonCommand {
  type: 'garrison';
  op: 'stance' | 'add' | 'remove' | 'up' | 'down' | 'clear';
  id: string;
}

/** The heroes who would defend, and those who would step in for them. */
export interface GarrisonLine {
  active: string[];
  bench: string[];
}

/** How much the stance changed the volleys of an archived siege. */
export interface StanceImpact {
  stance: StanceId;
  outgoing: number;
  incoming: number;
}

/** What the line-up reads of a commander; the phone's own record has it too. */
type GarrisonOwner = Pick<Commander, 'garrison' | 'formations' | 'heroes' | 'stars' | 'skills'>;

export function defaults(): GarrisonPreference {
  return { stance: 'balanced', priority: [] };
}

const OPS: readonly unknown[] = ['stance', 'add', 'remove', 'up', 'down', 'clear'];

const isStance = (id: unknown): id is StanceId => typeof id === 'string' && Object.hasOwn(STANCES, id);

const owns = (p: Pick<Commander, 'heroes'>, heroes: object, id: string): boolean =>
  Object.hasOwn(heroes, id) && (p.heroes[id] ?? 0) > 0;

/** Load check; a commander without a preference gets the defaults. Throws "Invalid Varrow garrison". */
export function check(p: Commander, size: number, heroes: object): void {
  const saved: unknown = p.garrison;
  if (saved === undefined) {
    p.garrison = defaults();
    return;
  }
  const { stance, priority } = (saved ?? {}) as Partial<GarrisonPreference>;
  const sound =
    !Array.isArray(saved) &&
    isStance(stance) &&
    Array.isArray(priority) &&
    priority.length <= size &&
    new Set(priority).size === priority.length &&
    priority.every((id) => typeof id === 'string' && owns(p, heroes, id));
  if (!sound) throw new Error('Invalid Varrow garrison');
  p.garrison = { stance, priority: [...priority] };
}

/** Reads the `garrison` command off the wire, or gives null. */
export function command(raw: unknown): GarrisonCommand | null {
  const { type, op, id } = (raw ?? {}) as Record<string, unknown>;
  if (type !== 'garrison' || typeof id !== 'string' || !OPS.includes(op)) return null;
  const sound = op === 'stance' ? isStance(id) : op === 'clear' ? id === 'all' : /^[a-z]{1,24}$/.test(id);
  return sound ? { type, op: op as GarrisonCommand['op'], id } : null;
}

/** Changes a commander's preference. Refused while a siege stands on its headquarters (`locked`). */
export function order(p: Commander, raw: unknown, size: number, heroes: object, locked: boolean): boolean {
  const read = locked ? null : command(raw);
  if (!read) return false;
  const { op, id } = read;
  p.garrison ??= defaults();
  const { stance, priority } = p.garrison;
  if (op === 'stance') {
    if (id === stance) return false;
    p.garrison.stance = id as StanceId;
    return true;
  }
  if (op === 'clear') return priority.splice(0).length > 0;
  if (!owns(p, heroes, id)) return false;
  const at = priority.indexOf(id);
  if (op === 'add') {
    if (at >= 0 || priority.length >= size) return false;
    priority.push(id);
    return true;
  }
  if (at < 0) return false;
  if (op === 'remove') {
    priority.splice(at, 1);
    return true;
  }
  const other = op === 'up' ? at - 1 : at + 1;
  if (other < 0 || other >= priority.length) return false;
  priority[at] = priority[other]!;
  priority[other] = id;
  return true;
}

/**
 * Who may defend the headquarters: the preferred heroes, then those of the presets, then the strongest. Names may come
 * twice. `legacy` knows presets only.
 */
function* candidates(p: GarrisonOwner, legacy: boolean): Generator<string> {
  if (!legacy) yield* p.garrison?.priority ?? [];
  for (const preset of p.formations) yield* preset;
  if (!legacy) yield* byRank(p);
}

/** The owned heroes, strongest first; the catalogue's order settles ties. */
function byRank({ heroes, stars, skills }: GarrisonOwner): string[] {
  const rank = (id: string): number => heroes[id]! + 2 * stars[id]! + skills[id]!;
  return Object.keys(HEROES)
    .filter((id) => heroes[id]! > 0)
    .sort((a, b) => rank(b) - rank(a));
}

/**
 * The first `size` candidates who are at home: those who defend the headquarters now. A preference never holds a hero
 * back; whoever is away is passed over.
 */
export function defenders(p: GarrisonOwner, absent: readonly string[], size: number, legacy = false): string[] {
  const line: string[] = [];
  for (const id of candidates(p, legacy)) {
    if (p.heroes[id]! > 0 && !absent.includes(id) && !line.includes(id)) line.push(id);
    if (line.length === size) break;
  }
  return line;
}

/** The defenders and, outside old sieges, everybody who would step in for them. */
export function lineup(p: GarrisonOwner, absent: readonly string[], size: number, legacy = false): GarrisonLine {
  const line = defenders(p, absent, legacy ? size : Infinity, legacy);
  return { active: line.slice(0, size), bench: line.slice(size) };
}

/** What the stance changes in a volley of this side, before guards dilute it. */
function stanceChange(combat: SiegeCombat, side: SiegeSide): number {
  const outgoing = side === 'defense';
  switch (combat.stance) {
    case 'shelter':
      if (outgoing) return 0;
      return (combat.t <= SHELTER_TIME ? EFFECT.shelter.early : EFFECT.shelter.late) / 100;
    case 'counter':
      return (outgoing ? EFFECT.counter.own : EFFECT.counter.received) / 100;
    case 'reserve':
      if (!outgoing) return 0;
      return (2 * combat.defense < combat.defenseMax ? EFFECT.reserve.weak : EFFECT.reserve.strong) / 100;
    default:
      return 0;
  }
}

/** What the defender's stance does to a volley of this side. Only the home garrison's share of the defence has it. */
export function modifier(combat: SiegeCombat, side: SiegeSide): number {
  const change = stanceChange(combat, side);
  if (change === 0) return 1;
  const power = (units: SiegeFighter[]) => units.reduce((sum, unit) => sum + unit.power, 0);
  const present = combat.defenders.filter((unit) => unit.left === undefined);
  return 1 + (change * power(present.filter((unit) => unit.army === -1))) / Math.max(1, power(present));
}

const impacts = new WeakMap<SiegeCombat, StanceImpact>();

/** What the stance was worth in an archived siege, or null for none. Computed once: such records never change. */
export function impact(combat: SiegeCombat): StanceImpact | null {
  const { stance } = combat;
  if (!stance || stance === 'balanced') return null;
  let result = impacts.get(combat);
  if (!result) {
    result = { stance, outgoing: 0, incoming: 0 };
    for (const { side, stanceDelta = 0 } of combat.events) {
      if (side === 'attack') result.incoming += stanceDelta;
      else result.outgoing += stanceDelta;
    }
    impacts.set(combat, result);
  }
  return result;
}

/** Load check of a combat's stance; every fault calls `fail`. */
export function checkStance(combat: SiegeCombat, fail: () => never): void {
  if (combat.stance !== undefined && !isStance(combat.stance)) fail();
  for (const { kind, stanceDelta } of combat.events) {
    if (stanceDelta === undefined) continue;
    if (kind !== 'hit' || combat.stance === undefined || !Number.isSafeInteger(stanceDelta)) fail();
  }
}

import { nearestFoe, reinforce, shelter } from '../../ground/lane-combat.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import { HANGAR_LEVELS, HEADQUARTERS_LEVEL, MODULE_GAINS, MODULES, MOST_LEVEL, MOST_RANK, SOURCES } from './tables.ts';

/** A commander's companion drone. */
export interface DroneRecord {
  /** 0 (not assembled) to 25. */
  level: number;
  /** The army that it follows. */
  army: number;
  parts: number;
  /** Modules in the order of their installation. */
  installed: string[];
  /** 1 to 10 for every module; a removed module keeps its rank. */
  ranks: Record<string, number>;
  /** Parts earned so far, by source. */
  earned: Record<string, number>;
}

/** The drone in a lane battle, with its last pulse. Times are battle time. */
export interface BattleDrone {
  /** Chassis, 0 to 4. */
  frame: number;
  level: number;
  ready: number;
  at: number;
  x: number;
  y: number;
  damage: number;
}

export interface DroneCost {
  metal: number;
  cores: number;
  parts: number;
  hq: number;
  hangar: number;
  /** Drone level needed. */
  level: number;
}

type Owner = Pick<Commander, 'drone'>;
type Buyer = Pick<Commander, 'drone' | 'buildings' | 'metal' | 'cores'>;

export function fresh(p: Commander): void {
  p.drone ??= {
    level: 0,
    army: 0,
    parts: 0,
    installed: [],
    ranks: Object.fromEntries(Object.keys(MODULES).map((id) => [id, 1])),
    earned: {},
  };
}

/** Credits the parts of an achievement; rivals earn none. */
export function salvage(p: Commander | null | undefined, source: string, n = 1): void {
  if (!p || p.bot || !Object.hasOwn(SOURCES, source) || !Number.isSafeInteger(n) || n < 1) return;
  fresh(p);
  const drone = p.drone!;
  const parts = n * SOURCES[source]!;
  drone.parts += parts;
  drone.earned[source] = (drone.earned[source] ?? 0) + parts;
}

export function slots(drone: Pick<DroneRecord, 'level'>): number {
  if (drone.level < 1) return 0;
  if (drone.level < 6) return 1;
  return drone.level < 16 ? 2 : 3;
}

export function chassis(drone: Pick<DroneRecord, 'level'>): number {
  return Math.max(0, Math.floor((drone.level - 1) / 5));
}

/** The price of the next step of the frame or of a module; null when there is none. */
export function upgrade(drone: DroneRecord, id = 'frame'): DroneCost | null {
  if (id === 'frame') {
    const { level } = drone;
    if (level >= MOST_LEVEL) return null;
    return {
      metal: 30 + 12 * level ** 2,
      cores: Math.floor(0.6 * level),
      parts: level === 0 ? 0 : level + 1,
      hq: HEADQUARTERS_LEVEL,
      hangar: HANGAR_LEVELS[Math.floor(level / 5)]!,
      level: 0,
    };
  }
  const rankNow = Object.hasOwn(MODULES, id) ? drone.ranks[id]! : MOST_RANK;
  if (rankNow >= MOST_RANK) return null;
  return {
    metal: 35 * rankNow ** 2,
    cores: rankNow,
    parts: 3 * rankNow,
    hq: HEADQUARTERS_LEVEL,
    hangar: 0,
    level: 2 * rankNow,
  };
}

export function affordable(p: Buyer, cost: DroneCost | null): cost is DroneCost {
  const { drone, buildings } = p;
  return (
    !!cost &&
    !!drone &&
    buildings.hq >= cost.hq &&
    buildings.hangar >= cost.hangar &&
    drone.level >= cost.level &&
    p.metal >= cost.metal &&
    p.cores >= cost.cores &&
    drone.parts >= cost.parts
  );
}

/** Handles `droneArmy`, `droneSlot` and `droneUpgrade`. The loadout is frozen while its army is away. */
export function order(
  w: World,
  p: Commander,
  command: Order<'droneSlot' | 'droneUpgrade' | 'droneArmy'>,
  services: Pick<EngineServices, 'deployments'>,
): boolean {
  const { drone } = p;
  if (!drone) return false;
  const away = (army: unknown): boolean => services.deployments(w, p.id).some((deployment) => deployment.army === army);
  if (away(drone.army)) return false;
  if (command.type === 'droneArmy') {
    const { army } = command;
    if (drone.level < 1 || ![0, 1, 2].includes(army) || army === drone.army || away(army)) {
      return false;
    }
    drone.army = army;
    return true;
  }
  return command.type === 'droneSlot' ? toggle(drone, command.id) : improve(p, drone, command.id);
}

function toggle(drone: DroneRecord, id: string): boolean {
  if (!Object.hasOwn(MODULES, id) || drone.level < 1) return false;
  const place = drone.installed.indexOf(id);
  if (place >= 0) drone.installed.splice(place, 1);
  else if (drone.installed.length < slots(drone)) drone.installed.push(id);
  else return false;
  return true;
}

function improve(p: Commander, drone: DroneRecord, id: string): boolean {
  const cost = upgrade(drone, id);
  if (!affordable(p, cost)) return false;
  p.metal -= cost.metal;
  p.cores -= cost.cores;
  drone.parts -= cost.parts;
  if (id !== 'frame') {
    drone.ranks[id]! += 1;
    return true;
  }
  drone.level += 1;
  if (drone.level === 1) drone.installed = ['ember'];
  return true;
}

/** The rank of a module that works for this army, else 0. */
export function rank(p: Owner, army: number, module: string): number {
  const { drone } = p;
  if (!drone || drone.level < 1 || drone.army !== army || !drone.installed.includes(module)) {
    return 0;
  }
  return drone.ranks[module]!;
}

export function travel(p: Owner, army: number): number {
  return 1 + (MODULE_GAINS.wing / 100) * rank(p, army, 'wing');
}

export function gather(p: Owner, army: number): number {
  return 1 + (MODULE_GAINS.lens / 100) * rank(p, army, 'lens');
}

export function strength(p: Owner, army: number): number {
  const level = p.drone && p.drone.army === army ? p.drone.level : 0;
  return 1 + 0.004 * level + (MODULE_GAINS.link / 100) * rank(p, army, 'link');
}

/** Sends the drone along when it follows the battle's army. */
export function launch(p: Owner, b: LaneBattle): void {
  const { drone } = p;
  if (!drone || drone.level < 1 || drone.army !== b.army) return;
  b.drone = {
    frame: chassis(drone),
    level: drone.level,
    ready: 2,
    at: -10,
    x: 0.5,
    y: 0.5,
    damage: 0,
  };
}

/** Fires at the enemy nearest to the column. Without one the drone stays ready. */
export function pulse(
  w: World,
  b: LaneBattle,
  team: Commander,
  power: number,
  hit: (w: World, b: LaneBattle, o: LaneObject, damage: number) => number,
): void {
  const drone = b.drone!;
  const target = nearestFoe(b.objects);
  if (!target) return;
  const before = target.hp;
  const ember = 1 + (MODULE_GAINS.ember / 100) * rank(team, b.army, 'ember');
  hit(w, b, target, Math.ceil(power * (0.22 + 0.018 * drone.level) * ember));
  drone.at = b.t;
  drone.ready = b.t + 4.6 - 0.05 * drone.level;
  drone.x = target.x;
  drone.y = target.y;
  drone.damage = before - target.hp;
  shelter(b, 2 * rank(team, b.army, 'aegis'));
  reinforce(b, rank(team, b.army, 'bloom'));
}

/** The strategic map and its games of skill. */
import type { Skyline } from '../../classic/frontier/progression/plaza/rules.ts';

export interface WorldState {
  home: { sector: number; x: number; y: number };
  /** Left out when `citiesKey` is current. */
  cities?: CityTuple[];
  /** Free soldiers in the city. */
  available: number;
  armies: WorldArmy[];
  rallies: WorldRally[];
  trails: WorldTrail[];
  encounters: Encounter[];
  frontier?: FrontierDefense;
  depots: Depot[];
  titan?: TitanRaid;
  /** At most 12, newest first; left out when `battlesKey` is current. */
  battles?: WorldBattleReport[];
  pins: WorldPin[];
  reports: { at: number; text: string }[];
  squads: WorldSquad[];
  captains: HuntCaptain[];
  field: WorldField;
  move: { reason: string; remaining: number; until: number };
  visit?: CityVisit;
  chapter?: WeeklyObjective;
  city?: CityStocks;
}

/** Commander, name, alliance or 0, place, headquarters level or 0. */
export type CityTuple = [id: number, name: string, alliance: number, slot: number, hq: number];

export type ArmyPhase = 'rally' | 'out' | 'siege' | 'guard' | 'return' | 'war';

export type SiegeOrder = 'balance' | 'rush' | 'guard' | 'flank';

/** One order a round. */
export type OrderPlan = [SiegeOrder, SiegeOrder, SiegeOrder];

/** Fields after `travel` are sent only with the viewer's own armies. */
export interface WorldArmy {
  id: number;
  player: number;
  alliance: number;
  /** Target. */
  sector: number;
  phase: ArmyPhase;
  count: number;
  power: number;
  depart: number;
  due: number;
  /** Where this leg began, after a new order or a recall on the way. */
  from?: { x: number; y: number };
  /** Milliseconds of the whole way out. */
  travel: number;
  label?: string;
  revision?: number;
  canRedirect?: boolean;
  redirectBlock?: string;
  restUntil?: number;
  plan?: OrderPlan;
  team?: Pick<WorldSquad, 'army' | 'name' | 'heroes'>;
  assault?: AssaultRecord;
  ramparts?: RampartThreat[];
}

/** The last three are absent before a first judged run. */
interface AssaultRecord {
  /** End of the siege. */
  until: number;
  seed: number;
  bonus?: number;
  score?: number;
  points?: number;
}

export interface RampartThreat {
  /** The besieging alliance. */
  enemy: number;
  until: number;
  seed: number;
  token?: string;
  score?: number;
  bonus?: number;
  points?: number;
}

export interface WorldRally {
  id: number;
  sector: number;
  due: number;
  joined: boolean;
  leader: number;
  count: number;
  participants: number;
}

export interface WorldTrail {
  sector: number;
  until: number;
}

export type EncounterKind = 'creature' | 'boss' | 'convoy' | 'village' | 'ruins' | 'resource' | 'frontier';

export interface Encounter {
  /** Ends with "-" and its place among the living ones. */
  id: string;
  kind: EncounterKind;
  name: string;
  description: string;
  reward: string;
  /** Of its button. */
  label: string;
  sector: number;
  x: number;
  y: number;
  end: number;
  goal: number;
  progress: number;
  done: boolean;
  can: boolean;
  reason: string;
  mine: boolean;
  /** Counts for the weekly objective. */
  featured: boolean;
  moveAt?: number;
  nextSector?: number;
  hunt?: HuntRecord;
  escort?: EscortRecord;
}

export interface FrontierDefense extends Encounter {
  kind: 'frontier';
  /** Side neighbour that the pack comes from. */
  source: number;
  start: number;
  /** End of its trails. */
  until: number;
  /** A first defender's track can be joined. */
  echo: boolean;
  defenders: string[];
  previous?: { sector: number; progress: number; until: number };
}

export type RunStatus = 'active' | 'won' | 'lost';

export interface HuntRecord {
  status: RunStatus;
  token?: string;
  seed: number;
  formation: string;
  captain?: HuntCaptain;
  echo?: unknown;
  remaining: number;
  sector: number;
  gold: number;
  kills: number;
  life: number;
}

export interface EscortRecord {
  status: RunStatus;
  seed: number;
  token?: string;
  remaining: number;
  crates: number;
  life: number;
  gold: number;
}

export interface Depot {
  id: string;
  sector: number;
  until: number;
  mine: boolean;
  can: boolean;
  reason: string;
}

export interface TitanRaid {
  day: number;
  hp: number;
  best: number;
  paid: boolean;
  fighters: number;
  leaders: { name: string; best: number }[];
  end: number;
  run?: { seed: number; token: string };
}

interface WorldPin {
  id: number;
  sector: number;
  label: string;
  /** Set on an alliance's pin. */
  alliance: number;
  player: number;
}

export type Branch = 'guard' | 'assault' | 'scout';

export interface SquadHero {
  id: string;
  name: string;
  portrait: number;
  level: number;
  skill: Branch;
  stars: number;
  ability: number;
  gear: number;
  armor: number;
  scanner: number;
}

export interface WorldSquad {
  /** Index of the city's army. */
  army: number;
  name: string;
  heroes: SquadHero[];
  ids: string[];
  ready: boolean;
  active: boolean;
  absent: string[];
  front: number;
  attack: number;
  gather: number;
  branches: { branch: Branch }[];
  bonds: number[];
  factor: number;
}

export interface HuntCaptain {
  id: string;
  name: string;
  level: number;
  portrait: number;
  skill: Branch;
  power: number;
}

interface WorldField {
  explored: number[];
  /** Today. */
  harvested: number[];
  remaining: number;
  /** Cities helped today. */
  helped: number[];
  helpLeft: number;
}

/** A town as guests see it. */
export interface CityVisit extends Omit<Skyline, 'id' | 'plaza'> {
  id: number;
  /** The viewer may still send a gift today. */
  help: boolean;
  plaza?: Skyline['plaza'];
}

export interface WeeklyObjective {
  season: number;
  week: number;
  name: string;
  task: string;
  progress: number;
  goal: number;
  won: boolean;
  ending: string;
  end: number;
  boost: boolean;
  history: { season: number; name: string; progress: number; goal: number; ending: string }[];
}

/** A work or a hero's slot that an item can act on; seconds only for works. */
export interface ItemTarget {
  key: string;
  name: string;
  seconds?: number;
}

export interface CityStocks {
  food: number;
  metal: number;
  cores: number;
  tickets: number;
  itemTargets: Record<'build' | 'study' | 'module', ItemTarget[]>;
  jobs: { name: string; seconds: number }[];
  /** When the city last told of itself. */
  at: number;
  wounded: number;
  healing: number;
  /** Its last report, or empty. */
  last: string;
}

export interface WorldBattleReport {
  id: number;
  sector: number;
  at: number;
  /** By the attack. */
  won: boolean;
  atk: number;
  def: number;
  fort: number;
  endurance?: number;
  attack: SiegeSide[];
  guards: SiegeSide[];
  /** Three. */
  rounds: SiegeRound[];
}

export interface SiegeSide {
  player: number;
  name: string;
  count: number;
  power: number;
  heroes: { name: string; skill: Branch; portrait: number }[];
  assault?: { score: number; bonus: number; points: number };
  rampart?: { score: number; bonus: number; points: number };
}

export interface SiegeRound {
  /** Order that the ground favours. */
  terrain: SiegeOrder;
  atk: number;
  def: number;
  attack: SiegeUnit[];
  defense: SiegeUnit[];
  /** By the attack, by the defence. */
  dealt: [number, number];
  /** Left to the attack, to the defence. */
  hp: [number, number];
}

export interface SiegeUnit {
  name: string;
  player: number;
  count: number;
  power: number;
  order: SiegeOrder;
  bonus: number;
  skill?: { slot: number; points: number; percent: number; placed: boolean; matched: boolean };
}

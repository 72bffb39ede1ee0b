import type { Skyline } from '../classic/frontier/progression/plaza/rules.ts';

/**
 * What the server sends and what it is asked: types only. Times are Unix milliseconds of the game's clock, points are
 * world units from 0 to 500. Ids are whole numbers from 1; 0 stands for nobody and nothing.
 */
export interface StateSnapshot {
  /** Changes when an administrator restarts the game; every page then loads anew. */
  generation: number;
  now: number;
  /** Only in the first snapshot of a game that was restarted. */
  restarted?: boolean;
  /** New accounts need an invitation. */
  inviteOnly: boolean;
  /** Version of the wrapper application that the server offers, "1.2.3". */
  androidVersion?: string;
  /** A test game beside the usual save. */
  scenario?: boolean;
  /** One shared world only: none can be chosen or made. */
  appOnly?: boolean;
  /** Registration cannot be opened or closed from the page. */
  privateRemote?: boolean;
  /** The clock runs by itself: no advance, no jump. */
  natural?: boolean;
  announcement?: string;
  /** Number of a season that goes on until it is released. */
  heldSeason?: number;

  /** Name of the account; absent when signed out. */
  user?: string;
  admin?: boolean;
  profile?: Profile;
  worlds?: WorldEntry[];
  /** Present in exactly one answer. */
  recoveryCode?: string;
  /** Present in exactly one answer. */
  invitation?: string;

  /** Absent until a world was joined, as everything that follows. */
  player?: Player;
  ranking?: MeritRow[];
  globalRanking?: MeritRow[];
  /** Keys of the parts that may be left out: siege reports, territories, cities. */
  battlesKey?: string;
  mapKey?: string;
  citiesKey?: string;
  war?: WarState;
  world?: WorldState;
  social?: SocialState;
  economy?: EconomyState;
  brief?: BriefState;

  /** For administrators. */
  ops?: Operations;
  reports?: ChatReport[];

  /** Only in a refusal, which carries nothing else. */
  error?: string;
}

// Account ------------------------------------------------------------------------------------------------------------

export interface Player {
  /** The commander's number in the world. */
  id: number;
  world: number;
  name: string;
  gold: number;
  merit: number;
}

export interface WorldEntry {
  id: number;
  name: string;
  /** Occupied places of 2,000. */
  count: number;
  joined: boolean;
  alliances?: number;
  /** Whom it fights this week; absent for the echo. */
  rival?: string;
  /** Percent. */
  infection?: number;
  /** Of its season, 1 to 6. */
  week?: number;
}

export type AlertKind =
  | 'build'
  | 'research'
  | 'chat'
  | 'private'
  | 'invite'
  | 'war'
  | 'infection'
  | 'chapter'
  | 'reward'
  | 'governor'
  | 'siege'
  | 'frontier';

/** Absent alert categories count as on. */
export interface Preferences extends Partial<Record<AlertKind, boolean>> {
  language: 'fr' | 'en';
  alerts: boolean;
  /** "22:00", or empty. */
  quietStart: string;
  quietEnd: string;
}

export interface Profile {
  /** 1 to 8. */
  avatar: number;
  preferences: Preferences;
}

export interface MeritRow {
  name: string;
  merit: number;
  /** Name of the commander's world. */
  world?: string;
}

// Administration -----------------------------------------------------------------------------------------------------

export interface Operations {
  /** Two-second waits for this administrator's own account. */
  fastTimers: boolean;
  /** Backup made before the last restart. */
  resetBackup?: string;
  /** Hours of an advance still to simulate. */
  remaining: number;
  accounts: number;
  dbBytes: number;
  rss: number;
  /** Result of the last backup. */
  backup?: string;
  audit: { at: number; action: string }[];
  sessions?: number;
  traffic?: Traffic;
  worlds?: WorldReport[];
  /** Versions of the game's content. */
  changes?: { at: number; kind: ContentKind; id: number }[];
  security?: { at: number; kind: string; account: number }[];
}

export interface Traffic {
  /** Requests in progress. */
  active: number;
  connections: number;
  /** Percent of one core. */
  cpu: number;
  bytes: number;
  requests: number;
  errors: number;
  /** Milliseconds within which 95 % of the last 500 answers came. */
  p95: number;
}

export interface WorldReport {
  name: string;
  /** Cities active in the last minute. */
  active: number;
  bots: number;
  alliances: number;
  lands: number;
  /** Name of the rival world, or empty. */
  opponent: string;
  infection: number;
  score: number;
}

export type ContentKind = 'war' | 'economy';

export interface ChatReport {
  id: number;
  world: number;
  /** A room's name, an alliance's number, or nothing for the public room. */
  room: string | number;
  count: number;
  name: string;
  text: string;
}

// Alliance, chat and council -----------------------------------------------------------------------------------------

export interface SocialState {
  alliance: AllianceDetail | null;
  alliances: AllianceListing[];
  /** The commander's own stock. */
  inventory: Stock[];
  /** A practice world, where one simulated partner may be added. */
  practice: boolean;
  /** Stock an hour of a territory; 100 when absent. */
  baseStockRate?: number;
  rooms: ChatRoom[];
  blocked: { id: number; name: string }[];
  government: WorldCouncil | null;
  /** 500 records in id order; left out when `mapKey` is current. */
  territories?: Territory[];
}

export interface Stock {
  kind: string;
  amount: number;
}

/** 1 to 5; 5 leads. */
export type Rank = 1 | 2 | 3 | 4 | 5;

export interface Charter {
  tag: string;
  badge: string;
  description: string;
  welcome: string;
  /** Admission on request. */
  closed: boolean;
  /** Least rank for recruitment and diplomacy, for the treasury, for operations. */
  manage: Rank;
  spend: Rank;
  plan: Rank;
}

export interface AllianceDetail {
  id: number;
  name: string;
  /** The viewer's. */
  rank: Rank;
  settings: Charter;
  members: AllianceMember[];
  requests: AdmissionRequest[];
  inventory: Stock[];
  /** Production an hour by kind. */
  stock: Record<string, number>;
  /** Yield after infection, percent. */
  infection: number;
  /** Logistics, 0 to 10. */
  tech: number;
  lands: { id: number; level: number }[];
  events: AllianceOperation[];
  aid: { player: number; name: string }[];
  relay: {
    /** 0 to 3. */
    level: number;
    /** Teams that the works under way need; 0 when there are none. */
    required: number;
    work: number;
    /** When the viewer may send the next team. */
    ready: number;
  };
  income?: IncomeStatement;
  gold: number;
  /** Gold an hour. */
  rate: number;
  /** Headquarters, 1 to 50. */
  level: number;
  reports: { id: number; time: number; text: string }[];
}

export interface AllianceMember {
  id: number;
  name: string;
  rank: Rank;
  points: number;
  seen: number;
  /** Simulated. */
  bot: boolean;
  /** Share in the income by contribution; 0 before a first useful action. */
  weight: number;
  eligibleUntil: number;
}

interface AdmissionRequest {
  player: number;
  name: string;
  kind: 'apply' | 'invite';
}

interface AllianceOperation {
  id: number;
  title: string;
  sector: number;
  start: number;
  count: number;
  joined: boolean;
}

interface IncomeStatement {
  eligible: number;
  days: number;
  total: number;
  /** `player` is 0 for the treasury's share. */
  recent: { time: number; player: number; equalPay: number; bonus: number; kind: string }[];
}

export type Relation = 'neutral' | 'allied' | 'coalition' | 'pact' | 'trade' | 'truce' | 'rival' | 'war';

export interface AllianceListing {
  id: number;
  badge: string;
  tag: string;
  name: string;
  count: number;
  lands: number;
  description: string;
  /** # and six hexadecimal digits, or empty. */
  color: string;
  closed: boolean;
  /** The viewer's pending request with this alliance. */
  request: 'apply' | 'invite' | '';
  relation: Relation;
  /** The position that the other side declared, and ours. */
  incoming: Relation | '';
  outgoing: Relation | '';
}

export interface ChatRoom {
  /** `world`, `alliance`, `officers`, `system`, `government`, `interworld`, or `dm:` and a conversation. */
  key: string;
  label: string;
  /** Identity on the server. */
  room: string | number;
  world: number;
  /** The other commander of a private room. */
  target?: number;
  /** The newest 20, oldest first. */
  rows: ChatMessage[];
  write: boolean;
  pin: boolean;
  pinned: number;
  unread: number;
  silent: boolean;
}

export interface ChatMessage {
  id: number;
  /** 0 for the system's lines. */
  player: number;
  name: string;
  text: string;
  time: number;
  /** Message answered, or 0. */
  parent: number;
}

export interface WorldCouncil {
  /** Of the alliance that holds the capital. */
  banner: string;
  name: string;
  governor: number;
  cabinet?: { name: string; role: string }[];
  motion?: CouncilMotion | null;
}

export interface CouncilMotion {
  sector: number;
  notice: string;
  yes: number;
  total: number;
  mine: boolean | null;
  /** Identifies the motion. */
  time: number;
}

/** First rule that closes a land to the viewer's alliance; empty when it is open. */
export type BlockCode =
  | ''
  | 'alliance'
  | 'owned'
  | 'calendar'
  | 'capital'
  | 'limit'
  | 'pact'
  | 'protected'
  | 'border'
  | 'delay';

export interface Territory {
  /** 1 to 500, row by row. */
  id: number;
  x: number;
  y: number;
  /** Type of the site, " · " and its own name. */
  name: string;
  /** 1 to 25. */
  region: number;
  /** Alliance, or 0. */
  owner: number;
  resource: string;
  /** Gold an hour before any bonus. */
  rate: number;
  /** The viewer's alliance may take it now. */
  available: boolean;
  /** Why not, for the player; empty when open. */
  blocked: string;
  blockCode: BlockCode;
  /** End of its delay or protection, or 0. */
  until: number;
}

// Economy ------------------------------------------------------------------------------------------------------------

export interface EconomyState {
  season: number;
  /** From 0. */
  day: number;
  themes: { id: string; name: string; hue: number }[];
  theme: string;
  roles: string[];
  role: number;
  talents: string[];
  talent?: number;
  /** Of the talent, 0 to 3. */
  rank: number;
  talentAt: number;
  switchAt: number;
  /** Unlocked routes. */
  missions: { id: number; name: string; gold: number; merit: number }[];
  /** End of the shared rest. */
  ready: number;
  board: ContractBoard;
  field: ExpeditionRecord;
  relics: string[];
  /** Of the pass, 0 to 180. */
  xp: number;
  catchup: boolean;
  fastTimers: boolean;
  levels: Record<'tech' | 'hq' | 'mill' | 'barracks' | 'hospital' | 'foundry' | 'lab', number>;
  project: { end: number } | null;
  projects: { id: string; level: number; cost: number; minutes: number; reason: string }[];
  /** Sorties made. */
  total: number;
  commandXP: number;
  /** Of the pass, 0 to 60. */
  level: number;
  premium: boolean;
  stars: number;
  chests?: PassChest[];
  supplies?: SupplyCatalogue;
  /** End of the monthly offer. */
  until: number;
  offers: ShopOffer[];
  goods?: MarketGood[];
  orders?: { at: number; item: string; price: number }[];
  /** The eight latest simulated purchases. */
  receipts: { season: number; item: string; cents: number }[];
  spent: number;
}

interface ContractBoard {
  event: { name: string; story: string; relic: string };
  difficulties: { name: string; goal: number; gold: number; merit: number; cost: number }[];
  choice: number | null;
  done: boolean;
  orders: { name: string; goal: number; gold: number; merit: number }[];
  claimed: number[];
}

interface ExpeditionRecord {
  /** Actions counted for the contract, and for the orders. */
  progress: number;
  activity: number;
  studies: {
    id: string;
    name: string;
    rank: number;
    gold: number;
    merit: number;
    required: number;
    cost: number;
  }[];
  /** Of the command. */
  level: number;
  title: string;
  nextXP: number;
  minutes: number;
}

export interface PassChest {
  id: string;
  season: number;
  level: number;
  gold: number;
  stars: number;
  opened: boolean;
}

export interface SupplyCatalogue {
  items: Record<string, { name: string; description: string; count: number; chest: boolean }>;
  /** Items of the seven days. */
  calendar: string[];
  index: number;
  claimed: boolean;
  resetAt: number;
  stock: SupplyOffer[];
  guild: { id: number; name: string; level: number } | null;
  /** Identity of this quote, echoed by every supply order. */
  stamp: string;
  revision: number;
}

export interface SupplyOffer {
  /** "daily" or "guild", a hyphen and the item. */
  key: string;
  id: string;
  /** Of the alliance shop. */
  group: boolean;
  /** Alliance headquarters needed. */
  level: number;
  limit: number;
  used: number;
  price: number;
}

export interface ShopOffer {
  id: string;
  name: string;
  cents: number;
  hue: number;
  owned: boolean;
}

export interface MarketGood {
  id: 'food' | 'metal' | 'cores' | 'tickets';
  name: string;
  amount: number;
  price: number;
  limit: number;
  used: number;
  stamp: string;
}

// War ----------------------------------------------------------------------------------------------------------------

/** What the recap of closed rounds reads; the present war and the last one both have it. */
export interface WarRounds {
  /** Start of the war week, which identifies it. */
  start: number;
  season: number;
  /** 1 to 6. */
  week: number;
  /** 1 Monday to 7 Sunday. */
  day: number;
  /** Saturday's present round, 0 to 3. */
  window: number;
  /** "Invasion" when the player's world invades. */
  role: string;
  /** Index of the invader's entry by round; empty under the legacy rules. */
  entry: number[];
  objectives: string[];
  self: WarWorld;
  enemy: WarWorld;
  deployments?: RoundDeployment[];
}

export interface WarState extends WarRounds {
  phase: string;
  nextAt: number;
  now: number;
  story: string;
  chapter: string;
  title: string;
  status: string;
  journal: string[];
  previous: string;
  replay: boolean;
  /** The player's part in this week. */
  count: number;
  /** Entry n − 1 is the power that n soldiers add. */
  powers: number[];
  /** Soldiers for the present round, and for reservations. */
  troops: number;
  available: number;
  roundRevision: string;
  plans: RoundPlan[];
  actions: WarAction[];
  outbreak?: Outbreak;
  boss?: { name: string; hits: number; target: number };
  technology: string;
  /** Paid for each mission or engagement. */
  gold: number;
  loot?: { global: number; team: number; personal: number };
  lastWeek?: WarRounds & { summary: string; gold: number };
  history: { season: number; week: number; hero: string; summary: string }[];
  leaders: { name: string; n: number }[];
  relics: { season: number; name: string }[];
  occupation: { territory: number; name: string; world: number; until: number }[];
  landmark?: { territory: number; name: string };
  march?: { territory: number; units: number; power: number };
  draw: WarDraw;
}

export interface WarWorld {
  /** 0 is the echo. */
  id: number;
  name: string;
  /** Containment, 0 to 100. */
  score: number;
  /** Points of closed rounds. */
  battle: number;
  infection: number;
  average: number;
  completion: number;
  /** Reference members. */
  base: number;
  /** Power by 4 × round + objective, 16 entries. */
  effort: number[];
}

export interface WarDraw {
  legacy: boolean;
  commitment: string;
  /** Empty before it is revealed. */
  seed: string;
  tied: boolean;
  selected: number;
  proof: string;
}

/** A button that the server offers; `data` comes back unchanged, so its names are lower case. */
export interface WarAction {
  action: string;
  label: string;
  data: { kind: string; slot?: number; choice?: number; [field: string]: string | number | undefined };
}

export interface RoundPlan {
  slot: number;
  due: number;
  entry: number;
  vote?: 0 | 1;
  order?: { units: number; choice: number };
}

export interface RoundDeployment {
  slot: number;
  choice: number;
  power: number;
  units: number;
}

export interface Outbreak {
  revision: string | number;
  /** Waves already run, 0 to 20. */
  wave: number;
  /** 0 after the last wave. */
  nextAt: number;
  target: number;
  /** 0 to 1. */
  dose: number;
  /** Votes for the two sites. */
  mine: number;
  village: number;
  vote: number;
  choice: number;
  previous: number;
  last?: OutbreakReceipt;
  sites: OutbreakSite[];
}

export interface OutbreakReceipt {
  sector: number;
  kind: number;
  before: number;
  after: number;
  linked: boolean;
  priority: number;
  at: number;
}

export interface OutbreakSite {
  id: number;
  level: number;
  exact: number;
  next: number;
  /** By job: this one would complete a cooperation. */
  links: boolean[];
  sealed: boolean;
  shield: boolean;
  /** First wave at which the site emits, or receives, again. */
  sealEnd: number;
  shieldEnd: number;
}

export interface BriefState {
  pending: boolean;
  revision: string | number;
  base: {
    at: number;
    gold: number;
    merit: number;
    /** Start of the war week. */
    week: number;
    infection: number;
    city?: { food: number; metal: number; cores: number };
    alliance: string;
    land: number;
  };
  gains: { name: string; level: number }[];
  income: { amount: number; kind: string }[];
  rewards: { n: number; gold: number };
}

// The strategic map --------------------------------------------------------------------------------------------------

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
export interface AssaultRecord {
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

// Requests -----------------------------------------------------------------------------------------------------------

interface Empty {}

interface DayStamp {
  season: number;
  day: number;
}

/** Absent: no choice was offered; null: soldiers alone. */
export type SquadChoice = { army: number; ids: string[] } | null;

interface Dispatch {
  squad?: SquadChoice;
  requireTrail: boolean;
  count: number;
  plan: OrderPlan;
}

/** Every order that a page can send, with its fields as the rules read them. On the way a number may be its text. */
export interface Actions {
  register: { name: string; password: string; invitation?: string };
  login: { name: string; password: string };
  recover: { name: string; code: string; password: string };
  logout: Empty;
  logoutOther: Empty;
  recoveryCode: Empty;
  join: { world: number };
  profile: { avatar: number; preferences: Preferences };

  adminFastTimers: { enabled: boolean };
  adminReset: { generation: number; confirmation: string; confirmed: boolean };
  adminCancel: Empty;
  adminWorld: { name: string };
  adminAdvance: { hours: number };
  adminInvite: Empty;
  adminRevokeInvites: Empty;
  adminInvites: { locked: boolean };
  adminBackup: Empty;
  adminAnnounce: { body: string };
  adminBots: { world: number; profile: string; count: number };
  adminInfection: { world: number; value: number };
  adminJump: { phase: string };
  adminAccess: { name: string; mode: string };
  adminModerateDismiss: { id: number };
  adminModerateHide: { id: number };
  adminModerateMute: { id: number };
  adminConfig: { kind: ContentKind; revision: number; content: string };

  practiceAlly: Empty;
  'social.create': { name: string };
  'social.join': { id: number };
  'social.apply': { id: number };
  'social.withdraw': { id: number };
  'social.sell': { kind: string; amount: number };
  'social.gift': { kind: string; amount: number };
  'social.donate': { amount: number };
  'social.upgrade': Empty;
  'social.fill': Empty;
  'social.rank': { id: number; rank: Rank };
  'social.kick': { id: number };
  'social.leave': Empty;
  'social.profile': Charter & { color: string };
  'social.invite': { target: string };
  'social.accept': { id: number };
  'social.reject': { id: number };
  'social.succeed': Empty;
  'social.research': { kind: string };
  'social.stabilize': Empty;
  'social.fortify': { id: number };
  'social.event': { title: string; sector: number; hours: number };
  'social.rsvp': { id: number };
  'social.cancel': { id: number };
  'social.ask': Empty;
  'social.help': { id: number };
  'social.build': Empty;
  'social.work': Empty;
  'social.treaty': { id: number; kind: Relation };

  'social.chat': { channel: string; text: string; reply?: number; report?: number };
  'social.read': { channel: string };
  'social.silent': { channel: string };
  'social.pin': { id: number };
  'social.block': { id: number };
  'social.report': { id: number };
  'social.thread': { target: string };
  'social.unblock': { id: number };

  'social.vote': { time: number; vote: 'yes' | 'no' };
  'social.appoint': { target: string; role: string };
  'social.boost': Empty;
  'social.objective': { sector: number; notice: string };
  'social.claim': { id: number };

  'economy.mission': { id: number };
  'economy.start': DayStamp & { id: number };
  'economy.finish': DayStamp & { id: number };
  'economy.order': DayStamp & { id: number };
  'economy.build': { id: string };
  'economy.study': DayStamp & { id: string; price?: number };
  'economy.talent': { id: number };
  'economy.role': { id: number };
  'economy.theme': { id: string };
  'economy.loginGift': { stamp: string; revision: number };
  'economy.useItem': { id: string; stamp: string; revision: number; target?: string };
  'economy.openChest': { ids: string[] };
  'economy.buyItem': { id: string; price: number; guild: number; stamp: string; revision: number };
  'economy.orderGoods': { id: string; stamp: string; price: number; used: number };
  'economy.buy': { id: string; season: number; cents: number };

  /** Daily jobs, chapter choices and engagements; which fields count depends on `kind`. */
  'war.play': {
    kind: string;
    start?: number;
    slot?: number;
    choice?: number;
    troops?: number;
    foyer?: number;
    forecast?: string;
    priority?: number;
    projection?: string;
    roundRevision?: string;
    expectedPower?: number;
  };
  'war.entry': { start: number; slot: number; choice: number };
  'war.plan': { start: number; slot: number; choice: number; troops: number };
  'war.cancel': { start: number; slot: number };
  'brief.read': { baseline: string };

  'world.march': Dispatch & { sector: number };
  'world.rally': Dispatch & { sector: number };
  'world.joinRally': Dispatch & { id: number };
  'world.leaveRally': { id: number };
  'world.redirect': { id: number; revision: number; sector: number; requireTrail: boolean; plan: OrderPlan };
  'world.plan': { id: number; plan: OrderPlan };
  'world.recall': { id: number };
  'world.pin': { sector: number; label: string; shared: 'yes' | null };
  'world.unpin': { id: number };
  'world.visit': { player: number };
  'world.help': { player: number };
  'world.explore': { sector: number };
  'world.harvest': { sector: number };
  'world.move': { sector: number };
  'world.depot': { id: string };
  'world.encounter': {
    id: string;
    sector: number;
    op?: 'start' | 'finish';
    token?: string;
    trace?: number[];
    formation?: string;
    echo?: boolean;
    captain?: string;
  };
  'world.assaultStart': { id: number };
  'world.assaultFinish': { id: number; trace: number[] | { path: number[]; activate: number } };
  'world.rampartStart': { id: number; enemy: number; until: number };
  'world.rampartFinish': { id: number; enemy: number; until: number; token: string; trace: number[] };
  'world.titanStart': { day: number };
  'world.titanFinish': { day: number; token: string; trace: number[] };
}

export type ActionName = keyof Actions;

/** What the cycle adds to an order before it is sent. */
interface Envelope {
  generation?: number;
  /** The held player's. */
  expectedWorld?: number;
  requestId?: string;
}

/** Body of POST /api/action: values from buttons and forms are texts. */
export type ActionRequest = Envelope & { action: string; [field: string]: unknown };

/** An order written in code, with typed fields. */
export type ActionRecord<A extends ActionName = ActionName> = { [K in A]: { action: K } & Actions[K] }[A];

/** Parts that the page already holds, by the keys it got with them. */
export interface HeldKeys {
  map?: string;
  battles?: string;
  cities?: string;
}

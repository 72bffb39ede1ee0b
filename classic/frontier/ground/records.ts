/**
 * The campaign as one plain record. Writing a `World` as JSON and reading it back restores it exactly, so nothing in
 * here holds a map, a set, a date, a function, `undefined` in a list or an infinite number.
 *
 * Three clocks, never mixed: `time` counts play seconds (every deadline of map and jobs), `clock` is the calendar in
 * Unix seconds (days, daily gifts), `savedAt` is the host's save stamp in Unix milliseconds.
 *
 * Each feature's part has its type in that feature's own folder.
 */
import type { CityFront } from '../alliance/city-war/rules.ts';
import type { CommandBoard, OutpostAward } from '../alliance/command-post/rules.ts';
import type { AllianceRoom, RoomReadState } from '../alliance/room/rules.ts';
import type { TrailRecord } from '../battles/trail/rules.ts';
import type { DroneRecord } from '../progression/drone/rules.ts';
import type { EliteRecord } from '../battles/elite/rules.ts';
import type { FrontProgress } from '../battles/expedition/progress.ts';
import type { GarrisonPreference } from '../battles/garrison/rules.ts';
import type { LaneReport } from '../battles/lane/report.ts';
import type { LaneBattle } from '../battles/lane/rules.ts';
import type { March } from '../battles/march/rules.ts';
import type { Rally } from '../battles/rally/rules.ts';
import type { SiegeArchiveRecord, SiegeLosses } from '../battles/siege/archive.ts';
import type { TitanHunt } from '../battles/titan/rules.ts';
import type { LeagueBoard, LeagueRecord } from '../events/league/records.ts';
import type { Breach, DefenseRecord } from '../events/breach/records.ts';
import type { Distinction } from '../events/laurels/rules.ts';
import type { FreightBoard, ShippingRecord } from '../events/freight/records.ts';
import type { StormState } from '../events/isles/records.ts';
import type { TowerRecord } from '../events/spire/rules.ts';
import type { Cup, CupWallet } from '../missions/duel/rules.ts';
import type { DigCollection, DigSite } from '../missions/dig/rules.ts';
import type { OperationsJournal } from '../missions/journal/records.ts';
import type { HeroPath } from '../missions/journeys/rules.ts';
import type { RadarLog } from '../missions/radar/rules.ts';
import type { HelpRequest } from '../progression/aid/rules.ts';
import type { AstrolabeRecord } from '../progression/astrolabe/rules.ts';
import type { CasualtyOutcome, Treatment, WoundedGroup } from '../progression/clinic/rules.ts';
import type { BuildJob } from '../progression/construction-crews.ts';
import type { ConstructionPlan } from '../progression/planner/rules.ts';
import type { FormationPlan } from '../progression/formations/rules.ts';
import type { HeirloomRecord } from '../progression/heirlooms/rules.ts';
import type { PlazaRecord } from '../progression/plaza/rules.ts';
import type { OutskirtsRecord } from '../progression/outskirts/rules.ts';
import type { PrestigeRecord } from '../progression/prestige/rules.ts';
import type { MusterQueue } from '../progression/muster/rules.ts';
import type { RefineryCycle } from '../progression/refinery-and-vault.ts';
import type { ForgeOrder } from '../progression/relic-forge/rules.ts';
import type { ResearchFocus } from '../progression/research/rules.ts';
import type { Residents } from '../progression/residents/rules.ts';
import type { SortiePreference } from '../progression/sorties/rules.ts';
import type { Drill, SpecialistRoster } from '../progression/specialists/rules.ts';
import type { TownLayout, UrbanRecord } from '../progression/urban/rules.ts';
import type { VeteranRecord } from '../progression/veterans/rules.ts';
import type { FactoryRecord } from '../progression/factory/rules.ts';
import type { ChronicleBook } from '../territory/chronicle/rules.ts';
import type { Pace } from '../territory/expansion/tables.ts';
import type { AllianceProjects, ProjectDonor } from '../territory/projects/rules.ts';
import type { GovernorRecord, ProvincePool } from '../territory/provinces/rules.ts';
import type { TarrowenState } from '../territory/season/rules.ts';
import type { Withdrawal } from '../territory/withdrawals.ts';
import type { ReturnSummary } from '../engine/absence.ts';
import type { AIInvitation } from '../engine/enlist/rules.ts';
import type { Personality, RivalMode } from '../numbers/rivals/tables.ts';
import type { BuildingId } from './vocabulary.ts';

export type TileKind = 'base' | 'ruins' | 'mine' | 'farm' | 'relay' | 'fort' | 'city' | 'monster' | 'core';

/** One sector of the board; its id is its index in `tiles`, x + y × w. */
export interface Tile {
  id: number;
  x: number;
  y: number;
  kind: TileKind;
  /** Null when empty, "ai" when the Varrow hold it, else a commander's id. */
  owner: string | null;
  /** Fortification, 1 to 5. */
  level: number;
}

/** A bilingual message, stamped with the play time it was made. */
export interface Notice {
  fr: string;
  en: string;
  at: number;
  /** Who did what to whom: the next such news takes its place. By ids, for a name may change with each visit. */
  about?: string;
  /** Casualties of a battle report. */
  outcome?: CasualtyOutcome;
  /** The siege's recording. */
  replayId?: string;
}

/** A table entry's names and descriptions. */
export interface Label {
  fr: string;
  en: string;
  descFr: string;
  descEn: string;
}

export interface Requirement {
  id: string;
  level: number;
  have: number;
}

/** A number for each of these. Any other id may come from outside: it has none, or perhaps none. */
export type Levels<Id extends string> = Record<Id, number> & Record<string, number>;

/** A price. Null in its place means maxed or not available. */
export interface Cost {
  food: number;
  metal: number;
  cores: number;
  seconds: number;
  /** Least headquarters level. */
  hq: number;
  /** Least land step. */
  land?: number;
  /** Least laboratory level. */
  lab?: number;
  requires?: Requirement[];
  shards?: number;
  count?: number;
}

/** One of a day's three challenges. */
export interface DailyEvent {
  id: string;
  goal: number;
  progress: number;
  claimed: boolean;
  cores: number;
  tickets: number;
}

/** One of a season's five missions; the reward is crystals. */
export interface SeasonMission {
  id: string;
  goal: number;
  reward: number;
  progress: number;
  claimed: boolean;
}

export interface Cohesion {
  /** 0 to 8. */
  rank: number;
  xp: number;
  /** Points of the next rank; null at the last. */
  next: number | null;
  /** Percent. */
  bonus: number;
}

export interface Alliance {
  /** "a" and a serial for human alliances; "ash" and "frost" for the rival ones. */
  id: string;
  name: string;
  /** Commander id. */
  leader: string;
  /** Sum of its members' season points. */
  score: number;
  /** The opposing alliance and the play time at which the war ends. */
  war: { id: string; end: number } | null;
  cohesion: Cohesion;
  /** Recent cohesion gains by defender; never published. */
  recent?: { id: string; until: number }[];
  /** The sector its members are called to; never published. */
  objective?: number | null;
  /** Alliance projects, 0 to 5 a level each, with what was paid towards the next. */
  projects?: AllianceProjects;
  projectDonors?: ProjectDonor[];
  /** Play time until which no war can be declared on it. */
  truceUntil?: number;
  bot?: boolean;
  color?: string;
  /** Play time of the faction's next raid. */
  nextRaid?: number;
}

/** Recruits in the barracks; play-time seconds. */
interface Training {
  count: number;
  start: number;
  end: number;
}

/** A study under way; play-time seconds. */
interface Study {
  id: string;
  start: number;
  end: number;
  /** Minutes of speed-up bought so far; absent before the first purchase. */
  paidMinutes?: number;
  help?: HelpRequest;
}

/** What the tavern's last draw brought. */
export interface Recruited {
  id: string;
  /** For a hero who was already here, else 0. */
  shards: number;
  /** World serial of the draw. */
  serial: number;
  /** All draws of a ten-draw, in order. */
  batch?: { id: string; shards: number }[];
}

/** A detachment lent to the main front; set by the host. */
export interface WorldTeam {
  army: number;
  ids: string[];
  phase?: string;
  sector?: string;
}

/** What a city inside the main front remembers of its dealings with it; kept by the host. */
export interface Courier {
  /** Number of the last parcel that was taken in. */
  parcel: number;
  /** The last orders, so that one sent twice counts once. */
  orders: string[];
  /** Calendar time of the last surplus collected, by building. */
  surplus: Record<string, number>;
}

/** One seat, human or computer rival: city, army, heroes and every feature's part. */
export interface Commander {
  id: string;
  name: string;
  /** #rrggbb */
  color: string;
  /** Headquarters sector. */
  home: number;
  alliance: string | null;
  /** Play time at which others on his land kept him from changing his alliance. */
  leaveAsked: number | null;
  /** Calendar seconds until which he stays in an alliance that called off its attacks when he joined. */
  boundUntil: number;
  /** Humans: play time of joining. */
  enlistedAt?: number;
  /** Insignia worn, 0 to 15. */
  badge?: number | null;
  /** Stocks are fractional and shown rounded down. */
  food: number;
  metal: number;
  cores: number;
  tickets: number;
  /** Every soldier owned, at home or away. */
  troops: number;
  /** Soldiers lent to the main front. */
  worldAway?: number;
  worldTeams?: WorldTeam[];
  courier?: Courier;
  /** Season points. */
  score: number;
  wins: number;
  /** Land steps bought, 1 to 6. */
  land: number;
  /** Level by building, 0 to 25. */
  buildings: Levels<BuildingId>;
  /** Centre of each placed building. */
  layout: TownLayout;
  job: BuildJob | null;
  otherJobs: BuildJob[];
  training: Training | null;
  research: Record<string, number>;
  researchFocus: ResearchFocus;
  study: Study | null;
  specialty: string | null;
  /** Calendar seconds before which the specialty stays. */
  specialtyUntil: number;
  /** Level by hero; 0 when not recruited. */
  heroes: Record<string, number>;
  stars: Record<string, number>;
  skills: Record<string, number>;
  gear: Record<string, number>;
  armor: Record<string, number>;
  scanner: Record<string, number>;
  shards: Record<string, number>;
  /** Always a fresh copy of the active formation. */
  squad: string[];
  /** Heroes of armies 0, 1 and 2. */
  formations: string[][];
  /** The active army. */
  formation: number;
  formationPlans?: (FormationPlan | null)[];
  autoPowers?: boolean;
  lastRecruit: Recruited | null;
  missions: SeasonMission[];
  events: DailyEvent[];
  /** Calendar day of `events`. */
  eventDay: number;
  /** Calendar day of the last daily gift. */
  lastDaily: number;
  streak: number;
  /** Sectors whose first-capture loot was taken this season. */
  looted: number[];
  notice: Notice | null;
  /** Newest first, at most 24. */
  reports: Notice[];
  /** What the last absence earned. */
  offline: { seconds: number; food: number; metal: number } | null;
  lastAway?: ReturnSummary;
  /** Play time until which the headquarters cannot be besieged. */
  shieldUntil: number;
  /** Rivals leave the commander alone before this play time. */
  raidsAfter: number;
  /** A breached human rests until the next order. */
  resting?: boolean;
  guardReady: number;
  rallyReady: number;
  lastRaid?: number;
  /** Cohesion ranks already rewarded. */
  cohesionClaims: number[];
  /** Sieges kept for watching, at most 6. */
  replayIds: string[];
  selectedReplay: string | null;
  garrison: GarrisonPreference;
  sorties: SortiePreference[];
  /** Set by the host's administration: every job takes 2 s. */
  fastTimers?: boolean;

  // Computer rivals only.
  bot?: boolean;
  independent?: boolean;
  personality?: Personality;
  nextGrowth?: number;
  growth?: number;
  nextExpansion?: number;
  nextVisit?: number;
  nextBuild?: number;
  /** The building under construction. */
  buildingOrder?: string | null;
  enlistedSerial?: number;
  /** The ally whose headquarters this rival was sent away from, and until when. */
  dismissed?: { home: number; until: number };

  // City, army and hero progression.
  drills: Drill[];
  refining: RefineryCycle | null;
  regiments: SpecialistRoster;
  doctrines: string[];
  experience: Record<string, number>;
  talents: Record<string, string[]>;
  wounded: WoundedGroup;
  healing: Treatment | null;
  reliefGiven: number;
  reliefSaved: number;
  /** Losses by siege, for the sieges kept for watching. */
  siegeLosses: Record<string, SiegeLosses>;
  charters: (string | null)[];
  /** Calendar seconds until which each era's charter is locked. */
  charterUntil: number[];
  relics: Record<string, number>;
  equippedRelics: Record<string, string>;
  forging: ForgeOrder | null;
  factory: FactoryRecord;
  plan: ConstructionPlan;
  muster?: MusterQueue;
  urban?: UrbanRecord;
  residents: Residents;
  outskirts: OutskirtsRecord;
  plaza: PlazaRecord;
  nextCivicGift?: number;
  astrolabe: AstrolabeRecord;
  prestige: PrestigeRecord;
  veterans: VeteranRecord;
  heirlooms: HeirloomRecord;

  // Battles.
  front: FrontProgress;
  /** Newest first, at most 8. */
  laneReports: LaneReport[];
  elite: EliteRecord;
  trail?: TrailRecord;
  drone?: DroneRecord;

  // Territory season.
  governor: GovernorRecord;
  /** An independent's marked city or capital; an alliance has its own. */
  objective?: number | null;
  crownedSeason?: number;
  reviewSeason?: number;
  reviewUntil?: number;

  // Alliances, events and missions. Five of these never leave the host, so the phone's own record lacks them.
  roomState?: RoomReadState;
  defenseRecord?: DefenseRecord;
  league: LeagueRecord;
  laurels?: Record<string, Distinction>;
  shipping: ShippingRecord;
  spire: TowerRecord;
  journal?: OperationsJournal;
  paths: Record<string, HeroPath>;
  cup: CupWallet;
  radarLog?: RadarLog;
  collection?: DigCollection;
}

export interface SeasonWinner {
  season: number;
  name: string;
  score: number;
}

export interface World {
  /** Save format, 1 to 6. */
  version: number;
  /** Set by the host on a copy that another version of the game has stored; gone once it is loaded. */
  older?: true;
  /** Faults that the save check forgives this campaign, for people built it under other tables. */
  excused?: string[];
  /** State of the campaign's only random stream; unsigned 32 bits. */
  seed: number;
  time: number;
  clock: number;
  savedAt: number;
  season: number;
  /** Play seconds of a season and what is left of it. */
  duration: number;
  left: number;
  /** Set by the host: while truthy the season does not run down. */
  holdCycle?: unknown;
  w: number;
  h: number;
  /** A world for one city: no rivals, no invasions. */
  individualCity?: true;
  rivalMode: RivalMode;
  welcomeRestart?: number;
  tiles: Tile[];
  /** Humans in the order they joined, at most 8. */
  players: Commander[];
  /** Computer rivals, at most 12. */
  bots: Commander[];
  alliances: Alliance[];
  botAlliances: Alliance[];
  marches: March[];
  battles: LaneBattle[];
  rallies: Rally[];
  /** Where marches ended without taking their sector, a moment ago. */
  withdrawals: Withdrawal[];
  /** Past sieges, at most 48. */
  archive: SiegeArchiveRecord[];
  /** Newest first, at most 30. */
  history: SeasonWinner[];
  /** Raised before each new id. */
  serial: number;
  nextAI: number;
  nextScore: number;
  nextCrystal: number;
  nextCouncil: number;

  // Parts of the features.
  tarrowen: TarrowenState;
  expansion: Pace;
  provinces?: ProvincePool;
  chronicle?: ChronicleBook[];
  cityFront: CityFront;
  commandPosts: CommandBoard[];
  commandAwards: OutpostAward[];
  rooms: AllianceRoom[];
  titan: TitanHunt;
  breaches: Breach[];
  league?: LeagueBoard;
  freight?: FreightBoard;
  isles: StormState;
  duel?: Cup;
  dig?: DigSite;
  invitationsAI?: AIInvitation[];
  nextRelief?: number;
}

/** What everybody may know of a commander; the least that rules running on the phone's snapshot rely on. */
export type Seat = Pick<Commander, 'id' | 'name' | 'color' | 'home' | 'alliance' | 'score'> &
  Partial<Pick<Commander, 'bot' | 'independent' | 'shieldUntil'>>;

/**
 * What the world and the phone's snapshot have in common. In a snapshot `players` already holds the rivals and
 * `alliances` the rival ones, and the two `bot` lists are absent.
 */
export interface Realm {
  time: number;
  season: number;
  left: number;
  w: number;
  h: number;
  tiles: Tile[];
  players: Seat[];
  bots?: Seat[];
  alliances: Alliance[];
  botAlliances?: Alliance[];
}

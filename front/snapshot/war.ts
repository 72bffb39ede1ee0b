/** The weekly war, its outbreak and the briefing. */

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
  /** Name of the world for which the player fights this week instead. */
  elsewhere?: string;
  /** Entry n − 1 is the power that n soldiers add. */
  powers: number[];
  /** On Saturday, when it is less than usual: the most power that the player's soldiers can still add to the round. */
  room?: number;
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

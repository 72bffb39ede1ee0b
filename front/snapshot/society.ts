/** Alliances, chat and council. */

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
  /** Why the viewer cannot take an absent leader's place now; empty when nothing is in the way. */
  successionBlock: string;
  inventory: Stock[];
  /** Production an hour by kind. */
  stock: Record<string, number>;
  /** Yield after infection, percent. */
  infection: number;
  /** Why nobody can calm the infection now; empty when nothing is in the way. */
  calmBlock: string;
  /** Logistics, 0 to 10. */
  tech: number;
  lands: { id: number; level: number }[];
  /** Absent in peace. */
  attacks?: Attack[];
  events: AllianceOperation[];
  aid: { player: number; name: string }[];
  /** Why the viewer cannot ask for help now; empty when nothing is in the way. */
  askBlock: string;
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

/** Another alliance before one of ours. */
export interface Attack {
  sector: number;
  enemy: string;
  count: number;
  /** When its siege is decided: help must be there by then. */
  until: number;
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
  /** Nobody has played there for two weeks. */
  quiet?: boolean;
}

export interface ChatRoom {
  /**
   * `world`, `alliance`, `officers`, `system`, `government`, `interworld`, `dm:` and a conversation, or `former:` and what
   * somebody who left an alliance can still report.
   */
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
  /** Others took it from the viewer's alliance: when it last changed hands since, perhaps to nobody. */
  lost?: number;
}

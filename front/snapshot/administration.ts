/** What only administrators see. */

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

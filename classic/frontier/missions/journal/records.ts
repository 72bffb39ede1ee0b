import type { GoalKind, Prize } from './tables.ts';

/** Counts by goal kind; each at most 1e9. */
export type Counts = Record<string, number>;

/** A day, a week or a festival round. */
export interface JournalPeriod {
  id: number;
  /** The festival round also holds `hundredths`, its score in hundredths of a point, and `points`, the whole ones. */
  counts: Counts;
  /** Claim ids already paid. */
  claimed: string[];
}

export interface SeasonTrack {
  season: number;
  /** Renown; always the whole points of `activity` together. */
  points: number;
  /** Tiers already paid. */
  paid: number;
  /** Renown by goal kind, in hundredths. */
  activity: Counts;
}

interface SeasonSummary extends Prize {
  season: number;
  points: number;
  tier: number;
  /** Insignia newly earned by the closing payout. */
  badges: number;
}

export interface ContractOffer {
  id: string;
  kind: GoalKind;
  /** Count to reach. */
  goal: number;
  seconds: number;
  reward: Prize;
}

interface JournalContract extends ContractOffer {
  progress: number;
  /** Play time. */
  end: number;
}

interface ContractResult {
  kind: GoalKind;
  success: boolean;
  /** Play time. */
  at: number;
  reward?: Prize;
}

export interface OperationsJournal {
  /** Current chapter; the number of chapters when the story is complete. */
  chapter: number;
  /** Steps opened of each honor. */
  honors: number[];
  /** Lifetime counts; also `medals` (festival points) and `territory` (most sectors ever held). */
  life: Counts;
  day: JournalPeriod;
  week: JournalPeriod;
  event: JournalPeriod;
  contract: JournalContract | null;
  /** Contracts accepted so far. */
  serial: number;
  /** The festival round closed last. */
  last: { id: number; points: number } | null;
  track: SeasonTrack;
  /** Insignia earned, 0 to 15; kept across seasons. */
  badges: number[];
  lastSeason?: SeasonSummary;
  lastContract?: ContractResult | null;
  /** Play time from which a contract may be accepted again. */
  retry?: number;
  /** The city is played from the main front. */
  shared?: boolean;
}

/** What the seat sees of its journal, as `operationsBook`. */
export interface JournalView {
  shared: boolean;
  /** Rewards ready to claim. */
  ready: number;
  /** Lifetime counts with the live values of the commander over them. */
  life: Counts;
  track: SeasonTrack;
  badges: number[];
  lastSeason: SeasonSummary | null;
  chapter: number;
  honors: number[];
  day: JournalPeriod;
  week: JournalPeriod;
  event: JournalPeriod;
  /** Every seat by its festival points, highest first. */
  leaders: { id: string; points: number }[];
  last: { id: number; points: number } | null;
  /** Calendar seconds to the next day and week. */
  dayLeft: number;
  weekLeft: number;
  serial: number;
  contract: JournalContract | null;
  lastContract: ContractResult | null;
  /** Play seconds until a contract may be accepted. */
  retry: number;
  offers: ContractOffer[];
}

export interface FestivalView {
  id: number;
  fr: string;
  en: string;
  kind: string;
  /** Play seconds. */
  left: number;
  tile: null;
}

/** What an event tells besides its count: the whole command of an order, the sector of a capture, the id of a work. */
export interface MissionDetails {
  type?: unknown;
  count?: unknown;
  tile?: unknown;
  kind?: unknown;
  id?: unknown;
  level?: unknown;
}

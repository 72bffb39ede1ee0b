import type { Alliance, Commander, World } from '../../engine/records.ts';
import type { PathId, PaidPassage } from '../passages/rules.ts';
import type { ReignRecord, SeasonLedgerRow } from './rules.ts';

/** How close a side stood to the crown when its season closed, and where its points came from. */
export interface FinishLine {
  /** Linked cities needed for the capital. */
  need: number;
  /** Sectors cut off. */
  cut: number;
  capital: 'linked' | 'isolated' | 'missing';
  /** Seconds that capital and cities had been held. */
  held: number;
  /** The sources were not counted from the season's start. */
  partial: boolean;
  /** Adds up to the side's score; null when the sources exceed it. */
  points: {
    networkPoints: number;
    capturePoints: number;
    crownPoints: number;
    points: number;
    other: number;
  } | null;
}

/** What a commander's season track paid. */
export interface SeasonTrackResult {
  points: number;
  tier: number;
  food: number;
  metal: number;
  cores: number;
  tickets: number;
  badges: number;
}

export interface SeasonPersonRow extends Omit<SeasonLedgerRow, 'networkPoints' | 'capturePoints' | 'crownPoints'> {
  passagePrizes?: PaidPassage[];
  name: string;
  bot: boolean;
  side: string;
  score: number;
  /** Linked sectors of its own, and the cities among them. */
  land: number;
  cities: number;
  /** Crystals paid at the season's end. */
  prize: number;
  track?: SeasonTrackResult;
}

export interface SeasonSideRow {
  id: string;
  name: string;
  score: number;
  land: number;
  cities: number;
  /** Place in the season's order, from 0. */
  rank: number;
  members: number;
  /** Season passage path, and its finished stages. */
  path: PathId | null;
  stages: number;
  finish?: FinishLine;
  /** Wars won. */
  wars: number;
}

/** A closed season. */
export interface SeasonArchive {
  season: number;
  at: number;
  /** Its ledger began after the season. */
  partial: boolean;
  /** Both highest score first. */
  people: SeasonPersonRow[];
  sides: SeasonSideRow[];
  /** The side that held the throne to the end. */
  sovereign: string | null;
  /** Longest first. */
  reigns: ReignRecord[];
}

/** An archive as one commander reviews it: prizes are his own only. */
export interface SeasonReviewView extends Omit<SeasonArchive, 'people'> {
  people: Omit<SeasonPersonRow, 'track' | 'prize' | 'passagePrizes'>[];
  prize?: number;
  track?: SeasonTrackResult;
  passagePrizes: PaidPassage[];
}

/** Archives the season. To be called at the rollover, before scores are cleared. */
export function archiveSeason(_w: World, _winner: Alliance | Commander | undefined): void {
  // stand-in: season archive
}

/** Adds the season tracks' results to the season just archived. */
export function finalizeSeason(_w: World): void {
  // stand-in: season archive
}

export function review(_w: World, _p: Commander): SeasonReviewView | undefined {
  return undefined; // stand-in: season archive
}

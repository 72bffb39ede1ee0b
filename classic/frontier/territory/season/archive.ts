import { everyone } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { holder, network, type NetworkTeam, ruling, type SupplyNetwork } from '../network/rules.ts';
import type { PathId, PaidPassage } from '../passages/rules.ts';
import { reign } from './crown.ts';
import { ledger, memberOf, seasonOrder, sideEntity, sideOf } from '../../ground/sides.ts';
import type { PointSource, ReignRecord, SeasonLedgerRow } from './rules.ts';
import { ARCHIVE_LIMIT } from './tables.ts';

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
interface SeasonTrackResult {
  points: number;
  tier: number;
  food: number;
  metal: number;
  cores: number;
  tickets: number;
  badges: number;
}

export interface SeasonPersonRow extends Omit<SeasonLedgerRow, PointSource> {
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

/** Crystals that the season's end pays the winning side, and everybody else. */
export const SEASON_PRIZE = { won: 40, lost: 10 } as const;

/** The sources of a side's score must add up to it to the last digit, or the save would be refused. */
export const total = (points: NonNullable<FinishLine['points']>): number =>
  points.networkPoints + points.capturePoints + points.crownPoints + points.points + points.other;

/** Archives the season. To be called at the rollover, before scores are cleared. */
export function archiveSeason(w: World, winner: Alliance | Commander | undefined): void {
  const state = w.tarrowen;
  // A battle after the last pass may have cut the capital off: the land decides as it lies now.
  const net = network(w);
  const throne = state.reigning?.id;
  const sovereign = throne !== undefined && ruling(net, net.teams.get(throne)) ? throne : null;
  reign(w, null);

  const order = seasonOrder(w);
  const champion = winner && winner.score > 0 ? winner : undefined;
  const people = everyone(w)
    .map((p) => personRow(w, p, net, sideEntity(w, sideOf(p)) === champion))
    .sort((a, b) => b.score - a.score);
  const sides = [...net.teams.values()]
    .map((team) => sideRow(w, team, net, order))
    .sort((a, b) => b.score - a.score || a.rank - b.rank);
  const reigns = state.reigns.map((row) => ({ ...row })).sort((a, b) => b.duration - a.duration);
  const { season, time: at } = w;
  state.seasons = [{ season, at, partial: state.partial, people, sides, sovereign, reigns }, ...state.seasons].slice(
    0,
    ARCHIVE_LIMIT,
  );
}

function personRow(w: World, p: Commander, net: SupplyNetwork, champion: boolean): SeasonPersonRow {
  const { networkPoints: _n, capturePoints: _c, crownPoints: _p, ...counters } = ledger(w, p.id);
  const land = w.tiles.filter(({ id, kind, owner }) => owner === p.id && kind !== 'base' && net.linked.has(id));
  return {
    ...counters,
    passagePrizes: w.tarrowen.paths.paid.filter(({ id }) => id === p.id),
    name: p.name,
    bot: p.bot === true,
    side: sideOf(p),
    score: p.score,
    land: land.length,
    cities: land.filter(({ kind }) => kind === 'city').length,
    prize: champion ? SEASON_PRIZE.won : SEASON_PRIZE.lost,
  };
}

function sideRow(
  w: World,
  team: Readonly<NetworkTeam>,
  net: SupplyNetwork,
  order: readonly (Alliance | Commander)[],
): SeasonSideRow {
  const { id, land, cities } = team;
  const entity = sideEntity(w, id)!;
  const members = memberOf(w, id);
  const path = w.tarrowen.paths.teams.find((row) => row.id === id);
  const rows = members.map((p) => ledger(w, p.id));
  return {
    id,
    name: entity.name,
    score: entity.score,
    land,
    cities,
    rank: order.indexOf(entity),
    members: members.length,
    path: path?.path ?? null,
    stages: path?.stage ?? 0,
    finish: finishLine(w, net, team, rows, entity.score),
    wars: w.tarrowen.wins.filter((side) => side === id).length,
  };
}

function finishLine(
  w: World,
  net: SupplyNetwork,
  team: Readonly<NetworkTeam>,
  rows: readonly SeasonLedgerRow[],
  score: number,
): FinishLine {
  const { hold, tracksPoints } = w.tarrowen;
  const sum = (counter: PointSource | 'points') => rows.reduce((n, row) => n + (row[counter] ?? 0), 0);
  const sources = {
    networkPoints: sum('networkPoints'),
    capturePoints: sum('capturePoints'),
    crownPoints: sum('crownPoints'),
    points: sum('points'),
  };
  const points = { ...sources, other: score - total({ ...sources, other: 0 }) };
  const core = w.tiles.find(({ kind }) => kind === 'core');
  return {
    need: net.need,
    cut: team.cut,
    capital: team.capital ? 'linked' : holder(net, core) === team.id ? 'isolated' : 'missing',
    held: hold?.id === team.id && ruling(net, team) ? Math.max(0, w.time - hold.start) : 0,
    partial: tracksPoints !== true,
    points: points.other >= 0 && total(points) === score ? points : null,
  };
}

/** Adds the season tracks' results to the season just archived. */
export function finalizeSeason(w: World): void {
  const archive = w.tarrowen.seasons[0];
  if (archive?.season !== w.season - 1) return;
  for (const p of w.players) {
    const result = p.journal?.lastSeason;
    const row = archive.people.find(({ id }) => id === p.id);
    if (!row || result?.season !== archive.season) continue;
    const { points, tier, food, metal, cores, tickets, badges } = result;
    row.track = { points, tier, food, metal, cores, tickets, badges };
  }
}

/** The archived season that the commander has open, without the others' prizes. */
export function review(w: World, p: Commander): SeasonReviewView | undefined {
  if (!((p.reviewUntil ?? 0) > w.time)) return undefined;
  const archive = w.tarrowen.seasons.find(({ season }) => season === p.reviewSeason);
  if (!archive) return undefined;
  const own = archive.people.find(({ id }) => id === p.id);
  return {
    ...archive,
    people: archive.people.map(({ track: _t, prize: _p, passagePrizes: _s, ...row }) => row),
    ...(own && { prize: own.prize }),
    ...(own?.track && { track: own.track }),
    passagePrizes: own?.passagePrizes ?? [],
  };
}

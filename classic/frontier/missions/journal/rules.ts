import { inTurn } from '../../../../shared/arithmetic.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { Counts, JournalPeriod, OperationsJournal, JournalView, FestivalView, MissionDetails } from './records.ts';
import * as drone from '../../progression/drone/rules.ts';
import { DAY, day } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import * as plaza from '../../progression/plaza/rules.ts';
import { contribution } from '../duel/rules.ts';
import {
  type ClaimRow,
  contractOffers,
  dailyRows,
  festivalRows,
  freshTrack,
  journalRules,
  live,
  milestoneRows,
  roundOf,
  territory,
  totals,
  weekEnd,
  weeklyRows,
  weekOf,
} from './goals.ts';
import { checkJournals } from './save-check.ts';
import {
  ABANDON_SECONDS,
  badgeAt,
  EVENT_SECONDS,
  FESTIVALS,
  type GoalKind,
  GOALS,
  ORDER_GOALS,
  prize,
  type Prize,
  seasonLoot,
  tierAt,
  TIERS_A_BADGE,
} from './tables.ts';

/** Counters stop here instead of growing without bound. */
const MAX_COUNT = 1e9;
/** Points are counted finer than they show, so that many small deliveries earn exactly what one large one would. */
const HUNDREDTHS = 100;

/** Sectors whose capture counts for the elite goals too. */
const ELITE_SECTORS = new Set<unknown>(['fort', 'relay', 'core', 'monster', 'city']);

const freshPeriod = (id: number): JournalPeriod => ({ id, counts: {}, claimed: [] });

const isGoal = (kind: unknown): kind is GoalKind => typeof kind === 'string' && Object.hasOwn(GOALS, kind);

export const add = (counts: Counts, kind: string, n: number): void => {
  counts[kind] = Math.min(MAX_COUNT, (counts[kind] ?? 0) + n);
};

/** Pays a reward and adds it to what this claim or delivery has paid so far. */
function pay(p: Commander, reward: Prize, paid: Prize): void {
  for (const stock of ['food', 'metal', 'cores', 'tickets'] as const) {
    p[stock] += reward[stock];
    paid[stock] += reward[stock];
  }
}

/** Tells what was paid; false when that is nothing. */
function receipt(w: World, p: Commander, paid: Prize, fr: string, en: string): boolean {
  const { food, metal, cores, tickets } = paid;
  if (!(food + metal + cores + tickets > 0)) return false;
  tell(
    w,
    p,
    `${fr} · +${food} vivres · +${metal} métal · +${cores} cristaux · +${tickets} billet${tickets === 1 ? '' : 's'}`,
    `${en} · +${food} food · +${metal} metal · +${cores} crystals · +${tickets} tickets`,
  );
  return true;
}

const claimed = (w: World, p: Commander, paid: Prize): boolean => receipt(w, p, paid, 'Récompenses', 'Rewards');

/** Gives a human without one a journal. */
export function fresh(w: World, p: Commander): void {
  if (p.bot || p.journal) return;
  const today = day(w);
  p.journal = {
    chapter: 0,
    honors: journalRules({}).HONORS.map(() => 0),
    life: { capture: p.wins ?? 0, ...live(w, p) },
    day: freshPeriod(today),
    week: freshPeriod(weekOf(today)),
    event: freshPeriod(roundOf(w)),
    contract: null,
    serial: 0,
    last: null,
    track: freshTrack(w.season),
    badges: [],
  };
  p.badge ??= null;
}

export function open(w: World): void {
  for (const p of w.players) fresh(w, p);
}

/** Pays the unpaid tiers of the season track; answers how many insignia were new. */
function paySeason(p: Commander, journal: OperationsJournal, paid: Prize): number {
  const { track, badges } = journal;
  const known = badges.length;
  const tier = tierAt(track.points);
  while (track.paid < tier) {
    track.paid += 1;
    pay(p, seasonLoot(track.paid), paid);
    if (track.paid % TIERS_A_BADGE) continue;
    const badge = badgeAt(track.season, track.paid);
    if (badges.includes(badge)) continue;
    badges.push(badge);
    // The first insignia ever earned is worn at once.
    if (badges.length === 1) p.badge ??= badge;
  }
  return badges.length - known;
}

/** Closes the track of a season that is over, and opens the new one. */
function closeSeason(w: World, p: Commander, journal: OperationsJournal): void {
  const paid = prize(0, 0, 0);
  const badges = paySeason(p, journal, paid);
  const { season, points, paid: tier } = journal.track;
  journal.lastSeason = { season, points, tier, ...paid, badges };
  journal.track = freshTrack(w.season);
}

/** Pays the finished rows of a period that the test selects. */
function payRows(
  p: Commander,
  period: JournalPeriod,
  rows: readonly ClaimRow[],
  paid: Prize,
  selected: (row: ClaimRow) => boolean = () => true,
): void {
  for (const row of rows) {
    if (!row.done || !selected(row) || period.claimed.includes(row.id)) continue;
    period.claimed.push(row.id);
    pay(p, row.reward, paid);
  }
}

/** Brings a journal up to date: what ended is paid and closed. Null for rivals. */
export function sync(w: World, p: Commander | null | undefined): OperationsJournal | null {
  if (!p || p.bot) return null;
  fresh(w, p);
  const journal = p.journal!;
  if (journal.track.season !== w.season) closeSeason(w, p, journal);

  const today = day(w);
  const week = weekOf(today);
  const round = roundOf(w);
  const { contract } = journal;
  const expired = !!contract && contract.end <= w.time;
  if (journal.day.id === today && journal.week.id === week && journal.event.id === round && !expired) return journal;

  const paid = prize(0, 0, 0);
  if (journal.day.id !== today) {
    payRows(p, journal.day, dailyRows(journal), paid);
    journal.day = freshPeriod(today);
  }
  if (journal.week.id !== week) {
    payRows(p, journal.week, weeklyRows(journal), paid);
    journal.week = freshPeriod(week);
  }
  if (journal.event.id !== round) {
    payRows(p, journal.event, festivalRows(journal), paid);
    journal.last = { id: journal.event.id, points: journal.event.counts.points ?? 0 };
    journal.event = freshPeriod(round);
  }
  if (expired) {
    journal.lastContract = { kind: contract.kind, success: false, at: w.time };
    journal.contract = null;
  }
  receipt(w, p, paid, 'Livraison automatique', 'Auto delivery');
  return journal;
}

/** Counts n units of a goal everywhere it matters. The journal is up to date. */
export function record(w: World, p: Commander, journal: OperationsJournal, kind: GoalKind, n: number): void {
  contribution(w, p, kind, n);
  add(journal.life, kind, n);
  add(journal.day.counts, kind, n);
  add(journal.week.counts, kind, n);
  // A first capture brings its parts with its loot.
  if (kind !== 'capture') drone.salvage(p, kind, n);
  countRenown(journal, kind, n);
  countFestival(journal, kind, n);
  countContract(w, p, journal, kind, n);
}

function countRenown(journal: OperationsJournal, kind: GoalKind, n: number): void {
  const rating = journalRules(journal).RENOWN[kind];
  if (!rating) return;
  const [rate, cap] = rating;
  const { track } = journal;
  const before = track.activity[kind] ?? 0;
  const after = Math.min(cap * HUNDREDTHS, before + Math.round(rate * HUNDREDTHS * n));
  track.activity[kind] = after;
  track.points += Math.floor(after / HUNDREDTHS) - Math.floor(before / HUNDREDTHS);
}

function countFestival(journal: OperationsJournal, kind: GoalKind, n: number): void {
  const { event, life } = journal;
  const rate = inTurn(journalRules(journal).FESTIVALS, event.id).points[kind];
  if (!rate) return;
  add(event.counts, 'hundredths', Math.round(n * rate * HUNDREDTHS));
  const points = Math.floor(event.counts.hundredths! / HUNDREDTHS);
  add(life, 'medals', points - (event.counts.points ?? 0));
  event.counts.points = points;
}

function countContract(w: World, p: Commander, journal: OperationsJournal, kind: GoalKind, n: number): void {
  const { contract } = journal;
  if (contract?.kind !== kind) return;
  contract.progress += n;
  if (contract.progress < contract.goal) return;
  journal.contract = null;
  journal.lastContract = { kind, success: true, at: w.time, reward: contract.reward };
  const paid = prize(0, 0, 0);
  pay(p, contract.reward, paid);
  record(w, p, journal, 'contracts', 1);
  claimed(w, p, paid);
}

/** The goal an event counts for, and its units. */
function counted(kind: string, n: number, { type, count }: MissionDetails): [kind: string | undefined, n: number] {
  if (kind === 'buildDone') return ['works', n];
  if (kind === 'researchDone') return ['studied', n];
  if (kind !== 'order') return [kind, n];
  if (type === 'recruitTen') return ['recruits', 10];
  if (type === 'promote') return ['promoted', typeof count === 'number' ? count : 1];
  return [typeof type === 'string' && Object.hasOwn(ORDER_GOALS, type) ? ORDER_GOALS[type] : undefined, n];
}

/** The game-wide sink of everything countable. */
export function missionEvent(
  w: World,
  p: Commander | null | undefined,
  kind: string,
  n = 1,
  details: MissionDetails = {},
): void {
  astrolabe.record(w, p ?? undefined, kind, n);
  if (!p || p.bot || !Number.isFinite(n) || n <= 0) return;
  const [goal, units] = counted(kind, n, details);
  if (!goal) return;
  plaza.advance(w, p, goal, units);
  if (!isGoal(goal)) return;
  const journal = sync(w, p);
  if (!journal) return;
  record(w, p, journal, goal, units);
  if (goal !== 'capture') return;
  journal.life.territory = Math.max(journal.life.territory ?? 0, territory(w, p));
  if (ELITE_SECTORS.has(details.kind)) record(w, p, journal, 'elite', 1);
}

/** Handles `missionReward`: insignia, contracts and every claim. */
export function order(w: World, p: Commander, { type, id }: { type: string; id?: unknown }): boolean {
  if (type !== 'missionReward' || typeof id !== 'string') return false;
  const journal = sync(w, p);
  if (!journal) return false;
  if (id.startsWith('badge:')) return wear(p, journal, id.slice('badge:'.length));
  if (id.startsWith('take:')) return accept(w, p, journal, id);
  if (id === `drop:${journal.serial}` && journal.contract) {
    journal.contract = null;
    journal.retry = w.time + ABANDON_SECONDS;
    return true;
  }
  return claim(w, p, journal, id);
}

function wear(p: Commander, { badges }: OperationsJournal, name: string): boolean {
  const badge = name === 'none' ? null : badges.find((earned) => String(earned) === name);
  if (badge === undefined) return false;
  p.badge = badge;
  return true;
}

function accept(w: World, p: Commander, journal: OperationsJournal, id: string): boolean {
  if (journal.contract || (journal.retry ?? 0) > w.time) return false;
  const offer = contractOffers(w, p, journal).find((entry) => entry.id === id);
  if (!offer) return false;
  journal.serial += 1;
  journal.contract = { ...offer, progress: 0, end: w.time + offer.seconds };
  journal.lastContract = null;
  return true;
}

/** Pays what the id names and is finished; "all" goes on while a chapter or honor opens the next. */
function claim(w: World, p: Commander, journal: OperationsJournal, id: string): boolean {
  const all = id === 'all';
  const selected = (row: ClaimRow): boolean => all || row.id === id;
  const paid = prize(0, 0, 0);
  const counts = totals(w, p, journal);
  if (all || id === `season:${journal.track.season}`) paySeason(p, journal, paid);

  let open;
  do {
    open = milestoneRows(journal, counts).filter((row) => row.done && selected(row));
    for (const { honor, reward } of open) {
      if (honor === undefined) journal.chapter += 1;
      else journal.honors[honor]! += 1;
      pay(p, reward, paid);
    }
  } while (all && open.length);

  payRows(p, journal.day, dailyRows(journal), paid, selected);
  payRows(p, journal.week, weeklyRows(journal), paid, selected);
  payRows(p, journal.event, festivalRows(journal), paid, selected);
  return claimed(w, p, paid);
}

const unpaid = ({ claimed: done }: JournalPeriod, rows: readonly ClaimRow[]): number =>
  rows.filter((row) => row.done && !done.includes(row.id)).length;

export function view(w: World, p: Commander): JournalView | null {
  const journal = sync(w, p);
  if (!journal) return null;
  const { track, event, contract } = journal;
  const life = totals(w, p, journal);
  const today = day(w);
  const points = ({ journal: other }: Commander): number =>
    other?.event.id === event.id ? (other.event.counts.points ?? 0) : 0;
  return {
    shared: !!journal.shared,
    ready:
      tierAt(track.points) -
      track.paid +
      milestoneRows(journal, life).filter((row) => row.done).length +
      unpaid(journal.day, dailyRows(journal)) +
      unpaid(journal.week, weeklyRows(journal)) +
      unpaid(event, festivalRows(journal)),
    life,
    track,
    badges: journal.badges,
    lastSeason: journal.lastSeason ?? null,
    chapter: journal.chapter,
    honors: journal.honors,
    day: journal.day,
    week: journal.week,
    event,
    leaders: w.players.map((q) => ({ id: q.id, points: points(q) })).sort((a, b) => b.points - a.points),
    last: journal.last,
    dayLeft: Math.ceil((today + 1) * DAY - w.clock),
    weekLeft: Math.ceil(weekEnd(today) * DAY - w.clock),
    serial: journal.serial,
    contract,
    lastContract: journal.lastContract ?? null,
    retry: Math.max(0, (journal.retry ?? 0) - w.time),
    offers: contract ? [] : contractOffers(w, p, journal),
  };
}

export function wall(w: Pick<World, 'time'>): FestivalView {
  const id = roundOf(w);
  const { fr, en, kind } = inTurn(FESTIVALS, id);
  const left = Math.min(EVENT_SECONDS, Math.max(0, (id + 1) * EVENT_SECONDS - w.time));
  return { id, fr, en, kind, left, tile: null };
}

/** Runs right after the season number has advanced. */
export function rolloverMissions(w: World): void {
  for (const p of w.players) sync(w, p);
}

/** The last whole second seen of each running world. */
const seen = new WeakMap<World, number>();

/** Load check. The second in which a world was saved has had its turn, so that it goes on as if it had never stopped. */
export function check(w: World): void {
  checkJournals(w);
  seen.set(w, Math.floor(w.time));
}

/** Once per second of play, however finely the step is sliced, so that no timer waits for a phone. */
export function tick(w: World): void {
  const second = Math.floor(w.time);
  if (seen.get(w) === second) return;
  seen.set(w, second);
  rolloverMissions(w);
}

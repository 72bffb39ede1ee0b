/**
 * One awake campaign: the rules are called in their order, one thing at a time. The callers hand over the time, in
 * milliseconds: `now` of a clock that only runs forward, and `date` of the calendar.
 */
import { setPresence } from '../../classic/frontier/alliance/command-post/presence.ts';
import { act } from '../../classic/frontier/engine/act.ts';
import { frontierCommand } from '../../classic/frontier/engine/commands.ts';
import { migrate } from '../../classic/frontier/engine/migrate.ts';
import { resume } from '../../classic/frontier/engine/resume.ts';
import { matches, view, wall, type Match } from '../../classic/frontier/engine/snapshots.ts';
import { createWorld, join } from '../../classic/frontier/engine/world-creation.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { pick } from '../../classic/frontier/ground/lookups.ts';
import type { Commander, World } from '../../classic/frontier/ground/records.ts';
import type { Delivery } from '../../front/realm/city/books.ts';
import type { CityWish, Lent } from '../../front/realm/city/city.ts';
import * as hall from '../front/cities/hall.ts';
import { loaded, packRecord } from '../store/packing.ts';
import { emptyWall, notePart, noteSeat, noteWall, writeFrame, type Book, type WallBook } from './frame-writer.ts';

/** One connection of a seat. */
interface Visitor {
  id: number;
  seat: string;
  /** Gets frames in the game's rhythm; otherwise only one for each time it asks. */
  paced: boolean;
  asking: boolean;
  /** Its line is stuck: it gets no frames, and the first one afterwards tells everything since. */
  resting: boolean;
  /** How often it has asked; each frame says which questions it answers. */
  asked: number;
  /** Number of its last frame, and the publication that the frame showed. */
  seq: number;
  since: number;
}

/** A seat with at least one connection. */
interface Seat {
  book: Book;
  /** When it was last shown the world, when it last got an answer to an order, and when its own record was worked out. */
  shown: number;
  answered: number;
  noted: number;
  /** The fights that this record knew. */
  fights: string;
  /** An order, or a new connection, waits for its answer. */
  asking: boolean;
}

export interface Campaign {
  id: string;
  world: World;
  visitors: Visitor[];
  /** By commander id. */
  seats: Map<string, Seat>;
  shared: WallBook;
  publication: number;
  /** When the world was last brought to the present. */
  advanced: number;
  /** The calendar then. */
  dated: number;
  /** By when the world must be stored, and by when a copy must also pass the rules' load check. */
  saveBy: number;
  checkBy: number;
  /** Why the last copy that was checked would not load. */
  fault: string | null;
  /** The store did not take the last copy, or it had a fault. */
  saveError: boolean;
  /** A message for every seat, until the next good copy. */
  notice?: { fr: string; en: string };
  /** Only of a city inside the main front. */
  city?: City;
}

interface City {
  /** Works under way; when one ends, the strategic side hears of it soon. */
  works: number;
  /** The world before a deal that is not decided yet. Meanwhile the city stands still. */
  before: string | null;
}

/** The seats' colours. Red is the invaders', and pink reads like it on the map. */
const COLORS = ['#2f7bff', '#ffe14a', '#22a34a', '#f59a00', '#8f4bff', '#12aab0', '#dfe6f2', '#8a5a33'];
/** Seats that were taken when red and pink still were among them. */
const RECOLORED = new Map([
  ['#e5322d', '#ffe14a'],
  ['#e83f9a', '#dfe6f2'],
]);

/** Longest piece of time that the rules are fed at once, seconds. */
const BITE = 2;
/** A process that stood still this long was as good as off. */
const STALL = 10_000;

/** A world is stored this long after an accepted order. */
const SAVE_ORDER = 600;
/** So often it is stored in any case, and checked: a check takes as long as waking up. */
const CHECK = 10_000;

/** How often a seat is shown the world: while it fights, while armies march, and else. */
const BATTLE = 150;
const MARCH = 650;
const CALM = 1500;
/**
 * A seat's own record costs the most. Unless it gave an order or a fight began or ended, it is this old at most, but for
 * the match that the seat plays.
 */
const OWN = 1300;
/** Orders in quick succession share an answer. */
const ANSWER = 100;

/** Time between two turns, with and without battles on the lanes. */
const FAST_TURN = 50;
const TURN = 100;

/** Steering comes many times a second, and the battle's own rhythm shows it. */
const UNANSWERED = new Set(['move']);

/**
 * Wakes a campaign from its stored copy, or makes a new one of the seed. Throws when the copy fails the rules' own check;
 * the caller keeps it.
 */
export function wake(
  id: string,
  stored: string | null,
  seed: number,
  now: number,
  date: number,
  city = false,
): Campaign {
  const world = stored === null ? createWorld(seed, date, { individualCity: city }) : (JSON.parse(stored) as World);
  if (stored !== null) resume(world, date);
  if (city) hall.giveBack(world);
  return {
    id,
    world,
    visitors: [],
    seats: new Map(),
    shared: emptyWall(),
    publication: 0,
    advanced: now,
    dated: date,
    saveBy: Infinity,
    checkBy: now + CHECK,
    fault: null,
    saveError: false,
    ...(city && { city: { works: 0, before: null } }),
  };
}

/** Seats a player, or welcomes him back under his present name. False when the campaign has no seat for him. */
export function enter(
  c: Campaign,
  visitor: Pick<Visitor, 'id' | 'seat' | 'paced'>,
  name: string,
  now: number,
): boolean {
  const seat = (c.city && c.world.players[0]?.id) ?? visitor.seat;
  const known = pick(c.world.players, seat);
  const color = known ? (RECOLORED.get(known.color) ?? known.color) : COLORS[c.world.players.length % COLORS.length];
  const p = join(c.world, seat, name, color);
  if (!p) return false;
  if (c.city) hall.moveIn(c.world, p);
  if (!known) soon(c, now);
  const asking = visitor.paced;
  c.visitors.push({ ...visitor, seat, asking, resting: false, asked: 0, seq: 0, since: 0 });
  const never = { shown: -Infinity, answered: -Infinity, noted: -Infinity };
  if (!c.seats.has(seat)) c.seats.set(seat, { book: new Map(), ...never, fights: '', asking });
  c.seats.get(seat)!.asking ||= asking;
  report(c);
  return true;
}

export function leave(c: Campaign, visitor: number): void {
  c.visitors = c.visitors.filter(({ id }) => id !== visitor);
  for (const seat of c.seats.keys()) if (!c.visitors.some((other) => other.seat === seat)) c.seats.delete(seat);
  report(c);
}

/** Tells the rules who is connected. */
function report(c: Campaign): void {
  setPresence(c.world, c.seats.keys());
}

/** Applies what a seat sent; anything that is no order of the game is dropped. */
export function order(c: Campaign, seat: string, raw: unknown, now: number, id?: string): void {
  if (c.city && isHarvest(raw)) {
    const p = pick(c.world.players, seat)!;
    if (hall.collect(c.world, p, raw.id)) soon(c, now);
    return;
  }
  const { command } = frontierCommand(raw);
  if (!command) return;
  if (id && !UNANSWERED.has(command.type) && !hall.isNew(hall.moveIn(c.world, pick(c.world.players, seat)!), id))
    return;
  const done = c.city ? hall.obey(c.world, pick(c.world.players, seat)!, command) : act(c.world, seat, command);
  if (done) soon(c, now);
  if (!UNANSWERED.has(command.type)) c.seats.get(seat)!.asking = true;
}

const isHarvest = (raw: unknown): raw is { id: unknown } => (raw as { type?: unknown } | null)?.type === 'cityHarvest';

function soon(c: Campaign, now: number): void {
  c.saveBy = Math.min(c.saveBy, now + SAVE_ORDER);
}

/** The connection wants a frame now: a whole one when it lost its thread or shows itself again. */
export function ask(c: Campaign, visitor: Visitor, whole: boolean): void {
  if (whole) visitor.seq = 0;
  visitor.asking = true;
  visitor.asked++;
  c.seats.get(visitor.seat)!.asking = true;
}

/** Brings the world to the present. */
export function advance(c: Campaign, now: number, date: number): void {
  // A machine that slept stopped the clock that only runs forward, and not the calendar.
  const slept = date - c.dated;
  const passed = slept < STALL ? now - c.advanced : slept;
  c.advanced = now;
  c.dated = date;
  if (passed < STALL) {
    // A host that cannot keep up lets the world run slower rather than pile up time.
    tick(c.world, Math.min(passed / 1000, BITE));
    if (c.city) watchWorks(c, c.city, now);
    return;
  }
  c.world.savedAt = date - passed;
  const world = JSON.parse(JSON.stringify(c.world)) as World;
  resume(world, date);
  c.world = world;
  report(c);
}

function watchWorks(c: Campaign, city: City, now: number): void {
  const works = hall.worksUnderWay(c.world);
  if (works < city.works) soon(c, now);
  city.works = works;
}

/** When the campaign wants its next turn. */
export function nextTurn(c: Campaign): number {
  if (c.city?.before) return Infinity;
  return c.advanced + (c.world.battles.length ? FAST_TURN : TURN);
}

/** What players were told has to be stored by now: that comes before every clock. */
export const isDue = (c: Campaign, now: number): boolean => now >= c.saveBy && nextTurn(c) < Infinity;

/** Writes the frames that are due. The clock's own grid decides, so that seats of one rhythm share a public snapshot. */
export function publish(c: Campaign, now: number, send: (visitor: number, frame: string, asked: number) => void): void {
  const due = [...c.seats].filter(([id, seat]) => {
    if (!c.visitors.some((visitor) => visitor.seat === id && !visitor.resting)) return false;
    // A city's page waits for each answer before it asks again.
    if (seat.asking && (c.city || now - seat.answered >= ANSWER)) return true;
    if (!c.visitors.some((visitor) => visitor.seat === id && visitor.paced)) return false;
    const pace = rhythm(c.world, id);
    return Math.floor(now / pace) > Math.floor(seat.shown / pace);
  });
  if (!due.length) return;

  const at = ++c.publication;
  const shared = wall(c.world);
  noteWall(c.shared, { ...shared, campaign: c.id, saveError: c.saveError || undefined, notice: c.notice }, at);
  for (const [id, seat] of due) {
    const played = playedBy(c.world, id);
    const fights = fightsOf(c.world, id, played);
    if (seat.asking || fights !== seat.fights || now - seat.noted >= OWN) {
      const me = view(c.world, id, shared).me!;
      noteSeat(seat.book, c.city ? { ...me, ...hall.surplus(c.world, pick(c.world.players, id)!) } : me, at);
      Object.assign(seat, { fights, noted: now });
    } else if (played.length) {
      notePart(seat.book, matches(c.world, id, played), at);
    }
    for (const visitor of c.visitors) {
      if (visitor.seat !== id || visitor.resting || !(visitor.paced || visitor.asking)) continue;
      send(visitor.id, writeFrame(c.shared, seat.book, ++visitor.seq, visitor.since), visitor.asked);
      visitor.since = at;
      visitor.asking = false;
    }
    seat.shown = now;
    if (seat.asking) seat.answered = now;
    seat.asking = false;
  }
}

/** The seat's battles and matches, and all sieges: screens want the report of one in the snapshot that ends it. */
function fightsOf({ battles, rallies }: World, seat: string, played: Match[]): string {
  const own = battles.filter(({ id }) => id === seat).map(({ key }) => key);
  const sieges = rallies.filter(({ phase }) => phase === 'siege').map(({ id }) => id);
  return [...own, ...sieges, ...played].join();
}

function rhythm(w: World, seat: string): number {
  if (w.battles.some(({ id }) => id === seat) || playedBy(w, seat).length) return BATTLE;
  return w.marches.length ? MARCH : CALM;
}

/** The matches that the seat plays at this moment: on the Storm Isles, at the breach, and its heroes' duels. */
function playedBy({ isles: { live }, breaches, league, freight, players }: World, seat: string): Match[] {
  const matches: Match[] = [];
  if (live?.phase === 'play' && live.seats.some(({ id }) => id === seat)) matches.push('storm');
  if (breaches.some(({ units }) => units.some(({ id }) => id === seat))) matches.push('breach');
  if (league?.live.some(({ ids }) => ids.includes(seat))) matches.push('arena');
  if (pick(players, seat)?.spire?.run?.live) matches.push('spire');
  if (freight?.trucks.some(({ fight }) => fight?.ids.includes(seat))) matches.push('freight');
  return matches;
}

interface Copy {
  /** Packed. */
  world: Uint8Array;
  /** The rules would load it again. Only such a copy replaces another good one. */
  good: boolean;
  fault: string | null;
  /** What the main front reads about its city. */
  report?: hall.Report;
}

/**
 * The world as it is to be stored, when it is time for that or will be before the next turn, which comes after `wait`. The
 * last copy before sleep is always checked.
 */
export function copy(c: Campaign, now: number, date: number, last: boolean, wait = 0): Copy | null {
  const checked = last || now >= c.checkBy;
  if (!checked && now + wait < c.saveBy) return null;
  c.saveBy = Infinity;
  c.world.savedAt = date;
  const world = packRecord(c.world);
  if (checked) {
    c.checkBy = now + CHECK;
    c.fault = faultOf(loaded(c.world), date);
    if (!c.fault) c.notice = undefined;
  }
  const [resident] = c.city ? c.world.players : [];
  return { world, good: checked && !c.fault, fault: c.fault, report: resident && hall.report(c.world, resident) };
}

const UNSAVED = 'Ta cité ne peut pas être enregistrée en ce moment. Rien n’a changé.';

/** The only one in a city's world. */
const residentOf = ({ world }: Campaign): Commander => world.players[0]!;

/** Takes in what comes from the strategic side. */
export function receive(c: Campaign, delivery: Delivery, now: number): void {
  const p = residentOf(c);
  const { parcel } = hall.moveIn(c.world, p);
  hall.receive(c.world, p, delivery);
  if (p.courier!.parcel !== parcel) soon(c, now);
}

/**
 * Does what an order of the strategic side wants, and answers the copy that holds it. Until that order is decided the
 * city stands still, for it may have to go on as if nothing had happened.
 */
export function deal(
  c: Campaign,
  wish: CityWish,
  delivery: Delivery,
  now: number,
  date: number,
): { refused: string } | { lent?: Lent; report: hall.Report; text: string } {
  receive(c, delivery, now);
  const before = JSON.stringify(c.world);
  const p = residentOf(c);
  try {
    const lent = hall.grant(c.world, p, wish);
    c.world.savedAt = date;
    const text = JSON.stringify(c.world);
    // The next checked copy tells the log what is wrong.
    if (faultOf(JSON.parse(text) as World, date)) throw new Error(UNSAVED);
    c.city!.before = before;
    return { lent, report: hall.report(c.world, p), text };
  } catch (error) {
    goBack(c, before);
    // The rules refuse with plain errors; anything else is a fault of theirs.
    if ((error as Error).constructor !== Error) throw error;
    return { refused: (error as Error).message };
  }
}

/** The order was stored together with the city's copy, or neither happened. */
export function decide(c: Campaign, done: boolean): void {
  const { before } = c.city!;
  if (before === null) return;
  c.city!.before = null;
  if (!done) goBack(c, before);
}

function goBack(c: Campaign, text: string): void {
  c.world = JSON.parse(text) as World;
  report(c);
}

/** What became of the last copy. One that the disk refused is soon followed by another. */
export function stored(c: Campaign, ok: boolean, now: number): void {
  c.saveError = !ok;
  if (!ok && !c.fault) soon(c, now);
}

function faultOf(copy: World, date: number): string | null {
  try {
    migrate(copy, date);
    return null;
  } catch (error) {
    return String(error);
  }
}

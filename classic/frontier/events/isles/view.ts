/*
 * Turns the match state into what may be sent out, in two parts. One is the same for everybody and
 * leaves out the secret fields of seats and groups; the other is built for a single commander and
 * adds the own seat, own results and season standings. Past reports are stripped of personal
 * fields once, shared between commanders, and completed with the reader's own row.
 */
import { pick } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { forcedSide, options, pool } from './rules.ts';
import type {
  StormChoice,
  StormGroup,
  StormKit,
  StormReport,
  StormRound,
  StormRow,
  StormSeat,
  StormSide,
  StormSignal,
  StormState,
} from './records.ts';

/**
 * Together with OwnRow this splits a report row: these fields go to everybody, the others only to
 * the commander they belong to. A new private field in StormRow must be added to the omitted names
 * here and removed in publicReport too.
 */
type PublicRow = Omit<StormRow, 'id' | 'orders' | 'eligible' | 'prize'>;
type OwnRow = Pick<StormRow, 'index' | 'orders' | 'eligible' | 'prize'>;

/** What everybody sees of the live match: no goal, signal, kit or counter. */
export interface StormPublic extends Pick<
  StormRound,
  'id' | 'phase' | 'start' | 'end' | 't' | 'scores' | 'rotation' | 'pace' | 'rookie' | 'sites' | 'events'
> {
  seats: Pick<StormSeat, 'index' | 'name' | 'side' | 'bot' | 'ready'>[];
  units: Omit<StormGroup, 'goal'>[];
}

/** What a commander sees besides. */
export interface StormPrivate {
  serial: number;
  joined: boolean;
  /** Prizes received this season. */
  paid: number;
  history: (Omit<StormReport, 'rows'> & { rows: PublicRow[]; mine: OwnRow | null })[];
  table: StormState['table'];
  archives: StormState['archives'];
  /** In the lobby, the side that the commander's alliance already took. */
  forced: StormSide | null;
  /**
   * Empty for a commander who already has a seat, and for everybody during play.
   */
  choices: StormChoice[];
  me: {
    index: number;
    kit: StormKit;
    auto: boolean;
    pilot: boolean;
    cool: number;
    ping: number;
    orders: number;
    held: number;
    /**
     * One goal for each of the seat's groups, in the order of the round's units.
     */
    goals: number[];
    signal: StormSignal | null;
  } | null;
}

export function wall(w: World): StormPublic | null {
  const r = w.isles?.live;
  if (!r) return null;
  // The scores, sites and events are handed on as the round's own objects, not copies, so a reader
  // must not change them.
  const { id, phase, start, end, t, scores, rotation, pace, rookie, sites, events } = r;
  return {
    id,
    phase,
    start,
    end,
    t,
    scores,
    rotation,
    pace,
    rookie,
    seats: r.seats.map(({ index, name, side, bot, ready }) => ({ index, name, side, bot, ready })),
    sites,
    events,
    units: r.units.map(({ goal: _hidden, ...u }) => u),
  };
}

type PublicReport = Omit<StormReport, 'rows'> & { rows: PublicRow[] };

// A report never changes, and every seat's snapshot carries all of them.
const publicReports = new WeakMap<StormReport, PublicReport>();

function publicReport(report: StormReport): PublicReport {
  // The cache is keyed by the report object itself, so a report dropped from the history can be
  // freed along with its stripped copy.
  let shared = publicReports.get(report);
  if (!shared) {
    const rows = report.rows.map(({ id: _id, orders: _orders, eligible: _eligible, prize: _prize, ...row }) => row);
    shared = { ...report, rows };
    publicReports.set(report, shared);
  }
  return shared;
}

function ownRow(report: StormReport, id: string): OwnRow | null {
  // Rows without an id never match, so a commander who did not play gets null.
  const row = report.rows.find((x) => x.id === id);
  return row ? { index: row.index, orders: row.orders, eligible: row.eligible, prize: row.prize } : null;
}

export function view(w: World, p: Commander, s: EngineServices): StormPrivate {
  const { serial, live: r, awards, history, table, archives } = pool(w);
  // Without a seat this is undefined, which makes joined false and me null.
  const x = r?.seats.find((seat) => seat.id === p.id);
  return {
    serial,
    joined: Boolean(x),
    paid: pick(awards, p.id)?.n ?? 0,
    history: history.map((report) => ({ ...publicReport(report), mine: ownRow(report, p.id) })),
    table,
    archives,
    forced: r?.phase === 'lobby' ? forcedSide(r, p) : null,
    choices: x || r?.phase === 'play' ? [] : options(p, s),
    me: r && x ? ownSeat(r, x) : null,
  };
}

function ownSeat(r: StormRound, x: StormSeat): StormPrivate['me'] {
  const { index, kit, auto, pilot, cool, ping, orders, held } = x;
  const goals = r.units.filter((u) => u.seat === index).map((u) => u.goal);
  // The signal belongs to the whole side, so all seats of a side see the same one.
  return { index, kit, auto, pilot, cool, ping, orders, held, goals, signal: r.pings[x.side] };
}

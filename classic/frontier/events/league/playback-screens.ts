/** Which match the fight screen shows, and at which tick. The phone replays every frame; it never decides a result. */
import { unavailable } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { frame } from './engine.ts';
import type { Arena } from './panel.ts';
import type { ArenaFrame, ArenaMatch } from './records.ts';
import { EVENT_AGE, LIMIT, TICKS_PER_SECOND } from './tables.ts';

/** Milliseconds a tick. */
const TICK = 1000 / TICKS_PER_SECOND;

/** A screen that lags further behind than this many ticks catches up at once. */
const LONGEST_LAG = 5;
/** Ticks behind the newest snapshot at which a live match runs evenly; further behind it hurries by this much. */
const EASY_LAG = 2;
const HURRY = 1.1;

interface Matches {
  live: ArenaMatch | null;
  archive: ArenaMatch[];
}

const sources: Record<Arena, (phone: Phone) => Matches> = {
  league: ({ m }) => m.arena,
  tower: ({ m }) => ({ live: m.spire.run?.live ?? null, archive: m.spire.archive }),
  cargo: ({ m }) => ({ live: m.freight.fight, archive: m.freight.replays }),
};

const matches = (phone: Phone): Matches => sources[phone.chosen.league.arena](phone);

const keyOf = ({ id, start, log, end }: ArenaMatch): string => [id, start, log.length, end].join();

/** A match that was just asked for is still on its way. */
export function waiting(phone: Phone): boolean {
  const choice = phone.chosen.league;
  if (matches(phone).live) choice.pending = 0;
  return performance.now() < choice.pending;
}

/** The match to show. Its record is kept while snapshots tell nothing new of it, and its frames with it. */
function current(phone: Phone): ArenaMatch | null {
  const choice = phone.chosen.league;
  const { live, archive } = matches(phone);
  const all = live ? [live, ...archive] : archive;
  const game = all.find(({ id }) => id === choice.record) ?? all[0];
  if (!game) return null;
  const { kept } = choice;
  const key = keyOf(game);
  if (kept?.key === key) return kept.game;
  const watched = kept?.game.id === game.id && kept.game.end === undefined;
  choice.kept = { key, game, watched };
  if (game.end === undefined) return game;
  // It ended before the player's eyes, or he has not asked for this one: it stands at its last moment.
  if (watched || choice.record !== game.id)
    Object.assign(choice, { record: game.id, cursor: game.end, started: performance.now(), paused: true });
  return game;
}

/** A live match at the host's tick, and up to one tick further while the next snapshot is on its way. */
function liveClock(phone: Phone, g: ArenaMatch, now: number): number {
  const choice = phone.chosen.league;
  const { time } = phone.v;
  if (choice.stamp !== time) Object.assign(choice, { stamp: time, received: now });
  const ahead = unavailable(phone) ? 0 : Math.min(1, (now - choice.received) / TICK);
  const newest = Math.min(LIMIT, Math.max(0, (time - g.start) * TICKS_PER_SECOND + ahead));
  const { head } = choice;
  // Snapshots come unevenly; the fight goes on evenly a little behind them.
  let tick = newest;
  if (head && newest >= head.tick && newest - head.tick < LONGEST_LAG) {
    const pace = newest - head.tick > EASY_LAG ? HURRY : 1;
    tick = Math.min(newest, head.tick + (pace * (now - head.at)) / TICK);
  }
  choice.head = { tick, at: now };
  return tick;
}

function replayClock(phone: Phone, end: number, now: number): number {
  const choice = phone.chosen.league;
  const tick = choice.cursor + (choice.paused ? 0 : (now - choice.started) / TICK);
  if (tick < end) return tick;
  if (!choice.paused) choice.started = now;
  Object.assign(choice, { cursor: end, paused: true });
  return end;
}

/** What the fight screen shows now. */
export interface Playback {
  game: ArenaMatch;
  /** Fractional tick. */
  clock: number;
  frame: ArenaFrame;
  live: boolean;
  /** The viewer's side; −1 for a spectator. */
  side: number;
}

export function playback(phone: Phone, now = performance.now()): Playback | null {
  const game = waiting(phone) ? phone.chosen.league.expected : current(phone);
  if (!game) return null;
  const live = game.end === undefined;
  const clock = live ? liveClock(phone, game, now) : replayClock(phone, game.end!, now);
  return { game, clock, frame: frame(game, clock), live, side: game.ids.indexOf(phone.m.id) };
}

/** Ticks since the shown match came to its end: the last blow lands, its numbers fade, and the picture stands still. */
export const aftermath = (phone: Phone, { game, clock }: Playback, now: number): number =>
  clock === game.end ? Math.min(EVENT_AGE, (now - phone.chosen.league.started) / TICK) : 0;

/** Starts or stops a replay at a tick. */
export function seek(phone: Phone, tick: number, paused: boolean): void {
  Object.assign(phone.chosen.league, { cursor: tick, started: performance.now(), paused });
}

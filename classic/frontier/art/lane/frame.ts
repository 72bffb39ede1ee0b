/**
 * One frame of a lane battle, and what its surface remembers from the frames before. The host decides everything; between
 * two of its snapshots the shown clock runs on by itself, but only for a moment, so that a late snapshot freezes the road
 * instead of inventing a future.
 */
import type { LaneBattleView, LaneObject } from '../../battles/lane/rules.ts';
import { CONTACT, FALL, GUARDIAN_FALL } from '../../battles/lane/tables.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { LYING, PASSED } from './tables.ts';

/** A foe that runs by rules of its own: the picture follows it from snapshot to snapshot. */
interface Glide {
  at: number;
  origin: number | undefined;
  fromX: number;
  fromY: number;
  x: number;
  y: number;
  /** Where its strength is written, CSS pixels. */
  barX: number;
  barY: number;
}

/** Figures `from` to `to` of a pack, who fell together: when, in battle time, and where on the road the pack was. */
export interface Fall {
  at: number;
  x: number;
  y: number;
  from: number;
  to: number;
}

/** A gate that went by runs out of the picture behind the column; the crossed one stands open. */
interface PassedGate {
  at: number;
  x: number;
  y: number;
  value: string;
  crossed: boolean;
}

/** Every painter of the lane reads this one record; a surface keeps and refills it, so that no frame makes a new one. */
export interface LaneFrame {
  c: Context;
  /** Surface in CSS pixels, and the unit that all sizes grow with: 1 on a playfield of 370 × 490. */
  w: number;
  h: number;
  s: number;
  b: LaneBattleView;
  /** Its objects, the farthest first. */
  objects: LaneObject[];
  /** The guardian or titan on the road. */
  guardian: LaneObject | undefined;
  /** The shown battle time, and how far it is past the snapshot's; below zero while the picture trails. */
  t: number;
  ahead: number;
  /** The column's centre and the contact line, CSS pixels. */
  x: number;
  line: number;
  /** Lateral speed of the column, −1 to 1. */
  turn: number;
  /** The player did not ask for less motion. */
  motion: boolean;
  english: boolean;

  // From frame to frame. Times are seconds of the animation clock, `tick` and `changed` battle time.
  key: string;
  /** Battle time of the last snapshot, when it was first drawn, and when the shown clock passes it. */
  tick: number;
  seen: number;
  start: number;
  /** Time between the last two snapshots. */
  gap: number;
  /** The column across the road, 0 to 1: where it was when the snapshot came, and where it is drawn. */
  fromX: number;
  drawX: number;
  /** When the last frame was drawn. */
  last: number;
  count: number;
  /** The last change of the count, and when it was seen. */
  delta: number;
  changed: number;
  glides: Glide[];
  falls: Fall[];
  passed: PassedGate[];
}

/** The shown clock runs at most this far ahead of a snapshot, and trails at most that far behind, s. */
const AHEAD = 0.12;
const BEHIND = 0.25;
/** A clock that trails more than the link asks for makes up this share of the spare time with every snapshot. */
const RECOVERY = 0.1;
const RESERVE = 0.02;
/** Share of its way that the column covers in a second after a snapshot. */
const EASE = 17;
/** The lateral speed follows the column within a tenth of a second. */
const TURN_EASE = 11;
const LONGEST_GLIDE = 0.3;
/** The column's centre stays this far from the edges. */
const EDGE = 0.09;

export const newFrame = (): LaneFrame =>
  ({
    key: '',
    tick: 0,
    start: 0,
    turn: 0,
    drawX: 0.5,
    last: 0,
    glides: [],
    falls: [],
    passed: [],
  }) as unknown as LaneFrame;

/**
 * Takes the frame's battle and clock. `now` is the animation clock in seconds; `led` is where the player's thumb leads the
 * column, as far as its controls know better than the last snapshot.
 */
export function advance(f: LaneFrame, b: LaneBattleView, now: number, led?: number): void {
  if (f.key === b.key && f.b !== b) remember(f, b);
  if (f.key !== b.key || f.tick !== b.t) receive(f, b, now);
  if (f.b !== b) f.objects = b.objects.toSorted((one, other) => one.y - other.y);
  f.b = b;
  f.guardian = b.objects.find((o) => o.kind === 'boss' && o.hp > 0);
  f.ahead = Math.min(AHEAD, now - f.start);
  f.t = b.t + f.ahead;

  const before = f.drawX;
  f.drawX = led ?? f.fromX + (b.x - f.fromX) * Math.min(1, EASE * (now - f.seen));
  const seconds = now - f.last;
  f.last = now;
  if (seconds > 0) {
    const speed = clamp((f.drawX - before) / Math.max(0.008, seconds), -1, 1);
    f.turn += (speed - f.turn) * Math.min(1, TURN_EASE * seconds);
  }
  f.x = clamp(f.drawX, EDGE, 1 - EDGE) * f.w;
  f.line = CONTACT * f.h;
}

/** Takes a new snapshot. Another battle, or one whose time went back, starts afresh. */
function receive(f: LaneFrame, b: LaneBattleView, now: number): void {
  const fresh = f.key !== b.key || b.t < f.tick;
  const shown = f.tick + Math.min(AHEAD, now - f.start);
  const trail = b.t - shown;
  // The clock goes on where it was, so that the road runs evenly however unevenly snapshots come.
  const smooth = !fresh && trail < BEHIND;
  const spare = RECOVERY * Math.max(0, f.tick + AHEAD - RESERVE - shown);
  f.start = smooth ? now + trail - Math.min(spare, Math.max(0, trail)) : now;
  f.gap = fresh ? 0 : Math.min(LONGEST_GLIDE, now - f.seen);
  f.seen = now;
  f.fromX = fresh ? b.x : f.drawX;
  if (fresh) {
    f.falls = f.passed = [];
    f.drawX = b.x;
    f.turn = 0;
    f.last = now;
    f.delta = 0;
    f.changed = -2;
  } else if (b.count !== f.count) {
    f.delta = b.count - f.count;
    f.changed = b.t;
  }
  f.count = b.count;
  f.key = b.key;
  f.tick = b.t;
  f.glides = b.objects.filter((o) => o.kind !== 'gate').map((o) => glideOf(o, fresh ? [] : f.glides));
}

/** Enemies are a crowd whose number says how strong they still are. */
const LEAST_FIGURES = 4;
const MOST_FIGURES = 18;
export const crowd = ({ hp, maxHp }: LaneObject): number =>
  Math.ceil((clamp(maxHp / 3, LEAST_FIGURES, MOST_FIGURES) * Math.max(0, hp)) / maxHp);

const isSame = (one: LaneObject, other: LaneObject): boolean =>
  one.kind === other.kind &&
  one.at === other.at &&
  (one.kind === 'gate' ? one.x === other.x : one.origin === other.origin);

/** Keeps what a new snapshot no longer has: soldiers who fell since the last frame, and gates that went by. */
function remember(f: LaneFrame, b: LaneBattleView): void {
  f.falls = f.falls.filter(({ at }) => f.t - at < LYING);
  f.passed = f.passed.filter(({ at }) => f.t - at < PASSED);
  for (const o of f.b.objects) {
    if (o.kind === 'boss') continue;
    const left = b.objects.find((other) => isSame(o, other));
    const y = progress(f, o);
    if (o.kind === 'enemy') {
      const [from, to] = [left ? crowd(left) : 0, crowd(o)];
      if (from < to) f.falls.push({ at: f.t, x: follow(f, o).x, y, from, to });
    } else if (!left) f.passed.push({ at: f.t, x: o.x, y, value: o.value, crossed: b.x < 0.5 === o.x < 0.5 });
  }
}

function glideOf(o: LaneObject, known: Glide[]): Glide {
  const old = known.find(({ at, origin }) => at === o.at && origin === o.origin);
  return { at: o.at, origin: o.origin, fromX: old?.x ?? o.x, fromY: old?.y ?? o.y, x: o.x, y: o.y, barX: 0, barY: 0 };
}

/** Where a foe is drawn, as fractions of the road. */
export function follow(f: LaneFrame, o: LaneObject): Glide {
  for (const glide of f.glides) {
    if (glide.at !== o.at || glide.origin !== o.origin) continue;
    const way = f.gap > 0 ? Math.min(1, (f.last - f.seen) / f.gap) : 1;
    glide.x = glide.fromX + (o.x - glide.fromX) * way;
    glide.y = glide.fromY + (o.y - glide.fromY) * way;
    return glide;
  }
  // An answer to an order can bring a foe without moving the clock.
  const fresh = glideOf(o, f.glides);
  f.glides.push(fresh);
  return fresh;
}

/** How far down the road an object is drawn, as a share of the height. */
export function progress(f: LaneFrame, o: LaneObject): number {
  if (o.kind !== 'boss') return o.y + f.ahead * (o.speed ?? FALL);
  return f.b.expedition || f.b.titan ? follow(f, o).y : o.y + f.ahead * GUARDIAN_FALL;
}

const SHAKE = 0.34;

/** How far a blow pushes the picture aside, CSS pixels: the loss of troops, or the squad power. */
export function shake({ motion, delta, changed, count, b, t, s }: LaneFrame): number {
  if (!motion) return 0;
  const loss = delta < 0 ? t - changed : -1;
  const burst = b.burstAt === null ? -1 : t - b.burstAt;
  const hurt = loss >= 0 && loss < SHAKE ? (1 - loss / SHAKE) * clamp((-12 * delta) / (count + 1), 1.5, 6) : 0;
  const power = burst >= 0 && burst < SHAKE ? (1 - burst / SHAKE) * 2.5 : 0;
  return Math.max(hurt, power) * s * Math.sin(70 * t);
}

/**
 * The breach as one sees it from the wall: three lanes from the portals down to the defenders. The host decides
 * everything that happens; the picture only glides from one snapshot to the next, and never far ahead of the last one.
 */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { begin, isComing, type Scene } from '../../../../shared/drawing/stage/scenes.ts';
import { lang as language, type Lang } from '../../phone/kit/text.ts';
import { defenders, type Crossing } from './defenders-renderer.ts';
import { controls, effects, frost } from './effects-renderer.ts';
import { type Ending, playOn } from './ending.ts';
import { debris, gap, gates, lastBlow } from './ending-renderer.ts';
import { backdrop, barriers, fires, foes, lights, type Track, urgent, type Walker } from './field-renderer.ts';
import { call, type Fall, falls, flashes, gathering, witness } from './falls-renderer.ts';
import type { BreachEnemy, BreachView } from './records.ts';
import { END, LANES } from './tables.ts';

export type LiveBreach = NonNullable<BreachView['live']>;

const SCENE: Scene = {
  name: 'breach',
  pictures: ['breach', 'mobs', 'wardens', 'vanguard', 'paragon-rear'],
  light: { edge: '#fff4cc', strength: 0.7, slant: 0.7, flat: 0.2, shadow: 0.34 },
};

/** What a defence is drawn with. */
export const { pictures } = SCENE;

/** Its pictures are still on their way. */
export const breachIsComing = (): boolean => isComing(SCENE);

/** Seconds that the picture may run ahead of the newest snapshot. */
const LEAD = 0.26;

/** A road's width, as a share of the height; one that would leave only a sliver for woods spreads a little. */
const ROAD = 0.47;
const SPREAD = 1.1;

/** What a canvas remembers from one frame to the next. */
interface Memory {
  /** The breach, the newest play time seen of it, and the frame time (s) at which that came. */
  id: string;
  time: number;
  stamp: number;
  /** Frame time of the last frame. */
  last: number;
  tracks: Map<number, Track>;
  crossings: Map<string, Crossing>;
  /** Play time up to which deaths are known, the enemies of then, and who fell lately. */
  told: number;
  enemies: BreachEnemy[];
  falls: Fall[];
}

const memories = new WeakMap<HTMLCanvasElement, Memory>();

function remember(canvas: HTMLCanvasElement, b: LiveBreach, t: number): Memory {
  let memory = memories.get(canvas);
  // Another breach, or a clock that was set back: nothing of the old picture may glide into the new one.
  if (!memory || memory.id !== b.id || b.time < memory.time || t < memory.last) {
    const nobody = { tracks: new Map(), crossings: new Map(), told: -1, enemies: [], falls: [] };
    memory = { id: b.id, time: b.time, stamp: t, last: t, ...nobody };
    memories.set(canvas, memory);
  }
  if (b.time !== memory.time) Object.assign(memory, { time: b.time, stamp: t });
  memory.last = t;
  return memory;
}

/** What all painters of one frame share. Lengths are CSS pixels, times seconds. */
export interface Shot {
  c: CanvasRenderingContext2D;
  b: LiveBreach;
  me: string;
  lang: Lang;
  calm: boolean;
  memory: Memory;
  w: number;
  h: number;
  /** Width of a lane, and of the road in its middle. */
  lane: number;
  road: number;
  /** Heights of the portals, of the wall, and of the bar with the lanes' names. */
  portal: number;
  wall: number;
  deck: number;
  /** Size of strokes, words and small marks. */
  scale: number;
  /** Frame time, which moves what only decorates, and the play time shown. */
  t: number;
  now: number;
  frozen: boolean;
  /** How it has ended, and the seconds since then. */
  end: Ending | undefined;
  age: number;
  /** A short, wide field has woods beside its roads. */
  wide: boolean;
  /** Where an enemy stands that has walked this share of the way. */
  toY(progress: number): number;
  /** The middle of a lane, and a share of the road beside it. */
  toX(lane: number, aside?: number): number;
  /** The lane of the viewer's defender; −1 without one. */
  own: number;
  danger: boolean[];
  /** How far enemies get: to the wall, or through it. */
  farthest: number;
  /** Enemies as this frame shows them. */
  walkers: Walker[];
}

/** What an enemy takes off the wall at most; a barrier that holds more keeps the lane safe. */
const strike = (boss: boolean): number => (boss ? 112 : 37);

export const endangered = (b: LiveBreach, lane: number): boolean =>
  b.enemies.some((e) => e.lane === lane && urgent(e.y, e.speed) && b.barriers[lane]! < strike(e.boss));

/** Blows that make the whole picture tremble, and for how long. */
const SHAKE = { time: 0.2, size: 0.006 };

function shake({ c, b, w, h, t, now, calm }: Shot): void {
  if (calm) return;
  const blow = b.effects.find(({ at, kind, amount }) => {
    const age = now - at;
    return age >= 0 && age <= SHAKE.time && (kind === 'blast' || (kind === 'leak' && amount > 0));
  });
  if (!blow) return;
  const force = SHAKE.size * (1 - (now - blow.at) / SHAKE.time);
  c.translate(w / 2 + Math.sin(91 * t) * w * 0.6 * force, h / 2 + Math.cos(103 * t) * h * 0.68 * force);
  c.scale(1 + 2 * force, 1 + 2 * force);
  c.translate(-w / 2, -h / 2);
}

interface Options {
  me: string;
  lang?: string;
  /** The animation clock, ms. */
  time?: number;
  /** The end, and the animation clock then. */
  end?: { ending: Ending; since: number } | null;
}

/** Draws a live breach, or the end of one; without either the canvas is left dark. */
export function drawBreach(
  canvas: HTMLCanvasElement,
  live: LiveBreach | null | undefined,
  { me, lang = language(), time = performance.now(), end }: Options,
): void {
  const stage = begin(canvas, SCENE);
  if (!stage) return;
  const { c, w, h, calm } = stage;
  c.fillStyle = '#13295a';
  c.fillRect(0, 0, w, h);
  const age = end ? Math.max(0, time - end.since) / 1000 : 0;
  const b = end ? playOn(end.ending, age) : live;
  if (!b) return;

  const t = time / 1000;
  const memory = remember(canvas, b, t);
  const lane = w / LANES;
  const road = lane < SPREAD * ROAD * h ? lane : ROAD * h;
  const portal = 0.105 * h;
  const deck = h - clamp(0.084 * h, 23, 42);
  const wall = Math.min(0.803 * h, deck - 0.105 * h);
  const now = b.time + Math.min(LEAD, Math.max(0, t - memory.stamp));
  const frozen = b.freezeUntil > now;
  const farthest = end?.ending.broken ? END.through : 1;
  const shot: Shot = {
    c,
    b,
    me,
    lang: lang === 'en' ? 'en' : 'fr',
    calm,
    memory,
    w,
    h,
    lane,
    road,
    portal,
    wall,
    deck,
    scale: clamp(Math.min(w / 340, h / 354), 0.83, 1.54),
    t,
    now,
    frozen,
    end: end?.ending,
    age,
    wide: road < lane,
    farthest,
    toY: (progress) => portal + (wall - portal) * clamp(progress, 0, farthest),
    toX: (k, aside = 0) => (k + 0.5) * lane + aside * road,
    own: b.units.find(({ id }) => id === me)?.lane ?? -1,
    danger: b.barriers.map((_, k) => !frozen && !(end && age > END.crash) && endangered(b, k)),
    walkers: [],
  };

  if (!stage.ready) {
    backdrop(shot);
    controls(shot);
    return;
  }
  c.save();
  shake(shot);
  backdrop(shot);
  gates(shot);
  gap(shot);
  fires(shot);
  lights(shot);
  gathering(shot);
  witness(shot);
  falls(shot);
  const through = farthest > 1;
  if (!through) foes(shot);
  flashes(shot);
  barriers(shot);
  defenders(shot);
  // Whoever runs through the wall runs past those who held it.
  if (through) foes(shot);
  debris(shot);
  if (frozen) frost(shot);
  lastBlow(shot);
  effects(shot);
  call(shot);
  c.restore();
  controls(shot);
}

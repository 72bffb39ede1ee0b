/** The rampart: three lanes run from a portal at the top down to three gates; crystals glide between the steps. */
import {
  type Context,
  figure,
  fill,
  gleam,
  layer,
  mood,
  NAVY,
  setLight,
  shafts,
  soft,
  still as kept,
  thing,
} from '../../../../shared/drawing/stage/canvas.ts';
import { burst, groundRing, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture } from '../../../../shared/drawing/stage/pictures.ts';
import type { Crystal, RampartState } from './rules.ts';
import { EACH } from './rules.ts';

const ROAD = 'rampart-road';
const LANES = [1, 2, 3];
/** A crystal meets the ring of its gate here, exactly when it can be stopped. */
const RING = 0.88;
/** Steps that a feedback stays. */
const TOLD = 15;

/**
 * The keys are the kinds that step() puts into the state's feedback. EACH is 30 / 10 = 3, so a
 * stopped crystal shows +3 %.
 */
const feedbackTexts = { sealed: `+${EACH} %`, missed: 'Impact', wrong: 'Autre porte', early: 'Trop tôt' };

/** Two crystals that explain the game before it begins. */
const SAMPLES: Crystal[] = [
  { lane: 2, spawn: -43, open: -4, end: 8, status: 'approach' },
  { lane: 1, spawn: -20, open: 19, end: 31, status: 'approach' },
];

/**
 * approach() takes its crystal from hazards, feedback() its sign from trail-kit, and place() its
 * defenders from units and vanguard, so these are loaded even where the road picture is left out.
 */
const FIGURES = ['hazards', 'trail-kit', 'units', 'vanguard'];
export const PICTURES = [ROAD, ...FIGURES];

/** Fails as soon as a picture does; the place itself is left out when illustrations are not wanted. */
export function load(light: boolean): Promise<void> {
  setLight({ tint: '#ffa05a12', edge: '#ffe9c0', strength: 0.7, slant: 0.8, flat: 0.18 });
  return loadPictures(light ? FIGURES : PICTURES);
}

/** `frame` is the number of steps since the start, with its fraction. */
export type Draw = (s: RampartState, frame: number, preview?: boolean) => void;

interface View {
  c: Context;
  w: number;
  h: number;
  /** Seconds, 0 under calm motion. */
  t: number;
  calm: boolean;
}

const clamp = (n: number): number => Math.min(1, Math.max(0, n));
/**
 * Lanes spread as p grows from 0 at the portal to 1 at the gate: lane 1 goes from 0.44 to 0.19 of
 * the width, lane 3 mirrors it, and lane 2 stays at 0.5. p may pass 1, which lies beyond the gate.
 */
const atX = ({ w }: Pick<View, 'w'>, lane: number, p: number): number => w * (0.5 + (lane - 2) * (0.06 + 0.25 * p));
const atY = ({ h }: Pick<View, 'h'>, p: number): number => h * (0.24 + 0.5 * p);
const radius = ({ w, h }: Pick<View, 'w' | 'h'>): number => Math.min(0.105 * w, 0.09 * h);

export function renderer(canvas: HTMLCanvasElement, calm: boolean): Draw {
  return (s, frame, preview = false) => {
    const filled = fill(canvas);
    if (!filled) return;
    const { c, w, h } = filled;
    // frame / 20 gives seconds because a step takes 50 ms. Under calm motion t stays 0, which
    // holds the sines that read it still.
    const view: View = { c, w, h, t: calm ? 0 : frame / 20, calm };
    c.drawImage(place(view), 0, 0, w, h);
    gleam(c, w / 2, h * 0.115, w * (0.25 + 0.02 * Math.sin(2 * view.t)), '#b05cff', 0.4);

    const crystals = preview ? SAMPLES : s.waves;
    // step() raises the tick before it compares it with s.ready, so the press that comes next is
    // judged at tick + 1.
    const ready = preview || s.tick + 1 >= s.ready;
    /** A press on the coming step would close this gate. */
    const active = (lane: number): boolean =>
      crystals.some(
        (q) => q.status === 'approach' && q.lane === lane && q.open <= frame + 1 && q.end >= Math.floor(frame) + 1,
      );
    for (const lane of LANES) gate(view, lane, active(lane), ready);
    // Waves are in order of time, so counting down draws the earlier crystal, which is further
    // down and larger, over the later ones.
    for (let i = crystals.length - 1; i >= 0; i--) {
      const crystal = crystals[i]!;
      if (crystal.status === 'approach' && frame >= crystal.spawn) approach(view, crystal, frame, ready);
    }
    if (!preview && s.feedback) feedback(view, s.feedback, frame);
  };
}

/** Everything that doesn't move: road, wall and defenders. */
const place = (view: View): HTMLCanvasElement =>
  layer(picture(ROAD) ? ROAD : 'night road', view.w, view.h, (b) => {
    const { w, h } = view;
    const image = picture(ROAD);
    b.fillStyle = '#1b2a5c';
    b.fillRect(0, 0, w, h);
    if (image) b.drawImage(image, 0, 0, w, h);
    else for (const lane of LANES) ground(b, view, lane, '#6f83b8', 0.45);
    mood(b, w, h, { from: '#ffd9a0', y: 0.1, dark: 0.6, frame: '#241650' });
    shafts(b, w, h, '#ffd0a8', 0.13);

    // The wall in front of the gates.
    const top = h * 0.905;
    const stone = b.createLinearGradient(0, h * 0.885, 0, h);
    stone.addColorStop(0, '#e6d2b0');
    stone.addColorStop(0.2, '#c9b08c');
    stone.addColorStop(1, '#8e7460');
    b.fillStyle = stone;
    b.fillRect(0, top, w, h - top);
    // A whole number of teeth, at least twelve, shares the width: 400 pixels give 33.3 each, 1000
    // give 1000 / 29 = 34.5. The loop starts at -1 so that a cut tooth fills the left edge.
    const tooth = w / Math.max(12, Math.round(w / 34));
    for (let i = -1; i * tooth < w; i++) {
      b.fillStyle = i % 2 ? '#ecdabb' : '#e0cba8';
      b.beginPath();
      b.roundRect((i + 0.75) * tooth, h * 0.872, tooth - 9, h * 0.05, 4);
      b.fill();
    }
    b.strokeStyle = '#6b523f4a';
    b.lineWidth = 1.4;
    // Odd rows are shifted by half a brick. Starting at -40 leaves them at -20, so the left edge
    // is still covered.
    for (let row = 0; top + 9 + row * 13 < h; row++)
      for (let x = -40 + (row % 2) * 20; x < w; x += 40) b.strokeRect(x, top + 9 + row * 13, 40, 13);

    const man = Math.min(66, 0.1 * h);
    for (const [lane, sheet, cell, size] of [
      [1, 'units', 0, 1],
      [2, 'vanguard', 5, 1.35],
      [3, 'units', 3, 1],
    ] as const) {
      const x = atX(view, lane, 1) + (lane - 2) * 6;
      figure(b, sheet, cell, x, h * 1.005, man * size);
      // The outer gates get a second defender, shifted towards the middle and drawn later and
      // lower, so it stands in front of the first.
      if (lane !== 2) figure(b, 'units', 1 + (lane % 2), x - 0.62 * man * (lane - 2), h * 1.03, man * 0.96);
    }
  });

/** A lane as a strip that widens towards its gate. */
function ground(c: Context, view: Pick<View, 'w' | 'h'>, lane: number, color: string, alpha: number): void {
  // Half the strip's width: 0.023 of the canvas at the portal, 0.117 at the gate. Neighbouring
  // gates lie 0.31 apart, so strips of 0.234 leave a gap.
  const half = (p: number): number => view.w * (0.023 + 0.094 * p);
  const g = c.createLinearGradient(0, atY(view, 0), 0, atY(view, 1.1));
  // Appending 00 makes the colour transparent, which needs a colour of six hex digits.
  g.addColorStop(0, `${color}00`);
  g.addColorStop(1, color);
  c.globalAlpha = alpha;
  c.fillStyle = g;
  c.beginPath();
  c.moveTo(atX(view, lane, 0) - half(0), atY(view, 0));
  c.lineTo(atX(view, lane, 0) + half(0), atY(view, 0));
  c.lineTo(atX(view, lane, 1.12) + half(1.12), atY(view, 1.12));
  c.lineTo(atX(view, lane, 1.12) - half(1.12), atY(view, 1.12));
  c.fill();
  c.globalAlpha = 1;
}

/** Grey while nothing counts, gold when its crystal can be stopped, cyan otherwise. */
function gate(view: View, lane: number, active: boolean, ready: boolean): void {
  const { c, w, h } = view;
  const [x, y, r] = [atX(view, lane, 1), atY(view, 1), radius(view)];
  // An open window alone doesn't light the gate: after a wrong or early press ready is false, and
  // grey wins over gold until the lock ends. The number gives way as soon as the window opens,
  // even then.
  const lit = active && ready;
  if (lit) {
    const gold = layer(`lit ${lane}`, w, h, (b) => ground(b, view, lane, '#ffc533', 0.55));
    c.drawImage(gold, 0, 0, w, h);
    gleam(c, x, y, r * 2.4, '#ffc533', 0.7, 0.7);
  }
  const color = !ready ? '#8a93a8' : active ? '#ffd76a' : '#7fdcff';
  groundRing(c, x, y, r * 1.15, r * 0.62, color, { width: lit ? 6 : 3.4, fill: lit ? 0.34 : 0.16 });
  if (!active) say(c, String(lane), x, y + r * 0.24, Math.round(r * 0.72), color);
}

function approach(view: View, crystal: Crystal, frame: number, ready: boolean): void {
  const { c, t, calm } = view;
  const { lane, spawn, open, end } = crystal;
  const active = frame + 1 >= open;
  // Both stretches meet at RING, so the crystal doesn't jump. With spawn 1, open 40 and end 53,
  // frame 39 gives 0.88 by either formula, and the window's 14 steps carry it on to 0.88 + 0.22 =
  // 1.10, just past the gate.
  const p = active
    ? RING + 0.22 * clamp((frame + 1 - open) / (end - open + 1))
    : RING * clamp((frame + 1 - spawn) / (open - spawn));
  const r = radius(view);
  const [x, y, size] = [atX(view, lane, p), atY(view, p), r * (0.83 + 1.1 * p)];
  const shine = active ? '#ffe27a' : '#d79aff';
  // Eight puffs trail behind, the furthest first, so that the nearer and stronger ones lie on top:
  // opacity grows from 0.07 to 0.55. Their place is held at 0 or more, so none lies above the
  // portal.
  if (!calm)
    for (let i = 8; i > 0; i--) {
      const q = Math.max(0, p - 0.016 * i);
      const sway = 0.24 * r * Math.sin(2.7 * i + 7 * t);
      soft(
        c,
        atX(view, lane, q) + sway,
        atY(view, q) - size * 0.3,
        size * 0.2,
        size * 0.24,
        shine,
        0.62 * (1 - i / 9),
        true,
      );
    }
  soft(c, x, y + size * 0.1, size * 0.5, size * 0.17, '#1c1830', 0.65);
  gleam(c, x, y - size * 0.3, size * 0.95, active ? '#ffd34a' : '#b05cff', 0.6);
  thing(c, 'hazards', 3, x, y - size * 0.36 + 1.2 * Math.sin(6 * t), size * 1.3, { cutAt: r * 2.6 });
  if (active && ready) say(c, `TOUCHE ${lane}`, x, y - size * 1.12, 25, '#ffe27a', { most: view.w * 0.36 });
}

function feedback(view: View, { tick, lane, kind }: NonNullable<RampartState['feedback']>, frame: number): void {
  // The rules leave the last feedback in the state, so its age decides when it goes: told at tick
  // 40, frame 46 gives 0.4, and from frame 55 on nothing is drawn.
  const a = clamp((frame - tick) / TOLD);
  if (a >= 1) return;
  const { c, calm } = view;
  const [x, y, r] = [atX(view, lane, 1), atY(view, 1), radius(view)];
  const good = kind === 'sealed';
  const color = good ? '#5fe6b0' : '#ff6a4a';
  if (!calm) {
    burst(c, x, y - r * 0.35, r * 0.95, a, color, 5);
    for (let i = 0; i < 12; i++) {
      // Twelve times 0.52 is 6.24, almost a full turn, so the rays stand evenly around the gate.
      const angle = 0.52 * i;
      const near = r * (0.9 + 1.2 * a);
      const [dx, dy] = [Math.cos(angle), 0.7 * Math.sin(angle)];
      streak(c, x + dx * near, y + dy * near, x + dx * near * 1.25, y + dy * near * 1.25, 2, color, 1 - a);
    }
  }
  if (good) thing(c, 'trail-kit', 1, x, y - r * 0.4, r * 1.75, { alpha: Math.min(1, 3 * (1 - a)) });
  else {
    const cross = kept('cross', 60, 60, (q) => {
      q.lineCap = 'round';
      // The wide navy stroke goes first; the narrower one over it leaves a rim of 3.5 on each
      // side.
      for (const [width, ink] of [
        [17, NAVY],
        [10, '#ff6a4a'],
      ] as const) {
        q.lineWidth = width;
        q.strokeStyle = ink;
        q.beginPath();
        q.moveTo(-17, -17);
        q.lineTo(17, 17);
        q.moveTo(17, -17);
        q.lineTo(-17, 17);
        q.stroke();
      }
    });
    c.globalAlpha = Math.min(1, 3 * (1 - a));
    c.drawImage(cross.picture, x - r * 0.7, y - r * 1.1, r * 1.4, r * 1.4);
    c.globalAlpha = 1;
  }
  // The text stays at full strength until a is 0.75, while the sign above begins to fade at two
  // thirds.
  say(c, feedbackTexts[kind], x, y - r * 1.7 - (calm ? 0 : 20 * a), 25, good ? '#a6ffd6' : '#ff9a86', {
    turn: -0.05,
    alpha: Math.min(1, 4 * (1 - a)),
    most: view.w * 0.34,
  });
}

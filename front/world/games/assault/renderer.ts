/** The assault seen from behind the squad: what is drawn at the line is as wide as it catches. */
import { clamp } from '../../../../shared/arithmetic.ts';
import type { WorldArmy } from '../../../snapshot.ts';
import {
  type Context,
  figure,
  gleam,
  layer,
  lay,
  mood,
  NAVY,
  prepare,
  setLight,
  shafts,
  soft,
  still as kept,
  thing,
} from '../../../../shared/drawing/stage/canvas.ts';
import { rear } from '../dialog.ts';
import { dust, groundRing, noise, plaque, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture, type Sheet } from '../../../../shared/drawing/stage/pictures.ts';
import { type AssaultItem, type AssaultRun, powerLeft, powers, reach, value } from './rules.ts';

const PLACE = 'assault-canyon';
/** Share of the view's width that the course covers at the squad's line. */
export const LINE_SPREAD = 0.96;
/**
 * Shares of the view's height for the far end of the course and for the squad's line. `down` maps
 * depth 0 and 1 to them.
 */
const HORIZON = 0.19;
const LINE = 0.74;
/** Below this many steps the next gate shows where it will catch. */
const SOON = 20;
/** A feedback stays this long, seconds. */
const FEEDBACK = 0.85;

const CYAN = '#4fe0f4';
const GOLD = '#ffd34a';
const RED = '#ff4a2a';

/** The last contact: when, where on the screen, and what it says. */
export interface Feedback {
  /**
   * The step of the contact, which `feedback` compares with the drawn clock.
   */
  tick: number;
  /**
   * A share of the view's width, not a place on the course; the panel has already applied
   * `LINE_SPREAD`.
   */
  x: number;
  ok: boolean;
  missed: boolean;
  text: string;
}

export const PICTURES = [PLACE, 'units', 'hazards', 'trail-kit', 'mobs'];

export interface AssaultScene {
  /** All pictures that can be had are there. */
  ready: Promise<unknown>;
  /** `clock` and `x` lie between two steps; `still` is calm motion. */
  draw(run: AssaultRun, clock: number, x: number, aim: number, fx: Feedback | null, still: boolean): void;
  close(): void;
}

/**
 * The course's share of the width at a depth: 0.39 at the horizon and 0.96 at the line. The latter
 * must equal `LINE_SPREAD`, or touches and feedback would no longer meet the drawn course.
 */
const spread = (d: number): number => 0.39 + 0.57 * d;

export function scene(canvas: HTMLCanvasElement, army: Pick<WorldArmy, 'count' | 'team'>): AssaultScene {
  // The canvas is opaque, which suits a frame whose background covers it all.
  const c = canvas.getContext('2d', { alpha: false })!;
  const [leaderSheet, leaderCell] = rear(army.team?.heroes[0]?.portrait ?? 0);
  const size = { w: 1, h: 1, scale: 1 };
  const measure = (): void => {
    const w = Math.max(1, canvas.clientWidth);
    const h = Math.max(1, canvas.clientHeight);
    // At most two pixels per unit and about 1050 on the longer side. A 400 by 700 view on a screen
    // of density 3 gets 1050 / 700 = 1.5, hence 600 by 1050 pixels.
    const scale = Math.min(2, devicePixelRatio || 1, 1050 / Math.max(w, h));
    Object.assign(size, { w, h, scale });
    // Setting the size wipes a canvas, so `measure` ends by drawing the last frame again.
    // Otherwise a paused picture would go blank on resizing.
    canvas.width = Math.round(w * scale);
    canvas.height = Math.round(h * scale);
    again();
  };
  /** What a standing picture showed last: it is drawn again when a sheet arrives or the size changes. */
  let last: Parameters<AssaultScene['draw']> | null = null;
  // Before the first frame there is nothing to repeat, and `view` is not touched.
  const again = (): void => void (last && view.draw(...last));
  const watch = new ResizeObserver(measure);
  setLight({ tint: '#ff9a4a10', edge: '#fff0c4', strength: 0.7, slant: 0.8 });
  // What fails to load is left out.
  const ready = Promise.all([...PICTURES, leaderSheet].map((name) => loadPictures([name]).then(again, () => {})));

  const view: AssaultScene = {
    ready,
    draw(...frame) {
      // Kept before anything is drawn, so that `again` can repeat this very frame.
      last = frame;
      const [run, clock, x, aim, fx, still] = frame;
      const { w, h, scale } = size;
      prepare(scale);
      // From here on the drawing uses the page's units. The factors come from the rounded canvas
      // size, so the picture fills it to the last pixel.
      c.setTransform(canvas.width / w, 0, 0, canvas.height / h, 0, 0);
      c.imageSmoothingQuality = 'low';
      // Time follows the steps, at 30 to the second, and not the wall clock, so all motion stops
      // when the run does.
      const v: View = { c, w, h, t: still ? 0 : clock / 30, still };
      c.drawImage(place(w, h), 0, 0, w, h);
      if (!still) speed(v);
      bystanders(v);

      // How many steps ahead items come into sight: 69 in views up to 305 high, rising to 94 from
      // 575 on.
      const ahead = 69 + 25 * clamp((h - 305) / 270, 0, 1);
      const left = powerLeft(run);
      /** The power that an item will meet. */
      const met = (item: AssaultItem): string | null => (left && item.at - run.tick <= left ? run.branch : null);
      // Backwards through the list, so that earlier items are painted last and cover the later
      // ones behind them.
      for (let i = run.items.length - 1; i >= 0; i--) {
        const item = run.items[i]!;
        const steps = item.at - clock;
        // Items beyond sight or already past the line are left out.
        if (steps > ahead || steps < 0) continue;
        const f = 1 - steps / ahead;
        // Bends even progress into perspective: halfway in time gives 0.5 / 1.425, about 0.35 of
        // the depth, and 1 stays 1. Items thus seem to speed up while still meeting the line on
        // their exact step.
        target(v, item, f / (1.85 - 0.85 * f), met(item));
      }
      const next = run.items.find(({ at, kind }) => at > clock && kind !== 'varrow');
      if (next && next.at - clock < SOON) {
        // The bar uses the same `reach` as the item's drawing, with the power that it will meet,
        // so it shows the true width of the catch.
        const half = reach(next, met(next)) * w * spread(1);
        c.fillStyle = next.kind === 'flag' ? GOLD : CYAN;
        c.fillRect(across(v, next.x, 1) - half, down(v, 1) + 4, 2 * half, 4);
      }
      // Between one and seven figures stand for the detachment, whatever its count.
      squad(v, run, x, aim, Math.min(7, Math.max(1, army.count)), leaderSheet, leaderCell);
      if (fx) feedback(v, fx, clock);
    },
    close: () => watch.disconnect(),
  };
  watch.observe(canvas);
  // Measures at once, since the observer reports later and the first frame would otherwise use a
  // size of 1 by 1.
  measure();
  return view;
}

/**
 * What the drawing functions share for a single frame; `draw` builds it anew each time.
 */
interface View {
  c: Context;
  w: number;
  h: number;
  /** Seconds, 0 under calm motion. */
  t: number;
  still: boolean;
}

/**
 * Turns a place on the course into a horizontal position. The middle stays at the centre, and the
 * edges move apart as the depth grows.
 */
const across = ({ w }: View, u: number, d: number): number => w * (0.5 + (u - 0.5) * spread(d));
/**
 * Depths above 1 lie between the line and the viewer: 1.46 gives 0.19 + 0.55 × 1.46, about 0.99 of
 * the height.
 */
const down = ({ h }: View, d: number): number => h * (HORIZON + (LINE - HORIZON) * d);

/** The canyon, with air before its far end. */
const place = (w: number, h: number): HTMLCanvasElement =>
  layer(picture(PLACE) ? PLACE : 'sky', w, h, (b) => {
    // Painted first, the gradient stands in alone until the canyon's picture has loaded.
    const sky = b.createLinearGradient(0, 0, 0, h);
    sky.addColorStop(0, '#f4b877');
    sky.addColorStop(HORIZON, '#e59a5b');
    sky.addColorStop(1, '#8a5130');
    b.fillStyle = sky;
    b.fillRect(0, 0, w, h);
    const image = picture(PLACE);
    if (image) b.drawImage(image, 0, 0, w, h);
    mood(b, w, h, { from: '#ffe2a0', dark: 0.55, frame: '#3a1840' });
    shafts(b, w, h, '#ffe2b0');
    // The haze is strongest at 0.12 + 0.4 × 0.22, about 0.21 of the height, which is just below
    // the horizon.
    const haze = b.createLinearGradient(0, h * 0.12, 0, h * 0.34);
    haze.addColorStop(0, '#ffe2b400');
    haze.addColorStop(0.4, '#ffe2b480');
    haze.addColorStop(1, '#ffe2b400');
    b.fillStyle = haze;
    b.fillRect(0, h * 0.12, w, h * 0.22);
  });

/** Dashes between the lanes run towards the squad. */
function speed(view: View): void {
  const { c, t } = view;
  c.fillStyle = '#fff6dcb0';
  c.beginPath();
  for (const u of [0.35, 0.65])
    for (let j = 0; j < 14; j++) {
      // Fourteen dashes at a spacing of about 1/14 fill the loop evenly, so its restart does not
      // show. Each takes 1 / 0.39, some 2.6 seconds, to run through.
      const d = ((0.07143 * j + 0.39 * t) % 1) * 1.46;
      // Nearer dashes are longer: 0.035 at the horizon and 0.055 at the line.
      const end = d + 0.035 + 0.02 * d;
      c.moveTo(across(view, u - 0.006, d), down(view, d));
      c.lineTo(across(view, u + 0.006, d), down(view, d));
      c.lineTo(across(view, u + 0.006, end), down(view, end));
      c.lineTo(across(view, u - 0.006, end), down(view, end));
    }
  c.fill();
}

/** Places beside the course that pass by, two of every three with a creature. */
const EDGE = 10;
/**
 * Picked by the place's number modulo 3; the missing third entry is what leaves every third kind
 * of place empty.
 */
const CREATURES = [8, 9];

/** Creatures at the edge only look on: nobody can touch them. */
function bystanders(view: View): void {
  const { c, w, t, still } = view;
  // One round of all the places takes eight seconds.
  const passed = (0.125 * t) % 1;
  // From the farthest to the nearest.
  const first = Math.ceil((1 - passed) * EDGE);
  // With a quarter of the round passed, the start is place 8 at 0.05, then 9 at 0.15, up to place
  // 7 at 0.95. Nearer creatures thus cover farther ones.
  for (let i = 0; i < EDGE; i++) {
    const j = (first + i) % EDGE;
    const d = ((j / EDGE + passed) % 1) * 1.26;
    const cell = CREATURES[j % 3];
    if (!cell || d < 0.03) continue;
    const side = j % 2 ? 1 : -1;
    const size = 0.2 * w * spread(d);
    // The course ends 0.5 from its middle, so 0.525 sets the creature's centre just outside.
    const x = across(view, 0.5 + 0.525 * side, d);
    const y = down(view, d) - (still ? 0 : 0.03 * size * (1 + Math.sin(5 * t + j)));
    if (x < -size || x > w + size) continue;
    c.save();
    c.globalAlpha = Math.min(1, 7 * d);
    soft(c, x, down(view, d), 0.4 * size, 0.1 * size, '#1c1830', 0.5);
    c.translate(x, y - 0.4 * size);
    // They face the road.
    c.scale(-side, 1);
    thing(c, 'mobs', cell, 0, 0, size, { cutAt: 0.24 * w });
    c.restore();
  }
}

/** Light that rises from the ground, fading upwards. */
function beam(c: Context, color: string, x: number, y: number, w: number, h: number): void {
  // Drawn once per colour and then stretched to any size. The colour must be a six-digit hex
  // value, since two digits of opacity are appended.
  const light = kept(`beam ${color}`, 8, 64, (q) => {
    const g = q.createLinearGradient(0, -32, 0, 32);
    g.addColorStop(0, `${color}00`);
    g.addColorStop(1, `${color}a0`);
    q.fillStyle = g;
    q.fillRect(-4, -32, 8, 64);
  });
  c.drawImage(light.picture, x - w / 2, y - h, w, h);
}

function target(view: View, item: AssaultItem, d: number, met: string | null): void {
  const { c, t, h, w } = view;
  const [x, ground] = [across(view, item.x, d), down(view, d)];
  // The whole width in which the item is caught, shrunk by depth. Rings and beams use it directly.
  const full = 2 * reach(item, met) * w * spread(d);
  const most = 0.36 * w;
  // The picture itself is capped by the view's width and height, so a wide catch does not produce
  // an overgrown figure.
  const size = Math.min(full, 1.15 * Math.min(0.27 * w, 0.19 * h));
  const y = ground - (item.kind === 'varrow' ? 0 : 0.02 * size * (1 + Math.sin(5 * t + item.id)));
  c.save();
  // Items fade in over the first seventh of their depth instead of popping up.
  c.globalAlpha = Math.min(1, 7 * d);
  const points = value(item, met);
  const text = points > 0 ? `+${points}` : points < 0 ? `−${-points}` : '0';
  // The plaque's text stays between 11 and 21 units: a size of 80 gives 15.2, hence a scale of
  // 0.76.
  const sign = clamp(size * 0.19, 11, 21) / 20;
  // The sign takes the power's colour for gates and flags under any power, but for a Varrow under
  // `guard` alone.
  const tinted = met && (item.kind !== 'varrow' || met === 'guard') ? powers[met]!.color : null;
  if (item.kind === 'varrow') {
    beam(c, '#ff3a1e', x, ground, full, size * 1.4);
    ring(c, x, ground, full, RED);
    gleam(c, x, ground - size * 0.2, size * 0.8, '#ff6a1e', 0.6);
    thing(c, 'hazards', 4, x, ground - size * 0.24, size * 1.06, { cutAt: most });
    c.fillStyle = '#ffd35a';
    for (let i = 0; i < 5; i++) {
      const rise = (0.9 * t + 0.2 * i) % 1;
      c.fillRect(x + size * 0.36 * Math.sin(i * 2.4), ground - size * (0.3 + 0.9 * rise), 3, 3);
    }
    plaque(c, text, x, ground - size * 1.05, 20, tinted ?? '#c5352a', tinted ? NAVY : '#fff', sign);
  } else if (item.kind === 'flag') {
    ring(c, x, ground, full, GOLD);
    soft(c, x + size * 0.2, ground, size * 0.4, size * 0.1, '#1c1830', 0.45);
    thing(c, 'trail-kit', 8, x + size * 0.06, y - size * 0.5, size * 1.1, { cutAt: most });
    plaque(c, text, x, y - size * 1.2, 20, tinted ?? '#ffc533', NAVY, sign);
  } else {
    soft(c, x, ground + 2, full * 0.56, full * 0.12, '#1c1830', 0.5);
    gleam(c, x, ground, full * 0.7, CYAN, 0.55, 0.3);
    beam(c, CYAN, x, ground, full * 0.76, size * 0.66);
    thing(c, 'trail-kit', 5, x, y - size * 0.44, full, { cutAt: most });
    plaque(c, text, x, y - size * 1.08, 20, tinted ?? '#0e6f86', tinted ? NAVY : '#fff', sign);
  }
  c.restore();
}

/** A ring of any width, stretched from one drawing. */
function ring(c: Context, x: number, y: number, full: number, color: string): void {
  // One drawing per colour, about 130 wide with its outline, hence the division below. The end
  // angle of 7 exceeds a full turn and so closes the ellipse.
  const drawn = kept(`hoop ${color}`, 136, 56, (q) => {
    q.beginPath();
    q.ellipse(0, 0, 62, 23, 0, 0, 7);
    q.fillStyle = `${color}50`;
    q.fill();
    q.lineWidth = 8;
    q.strokeStyle = `${NAVY}80`;
    q.stroke();
    q.lineWidth = 5;
    q.strokeStyle = color;
    q.stroke();
  });
  lay(c, drawn, x, y, full / 130);
}

function squad(view: View, run: AssaultRun, u: number, aim: number, count: number, sheet: Sheet, cell: number): void {
  const { c, w, h, t, still } = view;
  const [x, y] = [across(view, u, 1), down(view, 1)];
  // Bounded by width and height alike, so the leader fits both tall and wide views. At 400 by 600
  // the width decides: 1.34 × 69.6, about 93.
  const hero = 1.34 * Math.min(0.174 * Math.min(w, 0.83 * h), 0.135 * h);

  // The line on which everything is decided, with a mark for each lane.
  c.fillStyle = '#ffffff70';
  c.fillRect(across(view, 0, 1), y - 1, w * LINE_SPREAD, 2);
  for (const lane of [0.2, 0.5, 0.8]) c.fillRect(across(view, lane, 1) - 10, y - 3, 20, 6);

  const goal = across(view, aim, 1);
  // The link to the aimed place is left out within 5 units, where it would only flicker under the
  // leader.
  if (Math.abs(goal - x) > 5) {
    c.strokeStyle = '#61eaffb0';
    c.lineWidth = 3;
    c.beginPath();
    c.moveTo(x, y);
    c.lineTo(goal, y);
    c.stroke();
    groundRing(c, goal, y, 13, 6, '#eaffff', { width: 3 });
  }

  const power = powerLeft(run) && run.branch ? powers[run.branch]!.color : null;
  gleam(c, x, y, hero * (power ? 1.5 : 1.05), power ?? '#3f9dff', power ? 0.8 : 0.5, 0.55);
  if (power) groundRing(c, x, y + 3, hero * 0.86, hero * 0.32, power, { width: 5 });
  groundRing(c, x, y + 3, hero * 0.66, hero * 0.24, '#61eaff', { width: 3.4 });

  const edge = 1.05 * hero;
  const inward = clamp(x, edge, w - edge) - x;
  const dashing = still ? 0 : 1;
  figure(c, sheet, cell, x, y + 6, hero, {
    lift: dashing * 5 * Math.abs(Math.sin(9 * t)),
    tilt: clamp((goal - x) / w, -0.16, 0.16),
  });
  // Starts at 1 because the leader is already drawn. Followers stand lower on the screen, so they
  // are painted over the leader.
  for (let i = 1; i < count; i++) {
    // Two to a row, odd numbers on the right and even ones on the left. The second row stands
    // wider, so the rows do not hide each other.
    const row = Math.ceil(i / 2);
    const side = (row === 2 ? 0.88 : 0.52) * (i % 2 ? 1 : -1);
    const fx = x + side * hero + (Math.sign(inward) === -Math.sign(side) ? 0 : inward);
    const fy = y + 6 + (0.14 + 0.28 * row) * hero;
    if (!still) dust(c, fx, fy + 2, hero * 0.5, { dir: i % 2 ? -0.4 : 0.4, count: 3, color: '#f2d2a0', t });
    // The shift of 1.9 per follower keeps them from bouncing in step.
    figure(c, 'units', i % 4, fx, fy, hero * 0.62, { lift: dashing * 4 * Math.abs(Math.sin(9 * t + 1.9 * i)) });
  }

  // Which of them the player steers.
  const top = y - hero * 1.14;
  const chevron = kept('chevron', 30, 24, (q) => {
    q.beginPath();
    q.moveTo(-10, -6);
    q.lineTo(0, 5);
    q.lineTo(10, -6);
    q.lineCap = q.lineJoin = 'round';
    q.lineWidth = 9;
    q.strokeStyle = NAVY;
    q.stroke();
    q.lineWidth = 5;
    q.strokeStyle = '#61eaff';
    q.stroke();
  });
  lay(c, chevron, x, top + dashing * 2 * Math.sin(6 * t));
}

function feedback(view: View, fx: Feedback, clock: number): void {
  const { c, w, h, still } = view;
  const age = (clock - fx.tick) / 30;
  // The drawn clock runs up to one step behind the rules, so the age can start out negative. The
  // message waits until the picture has reached the contact.
  if (age < 0 || age >= FEEDBACK) return;
  const color = fx.missed ? '#fff3d0' : fx.ok ? '#a6ffd6' : '#ff9a86';
  if (!still && age < 0.55 && !fx.missed) {
    const [x, y] = [fx.x * w, down(view, 1) - 0.05 * h];
    for (let i = 0; i < 18; i++) {
      // Steps of 2.4 radians, close to the golden angle, scatter the 18 streaks around the circle
      // without visible rows.
      const a = 2.4 * i;
      // The square root makes the burst fast at first and slow towards its end.
      const near = (0.06 + 0.16 * noise(i)) * w * Math.sqrt(age / 0.55);
      const far = near + 0.03 * w;
      const [dx, dy] = [Math.cos(a), 0.8 * Math.sin(a)];
      streak(c, x + dx * near, y + dy * near, x + dx * far, y + dy * far, 1.8, color, 1 - age / 0.55);
    }
  }
  const size = Math.round(clamp(0.064 * Math.min(w, 0.83 * h), 18, 28));
  // The text rises by 13 units a second, reaches full size after 0.075 seconds and fades during
  // its last 0.2. Under calm motion it stays in place at full size and merely fades.
  say(c, fx.text, w / 2, 0.105 * h - (still ? 0 : 13 * age), size, color, {
    alpha: Math.min(1, (FEEDBACK - age) / 0.2),
    scale: still ? 1 : Math.min(1, 0.7 + 4 * age),
    most: 0.94 * w,
  });
}

/** The raid: the weaver above three lanes, each tinted by what it brings. */
import { clamp } from '../../../../shared/arithmetic.ts';
import {
  type Context,
  figure,
  fill,
  gleam,
  lay,
  layer,
  mood,
  NAVY,
  setLight,
  soft,
  still as kept,
} from '../../../../shared/drawing/stage/canvas.ts';
import { burst, dust, groundRing, noise, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture } from '../../../../shared/drawing/stage/pictures.ts';
import { DAMAGE, type TitanWave } from './rules.ts';

const NEST = 'titan-nest';
/** Middle and reach of its webs, as shares of its picture. */
const WEBS = [
  [0.12, 0.09, 0.13],
  [0.5, 0.04, 0.15],
  [0.88, 0.09, 0.13],
] as const;
const LANES = [0, 1, 2];
const TOP = 0.36;
const FOOT = 0.965;
/** The runner needs so long for a change of lane, milliseconds. */
const SLIDE = 130;
/** How long the ray and the number of an impact stay. */
const RAY = 360;
const NUMBER = 850;
/** The last impact of a fight is so many times as large. */
const LAST = 1.6;
/** Beaten, she begins to fall when the flash is over, and needs so long. */
const FALL = { after: 180, ms: 650 };

type Kind = 'gold' | 'red' | 'blue';

const TINTS: Record<Kind, { color: string; tint: string; strength: number; mark: string; points: string }> = {
  gold: { color: '#ffc533', tint: '#ffae10', strength: 0.95, mark: '#ffd76a', points: `${DAMAGE.gold}` },
  red: { color: '#ff4030', tint: '#ff3418', strength: 0.8, mark: '#ff6a50', points: '−1' },
  blue: { color: '#4aa8ff', tint: '#2f8cff', strength: 0.8, mark: '#7cc6ff', points: `${DAMAGE.blue}` },
};

export const kindOf = (wave: TitanWave, lane: number): Kind =>
  lane === wave.gold ? 'gold' : lane === wave.red ? 'red' : 'blue';

/** What the last impact brought; 0 points is a lost heart. */
export interface Impact {
  lane: number;
  points: number;
  at: number;
}

interface TitanFrame {
  wave: TitanWave;
  lane: number;
  /** The lane before, and when it was left. */
  from: number;
  moved: number;
  /** Share of the wave's time that is left. */
  left: number;
  impact: Impact | null;
  /** The last impact has fallen: nothing comes down any more. */
  over: boolean;
  /** It was the one that she could not bear. */
  beaten: boolean;
  now: number;
  calm: boolean;
}

export const PICTURES = [NEST, 'titans', 'vanguard'];

/** What fails to load is left out. */
export function load(): Promise<unknown> {
  setLight({ tint: '#7a5cff14', edge: '#f0dcff', strength: 0.85, slant: 0.6, shadow: 0.4 });
  return Promise.allSettled(PICTURES.map((name) => loadPictures([name])));
}

export function draw(canvas: HTMLCanvasElement, f: TitanFrame): void {
  const frame = fill(canvas);
  if (!frame) return;
  const { c, w, h } = frame;
  const x = (lane: number): number => ((lane + 0.5) * w) / 3;
  const t = f.calm ? 0 : f.now / 1000;

  c.drawImage(nest(w, h), 0, 0, w, h);
  for (const lane of LANES) {
    const kind = kindOf(f.wave, lane);
    c.drawImage(tinted(w, h, lane, kind), 0, 0, w, h);
  }

  const boss = Math.min(196, 0.34 * h);
  const [bx, by] = [w / 2, h * 0.335];
  gleam(c, bx, by - boss * 0.3, boss * 0.95, '#b050ff', 0.45, 0.7);
  const age = f.impact && !f.calm ? f.now - f.impact.at : 1e6;
  const struck = f.impact?.points ? age : 1e6;
  // Every blow throws it back, the last one furthest.
  const [far, long] = f.over ? [26, 900] : [7, RAY];
  const thrown = far * recoil(struck / long);
  const shake = f.over ? 5 * Math.max(0, 1 - struck / 420) * Math.sin(struck / 14) : 0;
  const fallen = f.over && f.beaten ? clamp((age - FALL.after) / FALL.ms, 0, 1) : 0;
  if (fallen) topple(c, bx, by, boss, w, h, fallen);
  else
    figure(c, 'titans', 2, bx + shake, by - thrown + 3 * Math.sin(1.6 * t), boss, {
      shadow: 0.6,
      flash: 0.8 * Math.max(0, 1 - struck / 180),
      tilt: 0.02 * Math.sin(1.1 * t) - 0.007 * thrown,
    });

  runner(c, f, x, h, w / 3, t);
  const fall = h * (TOP + (FOOT - TOP) * (0.18 + 0.67 * (1 - f.left)));
  for (const lane of f.over ? [] : LANES)
    mark(c, x(lane), fall, bx + (lane - 1) * boss * 0.23, by - boss * 0.22, kindOf(f.wave, lane));
  if (f.impact) blow(c, f, f.impact, x(f.impact.lane), h, bx, by - boss * 0.62);
}

/** She turns over and lies on her back, grey. Her web tears, and her lanes go out. */
function topple(c: Context, x: number, y: number, size: number, w: number, h: number, share: number): void {
  const way = share ** 3;
  c.globalAlpha = way;
  c.drawImage(torn(w, h), 0, 0, w, h);
  c.globalAlpha = 1;
  lying(c, x, y, size, way);
}

function lying(c: Context, x: number, y: number, size: number, way: number): void {
  const image = picture('titans');
  if (!image) return;
  const wide = size / 0.7;
  const drawn = (grey: boolean) =>
    kept(`weaver ${grey} ${Math.round(wide)}`, wide, wide, (q) => {
      const side = image.height;
      const place = (): void =>
        q.drawImage(image, 2 * side + 1, 1, side - 2, side - 2, -wide / 2, -wide / 2, wide, wide);
      place();
      if (!grey) return;
      q.globalCompositeOperation = 'saturation';
      q.fillStyle = '#808080';
      q.fillRect(-wide / 2, -wide / 2, wide, wide);
      q.globalCompositeOperation = 'destination-in';
      place();
    });
  soft(c, x, y + 0.12 * wide * way, size * 0.62, size * 0.16, '#0c0620', 0.7);
  c.save();
  c.translate(x, y - wide * (0.38 - 0.16 * way));
  c.rotate(Math.PI * way);
  lay(c, drawn(false), 0, 0);
  c.globalAlpha = way;
  lay(c, drawn(true), 0, 0);
  c.restore();
}

/** The nest once she is beaten, as wide as the canvas, and she in it. */
export function ruin(canvas: HTMLCanvasElement): void {
  const frame = fill(canvas);
  if (!frame) return;
  const { c, w, h } = frame;
  const tall = Math.max(h, 1.43 * w);
  c.drawImage(torn(w, tall), 0, 0, w, tall);
  lying(c, w / 2, h * 0.84, h * 0.52, 1);
}

/** Three webs with holes, whose threads hang down. */
const torn = (w: number, h: number): HTMLCanvasElement =>
  layer(`torn ${picture(NEST) ? NEST : 'cave'}`, w, h, (b) => {
    b.drawImage(nest(w, h), 0, 0, w, h);
    b.lineCap = 'round';
    for (const [x, y, r] of WEBS) {
      soft(b, x * w, y * h, r * w, r * w * 0.8, '#34246f', 1, true);
      for (let i = 0; i < 7; i++) {
        const turn = 0.3 + 0.42 * i;
        const [fx, fy] = [x * w + Math.cos(turn) * r * w * 0.8, y * h + Math.sin(turn) * r * w * 0.5];
        const long = h * (0.03 + 0.05 * noise(i + 9 * x));
        b.strokeStyle = '#efe6ffb0';
        b.lineWidth = 1 + noise(i);
        b.beginPath();
        b.moveTo(fx, fy);
        b.quadraticCurveTo(fx + 8 * Math.cos(3 * i), fy + long * 0.6, fx + 5 * Math.sin(5 * i), fy + long);
        b.stroke();
      }
    }
  });

/** Quickly from 0 to 1, and slowly back. */
const recoil = (age: number): number => (age >= 1 ? 0 : age < 0.12 ? Math.max(0, age) / 0.12 : ((1 - age) / 0.88) ** 2);

const nest = (w: number, h: number): HTMLCanvasElement =>
  layer(picture(NEST) ? NEST : 'cave', w, h, (b) => {
    b.fillStyle = '#3a2470';
    b.fillRect(0, 0, w, h);
    const image = picture(NEST);
    if (image) b.drawImage(image, 0, 0, w, h);
    mood(b, w, h, { from: '#ffb0f0', x: 0.5, y: 0.1, reach: 0.6, alpha: 0.4, dark: 0.8, frame: '#140a34' });
  });

/** One lane cut out of a tinted copy of the place; red carries stripes too, for it must not need its colour. */
const tinted = (w: number, h: number, lane: number, kind: Kind): HTMLCanvasElement =>
  layer(`${picture(NEST) ? 'lane' : 'bare lane'} ${lane} ${kind}`, w, h, (b) => {
    const { color, tint, strength } = TINTS[kind];
    const [x, y, wide, tall] = [(lane * w) / 3 + 8, h * TOP, w / 3 - 16, h * (FOOT - TOP)];
    const box = (): void => {
      b.beginPath();
      b.roundRect(x, y, wide, tall, 14);
    };
    b.save();
    box();
    b.clip();
    b.drawImage(nest(w, h), 0, 0, w, h);
    b.globalCompositeOperation = 'color';
    b.globalAlpha = strength;
    b.fillStyle = tint;
    b.fillRect(x, y, wide, tall);
    b.globalCompositeOperation = 'source-over';
    b.globalAlpha = 1;
    if (kind === 'red') {
      b.strokeStyle = '#ffd0c040';
      b.lineWidth = 9;
      for (let line = y; line < y + tall + 90; line += 28) {
        b.beginPath();
        b.moveTo(x - 8, line);
        b.lineTo(x + wide + 8, line - 62);
        b.stroke();
      }
    }
    b.globalCompositeOperation = 'destination-in';
    const fade = b.createLinearGradient(0, y, 0, y + tall);
    fade.addColorStop(0, '#0000');
    fade.addColorStop(0.4, '#000');
    b.fillStyle = fade;
    b.fillRect(x, y, wide, tall);
    b.restore();
    const edge = b.createLinearGradient(0, y, 0, y + tall);
    edge.addColorStop(0.1, `${color}00`);
    edge.addColorStop(0.6, color);
    b.strokeStyle = edge;
    b.lineWidth = kind === 'gold' ? 4.5 : 2.5;
    box();
    b.stroke();
  });

/** A value on a diamond falls on its thread with the time that is left. */
function mark(c: Context, x: number, y: number, fromX: number, fromY: number, kind: Kind): void {
  const { mark: color, points } = TINTS[kind];
  c.strokeStyle = '#efe6ffa0';
  c.lineWidth = 1.6;
  c.beginPath();
  c.moveTo(fromX, fromY);
  c.quadraticCurveTo(x, fromY + (y - fromY) * 0.3, x, y - 20);
  c.stroke();
  gleam(c, x, y, 46, color, 0.7);
  soft(c, x, y + 44, 24, 9, '#0c0620', 0.5);
  const diamond = kept(`diamond ${kind}`, 64, 64, (q) => {
    q.save();
    q.rotate(Math.PI / 4);
    for (const [r, fill] of [
      [21, NAVY],
      [18, '#fff'],
      [15, color],
    ] as const) {
      q.fillStyle = fill;
      q.beginPath();
      q.roundRect(-r, -r, 2 * r, 2 * r, 5);
      q.fill();
    }
    q.restore();
    say(q, points, 0, 9, kind === 'gold' ? 26 : 22, kind === 'red' ? '#fff' : '#241a00', { line: 0 });
  });
  lay(c, diamond, x, y);
}

function runner(c: Context, f: TitanFrame, x: (lane: number) => number, h: number, lane: number, t: number): void {
  const share = f.calm ? 1 : Math.min(1, (f.now - f.moved) / SLIDE);
  const ease = share * (2 - share);
  const [from, to] = [x(f.from), x(f.lane)];
  const at = from + (to - from) * ease;
  const y = h * 0.925;
  const size = Math.min(104, 0.18 * h);
  const sliding = share < 1 ? Math.sign(to - from) : 0;
  groundRing(c, to, y + 3, Math.min(46, lane * 0.36), 15, '#ffe27a', { width: 4, fill: 0.35 });
  if (sliding) {
    for (const [i, back] of [0.6, 0.35].entries())
      figure(c, 'vanguard', 0, at - sliding * lane * back, y, size, { alpha: 0.16 + 0.14 * i, shadow: 0 });
    dust(c, at - sliding * 26, y + 4, size * 0.9, { dir: -sliding, color: '#c9b4f0', alpha: 0.7 });
  }
  figure(c, 'vanguard', 0, at, y, size, { tilt: 0.12 * sliding, lift: 2 + 2 * Math.sin(5 * t) });
}

function blow(c: Context, f: TitanFrame, impact: Impact, x: number, h: number, bx: number, by: number): void {
  const age = f.now - impact.at;
  const { points } = impact;
  const color = points ? '#ffd34a' : '#ff5a3a';
  const size = f.over ? LAST : 1;
  if (!f.calm && age < RAY) {
    const left = 1 - age / RAY;
    // Damage flies up, a lost heart comes down.
    if (points) streak(c, x, h * 0.8, bx, by, size * (points === DAMAGE.gold ? 7 : 4), color, left);
    else streak(c, bx, by, x, h * 0.86, size * 8, color, left);
    burst(c, points ? bx : x, points ? by : h * 0.86, size * (points === DAMAGE.gold ? 32 : 24), age / RAY, color, 3);
    if (f.over && points) splinters(c, bx, by, age / RAY, color);
  }
  // The last number of all stays where nothing moves.
  if (age >= NUMBER && !(f.calm && f.over)) return;
  const rise = f.calm ? 0 : (46 * age) / 1000;
  const grown = f.calm ? 1 : age < 80 ? 0.7 + 0.4 * (age / 80) : Math.max(1, 1.1 - (age - 80) / 400);
  // Whole, on the outer lanes too.
  const edge = 36 * size;
  const at = points ? bx + 74 : Math.min(2 * bx - edge, Math.max(edge, x));
  const text = points ? `−${points} PV` : '−1 ♥';
  // Below the upper edge, on low fields too.
  const y = Math.max(36 * size, (points ? by : h * 0.76) - rise);
  say(c, text, at, y, Math.round(34 * size), points ? '#ffe27a' : '#ff9a86', {
    turn: 0.05,
    scale: grown,
    alpha: f.calm ? 1 : Math.min(1, (NUMBER - age) / 300),
  });
}

function splinters(c: Context, x: number, y: number, age: number, color: string): void {
  for (let i = 0; i < 10; i++) {
    const [turn, near] = [0.63 * i, 40 + 90 * Math.sqrt(age)];
    const [dx, dy] = [Math.cos(turn), 0.8 * Math.sin(turn)];
    const far = near + 26;
    streak(c, x + dx * near, y + dy * near, x + dx * far, y + dy * far, 3, color, 1 - age);
  }
}

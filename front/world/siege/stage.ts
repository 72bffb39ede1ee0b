/**
 * One moment of a past siege: two lines that march, clash and fall back, powers that fly across, the numbers of the round. It
 * holds no state: any moment can be painted at any time. Everything is read from the report.
 */
import type { SiegeOrder, SiegeRound } from '../../snapshot.ts';
import { grouped } from '../../kit/markup.ts';
import { orders } from '../../ground/siege-orders.ts';
import { type Context, figure, gleam, lay, prepare, setLight, still } from '../../../shared/drawing/stage/canvas.ts';
import { burst, dust, groundRing, plaque, say } from '../../../shared/drawing/stage/marks.ts';
import { loadPictures } from '../../../shared/drawing/stage/pictures.ts';
import {
  bonusOf,
  ease,
  endOf,
  isFinal,
  leadOf,
  line,
  mainOrder,
  mix,
  type Moment,
  ramp,
  roundOf,
  type Side,
  SIDES,
  type StageFigure,
  timeOf,
  unguarded,
  WIDTH,
} from './moment.ts';
import { COLORS, headquarters, HEIGHT, loadPlace, NAVY, place, standards } from './place.ts';
import { skills } from './tables.ts';

/** The canvas has the same pixels on every screen, so that dense ones cost no more. */
const DENSITY = 1.5;
const FIGURES = ['fighters', 'legends', 'paragon-side'];
const FIRST_PARAGON = 18;
/** So much more is seen above the fortress on a phone held upright. */
const SKY = 88;
/** Height of the orders, below what they have brought. */
const VERDICT = 126;

/**
 * Resolves when all pictures that can be had are there; what is missing is not drawn. Called for each binding, since a game of
 * skill lets go of them and leaves its own light behind.
 */
export async function scenery(fort: number): Promise<void> {
  setLight({ tint: '#ffb86014', edge: '#ffeec4', strength: 0.65, slant: 0.8, flat: 0.18, shadow: 0.34 });
  await Promise.allSettled([loadPlace(fort), ...FIGURES.map((name) => loadPictures([name]))]);
}

/** What stands over the last moment, and whether it is good news for whoever looks. */
export interface Outcome {
  text: string;
  victory: boolean;
}

/** `tall` is for phones held upright, which have room above the fortress. */
export function paint(canvas: HTMLCanvasElement, moment: Moment, outcome: Outcome, tall: boolean): void {
  prepare(DENSITY);
  const sky = tall ? SKY : 0;
  const [w, h] = [WIDTH * DENSITY, (HEIGHT + sky) * DENSITY];
  if (canvas.width !== w) canvas.width = w;
  if (canvas.height !== h) canvas.height = h;
  const c = canvas.getContext('2d')!;
  c.setTransform(DENSITY, 0, 0, DENSITY, 0, sky * DENSITY);
  place(c, moment, sky);
  if (outcome.victory) rays(c, stamped(moment));
  standards(c, moment);
  const lines = [line(moment, 0), line(moment, 1)] as const;
  for (const one of lines.flat().toSorted((a, b) => a.y - b.y)) draw(c, moment, one);
  clash(c, moment, lines[0].at(-1)!, lines[1].at(-1)!);
  stamp(c, moment, outcome);
  // Numbers hang from the upper edge.
  c.translate(0, -sky);
  for (const side of SIDES) score(c, moment, side);
  if (moment.round && !isFinal(moment)) verdict(c, roundOf(moment), moment.settled ? 1 : timeOf(moment));
}

function draw(c: Context, moment: Moment, f: StageFigure): void {
  const { x, y, size, side, hero } = f;
  if (f.fort) return headquarters(c, moment, x, y, size);
  const [sign, color] = [side ? -1 : 1, COLORS[side]];
  if (f.runs) dust(c, x - sign * 20, y, 60, { dir: -sign, t: timeOf(moment) });
  if (f.shield) {
    c.beginPath();
    c.ellipse(x + sign * 8, y - 0.36 * size, 0.34 * size, 0.44 * size, 0, 0, 7);
    c.fillStyle = `${color}1c`;
    c.fill();
    c.lineWidth = 3;
    c.strokeStyle = `${color}a0`;
    c.stroke();
  }
  if (hero) gleam(c, x, y, 0.4 * size, color, 0.4, 0.3);
  groundRing(c, x, y, (hero ? 0.32 : 0.2) * size, (hero ? 0.085 : 0.055) * size, color, { width: hero ? 3 : 2 });
  const pose = { flip: side === 1, tilt: sign * f.lean, lift: f.bob };
  if (!hero) figure(c, 'fighters', f.cell, x, y, size, pose);
  else if (hero.portrait < FIRST_PARAGON) figure(c, 'legends', hero.portrait, x, y, size, pose);
  else figure(c, 'paragon-side', hero.portrait - FIRST_PARAGON, x, y, size, pose);
}

/** The powers of both leaders, or the blow of two lines without any. */
function clash(c: Context, moment: Moment, attacker: StageFigure, defender: StageFigure): void {
  const { round, settled } = moment;
  if (!round || isFinal(moment)) return;
  const t = timeOf(moment);
  const leads = SIDES.map((side) => leadOf(moment, side));
  if (!leads.some(Boolean)) {
    const strength = settled ? 0.35 : t >= 0.44 ? ramp(t, 0.44, 0.74) : -1;
    burst(c, 320, 217, 46, strength, '#ffb43a', round);
  }
  const at = settled ? 0.52 : t;
  if (leads[0]) power(c, attacker, defender, leads[0].skill, at);
  if (leads[1]) power(c, defender, attacker, leads[1].skill, at);
}

/** Who leads a side, and what the round has brought it or cost it. */
function score(c: Context, moment: Moment, side: Side): void {
  const { report, round, settled } = moment;
  const t = timeOf(moment);
  const x = side ? 482 : 158;
  const lead = leadOf(moment, side);
  const skill = lead && round && Object.hasOwn(skills, lead.skill) ? skills[lead.skill] : undefined;
  const troops = side && unguarded(moment) ? 'Fortifications' : 'Détachement';
  const title = lead ? lead.name + (skill ? ` · ${skill.name}` : '') : troops;
  say(c, title, x, 37, 30, skill?.color ?? COLORS[side], { most: 295 });
  if (!round || (!settled && t < 0.48)) return;
  const { dealt } = roundOf(moment);
  const value = report.endurance ? `−${grouped(dealt[side ? 0 : 1])}` : `+${grouped(bonusOf(moment, side))}`;
  say(c, value, x, settled ? 88 : mix(108, 82, ramp(t, 0.48, 0.8)), 46, '#ffe27a', {
    scale: settled ? 1 : mix(0.7, 1, ramp(t, 0.48, 0.54)),
  });
}

/** How far the result has come down, once the flags have changed. */
const stamped = (moment: Moment): number => ramp(endOf(moment), 0.86, 0.95);

/** Light over conquered walls, or over those that held. */
function rays(c: Context, strength: number): void {
  if (!strength) return;
  const drawn = still('siege rays', 720, 420, (q) => {
    const light = q.createRadialGradient(0, 0, 30, 0, 0, 360);
    light.addColorStop(0, '#ffe27ae0');
    light.addColorStop(0.5, '#ffd34a70');
    light.addColorStop(1, '#ffd34a00');
    q.fillStyle = light;
    for (let i = 0; i < 16; i++) {
      const a = (i * Math.PI) / 8;
      q.beginPath();
      q.moveTo(0, 0);
      q.lineTo(Math.cos(a - 0.09) * 400, Math.sin(a - 0.09) * 400);
      q.lineTo(Math.cos(a + 0.09) * 400, Math.sin(a + 0.09) * 400);
      q.fill();
    }
  });
  c.globalAlpha = 0.85 * strength;
  lay(c, drawn, WIDTH / 2, 200);
  c.globalAlpha = 1;
}

/** The result is stamped on the ground before both lines, below the numbers. */
function stamp(c: Context, moment: Moment, { text, victory }: Outcome): void {
  const come = stamped(moment);
  if (!come) return;
  const size = come < 1 ? mix(1.6, 0.94, ease(come)) : mix(0.94, 1, ramp(endOf(moment), 0.95, 1));
  c.globalAlpha = Math.min(1, 2 * come);
  plaque(c, text, WIDTH / 2, 316, 33, victory ? '#ffc533' : '#1d4189', victory ? '#221a05' : '#fff', size);
  c.globalAlpha = 1;
}

/** A hero's power on its way from one side to the other. */
function power(c: Context, from: StageFigure, to: StageFigure, branch: string, t: number): void {
  if (t < 0.1 || t > 0.76) return;
  const color = Object.hasOwn(skills, branch) ? skills[branch]!.color : '#fff';
  const sign = from.side ? -1 : 1;
  const [xs, ys, xe, ye] = [from.x + 31 * sign, from.y - 74, to.x, to.y - 72];
  const p = ease(ramp(t, 0.25, 0.48));
  c.save();
  c.globalAlpha = ramp(t, 0.1, 0.25) * (1 - ramp(t, 0.49, 0.76));
  gleam(c, xs, ys, 52, color, 0.8);
  if (branch === 'guard') {
    c.beginPath();
    c.ellipse(from.x + 32 * sign, ys, 35 + 16 * p, 77, 0, 0, 7);
    c.fillStyle = `${color}30`;
    c.fill();
    c.lineWidth = 6;
    c.strokeStyle = color;
    c.stroke();
  }
  if (branch === 'scout' && t > 0.23) {
    c.beginPath();
    c.moveTo(xs, ys);
    for (let k = 1; k <= 12; k++) {
      const q = (p * k) / 12;
      c.lineTo(mix(xs, xe, q), mix(ys, ye, q) + (k < 12 ? 18 * Math.sin(7.9 * k + Math.floor(20 * t)) : 0));
    }
    c.lineCap = c.lineJoin = 'round';
    c.lineWidth = 10;
    c.strokeStyle = color;
    c.stroke();
    c.lineWidth = 3;
    c.strokeStyle = '#fff';
    c.stroke();
  } else if (p > 0) {
    const rise = branch === 'assault' ? 72 : 14;
    for (let j = 8; j >= 0; j--) {
      const q = Math.max(0, p - 0.032 * j);
      const [x, y] = [mix(xs, xe, q), mix(ys, ye, q) - Math.sin(Math.PI * q) * rise];
      gleam(c, x, y, 35 - 2 * j, color, 0.5);
      c.beginPath();
      c.arc(x, y, 11 - j, 0, 7);
      c.fillStyle = j ? color : '#fff';
      c.fill();
    }
  }
  c.restore();
  if (t >= 0.48) burst(c, xe, ye, 40, ramp(t, 0.48, 0.76), color, 3);
}

/** Which order beats which, and for whom: the reason of the round in one line. */
function verdict(c: Context, round: SiegeRound, t: number): void {
  const [attack, defense] = [mainOrder(round.attack), mainOrder(round.defense)];
  const card = (id: SiegeOrder | null) => orders.find((order) => order.id === id);
  const [a, d] = [card(attack), card(defense)];
  const shown = ramp(t, 0.06, 0.14);
  if (!shown) return;
  c.save();
  c.globalAlpha = shown;
  c.translate(0, VERDICT);
  if (a) plaque(c, a.name, 158, 0, 14.5, '#14648c');
  if (d) plaque(c, d.name, 482, 0, 14.5, '#a8441c');
  const winner = a && d ? (a.counters === d.id ? a : d.counters === a.id ? d : null) : null;
  if (winner) {
    const x = winner === a ? 1 : -1;
    c.beginPath();
    for (const [px, py] of [
      [-26, -4],
      [8, -4],
      [8, -12],
      [27, 0],
      [8, 12],
      [8, 4],
      [-26, 4],
    ] as const)
      c.lineTo(320 + px * x, py);
    c.closePath();
    c.lineJoin = 'round';
    c.lineWidth = 5;
    c.strokeStyle = NAVY;
    c.stroke();
    c.fillStyle = '#ffc533';
    c.fill();
    say(c, 'bat', 320, 28, 15, '#ffe27a');
  }
  c.restore();
}

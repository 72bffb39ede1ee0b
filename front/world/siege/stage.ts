/**
 * One moment of a past siege: two lines that march, clash and fall back, powers that fly across, the numbers of the round. It
 * holds no state: any moment can be painted at any time. Everything is read from the report.
 */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { SiegeOrder, SiegeRound, SiegeSide, WorldBattleReport } from '../../snapshot.ts';
import { grouped } from '../../kit/markup.ts';
import { orders } from '../../ground/siege-orders.ts';
import {
  type Context,
  figure,
  glow,
  layer,
  mood,
  prepare,
  setLight,
  soft,
} from '../../../shared/drawing/stage/canvas.ts';
import { burst, dust, groundRing, plaque, say } from '../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture } from '../../../shared/drawing/stage/pictures.ts';
import { skills } from './tables.ts';

const [WIDTH, HEIGHT] = [640, 352];
/** The canvas has the same pixels on every screen, so that dense ones cost no more. */
const DENSITY = 1.5;
const CASTLE = '/city/hq.png';
const PICTURES = ['arenas', 'fighters', 'legends', 'paragon-side', CASTLE];
const FIRST_PARAGON = 18;
const SIDES = ['#5be0ff', '#ff8752'] as const;
const NAVY = '#101729';
/** Cell of `arenas` by the order that the ground favours. */
const GROUNDS: Partial<Record<SiegeOrder, number>> = { flank: 0, rush: 1, guard: 2 };
/** How far each order lets its troops run. */
const REACH: Record<SiegeOrder, number> = { guard: 37, rush: 92, flank: 74, balance: 65 };
const TROOPS = [
  [0, 8, 2, 0, 4],
  [1, 6, 7, 1, 5],
] as const;

type Hero = SiegeSide['heroes'][number];

interface StageFigure {
  /** Feet. */
  x: number;
  y: number;
  size: number;
  side: 0 | 1;
  cell: number;
  /** Height above the ground. */
  bob: number;
  /** The castle of a land without a garrison. */
  fort: boolean;
  hero: Hero | null;
  lean: number;
}

const ramp = (x: number, a: number, b: number): number => clamp((x - a) / (b - a), 0, 1);
const ease = (s: number): number => s * s * (3 - 2 * s);
const mix = (a: number, b: number, s: number): number => a + (b - a) * s;

/**
 * Resolves when all pictures that can be had are there; what is missing is not drawn. Called for each binding, since a game of
 * skill lets go of them and leaves its own light behind.
 */
export async function scenery(): Promise<void> {
  setLight({ tint: '#ffb86014', edge: '#ffeec4', strength: 0.65, slant: 0.8, flat: 0.18, shadow: 0.34 });
  await Promise.allSettled(PICTURES.map((name) => loadPictures([name])));
}

function ground(c: Context, terrain: SiegeOrder): void {
  const arenas = picture('arenas');
  const cell = GROUNDS[terrain] ?? 0;
  const backdrop = layer(`siege ${cell} ${!!arenas}`, WIDTH, HEIGHT, (q) => {
    q.fillStyle = '#5d6b80';
    q.fillRect(0, 0, WIDTH, HEIGHT);
    if (arenas) {
      const [w, h] = [arenas.width / 2, arenas.height / 3];
      // The sky is cut: what matters stands on the ground.
      const part = (w * HEIGHT) / WIDTH;
      const left = (cell % 2) * w;
      q.drawImage(arenas, left + 1, Math.floor(cell / 2) * h + 1, w - 2, part - 2, 0, 0, WIDTH, HEIGHT);
    }
    mood(q, WIDTH, HEIGHT, { from: '#ffe0a0', alpha: 0.5, dark: 0.45, frame: '#1c1a48' });
    const shade = q.createLinearGradient(0, 0, 0, HEIGHT);
    shade.addColorStop(0, '#0c1b4088');
    shade.addColorStop(0.32, '#0c1b4000');
    shade.addColorStop(0.8, '#0c1b4000');
    shade.addColorStop(1, '#0c1b4066');
    q.fillStyle = shade;
    q.fillRect(0, 0, WIDTH, HEIGHT);
  });
  c.drawImage(backdrop, 0, 0, WIDTH, HEIGHT);
}

/** The hero whose power did most in a round. */
function leadOf(units: SiegeRound['attack'], sides: SiegeSide[]): Hero | null {
  let best = -1;
  let lead: Hero | null = null;
  units.forEach(({ skill }, i) => {
    if (!skill || skill.points <= best) return;
    best = skill.points;
    lead = sides[i]?.heroes[skill.slot] ?? null;
  });
  return lead;
}

/** The order that most of a side's power follows. */
export function mainOrder(units: SiegeRound['attack']): SiegeOrder | null {
  const power = new Map<SiegeOrder, number>();
  for (const unit of units) power.set(unit.order, (power.get(unit.order) ?? 0) + unit.power);
  return [...power].sort((a, b) => b[1] - a[1])[0]?.[0] ?? null;
}

function banner(c: Context, x: number, y: number, side: 0 | 1, t: number): void {
  const sign = side ? -1 : 1;
  const wave = 4 * Math.sin(6 * t);
  c.save();
  c.translate(x, y);
  c.scale(sign, 1);
  c.fillStyle = NAVY;
  c.fillRect(-3, -96, 6, 96);
  c.fillStyle = '#f4ead2';
  c.fillRect(-1.4, -96, 2.4, 94);
  c.beginPath();
  c.arc(0, -100, 5, 0, 7);
  c.fillStyle = '#ffc533';
  c.fill();
  c.beginPath();
  for (const [px, py] of [
    [1, -91],
    [48, -88 + wave],
    [35, -72],
    [47, -54 + wave],
    [1, -59],
  ] as const)
    c.lineTo(px, py);
  c.closePath();
  c.lineJoin = 'round';
  c.lineWidth = 5;
  c.strokeStyle = NAVY;
  c.stroke();
  c.fillStyle = SIDES[side];
  c.fill();
  c.translate(20, -74);
  c.rotate(Math.PI / 4);
  c.fillStyle = '#fff';
  c.fillRect(-6, -6, 12, 12);
  c.restore();
}

function draw(c: Context, f: StageFigure): void {
  const { x, y, size, side, hero, fort } = f;
  if (fort) {
    soft(c, x, y, 0.5 * size, 0.13 * size, NAVY, 0.6);
    const castle = picture(CASTLE);
    if (castle) c.drawImage(castle, x - 0.53 * size, y - 0.93 * size, 1.06 * size, size);
    return;
  }
  if (hero) glow(c, x, y, 0.4 * size, SIDES[side], 0.4, 0.3);
  groundRing(c, x, y, (hero ? 0.32 : 0.2) * size, (hero ? 0.085 : 0.055) * size, SIDES[side], { width: hero ? 3 : 2 });
  const pose = { flip: side === 1, tilt: side ? -f.lean : f.lean, lift: f.bob };
  if (!hero) figure(c, 'fighters', f.cell, x, y, size, pose);
  else if (hero.portrait < FIRST_PARAGON) figure(c, 'legends', hero.portrait, x, y, size, pose);
  else figure(c, 'paragon-side', hero.portrait - FIRST_PARAGON, x, y, size, pose);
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
  glow(c, xs, ys, 52, color, 0.8);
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
      glow(c, x, y, 35 - 2 * j, color, 0.5);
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
  if (a) plaque(c, a.name, 158, 60, 14.5, '#14648c');
  if (d) plaque(c, d.name, 482, 60, 14.5, '#a8441c');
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
      c.lineTo(320 + px * x, 60 + py);
    c.closePath();
    c.lineJoin = 'round';
    c.lineWidth = 5;
    c.strokeStyle = NAVY;
    c.stroke();
    c.fillStyle = '#ffc533';
    c.fill();
    say(c, 'bat', 320, 88, 15, '#ffe27a');
  }
  c.restore();
}

/**
 * Paints a moment: round 0 is the start; `phase` runs from 0 to 1 in a round; `settled` asks for its last still, and `result`
 * is what stands over the last one.
 */
export function paint(
  canvas: HTMLCanvasElement,
  report: WorldBattleReport,
  round: number,
  phase: number,
  settled: boolean,
  result: string,
): void {
  prepare(DENSITY);
  const [w, h] = [WIDTH * DENSITY, HEIGHT * DENSITY];
  if (canvas.width !== w) canvas.width = w;
  if (canvas.height !== h) canvas.height = h;
  const c = canvas.getContext('2d')!;
  c.setTransform(DENSITY, 0, 0, DENSITY, 0, 0);
  const r = report.rounds[Math.max(1, round) - 1]!;
  const t = round ? phase : 0;
  ground(c, r.terrain);

  const push = ease(ramp(t, 0, 0.47)) * (1 - 0.85 * ease(ramp(t, 0.68, 1)));
  const final = round === 3 && settled;
  const lists = [r.attack, r.defense] as const;
  const leads = [leadOf(r.attack, report.attack), leadOf(r.defense, report.guards)] as const;
  const loser = report.won ? 1 : 0;
  const figures: StageFigure[] = [];
  const focus: StageFigure[] = [];

  for (const side of [0, 1] as const) {
    const list = lists[side];
    const sign = side ? -1 : 1;
    const fort = !list.length;
    const count = fort
      ? 1
      : clamp(
          list.reduce((sum, unit) => sum + unit.count, 0),
          1,
          5,
        );
    banner(c, side ? 590 : 50, 175, side, settled ? 0 : t);
    for (let i = 0; i < count; i++) {
      const order = list.length ? list[i % list.length]!.order : r.terrain;
      const front = i === Math.min(2, count - 1);
      const hero = front && !fort ? leads[side] : null;
      const stride = round === 0 ? 0 : final ? 0.15 : settled ? 0.57 : push;
      const run = fort ? 0 : stride * (hero ? 0.74 : 1) * REACH[order];
      const base = fort ? 132 : front ? 204 : [65, 141, 204, 84, 140][i]!;
      const retreat = round === 3 && side === loser && !fort ? ease(ramp(t, 0.76, 1)) * 32 : 0;
      const recoil = round && !settled ? 18 * ramp(t, 0.48, 0.53) * (1 - ramp(t, 0.53, 0.66)) : 0;
      const f: StageFigure = {
        side,
        fort,
        hero,
        x: (side ? WIDTH : 0) + sign * (base + run - retreat - recoil),
        y: fort ? 304 : (front ? 294 : 194 + 30 * i) + (order === 'flank' ? 34 * Math.sin(2 * i) * stride : 0),
        size: fort ? 193 : hero ? 176 : front ? 150 : 104 + 6 * i,
        cell: TROOPS[side][i]!,
        bob: settled || fort ? 0 : Math.abs(Math.sin(29 * t + i)) * 9 * push,
        lean: fort ? 0 : 0.08 * stride,
      };
      if (!fort && stride > 0.15 && !settled) dust(c, f.x - sign * 20, f.y, 60, { dir: -sign, t });
      if (!fort && stride > 0.15 && order === 'guard') {
        c.beginPath();
        c.ellipse(f.x + sign * 8, f.y - 0.36 * f.size, 0.34 * f.size, 0.44 * f.size, 0, 0, 7);
        c.fillStyle = `${SIDES[side]}1c`;
        c.fill();
        c.lineWidth = 3;
        c.strokeStyle = `${SIDES[side]}a0`;
        c.stroke();
      }
      figures.push(f);
      if (front || fort) focus[side] = f;
    }
  }
  for (const f of figures.toSorted((a, b) => a.y - b.y)) draw(c, f);

  const hit = round > 0 && (settled || t >= 0.48);
  if (round && !final && !leads[0] && !leads[1]) {
    const strength = settled ? 0.35 : t >= 0.44 ? ramp(t, 0.44, 0.74) : -1;
    burst(c, 320, 222, 46, strength, '#ffb43a', round);
  }
  for (const side of [0, 1] as const) {
    const lead = leads[side];
    const x = side ? 482 : 158;
    if (lead && round && !final) power(c, focus[side]!, focus[1 - side]!, lead.skill, settled ? 0.52 : t);
    const skill = lead && Object.hasOwn(skills, lead.skill) ? skills[lead.skill] : undefined;
    const title = lead
      ? lead.name + (round && skill ? ` · ${skill.name}` : '')
      : side && !lists[1].length
        ? 'Fortifications'
        : 'Détachement';
    say(c, title, x, 37, 24, round && skill ? skill.color : SIDES[side], { most: 295 });
    if (!hit) continue;
    const rise = settled ? 0 : ramp(t, 0.48, 0.8);
    const value = report.endurance
      ? `−${grouped(r.dealt[1 - side]!)}`
      : `+${grouped(lists[side].reduce((sum, unit) => sum + unit.bonus, 0))}`;
    say(c, value, x, settled ? 118 : mix(138, 112, rise), 42, '#ffe27a', {
      scale: settled ? 1 : mix(0.7, 1, ramp(t, 0.48, 0.54)),
    });
  }
  if (round && !final) verdict(c, r, settled ? 1 : t);
  if (final) plaque(c, result, 320, 78, 22, '#ffc533', '#221a05');
}

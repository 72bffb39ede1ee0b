/** The orders in force, as a siege shows them: rings under those who follow, a sign before their leader, a label. */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { lay, still } from '../../../../shared/drawing/stage/canvas.ts';
import { bar, groundRing, say } from '../../../../shared/drawing/stage/marks.ts';
import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import { activeOrders, type Directive } from '../../battles/tactics/rules.ts';
import { DURATION, ORDERS, type TacticalOrder } from '../../battles/tactics/tables.ts';
import { lang } from '../kit/text.ts';
import { bolt, CYAN, JAM, ORANGE } from './effects.ts';
import { type Camps, SIDES, type SiegeFigure, type Space } from './formation.ts';

/**
 * The type demands a colour for every order, so a new order does not compile until it has one
 * here.
 */
const COLORS: Record<TacticalOrder, string> = { press: ORANGE, hold: CYAN, jam: JAM };
const TAU = 2 * Math.PI;

/** Two arrows that run ahead of whoever pushes forward. */
function chevrons(c: Context, { x, y, dir, size }: SiegeFigure, age: number): void {
  const arrow = still(`siege push ${dir}`, 16, 20, (q) => {
    q.beginPath();
    q.moveTo(-3 * dir, -6);
    q.lineTo(3 * dir, 0);
    q.lineTo(-3 * dir, 6);
    q.lineCap = q.lineJoin = 'round';
    // The wide dark stroke comes first and the narrower orange one over it, which leaves a dark
    // rim of 1.3 on both sides.
    for (const [color, width] of [
      ['#5a2405', 6],
      [ORANGE, 3.4],
    ] as const) {
      q.strokeStyle = color;
      q.lineWidth = width;
      q.stroke();
    }
  });
  const r = 0.36 * size;
  const before = c.globalAlpha;
  for (const j of [0, 1]) {
    // The two arrows are half a round apart and run 1.5 rounds a second. At an age of 0.5 they
    // stand at 0.75 and 0.25 of their way; since each fades as it advances, its jump back to the
    // start begins from nothing.
    const phase = (1.5 * age + 0.5 * j) % 1;
    c.globalAlpha = before * (1 - phase);
    lay(c, arrow, x + dir * r * (0.4 + 1.55 * phase), y);
  }
  c.globalAlpha = before;
}

/** A curved shield towards the enemy, with lights that slide along it. */
function cover(c: Context, x: number, y: number, dir: number, s: number, age: number): void {
  const reach = 0.63 * s;
  // Here `k` runs from −1 at the top to 1 at the bottom. The middle bulges 0.2 s towards the
  // enemy, and both ends fall back to `x`.
  const edge = (k: number): [number, number] => [x + dir * 0.2 * s * Math.cos((k * Math.PI) / 2), y + k * reach];
  c.beginPath();
  // On a fresh path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (let k = -10; k <= 10; k++) c.lineTo(...edge(k / 10));
  const before = c.globalAlpha;
  for (const [color, width, alpha] of [
    [CYAN, 0.16 * s, 0.3],
    [CYAN, 0.06 * s, 0.9],
    ['#fff', 0.02 * s, 1],
  ] as const) {
    c.globalAlpha = before * alpha;
    c.strokeStyle = color;
    c.lineWidth = width;
    c.stroke();
  }
  c.globalAlpha = before;
  c.fillStyle = '#fff';
  for (let i = 0; i < 10; i++) {
    // Spreads ten lights evenly and maps 0 to 1 onto −1 to 1: light 5 starts at 0.5, which is the
    // middle of the shield. One run from top to bottom takes about 3.3 seconds.
    const [mx, my] = edge(2 * ((i / 10 + 0.3 * age) % 1) - 1);
    c.fillRect(mx - 1.2, my - 1.2, 2.4, 2.4);
  }
}

/** Rings that open, and a short flash of lightning. */
function disturbance(c: Context, x: number, y: number, dir: number, s: number, age: number): void {
  const before = c.globalAlpha;
  c.strokeStyle = JAM;
  c.lineWidth = 2.4;
  for (let j = 0; j < 3; j++) {
    // Three rings, a third of a round apart; each is invisible by the time it reaches its full
    // width and starts anew.
    const phase = (0.86 * age + j / 3) % 1;
    c.globalAlpha = before * (1 - phase);
    c.beginPath();
    c.ellipse(x, y, 0.8 * s * phase, 0.45 * s * phase, 0, 0, TAU);
    c.stroke();
  }
  c.globalAlpha = before;
  // The seed changes 28 times a second and depends on age alone, so the same moment shows the same
  // lightning.
  bolt(c, { x: x - dir * 0.32 * s, y }, { x, y: y - 0.29 * s }, JAM, 0.48 * s, Math.floor(28 * age));
}

/**
 * An order fades over its last third of a second: with 0.1 seconds left its alpha is 0.3.
 */
const fade = (age: number): number => clamp(3 * (DURATION - age), 0, 1);

/** Rings and arrows lie on the ground, under everybody's feet. */
export function commandGround(c: Context, combat: SiegeCombat, camps: Camps, t: number): void {
  for (const { id, side, order, t: start } of activeOrders(combat, t)) {
    if (!order) continue;
    c.save();
    c.globalAlpha = fade(t - start);
    for (const actor of camps[side]) {
      // Only living figures of the commander who gave the order are marked, not the whole camp.
      if (actor.member.id !== id || actor.life <= 0) continue;
      const r = 0.36 * actor.size;
      groundRing(c, actor.x, actor.y, r, 0.27 * r, COLORS[order], { width: 1.6, fill: 0.08 });
      if (order === 'press') chevrons(c, actor, t - start);
    }
    c.restore();
  }
}

function follow(c: Context, { id, order, t }: Directive, camp: SiegeFigure[], now: number, s: number): void {
  const actors = camp.filter(({ member, life }) => member.id === id && life > 0);
  // The sign belongs to the first living figure with a hero, or else to the first one alive. It
  // passes on when that figure falls, and disappears with the last. Pressing forward has no sign
  // here, as its arrows lie on the ground.
  const lead = actors.find(({ hero }) => hero) ?? actors[0];
  if (!order || !lead) return;
  const age = now - t;
  c.save();
  c.globalAlpha = fade(age);
  const x = lead.x + lead.dir * 0.31 * s;
  const y = lead.y - 0.39 * s;
  if (order === 'hold') cover(c, x, y, lead.dir, s, age);
  if (order === 'jam') disturbance(c, x, y, lead.dir, s, age);
  c.restore();
}

/** What a camp has been told, and how long it lasts. */
function labels(c: Context, orders: Directive[], side: SiegeSide, now: number, { w, h, s }: Space): void {
  // One row for each kind of order, however many commanders gave it. `order!` holds because
  // `commandArt` has dropped entries without an order.
  const kinds = [...new Set(orders.map(({ order }) => order!))];
  const size = Math.round(clamp(0.14 * s, 10, 18));
  const x = w * (side === 'attack' ? 0.17 : 0.83);
  kinds.forEach((kind, i) => {
    const same = orders.filter(({ order }) => order === kind);
    const text = ORDERS[kind][lang()] + (same.length > 1 ? ` ×${same.length}` : '');
    // Rows are 2.15 sizes apart and plates 2 sizes high: at size 14 that is 30.1 against 28, so
    // they never touch.
    const y = 0.307 * h + i * 2.15 * size;
    const plate = still(`siege order ${Math.round(0.3 * w)} ${size} ${kind}`, 0.3 * w + 4, 2 * size + 4, (q) => {
      q.beginPath();
      q.roundRect(-0.15 * w, -size, 0.3 * w, 2 * size, 0.45 * size);
      q.fillStyle = '#0c1b40d8';
      q.fill();
      q.strokeStyle = COLORS[kind];
      q.lineWidth = 1.2;
      q.stroke();
    });
    lay(c, plate, x, y);
    say(c, text, x, y + 0.16 * size, size, COLORS[kind], { most: 0.27 * w, line: 0.18 });
    // The time left is that of the last entry of this kind in the list; there is at least one,
    // since the kind was taken from these same orders.
    const left = 1 - (now - same.at(-1)!.t) / DURATION;
    bar(c, x, y + 0.62 * size, 0.26 * w, 2, left, COLORS[kind]);
  });
}

/**
 * Within a camp the signs come before the labels, so that a label stays readable where they
 * overlap.
 */
export function commandArt(c: Context, combat: SiegeCombat, camps: Camps, t: number, size: Space): void {
  const orders = activeOrders(combat, t).filter(({ order }) => order);
  for (const side of SIDES) {
    const own = orders.filter((order) => order.side === side);
    for (const order of own) follow(c, order, camps[side], t, size.s);
    labels(c, own, side, t, size);
  }
}

/** What every event of a siege looks like: blows, powers, help, and the number that it was worth. */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { gleam, lay, still, thing } from '../../../../shared/drawing/stage/canvas.ts';
import { burst, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import type { CombatEvent } from '../../battles/siege/rules.ts';
import { POWERS } from '../../battles/powers/tables.ts';
import { opposite } from '../../battles/tactics/rules.ts';
import { stageCell } from '../../missions/journeys/tints.ts';
import { own } from '../kit/lookups.ts';
import { n } from '../kit/text.ts';
import {
  type Act,
  type Camps,
  card,
  CHARGERS,
  ease,
  mix,
  noise,
  RECENT,
  type SiegeFigure,
  type Space,
} from './formation.ts';

/**
 * `dome` appends two hex digits of alpha to this colour, so it has to stay in the six-digit form.
 */
export const CYAN = '#61eaff';
export const ORANGE = '#ff9f4a';
const MINT = '#69ffc3';
const VIOLET = '#d69cff';
export const JAM = '#df9cff';
export const GOLD = '#ffe082';
export const WARM = '#fff8dd';

/**
 * Being a key here also makes a kind count as help: `effect` draws a benefit instead of a blow,
 * and `numbers` gives it a plus. A kind added for its colour alone would change both.
 */
const SUPPORT: Partial<Record<CombatEvent['kind'], string>> = { heal: MINT, shield: CYAN, arrival: GOLD };
/**
 * A hero listed here also gets lightning for a special attack, because `shot` draws a bolt for any
 * burst whose colour is not ORANGE, unless the hero is a charger.
 */
const STRIKES: Record<string, string> = { volt: CYAN, echo: CYAN, sky: CYAN, luna: VIOLET, nyx: VIOLET };

/**
 * Help keeps the colour of its kind whoever gives it; the hero's own colour counts only for blows,
 * and orange is left for the rest.
 */
export const tint = ({ kind, hero }: CombatEvent): string => SUPPORT[kind] ?? own(STRIKES, hero) ?? ORANGE;

const TAU = 2 * Math.PI;
const unit = (x: number): number => clamp(x, 0, 1);

interface Point {
  x: number;
  y: number;
}

/**
 * Anchor points on a figure, measured in its size from where it stands. `dir` puts the hand on the
 * side it faces, and `bounce` lifts the point along with the body.
 */
const hand = ({ x, y, dir, size, bounce }: SiegeFigure): Point => ({
  x: x + 0.24 * dir * size,
  y: y - 0.46 * size - bounce,
});
const chest = ({ x, y, size, bounce }: SiegeFigure): Point => ({ x, y: y - 0.43 * size - bounce });
const head = ({ x, y, size, bounce }: SiegeFigure): Point => ({ x, y: y - 0.55 * size - bounce });

/** Strokes one path several times, from its wide glow to its white core. */
function strokes(c: Context, alpha: number, ...lines: [color: string, width: number, alpha?: number][]): void {
  // The caller must have laid the path already; stroking does not use it up. Alphas multiply with
  // the one found on the canvas, which is put back afterwards, so an outer fade still applies.
  const before = c.globalAlpha;
  for (const [color, width, part = 1] of lines) {
    c.globalAlpha = before * alpha * part;
    c.strokeStyle = color;
    c.lineWidth = width;
    c.stroke();
  }
  c.globalAlpha = before;
}

/** Seconds of a spark. */
const SPARK = 0.64;

/** A blow: light, a ring that opens, a star and its splinters. */
function spark(c: Context, x: number, y: number, r: number, age: number, seed: number, color: string): void {
  // Outside its time a spark draws nothing, so callers may pass an age that is too early or too
  // late. Halfway, at 0.32 seconds, its alpha is down to 0.25.
  const f = age / SPARK;
  if (f < 0 || f >= 1) return;
  const alpha = (1 - f) ** 2;
  gleam(c, x, y, r * (0.72 + f), color, 0.5 * alpha);
  c.beginPath();
  c.arc(x, y, r * (0.09 + 0.66 * ease(f)), 0, TAU);
  strokes(c, alpha, ['#fff', Math.max(1, 0.03 * r)]);
  burst(c, x, y, 0.3 * r, f, color, 1 + (Math.abs(seed) % 3));
}

/** Lightning between two points; it jumps with its seed. */
export function bolt(c: Context, from: Point, to: Point, color: string, r: number, seed: number, alpha = 1): void {
  c.beginPath();
  c.moveTo(from.x, from.y);
  // Twelve inner points move up or down while both ends stay fixed. The shift is at most 0.175 r:
  // with r at 100, up to 17.5 either way. Equal seeds give an equal bolt.
  for (let i = 1; i < 13; i++) {
    const jitter = (noise(seed + i) - 0.5) * 0.35 * r;
    c.lineTo(mix(from.x, to.x, i / 13), mix(from.y, to.y, i / 13) + jitter);
  }
  c.lineTo(to.x, to.y);
  strokes(c, alpha, [color, 0.17 * r, 0.35], [color, 0.075 * r], ['#fff', 0.022 * r]);
}

const MOTES = 10;

/** A transparent dome with a light from the left. */
function dome(c: Context, x: number, y: number, r: number, alpha: number): void {
  const size = 64;
  // One picture of radius 64 serves every dome and is scaled when drawn, because the radius grows
  // with age. For r = 96 the factor is 1.5, margin included.
  const glass = still('siege dome', 2 * size + 8, 2 * size + 8, (q) => {
    const g = q.createRadialGradient(-size * 0.3, -size * 0.4, size * 0.1, 0, 0, size);
    g.addColorStop(0, `${CYAN}10`);
    g.addColorStop(0.72, `${CYAN}30`);
    g.addColorStop(1, `${CYAN}b0`);
    q.fillStyle = g;
    q.beginPath();
    q.arc(0, 0, size, 0, TAU);
    q.fill();
    q.strokeStyle = '#eaffff';
    q.lineWidth = 2;
    q.stroke();
    q.lineWidth = 3.4;
    q.lineCap = 'round';
    q.beginPath();
    q.arc(0, 0, 0.91 * size, -2.9, -1.6);
    q.stroke();
  });
  const k = r / size;
  const before = c.globalAlpha;
  c.globalAlpha = before * alpha;
  c.drawImage(glass.picture, x - (glass.w * k) / 2, y - (glass.h * k) / 2, glass.w * k, glass.h * k);
  c.globalAlpha = before;
}

const mote = (heal: boolean) =>
  still(`siege mote ${heal}`, 14, 14, (q) => {
    q.fillStyle = '#fff';
    if (!heal) {
      q.beginPath();
      q.arc(0, 0, 2.6, 0, TAU);
      q.fill();
      return;
    }
    // The dark cross is larger by 1 on every side, so it remains as a rim around the light one.
    q.fillStyle = '#0b6b48';
    q.fillRect(-6, -2.6, 12, 5.2);
    q.fillRect(-2.6, -6, 5.2, 12);
    q.fillStyle = '#caffe9';
    q.fillRect(-5, -1.6, 10, 3.2);
    q.fillRect(-1.6, -5, 3.2, 10);
  });

/** Help for the own camp: a dome, or a ring on the ground, and motes that rise. */
function benefit(c: Context, x: number, y: number, s: number, age: number, kind: CombatEvent['kind']): void {
  const f = age / RECENT;
  if (f < 0 || f >= 1) return;
  const color = SUPPORT[kind] ?? GOLD;
  const alpha = 1 - f * f;
  // The radius grows from 0.16 s to 0.72 s during the first third of the time, then holds while
  // everything fades.
  const r = s * (0.16 + 0.56 * ease(3 * f));
  gleam(c, x, y, 0.92 * s, color, 0.42 * alpha);
  if (kind === 'shield') dome(c, x, y, r, alpha);
  else {
    c.beginPath();
    c.ellipse(x, y + 0.31 * s, r, 0.24 * r, 0, 0, TAU);
    strokes(c, alpha, ['#101729', 5, 0.5], [color, 2.6]);
  }
  const piece = mote(kind === 'heal');
  const before = c.globalAlpha;
  for (let j = 0; j < MOTES; j++) {
    // Each mote starts at its own height and wraps round to the bottom. The sine makes it
    // invisible at both ends of its way, which hides the jump. A second noise value, `j + 31`,
    // sets its place across, so height and side are unrelated.
    const k = (f + noise(j)) % 1;
    c.globalAlpha = before * alpha * Math.sin(Math.PI * k);
    lay(c, piece, x + (noise(j + 31) - 0.5) * s, y + s * (0.58 - 1.45 * k));
  }
  c.globalAlpha = before;
}

// One event.

/** What leaves the hand and reaches the target; gone after a quarter of a second. */
function shot(c: Context, { event, age, target, seed }: Act, from: Point, to: Point, r: number, color: string): void {
  // Full for the first 0.07 seconds and gone at 0.233, just before `effect` stops calling this at
  // 0.24.
  const alpha = unit(1.4 - 6 * age);
  gleam(c, from.x, from.y, 0.39 * r, color, alpha);
  gleam(c, from.x, from.y, 0.13 * r, '#ffffff', alpha);
  // Chargers strike at close quarters: a turning arc around the target takes the place of anything
  // that flies.
  if (event.hero && CHARGERS.has(event.hero)) {
    c.beginPath();
    const start = 4 * age + (target.dir > 0 ? 0 : Math.PI);
    c.arc(to.x, to.y, 0.37 * r, start, start + 1.42 * Math.PI);
    strokes(c, alpha, [GOLD, 0.064 * r], ['#fff', 0.022 * r]);
  } else if (event.kind === 'burst' && color !== ORANGE)
    bolt(c, from, to, color, r, seed + Math.floor(28 * age), alpha);
  else {
    c.beginPath();
    c.moveTo(from.x, from.y);
    c.lineTo(to.x, to.y);
    strokes(c, alpha, [color, 0.11 * r, 0.3], [color, 0.047 * r], ['#fff', 0.017 * r]);
  }
}

/** A special attack goes on for a moment: three more blows around the target. */
function afterBlows(c: Context, { event, age, target, seed }: Act, to: Point, s: number, h: number): void {
  const color = tint(event);
  const charge = !!event.hero && CHARGERS.has(event.hero);
  for (let j = 1; j <= 3; j++) {
    // The blows start 0.085 seconds apart. At an age of 0.2 the first is 0.115 old, the second
    // 0.03, and the third has yet to come.
    const f = age - 0.085 * j;
    if (f < 0 || f > 0.62) continue;
    // The sine alternates the sides: about 0.33 s to the left, 0.48 s to the right, 0.37 s to the
    // left, each blow higher than the one before.
    const x = to.x + 0.48 * s * Math.sin(3.9 * j);
    const y = to.y + s * (0.21 - 0.12 * j);
    if (charge) {
      c.beginPath();
      c.ellipse(to.x, to.y + 0.3 * s, s * (0.1 + 1.6 * f), s * (0.06 + 0.4 * f), 0, 0, TAU);
      strokes(c, (1 - f / 0.62) ** 2, [GOLD, 0.03 * s]);
    } else if (f < 0.16) {
      c.beginPath();
      // The stroke comes from above the upper edge of the picture, slanting in from behind the
      // target.
      c.moveTo(x - 0.18 * h * target.dir, -10);
      c.lineTo(x, y);
      strokes(c, 1 - f / 0.2, [color, 0.18 * s, 0.3], [color, 0.065 * s], ['#fff', 0.021 * s]);
    }
    spark(c, x, y, 0.65 * s, f, seed + j, color);
  }
}

/** Seconds of a number. */
const NUMBER = 0.91;

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/**
 * Boxes that merely touch do not meet.
 */
const meet = (a: Box, b: Box): boolean => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/**
 * What everything was worth. Numbers rise as far as the card that names the deed; the newest keeps its place, and older
 * ones make room above it.
 */
export function numbers(c: Context, acts: readonly Act[], space: Space): void {
  const { w, s } = space;
  const { top, size: tall } = card(space);
  const taken: Box[] = [];
  // The newest goes first and takes its place freely; the older ones then avoid what is taken.
  // This relies on `acts` running from old to new.
  for (const { event, age, target } of acts.toReversed()) {
    const { kind, amount } = event;
    // An event worth nothing shows no number.
    if (!amount || age > NUMBER) continue;
    const support = kind in SUPPORT;
    const big = kind === 'burst';
    const size = Math.round(clamp((big ? 0.31 : 0.23) * s * 1.15, 15, 42));
    // The sign comes from the meaning, not from the amount: a blow of 9 reads −9, healing of 9
    // reads +9, and an arrival of −5, which is a withdrawal, reads −5.
    const text = `${support && amount > 0 ? '+' : '−'}${n(Math.round(Math.abs(amount)))}`;
    // Its figures, their outline, and what it swells by when it appears.
    const half = (0.31 * text.length + 0.2) * size;
    const at = chest(target);
    // Nothing of it leaves the picture.
    const x = clamp(at.x, half, Math.max(half, w - half));
    // Rises from 0.31 s to 0.92 s above the chest, but stops below the card of the deed.
    let y = Math.max(top + tall + 0.6 * size, at.y - mix(0.31, 0.92, ease(age)) * s);
    const box = (): Box => ({ left: x - half, right: x + half, top: y - 0.5 * size, bottom: y + 0.5 * size });
    // Each collision lifts the number until its lower edge is just above the other box, then all
    // boxes are tested again. As `y` gets smaller every time, the loop comes to an end. At size
    // 26, a box with its top at 200 sends the middle to 186.48 and the lower edge to 199.48.
    for (let other; (other = taken.find((one) => meet(one, box())));) y = other.top - 0.52 * size;
    taken.push(box());
    const color = support ? tint(event) : big ? '#ffe27a' : WARM;
    // The number swells from 0.7 to 1.1 in 0.07 seconds and settles at 1 by 0.12; its last quarter
    // of a second fades.
    say(c, text, x, y + 0.3 * size, size, color, {
      alpha: unit(4 * (NUMBER - age)),
      scale: 0.7 + 0.4 * unit(age / 0.07) - 0.1 * unit((age - 0.07) / 0.05),
      turn: big ? -0.05 : 0,
    });
  }
}

/** The sign of a power that its hero has mastered. */
function crest(c: Context, { event, age, source }: Act, at: Point, s: number): void {
  // Past this check the event has a hero with an entry in POWERS, which `event.hero!` below
  // depends on.
  if (event.rank !== 2 || age >= 0.95 || !own(POWERS, event.hero)) return;
  const alpha = unit(1.6 - 1.7 * age);
  const y = at.y - 0.59 * source.size;
  gleam(c, at.x, y, 0.38 * s, GOLD, 0.7 * alpha);
  thing(c, 'crests', stageCell(event.hero!), at.x, y, 0.48 * s, { alpha });
}

/** The whole effect of an event. */
export function effect(c: Context, act: Act, { s, h }: Space): void {
  const { event, age, source, target, seed } = act;
  const from = hand(source);
  const to = chest(target);
  // Only a special attack has the full reach; an ordinary blow gets 0.58 of it.
  const r = event.kind === 'burst' ? s : 0.58 * s;
  crest(c, act, from, s);
  // Troops help each other often, and with less.
  if (event.kind in SUPPORT) benefit(c, to.x, to.y, event.hero ? s : 0.55 * s, age, event.kind);
  else {
    const color = tint(event);
    if (age < 0.24) shot(c, act, from, to, r, color);
    spark(c, to.x, to.y, r, age, seed, color);
    if (event.kind === 'burst') afterBlows(c, act, to, s, h);
  }
}

// Powers that belong together.

const ARC = 30;
/**
 * Seconds for which the arc or the sign of disruption remains.
 */
const LINK = 0.76;

/** The arc from an ally's hero to the one whose power he strengthened, and the sign on a power that was disrupted. */
export function linkedArt(c: Context, { event, age, source, seed }: Act, camps: Camps, s: number): void {
  const { link, relay, jam, side } = event;
  const partner = link ?? relay;
  const id = partner?.id ?? jam?.id;
  if (!id || age >= LINK) return;
  // A partner is sought in the caster's own camp, a disrupter in the opposite one.
  const allies = camps[partner ? side : opposite(side)].filter(({ member }) => member.id === id);
  // The partner's own hero if he is on stage, otherwise the first figure of that commander;
  // without any figure nothing is drawn, not even the ring.
  const ally = (partner && allies.find(({ hero }) => hero === partner.hero)) ?? allies[0];
  if (!ally) return;
  const f = unit(age / LINK);
  const alpha = 1 - f * f;
  const to = head(source);
  if (partner) {
    const from = head(ally);
    // A point on the arc, from 0 at the ally to 1 at the caster. The sine lifts the middle by 0.68
    // s and leaves both ends at the heads.
    const at = (k: number): Point => ({
      x: mix(from.x, to.x, k),
      y: mix(from.y, to.y, k) - 0.68 * s * Math.sin(Math.PI * k),
    });
    c.beginPath();
    for (let k = 0; k <= ARC; k++) {
      const { x, y } = at(k / ARC);
      c.lineTo(x, y);
    }
    strokes(c, alpha, [GOLD, 0.14 * s, 0.3], [GOLD, 0.045 * s], ['#fff', 0.014 * s]);
    for (let i = 0; i < 5; i++) {
      // Five lights, a fifth of the arc apart, travel 1.7 times its length before it has faded.
      const { x, y } = at((1.7 * f + 0.2 * i) % 1);
      gleam(c, x, y, 0.12 * s, GOLD, alpha);
    }
    c.beginPath();
    c.arc(to.x, to.y, s * (0.18 + f), 0, TAU);
    strokes(c, alpha, [GOLD, 0.03 * s]);
    spark(c, to.x, to.y, 0.94 * s, age, seed + 17, GOLD);
  }
  if (!jam) return;
  // Looked up anew, because with a partner `ally` is a figure of the caster's own camp.
  const enemy = camps[opposite(side)].find(({ member }) => member.id === jam.id);
  if (enemy) {
    const from = { x: enemy.x, y: enemy.y - 0.5 * enemy.size - enemy.bounce };
    bolt(c, from, to, JAM, s, seed + Math.floor(30 * age), alpha);
  }
  const r = s * (0.3 + 0.18 * f);
  c.beginPath();
  c.arc(to.x, to.y, r, 0, TAU);
  // `moveTo` opens a separate line, so nothing joins the ring to its slash. As 0.7 is close to the
  // cosine of 45 degrees, the slash ends just about on the ring.
  c.moveTo(to.x - 0.7 * r, to.y - 0.7 * r);
  c.lineTo(to.x + 0.7 * r, to.y + 0.7 * r);
  strokes(c, alpha, ['#2b1245', 0.1 * s, 0.8], [JAM, 0.055 * s]);
}

// The fire between the lines, which only keeps the scene alive.

const flat = (figures: SiegeFigure[], run: number): SiegeFigure[] =>
  figures.filter((one) => one.life > 0.25 && one.run < run);

export function crossfire(c: Context, camps: Camps, t: number, s: number): void {
  for (const side of ['attack', 'defense'] as const) {
    // Shooters must be nearly in place, while targets may still be running; either list can be
    // empty, and then that side does not fire.
    const shooters = flat(camps[side], 0.6);
    const targets = flat(camps[opposite(side)], 2);
    if (!shooters.length || !targets.length) continue;
    for (let i = 0; i < 4; i++) {
      // Four lanes per side, each with its own pace and offset so that shots do not fall together.
      // The whole part `k` counts the shots, and the rest is the flight: 3.2 times it passes 1
      // after about 0.31 of a round, then the lane is silent. For the attack in lane 0, t = 9.5
      // gives u = 9.12 and f = 0.384, in flight; t = 10 gives f = 1.92, nothing.
      const u = t * (0.96 + 0.08 * i) + 0.26 * i + (side === 'defense' ? 0.14 : 0);
      const k = Math.floor(u);
      const f = 3.2 * (u - k);
      if (f > 1) continue;
      // `k` stays the same during a shot, so it keeps its shooter and target as long as the lists
      // do not change, without anything being stored.
      const shooter = shooters[Math.floor(noise(k + 23 * i) * shooters.length)]!;
      const target = targets[Math.floor(noise(k + 59 * i + 9) * targets.length)]!;
      const x0 = shooter.x + 0.25 * shooter.dir * shooter.size;
      const y0 = shooter.y - 0.47 * shooter.size - shooter.bounce;
      const y1 = target.y - 0.36 * target.size - target.bounce;
      // The streak trails 0.14 of the way behind its tip, and waits at the muzzle until the tip is
      // that far.
      const tail = Math.max(0, f - 0.14);
      const [xa, ya] = [mix(x0, target.x, tail), mix(y0, y1, tail)];
      streak(c, xa, ya, mix(x0, target.x, f), mix(y0, y1, f), Math.max(1.4, 0.016 * s), GOLD);
      if (f < 0.28) gleam(c, x0, y0, 0.16 * s, '#ffffff', 0.8);
      if (f > 0.85) gleam(c, target.x, y1, 0.19 * s, ORANGE, 0.9);
    }
  }
}

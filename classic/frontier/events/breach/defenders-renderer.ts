/** Who stands on the wall, and what they shoot at. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { figure, gleam, lay, still } from '../../../../shared/drawing/stage/canvas.ts';
import { burst, dust, groundRing, plaque, streak } from '../../../../shared/drawing/stage/marks.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';
import { heroes } from '../../art/town/tables.ts';
import { t as say } from '../../phone/kit/text.ts';
import { posture } from './ending.ts';
import { CYAN, GOLD } from './field-renderer.ts';
import type { BreachDefender } from './records.ts';
import type { Shot } from './renderer.ts';
import { LANES } from './tables.ts';

/** A defender on his way from one lane to another. */
export interface Crossing {
  from: number;
  to: number;
  /** Frame time at which he left. */
  at: number;
}

const CROSSING = 0.33;

/** Figures that a lane shows at least, if the formations have them. */
const FIGURES = 5;

/** Places across the road, in the order of the figures. */
const ANCHORS: Record<number, readonly number[]> = { 1: [0], 2: [-0.16, 0.16] };
const ROW = [0, -0.28, 0.28, -0.145, 0.145, -0.38, 0.38, 0, 0.22];

/** Size and ground line of the first figure, of the next two, of two more, and of all others. */
const RANKS = [
  { size: 1.13, ground: 0.76 },
  { size: 0.93, ground: 0.54 },
  { size: 0.78, ground: 0.98 },
  { size: 0.69, ground: 0.36 },
];
const rankOf = (k: number) => RANKS[k === 0 ? 0 : k < 3 ? 1 : k < 5 ? 2 : 3]!;

/** Legends come first on the sheets, then the paragons. */
const LEGENDS = 18;

const cellOf = (hero: string): ['vanguard' | 'paragon-rear', number] | null => {
  const k = heroes.indexOf(hero);
  if (k < 0) return null;
  return k < LEGENDS ? ['vanguard', k] : ['paragon-rear', k - LEGENDS];
};

interface Figure {
  u: BreachDefender;
  hero: string;
  captain: boolean;
  x: number;
  y: number;
  size: number;
}

/** Everybody's captain, then companions until the lane looks manned. */
function lineup(units: BreachDefender[]): Pick<Figure, 'u' | 'hero' | 'captain'>[] {
  const most = Math.max(FIGURES, units.length);
  const figures = [];
  for (let k = 0; k < FIGURES; k++)
    for (const u of units) {
      const hero = u.heroes[k];
      if ((hero !== undefined || k === 0) && figures.length < most)
        figures.push({ u, hero: hero ?? '', captain: k === 0 });
    }
  return figures;
}

const smooth = (x: number): number => x * x * (3 - 2 * x);

/** Where a defender stands between two lanes, and whether he runs. */
function place({ memory, t, calm }: Shot, { id, lane }: BreachDefender): { lane: number; running: boolean } {
  let move = memory.crossings.get(id);
  const at = (m: Crossing): number => m.from + (m.to - m.from) * smooth(clamp((t - m.at) / CROSSING, 0, 1));
  if (!move) memory.crossings.set(id, (move = { from: lane, to: lane, at: t - CROSSING }));
  else if (move.to !== lane) memory.crossings.set(id, (move = { from: at(move), to: lane, at: t }));
  return { lane: calm ? lane : at(move), running: !calm && t - move.at < CROSSING };
}

/** Enemies near enough to where a shot fell to have been its target, as a share of the field's height. */
const NEAR = 0.12;

/** What was struck in a lane at this progress: an enemy as it is drawn now, else the spot. */
export function targetAt({ walkers, toX, toY, h }: Shot, lane: number, progress: number): { x: number; y: number } {
  const y = toY(progress);
  let best: { x: number; y: number } | undefined;
  let distance = NEAR * h;
  for (const walker of walkers) {
    const gap = Math.abs(walker.y - y);
    if (walker.e.lane !== lane || gap >= distance) continue;
    distance = gap;
    best = { x: walker.x, y: walker.y - 0.45 * walker.size };
  }
  return best ?? { x: toX(lane), y };
}

/** Seconds in which a shot reaches its target, its tail sets off, and all of it has faded. */
const FLIGHT = 0.12;
const TAIL = 0.075;
const FADED = 0.26;

function bolt(shot: Shot, { u, x, y, size }: Figure): void {
  const { c, now, scale, me } = shot;
  if (!u.arrived || !u.shot) return;
  const age = now - u.shot.at;
  if (age < 0 || age >= FADED) return;
  const target = targetAt(shot, u.shot.lane, u.shot.y);
  const hand = { x: x + size * 0.12, y: y - size * 0.72 };
  const head = clamp(age / FLIGHT, 0, 1);
  const tail = clamp((age - TAIL) / FLIGHT, 0, 0.85);
  const at = (part: number) => ({ x: hand.x + (target.x - hand.x) * part, y: hand.y + (target.y - hand.y) * part });
  const fade = 1 - clamp((age - 0.13) / 0.13, 0, 1);
  const color = u.id === me ? CYAN : (u.color ?? CYAN);
  const [from, to] = [at(tail), at(head)];
  streak(c, from.x, from.y, to.x, to.y, (u.id === me ? 5 : 3.2) * scale, color, fade);
  if (head < 1) gleam(c, hand.x, hand.y, 13 * scale, GOLD, 0.8);
  else burst(c, target.x, target.y, (u.id === me ? 10 : 7) * scale, (age - FLIGHT) / (FADED - FLIGHT), color);
}

const pointer = (color: string) =>
  still(`pointer ${color}`, 16, 14, (q) => {
    q.beginPath();
    q.moveTo(-5, -4);
    q.lineTo(5, -4);
    q.lineTo(0, 4);
    q.closePath();
    q.lineJoin = 'round';
    q.lineWidth = 3.5;
    q.strokeStyle = '#101729';
    q.stroke();
    q.fillStyle = color;
    q.fill();
  });

function stand(shot: Shot, { u, hero, captain, x, y, size }: Figure, running: boolean, k: number): void {
  const { c, t, now, calm, me } = shot;
  const { lift, lies } = posture(shot, u.lane, k);
  const own = u.id === me;
  const color = own ? CYAN : (u.color ?? CYAN);
  c.save();
  if (!u.arrived) c.globalAlpha = 0.48;
  if (captain) {
    if (own) gleam(c, x, y, size * 0.62, CYAN, 0.5, 0.4);
    groundRing(c, x, y + 1, size * 0.42, size * 0.14, color, { width: 2.6, fill: 0.3 });
  }
  if (running) dust(c, x, y, size * 0.8, { count: 4, dir: k % 2 ? 1 : -1, t });
  const idle = calm ? 0 : running ? Math.abs(Math.sin(16 * t + k)) * 0.12 : 0.014 * (1 + Math.sin(2.6 * t + 1.3 * k));
  const hop = idle + lift;
  const recoil = u.shot && now - u.shot.at >= 0 && now - u.shot.at < 0.12 ? 0.055 * size : 0;
  const cell = cellOf(hero);
  if (cell && picture(cell[0]))
    figure(c, ...cell, x, y + recoil, size, { lift: hop * size, tilt: 1.4 * lies * (k % 2 ? 1 : -1) });
  if (captain && !lies) lay(c, pointer(color), x, y - size * 1.12 - hop * size);
  c.restore();
}

/** The defenders of every lane, and their shots. */
export function defenders(shot: Shot): void {
  const { c, b, me, road, wall, deck, h, wide, toX, now, scale, lang } = shot;
  const band = deck - wall;
  for (let lane = 0; lane < LANES; lane++) {
    const here = b.units.filter((u) => u.lane === lane);
    if (!here.length) continue;
    here.sort((one, other) => Number(other.id === me) - Number(one.id === me));
    const list = lineup(here);
    const anchors = ANCHORS[list.length] ?? ROW;
    const room = Math.max(12, band * (wide ? 1.52 : 1.28));
    const most = Math.min(road * (list.length < 3 ? 0.49 : 0.385), room, 0.16 * h);
    const figures = list.map((one, k): Figure & { running: boolean; k: number } => {
      const { lane: at, running } = place(shot, one.u);
      const { size, ground } = rankOf(k);
      const x = toX(at, anchors[k % anchors.length]);
      return { ...one, x, y: wall + band * ground, size: most * size, running, k };
    });
    for (const one of figures) if (one.captain) bolt(shot, one);
    for (const one of figures.toSorted((a, z) => a.y - z.y)) stand(shot, one, one.running, one.k);

    const coming = here.find((u) => !u.arrived);
    if (!coming) continue;
    const text = `${say('En route', 'Incoming')} ${Math.max(0, Math.ceil(coming.eta - now))} s`;
    const fill = coming.id === me ? '#0f6c96' : '#7a5200';
    plaque(c, text, toX(lane), wall - 33 * scale, (lang === 'en' ? 11 : 12) * scale, fill);
  }
  const here = new Set(b.units.map(({ id }) => id));
  for (const id of shot.memory.crossings.keys()) if (!here.has(id)) shot.memory.crossings.delete(id);
}

/**
 * A siege as a picture: the walls, both camps and what they do to each other. It follows from combat and time alone.
 */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { FLAMES, GATES, tongue } from '../../../../shared/drawing/stage/blaze.ts';
import { figure, gleam, layer, mood, soft, thing } from '../../../../shared/drawing/stage/canvas.ts';
import { dust, groundRing } from '../../../../shared/drawing/stage/marks.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';
import { begin, isComing, type Scene } from '../../../../shared/drawing/stage/scenes.ts';
import { sideOf } from '../../events/league/renderer.ts';
import { heroes } from '../../art/town/tables.ts';
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import { BRANCHES } from '../../progression/veterans/tables.ts';
import { caption, ending } from './captions.ts';
import { commandArt, commandGround } from './command-art.ts';
import { crossfire, CYAN, effect, linkedArt, numbers, ORANGE } from './effects.ts';
import { moment, type Moment, noise, RECENT, SIDES, type SiegeFigure, space, type Space } from './formation.ts';
import { groundOf, picturesOn } from './pictures.ts';

/** Pixels of the surface at most; larger ones are drawn less finely. */
const MOST_PIXELS = 2_200_000;
const COLORS = { attack: CYAN, defense: ORANGE };
/** How much of a cell's height its figure fills. */
const BODY = 0.67;

// The place.

const LIGHT = { edge: '#fff0cc', strength: 0.62, slant: 0.75, flat: 0.19, shadow: 0.34 };
/** What falls on the figures of each place. */
const TINTS: Record<string, string> = {
  'siege-era-4': '#6a7cff1c',
  'siege-era-5': '#8a6cff24',
  caldera: '#ff7a4a1c',
  glacier: '#8ad0ff1e',
};

const scenes = new Map<string, Scene>();

function sceneOf(place: string): Scene {
  const known = scenes.get(place);
  if (known) return known;
  const scene: Scene = {
    name: `siege ${place}`,
    pictures: picturesOn(place),
    light: { ...LIGHT, tint: TINTS[place] ?? '#ffc87010' },
    mostPixels: MOST_PIXELS,
  };
  scenes.set(place, scene);
  return scene;
}

/** The pictures of a siege on this ground are still on their way. */
export const siegeIsComing = (place: string): boolean => isComing(sceneOf(place));

interface Frame {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Where the picture lies: tall surfaces lose its left part and keep the gate. */
function frameOf(image: ImageBitmap, { w, h }: Space): Frame {
  const width = Math.max(w, 1.17 * h);
  const height = Math.max(h, (w * image.height) / image.width);
  return { left: 0.76 * (w - width), top: 0.62 * (h - height), width, height };
}

function backdrop(place: string, size: Space): HTMLCanvasElement {
  const { w, h } = size;
  const image = picture(place);
  return layer(`siege ${place} ${!!image}`, w, h, (c) => {
    c.fillStyle = '#232c42';
    c.fillRect(0, 0, w, h);
    if (image) {
      const { left, top, width, height } = frameOf(image, size);
      c.drawImage(image, left, top, width, height);
      mood(c, w, h, { from: '#ffe0a0', x: 0.1, y: 0.1, alpha: 0.36, dark: 0.24, frame: '#1c1a48' });
    }
    const shade = c.createLinearGradient(0, 0, 0, h);
    shade.addColorStop(0, '#0c1b4058');
    shade.addColorStop(0.37, '#0c1b4004');
    shade.addColorStop(1, '#0c1b4050');
    c.fillStyle = shade;
    c.fillRect(0, 0, w, h);
  });
}

// Fire at the gate.

const SOURCES = [
  [-0.155, 0.055],
  [0.13, 0.071],
  [-0.043, -0.045],
] as const;
const PARTICLES = 14;
/** `t` in seconds moves the flames; the unit is the picture's height. */
function gateFire(c: Context, x: number, y: number, unit: number, t: number, damage: number, flash: number): void {
  if (flash) gleam(c, x, y, 0.19 * flash * unit, '#fff1d0', 0.9 * flash);
  SOURCES.forEach(([dx, dy], k) => {
    const fire = clamp(1.9 * (damage - 0.22 * k), 0, 1);
    if (!fire) return;
    gleam(c, x + dx * unit, y + dy * unit, 0.12 * fire * unit, '#ff6a2a', 0.75);
    const before = c.globalAlpha;
    for (let j = 0; j < PARTICLES; j++) {
      const q = 19 * k + j;
      const a = (t * (0.37 + 0.19 * noise(q)) + noise(q + 37)) % 1;
      const px = x + (dx + (0.065 * a + 0.045 * (noise(q + 3) - 0.5)) * fire) * unit;
      const py = y + (dy - 0.31 * a * fire) * unit;
      const r = (0.023 + 0.057 * a) * fire * unit;
      soft(c, px, py, r, r, '#2b2433', 0.48 * (1 - a), true);
      const flame = tongue(FLAMES[a < 0.23 ? 0 : a < 0.55 ? 1 : 2]);
      const width = 2 * 0.021 * (1 - a) * fire * unit;
      const height = 2 * 0.037 * (1 - a) * fire * unit;
      const fx = x + (dx + 0.045 * (noise(q + 3) - 0.5) * fire) * unit;
      const fy = y + (dy - 0.11 * a * fire) * unit;
      c.globalAlpha = before * (1 - a);
      c.drawImage(flame.picture, fx - width / 2, fy - height / 2, width, height);
      c.fillStyle = '#ffd27a';
      c.fillRect(px, py, 1.4, 1.4);
      c.globalAlpha = before;
    }
  });
}

const EMBERS = 32;

function embers(c: Context, { w, h }: Space, t: number): void {
  const before = c.globalAlpha;
  for (let i = 0; i < EMBERS; i++) {
    const a = (0.16 * t + noise(i)) % 1;
    const r = Math.max(0.65, 0.003 * h * noise(i + 13));
    c.globalAlpha = before * 0.76 * Math.sin(Math.PI * a);
    c.fillStyle = i % 3 ? '#ffe082' : ORANGE;
    c.fillRect(w * ((noise(i + 91) + 0.1 * a) % 1) - r, h * (0.57 - 0.52 * a) - r, 2 * r, 2 * r);
  }
  c.globalAlpha = before;
}

// Who fights.

const FIRST_MEDAL = 3;
/** Cell of the first of four nameless heroes among the fighters. */
const STAND_INS = 4;

/** The medal of a decorated troop, pinned to its side. */
function medal(c: Context, { member, x, y, bounce, size, dir }: SiegeFigure): void {
  const branch = member.branch ? BRANCHES.indexOf(member.branch) : -1;
  const level = member.unitPlan?.levels[branch] ?? 0;
  if (!level) return;
  const side = 0.42 * size;
  thing(c, 'distinctions', FIRST_MEDAL * branch + level - 1, x + dir * 0.3 * size, y - 0.17 * size - bounce, side);
}

/** Figures of nearly one size share one cut. */
const cutSize = (size: number): number => Math.max(6, 3 * Math.round(size / BODY / 3));

type Shape = ['fighters' | 'legends' | 'paragon-side', number];

/** A hero seen from the side; while the picture is on the way, one of the four nameless ones. */
function heroShape(hero: string): Shape {
  const place = heroes.indexOf(hero);
  const own = sideOf(hero);
  return place >= 0 && picture(own[0]) ? own : ['fighters', STAND_INS + (Math.max(0, place) % 4)];
}

function draw(c: Context, one: SiegeFigure, calm: boolean): void {
  if (one.life <= 0) return;
  const { x, y, size, dir, side, hero, run, step, action, shock, bounce, life, from } = one;
  const color = COLORS[side];
  const still = one.vehicle || one.drone;
  c.globalAlpha = life;
  if (hero) {
    groundRing(c, x, y, 0.42 * size, 0.13 * size, color);
    c.fillStyle = one.member.color;
    c.fillRect(x - 0.12 * size, y + 0.17 * size, 0.24 * size, 3);
    gleam(c, x, y - 0.29 * size, 0.67 * size, color, 0.16);
  } else soft(c, x, y, 0.26 * size, 0.07 * size, color, 0.75);
  if (run > 0.025 && !one.drone && !calm) dust(c, x, y, 0.7 * size, { dir: -dir, count: 4, t: 0.14 * step });
  const lean = (still ? 0 : 0.012 + 0.09 * run) * Math.sin(step) + 0.08 * action - 0.18 * shock;
  const shape: Shape = hero ? heroShape(hero) : ['fighters', one.type];
  const height = cutSize(size);
  if (from && !calm)
    for (const part of [0.35, 0.68]) {
      const [gx, gy] = [from.x + (x - from.x) * part, from.y + (y - from.y) * part];
      if (Math.abs(x - from.x) > 0.3 * size)
        figure(c, ...shape, gx, gy, height, { flip: dir < 0, shadow: 0, alpha: 0.3 * part });
    }
  figure(c, ...shape, x + dir * size * (0.08 * action - 0.13 * shock), y, height, {
    flip: dir < 0,
    tilt: dir * lean,
    lift: bounce,
    flash: shock > 0.05 ? 0.6 * shock : 0,
  });
  if (!hero) medal(c, one);
  c.globalAlpha = 1;
}

function scenery(c: Context, place: string, size: Space, { t, damage, flash }: Moment, calm: boolean): void {
  c.drawImage(backdrop(place, size), 0, 0, size.w, size.h);
  const image = picture(place);
  const gate = GATES[Number(place.slice('siege-era-'.length))];
  if (image && gate && place.startsWith('siege-era-')) {
    const { left, top, width, height } = frameOf(image, size);
    const [x, y] = [left + gate[0] * width, top + gate[1] * height];
    gateFire(c, x, y, height, calm ? 0 : t, damage, calm ? 0 : flash);
  }
  embers(c, size, t);
}

/** So long after its end the last blow has faded, and the picture stands still; seconds. */
const REST = 2 * RECENT;

/** Paints a moment of a siege, in seconds of its combat and `after` its end; `result` names the winner then. */
export function drawSiege(canvas: HTMLCanvasElement, combat: SiegeCombat, time: number, after = 0, result = ''): void {
  const place = groundOf(combat);
  const stage = begin(canvas, sceneOf(place));
  if (!stage) return;
  const { c, w, h, calm } = stage;
  const size = space(w, h);
  if (!stage.ready) return void c.drawImage(backdrop(place, size), 0, 0, w, h);
  // Calm pages show the end as it stays.
  const rest = calm && after ? REST : Math.min(after, REST);
  const now = moment(combat, time, size, rest);
  const { t, camps, acts, shake, featured } = now;

  c.save();
  if (shake && !calm) {
    const z = 1 + 0.018 * shake;
    c.translate(w / 2 + 0.005 * w * shake * Math.sin(122 * t), h / 2 + 0.006 * h * shake * Math.cos(81 * t));
    c.scale(z, z);
    c.translate(-w / 2, -h / 2);
  }
  scenery(c, place, size, now, calm);
  if (combat.tactics) commandGround(c, combat, camps, t);
  // Whoever strikes stands in front.
  const depth = ({ y, action }: SiegeFigure): number => y + action * size.s;
  const figures = SIDES.flatMap((side) => camps[side]).sort((a, b) => depth(a) - depth(b));
  for (const one of figures) draw(c, one, calm);
  if (!after) crossfire(c, camps, t, size.s);
  if (combat.tactics) commandArt(c, combat, camps, t, size);
  for (const act of acts) {
    linkedArt(c, act, camps, size.s);
    effect(c, act, size);
  }
  numbers(c, acts, size);
  c.restore();
  if (featured) caption(c, combat, featured.event, featured.age, size);
  if (result) ending(c, result, rest, size);
}

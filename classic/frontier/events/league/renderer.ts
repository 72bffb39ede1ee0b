/**
 * A duel of heroes on its stage. The picture follows from match, frame and clock alone: the same three always give the
 * same one. The clock runs between the ticks of the frame and moves what strikes, flies and fades.
 */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import {
  figure,
  gleam,
  layer,
  mood,
  type Pose,
  soft,
  still,
  lay,
  thing,
} from '../../../../shared/drawing/stage/canvas.ts';
import { bar, burst, dust, groundRing, noise, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { picture, type Sheet } from '../../../../shared/drawing/stage/pictures.ts';
import { begin, isComing, type Scene } from '../../../../shared/drawing/stage/scenes.ts';
import { GRIDS, inPassing } from '../../../../shared/drawing/sheets.ts';
import { expectPortrait } from '../../art/town/life/people.ts';
import { heroes } from '../../art/town/tables.ts';
import { n } from '../../phone/kit/text.ts';
import { RANKS_PER_GEM } from '../../progression/heirlooms/tables.ts';
import { heirloomOf } from '../spire/heirloom-panel.ts';
import type { ArenaEvent, ArenaFrame, ArenaMatch, ArenaUnit, Bout } from './records.ts';
import { DIVISION_STAGES, EVENT_AGE } from './tables.ts';

/** The scene in which everybody has a place; it is stretched over the canvas. */
export const SCENE = { w: 560, h: 370 };

/** Legends come first on the sheets, then the paragons. */
const LEGENDS = 18;

/** How much of its cell's height a hero fills. */
const BODY = 0.76;

/** Own side, rival side. */
const SIDES = ['#61eaff', '#ff7a66'] as const;
const LIFE = ['#34c8f0', '#ff5b48'] as const;
const GOLD = '#ffc533';
const ENERGY = '#ffd34a';

const KINDS: Record<ArenaEvent['kind'], string> = {
  basic: '#ffd481',
  wave: '#ffa237',
  strike: '#ff5476',
  heal: '#52f6b4',
  shield: '#55dfff',
  haste: '#b6a0ff',
  fury: '#ff6c42',
};

/** Rings of heirlooms, by gems. */
const GEMS = ['#ffe9b0', '#61eaff', '#b98cff', '#ffb02e'];

/** What falls on the figures of each place: league divisions, then the towers' houses. */
const LEAGUE_LIGHT = ['#ffe6a010', '#ff8a3a1c', '#8ad0ff1e', '#ffb45a14', '#9a5cff26', '#fff0d810'];
const TOWER_LIGHT = [
  '#ffe6a010',
  '#5a7dff24',
  '#7a8cff28',
  '#ff9a4a18',
  '#ff7a4a1c',
  '#8ad0ff1e',
  '#ffe6a010',
  '#7a5cff28',
  '#6ad08a1c',
  '#a05cff1c',
];

interface Place {
  x: number;
  y: number;
}

/** Where a fighter stands in the scene: two in front, up to three behind them. */
export function point(side: number, slot: number, size: number): Place {
  const front = slot < 2;
  const row = front ? slot : slot - 2;
  const count = front ? Math.min(size, 2) : size - 2;
  const x = front ? 188 : 75;
  return { x: side ? SCENE.w - x : x, y: 233 + (row - (count - 1) / 2) * (front ? 108 : 94) };
}

/** A hero seen from the side, looking right. */
export function sideOf(hero: string): [sheet: 'legends' | 'paragon-side', cell: number] {
  const k = Math.max(0, heroes.indexOf(hero));
  return k < LEGENDS ? ['legends', k] : ['paragon-side', k - LEGENDS];
}

type Field = [sheet: 'arenas' | 'tower-fields', cell: number];

const arenaOf = ({ stage }: Bout): Field => ['arenas', Math.floor(Math.max(0, stage - 1) / DIVISION_STAGES)];

/** The picture of the place where a duel is fought. */
export const fieldOf = (g: Bout): Field => (g.spire ? ['tower-fields', g.house ?? 0] : arenaOf(g));

// The stage.

/** What any duel at one of these places may show, fetched before it begins. */
export const picturesAt = (places: 'arenas' | 'tower-fields') => (): string[] => [
  places,
  'legends',
  'paragon-side',
  'heirlooms-a',
  'heirlooms-b',
];

/** The place with all that this match shows there. */
function sceneOf(g: Bout): Scene {
  const [sheet, cell] = fieldOf(g);
  const names = new Set<string>([sheet]);
  for (const { id, heir } of g.teams.flat()) {
    names.add(sideOf(id)[0]);
    if (heir) names.add(heirloomOf(id)[0]);
  }
  const tint = (sheet === 'arenas' ? LEAGUE_LIGHT : TOWER_LIGHT)[cell];
  const pictures = [...names];
  return {
    name: `${sheet} ${cell} ${pictures.join(' ')}`,
    pictures,
    light: { tint, edge: '#fff2c8', strength: 0.7, slant: 0.62, flat: 0.18, shadow: 0.3 },
  };
}

/** What a duel is drawn with; the portraits on its buttons are asked for, too. */
export function picturesOf(g: Bout): readonly string[] {
  inPassing(() => g.teams.flat().forEach(({ id, dressed }) => expectPortrait(id, dressed)));
  return sceneOf(g).pictures;
}

/** The duel's pictures are still on their way. */
export const duelIsComing = (g: Bout): boolean => isComing(sceneOf(g));

/** How far the place reaches over the canvas, so that the floor begins behind the last row. */
const REACH = 1.14;

function scenery([sheet, cell]: [sheet: Sheet, cell: number], w: number, h: number): HTMLCanvasElement {
  const image = picture(sheet);
  return layer(`arena ${image ? sheet : ''} ${cell}`, w, h, (c) => {
    c.fillStyle = '#13295a';
    c.fillRect(0, 0, w, h);
    if (image) {
      const [columns, rows] = GRIDS[sheet];
      const [cw, ch] = [image.width / columns, image.height / rows];
      const k = Math.max((h * REACH) / ch, w / cw);
      const [left, top] = [(cell % columns) * cw + 1, Math.floor(cell / columns) * ch + 1];
      c.drawImage(image, left, top, cw - 2, ch - 2, (w - cw * k) / 2, h - ch * k, cw * k, ch * k);
    }
    mood(c, w, h, { from: '#fff0b0', x: 0.5, y: 0.6, reach: 0.5, alpha: 0.32, dark: 0.5, frame: '#241850' });
    const shade = c.createLinearGradient(0, 0, 0, h);
    shade.addColorStop(0, '#0c1b4000');
    shade.addColorStop(1, '#0c1b4048');
    c.fillStyle = shade;
    c.fillRect(0, 0, w, h);
  });
}

// Who does what.

interface Actor extends Place {
  unit: ArenaUnit;
  /** Feet before any movement. */
  base: Place;
  /** The figure's own height. */
  size: number;
  /** 1 looks right, −1 left. */
  dir: number;
  /** 0 for the viewer's side. */
  side: 0 | 1;
  /** Ticks since the fighter struck last, and since it was struck. */
  age: number;
  hurt: number;
  /** The last deed. */
  deed: ArenaEvent | undefined;
}

/** Everything that painters of one frame share. */
interface Show {
  c: Context;
  time: number;
  /** CSS pixels a unit of height. */
  k: number;
  calm: boolean;
  find(side: number, slot: number): Actor;
}

/** There and back within five ticks. */
const swing = (age: number): number => Math.sin(Math.PI * clamp(age / 5, 0, 1));

function cast(f: ArenaFrame, g: ArenaMatch, time: number, me: number, w: number, h: number, k: number): Actor[] {
  return f.units.map((unit) => {
    const { x, y } = point(unit.side, unit.slot, g.teams[unit.side].length);
    const own = f.events.findLast((e) => e.side === unit.side && e.slot === unit.slot);
    const blow = f.events.findLast((e) => e.to === unit.side && e.target === unit.slot && e.side !== unit.side);
    const base = { x: (x / SCENE.w) * w, y: (y / SCENE.h) * h };
    const depth = (y - SCENE.h / 2) / SCENE.h;
    return {
      unit,
      base,
      ...base,
      size: k * ((unit.slot < 2 ? 80 : 70) + 16 * depth),
      dir: unit.side ? -1 : 1,
      side: unit.side === Math.max(0, me) ? 0 : 1,
      age: own ? time - own.t : 20,
      hurt: blow ? time - blow.t : 20,
      deed: own,
    };
  });
}

/** Whoever strikes goes at the target, and whoever is struck gives way. */
function move(show: Show, actor: Actor): void {
  const { unit, dir, age, hurt, deed, base } = actor;
  if (!unit.hp || show.calm) return;
  const { k, time } = show;
  const lunge = swing(age);
  actor.x += dir * k * (24 * lunge - 7 * swing(hurt));
  actor.y += k * (-3 * lunge + 1.2 * Math.sin(0.38 * time + unit.slot));
  if (deed?.kind !== 'strike' || deed.to === unit.side) return;
  const target = show.find(deed.to, deed.target).base;
  actor.x = base.x + (target.x - dir * 0.7 * actor.size - base.x) * lunge;
  actor.y = base.y + (target.y + 3 - base.y) * lunge;
}

// Fighters.

/** A dashed ring on the ground that turns. */
function turningRing(c: Context, x: number, y: number, r: number, turn: number, color: string, width: number): void {
  c.save();
  c.translate(x, y);
  c.scale(1, 0.31);
  c.rotate(turn);
  c.setLineDash([r * 0.34, r * 0.2]);
  c.lineWidth = width;
  c.strokeStyle = color;
  c.beginPath();
  c.arc(0, 0, r, 0, 2 * Math.PI);
  c.stroke();
  c.restore();
}

function ground({ c, time, k, calm }: Show, { unit, base, size, dir, side }: Actor, focused: boolean): void {
  const { x, y } = base;
  const rx = size * 0.46;
  if (focused) groundRing(c, x, y, rx * 1.2, rx * 0.38, GOLD, { width: 4, dash: [11, 6], fill: 0.24 });
  else if (unit.hp) groundRing(c, x, y, rx, rx * 0.31, SIDES[side]);
  if (!unit.hp) return;
  if (unit.heir) {
    const color = GEMS[Math.floor(unit.heir / RANKS_PER_GEM)]!;
    turningRing(c, x, y, rx * 1.24, calm ? 0 : 0.035 * dir * time, color, 2);
  }
  const holds = (until: number): boolean => until > time;
  if (unit.energy >= 100 || holds(unit.relay)) {
    gleam(c, x, y - size * 0.4, size * 0.8, ENERGY, 0.28);
    gleam(c, x, y, size * 0.72, ENERGY, 0.5, 0.3);
  }
  if (holds(unit.fury) || holds(unit.haste))
    gleam(c, x, y - size * 0.4, size * 0.72, holds(unit.fury) ? KINDS.fury : KINDS.haste, 0.42);
}

const bubble = (c: Context, x: number, y: number, rx: number, ry: number): void => {
  const dome = still(`dome ${Math.round(rx)} ${Math.round(ry)}`, 2 * rx + 8, 2 * ry + 8, (q) => {
    const g = q.createRadialGradient(-rx * 0.3, -ry * 0.4, rx * 0.1, 0, 0, Math.max(rx, ry));
    g.addColorStop(0, `${KINDS.shield}10`);
    g.addColorStop(0.72, `${KINDS.shield}2c`);
    g.addColorStop(1, `${KINDS.shield}a8`);
    q.fillStyle = g;
    q.beginPath();
    q.ellipse(0, 0, rx, ry, 0, 0, 7);
    q.fill();
    q.strokeStyle = '#eaffff';
    q.lineWidth = 1.8;
    q.stroke();
    q.lineWidth = 3;
    q.lineCap = 'round';
    q.strokeStyle = '#ffffffd8';
    q.beginPath();
    q.ellipse(0, 0, rx * 0.78, ry * 0.8, 0, 3.5, 4.35);
    q.stroke();
  });
  lay(c, dome, x, y);
};

function fighter(show: Show, actor: Actor): void {
  const { c, k, calm } = show;
  const { unit, x, y, base, size, dir, age, hurt, deed } = actor;
  const [sheet, cell] = sideOf(unit.id);
  const height = size / BODY;
  const pose: Pose = { flip: dir < 0 };
  if (!unit.hp) {
    c.save();
    // Whoever stood at the back falls towards the middle, so that nobody lies outside.
    c.translate(x + dir * size * (unit.slot < 2 ? -0.1 : 0.5), y);
    c.rotate(-1.17 * dir);
    figure(c, sheet, cell, 0, 0, height, { ...pose, shadow: 0, alpha: 0.4 });
    c.restore();
    return;
  }
  const lunge = calm ? 0 : swing(age);
  const leap = deed?.kind === 'strike' && lunge > 0.1;
  if (leap) {
    dust(c, base.x, base.y, size * 0.8, { dir: -dir, count: 5, alpha: 0.55 * lunge, color: '#f0d49c' });
    for (const part of [0.34, 0.64]) {
      const [px, py] = [base.x + (x - base.x) * part, base.y + (y - base.y) * part];
      figure(c, sheet, cell, px, py, height, { ...pose, alpha: 0.3 * part, shadow: 0, lift: 6 * k });
    }
  }
  pose.tilt = calm ? 0 : dir * (0.09 * lunge * (leap ? 2 : 1) - 0.12 * swing(hurt));
  pose.lift = leap ? 9 * k * lunge : 0;
  pose.flash = hurt >= 0 && hurt < 1.8 ? 0.45 * (1 - hurt / 1.8) : 0;
  figure(c, sheet, cell, x, y, height, pose);
  if (unit.shield <= 0) return;
  // A thin shield is nearly gone.
  c.globalAlpha = clamp(0.35 + (2 * unit.shield) / unit.max, 0, 0.9);
  bubble(c, x, y - size * 0.46, size * 0.46, size * 0.57);
  c.globalAlpha = 1;
}

/** Names of nobody, but life, energy and heirloom of everybody: above the heads, so that faces stay free. */
function signs({ c, time, k, calm }: Show, { unit, x, y, size, dir, side }: Actor): void {
  if (!unit.hp) return;
  const top = y - size * 1.16;
  const w = k * (unit.slot < 2 ? 54 : 48);
  bar(c, x, top, w, 6.5 * k, unit.hp / unit.max, LIFE[side], Math.min(1, unit.shield / unit.max));
  bar(c, x, top + 9 * k, w * 0.78, 3 * k, unit.energy / 100, ENERGY);
  if (!unit.heir) return;
  const [sheet, cell] = heirloomOf(unit.id);
  const at = { x: x - dir * size * 0.46, y: y - size * 0.78 + (calm ? 0 : 2 * Math.sin(0.21 * time)) };
  gleam(c, at.x, at.y, 15 * k, GEMS[Math.floor(unit.heir / RANKS_PER_GEM)]!, 0.4);
  thing(c, sheet, cell, at.x, at.y, 21 * k);
}

// Deeds.

const isBlow = ({ kind }: ArenaEvent): boolean => kind === 'basic' || kind === 'wave' || kind === 'strike';

/** A crescent of steel, thick in its middle. */
function slash(c: Context, x: number, y: number, r: number, dir: number, color: string, alpha: number): void {
  const steel = still(`slash ${Math.round(r)} ${dir} ${color}`, 3 * r, 3 * r, (q) => {
    const crescent = (thick: number, fill: string, opacity: number): void => {
      const [a, b] = dir > 0 ? [-1.3, 0.8] : [Math.PI + 1.3, Math.PI - 0.8];
      q.beginPath();
      for (let i = 0; i <= 28; i++) {
        const angle = a + ((b - a) * i) / 28;
        q.lineTo(Math.cos(angle) * r, Math.sin(angle) * r);
      }
      for (let i = 28; i >= 0; i--) {
        const angle = a + ((b - a) * i) / 28;
        const inner = r * (1 - thick * Math.sin((Math.PI * i) / 28));
        q.lineTo(Math.cos(angle) * inner, Math.sin(angle) * inner);
      }
      q.closePath();
      q.globalAlpha = opacity;
      q.fillStyle = fill;
      q.fill();
    };
    crescent(0.46, color, 0.6);
    crescent(0.28, '#fffbe6', 0.96);
  });
  const before = c.globalAlpha;
  c.globalAlpha = before * alpha;
  lay(c, steel, x, y);
  c.globalAlpha = before;
}

/** What an ally feels: a ring that turns at the feet, and signs that rise. */
function blessing({ c, k, time, calm }: Show, { base, size }: Actor, e: ArenaEvent, age: number): void {
  const color = KINDS[e.kind];
  const grown = Math.min(1, age / 8);
  c.save();
  c.globalAlpha = 1 - age / EVENT_AGE;
  gleam(c, base.x, base.y - size * 0.4, size * 0.7, color, 0.4);
  turningRing(c, base.x, base.y, k * (24 + 30 * grown), calm ? 0 : 0.1 * time, color, 5 * (1 - grown) + 1);
  c.fillStyle = color;
  for (let i = 0; i < 6 && !calm; i++) {
    const x = base.x + size * 0.8 * (noise(i + e.slot) - 0.5);
    const y = base.y - size * (0.1 + 0.5 * noise(i + 20)) - 5 * k * age;
    const r = k * (2.6 + 2 * noise(i + 40));
    c.beginPath();
    if (e.kind === 'heal') {
      c.rect(x - r, y - r / 3, 2 * r, (2 * r) / 3);
      c.rect(x - r / 3, y - r, (2 * r) / 3, 2 * r);
    } else {
      c.moveTo(x, y - 1.6 * r);
      c.lineTo(x + r, y + r);
      c.lineTo(x, y + 0.3 * r);
      c.lineTo(x - r, y + r);
    }
    c.fill();
  }
  c.restore();
}

function blow({ c, k, calm }: Show, from: Actor, { base, size, dir }: Actor, e: ArenaEvent, age: number): void {
  const color = KINDS[e.kind];
  const chest = { x: base.x + dir * size * 0.14, y: base.y - size * 0.46 };
  const power = e.kind !== 'basic';
  const leaps = e.kind === 'strike' && !calm;
  if (age < 3 && !leaps) {
    const part = Math.min(1, age / 2);
    const hand = { x: from.base.x + from.dir * from.size * 0.4, y: from.base.y - from.size * 0.46 };
    const head = { x: hand.x + (chest.x - hand.x) * part, y: hand.y + (chest.y - hand.y) * part };
    const tail = { x: hand.x + (head.x - hand.x) * 0.45, y: hand.y + (head.y - hand.y) * 0.45 };
    streak(c, tail.x, tail.y, head.x, head.y, (power ? 6 : 2.6) * k, color, age > 2 ? 3 - age : 1);
    gleam(c, head.x, head.y, (power ? 40 : 16) * k, color, 0.6);
  }
  if (age < 1) return;
  const rest = 1 - age / EVENT_AGE;
  if (!power) return burst(c, chest.x, chest.y, 8 * k, (age - 1) / 2.2, color, 1 + (e.slot % 3));
  const grown = Math.min(1, age / 8);
  c.save();
  c.globalAlpha = rest;
  c.lineWidth = 5 * (1 - grown) + 1;
  c.strokeStyle = color;
  c.beginPath();
  const tilt = e.kind === 'strike' ? -0.65 : 0.65;
  c.ellipse(chest.x, chest.y, k * (12 + 44 * grown), k * (7 + 18 * grown), tilt, 0, 7);
  c.stroke();
  c.restore();
  if (e.kind === 'strike') {
    soft(c, chest.x, chest.y - 30 * k, 7 * k, 76 * k, '#fffbe6', 0.5 * Math.max(0, 1 - age / 4));
    if (age < 4 && !calm) slash(c, chest.x, chest.y, 46 * k, from.dir, color, 1 - age / 4);
    burst(c, chest.x, chest.y, 25 * k, (age - 1) / 3.4, color, 2);
  } else burst(c, chest.x, chest.y, 16 * k, (age - 1) / 2.8, color, 1);
}

/** For how many ticks the number of a simple hit shows. */
const HIT = 6;

/**
 * The number grows at once, stands, rises and fades. One blow at a time is the great one; `row` counts the numbers
 * that already stand over the same head.
 */
function amount({ c, k, calm }: Show, { base, size }: Actor, e: ArenaEvent, age: number, main: boolean, row: number) {
  const sign = e.kind === 'heal' ? '+' : isBlow(e) ? '−' : '';
  const height = main ? 29 : e.kind === 'basic' ? 14 : 18;
  const late = clamp((age - 5) / 4, 0, 1);
  const grown = age < 2 && !calm ? 0.7 + 0.45 * (age - 1) : 1;
  const rise = calm ? 0 : (age - 1) * 2.6 * k;
  const aside = e.kind === 'basic' ? k * 22 * (row % 2 ? 1 : -1) : 0;
  const fill = e.kind === 'heal' ? '#8dffcf' : e.kind === 'shield' ? '#bdf6ff' : main ? '#ffe27a' : '#fff0c4';
  const y = Math.max(
    height * k,
    base.y - size * (main ? 1.3 : isBlow(e) ? 0.72 : 0.2) - rise - (main ? 0 : 11 * k * row),
  );
  const style = { turn: main ? -0.05 : 0, alpha: 1 - late, scale: grown };
  say(c, `${sign}${n(e.n)}`, base.x + aside, y, Math.round(height * k), fill, style);
}

function deeds(show: Show, f: ArenaFrame): void {
  const recent = f.events.filter((e) => show.time >= e.t && show.time - e.t < EVENT_AGE);
  const great = recent.filter((e) => e.kind === 'strike' || e.kind === 'wave');
  const main = great.reduce<ArenaEvent | null>((best, e) => (best && best.n >= e.n ? best : e), null);
  const each = (draw: (e: ArenaEvent, from: Actor, to: Actor, age: number) => void): void => {
    for (const e of recent) draw(e, show.find(e.side, e.slot), show.find(e.to, e.target), show.time - e.t);
  };
  each((e, from, to, age) => (isBlow(e) ? blow(show, from, to, e, age) : blessing(show, to, e, age)));
  const rows = new Map<Actor, number>();
  each((e, _, to, age) => {
    if (!e.n || age < 1 || (e.kind === 'basic' && age > HIT)) return;
    const row = rows.get(to) ?? 0;
    if (e !== main) rows.set(to, row + 1);
    amount(show, to, e, age, e === main, row);
  });
}

/**
 * Draws a match at the fractional tick `time`, which the frame `f` belongs to. `me` is the viewer's side, −1 for a
 * spectator; `focus` the rival slot that he has chosen; `calm` leaves out what only moves.
 */
export function paintArena(
  canvas: HTMLCanvasElement,
  g: ArenaMatch,
  f: ArenaFrame,
  time: number,
  me: number,
  focus: number,
  calm = false,
): void {
  const stage = begin(canvas, sceneOf(g));
  if (!stage) return;
  const { c, w, h } = stage;
  const field = fieldOf(g);
  c.drawImage(scenery(picture(field[0]) ? field : arenaOf(g), w, h), 0, 0, w, h);
  if (!stage.ready) return;

  const k = clamp(Math.min(w / 390, h / 330), 0.7, 1.7);
  const actors = cast(f, g, time, me, w, h, k);
  const find = (side: number, slot: number): Actor => actors[side ? g.teams[0].length + slot : slot]!;
  const show: Show = { c, time, k, calm, find };
  for (const actor of actors) move(show, actor);
  const rival = me === 1 ? 0 : 1;
  for (const actor of actors)
    ground(show, actor, me >= 0 && actor.unit.side === rival && actor.unit.slot === focus && actor.unit.hp > 0);
  const nearLast = [...actors].sort((a, b) => a.y - b.y);
  for (const actor of nearLast) fighter(show, actor);
  for (const actor of nearLast) signs(show, actor);
  deeds(show, f);
}

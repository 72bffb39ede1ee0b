/** The archipelago: who holds which island, where the storm strikes, and the ships between them. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { type Context, gleam, layer, mood, soft, still, thing } from '../../../../shared/drawing/stage/canvas.ts';
import { bar, burst, groundRing, noise, plaque, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';
import { begin, type Scene } from '../../../../shared/drawing/stage/scenes.ts';
import type { Lang } from '../../phone/kit/text.ts';
import type { StormOwner } from './records.ts';
import { lightning, route, value } from './rules.ts';
import { BEACONS, CLAIM, DOCKS, EDGES, HOME, names, POINTS, SITES, SPIRE } from './tables.ts';
import type { StormPublic } from './view.ts';

const SCENE: Scene = {
  name: 'isles',
  pictures: ['storm-isles', 'storm-sides', 'storm-posts', 'storm-fleet'],
  light: {},
};

/** What a match is drawn with. */
export const { pictures } = SCENE;

/** Units of the map; an island lies at its share of them. */
const MAP = { w: 900, h: 600 };
const CENTRES = POINTS.map(([x, y]) => ({ x: (x * MAP.w) / 100, y: (y * MAP.h) / 100 }));

const SIDES = ['#54e4ff', '#ff7966'] as const;
const NEUTRAL = '#e3ebec';
const GOLD = '#ffe484';

/** Signs behind words, by owner: neutral, then the sides. */
const PLATES = ['#3c5470', '#0f6c96', '#a8321f'];

const colorOf = (owner: StormOwner): string => (owner === -1 ? NEUTRAL : SIDES[owner]);
const plateOf = (owner: StormOwner): string => PLATES[owner + 1]!;

/** Below this width islands are named by letters, CSS pixels. */
const COMPACT = 650;
const GROWN = 1.2;

interface StormOptions {
  lang?: string;
  /** Match seconds, fractional. */
  time?: number;
  /** The viewer's seat and the group he has chosen. */
  seat?: number;
  k?: number;
  /** Islands to mark. */
  selected?: number;
  goal?: number;
  ping?: number;
  /** A large shared display shows the full names at any size. */
  wall?: boolean;
}

/** What all painters of one frame share; the map's units run from its upper left corner. */
interface Chart extends Required<Omit<StormOptions, 'wall' | 'lang'>> {
  c: Context;
  r: StormPublic;
  lang: Lang;
  compact: boolean;
  calm: boolean;
  /** CSS pixels a unit. */
  s: number;
  /** Posts and ships are drawn larger where there is little room for them. */
  grown: number;
  /** Upper edge of the canvas, in units. */
  sky: number;
}

type Group = StormPublic['units'][number];

// The sea.

/** Height of the open sea above and below the islands, in units: it goes on beyond the picture. */
const OPEN = 74;
/** Width of the sea that is painted left and right of it. */
const ASIDE = 400;
/** Columns on either side of that picture's middle in which compression mixes left and right. */
const SHARED = 2;

/** A wide field sees more water at the sides, and that mirrored where even this ends. */
function besideSea(c: Context, right: boolean, { left, top, s }: { left: number; top: number; s: number }): void {
  const image = picture('storm-sides');
  if (!image) return;
  const { width: iw, height: ih } = image;
  const [width, high] = [ASIDE * s, MAP.h * s];
  for (let i = 0; i * width < left; i++) {
    c.save();
    c.translate((right ? left + MAP.w * s : left - width) + (right ? i : -i) * width + width / 2, top);
    if (i % 2) c.scale(-1, 1);
    // A little wider, and without the columns whose colours both halves share, so that no joint shows.
    const half = iw / 2 - SHARED;
    c.drawImage(image, right ? iw - half : 0, 0, half, ih, -width / 2 - 0.6, 0, width + 1.2, high);
    c.restore();
  }
}

function paintSea(c: Context, w: number, h: number, s: number): void {
  const image = picture('storm-isles');
  const [left, top] = [(w - MAP.w * s) / 2, (h - MAP.h * s) / 2];
  c.fillStyle = '#0b5fae';
  c.fillRect(0, 0, w, h);
  if (image) {
    const { width: iw, height: ih } = image;
    const open = OPEN * s;
    const strip = (from: number, y: number, mirrored: boolean): void => {
      c.save();
      c.translate(left, mirrored ? y + open : y);
      c.scale(1, mirrored ? -1 : 1);
      c.drawImage(image, 0, (from * ih) / MAP.h, iw, (OPEN * ih) / MAP.h, 0, 0, MAP.w * s, open + 0.6);
      c.restore();
    };
    for (let i = 1; (i - 1) * open < top; i++) {
      strip(0, top - i * open, i % 2 === 1);
      strip(MAP.h - OPEN, top + MAP.h * s + (i - 1) * open, i % 2 === 1);
    }
    if (left > 0) for (const right of [false, true]) besideSea(c, right, { left, top, s });
    c.drawImage(image, left, top, MAP.w * s, MAP.h * s);
  }
  mood(c, w, h, { from: '#c8f4ff', x: 0.1, y: 0, alpha: 0.35, dark: 0.55, frame: '#0c1450' });
  c.save();
  c.translate(left, top);
  c.scale(s, s);
  if (!image)
    for (const { x, y } of CENTRES) {
      c.fillStyle = '#5f9b57';
      c.beginPath();
      c.arc(x, y, 72, 0, 7);
      c.fill();
    }
  // Crossings are pale beads on the water.
  c.lineCap = 'round';
  for (const [width, stroke] of [
    [12, '#08244a70'],
    [7, '#e9fbffb0'],
  ] as const) {
    c.lineWidth = width;
    c.strokeStyle = stroke;
    c.setLineDash([0.1, 19]);
    for (const [a, b] of EDGES) {
      c.beginPath();
      c.moveTo(CENTRES[a]!.x, CENTRES[a]!.y);
      c.lineTo(CENTRES[b]!.x, CENTRES[b]!.y);
      c.stroke();
    }
  }
  c.restore();
}

/** Light wanders over the waves. */
function glints({ c, time, calm }: Chart): void {
  if (calm) return;
  c.fillStyle = '#e9fbff';
  for (let i = 0; i < 22; i++) {
    const beat = (0.24 * time + noise(i + 3)) % 1;
    c.globalAlpha = 0.5 * Math.sin(Math.PI * beat);
    const width = 16 + 16 * noise(i + 50);
    c.fillRect(noise(i) * MAP.w + 20 * beat, noise(i + 20) * MAP.h, width, 2.4);
  }
  c.globalAlpha = 1;
}

/** The way of the viewer's group to its goal; its dashes run ahead. */
function course({ c, r, seat, k, goal, time, calm }: Chart): void {
  const group = r.units.find((u) => u.seat === seat && u.k === k);
  if (!group || goal < 0) return;
  // One that was sunk sets sail from its port again.
  const from = group.hp > 0 ? (group.to ?? group.at) : HOME[group.side];
  const way = route(from, goal).map((site) => CENTRES[site]!);
  if (way.length < 2) return;
  c.save();
  for (const [width, stroke] of [
    [10, '#101729a0'],
    [5.5, GOLD],
  ] as const) {
    c.setLineDash([12, 13]);
    c.lineDashOffset = calm ? 0 : -25 * time;
    c.lineWidth = width;
    c.strokeStyle = stroke;
    c.beginPath();
    for (const { x, y } of way) c.lineTo(x, y);
    c.stroke();
  }
  c.restore();
}

// Islands.

const POSTS = { port: 0, beacon: 1, docks: 2, spire: 3 } as const;
const GLYPHS = ['♜', '✦', '⚓', '◆'];

const postOf = (site: number): number => {
  if (site === SPIRE) return POSTS.spire;
  if (BEACONS.includes(site)) return POSTS.beacon;
  return DOCKS.includes(site) ? POSTS.docks : POSTS.port;
};

/** Islands lie flat on the water. */
const FLAT = 0.72;

const codeOf = (site: number): string => (HOME.includes(site) ? '⚓' : 'ABCDE'[site - 1]!);

const cloud = (s: number) =>
  still(`cloud ${s.toFixed(2)}`, 190 * s, 84 * s, (q) => {
    q.scale(s, s);
    for (const [lift, fill] of [
      [8, '#2d3158'],
      [2, '#444a7c'],
      [-5, '#646ca4'],
      [-12, '#8d95c8'],
    ] as const)
      for (let i = 0; i < 7; i++) {
        const r = (20 + 9 * noise(i + 4)) * (1 - (lift < 0 ? -lift * 0.03 : 0));
        q.fillStyle = fill;
        q.beginPath();
        q.ellipse(-66 + 22 * i, lift + 5 * Math.sin(2.1 * i), r * 1.15, r * 0.72, 0, 0, 7);
        q.fill();
      }
  });

const BOLT = [
  [17, -146],
  [-8, -102],
  [6, -106],
  [-10, -55],
] as const;

function storm({ c, time, s, calm, sky }: Chart, x: number, y: number): void {
  const pulse = calm ? 0.8 : 0.5 + 0.5 * Math.sin(4 * time);
  gleam(c, x, y - 20, 115, GOLD, 0.5 + 0.3 * pulse);
  const { picture: shape, w, h } = cloud(s);
  // On a low map the cloud hangs lower, and its bolt is shorter.
  const top = Math.max(sky, y - 200) - y;
  const start = top + 54;
  const reach = (BOLT[3][1] - start) / (BOLT[3][1] - BOLT[0][1]);
  c.drawImage(shape, x - w / 2 / s + 4, y + top, w / s, h / s);
  c.globalAlpha = 0.7 + 0.3 * pulse;
  for (const [width, stroke] of [
    [17, '#ffe48450'],
    [10, '#ffd34a'],
    [4, '#fffbe6'],
  ] as const) {
    c.lineWidth = width;
    c.strokeStyle = stroke;
    c.beginPath();
    for (const [dx, dy] of BOLT) c.lineTo(x + dx, y + start + reach * (dy - BOLT[0][1]));
    c.stroke();
  }
  c.globalAlpha = 1;
}

function arc(c: Context, x: number, y: number, radius: number, part: number, width: number, color: string): void {
  c.lineWidth = width;
  c.strokeStyle = color;
  c.beginPath();
  c.ellipse(x, y, radius, radius * FLAT, 0, -Math.PI / 2, -Math.PI / 2 + 2 * Math.PI * part);
  c.stroke();
}

/** Stamps are cut in pixels; the map is drawn in units. */
const cutFor = (size: number, s: number): number => Math.max(1, Math.round(size * s));

function island(chart: Chart, k: number): void {
  const { c, r, time, calm, selected, goal, ping, s, grown } = chart;
  const site = r.sites[k]!;
  const { x, y } = CENTRES[k]!;
  const radius = k === SPIRE ? 68 : 55;
  const color = colorOf(site.owner);
  const scoring = SITES.includes(k);
  const struck = scoring && lightning(r) === k;
  c.save();
  c.translate(x, y);
  c.scale(1 / s, 1 / s);
  // Rings are stamps: in pixels, like all stamps.
  groundRing(c, 0, 0, radius * s, radius * FLAT * s, color, { width: 4.5 * Math.max(0.6, s), fill: 0.22 });
  c.restore();
  if (struck) arc(c, x, y, radius + 10 + (calm ? 4 : 8 * (0.5 + 0.5 * Math.sin(4 * time))), 1, 4, GOLD);
  const charge = Math.abs(site.charge);
  if (scoring && charge && charge < CLAIM) {
    arc(c, x, y, radius, 1, 13, '#101729b0');
    arc(c, x, y, radius, charge / CLAIM, 10, SIDES[site.charge > 0 ? 0 : 1]);
  }
  if (k === selected) {
    arc(c, x, y, radius + 13, 1, 8, '#101729a0');
    arc(c, x, y, radius + 13, 1, 5, '#f8fcff');
  } else if (k === goal || k === ping) {
    c.setLineDash([10, 8]);
    arc(c, x, y, radius + 13, 1, 5, GOLD);
    c.setLineDash([]);
  }

  const width = (k === SPIRE ? 132 : 108) * grown;
  soft(c, x + 8, y + 12, width * 0.42, width * 0.2, '#1c1830', 0.45);
  if (picture('storm-posts'))
    thing(c, 'storm-posts', postOf(k), x, y - 0.24 * width, width, { cutAt: cutFor(width, s) });
  else {
    c.fillStyle = color;
    c.font = '800 55px sans-serif';
    c.textAlign = 'center';
    c.fillText(GLYPHS[postOf(k)]!, x, y + 18);
  }
  if (struck) storm(chart, x, y);
  if (!site.contested || calm) return;
  for (let i = 0; i < 10; i++) {
    const angle = 4 * time + 2.39 * i;
    const far = 25 + ((11 * i + 48 * time) % 48);
    c.fillStyle = i % 2 ? '#ffc533' : '#ffffff';
    c.beginPath();
    c.arc(x + Math.cos(angle) * far, y + Math.sin(angle) * far * FLAT, 2.5 + (i % 3), 0, 7);
    c.fill();
  }
}

/** A sign in the map's units; its letters are cut for the screen. */
function chip({ c, s }: Chart, text: string, x: number, y: number, size: number, fill: string, color = '#fff'): void {
  c.save();
  c.translate(x, y);
  c.scale(1 / s, 1 / s);
  plaque(c, text, 0, 0, Math.round(size * s * 2) / 2, fill, color);
  c.restore();
}

function sign(chart: Chart, k: number): void {
  const { r, compact, lang, ping } = chart;
  const { owner, contested } = r.sites[k]!;
  const { x, y } = CENTRES[k]!;
  const radius = k === SPIRE ? 68 : 55;
  const name = compact ? codeOf(k) : names[k]![lang];
  const worth = SITES.includes(k) ? `${lightning(r) === k ? ' ϟ' : ''} +${value(r, k)}` : '';
  const mark = contested ? ' ×' : owner === 0 ? ' ●' : owner === 1 ? ' ◆' : '';
  const text = compact && !SITES.includes(k) ? name : name + worth + mark;
  const size = compact ? 29 : 20;
  chip(chart, text, x, y + radius * FLAT + 20, size, plateOf(owner), contested ? GOLD : '#fff');
  if (k === ping) chip(chart, '⚑', x + radius, y - 44, size, '#7a5200', GOLD);
}

/** Height of the number that rises, by what an island is worth a second; the storm's is the one to fight for. */
const INCOME = [0, 34, 46, 74];

/** Points rise where they come from, once a second. */
function income({ c, r, time, s, calm, grown }: Chart, k: number): void {
  const { owner, contested } = r.sites[k]!;
  const worth = value(r, k);
  if (owner === -1 || contested || !worth) return;
  const { x, y } = CENTRES[k]!;
  const part = calm ? 0.4 : time % 1;
  c.save();
  c.translate(x, y - 34 - 44 * part);
  c.scale(1 / s, 1 / s);
  const size = Math.round(INCOME[worth]! * grown * s);
  say(c, `+${worth}`, 0, 0, size, worth === 3 ? GOLD : SIDES[owner], { alpha: clamp(3 * (1 - part), 0, 1) });
  c.restore();
}

// Ships.

/** A ship's length for its size, in units. */
const LENGTH = 3.3;

interface Look {
  side: 0 | 1;
  k: number;
  turn: number;
  size: number;
  wake?: boolean;
}

function vessel(chart: Chart, x: number, y: number, { side, k, turn, size, wake = true }: Look): void {
  const { c, s, time, calm, grown } = chart;
  const length = size * LENGTH * grown;
  const [dx, dy] = [Math.cos(turn), Math.sin(turn)];
  if (wake)
    for (let i = 1; i < 5; i++) {
      const wave = calm ? 0 : 2 * Math.sin(5 * time + 2 * i);
      const r = size * (0.3 + 0.13 * i);
      soft(c, x - dx * size * 0.55 * i, y - dy * size * 0.55 * i + wave, r, r * 0.6, '#eaffff', 0.55 - 0.11 * i, true);
    }
  soft(c, x + 5, y + 9, length * 0.46, length * 0.24, '#08244a', 0.6);
  if (picture('storm-fleet'))
    return thing(c, 'storm-fleet', 2 * side + k, x, y, length, { turn, cutAt: cutFor(length, s) });
  c.lineWidth = 9;
  c.strokeStyle = SIDES[side];
  c.beginPath();
  c.moveTo(x - dx * 13, y - dy * 13);
  c.lineTo(x + dx * 14, y + dy * 14);
  c.stroke();
}

const hull = (c: Context, x: number, y: number, size: number, hp: number): void =>
  bar(c, x, y, 2 * size, 6, hp / 100, hp > 35 ? '#5fe0a0' : '#ffb43a');

const NUMERALS = ['I', 'II'];

function sailing(chart: Chart, u: Group): void {
  const { time, seat, k } = chart;
  const [from, to] = [CENTRES[u.at]!, CENTRES[u.to!]!];
  const part = clamp((time - u.start) / (u.end - u.start), 0, 1);
  const turn = Math.atan2(to.y - from.y, to.x - from.x);
  // Up to four ships share a crossing side by side.
  const aside = 10 + ((2 * u.seat + u.k) % 4) * 10;
  const x = from.x + (to.x - from.x) * part - Math.sin(turn) * aside;
  const y = from.y + (to.y - from.y) * part + Math.cos(turn) * aside;
  const own = u.seat === seat;
  const size = own ? 27 : 21;
  if (own) arc(chart.c, x, y + 3, size * 1.7, 1, 4, u.k === k ? GOLD : '#f8fcff');
  vessel(chart, x, y, { side: u.side, k: u.k, turn, size });
  if (own) chip(chart, NUMERALS[u.k]!, x, y - size - 24, chart.compact ? 26 : 18, plateOf(u.side), GOLD);
  if (u.hp < 100) hull(chart.c, x, y + size + 7, size, u.hp);
}

/** All ships of one side at one island lie there as one, with their number. */
function docked(chart: Chart, site: number, side: 0 | 1, list: Group[], fight: boolean): void {
  const { c, r, time, seat, k, calm, compact } = chart;
  const centre = CENTRES[site]!;
  const out = side ? 1 : -1;
  const x = centre.x + out * (site === SPIRE ? 84 : 70);
  const y = centre.y - 10;
  const active = (effect: 'ward' | 'rally' | 'hit' | 'heal') => list.some((u) => u[effect] > r.t);
  if (active('rally') || active('hit')) arc(c, x, y + 3, 42 + (calm ? 0 : 4 * Math.sin(7 * time)), 1, 4.5, GOLD);
  const mine = list.filter((u) => u.seat === seat);
  const shown = mine[0] ?? list[0]!;
  const bob = calm ? 0 : 2 * Math.sin(2 * time + side);
  vessel(chart, x, y + bob, { side, k: shown.k, turn: side ? Math.PI : 0, size: 25, wake: false });
  if (active('ward')) {
    c.fillStyle = '#bdf6ff50';
    c.beginPath();
    c.ellipse(x, y, 44, 36, 0, 0, 7);
    c.fill();
    c.lineWidth = 3.5;
    c.strokeStyle = '#eaffff';
    c.stroke();
  }
  if (fight) {
    const part = (1.5 * time + side / 2) % 1;
    const [bx, by] = [x + (centre.x - x) * part, y - 22 * Math.sin(Math.PI * part)];
    streak(c, bx + out * 16, by, bx, by, 5, SIDES[side]);
    if (part > 0.7 && !calm) burst(c, centre.x - out * 18, centre.y - 12, 13, (part - 0.7) / 0.3, '#ffb43a', 3 + side);
  }
  hull(c, x, y + 30, 22, list.reduce((sum, u) => sum + u.hp, 0) / list.length);
  if (list.length > 1 || !mine.length)
    chip(chart, `${list.length}`, x + out * 34, y + 20, compact ? 23 : 17, plateOf(side));
  if (mine.length)
    chip(
      chart,
      mine.map((u) => NUMERALS[u.k]).join('·'),
      x,
      y - 44,
      compact ? 26 : 18,
      plateOf(side),
      mine.some((u) => u.k === k) ? GOLD : '#fff',
    );
  if (!active('heal')) return;
  const rise = calm ? 0 : 12 * Math.sin(4 * time + site);
  chip(chart, '+', x + out * 30, y - 18 + rise, compact ? 24 : 18, '#17704a', '#8dffcf');
}

function fleet(chart: Chart): void {
  const afloat = chart.r.units.filter((u) => u.hp > 0);
  for (let site = 0; site < POINTS.length; site++) {
    const here = ([0, 1] as const).map((side) =>
      afloat.filter((u) => u.to === null && u.at === site && u.side === side),
    );
    const fight = here.every((list) => list.length);
    for (const side of [0, 1] as const) if (here[side]!.length) docked(chart, site, side, here[side]!, fight);
  }
  // The viewer's own ships sail on top.
  const away = afloat.filter((u) => u.to !== null);
  for (const own of [false, true]) for (const u of away) if ((u.seat === chart.seat) === own) sailing(chart, u);
}

/** Draws a match on a canvas of any size. */
export function drawStorm(
  canvas: HTMLCanvasElement,
  r: StormPublic | null | undefined,
  options: StormOptions = {},
): void {
  const stage = r && begin(canvas, SCENE);
  if (!stage) return;
  const { c, w, h, calm } = stage;
  const { lang = 'fr', time = 0, seat = -1, k = 0, selected = -1, goal = -1, ping = -1, wall = false } = options;
  const s = Math.min(w / MAP.w, h / MAP.h);
  // Painted anew when another of its pictures has come.
  const sea = ['storm-isles', 'storm-sides'].filter(picture).join() || 'isles without picture';
  c.drawImage(
    layer(sea, w, h, (q) => paintSea(q, w, h, s)),
    0,
    0,
    w,
    h,
  );
  if (!stage.ready) return;
  const compact = !wall && w < COMPACT;
  const chart: Chart = {
    c,
    r,
    lang: lang === 'en' ? 'en' : 'fr',
    time,
    seat,
    k,
    selected,
    goal,
    ping,
    compact,
    calm,
    s,
    grown: compact ? GROWN : 1,
    sky: (MAP.h - h / s) / 2,
  };
  c.save();
  c.translate((w - MAP.w * s) / 2, (h - MAP.h * s) / 2);
  c.scale(s, s);
  glints(chart);
  course(chart);
  for (let site = 0; site < POINTS.length; site++) island(chart, site);
  fleet(chart);
  for (const site of SITES) income(chart, site);
  for (let site = 0; site < POINTS.length; site++) sign(chart, site);
  c.restore();
}

import { inTurn } from '../../../../../shared/arithmetic.ts';
import { artBounds } from '../../../progression/prestige/tables.ts';
import { type Resident, settling } from '../../../progression/residents/rules.ts';
import { type JobId, PEOPLE, type PersonId, POSTS } from '../../../progression/residents/tables.ts';
import { clamp, type Context } from '../../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../../shared/drawing/sheets.ts';
import { deckFace, RICH_DETAIL, type Role, WALKERS, workPose } from '../construction-site.ts';
import { glow, loopWork, sprite, stage } from '../drawing.ts';
import { project, type WorldPoint } from '../grid.ts';
import { labelSlot } from '../labels.ts';
import type { Plot, Town, TownPaint } from '../renderer.ts';
import type { CityScene } from '../scene.ts';
import { heroes } from '../tables.ts';
import { construction } from '../tasks.ts';
import { citizen } from './figures.ts';

/** Sheets of the portraits, plain; the ceremonial ones carry the same names behind "asc-". */
const PORTRAITS = [
  { id: 'heroes', first: 0 },
  { id: 'champions', first: 6 },
  { id: 'paragons', first: 18 },
] as const;

/** Width in which the insignia's crops are measured. */
const PRESTIGE_WIDTH = 600;

/** Where a hero's portrait is; an unknown hero has the first one. */
function portraitOf(id: string, dressed: boolean) {
  const k = Math.max(0, heroes.indexOf(id));
  const art = PORTRAITS.findLast((group) => k >= group.first)!;
  return [dressed ? (`asc-${art.id}` as const) : art.id, k - art.first] as const;
}

/** One hero's portrait centred on (x, y). True when it was drawn. */
export const portrait = (c: Context, id: string, x: number, y: number, size: number, dressed = false): boolean =>
  !!sprite(c, ...portraitOf(id, dressed), x, y, size);

/** Unpacks a portrait that the next screen shows. */
export const expectPortrait = (id: string, dressed = false): void => void sheet(portraitOf(id, dressed)[0]);

/** Fills a canvas with a hero's portrait; false while the wanted one is on the way. */
export function drawHero(canvas: HTMLCanvasElement, id: string, options: { dressed?: boolean } = {}): boolean {
  const { c, w, h } = stage(canvas);
  const size = Math.max(w, h);
  if (!options.dressed) return portrait(c, id, w / 2, h / 2, size);
  if (portrait(c, id, w / 2, h / 2, size, true)) return true;
  portrait(c, id, w / 2, h / 2, size);
  return false;
}

/** A decorated troop, 0 to 8, centred on (x, y); false while its sheet is on the way. */
export function decorated(c: Context, index: number, x: number, y: number, width: number): boolean {
  const img = sheet('prestige');
  if (!img) return false;
  const [left, top, w, h] = artBounds(index);
  const scale = img.width / PRESTIGE_WIDTH;
  const height = (width * h) / w;
  c.drawImage(img, left * scale, top * scale, w * scale, h * scale, x - width / 2, y - height / 2, width, height);
  return true;
}

/** Somebody posted at a building. */
interface Worker {
  /** Place in `PEOPLE`, which is the portrait's cell. */
  i: number;
  resident: Resident;
}

/** A worker seen in this paint; in world units. */
export interface FeaturedWorker extends Worker, WorldPoint {}

const people = Object.keys(PEOPLE);

/** Who works where. Of two at one building the later one is shown. */
export function assign({ residents }: Town): Map<string, Worker> {
  const workers = new Map<string, Worker>();
  for (const id in residents) {
    const resident = residents[id as PersonId]!;
    const i = people.indexOf(id);
    if (resident.site && i >= 0 && Object.hasOwn(POSTS, resident.site)) workers.set(resident.site, { i, resident });
  }
  return workers;
}

const ROLES: Record<JobId, Role> = { builder: 0, science: 1, care: 2, supply: 3, coach: 3 };
const ROLE_COLORS = ['#efb74c', '#5fe0ee', '#5fcf8a', '#e3cfa0'] as const;

/**
 * One resident's work at the building whose plot is at (x, y): a while at the bench, a walk to the supplies and back.
 * Everybody keeps a pace of their own. Returns where the worker is.
 */
function shiftWorker(
  c: Context,
  job: JobId,
  seed: number,
  x: number,
  y: number,
  t: number,
  detail: boolean,
): WorldPoint {
  const role = ROLES[job];
  const u = loopWork((t + 4.09 * seed) / (11 + (seed % 3)));
  const f = u < 0.42 ? 0 : u < 0.63 ? (u - 0.42) / 0.21 : u < 0.79 ? 1 : (1 - u) / 0.21;
  const at = { x: x - 39 + 74 * f, y: y + 17 + 3 * Math.sin(Math.PI * f) };
  deckFace(c, x, y + 17, 146, ROLE_COLORS[role]);
  if (detail) {
    sprite(c, 'props', 4, x + 52, y + 7, 25);
    if (role < 2) {
      c.fillStyle = '#5b4636';
      c.fillRect(x - 28, y + 10, 18, 7);
      c.fillStyle = ROLE_COLORS[role];
      c.fillRect(x - 28, y + 9, 18, 2.5);
    }
  }
  if (u < 0.42) workPose(c, role, at.x, at.y, 1, 48, t * (role === 0 ? 0.92 : 0.53) + seed, detail);
  else if (u >= 0.63 && u < 0.79) workPose(c, role, at.x, at.y, 1, 46, (u - 0.63) / 0.32, detail);
  else {
    const back = u >= 0.79;
    const walker = { ...at, dx: back ? -1 : 1, dy: 1, moving: true, seed, citizen: WALKERS[role], size: 43 };
    citizen(c, walker, t, detail);
    if (back && role !== 3) sprite(c, 'props', 4, at.x - 10, at.y - 11 + Math.sin(9 * t), 16);
  }
  return at;
}

/** Draws a building's worker; while its crew builds, the worker stands aside unseen. */
export function staff({ c, town, t, detail }: TownPaint, { id, x, y }: Plot, { i, resident }: Worker): FeaturedWorker {
  const at = construction(town, id)
    ? { x: x - 54, y: y - 26 }
    : shiftWorker(c, POSTS[resident.site!].job, i, x, y, t, detail >= RICH_DETAIL);
  return { i, resident, ...at };
}

/** Seconds for which each worker's portrait shows. */
const TURN = 5;

/** The portrait of one worker over their head: the selected building's, else everybody in turn. */
export function townStaff({ c, view, options, t, taken, crown }: TownPaint, featured: readonly FeaturedWorker[]): void {
  const { w, h, x: ox, y: oy, s } = view.projection;
  const seen = featured.filter((worker) => {
    const x = ox + worker.x * s;
    const y = oy + worker.y * s;
    return x > 15 && x < w - 15 && y > 48 && y < h;
  });
  if (!seen.length) return;
  const chosen = options.selected ? seen.find((worker) => worker.resident.site === options.selected) : undefined;
  const { i, resident, ...at } = chosen ?? inTurn(seen, Math.floor(t / TURN));
  const radius = clamp(19 * s, 11, 19);
  const headX = ox + at.x * s;
  const headY = oy + (at.y - 44) * s;
  const size = 2 * radius + 2;
  const others = resident.site === 'hq' ? taken.filter((cover) => cover !== crown) : taken;
  const slot = labelSlot(others, w, h, headX, headY - radius - 8, size, size, 14);
  if (!slot || slot.y + radius > headY + 2) return;
  const turn = t % TURN;
  c.save();
  c.globalAlpha = chosen ? 1 : Math.min(1, 3 * turn, 3 * (TURN - turn));
  c.fillStyle = settling(resident) > 0 ? '#f0a93c' : '#4fb56a';
  c.strokeStyle = '#14213d';
  c.lineWidth = 2;
  c.beginPath();
  c.moveTo(slot.x - 5, slot.y + radius - 2);
  c.lineTo(headX, headY);
  c.lineTo(slot.x + 5, slot.y + radius - 2);
  c.fill();
  c.stroke();
  c.beginPath();
  c.arc(slot.x, slot.y, radius, 0, 2 * Math.PI);
  c.fill();
  c.stroke();
  c.beginPath();
  c.arc(slot.x, slot.y, radius - 2, 0, 2 * Math.PI);
  c.clip();
  sprite(c, 'residents', i, slot.x, slot.y, 2 * radius);
  c.restore();
}

const DRONE_HUES = ['#5ff4ff', '#5c9dff', '#c4f6ff', '#c08cff', '#ffe066'];

/** The drone over its hangar, else over the headquarters. */
export function companion({ c, town, t }: TownPaint, visible: readonly Plot[]): void {
  const level = town.drone?.level ?? 0;
  if (!level) return;
  const host = visible.find(({ id }) => id === (town.buildings?.hangar ? 'hangar' : 'hq'));
  if (!host) return;
  const look = clamp(Math.floor((level - 1) / 5), 0, 4);
  c.save();
  c.translate(host.x + 70 + 23 * Math.sin(0.9 * t), host.y - 135 + 6 * Math.sin(2.8 * t));
  c.rotate(0.07 * Math.sin(1.7 * t));
  const hue = DRONE_HUES[look]!;
  glow(c, 0, 0, 45, hue, 0.6);
  for (let j = 0; j < 4; j++) {
    const f = loopWork(1.55 * t + j / 4);
    for (const side of [-1, 1]) {
      glow(c, side * (10 + 8 * f), 11 + 29 * f, 1.5 * (6 - 4 * f), hue, 0.82 * (1 - f));
    }
  }
  sprite(c, 'companions', look, 0, 0, 77);
  c.restore();
}

/** The elite trophy on show beside the headquarters. */
export function trophy({ c, town, t }: TownPaint, { x, y }: Plot): void {
  const region = town.elite?.display ?? -1;
  if (region < 0) return;
  const top = y - 43 + 2 * Math.sin(2 * t);
  glow(c, x + 82, top, 48, '#ffd45c', 0.7);
  sprite(c, 'trophies', region, x + 82, top, 76);
}

/** The leading hero's portrait over the parade square, or over the barracks; it opens the hero's card. */
export function heroShortcut({ c, view, town, taken }: TownPaint, { yards, sites }: CityScene): void {
  const hero = town.squad?.find((id) => heroes.includes(id));
  const yard = yards.find(({ id }) => id === 'barracks');
  const post = yard ?? sites.find(({ id }) => id === 'barracks');
  if (!hero || !post) return;
  const { w, h, x: ox, y: oy, s } = view.projection;
  const point = project(post.x, post.y);
  const slot = labelSlot(taken, w, h, ox + point.x * s, oy + (point.y - (yard ? 122 : 138)) * s, 44, 44, 24);
  if (!slot) return;
  view.shortcuts.push({ ...slot, width: 44, action: `hero:${hero}` });
  c.save();
  c.beginPath();
  c.arc(slot.x, slot.y, 13, 0, 2 * Math.PI);
  c.fillStyle = '#14213d';
  c.fill();
  c.lineWidth = 2;
  c.strokeStyle = '#efb74c';
  c.stroke();
  c.clip();
  portrait(c, hero, slot.x, slot.y, 29);
  c.restore();
}

/** Badges and bubbles over the town: they never cover each other or the phone's own controls. */
import type { Cover } from '../../phone/kit/phone.ts';
import type { BuildJob } from '../../progression/construction-crews.ts';
import { clamp, type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { box, lettering, meter, pictogram, sprite, stamp } from './drawing.ts';
import { addPlotHit, type CityHit, type WorldPoint } from './grid.ts';
import type { Plot, Town, TownPaint, TownTask } from './renderer.ts';
import { construction, constructions, operation } from './tasks.ts';

const BADGE_HEIGHT = 19;
/** World units from a plot's middle down to its badge. */
const BADGE_DROP = 49;
/** The headquarters' towers and roof over its plot, world units; labels of its neighbours stay beside them. */
const CROWN = { half: 42, top: 190, foot: 12 };
/** How far a label slides to find a free place, CSS pixels: a plain one, one that works, one that stood on that roof. */
const REACH = { plain: 16, busy: 35, roof: 56 };
/** Below this scale harvest bubbles are left out. */
const BUBBLE_SCALE = 0.22;
const BUBBLE_SIZE = 44;
/** Seconds for which a new level shines. */
const FRESH = 2.5;

/**
 * Finds and claims a free place for a label near (x, y): it slides sideways past what stands there, or moves one or two
 * rows up or down, whichever is nearer and within `reach`. `w` and `h` are the canvas's size.
 */
export function labelSlot(
  taken: Cover[],
  w: number,
  h: number,
  x: number,
  y: number,
  width: number,
  height: number,
  reach: number,
): WorldPoint | null {
  const hw = width / 2 + 2;
  const hh = height / 2 + 3;
  if (x < 0 || x > w || y < 0 || y > h || w < 2 * hw || h < 2 * hh) return null;
  const row = height + 6;
  let best = Infinity;
  let px = 0;
  let py = 0;
  for (const dy of [0, row, -row, 2 * row, -2 * row]) {
    const middle = clamp(y + dy, hh, h - hh);
    const away = Math.abs(middle - y);
    if (away > reach || away >= best) continue;
    let low = clamp(x, hw, w - hw);
    let high = low;
    let moved = true;
    for (let tries = 0; moved && tries <= taken.length; tries++) {
      moved = false;
      for (const { left, right, top, bottom } of taken) {
        if (middle + hh <= top || middle - hh >= bottom) continue;
        if (low > left - hw && low < right + hw) {
          low = left - hw;
          moved = true;
        }
        if (high > left - hw && high < right + hw) {
          high = right + hw;
          moved = true;
        }
      }
    }
    for (const at of [low, high]) {
      const cost = Math.hypot(at - x, away);
      if (at < hw || at > w - hw || cost > reach || cost >= best) continue;
      best = cost;
      px = at;
      py = middle;
    }
    if (best === 0) break;
  }
  if (best === Infinity) return null;
  taken.push({ left: px - width / 2, right: px + width / 2, top: py - height / 2, bottom: py + height / 2 + 2 });
  return { x: px, y: py };
}

interface BadgeRequest {
  /** Gets the badge's rectangle. */
  hit: CityHit;
  /** Whose pictogram it shows. */
  icon: string;
  /** The wanted centre, CSS pixels. */
  x: number;
  y: number;
  level: number | string;
  job?: TownTask | null;
  task?: TownTask | null;
  /** It can be upgraded now. */
  ready?: boolean;
  /** It has just gained a level. */
  fresh?: boolean;
  /** Its place lies on the headquarters' roof. */
  roof?: boolean;
}

const plates = new Map<string, HTMLCanvasElement>();
const PLATE = { width: 60, height: 28, ratio: 2 };
const MAX_PLATES = 240;

function iconColor(icon: string, level: number | string): string {
  if (icon === 'hq') return '#ffd25e';
  if (icon === 'lab') return '#9fdcff';
  return Number(level) >= 18 ? '#66eadb' : '#fbeed2';
}

function arrow(c: Context, x: number, y: number): void {
  c.beginPath();
  c.moveTo(x, y - 7);
  c.lineTo(x + 6, y);
  c.lineTo(x + 2.4, y);
  c.lineTo(x + 2.4, y + 5);
  c.lineTo(x - 2.4, y + 5);
  c.lineTo(x - 2.4, y);
  c.lineTo(x - 6, y);
  c.closePath();
  c.lineWidth = 2.5;
  c.lineJoin = 'round';
  c.strokeStyle = '#0e1b33';
  c.stroke();
  c.fillStyle = '#69e06f';
  c.fill();
}

/** The badge's picture without its meters. Towns show few different ones, so each is drawn once. */
function plate({ icon, level, ready, fresh }: BadgeRequest, width: number, selected: boolean): HTMLCanvasElement {
  const key = `${icon} ${level} ${!!ready} ${!!fresh} ${selected}`;
  const known = plates.get(key);
  if (known) return known;
  const c = offscreen(PLATE.width * PLATE.ratio, PLATE.height * PLATE.ratio);
  c.scale(PLATE.ratio, PLATE.ratio);
  c.translate(PLATE.width / 2, PLATE.height / 2);
  const left = -width / 2;
  const [fill, edge] = selected ? ['#1f5fb8', '#a9dcff'] : ['#14213df0', '#f4e3bd5c'];
  box(c, left, -BADGE_HEIGHT / 2, width, BADGE_HEIGHT, 9, fill, edge);
  pictogram(c, icon, left + 10, 0, iconColor(icon, level));
  lettering(c, String(level), left + 19 + (width - 22) / 2, 1, 13, fresh ? '#9dff9a' : '#fff', false);
  if (ready) arrow(c, width / 2, -3);
  if (plates.size >= MAX_PLATES) plates.delete(plates.keys().next().value!);
  plates.set(key, c.canvas);
  return c.canvas;
}

/** Draws a badge where there is room near its place, else none. */
export function badge({ c, view, options, taken }: TownPaint, request: BadgeRequest): void {
  const { hit, job, task } = request;
  const { w, h } = view.projection;
  const width = String(request.level).length >= 2 ? 42 : 35;
  const height = BADGE_HEIGHT + (job ? 4 : 0) + (task ? 4 : 0);
  const reach = request.roof ? REACH.roof : job || task ? REACH.busy : REACH.plain;
  const slot = labelSlot(taken, w, h, request.x, request.y, width, height, reach);
  if (!slot) return;
  const { x, y } = slot;
  const art = plate(request, width, options.selected === hit.id);
  stamp(c, art, x - PLATE.width / 2, y - PLATE.height / 2, PLATE.width, PLATE.height);
  const left = x - width / 2 + 1;
  meter(c, left, y + 11, width - 2, job, options.gameTime, '#ffcf4d');
  meter(c, left, y + (job ? 16 : 11), width - 2, task, options.gameTime, '#62bcff');
  hit.labelWidth = Math.max(40, width);
  hit.labelHeight = 26;
  hit.labelX = x;
  hit.labelY = y + 2;
}

/** A speech bubble over a producer; its tail points down. */
function harvestBubble(c: Context, x: number, y: number, resource: string): void {
  c.beginPath();
  c.arc(x, y, 15, 0.61 * Math.PI, 2.39 * Math.PI);
  c.lineTo(x, y + 20);
  c.closePath();
  c.lineJoin = 'round';
  c.lineWidth = 3;
  c.strokeStyle = '#14213d';
  c.stroke();
  c.fillStyle = '#fffaf0';
  c.fill();
  c.lineWidth = 1.4;
  c.strokeStyle = '#efb74c';
  c.stroke();
  const metal = resource === 'metal';
  if (!sprite(c, 'ui-icons', metal ? 13 : 12, x, y, 25)) {
    pictogram(c, metal ? 'quarry' : 'mill', x, y, '#8a5a2b');
  }
}

interface LevelMemory {
  /** The commander whose levels these are. */
  id: string | undefined;
  levels: Record<string, number>;
  /** Animation time of each building's last level-up. */
  times: Record<string, number>;
}

const memories = new WeakMap<HTMLCanvasElement, LevelMemory>();

/** When each building was last seen to gain a level on this canvas, in seconds of the animation clock. */
export function changes(
  canvas: HTMLCanvasElement,
  { id, buildings = {} }: Pick<Town, 'id' | 'buildings'>,
  t: number,
): Record<string, number> {
  const memory = memories.get(canvas);
  if (!memory || memory.id !== id) {
    const times: LevelMemory['times'] = {};
    memories.set(canvas, { id, levels: { ...buildings }, times });
    return times;
  }
  const { levels, times } = memory;
  for (const building in buildings) {
    const level = buildings[building]!;
    const gain = level - (levels[building] ?? NaN);
    if (gain === 1) times[building] = t;
    else if (gain !== 0 || (times[building] ?? 0) > t) delete times[building];
    levels[building] = level;
  }
  return times;
}

/** Whether a building could be upgraded now. */
export function affordable(town: Town, id: string): boolean {
  const cost = town.buildCosts?.[id];
  const { buildings = {} } = town;
  if (!cost || !buildings[id] || constructions(town).length >= (town.builders ?? 1)) return false;
  return (
    !cost.requires?.some((need) => need.have < need.level) &&
    (buildings.hq ?? 0) >= cost.hq &&
    (town.land ?? 1) >= (cost.land ?? 1) &&
    (town.food ?? 0) >= cost.food &&
    (town.metal ?? 0) >= cost.metal &&
    (town.cores ?? 0) >= cost.cores
  );
}

function priority(ghost: boolean, busy: boolean, marked: boolean, hq: boolean): number {
  if (ghost) return 5;
  if (busy) return 4;
  if (marked) return 3;
  return hq ? 2 : 1;
}

/** Where the headquarters rises over the town, which is its landmark. From afar its own badge needs a part of that. */
function crownOf({ view }: TownPaint, plots: readonly Plot[]): Cover | null {
  const hq = plots.find(({ id, ghost }) => id === 'hq' && !ghost);
  if (!hq) return null;
  const { x: ox, y: oy, s } = view.projection;
  const x = ox + hq.x * s;
  const y = oy + hq.y * s;
  const bottom = Math.min(y - CROWN.foot * s, y + BADGE_DROP * s - BADGE_HEIGHT);
  return { left: x - CROWN.half * s, right: x + CROWN.half * s, top: y - CROWN.top * s, bottom };
}

/**
 * Records what can be tapped and labels it: harvest bubbles first, as the plots come, then the badges in order of
 * importance. `plots` are the visible ones, the one being placed last.
 */
export function badges(paint: TownPaint, plots: readonly Plot[]): void {
  const { c, view, town, options, t, detail, taken } = paint;
  const { w, h, x: ox, y: oy, s } = view.projection;
  const { placement, clear, selected, harvest } = options;
  const gained = changes(c.canvas, town, t);
  const wanted: (BadgeRequest & { priority: number })[] = [];
  const crown = crownOf(paint, plots);
  if (crown) taken.push(crown);
  paint.crown = crown;
  for (const plot of plots) {
    const { id, x: plotX, y: plotY, ghost = false } = plot;
    const x = ox + plotX * s;
    const hit = addPlotHit(view, plot);
    if (clear || (placement && !ghost)) continue;
    const offer = ghost || s < BUBBLE_SCALE ? undefined : harvest?.[id];
    if (offer) {
      const roof = oy + (plotY - 136) * s + clamp(38 - 30 * s, 0, 25);
      const slot = labelSlot(taken, w, h, x, roof, BUBBLE_SIZE, BUBBLE_SIZE, 22);
      if (slot) {
        harvestBubble(c, slot.x, slot.y, typeof offer === 'string' ? offer : offer.resource);
        view.harvest.push({ id, ...slot });
      }
    }
    const level = town.buildings?.[id] ?? town.plaza?.levels[id] ?? 0;
    const job: BuildJob | undefined = ghost ? undefined : construction(town, id);
    const task = ghost ? undefined : operation(town, id);
    const busy = !!job || !!task;
    const since = t - (gained[id] ?? Infinity);
    const fresh = !options.reduced && since >= 0 && since < FRESH;
    const hq = id === 'hq';
    if (!detail && !ghost && !busy && selected !== id && !hq && !fresh) continue;
    const y = oy + (plotY + BADGE_DROP) * s;
    wanted.push({
      hit,
      icon: id,
      x,
      y,
      roof: !!crown && x > crown.left && x < crown.right && y > crown.top && y < crown.bottom,
      level: ghost ? (placement?.valid ? '✓' : '×') : level,
      job,
      task,
      ready: !ghost && !busy && affordable(town, id),
      fresh,
      priority: priority(ghost, busy, selected === id || fresh, hq),
    });
  }
  wanted.sort((a, b) => b.priority - a.priority);
  for (const request of wanted) badge(paint, request);
}

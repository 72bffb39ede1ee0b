import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isDistinct, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { FOOTPRINT, GRID_MAX, GRID_MIN, type LinkId, links, PLANS, price, REACH } from './tables.ts';

/** A plot's centre on the town grid, 2 to 26 on both axes. */
export interface Centre {
  x: number;
  y: number;
}

/** Where each building and landmark stands, by id. */
export type TownLayout = Record<string, Centre>;

export interface UrbanRecord {
  /** Counts the applied orders, so that a tap on an older view is refused. */
  revision: number;
  /** Neighbourhood links paid for. */
  funded: LinkId[];
  plans: (TownLayout | null)[];
  /** The layout before the last load. */
  undo: TownLayout | null;
}

export interface LayoutPreview {
  layout: TownLayout;
  /** Ids whose centre changes. */
  moved: string[];
  /** Those of them that the saved layout did not hold. */
  shifted: string[];
}

/** What the links read of a commander or of a seat's own record. */
type Planner = Pick<Commander, 'buildings' | 'layout'> & Partial<Pick<Commander, 'urban'>>;

export const LINK_IDS = Object.keys(links) as LinkId[];

const PARTNERS = new Map(
  LINK_IDS.flatMap((link): [string, { link: LinkId; other: string }][] => {
    const [a, b] = links[link];
    return [
      [a, { link, other: b }],
      [b, { link, other: a }],
    ];
  }),
);

/** The link that a building belongs to. */
export const partner = (id: string): LinkId | undefined => PARTNERS.get(id)?.link;

/** The building linked with this one. */
export const other = (id: string): string | undefined => PARTNERS.get(id)?.other;

const distance = (a: Centre, b: Centre): number => (a.x - b.x) ** 2 + (a.y - b.y) ** 2;

export const near = (a: Centre | undefined, b: Centre | undefined): boolean => !!a && !!b && distance(a, b) <= REACH;

/** Whether both buildings of a link stand, as neighbours. */
export function ready(
  p: Pick<Commander, 'buildings' | 'layout'>,
  link: LinkId,
  layout: TownLayout = p.layout,
): boolean {
  const [a, b] = links[link];
  return p.buildings[a] >= 1 && p.buildings[b] >= 1 && near(layout[a], layout[b]);
}

/** What a link gives at its buildings' levels: points of wall defence, else percent. */
export function value(p: Pick<Commander, 'buildings'>, link: LinkId): number {
  const [a, b] = links[link];
  const level = Math.min(p.buildings[a], p.buildings[b]);
  return (link === 'walls' ? 3 : 1) * (5 + 2 * Math.floor(level / 5));
}

/** What a link gives now: nothing before it is funded, nor while its buildings stand apart. */
export const bonus = (p: Planner, link: LinkId): number =>
  p.urban?.funded.includes(link) && ready(p, link) ? value(p, link) : 0;

export const rate = (p: Planner, link: LinkId): number => 1 + bonus(p, link) / 100;

export const fresh = (): UrbanRecord => ({ revision: 0, funded: [], plans: Array(PLANS).fill(null), undo: null });

const SIDE = GRID_MAX - GRID_MIN + 1;

/** One flag per possible centre, x by x: set where no further plot may stand. */
type CentreGrid = Uint8Array;

const cell = (x: number, y: number): number => (x - GRID_MIN) * SIDE + y - GRID_MIN;
const centre = (i: number): Centre => ({ x: GRID_MIN + Math.floor(i / SIDE), y: GRID_MIN + (i % SIDE) });

function block(grid: CentreGrid, { x, y }: Centre): void {
  const right = Math.min(GRID_MAX, x + FOOTPRINT - 1);
  const bottom = Math.min(GRID_MAX, y + FOOTPRINT - 1);
  for (let column = Math.max(GRID_MIN, x - FOOTPRINT + 1); column <= right; column++) {
    for (let row = Math.max(GRID_MIN, y - FOOTPRINT + 1); row <= bottom; row++) grid[cell(column, row)] = 1;
  }
}

function occupied(layout: TownLayout, without?: string): CentreGrid {
  const grid = new Uint8Array(SIDE * SIDE);
  for (const id in layout) if (id !== without) block(grid, layout[id]!);
  return grid;
}

/** The free centre closest to `from`, the smaller x and then the smaller y on a tie. */
function closest(grid: CentreGrid, from: Centre, mate?: Centre): Centre | null {
  let best = -1;
  let least = Infinity;
  for (let i = 0; i < grid.length; i++) {
    if (grid[i]) continue;
    const x = GRID_MIN + Math.floor(i / SIDE);
    const y = GRID_MIN + (i % SIDE);
    const away = (x - from.x) ** 2 + (y - from.y) ** 2;
    if (away >= least || (mate && (x - mate.x) ** 2 + (y - mate.y) ** 2 > REACH)) continue;
    best = i;
    least = away;
  }
  return best < 0 ? null : centre(best);
}

/** The free place for a plot closest to `from`, within reach of its `mate` when one is given. */
export const nearest = (layout: TownLayout, id: string, from: Centre, mate?: Centre): Centre | null =>
  closest(occupied(layout, id), from, mate);

/** Finds places for plots around fixed ones. Every search is a bounded scan, however crowded the town is. */
function fitAdditions(fixed: TownLayout, ids: string[], old: TownLayout): TownLayout | null {
  const grid = occupied(fixed);
  const additions = shortMoves(grid, ids, old) ?? shortMoves(grid, ids.toReversed(), old) ?? pack(grid, ids, old);
  return additions && { ...fixed, ...additions };
}

/** Moves one plot after the other to the closest free centre. The reversed order serves narrow gaps. */
function shortMoves(free: CentreGrid, ids: string[], old: TownLayout): TownLayout | null {
  const grid = free.slice();
  const placed: TownLayout = {};
  for (const id of ids) {
    const spot = closest(grid, old[id]!);
    if (!spot) return null;
    placed[id] = spot;
    block(grid, spot);
  }
  return placed;
}

/** Fills the free space from one corner, along one axis first: eight ways, of which the first with enough room serves. */
function pack(free: CentreGrid, ids: string[], old: TownLayout): TownLayout | null {
  for (let variant = 0; variant < 8; variant++) {
    const slots = packed(free, variant);
    if (slots.length < ids.length) continue;
    const placed: TownLayout = {};
    for (const id of ids) {
      let best = 0;
      for (let i = 1; i < slots.length; i++) {
        if (distance(slots[i]!, old[id]!) < distance(slots[best]!, old[id]!)) best = i;
      }
      placed[id] = slots.splice(best, 1)[0]!;
    }
    return placed;
  }
  return null;
}

function packed(free: CentreGrid, variant: number): Centre[] {
  const grid = free.slice();
  const slots: Centre[] = [];
  for (let i = 0; i < grid.length; i++) {
    const { x: a, y: b } = centre(i);
    const x = variant & 1 ? GRID_MIN + GRID_MAX - a : a;
    const y = variant & 2 ? GRID_MIN + GRID_MAX - b : b;
    const slot = variant & 4 ? { x: y, y: x } : { x, y };
    if (grid[cell(slot.x, slot.y)]) continue;
    slots.push(slot);
    block(grid, slot);
  }
  return slots;
}

/** Refits a saved layout around the plots that the town gained since; null when nothing fits. */
export function preview(p: Pick<Commander, 'layout'>, saved: TownLayout | null | undefined): LayoutPreview | null {
  if (!saved) return null;
  const ids = Object.keys(p.layout);
  const kept = ids.filter((id) => Object.hasOwn(saved, id));
  const extras = ids.filter((id) => !Object.hasOwn(saved, id)).sort();
  const planned: TownLayout = Object.fromEntries(kept.map((id) => [id, saved[id]!]));

  // Newer plots stay where they are as long as the rest can be fitted around them.
  const fixed = { ...planned };
  const pending = extras.filter((id) => {
    if (!fits(fixed, id, p.layout[id]!)) return true;
    fixed[id] = p.layout[id]!;
    return false;
  });
  const fitted =
    fitAdditions(fixed, pending, p.layout) ??
    (pending.length < extras.length ? fitAdditions(planned, extras, p.layout) : null);
  if (!fitted) return null;

  const layout = copy(p.layout, fitted);
  const moved = ids.filter((id) => distance(layout[id]!, p.layout[id]!) > 0);
  return { layout, moved, shifted: moved.filter((id) => extras.includes(id)) };
}

/** The plots of a layout, in its order, with the centres of another. */
const copy = (layout: TownLayout, centres = layout): TownLayout =>
  Object.fromEntries(
    Object.keys(layout).map((id) => {
      const { x, y } = centres[id]!;
      return [id, { x, y }];
    }),
  );

/** Whether a plot may stand there among the others of a layout. */
const fits = (layout: TownLayout, id: string, { x, y }: Centre): boolean =>
  isWhole(x, GRID_MIN, GRID_MAX) &&
  isWhole(y, GRID_MIN, GRID_MAX) &&
  Object.entries(layout).every(
    ([neighbour, spot]) => neighbour === id || Math.abs(spot.x - x) >= FOOTPRINT || Math.abs(spot.y - y) >= FOOTPRINT,
  );

/** Names the current layout in 32 bits (FNV-1a), so that a delayed tap cannot apply to another one. */
export function stamp(p: Pick<Commander, 'layout'>): number {
  let hash = 0x811c9dc5;
  for (const id of Object.keys(p.layout).sort()) {
    const { x, y } = p.layout[id]!;
    const text = `${id}:${x},${y};`;
    for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  }
  return hash >>> 0;
}

export function order(
  w: World,
  p: Commander,
  command: Order<'urbanFund' | 'urbanSave' | 'urbanLoad'>,
  services: Pick<EngineServices, 'pay'>,
): boolean {
  const record = p.urban ?? fresh();
  if (command.revision !== record.revision || command.stamp !== stamp(p)) return false;
  if (!apply(w, p, record, command, services)) return false;
  record.revision++;
  p.urban = record;
  return true;
}

function apply(
  w: World,
  p: Commander,
  record: UrbanRecord,
  command: Order<'urbanFund' | 'urbanSave' | 'urbanLoad'>,
  services: Pick<EngineServices, 'pay'>,
): boolean {
  if (command.type === 'urbanFund') return fund(w, p, record, command.id, services);
  const { type, index } = command;
  if (type === 'urbanSave' && index < PLANS) {
    record.plans[index] = copy(p.layout);
    return true;
  }
  if (type !== 'urbanLoad') return false;
  const proposal = preview(p, index === PLANS ? record.undo : record.plans[index]);
  if (!proposal || proposal.moved.length === 0) return false;
  record.undo = copy(p.layout);
  p.layout = proposal.layout;
  return true;
}

function fund(w: World, p: Commander, record: UrbanRecord, id: string, services: Pick<EngineServices, 'pay'>): boolean {
  if (!isLink(id) || record.funded.includes(id) || !ready(p, id) || !services.pay(w, p, price)) return false;
  record.funded.push(id);
  return true;
}

const isLink = (id: unknown): id is LinkId => typeof id === 'string' && Object.hasOwn(links, id);

/** Brings an older record to today's ground and number of plans; a layout that no longer stands there is given up. */
export function fitPlans({ urban }: Commander): void {
  if (!urban) return;
  const standing = (layout: TownLayout | null = null): TownLayout | null =>
    layout && Object.entries(layout).every(([id, spot]) => fits(layout, id, spot)) ? layout : null;
  urban.plans = Array.from({ length: PLANS }, (_, i) => standing(urban.plans[i]));
  urban.undo = standing(urban.undo);
}

/** Saved layouts are checked by themselves: a landmark that they hold may be in storage now. */
export function check(w: World, known: (id: string) => boolean): void {
  const layoutHolds = (layout: TownLayout | null): boolean =>
    layout === null ||
    (isRecord(layout) &&
      Object.hasOwn(layout, 'hq') &&
      Object.values(layout).every(isRecord) &&
      Object.entries(layout).every(([id, spot]) => known(id) && fits(layout, id, spot)));
  const holds = ({ revision, funded, plans, undo }: UrbanRecord): boolean =>
    isWhole(revision, 0) &&
    Array.isArray(funded) &&
    funded.every(isLink) &&
    isDistinct(funded) &&
    Array.isArray(plans) &&
    plans.length === PLANS &&
    plans.every(layoutHolds) &&
    layoutHolds(undo);
  if (w.players.some((p) => p.urban && !holds(p.urban))) throw new Error('Invalid city plan');
}

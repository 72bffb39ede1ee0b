/**
 * All of the town's picture that follows from its layout alone. Levels, jobs and time never change a scene, so it is
 * made once and kept with the canvas.
 */
import type { Plot } from '../../numbers/town-plots.ts';
import type { TownLayout } from '../../progression/urban/rules.ts';
import { GRID_MAX, GRID_MIN } from '../../progression/urban/tables.ts';
import { rand } from './drawing.ts';
import { cellKey, overlap, project } from './grid.ts';
import type { GroundPaths } from './ground/paving.ts';
import { LAST_CELL, type Streets, streets } from './ground/streets.ts';
import type { GroundCache } from './ground/tiles.ts';
import { trafficRoutes, type TrafficWalk } from './life/traffic.ts';
import { names } from './tables.ts';

/** A plot of the layout; in cells. */
export interface Site extends Plot {
  id: string;
}

/** Open ground beside a building: the barracks' parade square or the mill's field. */
export interface Yard extends Site {
  /** How well it lies; the lowest was taken. */
  score: number;
}

/** A piece of scenery; in world units. */
export interface Decor {
  x: number;
  y: number;
  /** Cell of the `props` sheet. */
  prop: number;
  size: number;
}

export interface CityScene extends Streets {
  /** Names the layout for caches. */
  sig: string;
  /** The layout that the scene was made for, entry by entry. */
  layout: Site[];
  land: number;
  /** Its buildings and landmarks, in cells and in world units. */
  sites: Site[];
  plots: Site[];
  decor: Decor[];
  yards: Yard[];
  routes: Streets['paths'];
  /** Made when traffic is first shown. */
  plan?: TrafficWalk[];
  /** Outlines of paving and streets, made when the ground is first drawn. */
  groundPaths?: GroundPaths;
  ground?: GroundCache;
  /** The plot being placed and where its centre may not stand. */
  placing?: string;
  mask?: Uint8Array;
}

/** Streets, yards and scenery keep this distance from a yard's or plot's middle. */
const REACH = 5;

const chebyshev = (a: Plot, b: Plot): number => Math.max(Math.abs(a.x - b.x), Math.abs(a.y - b.y));

function hasStreet(network: ReadonlySet<number>, x: number, y: number): boolean {
  for (let dy = -1; dy <= 1; dy++) {
    for (let dx = -1; dx <= 1; dx++) if (network.has(cellKey(x + dx, y + dy))) return true;
  }
  return false;
}

/** The best free ground beside a building: near it, and near the middle of the picture. */
function annex(
  id: string,
  sites: readonly Site[],
  yards: readonly Yard[],
  network: ReadonlySet<number>,
): Yard | undefined {
  const home = sites.find((site) => site.id === id);
  if (!home) return undefined;
  let best: Yard | undefined;
  for (let y = Math.max(GRID_MIN, home.y - REACH); y <= Math.min(GRID_MAX, home.y + REACH); y++) {
    for (let x = Math.max(GRID_MIN, home.x - REACH); x <= Math.min(GRID_MAX, home.x + REACH); x++) {
      const cell = { x, y };
      const score = Math.abs(x - y) + 0.8 * chebyshev(cell, home) + 0.1 * Math.abs(x + y - 30);
      if (best && score >= best.score) continue;
      if (sites.some((site) => overlap(site, cell)) || yards.some((yard) => overlap(yard, cell))) continue;
      if (!hasStreet(network, x, y)) best = { id, x, y, score };
    }
  }
  return best;
}

const GARDEN_PROPS = [3, 4, 5, 6, 9, 10];

/** Trees and bushes along the walls, and a few odds and ends between the houses. */
function scenery(sites: readonly Site[], yards: readonly Yard[], network: ReadonlySet<number>): Decor[] {
  const decor: Decor[] = [];
  for (let y = 0; y <= LAST_CELL; y++) {
    for (let x = 0; x <= LAST_CELL; x++) {
      const key = cellKey(x, y);
      const border = Math.min(x, y, LAST_CELL - x, LAST_CELL - y) < 3;
      if (rand(key) > (border ? 0.43 : 0.19) || network.has(key)) continue;
      const cell = { x, y };
      const room = Math.min(...sites.map((site) => chebyshev(site, cell)), Infinity);
      if (room <= 2 || yards.some((yard) => chebyshev(yard, cell) <= 2)) continue;
      const pick = rand(key + 150);
      const garden = room <= 3;
      decor.push({
        ...project(x, y),
        prop: garden ? GARDEN_PROPS[Math.floor(6 * pick)]! : Math.floor(4 * pick),
        size: (garden ? 40 : border ? 67 : 49) * (1 + 0.45 * rand(key + 65)),
      });
    }
  }
  return decor;
}

/** Whether a scene was made for exactly this layout; asked at every paint, so nothing is copied. */
function fits({ layout, land }: CityScene, town: TownLayout, newLand: number): boolean {
  if (land !== newLand) return false;
  let i = 0;
  for (const id in town) {
    const site = layout[i++];
    const { x, y } = town[id]!;
    if (site?.id !== id || site.x !== x || site.y !== y) return false;
  }
  return i === layout.length;
}

function build(layout: TownLayout, land: number): CityScene {
  const entries = Object.entries(layout).map(([id, { x, y }]) => ({ id, x, y }));
  const sites = entries.filter((site) => Object.hasOwn(names, site.id));
  const { paths, network } = streets(sites);
  const yards: Yard[] = [];
  for (const id of ['barracks', 'mill']) {
    const yard = annex(id, sites, yards, network);
    if (yard) yards.push(yard);
  }
  return {
    sig: `${JSON.stringify(layout)}/${land}`,
    layout: entries,
    land,
    sites,
    plots: sites.map(({ id, x, y }) => ({ id, ...project(x, y) })),
    paths,
    network,
    yards,
    decor: scenery(sites, yards, network),
    routes: trafficRoutes(paths),
  };
}

const scenes = new WeakMap<HTMLCanvasElement, CityScene>();

export const hasScene = (canvas: HTMLCanvasElement): boolean => scenes.has(canvas);

/** The scene of a town on its canvas. A new one keeps the old ground on show until its own is drawn. */
export function scene(canvas: HTMLCanvasElement, town: { layout?: TownLayout; land?: number }): CityScene {
  const layout = town.layout ?? {};
  const land = town.land ?? 0;
  const known = scenes.get(canvas);
  if (known && fits(known, layout, land)) return known;
  const made = build(layout, land);
  made.ground = known?.ground;
  scenes.set(canvas, made);
  return made;
}

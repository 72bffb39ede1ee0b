/** What a snapshot puts on the map, arranged for drawing; kept as long as lands, cities and alliances stay the same. */
import { seasonOf } from '../../../shared/drawing/daylight.ts';
import type { AllianceListing, PlayerSnapshot, Territory } from '../../snapshot.ts';
import type { MapChoices } from '../choices.ts';
import { type CityPlace, COLUMNS, type Point, SECTOR_HEIGHT, SECTOR_WIDTH, SECTORS } from '../../ground/geometry.ts';
import { outline } from './borders.ts';
import { position, type SitePlace } from './places.ts';
import { FREE_CITY, mint, STRANGER } from './tables.ts';

/** What a tap can mean. */
export type MapTarget =
  | number
  | { city: number }
  | { event: string }
  | { depot: number }
  | { army: number; sector: number };

export interface LandscapeOptions {
  canvas: HTMLCanvasElement;
  mini: HTMLCanvasElement;
  /** Shared with the map's panels, and older than any snapshot. */
  c: MapChoices;
  /** All lands, in the order of their numbers. */
  sites: Territory[];
  cities: CityPlace[];
  byId: Map<number, CityPlace>;
  groups: Map<number, AllianceListing>;
  /** The player's own alliance. */
  mine?: { id: number } | null;
  /** Lands that the weekly war occupies. */
  occupations: { has(id: number): boolean };
  marked: { has(id: number): boolean };
  s: PlayerSnapshot;
  /** Level of the outbreak on a land. */
  threat(t: Territory): number;
  /** The server's time, Unix milliseconds. */
  now(): number;
}

/** The lands of an alliance. */
export interface Domain {
  id: number;
  color: string;
  name: string;
  outline: Path2D;
  /** Its largest connected parts: their middle and how wide they are. */
  parts: { x: number; y: number; width: number; lands: number }[];
  sectors: number[];
}

export interface Scene extends LandscapeOptions {
  player: number;
  /** The season whose traces lie on the land, 0 to 3. */
  season: number;
  places: SitePlace[];
  /** Cities by sector. */
  towns: CityPlace[][];
  domains: Domain[];
  explored: Set<number>;
  harvested: Set<number>;
  /** The land of the player's only victory so far, or 0. */
  debut: number;
  /** What each sector shows that is painted once, as a text to compare. */
  looks: string[];
}

export const allianceColor = (scene: LandscapeOptions, id: number): string =>
  id === scene.mine?.id ? mint : scene.groups.get(id)?.color || STRANGER;

/** Colour of a city: the alliance's, or pale blue. */
export const cityColor = (scene: LandscapeOptions, q: CityPlace): string =>
  q.alliance ? allianceColor(scene, q.alliance) : FREE_CITY;

function connected(sectors: number[]): Domain['parts'] {
  const left = new Set(sectors);
  const parts: Domain['parts'] = [];
  for (const first of sectors) {
    if (!left.delete(first)) continue;
    const part = [first];
    for (const id of part)
      for (const next of [id - COLUMNS, id + COLUMNS, id % COLUMNS ? id + 1 : 0, id % COLUMNS === 1 ? 0 : id - 1])
        if (left.delete(next)) part.push(next);
    const spots = part.map((id): Point => ({ x: (id - 1) % COLUMNS, y: Math.floor((id - 1) / COLUMNS) }));
    const middle = spots.reduce((sum, p) => ({ x: sum.x + p.x / part.length, y: sum.y + p.y / part.length }), {
      x: 0,
      y: 0,
    });
    // The name lies on the part's own ground, on its widest row near the middle.
    let best = { x: middle.x, y: middle.y, width: 0, rank: -Infinity };
    for (const row of new Set(spots.map(({ y }) => y))) {
      const columns = spots.filter(({ y }) => y === row).map(({ x }) => x);
      columns.sort((a, b) => a - b);
      let start = 0;
      columns.forEach((x, i) => {
        if (columns[i + 1] === x + 1) return;
        const width = i - start + 1;
        const rank = width - Math.abs(row - middle.y) * 0.4;
        if (rank > best.rank) best = { x: (columns[start]! + x) / 2, y: row, width, rank };
        start = i + 1;
      });
    }
    parts.push({
      x: (best.x + 0.5) * SECTOR_WIDTH,
      y: (best.y + 0.5) * SECTOR_HEIGHT,
      width: best.width * SECTOR_WIDTH,
      lands: part.length,
    });
  }
  return parts.sort((a, b) => b.lands - a.lands).slice(0, 4);
}

let lands: { sites: Territory[]; places: SitePlace[] } | undefined;
let held: { key: string; domains: Domain[] } | undefined;

function placesOf(sites: Territory[]): SitePlace[] {
  if (lands?.sites !== sites) lands = { sites, places: sites.map(position) };
  return lands.places;
}

function domainsOf(options: LandscapeOptions): Domain[] {
  const sectors = new Map<number, number[]>();
  for (const { id, owner } of options.sites) if (owner) sectors.set(owner, [...(sectors.get(owner) ?? []), id]);
  const key = JSON.stringify([...sectors].map(([id, list]) => [id, allianceColor(options, id), ...list]));
  if (held?.key !== key)
    held = {
      key,
      domains: [...sectors].map(([id, list]) => ({
        id,
        color: allianceColor(options, id),
        name: options.groups.get(id)?.name ?? '',
        outline: outline(list),
        parts: connected(list),
        sectors: list,
      })),
    };
  return held.domains;
}

export function arrange(options: LandscapeOptions): Scene {
  const { sites, cities, s } = options;
  const towns: CityPlace[][] = Array.from({ length: SECTORS + 1 }, () => []);
  for (const q of cities) towns[q.sector]?.push(q);
  const outbreak = new Map(s.war?.outbreak?.sites.map((site) => [site.id, site]));
  const season = seasonOf(s.war?.season ?? 1);
  const { explored = [], harvested = [] } = s.world.field ?? {};
  const victories = (s.world.battles ?? []).filter(
    ({ won, attack }) => won && attack.some(({ player }) => player === s.player.id),
  );
  return {
    ...options,
    player: s.player.id,
    season,
    places: placesOf(sites),
    towns,
    domains: domainsOf(options),
    explored: new Set(explored),
    harvested: new Set(harvested),
    debut: victories.length === 1 ? victories[0]!.sector : 0,
    looks: sites.map(({ id, owner, name }) => {
      const { level = 0, shield, sealed } = outbreak.get(id) ?? {};
      const color = owner ? allianceColor(options, owner) : '';
      return `${season}${name}${color}${Math.round(level)}${shield}${sealed}${towns[id]!.map(
        (q) => `${q.id}.${q.hq}${cityColor(options, q)}`,
      ).join()}`;
    }),
  };
}

/** What one binding of the map holds: it lasts as long as the markup of one snapshot. */
import type { AllianceListing, Encounter, PlayerSnapshot, Territory, WorldArmy } from '../../snapshot.ts';
import type { Send } from '../../shell/sync.ts';
import type { MapChoices } from '../choices.ts';
import type { RampartGate } from '../events/gates.ts';
import { city, type CityPlace } from '../../ground/geometry.ts';
import type { Landscape } from '../landscape/renderer.ts';
import type { Plate } from '../landscape/stage.ts';

export type Listen = <E extends Event>(
  target: EventTarget,
  type: string,
  listener: (event: E) => void,
  options?: AddEventListenerOptions,
) => void;

export interface Life {
  s: PlayerSnapshot;
  c: MapChoices;
  send: Send;
  /** The map's element, with canvases and panels. */
  stage: HTMLElement;
  canvas: HTMLCanvasElement;
  picture: Landscape;
  /** The server's time, carried on. */
  now(): number;
  /** Listeners end with the binding, and so does the signal. */
  listen: Listen;
  signal: AbortSignal;
  sites: Territory[];
  cities: CityPlace[];
  byId: Map<number, CityPlace>;
  groups: Map<number, AllianceListing>;
  gates: RampartGate[];
  /** The second of the last pass over countdowns; −1 asks for one at the next frame. */
  second: number;
  /** What lies over the map: no name is written under it. */
  plates: Plate[];
  /** What the open panel covers of the map at its right and at its foot, px. */
  sheet: { right: number; bottom: number };
  /** When something ends that the server tells only when asked. */
  expiry: number;
  paintVisit?: () => void;
  paintBoard?: () => void;
}

const placed = new WeakMap<object, CityPlace[]>();

/** Two thousand cities are placed once for every list that the server sends, not once a snapshot. */
export function placeCities({ world }: PlayerSnapshot): CityPlace[] {
  const list = world.cities ?? [];
  let places = placed.get(list);
  if (!places) placed.set(list, (places = list.map(city)));
  return places;
}

/** The frontier defence is found among the encounters. */
export const eventNamed = ({ s }: Life, id: string | null | undefined): Encounter | undefined =>
  [s.world.frontier, ...s.world.encounters].find((event) => event?.id === id);

export const followed = ({ c, s }: Life): WorldArmy | undefined =>
  c.follow ? s.world.armies.find(({ id }) => id === c.follow!.id) : undefined;

/** Pixels a map unit. */
export const scaleOf = ({ canvas, c }: Life): number =>
  (Math.min(canvas.clientWidth, canvas.clientHeight) * c.zoom) / 500;

export const body = ({ stage }: Life, key: string): HTMLElement | null =>
  stage.querySelector(`#wm-${key}-panel .wm-body`);

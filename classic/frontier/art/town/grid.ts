import type { TownLayout } from '../../progression/town-layouts/rules.ts';
import type { Plot } from '../../engine/town-plots.ts';
import type { CityCamera } from '../../phone/state.ts';

// stand-in: town grid

/** The cell under a client point. */
export function cityPoint(_canvas: HTMLCanvasElement, _clientX: number, _clientY: number): Plot {
  return { x: 15, y: 15 };
}

/** Keeps the pan within the city, for the camera's zoom. */
export function limitCityPan(_canvas: HTMLCanvasElement, _cam: CityCamera): void {}

/** Scales the pan about a point after the zoom changed from `old`; with a pointer, y counts from the canvas centre. */
export function cityZoom(
  _canvas: HTMLCanvasElement,
  _cam: CityCamera,
  _old: number,
  _x: number,
  _y: number,
  _pointer: boolean,
): void {}

/** The pan that shows a cell in the middle of the free area. */
export function cityPan(_canvas: HTMLCanvasElement, _x: number, _y: number): Pick<CityCamera, 'panX' | 'panY'> {
  return { panX: 0, panY: 0 };
}

/** The free plot nearest to a point. */
export function nearestPlot(_town: { layout: TownLayout }, _id: string, _x = 15, _y = 15): Plot | null {
  return null;
}

/** The building, landmark, "astrolabe" or "out" and district under a client point. */
export function buildingAt(_canvas: HTMLCanvasElement, _clientX: number, _clientY: number): string | null {
  return null;
}

/** The producer whose harvest bubble is under a client point. */
export function cityHarvestAt(_canvas: HTMLCanvasElement, _clientX: number, _clientY: number): string | undefined {
  return undefined;
}

/** The action of the shortcut under a client point, "hero:" and an id. */
export function cityShortcutAt(_canvas: HTMLCanvasElement, _clientX: number, _clientY: number): string | undefined {
  return undefined;
}

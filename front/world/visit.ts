/** A guest's view of a city on the map. */
import type { AllianceListing, StateSnapshot } from '../snapshot.ts';
import type { MapCamera } from './camera/rules.ts';
import type { CityPlace } from './geometry.ts';

export interface VisitOptions {
  /** The body of the visit panel, `wm-visit`. */
  body: HTMLElement;
  /** `target` is the city's commander, `visitCam` how it is looked at. */
  c: MapCamera;
  s: StateSnapshot;
  byId: Map<number, CityPlace>;
  groups: Map<number, AllianceListing>;
  mine?: { id: number } | null;
  /** Ends with the map's binding, and takes all listeners along. */
  signal: AbortSignal;
}

/** Fills the panel; answers what to call for each frame while it is open. */
export function visit(options: VisitOptions): () => void {
  return () => {};
}

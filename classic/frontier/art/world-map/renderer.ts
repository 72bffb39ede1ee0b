import type { PhoneMapCamera } from '../../phone/state.ts';
import type { BoardView } from './canvas-state.ts';

export { stage } from './canvas-state.ts';

/** One paint of the board. */
export interface WorldPaintOptions extends Partial<PhoneMapCamera> {
  lang?: string;
  /** Animation clock, ms. */
  time?: number;
  /** Play seconds; replaces the extrapolated time. */
  worldTime?: number;
  selected?: number;
  /** Key of the followed operation. */
  follow?: string | null;
  /** For a projector: public information at larger sizes. */
  wall?: boolean;
}

/** Draws the board. */
export function drawWorld(_canvas: HTMLCanvasElement, _v: BoardView, _options: WorldPaintOptions = {}): void {
  // stand-in: world map
}

import type { SeatPrivate } from '../../engine/snapshots.ts';

/** Draws a live breach defence. */
export function drawBreach(
  _canvas: HTMLCanvasElement,
  _breach: NonNullable<SeatPrivate['breach']['live']>,
  _options: { me: string; lang?: string; time?: number },
): void {
  // stand-in: breach renderer
}

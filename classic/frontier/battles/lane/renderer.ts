import type { LaneBattleView } from './rules.ts';

/** Draws a lane battle; without one the canvas is cleared. */
export function drawBattle(
  _canvas: HTMLCanvasElement,
  _battle: LaneBattleView | null,
  _options: { time?: number; lang?: string },
): void {
  // stand-in: lane battle renderer
}

/** What lies beyond the board: its land runs on to a coast, and then there is sea. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { type Area, CONTINENT } from '../../../../shared/drawing/close-land.ts';
import { reachesOut, shores } from '../../../../shared/drawing/shores.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';

/** What a view shows of the continent, in its units. */
export function landArea({ x, y, s, w, h }: WorldCamera, v: Pick<BoardView, 'w'>): Area {
  const unit = CONTINENT / (s * v.w);
  return { left: -x * unit, top: -y * unit, right: (w - x) * unit, bottom: (h - y) * unit };
}

/** Paints all that lies beyond the board, if the view shows any of it. */
export function surroundings(
  c: Context,
  g: WorldCamera,
  v: BoardView,
  washes: readonly string[],
  season: number,
  ratio: number,
): void {
  const area = landArea(g, v);
  if (!reachesOut(area)) return;
  c.save();
  c.translate(g.x, g.y);
  shores(c, area, (g.s * v.w) / CONTINENT, ratio, season);
  c.restore();
  for (const wash of washes) {
    c.fillStyle = wash;
    c.fillRect(0, 0, g.w, g.h);
  }
}

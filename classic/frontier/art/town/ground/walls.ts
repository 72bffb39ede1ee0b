import type { Context } from '../../../../../shared/drawing/canvas.ts';
import type { WorldPoint } from '../grid.ts';

/**
 * The front walls and the gate of the citadel's picture stand before all that lies inside them. Their upper edge runs
 * from the gate's beam to both sides.
 */
const GATE_TOP = { x: 35, y: 508 };
const WALL_SLOPE = 0.625;

/** How far a point of the town lies behind the front walls; below 0 it is in sight. */
export const behindWalls = (x: number, y: number): number =>
  y - GATE_TOP.y + WALL_SLOPE * Math.max(0, Math.abs(x) - GATE_TOP.x);

/** Leaves out what the walls hide of the town. */
export function clipToSight(c: Context): void {
  const { x, y } = GATE_TOP;
  const far = 4000;
  c.beginPath();
  c.moveTo(-x, y);
  c.lineTo(x, y);
  c.lineTo(x + far, y - WALL_SLOPE * far);
  c.lineTo(-x - far, y - WALL_SLOPE * far);
  c.clip();
}

/** How far the front walls reach down from their upper edge. */
const WALL_HEIGHT = 65;
/** From the middle of a plot to its front corner. */
const PLOT_FRONT = 80;
/** Only the plot at the gate reaches behind the walls; the signs of the districts outside hang before the rest of them. */
const FRONT_SIDE = 170;

let front: Path2D | undefined;

/** Shows the front walls again, over the plots that reach behind them; `ground` draws the whole ground. */
export function frontWalls(c: Context, plots: readonly WorldPoint[], ground: () => void): void {
  if (!plots.some(({ x, y }) => behindWalls(x, y + PLOT_FRONT) > 0)) return;
  c.save();
  c.clip((front ??= frontPath()));
  ground();
  c.restore();
}

function frontPath(): Path2D {
  const { x, y } = GATE_TOP;
  const side = FRONT_SIDE;
  const rise = WALL_SLOPE * side;
  return new Path2D(
    `M${-x} ${y}H${x}l${side} ${-rise}v${WALL_HEIGHT}l${-side} ${rise}H${-x}l${-side} ${-rise}v${-WALL_HEIGHT}z`,
  );
}

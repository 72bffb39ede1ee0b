import type { March } from '../../battles/march/rules.ts';
import type { World } from '../../ground/records.ts';

/** A point of the board in tile units, and how much of the way lies behind it. */
interface RoadPoint {
  x: number;
  y: number;
  p: number;
}

type RoadMarch = Pick<March, 'from' | 'tile' | 'start' | 'end' | 'kind' | 'truck' | 'contact'>;
type Point = Pick<RoadPoint, 'x' | 'y'>;

/** The march of a truck, or of its interceptor. */
export const marchOf = (w: Pick<World, 'marches'>, x: { id: string }, kind: 'freight' | 'intercept') =>
  w.marches.find((m) => m.kind === kind && m.truck === x.id);

/** Where a freight or intercept march is at a play time. Also runs on the phone's snapshot. */
export function position(v: Pick<World, 'w'> & { marches: readonly RoadMarch[] }, m: RoadMarch, t: number): RoadPoint {
  const carrier =
    m.kind === 'intercept' ? v.marches.find((x) => x.kind === 'freight' && x.truck === m.truck) : undefined;
  const from = centre(v.w, m.from);
  if (!carrier) return towards(from, centre(v.w, m.tile), (t - m.start) / (m.end - m.start));
  // It meets the truck where that will be at contact, then rides beside it.
  const contact = m.contact!;
  const truck = position(v, carrier, Math.max(t, contact));
  return towards(from, { x: truck.x + 0.38, y: truck.y - 0.32 }, (t - m.start) / (contact - m.start));
}

const centre = (width: number, tile: number): Point => ({ x: (tile % width) + 0.5, y: Math.floor(tile / width) + 0.5 });

function towards(from: Point, to: Point, part: number): RoadPoint {
  const p = Math.min(1, Math.max(0, part));
  return { x: from.x + (to.x - from.x) * p, y: from.y + (to.y - from.y) * p, p };
}

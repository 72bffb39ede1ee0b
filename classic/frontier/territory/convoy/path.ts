import { tileOf } from '../../ground/lookups.ts';
import type { Realm } from '../../ground/records.ts';
import type { March } from '../../battles/march/rules.ts';
import type { SupplyConvoy } from './rules.ts';

/** A place on the map in tile units; the tile (x, y) has its centre at (x + 0.5, y + 0.5). */
interface MapPoint {
  x: number;
  y: number;
}

/** `p` is the progress of the convoy, 0 to 1. */
type ConvoyPoint = MapPoint & { p: number };

type Route = Pick<SupplyConvoy, 'from' | 'tile' | 'depart' | 'end'>;

/** Where the convoy is. It waits for its departure and then bows to one side of the straight line. */
export function convoyPoint(w: Pick<Realm, 'tiles'>, c: Route, time: number): ConvoyPoint {
  const p = Math.max(0, Math.min(1, (time - c.depart) / (c.end - c.depart)));
  const a = tileOf(w, c.from);
  const b = tileOf(w, c.tile);
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const d = Math.hypot(dx, dy) || 1;
  const bend = Math.sin(Math.PI * p) * Math.min(1.65, 0.15 * d) * (c.from < c.tile ? 1 : -1);
  return { x: a.x + 0.5 + dx * p - (dy * bend) / d, y: a.y + 0.5 + dy * p + (dx * bend) / d, p };
}

/** Where an escort is: on a straight line to its meeting point, from then on with the convoy. */
export function convoyUnitPoint(
  w: Pick<Realm, 'tiles'>,
  c: Route,
  m: Pick<March, 'from' | 'start' | 'arrival'>,
  time: number,
): ConvoyPoint {
  const arrival = m.arrival!;
  const meeting = convoyPoint(w, c, Math.max(time, arrival));
  if (time >= arrival) return meeting;
  const part = Math.max(0, (time - m.start) / (arrival - m.start));
  const home = tileOf(w, m.from);
  const x = home.x + 0.5;
  const y = home.y + 0.5;
  return { x: x + (meeting.x - x) * part, y: y + (meeting.y - y) * part, p: meeting.p };
}

/** The tile under a point, or the nearest one for a point beyond the edge. */
export function nearest(w: Pick<Realm, 'w' | 'h'>, point: MapPoint): number {
  const clamp = (value: number, size: number) => Math.max(0, Math.min(size - 1, Math.floor(value)));
  return clamp(point.y, w.h) * w.w + clamp(point.x, w.w);
}

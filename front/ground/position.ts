/** Where marching armies are, and how long things still take. */
import type { WorldArmy } from '../snapshot.ts';
import type { Point } from './geometry.ts';

type Marching = Pick<WorldArmy, 'phase' | 'depart' | 'due' | 'from' | 'travel'>;

/** "1:02:05" or "02:05"; seconds round up, so that nothing reads 00:00 before it is over. */
export function remaining(until: number, clock: number): string {
  const seconds = Math.ceil(Math.max(0, until - clock) / 1000);
  const two = (n: number): string => String(n).padStart(2, '0');
  const hours = seconds >= 3600 ? `${Math.floor(seconds / 3600)}:` : '';
  return `${hours}${two(Math.floor(seconds / 60) % 60)}:${two(seconds % 60)}`;
}

const between = (a: Point, b: Point, share: number): Point => ({
  x: a.x + (b.x - a.x) * share,
  y: a.y + (b.y - a.y) * share,
});

/** Start and end of the way an army is on. */
export function leg(army: Marching, home: Point, target: Point): [start: Point, end: Point] {
  if (army.phase !== 'return') return [army.from ?? home, target];
  if (army.from) return [army.from, home];
  // Called back halfway: only the time of the way home tells how far it had come.
  const share = Math.min(1, (army.due - army.depart) / (army.travel || 1));
  return [between(home, target, share), home];
}

/** The army's place at a moment, and nothing else of what stands there; null when its city or its target is unknown. */
export function marchPosition(
  army: Marching,
  home: Point | null | undefined,
  target: Point | null | undefined,
  clock: number,
): Point | null {
  if (!home || !target) return null;
  if (army.phase === 'rally') return { x: home.x, y: home.y };
  if (army.phase !== 'out' && army.phase !== 'return') return { x: target.x, y: target.y };
  const share = Math.min(1, Math.max(0, (clock - army.depart) / Math.max(1, army.due - army.depart)));
  const [start, end] = leg(army, home, target);
  return between(start, end, share);
}

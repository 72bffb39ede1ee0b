/** Taps on what stands still. */
import type { Frame } from './stage.ts';
import type { MapTarget, Scene } from './scene.ts';
import { sectorsIn } from './land.ts';
import { CITIES_FROM, citySize, SITES_FROM, siteSize } from './sizes.ts';

/** The frontmost site or city whose picture contains a point of the canvas. */
export function standingHit(scene: Scene, { width, height, z }: Frame, u: number, v: number): MapTarget | null {
  // The middle of the canvas shows scene.c, so the tap is measured from there and divided by the
  // scale. With z = 4, a tap 40 px right of the middle lies 10 map units east of scene.c.x.
  const [x, y] = [scene.c.x + (u - width / 2) / z, scene.c.y + (v - height / 2) / z];
  let found: MapTarget | null = null;
  let front = -Infinity;
  const test = (px: number, py: number, w: number, h: number, size: number, id: MapTarget): void => {
    if (Math.abs(x - px) * z > w / 2 || Math.abs(y - py) * z > h / 2) return;
    const depth = py * z + 0.35 * size;
    // Depth grows towards the foot of the canvas, so the lower picture wins. At equal depth the
    // later one tested wins, which puts a city before the site of its own sector.
    if (depth < front) return;
    front = depth;
    found = id;
  };
  for (const id of sectorsIn({ left: x, right: x, top: y, bottom: y }, Math.max(14, 40 / z))) {
    const p = scene.places[id - 1];
    const towns = scene.towns[id]!;
    if (p && (z >= SITES_FROM || p.major)) {
      const size = siteSize(scene, p, z);
      test(p.x, p.y, size * 0.85, size * 0.88, size, id);
    }
    for (const q of towns) {
      const friend = q.id === scene.player || (!!scene.mine && q.alliance === scene.mine.id);
      // Below CITIES_FROM a stranger's city gets size 0 and cannot be hit.
      const size = z >= CITIES_FROM || q.id === scene.player ? citySize(z, friend) : friend ? 16 : 0;
      if (size) test(q.x, q.y, size * 0.85, size * 0.88, size, { city: q.id });
    }
  }
  return found;
}

/** Runs in the browser: the strategic map at its fullest, dragged by a finger. */
import type { CityTuple, PlayerSnapshot, WorldArmy } from '../../../front/snapshot.ts';
import { freshChoices } from '../../../front/world/choices.ts';
import { city } from '../../../front/ground/geometry.ts';
import { landscape } from '../../../front/world/landscape/renderer.ts';
import { frameTimes } from './frame-times.ts';

const CITIES = 2000;
const MARCHES = 100;
const FRAMES = 90;

/**
 * Fills the given snapshot in place with cities and marches before it times the map, so a second
 * call with the same snapshot would add the marches again.
 */
export async function drag(canvas: HTMLCanvasElement, s: PlayerSnapshot, zoom: number): Promise<number[]> {
  const { world, social } = s;
  const known = world.cities!;
  const groups = new Map(social.alliances.map((group) => [group.id, group]));
  const owners = [0, ...groups.keys()];
  const taken = new Set(known.map(([, , , slot]) => slot));
  // New ids lie above the highest known one and so clash with none: if that is 40, slot 3 gets id
  // 44.
  const first = 1 + Math.max(...known.map(([id]) => id));
  for (let slot = 0; known.length < CITIES; slot++)
    if (!taken.has(slot))
      known.push([first + slot, `Cité ${slot}`, owners[slot % owners.length]!, slot, slot % 16] satisfies CityTuple);
  for (let i = 0; i < MARCHES; i++) {
    // 97 and 2000 have no common factor, so the hundred marches set out from different cities.
    const [player, , alliance] = known[(i * 97) % CITIES]!;
    const travel = 300_000;
    // At most nine tenths of the way is done, so every march is still out for at least 30 s. March
    // 3 left 0.11 * 0.9 of 300 s ago, which is 29.7 s.
    const depart = s.now - travel * ((i * 0.37) % 1) * 0.9;
    const march = {
      id: 5000 + i,
      player,
      alliance,
      sector: 1 + ((i * 173) % 500),
      phase: 'out',
      count: 5 + i,
    } as const;
    world.armies.push({ ...march, power: 9, depart, due: depart + travel, travel } satisfies WorldArmy);
  }
  const cities = known.map(city);
  const camera = freshChoices(s.player.id, 1, { sector: 263, x: 230, y: 270 });
  const start = performance.now();
  const map = landscape({
    canvas,
    mini: document.createElement('canvas'),
    c: camera,
    sites: social.territories!,
    cities,
    byId: new Map(cities.map((q) => [q.id, q])),
    groups,
    mine: social.alliance,
    occupations: new Set(),
    marked: new Set([263]),
    s,
    threat: () => 0,
    // The clock runs on from the snapshot's time, so the armies move while frames are drawn.
    now: () => s.now + performance.now() - start,
  });
  const { clientWidth: width, clientHeight: height } = canvas;
  // Pixels to a unit of the map: 400 pixels at zoom 2 give 1.6, and a swipe of 12 pixels then
  // moves the camera by 7.5.
  const z = (Math.min(width, height) * zoom) / 500;
  return frameTimes((i) => {
    // A quick swipe of 12 pixels a frame.
    camera.x = 230 + (i * 12) / z;
    camera.y = 270 - (i * 5) / z;
    map.draw({ width, height, z, ratio: 2 });
  }, FRAMES);
}

import { inTurn } from '../../../../../shared/arithmetic.ts';
import { rand } from '../drawing.ts';
import type { WorldPoint, WorldRect } from '../grid.ts';
import type { Figure } from './figures.ts';

/** One figure that goes to and fro on a route for ever. */
export interface TrafficWalk {
  path: readonly WorldPoint[];
  /** Left out in the overview. */
  extra: boolean;
  car: boolean;
  seed: number;
  /** Seconds by which it is ahead of the animation clock. */
  offset: number;
  /** Street cells a second. */
  speed: number;
  /** Seconds at each end. */
  pause: number;
  /** The figure as it was drawn last; moved at every paint. */
  actor: Figure;
}

const vertex = (point: WorldPoint): string => `${point.x},${point.y}`;

/** The street graph: neighbours by vertex. */
function graph(paths: readonly (readonly WorldPoint[])[]): Map<string, WorldPoint[]> {
  const links = new Map<string, WorldPoint[]>();
  const link = (from: WorldPoint, to: WorldPoint) => {
    const key = vertex(from);
    const known = links.get(key);
    if (known) known.push(to);
    else links.set(key, [to]);
  };
  for (const path of paths) {
    for (let i = 1; i < path.length; i++) {
      link(path[i - 1]!, path[i]!);
      link(path[i]!, path[i - 1]!);
    }
  }
  return links;
}

/** The shortest way, listed from the goal back to the start; empty when there is none. */
function way(links: ReadonlyMap<string, WorldPoint[]>, start: WorldPoint, goal: WorldPoint): WorldPoint[] {
  const origin = new Map<string, WorldPoint | null>([[vertex(start), null]]);
  const queue = [start];
  const target = vertex(goal);
  for (const point of queue) {
    if (vertex(point) === target) break;
    for (const next of links.get(vertex(point)) ?? []) {
      if (origin.has(vertex(next))) continue;
      origin.set(vertex(next), point);
      queue.push(next);
    }
  }
  const route: WorldPoint[] = [];
  if (!origin.has(target)) return route;
  for (let point: WorldPoint | null = goal; point; point = origin.get(vertex(point)) ?? null) route.push(point);
  return route;
}

/** A route from every street's end, and from the gate, to another end. */
export function trafficRoutes(paths: readonly (readonly WorldPoint[])[]): WorldPoint[][] {
  if (!paths.length) return [];
  const links = graph(paths);
  const ends = [...paths.map((path) => path[0]!), paths[0]!.at(-1)!];
  return ends
    .map((end, i) => way(links, end, inTurn(ends, i + 1 + Math.floor(rand(i + 41) * (ends.length - 1)))))
    .filter((route) => route.length > 1);
}

function plan(routes: readonly (readonly WorldPoint[])[]): TrafficWalk[] {
  const walks: TrafficWalk[] = [];
  const add = (walk: Omit<TrafficWalk, 'actor'>, size: number) =>
    walks.push({
      ...walk,
      actor: { x: 0, y: 0, dx: 1, dy: 1, moving: false, seed: walk.seed, citizen: walk.seed % 4, size },
    });
  routes.forEach((path, i) => {
    const walkers = Math.min(4, 1 + Math.floor(path.length / 5));
    for (let j = 0; j < walkers; j++) {
      const seed = 19 * i + j + 3;
      add(
        {
          path,
          extra: j > 0,
          car: false,
          seed,
          offset: 79 * rand(seed),
          speed: 0.47 + 0.36 * rand(seed + 110),
          pause: 1 + 3 * rand(seed + 49),
        },
        26 + 7 * rand(seed + 17),
      );
    }
    if (path.length < 3) return;
    const speed = 1.12 + 0.55 * rand(i + 135);
    add({ path, extra: false, car: true, seed: i, offset: 93 * rand(i + 550), speed, pause: 0.9 }, 47);
  });
  return walks;
}

/** Moves a walk's figure to where it is after so many seconds: out, a pause, back, a pause. */
function travel({ path, speed, pause, actor }: TrafficWalk, elapsed: number): void {
  const last = path.length - 1;
  const leg = last / speed + pause;
  const back = elapsed % (2 * leg) >= leg;
  const gone = Math.min(last, (elapsed % leg) * speed);
  const distance = back ? last - gone : gone;
  const i = Math.min(last - 1, Math.floor(distance));
  const from = path[i]!;
  const to = path[i + 1]!;
  actor.x = from.x + (to.x - from.x) * (distance - i);
  actor.y = from.y + (to.y - from.y) * (distance - i);
  const way = back ? -1 : 1;
  actor.dx = way * Math.sign(to.x - from.x);
  actor.dy = way * Math.sign(to.y - from.y);
  actor.moving = gone < last;
}

/** The figures in the streets now. The list and its figures live until the next call. */
export function traffic(
  scene: { routes: readonly (readonly WorldPoint[])[]; plan?: TrafficWalk[] },
  t: number,
  era: number,
  overview: boolean,
  { left, top, right, bottom }: WorldRect,
): Figure[] {
  scene.plan ??= plan(scene.routes);
  const actors: Figure[] = [];
  for (const walk of scene.plan) {
    // Each era brings more cars.
    if (walk.car ? walk.seed % 2 === 1 && walk.seed > 2 + era : overview && walk.extra) continue;
    travel(walk, t + walk.offset);
    const { actor } = walk;
    // Opposite directions pass each other on opposite sides.
    const side = walk.car ? 1 / 3 : 1;
    actor.x -= 15 * side * actor.dy;
    actor.y += 9 * side * actor.dx;
    if (actor.x < left - 44 || actor.x > right + 44 || actor.y < top - 22 || actor.y > bottom + 52) continue;
    if (walk.car) {
      const model = (walk.seed + 1) % Math.min(4, 2 + era);
      actor.citizen = (actor.dx === actor.dy ? 4 : 8) + model;
      actor.size = model === 3 ? 57 : 47;
    }
    actors.push(actor);
  }
  return actors;
}

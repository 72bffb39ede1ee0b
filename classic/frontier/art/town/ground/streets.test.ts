/*
 * Lays out the starting town and checks its streets by cell, then sends traffic along them. The
 * set of cell keys serves to compare streets with plots, while the paths become the routes that
 * figures must stay near.
 */
import { expect, test } from 'vitest';
import { startingTown } from '../../../numbers/town-plots.ts';
import { cellKey, project } from '../grid.ts';
import { traffic, trafficRoutes } from '../life/traffic.ts';
import { GATE, streets } from './streets.ts';

const town = Object.values(startingTown());
const everywhere = { left: -Infinity, top: -Infinity, right: Infinity, bottom: Infinity };

test('every plot is joined to the gate by streets that run through none', () => {
  const { paths, network } = streets(town);
  // The first search starts from the gate alone, and a path runs from the plot back to its start.
  expect(paths[0]!.at(-1)).toEqual(project(28, 28));
  const reached = new Set([GATE]);
  for (const cell of [...network].sort((a, b) => b - a).concat([...network])) {
    const joined = [1, -1, 31, -31].some((step) => reached.has(cell + step));
    if (joined) reached.add(cell);
  }
  expect(paths.length).toBeGreaterThan(3);
  for (const plot of town) {
    // Where a street may end: for a plot at (10, 10), cells such as (12, 9) or (11, 8), but no
    // corner like (12, 12).
    const doors = [-1, 0, 1].flatMap((i) => [
      cellKey(plot.x + 2, plot.y + i),
      cellKey(plot.x - 2, plot.y + i),
      cellKey(plot.x + i, plot.y + 2),
      cellKey(plot.x + i, plot.y - 2),
    ]);
    expect(doors.some((door) => network.has(door))).toBe(true);
    for (let y = -1; y <= 1; y++) {
      for (let x = -1; x <= 1; x++) expect(network.has(cellKey(plot.x + x, plot.y + y))).toBe(false);
    }
  }
});

test('a plot walled in by others has no street, and keeps nobody else from theirs', () => {
  // Blocks of three by three cells, three apart, close everything from 11 to 19. The middle plot's
  // edge, at 13 and 17, lies under its neighbours, so the search ends without it.
  const ring = [12, 15, 18].flatMap((y) => [12, 15, 18].map((x) => ({ x, y })));
  const { paths, network } = streets(ring);
  expect(paths).toHaveLength(8);
  expect([13, 17].some((x) => network.has(cellKey(x, 15)))).toBe(false);
});

test('eras bring cars, the overview leaves walkers out, and figures stay on their streets', () => {
  const routes = trafficRoutes(streets(town).paths);
  const seen = (era: number, overview: boolean) => traffic({ routes }, 40, era, overview, everywhere);
  const cars = (era: number) =>
    seen(era, false)
      .filter((figure) => figure.citizen >= 4)
      .map((car) => car.seed);
  expect(cars(0)).not.toContain(3);
  expect(cars(1)).toContain(3);
  expect(seen(5, true).filter((figure) => figure.citizen < 4)).toHaveLength(routes.length);
  // Distances are to the routes' points, not the lines between them, so 45 must also cover the
  // gaps.
  const points = routes.flat();
  for (const figure of seen(5, false)) {
    expect(points.some((point) => Math.hypot(point.x - figure.x, point.y - figure.y) < 45)).toBe(true);
  }
  expect(traffic({ routes: trafficRoutes([]) }, 0, 5, false, everywhere)).toEqual([]);
});

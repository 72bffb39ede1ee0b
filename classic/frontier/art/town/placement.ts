/*
 * Draws the guides shown while a building is being moved: the field of free cells with the
 * neighbours' footprints, the outline of the plot in hand and a dashed line to its partner. The
 * renderer calls them in that order, inside a context already scaled to world units. Line widths
 * are therefore divided by the scale s, which keeps them constant on the screen.
 */
import type { Placement } from '../../phone/kit/phone.ts';
import type { TownLayout } from '../../progression/urban/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import { GRID_MAX, GRID_MIN } from '../../progression/urban/tables.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { diamond, lettering } from './drawing.ts';
import { cellKey, overlap, plotMask, project } from './grid.ts';
import type { CityScene, Site } from './scene.ts';

const GOOD = '#5ff08a';
const BAD = '#ff5a4d';

/** Shows where the plot's centre may stand, and what the other plots cover. */
export function planningGrid(
  c: Context,
  town: { layout?: TownLayout },
  placement: Placement,
  others: readonly Site[],
  s: number,
  scene: CityScene,
): void {
  // The mask depends on the town and on which plot is moved, not on where it is held, so it stays
  // in the scene through a drag and is rebuilt only for another id.
  if (!scene.mask || scene.placing !== placement.id) {
    scene.placing = placement.id;
    scene.mask = plotMask(town, placement.id);
  }
  const middle = project(14, 14);
  diamond(c, middle.x, middle.y, 14, '#0f1a3059', '#f6ecd3b3', 2 / s);
  // Dots aim at 1.55 screen pixels: 3.1 units at s = 0.5, but held at 5 for s = 0.25, where it
  // would be 6.2.
  const radius = clamp(1.55 / s, 1.6, 5);
  c.fillStyle = '#ffffffb8';
  c.beginPath();
  for (let y = GRID_MIN; y <= GRID_MAX; y++) {
    for (let x = GRID_MIN; x <= GRID_MAX; x++) {
      if (scene.mask[cellKey(x, y)]) continue;
      const point = project(x, y);
      // Starts a new subpath at the arc's first point; without it a line would join each dot to
      // the one before.
      c.moveTo(point.x + radius, point.y);
      c.arc(point.x, point.y, radius, 0, 2 * Math.PI);
    }
  }
  c.fill();
  for (const other of others) {
    const { x, y } = project(other.x, other.y);
    if (overlap(other, placement)) diamond(c, x, y, 2, '#ff5a4d4d', BAD, 3 / s);
    else diamond(c, x, y, 2, '#0f1a3040', '#f6ecd359', 1 / s);
  }
}

/** The footprint of the plot in hand at (x, y), with four handles. */
export function outline(c: Context, x: number, y: number, valid: boolean, s: number, t: number): void {
  const color = valid ? GOOD : BAD;
  diamond(c, x, y, 2, `${color}40`, color, 2 / s);
  // Swings between 0.975 and 1.025, so a side handle moves 3.2 units either way.
  const reach = 1 + 0.025 * Math.sin(4 * t);
  c.fillStyle = '#fff';
  c.strokeStyle = '#14213d';
  c.lineWidth = 1.4 / s;
  for (const [dx, dy] of [
    [128, 0],
    [-128, 0],
    [0, 80],
    [0, -80],
  ] as const) {
    c.beginPath();
    c.arc(x + dx * reach, y + dy * reach, 4.2 / s, 0, 2 * Math.PI);
    c.fill();
    c.stroke();
  }
}

/** Leads from the plot in hand to the building with which it forms a link, if that stands. */
export function linkPartner(c: Context, town: { layout?: TownLayout }, placement: Placement, s: number): void {
  const partner = town.layout?.[urban.other(placement.id) ?? ''];
  if (!partner) return;
  // Green takes both a valid spot and nearness; a near partner still shows amber while the spot is
  // invalid.
  const good = placement.valid && urban.near(placement, partner);
  const color = good ? GOOD : '#ffb73d';
  const from = project(placement.x, placement.y);
  const to = project(partner.x, partner.y);
  c.lineWidth = 3 / s;
  c.strokeStyle = color;
  c.setLineDash([7 / s, 5 / s]);
  c.beginPath();
  c.moveTo(from.x, from.y - 30);
  c.lineTo(to.x, to.y - 30);
  c.stroke();
  // The dash pattern stays in the context, so it is cleared before the ring.
  c.setLineDash([]);
  c.beginPath();
  c.ellipse(to.x, to.y, 94, 54, 0, 0, 2 * Math.PI);
  c.stroke();
  lettering(c, good ? '✓' : '↔', to.x, to.y - 65, 24 / s, color);
}

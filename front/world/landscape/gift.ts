/** The provisions of a depot: a gift that opens its lid when the player takes a share of it. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { Depot } from '../../snapshot.ts';
import type { Point } from '../../ground/geometry.ts';
import type { MapChoices } from '../choices.ts';
import { cutout, gleam } from './atlas.ts';
import type { Stage } from './stage.ts';

/** Its lid is up after this time, and the goods come out, ms. */
export const LID = 260;
/** It sinks again from here to there, ms. */
const SHUTS = [1250, 1500] as const;
/** Where the lid ends, in shares of the picture: left, front corner, right. */
const RIM = [
  [0, 0.5],
  [0.46, 0.6],
  [1, 0.5],
] as const;

/** It keeps clear of the pack and its sign. */
export function giftPlace(site: Point, sector: number, pack?: Point & { sector: number }): Point {
  const side = pack?.sector === sector && pack!.x > site.x ? -1 : 1;
  return { x: site.x + 5.4 * side, y: site.y + 4 };
}

/** Remembers when the player took each share; those of the first snapshot were taken before. */
export function noteShares(choices: MapChoices, depots: readonly Depot[], now: number): void {
  const before = choices.shares;
  const mine = depots.filter((depot) => depot.mine);
  choices.shares = new Map(mine.map(({ id }) => [id, before ? (before.get(id) ?? now) : -Infinity]));
}

const age = ({ shares }: MapChoices, id: string, clock: number): number => clock - (shares?.get(id) ?? -Infinity);

/** Each frame counts now. */
export function isOpening({ shares }: MapChoices, clock: number): boolean {
  if (shares) for (const at of shares.values()) if (clock - at < SHUTS[1]) return true;
  return false;
}

/** How far its lid is up, 0 to 1. */
function lidOf({ scene, clock, calm }: Stage, id: string): number {
  const since = age(scene.c, id, clock);
  if (calm || since > SHUTS[1]) return 0;
  const up = clamp(since / LID, 0, 1);
  return (1 - (1 - up) ** 2) * (1 - clamp((since - SHUTS[0]) / (SHUTS[1] - SHUTS[0]), 0, 1));
}

export function gift(stage: Stage, id: string, x: number, y: number, r: number): void {
  const { c, ratio } = stage;
  const open = lidOf(stage, id);
  if (!open) return void cutout(c, 'ui-icons', 5, x, y, r, ratio);
  const size = r * (1 + 0.35 * open);
  const part = (edge: number): void => {
    c.beginPath();
    c.moveTo(-size, edge * size);
    for (const [u, v] of RIM) c.lineTo((u - 0.5) * size, (v - 0.5) * size);
    c.lineTo(size, edge * size);
    c.clip();
    cutout(c, 'ui-icons', 5, 0, 0, size, ratio);
  };
  c.save();
  c.translate(x, y);
  c.save();
  part(1);
  c.restore();
  gleam(c, 0, -0.06 * size, 0.68 * size * open, '#fff0a0', 1);
  // It turns over its left corner.
  c.translate(-0.4 * size, -0.42 * size * open);
  c.rotate(-0.55 * open);
  c.translate(0.4 * size, 0);
  part(-1);
  c.restore();
}

/**
 * A land changes hands before the player's eyes: its new flag falls from above, the colour runs from its foot to every
 * border, the border lights up once, and the colour sinks into the ground. Lasts two and a half seconds, and says nothing
 * that the map does not show afterwards, so a calm map leaves it out.
 */
import { clamp } from '../../../shared/drawing/canvas.ts';
import { cellPath } from './borders.ts';
import type { SitePlace } from './places.ts';
import { allianceColor, type Scene } from './scene.ts';
import { siteSize } from './sizes.ts';
import { DETAILS_FROM, near, type Stage } from './stage.ts';
import { gold } from './tables.ts';

/** Since the change was seen, ms: the flag stands, the colour has reached every border, the border is dark again, all is over. */
const PLANTED = 280;
const FLOODED = 1180;
const LIT = [980, 1780] as const;
const SUNK = 2500;
/** The flag shrinks to its place, ms. */
const SHRINKS = [1300, 1800] as const;
/** The painted ground takes its new colour where the running one hides the change, ms. */
const SETTLES = 1050;

/** Pixels that the flag falls; and how much larger it is meanwhile. */
const FALL = 90;
const LARGER = 1.1;
/** Map units from a flag to the farthest corner of its land. */
const REACH = 27;
const WHITE = '#fffdf0';

/** 0 before, 1 after. */
const between = ([from, to]: readonly [number, number], age: number): number => clamp((age - from) / (to - from), 0, 1);

const age = ({ c }: Scene, clock: number, sector: number): number => clock - (c.changes.get(sector) ?? -Infinity);

/** Whether the painted ground still shows the land's last owner. */
export const isHeldBack = (scene: Scene, clock: number, sector: number): boolean => age(scene, clock, sector) < SETTLES;

/** Each frame counts now. */
export function isChanging(scene: Scene, clock: number): boolean {
  for (const at of scene.c.changes.values()) if (clock - at < SUNK) return true;
  return false;
}

/** Where a land's flag stands, in pixels from its site. */
export const flagFoot = (size: number): readonly [x: number, y: number] => [0.34 * size, -0.02 * size];

/** How high above its place a flag is, and how many times as large. */
export function planting({ scene, clock, calm }: Stage, sector: number): { lift: number; scale: number } {
  const since = calm ? Infinity : age(scene, clock, sector);
  if (since > SHRINKS[1]) return { lift: 0, scale: 1 };
  return { lift: FALL * (1 - Math.min(1, since / PLANTED) ** 2), scale: 1 + LARGER * (1 - between(SHRINKS, since)) };
}

/** Under the flags. */
export function floods(stage: Stage): void {
  const { scene, X, Y, z, clock, calm } = stage;
  if (calm || z < DETAILS_FROM) return;
  for (const sector of scene.c.changes.keys()) {
    const place = scene.places[sector - 1];
    const since = age(scene, clock, sector);
    if (place && since > PLANTED && since < SUNK && near(stage, X(place.x), Y(place.y), 14 * z))
      flood(stage, place, since);
  }
}

function flood({ c, scene, X, Y, z }: Stage, place: SitePlace, since: number): void {
  const { id, owner } = place.t;
  const color = owner ? allianceColor(scene, owner) : gold;
  const [dx, dy] = flagFoot(siteSize(scene, place, z) / z);
  const path = cellPath(id);
  const r = REACH * (1 - (1 - between([PLANTED, FLOODED], since)) ** 2);
  const left = 1 - between([FLOODED, SUNK], since);
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  c.save();
  c.clip(path);
  c.beginPath();
  c.ellipse(place.x + dx, place.y + dy, r, 0.8 * r, 0, 0, 7);
  c.globalAlpha = 0.34 * left;
  c.fillStyle = color;
  c.fill();
  // Its front is a wave: stronger colour, and a bright line that runs ahead.
  for (const [width, ink, alpha] of [
    [4.5, color, 0.4],
    [2, color, 0.7],
    [0.6, WHITE, 1],
  ] as const) {
    c.globalAlpha = alpha * left;
    c.lineWidth = width;
    c.strokeStyle = ink;
    c.stroke();
  }
  c.restore();
  const flash = since < LIT[0] ? 0 : 1 - between(LIT, since);
  if (flash) {
    c.lineJoin = 'round';
    for (const [width, ink, alpha] of [
      [14, color, 0.5],
      [6, WHITE, 1],
    ] as const) {
      c.globalAlpha = alpha * flash;
      c.lineWidth = (width * (1.4 - 0.4 * flash)) / z;
      c.strokeStyle = ink;
      c.stroke(path);
    }
  }
  c.restore();
}

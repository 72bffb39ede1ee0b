/**
 * A land changes hands before the player's eyes: its new flag falls from above, the colour runs from its foot to every
 * border, the border lights up once, and the colour sinks into the ground. Lasts two and a half seconds, and says nothing
 * that the map does not show afterwards, so a calm map leaves it out.
 *
 * A commander's first land is greeted by all lands of the alliance: a second wave runs on through them, lights up their
 * common border, and raises each flag once.
 */
import { clamp, type Context } from '../../../shared/drawing/canvas.ts';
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

/** When the wave through all lands sets out, when the colour behind it sinks, and when its light goes out, ms. */
const GREETS = 950;
const DRAINS = [1500, 2500] as const;
const GREETED = [2700, 3600] as const;
/** While it runs so many units past a flag, that one rises, up to so many times its size more. */
const PASSES = 45;
const RISES = 0.9;

/** Pixels that the flag falls; and how much larger it is meanwhile. */
const FALL = 90;
const LARGER = 1.1;
/** Map units from a flag to the farthest corner of its land. */
const REACH = 27;
/** Waves are rings on the ground: so much less high than wide. */
const FLAT = 0.8;
const WHITE = '#fffdf0';

/** 0 before, 1 after. */
const between = ([from, to]: readonly [number, number], age: number): number => clamp((age - from) / (to - from), 0, 1);

const age = ({ c }: Scene, clock: number, sector: number): number => clock - (c.changes.get(sector) ?? -Infinity);

/** Whether the painted ground still shows the land's last owner. */
export const isHeldBack = (scene: Scene, clock: number, sector: number): boolean => age(scene, clock, sector) < SETTLES;

/** Each frame counts now. */
export function isChanging(scene: Scene, clock: number): boolean {
  for (const at of scene.c.changes.values()) if (clock - at < SUNK) return true;
  return greeting(scene, clock) > 0;
}

/** How far the wave for a first land has come from its flag, in map units; 0 when there is none. */
function greeting(scene: Scene, clock: number): number {
  const { debut, places, mine } = scene;
  if (!debut || !mine || places[debut - 1]!.t.owner !== mine.id) return 0;
  const since = age(scene, clock, debut);
  const s = (since - GREETS) / 1000;
  return s > 0 && since < GREETED[1] ? 6 + 34 * s + 32 * s * s : 0;
}

/** Where a land's flag stands, in pixels from its site. */
export const flagFoot = (size: number): readonly [x: number, y: number] => [0.34 * size, -0.02 * size];

/** How high above its place a flag is, and how many times as large. */
export function planting({ scene, clock, calm }: Stage, sector: number): { lift: number; scale: number } {
  const since = calm ? Infinity : age(scene, clock, sector);
  if (since > SHRINKS[1]) return { lift: 0, scale: calm ? 1 : 1 + RISES * rising(scene, clock, sector) };
  return { lift: FALL * (1 - Math.min(1, since / PLANTED) ** 2), scale: 1 + LARGER * (1 - between(SHRINKS, since)) };
}

/** How far up an alliance's flag is that greets a first land, 0 to 1. */
function rising(scene: Scene, clock: number, sector: number): number {
  const wave = greeting(scene, clock);
  if (!wave) return 0;
  const [{ x, y, t }, from] = [scene.places[sector - 1]!, scene.places[scene.debut - 1]!];
  if (t.owner !== scene.mine!.id) return 0;
  return Math.sin(Math.PI * clamp((wave - Math.hypot(x - from.x, (y - from.y) / FLAT)) / PASSES, 0, 1));
}

/** Under the flags. */
export function floods(stage: Stage): void {
  const { scene, X, Y, z, clock, calm } = stage;
  if (calm || z < DETAILS_FROM) return;
  const wave = greeting(scene, clock);
  if (wave) greet(stage, wave);
  for (const sector of scene.c.changes.keys()) {
    const place = scene.places[sector - 1];
    const since = age(scene, clock, sector);
    if (place && since > PLANTED && since < SUNK && near(stage, X(place.x), Y(place.y), 14 * z))
      flood(stage, place, since);
  }
}

/** A wave's front: map units wide, how strong, and whether it is the bright line that runs ahead. */
const FRONT = [
  [4.5, 0.4, false],
  [2, 0.7, false],
  [0.6, 1, true],
] as const;

interface Wave {
  x: number;
  y: number;
  r: number;
  color: string;
  /** What has not faded yet of its front, and of the colour behind it, 0 to 1. */
  front: number;
  behind: number;
}

/** Colour that has come so far from a point, within a border. */
function flow(c: Context, border: Path2D, { x, y, r, color, front, behind }: Wave): void {
  c.save();
  c.clip(border);
  c.beginPath();
  c.ellipse(x, y, r, FLAT * r, 0, 0, 7);
  c.globalAlpha = 0.34 * behind;
  c.fillStyle = color;
  c.fill();
  for (const [width, alpha, bright] of FRONT) {
    c.globalAlpha = alpha * front;
    c.lineWidth = width;
    c.strokeStyle = bright ? WHITE : color;
    c.stroke();
  }
  c.restore();
}

/** A border's light: pixels wide, and how strong. */
const GLOW = [14, 0.5] as const;
const LINE = [6, 1] as const;

function shine(c: Context, border: Path2D, z: number, color: string, strength: number): void {
  c.lineJoin = 'round';
  for (const [width, alpha] of [GLOW, LINE]) {
    c.globalAlpha = alpha * strength;
    c.lineWidth = (width * (1.4 - 0.4 * strength)) / z;
    c.strokeStyle = width === LINE[0] ? WHITE : color;
    c.stroke(border);
  }
}

function flood({ c, scene, X, Y, z }: Stage, place: SitePlace, since: number): void {
  const { id, owner } = place.t;
  const color = owner ? allianceColor(scene, owner) : gold;
  const [dx, dy] = flagFoot(siteSize(scene, place, z) / z);
  const path = cellPath(id);
  const r = REACH * (1 - (1 - between([PLANTED, FLOODED], since)) ** 2);
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  const left = 1 - between([FLOODED, SUNK], since);
  flow(c, path, { x: place.x + dx, y: place.y + dy, r, color, front: left, behind: left });
  const flash = since < LIT[0] ? 0 : 1 - between(LIT, since);
  if (flash) shine(c, path, z, color, flash);
  c.restore();
}

/** The wave through all lands of the alliance, and the border that it has lit. */
function greet({ c, scene, X, Y, z, clock }: Stage, r: number): void {
  const domain = scene.domains.find(({ id }) => id === scene.mine!.id);
  const { x, y } = scene.places[scene.debut - 1]!;
  if (!domain) return;
  const since = age(scene, clock, scene.debut);
  const front = 1 - between(GREETED, since);
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  flow(c, domain.outline, { x, y, r, color: domain.color, front, behind: 1 - between(DRAINS, since) });
  c.beginPath();
  c.ellipse(x, y, r, FLAT * r, 0, 0, 7);
  c.clip();
  shine(c, domain.outline, z, domain.color, front);
  c.restore();
}

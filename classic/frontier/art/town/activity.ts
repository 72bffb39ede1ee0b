/** What shows that a building is at work, and the ornaments that it has earned. All in world units off its plot. */
import { eraFor } from '../../progression/eras/rules.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { RICH_DETAIL } from './construction-site.ts';
import { easeWork, glow, lettering, loopWork, sprite } from './drawing.ts';
import type { Town, TownTask } from './renderer.ts';
import { civicColors } from './tables.ts';
import { BRANCH_OF, drill } from './tasks.ts';

/**
 * All that one building's effects need for a frame. `finery` and `signs` measure their offsets
 * from (x, y), whereas `ornaments` gets no site and draws around the canvas origin.
 */
interface ActiveSite {
  c: Context;
  id: string;
  x: number;
  y: number;
  town: Town;
  /** Animation clock, s. */
  t: number;
  /**
   * Zero holds back the `settled` signs; the `early` ones show at any level.
   */
  level: number;
  /** Its construction. */
  job: TownTask | undefined;
  /**
   * `finery` only asks whether it is zero, the workshop compares it with RICH_DETAIL.
   */
  detail: number;
}

/** Puffs that rise and spread; `drift` is where one ends. */
function smoke(
  { c, t }: Pick<ActiveSite, 'c' | 't'>,
  x: number,
  y: number,
  count: number,
  rate: number,
  drift: { x: number; y: number },
  opacity: number,
  color = '#4c4b58',
): void {
  for (let j = 0; j < count; j++) {
    // The share j / count spaces the puffs evenly: of 8 puffs, the third runs a quarter of a cycle
    // ahead of the first.
    const f = loopWork(rate * t + j / count);
    // Size grows from 8.5 at f = 0 to 28.9 at f = 1, while the opacity falls to zero, so that a
    // puff has faded out before it starts again below.
    glow(c, x + drift.x * f, y + drift.y * f, 1.7 * (5 + 12 * f), color, 2 * opacity * (1 - f));
  }
}

/** Sparks that rise from a point and sway on their way. */
function sparks(
  { c, t }: Pick<ActiveSite, 'c' | 't'>,
  x: number,
  y: number,
  count: number,
  height: number,
  width: number,
  color: string,
): void {
  // Each spark's alpha is a share of the caller's, so a fade set outside still holds; it is put
  // back at the end.
  const before = c.globalAlpha;
  c.fillStyle = color;
  for (let j = 0; j < count; j++) {
    const f = loopWork(0.34 * t + 0.618 * j);
    // Zero at both ends of the rise and full halfway, which hides the jump back to the start.
    c.globalAlpha = before * Math.sin(Math.PI * f);
    const size = 3.2 - 1.6 * f;
    c.fillRect(x + width * Math.sin(2.4 * j + 3 * f) - size / 2, y - height * f, size, size);
  }
  c.globalAlpha = before;
}

function soldiers(c: Context, x: number, y: number, count: number, gap: number, size: number, t: number): void {
  for (let k = 0; k < count; k++) {
    // The pictures repeat after four soldiers, and adding k to the phase keeps them from bobbing
    // in step.
    sprite(c, 'units', k % 4, x + gap * k, y + 2 * Math.sin(8 * t + k), size);
  }
}

/** The headquarters' flag; (x, y) is the pole's foot. */
function standard(c: Context, x: number, y: number, t: number, level: number): void {
  const cloth = level >= 18 ? '#7d5fc0' : level >= 8 ? '#d25843' : '#2f7fd0';
  // Added to some points of the cloth and taken from others, this makes it ripple; the two corners
  // at the pole go without it and stay fixed.
  const wave = 3 * Math.sin(2.3 * t);
  c.lineCap = 'round';
  c.lineWidth = 3.4;
  c.strokeStyle = '#3a2a20';
  c.beginPath();
  c.moveTo(x, y);
  c.lineTo(x, y - 65);
  c.stroke();
  c.fillStyle = cloth;
  c.beginPath();
  c.moveTo(x + 1, y - 62);
  c.bezierCurveTo(x + 12, y - 67 + wave, x + 22, y - 57 - wave, x + 34, y - 61 + wave);
  c.lineTo(x + 29, y - 50 + wave);
  c.lineTo(x + 34, y - 39 + wave);
  c.bezierCurveTo(x + 22, y - 35 - wave, x + 12, y - 45 + wave, x + 1, y - 40);
  c.closePath();
  c.fill();
  c.lineWidth = 1;
  c.strokeStyle = '#1c183066';
  c.stroke();
  c.fillStyle = '#ffd45c';
  // Two diamonds: the knob on the pole stands still, the emblem follows the cloth by 0.3 of its
  // wave.
  for (const [dx, dy, r] of [
    [0, -68, 4],
    [15, -51 + 0.3 * wave, 5],
  ] as const) {
    c.beginPath();
    c.moveTo(x + dx, y + dy - r);
    c.lineTo(x + dx + r, y + dy);
    c.lineTo(x + dx, y + dy + r);
    c.lineTo(x + dx - r, y + dy);
    c.fill();
  }
}

/** What levels put on a building's corners, around the origin. */
export function ornaments(c: Context, level: number): void {
  // This one goes again at level 8, while the next stays from 12 on.
  if (level >= 4 && level <= 7) sprite(c, 'props', 6, -87, -23, 65);
  if (level >= 12) sprite(c, 'props', 9, 77, 0, 45);
  if (level === 25) sprite(c, 'village-elite', 0, -79, -12, 54);
}

/** What moves and shines of them, and the headquarters' flag. */
export function finery({ c, id, x, y, t, level, job, detail }: ActiveSite): void {
  if (id === 'hq' && detail && !job) standard(c, x + 87, y + 12, t, level);
  if (level >= 18) {
    for (const side of [-94, 94]) glow(c, x + side, y, 13 + 3 * Math.sin(3 * t), '#5ff4ff');
  }
  // Lies on the ornament that `ornaments` puts at (-79, -12) for the same level, so the two
  // positions must change together.
  if (level === 25) glow(c, x - 79, y - 12, 12 + 5 * Math.sin(2 * t), '#ffd45c');
}

/**
 * Draws one moment of a building's work. Nothing is kept between frames: all motion comes from
 * `t`.
 */
type Sign = (site: ActiveSite) => void;

const chimney: Sign = (site) => smoke(site, site.x + 33, site.y - 120, 8, 0.21, { x: 30, y: -55 }, 0.35);

/** Signs that also show while the first walls go up. */
const early: Record<string, Sign> = {
  foundry: chimney,
  power: chimney,
  hospital({ c, x, y, town, t }) {
    if (!town.healing && !town.wounded?.count) return;
    // Healing decides the colour even if wounded are still waiting.
    const color = town.healing ? '#5df08c' : '#ff8f7d';
    const top = y - 138 + 4 * Math.sin(3 * t);
    glow(c, x + 53, top, 26, color, 0.6);
    lettering(c, '✚', x + 53, top, 25, color);
  },
  lab({ c, x, y, town, t }) {
    if (town.study) glow(c, x, y - 105, 28 + 10 * Math.sin(3 * t), '#62f2ff');
  },
  barracks({ c, x, y, town, t }) {
    if (town.training) soldiers(c, x - 37.5, y + 29, 6, 15, 25, t);
  },
};

/**
 * By branch, as BRANCH_OF gives it, not by building id.
 */
const DRILL_COLORS: Record<string, string> = { infantry: '#9ad4ff', armor: '#ff9f4a', air: '#7dffd0' };

const drilling: Sign = ({ c, id, x, y, town, t }) => {
  const branch = BRANCH_OF[id]!;
  if (!drill(town, branch)) return;
  // Taking j from the phase lets the pulse run along the six lamps from left to right.
  for (let j = 0; j < 6; j++) glow(c, x - 48 + 19 * j, y + 37, 9 + 4 * Math.sin(5 * t - j), DRILL_COLORS[branch]!);
  if (id === 'infantry') soldiers(c, x - 37, y + 21, 4, 23, 30, t);
  if (id === 'armory') smoke({ c, t }, x + 39, y - 105, 5, 0.5, { x: 14, y: -38 }, 0.3);
};

/** Signs of buildings that stand. */
const settled: Record<string, Sign> = {
  hq(site) {
    const { c, x, y, t, level } = site;
    const era = eraFor(level);
    if (era < 2) return;
    for (const side of [-74, 74]) glow(c, x + side, y + 13, 18 + 3 * Math.sin(3 * t), civicColors[era]!);
    if (era >= 4) sparks(site, x, y - 38, 9, 132, 34, civicColors[era]!);
  },
  workshop(site) {
    const { c, x, y, town, t, job, detail } = site;
    // A construction stops the belt but not the glow of the forging below.
    if (town.factory?.queue.length && !job) {
      const u = loopWork(0.29 * t);
      c.fillStyle = '#20263a';
      c.fillRect(x + 14, y + 10, 65, 5);
      // The eased value starts from 0 at u = 0.12 and reaches 1 at u = 0.85, which carries the
      // piece 56 units along the belt.
      sprite(c, 'props', 4, x + 18 + 56 * easeWork((u - 0.12) / 0.73), y + 3, 23);
      if (detail >= RICH_DETAIL && u < 0.32) sparks(site, x + 18, y + 4, 2, 22, 9, '#ffdf6b');
    }
    if (town.forging) {
      glow(c, x, y - 55, 25 + 15 * Math.sin(7 * t), '#ff9838');
      c.fillStyle = '#ffc95e';
      for (let j = 0; j < 7; j++) {
        const f = loopWork(0.9 * t + j / 7);
        // Sparks fly in arcs: up to 46 units high at f = 0.5 and back down at f = 1. The middle
        // one, j = 3, goes straight up, the outer ones end 42 units aside.
        c.fillRect(x + (j - 3) * 14 * f, y - 55 - 46 * Math.sin(Math.PI * f), 3 - 2 * f, 3 - 2 * f);
      }
    }
  },
  refinery(site) {
    const { c, x, y, town, t } = site;
    if (!town.refining) return;
    glow(c, x, y - 106, 53 + 8 * Math.sin(3 * t), '#ff5fd2', 0.7);
    sparks(site, x, y - 70, 9, 90, 26, '#ffb0ec');
  },
  command({ c, x, y, t }) {
    // One ring every two seconds. At t = 3, f is 0.5: the ring is 34 units in half width and has
    // half of its alpha left.
    const f = (t % 2) / 2;
    const before = c.globalAlpha;
    c.globalAlpha = before * (1 - f);
    c.lineWidth = 2.4;
    c.strokeStyle = '#ffd45c';
    c.beginPath();
    c.ellipse(x - 16, y - 128, 19 + 30 * f, 0.52 * (19 + 30 * f), 0, 0, 2 * Math.PI);
    c.stroke();
    c.globalAlpha = before;
  },
  academyhall: ({ c, x, y, t }) => glow(c, x, y - 71, 18 + 5 * Math.sin(2 * t), '#b48cff'),
  infantry: drilling,
  armory: drilling,
  airfield: drilling,
};

/** What a building is busy with. */
export function signs(site: ActiveSite): void {
  // Only own keys count, so an id that matches something every object inherits finds no sign. The
  // two tables share no id, hence a building shows one sign at most.
  if (Object.hasOwn(early, site.id)) early[site.id]!(site);
  if (site.level && Object.hasOwn(settled, site.id)) settled[site.id]!(site);
}

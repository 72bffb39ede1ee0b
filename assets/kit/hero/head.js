/** The head of a hero: skull and features, hair, beard, and what is worn on it. */
import { common, egg, limb, melt } from '../../studio/fields.js';
import { linear } from '../../studio/palette.js';
import { FACE_AREA, paintFace } from './face.js';
import { BEARDS, HAIR, skull } from './hair.js';
import { GEAR } from './headgear/index.js';

/** The bare head: nose, cheeks, jaw and ears are sculpted, so that the light finds them. `square` makes a broad chin. */
function headField({ width: w = 1, jaw = 0.62, chin = 0, nose = 1, neck = 0.42, square = 0 }) {
  return (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 0.17, -0.05, 0.96 * w, 0.99, 0.99);
    const corner = jaw * 0.34 * square;
    d = melt(d, egg(side, y, z, corner, -0.46 - chin * 0.5, 0.2, jaw * 1.3 * w - corner, 0.56 + chin, 0.66), 0.42);
    d = melt(d, egg(x, y, z, 0, -0.86 - chin * 0.9, 0.6, 0.24 + 0.14 * square, 0.15, 0.2), 0.2);
    d = melt(d, egg(side, y, z, 0.5 * w, -0.32, 0.56, 0.29, 0.24, 0.25), 0.3);
    d = common(d, -egg(side, y, z, 0.4 * w, 0, 1.2, 0.3, 0.2, 0.2), 0.24);
    d = melt(d, limb(x, y, z, [0, 0.02, 0.9], [0, -0.26, 0.99], 0.05 * nose, 0.11 * nose), 0.14);
    d = melt(d, egg(side, y, z, 0.085 * nose, -0.28, 0.96, 0.075 * nose, 0.065 * nose, 0.08), 0.07);
    const ear = common(
      egg(side, y, z, 0.99 * w, -0.08, -0.08, 0.11, 0.24, 0.17),
      -egg(side, y, z, 1.09 * w, -0.07, -0.03, 0.06, 0.14, 0.09),
      0.05,
    );
    d = melt(d, ear, 0.08);
    return melt(d, limb(x, y, z, [0, -0.8, -0.15], [0, -1.75, -0.2], neck, neck * 1.12), 0.22);
  };
}

/** How hair lies under what is worn: a hat presses it down, a hood keeps it away from its opening. */
const PRESSED = {
  flat: (d, x, y) => common(d, y - 0.5, 0.04),
  helmet: (d, x, y, z, w) => common(d, y > 0.1 ? skull(x, y, z, 1.06, w) : -1, 0.02),
  hood: (d, x, y, z, w) => common(d, egg(x, y, z, 0, 0, 0.9, 0.8 * w, 0.98, 1.3), 0.05),
};

/** Draws the head round the origin; `fine` is the mesh step for soft parts. */
export function drawHead(m, hero, fine) {
  const { head, skin, gear = [], outfit } = hero;
  const w = head.width ?? 1;
  const worn = gear.map((name) => GEAR[name]);
  if (!worn.some(({ hides }) => hides === 'face')) {
    m.paintedBody(
      headField(head),
      [-1.25, -1.6, -1.2],
      [1.25, 1.3, 1.25],
      fine * 0.9,
      skin,
      paintFace(hero),
      FACE_AREA,
    );
    drawHair(m, hero, w, fine, PRESSED[worn.find(({ presses }) => presses)?.presses]);
  }
  for (const { draw } of worn) draw(m, { w, fine, outfit, hero });
}

function drawHair(m, { hair, beard }, w, fine, press) {
  const style = HAIR[hair.style];
  if (style) {
    const field = press ? (x, y, z) => press(style(x, y, z, w), x, y, z, w) : (x, y, z) => style(x, y, z, w);
    const [from, to] = [hair.colour, hair.tips ?? hair.colour].map(linear);
    /* Lighter on top; coloured tips blend in along `tipsFrom` to `tipsTo`, heights of the head. */
    const tint = (x, y, z, nx, ny) => {
      const light = 0.88 + 0.24 * Math.max(0, ny);
      const { tipsFrom = 0, tipsTo = -1.2 } = hair;
      const t = hair.tips ? Math.max(0, Math.min(1, (y - tipsFrom) / (tipsTo - tipsFrom))) : 0;
      return from.map((channel, i) => (channel + (to[i] - channel) * t) * light);
    };
    m.body(field, [-2.1, -2.6, -1.9], [2.1, 2.3, 1.4], fine, hair.colour, {
      shade: hair.glow ? 0 : 0.2,
      rough: 0.55,
      glow: hair.glow ?? 0,
      tint,
    });
  }
  if (!beard) return;
  const field = (x, y, z) => BEARDS[beard.style](x, y, z, w);
  m.body(field, [-1.2, -2.3, -0.3], [1.2, 0.2, 1.5], fine * 0.9, beard.colour ?? hair.colour, {
    shade: 0.2,
    rough: 0.6,
    tint: (x, y, z, nx, ny) => 0.88 + 0.24 * Math.max(0, ny),
  });
}

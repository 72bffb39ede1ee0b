/** What the games write and strike on their stage: words, bars, rings, blows. */
import { type Context, gleam, known, lay, NAVY, soft, still } from './canvas.ts';

const FONT = 'Bricolage, system-ui, sans-serif';

/** A number between 0 and 1 that belongs to i, so that particles keep their places. */
export const noise = (i: number): number => Math.abs(Math.sin(i * 12.9898 + 4.1) * 43_758.5453) % 1;

/**
 * Made at the first measurement and kept, so later ones need no new canvas.
 */
let ruler: Context | undefined;

function widthOf(text: string, font: string): number {
  ruler ??= document.createElement('canvas').getContext('2d')!;
  ruler.font = font;
  return ruler.measureText(text).width;
}

/**
 * `turn` is in radians and `alpha` multiplies what the context already has. Only `line` changes
 * the painted letters; the rest applies when the word is laid down.
 */
interface Wording {
  align?: 'center' | 'left' | 'right';
  turn?: number;
  alpha?: number;
  /** Width of the dark outline, as a share of the size. */
  line?: number;
  /** No wider than this. */
  most?: number;
  /** Grows from here on; a still is made only for the size. */
  scale?: number;
}

/** Heavy letters with a dark outline, on their base line. */
export function say(
  c: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  fill = '#fff',
  { align = 'center', turn = 0, alpha = 1, line = 0.24, most = Infinity, scale = 1 }: Wording = {},
): void {
  // The key names everything that changes the painted letters. An option that alters the painting
  // must join it, or a word would come back in another's looks.
  const key = `say ${text} ${size} ${fill} ${line}`;
  let word = known(key);
  if (!word) {
    const font = `800 ${size}px ${FONT}`;
    // One `size` wider than the text, half on each side, so that the outline has room. Below,
    // `word.w - size` takes this margin off again to get the text's own width.
    word = still(key, widthOf(text, font) + size, size * 2, (q) => {
      q.font = font;
      q.textAlign = 'center';
      q.lineJoin = 'round';
      if (line) {
        q.strokeStyle = NAVY;
        q.lineWidth = size * line;
        // The first stroke lies 0.06 of the size lower, which makes the outline heavier at the
        // foot. The fill comes last and covers the inner half of the strokes: at size 50 the
        // outline is 12 wide, of which 6 show.
        q.strokeText(text, 0, size * 0.46);
        q.strokeText(text, 0, size * 0.4);
      }
      q.fillStyle = fill;
      q.fillText(text, 0, size * 0.4);
    });
  }
  // Shrinks only when the text is too wide: 200 wide with `most` at 150 gives 0.75, even if
  // `scale` asks for more.
  const k = Math.min(scale, most / (word.w - size));
  // The still is centred on its point, so left-aligned text moves right by half its own width, 100
  // for a text of 200.
  const shift = align === 'left' ? (word.w - size) / 2 : align === 'right' ? (size - word.w) / 2 : 0;
  const before = c.globalAlpha;
  c.globalAlpha = before * alpha;
  // Upright words at their own size skip the transform. Otherwise the shift shrinks with the word,
  // so its edge stays at x, and the word turns about the middle of its base line.
  if (turn || k !== 1) {
    c.save();
    c.translate(x + shift * k, y);
    c.rotate(turn);
    c.scale(k, k);
    lay(c, word, 0, -size * 0.4);
    c.restore();
  } else lay(c, word, x + shift, y - size * 0.4);
  c.globalAlpha = before;
}

/** A sign with a white inner line, as on a house. */
export function plaque(
  c: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  fill = '#1d4189',
  color = '#fff',
  scale = 1,
): void {
  // `scale` stays out of the key: it applies only when the sign is laid down, so a growing sign
  // keeps one still.
  const key = `plaque ${text} ${size} ${fill} ${color}`;
  let sign = known(key);
  if (!sign) {
    const font = `750 ${size}px ${FONT}`;
    const w = widthOf(text, font) + size * 1.3;
    const h = size * 1.72;
    // The added pixels give the shadow room: it drops by 2, and 3 are free below.
    sign = still(key, w + 4, h + 6, (q) => {
      const box = (inset: number, drop: number, r: number): void => {
        q.beginPath();
        q.roundRect(-w / 2 + inset, -h / 2 + inset + drop, w - 2 * inset, h - 2 * inset, r);
      };
      q.fillStyle = '#0c1b4055';
      box(0, 2, 7);
      q.fill();
      q.fillStyle = fill;
      box(0, 0, 7);
      q.fill();
      q.strokeStyle = '#ffffffc4';
      q.lineWidth = 1.3;
      // The line is 1.3 wide and centred 2.3 inside the edge, so a rim of the fill remains around
      // it.
      box(2.3, 0, 5);
      q.stroke();
      q.font = font;
      q.fillStyle = color;
      q.textAlign = 'center';
      q.textBaseline = 'middle';
      q.fillText(text, 0, size * 0.06);
    });
  }
  lay(c, sign, x, y, scale);
}

/** A bar, `share` full, with a shield's points behind what is full. */
export function bar(
  c: Context,
  x: number,
  y: number,
  w: number,
  h: number,
  share: number,
  fill: string,
  shield = 0,
): void {
  const full = Math.min(1, Math.max(0, share));
  const box = (left: number, top: number, width: number, height: number): void => {
    c.beginPath();
    c.roundRect(left, top, width, height, height / 2);
    c.fill();
  };
  c.fillStyle = '#0c1b40';
  box(x - w / 2 - 1.5, y - 1.5, w + 3, h + 3);
  c.fillStyle = '#ffffff30';
  box(x - w / 2, y, w, h);
  if (full) {
    c.fillStyle = fill;
    // Never narrower than it is high, so the rounded ends keep their shape: a bar of 100 by 10
    // that is 3% full shows 10, not 3.
    box(x - w / 2, y, Math.max(h, w * full), h);
    c.fillStyle = '#ffffff50';
    // The gloss leaves out half a height at both ends, where the bar is round, and vanishes when
    // the full part is no longer than the bar is high.
    c.fillRect(x - w / 2 + h / 2, y + h * 0.16, Math.max(0, w * full - h), h * 0.26);
  }
  if (shield) {
    c.fillStyle = '#bdf6ff';
    // Begins one pixel inside the full part, so no gap shows. The extra 0.08 leaves a strip even
    // when the bar is full: up to 8 on a width of 100.
    c.fillRect(x - w / 2 + w * full - 1, y, w * Math.min(1 - full + 0.08, shield), h);
  }
}

/**
 * `width` is the stroke in pixels, `fill` the opacity of the inside, `dash` a pattern as
 * setLineDash takes it.
 */
interface Ring {
  width?: number;
  fill?: number;
  dash?: number[];
}

/** A ring on the ground; sizes that change every frame are drawn from one still. */
export function groundRing(
  c: Context,
  x: number,
  y: number,
  rx: number,
  ry: number,
  color: string,
  { width = 2.4, fill = 0.2, dash }: Ring = {},
): void {
  // Whole radii let a growing ring share stills: 40.2 and 40.4 both use the one for 40. Radii that
  // round to nothing draw nothing.
  const [a, b] = [Math.round(rx), Math.round(ry)];
  if (a < 1 || b < 1) return;
  const ring = still(`ring ${a} ${b} ${color} ${width} ${fill} ${dash}`, 2 * a + width + 8, 2 * b + width + 8, (q) => {
    q.beginPath();
    // An end angle of 7 is more than a full turn, so the ellipse closes.
    q.ellipse(0, 0, a, b, 0, 0, 7);
    q.globalAlpha = fill;
    q.fillStyle = color;
    q.fill();
    q.globalAlpha = 1;
    q.strokeStyle = `${NAVY}90`;
    q.lineWidth = width + 2.4;
    q.stroke();
    // Set only after the dark stroke, which therefore runs unbroken beneath the dashes and shows
    // 1.2 on either side.
    if (dash) q.setLineDash(dash);
    q.strokeStyle = color;
    q.lineWidth = width;
    q.stroke();
  });
  lay(c, ring, x, y);
}

/** Three looks of a blow, from its first moment to its last. */
const AGES = [0.15, 0.35, 0.6];

/** Star and splinters; `age` runs from 0 to 1. */
export function burst(c: Context, x: number, y: number, r: number, age: number, color = '#ffb43a', seed = 1): void {
  if (age < 0 || age >= 1) return;
  gleam(c, x, y, r * 1.7, color, 0.55 * (1 - age));
  // An age of 0.5 falls in the second third and gives 0.35. A blow thus needs three stills, not
  // one for every frame; the fading is done outside them.
  const stage = AGES[Math.min(2, Math.floor(age * 3))]!;
  const rays = 11;
  // Splinters reach 2.05 r at the last stage, and the still has 2.7 r on each side of its centre.
  const blow = still(`burst ${Math.round(r)} ${color} ${seed} ${stage}`, r * 5.4, r * 5.4, (q) => {
    const star = (size: number, inner: number, fill: string): void => {
      q.beginPath();
      for (let i = 0; i < rays * 2; i++) {
        // Odd points are the notches; even ones are tips of uneven length, from 0.68 to 1.1 of the
        // size.
        const far = i % 2 ? inner * size : size * (0.68 + 0.42 * noise(i + seed));
        const a = (i / rays) * Math.PI + seed;
        q.lineTo(Math.cos(a) * far, Math.sin(a) * far);
      }
      q.closePath();
      q.fillStyle = fill;
      q.fill();
    };
    star(r * (1.1 - 0.4 * stage), 0.46, color);
    star(r * (0.76 - 0.5 * stage), 0.5, '#fffbe6');
    q.lineCap = 'round';
    // The places depend on i alone, not on the stage, so each splinter flies on along its own ray
    // from one still to the next.
    for (let i = 0; i < rays + 5; i++) {
      const a = noise(i + 40) * 6.28;
      const far = noise(i + 9);
      const [near, end] = [r * (0.9 + stage * 0.7 * far), r * (1.15 + stage * 1.5 * far)];
      q.strokeStyle = i % 3 ? color : '#fffbe6';
      q.lineWidth = Math.max(1, r * 0.07 * (0.6 + noise(i + 70)));
      q.beginPath();
      q.moveTo(Math.cos(a) * near, Math.sin(a) * near);
      q.lineTo(Math.cos(a) * end, Math.sin(a) * end);
      q.stroke();
    }
  });
  c.save();
  // Full strength until an age of about 0.55, then an even fade to nothing at 1.
  c.globalAlpha *= Math.min(1, 2.2 * (1 - age));
  lay(c, blow, x, y);
  c.restore();
}

/** A shot on its way: its tail fades out behind the head at (x1, y1). */
export function streak(
  c: Context,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  width: number,
  color: string,
  alpha = 1,
): void {
  // One dart a colour, lying along the x axis; length, thickness and direction come from
  // stretching and turning it below.
  const dart = still(`dart ${color}`, 160, 16, (q) => {
    for (const [w, fill] of [
      [7, color],
      [3.5, '#fffbe6'],
    ] as const) {
      const g = q.createLinearGradient(-76, 0, 70, 0);
      // Two digits of opacity are appended, so the colour must be written as # and six digits; a
      // name or an rgb() would make addColorStop throw.
      g.addColorStop(0, `${fill}00`);
      g.addColorStop(1, fill);
      q.fillStyle = g;
      q.beginPath();
      q.moveTo(-76, 0);
      q.lineTo(72, -w);
      q.arc(72, 0, w, -Math.PI / 2, Math.PI / 2);
      q.closePath();
      q.fill();
    }
  });
  c.save();
  c.globalAlpha *= alpha;
  c.translate(x0, y0);
  c.rotate(Math.atan2(y1 - y0, x1 - x0));
  // The head fills 7 of the 8 pixels on each side of the axis, so 16/7 makes `width` half the
  // thickness of the shot. The picture runs `width` beyond (x1, y1).
  c.drawImage(dart.picture, 0, (-8 / 7) * width, Math.hypot(x1 - x0, y1 - y0) + width, (16 / 7) * width);
  c.restore();
}

/** Puffs behind something that runs; `t` in seconds lets them drift. */
export function dust(
  c: Context,
  x: number,
  y: number,
  size: number,
  { dir = -1, count = 5, color = '#e9cfa0', alpha = 0.6, t = 0 } = {},
): void {
  for (let i = 0; i < count; i++) {
    // Each puff goes from 0 to 1 in 0.625 seconds and starts again. On the way it grows, drifts
    // off and fades, so its jump back happens unseen.
    const k = (i / count + 1.6 * t) % 1;
    const r = size * (0.14 + 0.22 * k);
    const rise = r * 0.6 + size * 0.1 * Math.sin(i * 2.3);
    soft(c, x + dir * size * (0.1 + 0.8 * k), y - rise, r * 1.2, r, color, alpha * (1 - k), true);
  }
}

/** A dark fade behind words at an edge. */
export function band(c: Context, w: number, y: number, h: number, down: boolean): void {
  // Eight pixels across are enough, as the fade varies only from top to bottom and is stretched to
  // `w` below. Here y is the upper edge, not the middle.
  const fade = still(`band ${Math.round(h)} ${down}`, 8, h, (q) => {
    const g = q.createLinearGradient(0, -h / 2, 0, h / 2);
    g.addColorStop(down ? 1 : 0, '#0c1b40e0');
    g.addColorStop(down ? 0 : 1, '#0c1b4000');
    q.fillStyle = g;
    q.fillRect(-4, -h / 2, 8, h);
  });
  c.drawImage(fade.picture, 0, y, w, h);
}

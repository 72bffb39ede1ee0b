/** What strikes, heals and freezes, and the bar with the lanes' names. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { type Context, gleam, lay, layer, soft, still } from '../../../../shared/drawing/stage/canvas.ts';
import { burst, noise, say } from '../../../../shared/drawing/stage/marks.ts';
import { n } from '../../phone/kit/text.ts';
import { targetAt } from './defenders-renderer.ts';
import { CYAN, GOLD, ICE, RED } from './field-renderer.ts';
import type { BreachEffect } from './records.ts';
import type { Shot } from './renderer.ts';
import { LANES } from './tables.ts';

const MINT = '#6effbd';
const AMBER = '#ffb43a';

/** Seconds that an effect is seen, and its number. */
const SEEN = 1.1;
const COUNTED = 0.74;

/** The field under a freeze. */
export function frost({ c, w, wall, h, t, calm }: Shot): void {
  // The veil is brightest at both edges of the field and thin between them, and it ends at the
  // wall, so the defenders' band below stays clear.
  const veil = layer('frost', w, h, (q) => {
    const across = q.createLinearGradient(0, 0, w, 0);
    across.addColorStop(0, '#d8f8ff90');
    across.addColorStop(0.25, '#aeeaff38');
    across.addColorStop(0.75, '#aeeaff38');
    across.addColorStop(1, '#d8f8ff90');
    q.fillStyle = across;
    q.fillRect(0, 0, w, wall);
  });
  c.drawImage(veil, 0, 0, w, h);
  c.fillStyle = '#ffffffd0';
  for (let i = 0; i < 40; i++) {
    // Time moves a flake at its own speed, and the remainder by 1 sends it back to the top once it
    // has reached the wall. In calm mode time is left out, so the flakes hang still.
    const fall = calm ? noise(i + 7) : (noise(i + 7) + t * (0.12 + 0.1 * noise(i))) % 1;
    const size = 1.2 + 1.8 * noise(i + 3);
    c.fillRect(noise(i) * w + (calm ? 0 : 6 * Math.sin(t + i)), fall * wall, size, size);
  }
}

interface Blow {
  /**
   * The effect itself, not a coordinate; where it is drawn stands in `at`.
   */
  x: BreachEffect;
  /** Seconds since, and where. */
  age: number;
  at: { x: number; y: number };
}

/**
 * The keys also decide who draws an effect: `effects` hands these three kinds to `strike` and
 * every other kind to `cast`.
 */
const COLORS = { hit: AMBER, kill: GOLD, leak: RED } as const;

function strike({ c, scale }: Shot, { x, age, at }: Blow): void {
  const kind = x.kind as keyof typeof COLORS;
  // A hit is over after 0.28 s and the others after 0.61 s, though `effects` passes blows on for
  // 1.1 s; hence the return below.
  const part = age / (kind === 'hit' ? 0.28 : 0.61);
  if (part >= 1) return;
  // A leak without an amount cost the wall nothing to show: it flashes cyan instead of red, and
  // `numbers` skips it too.
  const color = kind === 'leak' && !x.amount ? CYAN : COLORS[kind];
  if (kind === 'hit') return burst(c, at.x, at.y, 8 * scale, part, color, 1 + (x.lane % 3));
  gleam(c, at.x, at.y, 42 * scale, color, 0.5 * (1 - part));
  burst(c, at.x, at.y, 17 * scale, part, color, 2 + x.lane);
  for (let i = 0; i < 4; i++) {
    // Four puffs start a quarter turn apart, each shifted a little by its noise, and drift
    // outwards while they grow and fade.
    const angle = 1.57 * i + noise(i);
    const far = 24 * scale * part;
    const r = 11 * scale * (0.5 + part);
    soft(c, at.x + Math.cos(angle) * far, at.y + Math.sin(angle) * far * 0.6, r, r, '#4a3b56', 0.34 * (1 - part), true);
  }
}

function ring(c: Context, x: number, y: number, rx: number, ry: number, color: string, width: number): void {
  c.strokeStyle = color;
  c.lineWidth = width;
  c.beginPath();
  // The canvas throws on a negative radius, so neither may drop below 1. An end angle of 7 is more
  // than a full turn, which closes the ellipse.
  c.ellipse(x, y, Math.max(1, rx), Math.max(1, ry), 0, 0, 7);
  c.stroke();
}

/** A beam runs down the lane and strikes everybody in it. */
function pulse(shot: Shot, lane: number, part: number): void {
  const { c, road, portal, wall, toX, toY, t, scale, calm } = shot;
  const x = toX(lane);
  // The head reaches the wall at part 0.65, about 0.72 s after the cast, and stays there while the
  // beam goes on narrowing and `cast` fades it.
  const head = portal + (wall - portal) * clamp(part / 0.65, 0, 1);
  const width = road * 0.34 * (1 - 0.6 * part);
  const beam = layer('beam', 40, 40, (q) => {
    const across = q.createLinearGradient(0, 0, 40, 0);
    for (const [at, color] of [
      [0, '#ff8ad000'],
      [0.3, '#ff9be0a0'],
      [0.5, '#ffffff'],
      [0.7, '#ff9be0a0'],
      [1, '#ff8ad000'],
    ] as const)
      across.addColorStop(at, color);
    q.fillStyle = across;
    q.fillRect(0, 0, 40, 40);
  });
  // `width` is half of what is drawn: the small square gradient is stretched to twice that, from
  // the portal down to the head.
  c.drawImage(beam, x - width, portal, 2 * width, head - portal);
  gleam(c, x, head, road * 0.5, '#ffb0ea', 0.8);
  for (let k = 0; k < 3; k++) ring(c, x, toY(0.25 + 0.3 * k), road * 0.5 * part, road * 0.17 * part, '#ffd6f4', 2.4);
  if (calm) return;
  c.strokeStyle = '#fff4fd';
  c.lineWidth = 1.8 * scale;
  for (const side of [-1, 1]) {
    c.beginPath();
    for (let i = 0; i <= 9; i++) {
      // The seed changes 18 times a second, so the lightning jumps instead of flowing. The term
      // with `side` gives the two bolts different jags.
      const jag = noise(i + 9 * side + Math.floor(18 * t)) * road * 0.3;
      c.lineTo(x + side * jag, portal + ((head - portal) * i) / 9);
    }
    c.stroke();
  }
}

const spark = (color: string, cross: boolean, size: number) =>
  still(`spark ${color} ${cross} ${Math.round(size)}`, size + 2, size + 2, (q) => {
    q.fillStyle = color;
    const [r, thin] = [size / 2, size / 6];
    q.fillRect(-thin, -r, 2 * thin, 2 * r);
    if (cross) q.fillRect(-r, -thin, 2 * r, 2 * thin);
  });

/** A power, on the lane or over the whole field. */
function cast(shot: Shot, { x, age }: Blow): void {
  const { c, w, h, wall, road, scale, toX, toY, calm } = shot;
  const part = age / SEEN;
  c.save();
  // Fades slowly at first: half way through, three quarters of the opacity is left. `effects`
  // drops whatever is older than SEEN, so this does not go below 0.
  c.globalAlpha = 1 - part * part;
  if (x.kind === 'blast') pulse(shot, x.lane, part);
  else if (x.kind === 'freeze') {
    const y = toY(0.45);
    gleam(c, w / 2, y, w * 0.6, ICE, 0.6 * (1 - part));
    for (const more of [0, 0.14])
      ring(c, w / 2, y, w * (part + more) * 0.75, h * (part + more) * 0.5, '#eafcff', 5 * (1 - part) + 1);
    // 32 steps of 0.196 make about 6.27, one full turn. The test for calm sits in the loop's
    // condition, so no spark is drawn then.
    for (let i = 0; i < 32 && !calm; i++) {
      const [angle, far] = [0.196 * i, part * (0.5 + 0.5 * noise(i))];
      lay(
        c,
        spark('#f2fdff', true, 7 * scale),
        w / 2 + Math.cos(angle) * w * 0.7 * far,
        y + Math.sin(angle) * h * 0.48 * far,
      );
    }
  } else {
    // Any kind that is neither a blast nor a freeze ends up here. Only a heal spans the whole
    // field; the rest light up their own lane.
    const heals = x.kind === 'heal';
    const color = heals ? MINT : CYAN;
    const [middle, width] = heals ? [w / 2, w] : [toX(x.lane), road];
    gleam(c, middle, wall, width * 0.62, color, 0.9, heals ? 0.25 : 0.5);
    ring(c, middle, wall, width * 0.52 * part, 20 * scale * part, '#f4fffb', 3);
    for (let i = 0; i < 18 && !calm; i++) {
      // Sparks climb from 18 units below the wall to 44 above it, times the scale, and start again
      // from below when the remainder wraps.
      const rise = (part * 1.2 + noise(i + 5)) % 1;
      const left = middle + (noise(i) - 0.5) * width * 0.9;
      lay(
        c,
        spark(heals ? '#d8ffec' : '#d9fdff', heals, (heals ? 10 : 13) * scale),
        left,
        wall + 18 * scale - 62 * scale * rise,
      );
    }
  }
  c.restore();
}

interface Place {
  x: number;
  y: number;
}

/** Numbers rise from what was struck; the newest comes first, and one that would cover another stays away. */
function numbers({ c, scale, lane, calm }: Shot, blows: Blow[]): void {
  const taken: Place[] = [];
  for (const { x, age, at } of blows.toReversed()) {
    if (age >= COUNTED || !x.amount || !['hit', 'kill', 'leak', 'heal'].includes(x.kind)) continue;
    const small = x.kind === 'hit';
    const place = {
      x: at.x + (noise(x.at * 7 + x.lane) - 0.5) * 0.29 * lane,
      y: Math.max(13, at.y - (12 + (calm ? 0 : 46 * age)) * scale),
    };
    // Both distances must be small to count as covering. At scale 1, numbers 30 apart across and
    // 10 apart in height clash; with 20 in height both are shown.
    if (taken.some((other) => Math.abs(other.x - place.x) < 36 * scale && Math.abs(other.y - place.y) < 14 * scale))
      continue;
    taken.push(place);
    const sign = x.kind === 'heal' ? '+' : x.kind === 'leak' ? '−' : '';
    // The cast only satisfies the types; the filter above has let through exactly these four
    // kinds.
    const fill = { hit: '#ffffff', kill: '#ffe27a', leak: '#ff9a84', heal: '#8dffcf' }[x.kind as 'hit'];
    // Opaque until 0.47 s, then fading to nothing at COUNTED; at 0.605 s half is left.
    const alpha = 1 - clamp((age - 0.47) / (COUNTED - 0.47), 0, 1);
    const grown = calm || age > 0.12 ? 1 : 0.7 + 3.3 * age;
    say(c, sign + n(x.amount), place.x, place.y, Math.round((small ? 12 : 16) * scale), fill, { alpha, scale: grown });
  }
}

export function effects(shot: Shot): void {
  const { b, now, wall, toX, toY } = shot;
  const blows: Blow[] = [];
  for (const x of b.effects) {
    const age = now - x.at;
    // A negative age is a blow still to come, as the ending of a breach plans them; it waits here
    // until its time.
    if (age < 0 || age > SEEN) continue;
    const at = () => {
      // A hit is placed anew in each frame, so that it follows the enemy it struck; a leak always
      // shows at the wall.
      if (x.kind === 'hit') return targetAt(shot, x.lane, x.y);
      return { x: toX(x.lane), y: x.kind === 'leak' ? wall : toY(x.y) };
    };
    blows.push({ x, age, at: at() });
  }
  for (const blow of blows) {
    if (blow.x.kind in COLORS) strike(shot, blow);
    else cast(shot, blow);
  }
  // Drawn after all blows, so that no flash covers a number.
  numbers(shot, blows);
}

// The lanes' bar.

const NAMES = {
  fr: ['Gauche', 'Centre', 'Droite'],
  en: ['Left', 'Center', 'Right'],
} as const;

const OWN = { fill: '#145a86', text: '#8ff2ff' };
const DANGER = { fill: '#8a2318', text: '#ffd0b0' };

const tick = (size: number) =>
  still(`tick ${Math.round(size)}`, size * 1.6, size * 1.4, (q) => {
    q.strokeStyle = OWN.text;
    q.lineWidth = size * 0.22;
    q.lineCap = q.lineJoin = 'round';
    q.beginPath();
    q.moveTo(-size * 0.5, 0);
    q.lineTo(-size * 0.14, size * 0.36);
    q.lineTo(size * 0.5, -size * 0.38);
    q.stroke();
  });

const warning = (size: number) =>
  still(`warning ${Math.round(size)}`, size * 1.4, size * 1.4, (q) => {
    q.fillStyle = '#ffc533';
    q.beginPath();
    q.moveTo(0, -size * 0.5);
    q.lineTo(size * 0.58, size * 0.46);
    q.lineTo(-size * 0.58, size * 0.46);
    q.closePath();
    q.fill();
    q.fillStyle = '#3a0d06';
    q.fillRect(-size * 0.07, -size * 0.16, size * 0.14, size * 0.32);
    q.fillRect(-size * 0.07, size * 0.23, size * 0.14, size * 0.13);
  });

/** Seconds in which the bar leaves at the end. */
const GONE = 0.25;

/** Which third of the field is which lane, in front of everything; it never trembles. */
export function controls({ c, b, me, w, h, deck: top, lane, scale, own, danger, lang, t, calm, end, age }: Shot): void {
  const height = h - top;
  // Where nothing can be pressed any more, it sinks out of the picture.
  const deck = top + (end ? height * clamp(age / GONE, 0, 1) ** 2 : 0);
  c.fillStyle = '#0c1b40';
  c.fillRect(0, deck, w, height);
  // The bar's height limits the letters too: at scale 2 and a height of 28, 24 is cut to 14.56 and
  // rounded to 15.
  const size = Math.round(clamp(12 * scale, 10, Math.min(16, 0.52 * height)));
  for (let k = 0; k < LANES; k++) {
    // `lane` is the width of one lane here; `k` is its index.
    const [left, middle] = [k * lane, deck + 0.51 * height];
    // One's own lane keeps its colors even in danger; the warning sign further down still appears
    // on it.
    const look = k === own ? OWN : danger[k] ? DANGER : null;
    if (look) {
      c.fillStyle = look.fill;
      c.fillRect(left, deck, lane, height);
      c.fillStyle = look.text;
      c.fillRect(left, deck, lane, 3);
    }
    say(c, NAMES[lang][k]!, left + lane / 2, middle + size * 0.36, size, look?.text ?? '#dbe6fb', { line: 0 });
    if (k === own) lay(c, tick(size), left + size * 1.2, middle);
    // The sign takes the right end of the lane, where the companions' dots would be, so the dots
    // are skipped. Opacity must return to 1 first, or the rest of the bar would be drawn faint.
    if (danger[k]) {
      c.globalAlpha = calm ? 1 : 0.7 + 0.3 * Math.sin(7 * t);
      lay(c, warning(size * 1.25), left + lane - size * 1.2, middle);
      c.globalAlpha = 1;
      continue;
    }
    // At most three other defenders are shown as dots, set from the right edge inwards at 10, 19
    // and 28 pixels.
    b.units
      .filter((u) => u.lane === k && u.id !== me)
      .slice(0, 3)
      .forEach(({ color }, i) => {
        c.fillStyle = color ?? CYAN;
        c.beginPath();
        c.arc(left + lane - 10 - 9 * i, middle, 3.2, 0, 7);
        c.fill();
      });
  }
  c.fillStyle = '#ffffff40';
  for (let k = 1; k < LANES; k++) c.fillRect(k * lane - 0.5, deck, 1, height);
}

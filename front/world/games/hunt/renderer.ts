/** The hunt, drawn from scratch from its state: squad, supplies, effects and words on the field. */
import {
  type Context,
  figure,
  lay,
  prepare,
  rehearse,
  setLight,
  soft,
  still as kept,
} from '../../../../shared/drawing/stage/canvas.ts';
import { band, bar, burst, groundRing, noise, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures } from '../../../../shared/drawing/stage/pictures.ts';
import { rear } from '../dialog.ts';
import { FIELD, FROST, H, place, snow, W, wave, X } from './field-renderer.ts';
import { danger, enemy, fall, giant, sign, SMALL_CELLS, SMALL_HEIGHT } from './foes-renderer.ts';
import { type Effect, type Foe, type HuntState, over } from './rules.ts';
import {
  type Air,
  ARMOR,
  LIMIT,
  LINE,
  PIERCE_REACH,
  SUPPLIES,
  SUPPLY_REACH,
  SUPPLY_STEPS,
  WAVE_STEPS,
  WAVES,
} from './tables.ts';

/** Pixels a unit; the canvas is 720 × 920. */
export const SCALE = 2;
/** Steps that an effect stays. */
const SHOWN = 10;

/**
 * Needed in every hunt, whichever ground it takes place on.
 */
const FIGURES = ['units', 'mobs', 'giants', 'titans'];
export const PICTURES = [FIELD, ...FIGURES];

export async function load(frost: boolean, portraits: number[]): Promise<void> {
  setLight(frost ? { tint: '#8fc8ff16', edge: '#f0fbff' } : { edge: '#fff6cf', slant: 0.75 });
  // A set, so captains whose figures share a sheet ask for it once.
  const sheets = new Set(portraits.map((portrait) => rear(portrait)[0]));
  await loadPictures([frost ? FROST : FIELD, ...FIGURES, ...sheets]);
  prepare(SCALE);
  rehearse('mobs', SMALL_CELLS, SMALL_HEIGHT);
}

/** Shown before the first step, all at full life. */
const PREVIEW: Foe[] = [
  { id: 30, x: 120, y: 127, hp: 1, max: 1, big: true },
  ...[34, 104, 172, 207].map((x, i) => ({ id: i, x, y: i % 2 ? 256 : 220, hp: 1, max: 1, big: false })),
];

export interface Showing {
  /** The number that ends the encounter's id. */
  slot: string;
  /**
   * Draws the foes of PREVIEW in place of those in the state, holds the squad still and leaves out
   * the supplies.
   */
  preview: boolean;
  /**
   * Leaves out snow and the giant's fall, and keeps waves and numbers at one size and place.
   */
  calm: boolean;
  practice: boolean;
  /** What the air around the giant is full of. */
  air: Air;
}

/** Where everybody stood before a step, so that the picture can glide to where they stand after it. */
export interface Past {
  x: number;
  /**
   * By id, so a foe that the step brings in has no entry and is drawn straight where it stands.
   */
  foes: Map<number, { x: number; y: number }>;
  /** Where the big foe fell, and at which step. */
  fallen?: { x: number; y: number; at: number };
}

/** Called before each step. */
export function remember({ x, foes, tick }: HuntState, past?: Past): Past {
  const big = foes.find((foe) => foe.big);
  // Should it fall in this very step, it is known where.
  const fallen = big ? { x: big.x, y: big.y, at: tick + 1 } : past?.fallen;
  // Holds copied numbers and not the foes themselves, so nothing the step does to them can change
  // it.
  return { x, foes: new Map(foes.map((foe) => [foe.id, { x: foe.x, y: foe.y }])), fallen };
}

/** `phase` is the share of the next step that has passed; after the last one it goes on growing. */
export function draw(canvas: HTMLCanvasElement, now: HuntState, showing: Showing, phase = 1, past?: Past): void {
  // From 100 to 108, a phase of 0.25 gives 102. The cap keeps everybody in place when the phase
  // grows beyond 1 after the end.
  const glide = (from: number, to: number): number => from + (to - from) * Math.min(1, phase);
  const ended = over(now);
  // After the last step no blow lands any more.
  const s = { ...now, x: glide(past?.x ?? now.x, now.x), warnings: ended ? [] : now.warnings };
  const c = canvas.getContext('2d', { alpha: false })!;
  prepare(SCALE);
  // Sets the scale anew instead of multiplying it, so it does not build up from picture to
  // picture. All that follows is in units.
  c.setTransform(SCALE, 0, 0, SCALE, 0, 0);
  c.imageSmoothingQuality = 'low';
  const { calm, preview } = showing;
  // Time in steps, running up to `tick` as the phase reaches 1: tick 40 at phase 0.25 is 39.25. An
  // effect of step 40 thus has a negative age, and `show` holds it back until the glide is over.
  const t = s.tick + phase - 1;
  // Covers the whole canvas, so nothing needs to be cleared first.
  c.drawImage(place(s.frost), 0, 0, W, H);
  if (s.frost && !calm) snow(c, t);
  // Drawn before the foes, so the marked ground lies beneath their feet.
  for (const warning of s.warnings) danger(c, warning, t);
  const foes = preview ? PREVIEW : s.foes;
  // Whoever stands further down stands in front.
  for (const foe of foes.toSorted((a, b) => a.y - b.y)) {
    const before = past?.foes.get(foe.id) ?? foe;
    const here = { ...foe, x: glide(before.x, foe.x), y: glide(before.y, foe.y) };
    enemy(c, here, s.frost, showing, t);
  }
  // As long as a big foe stands, no fall is drawn, even if `past` already has its place noted.
  const fallen = s.foes.some(({ big }) => big) ? undefined : past?.fallen;
  if (fallen && !calm) fall(c, fallen, giant(s.frost, showing), t - fallen.at);
  // In a preview foes stand there, also when the fight to go on with paused between two waves.
  if (!preview) supplies(c, s);
  if (s.echoX !== null) echo(c, s.echoX);
  squad(c, s, t, calm || preview, ended ? phase : 0);
  // Signs stand above whoever has to read them.
  for (const warning of s.warnings) sign(c, warning, t);
  for (const effect of s.fx) show(c, s, effect, (t - effect.at) / SHOWN, calm);
  head(c, s, showing);
  band(c, W, H - 50, 50, true);
  const [hint, color = '#fff'] = hintOf(s, showing);
  // After a defeat nobody is left to heed it.
  if (s.won || !ended) say(c, hint, W / 2, H - 15, 18, color, { most: W - 16 });
}

// The squad ----------------------------------------------------------------------------------------------------------

/** `after` counts steps since the last one: winners jump, ever lower, losers lie down. */
function squad(c: Context, s: HuntState, t: number, still: boolean, after: number): void {
  const x = X(s.x);
  const spread = s.formation === 'line' ? 36 : 23;
  const hurt = s.fx.find(({ kind }) => kind === 'hurt');
  // Fades from 0.8 at the blow to nothing four steps later.
  const flash = hurt && !still ? Math.max(0, 0.8 - (t - hurt.at) / 5) : 0;
  groundRing(c, x, LINE + 4, spread + 16, (spread + 16) * 0.4, '#61eaff', { width: 3, fill: 0.18 });
  // The leap shrinks from 26 units to none over 24 steps: after 12 it is 13. A squad still alive
  // bobs by 2, a fallen one not at all.
  const joy = s.won ? 26 * Math.max(0, 1 - after / 24) : s.hp ? 2 : 0;
  const lift = (i: number): number => (still ? 0 : joy * Math.abs(Math.sin(t / (s.won ? 2.4 : 3) + 2 * i)));
  // Only a squad without life lies down, within 7 steps and ever faster. One that merely ran out
  // of time keeps standing.
  const down = s.hp ? 0 : 1.35 * Math.min(1, after / 7) ** 2;
  const low = s.formation === 'line' ? 13 : 17;
  figure(c, 'units', 1, x - spread, LINE + low, 44, { flash, lift: lift(1), tilt: -down });
  figure(c, 'units', 2, x + spread, LINE + low, 44, { flash, lift: lift(2), tilt: down });
  const [sheet, cell] = s.captain ? rear(s.captain.portrait) : (['units', 0] as const);
  const height = s.captain ? 68 : 56;
  figure(c, sheet, cell, x, LINE + 6, height, { flash, lift: lift(0), tilt: down });
  if (s.shield) dome(c, x, 43, '#ffd76a');
  // Ward and armour share this outer dome; the captain's shield has a smaller one of its own
  // inside it.
  if (s.ward || s.armor) dome(c, x, 50, '#61eaff');
  if (s.haste > s.tick) groundRing(c, x, LINE + 4, 48, 19, '#baf881', { width: 4, fill: 0.1 });
  bar(c, x, LINE - height - 10, 60, 7, s.hp / s.max, '#34c8f0', (s.ward + s.armor + s.shield) / s.max);
}

function dome(c: Context, x: number, r: number, color: string): void {
  // Kept under this key, so the key must name everything that the drawing depends on. The 12 units
  // leave room for the outline.
  const drawn = kept(`dome ${r} ${color}`, 2 * r + 12, 2 * r + 12, (q) => {
    const g = q.createRadialGradient(-r * 0.3, -r * 0.4, r * 0.1, 0, 0, r);
    // Two digits for opacity are appended, so the colour has to be given as # and six digits.
    g.addColorStop(0, `${color}10`);
    g.addColorStop(0.72, `${color}2c`);
    g.addColorStop(1, `${color}a0`);
    q.fillStyle = g;
    q.beginPath();
    // An end angle of 7 is more than a full turn and so closes the circle.
    q.arc(0, 0, r, 0, 7);
    q.fill();
    q.strokeStyle = '#eaffff';
    q.lineWidth = 2;
    q.stroke();
  });
  lay(c, drawn, x, LINE - 22);
}

function echo(c: Context, echoX: number): void {
  const x = X(echoX);
  groundRing(c, x, LINE + 4, 21, 9, '#5fb8ff', { width: 3.4, fill: 0.35 });
  groundRing(c, x, LINE + 4, 30, 13, '#5fb8ff', { fill: 0 });
  figure(c, 'units', 0, x, LINE + 6, 54, { alpha: 0.55, shadow: 0 });
  say(c, 'Écho', x, LINE - 62, 16, '#bfe4ff');
}

function supplies(c: Context, s: HuntState): void {
  // The next wave is due at step WAVE_STEPS × wave + 1; with 45 steps to go this reads 3 s.
  const wait = `Prochaine vague dans ${Math.ceil((WAVE_STEPS * s.wave + 1 - s.tick) / 20)} s`;
  if (s.pickup && !s.foes.length && !s.won) {
    say(c, s.pickup === 'ward' ? 'Armure renforcée' : 'Onde et soin prêts', W / 2, 118, 21, '#a6ffd6');
    say(c, wait, W / 2, 142, 15);
  }
  if (!s.supply) return;
  say(c, 'Choisis ton ravitaillement', W / 2, 92, 20, '#ffe27a');
  say(c, wait, W / 2, 114, 15);
  // Within this loop `place` is a position on the field and hides the imported function of that
  // name.
  for (const [i, place] of SUPPLIES.entries()) {
    const x = X(place);
    // Side −1 belongs to the first supply and 1 to the second.
    const held = s.supply.side === (i ? 1 : -1);
    // Whether the circle is held is not in the key, so ring and progress are drawn outside of the
    // kept picture.
    const box = kept(`supply ${i}`, 148, 250, (q) => {
      q.strokeStyle = '#ffffffa0';
      q.lineWidth = 2.5;
      q.setLineDash([3, 6]);
      q.beginPath();
      q.moveTo(0, -38);
      q.lineTo(0, 112);
      q.stroke();
      // Back to solid lines, or the frame below would be dotted too.
      q.setLineDash([]);
      q.fillStyle = '#1d4189f0';
      q.beginPath();
      q.roundRect(-68, -122, 136, 84, 14);
      q.fill();
      q.strokeStyle = '#ffffffc4';
      q.lineWidth = 1.6;
      q.beginPath();
      q.roundRect(-64, -118, 128, 76, 11);
      q.stroke();
      say(q, i ? '↻' : '+', 0, -92, 24, i ? '#8fe0ff' : '#a6ffd6', { line: 0 });
      say(q, i ? 'Recharge' : 'Armure', 0, -71, 17, '#fff', { line: 0 });
      say(q, i ? 'Onde et soin' : `+${ARMOR} protection`, 0, -53, 13, '#dbe6fb', { line: 0 });
    });
    lay(c, box, x, LINE - 120);
    groundRing(c, x, LINE, SUPPLY_REACH, 11, held ? '#ffd34a' : '#a6ffd6', { width: 4, fill: held ? 0.5 : 0.25 });
    if (held) bar(c, x, LINE + 22, 60, 7, s.supply.ticks / SUPPLY_STEPS, '#ffc533');
  }
}

// Effects ------------------------------------------------------------------------------------------------------------

const noteOf: Partial<Record<Effect['kind'], [sign: string, color: string, size: number]>> = {
  hit: ['−', '#ffe9a8', 17],
  hurt: ['−', '#ff9a86', 30],
  heal: ['+', '#a6ffd6', 28],
};

/**
 * `n` depends on the kind: where a beam starts, half the width of a strike, or the number to be
 * written.
 */
function show(c: Context, s: HuntState, { kind, x: at, y, n }: Effect, age: number, calm: boolean): void {
  // Leaves before the save below, so each save has its restore.
  if (age < 0 || age >= 1) return;
  const x = X(at);
  c.save();
  c.globalAlpha = 1 - age;
  if (kind === 'beam' && age < 0.4) {
    const [from, to] = [X(n), [x, y] as const];
    // The beam starts at 35 % of its way and arrives when age passes 0.217, a little over two
    // steps in. Only then does the burst appear at its end.
    const reach = calm ? 1 : Math.min(1, 0.35 + age * 3);
    streak(c, from, LINE - 44, from + (to[0] - from) * reach, LINE - 44 + (to[1] - LINE + 44) * reach, 4, '#5fe6ff');
    if (reach === 1) burst(c, to[0], to[1], 11, age * 1.5, '#5fe6ff', 3);
  }
  if (kind === 'strike') {
    c.fillStyle = '#ff2a14';
    // Replaces the common fade with a steeper one: at half its age the strip has an opacity of
    // about 0.11.
    c.globalAlpha = 0.45 * (1 - age) ** 2;
    c.fillRect(x - n, 0, 2 * n, H);
    // The burst gets the age itself, so the strip's opacity must not dim it as well.
    c.globalAlpha = 1;
    if (!calm) burst(c, x, LINE - 8, 26, age, '#ff6a3a', 5);
  }
  if (kind === 'nova') wave(c, x, LINE - 20, calm ? 75 : 20 + 420 * age, '#8fe0ff');
  if (kind === 'burst') {
    burst(c, x, y, 20, age, '#ffb43a', 7);
    if (calm) wave(c, x, y, 28, '#ffd34a');
    else
      for (let i = 0; i < 6; i++)
        soft(c, x + 40 * age * Math.cos(i), y - 30 * age * noise(i), 9, 8, '#6b4a44', 0.6, true);
  }
  if (kind === 'heal') wave(c, x, LINE - 20, 52, '#8dffb0');
  if (kind === 'pierce') {
    c.fillStyle = '#ffb74680';
    // Exactly as wide as the reach by which the panel decides whether the captain is aligned.
    c.fillRect(x - PIERCE_REACH, 0, 2 * PIERCE_REACH, LINE - 30);
    c.fillStyle = '#fffbe6';
    c.fillRect(x - 3, 0, 6, LINE - 30);
  }
  if (kind === 'guard') say(c, `Bouclier ${n}`, x, LINE - 96 - (calm ? 0 : 12 * age), 17, '#bdf6ff');
  if (kind === 'link') wave(c, x, LINE - 10, calm ? 52 : 40 + 55 * age, '#61eaff');
  if (kind === 'scout') wave(c, x, LINE - 20, calm ? 70 : 20 + 400 * age, '#baf881');
  const number = noteOf[kind];
  if (number) {
    const [sign, color, size] = number;
    // The sideways shift comes from the effect's own numbers, so it stays the same for as long as
    // the number is seen.
    const dx = kind === 'hit' ? 12 * (noise(n + at) - 0.5) : 0;
    say(c, `${sign}${n}`, x + dx, y - 34 - (calm ? 0 : 25 * age), size, color, {
      scale: calm ? 1 : Math.min(1.1, 0.7 + 3 * age),
    });
  }
  c.restore();
}

// Words --------------------------------------------------------------------------------------------------------------

function head(c: Context, s: HuntState, { slot, preview }: Showing): void {
  band(c, W, 0, 50, false);
  say(c, `${s.hp} / ${s.max}`, 10, 19, 15, '#fff', { align: 'left' });
  // Turns red below a third: 40 of 120 is still green, 39 is not.
  bar(c, 51, 26, 82, 8, s.hp / s.max, s.hp * 3 < s.max ? '#f0502e' : '#2fc07a');
  const cover = s.ward + s.shield + s.armor;
  if (cover) say(c, `Bouclier ${cover}`, 10, 52, 13, '#bdf6ff', { align: 'left' });
  // The name for the last wave. The slot is text, hence the comparison with '0'.
  const last = s.frost ? 'Loup' : slot === '0' ? 'Géant' : 'Gardien';
  const title = preview ? (s.frost ? 'Défense' : 'Chasse') : s.wave === WAVES ? last : `Vague ${s.wave} / ${WAVES}`;
  say(c, title, W / 2, 22, 18);
  say(c, `${Math.ceil((LIMIT - s.tick) / 20)} s`, 350, 22, 18, '#ffd76a', { align: 'right' });
}

/** The one sentence that matters now. */
function hintOf(s: HuntState, { preview, practice }: Showing): [text: string, color?: string] {
  if (s.won) return [practice ? 'Entraînement réussi' : 'Trois vagues repoussées'];
  // The order is one of urgency. Ice is a warning as well, so it has to be tested before warnings
  // in general.
  if (s.warnings.some(({ ice }) => ice)) return ['Évite les pointillés et le rouge !', '#bfeaff'];
  if (s.warnings.length) return ['Sors du rouge !'];
  if (s.supply) return ['Glisse et reste dans un cercle'];
  if (s.echoX !== null) return ['Rejoins le cercle bleu de l’écho'];
  if (s.ward) return [`Protection active · ${s.ward}`];
  // Below half its life, so 50 of 100 does not count yet. In a preview the state's foes are not
  // the ones on show, so they are not asked.
  if (!preview && s.foes.some(({ big, hp, max }) => big && hp * 2 < max)) return ['Furie · frappes accélérées'];
  if (!preview && !s.foes.length) return ['Renforts en approche…'];
  return ['←   Glisse pour viser et esquiver   →'];
}

/** The recipes of the sound bank. Each adds its layers to an empty sound; `variant` counts the takes of one kind. */
import { RATE, burst, clang, debris, filter, press, thump, vary } from './synth.mjs';

/** A field gun: crack, push, rolling echo, and the breech falling shut. */
function cannon(s, variant) {
  const size = [1, 0.86, 1.12, 0.94][variant];
  burst(s, 0, { kind: 'high', from: 1500, decay: 0.01, level: 2 });
  burst(s, 0, { from: 6500 * size, to: 750, drop: 0.045, decay: 0.075, level: 2.2 });
  thump(s, 0.001, { from: 210 / size, to: 58 / size, drop: 0.03, decay: 0.1, level: 1.3 });
  burst(s, 0.02, { from: 1500, to: 380, drop: 0.14, attack: 0.02, decay: 0.13, level: 1.2 });
  clang(s, vary(s, 0.17, 0.12), { pitch: vary(s, 620, 0.15), decay: 0.035, level: 0.2 });
  press(s, 1.7);
}

/** One round of a machine gun. */
function machine(s, variant) {
  const pitch = [1, 1.09, 0.93, 1.04, 0.88][variant];
  burst(s, 0, { kind: 'band', sharp: 0.8, from: 3400 * pitch, to: 1300, drop: 0.015, decay: 0.017, level: 2.4 });
  thump(s, 0, { from: 330 * pitch, to: 105 * pitch, drop: 0.012, decay: 0.03, level: 1 });
  burst(s, 0.004, { from: 2000 * pitch, to: 500, drop: 0.03, decay: 0.036, level: 0.8 });
  clang(s, vary(s, 0.052, 0.1), { pitch: 1500 * pitch, decay: 0.014, level: 0.24 });
  press(s, 1.6);
}

/** A shot that hits: plate, stone, earth, thin sheet, heavy plate. */
function impact(s, variant) {
  const [pitch, metal, crumble] = [
    [430, 0.9, 3],
    [700, 0.18, 9],
    [240, 0.05, 12],
    [760, 0.75, 4],
    [290, 1, 5],
  ][variant];
  burst(s, 0, { kind: 'band', sharp: 0.7, from: pitch * 5, to: pitch * 1.5, drop: 0.015, decay: 0.02, level: 1.5 });
  thump(s, 0, { from: 240, to: 82, drop: 0.02, decay: 0.05, level: 0.9 });
  clang(s, 0, { pitch, decay: 0.07, level: metal });
  debris(s, 0.03, 0.2, { count: crumble, pitch: 1400, level: 0.4 });
  press(s, 1.6);
}

/** An explosion: crack, fireball, rolling ground, falling stones. */
function blast(s, variant) {
  const size = [1, 1.18, 0.88, 1.07][variant];
  burst(s, 0, { kind: 'high', from: 1200, decay: 0.016, level: 2 });
  burst(s, 0, { from: 7000 / size, to: 600 / size, drop: 0.1, decay: 0.15 * size, level: 2.6 });
  thump(s, 0.002, { from: 170 / size, to: 43 / size, drop: 0.06, decay: 0.22 * size, level: 1.3 });
  /* The same fire breaks out once more, a moment later in every take. */
  burst(s, vary(s, 0.085, 0.35), { from: 3200, to: 500, drop: 0.12, attack: 0.012, decay: 0.15, level: 1.5 });
  burst(s, 0.05, { from: 520, to: 130, drop: 0.3, attack: 0.05, decay: 0.26, level: 1.4 });
  debris(s, 0.16, 0.75, { count: 18, pitch: 1300, level: 0.9 });
  press(s, 1.8);
}

/** A giant goes down: a first blow, the great one, twisting steel, a long roll. */
function boss(s, variant) {
  const [second, pitch] = [
    [0.15, 1],
    [0.21, 0.86],
  ][variant];
  burst(s, 0, { from: 7000, to: 700, drop: 0.05, decay: 0.07, level: 2.2 });
  thump(s, 0, { from: 190 * pitch, to: 62 * pitch, decay: 0.13, level: 1.1 });
  burst(s, second, { kind: 'high', from: 1000, decay: 0.02, level: 2 });
  burst(s, second, { from: 8000, to: 520 * pitch, drop: 0.15, decay: 0.28, level: 2.8 });
  thump(s, second, { from: 150 * pitch, to: 36 * pitch, drop: 0.1, decay: 0.42, level: 1.5 });
  for (const [at, level] of [
    [0.46, 0.9],
    [0.71, 0.6],
  ])
    burst(s, vary(s, at, 0.08), { from: 3600, to: 450, drop: 0.1, attack: 0.008, decay: 0.16, level: 2 * level });
  clang(s, second + 0.05, { pitch: 118 * pitch, tones: [1, 1.47, 2.09, 2.56, 3.4, 4.7], decay: 0.55, level: 1.1 });
  burst(s, second + 0.04, { from: 420, to: 95, drop: 0.6, attack: 0.08, decay: 0.5, level: 1.7 });
  debris(s, 0.4, 1.5, { count: 34, pitch: 1100, level: 0.95 });
  press(s, 1.9);
}

/** A missile leaves its rail: ignition, then a jet that rushes past and away. */
function missile(s, variant) {
  const [pitch, passes] = [
    [1, 0.2],
    [1.14, 0.16],
    [0.88, 0.25],
  ][variant];
  thump(s, 0, { from: 170, to: 70, drop: 0.03, decay: 0.08, level: 0.9 });
  burst(s, 0, { from: 2600, to: 700, drop: 0.04, decay: 0.05, level: 0.9 });
  burst(s, 0.01, { from: 2900 * pitch, to: 420, drop: 0.3, attack: passes, decay: 0.2, level: 1.3 });
  burst(s, 0.01, {
    kind: 'band',
    sharp: 2.2,
    from: 2100 * pitch,
    to: 560 * pitch,
    drop: 0.34,
    attack: passes,
    decay: 0.17,
    level: 1.6,
  });
  burst(s, 0.01, { from: 190, attack: 0.06, decay: 0.3, level: 1.5 });
  press(s, 1.5);
}

/**
 * A tracked vehicle on the move, without beginning or end: everything in it repeats a whole number of times within the
 * loop, and the filters go round twice, so that they arrive at the seam as they left it.
 */
function tracks({ samples, random }) {
  const { length } = samples;
  const noise = Float64Array.from(samples, () => 2 * random() - 1);
  const links = Array.from({ length: 20 }, () => [0.6 + 0.4 * random(), 0.9 + 0.25 * random()]);
  const [growl, hiss, rattle] = [filter('low'), filter('band', 0.8), filter('band', 3)];
  const whole = (hertz) => Math.round((hertz * length) / RATE);
  const [stroke, sway] = [whole(42), whole(1.2)];
  for (let i = 0; i < 2 * length; i++) {
    const turn = (i % length) / length;
    const wave = (count, phase = 0) => Math.sin(2 * Math.PI * (count * turn + phase));
    const firing = 0.75 + 0.25 * wave(stroke / 2);
    const engine =
      firing *
      (wave(stroke) + 0.7 * wave(2 * stroke, 0.1) + 0.5 * wave(3 * stroke, 0.3) + 0.35 * wave(5 * stroke, 0.7));
    const along = turn * links.length;
    const [weight, pitch] = links[Math.floor(along)];
    const struck = along % 1;
    const knock = weight * Math.min(1, struck / 0.03) * Math.exp(-struck * 9) * (1 - struck);
    const air = noise[i % length];
    const sound =
      0.5 * engine +
      growl(air * (0.7 + 0.3 * wave(stroke)), 380) * 1.6 +
      hiss(air, 1100) * (0.4 + 0.1 * wave(sway)) +
      rattle(air * knock, 950 * pitch) * 4.5;
    samples[i % length] = Math.tanh(0.8 * sound);
  }
  const middle = samples.reduce((a, b) => a + b) / length;
  for (let i = 0; i < length; i++) samples[i] -= middle;
}

export const EFFECTS = { cannon, machine, impact, blast, boss, missile, tracks };

/** Kinds that play in a circle: they get neither a soft start nor a fading end. */
export const LOOPS = new Set(['tracks']);

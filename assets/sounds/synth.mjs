/**
 * What a sound is built from. A sound is `{ samples, random }`; every function below adds one layer to it, `at` seconds from
 * its start. Levels are relative: the finished clip is brought to its loudness at the end.
 */
import { random } from '../studio/numbers.js';

export const RATE = 44_100;

export function newSound(length, seed) {
  return { samples: new Float64Array(length), random: random(seed) };
}

/** A number up to `share` above or below `value`, new for every call. */
export const vary = (sound, value, share) => value * (1 + share * (2 * sound.random() - 1));

/** A filter with a moving corner: `filter('low')(sample, hertz)`. `sharp` above 1 lets the corner ring. */
export function filter(kind, sharp = 0.707) {
  let [a, b] = [0, 0];
  return (sample, hertz) => {
    const g = Math.tan((Math.PI * Math.min(hertz, 0.45 * RATE)) / RATE);
    const band = (a + g * (sample - b)) / (1 + g * (g + 1 / sharp));
    const low = b + g * band;
    a = 2 * band - a;
    b = 2 * low - b;
    if (kind === 'low') return low;
    return kind === 'band' ? band / sharp : sample - band / sharp - low;
  };
}

function addLayer({ samples }, at, sampleAt) {
  const first = Math.round(at * RATE);
  for (let i = first; i < samples.length; i++) samples[i] += sampleAt((i - first) / RATE);
}

/** Rises within `attack` seconds, then falls to a third every `decay` seconds. */
const swell = (t, attack, decay) => Math.min(1, t / attack) * Math.exp(-Math.max(0, t - attack) / decay);

/** A deep blow whose pitch drops from one frequency to another; the weight of guns and explosions. */
export function thump(sound, at, { from, to, drop = 0.04, decay, level = 1 }) {
  let turn = 0;
  addLayer(sound, at, (t) => {
    turn += (to + (from - to) * Math.exp(-t / drop)) / RATE;
    return level * swell(t, 0.0015, decay) * Math.sin(2 * Math.PI * turn);
  });
}

/** Noise through a filter whose corner moves from one frequency to another: cracks, roars, hisses. */
export function burst(
  sound,
  at,
  { kind = 'low', sharp, from, to = from, drop = 0.1, attack = 0.001, decay, level = 1 },
) {
  const pass = filter(kind, sharp);
  addLayer(sound, at, (t) => {
    const corner = to + (from - to) * Math.exp(-t / drop);
    return level * swell(t, attack, decay) * pass(2 * sound.random() - 1, corner);
  });
}

/** Struck metal: tones that do not belong to one chord, the higher ones fading sooner. */
export function clang(sound, at, { pitch, tones = [1, 1.58, 2.24, 2.92, 4.1], decay, level = 1 }) {
  const parts = tones.map((tone) => [vary(sound, pitch * tone, 0.02), decay / Math.sqrt(tone), sound.random()]);
  addLayer(sound, at, (t) => {
    let sum = 0;
    for (const [hertz, fade, phase] of parts)
      sum += swell(t, 0.0008, fade) * Math.sin(2 * Math.PI * (hertz * t + phase));
    return (level * sum) / parts.length;
  });
}

/** Stones and splinters that come down between two moments, smaller and smaller. */
export function debris(sound, from, to, { count, pitch = 900, level = 1 }) {
  for (let i = 0; i < count; i++) {
    const share = (i + sound.random()) / count;
    const size = vary(sound, 1 - 0.75 * share, 0.3);
    burst(sound, from + (to - from) * share, {
      kind: 'band',
      sharp: 2.5,
      from: vary(sound, pitch, 0.6),
      decay: 0.006 + 0.014 * sound.random(),
      level: level * size,
    });
  }
}

/** Presses the whole sound into soft limits; `drive` above 1 makes it denser and gives small speakers overtones. */
export function press({ samples }, drive) {
  let peak = 0;
  for (const sample of samples) peak = Math.max(peak, Math.abs(sample));
  for (let i = 0; i < samples.length; i++) samples[i] = Math.tanh((drive * samples[i]) / peak);
}

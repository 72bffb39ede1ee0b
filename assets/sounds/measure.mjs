/** Nobody has to hear a clip to know its level: loudness as an ear weighs it, and where its sound lies. */
import { RATE, filter } from './synth.mjs';

const WINDOW = Math.round(0.1 * RATE);

/** The loudest tenth of a second, in decibels; deep tones count less, as they do for an ear. */
export function loudness(samples) {
  const [bass, treble] = [filter('high'), filter('high')];
  const power = Float64Array.from(samples, (sample) => {
    const heard = bass(sample, 90);
    return (heard + 0.58 * treble(heard, 1700)) ** 2;
  });
  let sum = 0;
  let most = 0;
  for (let i = 0; i < power.length; i++) {
    sum += power[i] - (i >= WINDOW ? power[i - WINDOW] : 0);
    most = Math.max(most, sum);
  }
  return 10 * Math.log10(most / WINDOW);
}

export const peakOf = (samples) => samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);

/** The largest step between neighbours; a click shows as one far above what the sound itself has. */
export const stepAt = (samples, i) => Math.abs(samples[i] - samples.at(i - 1));

/** Shares of the power below 120, 500 and 2,000 hertz, and above, in percent. */
export function bands(samples) {
  const corners = [120, 500, 2000];
  const passes = corners.map(() => filter('low'));
  const sums = [0, 0, 0, 0];
  for (const sample of samples) {
    let rest = sample;
    corners.forEach((corner, k) => {
      const low = passes[k](rest, corner);
      sums[k] += low * low;
      rest -= low;
    });
    sums[3] += rest * rest;
  }
  const all = sums.reduce((a, b) => a + b);
  return sums.map((sum) => Math.round((100 * sum) / all));
}

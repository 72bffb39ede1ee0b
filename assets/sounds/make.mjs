/**
 * Makes the sound bank: every clip at the frame where the game looks for it, all equally loud. Prints what a listener would
 * check, and fails when a clip clicks, clips or is too quiet.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { register } from 'tsx/esm/api';
import { EFFECTS, LOOPS } from './effects.mjs';
import { bands, loudness, peakOf, stepAt } from './measure.mjs';
import { RATE, filter, newSound } from './synth.mjs';

const FILE = fileURLToPath(new URL('../public/classic/quaddle/effects.wav', import.meta.url));
/** Decibels of the loudest tenth of a second, and the highest sample. */
const LOUDNESS = -13;
const CEILING = 0.94;
const TOLERANCE = 0.5;
const FADE = 0.3;

register();
const { clips } = await import('../../classic/quaddle/clips.ts');

/** Takes away what no speaker plays, opens without a click and ends in silence. */
function trim(samples) {
  const floor = filter('high');
  const fading = FADE * samples.length;
  for (let i = 0; i < samples.length; i++) {
    const opening = Math.min(1, i / 20);
    const left = Math.min(1, (samples.length - 1 - i) / fading);
    samples[i] = floor(samples[i], 32) * opening * (0.5 - 0.5 * Math.cos(Math.PI * left));
  }
}

/** Brings a clip to the common loudness; peaks that would not fit are rounded off, never cut. */
function level(samples) {
  const knee = 0.6;
  const room = CEILING - knee;
  for (let round = 0; round < 8; round++) {
    const gain = 10 ** ((LOUDNESS - loudness(samples)) / 20);
    for (let i = 0; i < samples.length; i++) {
      const size = Math.abs(samples[i] * gain);
      const fitting = size <= knee ? size : knee + room * Math.tanh((size - knee) / room);
      samples[i] = Math.sign(samples[i]) * fitting;
    }
  }
}

function toWave(samples) {
  const file = Buffer.alloc(44 + 2 * samples.length);
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(2 * RATE, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(2 * samples.length, 40);
  samples.forEach((sample, i) => file.writeInt16LE(Math.round(32_767 * sample), 44 + 2 * i));
  return file;
}

const [lastStart, lastLength] = Object.values(clips).flat().at(-1);
const GAP = clips.cannon[1][0] - clips.cannon[0][1];
const bank = new Float64Array(lastStart + lastLength + GAP);

console.log('clip        loudness  peak   % of power <120  <500  <2000  above Hz');
for (const [kind, list] of Object.entries(clips))
  for (const [variant, [start, length]] of list.entries()) {
    const sound = newSound(length, start + 1);
    EFFECTS[kind](sound, variant);
    const { samples } = sound;
    const loop = LOOPS.has(kind);
    if (!loop) trim(samples);
    level(samples);
    bank.set(samples, start);

    const [loud, peak] = [loudness(samples), peakOf(samples)];
    const shares = bands(samples).map((share) => String(share).padStart(6));
    console.log(
      `${`${kind} ${variant + 1}`.padEnd(12)}${loud.toFixed(1).padStart(8)}  ${peak.toFixed(2)}${' '.repeat(11)}${shares.join('')}`,
    );
    /* A loop's seam must not be rougher than the loop itself; other clips begin and end at nothing. */
    const roughest = samples.reduce((most, _, i) => (i ? Math.max(most, stepAt(samples, i)) : most), 0);
    const clean = loop ? stepAt(samples, 0) <= roughest : samples[0] === 0 && samples.at(-1) === 0;
    if (clean && peak <= CEILING && Math.abs(loud - LOUDNESS) <= TOLERANCE) continue;
    console.error(`${kind} ${variant + 1} ${clean ? 'misses its level' : 'clicks'}`);
    process.exitCode = 1;
  }

const file = toWave(bank);
await mkdir(dirname(FILE), { recursive: true });
await writeFile(FILE, file);
console.log(`classic/quaddle/effects.wav  ${Math.round(file.length / 1024)} KB`);

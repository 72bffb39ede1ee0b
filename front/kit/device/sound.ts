/** Short tones, made on the spot. Sound is optional: whatever fails, the game goes on. */
import { choose, chosen } from './preferences.ts';
import { CHIME, cues, type Note, type Preference } from './tables.ts';

/** A tone swells within 12 ms and is gone after 220; seconds and gain. */
const SWELL = 0.012;
const FADE = 0.22;
const END = 0.24;
const LOUD = 0.045;
const SILENT = 0.0001;

let output: AudioContext | undefined;

export const chime = (): void => play(CHIME);

export function battleSound(kind: string): void {
  if (Object.hasOwn(cues, kind)) play(cues[kind]!);
}

function play(notes: Note[]): void {
  if (!chosen.sound || !('AudioContext' in globalThis)) return;
  try {
    output ??= new AudioContext();
    // After a call iPhones say "interrupted".
    if (output.state !== 'running') output.resume().catch(() => {});
    for (const [at, frequency] of notes) tone(output, output.currentTime + at, frequency);
  } catch {
    // A device that forbids audio stays silent.
  }
}

function tone(context: AudioContext, start: number, frequency: number): void {
  const oscillator = new OscillatorNode(context, { frequency });
  const volume = new GainNode(context);
  volume.gain.setValueAtTime(SILENT, start);
  volume.gain.exponentialRampToValueAtTime(LOUD, start + SWELL);
  volume.gain.exponentialRampToValueAtTime(SILENT, start + FADE);
  oscillator.connect(volume).connect(context.destination);
  oscillator.start(start);
  oscillator.stop(start + END);
}

/** Takes the choices of the profile screen's boxes, wherever they stand. */
export function listenToChoices(): void {
  document.addEventListener('change', ({ target }) => {
    const { dataset, checked } = target as HTMLInputElement;
    if (!dataset.pref) return;
    choose(dataset.pref as Preference, checked);
    // Whoever switches the sound on hears that it is.
    if (dataset.pref === 'sound') chime();
  });
}

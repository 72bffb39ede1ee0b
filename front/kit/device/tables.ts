/**
 * Holds the data behind the device settings and the tones. The keys of the labels are also part of
 * the storage names and set the order of the boxes, and notes start less than one tone's length
 * apart, so they overlap.
 */
export type Preference = 'sound' | 'calm' | 'light';

export const preferenceLabels: Record<Preference, string> = {
  sound: 'Sons des actions et des combats',
  calm: 'Désactiver les animations',
  light: 'Masquer les illustrations de fond',
};

/** Start in seconds, and hertz. */
export type Note = [at: number, frequency: number];

/** Confirms an accepted order. */
export const CHIME: Note[] = [
  [0, 440],
  [0.075, 660],
];

/** What the games of skill play. */
export const cues: Record<string, Note[]> = {
  start: [
    [0, 294],
    [0.09, 440],
  ],
  ice: [
    [0, 930],
    [0.09, 740],
  ],
  hurt: [
    [0, 115],
    [0.06, 85],
  ],
  link: [
    [0, 523],
    [0.06, 659],
    [0.12, 784],
  ],
  power: [
    [0, 330],
    [0.05, 495],
  ],
  won: [
    [0, 392],
    [0.1, 494],
    [0.2, 587],
    [0.3, 784],
  ],
  lost: [
    [0, 294],
    [0.15, 196],
  ],
};

/** The sound bank: one recording that holds every clip. */
export const FRAME_RATE = 44_100;

export type ClipKind = 'cannon' | 'machine' | 'impact' | 'blast' | 'boss' | 'missile' | 'tracks';

/** Frames of the bank. */
export type Clip = readonly [start: number, length: number];

/** Silence behind every clip. */
const GAP = 1323;

/** Clips in the order in which they lie in the bank. The last one is a seamless loop. */
const LAYOUT: readonly [kind: ClipKind, count: number, length: number][] = [
  ['cannon', 4, 21_168],
  ['machine', 5, 7_938],
  ['impact', 5, 12_348],
  ['blast', 4, 40_572],
  ['boss', 2, 81_585],
  ['missile', 3, 39_249],
  ['tracks', 1, 110_250],
];

export const clips = {} as Record<ClipKind, readonly Clip[]>;

let next = 0;
for (const [kind, count, length] of LAYOUT) {
  const first = next;
  const step = length + GAP;
  clips[kind] = Array.from({ length: count }, (_, i): Clip => [first + i * step, length]);
  next += count * step;
}

import type { Commander, World } from '../../engine/records.ts';

/** Switches a human's journal to the tables of a city played from the main front. */
export function useWorldJournal(_w: World, _p: Commander | null | undefined): void {
  // stand-in: journal
}

/** Counts progress that the main front reports. */
export function worldProgress(_w: World, _p: Commander, _kind: string, _n: number, _historical = false): void {
  // stand-in: journal
}

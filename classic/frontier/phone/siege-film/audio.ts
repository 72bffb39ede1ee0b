/** What the shell needs of the siege's sound: to end it. */
import type { AudioHandle } from '../../../quaddle/audio.ts';

/** The siege's sound on this page; it outlives every film. */
export const siegeSound: {
  handle: AudioHandle | null;
  /** Combat time up to which everything has been heard; nothing after silence. */
  heard: number | null;
  playing: boolean;
} = { handle: null, heard: null, playing: false };

/** Ends every voice at once, and nothing that waited plays later. */
export function muteSiegeAudio(): void {
  siegeSound.handle?.stop();
  siegeSound.playing = false;
  siegeSound.heard = null;
}

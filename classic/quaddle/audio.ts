// stand-in: sound mixer

/** Something audible. */
export interface SoundEvent {
  type: string;
  kind?: string;
  /** In a field 1280 wide; 640 is straight ahead. */
  x?: number;
}

/** One caller's sound. */
export interface AudioHandle {
  /** Only from a press; false when the browser refuses. */
  unlock(): Promise<boolean>;
  setVolume(value: number): void;
  update(
    state: { players?: { hp: number; moving: boolean; x: number }[] },
    events: SoundEvent[],
    playing: boolean,
  ): void;
  stop(letEffectsFinish?: boolean): void;
}

export function createAudio(): AudioHandle {
  return {
    unlock: () => Promise.resolve(false),
    setVolume: () => undefined,
    update: () => undefined,
    stop: () => undefined,
  };
}

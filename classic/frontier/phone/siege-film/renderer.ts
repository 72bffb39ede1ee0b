// stand-in: siege theatre

/** Loads the pictures of a siege against this alliance. */
export function prepareSiege(_alliance: string | null): void {}

/** Makes the siege audible after a press; false when the browser refuses. */
export function unlockSiegeAudio(): Promise<boolean> {
  return Promise.resolve(false);
}

export function muteSiegeAudio(): void {}

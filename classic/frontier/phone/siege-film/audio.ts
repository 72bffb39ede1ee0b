// stand-in: siege theatre

/** Makes the siege audible after a press; false when the browser refuses. */
export function unlockSiegeAudio(): Promise<boolean> {
  return Promise.resolve(false);
}

export function muteSiegeAudio(): void {}

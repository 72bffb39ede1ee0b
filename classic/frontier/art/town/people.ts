/** Draws a hero's portrait; false while its sheet is on the way. */
export function drawHero(_canvas: HTMLCanvasElement, _id: string, _options: { dressed?: boolean } = {}): boolean {
  // stand-in: people
  return false;
}

/** Draws a building's picture; false while its sheet is on the way. */
export function drawBuilding(_canvas: HTMLCanvasElement, _id: string, _level = 1): boolean {
  // stand-in: buildings
  return false;
}

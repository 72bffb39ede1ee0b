// stand-in: sprite sheets

/** The one image of this id; it may not have loaded yet. */
export function sheetImage(_id: string): HTMLImageElement {
  return new Image();
}

/** The sheet once it can be drawn, else null; asking starts the load. */
export function sheet(_id: string): HTMLImageElement | null {
  return null;
}

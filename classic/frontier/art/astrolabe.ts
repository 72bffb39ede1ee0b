/** The picture's crops are measured in a sheet of this size, whatever its resolution. */
export const SHEET = { width: 600, height: 400 };

/** Crop [x, y, w, h] of a stage, 1 to 6. The upper row of the third column is shorter than the others. */
export function bounds(level: number): [x: number, y: number, w: number, h: number] {
  const column = (level - 1) % 3;
  const split = column === 2 ? 162 : 168;
  return level <= 3 ? [200 * column, 0, 200, split] : [200 * column, split, 200, SHEET.height - split];
}

/** Draws a stage standing on `bottom`, centred on x. False without a picture or for a stage that does not exist. */
export function draw(
  context: CanvasRenderingContext2D,
  image: ImageBitmap | null | undefined,
  level: number,
  x: number,
  bottom: number,
  width: number,
): boolean {
  if (!image?.width || !Number.isInteger(level) || level < 1 || level > 6) return false;
  const [cropX, cropY, w, h] = bounds(level);
  const across = image.width / SHEET.width;
  const down = image.height / SHEET.height;
  const height = (width * h) / w;
  context.drawImage(
    image,
    cropX * across,
    cropY * down,
    w * across,
    h * down,
    x - width / 2,
    bottom - height,
    width,
    height,
  );
  return true;
}

/** What a sheet is; both halves of the studio read it. README.md explains each field. */

/** Width and height of one cell in pixels. */
export function cellSize({ cell = 256, places }, index) {
  if (places) return places[index].slice(2);
  return Array.isArray(cell) ? cell : [cell, cell];
}

/** Width and height of the whole sheet. */
export function sheetSize(sheet) {
  if (sheet.size) return sheet.size;
  const [width, height] = cellSize(sheet, 0);
  return [width * (sheet.columns ?? 1), height * (sheet.rows ?? 1)];
}

/** Where a cell's upper left corner lies. */
export function cellPlace(sheet, index) {
  if (sheet.places) return sheet.places[index];
  const [width, height] = cellSize(sheet, index);
  const { columns = 1 } = sheet;
  return [(index % columns) * width, Math.floor(index / columns) * height];
}

/** Where the finished file lies under `public/`. */
export function fileOf(id, sheet) {
  return sheet.file ?? `classic/frontier/${id}.${sheet.png ? 'png' : 'webp'}`;
}

/** What a sheet is; both halves of the studio read it. README.md explains each field. */

/** Width and height of one cell in pixels. */
export function cellSize({ cell = 256 }) {
  return Array.isArray(cell) ? cell : [cell, cell];
}

/** Where the finished file lies under `public/`. */
export function fileOf(id, sheet) {
  return sheet.file ?? `classic/frontier/${id}.${sheet.png ? 'png' : 'webp'}`;
}

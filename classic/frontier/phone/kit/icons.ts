/** What the cells of `ui-icons` and `signs` stand for, row by row. */
const EMBLEMS = words(`
  base world heroes alliance
  season gift science troops
  buildings journal tarrowen rank
  food metal cores mail
`);
/**
 * The position in this list is the cell in the picture, eight to a row. Inserting or removing a
 * name shifts all that follow, and the rows must stay full because their number is the length
 * divided by eight.
 */
const SIGNS = words(`
  tasks calendar film pin contract ticket bolt flag
  gear armor scanner chest heal steps varrow manual
  away plan alloy time layout resident works districts
  eras monuments balloon astrolabe knight soldiers tower march
  tank veteran drone sword medal guard mastery books
  crown bonds anvil heirloom league rook truck harvest
  search titan wheel breach isles freight castle council
  embassy province crate convoy passage dig museum megaphone
  chat aid people honor pass torch duel compass
`);

/**
 * A function declaration, so the lists above can call it before this point. Without the trim the
 * leading line break would give an empty first word and shift every cell by one.
 */
function words(text: string): string[] {
  return text.trim().split(/\s+/);
}

/** Line drawings on a 24 × 24 grid. */
const icons: Record<string, string> = {
  full: 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
  help: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M9.500 9.500a2.500 2.500 0 1 1 3.500 2.300c-.7.3-1 .8-1 1.700M12 17h.01',
  close: 'M6 6l12 12M18 6L6 18',
  clearMap: 'M3 12s3.500-6 9-6 9 6 9 6-3.500 6-9 6-9-6-9-6M12 9.500a2.500 2.500 0 1 0 0 5 2.500 2.500 0 0 0 0-5',
  sound: 'M4 10v4h4l5 4V6L8 10zM16 9a4 4 0 0 1 0 6M18.500 6.500a8 8 0 0 1 0 11',
  shortcuts: 'M5 5h5v5H5zM14 5h5v5h-5zM5 14h5v5H5zM14 14h5v5h-5z',
  lock: 'M6 11h12v9H6zM8.500 11V8a3.500 3.500 0 0 1 7 0v3',
  menu: 'M4 7h16M4 12h16M4 17h16',
  add: 'M12 5v14M5 12h14',
  center: 'M12 3v4M12 17v4M3 12h4M17 12h4M12 7a5 5 0 1 0 0 10 5 5 0 0 0 0-10M12 12h.01',
  muted: 'M4 10v4h4l5 4V6L8 10zM16.500 9.500l5 5M21.500 9.500l-5 5',
};

/**
 * A key without a drawing gets the question mark instead of an empty picture.
 */
export const line = (key: string): string =>
  `<svg class="vr-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${icons[Object.hasOwn(icons, key) ? key : 'help']}" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/></svg>`;

function emblem(names: readonly string[], key: string, columns: number, look: string): string {
  const cell = names.indexOf(key);
  // Spreads the cells from 0% to 100%, so it needs at least two columns and two rows. `scanner`
  // has index 10 among the signs: column 2 of 8 gives 28.57%, row 1 of 9 gives 12.5%. The unary
  // plus drops trailing zeros.
  const at = (place: number, places: number): string => `${+((100 * place) / (places - 1)).toFixed(2)}%`;
  const [x, y] = [at(cell % columns, columns), at(Math.floor(cell / columns), names.length / columns)];
  return `<span class="${look}" aria-hidden="true" style="--ix:${x};--iy:${y}"></span>`;
}

/** The picture of a thing or a place, which keeps its room until it has come; else a line drawing. */
export function icon(key: string): string {
  // The `includes` tests keep `emblem` from getting a name that it cannot find. A name in both
  // lists would take its picture from here, and the 4 must match the row width of the list.
  if (EMBLEMS.includes(key)) return emblem(EMBLEMS, key, 4, 'vr-emblem');
  if (SIGNS.includes(key)) return emblem(SIGNS, key, 8, 'vr-emblem vr-sign');
  return line(key);
}

import { artBounds } from '../../progression/prestige/tables.ts';
import { sheet } from '../sheets.ts';
import { type Context, sprite, stage } from './drawing.ts';
import { heroes } from './tables.ts';

/** Sheets of the portraits, plain; the ceremonial ones carry the same names behind "asc-". */
const PORTRAITS = [
  { id: 'heroes', first: 0, cols: 3, rows: 2 },
  { id: 'champions', first: 6, cols: 4, rows: 3 },
  { id: 'paragons', first: 18, cols: 4, rows: 3 },
];

/** Width in which the insignia's crops are measured. */
const PRESTIGE_WIDTH = 600;

/** One hero's portrait centred on (x, y); an unknown hero shows the first one. True when it was drawn. */
export function portrait(c: Context, id: string, x: number, y: number, size: number, dressed = false): boolean {
  const k = Math.max(0, heroes.indexOf(id));
  const art = PORTRAITS.findLast((group) => k >= group.first)!;
  return !!sprite(c, dressed ? `asc-${art.id}` : art.id, k - art.first, art.cols, art.rows, x, y, size);
}

/** Fills a canvas with a hero's portrait; false while the wanted one is on the way. */
export function drawHero(canvas: HTMLCanvasElement, id: string, options: { dressed?: boolean } = {}): boolean {
  const { c, w, h } = stage(canvas);
  const size = Math.max(w, h);
  if (!options.dressed) return portrait(c, id, w / 2, h / 2, size);
  if (portrait(c, id, w / 2, h / 2, size, true)) return true;
  portrait(c, id, w / 2, h / 2, size);
  return false;
}

/** A decorated troop, 0 to 8, centred on (x, y); false while its sheet is on the way. */
export function decorated(c: Context, index: number, x: number, y: number, width: number): boolean {
  const img = sheet('prestige');
  if (!img) return false;
  const [left, top, w, h] = artBounds(index);
  const scale = img.naturalWidth / PRESTIGE_WIDTH;
  const height = (width * h) / w;
  c.drawImage(img, left * scale, top * scale, w * scale, h * scale, x - width / 2, y - height / 2, width, height);
  return true;
}

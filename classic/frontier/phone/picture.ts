import { PICTURES } from '../art/sheets.ts';
import './picture.css';

const share = (position: number, count: number): string => `${count > 1 ? (position * 100) / (count - 1) : 0}%`;

/** One cell of a picture sheet, counted row by row. Decoration: what it shows is also said in words. */
export function picture(sheet: string, columns: number, rows: number, cell: number, classes = ''): string {
  const x = share(cell % columns, columns);
  const y = share(Math.floor(cell / columns), rows);
  const image = `url(${PICTURES}${sheet}.webp) ${x} ${y} / ${columns * 100}% ${rows * 100}% no-repeat`;
  return `<span class="vr-picture ${classes}" aria-hidden="true" style="background:${image}"></span>`;
}

import './pieces.css';
import { GRIDS, PICTURES } from '../../../../shared/drawing/sheets.ts';
import { unspoken } from './heroes.ts';
import { n, t } from './text.ts';

/** How far a part of a sheet is from the sheet's edge, as CSS counts it. */
const offset = (at: number, part: number, whole: number): string =>
  `${whole > part ? (100 * at) / (whole - part) : 0}%`;

/** A part of a picture sheet [x, y, width, height], in units that give the whole sheet the size [width, height]. */
export function crop(
  sheet: string,
  [x, y, w, h]: readonly [number, number, number, number],
  [width, height]: readonly [number, number],
  classes = '',
): string {
  const place = `background-position:${offset(x, w, width)} ${offset(y, h, height)}`;
  const size = `background-size:${(100 * width) / w}% ${(100 * height) / h}%`;
  const shape = w === h ? '' : `;aspect-ratio:${w}/${h}`;
  // Decoration: what it shows is also said in words.
  return `<span class="vr-picture ${classes}" aria-hidden="true" style="background-image:url(${PICTURES}${sheet}.webp);${place};${size}${shape}"></span>`;
}

/** Of a cell's edge that is left out: drawn small, a picture would show a line of its neighbour there. */
const HEM = 0.01;

/** One cell of a picture sheet, counted row by row. */
export function picture(sheet: keyof typeof GRIDS, cell: number, classes = ''): string {
  const [columns, rows] = GRIDS[sheet];
  const inner = 1 - 2 * HEM;
  const [x, y] = [cell % columns, Math.floor(cell / columns)];
  return crop(sheet, [x + HEM, y + HEM, inner, inner], [columns, rows], classes);
}

/** A picture beside a small tag, a name and a line under it. All are markup. */
export const caption = (image: string, tag: string, name: string, note = ''): string =>
  `<span class="vr-caption">${unspoken(image)}<span><small>${tag}</small><b>${name}</b>${note && `<span>${note}</span>`}</span></span>`;

/** A picture that stands free, beside what the screen is about. */
export const plaque = (image: string, markup: string): string =>
  `<section class="vr-plaque">${image}<div>${markup}</div></section>`;

/** A landscape over what the screen is about. */
export const banner = (image: string, markup: string): string =>
  `<section class="vr-banner">${image}<div>${markup}</div></section>`;

/** A portrait that wears what it has earned, beside what is said about it. */
export const earned = (portrait: string, sign: string, markup: string, classes = ''): string =>
  `<section class="vr-earned ${classes}">${unspoken(portrait)}${sign}<div>${markup}</div></section>`;

/** Figures side by side, parted by lines. */
export const strip = (...figures: readonly (readonly [value: number, name: string])[]): string =>
  `<div class="vr-figures">${figures.map(([value, name]) => `<span><b>${n(value)}</b>${name}</span>`).join('')}</div>`;

/** Figures under each other, parted by lines. */
export const rows = (...list: string[]): string => `<div class="vr-rows">${list.join('')}</div>`;

/** A card that shows only its name until somebody opens it. */
export const more = (name: string, content: string): string =>
  `<details class="vr-panel vr-more"><summary>${name}</summary>${content}</details>`;

/** The rules of a screen, after what can be done there. */
export const howTo = (...paragraphs: string[]): string =>
  more(t('Comment ça marche', 'How it works'), paragraphs.map((text) => `<p>${text}</p>`).join(''));

const INSIGNIA = 16;

/** A season insignia; nothing for those who have none. */
export const insignia = (badge: number | null | undefined): string =>
  Number.isInteger(badge) && badge! >= 0 && badge! < INSIGNIA
    ? picture('insignia', badge!, `vr-badge ms-badge ms-badge${badge}`)
    : '';

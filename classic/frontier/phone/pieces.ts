/** Pieces of markup that many panels share: pictures, and what is built round them. */
import { PICTURES } from '../art/sheets.ts';
import type { Cost } from '../engine/records.ts';
import type { PanelContext } from './context.ts';
import './pieces.css';

const share = (position: number, count: number): string => `${count > 1 ? (position * 100) / (count - 1) : 0}%`;

/** One cell of a picture sheet, counted row by row. Decoration: what it shows is also said in words. */
export function picture(sheet: string, columns: number, rows: number, cell: number, classes = ''): string {
  const x = share(cell % columns, columns);
  const y = share(Math.floor(cell / columns), rows);
  const place = `background-position:${x} ${y};background-size:${columns * 100}% ${rows * 100}%`;
  return `<span class="vr-picture ${classes}" aria-hidden="true" style="background-image:url(${PICTURES}${sheet}.webp);${place}"></span>`;
}

/** A picture beside a small tag, a name and a line under it. All are markup. */
export const caption = (image: string, tag: string, name: string, note = ''): string =>
  `<span class="vr-caption">${image}<span><small>${tag}</small><b>${name}</b>${note && `<span>${note}</span>`}</span></span>`;

/** A wide picture over a plaque that says what the screen is about. */
export const banner = (image: string, markup: string): string =>
  `<section class="vr-banner">${image}<div>${markup}</div></section>`;

/** Figures under each other, parted by lines. */
export const rows = (...list: string[]): string => `<div class="vr-rows">${list.join('')}</div>`;

const PRIZES: Record<'food' | 'metal' | 'cores', readonly [fr: string, en: string]> = {
  food: ['vivres', 'food'],
  metal: ['métal', 'metal'],
  cores: ['cristaux', 'crystals'],
};

/** What something brings: the stocks that it holds, then what else it gives. Empty when there is nothing. */
export function prize(ui: PanelContext, gain: Partial<Cost>, ...more: string[]): string {
  const chips = (['food', 'metal', 'cores'] as const)
    .filter((key) => gain[key])
    .map((key) => {
      const name = ui.t(...PRIZES[key]);
      const amount = ui.n(gain[key]);
      return `<span class="vr-num ${key}" role="img" title="${name}" aria-label="${amount} ${name}">${ui.icon(key)}${amount}</span>`;
    });
  const list = [...chips, ...more.filter(Boolean)];
  return list.length ? `<span class="vr-cost">${list.join('')}</span>` : '';
}

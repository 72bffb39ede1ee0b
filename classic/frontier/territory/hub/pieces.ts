import type { Grid } from '../../art/sheets.ts';
import { button } from '../../phone/kit/markup.ts';
import { coords } from '../../phone/kit/board.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { banner, picture } from '../../phone/kit/pieces.ts';

/** A landscape with a small tag, a name and a line under it. */
export const scene = (sheet: Grid, cell: number, tag: string, name: string, note = ''): string =>
  banner(picture(sheet, cell), `<small>${tag}</small><b>${name}</b>${note && `<span>${note}</span>`}`);

/** A card that opens with a landscape. */
export const sceneCard = (landscape: string, ...content: string[]): string =>
  `<section class="vr-panel tw-card">${landscape}${content.join('')}</section>`;

/** Shows a sector on the map. */
export const sectorButton = (phone: Phone, sector: number, text: string, look = 'vr-wide vr-open'): string =>
  button('twTile', `<span class="vr-flex">${text}${coords(phone, sector)}</span> ›`, { id: sector, look });

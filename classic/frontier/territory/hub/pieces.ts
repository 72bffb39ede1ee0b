import type { Grid } from '../../art/sheets.ts';
import { icons } from '../../art/world-map/sprites.ts';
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

/** A card that shows only its name until somebody opens it. */
export const more = (name: string, content: string): string =>
  `<details class="vr-panel tw-more"><summary>${name}</summary>${content}</details>`;

/** What stands on a sector. */
export const landmark = ({ v }: Phone, sector: number): string => picture('world', icons[v.tiles[sector].kind]);

/** Shows a sector on the map. */
export const sectorButton = (phone: Phone, sector: number, text: string, look = 'vr-wide vr-open'): string =>
  button('twTile', `<span class="vr-flex">${text}${coords(phone, sector)}</span> ›`, { id: sector, look });

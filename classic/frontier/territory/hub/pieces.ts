import './panel.css';
import { tileOf } from '../../ground/lookups.ts';
import type { Grid } from '../../../../shared/drawing/sheets.ts';
import { icons } from '../../art/world-map/cells.ts';
import { button } from '../../phone/kit/markup.ts';
import { coords } from '../../phone/kit/board.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { banner, crop, picture } from '../../phone/kit/pieces.ts';

/** Cells of the themes in the seasons' sheet begin here. */
export const THEMES = 2;

const titled = (image: string, tag: string, name: string, note: string): string =>
  banner(image, `${tag && `<small>${tag}</small>`}<b>${name}</b>${note && `<span>${note}</span>`}`);

/** A landscape with a small tag, a name and a line under it. */
export const scene = (sheet: Grid, cell: number, tag: string, name: string, note = ''): string =>
  titled(picture(sheet, cell), tag, name, note);

/** The same with one of the wide pictures of the alliance's rooms. */
export const cover = (
  sheet: 'citadel-war' | 'command-post' | 'embassy' | 'joint-front',
  tag: string,
  name: string,
  note = '',
): string => titled(crop(sheet, [0, 0, 64, 27], [64, 27], 'tw-cover'), tag, name, note);

/** A card that opens with a landscape. */
export const sceneCard = (landscape: string, ...content: string[]): string =>
  `<section class="vr-panel tw-card">${landscape}${content.join('')}</section>`;

/** What stands on a sector. */
export const landmark = ({ v }: Phone, sector: number): string => picture('world', icons[tileOf(v, sector).kind]);

/** Shows a sector on the map. */
export const sectorButton = (phone: Phone, sector: number, text: string, look = 'vr-wide vr-open'): string =>
  button('twTile', `<span class="vr-flex">${text}${coords(phone, sector)}</span> ›`, { id: sector, look });

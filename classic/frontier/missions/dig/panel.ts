import { launch } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { CELLS_OF_PIECE, PIECES } from './tables.ts';

export const headings = () => ({
  dgHome: t('Fouilles', 'Excavation'),
  dgMuseum: t('Galerie des vestiges', 'Relic gallery'),
});

/** Treasures of the site that are wholly dug out. */
export const found = ({ m }: Phone): number => m.excavation.pieces.filter(({ n }) => n === CELLS_OF_PIECE).length;

/** "Fouilles · 2/3" */
export const progress = (phone: Phone): string => `${headings().dgHome} · ${found(phone)}/${PIECES}`;

/** A wide link to the dig. */
export const link = (phone: Phone): string => launch('dgHome', 'dig', progress(phone));

export const screens = () => import('./screens.ts');

/*
 * Supplies the city's default filters and dialog headings at once, while the dialogs and taps
 * behind them are loaded only when `screens` is first called.
 */
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { own } from '../kit/lookups.ts';
import type { Phone } from '../kit/phone.ts';
import { label, t } from '../kit/text.ts';

/** Filters of the building catalogue. */
export const fresh = () => ({ catalog: 'all', district: 'all' });

export const headings = ({ building }: Phone) => ({
  buildings: t('Ville et bâtiments', 'City and buildings'),
  building: label(own(BUILDINGS, building)),
  dailies: t('Événements du jour', 'Daily events'),
});

export const screens = () => import('./screens.ts');

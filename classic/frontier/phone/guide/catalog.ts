/** Buildings and heroes as the guide's search lists them. */
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import type { Phone } from '../kit/phone.ts';
import { label, levelName, type Named, t } from '../kit/text.ts';

export interface CatalogEntry {
  id: string;
  label: string;
  status: string;
  fr: string;
  en: string;
}

const entries = (table: Record<string, Named>, levels: Record<string, number>, none: string): CatalogEntry[] =>
  Object.entries(table).map(([id, { fr, en }]) => {
    const level = levels[id] ?? 0;
    return { id, label: label({ fr, en }), status: level ? levelName(level) : none, fr, en };
  });

export const catalogSites = ({ m }: Phone): CatalogEntry[] => entries(BUILDINGS, m.buildings, t('À bâtir', 'Unbuilt'));
export const catalogHeroes = ({ m }: Phone): CatalogEntry[] => entries(HEROES, m.heroes, t('À recruter', 'Recruit'));

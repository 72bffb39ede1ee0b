/*
 * Gives the hero mastery pages their starting hero and headings, and loads their screens on demand
 * through a dynamic import.
 */
import { heroName } from '../../phone/kit/heroes.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';

/** The hero whose talents show. */
export const fresh = () => ({ hero: 'nova' });

export const headings = ({ chosen }: Phone) => ({
  pgHeroes: t('Maîtrise des héros', 'Hero mastery'),
  pgMentor: `${heroName(chosen.heroMastery.hero)} · Talents`,
});

export const screens = () => import('./screens.ts');

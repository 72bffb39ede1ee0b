import { HEROES } from '../../ground/vocabulary.ts';
import { button, go } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { rank } from './rules.ts';
import { tiers } from './tables.ts';

/** Whose trials are shown, and with which formation. */
interface Choice {
  hero: string;
  army: number;
}

export const fresh = (): Choice => ({ hero: '', army: 0 });

export const headings = (_phone: Phone) => ({
  lrHall: t('Ordre des champions', 'Order of Champions'),
  lrHero: t('Épreuves du champion', 'Champion trials'),
});

/** Distinctions won by all heroes, of all there are. */
export const total = ({ m }: Phone): string => {
  const heroes = Object.keys(HEROES);
  return `${heroes.reduce((sum, id) => sum + rank(m, id), 0)}/${heroes.length * tiers.length}`;
};

/** A wide link to the feature. */
export const link = (phone: Phone): string => go('lrHall', `${headings(phone).lrHall} · ${total(phone)}`);

/** A button with the hero's rank. */
export const shortcut = (phone: Phone, hero: string): string =>
  button(
    'lrSelect',
    `<span class="vr-flex">${headings(phone).lrHero} · ${rank(phone.m, hero)}/${tiers.length}</span> ›`,
    { id: hero, look: 'vr-wide vr-open' },
  );

export const screens = () => import('./screens.ts');

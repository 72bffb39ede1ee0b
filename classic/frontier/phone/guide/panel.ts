import './panel.css';
import { CHAPTERS } from '../../missions/journal/tables.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, countBadge, meter } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { label, n, t } from '../kit/text.ts';
import { freshPreferences, nextStep, readPreferences, type Preferences } from './rules.ts';
import { type Destination, embeddedSections, PLACE_ICONS, SECTIONS } from './tables.ts';

interface Choice {
  /** Search texts of the directory and of the menu. */
  query: string;
  lookup: string;
  /** The storage key of the loaded preferences. */
  loaded: string;
  preferences: Preferences;
}

export const fresh = (): Choice => ({ query: '', lookup: '', loaded: '', preferences: freshPreferences() });

export const sections = (phone: Phone) => (phone.embedded ? embeddedSections() : SECTIONS);
export const all = (phone: Phone) =>
  sections(phone).flatMap(({ icon, places }) => places.map((place) => ({ place, icon })));

export const isKnown = (phone: Phone, id: string) => all(phone).some(({ place }) => place.id === id);

export function preferences(phone: Phone): Preferences {
  const choice = phone.chosen.guide;
  const key = `ostravel.varrow.favorites.${phone.v.campaign}.${phone.m.id}`;
  if (key === choice.loaded) return choice.preferences;
  choice.loaded = key;
  try {
    choice.preferences = readPreferences(localStorage.getItem(key), (id) => isKnown(phone, id));
  } catch {
    choice.preferences = freshPreferences();
  }
  return choice.preferences;
}

export const heading = (phone: Phone, id: string) => own(phone.headings, id) ?? '';
export const nameOf = (phone: Phone, place: Destination) => label(place) || heading(phone, place.id);
export const nameOfId = (phone: Phone, id: string) => {
  const entry = all(phone).find(({ place }) => place.id === id);
  return entry ? nameOf(phone, entry.place) : '';
};
export const waiting = (phone: Phone, id: string) => own(phone.counts, id) ?? 0;

// On the city.

/** The next step at the foot of the city; progress from 0 to 1, badge as markup. */
export function homeCard(phone: Phone, progress: number, badge: string): string {
  const { id, label } = nextStep(phone);
  const alarm = id === 'defend';
  const { operationsBook: book } = phone.m;
  const chapter = book && CHAPTERS[book.chapter] ? book.chapter + 1 : 0;
  const caption = alarm
    ? t('Alerte', 'Alert')
    : chapter
      ? `${t('Chapitre ', 'Chapter ')}${n(chapter)} / ${CHAPTERS.length}`
      : t('Campagne', 'Campaign');
  const text = `<span class="vr-flex"><small>${caption}</small><b>${label}</b>${alarm ? '' : meter(progress || 0)}</span>`;
  const journal = `${icon('journal')}<span>${t('Journal', 'Journal')}</span>${badge}`;
  return (
    button('msBook', journal, { look: 'vr-dock' }) +
    button('gdVisit', text, { id, look: `vr-objective${alarm ? ' vr-danger' : ''}` })
  );
}

/** The favourites over the city; may be empty. */
export function favoriteBar(phone: Phone): string {
  const { pins, folded } = preferences(phone);
  if (folded) return '';
  const buttons = pins.map((id) => {
    const name = nameOfId(phone, id);
    const symbol = own(PLACE_ICONS, id) ?? all(phone).find(({ place }) => place.id === id)!.icon;
    return name && button('gdFavorite', `${icon(symbol)}${name}${countBadge(waiting(phone, id))}`, { id });
  });
  return buttons.length
    ? `<nav class="vr-favorites" aria-label="${t('Favoris', 'Favorites')}">${buttons.join('')}</nav>`
    : '';
}

/** Shows or hides the favourites over the city. */
export function foldButton(phone: Phone): string {
  const { pins, folded } = preferences(phone);
  if (!pins.length) return '';
  const name = folded ? t('Afficher les favoris', 'Show favorites') : t('Masquer les favoris', 'Hide favorites');
  return button('gdFold', '★', { expanded: !folded, spoken: name, attributes: `title="${name}"` });
}

export const headings = (phone: Phone) => ({
  ...Object.fromEntries(sections(phone).map((section, index) => [`gdSection${index}`, label(section)])),
  gdDirectory: t('Toutes les activités', 'All activities'),
  firstSteps: t('Premiers pas', 'Getting started'),
  gdManual: t('Guide du commandant', 'Commander guide'),
  help: phone.battle || phone.placement ? t('Guide du commandant', 'Commander guide') : 'Menu',
});

/** The city shows essential shortcuts only. */
export const simple = (phone: Phone): boolean => preferences(phone).simple;

export const screens = () => import('./screens.ts');

/*
 * Turns the guide's tables and the player's choices into markup for its dialogs, and handles the
 * taps and typing that come back from them. A dialog function reads the phone and returns a
 * string; its buttons carry action names, and those found in `taps` lead to handlers at the end.
 * What lasts between two drawings sits in `phone.chosen.guide`: the preferences, and two separate
 * search texts, `lookup` for the menu and `query` for the directory. Handlers change that state
 * first, and those that touch preferences then call `save`.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { mode } from '../../numbers/rivals/pacing.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, countBadge, go, launch, meter, panel, tiny, title } from '../kit/markup.ts';
import { scrollTop, showBuilding, showHero, visit } from '../kit/navigation.ts';
import { note } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { clock, esc, label, t } from '../kit/text.ts';
import { type CatalogEntry, catalogHeroes, catalogSites } from './catalog.ts';
import { manual } from './manual.ts';
import { sections, isKnown, preferences, heading, nameOf, nameOfId, waiting } from './panel.ts';
import { matcher, MOST_PINS, nextStep, normalize } from './rules.ts';
import { type Destination, PLACE_ICONS, GROUPS, type Lesson, LESSONS, type Section, SECTIONS } from './tables.ts';
import { worldMenu } from './world-menu.ts';

/**
 * Goes into the field's `maxlength`, which limits what a player types; `search` itself does not
 * cut the text it is given.
 */
const LONGEST_SEARCH = 72;
/** With more hits among buildings and heroes than this, the activities come first. */
const FEW_CARDS = 4;

/**
 * Callers change the object that `preferences` hands them and pass only the phone, while this
 * writes `phone.chosen.guide.preferences`. Both have to be the same object, or a change would be
 * lost.
 */
function save(phone: Phone): void {
  const choice = phone.chosen.guide;
  // `setItem` throws when the browser blocks storage or its quota is full. The change is already
  // made in memory by then, so it holds until the page closes and the player is told so.
  try {
    // `loaded` is the storage key. `readPreferences` is the counterpart for this JSON: it takes
    // only a real `true` for the switches, so they must stay booleans.
    localStorage.setItem(choice.loaded, JSON.stringify(choice.preferences));
  } catch {
    note(phone, t('Préférences conservées pour cette session seulement.', 'Preferences kept for this session only.'));
  }
}

// Lists of destinations.

function entry(phone: Phone, place: Destination, symbol: string): string {
  const { id } = place;
  const { pins } = preferences(phone);
  const pinned = pins.includes(id);
  const name = nameOf(phone, place);
  const action = pinned ? t('Retirer des favoris', 'Unpin') : t('Ajouter aux favoris', 'Pin');
  // Both buttons carry the same id, one to go there and one to pin. With three pins the empty
  // stars are disabled while the filled ones still work, so a full list can always be thinned out.
  // The star alone says nothing to a screen reader, hence the spoken action and name.
  return `<div class="gd-entry">
    ${button('gdVisit', `${icon(own(PLACE_ICONS, id) ?? symbol)}<span class="vr-flex">${name}</span>${countBadge(waiting(phone, id))} ›`, { id, look: 'vr-open' })}
    ${button('gdPin', pinned ? '★' : '☆', { id, look: 'gd-star', disabled: !pinned && pins.length >= MOST_PINS, pressed: pinned, spoken: `${action} · ${name}` })}
  </div>`;
}

const list = (symbol: string, name: string, entries: string) =>
  panel(`<h3>${symbol && icon(symbol)}${name}</h3><div class="gd-list">${entries}</div>`);

function foundPlaces(phone: Phone, matches: (text: string) => boolean): string[] {
  // A section without a hit yields an empty array, which `flatMap` drops. With no hit at all the
  // joined text is empty, and `results` relies on that to show its message.
  return sections(phone).flatMap((section) => {
    // All fields are joined before the test, so the words of one search may come from different
    // fields: “headquarters niveau” finds `hq` through its English name and its search words. As
    // the section's label is included, typing it finds all places of that section.
    const hit = (place: Destination) =>
      matches([label(section), place.id, heading(phone, place.id), place.fr, place.en, place.words].join(' '));
    const entries = section.places
      .filter(hit)
      .map((place) => entry(phone, place, section.icon))
      .join('');
    return entries ? [list(section.icon, label(section), entries)] : [];
  });
}

/** Buildings or heroes that the search names. */
function foundCards(
  matches: (text: string) => boolean,
  entries: CatalogEntry[],
  words: string,
  action: string,
): string[] {
  // `words` is the same for all entries of a call, so a general word such as “building” lists the
  // whole catalog, while a name or a status narrows it.
  return entries
    .filter(({ id, label, status, fr, en }) => matches([id, label, status, fr, en, words].join(' ')))
    .map(({ id, label, status }) =>
      button(action, `<b>${label}</b><small>${status} ›</small>`, { id, look: 'gd-card' }),
    );
}

const cardPanel = (symbol: string, name: string, cards: string[]) =>
  cards.length ? panel(`<h3>${icon(symbol)}${name}</h3><div class="gd-cards">${cards.join('')}</div>`) : '';

/**
 * The suggested words have to keep finding something. In the list from `embeddedSections`, for
 * example, `twWorld` is gone, but “guerre” and “war” still match the new name of `season`.
 */
const none = () =>
  panel(
    `<p>${t('Aucun résultat. Essaie « héros », « soins » ou « guerre ».', 'No results. Try “heroes”, “heal” or “war”.')}</p>`,
  );

/** `catalog` adds buildings and heroes. */
function results(phone: Phone, search: string, catalog = false): string {
  // A search without letters or digits becomes one empty word, which all texts contain. That is
  // how the directory lists all places before anything is typed.
  const matches = matcher(search);
  const places = foundPlaces(phone, matches).join('');
  if (!catalog) return places || none();
  // Plurals need no entry here: `matcher` shortens “buildings” to “building” before comparing.
  const siteWords = 'bâtiment édifice facility building construction';
  const sites = foundCards(matches, catalogSites(phone), siteWords, 'gdBuilding');
  const heroes = foundCards(matches, catalogHeroes(phone), 'héros hero', 'gdHero');
  const cards =
    cardPanel('buildings', t('Bâtiments', 'Buildings'), sites) + cardPanel('heroes', t('Héros', 'Heroes'), heroes);
  // Three buildings and one hero make 4, so the cards stand above the activities; a fifth hit
  // moves them below.
  const few = sites.length + heroes.length <= FEW_CARDS;
  // The parentheses are needed: without them `none()` would belong to the second branch only, and
  // an empty first branch would show a blank page.
  return (few ? cards + places : places + cards) || none();
}

/**
 * The typed text lands inside an attribute, so it goes through `esc`. `data-guide-search` ties the
 * input to `fields` and to the lookup in `gdClear`; rename it in all three places together.
 */
function searchField(text: string, hint: string): string {
  return `<div class="vr-search">
    <input type="search" data-guide-search maxlength="${LONGEST_SEARCH}" autocomplete="off"
      placeholder="${hint}" aria-label="${hint}" value="${esc(text)}">
    ${button('gdClear', '×', { disabled: !text, spoken: t('Effacer', 'Clear') })}
  </div>`;
}

// Pages.

function sectionPage(phone: Phone, { icon: symbol, places }: Section): string {
  const groups: { name: string; entries: string }[] = [];
  for (const place of places) {
    const name = own(GROUPS, place.id);
    // A place listed in `GROUPS` opens a group and the following ones join it: `hq` opens
    // Construction, which also takes `buildings`, `bpHome` and `science` until `treasury` opens
    // Production. The second condition opens a group for a first place without a name, so that
    // `groups.at(-1)!` below is never undefined.
    if (name || !groups.length) groups.push({ name: label(name), entries: '' });
    groups.at(-1)!.entries += entry(phone, place, symbol);
  }
  const tip = t(
    `Épingle jusqu’à ${spelled(MOST_PINS)} activités avec ☆ pour les retrouver sur ta ville.`,
    `Tap ☆ to pin up to ${inEnglish(MOST_PINS)} activities to your city.`,
  );
  return tiny(tip) + groups.map(({ name, entries }) => (entries ? list('', name, entries) : '')).join('');
}

function directory(phone: Phone): string {
  const { query } = phone.chosen.guide;
  const { pins } = preferences(phone);
  const hint =
    pins.length >= MOST_PINS
      ? t('Retire un favori pour en choisir un autre.', 'Remove a favorite to pick another.')
      : t('Touche une étoile pour ajouter un raccourci sur ta ville.', 'Tap a star to add a shortcut to your city.');
  // Hides the imported `title` helper for the rest of this function.
  const title = `★ ${t('Favoris de la ville', 'City favorites')} · ${pins.length} / ${MOST_PINS}`;
  // A pin without a name shows its bare id, so it can still be removed. `results` is called
  // without the catalog here, which leaves buildings and heroes to the menu's search.
  return `
    ${panel(`
      <h3 aria-live="polite">${title}</h3>
      ${tiny(hint)}
      <div class="gd-pins">${pins.map((id) => button('gdRemove', `${nameOfId(phone, id) || id} ×`, { id })).join('')}</div>
    `)}
    ${searchField(query, t('Chercher une activité', 'Find an activity'))}
    ${results(phone, query)}
  `;
}

// The menu.

function sectionCard(phone: Phone, section: Section, index: number): string {
  // Counts places, not tasks: one place with 5 things waiting and another with 2 give a badge of
  // 2.
  const busy = section.places.filter(({ id }) => waiting(phone, id) > 0).length;
  const text = `<span class="vr-flex"><b>${label(section)}</b><small>${label(section.hint)}</small></span>`;
  // The index is the position in `sections(phone)`, and `dialogs` opens the page by the same
  // position.
  return button(`gdSection${index}`, icon(section.icon) + text + countBadge(busy), { look: 'gd-section' });
}

/** How long the rivals leave a newcomer alone, and how they play. */
function shelter(phone: Phone): string {
  // With `welcomeEnd` at 500 and the time at 380, 120 remain and the truce is shown; from 0
  // downwards only the line about the mode is left.
  const left = phone.m.welcomeEnd - phone.v.time;
  const truce =
    left > 0
      ? `<p><b>${clock(left)} · ${t('Sans raids autonomes IA sur ton QG', 'No autonomous AI raids on your HQ')}</b><br>${t(
          'Les attaques demandées par les joueurs restent possibles.',
          'Players can still order attacks.',
        )}</p>`
      : '';
  return truce + tiny(`${label(mode(phone.m))} · ${t('Monde persistant', 'Persistent world')}`);
}

/** The `help` dialog. */
export function menu(phone: Phone): string {
  const { lookup } = phone.chosen.guide;
  const { pins, simple } = preferences(phone);
  const field = searchField(lookup, t('Activité, bâtiment ou héros', 'Activity, building or hero'));
  // Tests the normalized text, because spaces or punctuation alone would match everything and
  // replace the menu with the full list.
  if (normalize(lookup)) return field + results(phone, lookup, true);
  // From here on `label` is the step's finished markup and hides the imported `label` helper.
  const { id, label } = nextStep(phone);
  const favorites = pins.map((pinned) => button('gdVisit', `★ ${nameOfId(phone, pinned)}`, { id: pinned }));
  // Names what the tap will do, so it is the opposite of the current setting.
  const view = simple
    ? t('Afficher tous les raccourcis de la ville', 'Show all city shortcuts')
    : t('Simplifier la ville', 'Simplify city');
  return `
    ${field}
    <div class="gd-start">
      ${button('gdVisit', `<small>${t('Action suggérée', 'Suggested next step')}</small><b>${label} ›</b>`, { id, look: 'vr-go' })}
      ${button('firstSteps', t('Premiers pas', 'Getting started'))}
    </div>
    <div class="gd-sections">${sections(phone)
      .map((section, index) => sectionCard(phone, section, index))
      .join('')}</div>
    ${phone.embedded ? '' : `<div class="vr-note">${shelter(phone)}</div>`}
    ${favorites.length ? `<div class="gd-pins">${favorites.join('')}</div>` : ''}
    ${go('gdDirectory', t('Toutes les activités et favoris', 'All activities and favorites'))}
    ${button('gdSimple', view, { look: 'vr-wide' })}
    ${tiny(
      t(
        'La vue simplifiée garde les raccourcis essentiels. Tout reste accessible ici.',
        'Simple view keeps essential shortcuts. Everything remains available here.',
      ),
    )}
    ${go('gdManual', t('Aide et sortie', 'Help and exit'))}
  `;
}

// First steps.

function isDone(phone: Phone, { done }: Lesson): boolean {
  const { buildings, heroes, alliance, operationsBook: book } = phone.m;
  if (done === 'hq') return buildings.hq > 1;
  if (done === 'hero') return Object.values(heroes).some((level) => level > 1);
  if (done === 'alliance') return !!alliance;
  const [kind, least] = done;
  // Without a journal, or before the first count of its kind, the value is 0 and the lesson stays
  // open.
  return (own(book?.life ?? {}, kind) ?? 0) >= least;
}

/** How the city comes along. Only the main front has a profile; campaigns show the code where one signs in. */
const otherPhone = (phone: Phone): string =>
  phone.embedded
    ? t(
        'Tu changes de téléphone ? Garde le code privé de ton profil et saisis-le sur le même serveur.',
        'Changing phones? Keep the private code from your profile and restore it on the same server.',
      )
    : t(
        'Tu changes de téléphone ? Garde ton code privé, affiché à l’entrée du jeu, et saisis-le sur le même serveur.',
        'Changing phones? Keep your private code, shown where you enter the game, and restore it on the same server.',
      );

/** The `firstSteps` dialog. */
export function steps(phone: Phone): string {
  const card = (lesson: Lesson) => {
    const mark = isDone(phone, lesson) ? '✓ ' : '';
    return launch(lesson.action, lesson.icon, mark + label(lesson), label(lesson.hint), lesson.id);
  };
  const done = LESSONS.filter((entry) => isDone(phone, entry));
  // Compares the lesson objects themselves, so each lesson lands in exactly one of the two lists
  // and both keep the order of `LESSONS`.
  const open = LESSONS.filter((lesson) => !done.includes(lesson));
  return `
    ${panel(`
      ${title(t('Premiers pas', 'Getting started'), t('Ton premier quart d’heure', 'Your first 15 minutes'))}
      <p><b>${done.length} / ${LESSONS.length}</b></p>
      <div class="good">${meter(done.length / LESSONS.length)}</div>
      <p>${t(
        'Avance dans l’ordre que tu veux. Le journal donne un coffre par chapitre terminé.',
        'Play the steps in any order. The journal gives a chest for each finished chapter.',
      )}</p>
      ${go('msBook', t('Voir le journal', 'View journal'))}
    `)}
    ${open.map(card).join('')}
    ${done.length ? panel(tiny(t('Accompli', 'Completed')) + done.map(card).join('')) : ''}
    ${panel(`
      ${title(t('Retrouver ta base', 'Find your base'), t('Monde persistant', 'Persistent world'))}
      <p>${t(
        'Le serveur fait vivre le monde pendant ton absence. Lance un chantier ou une recherche avant de partir, puis lis tes rapports au retour.',
        'The server keeps the world running while you are away. Start a build or research before you leave, then read your reports on return.',
      )} ${otherPhone(phone)}</p>
      ${go('reports', t('Voir les rapports', 'View reports'))}
    `)}
    ${go('gdDirectory', t('Trouver une activité', 'Find an activity'))}
  `;
}

// Taps.

function pin(phone: Phone, id: string, add: boolean): void {
  const current = preferences(phone);
  // Removing comes first and ignores `add`. That makes `gdPin` a toggle, while a repeated
  // `gdRemove` on a pin already gone cannot bring it back. The limit is checked here as well as on
  // the button.
  if (current.pins.includes(id)) current.pins = current.pins.filter((other) => other !== id);
  else if (add && current.pins.length < MOST_PINS && isKnown(phone, id)) {
    current.pins = [...current.pins, id];
    // A new favourite would stay unseen over the city while the favourites are folded.
    current.folded = false;
  }
  save(phone);
}

const inMenu = (phone: Phone) => phone.dialog === 'help';

/** Takes the search text of the open dialog. */
export function search(phone: Phone, text: string): void {
  // The menu and the directory use the same input attribute and handler, so the open dialog
  // decides which text changes.
  if (inMenu(phone)) phone.chosen.guide.lookup = text;
  else phone.chosen.guide.query = text;
  scrollTop(phone);
}

export const taps: Screens['taps'] = {
  gdBuilding: showBuilding,
  gdHero: showHero,
  gdVisit: visit,
  gdFavorite: visit,
  gdPin: (phone, id) => pin(phone, id, true),
  gdRemove: (phone, id) => pin(phone, id, false),
  gdSimple(phone) {
    const current = preferences(phone);
    current.simple = !current.simple;
    save(phone);
  },
  gdFold(phone) {
    const current = preferences(phone);
    current.folded = !current.folded;
    save(phone);
  },
  gdClear(phone) {
    // Setting `value` by script fires no input event, so the kept text has to be cleared here,
    // apart from the field.
    search(phone, '');
    const field = phone.root.querySelector<HTMLInputElement>('[data-guide-search]');
    if (!field) return;
    field.value = '';
    field.focus();
  },
};

/** The manual in a battle, where the menu would lead away from it. */
function help(phone: Phone): string {
  // Comes before the `embedded` test, so a battle or a placement shows the manual in a framed city
  // too.
  if (phone.battle || phone.placement) return manual(phone);
  return (phone.embedded ? worldMenu(phone) : '') + menu(phone);
}

/**
 * The section pages get their keys once, from `SECTIONS`, but look up their section when drawn,
 * because the list depends on the phone. This needs `sections(phone)` to keep the count and order
 * of `SECTIONS`.
 */
export const dialogs: Screens['dialogs'] = {
  ...Object.fromEntries(
    SECTIONS.map((_, index) => [`gdSection${index}`, (phone: Phone) => sectionPage(phone, sections(phone)[index]!)]),
  ),
  gdDirectory: directory,
  firstSteps: steps,
  gdManual: manual,
  help,
};

export const fields: Screens['fields'] = { 'data-guide-search': search };

import './panel.css';
import { mode } from '../../numbers/rivals/pacing.ts';
import { CHAPTERS } from '../../missions/journal/tables.ts';
import type { CatalogEntry, GuideContext, PanelExtension } from '../kit/context.ts';
import { own } from '../kit/display.ts';
import { freshPreferences, matcher, MOST_PINS, nextStep, normalize, readPreferences } from './rules.ts';
import {
  ALWAYS,
  type Destination,
  embeddedSections,
  FAVORITE_ICONS,
  GROUPS,
  type Lesson,
  LESSONS,
  type Section,
  SECTIONS,
} from './tables.ts';

export interface GuidePanel extends PanelExtension {
  /** The next step at the foot of the city; progress from 0 to 1, badge as markup. */
  homeCard(progress: number, badge: string): string;
  /** The `firstSteps` dialog. */
  steps(): string;
  /** The `help` dialog. */
  menu(): string;
  /** The favourites over the city; may be empty. */
  favoriteBar(): string;
  foldButton(): string;
  /** The city shows essential shortcuts only. */
  simple(): boolean;
  /** Takes the search text of the open dialog. */
  search(text: string): void;
  clearMenu(): void;
}

const LONGEST_SEARCH = 72;
/** With more hits among buildings and heroes than this, the activities come first. */
const FEW_CARDS = 4;

/** The directory of activities, the player's favourites, and advice on what to do next. */
export function guidePhone(ui: GuideContext): GuidePanel {
  const { t, n } = ui;
  const sections = ui.embedded ? embeddedSections() : SECTIONS;
  const all = sections.flatMap(({ icon, places }) => places.map((place) => ({ place, icon })));

  /** Search texts of the directory and of the menu. */
  let query = '';
  let lookup = '';
  /** The storage key of the loaded preferences. */
  let loaded = '';
  let chosen = freshPreferences();

  const isKnown = (id: string) => all.some(({ place }) => place.id === id);

  function preferences() {
    const key = `ostravel.varrow.favorites.${ui.v.campaign}.${ui.m.id}`;
    if (key === loaded) return chosen;
    loaded = key;
    try {
      chosen = readPreferences(localStorage.getItem(key), isKnown);
    } catch {
      chosen = freshPreferences();
    }
    return chosen;
  }

  function save(): void {
    try {
      localStorage.setItem(loaded, JSON.stringify(chosen));
    } catch {
      ui.note(t('Préférences conservées pour cette session seulement.', 'Preferences kept for this session only.'));
    }
  }

  const heading = (id: string) => own(ui.headings(), id) ?? '';
  const nameOf = (place: Destination) => ui.label(place) || heading(place.id);
  const nameOfId = (id: string) => {
    const entry = all.find(({ place }) => place.id === id);
    return entry ? nameOf(entry.place) : '';
  };
  const isShown = ({ id }: Destination) => ALWAYS.has(id) || !!heading(id);
  const waiting = (id: string) => own(ui.counts(), id) ?? 0;
  const pressed = (attribute: string, on: boolean, name: string) => `aria-${attribute}="${on}" aria-label="${name}"`;

  // Lists of destinations.

  function entry(place: Destination): string {
    if (!isShown(place)) return '';
    const { id } = place;
    const { pins } = preferences();
    const pinned = pins.includes(id);
    const name = nameOf(place);
    const action = pinned ? t('Retirer des favoris', 'Unpin') : t('Ajouter aux favoris', 'Pin');
    const star = pressed('pressed', pinned, `${action} · ${name}`);
    return `<div class="gd-entry">
      ${ui.button('gdVisit', `<span class="vr-flex">${name}</span>${ui.badgeCount(waiting(id))} ›`, 'vr-open', false, id)}
      ${ui.button('gdPin', pinned ? '★' : '☆', 'gd-star', !pinned && pins.length >= MOST_PINS, id, star)}
    </div>`;
  }

  const list = (icon: string, name: string, entries: string) =>
    ui.panel(`<h3>${icon && ui.icon(icon)}${name}</h3><div class="gd-list">${entries}</div>`);

  function foundPlaces(matches: (text: string) => boolean): string[] {
    return sections.flatMap((section) => {
      const hit = (place: Destination) =>
        matches([ui.label(section), place.id, heading(place.id), place.fr, place.en, place.words].join(' '));
      const entries = section.places.filter(hit).map(entry).join('');
      return entries ? [list(section.icon, ui.label(section), entries)] : [];
    });
  }

  /** Buildings or heroes that the search names. */
  function foundCards(
    matches: (text: string) => boolean,
    entries: CatalogEntry[],
    words: string,
    action: string,
  ): string[] {
    return entries
      .filter(({ id, label, status, fr, en }) => matches([id, label, status, fr, en, words].join(' ')))
      .map(({ id, label, status }) =>
        ui.button(action, `<b>${label}</b><small>${status} ›</small>`, 'gd-card', false, id),
      );
  }

  const cardPanel = (icon: string, name: string, cards: string[]) =>
    cards.length ? ui.panel(`<h3>${ui.icon(icon)}${name}</h3><div class="gd-cards">${cards.join('')}</div>`) : '';

  const none = () =>
    ui.panel(
      `<p>${t('Aucun résultat. Essaie « héros », « soins » ou « guerre ».', 'No results. Try “heroes”, “heal” or “war”.')}</p>`,
    );

  /** `catalog` adds buildings and heroes. */
  function results(search: string, catalog = false): string {
    const matches = matcher(search);
    const places = foundPlaces(matches).join('');
    if (!catalog) return places || none();
    const siteWords = 'bâtiment édifice facility building construction';
    const sites = foundCards(matches, ui.catalogSites, siteWords, 'gdBuilding');
    const heroes = foundCards(matches, ui.catalogHeroes, 'héros hero', 'gdHero');
    const cards =
      cardPanel('buildings', t('Bâtiments', 'Buildings'), sites) + cardPanel('heroes', t('Héros', 'Heroes'), heroes);
    const few = sites.length + heroes.length <= FEW_CARDS;
    return (few ? cards + places : places + cards) || none();
  }

  function searchField(text: string, hint: string): string {
    return `<div class="vr-search">
      <input type="search" data-guide-search maxlength="${LONGEST_SEARCH}" autocomplete="off"
        placeholder="${hint}" aria-label="${hint}" value="${ui.esc(text)}">
      ${ui.button('gdClear', '×', '', !text, '', `aria-label="${t('Effacer', 'Clear')}"`)}
    </div>`;
  }

  // Pages.

  function sectionPage({ places }: Section): string {
    const groups: { name: string; entries: string }[] = [];
    for (const place of places) {
      const name = own(GROUPS, place.id);
      if (name || !groups.length) groups.push({ name: ui.label(name), entries: '' });
      groups.at(-1)!.entries += entry(place);
    }
    const tip = t(
      'Épingle jusqu’à trois activités avec ☆ pour les retrouver sur ta ville.',
      'Tap ☆ to pin up to three activities to your city.',
    );
    return ui.tiny(tip) + groups.map(({ name, entries }) => (entries ? list('', name, entries) : '')).join('');
  }

  function directory(): string {
    const { pins } = preferences();
    const hint =
      pins.length >= MOST_PINS
        ? t('Retire un favori pour en choisir un autre.', 'Remove a favorite to pick another.')
        : t('Touche une étoile pour ajouter un raccourci sur ta ville.', 'Tap a star to add a shortcut to your city.');
    const title = `★ ${t('Favoris de la ville', 'City favorites')} · ${pins.length} / ${MOST_PINS}`;
    return `
      ${ui.panel(`
        <h3 aria-live="polite">${title}</h3>
        ${ui.tiny(hint)}
        <div class="gd-pins">${pins.map((id) => ui.button('gdRemove', `${nameOfId(id) || id} ×`, '', false, id)).join('')}</div>
      `)}
      ${searchField(query, t('Chercher une activité', 'Find an activity'))}
      ${results(query)}
    `;
  }

  // The menu.

  function sectionCard(section: Section, index: number): string {
    const busy = section.places.filter(({ id }) => waiting(id) > 0).length;
    const text = `<span class="vr-flex"><b>${ui.label(section)}</b><small>${ui.label(section.hint)}</small></span>`;
    return ui.button(`gdSection${index}`, ui.icon(section.icon) + text + ui.badgeCount(busy), 'gd-section');
  }

  /** How long the rivals leave a newcomer alone, and how they play. */
  function shelter(): string {
    const left = ui.m.welcomeEnd - ui.v.time;
    const truce =
      left > 0
        ? `<p><b>${ui.clock(left)} · ${t('Sans raids autonomes IA sur ton QG', 'No autonomous AI raids on your HQ')}</b><br>${t(
            'Les attaques demandées par les joueurs restent possibles.',
            'Players can still order attacks.',
          )}</p>`
        : '';
    return truce + ui.tiny(`${ui.label(mode(ui.m))} · ${t('Monde persistant', 'Persistent world')}`);
  }

  function menu(): string {
    const { pins, simple } = preferences();
    const field = searchField(lookup, t('Activité, bâtiment ou héros', 'Activity, building or hero'));
    if (normalize(lookup)) return field + results(lookup, true);
    const { id, label } = nextStep(ui);
    const favorites = pins
      .filter((pinned) => ALWAYS.has(pinned) || heading(pinned))
      .map((pinned) => ui.button('gdVisit', `★ ${nameOfId(pinned)}`, '', false, pinned));
    const view = simple
      ? t('Afficher tous les raccourcis de la ville', 'Show all city shortcuts')
      : t('Simplifier la ville', 'Simplify city');
    return `
      ${field}
      <div class="gd-start">
        ${ui.button('gdVisit', `<small>${t('Action suggérée', 'Suggested next step')}</small><b>${label} ›</b>`, 'vr-go', false, id)}
        ${ui.button('firstSteps', t('Premiers pas', 'Getting started'))}
      </div>
      <div class="gd-sections">${sections.map(sectionCard).join('')}</div>
      ${ui.embedded ? '' : `<div class="vr-note">${shelter()}</div>`}
      ${favorites.length ? `<div class="gd-pins">${favorites.join('')}</div>` : ''}
      ${ui.go('gdDirectory', t('Toutes les activités et favoris', 'All activities and favorites'))}
      ${ui.button('gdSimple', view, 'vr-wide')}
      ${ui.tiny(
        t(
          'La vue simplifiée garde les raccourcis essentiels. Tout reste accessible ici.',
          'Simple view keeps essential shortcuts. Everything remains available here.',
        ),
      )}
      ${ui.go('gdManual', t('Aide et sortie', 'Help and exit'))}
    `;
  }

  // On the city.

  function homeCard(progress: number, badge: string): string {
    const { id, label } = nextStep(ui);
    const alarm = id === 'defend';
    const { operationsBook: book } = ui.m;
    const chapter = book && CHAPTERS[book.chapter] ? book.chapter + 1 : 0;
    const caption = alarm
      ? t('Alerte', 'Alert')
      : chapter
        ? `${t('Chapitre ', 'Chapter ')}${n(chapter)} / ${CHAPTERS.length}`
        : t('Campagne', 'Campaign');
    const text = `<span class="vr-flex"><small>${caption}</small><b>${label}</b>${alarm ? '' : ui.meter(progress || 0)}</span>`;
    const journal = `${ui.icon('journal')}<span>${t('Journal', 'Journal')}</span>${badge}`;
    return (
      ui.button('msBook', journal, 'vr-dock') +
      ui.button('gdVisit', text, `vr-objective${alarm ? ' vr-danger' : ''}`, false, id)
    );
  }

  function favoriteBar(): string {
    const { pins, folded } = preferences();
    if (folded) return '';
    const buttons = pins.map((id) => {
      const name = nameOfId(id);
      const icon = own(FAVORITE_ICONS, id) ?? all.find(({ place }) => place.id === id)!.icon;
      return name && ui.button('gdFavorite', `${ui.icon(icon)}${name}${ui.badgeCount(waiting(id))}`, '', false, id);
    });
    return buttons.length
      ? `<nav class="vr-favorites" aria-label="${t('Favoris', 'Favorites')}">${buttons.join('')}</nav>`
      : '';
  }

  function foldButton(): string {
    const { pins, folded } = preferences();
    if (!pins.length) return '';
    const name = folded ? t('Afficher les favoris', 'Show favorites') : t('Masquer les favoris', 'Hide favorites');
    return ui.button('gdFold', '★', '', false, '', `${pressed('expanded', !folded, name)} title="${name}"`);
  }

  // First steps.

  function isDone({ done }: Lesson): boolean {
    const { buildings, heroes, alliance, operationsBook: book } = ui.m;
    if (done === 'hq') return buildings.hq > 1;
    if (done === 'hero') return Object.values(heroes).some((level) => level > 1);
    if (done === 'alliance') return !!alliance;
    const [kind, least] = done;
    return (own<number>(book?.life ?? {}, kind) ?? 0) >= least;
  }

  function steps(): string {
    const card = (lesson: Lesson) => {
      const mark = isDone(lesson) ? '✓ ' : '';
      return ui.launch(lesson.action, lesson.icon, mark + ui.label(lesson), ui.label(lesson.hint), lesson.id);
    };
    const done = LESSONS.filter(isDone);
    const open = LESSONS.filter((lesson) => !done.includes(lesson));
    return `
      ${ui.panel(`
        ${ui.title(t('Premiers pas', 'Getting started'), t('Ton premier quart d’heure', 'Your first 15 minutes'))}
        <p><b>${done.length} / ${LESSONS.length}</b></p>
        <div class="good">${ui.meter(done.length / LESSONS.length)}</div>
        <p>${t(
          'Avance dans l’ordre que tu veux. Le journal donne un coffre par chapitre terminé.',
          'Play the steps in any order. The journal gives a chest for each finished chapter.',
        )}</p>
        ${ui.go('msBook', t('Voir le journal', 'View journal'))}
      `)}
      ${open.map(card).join('')}
      ${done.length ? ui.panel(ui.tiny(t('Accompli', 'Completed')) + done.map(card).join('')) : ''}
      ${ui.panel(`
        ${ui.title(t('Retrouver ta base', 'Find your base'), t('Monde persistant', 'Persistent world'))}
        <p>${t(
          'Le serveur fait vivre le monde pendant ton absence. Lance un chantier ou une recherche avant de partir, puis lis tes rapports au retour. Tu changes de téléphone ? Garde le code privé de ton profil et saisis-le sur le même serveur.',
          'The server keeps the world running while you are away. Start a build or research before you leave, then read your reports on return. Changing phones? Keep the private code from your profile and restore it on the same server.',
        )}</p>
        ${ui.go('reports', t('Voir les rapports', 'View reports'))}
      `)}
      ${ui.go('gdDirectory', t('Trouver une activité', 'Find an activity'))}
    `;
  }

  // Taps.

  function pin(id: string, add: boolean): void {
    const current = preferences();
    if (current.pins.includes(id)) current.pins = current.pins.filter((other) => other !== id);
    else if (add && current.pins.length < MOST_PINS && isKnown(id)) {
      current.pins = [...current.pins, id];
      current.folded = false;
    }
    save();
  }

  const inMenu = () => ui.currentDialog() === 'help';

  function search(text: string): void {
    if (inMenu()) lookup = text;
    else query = text;
    ui.scrollTop();
  }

  const clicks: Record<string, (id: string) => void> = {
    gdBuilding: (id) => ui.building(id),
    gdHero: (id) => ui.hero(id),
    gdVisit: (id) => ui.visit(id),
    gdFavorite: (id) => ui.visit(id),
    gdPin: (id) => pin(id, true),
    gdRemove: (id) => pin(id, false),
    gdSimple() {
      const current = preferences();
      current.simple = !current.simple;
      save();
    },
    gdFold() {
      const current = preferences();
      current.folded = !current.folded;
      save();
    },
    gdClear() {
      search('');
      const field = ui.root.querySelector<HTMLInputElement>('[data-guide-search]');
      if (!field) return;
      field.value = '';
      field.focus();
    },
  };

  return {
    headings: () => ({
      ...Object.fromEntries(sections.map((section, index) => [`gdSection${index}`, ui.label(section)])),
      gdDirectory: t('Toutes les activités', 'All activities'),
    }),
    panels: () => ({
      ...Object.fromEntries(sections.map((section, index) => [`gdSection${index}`, () => sectionPage(section)])),
      gdDirectory: directory,
    }),
    click(action, id) {
      const run = own(clicks, action);
      run?.(id);
      return !!run;
    },
    reset() {
      query = '';
      lookup = '';
      loaded = '';
    },
    homeCard,
    steps,
    menu,
    favoriteBar,
    foldButton,
    simple: () => preferences().simple,
    search,
    clearMenu() {
      lookup = '';
    },
  };
}

/*
 * Draws the page where an army's squad is edited, as HTML strings, and handles the taps on it. The
 * edits live in a `FormationCopy` per army, kept in `phone.chosen.formations.copies`; `start`
 * finds or creates it, and `head` and `roster` draw it. Taps pass through `edit`, which takes the
 * copy from `phone.chosen.heroes.lineup` and drops the tap while that copy is locked. The handlers
 * change the copy and not `phone.m`, so the ratings, the save button and the dots on the tabs can
 * compare it with the saved squad.
 */
import './panel.css';
import { owns } from '../../ground/lookups.ts';
import { BRANCHES, HEROES, heroOf } from '../../ground/vocabulary.ts';
import { PLACE_PERCENT } from '../../numbers/armies.ts';
import { formationRatings } from '../../numbers/economy/income.ts';
import { portraitDrag } from '../../phone/heroes/portrait-drag.ts';
import { synergy } from '../../phone/heroes/synergy.ts';
import { armyName, deployed, occupied, squadSize } from '../../phone/kit/armies.ts';
import { art } from '../../phone/kit/heroes.ts';
import { line } from '../../phone/kit/icons.ts';
import { button, panel, tiny } from '../../phone/kit/markup.ts';
import { scrollTop } from '../../phone/kit/navigation.ts';
import { control, note } from '../../phone/kit/orders.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { decimal, desc, esc, label, t } from '../../phone/kit/text.ts';
import { same, fresh, saved, storedPlan, changed, type FormationCopy } from './panel.ts';
import { PLACE_NEEDS, readPlan, recommend, type Style, STYLES } from './rules.ts';

/**
 * Places count from 0 in the code and from 1 on the screen, hence the `+ 1` wherever a place is
 * shown.
 */
const PLACES = [0, 1, 2, 3, 4];
/**
 * Places 0 and 1 are the front, 2 to 4 the support. The board's rows and `placeBonus` both rely on
 * this border.
 */
const FRONT = 2;
const NAME_LENGTH = 16;

const decimals = (value: number): string => decimal(value, { maximumFractionDigits: 2 });

const STYLE_NAMES: Record<Style, readonly [fr: string, en: string]> = {
  assault: ['Assaut', 'Assault'],
  guard: ['Protection', 'Protection'],
  scout: ['Collecte', 'Gathering'],
};

const styleName = (style: Style): string => t(...STYLE_NAMES[style]);
const name = (hero: string) => label(HEROES[hero]);
const branch = (hero: string) => label(BRANCHES[heroOf(hero).branch]);
const names = (heroes: string[], mark: string) => heroes.map(name).join(mark);
/** Nothing of the squad can change now. */
const locked = (phone: Phone, copy: FormationCopy) => !!copy.pending || occupied(phone, copy.army);
/**
 * Looks at `phone.m.formations` and not at the open copies, so a hero added to another army's copy
 * does not count as shared until it appears there.
 */
const shared = (phone: Phone, copy: FormationCopy, hero: string) =>
  phone.m.formations.some((heroes, army) => army !== copy.army && heroes.includes(hero));

const copyOf = (phone: Phone, army: number): FormationCopy | undefined =>
  phone.chosen.formations.copies.find((copy) => copy.army === army);

/**
 * Puts a whole new squad into the copy and ends a swap in progress. The array is copied because
 * `exchange` swaps inside `copy.ids` and would otherwise change the preset it came from.
 */
function replace(phone: Phone, copy: FormationCopy, heroes: string[]): void {
  copy.ids = [...heroes];
  // Selects the first free place: three heroes in a squad of five give 3 % 5 = 3. A full squad
  // gives 5 % 5 = 0, the first place.
  copy.slot = heroes.length % squadSize(phone);
  copy.swap = false;
}

/** Swaps two heroes' places; false when it did not. */
export function exchange(phone: Phone, copy: FormationCopy, from: number, to: number): boolean {
  const { ids } = copy;
  // A place past the end of the list has no hero, so it is refused too. Only two filled places can
  // trade, which keeps the list free of gaps.
  if (from === to || !ids[from] || !ids[to] || locked(phone, copy)) return false;
  [ids[from], ids[to]] = [ids[to], ids[from]];
  // The selection follows the moved hero to its new place.
  copy.slot = to;
  copy.swap = false;
  copy.tip = t('Positions échangées.', 'Positions swapped.');
  return true;
}

// The board.

/** What a hero's place adds to the squad. */
function placeBonus(hero: string, place: number): string {
  // Guards get their bonus in front and the other branches in support. A guard at place 1 shows
  // its percentage, while at place 2 it gets an empty string.
  const front = place < FRONT;
  const { branch } = heroOf(hero);
  const suits = branch === 'guard' ? front : !front;
  return suits ? `+${PLACE_PERCENT[branch]}%` : '';
}

function lockedPlace(phone: Phone, place: number): string {
  const { hq, command } = PLACE_NEEDS[place]!;
  const label = `<b>▣ ${place + 1} ›</b><small>${t('QG', 'HQ')} ${hq}<br>${t('Tactique', 'Tactics')} ${command}</small>`;
  // The headquarters come first when both levels are too low. Once they suffice, `command` is
  // taken as the obstacle without a test, so this may be called just for places that are still
  // closed.
  const blocking = phone.m.buildings.hq < hq ? 'hq' : 'command';
  const spoken = `${t('Débloquer la place ', 'Unlock slot ')}${place + 1}`;
  return button('building', label, { id: blocking, look: 'fm-slot closed', spoken });
}

function openPlace(phone: Phone, copy: FormationCopy, place: number): string {
  const hero = copy.ids[place];
  // Heroes fill the places without gaps: with two heroes, place 2 can be filled but place 3 stays
  // disabled. During a swap the empty places are disabled as well, since `exchange` needs a hero
  // on both sides.
  const off = locked(phone, copy) || place > copy.ids.length || (copy.swap && !hero);
  const content = hero
    ? `${art(hero)}<b>${name(hero)}</b><small>${t('Niv.', 'Lv.')} ${phone.m.heroes[hero]}</small><em>${placeBonus(hero, place)}</em>`
    : `<b class="add">${line('add')}</b>`;
  const spoken = hero ? `${name(hero)} · ${branch(hero)}` : t('Ajouter', 'Add');
  return button('teamSlot', `<i>${place + 1}</i>${content}`, {
    id: place,
    look: `fm-slot${hero ? ' filled' : ''}`,
    disabled: off,
    spoken: `${place + 1} · ${spoken}`,
    pressed: place === copy.slot,
  });
}

function board(phone: Phone, copy: FormationCopy): string {
  const row = (title: string, places: number[]) => {
    // `squadSize` decides which places are open; those from that index on show what they require
    // instead.
    const cells = places.map((place) =>
      place < squadSize(phone) ? openPlace(phone, copy, place) : lockedPlace(phone, place),
    );
    return `<p>${title}</p><div>${cells.join('')}</div>`;
  };
  return `<div class="fm-board${copy.swap ? ' swapping' : ''}">
    ${row(t('Avant', 'Front'), PLACES.slice(0, FRONT))}
    ${row(t('Soutien', 'Support'), PLACES.slice(FRONT))}
  </div>`;
}

function slotTools(phone: Phone, copy: FormationCopy): string {
  const hero = copy.ids[copy.slot];
  const off = locked(phone, copy);
  // A lone hero can be neither swapped nor removed, so these tools never empty a squad. An empty
  // selected place disables both as well.
  const fixed = off || !hero || copy.ids.length < 2;
  const choose = `${copy.slot + 1} · ${hero ? branch(hero) : t('Libre', 'Free')} ›`;
  return `<div class="vr-three">
    ${button('fmChoose', choose, { disabled: off })}
    ${button('fmSwap', copy.swap ? t('Annuler', 'Cancel') : t('Échanger', 'Swap'), { disabled: fixed, about: copy.swap ? t('Échanger', 'Swap') : '' })}
    ${button('teamRemove', t('Retirer', 'Remove'), { disabled: fixed })}
  </div>
  ${copy.swap ? tiny(t('Touche la deuxième position.', 'Tap the second position.')) : ''}`;
}

function heroCard(phone: Phone, hero: string): string {
  const { stars, skills, gear, armor, scanner } = phone.m;
  const levels = [
    `${t('Talent ', 'Skill ')}${skills[hero]}`,
    `${t('Arme ', 'Weapon ')}${gear[hero]}`,
    `${t('Armure ', 'Armor ')}${armor[hero]}`,
    `Scanner ${scanner[hero]}`,
  ];
  const label = `<span class="vr-flex"><b>${name(hero)} · ${stars[hero]} ★</b><span>${desc(HEROES[hero])}</span>
    <small>${levels.join(' · ')}</small><span class="fm-lead">${t('Voir et améliorer ›', 'View and upgrade ›')}</span></span>`;
  // The levels above come from `phone.m`, so the card shows the hero as owned, whatever is being
  // edited in the copy.
  return button('relatedHero', label, { id: hero, look: 'vr-wide fm-hero' });
}

// Name, suggestions and presets.

function settings(phone: Phone, copy: FormationCopy): string {
  const { plan, ids } = copy;
  const off = locked(phone, copy);
  // Each style has its own preset, so changing the style also changes which preset is shown,
  // stored and loaded.
  const preset = plan.presets[plan.style];
  const style = (id: Style) =>
    button('fmStyle', styleName(id), {
      id,
      disabled: off,
      pressed: id === plan.style,
      about: t('Priorité', 'Priority'),
    });
  // The name is escaped because it is typed by the player and goes into an attribute. When
  // `readPlan` rejects the plan, the hint about allowed characters appears here and `saveTools`
  // disables saving.
  return panel(`
    <label class="vr-field">${t('Nom de cette armée', 'Army name')}
      <input data-army-name maxlength="${NAME_LENGTH}" autocomplete="off" placeholder="${t('Ex. Aurore', 'e.g. Dawn')}"
        value="${esc(plan.name)}"${off ? ' disabled' : ''}>
    </label>
    ${
      readPlan(plan)
        ? ''
        : `<p class="vr-low">${t(
            'Utilise des lettres, des chiffres, des espaces, des points, des apostrophes ou des tirets.',
            'Use letters, numbers, spaces, periods, apostrophes or dashes.',
          )}</p>`
    }
    <p>${t(
      'Choisis une priorité. La suggestion tient compte des niveaux, de l’équipement, des liens et des positions.',
      'Choose a priority. Suggestions consider levels, gear, bonds and positions.',
    )}</p>
    <div class="vr-tabs">${STYLES.map(style).join('')}</div>
    ${button('fmExclusive', `${plan.exclusive ? '☑' : '☐'} ${t('Réserver les héros des autres armées', 'Reserve other armies’ heroes')}`, { look: 'vr-wide vr-open', disabled: off, attributes: `role="checkbox" aria-checked="${plan.exclusive}"` })}
    ${button('fmSuggest', t('Proposer une équipe', 'Suggest a squad'), { look: 'vr-wide vr-blue', disabled: off })}
    <p><b>${t('Modèle', 'Preset')} · ${styleName(plan.style)}</b><br>${
      preset ? names(preset, ' · ') : t('Aucun modèle pour ce rôle.', 'No preset for this role.')
    }</p>
    <div class="vr-two">
      ${button('fmStore', preset ? t('Remplacer', 'Replace') : t('Mémoriser', 'Store'), { disabled: off || same(preset, ids) })}
      ${button('fmLoad', t('Charger', 'Load'), { disabled: off || !preset || same(preset, ids) })}
    </div>
    ${tiny(
      t(
        'Un modèle par rôle et par armée. Enregistre la composition pour conserver tes changements.',
        'Keep one preset per role per army. Save the squad to keep your changes.',
      ),
    )}
  `);
}

/** The copy against the squad as it is saved. */
function comparison(phone: Phone, copy: FormationCopy): string {
  const before = formationRatings(phone.m, saved(phone, copy.army));
  const after = formationRatings(phone.m, copy.ids);
  const rows = STYLES.map((style) => {
    const [a, b] = [before[style], after[style]];
    // Percentage with one decimal: from 1.2 to 1.26 the ratio is 1.05, which gives 50 / 10 = 5.
    // From 1.2 to 1.2004 it rounds to 0.
    const percent = Math.round((b / a - 1) * 1000) / 10;
    const now = `×${decimals(b)}`;
    // Zero counts as unchanged, so a difference too small for the rounding shows no verdict, even
    // if the ratings are not quite equal.
    const verdict = percent
      ? `<b class="${percent > 0 ? 'vr-good' : 'vr-low'}">${percent > 0 ? '+' : ''}${decimals(percent)} %</b>
        <small>×${decimals(a)} → ${now}</small>`
      : `<b>${now}</b><small>${t('Identique', 'Unchanged')}</small>`;
    return `<div><span>${styleName(style)}</span>${verdict}</div>`;
  });
  return `<div class="fm-ratings" aria-live="polite">${rows.join('')}</div>`;
}

function saveTools(phone: Phone, copy: FormationCopy): string {
  let label = t('Enregistrer', 'Save squad');
  if (copy.pending) label = t('Enregistrement…', 'Saving…');
  // Checked last so that it wins over the saving label when both apply.
  if (occupied(phone, copy.army)) label = t('En mission', 'Deployed');
  // Hides the imported `same` inside this function; here it means that the copy has no changes to
  // save.
  const same = !changed(phone, copy);
  // A single hero in the field blocks saving, even when this army itself is at home. Reset below
  // ignores that and an invalid plan, so the player can still back out of either.
  const off = locked(phone, copy) || copy.ids.some((hero) => deployed(phone, hero)) || same || !readPlan(copy.plan);
  return `<div class="vr-sticky fm-save">
    ${button('fmReset', t('Annuler', 'Reset'), { disabled: locked(phone, copy) || same, about: t('Modifications', 'Changes') })}
    ${control(phone, 'saveTeam', label, { disabled: off })}
  </div>`;
}

/** Why the squad cannot be saved, or not leave. */
function problem(phone: Phone, copy: FormationCopy): string {
  const away = copy.ids.filter((hero) => deployed(phone, hero));
  // Sharing a hero is allowed and does not disable saving in `saveTools`; it is just reported
  // here.
  const twice = copy.ids.filter((hero) => shared(phone, copy, hero));
  const why = away.length
    ? t('En mission', 'Deployed')
    : t(
        'Départs simultanés bloqués. Héros partagés avec une autre armée',
        'Cannot deploy together. Heroes shared with another army',
      );
  // Heroes in the field come first. Shared ones are named once nobody in the squad is away.
  const heroes = away.length ? away : twice;
  return heroes.length ? `<p class="vr-note danger">${why} · ${names(heroes, ', ')}</p>` : '';
}

function armyTab(phone: Phone, copy: FormationCopy, army: number): string {
  // An army that was not opened has no copy and so no dot. The tabs are disabled while this copy
  // is being saved.
  const other = copyOf(phone, army);
  const label = armyName(phone, army) + (other && changed(phone, other) ? ' •' : '');
  return button('teamArmy', label, { id: army, disabled: !!copy.pending, pressed: army === copy.army });
}

/** Army tabs, board, settings, comparison and save. */
export function head(phone: Phone, copy: FormationCopy): string {
  // The page keeps what was typed into a field; another army needs a new one.
  if (phone.chosen.formations.shown !== copy) phone.root.querySelector('[data-army-name]')?.remove();
  // Must follow the check above: set earlier, the two would always match and the old army's name
  // field would stay on the page.
  phone.chosen.formations.shown = copy;
  // Undefined when the selected place is empty; the hero card is then left out.
  const hero = copy.ids[copy.slot];
  const options = t('Nom, suggestions et modèles', 'Name, suggestions and presets');
  return `
    <div class="vr-tabs">${phone.m.formations.map((_, army) => armyTab(phone, copy, army)).join('')}</div>
    ${button('fmOptions', `${options} ${copy.options ? '▴' : '▾'}`, { look: 'vr-wide vr-open', disabled: locked(phone, copy), expanded: copy.options })}
    ${copy.options ? settings(phone, copy) : ''}
    ${board(phone, copy)}
    ${slotTools(phone, copy)}
    ${hero ? heroCard(phone, hero) : ''}
    ${comparison(phone, copy)}
    <p role="status" class="vr-tiny">${copy.tip}</p>
    ${saveTools(phone, copy)}
    ${problem(phone, copy)}
    ${synergy(copy.ids)}
    ${tiny(
      t(
        'Glisse un portrait sur un autre ou choisis une place puis son remplaçant.',
        'Drag one portrait onto another or select a slot and a replacement below.',
      ),
    )}
  `;
}

/** The candidates in their order, each drawn by `card`. */
export function roster(phone: Phone, copy: FormationCopy, heroes: string[], card: (hero: string) => string): string {
  // Besides `all` and `free`, the filter holds a branch id. Those ids are the keys of `BRANCHES`,
  // from which the pills below are built, so a new branch gets its pill without a change here.
  const listed = heroes.filter((hero) => {
    if (copy.filter === 'all') return true;
    if (copy.filter === 'free') return !deployed(phone, hero) && !shared(phone, copy, hero);
    return heroOf(hero).branch === copy.filter;
  });
  const filters: [id: string, text: string][] = [
    ['all', t('Tous', 'All')],
    ['free', t('Libres', 'Free')],
    ...Object.entries(BRANCHES).map(([id, entry]): [string, string] => [id, label(entry)]),
  ];
  const pills = filters.map(([id, text]) =>
    button('fmFilter', text, { id, disabled: locked(phone, copy), pressed: id === copy.filter }),
  );
  // `showRoster` finds this heading by its `data-squad-roster` attribute, so the two must be
  // changed together.
  return `
    <h3 data-squad-roster>${t('Choisir pour la place ', 'Choose for slot ')}${copy.slot + 1}</h3>
    <div class="vr-filters">${pills.join('')}</div>
    <div class="fm-roster">${listed.map(card).join('') || `<p>${t('Aucun héros.', 'No heroes.')}</p>`}</div>
    ${tiny(
      t(
        'Comparaison avec l’équipe enregistrée, à troupes égales. Les coefficients mesurent la puissance de terrain, la protection et la récolte moyenne de vivres et de métal.',
        'Compared with the saved squad at equal troop counts. Multipliers measure field power, protection and average food and metal gathering.',
      ),
    )}
  `;
}

// Actions.

/** Shows the board after a change made in the settings. */
function finish(phone: Phone, copy: FormationCopy, tip: string): void {
  copy.tip = tip;
  // The settings stand above the board, so closing them and scrolling up brings the board and the
  // new tip into view.
  copy.options = false;
  scrollTop(phone);
}

function suggest(phone: Phone, copy: FormationCopy): void {
  const { plan, ids } = copy;
  // Heroes already in this squad stay in the pool unless they are deployed, or shared while the
  // reservation is on.
  const pool = Object.keys(HEROES).filter(
    (hero) => owns(phone.m, hero) && !deployed(phone, hero) && !(plan.exclusive && shared(phone, copy, hero)),
  );
  // `recommend` gets the rating as a function, so its candidates are measured with the same
  // formula as the comparison on the page.
  const team = recommend(pool, squadSize(phone), ids, plan.style, (heroes) => formationRatings(phone.m, heroes));
  // With nobody to propose, the copy stays as it was and the settings stay open, where the
  // reservation can be switched off.
  if (!team.length) {
    note(
      phone,
      t(
        'Aucun héros disponible. Libère des héros ou décoche la réservation.',
        'No heroes available. Free heroes or disable reservations.',
      ),
    );
    return;
  }
  const verdict = same(team, ids)
    ? t('Cette équipe convient déjà.', 'This squad already fits.')
    : t('Suggestion à vérifier avant enregistrement.', 'Review the suggestion before saving.');
  // Fills the copy only; the player still has to save it.
  replace(phone, copy, team);
  finish(phone, copy, `${styleName(plan.style)} · ${verdict}`);
}

const showRoster = ({ root }: Phone) => root.querySelector('[data-squad-roster]')?.scrollIntoView({ block: 'start' });

function choosePlace(phone: Phone, copy: FormationCopy, place: number): void {
  // `settled` is a moment on the `performance.now()` clock, in milliseconds since the page was
  // opened, and taps before it are ignored. A value from `Date.now()` would lie far ahead and
  // block the places.
  if (performance.now() < phone.chosen.formations.settled) return;
  // The second tap of a swap. If `exchange` refuses, as when the selected place is tapped again,
  // `swap` stays on and the next tap can still finish it.
  if (copy.swap) {
    exchange(phone, copy, copy.slot, place);
    return;
  }
  copy.slot = place;
  copy.tip = '';
  // Who may stand there is listed below the board, mostly out of sight.
  if (!copy.ids[place]) showRoster(phone);
}

/** A tap on the squad that is being edited, while nothing holds it. */
const edit =
  (change: (phone: Phone, copy: FormationCopy, id: string) => void): Tap =>
  (phone, id) => {
    // Read at each tap and not when the table is built, so the handlers follow a change of army.
    // The lock is tested again here because the page may have been drawn before it applied.
    const copy = phone.chosen.heroes.lineup;
    if (copy && !locked(phone, copy)) change(phone, copy, id);
  };

export const taps: Screens['taps'] = {
  teamSlot: edit((phone, copy, id) => choosePlace(phone, copy, Number(id))),
  fmSwap: edit((_, copy) => {
    // A second tap on the same button cancels the swap, and nothing has moved by then.
    copy.swap = !copy.swap;
  }),
  fmChoose: edit(showRoster),
  fmFilter: edit((_, copy, id) => {
    copy.filter = id;
  }),
  fmOptions: edit((_, copy) => {
    copy.options = !copy.options;
  }),
  fmStyle: edit((_, { plan }, id) => {
    // An id that is not a known style leaves the current one in place.
    plan.style = STYLES.find((style) => style === id) ?? plan.style;
  }),
  fmExclusive: edit((_, { plan }) => {
    plan.exclusive = !plan.exclusive;
  }),
  fmStore: edit((phone, copy) => {
    // Stores a copy of the list. With the same array, a later swap on the board would change the
    // preset too.
    copy.plan.presets[copy.plan.style] = [...copy.ids];
    finish(phone, copy, t('Modèle prêt à enregistrer.', 'Preset ready to save.'));
  }),
  fmLoad: edit((phone, copy) => {
    const preset = copy.plan.presets[copy.plan.style];
    if (!preset) return;
    replace(phone, copy, preset);
    finish(phone, copy, t('Modèle chargé.', 'Preset loaded.'));
  }),
  fmReset: edit((phone, copy) => {
    // Resets the plan along with the heroes, so the name, the style and presets stored since the
    // last save go back as well.
    copy.plan = storedPlan(phone, copy.army);
    replace(phone, copy, saved(phone, copy.army));
    finish(phone, copy, '');
  }),
  fmSuggest: edit(suggest),
};

/** Portraits can be dragged onto each other. */
export const attach: Screens['attach'] = (phone) => portraitDrag(phone, exchange);

/** The army's copy, or a new one with these heroes; `anew` drops all copies first. */
export function start(phone: Phone, army: number, ids: string[], anew = false): FormationCopy {
  // This discards the unsaved edits of every army, not just of the one being opened.
  if (anew) phone.chosen.formations = fresh();
  // An open copy wins and `ids` is then ignored, so returning to an army keeps its unsaved
  // changes.
  const opened = copyOf(phone, army);
  if (opened) return opened;
  // The list is copied so that swaps do not reach the caller's array. The selected place is the
  // first free one, as in `replace`.
  const copy: FormationCopy = {
    army,
    ids: [...ids],
    slot: ids.length % squadSize(phone),
    plan: storedPlan(phone, army),
    pending: 0,
    swap: false,
    options: false,
    tip: '',
    filter: 'all',
  };
  // Registered here so that the next `start` for this army finds it; that keeps a single copy per
  // army.
  phone.chosen.formations.copies.push(copy);
  return copy;
}

import './panel.css';
import { formationRatings } from '../../numbers/economy/income.ts';
import { BRANCHES, HEROES } from '../../ground/vocabulary.ts';
import type { SquadContext } from '../../phone/kit/context.ts';
import { portraitDrag } from '../../phone/heroes/portrait-drag.ts';
import { blankPlan, type FormationPlan, PLACE_NEEDS, readPlan, recommend, type Style, STYLES } from './rules.ts';

/** A squad being edited; one for each army at most. */
export interface FormationCopy {
  army: number;
  /** Heroes in the order of their places. */
  ids: string[];
  /** The place being filled, from 0. */
  slot: number;
  /** Edited in place; the name is what was typed. */
  plan: FormationPlan;
  /** Monotonic milliseconds of a save that waits for its answer; 0 when none. */
  pending: number;
  /** Two taps exchange two places; the first one is `slot`. */
  swap: boolean;
  /** The settings are open. */
  options: boolean;
  /** What the last action did. */
  tip: string;
  /** `all`, `free` or a branch. */
  filter: string;
}

export interface FormationEditor {
  /** Drops every copy. */
  reset(): void;
  /** The army's copy, or a new one with these heroes; `fresh` drops all copies first. */
  start(army: number, heroes: string[], fresh?: boolean): FormationCopy;
  /** Army tabs, board, settings, comparison and save. */
  head(copy: FormationCopy): string;
  /** The candidates in their order, each drawn by `card`. */
  roster(copy: FormationCopy, heroes: string[], card: (hero: string) => string): string;
  click(action: string, id: string, copy: FormationCopy): boolean;
  /** The snapshot shows what the copy asked for. */
  confirmed(copy: FormationCopy): boolean;
  /** A copy that still differs from its army. */
  unsaved(): FormationCopy | undefined;
}

const PLACES = [0, 1, 2, 3, 4];
const FRONT = 2;
const NAME_LENGTH = 16;

const same = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** The squad editor's core; the phone puts its candidates, and what they are good for, under it. */
export function formationsPhone(ui: SquadContext): FormationEditor {
  const { t } = ui;
  const copies = new Map<number, FormationCopy>();
  /** The copy on the screen. */
  let shown: FormationCopy | null = null;
  const decimals = new Intl.NumberFormat(ui.lang === 'en' ? 'en-US' : 'fr-CA', { maximumFractionDigits: 2 });

  const styleNames: Record<Style, string> = {
    assault: t('Assaut', 'Assault'),
    guard: t('Protection', 'Protection'),
    scout: t('Collecte', 'Gathering'),
  };
  const name = (hero: string) => ui.label(HEROES[hero]);
  const branch = (hero: string) => ui.label(BRANCHES[HEROES[hero].branch]);
  const names = (heroes: string[], mark: string) => heroes.map(name).join(mark);

  const saved = (army: number) => ui.m.formations[army];
  const storedPlan = (army: number) => readPlan(ui.m.formationPlans?.[army]) ?? blankPlan();
  /** Nothing of the squad can change now. */
  const locked = (copy: FormationCopy) => !!copy.pending || ui.occupied(copy.army);
  const changed = (copy: FormationCopy) =>
    !same(copy.ids, saved(copy.army)) || !same(readPlan(copy.plan), storedPlan(copy.army));
  const shared = (copy: FormationCopy, hero: string) =>
    ui.m.formations.some((heroes, army) => army !== copy.army && heroes.includes(hero));

  function replace(copy: FormationCopy, heroes: string[]): void {
    copy.ids = [...heroes];
    copy.slot = heroes.length % ui.slots();
    copy.swap = false;
  }

  function exchange(copy: FormationCopy, from: number, to: number): boolean {
    const { ids } = copy;
    if (from === to || !ids[from] || !ids[to] || locked(copy)) return false;
    [ids[from], ids[to]] = [ids[to], ids[from]];
    copy.slot = to;
    copy.swap = false;
    copy.tip = t('Positions échangées.', 'Positions swapped.');
    return true;
  }

  const drag = portraitDrag(ui, exchange);

  // The board.

  /** What a hero's place adds to the squad. */
  function placeBonus(hero: string, place: number): string {
    const front = place < FRONT;
    const bonus = { assault: front ? '' : '+6%', guard: front ? '+6%' : '', scout: front ? '' : '+10%' };
    return bonus[HEROES[hero].branch];
  }

  function lockedPlace(place: number): string {
    const { hq, command } = PLACE_NEEDS[place];
    const label = `<b>▣ ${place + 1} ›</b><small>${t('QG', 'HQ')} ${hq}<br>${t('Tactique', 'Tactics')} ${command}</small>`;
    const blocking = ui.m.buildings.hq < hq ? 'hq' : 'command';
    const spoken = `${t('Débloquer la place ', 'Unlock slot ')}${place + 1}`;
    return ui.button('building', label, 'fm-slot closed', false, blocking, `aria-label="${spoken}"`);
  }

  function openPlace(copy: FormationCopy, place: number): string {
    const hero = copy.ids[place];
    const off = locked(copy) || place > copy.ids.length || (copy.swap && !hero);
    const content = hero
      ? `${ui.art(hero)}<b>${name(hero)}</b><small>${t('Niv.', 'Lv.')} ${ui.m.heroes[hero]}</small><em>${placeBonus(hero, place)}</em>`
      : '<b class="add">＋</b>';
    const spoken = hero ? `${name(hero)} · ${branch(hero)}` : t('Ajouter', 'Add');
    return ui.button(
      'teamSlot',
      `<i>${place + 1}</i>${content}`,
      `fm-slot${hero ? ' filled' : ''}`,
      off,
      place,
      `aria-label="${place + 1} · ${spoken}" aria-pressed="${place === copy.slot}"`,
    );
  }

  function board(copy: FormationCopy): string {
    const row = (title: string, places: number[]) => {
      const cells = places.map((place) => (place < ui.slots() ? openPlace(copy, place) : lockedPlace(place)));
      return `<p>${title}</p><div>${cells.join('')}</div>`;
    };
    return `<div class="fm-board${copy.swap ? ' swapping' : ''}">
      ${row(t('Avant', 'Front'), PLACES.slice(0, FRONT))}
      ${row(t('Soutien', 'Support'), PLACES.slice(FRONT))}
    </div>`;
  }

  function slotTools(copy: FormationCopy): string {
    const hero = copy.ids[copy.slot];
    const off = locked(copy);
    const fixed = off || !hero || copy.ids.length < 2;
    const choose = `${copy.slot + 1} · ${hero ? branch(hero) : t('Libre', 'Free')} ›`;
    return `<div class="vr-three">
      ${ui.button('fmChoose', choose, '', off)}
      ${ui.button('fmSwap', copy.swap ? t('Annuler', 'Cancel') : t('Échanger', 'Swap'), '', fixed)}
      ${ui.button('teamRemove', t('Retirer', 'Remove'), '', fixed)}
    </div>
    ${copy.swap ? ui.tiny(t('Touche la deuxième position.', 'Tap the second position.')) : ''}`;
  }

  function heroCard(hero: string): string {
    const { stars, skills, gear, armor, scanner } = ui.m;
    const levels = [
      `${t('Talent ', 'Skill ')}${skills[hero]}`,
      `${t('Arme ', 'Weapon ')}${gear[hero]}`,
      `${t('Armure ', 'Armor ')}${armor[hero]}`,
      `Scanner ${scanner[hero]}`,
    ];
    const label = `<span class="vr-flex"><b>${name(hero)} · ${stars[hero]} ★</b><span>${ui.desc(HEROES[hero])}</span>
      <small>${levels.join(' · ')}</small><span class="fm-lead">${t('Voir et améliorer ›', 'View and upgrade ›')}</span></span>`;
    return ui.button('relatedHero', label, 'vr-wide fm-hero', false, hero);
  }

  // Name, suggestions and presets.

  function settings(copy: FormationCopy): string {
    const { plan, ids } = copy;
    const off = locked(copy);
    const preset = plan.presets[plan.style];
    const style = (id: Style) =>
      ui.button('fmStyle', styleNames[id], '', off, id, `aria-pressed="${id === plan.style}"`);
    return ui.panel(`
      <label class="vr-field">${t('Nom de cette armée', 'Army name')}
        <input data-army-name maxlength="${NAME_LENGTH}" autocomplete="off" placeholder="${t('Ex. Aurore', 'e.g. Dawn')}"
          value="${ui.esc(plan.name)}"${off ? ' disabled' : ''}>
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
      ${ui.button(
        'fmExclusive',
        `${plan.exclusive ? '☑' : '☐'} ${t('Réserver les héros des autres armées', 'Reserve other armies’ heroes')}`,
        'vr-wide vr-open',
        off,
        '',
        `role="checkbox" aria-checked="${plan.exclusive}"`,
      )}
      ${ui.button('fmSuggest', t('Proposer une équipe', 'Suggest a squad'), 'vr-wide vr-blue', off)}
      <p><b>${t('Modèle', 'Preset')} · ${styleNames[plan.style]}</b><br>${
        preset ? names(preset, ' · ') : t('Aucun modèle pour ce rôle.', 'No preset for this role.')
      }</p>
      <div class="vr-two">
        ${ui.button('fmStore', preset ? t('Remplacer', 'Replace') : t('Mémoriser', 'Store'), '', off || same(preset, ids))}
        ${ui.button('fmLoad', t('Charger', 'Load'), '', off || !preset || same(preset, ids))}
      </div>
      ${ui.tiny(
        t(
          'Un modèle par rôle et par armée. Enregistre la composition pour conserver tes changements.',
          'Keep one preset per role per army. Save the squad to keep your changes.',
        ),
      )}
    `);
  }

  /** The copy against the squad as it is saved. */
  function comparison(copy: FormationCopy): string {
    const before = formationRatings(ui.m, saved(copy.army));
    const after = formationRatings(ui.m, copy.ids);
    const rows = STYLES.map((style) => {
      const [a, b] = [before[style], after[style]];
      const percent = Math.round((b / a - 1) * 1000) / 10;
      const now = `×${decimals.format(b)}`;
      const verdict = percent
        ? `<b class="${percent > 0 ? 'vr-good' : 'vr-low'}">${percent > 0 ? '+' : ''}${decimals.format(percent)} %</b>
          <small>×${decimals.format(a)} → ${now}</small>`
        : `<b>${now}</b><small>${t('Identique', 'Unchanged')}</small>`;
      return `<div><span>${styleNames[style]}</span>${verdict}</div>`;
    });
    return `<div class="fm-ratings" aria-live="polite">${rows.join('')}</div>`;
  }

  function saveTools(copy: FormationCopy): string {
    let label = t('Enregistrer', 'Save squad');
    if (copy.pending) label = t('Enregistrement…', 'Saving…');
    if (ui.occupied(copy.army)) label = t('En mission', 'Deployed');
    const same = !changed(copy);
    const off = locked(copy) || copy.ids.some(ui.deployed) || same || !readPlan(copy.plan);
    return `<div class="vr-sticky fm-save">
      ${ui.button('fmReset', t('Annuler', 'Reset'), '', locked(copy) || same)}
      ${ui.control('saveTeam', label, off)}
    </div>`;
  }

  /** Why the squad cannot be saved, or not leave. */
  function problem(copy: FormationCopy): string {
    const away = copy.ids.filter(ui.deployed);
    const twice = copy.ids.filter((hero) => shared(copy, hero));
    const why = away.length
      ? t('En mission', 'Deployed')
      : t(
          'Départs simultanés bloqués. Héros partagés avec une autre armée',
          'Cannot deploy together. Heroes shared with another army',
        );
    const heroes = away.length ? away : twice;
    return heroes.length ? `<p class="vr-note danger">${why} · ${names(heroes, ', ')}</p>` : '';
  }

  function armyTab(copy: FormationCopy, army: number): string {
    const other = copies.get(army);
    const label = ui.armyName(army) + (other && changed(other) ? ' •' : '');
    return ui.button('teamArmy', label, '', !!copy.pending, army, `aria-pressed="${army === copy.army}"`);
  }

  function head(copy: FormationCopy): string {
    // The page keeps what was typed into a field; another army needs a new one.
    if (shown !== copy) ui.root.querySelector('[data-army-name]')?.remove();
    shown = copy;
    const hero = copy.ids[copy.slot];
    const options = t('Nom, suggestions et modèles', 'Name, suggestions and presets');
    return `
      <div class="vr-tabs">${ui.m.formations.map((_, army) => armyTab(copy, army)).join('')}</div>
      ${ui.button('fmOptions', `${options} ${copy.options ? '▴' : '▾'}`, 'vr-wide vr-open', locked(copy), '', `aria-expanded="${copy.options}"`)}
      ${copy.options ? settings(copy) : ''}
      ${board(copy)}
      ${slotTools(copy)}
      ${hero ? heroCard(hero) : ''}
      ${comparison(copy)}
      <p role="status" class="vr-tiny">${copy.tip}</p>
      ${saveTools(copy)}
      ${problem(copy)}
      ${ui.synergy(copy.ids)}
      ${ui.tiny(
        t(
          'Glisse un portrait sur un autre ou choisis une place puis son remplaçant.',
          'Drag one portrait onto another or select a slot and a replacement below.',
        ),
      )}
    `;
  }

  function roster(copy: FormationCopy, heroes: string[], card: (hero: string) => string): string {
    const listed = heroes.filter((hero) => {
      if (copy.filter === 'all') return true;
      if (copy.filter === 'free') return !ui.deployed(hero) && !shared(copy, hero);
      return HEROES[hero].branch === copy.filter;
    });
    const filters: [id: string, text: string][] = [
      ['all', t('Tous', 'All')],
      ['free', t('Libres', 'Free')],
      ...Object.entries(BRANCHES).map(([id, entry]): [string, string] => [id, ui.label(entry)]),
    ];
    const pills = filters.map(([id, text]) =>
      ui.button('fmFilter', text, '', locked(copy), id, `aria-pressed="${id === copy.filter}"`),
    );
    return `
      <h3 data-squad-roster>${t('Choisir pour la place ', 'Choose for slot ')}${copy.slot + 1}</h3>
      <div class="vr-filters">${pills.join('')}</div>
      <div class="fm-roster">${listed.map(card).join('') || `<p>${t('Aucun héros.', 'No heroes.')}</p>`}</div>
      ${ui.tiny(
        t(
          'Comparaison avec l’équipe enregistrée, à troupes égales. Les coefficients mesurent la puissance de terrain, la protection et la récolte moyenne de vivres et de métal.',
          'Compared with the saved squad at equal troop counts. Multipliers measure field power, protection and average food and metal gathering.',
        ),
      )}
    `;
  }

  // Actions.

  /** Shows the board after a change made in the settings. */
  function finish(copy: FormationCopy, tip: string): void {
    copy.tip = tip;
    copy.options = false;
    ui.scrollTop();
  }

  function suggest(copy: FormationCopy): void {
    const { plan, ids } = copy;
    const pool = Object.keys(HEROES).filter(
      (hero) => ui.m.heroes[hero] > 0 && !ui.deployed(hero) && !(plan.exclusive && shared(copy, hero)),
    );
    const team = recommend(pool, ui.slots(), ids, plan.style, (heroes) => formationRatings(ui.m, heroes));
    if (!team.length) {
      ui.note(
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
    replace(copy, team);
    finish(copy, `${styleNames[plan.style]} · ${verdict}`);
  }

  function choosePlace(copy: FormationCopy, place: number): void {
    if (drag.settling()) return;
    if (copy.swap) {
      exchange(copy, copy.slot, place);
      return;
    }
    copy.slot = place;
    copy.tip = '';
  }

  const actions: Record<string, (copy: FormationCopy, id: string) => void> = {
    teamSlot: (copy, id) => choosePlace(copy, Number(id)),
    fmSwap(copy) {
      copy.swap = !copy.swap;
    },
    fmChoose: () => ui.root.querySelector('[data-squad-roster]')?.scrollIntoView({ block: 'start' }),
    fmFilter(copy, id) {
      copy.filter = id;
    },
    fmOptions(copy) {
      copy.options = !copy.options;
    },
    fmStyle({ plan }, id) {
      plan.style = STYLES.find((style) => style === id) ?? plan.style;
    },
    fmExclusive({ plan }) {
      plan.exclusive = !plan.exclusive;
    },
    fmStore(copy) {
      copy.plan.presets[copy.plan.style] = [...copy.ids];
      finish(copy, t('Modèle prêt à enregistrer.', 'Preset ready to save.'));
    },
    fmLoad(copy) {
      const preset = copy.plan.presets[copy.plan.style];
      if (!preset) return;
      replace(copy, preset);
      finish(copy, t('Modèle chargé.', 'Preset loaded.'));
    },
    fmReset(copy) {
      copy.plan = storedPlan(copy.army);
      replace(copy, saved(copy.army));
      finish(copy, '');
    },
    fmSuggest: suggest,
  };

  function reset(): void {
    copies.clear();
    drag.end();
  }

  return {
    reset,
    start(army, ids, fresh = false) {
      if (fresh) reset();
      const copy: FormationCopy = copies.get(army) ?? {
        army,
        ids: [...ids],
        slot: ids.length % ui.slots(),
        plan: storedPlan(army),
        pending: 0,
        swap: false,
        options: false,
        tip: '',
        filter: 'all',
      };
      copies.set(army, copy);
      return copy;
    },
    head,
    roster,
    click(action, id, copy) {
      if (!copy || locked(copy) || !Object.hasOwn(actions, action)) return false;
      actions[action](copy, id);
      return true;
    },
    confirmed: (copy) => !changed(copy),
    unsaved: () => [...copies.values()].find(changed),
  };
}

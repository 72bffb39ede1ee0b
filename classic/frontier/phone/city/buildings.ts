/*
 * Builds the markup of two dialogs: `construction`, the filtered list of buildings with the work
 * in progress above it, and `structure`, the page of the one building named by `phone.building`.
 * The functions read the phone's state and return strings, with an empty string for a part that
 * doesn't apply. Buttons carry an action name and an id instead of a handler. Both dialogs read
 * the filter in `phone.chosen.city`, so the pager on a building's page steps through the same
 * order as the list.
 */
import { LAND_GAINS } from '../../ground/gains.ts';
import { citySky } from '../../../../shared/drawing/daylight.ts';
import { skyControl } from '../../art/sky/control.ts';
import * as garrison from '../../battles/garrison/panel.ts';
import * as freight from '../../events/freight/panel.ts';
import { type BuildingId, BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import * as astrolabe from '../../progression/astrolabe/screens.ts';
import * as factory from '../../progression/factory/screens.ts';
import * as planner from '../../progression/planner/screens.ts';
import * as residents from '../../progression/residents/screens.ts';
import { other } from '../../progression/urban/rules.ts';
import * as urban from '../../progression/urban/screens.ts';
import * as development from '../development/screens.ts';
import { tradeCard } from '../heroes/trade.ts';
import { PLACE_ICONS } from '../guide/tables.ts';
import { icon, line } from '../kit/icons.ts';
import { builders, countdown, fullCrew, jobFor, jobLine, jobs, slimJobLine } from '../kit/jobs.ts';
import { own } from '../kit/lookups.ts';
import { button, go, panel, row, tiny, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import { facilityArt, upgradeCard } from '../kit/building.ts';
import type { Phone, Resource } from '../kit/phone.ts';
import { afford, fullCost, numeric, resourceName } from '../kit/stocks.ts';
import { clock, label, levelName, t } from '../kit/text.ts';
import { army } from '../war/army.ts';
import { catalogOrder, eligible } from './catalogue.ts';
import { harvestButton } from './harvest.ts';

/**
 * These totals are just the right-hand side of the counters on screen, as in 3 / 6. They limit
 * nothing here: whether the city can still grow is decided by `expandCost`.
 */
const LAND_LEVELS = 6;
const LANDMARKS = 12;
const DISTRICTS = 12;

/**
 * The first part is a filter id in the tabs, but an action name in `entrance`.
 */
type Choice = [id: string, name: string];

const name = (id: string) => label(own(BUILDINGS, id));
/**
 * Level 0 stands for a building without an entry, so callers can use the level as a yes or no and
 * add 1 for the next one.
 */
const level = (phone: Phone, id: string) => own(phone.m.buildings, id) ?? 0;
const cost = (phone: Phone, id: string) => own(phone.m.buildCosts, id) ?? null;
/**
 * Asks the layout, not the level. The catalogue sorts by the same test, so the two sections in
 * `construction` match its order.
 */
const placed = (phone: Phone, id: string) => Object.hasOwn(phone.m.layout, id);

// The catalogue.

/** A link as a small tile: a picture, its name, and what it counts in the corner. */
function tile(action: string, text: string, id: string | number = ''): string {
  // Splits a heading such as "Outskirts · 3/12" into the name and the corner count. Without the
  // separator the count is empty and the `small` element is left out; a third part would be
  // dropped.
  const [place, count = ''] = text.split(' · ');
  const key = own(PLACE_ICONS, action) ?? 'buildings';
  return button(action, `${icon(key)}<span>${place}</span>${count && `<small>${count}</small>`}`, { id, look: '' });
}

/**
 * The feature links take `tile` as an argument, so they come out in the same look as the tiles
 * written here.
 */
function works(phone: Phone): string {
  const { m, v } = phone;
  const landmarks = Object.keys(m.plaza?.levels ?? {}).length;
  // Counts the outskirts whose level isn't 0: levels 2, 0, 1 give 2.
  const outskirts = m.outskirts.levels.filter(Boolean).length;
  const { rvTown } = phone.headings;
  const locate = t('Situer', 'Locate');
  const jobsText = jobs(phone).map((job) => {
    // The caption is the same on each job line, so the spoken text adds the building's name.
    const find = button('locate', locate, { id: job.id, spoken: `${locate} · ${name(job.id)}` });
    return slimJobLine(phone, job, name(job.id), find);
  });
  return panel(`
    ${row(
      title(t('Chantiers occupés', 'Busy builders'), `${jobs(phone).length} / ${builders(phone)}`),
      button('pgWorks', t('Développer', 'Expand')),
    )}
    ${jobsText.join('')}
    <div class="ci-linktiles">
      ${tile('gdJump', `${t('Choisir un bâtiment', 'Choose a building')} ↓`, 'catalog')}
      ${planner.link(phone, tile)}
      ${urban.link(phone, tile)}
      ${factory.link(phone, tile)}
      ${tile('pzHome', `${t('Monuments et fêtes', 'Landmarks and fairs')} · ${landmarks}/${LANDMARKS}`)}
      ${tile('ouHome', `${t('Quartiers à libérer', 'Outskirts')} · ${outskirts}/${DISTRICTS}`)}
      ${rvTown ? tile('rvTown', rvTown) : ''}
      ${astrolabe.link(phone, tile)}
    </div>
    ${skyControl(phone.seasonalLight, citySky(v.season, v.time))}
  `);
}

const choices = (action: string, entries: Choice[], chosen: string) =>
  entries.map(([id, text]) => button(action, text, { id, pressed: id === chosen })).join('');

/**
 * These ids must match the keys of the filter table in `catalogIds`, which calls the entry without
 * a check; an id missing there would throw. Being a function, the list gets its texts from `t` at
 * each render.
 */
const groups = (): Choice[] => [
  ['all', t('Tout', 'All')],
  ['ready', t('Accessible', 'Available')],
  ['owned', t('Construits', 'Built')],
  ['new', t('À bâtir', 'Unbuilt')],
];

/**
 * Apart from `all`, which skips the test, the ids are the names that `districtOf` returns. `city`
 * has no list of its own there and takes the buildings that no other district names.
 */
const districts = (): Choice[] => [
  ['all', t('Toutes les fonctions', 'All functions')],
  ['city', t('Ville', 'City')],
  ['industry', t('Production', 'Production')],
  ['forces', t('Forces', 'Forces')],
  ['heroes', t('Héros', 'Heroes')],
  ['tech', t('Recherche', 'Research')],
];

/** The first condition that the next level still lacks. */
function lock(phone: Phone, id: string): string {
  // Headquarters come first, then `requires` in its own order. With headquarters at 1 and a price
  // of `hq: 4` the result is "HQ 4", even if a depot is missing too. An empty result means that
  // nothing is lacking or that there is no next level.
  const price = cost(phone, id);
  if (!price) return '';
  if (price.hq > phone.m.buildings.hq) return `${t('QG ', 'HQ ')}${price.hq}`;
  const gate = price.requires?.find((need) => need.have < need.level);
  return gate ? `${name(gate.id)} ${gate.level}` : '';
}

/**
 * The status goes by priority: a running job shows its countdown, then a missing condition its
 * lock, then a standing building its level. The first two also replace the `buildable` class, so a
 * locked building isn't marked as open to order even when `eligible` says yes. A built one at
 * level 3 that can be upgraded shows its level with an arrow; an unbuilt one keeps "Available" or
 * "View cost".
 */
function buildingCard(phone: Phone, id: string): string {
  const job = jobFor(phone, id);
  const missing = lock(phone, id);
  const ready = eligible(phone, id);
  let classes = ready ? 'buildable' : '';
  let status = ready ? t('Disponible', 'Available') : t('Voir le coût', 'View cost');
  if (job) {
    classes = 'working';
    status = countdown(phone, job);
  } else if (missing) {
    classes = 'future';
    status = line('lock') + missing;
  } else if (level(phone, id)) status = levelName(level(phone, id)) + (ready ? ' ↑' : '');
  const label = `${facilityArt(id, level(phone, id))}<b>${name(id)}</b><small>${status}</small>`;
  return button('building', label, { id, look: `vr-card vr-sitecard ${classes}${level(phone, id) ? ' built' : ''}` });
}

const cards = (phone: Phone, ids: string[]) =>
  `<div class="vr-grid">${ids.map((id) => buildingCard(phone, id)).join('')}</div>`;

/** The `buildings` dialog. */
export function construction(phone: Phone): string {
  const { catalog, district } = phone.chosen.city;
  const listed = catalogOrder(phone, catalog, district);
  // Both filters keep the order of `listed`, so each section stays sorted as the catalogue
  // returned it.
  const fresh = listed.filter((id) => !placed(phone, id));
  const standing = listed.filter((id) => placed(phone, id));
  const hint = t(
    'Choisis un bâtiment pour le déplacer gratuitement ou l’améliorer.',
    'Choose a building to move it for free or upgrade it.',
  );
  // The `catalog` anchor on the tabs bears the same word as the id of the `gdJump` tile in
  // `works`; change them together.
  return `
    ${works(phone)}
    <div class="vr-tabs" data-gd-anchor="catalog">${choices('catalog', groups(), catalog)}</div>
    <div class="vr-filters">${choices('district', districts(), district)}</div>
    ${listed.length ? '' : panel(`<p>${t('Aucun bâtiment dans cette catégorie.', 'No buildings in this category.')}</p>`)}
    ${fresh.length ? `<h3>${t('À construire', 'New construction')} · ${fresh.length}</h3>${cards(phone, fresh)}` : ''}
    ${standing.length ? `<h3>${t('Ma ville', 'My city')} · ${standing.length}</h3>${tiny(hint)}${cards(phone, standing)}` : ''}
    ${expansion(phone)}
    ${go('science', t('Recherches', 'Research'))}
  `;
}

/** Enlarging the city. */
function expansion(phone: Phone): string {
  // Used in both dialogs, on the building page just for `hq`. Without an `expandCost` the price
  // and the button are left out, but size and income stay visible.
  const { land, income, expandCost } = phone.m;
  const order = t('Agrandir la ville', 'Expand city');
  return panel(`
    ${title(t('Agrandissement', 'Expansion'), `${t('Taille de la cité', 'City size')} ${land} / ${LAND_LEVELS}`)}
    <p>${t(
      `Chaque extension augmente la capacité de la garnison de ${LAND_GAINS.garrison} et la production de ${LAND_GAINS.production} %.`,
      `Each expansion adds ${LAND_GAINS.garrison} garrison slots and ${LAND_GAINS.production}% production.`,
    )}</p>
    ${row(
      t('Production par minute', 'Production per minute'),
      `<span class="vr-cost">${numeric('food', income.food)}${numeric('metal', income.metal)}</span>`,
    )}
    ${
      expandCost
        ? fullCost(phone, expandCost) +
          control(phone, 'expand', order, { look: 'vr-wide vr-blue', disabled: !afford(phone, expandCost) })
        : ''
    }
  `);
}

// One building.

function harvest(phone: Phone, id: string): string {
  // Surpluses exist in the embedded city alone. A wait of 75 seconds shows 1:15 in place of the
  // button; a wait of 0 counts as none and brings the button back.
  if (!phone.embedded) return '';
  const wait = own(phone.m.harvestWait ?? {}, id);
  if (!wait) return harvestButton(phone, id);
  return panel(row(t('Prochain surplus', 'Next surplus'), `<b class="vr-gold">${clock(wait)}</b>`));
}

function upgrade(phone: Phone, id: string): string {
  const resources: Record<Resource, string> = {
    food: resourceName('food'),
    metal: resourceName('metal'),
    cores: resourceName('cores'),
    troops: resourceName('troops'),
  };
  // Tells the card that the building already stands in the planner's queue.
  const reserved = phone.m.plan.queue.some((entry) => entry.id === id);
  // The cast to `BuildingId` relies on the check at the top of `structure`; without it an unknown
  // id would pass `undefined` to the card.
  return upgradeCard(phone, id, BUILDINGS[id as BuildingId], resources, jobFor(phone, id), fullCrew(phone), reserved);
}

/** What runs in the building now. */
function running(phone: Phone, id: string): string {
  // The lab can show two lines at once, its own upgrade and the current study. The help link
  // belongs to the construction job and needs an alliance.
  const job = jobFor(phone, id);
  const { study, alliance } = phone.m;
  const help = alliance ? go('pgAid', t('Entraide de l’alliance', 'Alliance help')) : '';
  return [
    job ? panel(jobLine(phone, job, name(id)) + help) : '',
    id === 'lab' && study ? panel(jobLine(phone, study, label(own(TECH, study.id)))) : '',
  ].join('');
}

/** The screen that a standing building is there for. */
function entrance(phone: Phone, id: string): string {
  const study = phone.m.study ? t('Voir la recherche', 'View research') : t('Lancer une recherche', 'Start research');
  const screens: Record<string, Choice> = {
    lab: ['science', study],
    barracks: ['army', t('Former des troupes', 'Train troops')],
    hospital: ['pgClinic', t('Soigner les blessés', 'Treat wounded')],
  };
  // Buildings without an entry get no button, and neither does one at level 0, since its screen
  // would have nothing to work with yet.
  const screen = own(screens, id);
  return screen && level(phone, id) ? button(screen[0], screen[1], { look: 'vr-wide vr-blue' }) : '';
}

const site = (phone: Phone, id: string) =>
  placed(phone, id)
    ? `<div class="vr-two">
        ${button('locate', t('Voir dans la ville', 'Find in city'), { id })}
        ${control(phone, 'place', t('Déplacer', 'Move'), { id, look: '' })}
      </div>`
    : '';

/** What this building at this level is a condition for. */
function nextSites(phone: Phone, id: string, next: number): string {
  // Leaves out targets without a price, those already built, the building itself and ids that have
  // no entry to take a name from.
  const unlocked = Object.entries(phone.m.buildCosts).filter(([target, price]) => {
    if (!price || level(phone, target) || target === id || !Object.hasOwn(BUILDINGS, target)) return false;
    // Compares with `===`, so a target is listed at the very level that meets its condition. For a
    // mill at level 2 `next` is 3: a target that needs mill 3 appears, one that needs mill 4
    // doesn't. Other conditions of the target may still be open, hence the wording "One
    // requirement met".
    const named = price.requires?.some((need) => need.id === id && need.level === next);
    return named || (id === 'hq' && price.hq === next);
  });
  if (!unlocked.length) return '';
  const links = unlocked.map(([target]) => go('prerequisite', name(target), target));
  const condition = t('Une condition remplie pour', 'One requirement met for');
  return panel(title(`${t('Au niveau ', 'At level ')}${next}`, condition) + links.join(''));
}

/** Steps through the catalogue as it is filtered now. */
function neighbours(phone: Phone, id: string): string {
  const { catalog, district } = phone.chosen.city;
  const list = catalogOrder(phone, catalog, district);
  const at = list.indexOf(id);
  // The open building may not pass the current filter, for example after a link from another page;
  // then it has no position and no pager. With a single entry both buttons would lead back to the
  // same page.
  if (at < 0 || list.length < 2) return '';
  // The list is a ring. In a list of 5, position 0 goes back through `at(-1)` to the last entry,
  // and position 4 goes on to 5 % 5 = 0.
  const previous = list.at(at - 1)!;
  const next = list[(at + 1) % list.length];
  return `<nav class="ci-pager">
    ${button('adjacent', `‹ ${t('Précédent', 'Previous')}`, { id: previous })}
    <span>${at + 1} / ${list.length}</span>
    ${button('adjacent', `${t('Suivant', 'Next')} ›`, { id: next })}
  </nav>`;
}

/** Other features' screens that have to do with the building. */
function links(phone: Phone, id: string): string {
  // Takes a function so that a feature's link is built just for the buildings it belongs to; a
  // link that returns `undefined` becomes an empty string and doesn't end up as text in the page.
  const only = (ids: string[], link: () => string | undefined) => (ids.includes(id) ? (link() ?? '') : '');
  const radar = () => {
    // The heading serves as both condition and caption: without one there is no radar link.
    const heading = phone.headings.msRadar;
    return heading && go('msRadar', heading);
  };
  return [
    only(['workshop', 'market', 'foundry', 'mill', 'lab'], () => factory.link(phone)),
    placed(phone, id) ? planner.target(id) + planner.link(phone) : '',
    other(id) ? urban.link(phone) : '',
    only(['hq', 'walltower'], () => garrison.link(phone)),
    only(['hq'], () => astrolabe.link(phone)),
    only(['garage'], () => freight.link(phone)),
    only(['hangar'], () => go('drHome', t('Drone compagnon', 'Companion drone'))),
    residents.building(phone, id),
    development.building(phone, id),
    only(['radar'], radar),
  ].join('');
}

/** The `building` dialog. */
export function structure(phone: Phone): string {
  const id = phone.building;
  // An unknown id gives an empty dialog. The helpers below count on this check when they look up
  // names and gains.
  if (!Object.hasOwn(BUILDINGS, id)) return '';
  return `
    ${harvest(phone, id)}
    ${upgrade(phone, id)}
    ${running(phone, id)}
    ${entrance(phone, id)}
    ${site(phone, id)}
    ${nextSites(phone, id, level(phone, id) + 1)}
    ${neighbours(phone, id)}
    ${id === 'tavern' && level(phone, id) ? tradeCard(phone) : ''}
    ${links(phone, id)}
    ${id === 'barracks' ? army(phone) : ''}
    ${id === 'hq' ? `<div data-gd-anchor="expansion">${expansion(phone)}</div>` : ''}
    ${go('buildings', t('Tous les bâtiments', 'All buildings'))}
  `;
}

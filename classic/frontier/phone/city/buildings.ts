import { citySky } from '../../art/sky/clock.ts';
import { skyControl } from '../../art/sky/control.ts';
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import { other } from '../../progression/urban/rules.ts';
import { catalogOrder, eligible } from './catalogue.ts';
import { own } from '../kit/display.ts';
import { line } from '../kit/markup.ts';
import { facilityArt, upgradeCard } from '../kit/outpost.ts';
import type { Resource, Shell } from '../kit/state.ts';

/** The building catalogue and a building’s own dialog. */
export interface BuildingsScreen {
  /** The `buildings` dialog. */
  construction(): string;
  /** Enlarging the city. */
  expansion(): string;
  /** The `building` dialog. */
  structure(): string;
  /** What this building at this level is a condition for. */
  nextSites(id: string, level: number): string;
  /** Collects a building’s surplus; embedded mode. */
  collect(id: string): void;
  harvestButton(id: string): string;
}

const LAND_LEVELS = 6;
const LANDMARKS = 12;
const DISTRICTS = 12;

type Choice = [id: string, name: string];

export function buildingsScreen(shell: Shell): BuildingsScreen {
  const { t, n, state, button } = shell;

  const name = (id: string) => shell.label(own(BUILDINGS, id));
  const level = (id: string) => own(shell.m.buildings, id) ?? 0;
  const cost = (id: string) => own(shell.m.buildCosts, id) ?? null;
  const placed = (id: string) => Object.hasOwn(shell.m.layout, id);
  const levels = (count: number) => `${t('Niv.', 'Lv.')} ${n(count)}`;

  // The catalogue.

  function works(): string {
    const { panels, m, v } = shell;
    const landmarks = Object.keys(m.plaza?.levels ?? {}).length;
    const outskirts = m.outskirts.levels.filter(Boolean).length;
    const residents = panels.residents.headings?.().rvTown;
    const jobs = shell
      .jobs()
      .map((job) =>
        shell.row(shell.jobLine(job, name(job.id)), button('locate', t('Situer', 'Locate'), '', false, job.id)),
      );
    return shell.panel(`
      ${shell.row(
        shell.title(t('Chantiers occupés', 'Busy builders'), `${shell.jobs().length} / ${shell.builders()}`),
        button('pgWorks', t('Développer', 'Expand')),
      )}
      ${jobs.join('')}
      ${shell.jumpTo('catalog', t('Choisir un bâtiment', 'Choose a building'))}
      ${skyControl(t, button, state.seasonalLight, citySky(v.season, v.time))}
      <div class="vr-compact">${shell.shortcuts(`
        ${panels.planner.link()}
        ${panels.urban.link()}
        ${panels.factory.link()}
        ${shell.go('pzHome', `${t('Monuments et fêtes', 'Landmarks and fairs')} · ${landmarks}\u00a0/\u00a0${LANDMARKS}`)}
        ${shell.go('ouHome', `${t('Quartiers à libérer', 'Outskirts')} · ${outskirts}\u00a0/\u00a0${DISTRICTS}`)}
        ${residents ? shell.go('rvTown', residents) : ''}
      `)}</div>
      ${panels.observatory.link()}
    `);
  }

  const choices = (action: string, entries: Choice[], chosen: string) =>
    entries.map(([id, text]) => button(action, text, '', false, id, `aria-pressed="${id === chosen}"`)).join('');

  const groups = (): Choice[] => [
    ['all', t('Tout', 'All')],
    ['ready', t('Accessible', 'Available')],
    ['owned', t('Construits', 'Built')],
    ['new', t('À bâtir', 'Unbuilt')],
  ];

  const districts = (): Choice[] => [
    ['all', t('Toutes les fonctions', 'All functions')],
    ['city', t('Ville', 'City')],
    ['industry', t('Production', 'Production')],
    ['forces', t('Forces', 'Forces')],
    ['heroes', t('Héros', 'Heroes')],
    ['tech', t('Recherche', 'Research')],
  ];

  /** The first condition that the next level still lacks. */
  function lock(id: string): string {
    const price = cost(id);
    if (!price) return '';
    if (price.hq > shell.m.buildings.hq) return `${t('QG ', 'HQ ')}${price.hq}`;
    const gate = price.requires?.find((need) => need.have < need.level);
    return gate ? `${name(gate.id)} ${gate.level}` : '';
  }

  function buildingCard(id: string): string {
    const job = shell.jobFor(id);
    const missing = lock(id);
    const ready = eligible(shell, id);
    let classes = ready ? 'buildable' : '';
    let status = ready ? t('Disponible', 'Available') : t('Voir le coût', 'View cost');
    if (job) {
      classes = 'working';
      status = shell.countdown(job);
    } else if (missing) {
      classes = 'future';
      status = line('lock') + missing;
    } else if (level(id)) status = levels(level(id)) + (ready ? ' ↑' : '');
    const label = `${facilityArt(id, level(id))}<b>${name(id)}</b><small>${status}</small>`;
    return button('building', label, `vr-sitecard ${classes}${level(id) ? ' built' : ''}`, false, id);
  }

  const cards = (ids: string[]) => `<div class="vr-grid">${ids.map(buildingCard).join('')}</div>`;

  function construction(): string {
    const listed = catalogOrder(shell, state.catalog, state.district);
    const fresh = listed.filter((id) => !placed(id));
    const standing = listed.filter(placed);
    const hint = t(
      'Choisis un bâtiment pour le déplacer gratuitement ou l’améliorer.',
      'Choose a building to move it for free or upgrade it.',
    );
    return `
      ${works()}
      <div class="vr-tabs" data-gd-anchor="catalog">${choices('catalog', groups(), state.catalog)}</div>
      <div class="vr-filters">${choices('district', districts(), state.district)}</div>
      ${listed.length ? '' : shell.panel(`<p>${t('Aucun bâtiment dans cette catégorie.', 'No buildings in this category.')}</p>`)}
      ${fresh.length ? `<h3>${t('À construire', 'New construction')} · ${fresh.length}</h3>${cards(fresh)}` : ''}
      ${standing.length ? `<h3>${t('Ma ville', 'My city')} · ${standing.length}</h3>${shell.tiny(hint)}${cards(standing)}` : ''}
      ${expansion()}
      ${shell.go('science', t('Recherches', 'Research'))}
    `;
  }

  function expansion(): string {
    const { land, income, expandCost } = shell.m;
    const order = t('Agrandir la ville', 'Expand city');
    return shell.panel(`
      ${shell.title(t('Agrandissement', 'Expansion'), `${t('Taille de la cité', 'City size')} ${land} / ${LAND_LEVELS}`)}
      <p>${t(
        'Chaque extension augmente la capacité de la garnison de 4 et la production de 5 %.',
        'Each expansion adds 4 garrison slots and 5% production.',
      )}</p>
      ${shell.row(
        t('Production par minute', 'Production per minute'),
        `<span class="vr-cost">${shell.numeric('food', income.food)}${shell.numeric('metal', income.metal)}</span>`,
      )}
      ${
        expandCost
          ? shell.req(expandCost) + shell.control('expand', order, !shell.afford(expandCost), '', 'vr-wide vr-blue')
          : ''
      }
    `);
  }

  // One building.

  function harvestButton(id: string): string {
    const batch = own(shell.m.harvest ?? {}, id);
    if (!batch) return '';
    const { resource, amount } = batch;
    const load = `${n(amount)} ${shell.resource(resource).toLowerCase()}`;
    const label = `<span class="vr-num ${resource}">${shell.icon(resource)}</span>${t('Récolter', 'Collect')} · ${load}`;
    return shell.control('cityHarvest', label, false, id, 'vr-wide vr-blue');
  }

  function harvest(id: string): string {
    if (!shell.embedded) return '';
    const wait = own(shell.m.harvestWait ?? {}, id);
    if (!wait) return harvestButton(id);
    return shell.panel(shell.row(t('Prochain surplus', 'Next surplus'), `<b class="vr-gold">${shell.clock(wait)}</b>`));
  }

  function upgrade(id: string): string {
    const resources: Record<Resource, string> = {
      food: shell.resource('food'),
      metal: shell.resource('metal'),
      cores: shell.resource('cores'),
      troops: shell.resource('troops'),
    };
    const reserved = shell.m.plan.queue.some((entry) => entry.id === id);
    return upgradeCard(shell, id, BUILDINGS[id], resources, shell.jobFor(id), shell.fullCrew(), reserved);
  }

  /** What runs in the building now. */
  function running(id: string): string {
    const job = shell.jobFor(id);
    const { study, alliance } = shell.m;
    const help = alliance ? shell.go('pgAid', t('Entraide de l’alliance', 'Alliance help')) : '';
    return [
      job ? shell.panel(shell.jobLine(job, name(id)) + help) : '',
      id === 'lab' && study ? shell.panel(shell.jobLine(study, shell.label(own(TECH, study.id)))) : '',
    ].join('');
  }

  /** The screen that a standing building is there for. */
  function entrance(id: string): string {
    const study = shell.m.study ? t('Voir la recherche', 'View research') : t('Lancer une recherche', 'Start research');
    const screens: Record<string, Choice> = {
      lab: ['science', study],
      barracks: ['army', t('Former des troupes', 'Train troops')],
      hospital: ['pgClinic', t('Soigner les blessés', 'Treat wounded')],
    };
    const screen = own(screens, id);
    return screen && level(id) ? button(screen[0], screen[1], 'vr-wide vr-blue') : '';
  }

  const site = (id: string) =>
    placed(id)
      ? `<div class="vr-two">
          ${button('locate', t('Voir dans la ville', 'Find in city'), '', false, id)}
          ${shell.control('place', t('Déplacer', 'Move'), false, id, '')}
        </div>`
      : '';

  function nextSites(id: string, next: number): string {
    const unlocked = Object.entries(shell.m.buildCosts).filter(([target, price]) => {
      if (!price || level(target) || target === id || !Object.hasOwn(BUILDINGS, target)) return false;
      const named = price.requires?.some((need) => need.id === id && need.level === next);
      return named || (id === 'hq' && price.hq === next);
    });
    if (!unlocked.length) return '';
    const links = unlocked.map(([target]) => shell.go('prerequisite', name(target), target));
    const condition = t('Une condition remplie pour', 'One requirement met for');
    return shell.panel(shell.title(`${t('Au niveau ', 'At level ')}${next}`, condition) + links.join(''));
  }

  /** Steps through the catalogue as it is filtered now. */
  function neighbours(id: string): string {
    const list = catalogOrder(shell, state.catalog, state.district);
    const at = list.indexOf(id);
    if (at < 0 || list.length < 2) return '';
    const previous = list.at(at - 1)!;
    const next = list[(at + 1) % list.length];
    return `<nav class="vr-pager">
      ${button('adjacent', `‹ ${t('Précédent', 'Previous')}`, '', false, previous)}
      <span>${at + 1} / ${list.length}</span>
      ${button('adjacent', `${t('Suivant', 'Next')} ›`, '', false, next)}
    </nav>`;
  }

  /** Other features' screens that have to do with the building. */
  function links(id: string): string {
    const { panels } = shell;
    const only = (ids: string[], link: () => string | undefined) => (ids.includes(id) ? (link() ?? '') : '');
    const radar = () => {
      const heading = panels.missions.headings?.().msRadar;
      return heading && shell.go('msRadar', heading);
    };
    return [
      only(['workshop', 'market', 'foundry', 'mill', 'lab'], panels.factory.link),
      placed(id) ? panels.planner.target(id) + panels.planner.link() : '',
      other(id) ? panels.urban.link() : '',
      only(['hq', 'walltower'], panels.garrison.link),
      only(['hq'], panels.observatory.link),
      only(['garage'], panels.freight.link),
      only(['hangar'], () => shell.go('drHome', t('Drone compagnon', 'Companion drone'))),
      panels.residents.building(id),
      panels.progression.building(id),
      only(['radar'], radar),
    ].join('');
  }

  function structure(): string {
    const id = state.building;
    if (!Object.hasOwn(BUILDINGS, id)) return '';
    return `
      ${harvest(id)}
      ${upgrade(id)}
      ${running(id)}
      ${entrance(id)}
      ${site(id)}
      ${nextSites(id, level(id) + 1)}
      ${neighbours(id)}
      ${id === 'tavern' && level(id) ? shell.screens.trade.tradeCard() : ''}
      ${links(id)}
      ${id === 'barracks' ? shell.screens.army.army() : ''}
      ${id === 'hq' ? `<div data-gd-anchor="expansion">${expansion()}</div>` : ''}
      ${shell.go('buildings', t('Tous les bâtiments', 'All buildings'))}
    `;
  }

  return {
    construction,
    expansion,
    structure,
    nextSites,
    collect(id) {
      if (!shell.embedded || shell.unavailable() || !own(shell.m.harvest ?? {}, id)) return;
      shell.send({ type: 'cityHarvest', id });
    },
    harvestButton,
  };
}

/*
 * Builds two screens as HTML strings: command, the overview of the headquarters with its links,
 * and treasury, the stocks and production. Both read the phone's snapshot and change nothing; the
 * buttons carry action names that are handled elsewhere. phone.embedded switches both to a
 * different selection of links and texts, so a new entry may have to be added to each variant.
 * Small helpers such as tasks, builds and stores are shared by the two forms of the command
 * screen.
 */
import { SURPLUS } from '../../../../shared/city-numbers.ts';
import { cityLabel } from '../../art/town/tables.ts';
import * as journal from '../../missions/journal/screens.ts';
import * as factory from '../../progression/factory/screens.ts';
import * as residents from '../../progression/residents/screens.ts';
import * as isles from '../../events/isles/screens.ts';
import { endCard } from '../../territory/hub/panel.ts';
import * as hub from '../../territory/hub/screens.ts';
import * as passages from '../../territory/passages/screens.ts';
import { breachLink } from '../alliance/alliance.ts';
import { harvestButton } from '../city/harvest.ts';
import * as development from '../development/screens.ts';
import { guideLinks } from '../guide/manual.ts';
import { worldMenu } from '../guide/world-menu.ts';
import { operations } from '../kit/armies.ts';
import { art, unspoken } from '../kit/heroes.ts';
import { builders, jobLine, jobs, type RunningTask, runningTasks } from '../kit/jobs.ts';
import { button, launch, meter, panel, row, title } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { numeric, resourceName, tickets } from '../kit/stocks.ts';
import { clock, esc, lang, levelName, n, t } from '../kit/text.ts';
import { expeditionStars } from '../war/season.ts';

/**
 * The total shown beside the number of running operations; this constant does not itself limit
 * them.
 */
const ARMIES = 3;

/**
 * Each task brings its own action and id, so the row opens whatever the task belongs to.
 */
const taskRow = (phone: Phone, { action, id, job, name }: RunningTask) =>
  button(action, jobLine(phone, job, name), { id, look: 'vr-wide nw-taskrow' });
const tasks = (phone: Phone) =>
  runningTasks(phone)
    .map((entry) => taskRow(phone, entry))
    .join('');

const expeditions = (phone: Phone) =>
  launch('exBook', 'tarrowen', t('Expéditions', 'Expeditions'), expeditionStars(phone));
const builds = () => launch('buildings', 'buildings', t('Construire et améliorer', 'Build and upgrade'));
const stores = () => launch('treasury', 'food', t('Ressources et production', 'Resources and production'));

/**
 * The short form: the world menu and one panel, without the headquarters figures or the links to
 * the other features.
 */
const embeddedCommand = (phone: Phone) => `
  ${worldMenu(phone)}
  ${panel(`
    ${builds()}
    ${stores()}
    ${launch('dailies', 'gift', t('Cadeaux du jour', 'Daily gifts'))}
    ${expeditions(phone)}
    ${tasks(phone)}
  `)}
`;

/** The endless breakthrough opens with the first expedition won. */
function breakthrough(phone: Phone): string {
  // An empty list of stars means no expedition has been won, and the link stays hidden.
  if (!phone.m.front.stars.length) return '';
  const { trail } = phone.m;
  // legs counts from zero while the label counts from one: a run with 4 legs shows leg 5. Without
  // a run the best result is shown instead.
  const info = trail?.run
    ? `${t('Étape ', 'Leg ')}${n(trail.run.legs + 1)}`
    : `${t('Record', 'Best')} · ${n(trail?.best)}`;
  return launch('trHome', 'truck', t('Percée infinie', 'Endless breakthrough'), info);
}

function headquarters(phone: Phone): string {
  const { m } = phone;
  const caption = `${t('Quartier général', 'Headquarters')} · ${levelName(m.buildings.hq)}`;
  // The heading doubles as the label and as the switch: when it is empty, the radar link is left
  // out.
  const radar = phone.headings.msRadar;
  const reserve = clock(m.factory.seconds);
  // The face is the first hero of the squad, or nova for an empty squad. The speed-up link depends
  // on phone.counts.fxStock, so a count of 0 hides it even if the reserve still holds time.
  return panel(`
    ${row(title(caption, esc(m.name)), unspoken(art(m.squad[0] ?? 'nova', 'vr-face')))}
    ${row(t('Puissance', 'Power'), `<b class="vr-gold">⚡ ${n(m.power)}</b>`)}
    ${row(t('Chantiers occupés', 'Busy builders'), `<b>${jobs(phone).length} / ${builders(phone)}</b>`)}
    ${tasks(phone)}
    ${phone.counts.fxStock ? launch('fxStock', 'time', t('Accélérer les travaux', 'Speed up tasks'), reserve) : ''}
    ${builds()}
    ${breachLink()}
    ${launch('operations', 'march', t('Mes opérations', 'My operations'), `${operations(phone).length} / ${ARMIES}`)}
    ${radar ? launch('msRadar', 'scanner', radar) : ''}
    ${expeditions(phone)}
    ${breakthrough(phone)}
    ${stores()}
  `);
}

export function command(phone: Phone): string {
  // Returning here keeps the sections below from being built at all in embedded mode.
  if (phone.embedded) return embeddedCommand(phone);

  return [
    guideLinks(),
    endCard(phone),
    isles.link(phone),
    passages.link(phone),
    headquarters(phone),
    journal.home(phone),
    development.home(phone),
    hub.home(phone),
    residents.home(phone),
  ].join('');
}

// Stocks.

/** Surpluses that buildings hold ready; embedded mode. */
function harvests(phone: Phone): string {
  // Either record may be absent; the defaults make the list empty instead of failing.
  const { harvest = {}, harvestWait = {} } = phone.m;
  // The set merges both records, so a site found in both gets one row, with the sites of harvest
  // first.
  const sites = new Set([...Object.keys(harvest), ...Object.keys(harvestWait)]);
  // The harvest button is tried first. If it yields nothing, the remaining wait is shown, counted
  // as 0 for a site without one.
  const control = (id: string) =>
    harvestButton(phone, id) || `<span class="vr-gold">${clock(harvestWait[id] ?? 0)}</span>`;
  return [...sites].map((id) => row(cityLabel(id, lang()) ?? '', control(id))).join('');
}

function explanation(phone: Phone): string {
  const stores = t('Tes réserves se remplissent automatiquement.', 'Your stores fill automatically.');
  // Only embedded mode explains the bubbles. The batch size and waiting time come from the shared
  // SURPLUS numbers, so the text follows when they change.
  if (!phone.embedded) return stores;
  return (
    stores +
    t(
      ` Une bulle indique un surplus à récolter. Chaque site garde un lot de ${SURPLUS.each} ressources par niveau. Le prochain arrive ${SURPLUS.minutes} minutes après la récolte.`,
      ` A bubble means extra supplies are ready. Each site holds one batch of ${SURPLUS.each} resources per level. Another is ready ${SURPLUS.minutes} minutes after collection.`,
    )
  );
}

export function treasury(phone: Phone): string {
  const { m } = phone;
  // One key selects both the stock and its income, so the two halves of a row cannot drift apart.
  const stock = (key: 'food' | 'metal') => row(numeric(key, m[key]), `<b>+${n(m.income[key])} / min</b>`);
  // The hint must match the link at the end of the page, which opens gather in embedded mode and
  // world otherwise.
  const gathering = phone.embedded
    ? t('Choisis un secteur, explore-le puis récolte.', 'Choose a sector, explore it and harvest.')
    : t(
        'Sur la carte, touche le blé pour sélectionner une ressource accessible.',
        'Tap the wheat on the map to select a reachable resource.',
      );
  // The meter takes a fraction: 150 troops of 200 give 0.75. Dividing by at least 1 keeps a
  // capacity of 0 from producing NaN or infinity.
  return `
    ${panel(`
      ${title(t('Production par minute', 'Production per minute'), t('Réserves de la ville', 'City stores'))}
      <p>${explanation(phone)}</p>
      ${harvests(phone)}
      ${stock('food')}
      ${stock('metal')}
      ${row(numeric('cores', m.cores), tickets(m.tickets))}
      ${row(numeric('troops', m.available), `<b>${n(m.troops)} / ${n(m.capacity)}</b> ${resourceName('troops')}`)}
      ${meter(m.troops / Math.max(1, m.capacity))}
    `)}
    ${factory.link(phone)}
    ${launch('pgWorks', 'works', t('Développer la production', 'Improve production'))}
    ${launch('army', 'troops', t('Former des troupes', 'Train troops'))}
    ${launch(phone.embedded ? 'gather' : 'world', 'world', t('Partir en récolte', 'Gather resources'), gathering)}
  `;
}

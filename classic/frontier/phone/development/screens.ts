/*
 * Draws the town's part of permanent progression: construction crews, protected reserves, the
 * refinery and the specialist facilities. The `pgWorks` dialog strings these cards together,
 * `home` condenses them into one summary card, and `building` picks the part that belongs to a
 * single building's sheet. All of them read the current snapshot and return markup, and change
 * nothing. Changes start in `taps`, whose actions and ids must match those written into the
 * buttons here and in `fastButtons`.
 */
import { FACILITIES, type FacilityId, UNLOCK } from '../../ground/facilities.ts';
import { CREW_LEVELS } from '../../ground/gains.ts';
import { aidCard } from '../../progression/aid/screens.ts';
import { clinicCard } from '../../progression/clinic/screens.ts';
import {
  ACCELERATION,
  acceleration,
  accelerationRate,
  type BuildJob,
  RATE_MINUTES,
} from '../../progression/construction-crews.ts';
import { eraSummary } from '../../progression/eras/screens.ts';
import { refineryCost, safeStock } from '../../progression/refinery-and-vault.ts';
import { forgeSummary } from '../../progression/relic-forge/screens.ts';
import { size, tierFor } from '../../progression/specialists/rules.ts';
import { type Branch, CORPS } from '../../progression/specialists/tables.ts';
import { icon } from '../kit/icons.ts';
import { inWorld } from '../kit/in-world.ts';
import { own } from '../kit/lookups.ts';
import { go, panel, row, tiny, title } from '../kit/markup.ts';
import { showBuilding } from '../kit/navigation.ts';
import { control, sendConfirmed } from '../kit/orders.ts';
import { buildingName } from '../kit/building.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { caption } from '../kit/pieces.ts';
import { clock, desc, label, n, t } from '../kit/text.ts';
import {
  bar,
  branchPicture,
  DEVELOPMENT,
  numeral,
  ownedHeroes,
  talentReady,
  facilityPicture,
  funds,
  illustration,
  level,
  link,
  OFFICE,
  price,
  REFINERY,
  siteLink,
  siteState,
  tabs,
  timeLeft,
} from './display.ts';

/** Construction time from which the price of hurrying is explained before the first purchase. */
const LONG_JOB = 900;

/**
 * Sorted once when the module loads. The sort is stable, so facilities that open at the same
 * headquarters level keep the order of their table.
 */
const BY_UNLOCK = (Object.keys(FACILITIES) as FacilityId[]).sort((a, b) => UNLOCK[a] - UNLOCK[b]);

const cores = (count: number) => `${count} ${count === 1 ? t('noyau', 'core') : t('noyaux', 'cores')}`;

/** The control that hurries a construction. */
export function speedup(phone: Phone, job: BuildJob): string {
  const now = phone.v.time;
  const left = job.end - now;
  // This number of cores hides the imported `price`, which makes markup, for the rest of the
  // function.
  const price = acceleration(job, now);
  const rate = accelerationRate(job);
  // The key must be spelled as in the `pgAccelerate` tap. The phone holds one armed key at a time,
  // so at most one project shows the confirmation.
  const armed = phone.armed === `speed:${job.id}`;
  // The time shown never exceeds what is left: a job with 61 seconds to go offers −1:01, one with
  // 2700 seconds offers −5:00.
  const offer = `${t('Accélérer', 'Speed up')} · −${clock(Math.min(ACCELERATION, left))} · ${cores(price)}`;
  const tariff = `${cores(rate)}${t(
    ` par minute entamée. Le tarif augmente de 1 toutes les ${RATE_MINUTES} minutes achetées sur ce chantier.`,
    ` per started minute. The rate rises by 1 every ${RATE_MINUTES} minutes purchased on this project.`,
  )}`;
  // The tariff appears for jobs with more than 900 seconds left, and stays for any job on which
  // minutes have been bought, however little time remains.
  return `
    ${job.paidMinutes || left > LONG_JOB ? tiny(tariff) : ''}
    ${control(phone, 'pgAccelerate', armed ? `${t('Confirmer', 'Confirm')} · ${offer}` : offer, { id: job.id, look: armed ? 'vr-go vr-wide' : 'vr-wide', disabled: phone.m.cores < price })}
  `;
}

function crewHint(phone: Phone): string {
  // `find` returns the nearest step only as long as `CREW_LEVELS` is in rising order. Past the
  // last step it returns undefined, which selects the text about all crews.
  const next = CREW_LEVELS.find((level) => level > phone.m.buildings.bureau);
  return next
    ? `${t('Prochain chantier parallèle au niveau ', 'Next parallel project at level ')}${next}${t(' du bureau.', ' of the office.')}`
    : t('Les quatre équipes sont disponibles.', 'All four crews unlocked.');
}

/**
 * The snapshot holds the level before the work, so the title adds 1. A building going up for the
 * first time needs an entry of 0, as a missing one would print NaN.
 */
const runningProject = (phone: Phone, job: BuildJob): string => `
  <div class="vr-stack">
    ${row(
      `<b>${buildingName(job.id)} · ${level(phone.m.buildings[job.id]! + 1)}</b>`,
      `<span class="vr-gold">${timeLeft(phone, job)}</span>`,
    )}
    ${bar(phone, job)}
    ${speedup(phone, job)}
  </div>
`;

function crews(phone: Phone): string {
  const { jobs, builders } = phone.m;
  // One mark for each builder, the first ones lit: two jobs and three builders give two lit marks
  // and a dark one. The marks are hidden from screen readers because the caption states the same
  // numbers.
  const slots = Array.from({ length: builders }, (_, i) => `<i${i < jobs.length ? ' class="on"' : ''}></i>`);
  const busy = `${jobs.length} / ${builders} ${t('chantiers actifs', 'active projects')}`;
  return panel(`
    ${caption(illustration(OFFICE), buildingName('bureau'), busy)}
    <div class="pg-crews" aria-hidden="true">${slots.join('')}</div>
    ${jobs.map((job) => runningProject(phone, job)).join('')}
    ${tiny(crewHint(phone))}
    ${siteLink('bureau', `${buildingName('bureau')} · ${siteState(phone, 'bureau')}`)}
    ${go('buildings', t('Bâtir ou améliorer', 'Build or upgrade'))}
  `);
}

function reserves(phone: Phone): string {
  // The amount applies to food and to metal separately, not to their sum, so the same figure is
  // printed twice.
  const safe = n(safeStock(phone.m));
  return panel(`
    ${title(
      t('Réserves protégées', 'Protected reserves'),
      `<span class="pg-safe">${icon('food')}${safe} / ${icon('metal')}${safe}</span>`,
    )}
    <p>${t(
      'En cas de défaite, cette quantité de vivres et de métal échappe au pillage.',
      'This much food and metal stays safe if your base falls.',
    )}</p>
    ${inWorld(phone, 'building.vault')}
    ${siteLink('vault', `${buildingName('vault')} · ${siteState(phone, 'vault')}`)}
  `);
}

/**
 * The card has three states, tested in the same order for its name and its lower part. A running
 * cycle shows yield and time left, a known cost shows the start button, and otherwise the
 * building's own state leads to its sheet.
 */
export function refining(phone: Phone): string {
  const { refining: cycle } = phone.m;
  const cost = refineryCost(phone.m);
  const name = cycle
    ? `+${cycle.yield} · ${timeLeft(phone, cycle)}`
    : cost
      ? `+${cost.yield} ${t('noyaux par cycle', 'cores per cycle')}`
      : siteState(phone, 'refinery');
  // Kept as a function so that it runs only where a cost exists; `price` takes its argument apart
  // and would throw on a missing one.
  const start = () => `
    ${price(phone, cost!)}
    ${control(phone, 'pgRefine', t('Lancer le raffinage', 'Start refining'), { look: 'vr-blue vr-wide', disabled: !funds(phone, cost) })}
  `;
  return panel(`
    ${caption(
      illustration(REFINERY),
      buildingName('refinery'),
      name,
      t('Chaque cycle se termine aussi hors ligne.', 'Cycles finish while you are offline.'),
    )}
    ${cycle ? bar(phone, cycle) : cost ? start() : siteLink('refinery', buildingName('refinery'))}
  `);
}

const facility = (phone: Phone, id: FacilityId): string =>
  link('pgSite', caption(facilityPicture(id), siteState(phone, id), buildingName(id), desc(FACILITIES[id])), id);

export function home(phone: Phone): string {
  const { doctrines, regiments, jobs, builders } = phone.m;
  // Saves of older games have no doctrines until their first load.
  if (!doctrines) return '';
  // Counts heroes, not talents: one with three open talents adds 1.
  const ready = ownedHeroes(phone).filter((hero) => talentReady(phone, hero)).length;
  const state = `${jobs.length}/${builders} ${t('chantiers actifs', 'active projects')} · ${ready} ${t('héros avec un talent disponible', 'heroes ready for a talent')}`;
  const name = `${size(regiments)} ${t('spécialistes', 'specialists')}`;
  return panel(caption(illustration(DEVELOPMENT), t('Développement', 'Development'), name, state) + tabs());
}

// What permanent progression adds to a building's sheet.

function schoolLink(phone: Phone, branch: Branch): string {
  // Tier 0 means that the branch can't train yet, so the card shows the state of its building
  // instead.
  const tier = tierFor(phone.m, branch);
  const state = tier ? `${t('Palier ', 'Tier ')}${numeral(tier)}` : siteState(phone, CORPS[branch].site);
  const name = t('Former et promouvoir', 'Train and promote');
  return link('pgSchool', caption(branchPicture(branch), label(CORPS[branch]), name, state), branch);
}

/**
 * Turns the table round, from branch to site, because `BY_SITE` is searched by building. The
 * card's tap still carries the branch.
 */
const schools = Object.fromEntries(
  Object.entries(CORPS).map(([branch, { site }]) => [site, (phone: Phone) => schoolLink(phone, branch as Branch)]),
);

const troopsLink = (): string => go('pgArmy', t('Troupes et priorités', 'Troops and priorities'));
const townLink = (): string => go('pgWorks', t('Voir le développement de la ville', 'View city development'));

/**
 * The schools are spread in last, so a school's card would replace an entry listed above under the
 * same building id.
 */
const BY_SITE: Record<string, (phone: Phone) => string> = {
  hospital: (phone) => clinicCard(phone, true),
  refinery: refining,
  academyhall: () => go('pgHeroes', t('Choisir les talents', 'Choose talents')),
  command: troopsLink,
  barracks: troopsLink,
  hq: (phone) => eraSummary(phone) + go('pgWorks', t('Développement de la ville', 'City development')),
  workshop: forgeSummary,
  vault: townLink,
  bureau: townLink,
  ...schools,
};

/**
 * Both parts can appear together: a refinery being upgraded shows the speed-up above its own card.
 * A building with neither a job nor an entry gives an empty string.
 */
export function building(phone: Phone, id: string): string {
  if (!phone.m.doctrines) return '';
  const job = phone.m.jobs.find((entry) => entry.id === id);
  return (job ? panel(speedup(phone, job)) : '') + (own(BY_SITE, id)?.(phone) ?? '');
}

export const dialogs: Screens['dialogs'] = {
  pgWorks: (phone) => `
    ${tabs('pgWorks')}
    ${eraSummary(phone)}
    ${clinicCard(phone, true)}
    ${aidCard(phone)}
    ${crews(phone)}
    ${reserves(phone)}
    ${refining(phone)}
    ${forgeSummary(phone)}
    <h3>${t('Bâtiments de spécialisation', 'Specialist facilities')}</h3>
    ${BY_UNLOCK.map((id) => facility(phone, id)).join('')}
  `,
};

export const taps: Screens['taps'] = {
  pgSite: showBuilding,
  // The first tap arms the key and the second sends the order. Because the id is part of the key,
  // a tap on another project starts over.
  pgAccelerate: (phone, id) => sendConfirmed(phone, `speed:${id}`, { type: 'accelerate', id }),
  pgFast(phone, id) {
    // Undoes the id built by `fastButtons`: `study|5|agronomy.1.0` becomes the kind, the limit and
    // the project's token. The token must not contain a bar, since anything after it would be
    // lost.
    const [kind, minutes, token] = id.split('|') as ['study' | 'district', string, string];
    phone.send({ type: 'fastProject', kind, id: token, minutes: Number(minutes) });
  },
  // The order carries no amount or price; the card's figures are for display.
  pgRefine: (phone) => phone.send({ type: 'refine' }),
};

import { caption } from '../kit/pieces.ts';
import {
  ACCELERATION,
  acceleration,
  accelerationRate,
  type BuildJob,
  CREW_LEVELS,
} from '../../progression/construction-crews.ts';
import { FACILITIES, type FacilityId, UNLOCK } from '../../ground/facilities.ts';
import { refineryCost, safeStock } from '../../progression/refinery-and-vault.ts';
import { type Development, facilityPicture, illustration, OFFICE, REFINERY, type Section } from './display.ts';

/** Construction time from which the price of hurrying is explained before the first purchase. */
const LONG_JOB = 900;

const BY_UNLOCK = (Object.keys(FACILITIES) as FacilityId[]).sort((a, b) => UNLOCK[a] - UNLOCK[b]);

/** Summaries of other screens that this one shows. */
interface Summaries {
  eraSummary(): string;
  forgeSummary(): string;
  clinicCard(force?: boolean): string;
  aidCard(): string;
}

export interface Works extends Section {
  /** The control that hurries a construction. */
  speedup(job: BuildJob): string;
  refining(): string;
}

/** The town's crews, reserves, refinery and specialist facilities. */
export function worksScreen(dev: Development, summaries: Summaries): Works {
  const { ui, selection } = dev;
  const { t } = ui;

  const cores = (count: number) => `${count} ${count === 1 ? t('noyau', 'core') : t('noyaux', 'cores')}`;

  function speedup(job: BuildJob): string {
    const now = ui.v.time;
    const left = job.end - now;
    const price = acceleration(job, now);
    const rate = accelerationRate(job);
    const armed = selection.confirm === `speed:${job.id}`;
    const offer = `${t('Accélérer', 'Speed up')} · −${ui.clock(Math.min(ACCELERATION, left))} · ${cores(price)}`;
    const tariff = `${cores(rate)}${t(
      ' par minute entamée. Le tarif augmente de 1 toutes les 15 minutes achetées sur ce chantier.',
      ' per started minute. The rate rises by 1 every 15 minutes purchased on this project.',
    )}`;
    return `
      ${job.paidMinutes || left > LONG_JOB ? ui.tiny(tariff) : ''}
      ${ui.control(
        'pgAccelerate',
        armed ? `${t('Confirmer', 'Confirm')} · ${offer}` : offer,
        ui.m.cores < price,
        job.id,
        armed ? 'vr-go vr-wide' : 'vr-wide',
      )}
    `;
  }

  function crewHint(): string {
    const next = CREW_LEVELS.find((level) => level > ui.m.buildings.bureau);
    return next
      ? `${t('Prochain chantier parallèle au niveau ', 'Next parallel project at level ')}${next}${t(' du bureau.', ' of the office.')}`
      : t('Les quatre équipes sont disponibles.', 'All four crews unlocked.');
  }

  const runningProject = (job: BuildJob): string => `
    <div class="vr-stack">
      ${ui.row(
        `<b>${dev.siteName(job.id)} · ${dev.level(ui.m.buildings[job.id] + 1)}</b>`,
        `<span class="vr-gold">${dev.timeLeft(job)}</span>`,
      )}
      ${dev.bar(job)}
      ${speedup(job)}
    </div>
  `;

  function crews(): string {
    const { jobs, builders } = ui.m;
    const slots = Array.from({ length: builders }, (_, i) => `<i${i < jobs.length ? ' class="on"' : ''}></i>`);
    const busy = `${jobs.length} / ${builders} ${t('chantiers actifs', 'active projects')}`;
    return ui.panel(`
      ${caption(illustration(OFFICE), dev.siteName('bureau'), busy)}
      <div class="pg-crews" aria-hidden="true">${slots.join('')}</div>
      ${jobs.map(runningProject).join('')}
      ${ui.tiny(crewHint())}
      ${dev.siteLink('bureau', `${dev.siteName('bureau')} · ${dev.siteState('bureau')}`)}
      ${ui.go('buildings', t('Bâtir ou améliorer', 'Build or upgrade'))}
    `);
  }

  function reserves(): string {
    const safe = ui.n(safeStock(ui.m));
    return ui.panel(`
      ${ui.title(
        t('Réserves protégées', 'Protected reserves'),
        `<span class="pg-safe">${ui.icon('food')}${safe} / ${ui.icon('metal')}${safe}</span>`,
      )}
      <p>${t(
        'En cas de défaite, cette quantité de vivres et de métal échappe au pillage.',
        'This much food and metal stays safe if your base falls.',
      )}</p>
      ${dev.siteLink('vault', `${dev.siteName('vault')} · ${dev.siteState('vault')}`)}
    `);
  }

  function refining(): string {
    const { refining: cycle } = ui.m;
    const cost = refineryCost(ui.m);
    const name = cycle
      ? `+${cycle.yield} · ${dev.timeLeft(cycle)}`
      : cost
        ? `+${cost.yield} ${t('noyaux par cycle', 'cores per cycle')}`
        : dev.siteState('refinery');
    const start = () => `
      ${dev.price(cost!)}
      ${ui.control('pgRefine', t('Lancer le raffinage', 'Start refining'), !dev.funds(cost), '', 'vr-blue vr-wide')}
    `;
    return ui.panel(`
      ${caption(
        illustration(REFINERY),
        dev.siteName('refinery'),
        name,
        t('Chaque cycle se termine aussi hors ligne.', 'Cycles finish while you are offline.'),
      )}
      ${cycle ? dev.bar(cycle) : cost ? start() : dev.siteLink('refinery', dev.siteName('refinery'))}
    `);
  }

  const facility = (id: FacilityId): string =>
    dev.link('pgSite', caption(facilityPicture(id), dev.siteState(id), dev.siteName(id), ui.desc(FACILITIES[id])), id);

  return {
    speedup,
    refining,
    panels: {
      pgWorks: () => `
        ${dev.tabs('pgWorks')}
        ${summaries.eraSummary()}
        ${summaries.clinicCard(true)}
        ${summaries.aidCard()}
        ${crews()}
        ${reserves()}
        ${refining()}
        ${summaries.forgeSummary()}
        <h3>${t('Bâtiments de spécialisation', 'Specialist facilities')}</h3>
        ${BY_UNLOCK.map(facility).join('')}
      `,
    },
    taps: {
      pgSite: (id) => ui.building(id),
      pgAccelerate: (id, armed) => dev.confirmed(`speed:${id}`, armed, { type: 'accelerate', id }),
      pgFast(id) {
        const [kind, minutes, token] = id.split('|') as ['study' | 'district', string, string];
        ui.send({ type: 'fastProject', kind, id: token, minutes: Number(minutes) });
      },
      pgRefine: () => ui.send({ type: 'refine' }),
    },
  };
}

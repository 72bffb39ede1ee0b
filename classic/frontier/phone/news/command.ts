import { cityLabel } from '../../art/town/tables.ts';
import { expeditionStars } from '../war/season.ts';
import type { RunningTask, Shell } from '../kit/state.ts';
import { tabs } from '../kit/tables.ts';

/** The headquarters’ summary, the stocks and the manual. */
export interface CommandScreen {
  command(): string;
  treasury(): string;
  /** The manual. */
  guide(): string;
}

const ARMIES = 3;

/** Chapters of the manual, after their numbers; a tab's name where there is one. */
const LESSONS: [tab: keyof typeof tabs, fr: string, en: string][] = [
  [
    'base',
    'Touche un bâtiment pour l’améliorer. Pince pour zoomer, glisse pour regarder autour. Pour un nouveau bâtiment, choisis un terrain dans la liste Bâtir. Pour le déplacer, touche-le, choisis Déplacer et confirme sur un terrain libre.',
    'Tap a building to upgrade it. Pinch to zoom, drag to look around. For a new building, choose a plot in the Build list. To move one, tap it, choose Move and confirm on free ground.',
  ],
  [
    'heroes',
    'Les événements donnent des billets. Recrute des héros, équipe-les et répartis-les entre tes trois formations. Les trois peuvent partir en même temps avec des héros différents.',
    'Events give you tickets. Recruit heroes, equip them and assign them to your three formations. All three can march at once with different heroes.',
  ],
  [
    'world',
    'Choisis un secteur à ta frontière et pars en marche. À l’arrivée, glisse pour diriger ton groupe : il tire tout seul. Le bouton Auto / Manuel garde la conduite en main ou la rend au pilote automatique. Déclenche un pouvoir quand les ennemis approchent. Reviens à la carte pour lancer une autre marche ou une récolte, et touche une opération en haut de l’écran pour la reprendre.',
    'Choose a sector on your border and march. On arrival, drag to steer: your group fires by itself. The Auto / Manual button holds the wheel or hands it back to the autopilot. Trigger a power when enemies come. Go back to the map to send another march or a gathering, and tap an operation at the top of the screen to take it over again.',
  ],
  [
    'alliance',
    'Dans la liste des bases de l’onglet Monde, attaque un QG ennemi en solo ou invite ton alliance. Envoie une armée défendre un allié et rappelle-la depuis tes opérations.',
    'From the bases list of the World tab, attack an enemy HQ alone or invite your alliance. Send an army to defend an ally and recall it from your operations.',
  ],
  [
    'season',
    'Tiens des secteurs et récupère tes récompenses. Ton armée, ta ville et tes héros te suivent de saison en saison.',
    'Hold sectors and claim your rewards. Your army, city and heroes carry over from season to season.',
  ],
];

export function commandScreen(shell: Shell): CommandScreen {
  const { t, n, launch } = shell;

  const taskRow = ({ action, id, job, name }: RunningTask) =>
    shell.button(action, shell.jobLine(job, name), 'vr-wide vr-taskrow', false, id);
  const tasks = () => shell.availableTasks().map(taskRow).join('');

  const expeditions = (info = '') => launch('exBook', 'tarrowen', t('Expéditions', 'Expeditions'), info);
  const builds = () => launch('buildings', 'buildings', t('Construire et améliorer', 'Build and upgrade'));
  const stores = () => launch('treasury', 'food', t('Ressources et production', 'Resources and production'));

  const embeddedCommand = () => `
    ${shell.worldMenu()}
    ${shell.panel(`
      ${builds()}
      ${stores()}
      ${launch('dailies', 'gift', t('Cadeaux du jour', 'Daily gifts'))}
      ${expeditions()}
      ${tasks()}
    `)}
  `;

  /** The endless breakthrough opens with the first expedition won. */
  function breakthrough(): string {
    if (!shell.m.front.stars.length) return '';
    const { trail } = shell.m;
    const info = trail?.run
      ? `${t('Étape ', 'Leg ')}${n(trail.run.legs + 1)}`
      : `${t('Record', 'Best')} · ${n(trail?.best)}`;
    return launch('trHome', 'tarrowen', t('Percée infinie', 'Endless breakthrough'), info);
  }

  function headquarters(): string {
    const { m } = shell;
    const caption = `${t('Quartier général', 'Headquarters')} · ${shell.level(m.buildings.hq)}`;
    const radar = shell.headings().msRadar;
    const reserve = shell.clock(m.factory.seconds);
    return shell.panel(`
      ${shell.row(shell.title(caption, shell.esc(m.name)), shell.art(m.squad[0] ?? 'nova', 'vr-face'))}
      ${shell.row(t('Puissance', 'Power'), `<b class="vr-gold">⚡ ${n(m.power)}</b>`)}
      ${shell.row(t('Chantiers occupés', 'Busy builders'), `<b>${shell.jobs().length} / ${shell.builders()}</b>`)}
      ${tasks()}
      ${shell.counts().fxStock ? launch('fxStock', 'buildings', t('Accélérer les travaux', 'Speed up tasks'), reserve) : ''}
      ${builds()}
      ${shell.screens.alliance.breachLink()}
      ${launch('operations', 'world', t('Mes opérations', 'My operations'), `${shell.operations().length} / ${ARMIES}`)}
      ${radar ? launch('msRadar', 'world', radar) : ''}
      ${expeditions(expeditionStars(shell))}
      ${breakthrough()}
      ${stores()}
    `);
  }

  function command(): string {
    if (shell.embedded) return embeddedCommand();
    const { tarrowen } = shell.panels;
    return [
      shell.guideLinks(),
      tarrowen.endCard(),
      tarrowen.storm.link(),
      tarrowen.paths(),
      headquarters(),
      ...shell.extensions.map((panel) => panel.home?.() ?? ''),
    ].join('');
  }

  // Stocks.

  /** Surpluses that buildings hold ready; embedded mode. */
  function harvests(): string {
    const { harvest = {}, harvestWait = {} } = shell.m;
    const sites = new Set([...Object.keys(harvest), ...Object.keys(harvestWait)]);
    const control = (id: string) =>
      shell.screens.buildings.harvestButton(id) || `<span class="vr-gold">${shell.clock(harvestWait[id] ?? 0)}</span>`;
    return [...sites].map((id) => shell.row(cityLabel(id, shell.lang) ?? '', control(id))).join('');
  }

  function explanation(): string {
    const stores = t('Tes réserves se remplissent automatiquement.', 'Your stores fill automatically.');
    if (!shell.embedded) return stores;
    return (
      stores +
      t(
        ' Une bulle indique un surplus à récolter. Chaque site garde un lot de 12 ressources par niveau. Le prochain arrive 15 minutes après la récolte.',
        ' A bubble means extra supplies are ready. Each site holds one batch of 12 resources per level. Another is ready 15 minutes after collection.',
      )
    );
  }

  function treasury(): string {
    const { m } = shell;
    const stock = (key: 'food' | 'metal') => shell.row(shell.numeric(key, m[key]), `<b>+${n(m.income[key])} / min</b>`);
    const gathering = shell.embedded
      ? t('Choisis un secteur, explore-le puis récolte.', 'Choose a sector, explore it and harvest.')
      : t(
          'Sur la carte, touche le blé pour sélectionner une ressource accessible.',
          'Tap the wheat on the map to select a reachable resource.',
        );
    return `
      ${shell.panel(`
        ${shell.title(t('Production par minute', 'Production per minute'), t('Réserves de la ville', 'City stores'))}
        <p>${explanation()}</p>
        ${harvests()}
        ${stock('food')}
        ${stock('metal')}
        ${shell.row(shell.numeric('cores', m.cores), shell.tickets(m.tickets))}
        ${shell.row(
          shell.numeric('troops', m.available),
          `<b>${n(m.troops)} / ${n(m.capacity)}</b> ${shell.resource('troops')}`,
        )}
        ${shell.meter(m.troops / Math.max(1, m.capacity))}
      `)}
      ${shell.panels.factory.link()}
      ${launch('pgWorks', 'buildings', t('Développer la production', 'Improve production'))}
      ${launch('army', 'troops', t('Former des troupes', 'Train troops'))}
      ${launch('world', 'world', t('Partir en récolte', 'Gather resources'), gathering)}
    `;
  }

  function guide(): string {
    const { battle, placement } = shell.state;
    const lesson = ([tab, fr, en]: (typeof LESSONS)[number], index: number) =>
      `<p><b>${index + 1} · ${t(...tabs[tab])}</b>\u3000${t(fr, en)}</p>`;
    return `
      ${battle || placement ? '' : shell.guideLinks()}
      ${shell.panel(LESSONS.map(lesson).join(''))}
      ${shell.button('leavePhone', t('Quitter la campagne', 'Leave campaign'), 'vr-danger vr-wide')}
    `;
  }

  return { command, treasury, guide };
}

import type { DailyEvent } from '../../ground/records.ts';
import { EVENTS } from '../../ground/vocabulary.ts';
import type { Named } from '../kit/context.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';

/** Daily gifts and events. */
export interface DailiesScreen {
  dailies(): string;
}

/** Events that are won on the main front's own map, when it frames the city. */
const WORLD_EVENTS: Record<string, { title: Named; text: Named }> = {
  wins: {
    title: { fr: 'Sur la route', en: 'On the road' },
    text: {
      fr: 'Remporte des expéditions. Tu peux rejouer une étape.',
      en: 'Win expeditions. Replays count.',
    },
  },
  guard: {
    title: { fr: 'Ravitaillement', en: 'Supplies' },
    text: { fr: 'Récolte sur la carte du monde.', en: 'Harvest on the world map.' },
  },
  elite: {
    title: { fr: 'Une réserve de plus', en: 'Stock up' },
    text: { fr: 'Récolte sur la carte du monde.', en: 'Harvest on the world map.' },
  },
};

export function dailiesScreen(shell: Shell): DailiesScreen {
  const { t, n } = shell;

  function login(): string {
    const { ready, streak, cores, tickets } = shell.m.daily;
    return shell.panel(`
      ${shell.title(t('Connexion quotidienne', 'Daily login'), `${t('Série', 'Streak')} · ${n(streak)} ${t('j', 'd')}`)}
      ${shell.row(shell.numeric('cores', cores), shell.tickets(tickets))}
      ${shell.control('daily', ready ? t('Récupérer le cadeau', 'Claim gift') : t('Cadeau reçu', 'Gift claimed'), !ready)}
    `);
  }

  function visits(): string {
    if (shell.embedded) return shell.go('world', t('Visiter une cité alliée', 'Visit an allied city'));
    const boxes = n(shell.m.plaza?.boxes.length);
    return shell.go('pzVisits', `${t('Visites et cadeaux alliés', 'Visits and allied gifts')} · ${boxes}`);
  }

  function launchers(): string {
    const { festival } = shell.v;
    const title = festival ? shell.label(festival) : t('Événement en cours', 'Current event');
    return `
      ${shell.launch('msEvent', 'gift', title, shell.clock(festival?.left ?? 0))}
      ${shell.launch('msDaily', 'journal', t('Missions du jour', 'Daily missions'))}
      ${shell.launch('msWeek', 'season', t('Missions de la semaine', 'Weekly missions'))}
    `;
  }

  function eventCard({ id, goal, progress, claimed, cores, tickets }: DailyEvent): string {
    const entry = own(EVENTS, id);
    const world = shell.embedded ? own(WORLD_EVENTS, id) : undefined;
    const label = claimed ? t('Reçu', 'Claimed') : t('Récupérer', 'Claim');
    return shell.panel(`
      ${shell.row(`<h3>${shell.label(world?.title ?? entry)}</h3>`, shell.tickets(tickets))}
      <p>${world ? shell.label(world.text) : shell.desc(entry)}</p>
      ${shell.row(shell.numeric('cores', cores), `<b>${n(progress)} / ${n(goal)}</b>`)}
      <div class="good">${shell.meter(progress / goal)}</div>
      ${shell.control('event', label, claimed || progress < goal, id, 'vr-wide vr-blue')}
    `);
  }

  return {
    dailies: () => `
      ${login()}
      ${shell.panels.dig.link()}
      ${visits()}
      ${shell.go('pzFair', t('Fêtes de la ville', 'Town fairs'))}
      ${launchers()}
      ${shell.tiny(`${t('Renouvellement dans ', 'Refresh in ')}${shell.clock(shell.v.dayLeft)}`)}
      ${shell.m.events.map(eventCard).join('')}
    `,
  };
}

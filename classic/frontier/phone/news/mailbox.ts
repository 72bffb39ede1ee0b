import type { ActivityKey, Shell } from '../kit/state.ts';
import { tabs } from '../kit/tables.ts';

/** Messages and rewards. */
export interface MailboxScreen {
  mailbox(): string;
}

/** A destination with something to do. */
interface Ready {
  key: ActivityKey;
  icon: string;
  name: string;
  /** The button's action where it is not the key. */
  action?: string;
  id?: string;
  /** The badge shows no number. */
  plain?: boolean;
}

export function mailboxScreen(shell: Shell): MailboxScreen {
  const { t, n, esc, launch, embedded } = shell;
  const { countdown } = shell;

  const heading = (dialog: string) => shell.headings()[dialog] ?? '';

  const card = (action: string, icon: string, name: string, count = 0, id = '') =>
    shell.button(action, `${shell.icon(icon)}<span>${name}</span>${shell.countBadge(count)}`, 'vr-task', false, id);

  // What cannot wait long.

  function runs(): string {
    const { trail, spire } = shell.m;
    const run = trail?.run;
    const leg = `${t('Étape ', 'Leg ')}${n((run?.legs ?? 0) + 1)} · ${n(run?.cargo)} ${t('coffres', 'crates')}`;
    return [
      run ? launch('trHome', 'tarrowen', t('Reprendre la Percée', 'Resume breakthrough'), leg) : '',
      spire.run
        ? launch('spHome', 'rank', t('Reprendre l’ascension', 'Resume climb'), shell.panels.spire.progress())
        : '',
    ].join('');
  }

  function freight(): string {
    const name = shell.m.freight?.fight
      ? t('Jouer le duel de transport', 'Play freight duel')
      : t('Interception en route', 'Incoming interception');
    return launch('ftQuick', 'world', name, t('Transports', 'Freight'));
  }

  function match(): string {
    const { live } = shell.m.arena;
    return live ? launch('lgWatch', 'rank', t('Voir mon duel', 'Watch my match'), t('En direct', 'Live'), live.id) : '';
  }

  function challenge(): string {
    const { invite } = shell.m.arena;
    if (!invite) return '';
    const name =
      invite.to === shell.m.id ? t('Répondre au défi', 'Answer challenge') : t('Défi envoyé', 'Challenge sent');
    return launch('lgHome', 'rank', name, countdown(invite));
  }

  function battles(): string {
    const { alerts, bases } = shell.screens;
    const votes = alerts
      .pendingVotes()
      .map((vote) =>
        launch(
          'cwOpen',
          'tarrowen',
          `${t('Vote de bataille', 'Battle vote')} · ${shell.coords(vote.tile)}`,
          countdown(vote),
          vote.tile,
        ),
      );
    const rallies = alerts.pendingOrders().map((rally) => {
      const name = `${esc(shell.player(rally.leader)?.name)} → ${esc(bases.baseAt(rally.tile)?.name)}`;
      return launch('stronghold', 'alliance', name, countdown(rally), rally.tile);
    });
    return [...votes, ...rallies].join('');
  }

  function urgent(): string {
    const counts = shell.counts();
    const chests = n(counts.pzVisits);
    return [
      counts.jointOffer ? shell.panels.tarrowen.joint.link() : '',
      embedded ? '' : match(),
      runs(),
      counts.pzVisits ? launch('pzVisits', 'gift', t('Ouvrir les coffres alliés', 'Open allied chests'), chests) : '',
      counts.ftHome ? freight() : '',
      embedded ? '' : challenge() + battles(),
    ].join('');
  }

  function workshop(): string {
    const { queue } = shell.m.factory;
    if (!queue.length) return '';
    const info = `${countdown(queue[0])} · ${t('Lots', 'Batches')} × ${queue.length}`;
    return launch('fxHome', 'buildings', shell.batchName(queue[0]), info);
  }

  function messages(): string {
    const counts = shell.counts();
    const news = shell.newAway() ? ` <small>· ${t('Bilan du retour', 'While away')}</small>` : '';
    const room = embedded
      ? card('twRoom', 'mail', t('Discussion', 'Chat'))
      : shell.m.alliance
        ? card('twRoom', 'alliance', t('Salon privé', 'Private chat'), counts.twRoom)
        : card('gdVisit', 'alliance', t('Alliance', 'Alliance'), 0, 'alliance');
    return shell.panel(`
      <h3>${t('Messages', 'Messages')}</h3>
      <div class="vr-tasks">${card('reports', 'mail', t('Rapports', 'Reports') + news, counts.reports)}${room}</div>
    `);
  }

  const readyCards = (): Ready[] => [
    {
      key: 'fxStock',
      icon: 'buildings',
      name: `${t('Accélérer', 'Speed up')} · ${shell.clock(shell.m.factory.seconds)}`,
    },
    { key: 'pgClinic', icon: 'troops', name: t('Soins', 'Treatment') },
    { key: 'twCommand', icon: 'alliance', name: heading('twCommand') },
    { key: 'twDiplomacy', icon: 'alliance', name: t('Offres reçues', 'New offers') },
    { key: 'pgAid', icon: 'alliance', name: t('Entraide', 'Help allies') },
    { key: 'heroes', icon: 'heroes', name: t('Héros gratuits', 'Free heroes'), action: 'earnedList' },
    { key: 'jrBook', icon: 'heroes', name: heading('jrBook'), plain: true },
    { key: 'rvTown', icon: 'base', name: t('À accueillir', 'New residents') },
    { key: 'dailies', icon: 'gift', name: t('Cadeaux', 'Gifts') },
    { key: 'msBook', icon: 'journal', name: heading('msBook') },
    { key: 'msSeason', icon: 'season', name: heading('msSeason') },
    {
      key: 'season',
      icon: 'season',
      name: t('Missions de saison', 'Season missions'),
      action: 'gdVisit',
      id: 'season',
    },
    { key: 'buildings', icon: 'buildings', name: t('Chantiers libres', 'Free builders'), action: 'readyWorks' },
  ];

  function actions(): string {
    const counts = shell.counts();
    const cards = readyCards()
      .filter(({ key }) => counts[key] > 0)
      .map(({ key, icon, name, action = key, id, plain }) => card(action, icon, name, plain ? 0 : counts[key], id));
    const none = t(
      'Tout est à jour. Les nouvelles actions apparaîtront ici.',
      'All caught up. New actions will appear here.',
    );
    return shell.panel(`
      <h3>${t('Actions disponibles', 'Available actions')}</h3>
      ${cards.length ? `<div class="vr-tasks">${cards.join('')}</div>` : `<p>${none}</p>`}
    `);
  }

  /** Destinations where nothing waits are still a tap away. */
  function quiet(): string {
    const counts = shell.counts();
    const links = (['msBook', 'dailies', 'msSeason'] as const)
      .filter((key) => !counts[key] && heading(key))
      .map((key) => shell.go(key, heading(key)));
    if (!counts.season) links.push(shell.go('gdVisit', t(...tabs.season), 'season'));
    return links.length ? shell.shortcuts(links.join('')) : '';
  }

  function support(): string {
    if (embedded || !shell.screens.bases.botAllies().length) return '';
    const name = t('Demander des renforts', 'Request reinforcements');
    return launch('stronghold', 'alliance', name, t('Défense de mon QG', 'Defend my HQ'), shell.m.home);
  }

  return {
    mailbox: () => `
      <div class="gd-links">
        ${shell.go('gdDirectory', t('★ Mes favoris', '★ Favorites'))}
        ${shell.go('firstSteps', t('Premiers pas', 'Getting started'))}
      </div>
      ${urgent()}
      ${workshop()}
      ${messages()}
      ${actions()}
      ${support()}
      ${launch('archive', 'world', t('Combats à revoir', 'Battle replays'))}
      ${quiet()}
    `,
  };
}

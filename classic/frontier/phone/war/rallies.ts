import type { RallyView } from '../../battles/rally/rules.ts';
import type { ArmySummary, PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { isGuard } from './bases.ts';
import type { Operation, Shell } from '../kit/state.ts';
import { missionNames } from '../kit/tables.ts';

/** Rallies, the defence of the own headquarters, and calling soldiers back. */
export interface RalliesScreen {
  rallyCard(rally: RallyView): string;
  emergency(rally: RallyView, home: PublicCommander): string;
  /** A row that calls a computer ally to guard the headquarters, or to join the rally. */
  supportOrder(ally: PublicCommander, rally?: RallyView | null, compact?: boolean): string;
  requestPanel(): string;
  /** What a headquarters mission means, for the deployment dialog. */
  deploymentInfo(target: PublicCommander | undefined, army: ArmySummary, rally: RallyView | undefined): string;
  recallButton(order: Operation | undefined): string;
}

/** Percent of power that each further commander adds, for three at most. */
const GROUP_BONUS = 10;
const MOST_HELPERS = 3;
/** Smallest detachment that may leave. */
const SORTIE = 5;

/** Operations that cannot be called back. */
const BOUND = new Set(['assault', 'cityFight', 'return']);

export function ralliesScreen(shell: Shell): RalliesScreen {
  const { t, n, esc, state } = shell;

  const nameOf = (id: string) => esc(shell.player(id)?.name);

  /** The bonus of a group, in percent. Only commanders count, however many armies they send. */
  function groupBonus({ members, alliance }: RallyView): number {
    const helpers = new Set(members.map(({ id }) => id)).size - 1;
    if (helpers < 1) return 0;
    return GROUP_BONUS * Math.min(MOST_HELPERS, helpers) + (shell.alliance(alliance)?.cohesion?.bonus ?? 0);
  }

  const impactIn = (rally: RallyView) => Math.max(0, (rally.impact ?? rally.end) - shell.v.time);

  const powers = (rally: RallyView, defender: PublicCommander | undefined) =>
    shell.row(t('Attaque / défense', 'Attack / defense'), `<b>⚡ ${n(rally.power)} / ${n(defender?.defense)}</b>`);

  const recallButton: RalliesScreen['recallButton'] = (order) => {
    if (!order || !('kind' in order)) return '';
    if (order.kind === 'freight' || order.kind === 'intercept') return shell.panels.freight.order(order);
    if (BOUND.has(order.kind)) return '';
    const label = endsGroup(order) ? t('Annuler le groupe', 'Cancel rally') : t('Rappeler', 'Recall');
    return shell.control('recall', label, false, order.army, 'vr-danger');
  };

  /** The leader's only army goes, and the group with it. */
  function endsGroup({ kind, rallyId }: PublicMarch): boolean {
    const rally = kind === 'rally' ? shell.v.rallies.find(({ id }) => id === rallyId) : undefined;
    return rally?.leader === shell.m.id && rally.members.filter(({ id }) => id === shell.m.id).length === 1;
  }

  // Computer allies.

  const guarding = (ally: PublicCommander) =>
    shell.v.marches.find((march) => march.id === ally.id && march.tile === shell.m.home && isGuard(march));

  const supportOrder: RalliesScreen['supportOrder'] = (ally, rally = null, compact = false) => {
    const guard = rally ? undefined : guarding(ally);
    const joined = !!rally?.members.some(({ id }) => id === ally.id);
    const ready = rally ? ally.canRally : ally.canGuard;
    const readyAt = (rally ? ally.rallyReady : ally.guardReady) ?? 0;

    function status(): string {
      if (joined) return t('Dans le groupe', 'In rally');
      if (guard) return `${shell.orderLabel(guard)} · ${shell.orderTime(guard)}`;
      if (ready) return `${n(ally.available)} ${t('soldats disponibles', 'troops available')}`;
      const wait = readyAt - shell.v.time;
      return wait > 0 ? `${t('Disponible dans ', 'Ready in ')}${shell.clock(wait)}` : t('Armée occupée', 'Army busy');
    }

    function order(): string {
      if (joined) return '';
      if (guard) return shell.control('dismissGuard', t('Renvoyer', 'Send home'), false, ally.id, '');
      const [action, label, attributes] = rally
        ? ['inviteRally', t('Inviter', 'Invite'), `data-rally="${esc(rally.id)}"`]
        : ['requestGuard', t('Appeler', 'Request'), ''];
      const disabled = !ready || shell.unavailable();
      return shell.button(action, label, ready ? 'vr-blue' : '', disabled, ally.id, attributes);
    }

    if (compact) return shell.row(`<small>${t('Renforts au QG', 'HQ guards')}<br>${status()}</small>`, order());
    const face = shell.art(ally.squad[0] ?? 'nova', 'vr-face');
    return `<div class="vr-row vr-contact">${face}<div class="vr-flex"><b>${esc(ally.name)}</b><small>${status()}</small></div>${order()}</div>`;
  };

  function requestPanel(): string {
    const allies = shell.screens.bases.botAllies();
    if (!allies.length) return '';
    return shell.panel(`
      ${shell.title(t('Soutien allié', 'Allied support'), t('Demander des renforts', 'Request reinforcements'))}
      <p>${t(
        'Appelle une garnison à ton QG pour 3 minutes. Elle reste sous les ordres de son commandant.',
        'Call a garrison to your HQ for 3 minutes. Its commander keeps control.',
      )}</p>
      ${allies.map((ally) => supportOrder(ally)).join('')}
    `);
  }

  // The own headquarters under attack.

  /** The ally with the most soldiers who could come now. */
  function nearestHelp(): PublicCommander | undefined {
    let best: PublicCommander | undefined;
    for (const ally of shell.screens.bases.botAllies()) {
      if (!ally.canGuard || guarding(ally)) continue;
      if (!best || ally.available! > best.available!) best = ally;
    }
    return best;
  }

  function trainingLabel(): string {
    const { training, trainCost } = shell.m;
    if (training) return `${t('Formation', 'Training')} · ${shell.countdown(training)}`;
    if (!trainCost) return t('Mes troupes', 'My troops');
    return `${t('Former', 'Train')} +${n(trainCost.count)} · ${shell.clock(trainCost.seconds)}`;
  }

  function preparation(rally: RallyView): string {
    const impact = `${t('Impact prévu dans ', 'Expected impact in ')}<span class="vr-gold">${shell.clock(impactIn(rally))}</span>`;
    const watch = shell.button('watchSiege', t('Suivre les armées', 'Track armies'), 'vr-wide', false, rally.id);
    return `
      <p><b>${impact}</b></p>
      ${shell.go('gsHome', t('Préparer la garnison', 'Prepare garrison'))}
      ${rally.phase === 'march' ? watch : ''}
    `;
  }

  function emergency(rally: RallyView, home: PublicCommander): string {
    const live = !!rally.combat;
    const help = nearestHelp();
    const defend = `▶ ${t('Défendre en direct', 'Defend live')} · ${shell.countdown(rally)}`;
    return `<div class="vr-stack vr-emergency">
      ${powers(rally, home)}
      ${live ? shell.button('watchSiege', defend, 'vr-go vr-wide', false, rally.id) : preparation(rally)}
      ${help ? shell.control('quickGuard', `${t('Renforts de ', 'Call guards from ')}${esc(help.name)}`, false, help.id, live ? 'vr-blue vr-wide' : 'vr-go vr-wide') : ''}
      ${
        live
          ? ''
          : shell.tiny(
              t(
                'Les soldats présents au QG défendent automatiquement. Choisis tes héros et ta posture avant le combat.',
                'Troops at HQ defend automatically. Choose heroes and a stance before combat.',
              ),
            )
      }
      ${shell.go('army', trainingLabel())}
      ${shell.busy() ? shell.go('operations', t('Mes armées', 'My armies')) : ''}
    </div>`;
  }

  // One rally.

  /** Ways to take part in a group that is forming. */
  function joining(rally: RallyView): string {
    const leads = rally.leader === shell.m.id;
    const launch =
      rally.phase === 'forming' && leads
        ? shell.control('launchRally', t('Partir maintenant', 'Launch now'), false, rally.id)
        : '';
    const member = rally.members.some(({ id }) => id === shell.m.id);
    const another = shell.m.available >= SORTIE && shell.teams().length > 0;
    if (!shell.screens.bases.canJoin(rally) || (member && !another)) return launch;
    const label = member ? t('Ajouter une armée', 'Add an army') : t(...missionNames.joinRally);
    return launch + shell.control('joinRally', label, false, rally.id, leads ? 'vr-wide' : 'vr-go vr-wide');
  }

  function memberRow({ id, army, count }: RallyView['members'][number]): string {
    const recall = id === shell.m.id ? recallButton(shell.operation(army)) : '';
    return shell.row(`${nameOf(id)} · ${shell.armyName(army, id)}`, shell.numeric('troops', count) + recall);
  }

  function invitations(rally: RallyView): string {
    const allies = shell.screens.bases.canJoin(rally) ? shell.screens.bases.botAllies() : [];
    if (!allies.length) return '';
    return `<h3>${t('Inviter les commandants IA', 'Invite AI commanders')}</h3>${allies
      .map((ally) => supportOrder(ally, rally))
      .join('')}`;
  }

  function rallyCard(rally: RallyView): string {
    const { id, tile, phase, start, end, group, combat } = rally;
    const target = shell.screens.bases.baseAt(tile);
    const danger = shell.screens.bases.friendly(target);
    const own = tile === shell.m.home;
    const phases = {
      forming: t('Départ', 'Departure'),
      march: t('Arrivée', 'Arrival'),
      siege: t('Résultat', 'Outcome'),
    };
    const status = danger
      ? t('Base menacée', 'Base under threat')
      : group
        ? t('Attaque de groupe', 'Group attack')
        : t('Siège', 'Siege');
    const watch = combat
      ? t('▶ Voir le combat en direct', '▶ Watch live battle')
      : t('▶ Suivre les armées', '▶ Follow armies');
    const reinforce = danger && shell.m.reinforceTargets.includes(tile);
    return `<section class="vr-panel vr-rally${danger ? ' threat' : ''}">
      ${shell.row(
        shell.title(status, `${nameOf(rally.leader)} → ${esc(target?.name)}`),
        shell.button('stronghold', shell.coords(tile), '', false, tile),
      )}
      ${own && target ? emergency(rally, target) : ''}
      ${shell.row(
        `${phases[phase]} · <span class="vr-gold">${shell.countdown(rally)}</span>`,
        `+${n(groupBonus(rally))} % · ${t('groupe', 'group')}`,
      )}
      <div class="time">${shell.meter((shell.v.time - start) / Math.max(0.01, end - start))}</div>
      ${joining(rally)}
      ${own ? '' : powers(rally, target)}
      ${rally.members.map(memberRow).join('')}
      ${phase === 'forming' || own ? '' : shell.button('watchSiege', watch, 'vr-blue vr-wide', false, id)}
      ${invitations(rally)}
      ${reinforce ? shell.control('reinforce', t(...missionNames.reinforce), false, tile) : ''}
    </section>`;
  }

  // The deployment dialog.

  function explanation(rally: RallyView | undefined): string {
    switch (state.mission) {
      case 'rally':
        return t(
          'Tous tes alliés recevront une invitation. Départ automatique dans 45 s, même si tu es seul. Tu peux avancer le départ.',
          'All allies will get an invitation. You leave in 45 s even if alone. You can launch early.',
        );
      case 'joinRally':
        return shell.screens.bases.canJoin(rally)
          ? `${t('Départ dans ', 'Leaving in ')}${shell.countdown(rally!)}`
          : t('Le rassemblement est terminé.', 'This rally has closed.');
      case 'reinforce':
        return t(
          'Tes héros et tes troupes défendront cette base jusqu’au rappel. Retrouve-les dans tes opérations.',
          'Your heroes and troops will defend this base until recalled. Find them in Operations.',
        );
      default:
        return t(
          'Tes héros combattent automatiquement. Les renforts qui arrivent pendant le siège rejoignent la défense.',
          'Heroes fight automatically. Reinforcements arriving during the siege join the defense.',
        );
    }
  }

  const deploymentInfo: RalliesScreen['deploymentInfo'] = (target, army, rally) => {
    const { mission, amount } = state;
    const grouped = mission === 'rally' || mission === 'joinRally';
    const force = Math.round((army.siegePower * amount) / Math.max(1, shell.m.available));
    return [
      shell.row(t('Puissance estimée de ton armée', 'Estimated army power'), `<b>${n(force)}</b>`),
      mission === 'joinRally' && rally
        ? shell.row(t('Groupe déjà réuni', 'Current rally power'), `<b>${n(rally.power)}</b>`)
        : '',
      shell.row(t('Défense actuelle', 'Current defense'), `<b>${n(target?.defense)}</b>`),
      `<p>${explanation(rally)}</p>`,
      grouped
        ? `<p>${t(
            'Chaque commandant supplémentaire ajoute 10 % au groupe, jusqu’à 30 %.',
            'Each additional commander adds 10% group power, up to 30%.',
          )}</p>`
        : '',
      mission === 'reinforce'
        ? ''
        : `<p>${t(
            'À l’arrivée, suis le combat et déclenche un pouvoir. Garde plus de résistance que le défenseur pour gagner.',
            'Watch the battle on arrival and trigger a power. Finish with more strength than the defender to win.',
          )}</p>`,
    ].join('');
  };

  return { rallyCard, emergency, supportOrder, requestPanel, deploymentInfo, recallButton };
}

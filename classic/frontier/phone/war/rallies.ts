/*
 * Turns rallies, computer allies and headquarters missions into HTML strings for the war dialogs.
 * The functions read the phone's private view, its public snapshot and the current choice, and
 * they change none of them; buttons carry an action name and an id that the tap handlers resolve
 * later. The rally card is the centre: it puts together the emergency block for the own base, the
 * ways to join, the member rows with their recall buttons, and the invitations. The support row is
 * shared by the request panel and by those invitations, and a rally argument decides which of the
 * two it serves.
 */
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { REQUESTED_GUARD } from '../../battles/march/tables.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import { FORMING, MOST_HELPERS, SHARED_BONUS } from '../../battles/rally/tables.ts';
import type { ArmySummary, PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import * as freight from '../../events/freight/panel.ts';
import { percent } from '../../ground/gains.ts';
import { armyName, busy, operation, orderLabel, orderTime, teams } from '../kit/armies.ts';
import { alliance, baseAt, botAllies, canJoin, coords, friendly, isGuard, player } from '../kit/board.ts';
import { art, unspoken } from '../kit/heroes.ts';
import { countdown } from '../kit/jobs.ts';
import { button, go, meter, panel, row, tiny, title } from '../kit/markup.ts';
import { control, unavailable } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { numeric } from '../kit/stocks.ts';
import { missionNames } from '../kit/tables.ts';
import { clock, esc, n, t } from '../kit/text.ts';

/**
 * Held in percent because both the sum on the card and the explanation in the deployment dialog
 * print it that way.
 */
const GROUP_BONUS = percent(SHARED_BONUS);
/** Operations that cannot be called back. */
const BOUND = new Set(['assault', 'cityFight', 'return']);

/**
 * The name comes back escaped, so callers put it into markup as it is; escaping it again would
 * show the entities.
 */
const nameOf = (phone: Phone, id: string) => esc(player(phone, id)?.name);

/** The bonus of a group, in percent. Only commanders count, however many armies they send. */
function groupBonus(phone: Phone, { members, alliance: side }: RallyView): number {
  // The set folds several armies of one commander into one id, and the subtraction takes out the
  // one who needs no help. An empty member list gives -1, which the next line turns into no bonus.
  const helpers = new Set(members.map(({ id }) => id)).size - 1;
  if (helpers < 1) return 0;
  // The cap applies to helpers alone; cohesion is added on top of it, and only once there is a
  // helper. With two helpers, a cap of at least two and a cohesion bonus of 4, the result is twice
  // GROUP_BONUS plus 4.
  return GROUP_BONUS * Math.min(MOST_HELPERS, helpers) + (alliance(phone, side)?.cohesion?.bonus ?? 0);
}

/**
 * A rally without an impact time is measured by its end. With impact 60 and time 20 this gives 40
 * seconds, and a moment already past gives 0 rather than a negative clock.
 */
const impactIn = (phone: Phone, rally: RallyView) => Math.max(0, (rally.impact ?? rally.end) - phone.v.time);

const powers = (rally: RallyView, defender: PublicCommander | undefined) =>
  row(t('Attaque / défense', 'Attack / defense'), `<b>⚡ ${n(rally.power)} / ${n(defender?.defense)}</b>`);

/**
 * Returns an empty string where nothing can be recalled, so callers can append the result
 * unconditionally. Operations without a kind drop out first, since the later checks read it.
 * Freight and intercept orders have their own controls and are handed over before the BOUND test.
 * The button carries the army number, not the rally id, even when the recall ends the whole group.
 */
export const recallButton = (phone: Phone, order: Operation | undefined): string => {
  if (!order || !('kind' in order)) return '';
  if (order.kind === 'freight' || order.kind === 'intercept') return freight.order(phone, order);
  if (BOUND.has(order.kind)) return '';
  const label = endsGroup(phone, order) ? t('Annuler le groupe', 'Cancel rally') : t('Rappeler', 'Recall');
  return control(phone, 'recall', label, { id: order.army, look: 'vr-danger', about: armyName(phone, order.army) });
};

/** The leader's only army goes, and the group with it. */
function endsGroup(phone: Phone, { kind, rallyId }: PublicMarch): boolean {
  // For other kinds of march the rally stays undefined. The leader comparison then fails and stops
  // the expression before members is read.
  const rally = kind === 'rally' ? phone.v.rallies.find(({ id }) => id === rallyId) : undefined;
  // A leader with two armies in the group can withdraw one and keep the rally; with one entry
  // left, the recall counts as cancelling.
  return rally?.leader === phone.m.id && rally.members.filter(({ id }) => id === phone.m.id).length === 1;
}

// Computer allies.

const guarding = (phone: Phone, ally: PublicCommander) =>
  phone.v.marches.find((march) => march.id === ally.id && march.tile === phone.m.home && isGuard(march));

/** A row that calls a computer ally to guard the headquarters, or to join the rally. */
export const supportOrder = (
  phone: Phone,
  ally: PublicCommander,
  rally: RallyView | null = null,
  compact = false,
): string => {
  // Guard duty matters only for a call to the headquarters. With a rally given it is not looked
  // up, so the row then speaks about the rally alone.
  const guard = rally ? undefined : guarding(phone, ally);
  const joined = !!rally?.members.some(({ id }) => id === ally.id);
  const ready = rally ? ally.canRally : ally.canGuard;
  // A missing time becomes 0, which makes the wait below negative and leads to the busy text
  // instead of a countdown.
  const readyAt = (rally ? ally.rallyReady : ally.guardReady) ?? 0;

  // The first matching state wins: membership, then a guard on its way or in place, then
  // readiness, then the wait. With readyAt 30 seconds after the snapshot time the row shows 0:30;
  // once that time has passed and the ally is still not ready, it says the army is busy.
  function status(): string {
    if (joined) return t('Dans le groupe', 'In rally');
    if (guard) return `${orderLabel(guard)} · ${orderTime(phone, guard)}`;
    if (ready) return `${n(ally.available)} ${t('soldats disponibles', 'troops available')}`;
    const wait = readyAt - phone.v.time;
    return wait > 0 ? `${t('Disponible dans ', 'Ready in ')}${clock(wait)}` : t('Armée occupée', 'Army busy');
  }

  // Follows the same order as status, so that text and button describe the same state. A joined
  // ally gets no button, and a guard can only be sent home.
  function order(): string {
    if (joined) return '';
    const about = esc(ally.name);
    if (guard) return control(phone, 'dismissGuard', t('Renvoyer', 'Send home'), { id: ally.id, look: '', about });
    // An invitation needs two ids: the ally goes in the button's id, the rally in data-rally, from
    // which the tap handler reads it back.
    const [action, label, attributes] = rally
      ? ['inviteRally', t('Inviter', 'Invite'), `data-rally="${esc(rally.id)}"`]
      : ['requestGuard', t('Appeler', 'Request'), ''];
    // Built with the plain button because two conditions disable it: the ally's own readiness and
    // whatever makes orders unavailable on this phone.
    const disabled = !ready || unavailable(phone);
    return button(action, label, { id: ally.id, look: ready ? 'vr-blue' : '', disabled, about, attributes });
  }

  // The compact form leaves out face and name and labels the row as headquarters guards instead.
  // The name still reaches the button through its about text.
  if (compact) return row(`<small>${t('Renforts au QG', 'HQ guards')}<br>${status()}</small>`, order());
  // An ally with an empty squad is shown with the face of nova.
  const face = unspoken(art(ally.squad[0] ?? 'nova', 'vr-face'));
  return `<div class="vr-row vr-contact">${face}<div class="vr-flex"><b>${esc(ally.name)}</b><small>${status()}</small></div>${order()}</div>`;
};

/**
 * Returns an empty string without computer allies, so no empty panel appears. REQUESTED_GUARD is
 * divided by 60 because the text speaks of minutes.
 */
export function requestPanel(phone: Phone): string {
  const allies = botAllies(phone);
  if (!allies.length) return '';
  return panel(`
    ${title(t('Soutien allié', 'Allied support'), t('Demander des renforts', 'Request reinforcements'))}
    <p>${t(
      `Appelle une garnison à ton QG pour ${REQUESTED_GUARD / 60} minutes. Elle reste sous les ordres de son commandant.`,
      `Call a garrison to your HQ for ${REQUESTED_GUARD / 60} minutes. Its commander keeps control.`,
    )}</p>
    ${allies.map((ally) => supportOrder(phone, ally)).join('')}
  `);
}

// The own headquarters under attack.

/** The ally with the most soldiers who could come now. */
function nearestHelp(phone: Phone): PublicCommander | undefined {
  let best: PublicCommander | undefined;
  for (const ally of botAllies(phone)) {
    // An ally already guarding is passed over, since a second call would bring nobody new.
    if (!ally.canGuard || guarding(phone, ally)) continue;
    // The strict comparison keeps the earlier ally when two have the same number of soldiers.
    if (!best || ally.available! > best.available!) best = ally;
  }
  return best;
}

/**
 * Running training comes first and shows its countdown. Without a training cost there is nothing
 * to offer, so the label just names the troops; otherwise it gives the number of soldiers and the
 * time for the next batch.
 */
function trainingLabel(phone: Phone): string {
  const { training, trainCost } = phone.m;
  if (training) return `${t('Formation', 'Training')} · ${countdown(phone, training)}`;
  if (!trainCost) return t('Mes troupes', 'My troops');
  return `${t('Former', 'Train')} +${n(trainCost.count)} · ${clock(trainCost.seconds)}`;
}

function preparation(phone: Phone, rally: RallyView): string {
  const impact = `${t('Impact prévu dans ', 'Expected impact in ')}<span class="vr-gold">${clock(impactIn(phone, rally))}</span>`;
  // Built in any phase but shown only during the march.
  const watch = button('watchSiege', t('Suivre les armées', 'Track armies'), { id: rally.id, look: 'vr-wide' });
  return `
    <p><b>${impact}</b></p>
    ${go('gsHome', t('Préparer la garnison', 'Prepare garrison'))}
    ${rally.phase === 'march' ? watch : ''}
  `;
}

/**
 * Has two faces, switched by whether combat has begun. Before it, the block shows the impact time,
 * the preparations and the reserves; during it, the button into the live fight takes their place.
 * The call for guards stays in both, but gives up its leading look to the live button.
 */
function emergency(phone: Phone, rally: RallyView, home: PublicCommander): string {
  const live = !!rally.combat;
  const help = nearestHelp(phone);
  const defend = `▶ ${t('Défendre en direct', 'Defend live')} · ${countdown(phone, rally)}`;
  // A function, so that help is read only after the template has made sure there is one; without
  // it the assertions would fail on undefined.
  const guards = () =>
    control(phone, 'quickGuard', `${t('Renforts de ', 'Call guards from ')}${esc(help!.name)}`, {
      id: help!.id,
      look: live ? 'vr-blue vr-wide' : 'vr-go vr-wide',
    });
  return `<div class="vr-stack vr-emergency">
    ${powers(rally, home)}
    ${live ? button('watchSiege', defend, { id: rally.id, look: 'vr-go vr-wide' }) : preparation(phone, rally)}
    ${help ? guards() : ''}
    ${live ? '' : reserves(phone)}
  </div>`;
}

/** What else can be done before the attackers arrive. */
const reserves = (phone: Phone): string =>
  tiny(
    t(
      'Les soldats présents au QG défendent automatiquement. Choisis tes héros et ta posture avant le combat.',
      'Troops at HQ defend automatically. Choose heroes and a stance before combat.',
    ),
  ) +
  go('army', trainingLabel(phone)) +
  (busy(phone) ? go('operations', t('Mes armées', 'My armies')) : '');

// One rally.

/** Ways to take part in a group that is forming. */
function joining(phone: Phone, rally: RallyView): string {
  // The launch button depends on leading a forming rally, the join button on canJoin, so a leader
  // may see both, one, or neither.
  const leads = rally.leader === phone.m.id;
  const launch =
    rally.phase === 'forming' && leads
      ? control(phone, 'launchRally', t('Partir maintenant', 'Launch now'), { id: rally.id })
      : '';
  const member = rally.members.some(({ id }) => id === phone.m.id);
  // A further army needs enough soldiers at home and a team that is free.
  const another = phone.m.available >= MIN_TROOPS && teams(phone).length > 0;
  // A member who cannot send another army keeps only the launch button, if he has one.
  if (!canJoin(phone, rally) || (member && !another)) return launch;
  const label = member ? t('Ajouter une armée', 'Add an army') : t(...missionNames.joinRally);
  return launch + control(phone, 'joinRally', label, { id: rally.id, look: leads ? 'vr-wide' : 'vr-go vr-wide' });
}

function memberRow(phone: Phone, { id, army, count }: RallyView['members'][number]): string {
  // Only the player's own armies can be recalled. If no operation is found for the army,
  // recallButton returns an empty string and the row shows just the count.
  const recall = id === phone.m.id ? recallButton(phone, operation(phone, army)) : '';
  return row(`${nameOf(phone, id)} · ${armyName(phone, army, id)}`, numeric('troops', count) + recall);
}

function invitations(phone: Phone, rally: RallyView): string {
  // Once the rally can no longer be joined the list is empty, and the heading goes with it.
  const allies = canJoin(phone, rally) ? botAllies(phone) : [];
  if (!allies.length) return '';
  return `<h3>${t('Inviter les commandants IA', 'Invite AI commanders')}</h3>${allies.map((ally) => supportOrder(phone, ally, rally)).join('')}`;
}

/**
 * The target may be undefined when no base stands on the tile, so its name is read optionally and
 * the emergency block needs both own and target. The meter shows the share of time between start
 * and end: from 0 to 45 at time 9 it is a fifth full. The lower limit of 0.01 keeps a rally with
 * equal start and end from dividing by zero.
 */
export function rallyCard(phone: Phone, rally: RallyView): string {
  const { id, tile, phase, start, end, group, combat } = rally;
  const target = baseAt(phone, tile);
  // True for any friendly base, while own is true for the player's headquarters alone. A
  // threatened ally thus gets the warning and perhaps a reinforce button, but not the emergency
  // block.
  const danger = friendly(phone, target);
  const own = tile === phone.m.home;
  const phases = {
    forming: t('Départ', 'Departure'),
    march: t('Arrivée', 'Arrival'),
    siege: t('Résultat', 'Outcome'),
  };
  // The threat outranks the kind of attack: a group marching on a friendly base is announced as a
  // threat, not as a group attack.
  const status = danger
    ? t('Base menacée', 'Base under threat')
    : group
      ? t('Attaque de groupe', 'Group attack')
      : t('Siège', 'Siege');
  const watch = combat
    ? t('▶ Voir le combat en direct', '▶ Watch live battle')
    : t('▶ Suivre les armées', '▶ Follow armies');
  const reinforce = danger && phone.m.reinforceTargets.includes(tile);
  return `<section class="vr-panel wa-rally${danger ? ' threat' : ''}">
    ${row(
      title(status, `${nameOf(phone, rally.leader)} → ${esc(target?.name)}`),
      button('stronghold', coords(phone, tile), { id: tile }),
    )}
    ${own && target ? emergency(phone, rally, target) : ''}
    ${row(
      `${phases[phase]} · <span class="vr-gold">${countdown(phone, rally)}</span>`,
      `+${n(groupBonus(phone, rally))} % · ${t('groupe', 'group')}`,
    )}
    <div class="time">${meter((phone.v.time - start) / Math.max(0.01, end - start))}</div>
    ${joining(phone, rally)}
    ${own ? '' : powers(rally, target)}
    ${rally.members.map((entry) => memberRow(phone, entry)).join('')}
    ${phase === 'forming' || own ? '' : button('watchSiege', watch, { id, look: 'vr-blue vr-wide' })}
    ${invitations(phone, rally)}
    ${reinforce ? control(phone, 'reinforce', t(...missionNames.reinforce), { id: tile, about: esc(target?.name) }) : ''}
  </section>`;
}

// The deployment dialog.

function explanation(phone: Phone, rally: RallyView | undefined): string {
  // Siege has no case of its own and takes the default text. In the joinRally case, the assertion
  // on rally relies on canJoin refusing an undefined one.
  const { mission } = phone.chosen.war;
  switch (mission) {
    case 'rally':
      return t(
        `Tous tes alliés recevront une invitation. Départ automatique dans ${FORMING} s, même si tu es seul. Tu peux avancer le départ.`,
        `All allies will get an invitation. You leave in ${FORMING} s even if alone. You can launch early.`,
      );
    case 'joinRally':
      return canJoin(phone, rally)
        ? `${t('Départ dans ', 'Leaving in ')}${countdown(phone, rally!)}`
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

/** What a headquarters mission means, for the deployment dialog. */
export const deploymentInfo = (
  phone: Phone,
  target: PublicCommander | undefined,
  army: ArmySummary,
  rally: RallyView | undefined,
): [figures: string, words: string] => {
  const { mission, amount } = phone.chosen.war;
  const grouped = mission === 'rally' || mission === 'joinRally';
  // Scales the army's power by the share of available soldiers chosen: power 300 with 15 of 60
  // soldiers gives 75. The lower limit of 1 avoids dividing by zero when nobody is available.
  const force = Math.round((army.siegePower * amount) / Math.max(1, phone.m.available));
  const figures = [
    row(t('Puissance estimée de ton armée', 'Estimated army power'), `<b>${n(force)}</b>`),
    mission === 'joinRally' && rally
      ? row(t('Groupe déjà réuni', 'Current rally power'), `<b>${n(rally.power)}</b>`)
      : '',
    row(t('Défense actuelle', 'Current defense'), `<b>${n(target?.defense)}</b>`),
  ];
  // The group rule appears for starting and for joining a rally, the battle hint for everything
  // except reinforcing.
  const words = [
    `<p>${explanation(phone, rally)}</p>`,
    grouped
      ? `<p>${t(
          `Chaque commandant supplémentaire ajoute ${GROUP_BONUS} % au groupe, jusqu’à ${GROUP_BONUS * MOST_HELPERS} %.`,
          `Each additional commander adds ${GROUP_BONUS}% group power, up to ${GROUP_BONUS * MOST_HELPERS}%.`,
        )}</p>`
      : '',
    mission === 'reinforce'
      ? ''
      : `<p>${t(
          'À l’arrivée, suis le combat et déclenche un pouvoir. Garde plus de résistance que le défenseur pour gagner.',
          'Watch the battle on arrival and trigger a power. Finish with more strength than the defender to win.',
        )}</p>`,
  ];
  return [figures.join(''), words.join('')];
};

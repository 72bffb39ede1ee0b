/*
 * Builds the markup of the mailbox dialog as one string. Small section functions each take the
 * phone and return either finished markup or an empty string, so the template at the end can join
 * them without checks. The counters in `phone.counts` decide much of what appears: a key above
 * zero earns a card under the available actions, and a few keys at zero become plain links at the
 * bottom instead. Several sections shrink or vanish when `phone.embedded` is set. Nothing here
 * changes the phone; taps are only named as actions in the markup.
 */
import { progress } from '../../events/spire/panel.ts';
import * as jointFront from '../../alliance/joint-front/screens.ts';
import { baseAt, botAllies, coords, player } from '../kit/board.ts';
import { icon } from '../kit/icons.ts';
import { batchName, countdown } from '../kit/jobs.ts';
import { button, countBadge, go, launch, panel, shortcuts } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { tabs } from '../kit/tables.ts';
import { clock, esc, n, t } from '../kit/text.ts';
import { type ActivityKey, newAway } from './activity.ts';
import { pendingOrders, pendingVotes } from './alerts.ts';

/** A destination with something to do. */
interface Ready {
  /**
   * Indexes `phone.counts`, and doubles as the button's action when `action` is left out.
   */
  key: ActivityKey;
  icon: string;
  /**
   * Goes into the card as markup, unescaped.
   */
  name: string;
  /** The button's action where it is not the key. */
  action?: string;
  id?: string;
  /** The badge shows no number. */
  plain?: boolean;
}

/**
 * The empty fallback matters to `quiet`, which drops a link that has no heading.
 */
const heading = (phone: Phone, dialog: string) => phone.headings[dialog] ?? '';

/**
 * `name` is inserted as markup, which lets `messages` append a `<small>` note to it. Text from
 * other players would have to be escaped by the caller first.
 */
const card = (action: string, symbol: string, name: string, count = 0, id = '') =>
  button(action, `${icon(symbol)}<span>${name}</span>${countBadge(count)}`, { id, look: 'nw-task' });

// What cannot wait long.

function runs(phone: Phone): string {
  // `trail` may be missing, while `spire` must be there: its `run` is read without a guard.
  const { trail, spire } = phone.m;
  const run = trail?.run;
  // Built even when no run exists, hence the optional reads. The number is the leg under way, so
  // `legs` at 2 shows "Leg 3".
  const leg = `${t('Étape ', 'Leg ')}${n((run?.legs ?? 0) + 1)} · ${n(run?.cargo)} ${t('coffres', 'crates')}`;
  return [
    run ? launch('trHome', 'truck', t('Reprendre la Percée', 'Resume breakthrough'), leg) : '',
    spire.run ? launch('spHome', 'rook', t('Reprendre l’ascension', 'Resume climb'), progress(phone)) : '',
  ].join('');
}

/**
 * Expects the caller to have checked `counts.ftHome`; without a fight it announces an interception
 * whatever the state.
 */
function freight(phone: Phone): string {
  const name = phone.m.freight?.fight
    ? t('Jouer le duel de transport', 'Play freight duel')
    : t('Interception en route', 'Incoming interception');
  return launch('ftQuick', 'world', name, t('Transports', 'Freight'));
}

function match(phone: Phone): string {
  const { live } = phone.m.arena;
  return live ? launch('lgWatch', 'rank', t('Voir mon duel', 'Watch my match'), t('En direct', 'Live'), live.id) : '';
}

function challenge(phone: Phone): string {
  const { invite } = phone.m.arena;
  // An invite can go either way: addressed to this player it asks for an answer, otherwise it is
  // shown as sent. Both lead to the same page.
  if (!invite) return '';
  const name =
    invite.to === phone.m.id ? t('Répondre au défi', 'Answer challenge') : t('Défi envoyé', 'Challenge sent');
  return launch('lgHome', 'league', name, countdown(phone, invite));
}

function battles(phone: Phone): string {
  const votes = pendingVotes(phone).map((vote) =>
    launch(
      'cwOpen',
      'tarrowen',
      `${t('Vote de bataille', 'Battle vote')} · ${coords(phone, vote.tile)}`,
      countdown(phone, vote),
      vote.tile,
    ),
  );
  // Both names are chosen by players, so they are escaped before they enter the markup. The
  // optional reads cover a leader or base that the lookup does not find.
  const rallies = pendingOrders(phone).map((rally) => {
    const name = `${esc(player(phone, rally.leader)?.name)} → ${esc(baseAt(phone, rally.tile)?.name)}`;
    return launch('stronghold', 'alliance', name, countdown(phone, rally), rally.tile);
  });
  return [...votes, ...rallies].join('');
}

/**
 * The array order is the order on screen. Embedded, the live match, the challenge, the votes and
 * the rallies are left out, while runs, chests and freight stay.
 */
function urgent(phone: Phone): string {
  const counts = phone.counts;
  const chests = n(counts.pzVisits);
  return [
    counts.jointOffer ? jointFront.link(phone) : '',
    phone.embedded ? '' : match(phone),
    runs(phone),
    counts.pzVisits ? launch('pzVisits', 'crate', t('Ouvrir les coffres alliés', 'Open allied chests'), chests) : '',
    counts.ftHome ? freight(phone) : '',
    phone.embedded ? '' : challenge(phone) + battles(phone),
  ].join('');
}

function workshop(phone: Phone): string {
  const { queue } = phone.m.factory;
  // Only the first batch gets a name and a countdown. The length counts that batch too, so one
  // running and two behind it read "× 3"; an empty queue gives no button.
  const [batch] = queue;
  if (!batch) return '';
  const info = `${countdown(phone, batch)} · ${t('Lots', 'Batches')} × ${queue.length}`;
  return launch('fxHome', 'alloy', batchName(batch), info);
}

function messages(phone: Phone): string {
  const counts = phone.counts;
  const news = newAway(phone) ? ` <small>· ${t('Bilan du retour', 'While away')}</small>` : '';
  // Three cases: embedded, the chat card carries no count; with an alliance it carries the unread
  // count; without one, the card leads to the alliance page instead.
  const room = phone.embedded
    ? card('twRoom', 'chat', t('Discussion', 'Chat'))
    : phone.m.alliance
      ? card('twRoom', 'chat', t('Salon privé', 'Private chat'), counts.twRoom)
      : card('gdVisit', 'alliance', t('Alliance', 'Alliance'), 0, 'alliance');
  return panel(`
    <h3>${t('Messages', 'Messages')}</h3>
    <div class="nw-tasks">${card('reports', 'mail', t('Rapports', 'Reports') + news, counts.reports)}${room}</div>
  `);
}

/**
 * A function rather than a constant, because the names depend on the language, the headings and
 * the factory's clock at the time of the call. The order here is the order of the cards.
 */
const readyCards = (phone: Phone): Ready[] => [
  {
    key: 'fxStock',
    icon: 'time',
    name: `${t('Accélérer', 'Speed up')} · ${clock(phone.m.factory.seconds)}`,
  },
  { key: 'pgClinic', icon: 'heal', name: t('Soins', 'Treatment') },
  { key: 'twCommand', icon: 'council', name: heading(phone, 'twCommand') },
  { key: 'twDiplomacy', icon: 'embassy', name: t('Offres reçues', 'New offers') },
  { key: 'pgAid', icon: 'aid', name: t('Entraide', 'Help allies') },
  { key: 'heroes', icon: 'heroes', name: t('Héros gratuits', 'Free heroes'), action: 'earnedList' },
  { key: 'jrBook', icon: 'books', name: heading(phone, 'jrBook'), plain: true },
  { key: 'rvTown', icon: 'resident', name: t('À accueillir', 'New residents') },
  { key: 'dailies', icon: 'gift', name: t('Cadeaux', 'Gifts') },
  { key: 'msBook', icon: 'journal', name: heading(phone, 'msBook') },
  { key: 'msSeason', icon: 'pass', name: heading(phone, 'msSeason') },
  {
    key: 'season',
    icon: 'season',
    name: t('Missions de saison', 'Season missions'),
    action: 'gdVisit',
    id: 'season',
  },
  { key: 'buildings', icon: 'buildings', name: t('Chantiers libres', 'Free builders'), action: 'readyWorks' },
];

function actions(phone: Phone): string {
  const counts = phone.counts;
  // The key picks the count, but `action` may send the tap elsewhere: `season` at 2 gives a
  // `gdVisit` button with the id `season` and a badge of 2. A `plain` card passes 0 in place of
  // its count. Inside the callback `icon` is the entry's string and hides the imported function.
  const cards = readyCards(phone)
    .filter(({ key }) => counts[key] > 0)
    .map(({ key, icon, name, action = key, id, plain }) => card(action, icon, name, plain ? 0 : counts[key], id));
  const none = t(
    'Tout est à jour. Les nouvelles actions apparaîtront ici.',
    'All caught up. New actions will appear here.',
  );
  return panel(`
    <h3>${t('Actions disponibles', 'Available actions')}</h3>
    ${cards.length ? `<div class="nw-tasks">${cards.join('')}</div>` : `<p>${none}</p>`}
  `);
}

/** Destinations where nothing waits are still a tap away. */
function quiet(phone: Phone): string {
  const counts = phone.counts;
  // The counterpart of `actions`: a key is linked here only while its count is zero, so a
  // destination does not appear in both places.
  const links = (['msBook', 'dailies', 'msSeason'] as const)
    .filter((key) => !counts[key] && heading(phone, key))
    .map((key) => go(key, heading(phone, key)));
  // Season is handled apart because its link needs another action and an id, and takes its name
  // from the tabs rather than the headings.
  if (!counts.season) links.push(go('gdVisit', t(...tabs.season), 'season'));
  return links.length ? shortcuts(links.join('')) : '';
}

/**
 * Offered only when a computer ally exists to answer, and not when embedded. The id is the
 * player's own home tile.
 */
function support(phone: Phone): string {
  if (phone.embedded || !botAllies(phone).length) return '';
  const name = t('Demander des renforts', 'Request reinforcements');
  return launch('stronghold', 'alliance', name, t('Défense de mon QG', 'Defend my HQ'), phone.m.home);
}

export const mailbox = (phone: Phone): string => `
  <div class="gd-links">
    ${go('gdDirectory', t('★ Mes favoris', '★ Favorites'))}
    ${go('firstSteps', t('Premiers pas', 'Getting started'))}
  </div>
  ${urgent(phone)}
  ${workshop(phone)}
  ${messages(phone)}
  ${actions(phone)}
  ${support(phone)}
  ${launch('archive', 'film', t('Combats à revoir', 'Battle replays'))}
  ${quiet(phone)}
`;

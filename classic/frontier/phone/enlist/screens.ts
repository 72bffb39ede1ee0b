import { tileOf } from '../../ground/lookups.ts';
import * as closing from '../../alliance/closing.ts';
import type { AIInvitation, EnlistLock, EnlistView } from '../../engine/enlist/rules.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import { style } from '../../numbers/rivals/pacing.ts';
import { coords } from '../kit/board.ts';
import { art, unspoken } from '../kit/heroes.ts';
import { button, go, panel, tiny } from '../kit/markup.ts';
import { openDialog, scrollTop } from '../kit/navigation.ts';
import { arm, armed, control } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { clock, esc, label, n, t } from '../kit/text.ts';
import { supportOrder } from '../war/rallies.ts';
import { heading, type Sort } from './panel.ts';

type Entry = EnlistView['list'][number];

/** A card's buttons name the settler and the invitation or recruitment that they were drawn for. */
const separator = '|';
const alliance = (phone: Phone) => phone.v.alliances.find(({ id }) => id === phone.m.alliance);
const settler = (phone: Phone, id: string) => phone.v.players.find((player) => player.id === id);

const offerOf = (phone: Phone, { id }: Entry) => phone.m.enlist.offers.find((offer) => offer.id === id);
const keyOf = (phone: Phone, entry: Entry) => entry.id + separator + (offerOf(phone, entry)?.serial ?? entry.serial);
const recruits = (phone: Phone) => phone.m.enlist.list.filter(({ serial }) => serial);
const waiting = (phone: Phone) => phone.m.enlist.list.filter((entry) => offerOf(phone, entry));
const full = (phone: Phone) => recruits(phone).length + waiting(phone).length >= phone.m.enlist.limit;

/** Sectors between both headquarters, along the grid. */
function distance(phone: Phone, id: string): number {
  const home = tileOf(phone.v, phone.m.home);
  const base = tileOf(phone.v, settler(phone, id)?.home ?? phone.m.home);
  return Math.abs(home.x - base.x) + Math.abs(home.y - base.y);
}

/** Whoever answers later is the better player. */
function independents(phone: Phone): Entry[] {
  const { selected, sort } = phone.chosen.enlist;
  const chosen = ({ id }: Entry) => Number(id === selected);
  return phone.m.enlist.list
    .filter((entry) => !entry.serial && !offerOf(phone, entry))
    .sort(
      (a, b) =>
        chosen(b) - chosen(a) ||
        (sort === 'skill' ? b.delay - a.delay : 0) ||
        distance(phone, a.id) - distance(phone, b.id) ||
        a.delay - b.delay,
    );
}

// Cards.

const reasons = (): Record<EnlistLock, string> => ({
  '': '',
  war: t('Attends la fin de la guerre.', 'Wait for the war to end.'),
  treaty: t('Un accord empêche ce changement de camp.', 'An agreement prevents this change of side.'),
  busy: t('En opération.', 'On duty.'),
});

function face(phone: Phone, player: PublicCommander, recruited: boolean): string {
  const { squad, name, hq, score, available } = player;
  const away = `${n(distance(phone, player.id))} ${t('cases du QG', 'tiles from HQ')}`;
  const troops = recruited ? '' : ` · ${n(available)} ${t('soldats libres', 'free troops')}`;
  const skill = `${label(style(player))} · ${t('QG ', 'HQ ')}${n(hq)} · ${n(score)} pts`;
  return `<div class="vr-row vr-contact">${unspoken(art(squad[0] ?? 'nova', 'vr-face'))}<div class="vr-flex">
    <b>${esc(name)}</b><small>${skill}</small><small>${away}${troops}</small>
  </div></div>`;
}

const visit = (phone: Phone, { home }: PublicCommander) =>
  button('stronghold', `${t('Voir le QG', 'View HQ')} · ${coords(phone, home)}`, { id: home, look: 'vr-wide' });

function release(phone: Phone, entry: Entry, { name }: PublicCommander): string {
  const key = keyOf(phone, entry);
  // The head of the page says it.
  if (closing.closed(phone.v)) return '';
  if (entry.lock) {
    const blocked = t('Départ temporairement bloqué.', 'Release temporarily blocked.');
    return tiny(`${reasons()[entry.lock]} ${blocked}`);
  }
  if (!armed(phone, key)) {
    return button('enRemove', t('Retirer de l’alliance', 'Remove from alliance'), {
      id: key,
      look: 'vr-wide vr-bare',
      about: esc(name),
    });
  }
  return `
    <p>${t(
      'Ce joueur redeviendra indépendant avec ses secteurs et ses points. Les renforts rentreront.',
      'They will leave with their territory and points. Guards will return home.',
    )}</p>
    <div class="vr-two">
      ${control(phone, 'enRelease', t('Confirmer le départ', 'Confirm release'), { id: key, look: 'vr-danger' })}
      ${button('enKeep', t('Annuler', 'Cancel'))}
    </div>
  `;
}

function answer(phone: Phone, { due, end }: AIInvitation): string {
  const { time } = phone.v;
  return due > time
    ? `${t('Réponse dans ', 'Reply in ')}${clock(due - time)}`
    : `${t('Attend le retour de ses troupes. Expire dans ', 'Waiting for troops to return. Expires in ')}${clock(end - time)}`;
}

function invitation(phone: Phone, { lock, delay }: Entry, key: string, player: PublicCommander): string {
  const later = lock === 'busy' ? ` ${t('Peut répondre après son retour.', 'May reply upon return.')}` : '';
  const label = `${t('Inviter', 'Invite')} · ${n(delay)} s`;
  const closed = closing.closed(phone.v) || full(phone) || lock === 'war' || lock === 'treaty';
  const order = control(phone, 'enInvite', label, {
    id: key,
    look: 'vr-blue',
    disabled: closed,
    about: esc(player.name),
  });
  return `${lock && tiny(reasons()[lock] + later)}<div class="vr-two">${order}${visit(phone, player)}</div>`;
}

function card(phone: Phone, entry: Entry): string {
  const player = settler(phone, entry.id);
  if (!player) return '';
  const { chief } = phone.m.enlist;
  const offer = offerOf(phone, entry);
  const key = keyOf(phone, entry);
  const withdraw = () =>
    control(phone, 'enCancel', t('Retirer l’invitation', 'Withdraw invitation'), {
      id: key,
      look: 'vr-wide',
      about: esc(player.name),
    });
  const body = entry.serial
    ? supportOrder(phone, player, null, true) + visit(phone, player) + (chief ? release(phone, entry, player) : '')
    : offer
      ? `<p class="vr-gold">${answer(phone, offer)}</p>${chief ? withdraw() : ''}`
      : chief
        ? invitation(phone, entry, key, player)
        : visit(phone, player);
  return panel(face(phone, player, !!entry.serial) + body);
}

// The page.

function introduction(phone: Phone): string {
  const { custom, chief } = phone.m.enlist;
  if (!custom) {
    return phone.m.alliance
      ? t(
          'Tu as rejoint une alliance dirigée par le jeu. Pour choisir tes propres recrues, fonde une alliance quand tu seras libre.',
          'You joined an AI-led alliance. To choose your own recruits, create an alliance when you are independent.',
        )
      : t(
          'Fonde une alliance, choisis son nom puis invite ici tes premiers coéquipiers.',
          'Create and name an alliance, then invite your first teammates here.',
        );
  }
  return chief
    ? t(
        'Invitation gratuite. Chaque recrue apporte ses territoires, ses points et ses renforts. Consulte tes rapports pour sa réponse.',
        'Invite players for free. Each recruit brings territory, points and support. Check reports for replies.',
      )
    : t(
        'Le chef envoie les invitations. Tous les membres peuvent demander des renforts.',
        'The leader sends invitations. All members can request guards.',
      );
}

function header(phone: Phone): string {
  const { custom, limit } = phone.m.enlist;
  const { length } = recruits(phone);
  const slots = custom ? ` · ${length}/${limit} ${t('recrues', 'recruits')}` : '';
  const side = phone.m.alliance
    ? t('Mon alliance', 'My alliance')
    : t('Aller créer mon alliance', 'Go create my alliance');
  return panel(`
    <h2>${esc(alliance(phone)?.name) || heading()}${slots}</h2>
    <p>${introduction(phone)}</p>
    ${closing.closed(phone.v) ? `<p class="vr-note">${t(...closing.reason(phone.v))}</p>` : ''}
    ${custom ? '' : button('alliance', side, { look: 'vr-blue vr-wide' })}
    ${full(phone) ? `<p class="vr-note">${t('Toutes les places sont prises ou réservées.', 'All slots are filled or reserved.')}</p>` : ''}
    ${length ? go('front', t('Organiser une attaque de groupe', 'Organize a group attack')) : ''}
  `);
}

const section = (phone: Phone, title: string, entries: Entry[]) =>
  entries.length ? `<h3>${title}</h3>${entries.map((entry) => card(phone, entry)).join('')}` : '';

function sorting(phone: Phone): string {
  const { sort } = phone.chosen.enlist;
  const choice = (id: Sort, text: string) =>
    button('enSort', text, { id, look: sort === id ? 'on' : '', pressed: sort === id });
  return `<div class="vr-tabs">
    ${choice('near', t('Plus proches', 'Nearest'))}
    ${choice('skill', t('Plus expérimentés', 'Most skilled'))}
  </div>`;
}

function page(phone: Phone): string {
  if (!phone.m.enlist) return '';
  const free = independents(phone);
  const none = t('Aucun autre joueur indépendant pour le moment.', 'No other independent players right now.');
  return `
    ${header(phone)}
    ${section(phone, t('Invitations en attente', 'Pending invitations'), waiting(phone))}
    ${section(phone, t('Mes alliés IA', 'My AI allies'), recruits(phone))}
    <h3>${t('Joueurs indépendants', 'Independent players')} · ${free.length}</h3>
    ${free.length > 1 ? sorting(phone) : ''}
    ${free.map((entry) => card(phone, entry)).join('') || panel(`<p>${none}</p>`)}
  `;
}

/** Sends an order for the card that was tapped. */
function order(phone: Phone, type: 'inviteAI' | 'cancelAI' | 'releaseAI', key: string): void {
  const cut = key.lastIndexOf(separator);
  phone.send({ type, side: phone.m.alliance!, id: key.slice(0, cut), serial: Number(key.slice(cut + 1)) });
  scrollTop(phone);
}

export const taps: Screens['taps'] = {
  enSort(phone, id) {
    phone.chosen.enlist.sort = id === 'skill' ? 'skill' : 'near';
    phone.chosen.enlist.selected = '';
  },
  enTarget(phone, id) {
    phone.chosen.enlist.selected = id;
    openDialog(phone, 'aiRecruit');
  },
  enRemove: arm,
  enKeep() {},
  enRelease(phone, key) {
    if (armed(phone, key)) order(phone, 'releaseAI', key);
  },
  enInvite: (phone, key) => order(phone, 'inviteAI', key),
  enCancel: (phone, key) => order(phone, 'cancelAI', key),
};

export const dialogs: Screens['dialogs'] = {
  aiRecruit: page,
};

/** A wide link to the feature. */
export function link(phone: Phone): string {
  const { custom, limit } = phone.m.enlist ?? {};
  if (!custom) return '';
  const pending = waiting(phone).length;
  const note = pending ? ` · ${pending} ${t('en attente', 'pending')}` : '';
  return go('aiRecruit', `${heading()} · ${recruits(phone).length}/${limit}${note}`);
}

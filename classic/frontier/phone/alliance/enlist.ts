/*
 * Draws the page on which an alliance invites, keeps and releases computer players, and turns taps
 * on it into orders. The seat’s `enlist` list is split in three: entries with a serial are
 * recruits, entries with an offer are waiting, the rest are independent. Each card’s buttons carry
 * a key made of id and serial, which comes back through `click` and is taken apart again in
 * `order`. Between draws the closure remembers only the sort, the settler to show first and the
 * release waiting for confirmation; `reset` clears these.
 */
import type { PanelExtension, RecruitmentContext } from '../kit/context.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import { style } from '../../numbers/rivals/pacing.ts';
import type { AIInvitation, EnlistLock, EnlistView } from '../../engine/enlist/rules.ts';

export interface EnlistPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

type Entry = EnlistView['list'][number];
type Sort = 'near' | 'skill';

/** A card's buttons name the settler and the invitation or recruitment that they were drawn for. */
const separator = '|';

/** The screen on which an alliance wins computer players. */
export function enlistPhone(ui: RecruitmentContext): EnlistPanel {
  const { t, n, esc } = ui;
  /** Key of the recruit whose release waits for a second tap. */
  let remove = '';
  /** The settler that the player came for. */
  let selected = '';
  let sort: Sort = 'near';

  const heading = () => t('Recruter des joueurs IA', 'Recruit AI players');
  const alliance = () => ui.v.alliances.find(({ id }) => id === ui.m.alliance);
  const settler = (id: string) => ui.v.players.find((player) => player.id === id);

  const offerOf = ({ id }: Entry) => ui.m.enlist.offers.find((offer) => offer.id === id);
  // The serial of an open invitation goes before the entry’s own: settler `s4` with offer 7 gives
  // `s4|7`, and a recruit with serial 3 gives `s4|3`. The key thus changes with the relation, so a
  // button drawn for an earlier one does not pass for the present one.
  const keyOf = (entry: Entry) => entry.id + separator + (offerOf(entry)?.serial ?? entry.serial);
  // A serial other than 0 marks a recruit; the other filters and the cards rely on the same test.
  const recruits = () => ui.m.enlist.list.filter(({ serial }) => serial);
  const waiting = () => ui.m.enlist.list.filter(offerOf);
  // Open invitations hold a place too: with a limit of 3, two recruits and one pending reply leave
  // no room for another invitation.
  const full = () => recruits().length + waiting().length >= ui.m.enlist.limit;

  /** Sectors between both headquarters, along the grid. */
  function distance(id: string): number {
    const home = ui.v.tiles[ui.m.home];
    // A settler missing from the snapshot is measured from the own headquarters, so his distance
    // is 0 instead of an error.
    const base = ui.v.tiles[settler(id)?.home ?? ui.m.home];
    // Steps along both axes are added: from (10, 10) to (13, 6) is 3 + 4 = 7.
    return Math.abs(home.x - base.x) + Math.abs(home.y - base.y);
  }

  /** Whoever answers later is the better player. */
  function independents(): Entry[] {
    const chosen = ({ id }: Entry) => Number(id === selected);
    // The filter makes a new array, so sorting leaves the snapshot alone. The settler that the
    // player came for stands first under either sort. Then “skill” puts the longest delay first,
    // while “near” gives 0 there and lets distance decide; between equal distances the quicker
    // reply wins. With delays 30 and 60 at distances 5 and 9, “near” starts with the first and
    // “skill” with the second.
    return ui.m.enlist.list
      .filter((entry) => !entry.serial && !offerOf(entry))
      .sort(
        (a, b) =>
          chosen(b) - chosen(a) ||
          (sort === 'skill' ? b.delay - a.delay : 0) ||
          distance(a.id) - distance(b.id) ||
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

  function face(player: PublicCommander, recruited: boolean): string {
    const { squad, name, hq, score, available } = player;
    const away = `${n(distance(player.id))} ${t('cases du QG', 'tiles from HQ')}`;
    // Free troops matter when choosing whom to invite, so a recruit’s card omits them.
    const troops = recruited ? '' : ` · ${n(available)} ${t('soldats libres', 'free troops')}`;
    const skill = `${ui.label(style(player))} · ${t('QG ', 'HQ ')}${n(hq)} · ${n(score)} pts`;
    return `<div class="vr-row vr-contact">${ui.art(squad[0] ?? 'nova', 'vr-face')}<div class="vr-flex">
      <b>${esc(name)}</b><small>${skill}</small><small>${away}${troops}</small>
    </div></div>`;
  }

  const visit = ({ home }: PublicCommander) =>
    ui.button('stronghold', `${t('Voir le QG', 'View HQ')} · ${ui.coords(home)}`, 'vr-wide', false, home);

  // Passes through three states: a lock shows its reason and no button, the first tap arms the
  // release, and the card whose key is armed shows the confirmation.
  function release(entry: Entry): string {
    const key = keyOf(entry);
    if (entry.lock) {
      const blocked = t('Départ temporairement bloqué.', 'Release temporarily blocked.');
      return ui.tiny(`${reasons()[entry.lock]} ${blocked}`);
    }
    // Only one key can be armed, so tapping another card closes the first one’s confirmation. A
    // new serial disarms it as well.
    if (key !== remove) {
      return ui.button('enRemove', t('Retirer de l’alliance', 'Remove from alliance'), 'vr-wide vr-bare', false, key);
    }
    return `
      <p>${t(
        'Ce joueur redeviendra indépendant avec ses secteurs et ses points. Les renforts rentreront.',
        'They will leave with their territory and points. Guards will return home.',
      )}</p>
      <div class="vr-two">
        ${ui.control('enRelease', t('Confirmer le départ', 'Confirm release'), false, key, 'vr-danger')}
        ${ui.button('enKeep', t('Annuler', 'Cancel'))}
      </div>
    `;
  }

  function answer({ due, end }: AIInvitation): string {
    const { time } = ui.v;
    // Before `due` the clock runs to the reply, from then on to the expiry. With `due` 130 and
    // `end` 400, time 100 shows 30 seconds and time 140 shows 260.
    return due > time
      ? `${t('Réponse dans ', 'Reply in ')}${ui.clock(due - time)}`
      : `${t('Attend le retour de ses troupes. Expire dans ', 'Waiting for troops to return. Expires in ')}${ui.clock(end - time)}`;
  }

  function invitation({ lock, delay }: Entry, key: string, player: PublicCommander): string {
    const later = lock === 'busy' ? ` ${t('Peut répondre après son retour.', 'May reply upon return.')}` : '';
    const label = `${t('Inviter', 'Invite')} · ${n(delay)} s`;
    // Being on duty does not close the invitation: it may be sent now, and the card says that the
    // reply can come after the return. War, a treaty or a lack of places does close it.
    const closed = full() || lock === 'war' || lock === 'treaty';
    const order = ui.control('enInvite', label, closed, key, 'vr-blue');
    // The empty lock is falsy and adds no line above the buttons.
    return `${lock && ui.tiny(reasons()[lock] + later)}<div class="vr-two">${order}${visit(player)}</div>`;
  }

  function card(entry: Entry): string {
    const player = settler(entry.id);
    // An entry whose player is not in the snapshot draws nothing, though it still counts in the
    // totals.
    if (!player) return '';
    const { chief } = ui.m.enlist;
    const offer = offerOf(entry);
    const key = keyOf(entry);
    const withdraw = () =>
      ui.control('enCancel', t('Retirer l’invitation', 'Withdraw invitation'), false, key, 'vr-wide');
    // The order of the tests matters: a recruit first, then a pending invitation, then an
    // independent player. Only the leader gets the controls to release, withdraw or invite; other
    // members see the same cards with visits, support orders or the state of the reply.
    const body = entry.serial
      ? ui.supportOrder(player, null, true) + visit(player) + (chief ? release(entry) : '')
      : offer
        ? `<p class="vr-gold">${answer(offer)}</p>${chief ? withdraw() : ''}`
        : chief
          ? invitation(entry, key, player)
          : visit(player);
    return ui.panel(face(player, !!entry.serial) + body);
  }

  // The page.

  function introduction(): string {
    const { custom, chief } = ui.m.enlist;
    // Without an alliance of its own making a seat cannot recruit, so the text tells how to get
    // one, differently for members of an AI-led alliance and for the independent.
    if (!custom) {
      return ui.m.alliance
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

  function header(): string {
    const { custom, limit } = ui.m.enlist;
    const { length } = recruits();
    const slots = custom ? ` · ${length}/${limit} ${t('recrues', 'recruits')}` : '';
    const side = ui.m.alliance
      ? t('Mon alliance', 'My alliance')
      : t('Aller créer mon alliance', 'Go create my alliance');
    // The page’s heading stands in when there is no alliance name. The button to the alliance tab
    // appears only where recruiting is not open, and the link to a group attack needs at least one
    // recruit.
    return ui.panel(`
      <h2>${esc(alliance()?.name) || heading()}${slots}</h2>
      <p>${introduction()}</p>
      ${custom ? '' : ui.button('alliance', side, 'vr-blue vr-wide')}
      ${full() ? `<p class="vr-note">${t('Toutes les places sont prises ou réservées.', 'All slots are filled or reserved.')}</p>` : ''}
      ${length ? ui.go('front', t('Organiser une attaque de groupe', 'Organize a group attack')) : ''}
    `);
  }

  const section = (title: string, entries: Entry[]) =>
    entries.length ? `<h3>${title}</h3>${entries.map(card).join('')}` : '';

  function sorting(): string {
    const choice = (id: Sort, text: string) =>
      ui.button('enSort', text, sort === id ? 'on' : '', false, id, `aria-pressed="${sort === id}"`);
    return `<div class="vr-tabs">
      ${choice('near', t('Plus proches', 'Nearest'))}
      ${choice('skill', t('Plus expérimentés', 'Most skilled'))}
    </div>`;
  }

  function page(): string {
    // The seat may have no recruiting data; the helpers below read it without a check, so this has
    // to come first.
    if (!ui.m.enlist) return '';
    // Kept in a variable so that the number in the heading, the choice of sort and the cards
    // agree. The sort buttons need at least two players to be of use.
    const free = independents();
    const none = t('Aucun autre joueur indépendant pour le moment.', 'No other independent players right now.');
    return `
      ${header()}
      ${section(t('Invitations en attente', 'Pending invitations'), waiting())}
      ${section(t('Mes alliés IA', 'My AI allies'), recruits())}
      <h3>${t('Joueurs indépendants', 'Independent players')} · ${free.length}</h3>
      ${free.length > 1 ? sorting() : ''}
      ${free.map(card).join('') || ui.panel(`<p>${none}</p>`)}
    `;
  }

  /** Sends an order for the card that was tapped. */
  function order(type: 'inviteAI' | 'cancelAI' | 'releaseAI', key: string): void {
    // Any order drops a release that was waiting for its second tap.
    remove = '';
    // Cuts at the last separator, so an id may contain one itself: `a|b|7` gives id `a|b` and
    // serial 7.
    const cut = key.lastIndexOf(separator);
    ui.send({ type, side: ui.m.alliance!, id: key.slice(0, cut), serial: Number(key.slice(cut + 1)) });
    ui.scrollTop();
  }

  const clicks: Record<string, (id: string) => void> = {
    enSort(id) {
      sort = id === 'skill' ? 'skill' : 'near';
      // Choosing a sort gives up the place of honour of the settler the player came for; otherwise
      // he would stay on top of the new order.
      selected = '';
    },
    enTarget(id) {
      // Set before opening, so that the page is already drawn with him first.
      selected = id;
      ui.open('aiRecruit');
    },
    enRemove(key) {
      remove = key;
    },
    enKeep() {
      remove = '';
    },
    enRelease(key) {
      // The key must still be the armed one: a confirmation for another recruit, or for an earlier
      // serial, sends nothing.
      if (remove && key === remove) order('releaseAI', key);
    },
    enInvite: (key) => order('inviteAI', key),
    enCancel: (key) => order('cancelAI', key),
  };

  return {
    headings: () => ({ aiRecruit: heading() }),
    // Hands over the function itself, so the page is drawn from the data of the moment it is
    // shown.
    panels: () => ({ aiRecruit: page }),
    link() {
      // The empty object stands in for missing data, which then ends at the next line like an
      // alliance that cannot recruit.
      const { custom, limit } = ui.m.enlist ?? {};
      if (!custom) return '';
      const pending = waiting().length;
      const note = pending ? ` · ${pending} ${t('en attente', 'pending')}` : '';
      return ui.go('aiRecruit', `${heading()} · ${recruits().length}/${limit}${note}`);
    },
    click(action, id) {
      // Looks only at the table’s own keys, so a name like `toString` is not taken for an action.
      // `false` tells the caller that the tap was not for this panel.
      if (!Object.hasOwn(clicks, action)) return false;
      clicks[action](id);
      return true;
    },
    reset() {
      remove = '';
      selected = '';
      sort = 'near';
    },
  };
}

/*
 * Draws the council dialog and the links that lead to it, and handles the presses made in it.
 * Markup is built as strings from the snapshot in `phone.m` and `phone.v` and from the choices in
 * `phone.chosen.commandPost`. Apart from `cpOrder`, which is handled elsewhere, and `cpFort`,
 * which sends a command, the taps only change those choices or open the dialog, and the next
 * drawing shows the result.
 */
import './panel.css';
import { alliance, playerName, until } from '../../phone/kit/board.ts';
import { button, launch, panel, row } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { clock, esc, t } from '../../phone/kit/text.ts';
import { cover } from '../../territory/hub/pieces.ts';
import { cityName } from '../../territory/hub/state.ts';
import { outposts } from './front-screens.ts';
import { order } from './order-screens.ts';
import { type CouncilTab, councilName, pending } from './panel.ts';
import { handoverCard, leaderTitle, rank, team } from './team-screens.ts';
import { BONUS } from './tables.ts';

const outpostsName = (): string => t('Avant-postes', 'Outposts');
const gain = (): string => t(`+${BONUS} %`, `+${BONUS}%`);

/** The city boost while it runs. */
function boostOf({ m, v }: Phone) {
  // The boost is compared with the play time because the snapshot can still hold one that has run
  // out.
  const boost = m.command?.boost;
  return boost && boost.end > v.time ? boost : null;
}

// Ways to the council.

/** The way to the council; empty without one. */
export function link(phone: Phone): string {
  const { command, id } = phone.m;
  if (!command) return '';
  const { handover, front } = command;
  const boost = boostOf(phone);
  // The most pressing matter wins: a running handover, then an open front, then the city boost,
  // and otherwise the viewer's own rank.
  const news = () => {
    if (handover && handover.end > phone.v.time) {
      return `${t('Passation', 'Handover')} · ${until(phone, handover.end)}`;
    }
    if (front) return `${outpostsName()} · ${until(phone, front.end)}`;
    return boost ? `${cityName(phone, boost.tile)} · ${gain()}` : `${rank(phone, id)} · ${outpostsName()}`;
  };
  return launch('twCommand', 'council', councilName(), news(), '', pending(phone));
}

/** A link for the sectors that the council’s front is about, else empty. */
export function sector(phone: Phone, id: number): string {
  const front = phone.m.command?.front;
  const boost = boostOf(phone);
  // Without a boost or front the list holds only undefined, which matches no sector id.
  const tiles = [boost?.tile, front?.tile, ...(front?.posts.map(({ tile }) => tile) ?? [])];
  if (!tiles.includes(id)) return '';
  // Without a boost the match can only have come from the front, hence the assertion.
  const state = boost ? gain() : until(phone, front!.end);
  return button('cpOpen', `<span class="vr-flex">${outpostsName()} · ${state}</span> ›`, { look: 'vr-wide vr-open' });
}

// The council.

function log(phone: Phone): string {
  // Each row shows how long ago the decision was taken, not its play time. `council` has already
  // returned if there is no command, so it can be asserted here.
  const entries = phone.m.command!.log.map(({ at, fr, en }) => row(esc(t(fr, en)), clock(phone.v.time - at)));
  const none = `<p>${t('Aucune décision cette saison.', 'No decisions this season.')}</p>`;
  return panel(`
    <h3>${t('Décisions du conseil · temps écoulé', 'Council decisions · elapsed time')}</h3>
    ${entries.length ? rows(...entries) : none}
  `);
}

/**
 * The order of the keys is the order of the tabs on the page, and the keys are also the ids that
 * `cpTab` accepts.
 */
const TABS: Record<CouncilTab, { fr: string; en: string; body: (phone: Phone) => string }> = {
  team: { fr: 'Équipe', en: 'Team', body: team },
  front: { fr: 'Avant-postes', en: 'Outposts', body: outposts },
  log: { fr: 'Journal', en: 'Log', body: log },
};

function council(phone: Phone): string {
  const { m, chosen } = phone;
  if (!m.command) {
    return panel(`
      <p>${t('Rejoins ou crée une alliance pour ouvrir le conseil.', 'Join or create an alliance to open the council.')}</p>
      ${button('twAlliance', 'Alliances', { look: 'vr-go vr-wide' })}
    `);
  }
  const { tab } = chosen.commandPost;
  const leader = `${leaderTitle()} · ${playerName(phone, m.command.leader)}`;
  const choice = ([id, { fr, en }]: [string, { fr: string; en: string }]) =>
    button('cpTab', t(fr, en), { id, pressed: id === tab });
  return `
    ${cover('command-post', '', esc(alliance(phone, m.alliance)?.name), leader)}
    ${handoverCard(phone)}
    <div class="vr-tabs">${Object.entries(TABS).map(choice).join('')}</div>
    ${TABS[tab].body(phone)}
  `;
}

export const dialogs: Screens['dialogs'] = { twCommand: council };

// Presses.

const chosen = ({ chosen: { commandPost } }: Phone) => commandPost;

export const taps: Screens['taps'] = {
  cpOpen(phone) {
    chosen(phone).tab = 'front';
    openDialog(phone, 'twCommand');
  },
  cpTab(phone, id) {
    // An id that is not a tab's own key is ignored. `council` calls `TABS[tab].body` unchecked, so
    // a stray value, or an inherited name such as 'toString', would break the drawing.
    if (Object.hasOwn(TABS, id)) chosen(phone).tab = id as CouncilTab;
  },
  cpMember(phone, id) {
    const choice = chosen(phone);
    // A second press on the same member closes his duties again.
    choice.member = choice.member === id ? '' : id;
  },
  cpSite(phone, id) {
    // The chosen posts are approaches of the former city, so they go when the site changes.
    Object.assign(chosen(phone), { site: Number(id), posts: [] });
  },
  cpPost(phone, id) {
    const choice = chosen(phone);
    const post = Number(id);
    const others = choice.posts.filter((tile) => tile !== post);
    // A chosen post is taken out, a new one is added, and at most two remain. With [4, 9],
    // pressing 9 gives [4], while pressing 12 keeps the last and gives [9, 12].
    choice.posts = others.length < choice.posts.length ? others : [...others.slice(-1), post];
  },
  cpFort(phone, id) {
    if (!unavailable(phone)) phone.send({ type: 'fortify', tile: Number(id) });
  },
  cpOrder: order,
  // Needs no body, since a press on anything but the armed order already forgets that order.
  cpCancel() {},
};

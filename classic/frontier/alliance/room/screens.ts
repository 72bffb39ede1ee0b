/*
 * Draws an alliance's room and its map markers as markup strings, and carries out the presses made
 * there. What is drawn comes from the room data in `phone.m` and from `phone.chosen.room`, which
 * holds the page, tile, option, draft and open menu. A button names an entry of `inside`, which
 * changes those choices, opens a dialog, reads posts or sends an order. Choices are stored before
 * the dialog opens and before `read` runs, because both receive only the phone.
 */
import './panel.css';
import type { Order } from '../../engine/commands.ts';
import { alliance, coords, player, until } from '../../phone/kit/board.ts';
import { icon } from '../../phone/kit/icons.ts';
import { button, countBadge, panel, tiny } from '../../phone/kit/markup.ts';
import { locateSector, openDialog, showSector } from '../../phone/kit/navigation.ts';
import { confirmed, control, sendsId, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import { composer, isTaken, options, send, spacing } from './composer-screens.ts';
import { pages, read, roomName, unread } from './panel.ts';
import { action, marker, message } from './post-screens.ts';
import type { PostKind, RoomMarker } from './rules.ts';
import { plans, POST_LIFE, ROOM_LIMIT } from './tables.ts';
import { kindLabel } from './words-screens.ts';

/** Markers that still stand. */
const live = ({ m, v }: Phone): RoomMarker[] => (m.room?.markers ?? []).filter((entry) => entry.until > v.time);

/**
 * With no live marker the label stands alone, without a zero; two live ones give "Markers · 2".
 */
function markersName(phone: Phone): string {
  const count = live(phone).length;
  return t('Repères', 'Markers') + (count ? ` · ${count}` : '');
}

// Ways to the room.

/** The room’s card in the alliance tab; empty without an alliance. */
export function card(phone: Phone): string {
  if (!phone.m.room) return '';
  const news = unread(phone);
  const state = news
    ? `${n(news)}${t(' nouveautés', ' updates')}`
    : t('Messages et appels privés', 'Private messages and calls');
  const name = esc(alliance(phone, phone.m.alliance)?.name);
  const text = `<span class="vr-flex"><b>${roomName()}</b><small>${name} · ${state}</small></span>`;
  return button('crOpen', icon('mail') + text + countBadge(news), { look: 'vr-launch' });
}

/** Shares a sector with the alliance; empty without one. */
export function share(phone: Phone, sector: number): string {
  // The tile itself is tested, not the number, so sector 0 can be shared while a number outside
  // the map gives no button.
  if (!phone.m.room || !phone.v.tiles[sector]) return '';
  const place = coords(phone, sector);
  return button('crShare', t(`Partager ${place} avec l’alliance`, `Share ${place} with alliance`), {
    id: sector,
    look: 'vr-wide',
  });
}

/** The way to the alliance’s markers on the map; empty without an alliance. */
export const atlasLink = (phone: Phone, sector: number): string =>
  phone.m.room ? button('crAtlas', markersName(phone), { id: sector }) : '';

// The room.

function silenced(phone: Phone): string {
  // The `!` relies on `page`, which calls this only after it has found a room.
  const list = phone.m.room!.silenced ?? [];
  if (!list.length) return '';
  const free = ({ id, name, until: end }: (typeof list)[number]) =>
    action(phone, 'unmute', id, `${t('Réactiver', 'Unmute')} ${esc(name)} · ${until(phone, end)}`, { look: 'vr-wide' });
  return panel(`<h3>${t('Envois suspendus', 'Muted members')}</h3>${list.map(free).join('')}`);
}

/**
 * Pages count from 0 but are shown from 1. With three pages `last` is 2; on page 0 the text reads
 * "1 / 3", "Newer" would lead to -1 and is disabled, and "Older" leads to 1. A single page makes
 * `last` 0 and needs no pager.
 */
function pager(phone: Phone): string {
  const { page } = phone.chosen.room;
  const last = pages(phone) - 1;
  if (!last) return '';
  const step = (to: number, text: string) => button('crPage', text, { id: to, disabled: to < 0 || to > last });
  return `<div class="cr-pager">
    ${step(page - 1, t('Plus récents', 'Newer'))}
    <b>${page + 1} / ${last + 1}</b>
    ${step(page + 1, t('Plus anciens', 'Older'))}
  </div>`;
}

/**
 * Missing rows mean that nothing has been loaded yet, which is shown with a button to ask again.
 * An empty list is a loaded one and draws nothing. The pinned post is left out here because `page`
 * has already put it above the pager.
 */
function feed(phone: Phone): string {
  const { rows, pin } = phone.m.room!;
  if (!rows) {
    return panel(`
      <p>${t('Chargement…', 'Loading…')}</p>
      ${button('crReload', t('Actualiser', 'Refresh'), { look: 'vr-wide' })}
    `);
  }
  return rows
    .filter(({ id }) => id !== pin)
    .map((post) => message(phone, post))
    .join('');
}

function page(phone: Phone): string {
  const { room } = phone.m;
  if (!room) return '';
  // The pin is looked up among the loaded rows, so it is drawn only when they contain it.
  const pinned = room.rows?.find(({ id }) => id === room.pin);
  const moderator = esc(player(phone, room.moderator)?.name) || '—';
  const markers = button('crList', `<span class="vr-flex">${markersName(phone)}</span> ›`, { look: 'vr-wide vr-open' });
  return `
    ${live(phone).length ? markers : ''}
    ${composer(phone)}
    ${silenced(phone)}
    ${pinned ? message(phone, pinned) : ''}
    ${pager(phone)}
    ${feed(phone)}
    ${panel(`
      <b>${t('Modération', 'Moderator')} · ${moderator}</b>
      ${tiny(
        t(
          `La sauvegarde de l’hôte conserve jusqu’à ${ROOM_LIMIT} messages. Les nouveaux membres voient les nouveaux messages et l’épingle. La modération permet de suspendre les envois ou de retirer un message.`,
          `The host save keeps up to ${ROOM_LIMIT} messages. New members see new posts and the pin. The moderator can mute senders or remove messages.`,
        ),
      )}
    `)}
  `;
}

// The markers.

function mark(phone: Phone, at: number): string {
  const { muted, next } = phone.m.room!;
  const set = (kind: PostKind) => {
    // An author's own live marker of the same kind decides whether the press sets a marker or
    // moves one. A move shows the place it would leave.
    const own = live(phone).find((entry) => entry.kind === kind && entry.author === phone.m.id);
    const move =
      own && own.tile !== at ? `<small>${t('Déplacer de', 'Move from')} ${coords(phone, own.tile)}</small>` : '';
    // A press that would change nothing is disabled: the marker already stands on this tile. Only
    // `advance` also depends on `isTaken`.
    const idle = own?.tile === at || (kind === 'advance' && isTaken(phone, at));
    return control(phone, 'crMark', `<span>${kindLabel(kind)}</span>${move}`, {
      id: kind,
      look: '',
      disabled: muted > 0 || spacing(phone) || idle,
    });
  };
  // A mute comes before the pause between posts, so its end is the one shown when both apply. The
  // empty string drops the paragraph below.
  const wait = muted
    ? `${t('Envoi suspendu', 'Muted')} · ${until(phone, muted)}`
    : spacing(phone)
      ? `${t('Patiente', 'Wait')} · ${until(phone, next)}`
      : '';
  return panel(`
    <h3>${t('Marquer', 'Mark')} ${coords(phone, at)} · ${t('Alliance uniquement', 'Alliance only')}</h3>
    <div class="vr-three cr-marks">${plans.map(set).join('')}</div>
    ${wait && `<p class="vr-low">${wait}</p>`}
    ${tiny(
      t(
        `Un toucher pose le repère pour ${POST_LIFE / 60} min. Le déplacer remet les réponses à zéro. Aucun départ automatique. Le salon permet d’ajouter un message.`,
        `Tap to mark for ${POST_LIFE / 60} min. Moving a marker resets replies. No automatic dispatch. Use the room to include a message.`,
      ),
    )}
  `);
}

function markers(phone: Phone): string {
  if (!phone.m.room) return '';
  const { at } = phone.chosen.room;
  const news = unread(phone);
  // A marker on the chosen tile counts 1 and the others 0, so it moves to the front while the rest
  // keep their order. Sorting in place is harmless to the room's data because `live` returns a new
  // array. With `at` null no tile matches and the order stays.
  const list = live(phone).sort((a, b) => Number(b.tile === at) - Number(a.tile === at));
  const none = t(
    'Aucun repère actif. Dans Monde, sélectionne une case puis touche Repères.',
    'No active markers. In World, select a tile and tap Markers.',
  );
  // `at` is compared with null because sector 0 is a valid choice that a plain truth test would
  // drop.
  return `
    ${at === null ? '' : mark(phone, at)}
    ${list.length ? list.map((entry) => marker(phone, entry)).join('') : `<p class="vr-note">${none}</p>`}
    <div class="tw-actions">
      ${button('crFeed', t('Messages et appels', 'Messages and calls') + (news ? ` · ${n(news)}` : ''))}
      ${button('crAtlasMap', `${t('Carte', 'Map')} ↗`)}
    </div>
  `;
}

/**
 * These keys are the names passed to `openDialog`; renaming one means changing those calls too.
 */
export const dialogs: Screens['dialogs'] = { twRoom: page, twMarkers: markers };

// Presses.

const chosen = ({ chosen: { room } }: Phone) => room;

/**
 * Shared way into the room for opening, sharing and returning from the markers. Callers set page,
 * tile and option first; an open post menu is closed so that it does not reappear.
 */
function enter(phone: Phone): void {
  chosen(phone).menu = '';
  openDialog(phone, 'twRoom');
  read(phone, true);
}

/** Without a room nothing happens. */
const inRoom =
  (tap: Tap): Tap =>
  (phone, id, element) =>
    phone.m.room ? tap(phone, id, element) : undefined;

/**
 * Ids arrive as strings, so handlers for tiles and pages convert them. The handlers here may rely
 * on `phone.m.room`, since `inRoom` wraps each one before it is exported.
 */
const inside: Record<string, Tap> = {
  crOpen(phone) {
    chosen(phone).page = 0;
    enter(phone);
  },
  crShare(phone, id) {
    const choice = chosen(phone);
    Object.assign(choice, { tile: Number(id), page: 0 });
    // `options` gets only the phone, so the shared tile has to be stored before this call. A city
    // option is preferred, and a plain note is the fallback.
    choice.option = options(phone).find(({ kind }) => kind === 'city')?.key ?? 'note';
    enter(phone);
    // Rendering has to come before the query below, which looks for the button that is pressed
    // after the new choice.
    phone.render();
    // The chosen kind may be the last of a long line.
    const kind = phone.regions.modal.querySelector('[data-act="crKind"][aria-pressed="true"]');
    kind?.scrollIntoView({ block: 'nearest', inline: 'center' });
    return false;
  },
  crAtlas(phone, id) {
    chosen(phone).at = Number(id);
    openDialog(phone, 'twMarkers');
    read(phone);
  },
  crList(phone) {
    const choice = chosen(phone);
    // The composer's tile becomes the tile to mark. It may be null, and then the dialog lists
    // markers without the panel for setting one.
    choice.at = choice.tile;
    openDialog(phone, 'twMarkers');
    read(phone);
  },
  crFeed(phone) {
    const choice = chosen(phone);
    // The reverse of `crList`: the marked tile goes back to the composer as a note. Without a tile
    // the composer's earlier choice is kept.
    if (choice.at !== null) Object.assign(choice, { tile: choice.at, option: 'note' });
    enter(phone);
  },
  crMark(phone, id) {
    const { at } = chosen(phone);
    const { alliance: side } = phone.m;
    // Looking the id up in `plans` both narrows its type and drops a kind that is no plan, which
    // then ends the press below.
    const kind = plans.find((plan) => plan === id);
    if (at === null || !kind || !side || unavailable(phone)) return;
    // It is a post, too, but takes no words along.
    chosen(phone).sending = null;
    phone.send({ type: 'roomPost', alliance: side, season: phone.v.season, kind, tile: at, ref: '', text: '' });
  },
  crAtlasMap: (phone) => locateSector(phone, chosen(phone).at ?? phone.m.home),
  crLocate: (phone, id) => locateSector(phone, Number(id)),
  crMap: (phone, id) => showSector(phone, Number(id)),
  crKind(phone, id) {
    chosen(phone).option = id;
  },
  crClear(phone) {
    Object.assign(chosen(phone), { tile: null, option: 'note' });
  },
  crPage(phone, id) {
    // The page is stored first, as `read` is not given the number.
    chosen(phone).page = Number(id);
    read(phone, true);
  },
  crReload: (phone) => read(phone, true),
  crMenu(phone, id) {
    const choice = chosen(phone);
    // One menu at most is open: pressing its post again closes it, pressing another moves it
    // there.
    choice.menu = choice.menu === id ? '' : id;
  },
  crHelp: sendsId('giveAid'),
  crSend(phone) {
    if (!unavailable(phone)) send(phone);
  },
  crAction(phone, key) {
    // The key joins action and id, so "mute/abc" gives `mute` and `abc`. Only the first two parts
    // are used, so an id must not contain a slash.
    const [act, id] = key.split('/') as [Order<'roomAction'>['action'], string];
    const { alliance: side } = phone.m;
    // Confirmation is asked last, so a removal that cannot be sent never prompts for it. The whole
    // key is passed, which ties the confirmation to this one post.
    if (!side || unavailable(phone) || (act === 'remove' && !confirmed(phone, key))) return;
    phone.send({ type: 'roomAction', alliance: side, id, action: act });
  },
};

export const taps: Screens['taps'] = Object.fromEntries(
  Object.entries(inside).map(([name, tap]) => [name, inRoom(tap)]),
);

export const fields: Screens['fields'] = {
  'data-room-draft': (phone, text) => {
    chosen(phone).draft = text;
  },
};

/** The keyboard's own button sends, too. */
export function attach(phone: Phone): void {
  phone.listen('keydown', (event) => {
    const field = event.target as HTMLElement;
    // While an input method is composing, Enter accepts its suggestion and must not send the
    // unfinished text.
    if (event.key !== 'Enter' || event.isComposing || !field.matches('[data-room-draft]')) return;
    // Clicking the button takes the same path as a tap, with the checks in `crSend`. A disabled
    // button ignores the click, and a missing one is skipped.
    phone.regions.modal.querySelector<HTMLButtonElement>('[data-act="crSend"]')?.click();
  });
}

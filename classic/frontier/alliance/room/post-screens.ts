/** Messages and markers as they are read. */
import { coords, playerName, until } from '../../phone/kit/board.ts';
import { button, type ButtonOptions, row, tiny } from '../../phone/kit/markup.ts';
import { armed, control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { clock, esc, n, t } from '../../phone/kit/text.ts';
import { spacing } from './composer-screens.ts';
import type { RoomMarker, RoomRow } from './rules.ts';
import { MUTE } from './tables.ts';
import { glyph, kindLabel, kindName, replyName, stateName } from './words-screens.ts';

type Action = 'pin' | 'remove' | 'mute' | 'unmute' | 'close' | 'join' | 'retry';

/**
 * Holds only while the snapshot carries a room; `receive` in the panel closes both dialogs once it
 * does not.
 */
const room = ({ m }: Phone) => m.room!;
const moderates = (phone: Phone): boolean => room(phone).moderator === phone.m.id;

/**
 * Packs action and post into one id such as `remove/msg7`. The id comes after the spread options,
 * so a caller can change the look but not the target.
 */
export const action = (phone: Phone, act: Action, id: string, text: string, options: ButtonOptions = {}): string =>
  control(phone, 'crAction', text, { look: '', ...options, id: `${act}/${id}` });

/** Signs of a message that tell it from others. */
const FIRST_WORDS = 40;

/**
 * The text is cut before it is escaped, so that no entity is split in half. A post without text is
 * named by its kind, and an empty coordinate drops out together with its separator.
 */
const subject = ({ name, text, kind, coord }: RoomRow): string =>
  [esc(name), esc(text.slice(0, FIRST_WORDS)) || kindName(kind), esc(coord)].filter(Boolean).join(' · ');

// Controls of one post.

function help(phone: Phone, post: RoomRow): string {
  // The request may have left the snapshot while the post still shows; then there is no button at
  // all.
  const request = phone.m.aid.requests.find(({ id }) => id === post.ref);
  if (!request) return '';
  const text = request.can ? t('Aider maintenant', 'Help now') : t('Aide indisponible', 'Help unavailable');
  return control(phone, 'crHelp', text, {
    id: request.id,
    disabled: !request.can,
    look: 'vr-blue vr-wide',
    about: subject(post),
  });
}

function pledge(phone: Phone, post: RoomRow): string {
  const { id, volunteers } = post;
  const ready = volunteers.some((who) => who.id === phone.m.id);
  const text = ready ? t('Retirer ma promesse', 'Withdraw pledge') : t('Je me propose', 'Volunteer');
  // Follows `respond` in rules.ts: a mute stops a new pledge but not the withdrawal of an old one.
  const closed = spacing(phone) || (room(phone).muted > 0 && !ready);
  const next = t('Ouvre le repère pour envoyer ton armée.', 'Open the marker to dispatch your army.');
  const look = ready ? 'vr-wide' : 'vr-blue vr-wide';
  return action(phone, 'join', id, text, { disabled: closed, look, about: subject(post) }) + (ready ? tiny(next) : '');
}

/** What an open call asks of the reader. */
function answer(phone: Phone, post: RoomRow): string {
  const { id, author, kind, state, reply, retryAt, tile } = post;
  // Notes have the status '' and so end here too.
  if (state !== 'open') return '';
  // The button shows to the author as well as to the others. `tile!` holds because a city call is
  // accepted only when its tile equals that of the offensive.
  const city =
    kind === 'city'
      ? button('cwOpen', t('Ouvrir l’opération', 'Open operation'), {
          id: tile!,
          look: 'vr-wide',
          about: subject(post),
        })
      : '';
  // The author gets no pledge button, since `respond` refuses his own join. Everything below is
  // for him alone.
  if (author !== phone.m.id) return city + (kind === 'aid' ? help(phone, post) : pledge(phone, post));
  // `retryAt` is the post's `think` time, which `respond` compares in the same way, so the button
  // is enabled when the order can pass.
  const early = room(phone).muted > 0 || phone.v.time < retryAt;
  const again = t('Relancer les alliés IA', 'Ask AI allies again');
  const retry = () => action(phone, 'retry', id, again, { disabled: early, look: 'vr-wide', about: subject(post) });
  // A retry sets the reply back to null, so this button goes away until a computer member has
  // answered again.
  return city + (reply?.retry ? retry() : '');
}

/** What its author and the moderator may do with a post. */
function controls(phone: Phone, post: RoomRow): string[] {
  const { id, author, state, muted, member } = post;
  const own = author === phone.m.id;
  const presides = moderates(phone);
  const list: string[] = [];
  if (presides) {
    const pinned = room(phone).pin === id;
    list.push(action(phone, 'pin', id, pinned ? t('Détacher', 'Unpin') : t('Épingler pour tous', 'Pin for everyone')));
  }
  if (state === 'open' && (own || presides)) list.push(action(phone, 'close', id, t('Clore', 'Close call')));
  // The leader cannot be muted, even when an acting deputy presides, and a mute makes sense only
  // for someone who is still a member. One action serves both labels because `mute` in rules.ts
  // lifts a mute that is running.
  if (presides && !own && member && author !== phone.m.command?.leader) {
    list.push(
      action(
        phone,
        'mute',
        id,
        muted ? t('Réactiver', 'Unmute') : t(`Suspendre ${MUTE / 60} min`, `Mute ${MUTE / 60} min`),
      ),
    );
  }
  if (own || presides) {
    // The key must equal the id that `action` builds, or the second press would not be recognised
    // as the confirmation.
    const sure = armed(phone, `remove/${id}`);
    const text = sure ? t('Confirmer le retrait', 'Confirm removal') : t('Retirer', 'Remove');
    list.push(action(phone, 'remove', id, text, { look: sure ? 'vr-danger' : '' }));
  }
  return list;
}

// One post.

function author(phone: Phone, post: RoomRow): string {
  // The name is the one stored with the post, so it can still be shown after the author has left.
  const marks = [
    esc(post.name),
    post.author === phone.m.id ? t('toi', 'you') : '',
    post.author === room(phone).moderator ? t('modération', 'moderator') : '',
    post.member ? '' : t('a quitté', 'left'),
  ];
  return marks.filter(Boolean).join(' · ');
}

function reply({ reply: given }: RoomRow): string {
  if (!given) return '';
  // A count of 0 leaves the troops out instead of printing a zero.
  const count = given.count ? ` · ${n(given.count)} ${t('soldats', 'troops')}` : '';
  return `<p class="vr-note"><b>${esc(given.name)} · ${t('IA', 'AI')}</b><br>${replyName(given.code)}${count}</p>`;
}

function place(phone: Phone, { tile, coord, season, state, until: end }: RoomRow): string {
  if (tile === null) return '';
  // A post from another season keeps its stored coordinates, but its map button is disabled and
  // loses the arrow.
  const current = season === phone.v.season;
  const left = state === 'open' ? `<b class="vr-gold">${until(phone, end)}</b>` : tiny(stateName(state));
  return row(button('crMap', `${esc(coord)}${current ? ' ↗' : ''}`, { id: tile, disabled: !current }), left);
}

export function message(phone: Phone, post: RoomRow): string {
  const { id, kind, season, at, text, volunteers } = post;
  // Serves as label and as flag: the empty string also keeps the `pinned` class off the article.
  const pinned = room(phone).pin === id ? `${t('Épinglé', 'Pinned')} · ` : '';
  const age = clock(phone.v.time - at);
  const names = volunteers.map(({ name }) => esc(name)).join(', ');
  // Built even while the menu is closed, because the ⋯ button appears only if there is something
  // to put in it.
  const list = controls(phone, post);
  // The choice holds a single id, so opening one menu closes the one before.
  const open = phone.chosen.room.menu === id;
  const more = button('crMenu', '⋯', {
    id,
    look: 'cr-more',
    expanded: open,
    spoken: `${t('Options du message', 'Message options')} · ${subject(post)}`,
  });
  const looks = `cr-post${post.author === phone.m.id ? ' own' : ''}${pinned ? ' pinned' : ''}`;
  // Names and text come from players and are escaped before they enter the markup; the names are
  // escaped one by one, before they are joined.
  return `<article class="${looks}">
    <header><span><b>${author(phone, post)}</b><small>${pinned}S${season} · ${t(`${age} écoulé`, `${age} ago`)}</small></span>${list.length ? more : ''}</header>
    ${kind === 'note' ? '' : `<b>${kindLabel(kind)}</b>`}
    ${text && `<p>${esc(text)}</p>`}
    ${place(phone, post)}
    ${reply(post)}
    ${names && tiny(`${t('Volontaires', 'Volunteers')} · ${names}`)}
    ${answer(phone, post)}
    ${open && list.length ? `<div class="vr-two">${list.join('')}</div>` : ''}
  </article>`;
}

// One marker.

export function marker(phone: Phone, entry: RoomMarker): string {
  const { id, tile, kind, author: by, until: end, ready, text, bot } = entry;
  const own = by === phone.m.id;
  // `ready` holds bare ids here, unlike a row's volunteers, which carry names; hence the
  // `playerName` lookup below.
  const joined = ready.includes(phone.m.id);
  const closed = spacing(phone) || (room(phone).muted > 0 && !joined);
  const about = `${kindName(kind)} · ${coords(phone, tile)}`;
  const join = () =>
    action(phone, 'join', id, joined ? t('Me retirer', 'Stand down') : t('Je suis prêt', 'I’m ready'), {
      disabled: closed,
      look: 'vr-blue',
      about,
    });
  // The author sees no join button, and only he or the moderator gets the one that closes the
  // marker.
  return `<section class="vr-panel cr-marker">
    ${row(tiny(playerName(phone, by)), `<b class="vr-gold">${until(phone, end)}</b>`)}
    <h3>${glyph(kind)} ${about}</h3>
    ${text && `<p>${esc(text)}</p>`}
    ${bot && tiny(`${t('IA', 'AI')} · ${replyName(bot)}`)}
    ${ready.length ? tiny(`${t('Prêts', 'Ready')} · ${ready.length} · ${ready.map((who) => playerName(phone, who)).join(', ')}`) : ''}
    <div class="tw-actions">
      ${own ? '' : join()}
      ${button('crLocate', `${coords(phone, tile)} ↗`, { id: tile })}
      ${button('crMap', t('Actions', 'Actions'), { id: tile, about })}
      ${own || moderates(phone) ? action(phone, 'close', id, t('Clore', 'Close'), { about }) : ''}
    </div>
  </section>`;
}

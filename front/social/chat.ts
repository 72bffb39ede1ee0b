/** The rooms: who wrote what, and what is being written. */
import { clamp } from '../../shared/arithmetic.ts';
import { hqArt } from '../../shared/drawing/map-sprites.ts';
import { dateTime, esc, icon, picture } from '../kit/markup.ts';
import { say } from '../kit/notice.ts';
import { attributes, box, fold, form, hidden, item, note, order, submit, text } from '../kit/pieces.ts';
import type { ChatMessage, ChatRoom, FrontierDefense, Player, SocialState, StateSnapshot } from '../snapshot.ts';
import { appeal, defenseLink } from '../world/defense/call.ts';
import { card, commander, cover, sign } from './markup.ts';
import { type Draft, memory } from './memory.ts';
import { roomIcons } from './tables.ts';

/**
 * Key of the pane for starting a private conversation. It is no room of the snapshot, so it has no
 * messages and no draft, yet it takes part in switching like the others.
 */
const PRIVATE = 'private';
/**
 * Most characters that the message field accepts.
 */
const LONGEST = 400;
/** Of a journal's line in the choice. */
const EXTRACT = 55;
/** Rooms whose members share the alliance's journal. */
const WITH_JOURNAL = ['officers', 'alliance'];
/** Rooms in which a call for help leads to the defence. */
const WITH_CALLS = ['world', 'alliance'];

/** Room beside a button of the strip, px. */
const EDGE = 12;

/**
 * Name under which drafts and the newest message number are remembered. The key alone would not
 * do: the same key in another world is another room and must not inherit its draft. In the page
 * itself, buttons and sections go by `key` alone.
 */
const identity = ({ room, world, key }: ChatRoom): string => `${room}/${world}/${key}`;

/** What a message is shown with. */
interface Company {
  me: Player;
  /**
   * Undefined without a world or without a defence in it; then no message is given a link to one.
   */
  frontier: FrontierDefense | undefined;
  /** The picture beside what somebody has written, by their number. */
  faces: ReadonlyMap<number, string>;
}

/** Neighbours in number differ in hue by this, degrees. */
const HUES = 137;

/** The castles of all who have written, each on a ground of its own and framed in the colour of its alliance. */
function castles(
  { alliances, rooms }: SocialState,
  cities: NonNullable<StateSnapshot['world']>['cities'] = [],
): Company['faces'] {
  const colors = new Map(alliances.map(({ id, color }) => [id, color]));
  // The hue is the player's number times 137, taken round the circle: numbers 1, 2 and 3 give 137,
  // 274 and 51 degrees. The alliance's colour goes into a style attribute, so it is added only as
  // a hash and six hex digits. A player whose alliance has no known colour gets the ground without
  // a frame.
  const look = (id: number, color = ''): string =>
    `--ground:hsl(${(HUES * id) % 360} 62% 80%)${/^#[0-9a-f]{6}$/i.test(color) ? `;--house:${color}` : ''}`;
  // Castles are drawn only for people with a message in one of the rooms, which spares building a
  // picture for each city of the world.
  const writers = new Set(rooms.flatMap(({ rows }) => rows.map(({ player }) => player)));
  return new Map(
    cities
      .filter(([id]) => writers.has(id))
      .map(([id, , alliance, , hq]) => [
        id,
        face(picture('capitals', 3, 3, hqArt(hq)), look(id, colors.get(alliance))),
      ]),
  );
}

const face = (inside: string, style?: string): string =>
  `<span class="sg-face"${attributes({ style })}>${inside}</span>`;
/**
 * Stands beside messages that carry no player number, those of the game itself.
 */
const GAME_FACE = face(sign('journal'));
/** Of those whose castle stands in another world. */
const STRANGER = face(picture('crests', 3, 2, 4));

export function chat(social: SocialState, me: Player, world?: StateSnapshot['world']): string {
  const company: Company = { me, frontier: world?.frontier, faces: castles(social, world?.cities) };
  // The first room leads, then comes the private pane, then the rest. Keys, buttons and bodies
  // below repeat this order, and all three manage without a first room when the list is empty.
  const [first, ...others] = social.rooms;
  const keys = [...(first ? [first.key] : []), PRIVATE, ...others.map(({ key }) => key)];
  // The remembered room may be gone, for instance a conversation that is no longer listed. This
  // has to happen before the buttons and bodies are built, because both read `memory.channel` to
  // mark the open one.
  if (!keys.includes(memory.channel)) memory.channel = 'world';
  const buttons = [
    ...(first ? [tab(first)] : []),
    tab({ key: PRIVATE, label: 'Écrire en privé', silent: false, unread: 0 }),
    ...others.map(tab),
  ];
  const bodies = [
    ...(first ? [body(first.key, room(first, social, company))] : []),
    body(PRIVATE, privately(social)),
    ...others.map((entry) => body(entry.key, room(entry, social, company))),
  ];
  return box(
    'fit narrow sg-shell sg-chat',
    cover('command-post', `Commandant nº ${me.id}`, 'Discussions'),
    `<div class="rooms" role="group" aria-label="Salons de discussion">${buttons.join('')}</div>`,
    ...bodies,
  );
}

function tab({ key, label, silent, unread }: Pick<ChatRoom, 'key' | 'label' | 'silent' | 'unread'>): string {
  // `Object.hasOwn` keeps a key that happens to match an inherited property from being taken for
  // an icon. Conversations are recognised by their `dm:` prefix, and whatever remains gets the
  // troops.
  const cell = Object.hasOwn(roomIcons, key) ? roomIcons[key]! : key.startsWith('dm:') ? 'mail' : 'troops';
  const state = attributes({ 'data-sg-room': key, 'aria-pressed': String(key === memory.channel) });
  // The class `count` is more than a look: `showRooms` searches for it to find a room with news.
  // That is why the badge is left out entirely at zero.
  const count = `<span class="count" role="img" aria-label="${unread} messages non lus">${unread}</span>`;
  return [
    `<button type="button"${state}>`,
    sign(cell),
    `<span>${esc(label)}${silent ? '<small>Silencieux</small>' : ''}</span>`,
    unread > 0 ? count : '',
    '</button>',
  ].join('');
}

const body = (key: string, ...inside: string[]): string =>
  `<section class="sg-room"${attributes({ 'data-sg-channel': key, hidden: key !== memory.channel })}>${inside.join('')}</section>`;

const privately = ({ blocked }: SocialState): string =>
  box(
    'pad',
    card(
      'mail',
      'Conversation privée',
      form('social.thread', 'form', commander(), submit('Ouvrir', 'go')),
      blocked.length > 0 &&
        box('sg-ways', ...blocked.map(({ id, name }) => order('social.unblock', { id }, `Débloquer ${name}`))),
    ),
  );

function room(entry: ChatRoom, social: SocialState, company: Company): string {
  const { key: channel, label, rows, write, unread, silent } = entry;
  // The journal can be attached only in the rooms named above, and somebody without an alliance
  // has an empty one. An empty list makes the whole choice disappear in `extra`.
  const reports = WITH_JOURNAL.includes(channel) ? (social.alliance?.reports ?? []) : [];
  const tools = [
    unread > 0 ? order('social.read', { channel }, 'Tout marquer comme lu', '') : '',
    order('social.silent', { channel }, silent ? 'Réactiver les avis' : 'Mode silencieux', ''),
  ].join('');
  // `toReversed` works on a copy. Sorting or reversing in place would change the snapshot's own
  // rows, which the composer and `speak` read too.
  const lines = rows.toReversed().map((message) => line(message, entry, company));
  // A read-only room loses the form but keeps the tools, so it can still be silenced or marked as
  // read.
  return [
    write
      ? composer(entry, reports, tools)
      : box('sg-write', `<h2>${esc(label)}</h2>`, note('Ce salon est en lecture seule.'), box('sg-tools', tools)),
    lines.length
      ? `<ol class="sg-list" aria-label="Messages récents">${lines.join('')}</ol>`
      : box('empty', icon('chat'), text('', 'Aucun message dans ce salon')),
  ].join('');
}

type Reports = NonNullable<SocialState['alliance']>['reports'];

/** Numbers are no keys of a record here: they would be sorted. */
function extra(label: string, name: string, none: string, rows: [id: number, words: string][]): string {
  const lines = rows.map(([id, words]) => `<option value="${id}">${esc(words)}</option>`);
  // Without rows there is no select at all, so code that looks for the field must expect null. If
  // both choices are empty, the composer also leaves out the fold around them.
  return lines.length
    ? `<label>${label}<select name="${name}"><option value="">${none}</option>${lines.join('')}</select></label>`
    : '';
}

function composer({ key, label, rows }: ChatRoom, reports: Reports, tools: string): string {
  // The messages one can reply to are listed by ascending number, whatever order the rows arrive
  // in. This too is a sorted copy.
  const written = rows.toSorted((a, b) => a.id - b.id);
  const extras = [
    extra(
      'Répondre à',
      'reply',
      'Nouveau message',
      written.map(({ id, name }) => [id, `#${id} ${name}`]),
    ),
    extra(
      'Joindre un extrait du journal',
      'report',
      'Aucun',
      reports.map(({ id, text: told }) => [id, told.slice(0, EXTRACT)]),
    ),
  ].join('');
  // All rooms are in the page at once, so each field needs an id with the room's key; otherwise a
  // label could lead to the field of another room.
  const id = `sg-text-${key}`;
  const writing = attributes({
    id,
    name: 'text',
    maxlength: LONGEST,
    placeholder: 'Écris ton message…',
    autocomplete: 'off',
    required: true,
  });
  // The hidden `channel` is also how `bindChat` learns which room a form belongs to. That name,
  // like `text`, `reply` and `report`, is looked up after the render and must stay the same in
  // both places.
  return form(
    'social.chat',
    'sg-write',
    hidden('channel', key),
    `<h2>${esc(label)}</h2>`,
    `<label${attributes({ for: id })}>Message <span>· @nom pour mentionner</span></label>`,
    `<input${writing}>`,
    submit('Envoyer', 'go'),
    box('sg-tools', extras && fold(`extras-${key}`, 'Réponse et pièces jointes', '', box('fields', extras)), tools),
  );
}

/** A call for help leads to the defence for as long as it lasts. */
const isCall = ({ time, text: said }: ChatMessage, { key }: ChatRoom, frontier: FrontierDefense): boolean =>
  WITH_CALLS.includes(key) && time >= frontier.start && time < frontier.end && said === appeal(frontier);

function line(message: ChatMessage, entry: ChatRoom, { me, frontier, faces }: Company): string {
  const { id, player, name, text: said, time, parent } = message;
  const mine = player === me.id;
  const mentioned = said.toLowerCase().includes(`@${me.name.toLowerCase()}`);
  // Pinning depends on the room's permission. Blocking and reporting need an author who is a
  // player and not the reader, so messages of the game offer neither. All of these actions send
  // the number of the message, not that of its author.
  const ways = [
    ...(entry.pin
      ? [order('social.pin', { id }, entry.pinned === id ? 'Détacher' : 'Épingler', 'btn', { about: name })]
      : []),
    ...(player && !mine
      ? [
          order('social.block', { id }, 'Bloquer', 'btn', { about: name }),
          order('social.report', { id }, 'Signaler', 'btn', { about: name }),
        ]
      : []),
  ];
  // One's own message is not highlighted for containing one's own name, though the tag in its
  // header still appears.
  const look = ['sg-msg', mine && 'mine', mentioned && !mine && 'mention', !player && 'system'];
  return item(
    look.filter(Boolean).join(' '),
    player ? (faces.get(player) ?? STRANGER) : GAME_FACE,
    box(
      '',
      '<header>',
      `<b>${esc(name)}${mine ? ' · toi' : ''}</b>`,
      entry.pinned === id && '<span class="tag">Épinglé</span>',
      mentioned && '<span class="tag">Mention</span>',
      `<small>#${id} · ${dateTime(time)}${parent ? ` · réponse au #${parent}` : ''}</small>`,
      '</header>',
      text('', esc(said)),
      frontier && isCall(message, entry, frontier) && defenseLink(frontier, 'Rejoindre la défense'),
    ),
    ways.length > 0 && options(id, ways),
  );
}

const options = (id: number, ways: string[]): string =>
  `<details data-disclosure="message-${id}"><summary aria-label="Options du message">⋯</summary>${box('sg-ways', ...ways)}</details>`;

// After each render --------------------------------------------------------------------------------------------------

/** What others write in the open room is also spoken, without the list being read anew. */
export function speak({ rooms }: SocialState, me: number): void {
  const isOpen = document.body.dataset.screen === 'chat';
  for (const entry of rooms) {
    // A room seen for the first time counts as already read up to infinity, so its existing
    // messages are not read out when the page loads.
    const before = memory.newest.get(identity(entry)) ?? Infinity;
    // Done for each room before the check below, open or not. Otherwise the messages that piled up
    // in a closed room would all be spoken after it is opened. The zero covers a room without
    // rows, where the maximum would be minus infinity.
    memory.newest.set(identity(entry), Math.max(0, ...entry.rows.map(({ id }) => id)));
    if (!isOpen || entry.key !== memory.channel) continue;
    // With 40 as the old mark and rows 39, 41 by the reader and 42 by somebody else, only 42 is
    // spoken. `filter` returns a new array, so the sort leaves the snapshot alone.
    const news = entry.rows.filter(({ id, player }) => id > before && player !== me).sort((a, b) => a.id - b.id);
    for (const { name, text } of news) say(`${name} : ${text}`);
  }
}

type Fields = Record<keyof Draft, HTMLInputElement | HTMLSelectElement | null>;

const fieldsOf = (writing: HTMLFormElement): Fields => ({
  text: writing.querySelector('[name=text]'),
  reply: writing.querySelector('[name=reply]'),
  report: writing.querySelector('[name=report]'),
});

export function bindChat(root: HTMLElement, shell: HTMLElement, { rooms }: SocialState, reset?: string | true): void {
  const { drafts } = memory;
  const known = new Set(rooms.map(identity));
  // Drafts of rooms that no longer exist would otherwise pile up. A map may lose entries while its
  // keys are being walked.
  for (const key of drafts.keys()) if (!known.has(key)) drafts.delete(key);
  // After a conversation has been requested, the room is looked up by what was typed, which may be
  // the other player's number or their name in any case. The label is compared without its "Privé
  // · " prefix. This must come before `select`, which opens whatever `memory.channel` then holds.
  if (reset === 'social.thread') {
    const target = memory.target.toLowerCase();
    const found = rooms.find(
      (entry) =>
        entry.key.startsWith('dm:') &&
        (String(entry.target) === target || entry.label.replace(/^Privé · /, '').toLowerCase() === target),
    );
    if (found) memory.channel = found.key;
    // Cleared even if no room matched, so an old request cannot open a conversation later.
    memory.target = '';
  }
  select(shell, memory.channel);
  for (const writing of shell.querySelectorAll<HTMLFormElement>('form[data-action="social.chat"]')) {
    const channel = writing.querySelector<HTMLInputElement>('[name=channel]')!.value;
    const entry = rooms.find(({ key }) => key === channel);
    if (entry) bindComposer(root, writing, identity(entry));
  }
  shell.querySelector('form[data-action="social.thread"]')?.addEventListener('submit', (event) => {
    // Kept outside the page because the room is only looked up in a later call of `bindChat`, the
    // one with `reset` set to `social.thread`.
    memory.target = (event.target as HTMLFormElement).querySelector<HTMLInputElement>('[name=target]')!.value.trim();
  });
}

/** Letters alone: the server may have smoothed the rest. */
const letters = (text: string): string => text.split('\n')[0]!.replace(/[\s\p{C}\p{M}]+/gu, '');

/**
 * Its answer may be lost, so a message counts as sent once the room shows it; then its draft goes. What was written since
 * then stays.
 */
export function forgetSent({ rooms }: SocialState, me: number): void {
  const { sent, drafts } = memory;
  if (!sent) return;
  // If the room has gone, there are no rows and `sent` stays as it is, since nothing shows that
  // the message arrived.
  const rows = rooms.find((entry) => identity(entry) === sent.room)?.rows ?? [];
  // The number must be above the newest one known when sending. Somebody who writes "ok" twice
  // would otherwise see the second one confirmed by the first.
  const isThere = rows.some(
    ({ id, player, text }) => id > sent.after && player === me && letters(text) === letters(sent.text),
  );
  if (!isThere) return;
  memory.sent = null;
  if (drafts.get(sent.room)?.text === sent.text) drafts.delete(sent.room);
}

function bindComposer(root: HTMLElement, writing: HTMLFormElement, key: string): void {
  const fields = fieldsOf(writing);
  const names = Object.keys(fields) as (keyof Draft)[];
  for (const name of names) {
    const field = fields[name];
    if (!field) continue;
    // Puts back what was being written before the markup was replaced; a room without a draft
    // starts empty.
    field.value = memory.drafts.get(key)?.[name] ?? '';
    // The message answered has left the room.
    if ('selectedIndex' in field && field.selectedIndex === -1) field.value = '';
  }
  const draft = (): Draft => ({
    text: fields.text?.value ?? '',
    reply: fields.reply?.value ?? '',
    report: fields.report?.value ?? '',
  });
  // Each input stores all three fields together, so a chosen reply or extract survives a render
  // just as the text does.
  writing.addEventListener('input', () => memory.drafts.set(key, draft()));
  writing.addEventListener('submit', () => {
    // While `root` is marked busy this submit is not recorded, so `memory.sent` keeps describing
    // the earlier message.
    if (root.hasAttribute('aria-busy')) return;
    // Only one message is tracked at a time. `after` is the mark that `speak` keeps for this room,
    // or 0 if it has none yet.
    memory.sent = { room: key, text: draft().text, after: memory.newest.get(key) ?? 0 };
    // The keyboard gives way to the answers, which don't come while somebody is writing.
    if (matchMedia('(pointer: coarse)').matches) fields.text?.blur();
  });
}

/** Scrolls the strip so that the open room stands in its middle, or beside the next one with news if both have room. */
function showRooms(buttons: HTMLElement[]): void {
  const open = buttons.find((button) => button.getAttribute('aria-pressed') === 'true');
  const strip = open?.parentElement;
  if (!open || !strip) return;
  // The furthest the strip may be scrolled while the button's left edge stays in view with its
  // margin. Subtracting the strip's own offset makes the position relative to the strip.
  const start = (button: HTMLElement): number => button.offsetLeft - strip.offsetLeft - EDGE;
  /** How far the strip must be scrolled at least to show all of a button. */
  const least = (button: HTMLElement): number => start(button) + button.offsetWidth + 2 * EDGE - strip.clientWidth;
  const middle = start(open) + EDGE - (strip.clientWidth - open.offsetWidth) / 2;
  const news = buttons.find((button) => button !== open && button.querySelector('.count'));
  // In a strip 300 px wide that starts at 0, an open button at 400 of width 100 has its middle at
  // scroll 300. Another with news at 560, 80 wide, needs at least 352, so the strip goes there.
  const both = news ? clamp(middle, least(news), start(news)) : middle;
  // The open room has the last word. In the same example it allows 212 to 388, so 352 stands; if
  // the news lay further off, the limit of 388 would hold and the open room would remain visible.
  strip.scrollLeft = clamp(both, least(open), start(open));
}

/** Opens a room in place. */
export function select(shell: HTMLElement, channel: string): void {
  memory.channel = channel;
  const buttons = [...shell.querySelectorAll<HTMLElement>('[data-sg-room]')];
  for (const button of buttons) button.setAttribute('aria-pressed', String(button.dataset.sgRoom === channel));
  // Only after the loop above, because `showRooms` finds the open room by its `aria-pressed`.
  showRooms(buttons);
  for (const section of shell.querySelectorAll<HTMLElement>('[data-sg-channel]')) {
    // Rooms are hidden, not removed, so text typed in another room's field is still there on
    // return.
    section.hidden = section.dataset.sgChannel !== channel;
  }
}

/** The rooms: who wrote what, and what is being written. */
import { dateTime, esc, icon } from '../kit/markup.ts';
import type { ChatMessage, ChatRoom, FrontierDefense, Player, SocialState } from '../snapshot.ts';
import { appeal, defenseLink } from '../world/defense/call.ts';
import { act, card, commanderField, cover, fold, form, hidden, sign } from './markup.ts';
import { type Draft, memory } from './memory.ts';
import { roomIcons } from './tables.ts';

const PRIVATE = 'private';
const LONGEST = 400;
/** Of a journal's line in the choice. */
const EXTRACT = 55;
/** Rooms whose members share the alliance's journal. */
const WITH_JOURNAL = ['officers', 'alliance'];
/** Rooms in which a call for help leads to the defence. */
const WITH_CALLS = ['world', 'alliance'];

/** Room beside a button of the strip, px. */
const EDGE = 12;

const identity = ({ room, world, key }: ChatRoom): string => `${room}/${world}/${key}`;

export function chat(social: SocialState, player: Player, frontier?: FrontierDefense): string {
  const [first, ...others] = social.rooms;
  const keys = [...(first ? [first.key] : []), PRIVATE, ...others.map(({ key }) => key)];
  if (!keys.includes(memory.channel)) memory.channel = 'world';
  const buttons = [
    ...(first ? [tab(first)] : []),
    tab({ key: PRIVATE, label: 'Écrire en privé', silent: false, unread: 0 }),
    ...others.map(tab),
  ];
  const bodies = [
    ...(first ? [body(first.key, room(first, social, player, frontier))] : []),
    body(PRIVATE, privately(social)),
    ...others.map((entry) => body(entry.key, room(entry, social, player, frontier))),
  ];
  return `<div class="fit narrow sg-shell sg-chat">${cover('command-post', `Commandant nº ${player.id}`, 'Discussions')}<div class="rooms" role="group" aria-label="Salons de discussion">${buttons.join('')}</div>${bodies.join('')}</div>`;
}

const tab = ({ key, label, silent, unread }: Pick<ChatRoom, 'key' | 'label' | 'silent' | 'unread'>): string =>
  `<button type="button" data-sg-room="${esc(key)}" aria-pressed="${key === memory.channel}">${sign(
    Object.hasOwn(roomIcons, key) ? roomIcons[key]! : key.startsWith('dm:') ? 'mail' : 'troops',
  )}<span>${esc(label)}${silent ? '<small>Silencieux</small>' : ''}</span>${
    unread > 0 ? `<span class="count" role="img" aria-label="${unread} messages non lus">${unread}</span>` : ''
  }</button>`;

const body = (key: string, inside: string): string =>
  `<section class="sg-room" data-sg-channel="${esc(key)}"${key === memory.channel ? '' : ' hidden'}>${inside}</section>`;

const privately = ({ blocked }: SocialState): string =>
  `<div class="pad">${card(
    'mail',
    'Conversation privée',
    `${form('thread', commanderField(), 'Ouvrir', 'form', 'go')}${
      blocked.length
        ? `<div class="sg-ways">${blocked.map(({ id, name }) => act('unblock', id, `Débloquer ${name}`)).join('')}</div>`
        : ''
    }`,
  )}</div>`;

function room(entry: ChatRoom, social: SocialState, player: Player, frontier?: FrontierDefense): string {
  const { key, label, rows, write, unread, silent } = entry;
  const reports = WITH_JOURNAL.includes(key) ? (social.alliance?.reports ?? []) : [];
  const tools = `${unread > 0 ? tool('read', key, 'Tout marquer comme lu') : ''}${tool('silent', key, silent ? 'Réactiver les avis' : 'Mode silencieux')}`;
  const list = rows.length
    ? `<ol class="sg-list" aria-label="Messages récents">${rows
        .toReversed()
        .map((message) => line(message, entry, player, frontier))
        .join('')}</ol>`
    : `<div class="empty">${icon('chat')}<p>Aucun message dans ce salon</p></div>`;
  const head = write
    ? composer(entry, reports, tools)
    : `<div class="sg-write"><h2>${esc(label)}</h2><p class="muted">Ce salon est en lecture seule.</p><div class="sg-tools">${tools}</div></div>`;
  return head + list;
}

const tool = (verb: string, channel: string, label: string): string =>
  `<button type="button" data-action="social.${verb}" data-channel="${esc(channel)}">${label}</button>`;

type Reports = NonNullable<SocialState['alliance']>['reports'];

function composer({ key, label, rows }: ChatRoom, reports: Reports, tools: string): string {
  const replies = rows
    .toSorted((a, b) => a.id - b.id)
    .map(({ id, name }) => `<option value="${id}">#${id} ${esc(name)}</option>`);
  const extracts = reports.map(({ id, text }) => `<option value="${id}">${esc(text.slice(0, EXTRACT))}</option>`);
  const extras = [
    ...(replies.length
      ? [
          `<label>Répondre à<select name="reply"><option value="">Nouveau message</option>${replies.join('')}</select></label>`,
        ]
      : []),
    ...(extracts.length
      ? [
          `<label>Joindre un extrait du journal<select name="report"><option value="">Aucun</option>${extracts.join('')}</select></label>`,
        ]
      : []),
  ];
  const field = `sg-text-${esc(key)}`;
  return `<form class="sg-write" data-action="social.chat">${hidden('channel', key)}<h2>${esc(label)}</h2><label for="${field}">Message <span>· @nom pour mentionner</span></label><input id="${field}" name="text" maxlength="${LONGEST}" placeholder="Écris ton message…" autocomplete="off" required><button class="go">Envoyer</button><div class="sg-tools">${
    extras.length
      ? fold(`extras-${key}`, 'Réponse et pièces jointes', `<div class="fields">${extras.join('')}</div>`)
      : ''
  }${tools}</div></form>`;
}

function line(message: ChatMessage, entry: ChatRoom, me: Player, frontier?: FrontierDefense): string {
  const { id, player, name, text, time, parent } = message;
  const mine = player === me.id;
  const mentioned = text.toLowerCase().includes(`@${me.name.toLowerCase()}`);
  const tags = `${entry.pinned === id ? '<span class="tag">Épinglé</span>' : ''}${mentioned ? '<span class="tag">Mention</span>' : ''}`;
  const calls =
    frontier &&
    WITH_CALLS.includes(entry.key) &&
    time >= frontier.start &&
    time < frontier.end &&
    text === appeal(frontier);
  const options = [
    ...(entry.pin ? [act('pin', id, entry.pinned === id ? 'Détacher' : 'Épingler')] : []),
    ...(player && !mine ? [act('block', id, 'Bloquer'), act('report', id, 'Signaler')] : []),
  ];
  const kind = `${mine ? ' mine' : ''}${mentioned && !mine ? ' mention' : ''}${player ? '' : ' system'}`;
  return `<li class="sg-msg${kind}"><div><header><b>${esc(name)}${mine ? ' · toi' : ''}</b>${tags}<small>#${id} · ${dateTime(time)}${parent ? ` · réponse au #${parent}` : ''}</small></header><p>${esc(text)}</p>${calls ? defenseLink(frontier, 'Rejoindre la défense') : ''}</div>${
    options.length
      ? `<details data-disclosure="message-${id}"><summary aria-label="Options du message">⋯</summary><div class="sg-ways">${options.join('')}</div></details>`
      : ''
  }</li>`;
}

/** Lines that are kept for those who listen. */
const HEARD = 20;

/** What others write in the open room is also spoken, without the list being read anew. */
export function speak({ rooms }: SocialState, me: number): void {
  const spoken = document.getElementById('heard');
  const isOpen = document.body.dataset.screen === 'chat';
  for (const entry of rooms) {
    const before = memory.newest.get(identity(entry)) ?? Infinity;
    memory.newest.set(identity(entry), Math.max(0, ...entry.rows.map(({ id }) => id)));
    if (!isOpen || entry.key !== memory.channel) continue;
    const news = entry.rows.filter(({ id, player }) => id > before && player !== me).sort((a, b) => a.id - b.id);
    for (const { name, text } of news) {
      const line = document.createElement('p');
      line.textContent = `${name} : ${text}`;
      spoken?.append(line);
    }
  }
  while (spoken && spoken.childElementCount > HEARD) spoken.firstElementChild!.remove();
}

// After each render --------------------------------------------------------------------------------------------------

type Fields = Record<keyof Draft, HTMLInputElement | HTMLSelectElement | null>;

const fieldsOf = (writing: HTMLFormElement): Fields => ({
  text: writing.querySelector('[name=text]'),
  reply: writing.querySelector('[name=reply]'),
  report: writing.querySelector('[name=report]'),
});

export function bindChat(root: HTMLElement, shell: HTMLElement, { rooms }: SocialState, reset?: string | true): void {
  const { drafts } = memory;
  const known = new Set(rooms.map(identity));
  for (const key of drafts.keys()) if (!known.has(key)) drafts.delete(key);
  if (reset === 'social.thread') {
    const target = memory.target.toLowerCase();
    const found = rooms.find(
      (entry) =>
        entry.key.startsWith('dm:') &&
        (String(entry.target) === target || entry.label.replace(/^Privé · /, '').toLowerCase() === target),
    );
    if (found) memory.channel = found.key;
    memory.target = '';
  }
  select(shell, memory.channel);
  for (const writing of shell.querySelectorAll<HTMLFormElement>('form[data-action="social.chat"]')) {
    const channel = writing.querySelector<HTMLInputElement>('[name=channel]')!.value;
    const entry = rooms.find(({ key }) => key === channel);
    if (entry) bindComposer(root, writing, identity(entry));
  }
  shell.querySelector('form[data-action="social.thread"]')?.addEventListener('submit', (event) => {
    memory.target = (event.target as HTMLFormElement).querySelector<HTMLInputElement>('[name=target]')!.value.trim();
  });
}

/** Letters alone: the server may have smoothed the rest. */
const letters = (text: string): string => text.split('\n')[0]!.replace(/[\s\p{C}]+/gu, '');

/**
 * A message was accepted, perhaps the map's: only when the room shows what the composer sent does its draft go. What
 * was written since then stays.
 */
export function forgetSent({ rooms }: SocialState, player: number): void {
  const { sent, drafts } = memory;
  memory.sent = null;
  const room = sent && rooms.find((entry) => identity(entry) === sent.room);
  if (!room?.rows.some((message) => message.player === player && letters(message.text) === letters(sent!.text))) return;
  if (drafts.get(sent!.room)?.text === sent!.text) drafts.delete(sent!.room);
}

function bindComposer(root: HTMLElement, writing: HTMLFormElement, key: string): void {
  const fields = fieldsOf(writing);
  const names = Object.keys(fields) as (keyof Draft)[];
  for (const name of names) {
    const field = fields[name];
    if (!field) continue;
    field.value = memory.drafts.get(key)?.[name] ?? '';
    // The message answered has left the room.
    if ('selectedIndex' in field && field.selectedIndex === -1) field.value = '';
  }
  const draft = (): Draft => ({
    text: fields.text?.value ?? '',
    reply: fields.reply?.value ?? '',
    report: fields.report?.value ?? '',
  });
  writing.addEventListener('input', () => memory.drafts.set(key, draft()));
  writing.addEventListener('submit', () => {
    if (root.hasAttribute('aria-busy')) return;
    memory.sent = { room: key, text: draft().text };
    // The keyboard gives way to the answers, which don't come while somebody is writing.
    if (matchMedia('(pointer: coarse)').matches) fields.text?.blur();
  });
}

/** Scrolls the strip so that the open room stands in its middle, and the next room with news is not hidden beyond. */
function showRooms(buttons: HTMLElement[]): void {
  const open = buttons.find((button) => button.getAttribute('aria-pressed') === 'true');
  const strip = open?.parentElement;
  if (!open || !strip) return;
  const start = (button: HTMLElement): number => button.offsetLeft - strip.offsetLeft;
  const middle = start(open) - (strip.clientWidth - open.offsetWidth) / 2;
  const news = buttons.find((button) => button !== open && button.querySelector('.count'));
  const end = news ? start(news) + news.offsetWidth + EDGE - strip.clientWidth : 0;
  strip.scrollLeft = news ? Math.min(Math.max(middle, end), start(news) - EDGE) : middle;
}

/** Opens a room in place. */
export function select(shell: HTMLElement, channel: string): void {
  memory.channel = channel;
  const buttons = [...shell.querySelectorAll<HTMLElement>('[data-sg-room]')];
  for (const button of buttons) button.setAttribute('aria-pressed', String(button.dataset.sgRoom === channel));
  showRooms(buttons);
  for (const section of shell.querySelectorAll<HTMLElement>('[data-sg-channel]')) {
    section.hidden = section.dataset.sgChannel !== channel;
  }
}

import { closeDialog } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { PAGE_SIZE } from './tables.ts';

interface Choice {
  /** What the player is writing. */
  draft: string;
  /** The sector that the post is about. */
  tile: number | null;
  /** Key of the chosen kind of post. */
  option: string;
  /** The page of messages that shows; 0 is the newest. */
  page: number;
  /** The post whose controls are open; empty when none. */
  menu: string;
  /** The sector that the markers dialog is about. */
  at: number | null;
  /** The last post, until it has arrived: its text, the seat's last post before it, and until when (ms) it is waited for. */
  sending: { text: string; before: string | null; until: number } | null;
  /** The last reading order, and when (ms) it left. */
  asked: string;
  askedAt: number;
  /** Campaign, seat, alliance and season that all this was chosen for. */
  scope: string;
}

export const fresh = (): Choice => ({
  draft: '',
  tile: null,
  option: 'note',
  page: 0,
  menu: '',
  at: null,
  sending: null,
  asked: '',
  askedAt: 0,
  scope: '',
});

export const roomName = (): string => t('Salle d’alliance', 'Alliance room');
export const headings = () => ({ twRoom: roomName(), twMarkers: t('Repères d’alliance', 'Alliance markers') });

/** Unread messages. */
export const unread = ({ m }: Phone): number => m.room?.unread ?? 0;

export const pages = ({ m }: Phone): number => Math.max(1, Math.ceil((m.room?.total ?? 0) / PAGE_SIZE));

/** Milliseconds after which the host is asked again: while messages are missing, and to keep them coming. */
const MISSING = 2200;
const KEEPING = 40_000;

/** Tells the host what the room shows. Messages come only while it is open, and only the newest page marks them read. */
export function read(phone: Phone, force = false): void {
  const { room, alliance } = phone.m;
  if (!room || !alliance) return;
  const choice = phone.chosen.room;
  const { page } = choice;
  const open = phone.dialog === 'twRoom';
  if (!open && !room.rows && !choice.asked.startsWith('true')) return;
  const seen = open && room.rows && room.page === 0 ? room.seq : 0;
  const key = [open, page, seen].join();
  const now = performance.now();
  const pause = open && (!room.rows || room.page !== page) ? MISSING : KEEPING;
  if (!force && key === choice.asked && now - choice.askedAt < pause) return;
  choice.asked = key;
  choice.askedAt = now;
  phone.send({ type: 'roomRead', alliance, open, page, seen });
}

function clearDraft(phone: Phone): void {
  phone.chosen.room.draft = '';
  // A field that was typed in keeps its text whatever the markup says.
  const field = phone.regions.modal.querySelector<HTMLInputElement>('[data-room-draft]');
  if (field) field.value = '';
}

export const isSending = ({ chosen: { room } }: Phone): boolean =>
  !!room.sending && performance.now() < room.sending.until;

/** A post that was accepted leaves the field, also when a bad line held it back; one that was refused stays there. */
function settle(phone: Phone): void {
  const choice = phone.chosen.room;
  const { sending, draft } = choice;
  if (!sending || phone.m.room!.postId === sending.before) return;
  if (draft === sending.text) clearDraft(phone);
  // The same call again would be refused.
  Object.assign(choice, { page: 0, option: 'note', sending: null });
}

/** Takes every snapshot. */
export function receive(phone: Phone): void {
  const { v, m, dialog } = phone;
  const choice = phone.chosen.room;
  const scope = [v.campaign, m.id, m.alliance, v.season].join('/');
  if (scope !== choice.scope) {
    clearDraft(phone);
    Object.assign(choice, fresh(), { scope });
  }
  if (!m.room) {
    if (dialog === 'twRoom' || dialog === 'twMarkers') closeDialog(phone);
    return;
  }
  settle(phone);
  choice.page = Math.min(choice.page, pages(phone) - 1);
  read(phone);
}

export const screens = () => import('./screens.ts');

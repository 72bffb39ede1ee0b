/** What the player has written survives the one reload that an update of the game causes. */
import { keep, recall } from '../../../../shared/drawing/tab-storage.ts';
import type { Phone } from '../kit/phone.ts';

const KEPT = 'classic.varrow.drafts';

interface Drafts {
  /** Campaign and seat: nobody else finds them. */
  owner: string;
  alliance: string;
  /** The room forgets a draft that was written for another scope. */
  room: { draft: string; scope: string };
}

const ownerOf = ({ v, m }: Phone): string => `${v.campaign}/${m.id}`;

export function keepDrafts(phone: Phone): void {
  if (!phone.v) return;
  const { alliance, room } = phone.chosen;
  const drafts: Drafts = {
    owner: ownerOf(phone),
    alliance: alliance.name,
    room: { draft: room.draft, scope: room.scope },
  };
  keep(KEPT, JSON.stringify(drafts));
}

/** Gives back what was kept, once. */
export function recallDrafts(phone: Phone): void {
  const kept = recall(KEPT);
  if (!kept) return;
  keep(KEPT, null);
  const { owner, alliance, room } = JSON.parse(kept) as Drafts;
  if (owner !== ownerOf(phone)) return;
  phone.chosen.alliance.name = alliance;
  Object.assign(phone.chosen.room, room);
}

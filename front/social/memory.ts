import { keep, recall } from '../../shared/drawing/tab-storage.ts';
import type { Section } from './tables.ts';

/** Holds drafts over the one reload that an update of the game causes. */
const KEPT = 'varrow.drafts';

/** What the composer of a room holds before it is sent. */
export interface Draft {
  text: string;
  reply: string;
  report: string;
}

/** What the page remembers of these screens as long as it lives. */
interface Memory {
  /** Whose it is. */
  commander: string | undefined;
  section: Section;
  /** Id of the own alliance, 0 without one; nothing until the first snapshot. */
  alliance: number | undefined;
  /** Belongs to it only now, and has not seen its page yet. */
  joined: boolean;
  /** Key of the open room. */
  channel: string;
  /** By the room's identity, so that no text moves into another room. */
  drafts: Map<string, Draft>;
  /** Identity of the room whose message is on its way, and the words that were sent. */
  sent: { room: string; text: string } | null;
  /** Newest message of each room, by the room's identity. */
  newest: Map<string, number>;
  /** Asked for in the last request for a private conversation. */
  target: string;
}

const fresh = (commander?: string): Memory => ({
  commander,
  section: 'home',
  alliance: undefined,
  joined: false,
  channel: 'world',
  drafts: new Map(),
  sent: null,
  newest: new Map(),
  target: '',
});

export const memory: Memory = fresh();

/** Another player finds nothing of the one before. */
export function remember(commander: string | undefined): void {
  if (memory.commander === commander) return;
  Object.assign(memory, fresh(commander));
  const [owner, drafts] = JSON.parse(recall(KEPT) ?? '[]') as [string?, [string, Draft][]?];
  keep(KEPT, null);
  if (owner === commander && drafts) memory.drafts = new Map(drafts);
}

/** Messages begun in any room: the page is about to load itself again. */
export const keepDrafts = (): void => keep(KEPT, JSON.stringify([memory.commander, [...memory.drafts]]));

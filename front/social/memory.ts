import { keep, recall } from '../../shared/drawing/tab-storage.ts';
import { commanderOf } from '../kit/commander.ts';
import type { StateSnapshot } from '../snapshot.ts';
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
  /** Whose it is: name of the account, and who they are in their world. */
  user: string | undefined;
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
  /** The last message sent: identity of its room, its words, and the newest message that stood there before. */
  sent: { room: string; text: string; after: number } | null;
  /** Newest message of each room, by the room's identity. */
  newest: Map<string, number>;
  /** Asked for in the last request for a private conversation. */
  target: string;
}

const fresh = (user?: string, commander?: string): Memory => ({
  user,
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

/** Drafts of those in whose place the page shows somebody else, by the author's name. */
const left = new Map<string | undefined, Memory['drafts']>();

/** Another player finds nothing of the one before, who finds what they were writing when the page shows them again. */
export function remember(s: StateSnapshot): void {
  const { user } = s;
  const commander = commanderOf(s);
  if (memory.user === user && memory.commander === commander) return;
  if (memory.user !== user) left.set(memory.user, memory.drafts);
  const [owner, kept] = JSON.parse(recall(KEPT) ?? '[]') as [string?, [string, Draft][]?];
  keep(KEPT, null);
  const drafts = left.get(user) ?? new Map(owner === commander ? kept : []);
  left.delete(user);
  Object.assign(memory, fresh(user, commander), { drafts });
}

/** Messages begun in any room: the page is about to load itself again. */
export const keepDrafts = (): void => keep(KEPT, JSON.stringify([memory.commander, [...memory.drafts]]));

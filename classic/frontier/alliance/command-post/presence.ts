import type { Commander } from '../../ground/records.ts';

/** Which seats the host reported connected. Lives beside the world, so that no save and no command can claim it. */
interface PresenceRecord {
  /** Seats connected at the last report. */
  online: Set<string>;
  /** Human commander id to the play time at which he was first reported absent. */
  missing: Map<string, number>;
}

interface Seats {
  time: number;
  players: readonly Pick<Commander, 'id'>[];
}

const reports = new WeakMap<object, PresenceRecord>();

/** The host's last report, or nothing while it never reported. */
export function presence(w: object): PresenceRecord | undefined {
  return reports.get(w);
}

/** Takes the host's list of connected seats. May be called at any time: an unchanged list changes nothing. */
export function setPresence(w: Seats | null | undefined, ids: Iterable<string>): void {
  if (!w) return;
  const online = new Set(ids);
  const before = reports.get(w);
  if (before && unchanged(w, before, online)) return;
  const missing = new Map<string, number>();
  for (const { id } of w.players) {
    if (!online.has(id)) missing.set(id, before?.missing.get(id) ?? w.time);
  }
  reports.set(w, { online, missing });
}

/** Whether the seat is connected; null while the host never reported, which callers read as no information. */
export function seatOnline(w: object, id: string): boolean | null {
  return reports.get(w)?.online.has(id) ?? null;
}

function unchanged(w: Seats, before: PresenceRecord, online: Set<string>): boolean {
  if (before.online.size !== online.size) return false;
  for (const id of online) if (!before.online.has(id)) return false;
  // A seat that joined since the last report is in neither list yet.
  return w.players.every(({ id }) => online.has(id) || before.missing.has(id));
}

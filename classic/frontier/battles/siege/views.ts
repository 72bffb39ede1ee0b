import type { Commander, World } from '../../ground/records.ts';
import { impact } from '../garrison/rules.ts';
import { review } from '../tactics/review.ts';
import { liveTactics, type LiveTactics } from '../tactics/rules.ts';
import type { ReplayView, SiegeArchiveRecord } from './archive.ts';
import type { SiegeCombat } from './rules.ts';

/** Of its last 18 events, a running siege shows the last 6 and those of the last 1.5 s. */
const WINDOW = 18;
const ALWAYS = 6;
const RECENT = 1.5;

/** A running combat as every seat sees it. */
export function liveCombat(combat: SiegeCombat): SiegeCombat & LiveTactics {
  const latest = combat.events.slice(-WINDOW);
  const events = latest.filter(({ t }, i) => i >= latest.length - ALWAYS || t >= combat.t - RECENT);
  return { ...combat, ...liveTactics(combat), events };
}

/** A siege that is over. */
export interface SiegeEnd {
  /** The rally's id. */
  id: string;
  /** Play time of the settlement. */
  at: number;
  combat: SiegeCombat & LiveTactics;
}

/** Play seconds in which every seat gets a snapshot. */
const SHOWN = 1;
const ends = new WeakMap<World, SiegeEnd[]>();

/** Keeps the last figures for whoever watched: snapshots miss the closing blow, and only fighters get the recording. */
export function showEnd(w: World, id: string, combat: SiegeCombat): void {
  ends.set(w, [...justEnded(w), { id, at: w.time, combat: liveCombat(combat) }]);
}

export const justEnded = (w: World): SiegeEnd[] => (ends.get(w) ?? []).filter(({ at }) => w.time - at < SHOWN);

/** The seat's archived sieges; only the selected one carries its events. */
export function view(w: World, p: Commander): ReplayView {
  const row = ({ combat, ...record }: SiegeArchiveRecord) => ({
    ...record,
    ...(Object.hasOwn(p.siegeLosses, record.id) ? { outcome: p.siegeLosses[record.id] } : {}),
    review: review(combat, p.id),
    stanceImpact: impact(combat),
  });
  const records = w.archive.filter(({ id }) => p.replayIds.includes(id));
  const selected = records.find(({ id }) => id === p.selectedReplay);
  return { replays: records.map(row), replay: selected ? { ...row(selected), combat: selected.combat } : null };
}

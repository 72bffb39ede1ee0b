import { timedTasks } from '../progression/timed-tasks.ts';
import { refreshEvents } from '../numbers/daily-challenges.ts';
import { landYields } from '../numbers/economy/income.ts';
import { DAY, MAX_ABSENCE } from '../ground/lookups.ts';
import { departure, returnSummary } from './absence.ts';
import { migrate } from './migrate.ts';
import { produce } from './production.ts';
import type { Commander, World } from '../ground/records.ts';

/**
 * Loads a stored world after an absence of the host: cities went on working, the map stood still. Answers the seconds
 * credited. After any error the caller keeps its stored copy and drops this object.
 */
export function resume(w: World, now: number = Date.now()): number {
  migrate(w, now);
  if (!Number.isFinite(now) || now < 0) throw new Error('Invalid resume time');
  const then = Number.isFinite(w.savedAt) ? w.savedAt : now;
  const elapsed = Math.max(0, (now - then) / 1000);
  const seconds = Math.min(elapsed, MAX_ABSENCE);
  w.savedAt = Math.max(now, then);

  const departures = seconds > 0 ? w.players.map(departure) : [];
  creditAbsence(w, seconds);
  w.clock = Math.max(w.clock + elapsed - seconds, now / 1000);

  w.players.forEach((p, seat) => {
    shiftDeadlines(p, seconds);
    if (seconds > 0 && p.offline) {
      p.offline.food += Math.floor(p.food);
      p.offline.metal += Math.floor(p.metal);
      returnSummary(p, departures[seat]!, now, elapsed > seconds);
    } else {
      p.offline = null;
    }
    refreshEvents(w, p);
  });
  return seconds;
}

/** Slices end at midnight, so that a finished job counts for the challenges of its own day. */
function creditAbsence(w: World, seconds: number): void {
  const yields = landYields(w);
  for (let credited = 0; credited < seconds;) {
    const slice = Math.min(seconds - credited, DAY - (w.clock % DAY));
    for (const p of w.players) {
      if (credited === 0)
        p.offline = { seconds: Math.floor(seconds), food: -Math.floor(p.food), metal: -Math.floor(p.metal) };
      produce(w, p, w.time + credited, w.time + credited + slice, yields.get(p.id));
    }
    credited += slice;
    w.clock += slice;
    for (const p of w.players) refreshEvents(w, p);
  }
}

/** Play time did not move, so what is still running gets its credit as an earlier end. */
function shiftDeadlines(p: Commander, seconds: number): void {
  if (seconds <= 0) return;
  const running = [...timedTasks(p), ...p.factory.queue, ...(p.outskirts.job ? [p.outskirts.job] : [])];
  for (const task of running) {
    task.start -= seconds;
    task.end -= seconds;
  }
}

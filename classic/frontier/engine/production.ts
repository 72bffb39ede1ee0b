/*
 * Moves one commander's economy through play time. `produce` walks from start to end in slices,
 * each with one income rate, and calls `complete` at every cut, so that a finished job shows in
 * the rate of the next slice. Both work in place on the commander, while reports and mission
 * events go out through the world. `resume` calls `produce` for each player and each slice of an
 * absence.
 */
import { missionEvent } from '../missions/journal/rules.ts';
import * as astrolabe from '../progression/astrolabe/rules.ts';
import { recover } from '../progression/clinic/rules.ts';
import * as planner from '../progression/planner/rules.ts';
import * as outskirts from '../progression/outskirts/rules.ts';
import { TIERS } from '../progression/prestige/tables.ts';
import * as prestige from '../progression/prestige/rules.ts';
import * as muster from '../progression/muster/rules.ts';
import { completed } from '../progression/research/rules.ts';
import { nextShift, work } from '../progression/residents/rules.ts';
import { CORPS } from '../progression/specialists/tables.ts';
import { finishProgression, timedTasks } from '../progression/timed-tasks.ts';
import * as factory from '../progression/factory/rules.ts';
import { fieldServices } from '../battles/field-services.ts';
import { advance, progress } from '../numbers/daily-challenges.ts';
import { income, type Resources } from '../numbers/economy/income.ts';
import { buildCost, recruitTime } from '../numbers/economy/prices.ts';
import { report } from '../ground/messages.ts';
import type { Commander, World } from '../ground/records.ts';

/**
 * Play times are sums of fractions, so an end may land a hair behind the cut made for it: 0.1 +
 * 0.2 still counts as due at 0.3.
 */
const EPSILON = 1e-8;

/** Finishes every job due at play time `now`. The order matters: later jobs see what earlier ones brought. */
export function complete(w: World, p: Commander, now: number): void {
  factory.finish(p, now);

  const stage = astrolabe.complete(p, now);
  if (stage)
    report(w, p, `Astrolabe · ${stage.fr} · Construction terminée`, `Astrolabe · ${stage.en} · Construction complete`);

  const ceremony = prestige.complete(p, now);
  if (ceremony) {
    // The branch is a position among the entries of `CORPS`, so their order matters. Levels count
    // from 1: level 1 reads `TIERS[0]`.
    const corps = Object.values(CORPS)[ceremony.branch]!;
    const tier = TIERS[ceremony.level - 1]!;
    report(w, p, `${corps.fr} · Prestige ${tier.fr}`, `${corps.en} · ${tier.en} prestige`);
  }

  const district = outskirts.complete(p, now);
  if (district) {
    report(w, p, `${district.fr} · Rénovation terminée`, `${district.en} · Restoration complete`);
    missionEvent(w, p, 'buildDone');
  }

  recover(w, p, now, fieldServices);

  const trained = (count: number): void => {
    advance(p, 'train', count);
    missionEvent(w, p, 'trained', count);
  };
  // Kept from before the jobs finish: a forging that was here and is gone after the planner has
  // run is reported with this id and level.
  const { forging } = p;
  finishProgression(
    p,
    now,
    (id) => {
      progress(p, 'build');
      missionEvent(w, p, 'buildDone', 1, { id });
    },
    trained,
  );
  planner.pump(p, now, buildCost);
  if (forging && !p.forging) missionEvent(w, p, 'forgeDone', 1, { id: forging.id, level: forging.level });

  const { study } = p;
  if (study && study.end <= now + EPSILON) {
    // A study without a level yet counts as 0, so its first completion gives 1. `completed` runs
    // after the raise.
    p.research[study.id] = (p.research[study.id] ?? 0) + 1;
    completed(p, study.id);
    p.study = null;
    progress(p, 'build');
    missionEvent(w, p, 'researchDone', 1, { id: study.id });
  }

  muster.finish(p, now, recruitTime, trained);
}

/**
 * Credits income between two play times and finishes jobs on the way; income counts anew after each of them. `land` is
 * what the commander's sectors yield, when the caller has counted the board already.
 */
export function produce(w: World, p: Commander, start: number, end: number, land?: Resources): void {
  complete(w, p, start);
  for (let t = start; t < end;) {
    // From 0 to 100 with a shift 60 s off and a task ending at 40, the first slice stops at 40.
    // Ends at or before t are passed over, as they would make an empty slice.
    let until = Math.min(end, t + nextShift(p));
    const restoration = p.outskirts.job;
    if (restoration && restoration.end > t) until = Math.min(until, restoration.end);
    for (const task of timedTasks(p)) if (task.end > t) until = Math.min(until, task.end);
    // A cut that is not ahead of t would stand still for ever.
    if (!(until > t)) until = end;

    const rate = income(w, p, land);
    // Rates are per minute and times in seconds: 120 food a minute over 30 s adds 60.
    p.food += (rate.food * (until - t)) / 60;
    p.metal += (rate.metal * (until - t)) / 60;
    work(p, until - t);
    complete(w, p, until);
    t = until;
  }
}

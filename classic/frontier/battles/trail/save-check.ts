/*
 * Compares each player's breakthrough record with the season and the battles in progress, and
 * throws when they disagree. The record is tested before the run, and the run before the live leg,
 * because each later test reads fields that the earlier one has proved. Only then are the leg's
 * names and power written anew.
 */
import type { World } from '../../ground/records.ts';
import { type ExpeditionRun, level } from '../expedition/rules.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { GARAGE_LEVELS, MOST_CRATES, kits } from './tables.ts';
import { describe, preview, route, type TrailRecord } from './rules.ts';

const MOST = 1e9;

/** Refuses a save whose run, garage or live leg do not fit together; a live leg gets its current names. */
export function check(w: World): void {
  for (const p of w.players) {
    const legs = w.battles.filter((b) => b.id === p.id && b.expedition?.trail);
    const d = p.trail;
    // Without a record a player passes, unless a leg is live.
    if (d === undefined && legs.length === 0) continue;
    const sound =
      legs.length <= 1 &&
      soundRecord(w, d) &&
      soundRun(d!, legs.length) &&
      (legs.length === 0 || soundLeg(w, d!, legs[0]!));
    if (!sound) throw new Error('Invalid breakthrough');
    for (const b of legs) relabel(w, d!, b.expedition!);
  }
}

function relabel(w: World, d: TrailRecord, run: ExpeditionRun): void {
  // Later sources win, so the leg's own names replace any that `level` sets for the stage.
  Object.assign(run, level(run.stage), describe(run), { power: route(w, d).power });
}

function soundRecord(w: World, d: TrailRecord | undefined): boolean {
  return (
    isRecord(d) &&
    [d!.revision, d!.best, d!.scrap, d!.record].every((n) => isWhole(n, 0, MOST)) &&
    isWhole(d!.season, 0, w.season) &&
    d!.record <= d!.best &&
    soundLevels(d!.garage, GARAGE_LEVELS) &&
    soundCashOut(d!)
  );
}

function soundCashOut(d: TrailRecord): boolean {
  const { last } = d;
  if (last === null) return true;
  if (!isRecord(last) || typeof last.loss !== 'boolean') return false;
  if (!isWhole(last.legs, 0, d.best) || !isWhole(last.crates, 0, MOST_CRATES * last.legs)) {
    return false;
  }
  // `last.crates` is already halved after a loss, so the loss flag stays out; passing it would
  // halve twice.
  const { scrap, cores, tickets } = preview(last.crates);
  return last.scrap === scrap && last.cores === cores && last.tickets === tickets;
}

function soundRun(d: TrailRecord, live: number): boolean {
  const { run } = d;
  if (run === null) return live === 0;
  // `depart` counts the kit before the leg is won, so the boosts add up to `legs` at home and
  // `legs + 1` on the road. Each win brings at least one crate, hence the lower bound for cargo.
  return (
    isRecord(run) &&
    isWhole(run.legs, 0, d.best) &&
    isWhole(run.cargo, run.legs, MOST_CRATES * run.legs) &&
    soundLevels(run.boost, run.legs + 1) &&
    run.boost.reduce((sum, boost) => sum + boost, 0) === run.legs + live
  );
}

function soundLeg(w: World, d: TrailRecord, b: LaneBattle): boolean {
  const run = b.expedition!;
  const { leg, index, boxes, ranks } = run.trail!;
  const plan = route(w, d);
  const { boost } = d.run!;
  // A rank reaches at most `legs + 1` choices plus 12 garage levels. Comparing with the present
  // garage works because `order` refuses purchases while a leg is live.
  return (
    run.site === undefined &&
    run.road !== undefined &&
    leg === plan.leg &&
    run.stage === plan.stage &&
    b.power === plan.power &&
    isWhole(index, 0, kits.length - 1) &&
    boost[index]! > 0 &&
    isWhole(boxes, 0, 3) &&
    soundLevels(ranks, d.run!.legs + 13) &&
    ranks.every((rank, i) => rank === boost[i]! + d.garage[i]!)
  );
}

function soundLevels(levels: unknown, most: number): boolean {
  return Array.isArray(levels) && levels.length === kits.length && levels.every((n) => isWhole(n, 0, most));
}

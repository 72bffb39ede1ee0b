/*
 * Refuses a save whose tower record could not have come from the rules. For each player it checks
 * the heirlooms, the totals, the climb under way and every kept fight, and then hands the fights
 * to the league's check in the shape of a league with one player. The first broken rule throws,
 * and the tower rules here share one message.
 */
import { owns } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import * as heirlooms from '../../progression/heirlooms/rules.ts';
import * as league from '../league/save-check.ts';
import { MAX_STAT } from '../league/tables.ts';
import { isList, isWhole } from '../../../../shared/input-checks.ts';
import { boons, DAILY_BONUSES, FLOORS, HOUSES, ROUNDS } from './tables.ts';
import type { ArenaFighter, ArenaMatch } from '../league/records.ts';
import { ARCHIVED, fallen, fresh, type TowerRecord, type TowerRun } from './rules.ts';

function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid tower');
}

export function check(w: World): void {
  for (const p of w.players) {
    heirlooms.check(p);
    // A save without a tower record gets an empty one here and passes.
    const record = fresh(p);
    demand(Array.isArray(record.cleared) && record.cleared.length === HOUSES);
    demand(record.cleared.every((n) => isWhole(n, 0, FLOORS)));
    demand(isWhole(record.bonuses, 0, DAILY_BONUSES) && Number.isInteger(record.day));
    demand(isWhole(record.wins, 0, 1e9) && isList(record.archive, ARCHIVED));
    if (record.run) checkRun(p, record, record.run);
    // The live fight comes from the run and is not in the archive until it is settled, so both are
    // gathered.
    const live = record.run?.live ? [record.run.live] : [];
    for (const fight of [...live, ...record.archive]) checkFight(p, fight);
    league.check({ players: [{ id: p.id }], league: { live, invitations: [], archive: record.archive } });
  }
}

function checkRun(p: Commander, record: TowerRecord, run: TowerRun): void {
  const { house, floor, round, live, picks, team } = run;
  demand(isWhole(house, 0, HOUSES - 1) && isWhole(floor, 1, FLOORS) && isWhole(round, 0, ROUNDS - 1));
  demand(floor <= record.cleared[house]! + 1 && /^climb\d+$/.test(run.key));
  // Winning raises the round before the next boon is chosen. In round 1 a rest therefore has no
  // pick and a live fight has one; a rest in round 0 would need -1 and is refused.
  demand(Array.isArray(picks) && picks.length === (live ? round : round - 1));
  demand(picks.every((id) => Object.hasOwn(boons, id)));
  // At least one fighter must stand, since a squad that has fallen entirely has lost its climb.
  demand(isList(team, 5) && team.length && !team.every(fallen));
  for (const u of team) {
    demand(u && owns(p, u.id) && isWhole(u.current, 0, u.hp));
    for (const n of [u.hp, u.attack, u.skill, u.tempo]) demand(isWhole(n, 1, MAX_STAT));
    demand(isWhole(u.openShield ?? 0, 0, MAX_STAT) && isWhole(u.openEnergy ?? 0, 0, 100));
  }
  if (!live) return;
  demand(live.house === house && live.floor === floor && live.round === round);
  const frozen = live.teams?.[0];
  // The run's team does not change during a fight, so it must equal the copy that begin made, slot
  // by slot.
  demand(Array.isArray(frozen) && frozen.length === team.length && frozen.every((u, i) => same(u, team[i]!)));
}

function checkFight(p: Commander, fight: ArenaMatch): void {
  demand(fight && fight.spire === true && fight.ids?.[0] === p.id && fight.stage > 0);
  demand(isWhole(fight.house, 0, HOUSES - 1) && isWhole(fight.floor, 1, FLOORS));
  demand(isWhole(fight.round, 0, ROUNDS - 1) && /^spire\d+$/.test(fight.id));
}

/**
 * Compares field by field with strict equality. The key counts catch a field that just one of them
 * has.
 */
function same(a: ArenaFighter, b: ArenaFighter): boolean {
  const keys = Object.keys(a) as (keyof ArenaFighter)[];
  return keys.length === Object.keys(b).length && keys.every((key) => a[key] === b[key]);
}

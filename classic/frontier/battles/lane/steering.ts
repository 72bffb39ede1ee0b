import { BUILDING_GAINS } from '../../ground/gains.ts';
import { isFoe } from '../../ground/lane-combat.ts';
import type { World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from './rules.ts';
import { lanePower, type Team } from './power.ts';
import { lvl } from '../../numbers/armies.ts';
import { rand } from '../../../../shared/random-stream.ts';
import { style } from '../../numbers/rivals/pacing.ts';
import { relicGain } from '../../progression/relic-forge/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import * as elite from '../elite/rules.ts';
import { log, through } from '../road/rules.ts';
import { hit } from './hit.ts';

const BURST_SECONDS = 9;
const LEAST_BURST_SECONDS = 3;

/** The squad's area attack. Refused while it recharges, or without an enemy on the road. */
export function burst(w: World, b: LaneBattle, team: Team): boolean {
  if (w.time < b.burstReady || !b.objects.some(isFoe)) return false;
  const damage = Math.ceil(
    urban.rate(team, 'burst') *
      lanePower(b, team) *
      (0.8 + 0.22 * team.squad.length) *
      (1 +
        (BUILDING_GAINS.hangar / 100) * team.buildings.hangar +
        0.18 * lvl(team, 'luna') +
        0.13 * lvl(team, 'helios')),
  );
  for (const o of b.objects) if (o.kind !== 'gate') hit(w, b, o, damage);
  log(b).bursts += 1;
  const pace = 1 + 0.12 * lvl(team, 'echo') + 0.06 * lvl(team, 'spark') + relicGain(team, 'hourglass');
  b.burstReady = w.time + Math.max(LEAST_BURST_SECONDS, BURST_SECONDS / pace);
  b.burstAt = b.t;
  return true;
}

/**
 * Steers a column that nobody steers. Computer commanders look only now and then and sometimes misjudge; the draws
 * come in the order look, skip, misjudge. Humans' battles draw nothing.
 */
export function autopilot(w: World, b: LaneBattle, team: Team): void {
  if (team.bot && !looks(w, b, team)) return;
  const gates = b.objects.filter((o) => o.kind === 'gate').sort(byWorth(b));
  const foes = b.objects.filter(isFoe).sort((a, z) => z.y - a.y);
  if (team.bot && misjudges(w, b, team, gates)) gates.reverse();

  const gate = gates.at(0);
  const target = gate && gate.y > 0.58 ? gate : (foes.at(0) ?? gate);
  if (target) b.aim = target.x;

  const run = b.expedition;
  if (run) {
    if (run.drop && run.drop.y > 0.59 && !foes.some((foe) => foe.y > 0.56)) b.aim = run.drop.x;
    elite.autopilot(b);
  }
  dodge(b, b.titan?.warning);
  dodge(b, run?.warning);
  if (b.titan?.armored || run?.armored) return;
  if (foes.length > 1 || foes.some((foe) => foe.kind === 'boss' || foe.y > 0.53)) burst(w, b, team);
}

function looks(w: World, b: LaneBattle, team: Team): boolean {
  if (b.t < (b.lookAt ?? 0)) return false;
  const { delay, miss } = style(team);
  b.lookAt = b.t + (0.24 + rand(w) * 0.38) * delay;
  return rand(w) >= 0.32 * miss;
}

/** A pair side by side is judged once, however long it stays on the road. */
function misjudges(w: World, b: LaneBattle, team: Team, gates: LaneObject[]): boolean {
  const [left, right] = gates;
  if (!left || !right || Math.abs(left.y - right.y) > 0.05) return false;
  const pair = `${left.value}|${right.value}`;
  if (pair !== b.gateAt) {
    b.gateAt = pair;
    b.misread = rand(w) < 0.52 * style(team).miss;
  }
  return b.misread === true;
}

/** Best gate first; on a rescue the beacons come before all others. */
function byWorth(b: LaneBattle): (a: LaneObject, z: LaneObject) => number {
  const rescue = b.expedition?.site !== undefined;
  return (a, z) =>
    (rescue ? Number(z.beacon === true) - Number(a.beacon === true) : 0) ||
    through(b.count, z.value) - through(b.count, a.value);
}

function dodge(b: LaneBattle, warning: { x: number } | null | undefined): void {
  if (warning) b.aim = warning.x >= 0.5 ? 0.17 : 0.83;
}

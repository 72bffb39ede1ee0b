/*
 * Works out what a headquarters can set against an attack, and takes the losses of a fight. The
 * idle troops, their roster and their stats are gathered once and feed both the garrison and the
 * leadership share; walls and guards are added on top without depending on them. Losses take a
 * separate path: protection and care shrink them, the clinic admits them, and a column is then cut
 * down in place.
 */
import {
  formationEffects,
  formationSize,
  free,
  idle,
  inField,
  lvl,
  protection,
  squadFor,
  withSquad,
} from '../../numbers/armies.ts';
import { guardPower } from '../../numbers/cohesion.ts';
import type { Commander, World } from '../../ground/records.ts';
import { admit, type CasualtyOutcome } from '../../progression/clinic/rules.ts';
import * as eras from '../../progression/eras/rules.ts';
import { recovery } from '../../progression/hero-mastery/rules.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import * as research from '../../progression/research/rules.ts';
import {
  garrisonPower,
  type SpecialistRoster,
  type UnitStats,
  unitStats,
} from '../../progression/specialists/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import { projectLevel } from '../../ground/sides.ts';
import { defenders } from '../garrison/rules.ts';
import type { March } from '../march/rules.ts';
import { commandFactor, guards, homeSiege } from './columns.ts';
import { PROJECT_GAINS } from '../../territory/season/tables.ts';

/** Where the defence of a headquarters comes from. Integers. */
export interface DefenseParts {
  walls: number;
  troops: number;
  allies: number;
  leadership: number;
}

/** The preset of the troops at home: they follow no army's doctrine. */
const HOME = -1;

/**
 * A multiplier: it scales the garrison in full, but the leadership share at half weight.
 */
const bastions = (p: Commander): number => research.policy(p, 'bastions');

/** The troops at home. */
interface HomeTroops {
  count: number;
  roster: SpecialistRoster;
  stats: UnitStats;
}

/**
 * Count, roster and stats describe the same moment, so a result that is handed to `baseDefense`
 * must be renewed once troops leave or fall.
 */
export function homeTroops(w: World, p: Commander): HomeTroops {
  const count = free(w, p);
  const roster = idle(w, p);
  return { count, roster, stats: unitStats(p, HOME, roster, count) };
}

/** The defence of a commander's headquarters; fills `detail` when given. */
export function baseDefense(
  w: World,
  p: Commander,
  detail: Partial<DefenseParts> | null = null,
  { count, stats }: HomeTroops = homeTroops(w, p),
): number {
  const { hq, walltower, lab } = p.buildings;
  // Stays fractional until the troops are rounded below. Protection enters by its square root, as
  // in `commandFactor`.
  const garrison =
    count *
    bastions(p) *
    garrisonPower(p) *
    (1 + 0.035 * research.rank(p, 'tactics') + 0.03 * (lab - 1)) *
    stats.power *
    Math.sqrt(stats.protection);
  // A flat sum that an empty headquarters keeps: hq 4 and walltower 3 give 4 + 8 + 18 = 30 before
  // bonuses.
  const walls =
    4 +
    urban.bonus(p, 'walls') +
    outskirts.bonus(p, 'defense') +
    PROJECT_GAINS.home * projectLevel(w, p, 'bastions') +
    2 * hq +
    6 * walltower;
  const troops = Math.round(0.9 * garrison);
  let allies = 0;
  for (const guard of guards(w, p)) allies += guardPower(w, p, guard);
  const leadership = localLeadership(w, p, count, stats);
  if (detail) Object.assign(detail, { walls, troops, allies, leadership });
  return walls + troops + allies + leadership;
}

/** What heroes on duty at home add to local troops. Guards never receive it. */
function localLeadership(w: World, p: Commander, count: number, stats: UnitStats): number {
  const { hq, command, walltower } = p.buildings;
  if (hq < 4 || count <= 0) return 0;
  const siege = homeSiege(w, p);
  // Once a siege stands here, its `localCommand` decides whether the heroes count.
  if (siege && !siege.localCommand) return 0;
  const squad = defenders(p, inField(w, p), formationSize(p));
  if (!squad.length) return 0;

  // The difference leaves just what the heroes add; the part that an empty squad has as well is
  // not counted.
  const extra = Math.max(0, commandFactor(withSquad(p, squad)) - commandFactor(withSquad(p, [])));
  // Grows from 1/7 at headquarters 4 to 1 at level 10. It multiplies after the cap of 1.3, so at
  // level 4 the whole ratio stays below 0.19.
  const readiness = Math.min(1, (hq - 3) / 7);
  const facilities = Math.min(1, (command + walltower) / 50);
  const fortification = 1 + 0.5 * (bastions(p) * garrisonPower(p) - 1);
  const front = 1 + 0.005 * formationEffects(squad).front;
  const troops = 1 + 0.34 * (Math.sqrt(stats.protection) - 1);
  const ratio = readiness * Math.min(1.3, (0.675 + 0.22 * facilities) * fortification * front * troops);
  return Math.round(count * stats.power * extra * ratio);
}

/** Removes the losses of a march, or of the garrison at home when there is none. */
export function casualties(
  w: World,
  p: Commander,
  march: March | null,
  count: number,
  fraction: number,
): CasualtyOutcome {
  const team = march && squadFor(p, march.army);
  const care = team
    ? 0.035 * lvl(team, 'jade') + 0.02 * lvl(team, 'patch') + recovery(team)
    : eras.bonus(p, 'hospices');
  // At most 80 percent of the losses are averted, however good the care.
  const saved = Math.min(0.8, 0.1 + 0.035 * p.buildings.hospital + 0.013 * research.rank(p, 'medicine') + care);
  const roster = march ? (march.roster ?? {}) : idle(w, p);
  const total = march ? march.regular : free(w, p);
  const units = unitStats(p, march ? march.army : HOME, roster, total).protection;
  const shield = (team ? protection(team) : 1) * units;
  // Rounded up, so a small positive share still costs one soldier, and capped at `count` because
  // the fraction may exceed 1. With count 100, fraction 0.5, saved 0.2 and shield 1.5 this is
  // ceil(26.67) = 27.
  const lost = Math.min(count, Math.ceil((count * fraction * (1 - saved)) / shield));
  const outcome = admit(p, roster, total, lost);
  // `admit` has already used the total from before the losses. `count` must follow `regular`; for
  // the garrison there is no column to reduce.
  if (march) {
    march.regular -= lost;
    march.count = march.regular;
  }
  return outcome;
}

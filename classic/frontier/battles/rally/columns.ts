import { bonus, lvl, protection, squadFor } from '../../numbers/armies.ts';
import { cooperation } from '../../numbers/cohesion.ts';
import { ally, player, tileOf } from '../../ground/lookups.ts';
import { report } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import { protectedPair } from '../../alliance/embassy/pacts.ts';
import { type CasualtyOutcome, outcomeText } from '../../progression/clinic/rules.ts';
import { type SpecialistRoster, unitStats } from '../../progression/specialists/rules.ts';
import { sideOf } from '../../ground/sides.ts';
import * as drone from '../../progression/drone/rules.ts';
import { type March, march, travelTime } from '../march/rules.ts';
import { liveCombat } from '../siege/views.ts';
import type { Rally, RallySummary } from './rules.ts';
import { MOST_HELPERS, SHARED_BONUS } from './tables.ts';

/** The marches stationed as guards at the commander's headquarters, whoever owns them. */
export const guards = (w: Pick<World, 'marches'>, p: Pick<Commander, 'home'>): March[] =>
  w.marches.filter(({ kind, tile }) => kind === 'guard' && tile === p.home);

/** The columns of a rally. They are ordinary marches that carry its id. */
export const contingent = (w: Pick<World, 'marches'>, rally: Pick<Rally, 'id'>): March[] =>
  w.marches.filter(({ rallyId }) => rallyId === rally.id);

/** The first siege that stands on the commander's headquarters. */
export const homeSiege = (w: Pick<World, 'rallies'>, p: Pick<Commander, 'home'>): Rally | undefined =>
  w.rallies.find(({ phase, tile }) => phase === 'siege' && tile === p.home);

/** Whether p may attack q's headquarters. p's own shield plays no part. */
export const hostile = (w: World, p: Commander, q: Commander | null | undefined): q is Commander =>
  !!q && !ally(p, q) && q.shieldUntil <= w.time && !protectedPair(w, sideOf(p), sideOf(q));

/** The command strength of a squad; with the defaults, its leadership alone. */
export const commandFactor = (team: Commander, count = 1, units = 1): number =>
  count * bonus(team) * units * Math.sqrt(protection(team)) * (1 + 0.05 * team.squad.length + 0.03 * lvl(team, 'bram'));

/** The siege strength of `count` troops of one army with that roster. */
export function strength(p: Commander, army: number, count: number, roster: SpecialistRoster = {}): number {
  const units = unitStats(p, army, roster, count).power;
  return Math.round(commandFactor(squadFor(p, army), drone.strength(p, army) * count, units));
}

/** Seconds until the slowest of these columns arrives. */
export function rallyTravel(w: World, units: readonly March[]): number {
  let longest = 0;
  for (const { id, from, tile, army, roster, regular } of units) {
    longest = Math.max(longest, travelTime(w, player(w, id)!, from, tile, army, roster, regular));
  }
  return longest;
}

/** Everybody leaves at once and arrives together. */
export function depart(w: World, rally: Rally): void {
  const columns = contingent(w, rally);
  rally.phase = 'march';
  rally.start = w.time;
  rally.end = w.time + rallyTravel(w, columns);
  for (const column of columns) {
    column.kind = 'siege';
    column.start = rally.start;
    column.end = rally.end;
  }
}

/** Removes a march and brings its troops home. */
export function sendHome(w: World, m: March): void {
  w.marches = w.marches.filter((other) => other !== m);
  const p = player(w, m.id);
  // The columns of a forming rally are still at home.
  if (!p || m.kind === 'rally') return;
  const { id, key, army, regular, tile, roster = {} } = m;
  if (m.kind !== 'siege' && m.kind !== 'reinforce' && m.kind !== 'attack') {
    march(w, p, tile, p.home, 'return', army, regular, null, roster);
    return;
  }
  // On the road it turns back where it stands, so the way home takes as long as the way so far.
  w.marches.push({
    id,
    key,
    army,
    regular,
    from: tile,
    tile: p.home,
    start: w.time - (m.end - w.time),
    end: w.time + (w.time - m.start),
    kind: 'return',
    count: regular,
    cargo: null,
    roster,
  });
}

/** No rally sets out against a shield: where one stands now, another attack was faster. */
const BREACHED = [
  ' Ce QG vient de subir une brèche : son bouclier le protège.',
  ' This HQ was just breached: its shield protects it.',
] as const;

export function disband(w: World, rally: Rally, cancelled = false): void {
  const shield = player(w, tileOf(w, rally.tile).owner)?.shieldUntil ?? 0;
  const [fr, en] = shield > w.time ? BREACHED : ['', ''];
  for (const column of contingent(w, rally)) {
    if (cancelled) report(w, player(w, column.id)!, `Opération annulée.${fr}`, `Operation cancelled.${en}`);
    sendHome(w, column);
  }
  w.rallies = w.rallies.filter((other) => other !== rally);
}

/** Recalls one column of a rally that has not reached its target. */
export function withdraw(w: World, m: March): boolean {
  const rally = w.rallies.find(({ id }) => id === m.rallyId);
  if (!rally) return false;
  sendHome(w, m);
  const rest = contingent(w, rally);
  const led = rest.some(({ id }) => id === rally.leader);
  if (!rest.length || (rally.phase === 'forming' && !led)) disband(w, rally, true);
  else if (!led) rally.leader = rest[0]!.id;
  return true;
}

/** Reports a siege with its losses to one commander, and adds them to its record of the siege. */
export function siegeReport(
  w: World,
  rally: Rally,
  p: Commander,
  outcome: CasualtyOutcome,
  fr: string,
  en: string,
): void {
  report(w, p, `${fr} · ${outcomeText(outcome)}`, `${en} · ${outcomeText(outcome, true)}`);
  p.reports[0]!.outcome = outcome;
  if (p.bot) return;
  const losses = (p.siegeLosses[rally.id] ??= { survived: 0, wounded: 0, dead: 0 });
  losses.survived += outcome.survived;
  losses.wounded += outcome.wounded;
  losses.dead += outcome.dead;
}

/** The public form of a rally, less its `impact`. */
export function rallySummary(w: World, rally: Rally): RallySummary {
  const { combat, ...fields } = rally;
  const members = contingent(w, rally).map(({ id, army, count, power = 0 }) => ({ id, army, count, power }));
  const helpers = new Set(members.map(({ id }) => id)).size - 1;
  const leader = player(w, rally.leader);
  const together = helpers > 0 && leader ? cooperation(w, leader) : 0;
  let power = 0;
  for (const member of members) power += member.power;
  power = Math.round(power * (1 + SHARED_BONUS * Math.min(MOST_HELPERS, Math.max(0, helpers)) + together));
  return { ...fields, power, members, ...(combat ? { combat: liveCombat(combat) } : {}) };
}

/*
 * Declares, scores and settles wars between two alliances. declareWar, which rivalWar also uses
 * for the computers, puts a war into w.tarrowen.wars; captures and sieges then add points as they
 * happen, pulses adds those for held land and objectives, and settle reads the totals, pays and
 * removes the war. Pulses that are due must therefore have run before settle. Code that adds
 * points to a side has to raise its total by the same amount, because the load check compares the
 * sum.
 */
import { declares, recordOrder } from '../../alliance/command-post/rules.ts';
import { protectedPair } from '../../alliance/embassy/pacts.ts';
import { cancelDiplomacy } from '../../alliance/embassy/rules.ts';
import type { FieldServices } from '../../battles/field-services.ts';
import type { Rally } from '../../battles/rally/rules.ts';
import type { SiegeSide } from '../../battles/siege/rules.ts';
import { faction, factions, player, tileOf } from '../../ground/lookups.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { activeUnits } from '../../ground/siege-combat.ts';
import { holder, holds, network, roads, type SupplyNetwork, UNREACHED } from '../network/rules.ts';
import { territoryChanged } from '../season/crown.ts';
import { credit, memberOf, sideName } from '../../ground/sides.ts';
import { isScored, reportAlliance } from '../season/rules.ts';
import { regionOf } from '../../ground/geography.ts';
import {
  EPS,
  FIRST_PULSE,
  HISTORY_LIMIT,
  PLAN_CAPTURES,
  PULSE_EVERY,
  TRUCE,
  WAR_FINAL,
  WAR_LENGTH,
  WAR_MUSTER,
} from '../season/tables.ts';
import { addOnce, type AllianceWar, completePlan, type WarSide } from './plans.ts';
import { CAPTURE, CONQUEST, CONTROL, FINAL_TIMES, REGIONAL, SHARE, SIEGE_HELD, SIEGE_WON } from './tables.ts';

export type WarPhase = 'prepare' | 'advance' | 'final' | 'legacy';

type Span = Pick<AllianceWar, 'start' | 'end' | 'legacy'>;

/**
 * A border second belongs to the later phase, and a time past the end still answers 'final'.
 */
export function warPhase(war: Span, time: number): WarPhase {
  if (war.legacy) return 'legacy';
  if (time < war.start + WAR_MUSTER) return 'prepare';
  return time < war.end - WAR_FINAL ? 'advance' : 'final';
}

/** Play time at which the present phase ends. */
export function phaseEnd(war: Span, time: number): number {
  const phase = warPhase(war, time);
  if (phase === 'prepare') return war.start + WAR_MUSTER;
  return phase === 'advance' ? war.end - WAR_FINAL : war.end;
}

export function freshSide(id: string): WarSide {
  return { id, land: 0, sieges: 0, control: 0, bonus: 0, total: 0, taken: [], bases: [], active: [] };
}

const atPeace = (w: World, alliance: { war?: unknown; truceUntil?: number }): boolean =>
  !alliance.war && !((alliance.truceUntil ?? 0) > w.time);

export function declareWar(w: World, p: Commander, target: string, s: EngineServices): boolean {
  const a = faction(w, p.alliance);
  const b = faction(w, target);
  if (!a || !b || a === b || !declares(w, p) || !atPeace(w, a) || !atPeace(w, b)) return false;
  // The time left must hold a full war; exactly WAR_LENGTH is enough. The checks come before the
  // first change, so a refusal leaves no half-declared war.
  if (w.left < WAR_LENGTH || protectedPair(w, a.id, b.id)) return false;

  cancelDiplomacy(w, s, a.id, b.id);
  // One value goes into the war and into both alliances, because the load check compares them for
  // strict equality.
  const end = w.time + WAR_LENGTH;
  a.war = { id: b.id, end };
  b.war = { id: a.id, end };
  recordOrder(w, p, `Guerre contre ${b.name}`, `War against ${b.name}`);
  w.tarrowen.wars.push({
    start: w.time,
    end,
    next: w.time + FIRST_PULSE,
    front: contestedCity(w, a.id, b.id),
    sides: [freshSide(a.id), freshSide(b.id)],
  });
  for (const { id } of [a, b]) {
    reportAlliance(
      w,
      id,
      `${a.name} contre ${b.name} · Guerre déclarée. Mobilisation de ${WAR_MUSTER} s.`,
      `${a.name} vs ${b.name} · War declared. Muster for ${WAR_MUSTER} s.`,
      s,
    );
  }
  return true;
}

/** The computer alliances' attempt to declare a war. */
export function rivalWar(w: World, s: EngineServices): boolean {
  const ready = factions(w).filter((alliance) => atPeace(w, alliance));
  const rivals = ready.filter(({ bot }) => bot);
  // Leaves before the first draw, so a world without a computer alliance at peace keeps its random
  // sequence.
  if (!rivals.length || ready.length < 2) return false;
  const a = rivals[Math.floor(s.rand(w) * rivals.length)]!;
  // A computer alliance may be chosen in spite of resting members; another one needs at least one
  // member who is not resting.
  const eligible = ready.filter(
    (b) => b !== a && !protectedPair(w, a.id, b.id) && (b.bot || memberOf(w, b.id).some(({ resting }) => !resting)),
  );
  if (!eligible.length) return false;
  const b = eligible[Math.floor(s.rand(w) * eligible.length)]!;
  const leader = player(w, a.leader);
  return leader !== undefined && declareWar(w, leader, b.id, s);
}

/** A city within reach of both alliances: it should cost them alike, and be neither's own nor the last war's. */
export function contestedCity(w: World, a: string, b: string): number | null {
  const net = network(w);
  const wayA = roads(w, net, a).captures;
  const wayB = roads(w, net, b).captures;
  const last = w.tarrowen.history[0]?.front;
  let best: number | null = null;
  let lowest = Infinity;
  for (const site of net.sites) {
    const x = wayA[site]!;
    const y = wayB[site]!;
    if (tileOf(w, site).kind !== 'city' || x === UNREACHED || y === UNREACHED) continue;
    const owner = holder(net, w.tiles[site]);
    // A difference in distance weighs three times: 4 and 6 captures give 3 * 2 + 6 = 12, while 7
    // and 7 give 7 and win. If one of the two alliances owned the even city, 6 more would make it
    // 13 and it would lose.
    const weight =
      3 * Math.abs(x - y) + Math.max(x, y) + (owner === a || owner === b ? 6 : 0) + (site === last ? 4 : 0);
    // On a tie the city that comes earlier in net.sites stays.
    if (weight >= lowest) continue;
    best = site;
    lowest = weight;
  }
  return best;
}

/** The running war in which the alliance can earn points now. */
function currentWar(w: World, alliance: string | null | undefined): AllianceWar | undefined {
  if (!alliance) return undefined;
  return w.tarrowen.wars.find((war) => isScored(w, war) && war.sides.some(({ id }) => id === alliance));
}

/**
 * To be called after every capture, once the tile has its new owner.
 * Answers the war points earned.
 */
export function tarrowenCapture(
  w: World,
  p: Commander,
  tile: Tile,
  previous: Commander | null | undefined,
  s: FieldServices,
): number | undefined {
  territoryChanged(w);
  credit(w, p, 'captures', 1);
  if (tile.kind === 'city' && !p.bot) s.missionEvent(w, p, 'tarrowenCity', 1, { tile: tile.id });
  const war = currentWar(w, p.alliance);
  if (!war) return undefined;

  const side = war.sides.find(({ id }) => id === p.alliance)!;
  const enemy = war.sides.find((other) => other !== side)!;
  // Comes before the check for repeats: retaking a sector earns no points, but it still makes the
  // commander a participant who shares in the reward.
  addOnce(side.active, p.id);
  if (side.taken.includes(tile.id)) return undefined;
  side.taken.push(tile.id);
  const regional = war.front !== null && regionOf(w, tile) === regionOf(w, tileOf(w, war.front));
  // A sector taken from a third alliance or from nobody is a plain capture. From the enemy and in
  // the front's region it gives 6 + 2 = 8.
  const points = (previous?.alliance === enemy.id ? CONQUEST : CAPTURE) + (regional ? REGIONAL : 0);
  side.land += points;
  side.total += points;

  const { plan } = side;
  // Repeated captures have returned above, so a sector scored before the plan was chosen cannot
  // count for it later. In a war without a front the region does not matter.
  if (plan?.id === 'advance' && !plan.done && (regional || war.front === null)) {
    addOnce(plan.tiles, tile.id);
    addOnce(plan.members, p.id);
    // completePlan can leave the plan open, as when one member acted alone; the next new sector
    // then asks again.
    if (plan.tiles.length >= PLAN_CAPTURES) completePlan(w, side, plan.members, s);
  }
  return points;
}

/** To be called when a headquarters siege is resolved. */
export function tarrowenSiege(w: World, rally: Rally, target: Commander, won: boolean, s: FieldServices): void {
  const combat = rally.combat!;
  const present = (side: SiegeSide) => new Set(activeUnits(combat, side).map(({ id }) => id));
  for (const id of present(won ? 'attack' : 'defense')) credit(w, { id }, won ? 'sieges' : 'defenses', 1);

  const war = currentWar(w, rally.alliance);
  const attack = war?.sides.find(({ id }) => id === rally.alliance);
  const defense = war?.sides.find(({ id }) => id === target.alliance);
  // A siege outside this war ends here, with its stats already counted.
  if (!attack || !defense || attack === defense) return;
  const raiders = combat.attackers.map(({ id }) => id);
  for (const id of raiders) addOnce(attack.active, id);
  for (const id of present('defense')) addOnce(defense.active, id);
  // Stands before the check of bases, so a headquarters that was scored earlier can still complete
  // the operation.
  if (won && attack.plan?.id === 'siege') completePlan(w, attack, raiders, s);

  const winner = won ? attack : defense;
  // Each side keeps its own list: one headquarters can give 8 to its defenders and later 15 to the
  // raiders, but neither of them twice.
  if (winner.bases.includes(target.id)) return;
  winner.bases.push(target.id);
  const points = won ? SIEGE_WON : SIEGE_HELD;
  winner.sieges += points;
  winner.total += points;
}

/** One control pulse: linked land and objectives give points, the latter twice as many in the final phase. */
function pulse(w: World, war: AllianceWar, net: SupplyNetwork): void {
  // Judged by the pulse's due time and not by w.time, so a pulse that runs late keeps its weight.
  // One due exactly when the final phase starts still counts once.
  const times = war.next > war.end - WAR_FINAL + EPS ? FINAL_TIMES : 1;
  for (const side of war.sides) {
    const team = net.teams.get(side.id);
    if (!team) continue;
    const front = war.front !== null && holds(w, net, side.id, war.front);
    const objectives = CONTROL.city * team.cities + (team.capital ? CONTROL.capital : 0) + (front ? CONTROL.front : 0);
    // Land is capped and not doubled: 9 linked sectors and objectives worth 26 give 6 + 26 = 32,
    // and in the final phase 6 + 52 = 58.
    const points = Math.min(CONTROL.land, team.land) + objectives * times;
    side.control += points;
    side.total += points;
  }
  // Steps on from the due time, so late ticks do not shift the pulses that follow.
  war.next += PULSE_EVERY;
}

/** Runs the pulses that are due, up to the war's end. */
export function pulses(w: World, war: AllianceWar, net: SupplyNetwork): void {
  if (war.legacy) return;
  // EPS makes up for summed time slices that stop just short of a due time; without it the pulse
  // at the very end could be lost. After a long step several pulses run on the same network.
  while (war.next <= war.end + EPS && war.next <= w.time + EPS) pulse(w, war, net);
}

/** Ends a war: truce, rewards and history. */
export function settle(w: World, war: AllianceWar, s: EngineServices): void {
  const { wars, history, wins } = w.tarrowen;
  const [a, b] = war.sides;
  const winner = a.total === b.total ? null : a.total > b.total ? a : b;
  const rows = war.sides.map(({ id, total }) => ({ name: sideName(w, id), total }));
  if (!war.legacy) {
    // Newest first, as contestedCity reads the last front from entry 0.
    history.unshift({ season: w.season, at: w.time, front: war.front, sides: rows });
    history.length = Math.min(history.length, HISTORY_LIMIT);
  }
  const result = rows.map(({ name, total }) => `${name} ${total}`).join(' / ');
  for (const side of war.sides) {
    const alliance = faction(w, side.id);
    if (!alliance) continue;
    alliance.war = null;
    if (war.legacy) continue;
    alliance.truceUntil = w.time + TRUCE;
    if (side === winner) wins.push(side.id);
    reward(w, side, winner, result, s);
  }
  // The war must still be in the list: indexOf would else answer -1 and splice would remove the
  // last one.
  wars.splice(wars.indexOf(war), 1);
}

function reward(w: World, side: WarSide, winner: WarSide | null, result: string, s: EngineServices): void {
  const members = memberOf(w, side.id);
  // Taken from the present members, so someone who has left the alliance gets nothing and does not
  // shrink the others' shares.
  const active = members.filter(({ id }) => side.active.includes(id));
  const won = side === winner;
  const cores = won ? SHARE.victory.cores : SHARE.cores;
  const tickets = won ? SHARE.victory.tickets : 0;
  const fr = won ? 'Victoire' : winner ? 'Défaite' : 'Égalité';
  const en = won ? 'Victory' : winner ? 'Defeat' : 'Draw';
  for (const p of members) {
    const earned = active.includes(p);
    if (earned) {
      p.cores += cores;
      p.tickets += tickets;
    }
    if (earned && won) {
      // Seven participants get 42 points each and the remaining 6 lapse. The divisor is at least
      // 1, since p is among the active here.
      s.score(w, p, Math.floor(SHARE.victory.points / active.length));
      credit(w, p, 'wars', 1);
      if (!p.bot) s.missionEvent(w, p, 'warWin');
    }
    if (p.bot) continue;
    s.report(
      w,
      p,
      `${fr} · ${result}${earned ? ` · +${cores} cristaux, +${tickets} billets` : ' · Aucune participation'}`,
      `${en} · ${result}${earned ? ` · +${cores} crystals, +${tickets} tickets` : ' · No participation'}`,
    );
  }
}

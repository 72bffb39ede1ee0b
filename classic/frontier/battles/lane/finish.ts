/*
 * Settles a lane battle once it is over. A battle with an expedition goes to one of four run
 * settlements, which pay out and file a result with zero losses. The others first work out
 * casualties, have them admitted and send the survivors home, then split into hunt, victory and
 * withdrawal. The steps share the battle object: its outcome must be stored before the report is
 * filed, because the report otherwise counts all regulars as survivors.
 */
import type { Commander, World } from '../../ground/records.ts';
import type { ExpeditionRun } from '../expedition/rules.ts';
import type { Team } from './power.ts';
import { type LaneLoot, laneReport } from './report.ts';
import type { LaneBattle } from './rules.ts';
import { finishMarch } from '../../alliance/joint-front/rules.ts';
import { lvl, protection, squadFor } from '../../numbers/armies.ts';
import { progress } from '../../numbers/daily-challenges.ts';
import { player, tileOf } from '../../ground/lookups.ts';
import { report, tell } from '../../ground/messages.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import * as research from '../../progression/research/rules.ts';
import { admit, outcomeText } from '../../progression/clinic/rules.ts';
import { awardExperience, recovery } from '../../progression/hero-mastery/rules.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import { unitStats } from '../../progression/specialists/rules.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import * as trail from '../trail/rules.ts';
import * as elite from '../elite/rules.ts';
import * as expedition from '../expedition/progress.ts';
import { fieldServices } from '../field-services.ts';
import { march } from '../march/rules.ts';
import { awardTerritory } from './capture.ts';

/** Most of a battle's losses that care can give back. */
const MOST_RECOVERY = 0.8;

/** Ends a battle for good, also for whoever retreats. Callers stop handling it at once. */
export function finish(w: World, b: LaneBattle, won: boolean, retreats = false): void {
  // Removal goes by identity and comes before the commander lookup, so a battle without a
  // commander still leaves the world. Filtering builds a new array, so a loop that is stepping
  // through the old list skips nothing.
  w.battles = w.battles.filter((other) => other !== b);
  const p = player(w, b.id);
  if (!p) return;
  const team = squadFor(p, b.army);
  if (b.expedition) finishRun(w, p, team, b, b.expedition, won);
  else finishBattle(w, p, team, b, won, retreats);
}

/** Runs are fought from home: nobody is lost and nobody marches. */
function finishRun(w: World, p: Commander, team: Team, b: LaneBattle, run: ExpeditionRun, won: boolean): void {
  // The order decides which settlement wins when a run has several traits. The site is compared
  // with undefined because site 0 would otherwise count as no site.
  if (run.trail) finishLeg(w, p, b, run, won);
  else if (run.site !== undefined) finishRescue(w, p, team, b, run, won);
  else if (run.road?.elite) finishElite(w, p, team, b, run, won);
  else finishStage(w, p, team, b, run, won);
}

function finishLeg(w: World, p: Commander, b: LaneBattle, run: ExpeditionRun, won: boolean): void {
  // Settling comes first because the report carries its loot. Unlike the other runs, a leg skips
  // announce and so sends no separate message.
  const loot = trail.settle(w, p, b, won, fieldServices);
  const fr = `${run.fr} · ${won ? 'Cargaison à sécuriser' : 'Repli'}`;
  const en = `${run.en} · ${won ? 'Cargo at risk' : 'Withdrawal'}`;
  laneReport(w, p, b, won, 0, fr, en, loot);
}

function finishRescue(w: World, p: Commander, team: Team, b: LaneBattle, run: ExpeditionRun, won: boolean): void {
  // Winning and clearing are separate: a won fight may still lack crews. Only clearing pays
  // experience, for example 12 + 5 = 17 at stage 5.
  const { cleared, loot } = outskirts.settle(p, b, won);
  if (cleared) awardExperience(p, team.squad, 12 + run.stage);
  const [fr, en] = cleared
    ? ['Quartier libéré', 'District freed']
    : won
      ? ['Équipes manquantes', 'Missing crews']
      : ['Repli', 'Withdrawal'];
  // Passes cleared in place of won, so a victory with missing crews is filed as not won and earns
  // no victory rewards in laneReport.
  announce(
    w,
    p,
    b,
    cleared,
    `${run.fr} · ${fr} · Équipes sauvées · ${run.beacons}`,
    `${run.en} · ${en} · Crews rescued · ${run.beacons}`,
    loot,
  );
}

function finishElite(w: World, p: Commander, team: Team, b: LaneBattle, run: ExpeditionRun, won: boolean): void {
  const loot = elite.settle(p, b, won);
  // Cores in the loot decide here, not the victory itself: a win that brings none pays no
  // experience.
  if (loot.cores) awardExperience(p, team.squad, 10 + run.stage);
  const fr = won ? `${run.medals}/3 médailles` : 'Repli';
  const en = won ? `${run.medals}/3 medals` : 'Withdrawal';
  announce(w, p, b, won, `Élite ${run.stage} · ${fr}`, `Elite ${run.stage} · ${en}`, loot);
}

function finishStage(w: World, p: Commander, team: Team, b: LaneBattle, run: ExpeditionRun, won: boolean): void {
  const settled = expedition.settle(p, b, won);
  const loot: LaneLoot = settled.loot;
  // The route is logged on every win, even when stage experience is due. Practice is paid only if
  // that experience is zero, so a hero is not paid twice for one battle.
  const fresh = won ? expedition.logRoute(p, team.squad, run.stage) : [];
  if (settled.xp > 0) awardExperience(p, team.squad, settled.xp);
  else if (fresh.length > 0) loot.practice = practise(p, fresh, run.stage);
  if (won && p.journal?.shared) {
    missionEvent(w, p, 'roadWin', 1);
    progress(p, 'wins');
  }
  if (settled.first) missionEvent(w, p, 'expedition', 1);
  const fr = won ? `${run.stars} / 3 ★` : 'Repli';
  const en = won ? `${run.stars} / 3 ★` : 'Withdrawal';
  announce(
    w,
    p,
    b,
    won,
    `Expédition ${run.stage} · ${fr} · effectif récupéré`,
    `Expedition ${run.stage} · ${en} · troops recovered`,
    loot,
  );
}

/** Teaches each hero a stage that is new to it; answers what each really learned. */
function practise(p: Commander, heroes: string[], stage: number): Record<string, number> {
  const learned: Record<string, number> = {};
  for (const hero of heroes) {
    // Measures the real gain instead of trusting the amount asked for: 40 before and 52 after
    // records 12. Heroes who gained nothing stay out of the result.
    const before = p.experience[hero] ?? 0;
    awardExperience(p, [hero], expedition.practiceXP(stage));
    const gain = (p.experience[hero] ?? 0) - before;
    if (gain > 0) learned[hero] = gain;
  }
  return learned;
}

function announce(w: World, p: Commander, b: LaneBattle, won: boolean, fr: string, en: string, loot: LaneLoot): void {
  laneReport(w, p, b, won, 0, fr, en, loot);
  report(w, p, fr, en);
}

/** A battle away from home: counts the losses, sends the survivors back, then hands out the result. */
function finishBattle(w: World, p: Commander, team: Team, b: LaneBattle, won: boolean, retreats: boolean): void {
  // Losses are taken from the regulars alone. With 100 regulars and 8 losses, 92 march home,
  // however many troops the gates had added to the lane.
  const losses = casualties(p, team, b, won);
  b.outcome = admit(p, b.roster, b.regular, losses);
  const frLoss = outcomeText(b.outcome);
  const enLoss = outcomeText(b.outcome, true);
  march(w, p, b.tile, p.home, 'return', b.army, b.regular - losses, null, b.roster);

  if (b.titan) {
    const { damage } = b.titan;
    // The result tells one sum: only what the titan lost counts.
    if (b.roadLog) b.roadLog.damage = damage;
    // One to 64 damage gives 2 experience, 650 gives 12, and from 1820 on the cap of 30 holds.
    if (damage > 0) awardExperience(p, team.squad, Math.min(30, 2 + Math.floor(damage / 65)));
    const fr = `Chasse · ${damage} dégâts`;
    const en = `Hunt · ${damage} damage`;
    // Needs damage from this battle as well as a titan at zero, so a squad that never hurt it gets
    // no kill. Anything else is filed as null, not as a defeat.
    const slain = damage > 0 && w.titan.hp === 0;
    laneReport(w, p, b, slain ? true : null, losses, fr, en);
    report(w, p, `${fr} · ${frLoss}`, `${en} · ${enLoss}`);
  } else if (won) {
    awardTerritory(w, p, tileOf(w, b.tile), b, losses, frLoss, enLoss, true);
  } else {
    finishMarch(w, b, false);
    withdrawals.note(w, p, b.tile, retreats);
    laneReport(w, p, b, false, losses, 'Repli', 'Withdrawal');
    tell(w, p, `Repli · ${frLoss}`, `Withdrawal · ${enLoss}`);
  }
}

/** Only the commander's own troops can fall: allied support and gate gains were never his. */
function casualties(p: Commander, team: Team, b: LaneBattle, won: boolean): number {
  // A hospital at level 5 with no other help gives 0.13 + 0.175 = 0.305. The cap leaves at least a
  // fifth of the fallen unrecovered.
  const recovered = Math.min(
    MOST_RECOVERY,
    0.13 +
      outskirts.bonus(p, 'recovery') / 100 +
      0.035 * p.buildings.hospital +
      0.013 * research.rank(p, 'medicine') +
      0.035 * lvl(team, 'jade') +
      0.02 * lvl(team, 'patch') +
      recovery(team),
  );
  // Hunts and victories pay for troops lost on the road; a defeat pays for the whole starting
  // force, even if the road cost nothing. Protection divides only the defeat, since collide
  // already applied it to losses from columns.
  const fallen = b.titan ? 0.16 * b.loss : won ? 0.45 * b.loss : (0.48 * b.initial) / protection(team);
  const armour = unitStats(p, b.army, b.roster, b.regular).protection;
  // Rounding up makes any fraction cost a whole soldier. The cap matters because road losses can
  // include troops gained at gates and so exceed the starting force.
  return Math.min(b.initial, Math.ceil((fallen * (1 - recovered)) / armour));
}

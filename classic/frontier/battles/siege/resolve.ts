import { free } from '../../numbers/armies.ts';
import { progressAlliance } from '../../numbers/cohesion.ts';
import { score } from '../../numbers/economy/payment.ts';
import { ally, faction, player } from '../../ground/lookups.ts';
import { renew } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import { activeUnits } from '../../ground/siege-combat.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import { victory } from '../../missions/journeys/rules.ts';
import { awardExperience } from '../../progression/hero-mastery/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import { safeStock } from '../../progression/refinery-and-vault.ts';
import { earn } from '../../progression/veterans/rules.ts';
import { tarrowenSiege } from '../../territory/war/rules.ts';
import { fieldServices } from '../field-services.ts';
import type { March } from '../march/rules.ts';
import { contingent, disband, guards, rallySummary, sendHome, siegeReport, strength } from '../rally/columns.ts';
import { baseDefense, casualties } from '../rally/defense.ts';
import type { Rally } from '../rally/rules.ts';
import { archiveCombat } from './archive.ts';
import type { SiegeCombat, SiegeFighter } from './rules.ts';
import { showEnd } from './views.ts';

/** Play seconds that a breached headquarters is shielded, and that rivals spare its human. */
const SHIELD = 120;
const RESPITE = 480;
/** Defenders at home who never fall. */
const SAFE_TROOPS = 5;

/** Season points for a headquarters, by its level; an alliance at war gets them twice. */
const POINTS = { base: 20, level: 4, war: 2 };
/** What of these points the defender gets for an even fight that he held, and each guard's own. */
const HELD_SHARE = 0.5;
const GUARD_POINTS = 5;
/** Most food and metal that attackers carry off, by the headquarters' level, and their share of what is not safe. */
const LOOT = { base: 45, level: 10, share: 0.12 };
/** Camps within this factor of each other have fought a contest. */
const CONTEST = 4;

/** Losses as a share of the troops, by outcome for the attack. */
const LOSSES = {
  home: { won: 0.26, lost: 0.07 },
  guard: { won: 0.3, lost: 0.09 },
  attacker: { won: 0.1, lost: 0.33 },
};

/** A siege as its settlement sees it. Strengths are those of now, not of the combat's pools. */
interface Outcome {
  w: World;
  rally: Rally;
  target: Commander;
  /** True when the headquarters was breached; equal pools hold it. */
  won: boolean;
  attack: number;
  defense: number;
  /** How every report of the siege begins. */
  prefix: string;
}

interface Spoils {
  food: number;
  metal: number;
  points: number;
}

/** Settles a finished siege: outcome, spoils, losses, rewards, archive; then everybody goes home. */
export function resolveSiege(w: World, rally: Rally, target: Commander): void {
  const combat = rally.combat!;
  const columns = contingent(w, rally);
  const watch = guards(w, target);
  const outcome: Outcome = {
    w,
    rally,
    target,
    won: combat.attack > combat.defense,
    attack: rallySummary(w, rally).power,
    defense: baseDefense(w, target),
    prefix: `${player(w, rally.leader)!.name} → ${target.name} · ${combat.attack} / ${combat.defense} · `,
  };
  const { won, attack, defense } = outcome;
  const spoils = plunder(outcome);
  settleHome(outcome, spoils);
  for (const guard of watch) settleGuard(outcome, guard);
  settleAttackers(outcome, columns, spoils);
  rewardVictors(outcome, combat);
  progressAlliance(w, rally, target, won, attack, defense);
  archiveCombat(w, rally, target, won);
  tellOnlookers(outcome, combat);
  showEnd(w, rally.id, combat);
  tarrowenSiege(w, rally, target, won, fieldServices);
  disband(w, rally);
}

/** Takes the attackers' prize out of the headquarters, or pays the defender who held it. */
function plunder({ w, rally, target, won, attack, defense }: Outcome): Spoils {
  const { hq } = target.buildings;
  const atWar = !!target.alliance && faction(w, rally.alliance)?.war?.id === target.alliance;
  const points = (POINTS.base + POINTS.level * hq) * (atWar ? POINTS.war : 1);
  if (!won) {
    score(w, target, Math.floor((points * HELD_SHARE * attack) / defense));
    return { food: 0, metal: 0, points: 0 };
  }
  const safe = safeStock(target);
  const share = (stock: number) =>
    Math.max(0, Math.min(LOOT.base + LOOT.level * hq, Math.floor((stock - safe) * LOOT.share)));
  const spoils = { food: share(target.food), metal: share(target.metal), points };
  target.food -= spoils.food;
  target.metal -= spoils.metal;
  target.shieldUntil = w.time + SHIELD;
  if (!target.bot) {
    target.raidsAfter = w.time + RESPITE;
    target.resting = true;
  }
  return spoils;
}

function settleHome({ w, rally, target, won, prefix }: Outcome, { food, metal }: Spoils): void {
  const exposed = Math.max(0, free(w, target) - SAFE_TROOPS);
  const losses = casualties(w, target, null, exposed, won ? LOSSES.home.won : LOSSES.home.lost);
  const fr = won ? `Brèche · bouclier ${SHIELD} s` : 'Défense réussie';
  const en = won ? `Breached · shield ${SHIELD} s` : 'Defense held';
  siegeReport(
    w,
    rally,
    target,
    losses,
    `${prefix}${fr} · −${food} vivres · −${metal} métal`,
    `${prefix}${en} · −${food} food · −${metal} metal`,
  );
}

function settleGuard({ w, rally, won, attack, defense, prefix }: Outcome, guard: March): void {
  const p = player(w, guard.id)!;
  const losses = casualties(w, p, guard, guard.regular, won ? LOSSES.guard.won : LOSSES.guard.lost);
  guard.power = strength(p, guard.army, guard.regular, guard.roster);
  if (!won) score(w, p, Math.ceil((GUARD_POINTS * attack) / defense));
  const fr = won ? 'Repli des renforts' : 'Renforts en poste';
  const en = won ? 'Reinforcements withdrawing' : 'Reinforcements holding';
  siegeReport(w, rally, p, losses, prefix + fr, prefix + en);
  if (won || guard.regular <= 0) sendHome(w, guard);
}

/** Shares are taken in turn from what is left, so that they add up to the whole. */
function settleAttackers({ w, rally, won, prefix }: Outcome, columns: March[], spoils: Spoils): void {
  const left = { ...spoils };
  let total = columns.reduce((sum, { power = 0 }) => sum + power, 0);
  for (const column of columns) {
    const p = player(w, column.id)!;
    const weight = column.power ?? 0;
    const take = (key: keyof Spoils): number => {
      const part = Math.round((left[key] * weight) / total);
      left[key] -= part;
      return part;
    };
    const food = take('food');
    const metal = take('metal');
    const points = take('points');
    total -= weight;
    const losses = casualties(w, p, column, column.regular, won ? LOSSES.attacker.won : LOSSES.attacker.lost);
    p.food += food;
    p.metal += metal;
    score(w, p, points);
    siegeReport(
      w,
      rally,
      p,
      losses,
      `${prefix}${won ? 'Victoire' : 'Repoussés'} · +${food} vivres · +${metal} métal · +${points} pts`,
      `${prefix}${won ? 'Victory' : 'Repelled'} · +${food} food · +${metal} metal · +${points} pts`,
    );
  }
}

/** Allies who were told that it begins, and took no part, hear how it ended. */
function tellOnlookers({ w, rally, target, won, prefix }: Outcome, { attackers, defenders }: SiegeCombat): void {
  const informed = new Set([target.id, rally.requester, ...[...attackers, ...defenders].map(({ id }) => id)]);
  const leader = rally.group ? player(w, rally.leader) : null;
  for (const p of w.players) {
    if (informed.has(p.id) || !(ally(p, target) || ally(p, leader))) continue;
    const [fr, en] = won ? ['Brèche', 'Breached'] : ['Défense réussie', 'Defense held'];
    renew(w, p, `siege ${rally.leader} ${target.id}`, prefix + fr, prefix + en);
  }
}

const VETERAN_EXPERIENCE = 18;
const HERO_EXPERIENCE = { alone: 18, together: 26 };
const SERVICE_MARKS = 3;
/** Siege seconds that earn a unit its service marks. */
const SERVICE_TIME = 3;

/** Pays the humans of the winning camp for a fight worth the name. */
function rewardVictors(outcome: Outcome, combat: SiegeCombat): void {
  const { w, rally, won, attack, defense } = outcome;
  const winners = activeUnits(combat, won ? 'attack' : 'defense');
  const victors = new Set(winners.map(({ id }) => id));
  const together = victors.size > 1;
  const contested = Math.min(attack, defense) * CONTEST >= Math.max(attack, defense);
  const fought = won || attack * CONTEST >= defense;
  for (const id of victors) {
    const p = player(w, id);
    if (!p || p.bot) continue;
    const units = winners.filter((unit) => unit.id === id);
    for (const { heroes, branch } of units) {
      victory(p, heroes);
      if (branch && fought) earn(p, branch, VETERAN_EXPERIENCE);
    }
    if (contested) awardMarks(p, rally, combat, units);
    missionEvent(w, p, 'siegeWin', 1, { tile: rally.tile });
    if (together) missionEvent(w, p, 'teamWin', 1, { tile: rally.tile });
    const heroes = units.flatMap((unit) => unit.heroes);
    if (fought) awardExperience(p, heroes, together ? HERO_EXPERIENCE.together : HERO_EXPERIENCE.alone);
  }
}

function awardMarks(p: Commander, rally: Rally, combat: SiegeCombat, units: SiegeFighter[]): void {
  const least = Math.min(SERVICE_TIME, combat.t);
  const served = units.filter(({ joined = 0 }) => combat.t - joined >= least);
  const branches = served.flatMap(({ unitPlan }) => unitPlan?.qualifying ?? []);
  const marks = prestige.award(p, [...new Set(branches)], SERVICE_MARKS);
  if (!marks.length) return;
  const losses = (p.siegeLosses[rally.id] ??= { survived: 0, wounded: 0, dead: 0 });
  losses.marks = marks;
}

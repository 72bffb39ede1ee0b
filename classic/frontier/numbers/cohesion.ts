import type { March } from '../battles/march/rules.ts';
import type { Rally } from '../battles/rally/rules.ts';
import { faction } from '../ground/lookups.ts';
import type { Alliance, Cohesion, Commander, World } from '../ground/records.ts';
import { activeUnits } from '../ground/siege-combat.ts';

/** Points for the ranks 1 to 8; the last is the most an alliance can have. */
export const milestones = [4, 10, 18, 28, 40, 54, 70, 88];
const MOST_POINTS = 88;

/** Play seconds in which one headquarters earns an alliance cohesion only once. */
export const REST = 180;
/** Points for a headquarters taken together, and for one held together. */
export const POINTS = { attack: 3, defense: 2 } as const;
/** Bonus of each rank, per cent, and what whoever reaches one receives. */
export const RANK_BONUS = 2;
export const REWARD = { cores: 8, tickets: 1 } as const;

/** What an alliance earned by fighting sieges together, from its points. */
export function cohesion(xp = 0): Cohesion {
  const rank = milestones.filter((points) => points <= xp).length;
  return { rank, xp, next: milestones[rank] ?? null, bonus: RANK_BONUS * rank };
}

/** The cohesion bonus of the commander's alliance, as a fraction. Alliances of old saves have none yet. */
export const cooperation = (w: World, p: Pick<Commander, 'alliance'>): number =>
  ((p.alliance && faction(w, p.alliance)?.cohesion?.bonus) || 0) / 100;

/** What a guard adds to the headquarters of p. */
export const guardPower = (w: World, p: Pick<Commander, 'alliance'>, march: Pick<March, 'power'>): number =>
  Math.round((march.power ?? 0) * (1 + cooperation(w, p)));

/** Cohesion for the side that won a siege together. Runs after the siege reports, which it completes. */
export function progressAlliance(
  w: World,
  rally: Rally,
  target: Commander,
  won: boolean,
  attack: number,
  defense: number,
): void {
  if (!won && attack * 4 < defense) return;
  const fighters = activeUnits(rally.combat!, won ? 'attack' : 'defense');
  const members = new Set(fighters.map(({ id }) => id));
  const humans = w.players.filter(({ id }) => members.has(id));
  const alliance = faction(w, won ? rally.alliance : target.alliance);
  if (members.size < 2 || !humans.length || !alliance || !isFresh(w, alliance, target)) return;

  const { xp, rank } = alliance.cohesion;
  const gain = Math.min(won ? POINTS.attack : POINTS.defense, MOST_POINTS - xp);
  alliance.cohesion = cohesion(Math.min(MOST_POINTS, xp + gain));
  for (const p of humans) celebrate(p, alliance.cohesion.rank, rank, gain);
}

/** Notes the headquarters, unless it has earned this alliance cohesion a moment ago. */
function isFresh(w: World, alliance: Alliance, target: Commander): boolean {
  alliance.recent = (alliance.recent ?? []).filter(({ until }) => until > w.time);
  if (alliance.recent.some(({ id }) => id === target.id)) return false;
  alliance.recent.push({ id: target.id, until: w.time + REST });
  return true;
}

function celebrate(p: Commander, rank: number, before: number, gain: number): void {
  const rewarded = rank > before && !p.cohesionClaims.includes(rank);
  if (rewarded) {
    p.cohesionClaims.push(rank);
    p.cores += REWARD.cores;
    p.tickets += REWARD.tickets;
  }
  const [latest] = p.reports;
  if (before === milestones.length || !latest) return;
  latest.fr += ` · Cohésion +${gain} · rang ${rank}${rewarded ? ` · +${REWARD.cores} cristaux, +${REWARD.tickets} billet` : ''}`;
  latest.en += ` · Cohesion +${gain} · rank ${rank}${rewarded ? ` · +${REWARD.cores} crystals, +${REWARD.tickets} ticket` : ''}`;
}

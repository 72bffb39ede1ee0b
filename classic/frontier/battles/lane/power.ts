import type { Commander } from '../../ground/records.ts';
import type { LaneBattle } from './rules.ts';
import { bonus, lvl } from '../../numbers/armies.ts';
import { factor } from '../../events/laurels/rules.ts';
import { unitStats } from '../../progression/specialists/rules.ts';
import { fury } from '../powers/rules.ts';

/** A commander with the battle's army as the active squad. */
export type Team = Commander;

/** Lets every scheduled object that is due step onto the road. */
export function spawn(b: LaneBattle): void {
  while (b.events[0] && b.events[0].at <= b.t) {
    const event = b.events.shift()!;
    const hp = event.hp ?? 0;
    b.objects.push({ ...event, y: 0.02, hp, maxHp: hp, value: event.value ?? '' });
  }
}

/** The extra share of a gate's gain. */
export function gateBonus(team: Pick<Team, 'squad' | 'heroes' | 'stars' | 'skills'>): number {
  return Math.min(0.4, 0.03 * lvl(team, 'sylva'));
}

/** What squad and troops make of one soldier. Dear to ask, and the same during a whole step. */
export interface SquadPower {
  squad: number;
  units: number;
}

export function squadPower(b: LaneBattle, team: Team): SquadPower {
  return { squad: bonus(team), units: unitStats(team, b.army, b.roster, b.regular).power };
}

/** The column's attack power. Count and fury change within a step, so they are read at every use. */
export function lanePower(b: LaneBattle, team: Team, { squad, units } = squadPower(b, team)): number {
  return factor(b, 'assault') * fury(b) * b.count * squad * units;
}

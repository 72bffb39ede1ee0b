import { sum } from '../../../shared/arithmetic.ts';
import type { OrderPlan, SiegeOrder, SiegeRound, SiegeSide, SiegeUnit } from '../../snapshot.ts';
import { terrainOrder, orders } from '../../ground/siege-orders.ts';
import { cast } from '../../world/siege/rules.ts';
import { EACH_FORT, GAINS, GROUND, WALLS } from '../../world/siege/tables.ts';

/** A detachment as it stands in a siege; `points` were won in the skill games. */
export interface Fighter {
  side: SiegeSide;
  plan: OrderPlan;
  points: number;
}

interface SiegeOutcome {
  won: boolean;
  atk: number;
  def: number;
  endurance: number;
  rounds: SiegeRound[];
}

const counters = Object.fromEntries(orders.map(({ id, counters: beaten }) => [id, beaten]));

/** The land's own strength, which fights by the ground's order and gains nothing. */
export const militia = (fort: number): number => GROUND + EACH_FORT * fort;

/** Points of the attack and of the defence before the first round. */
function startingPoints(attack: readonly Fighter[], guards: readonly Fighter[], fort: number): [number, number] {
  const power = sum(guards.map(({ side }) => side.power));
  // A power of 100 must not cost a point for the binary 115.00000000000001.
  const garrison = Math.ceil(Number((((100 + WALLS) / 100) * power).toFixed(6)));
  return [
    sum(attack.map(({ side, points }) => side.power + points)),
    militia(fort) + garrison + sum(guards.map(({ points }) => points)),
  ];
}

/** Share of the enemy's power that fights by the order which this one beats. */
function countered(order: SiegeOrder, enemy: readonly [SiegeOrder, number][]): number {
  const all = sum(enemy.map(([, power]) => power));
  const beaten = sum(enemy.filter(([other]) => other === counters[order]).map(([, power]) => power));
  return all ? beaten / all : 0;
}

/** What a detachment has gained so far, in hundredths of a point: only the sums are rounded. */
interface Gain {
  all: number;
  skill: number;
  /** Whole points already credited to its heroes. */
  credited: number;
}

const points = (hundredths: number): number => Math.round(hundredths / 100);

function fight(
  { side, plan }: Fighter,
  gain: Gain,
  round: 0 | 1 | 2,
  terrain: SiegeOrder,
  enemy: readonly [SiegeOrder, number][],
): SiegeUnit {
  const order = plan[round];
  const { name, player, count, power, heroes } = side;
  const base = order === 'balance' ? GAINS.steady : GAINS.daring + (order === terrain ? GAINS.favoured : 0);
  const skill = cast(heroes, order, round);
  const before = points(gain.all);
  const fromSkill = power * (skill?.percent ?? 0);
  gain.all += power * (base + GAINS.counter * countered(order, enemy)) + fromSkill;
  gain.skill += fromSkill;
  const bonus = points(gain.all) - before;
  const unit: SiegeUnit = { name, player, count, power, order, bonus };
  if (!skill) return unit;
  const credit = Math.min(bonus, Math.max(0, points(gain.skill) - gain.credited));
  gain.credited += credit;
  return { ...unit, skill: { ...skill, points: credit } };
}

/** Three rounds on a land. Nothing here is left to chance, so the report explains every point. */
export function resolve(
  sector: number,
  fort: number,
  attack: readonly Fighter[],
  guards: readonly Fighter[],
): SiegeOutcome {
  const terrain = terrainOrder(sector);
  const start = startingPoints(attack, guards, fort);
  const score: [number, number] = [...start];
  const noGain = (): Gain => ({ all: 0, skill: 0, credited: 0 });
  const gains = [attack.map(noGain), guards.map(noGain)] as const;
  const rounds = ([0, 1, 2] as const).map((round): SiegeRound => {
    const orderOf = ({ side, plan }: Fighter): [SiegeOrder, number] => [plan[round], side.power];
    const attackers = attack.map(orderOf);
    const defenders = [...guards.map(orderOf), [terrain, militia(fort)] as [SiegeOrder, number]];
    const units = [
      attack.map((fighter, i) => fight(fighter, gains[0][i]!, round, terrain, defenders)),
      guards.map((fighter, i) => fight(fighter, gains[1][i]!, round, terrain, attackers)),
    ] as const;
    const dealt = ([0, 1] as const).map((i) => {
      const gained = sum(units[i].map(({ bonus }) => bonus));
      score[i] += gained;
      // The start is spread over the three rounds.
      return gained + Math.round((start[i] * (round + 1)) / 3) - Math.round((start[i] * round) / 3);
    }) as [number, number];
    return { terrain, atk: score[0], def: score[1], attack: units[0], defense: units[1], dealt, hp: [0, 0] };
  });
  const [atk, def] = score;
  const endurance = Math.max(atk, def);
  const hp: [number, number] = [endurance, endurance];
  for (const round of rounds) {
    hp[0] -= round.dealt[1];
    hp[1] -= round.dealt[0];
    round.hp = [...hp];
  }
  return { won: atk > def, atk, def, endurance, rounds };
}

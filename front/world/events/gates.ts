/** Garrisons under siege whose rampart can be defended, and which encounters are hunted. */
import type { Encounter, RampartThreat, PlayerSnapshot, WorldArmy } from '../../snapshot.ts';
import { NEEDED, PERFECT } from '../games/tables.ts';

/** A threat to one of the player's garrisons. */
export interface RampartGate {
  army: WorldArmy;
  threat: RampartThreat;
  enemyName: string;
}

/** The siege that ends first comes first; in one siege the strongest garrison, where a bonus counts most. */
export function ramparts(s: PlayerSnapshot): RampartGate[] {
  const names = new Map(s.social.alliances.map(({ id, name }) => [id, name]));
  return s.world.armies
    .filter(({ player }) => player === s.player.id)
    .flatMap((army) =>
      (army.ramparts ?? []).map((threat) => ({
        army,
        threat,
        enemyName: names.get(threat.enemy) ?? `Alliance ${threat.enemy}`,
      })),
    )
    .sort((a, b) => a.threat.until - b.threat.until || b.army.power - a.army.power);
}

export const isFinished = ({ threat }: RampartGate): boolean => threat.score === PERFECT.rampart;

export const playable = (gate: RampartGate, clock: number): boolean =>
  !isFinished(gate) && gate.threat.until - clock >= NEEDED.rampart;

export const gateKey = ({ army, threat }: RampartGate): string => `${army.id}-${threat.enemy}-${threat.until}`;

export const quarry = ({ kind }: Encounter): boolean => kind === 'creature' || kind === 'boss';

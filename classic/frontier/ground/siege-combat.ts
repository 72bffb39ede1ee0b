import type { CombatEvent, SiegeCombat, SiegeFighter, SiegePools, SiegeSide } from '../battles/siege/rules.ts';

/** The fighters of a camp that have not left. */
export function activeUnits(combat: Pick<SiegeCombat, 'attackers' | 'defenders'>, side: SiegeSide): SiegeFighter[] {
  return (side === 'attack' ? combat.attackers : combat.defenders).filter((unit) => unit.left === undefined);
}

function hp(combat: SiegePools): SiegePools {
  const { attack, defense, attackMax, defenseMax } = combat;
  return { attack, defense, attackMax, defenseMax };
}

/** Logs a change after it was applied to the pools, and hands out the event for fields of its own. */
export function combatEvent(
  combat: SiegeCombat,
  side: SiegeSide,
  unit: Pick<SiegeFighter, 'id' | 'army'>,
  hero: string | null,
  kind: CombatEvent['kind'],
  amount: number,
  fr: string,
  en: string,
): CombatEvent {
  const event: CombatEvent = {
    t: combat.t,
    side,
    id: unit.id,
    army: unit.army,
    hero,
    kind,
    amount,
    ...hp(combat),
    fr,
    en,
  };
  combat.events.push(event);
  return event;
}

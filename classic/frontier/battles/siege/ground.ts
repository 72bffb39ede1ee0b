import type { SiegeCombat } from './rules.ts';

/** Where the headquarters of a computer's alliance stand; players have the fortress of their age. */
export const arenaOf = (alliance: string | null): SiegeCombat['arena'] =>
  alliance === 'ash' ? 'caldera' : alliance === 'frost' ? 'glacier' : 'rampart';

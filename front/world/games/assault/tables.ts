import { SECONDS } from '../tables.ts';

/** A captain's power on the assault course, by the captain's branch. */
interface AssaultPower {
  name: string;
  effect: string;
  color: string;
}

/** Points of a gate or a flag, which a hazard takes; and more of them with an assault captain. */
export const WORTH = 10;
export const DASH = 5;

export const powers: Record<string, AssaultPower> = {
  guard: { name: 'Bouclier', effect: 'Les varrows ne retirent aucun point.', color: '#52ceff' },
  assault: { name: 'Élan', effect: `Chaque porte ou étendard vaut ${WORTH + DASH} points.`, color: '#ffbc47' },
  scout: { name: 'Portée', effect: 'Tu peux saisir les portes et étendards de plus loin.', color: '#85ffb1' },
};

export const STEPS_A_SECOND = 30;
export const TICKS = STEPS_A_SECOND * SECONDS.assault;
/** A captain's power lasts so many seconds, and steps. */
export const POWER_SECONDS = 4;
export const POWER_TICKS = STEPS_A_SECOND * POWER_SECONDS;

import { SECONDS } from '../tables.ts';

/** A captain's power on the assault course, by the captain's branch. */
interface AssaultPower {
  name: string;
  effect: string;
  color: string;
}

export const powers: Record<string, AssaultPower> = {
  guard: { name: 'Bouclier', effect: 'Les varrows ne retirent aucun point.', color: '#52ceff' },
  assault: { name: 'Élan', effect: 'Chaque porte ou étendard vaut 15 points.', color: '#ffbc47' },
  scout: { name: 'Portée', effect: 'Tu peux saisir les portes et étendards de plus loin.', color: '#85ffb1' },
};

export const STEPS_A_SECOND = 30;
export const TICKS = STEPS_A_SECOND * SECONDS.assault;
/** A captain's power lasts so many seconds, and steps. */
export const POWER_SECONDS = 4;
export const POWER_TICKS = STEPS_A_SECOND * POWER_SECONDS;

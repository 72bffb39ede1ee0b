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

/** Thirty steps a second, eighteen seconds. */
export const TICKS = 540;
/** A captain's power lasts four seconds. */
export const POWER_TICKS = 120;

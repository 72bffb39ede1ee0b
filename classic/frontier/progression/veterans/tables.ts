import type { Branch } from '../specialists/tables.ts';

export const BRANCHES: Branch[] = ['infantry', 'armor', 'air'];

/** The top rank. */
export const MAX = 30;

/** Battle seconds between two actions of a unit. */
export const PAUSE = 9;

/** Rank that each of a branch's three roles asks for. */
export const GATES = [1, 5, 12];

export type RoleStat = 'power' | 'protection' | 'speed' | 'yield';
export type RoleAction = 'shield' | 'aid' | 'haste' | 'strike';

export interface VeteranRole {
  fr: string;
  en: string;
  stat: RoleStat;
  /** Percent at full effect, for an army made of this branch alone. */
  rate: number;
  /** What the branch does by itself in a road battle. */
  action: RoleAction;
}

/** Three roles a branch: the role of branch b and choice c is entry 3 × b + c. */
export const ROLES: VeteranRole[] = [
  { fr: 'Sentinelles', en: 'Sentinels', stat: 'protection', rate: 18, action: 'shield' },
  { fr: 'Secouristes', en: 'Medics', stat: 'protection', rate: 12, action: 'aid' },
  { fr: 'Éclaireurs', en: 'Pathfinders', stat: 'speed', rate: 16, action: 'haste' },
  { fr: 'Bastions', en: 'Bulwarks', stat: 'protection', rate: 22, action: 'shield' },
  { fr: 'Béliers', en: 'Rams', stat: 'power', rate: 17, action: 'strike' },
  { fr: 'Génie', en: 'Engineers', stat: 'yield', rate: 25, action: 'aid' },
  { fr: 'Intercepteurs', en: 'Interceptors', stat: 'power', rate: 15, action: 'strike' },
  { fr: 'Transporteurs', en: 'Carriers', stat: 'yield', rate: 30, action: 'aid' },
  { fr: 'Voltigeurs', en: 'Sky dancers', stat: 'speed', rate: 20, action: 'haste' },
];

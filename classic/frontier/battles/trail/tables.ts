import { HEAL_SECONDS } from '../lane/tables.ts';

interface Words {
  fr: string;
  en: string;
}

/** A kit: a lasting bonus for the run, and a challenge for the leg it is chosen for. */
export interface Kit extends Words {
  bonus: Words;
  challenge: Words;
}

/** What each rank of a kit adds: recruits, shield points or per cent. */
export const KIT_GAINS = { escort: 5, plating: 12, turbo: 5, reactor: 7, infirmary: 3, induction: 9 } as const;

export const kits: readonly Kit[] = [
  {
    fr: 'Escorte',
    en: 'Escort',
    bonus: { fr: `+${KIT_GAINS.escort} recrues au départ`, en: `+${KIT_GAINS.escort} starting recruits` },
    challenge: { fr: 'Colonnes plus rapides', en: 'Faster columns' },
  },
  {
    fr: 'Blindage',
    en: 'Plating',
    bonus: { fr: `+${KIT_GAINS.plating} de bouclier au départ`, en: `+${KIT_GAINS.plating} opening shield` },
    challenge: { fr: 'Colonnes plus résistantes', en: 'Tougher columns' },
  },
  {
    fr: 'Turbo',
    en: 'Turbo',
    bonus: { fr: `+${KIT_GAINS.turbo} % de cadence`, en: `+${KIT_GAINS.turbo}% attack speed` },
    challenge: { fr: 'Déplacements ennemis latéraux', en: 'Enemies change lanes' },
  },
  {
    fr: 'Réacteur',
    en: 'Reactor',
    bonus: { fr: `+${KIT_GAINS.reactor} % de dégâts`, en: `+${KIT_GAINS.reactor}% damage` },
    challenge: { fr: 'Gardien renforcé', en: 'Stronger guardian' },
  },
  {
    fr: 'Infirmerie',
    en: 'Infirmary',
    bonus: {
      fr: `+${KIT_GAINS.infirmary} recrues toutes les ${HEAL_SECONDS} s`,
      en: `+${KIT_GAINS.infirmary} recruits every ${HEAL_SECONDS} s`,
    },
    challenge: { fr: 'Portes défavorables plus sévères', en: 'Harsher negative gates' },
  },
  {
    fr: 'Induction',
    en: 'Induction',
    bonus: {
      fr: `Charge des portes accélérée de ${KIT_GAINS.induction} %`,
      en: `${KIT_GAINS.induction}% faster gate charging`,
    },
    challenge: {
      fr: 'Moins de temps pour vaincre le gardien',
      en: 'Less time to beat the guardian',
    },
  },
];

/** Places in `kits`, and in every list of six levels. */
export const ESCORT = 0;
export const PLATING = 1;
export const TURBO = 2;
export const REACTOR = 3;
export const INFIRMARY = 4;
export const INDUCTION = 5;

export const GARAGE_LEVELS = 12;
/** Crates for a crystal and for a ticket; each gives a part. */
export const CRATES_FOR = { core: 3, ticket: 15 };
/** More crates for a guardian. */
export const GUARDIAN_CRATES = 3;
/** Every fifth leg ends with a front's guardian. */
export const GUARDIAN_EVERY = 5;
/** Legs have elite hazards from here on. */
export const ELITE_LEG = 8;
/** Most crates that one leg brings: one, three taken, three for a guardian. */
export const MOST_CRATES = 7;
export const MOST_POWER = 1e8;

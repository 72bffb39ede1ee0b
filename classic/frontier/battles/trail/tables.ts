interface Words {
  fr: string;
  en: string;
}

/** A kit: a lasting bonus for the run, and a challenge for the leg it is chosen for. */
export interface Kit extends Words {
  bonus: Words;
  challenge: Words;
}

export const kits: readonly Kit[] = [
  {
    fr: 'Escorte',
    en: 'Escort',
    bonus: { fr: '+5 recrues au départ', en: '+5 starting recruits' },
    challenge: { fr: 'Colonnes plus rapides', en: 'Faster columns' },
  },
  {
    fr: 'Blindage',
    en: 'Plating',
    bonus: { fr: '+12 de bouclier au départ', en: '+12 opening shield' },
    challenge: { fr: 'Colonnes plus résistantes', en: 'Tougher columns' },
  },
  {
    fr: 'Turbo',
    en: 'Turbo',
    bonus: { fr: '+5 % de cadence', en: '+5% attack speed' },
    challenge: { fr: 'Déplacements ennemis latéraux', en: 'Enemies change lanes' },
  },
  {
    fr: 'Réacteur',
    en: 'Reactor',
    bonus: { fr: '+7 % de dégâts', en: '+7% damage' },
    challenge: { fr: 'Gardien renforcé', en: 'Stronger guardian' },
  },
  {
    fr: 'Infirmerie',
    en: 'Infirmary',
    bonus: { fr: '+3 recrues toutes les 5 s', en: '+3 recruits every 5 s' },
    challenge: { fr: 'Portes défavorables plus sévères', en: 'Harsher negative gates' },
  },
  {
    fr: 'Induction',
    en: 'Induction',
    bonus: {
      fr: 'Charge des portes accélérée de 9 %',
      en: '9% faster gate charging',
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
/** Every fifth leg ends with a front's guardian. */
export const GUARDIAN_EVERY = 5;
/** Legs have elite hazards from here on. */
export const ELITE_LEG = 8;
/** Most crates that one leg brings: one, three taken, three for a guardian. */
export const MOST_CRATES = 7;
export const MOST_POWER = 1e8;

/** Amounts of a signal's reward; `xp` is mastery experience for each hero of the squad, the rest goes to the stocks. */
export type SignalReward = Partial<Record<'food' | 'metal' | 'cores' | 'tickets' | 'xp', number>>;

export interface SignalOption {
  fr: string;
  en: string;
  /** The hero branch that earns more from this order. */
  branch: 'assault' | 'guard' | 'scout';
  /** At rank 1. */
  reward: SignalReward;
}

interface SignalKind {
  fr: string;
  en: string;
  story: string;
  storyEn: string;
  options: readonly [SignalOption, SignalOption];
}

/** Seconds of play time a board stays. */
export const PERIOD = 240;

/** Seconds until the board of this play time changes. */
export const boardLeft = (time: number): number => (Math.floor(time / PERIOD) + 1) * PERIOD - time;

/** Soldiers that answer a signal, for each of its ranks. */
export const TROOPS_PER_RANK = 5;

/** Clues that reveal the lost observatory, and its place in `SIGNALS`, after the five ordinary kinds. */
export const CLUES = 3;
export const OBSERVATORY = 5;

/** A signal is only answered while the season lasts at least this long, seconds. */
export const SEASON_MARGIN = 60;

export const SIGNALS: readonly SignalKind[] = [
  {
    fr: 'Le pont coupé',
    en: 'Broken bridge',
    story: 'Des familles sont bloquées sur la rive. Le pont cède.',
    storyEn: 'Families are stranded across the river. The bridge is giving way.',
    options: [
      { fr: 'Guider les familles', en: 'Guide the families', branch: 'guard', reward: { food: 95, xp: 14 } },
      { fr: 'Réparer le passage', en: 'Repair the crossing', branch: 'scout', reward: { metal: 65, cores: 4 } },
    ],
  },
  {
    fr: 'Épave des dunes',
    en: 'Desert wreck',
    story: 'Le moteur fonctionne encore. La tempête va ensevelir le véhicule.',
    storyEn: 'The engine still runs. A sandstorm will bury the rover.',
    options: [
      { fr: 'Récupérer le châssis', en: 'Salvage the chassis', branch: 'assault', reward: { metal: 125, xp: 5 } },
      { fr: 'Sauver la cargaison', en: 'Recover the cargo', branch: 'scout', reward: { food: 70, metal: 55 } },
    ],
  },
  {
    fr: 'Secours polaire',
    en: 'Polar rescue',
    story: 'La clinique manque de courant. Un équipage attend dans la neige.',
    storyEn: 'The clinic is losing power. A crew waits in the snow.',
    options: [
      { fr: 'Relancer la clinique', en: 'Restore the clinic', branch: 'guard', reward: { cores: 5, xp: 9 } },
      { fr: 'Chercher l’équipage', en: 'Find the crew', branch: 'assault', reward: { xp: 24 } },
    ],
  },
  {
    fr: 'La porte enfouie',
    en: 'Buried gate',
    story: 'Une porte ancienne vibre derrière un filon de cristal.',
    storyEn: 'An ancient gate hums behind a crystal vein.',
    options: [
      { fr: 'Ouvrir la porte', en: 'Open the gate', branch: 'assault', reward: { xp: 12, cores: 4 } },
      { fr: 'Prélever les cristaux', en: 'Collect crystals', branch: 'scout', reward: { cores: 8 } },
    ],
  },
  {
    fr: 'Le dernier verger',
    en: 'Last orchard',
    story: 'Les serres sur les toits ne tiendront pas toute la nuit.',
    storyEn: 'The rooftop greenhouses will not last the night.',
    options: [
      { fr: 'Mettre la récolte à l’abri', en: 'Shelter the harvest', branch: 'guard', reward: { food: 150 } },
      { fr: 'Transporter les semences', en: 'Carry the seeds', branch: 'scout', reward: { food: 60, xp: 16 } },
    ],
  },
  {
    fr: 'Observatoire perdu',
    en: 'Lost observatory',
    story: 'Tes trois indices révèlent un observatoire. Son noyau ne peut alimenter qu’un seul système.',
    storyEn: 'Three clues reveal an observatory. Its core can power only one system.',
    options: [
      { fr: 'Réveiller la balise', en: 'Awaken the beacon', branch: 'scout', reward: { tickets: 2, cores: 9 } },
      { fr: 'Lire les archives', en: 'Read the archives', branch: 'guard', reward: { xp: 55, cores: 18 } },
    ],
  },
];

/** A team of the signal's branch brings home so many times as much, and each hero this XP more. */
export const MATCH = { factor: 1.35, xp: 4 } as const;

interface DroneModule {
  fr: string;
  en: string;
  descFr: string;
  descEn: string;
}

/** What each rank of an installed module adds, per cent. */
export const MODULE_GAINS = { ember: 12, wing: 4, lens: 4, link: 2 } as const;
const GAINS = MODULE_GAINS;

/** The modules, in the order of their pictures. */
export const MODULES: Record<string, DroneModule> = {
  ember: {
    fr: 'Rayon',
    en: 'Beam',
    descFr: `+${GAINS.ember} % par rang aux impulsions du drone.`,
    descEn: `+${GAINS.ember}% per rank to drone pulses.`,
  },
  aegis: {
    fr: 'Égide',
    en: 'Aegis',
    descFr: 'Ajoute un bouclier à chaque impulsion.',
    descEn: 'Adds a shield on every pulse.',
  },
  bloom: {
    fr: 'Secours',
    en: 'Relief',
    descFr: 'Apporte des renforts temporaires à chaque impulsion.',
    descEn: 'Adds temporary recruits on every pulse.',
  },
  wing: {
    fr: 'Turbine',
    en: 'Turbine',
    descFr: `+${GAINS.wing} % de vitesse de marche par rang.`,
    descEn: `+${GAINS.wing}% march speed per rank.`,
  },
  lens: {
    fr: 'Optique',
    en: 'Optics',
    descFr: `+${GAINS.lens} % de rendement de collecte par rang.`,
    descEn: `+${GAINS.lens}% gathering yield per rank.`,
  },
  link: {
    fr: 'Liaison',
    en: 'Uplink',
    descFr: `+${GAINS.link} % de force de siège par rang.`,
    descEn: `+${GAINS.link}% siege strength per rank.`,
  },
};

/** Drone parts for each count of a journal goal; the goal's own table has its label and destination. */
export const SOURCES: Record<string, number> = {
  capture: 1,
  expedition: 4,
  signals: 3,
  slay: 8,
  contracts: 2,
  defended: 1,
  siegeWin: 3,
};

/** A frame for every five levels, in the order of their pictures. */
export const FRAMES: readonly { fr: string; en: string }[] = [
  { fr: 'Étincelle', en: 'Ember' },
  { fr: 'Éclaireur', en: 'Scout' },
  { fr: 'Sentinelle', en: 'Sentinel' },
  { fr: 'Spectre', en: 'Specter' },
  { fr: 'Phénix', en: 'Phoenix' },
];

export const MOST_LEVEL = 25;
export const MOST_RANK = 10;
/** Hangar level that each frame's next levels need. */
export const HANGAR_LEVELS: readonly number[] = [0, 1, 4, 8, 12];
/** Headquarters level that every step needs. */
export const HEADQUARTERS_LEVEL = 2;

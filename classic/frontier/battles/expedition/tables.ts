/** A front of ten stages, with its guardian. */
interface Front {
  fr: string;
  en: string;
  guardian: { fr: string; en: string };
  story: { fr: string; en: string };
}

export const FRONTS: readonly Front[] = [
  {
    fr: 'Les Pins perdus',
    en: 'Lost Pines',
    guardian: { fr: 'Sylve', en: 'Grove' },
    story: {
      fr: 'Rallie les postes isolés. Le gardien des bois bloque le passage du convoi.',
      en: 'Reconnect the outposts. The forest guardian blocks the convoy.',
    },
  },
  {
    fr: 'Le Désert de rouille',
    en: 'Rust Desert',
    guardian: { fr: 'Étau', en: 'Vice' },
    story: {
      fr: 'Traverse la casse. Des colonnes rapides protègent les réserves du crabe.',
      en: 'Cross the scrapyard. Fast columns guard the crab’s reserves.',
    },
  },
  {
    fr: 'Le Glacier bleu',
    en: 'Blue Glacier',
    guardian: { fr: 'Boréal', en: 'Boreal' },
    story: {
      fr: 'Retrouve la station polaire. Sur la glace, les patrouilles glissent entre les voies.',
      en: 'Find the polar station. Patrols slide between lanes on the ice.',
    },
  },
  {
    fr: 'Les Grottes du prisme',
    en: 'Prism Caves',
    guardian: { fr: 'Abysse', en: 'Abyss' },
    story: {
      fr: 'Libère les mineurs. Le gardien ferme son bouclier par intermittence.',
      en: 'Free the miners. The guardian periodically raises a shield.',
    },
  },
  {
    fr: 'La Mer de cendres',
    en: 'Ash Sea',
    guardian: { fr: 'Fournaise', en: 'Furnace' },
    story: {
      fr: 'Évacue les colonies. Les embrasements frappent toute la bande orange.',
      en: 'Evacuate the settlements. Fire strikes the entire orange strip.',
    },
  },
  {
    fr: 'La Couronne céleste',
    en: 'Sky Crown',
    guardian: { fr: 'Le Souverain', en: 'The Sovereign' },
    story: {
      fr: 'Reprends le pont orbital. Le Souverain combine les épreuves des cinq fronts.',
      en: 'Retake the orbital bridge. The Sovereign combines trials from all five fronts.',
    },
  },
];

/** The nine stages before a front's final one, which bears its guardian's name. */
export const STAGE_NAMES: readonly { fr: string; en: string }[] = [
  { fr: 'La percée', en: 'Breakthrough' },
  { fr: 'Le convoi', en: 'Convoy' },
  { fr: 'La bifurcation', en: 'Fork' },
  { fr: 'Le passage étroit', en: 'Narrows' },
  { fr: 'La sentinelle', en: 'Sentinel' },
  { fr: 'La relève', en: 'Relief' },
  { fr: 'La traversée', en: 'Crossing' },
  { fr: 'La poursuite', en: 'Pursuit' },
  { fr: 'Le dernier relais', en: 'Last relay' },
];

/** What the third star asks for. */
export type StageType = 'gates' | 'rescue' | 'swift' | 'clean';

export const STAGE_TYPES: readonly StageType[] = [
  'gates',
  'rescue',
  'swift',
  'clean',
  'rescue',
  'gates',
  'clean',
  'swift',
  'rescue',
  'rescue',
];

/** Seconds in which a swift run is won, and that any run lasts at most. */
export const SWIFT = 24;
export const LONGEST_RUN = 30;
/** Percent of damage that the favoured branch adds, by its share of the army. */
export const SPECIALTY = 35;

export const GOAL_TEXTS: Record<StageType, { fr: string; en: string }> = {
  gates: { fr: 'Prends les trois portes étoilées', en: 'Take all three starred gates' },
  rescue: { fr: 'Récupère les deux balises dorées', en: 'Collect both golden beacons' },
  swift: { fr: `Gagne avant ${SWIFT} secondes`, en: `Win before ${SWIFT} seconds` },
  clean: { fr: 'Évite toute perte', en: 'Avoid all casualties' },
};

/** Stage i favours branch i mod 3. */
export const STAGE_BRANCHES = ['infantry', 'armor', 'air'] as const;

export const STAGES = 60;
/** Stars that open the three chests of a region. */
export const chests: readonly number[] = [12, 21, 30];
/** Patrols a calendar day, over all fronts. */
export const DAILY_SWEEPS = 3;
/** A run must end before the season does. */
export const SEASON_SECONDS_NEEDED = LONGEST_RUN + 1;

export type HeirloomMode = 'force' | 'ward' | 'pulse';

export const MODES: HeirloomMode[] = ['force', 'ward', 'pulse'];

/** One keepsake a hero, in bond order; the arena's heirloom pictures follow this order. */
export const NAMES: Record<string, { fr: string; en: string }> = {
  nova: { fr: 'Aube de Nova', en: 'Nova’s dawn' },
  rook: { fr: 'Tour de jade', en: 'Jade tower' },
  iris: { fr: 'Œil du ciel', en: 'Eye of the sky' },
  volt: { fr: 'Éclat de foudre', en: 'Lightning shard' },
  spark: { fr: 'Bobine azur', en: 'Azure coil' },
  axel: { fr: 'Roue ardente', en: 'Blazing wheel' },
  odin: { fr: 'Corbeau du nord', en: 'Northern raven' },
  bram: { fr: 'Lion de bronze', en: 'Bronze lion' },
  neve: { fr: 'Diadème des neiges', en: 'Snow diadem' },
  mei: { fr: 'Thé des anciens', en: 'Ancestral tea' },
  mako: { fr: 'Coquille des marées', en: 'Tide shell' },
  saffron: { fr: 'Rouage du maître', en: 'Master gear' },
  atlas: { fr: 'Atlas céleste', en: 'Celestial atlas' },
  titan: { fr: 'Poing des géants', en: 'Giant’s fist' },
  cinder: { fr: 'Braise éternelle', en: 'Eternal ember' },
  sky: { fr: 'Aile d’argent', en: 'Silver wing' },
  orion: { fr: 'Boussole stellaire', en: 'Star compass' },
  nimbus: { fr: 'Cœur d’orage', en: 'Storm heart' },
  sol: { fr: 'Disque solaire', en: 'Sun disk' },
  patch: { fr: 'Sac du voyageur', en: 'Traveller’s bag' },
  jade: { fr: 'Lotus de jade', en: 'Jade lotus' },
  prism: { fr: 'Lumière pure', en: 'Pure light' },
  luna: { fr: 'Lune d’argent', en: 'Silver moon' },
  echo: { fr: 'Écho violet', en: 'Violet echo' },
  nyx: { fr: 'Masque de minuit', en: 'Midnight mask' },
  sylva: { fr: 'Feuille d’émeraude', en: 'Emerald leaf' },
  flint: { fr: 'Silex vivant', en: 'Living flint' },
  rex: { fr: 'Couronne du roi', en: 'Royal crown' },
  copper: { fr: 'Lanterne des mines', en: 'Mine lantern' },
  helios: { fr: 'Roue du soleil', en: 'Solar wheel' },
};

export const MAX_RANK = 12;

/** An heirloom gains a gem every four ranks, and with the first one a mode. */
export const RANKS_PER_GEM = 4;

/** Hero level that each step asks for, by the rank it starts from. */
export const HERO_LEVELS = [1, 2, 3, 4, 5, 7, 9, 12, 15, 20, 25, 30];

/** What a rank adds to the hero's skill, as a share. */
export const RANK_SKILL = 0.015;

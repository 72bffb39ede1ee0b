/*
 * Holds the data of the heroes won through tasks, and of the bonds that link heroes in threes.
 * `ParagonId` keys the hero entries, the siege abilities and the tasks alike, so a missing entry
 * is a type error. `requirement` in `rules.ts` joins a row of `TASKS` with progress counted from
 * the commander, and `activeBonds` finds a hero's bond through a map built from `BONDS`.
 * `newSkills` is handed its ability builder by the caller, so the ability's type stays open here.
 * Patch's two descriptions are filled from `HEAL_SECONDS` when the module loads, so they follow
 * that constant.
 */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { HEAL_SECONDS } from '../../battles/lane/tables.ts';
import type { Hero } from '../../ground/vocabulary.ts';

/**
 * A new id needs an entry in `PARAGONS`, `newSkills` and `TASKS`, which the compiler enforces. It
 * does not enforce a case in `progress` of `rules.ts`: an id without one is measured by the number
 * of expedition stars. That is right for the six expedition tasks, sylva to helios, whose goals
 * run from 10 to 60, but a task of another kind needs its own case there.
 */
export type ParagonId =
  | 'sylva'
  | 'copper'
  | 'neve'
  | 'prism'
  | 'cinder'
  | 'helios'
  | 'mako'
  | 'patch'
  | 'spark'
  | 'rook'
  | 'saffron'
  | 'nimbus';

/** The campaign heroes that join through a task instead of a draw. They follow the other heroes in every hero list. */
export const PARAGONS: Record<ParagonId, Hero> = {
  sylva: {
    fr: 'Sylva',
    en: 'Sylva',
    branch: 'scout',
    rarity: 'SSR',
    descFr: 'Les portes positives donnent jusqu’à 40 % de renforts supplémentaires.',
    descEn: 'Positive gates grant up to 40% more reinforcements.',
  },
  copper: {
    fr: 'Copper',
    en: 'Copper',
    branch: 'scout',
    rarity: 'SSR',
    descFr: 'Améliore la collecte de métal. Les bonus des héros se cumulent avec un rendement décroissant.',
    descEn: 'Improves metal gathering. Hero bonuses stack with diminishing returns.',
  },
  neve: {
    fr: 'Neve',
    en: 'Neve',
    branch: 'guard',
    rarity: 'SSR',
    descFr: 'Réduit les pertes au contact et lors des replis.',
    descEn: 'Reduces contact and withdrawal losses.',
  },
  prism: {
    fr: 'Prism',
    en: 'Prism',
    branch: 'assault',
    rarity: 'SSR',
    descFr: 'Répercute une partie des dégâts sur toutes les autres colonnes.',
    descEn: 'Echoes part of each hit to every other column.',
  },
  cinder: {
    fr: 'Cinder',
    en: 'Cinder',
    branch: 'assault',
    rarity: 'SSR',
    descFr: 'Chaque niveau renforce les attaques contre les gardiens et titans.',
    descEn: 'Each level strengthens attacks against guardians and titans.',
  },
  helios: {
    fr: 'Helios',
    en: 'Helios',
    branch: 'guard',
    rarity: 'SSR',
    descFr: 'Renforce toute l’armée et amplifie son pouvoir.',
    descEn: 'Strengthens the entire army and amplifies its burst.',
  },
  mako: {
    fr: 'Mako',
    en: 'Mako',
    branch: 'scout',
    rarity: 'SSR',
    descFr: 'Améliore toutes les collectes. Les bonus des héros se cumulent avec un rendement décroissant.',
    descEn: 'Improves all gathering. Hero bonuses stack with diminishing returns.',
  },
  patch: {
    fr: 'Patch',
    en: 'Patch',
    branch: 'guard',
    rarity: 'SSR',
    descFr: `Soigne le groupe toutes les ${spelled(HEAL_SECONDS)} secondes et réduit les pertes définitives.`,
    descEn: `Heals the group every ${inEnglish(HEAL_SECONDS)} seconds and reduces permanent losses.`,
  },
  spark: {
    fr: 'Spark',
    en: 'Spark',
    branch: 'assault',
    rarity: 'SSR',
    descFr: 'Accélère les tirs et la recharge du pouvoir.',
    descEn: 'Speeds up both attacks and burst recovery.',
  },
  rook: {
    fr: 'Rook',
    en: 'Rook',
    branch: 'guard',
    rarity: 'SSR',
    descFr: 'Renforce la protection de l’escouade et la résistance en siège.',
    descEn: 'Improves squad protection and siege strength.',
  },
  saffron: {
    fr: 'Saffron',
    en: 'Saffron',
    branch: 'scout',
    rarity: 'SSR',
    descFr: 'Accélère la marche et améliore le butin des premières tarrowens avec un rendement décroissant.',
    descEn: 'Increases march speed and boosts first-capture loot with diminishing returns.',
  },
  nimbus: {
    fr: 'Nimbus',
    en: 'Nimbus',
    branch: 'assault',
    rarity: 'SSR',
    descFr: 'Renforce les attaques et la précision hors de la voie visée.',
    descEn: 'Boosts attacks and accuracy outside the targeted lane.',
  },
};

/**
 * The cast is needed because `Object.keys` is typed as plain strings. Taking the ids from the
 * table keeps list and entries in step, in the order in which the entries are written.
 * `requirements` walks this list to build one task per id, while a single id is recognised by its
 * key in `TASKS`; the shared key type gives both tables the same ids.
 */
export const PARAGON_IDS = Object.keys(PARAGONS) as ParagonId[];

/**
 * A bond carries no id of its own: `activeBonds` reports its position in `BONDS` as `index`. Nova,
 * rook and iris therefore form bond 0, and volt, spark and axel bond 1. Moving a bond, or
 * inserting one before others, changes what an index refers to, so anything that looks bonds up by
 * index must use the same order.
 */
interface Bond {
  fr: string;
  en: string;
  /**
   * The length of three matters: `activeBonds` pays the higher percentage only for a count of
   * exactly 3, and the lower one for any other count above 1. Nova and rook give 12, and iris
   * raises that to 30; different bonds add up, so 30 and 12 make a factor of 1.42. The ids are
   * plain strings because bonds mix paragons with other heroes, so the compiler misses a misspelt
   * one. A hero listed in two bonds would count only for the later, as the map keeps the last
   * entry for a key.
   */
  heroes: [string, string, string];
}

/** Power in percent of a bond of which two heroes, or all three, march together. */
export const BOND_PERCENT = { two: 12, three: 30 } as const;

/** Every hero belongs to exactly one bond; a bond's position is its number. */
export const BONDS: Bond[] = [
  { fr: 'Première ligne', en: 'First line', heroes: ['nova', 'rook', 'iris'] },
  { fr: 'Étincelles', en: 'Sparks', heroes: ['volt', 'spark', 'axel'] },
  { fr: 'Les veilleurs', en: 'Watchkeepers', heroes: ['odin', 'bram', 'neve'] },
  { fr: 'Caravaniers', en: 'Caravaneers', heroes: ['mei', 'mako', 'saffron'] },
  { fr: 'Briseurs de géants', en: 'Giant breakers', heroes: ['atlas', 'titan', 'cinder'] },
  { fr: 'Ailes du nord', en: 'Northern wings', heroes: ['sky', 'orion', 'nimbus'] },
  { fr: 'Aube nouvelle', en: 'New dawn', heroes: ['sol', 'patch', 'jade'] },
  { fr: 'Lumière fracturée', en: 'Fractured light', heroes: ['prism', 'luna', 'echo'] },
  { fr: 'Pisteurs', en: 'Trailblazers', heroes: ['nyx', 'sylva', 'flint'] },
  { fr: 'Couronne de fer', en: 'Iron crown', heroes: ['rex', 'copper', 'helios'] },
];

/** Builds one siege ability: kind, strength, then names and descriptions in both languages. */
type AbilityBuilder<Ability> = (
  kind: 'heal' | 'shield' | 'burst',
  rate: number,
  fr: string,
  en: string,
  descFr: string,
  descEn: string,
) => Ability;

/** The paragons' siege abilities, made by the same builder as those of the other heroes. */
export const newSkills = <Ability>(skill: AbilityBuilder<Ability>): Record<ParagonId, Ability> => ({
  sylva: skill('heal', 0.21, 'Canopée', 'Canopy', 'Soigne davantage les groupes.', 'Heals groups more strongly.'),
  copper: skill(
    'shield',
    0.16,
    'Récupération',
    'Salvage',
    'Protection renforcée en défense.',
    'Greater protection on defense.',
  ),
  neve: skill(
    'shield',
    0.19,
    'Banquise',
    'Ice shelf',
    'Bouclier renforcé sous la moitié des PV.',
    'Stronger shield below half health.',
  ),
  prism: skill(
    'burst',
    0.15,
    'Réfraction',
    'Refraction',
    'Plus puissant face à plusieurs armées.',
    'Stronger against several armies.',
  ),
  cinder: skill('burst', 0.17, 'Brasier', 'Inferno', 'Plus puissant en fin de combat.', 'Stronger late in battle.'),
  helios: skill(
    'heal',
    0.24,
    'Aurore',
    'Aurora',
    'Restaure davantage de PV en infériorité.',
    'Heals more when outmatched.',
  ),
  mako: skill(
    'shield',
    0.14,
    'Convoi',
    'Convoy',
    'Chaque armée alliée renforce le bouclier.',
    'Each allied army strengthens the shield.',
  ),
  patch: skill(
    'heal',
    0.22,
    'Relève',
    'Relief',
    'Plus efficace sur une ligne affaiblie.',
    'Stronger when the line is hurt.',
  ),
  spark: skill('burst', 0.14, 'Éclair', 'Flash', 'Bonus dans les premières secondes.', 'Bonus in the opening seconds.'),
  rook: skill('shield', 0.17, 'Donjon', 'Keep', 'Bonus en défense.', 'Bonus on defense.'),
  saffron: skill(
    'heal',
    0.21,
    'Oasis',
    'Oasis',
    'Plus efficace quand les héros sont nombreux.',
    'More effective with many heroes.',
  ),
  nimbus: skill(
    'burst',
    0.16,
    'Tempête',
    'Tempest',
    'Plus puissant contre les troupes affaiblies.',
    'Stronger against wounded troops.',
  ),
});

/** What a commander does to win each paragon. `go` is the phone's tab or dialog for it. */
export const TASKS: Record<ParagonId, { fr: string; en: string; go: string; goal: number }> = {
  sylva: {
    fr: 'Termine l’expédition 10',
    en: 'Clear expedition 10',
    go: 'exBook',
    goal: 10,
  },
  copper: {
    fr: 'Termine l’expédition 20',
    en: 'Clear expedition 20',
    go: 'exBook',
    goal: 20,
  },
  neve: {
    fr: 'Termine l’expédition 30',
    en: 'Clear expedition 30',
    go: 'exBook',
    goal: 30,
  },
  prism: {
    fr: 'Termine l’expédition 40',
    en: 'Clear expedition 40',
    go: 'exBook',
    goal: 40,
  },
  cinder: {
    fr: 'Termine l’expédition 50',
    en: 'Clear expedition 50',
    go: 'exBook',
    goal: 50,
  },
  helios: {
    fr: 'Termine l’expédition 60',
    en: 'Clear expedition 60',
    go: 'exBook',
    goal: 60,
  },
  mako: { fr: 'Améliore le QG', en: 'Upgrade headquarters', go: 'hq', goal: 3 },
  patch: { fr: 'Forme des soldats', en: 'Train troops', go: 'army', goal: 50 },
  spark: { fr: 'Cumule des niveaux d’équipement', en: 'Collect gear levels', go: 'heroes', goal: 10 },
  rook: { fr: 'Remporte des tarrowens', en: 'Capture sectors', go: 'world', goal: 10 },
  saffron: { fr: 'Forge une relique', en: 'Forge a relic', go: 'pgForge', goal: 1 },
  nimbus: { fr: 'Participe à la victoire sur un titan', en: 'Help defeat a titan', go: 'msTitan', goal: 1 },
};

/** What a goal is called, the screen of the phone that serves it, and the picture beside its name. */
interface Goal {
  /**
   * Worded without a number, because the panels put the amount beside the name, as in name · 12.
   */
  fr: string;
  en: string;
  /**
   * The values mix several sorts of screen: tabs such as `world` and `heroes`, buildings such as
   * `hq` and `lab`, and dialogs such as `msTitan` and `msContracts`. A new value has to be one
   * that the phone can open.
   */
  go: string;
  /**
   * Need not be unique: `titan` and `slay` share one picture, as do `lab`, `research` and
   * `studied`.
   */
  sign: string;
}

/** Everything the journal counts. The keys are stored in saves. */
export const GOALS = {
  exploredWorld: { fr: 'Secteurs explorés sur la carte', en: 'World sectors explored', go: 'world', sign: 'world' },
  harvestedWorld: { fr: 'Récoltes sur la carte', en: 'World harvests', go: 'world', sign: 'harvest' },
  wonWorld: { fr: 'Tarrowens réussies sur la carte', en: 'Successful world tarrowens', go: 'world', sign: 'flag' },
  helpedWorld: { fr: 'Aides envoyées aux alliés', en: 'Help sent to allies', go: 'alliance', sign: 'aid' },
  joinedWorld: {
    fr: 'Créer ou rejoindre une alliance',
    en: 'Create or join an alliance',
    go: 'alliance',
    sign: 'alliance',
  },
  roadWin: {
    fr: 'Victoires en expédition, reprises incluses',
    en: 'Expedition victories, including replays',
    go: 'exBook',
    sign: 'tarrowen',
  },
  expedition: {
    fr: 'Expéditions différentes terminées',
    en: 'Unique expeditions cleared',
    go: 'exBook',
    sign: 'tarrowen',
  },
  forgeDone: { fr: 'Reliques forgées ou améliorées', en: 'Relics forged or upgraded', go: 'pgForge', sign: 'anvil' },
  charter: { fr: 'Chartes adoptées', en: 'Charters adopted', go: 'pgEras', sign: 'eras' },
  defended: { fr: 'Vagues défendues', en: 'Waves defended', go: 'bdHome', sign: 'breach' },
  healed: { fr: 'Blessés soignés', en: 'Wounded troops healed', go: 'army', sign: 'heal' },
  helped: { fr: 'Aides apportées', en: 'Helps given', go: 'alliance', sign: 'aid' },
  signals: { fr: 'Signaux résolus', en: 'Signals resolved', go: 'msRadar', sign: 'scanner' },
  hq: { fr: 'Niveau du QG', en: 'HQ level', go: 'hq', sign: 'base' },
  sites: { fr: 'Bâtiments construits', en: 'Buildings standing', go: 'buildings', sign: 'buildings' },
  works: { fr: 'Chantiers terminés', en: 'Construction projects finished', go: 'pgWorks', sign: 'works' },
  lab: { fr: 'Niveau du laboratoire', en: 'Lab level', go: 'lab', sign: 'science' },
  research: { fr: 'Niveaux de recherche cumulés', en: 'Total research levels', go: 'science', sign: 'science' },
  studied: { fr: 'Recherches terminées', en: 'Studies finished', go: 'science', sign: 'science' },
  heroes: { fr: 'Héros recrutés différents', en: 'Different heroes owned', go: 'heroes', sign: 'heroes' },
  levels: { fr: 'Niveaux de héros cumulés', en: 'Total hero levels', go: 'heroes', sign: 'mastery' },
  best: { fr: 'Niveau du meilleur héros', en: 'Highest hero level', go: 'heroes', sign: 'crown' },
  upgrades: { fr: 'Améliorations de héros', en: 'Hero upgrades', go: 'heroes', sign: 'mastery' },
  gear: { fr: 'Niveaux d’équipement cumulés', en: 'Total gear levels', go: 'heroes', sign: 'armor' },
  recruits: { fr: 'Recrutements avec billet', en: 'Recruitments using tickets', go: 'heroes', sign: 'ticket' },
  trained: { fr: 'Soldats formés', en: 'Troops trained', go: 'army', sign: 'soldiers' },
  promoted: { fr: 'Promotions de troupes', en: 'Troop promotions', go: 'pgArmy', sign: 'medal' },
  capture: { fr: 'Secteurs conquis', en: 'Sectors captured', go: 'world', sign: 'flag' },
  territory: {
    fr: 'Record de secteurs détenus, hors QG',
    en: 'Most sectors held, excluding HQ',
    go: 'world',
    sign: 'province',
  },
  gathered: {
    fr: 'Ressources rapportées par les collecteurs',
    en: 'Resources returned by gatherers',
    go: 'world',
    sign: 'harvest',
  },
  elite: {
    fr: 'Forts, relais, monstres, villes ou capitale conquis',
    en: 'Forts, relays, monsters, cities or capital captured',
    go: 'world',
    sign: 'castle',
  },
  siegeWin: {
    fr: 'Sièges remportés en attaque ou défense',
    en: 'Sieges won attacking or defending',
    go: 'front',
    sign: 'sword',
  },
  teamWin: { fr: 'Victoires de siège à plusieurs', en: 'Joint siege victories', go: 'front', sign: 'people' },
  tarrowenCity: { fr: 'Tarrowens de villes', en: 'City tarrowens', go: 'twWorld', sign: 'castle' },
  coronation: { fr: 'Couronnements', en: 'Coronations', go: 'twWorld', sign: 'crown' },
  warWin: { fr: 'Guerres remportées', en: 'Wars won', go: 'twWorld', sign: 'torch' },
  titan: { fr: 'Dégâts aux titans', en: 'Damage to titans', go: 'msTitan', sign: 'titan' },
  slay: {
    fr: 'Titans vaincus avec ta participation',
    en: 'Titans defeated with your help',
    go: 'msTitan',
    sign: 'titan',
  },
  powers: { fr: 'Pouvoirs déclenchés en siège', en: 'Powers triggered in sieges', go: 'front', sign: 'bolt' },
  contracts: { fr: 'Contrats remplis', en: 'Contracts completed', go: 'msContracts', sign: 'contract' },
  medals: { fr: 'Points d’événement cumulés', en: 'Lifetime event points', go: 'msEvent', sign: 'honor' },
} satisfies Record<string, Goal>;

/**
 * Taken from the keys of GOALS, so a misspelled kind in the tables below does not compile. Saves
 * are not covered by that: after a key is renamed, a running contract of the old kind fails the
 * load check.
 */
export type GoalKind = keyof typeof GOALS;
/**
 * What the target is measured against depends on its table. Chapters and honors compare it with
 * lifetime counts, daily and weekly tasks with the counts of their period.
 */
export type Target = readonly [kind: GoalKind, target: number];
/**
 * The steps must rise, since they are taken from left to right. A stored rank is the number of
 * steps taken and so the index of the next: at rank 0 `territory` asks for 5 sectors, at rank 1
 * for 15, and at rank 5 the row is complete.
 */
export type Honor = readonly [kind: GoalKind, steps: readonly number[]];
/**
 * Both numbers are in whole renown, while a journal stores its activity in hundredths; the load
 * check therefore multiplies the cap by 100. A kind may be left out, and then the renown page does
 * not list it.
 */
export type RenownRates = Readonly<Partial<Record<GoalKind, readonly [rate: number, cap: number]>>>;

/**
 * A chapter has no id of its own. Its place in the list is what saves store and what chapterPrize
 * turns into a reward, so moving a chapter changes both for journals already under way.
 */
export interface Chapter {
  fr: string;
  en: string;
  /** Banner picture, 0 to 5. */
  pic: number;
  /**
   * The type demands three goals. The chest button appears once they are all met, in whatever
   * order that happens.
   */
  goals: readonly [Target, Target, Target];
}

/**
 * Like chapters, festivals are known by their place in the list, which the round's id selects.
 */
export interface Festival {
  fr: string;
  en: string;
  kind: string;
  /** Banner picture, 0 to 5. */
  pic: number;
  /**
   * Values may be fractions. At 0.5 per unit of `gathered`, 80 units make the 40 points of the
   * first chest. A kind that is left out is not listed as a source of points.
   */
  points: Readonly<Partial<Record<GoalKind, number>>>;
}

/** The tables a journal is played by: the standard ones below, or those of a city played from the main front. */
export interface JournalRuleSet {
  /**
   * The length is itself a valid chapter index and means that the campaign is complete: with the
   * 30 standard chapters, a journal holds 0 to 30. If the list is shortened, fitJournal lowers
   * larger values to the new length.
   */
  CHAPTERS: readonly Chapter[];
  /**
   * The activity chests ask for up to 6 finished tasks, so a shorter list would leave the last
   * chest out of reach. taskPrize looks at the index as well, so the order affects the rewards.
   */
  DAILY: readonly Target[];
  /**
   * Weekly tasks pay the same prize at each index, and the weekly page shows no activity chests,
   * so the order matters less for rewards than in the daily list.
   */
  WEEKLY: readonly Target[];
  /**
   * A journal's ranks form an array parallel to this one, and the load check demands equal
   * lengths. A row added at the end gets rank 0 from fitJournal; a row put in the middle would
   * take over the rank of its neighbour.
   */
  HONORS: readonly Honor[];
  /**
   * The number of rows is part of the rotation. Adding one changes which festival belongs to a
   * given round id, also for a round that is already running.
   */
  FESTIVALS: readonly Festival[];
  /**
   * Lowering a cap can make a saved activity too large for the load check; fitJournal cuts it to
   * the new cap and recounts points and paid tiers. Raising a cap leaves existing journals valid.
   */
  RENOWN: RenownRates;
  /** One contract is offered from each pool: economy, combat, development. */
  POOLS: readonly (readonly GoalKind[])[];
}

/** The story. Progress counts from the start of the game, also before a chapter opens; saves store the index. */
export const CHAPTERS: readonly Chapter[] = [
  {
    fr: 'Un premier avant-poste',
    en: 'First outpost',
    pic: 0,
    goals: [
      ['hq', 2],
      ['sites', 7],
      ['heroes', 4],
    ],
  },
  {
    fr: 'La route du ravitaillement',
    en: 'Supply route',
    pic: 3,
    goals: [
      ['capture', 1],
      ['gathered', 25],
      ['research', 1],
    ],
  },
  {
    fr: 'Former la relève',
    en: 'New recruits',
    pic: 2,
    goals: [
      ['trained', 8],
      ['levels', 6],
      ['hq', 3],
    ],
  },
  {
    fr: 'Tenir la frontière',
    en: 'Hold the border',
    pic: 4,
    goals: [
      ['territory', 3],
      ['gear', 2],
      ['sites', 9],
    ],
  },
  {
    fr: 'Les fondations de la ville',
    en: 'City foundations',
    pic: 1,
    goals: [
      ['hq', 4],
      ['lab', 2],
      ['research', 4],
    ],
  },
  {
    fr: 'Le premier commandement',
    en: 'First command',
    pic: 2,
    goals: [
      ['heroes', 5],
      ['best', 4],
      ['capture', 5],
    ],
  },
  {
    fr: 'Au-delà des remparts',
    en: 'Beyond the walls',
    pic: 4,
    goals: [
      ['elite', 1],
      ['gathered', 150],
      ['hq', 5],
    ],
  },
  {
    fr: 'Un réseau de comptoirs',
    en: 'Trading network',
    pic: 3,
    goals: [
      ['sites', 12],
      ['research', 8],
      ['contracts', 2],
    ],
  },
  {
    fr: 'L’éveil des titans',
    en: 'Titans awaken',
    pic: 4,
    goals: [
      ['titan', 50],
      ['levels', 16],
      ['hq', 6],
    ],
  },
  {
    fr: 'Les vétérans',
    en: 'The veterans',
    pic: 2,
    goals: [
      ['trained', 40],
      ['gear', 10],
      ['heroes', 7],
    ],
  },
  {
    fr: 'Le quartier industriel',
    en: 'Industrial district',
    pic: 1,
    goals: [
      ['hq', 7],
      ['sites', 15],
      ['research', 12],
    ],
  },
  {
    fr: 'Le front intérieur',
    en: 'Home front',
    pic: 0,
    goals: [
      ['territory', 8],
      ['medals', 250],
      ['gathered', 500],
    ],
  },
  {
    fr: 'Le conseil de guerre',
    en: 'War council',
    pic: 5,
    goals: [
      ['hq', 8],
      ['best', 10],
      ['elite', 5],
    ],
  },
  {
    fr: 'La marche des géants',
    en: 'March of giants',
    pic: 4,
    goals: [
      ['slay', 1],
      ['trained', 80],
      ['contracts', 6],
    ],
  },
  {
    fr: 'Les grandes écoles',
    en: 'Grand academies',
    pic: 1,
    goals: [
      ['hq', 9],
      ['lab', 6],
      ['research', 20],
    ],
  },
  {
    fr: 'La garde de prestige',
    en: 'Prestige guard',
    pic: 2,
    goals: [
      ['heroes', 10],
      ['levels', 45],
      ['gear', 24],
    ],
  },
  {
    fr: 'Une capitale en devenir',
    en: 'A capital rises',
    pic: 0,
    goals: [
      ['hq', 10],
      ['sites', 19],
      ['territory', 14],
    ],
  },
  {
    fr: 'Maîtrise des échanges',
    en: 'Masters of trade',
    pic: 3,
    goals: [
      ['gathered', 1800],
      ['contracts', 12],
      ['medals', 900],
    ],
  },
  {
    fr: 'La ligne des bastions',
    en: 'Line of bastions',
    pic: 4,
    goals: [
      ['hq', 12],
      ['elite', 15],
      ['trained', 150],
    ],
  },
  {
    fr: 'Le haut commandement',
    en: 'High command',
    pic: 2,
    goals: [
      ['best', 18],
      ['levels', 90],
      ['research', 36],
    ],
  },
  {
    fr: 'Une puissance régionale',
    en: 'Regional power',
    pic: 5,
    goals: [
      ['hq', 14],
      ['sites', 22],
      ['capture', 50],
    ],
  },
  {
    fr: 'Les briseurs de titans',
    en: 'Titan breakers',
    pic: 4,
    goals: [
      ['slay', 4],
      ['gear', 50],
      ['medals', 2200],
    ],
  },
  {
    fr: 'Le grand essor',
    en: 'The great expansion',
    pic: 1,
    goals: [
      ['hq', 16],
      ['research', 50],
      ['gathered', 4500],
    ],
  },
  {
    fr: 'La légion des héros',
    en: 'Legion of heroes',
    pic: 2,
    goals: [
      ['heroes', 14],
      ['levels', 160],
      ['best', 25],
    ],
  },
  {
    fr: 'La grande frontière',
    en: 'The great frontier',
    pic: 4,
    goals: [
      ['hq', 18],
      ['territory', 25],
      ['elite', 35],
    ],
  },
  {
    fr: 'Au cœur du réseau',
    en: 'Heart of the network',
    pic: 3,
    goals: [
      ['contracts', 30],
      ['trained', 400],
      ['medals', 4500],
    ],
  },
  {
    fr: 'La cité souveraine',
    en: 'Sovereign city',
    pic: 0,
    goals: [
      ['hq', 20],
      ['sites', 25],
      ['research', 65],
    ],
  },
  {
    fr: 'Le cercle des légendes',
    en: 'Circle of legends',
    pic: 2,
    goals: [
      ['best', 35],
      ['gear', 100],
      ['levels', 250],
    ],
  },
  {
    fr: 'Un monde à rebâtir',
    en: 'A world to rebuild',
    pic: 1,
    goals: [
      ['hq', 23],
      ['capture', 120],
      ['slay', 10],
    ],
  },
  {
    fr: 'L’héritage de la Varrow',
    en: 'Legacy of the Varrow',
    pic: 5,
    goals: [
      ['hq', 25],
      ['research', 90],
      ['heroes', 18],
    ],
  },
];

/** Tasks of a calendar day; claim ids hold the index. */
export const DAILY: readonly Target[] = [
  ['works', 1],
  ['trained', 8],
  ['capture', 2],
  ['gathered', 65],
  ['upgrades', 2],
  ['studied', 1],
  ['titan', 35],
  ['contracts', 1],
];

/** Tasks of a calendar week. */
export const WEEKLY: readonly Target[] = [
  ['works', 14],
  ['trained', 75],
  ['capture', 18],
  ['gathered', 800],
  ['upgrades', 18],
  ['studied', 7],
  ['slay', 2],
  ['siegeWin', 3],
  ['contracts', 8],
  ['teamWin', 1],
];

/** Permanent honors, each opened step by step; saves store the rank of each row. */
const HONORS: readonly Honor[] = [
  ['teamWin', [1, 3, 10, 25, 60]],
  ['siegeWin', [1, 5, 15, 40, 100]],
  ['powers', [1, 5, 20, 60, 150]],
  ['tarrowenCity', [1, 3, 8, 16, 32]],
  ['warWin', [1, 2, 5, 10, 20]],
  ['coronation', [1, 2, 4, 8, 16]],
  ['slay', [1, 3, 10, 25, 60]],
  ['territory', [5, 15, 30, 60, 120]],
  ['promoted', [5, 25, 100, 300, 800]],
];

/** The festival of round r is row r mod 6; `points` are festival points per unit counted. */
export const FESTIVALS: readonly Festival[] = [
  {
    fr: 'Fièvre des bâtisseurs',
    en: 'Building boom',
    kind: 'build',
    pic: 1,
    points: { works: 45, forgeDone: 40, charter: 12, studied: 55, trained: 2, capture: 12 },
  },
  {
    fr: 'Course au ravitaillement',
    en: 'Supply rush',
    kind: 'supply',
    pic: 3,
    points: { gathered: 0.5, capture: 20, contracts: 45 },
  },
  {
    fr: 'Appel des héros',
    en: 'Call of heroes',
    kind: 'heroes',
    pic: 2,
    points: { upgrades: 28, expedition: 45, recruits: 26, powers: 50, titan: 0.18 },
  },
  {
    fr: 'Ruée sur la frontière',
    en: 'Frontier rush',
    kind: 'territory',
    pic: 4,
    points: { capture: 35, elite: 30, tarrowenCity: 75, coronation: 120 },
  },
  {
    fr: 'Mobilisation générale',
    en: 'Mobilization',
    kind: 'troops',
    pic: 0,
    points: { trained: 4, healed: 2, promoted: 3, studied: 45, titan: 0.2 },
  },
  {
    fr: 'Bannières unies',
    en: 'United banners',
    kind: 'alliance',
    pic: 5,
    points: { siegeWin: 55, defended: 24, helped: 12, teamWin: 90, warWin: 150, slay: 90, capture: 15 },
  },
];

/**
 * Renown per unit and its cap per season. The caps keep one activity alone from finishing the track.
 * The alliance scoreboard does not count it.
 */
export const RENOWN: RenownRates = {
  works: [16, 900],
  studied: [22, 720],
  trained: [0.7, 700],
  promoted: [1, 600],
  upgrades: [7, 650],
  capture: [15, 1200],
  gathered: [0.035, 700],
  expedition: [35, 1100],
  contracts: [35, 800],
  healed: [1, 350],
  helped: [8, 400],
  titan: [0.04, 550],
  slay: [80, 700],
  siegeWin: [48, 800],
  teamWin: [45, 600],
  tarrowenCity: [75, 600],
  warWin: [120, 600],
  coronation: [220, 660],
  forgeDone: [35, 450],
  defended: [16, 720],
  signals: [30, 900],
};

/** Finished daily tasks that open the three activity chests. */
export const chestSteps: readonly number[] = [2, 4, 6];

/** Festival points that open the four personal chests of a round. */
export const eventSteps: readonly number[] = [40, 110, 220, 390];

/** Length of a festival round, play seconds. */
export const EVENT_SECONDS = 720;

/** Time to fulfil a contract, and the pause after abandoning one; play seconds. */
export const CONTRACT_SECONDS = 600;
/**
 * The contract page prints this number directly, and prints CONTRACT_SECONDS as minutes, 600 / 60
 * = 10. A contract time that is no multiple of 60 would put a fraction into that sentence.
 */
export const ABANDON_SECONDS = 30;

/**
 * Each kind listed here has an amount in CONTRACT_GOALS. That table is partial, so the compiler
 * does not notice a kind added to a pool without one. The reverse is allowed: `roadWin` has an
 * amount but is in none of these pools.
 */
const POOLS: JournalRuleSet['POOLS'] = [
  ['gathered', 'works', 'studied'],
  ['capture', 'titan', 'elite', 'siegeWin'],
  ['trained', 'upgrades', 'recruits'],
];

/** What a contract of the first level asks. */
export const CONTRACT_GOALS: Readonly<Partial<Record<GoalKind, number>>> = {
  roadWin: 1,
  gathered: 65,
  works: 1,
  studied: 1,
  capture: 2,
  titan: 45,
  elite: 1,
  siegeWin: 1,
  trained: 8,
  upgrades: 2,
  recruits: 1,
};

/** Command types that count as one unit of a goal when they are accepted. */
export const ORDER_GOALS: Readonly<Record<string, GoalKind>> = {
  charter: 'charter',
  hero: 'upgrades',
  gear: 'upgrades',
  armor: 'upgrades',
  scanner: 'upgrades',
  skill: 'upgrades',
  star: 'upgrades',
  talent: 'upgrades',
  recruit: 'recruits',
  siegeSkill: 'powers',
};

/** Every so many tiers bring an insignia. */
export const TIERS_A_BADGE = 10;

/** A reward, paid into the commander's stocks; `cores` are the crystals of the interface. */
export interface Prize {
  food: number;
  metal: number;
  cores: number;
  tickets: number;
}

/**
 * The arguments go by position, and the first three are plain numbers that are easy to swap
 * unnoticed. Leaving out `tickets` means none. Each call builds a new object, so two rewards never
 * share one.
 */
export const prize = (food: number, metal: number, cores: number, tickets = 0): Prize => ({
  food,
  metal,
  cores,
  tickets,
});

/**
 * The index starts at 0. Food and metal grow with its square, cores in a straight line, and each
 * fifth chapter brings 4 tickets in place of 1. Index 0 gives 65, 85, 6 and 1; index 4 gives 65 +
 * 12 * 16 = 257, 85 + 15 * 16 = 325, 14 and 4.
 */
export const chapterPrize = (index: number): Prize =>
  prize(65 + 12 * index ** 2, 85 + 15 * index ** 2, 6 + 2 * index, (index + 1) % 5 === 0 ? 4 : 1);

/**
 * Index 7 is the eighth daily task, the contract in the standard list, and the only daily one to
 * bring a ticket. Reordering the list would move the ticket to another task.
 */
export const taskPrize = (period: 'day' | 'week', index: number): Prize =>
  period === 'day' ? prize(22, 28, 2, index === 7 ? 1 : 0) : prize(140, 160, 10, 1);

/**
 * The index is the chest's place in chestSteps. The amounts are multiples of the first chest: 45,
 * 55, 5 and 1 ticket at index 0, and three times that, 135, 165, 15 and 3, at index 2.
 */
export const chestPrize = (index: number): Prize =>
  prize(45 * (index + 1), 55 * (index + 1), 5 * (index + 1), index + 1);

/**
 * The index is the chest's place in eventSteps. The first gives 40, 45 and 3 without a ticket, the
 * fourth 145, 165 and 12 with one; tickets begin with the third chest.
 */
export const eventPrize = (index: number): Prize =>
  prize(40 + 35 * index, 45 + 40 * index, 3 + 3 * index, index >= 2 ? 1 : 0);

/**
 * Takes the rank held before the claim, so the first step is rank 0 and pays 100, 100, 10 and 1
 * ticket. The fifth, rank 4, pays five times as much. The kind of honor makes no difference.
 */
export const honorPrize = (rank: number): Prize => prize(100 * (rank + 1), 100 * (rank + 1), 10 * (rank + 1), rank + 1);

/**
 * Tiers are numbered from 1 here, unlike the indexes of the other prizes.
 */
export function seasonLoot(tier: number): Prize {
  // Tens are tested first, because they are multiples of five as well and would otherwise get 2.
  // Tier 10 brings 4 tickets, tier 15 brings 2 and tier 12 none.
  const tickets = tier % TIERS_A_BADGE === 0 ? 4 : tier % 5 === 0 ? 2 : 0;
  // Rounding down keeps the cores whole, so they rise at each even tier: tiers 2 and 3 both give
  // 4. Tier 1 pays 55, 65 and 3, tier 40 pays 250, 260 and 23.
  return prize(50 + 5 * tier, 60 + 5 * tier, 3 + Math.floor(tier / 2), tickets);
}

/** The season track's last tier, and the renown that each tier takes. */
export const TOP_TIER = 40;
/**
 * The whole track takes 40 * 100 = 4000 renown. The highest standard cap is 1200, for `capture`,
 * which alone ends at tier 12. The three highest caps together give 3200, so at least four
 * activities are needed to finish.
 */
export const TIER_POINTS = 100;

/** Season-track tier of a renown total. */
export const tierAt = (points: number): number => Math.min(TOP_TIER, Math.floor(points / TIER_POINTS));

/** Insignia of the tiers 10, 20, 30 and 40: ids 0 to 15, four a season in a cycle of four seasons. */
export const badgeAt = (season: number, tier: number): number => ((season - 1) % 4) * 4 + tier / TIERS_A_BADGE - 1;

/**
 * Holds the tables themselves, not copies, so a change to one would show here too. HONORS and
 * POOLS are not exported and are reached through this object. When the load check looks up a
 * renown cap, it asks this set before that of the cities.
 */
export const STANDARD_RULES: JournalRuleSet = { CHAPTERS, DAILY, WEEKLY, HONORS, FESTIVALS, RENOWN, POOLS };

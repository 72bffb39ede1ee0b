/*
 * Holds the fixed data of the resident system: five jobs, the time thresholds for ranks, one post
 * per building and the twenty people who can be rescued. A job id links the tables, since both a
 * person and a post carry one and an equal pair is what earns the `match` points. With the figures
 * in `POINTS`, a settled resident counts for 3 points beyond the rank, or 3 + 3 = 6 when the jobs
 * agree. Nothing here computes or changes state, and text meant for players comes in French and
 * English side by side.
 */
import type { BuildingId } from '../../ground/vocabulary.ts';

/**
 * The ids that posts and people share. Adding one makes `JOBS` fail to compile until it has a
 * label, but no check demands a post or a person for it, so those must be added by hand.
 */
export type JobId = 'builder' | 'science' | 'care' | 'supply' | 'coach';

/**
 * Labels only. Matching goes by the id, so a label can be reworded without touching `POSTS` or the
 * people.
 */
export const JOBS: Record<JobId, { fr: string; en: string }> = {
  builder: { fr: 'Bâtiment', en: 'Construction' },
  science: { fr: 'Sciences', en: 'Science' },
  care: { fr: 'Secours', en: 'Care' },
  supply: { fr: 'Logistique', en: 'Logistics' },
  coach: { fr: 'Formation', en: 'Training' },
};

/** Seconds spent at a post that each rank (1 to 6) asks for. The last value also caps the experience. */
export const TRAINING = [0, 600, 3600, 14400, 43200, 86400];

/**
 * Repeats the last entry of `TRAINING` as a separate literal, so the two must be changed together.
 * If this were lower than that entry, experience capped here could not meet the threshold of rank
 * 6. For scale, 4,000 seconds meets the thresholds of ranks 1 to 3 (0, 600 and 3,600) but not the
 * 14,400 of rank 4, and the full 86,400 amounts to 24 hours at a post.
 */
export const MAX_XP = 86400;

/** Seconds a resident settles at a new post before the bonus counts. */
export const SETTLE = 45;

/** Bonus points of a settled resident beyond the rank, and what a matching job adds to them. */
export const POINTS = { post: 3, match: 3 };

/**
 * What one building offers to the resident who works there. `POSTS` is a record over `BuildingId`,
 * so a new building does not compile until it gets a post. The posts are spread almost evenly:
 * five for each job, and six for `coach`.
 */
interface Post {
  /**
   * The job that matches this post. It follows the table and not the wording of the bonus:
   * `hangar` and `garage` both improve march speed, yet the first matches `coach` and the second
   * `supply`.
   */
  job: JobId;
  /** What the resident's bonus improves. */
  fr: string;
  /**
   * Names the affected quantity without a sign or direction, so the text alone does not tell
   * whether the bonus raises or lowers it. For `quarry` it reads "Refining metal cost", and
   * `discount` is what says that this figure goes down.
   */
  en: string;
  /** The bonus lowers a price instead of raising a yield or a speed. */
  discount: boolean;
}

/** One post in every building. */
export const POSTS: Record<BuildingId, Post> = {
  hq: { job: 'builder', fr: 'Vitesse des travaux du QG', en: 'HQ upgrade speed', discount: false },
  bureau: { job: 'builder', fr: 'Vitesse de tous les chantiers', en: 'All construction speed', discount: false },
  power: { job: 'builder', fr: 'Vitesse des chantiers hors QG', en: 'Non-HQ construction speed', discount: false },
  workshop: { job: 'builder', fr: 'Vitesse de forge des reliques', en: 'Relic forging speed', discount: false },
  refinery: { job: 'builder', fr: 'Vitesse de raffinage', en: 'Refining speed', discount: false },
  academy: { job: 'science', fr: 'Vitesse de recherche de base', en: 'Basic research speed', discount: false },
  lab: { job: 'science', fr: 'Vitesse de recherche avancée', en: 'Advanced research speed', discount: false },
  academyhall: { job: 'science', fr: 'Expérience gagnée par les héros', en: 'Hero experience earned', discount: false },
  quarry: { job: 'science', fr: 'Métal requis au raffinage', en: 'Refining metal cost', discount: true },
  radar: { job: 'science', fr: 'Rendement des collectes de métal', en: 'Metal gathering yield', discount: false },
  hospital: { job: 'care', fr: 'Vitesse des soins', en: 'Treatment speed', discount: false },
  tavern: { job: 'care', fr: 'Vivres requis pour les soins', en: 'Treatment food cost', discount: true },
  walltower: { job: 'care', fr: 'Puissance de la garnison locale', en: 'Local garrison strength', discount: false },
  embassy: {
    job: 'care',
    fr: 'Temps gagné par aide reçue',
    en: 'Time saved per contribution received',
    discount: false,
  },
  vault: {
    job: 'care',
    fr: 'Réserves protégées contre les pillages',
    en: 'Stock protected against raids',
    discount: false,
  },
  mill: { job: 'supply', fr: 'Production de vivres par minute', en: 'Food production per minute', discount: false },
  foundry: { job: 'supply', fr: 'Production de métal par minute', en: 'Metal production per minute', discount: false },
  market: { job: 'supply', fr: 'Rendement des collectes de vivres', en: 'Food gathering yield', discount: false },
  depot: {
    job: 'supply',
    fr: 'Vivres et métal produits par minute',
    en: 'Food and metal production per minute',
    discount: false,
  },
  hangar: {
    job: 'coach',
    fr: 'Vitesse des marches avec spécialistes aériens',
    en: 'March speed with air specialists',
    discount: false,
  },
  garage: { job: 'supply', fr: 'Vitesse de marche', en: 'March speed', discount: false },
  barracks: {
    job: 'coach',
    fr: 'Vitesse de formation des recrues',
    en: 'Basic recruit training speed',
    discount: false,
  },
  command: {
    job: 'coach',
    fr: 'Vitesse des trois écoles militaires',
    en: 'Training speed at all three branch schools',
    discount: false,
  },
  infantry: {
    job: 'coach',
    fr: 'Vitesse de formation et promotion en infanterie',
    en: 'Infantry training and promotion speed',
    discount: false,
  },
  armory: {
    job: 'coach',
    fr: 'Vitesse de formation et promotion des blindés',
    en: 'Armor training and promotion speed',
    discount: false,
  },
  airfield: {
    job: 'coach',
    fr: 'Vitesse de formation et promotion en aviation',
    en: 'Air training and promotion speed',
    discount: false,
  },
};

/**
 * A resident who can be rescued, with the condition for the rescue and the texts about the person.
 */
interface Person {
  /**
   * A single spelling for both languages, accents included, unlike the other texts.
   */
  name: string;
  /**
   * Compared with the job of a post to decide on the `match` bonus. Each job has four people, and
   * the entries cycle through the jobs in the order of `JobId`.
   */
  job: JobId;
  /** Value that the commander's record must reach before the person can be rescued. */
  goal: number;
  /**
   * Says what is measured for the rescue, while the amount stands only in `goal`. Several people
   * can share one text at different amounts: `nia`, `alba` and `dario` all ask for an expedition
   * stage, namely 3, 12 and 60.
   */
  fr: string;
  /**
   * The same condition in English. The two texts must keep describing the same measure, as there
   * is one `goal` for both.
   */
  en: string;
  /**
   * A short description of the person's past, with no bearing on the rescue or the bonus.
   */
  story: { fr: string; en: string };
}

/**
 * Written with `satisfies` instead of a type annotation, so that every entry is checked against
 * `Person` while the exact keys survive for `PersonId`. The order of the entries matters, because
 * string keys like these are listed in insertion order and the portraits follow it: a person
 * inserted in the middle would shift everybody after them.
 */
const people = {
  ines: {
    name: 'Inès',
    job: 'builder',
    goal: 2,
    fr: 'Niveau du QG',
    en: 'HQ level',
    story: { fr: 'Charpentière du premier refuge', en: 'Carpenter from the first shelter' },
  },
  tao: {
    name: 'Tao',
    job: 'science',
    goal: 2,
    fr: 'Terminer des niveaux de recherche',
    en: 'Complete research levels',
    story: { fr: 'Chercheur des anciennes serres', en: 'Researcher from the old greenhouses' },
  },
  mara: {
    name: 'Mara',
    job: 'care',
    goal: 5,
    fr: 'Soigner des blessés',
    en: 'Treat wounded troops',
    story: { fr: 'Secouriste des faubourgs', en: 'First responder from the outskirts' },
  },
  jules: {
    name: 'Jules',
    job: 'supply',
    goal: 120,
    fr: 'Rapporter des ressources de collecte',
    en: 'Bring back gathered resources',
    story: { fr: 'Coursier des routes du Nord', en: 'Courier of the northern roads' },
  },
  nia: {
    name: 'Nia',
    job: 'coach',
    goal: 3,
    fr: 'Franchir l’étape d’expédition',
    en: 'Clear expedition stage',
    story: { fr: 'Entraîneuse des patrouilles', en: 'Patrol instructor' },
  },
  gus: {
    name: 'Gus',
    job: 'builder',
    goal: 10,
    fr: 'Posséder des bâtiments terminés',
    en: 'Own completed buildings',
    story: { fr: 'Maçon des remparts', en: 'Stonemason of the ramparts' },
  },
  lila: {
    name: 'Lila',
    job: 'science',
    goal: 3,
    fr: 'Résoudre des signaux radar',
    en: 'Resolve radar signals',
    story: { fr: 'Botaniste de la vallée', en: 'Valley botanist' },
  },
  kenji: {
    name: 'Kenji',
    job: 'care',
    goal: 5,
    fr: 'Défense de base · vagues tenues lors d’une bataille',
    en: 'Base defense · waves held in one battle',
    story: { fr: 'Infirmier de la porte Est', en: 'East gate nurse' },
  },
  rami: {
    name: 'Rami',
    job: 'supply',
    goal: 5,
    fr: 'Réussir des contrats du journal',
    en: 'Complete journal contracts',
    story: { fr: 'Chef de caravane du désert', en: 'Desert caravan leader' },
  },
  alba: {
    name: 'Alba',
    job: 'coach',
    goal: 12,
    fr: 'Franchir l’étape d’expédition',
    en: 'Clear expedition stage',
    story: { fr: 'Instructrice des éclaireurs', en: 'Scout instructor' },
  },
  bea: {
    name: 'Béa',
    job: 'builder',
    goal: 40,
    fr: 'Terminer des constructions ou améliorations',
    en: 'Finish builds or upgrades',
    story: { fr: 'Mécanicienne du viaduc', en: 'Viaduct mechanic' },
  },
  ravi: {
    name: 'Ravi',
    job: 'science',
    goal: 12,
    fr: 'Valider des chapitres du journal',
    en: 'Claim journal chapters',
    story: { fr: 'Ingénieur du réseau électrique', en: 'Power grid engineer' },
  },
  zoe: {
    name: 'Zoé',
    job: 'care',
    goal: 12,
    fr: 'Résoudre des signaux radar',
    en: 'Resolve radar signals',
    story: { fr: 'Médecin des crêtes', en: 'Highland doctor' },
  },
  otis: {
    name: 'Otis',
    job: 'supply',
    goal: 20,
    fr: 'Réussir des contrats du journal',
    en: 'Complete journal contracts',
    story: { fr: 'Cuisinier des convois', en: 'Convoy cook' },
  },
  sora: {
    name: 'Sora',
    job: 'coach',
    goal: 10,
    fr: 'Défense de base · vagues tenues au palier II ou III',
    en: 'Base defense · waves held at tier II or III',
    story: { fr: 'Mentor de la garde', en: 'Guard mentor' },
  },
  omar: {
    name: 'Omar',
    job: 'builder',
    goal: 18,
    fr: 'Niveau du QG',
    en: 'HQ level',
    story: { fr: 'Architecte de la citadelle', en: 'Citadel architect' },
  },
  yuna: {
    name: 'Yuna',
    job: 'science',
    goal: 80,
    fr: 'Terminer des niveaux de recherche',
    en: 'Complete research levels',
    story: { fr: 'Physicienne de l’observatoire', en: 'Observatory physicist' },
  },
  felix: {
    name: 'Félix',
    job: 'care',
    goal: 10,
    fr: 'Défense de base · vagues tenues au palier III',
    en: 'Base defense · waves held at tier III',
    story: { fr: 'Chirurgien de la dernière ligne', en: 'Last line surgeon' },
  },
  liv: {
    name: 'Liv',
    job: 'supply',
    goal: 30,
    fr: 'Résoudre des signaux radar',
    en: 'Resolve radar signals',
    story: { fr: 'Navigatrice des terres noyées', en: 'Navigator of the flooded lands' },
  },
  dario: {
    name: 'Dario',
    job: 'coach',
    goal: 60,
    fr: 'Franchir l’étape d’expédition',
    en: 'Clear expedition stage',
    story: { fr: 'Vétéran des six régions', en: 'Veteran of the six regions' },
  },
} satisfies Record<string, Person>;

/**
 * A union of the twenty keys, derived so that it cannot drift from the table. Had `people` been
 * annotated as `Record<string, Person>`, this would be plain `string` and a misspelt id would
 * compile.
 */
export type PersonId = keyof typeof people;

/** The twenty people who may join the town, in the order of their portraits. */
export const PEOPLE: Record<PersonId, Person> = people;

/** Where the guide leads: every activity of the phone, by subject. */
import type { Named } from '../kit/text.ts';

/** A dialog, a tab, or one of the words that `visit` knows. */
export interface Destination extends Named {
  /**
   * The key that ties a place to `PLACE_ICONS`, `GROUPS`, `RENAMED` and `ELSEWHERE`, and the value
   * stored for a pin. Those tables take any string, so the type check does not notice when an id
   * changes in one of them only. A stored pin whose id is no longer known is dropped when the
   * preferences are read.
   */
  id: string;
  /** Empty names show the dialog's heading. */
  fr: string;
  /**
   * The search reads both names whatever language is shown, so a player finds a place by its
   * French or its English name. A place without names can still be found by its heading, its id
   * and its search words.
   */
  en: string;
  /** Found by the search, never shown. */
  words: string;
}

/**
 * One section appears in three forms: as a card in the menu, as a page of its own, and as a panel
 * in the search results when at least one of its places matches.
 */
export interface Section extends Named {
  /**
   * More than a picture. It stands in for places that `PLACE_ICONS` does not list, and
   * `embeddedSections` recognises the alliance and battle sections by it. Giving either of them
   * another icon here would silently switch off its special treatment in a framed city.
   */
  icon: string;
  /**
   * Shown in small type under the name on the menu's card. The search does not look at it, so a
   * word that should lead somewhere belongs in the `words` of a place.
   */
  hint: Named;
  /**
   * The order counts. A page shows the places as they stand here, and a place named in `GROUPS`
   * starts a group that runs to the next such place. In the troops section `army` opens one that
   * holds `muHome`, `pgClinic`, `gsHome` and `operations`, and `pgArmy` opens the next. Moving a
   * place can therefore put it under another heading.
   */
  places: Destination[];
}

/**
 * The search words come before the names because the names may be left out: `place('duHome',
 * 'duel')` is complete and gets its name from the dialog's heading. When names are given, French
 * comes first; the compiler cannot notice a swap, as both are strings.
 */
const place = (id: string, words: string, fr = '', en = ''): Destination => ({ id, words, fr, en });

/**
 * Takes the icon first, then the French and the English name. All three are plain strings, so only
 * their order keeps them apart.
 */
const section = (icon: string, fr: string, en: string, hint: Named, places: Destination[]): Section => ({
  icon,
  fr,
  en,
  hint,
  places,
});

/**
 * The position of a section is part of its page's key: the six sections open as `gdSection0` to
 * `gdSection5`, so the battles are `gdSection3`. Search words may be French or English, with or
 * without accents, since both sides are normalized. Parts of words match too, and a typed word of
 * more than four letters loses a final “s”: “chantiers” is compared as “chantier”. Other forms
 * need their own entry, as “travail” does not find “travaux”.
 */
export const SECTIONS: Section[] = [
  section('base', 'Ville', 'City', { fr: 'Bâtir, produire, rechercher', en: 'Build, produce, research' }, [
    place('hq', 'qg hq niveau', 'Quartier général', 'Headquarters'),
    place('buildings', 'construction chantiers placement terrain', 'Bâtir et déplacer', 'Build and move'),
    place(
      'bpHome',
      'file chantier travaux planification construction queue building plans objectif niveau',
      'Planifier mes travaux',
      'Plan construction',
    ),
    place(
      'science',
      'science labo laboratoire technologies arbre research lab study',
      'Lancer une recherche',
      'Start research',
    ),
    place('treasury', 'nourriture vivres métal food metal production', 'Réserves et revenus', 'Stores and income'),
    place('fxHome', 'atelier production fabrication lots manufacture workshop factory batches'),
    place('fxStock', 'acceleration temps reserve manuels maitrise speed up time manuals'),
    place('ubHome', 'voisinage déplacer disposition plans de ville town layout'),
    place('rvTown', 'habitants survivants affecter survivors assign'),
    place('pgWorks', 'ouvriers builders extension district'),
    place('ouHome', 'quartiers libérer outskirts'),
    place('pgEras', 'chartes ages charters'),
    place('pzHome', 'monuments décorations ville landmarks decorations seals sceaux'),
    place('pzFair', 'fêtes ville festivités town fairs'),
    place('obHome', 'observatoire astrolabe merveille ages observatory wonder'),
    place('command', 'ordre commandement quartier général résumé headquarters overview'),
  ]),
  section('troops', 'Armées', 'Armies', { fr: 'Former, soigner, défendre', en: 'Train, heal, defend' }, [
    place(
      'army',
      'entraînement recrues troupes composition training lineup team formation',
      'Former des soldats et gérer mes armées',
      'Train troops and manage armies',
    ),
    place('muHome', 'soldats recrues recrutement file queue training troops'),
    place('pgClinic', 'hopital soins infirmerie heal hospital', 'Soigner les blessés', 'Heal wounded troops'),
    place('gsHome', 'défense du quartier général posture garnison garrison headquarters defense stance'),
    place('operations', 'marche rappeler recall march'),
    place('pgArmy', 'spécialistes doctrine promotions infantry'),
    place('vtHome', 'vétérans régiments proportions veterans troop mix'),
    place('drHome', 'hangar drone compagnon companion'),
    place('prPairs', 'combinaisons combo équipes combined pairs'),
    place('prRanks', 'prestige régiments ranks'),
    place('prHomeGuard', 'coopération garnison défense cooperation defense'),
  ]),
  section('heroes', 'Héros', 'Heroes', { fr: 'Recruter, équiper, évoluer', en: 'Recruit, equip, upgrade' }, [
    place(
      'heroes',
      'billets stars étoiles fragments gear tickets shards',
      'Recruter et améliorer mes héros',
      'Recruit and upgrade heroes',
    ),
    place('odds', 'tirage recrutement héros billets tickets odds draw'),
    place('pgHeroes', 'talents mentor maîtrise mastery'),
    place('jrBook', 'parcours histoire héros hero journey'),
    place('lrHall', 'ordre champions epreuves titres apparence champion trials laurels skins'),
    place('bonds', 'liens synergie équipe bonus team synergy'),
    place('pgForge', 'reliques relics'),
    place('spItems', 'héritages objets heirlooms legacy items'),
    place('lgHome', 'ligue arène duel défis amicaux challenge league arena'),
    place('spHome', 'tours lignées ascension towers spire lineage'),
  ]),
  section('tarrowen', 'Combats', 'Battles', { fr: 'Expéditions, carte, sièges', en: 'Stages, map, sieges' }, [
    place('exBook', 'campagne niveaux stages'),
    place('trHome', 'percee infinie course coffres endless breakthrough run cargo'),
    place('world', 'territoires', 'Carte du monde', 'World map'),
    place('capture', 'attaque frontière attack border', 'Conquérir un secteur', 'Capture a sector'),
    place('gather', 'mine ferme blé food metal', 'Récolter des ressources', 'Gather resources'),
    place(
      'front',
      'siège attaque de groupe rally siege défendre coordonnées chercher joueur coordinates find player search',
      'Trouver une base, attaquer ou renforcer',
      'Find, attack or reinforce a base',
    ),
    place('msRadar', 'signaux signals'),
    place('msTitan', 'boss chasse hunt'),
    place('trGarage', 'percee bonus ameliorations pieces breakthrough garage parts upgrades'),
    place('bdHome', 'vagues défense waves defense'),
    place('twStorm', 'orage îles sites contrôle équipes storm islands control teams'),
    place('ftHome', 'camion garage livraison intercepter fret truck shipment delivery'),
    place('reports', 'bilan revoir replay résultats absence retour sauvegarde hors ligne away return offline save'),
    place('archive', 'revoir combats rediffusion siège battle replay'),
  ]),
  section('alliance', 'Alliance', 'Alliance', { fr: 'Recruter, aider, conquérir', en: 'Invite, help, conquer' }, [
    place('alliance', 'bots ia fonder leave quitter', 'Créer ou rejoindre une alliance', 'Create or join an alliance'),
    place('aiRecruit', 'bot robot inviter embaucher invite', 'Recruter des joueurs IA', 'Recruit AI players'),
    place('twRoom', 'chat salon messages'),
    place('pgAid', 'entraide accélérer help'),
    place('twMarkers', 'signaler repère marqueur carte marker pin'),
    place('twWorld', 'déclarer guerre tarrowen villes capitale war cities capital'),
    place('twCommand', 'conseil alliance passation rôles objectifs avant-postes council leadership transfer outposts'),
    place('twDiplomacy', 'ambassade échanges trêve embassy truce trade'),
    place('pvHome', 'provinces territoires regions'),
    place('duHome', 'duel'),
    place('pzVisits', 'visite cadeaux alliés coffres visits gifts town chests'),
    place('twConvoy', 'escorter intercepter escort intercept'),
    place('twPaths', 'passages routes rapides shortcuts'),
  ]),
  section('journal', 'Missions', 'Missions', { fr: 'Cadeaux, événements, saison', en: 'Gifts, events, season' }, [
    place('msBook', 'chapitres histoire missions objectifs chapters story', 'Journal de campagne', 'Campaign journal'),
    place('dailies', 'cadeaux gratuits free gifts'),
    place(
      'caHome',
      'agenda calendrier horaires activités prochaines événements temps objectifs schedule upcoming deadlines opportunities',
    ),
    place('mailbox', 'à faire courrier cadeaux tâches inbox tasks rewards'),
    place('msDaily', 'objectifs journaliers daily'),
    place('msWeek', 'hebdomadaire weekly'),
    place('msContracts', 'contrats contracts'),
    place('msEvent', 'événement event'),
    place('season', 'scores ranking bilans archives history', 'Saison et classement', 'Season and standings'),
    place('msSeason', 'emblème badge parcours paliers rewards pass'),
    place('msHonors', 'succès carrière achievements'),
    place('dgHome', 'fouilles creuser archeologie dig excavation relics'),
    place('dgMuseum', 'galerie vestiges collection musee museum relic gallery'),
  ]),
];

/** Destinations that the main front offers itself when it frames the city. */
const ELSEWHERE = new Set(
  (
    'capture gather front msRadar msTitan twStorm ftHome aiRecruit pgAid twMarkers twWorld twCommand twDiplomacy ' +
    'pvHome duHome pzVisits twConvoy twPaths caHome'
  ).split(' '),
);

/** What these destinations are called there. */
const RENAMED: Record<string, Named> = {
  msBook: { fr: 'Missions de cité', en: 'City missions' },
  season: { fr: 'Guerre des Varrow', en: 'Varrow War' },
};

/** The alliance's page there. */
const ALLIANCE: Pick<Section, 'hint' | 'places'> = {
  hint: { fr: 'Membres, discussion et entraide', en: 'Members, chat and aid' },
  places: [
    place('alliance', 'entraide aide membres', 'Mon alliance', 'My alliance'),
    place('twRoom', 'messages', 'Discussion', 'Chat'),
    place('pzVisits', 'carte alliés', 'Visites et ravitaillement', 'Visits and supplies'),
  ],
};

/**
 * Replaces the usual hint, which promises map and sieges. Of the 14 battle places, `ELSEWHERE`
 * takes away 7, among them `capture`, `gather` and `front`, while the expeditions, `reports` and
 * `archive` remain.
 */
const BATTLE_HINT: Named = { fr: 'Expéditions et rapports', en: 'Expeditions and reports' };

/** The guide of a city that the main front frames. */
export const embeddedSections = (): Section[] =>
  SECTIONS.map((entry) => {
    // Returns before the filter below, which is why `pzVisits` can appear on this page although
    // `ELSEWHERE` lists it. The spread keeps the icon and the names of the section and replaces
    // only the hint and the places; the entry in `SECTIONS` itself stays as it is.
    if (entry.icon === 'alliance') return { ...entry, ...ALLIANCE };
    // Each place is copied before it is renamed, so the shared tables keep their own names. A
    // place without an entry in `RENAMED` spreads `undefined`, which adds nothing. A renamed place
    // keeps its id and search words, so pins, pictures and groups still fit. Of the ids that start
    // a group, the filter names only `twMarkers` and `duHome`, both in the alliance section
    // handled above; removing another one would let its followers slip into the group before it.
    const places = entry.places.filter(({ id }) => !ELSEWHERE.has(id)).map((to) => ({ ...to, ...RENAMED[to.id] }));
    // One section comes out for each that goes in, in the same order. The page keys built from
    // `SECTIONS` depend on that: dropping a section here would make the later cards open the wrong
    // page.
    return { ...entry, places, hint: entry.icon === 'tarrowen' ? BATTLE_HINT : entry.hint };
  });

/** Destinations that start a new group on their section's page. */
export const GROUPS: Record<string, Named> = {
  hq: { fr: 'Construction', en: 'Construction' },
  treasury: { fr: 'Production', en: 'Production' },
  ubHome: { fr: 'Développement', en: 'Development' },
  army: { fr: 'Effectifs et défense', en: 'Troops and defense' },
  pgArmy: { fr: 'Spécialisation', en: 'Specialization' },
  heroes: { fr: 'Recrutement et évolution', en: 'Recruitment and growth' },
  bonds: { fr: 'Liens et équipement', en: 'Bonds and gear' },
  lgHome: { fr: 'Défis', en: 'Challenges' },
  exBook: { fr: 'Jouer une mission', en: 'Play a mission' },
  world: { fr: 'Sur la carte', en: 'On the map' },
  trGarage: { fr: 'Autres activités', en: 'More activities' },
  reports: { fr: 'Après le combat', en: 'After battle' },
  alliance: { fr: 'Membres et entraide', en: 'Members and support' },
  twMarkers: { fr: 'Coordination et tarrowen', en: 'Coordination and tarrowen' },
  duHome: { fr: 'Activités communes', en: 'Shared activities' },
  msBook: { fr: 'Aujourd’hui', en: 'Today' },
  msDaily: { fr: 'Objectifs', en: 'Objectives' },
  season: { fr: 'Saison et collections', en: 'Season and collections' },
};

/** The picture of each place. */
export const PLACE_ICONS: Record<string, string> = {
  hq: 'base',
  buildings: 'buildings',
  bpHome: 'plan',
  science: 'science',
  treasury: 'food',
  fxHome: 'alloy',
  fxStock: 'time',
  ubHome: 'layout',
  rvTown: 'resident',
  pgWorks: 'works',
  ouHome: 'districts',
  pgEras: 'eras',
  pzHome: 'monuments',
  pzFair: 'balloon',
  obHome: 'astrolabe',
  command: 'knight',
  army: 'troops',
  muHome: 'soldiers',
  pgClinic: 'heal',
  gsHome: 'tower',
  operations: 'march',
  pgArmy: 'tank',
  vtHome: 'veteran',
  drHome: 'drone',
  prPairs: 'sword',
  prRanks: 'medal',
  prHomeGuard: 'guard',
  heroes: 'heroes',
  odds: 'ticket',
  pgHeroes: 'mastery',
  jrBook: 'books',
  lrHall: 'crown',
  bonds: 'bonds',
  pgForge: 'anvil',
  spItems: 'heirloom',
  lgHome: 'league',
  spHome: 'rook',
  exBook: 'tarrowen',
  trHome: 'truck',
  world: 'world',
  capture: 'flag',
  gather: 'harvest',
  front: 'search',
  msRadar: 'scanner',
  msTitan: 'titan',
  trGarage: 'wheel',
  bdHome: 'breach',
  twStorm: 'isles',
  ftHome: 'freight',
  reports: 'mail',
  archive: 'film',
  alliance: 'alliance',
  aiRecruit: 'people',
  twRoom: 'chat',
  pgAid: 'aid',
  twMarkers: 'pin',
  twWorld: 'castle',
  twCommand: 'council',
  twDiplomacy: 'embassy',
  pvHome: 'province',
  duHome: 'duel',
  pzVisits: 'crate',
  twConvoy: 'convoy',
  twPaths: 'passage',
  msBook: 'journal',
  msChapters: 'steps',
  msRenown: 'mastery',
  dailies: 'gift',
  caHome: 'calendar',
  mailbox: 'tasks',
  msDaily: 'compass',
  msWeek: 'away',
  msContracts: 'contract',
  msEvent: 'torch',
  season: 'season',
  msSeason: 'pass',
  msHonors: 'honor',
  dgHome: 'dig',
  dgMuseum: 'museum',
  firstSteps: 'steps',
};

/** The nine lessons of the first quarter of an hour. */
export interface Lesson extends Named {
  /**
   * What a tap on the lesson's card starts. With `gdVisit` the lesson leads to a place of the
   * guide, and `id` then has to be one that `visit` knows, such as `gather` or `heroes`.
   */
  action: string;
  /**
   * What the action applies to: a building for `building`, as in `hq` and `bureau`, or a
   * destination for `gdVisit`. Actions that need no target, such as `science` and `army`, leave it
   * out.
   */
  id?: string;
  /**
   * Given directly and not taken from `PLACE_ICONS`, so a lesson may look different from the place
   * it leads to: the lesson for `gather` shows `world`, the place itself `harvest`.
   */
  icon: string;
  /** A lifetime count of the journal, and what it must reach; other lessons are judged by the commander's record. */
  done: readonly [kind: string, least: number] | 'hq' | 'hero' | 'alliance';
  /**
   * The second line of the card. It stays there after the lesson is done, since finished cards are
   * drawn by the same function as open ones.
   */
  hint: Named;
}

/**
 * Shown in this order, first those still open and then those done, but none waits for another.
 * Progress is worked out from the phone's record at each drawing and not stored, so a changed
 * condition takes effect at once for all players. With `['sites', 7]` a count of 6 leaves the
 * lesson open and 7 completes it, whichever building made the difference, even though the card
 * leads to `bureau`. The kind is typed as a plain string: a misspelled one compiles, counts as 0
 * and never completes.
 */
export const LESSONS: Lesson[] = [
  {
    action: 'building',
    id: 'hq',
    icon: 'buildings',
    fr: 'Améliore le QG',
    en: 'Upgrade HQ',
    done: 'hq',
    hint: {
      fr: 'Touche Améliorer. Pendant les travaux, prends ton cadeau et visite le labo.',
      en: 'Tap Upgrade. While it builds, claim your gift and visit the lab.',
    },
  },
  {
    action: 'science',
    icon: 'science',
    fr: 'Lance une recherche',
    en: 'Start research',
    done: ['research', 1],
    hint: {
      fr: 'L’agronomie augmente les vivres. La recherche avance en même temps que les chantiers.',
      en: 'Agronomy raises food. Research runs beside construction.',
    },
  },
  {
    action: 'building',
    id: 'bureau',
    icon: 'buildings',
    fr: 'Ajoute un bâtiment',
    en: 'Add a building',
    done: ['sites', 7],
    hint: {
      fr: 'Le bureau des travaux ajoute une deuxième équipe. Choisis un terrain, déplace, confirme.',
      en: 'The construction office adds a second builder. Choose a plot, move, confirm.',
    },
  },
  {
    action: 'gdVisit',
    id: 'gather',
    icon: 'world',
    fr: 'Rapporte des ressources',
    en: 'Bring supplies home',
    done: ['gathered', 1],
    hint: {
      fr: 'Choisis Récolter et envoie une armée. Garde des soldats pour une autre marche. Le butin compte au retour.',
      en: 'Choose Gather and send an army. Keep troops for a second march. Loot counts on return.',
    },
  },
  {
    action: 'gdVisit',
    id: 'capture',
    icon: 'tarrowen',
    fr: 'Prends un secteur',
    en: 'Capture a sector',
    done: ['capture', 1],
    hint: {
      fr: 'Vérifie d’abord la défense. Glisse pour choisir tes portails, touche un portrait pour son pouvoir.',
      en: 'Check the defense first. Drag to choose gates, tap portraits for powers.',
    },
  },
  {
    action: 'army',
    icon: 'troops',
    fr: 'Forme des troupes',
    en: 'Train troops',
    done: ['trained', 1],
    hint: {
      fr: 'Lance une formation. Garnison pleine : améliore le QG ou le dépôt.',
      en: 'Start training. Garrison full? Upgrade HQ or the depot.',
    },
  },
  {
    action: 'gdVisit',
    id: 'heroes',
    icon: 'heroes',
    fr: 'Améliore un héros',
    en: 'Upgrade a hero',
    done: 'hero',
    hint: {
      fr: 'Monte le niveau d’un héros, puis répartis tes héros entre les armées.',
      en: 'Raise a hero’s level, then split your heroes between armies.',
    },
  },
  {
    action: 'exBook',
    icon: 'tarrowen',
    fr: 'Termine une expédition',
    en: 'Clear an expedition',
    done: ['expedition', 1],
    hint: {
      fr: 'Choisis une étape et une armée disponible. Vise trois étoiles.',
      en: 'Pick a stage and an available army. Aim for three stars.',
    },
  },
  {
    action: 'gdVisit',
    id: 'alliance',
    icon: 'alliance',
    fr: 'Rejoins une alliance',
    en: 'Join an alliance',
    done: 'alliance',
    hint: {
      fr: 'Fonde la tienne et recrute des joueurs IA, ou rejoins un groupe pour des renforts.',
      en: 'Create one and recruit AI players, or join a group for reinforcements.',
    },
  },
];

/**
 * Every key that the rules use, with its names. The order of the keys is behaviour: lists, draws, prices and summaries
 * follow it.
 */
import { inEnglish, spelled } from '../../../shared/typography.ts';
import { HEAL_SECONDS } from '../battles/lane/tables.ts';
import { MAX_HELPERS } from '../progression/aid/tables.ts';
import { FACILITIES, UNLOCK } from './facilities.ts';
import { BONDS, PARAGONS } from '../progression/paragons/tables.ts';
import { ADVANCED, STUDY_GAINS } from '../progression/research/tables.ts';
import { BUILDING_GAINS as GAINS, comma, GEAR_GAINS, HERO_GAINS, SPECIALTY_GAINS } from './gains.ts';
import { label } from './label.ts';
import type { Label } from './records.ts';

/**
 * Passed on unchanged, so that importers can take the bonds from the same place as the hero
 * tables. Nothing else here reads them.
 */
export { BONDS };

/**
 * A new id must also get an entry in `BRANCHES`, whose type demands one for each of these. `hero`
 * casts the keys of that table to this type, so the two have to stay in step.
 */
export type BranchId = 'assault' | 'guard' | 'scout';
type Rarity = 'R' | 'SR' | 'SSR';

/**
 * A label with two facts added. Entries made by `hero` carry the same name in French and English
 * and have their branch looked up, while those spread in from `PARAGONS` arrive complete.
 */
export interface Hero extends Label {
  /**
   * For a hero built by `hero` this follows from the lists in `BRANCHES`. For a paragon it is the
   * other way round: the branch stated in its entry decides which list its id joins.
   */
  branch: BranchId;
  rarity: Rarity;
}

interface HeroBranch {
  fr: string;
  en: string;
  effectFr: string;
  effectEn: string;
  /**
   * Hero ids, in lower case like the keys of `HEROES`. The list has to stay mutable, because the
   * paragons are appended to it while the module loads.
   */
  heroes: string[];
}

/**
 * `satisfies` checks that each entry is a label yet keeps the exact keys, from which `BuildingId`
 * is derived; annotating the table as `Record<string, Label>` would widen that type to plain
 * string. Figures in the texts are read from the gains tables once, at load, so a changed gain
 * changes both languages together. Numbers written out by hand, such as the radar's "every 3
 * levels", do not follow any table and must be edited with the rule. `FACILITIES` comes last: its
 * keys follow those above, but a repeated key would replace the label and keep the earlier
 * position.
 */
export const BUILDINGS = {
  hq: label(
    'Quartier général',
    'Headquarters',
    'Débloque les niveaux des bâtiments, des héros et de plus grandes réserves.',
    'Unlocks building levels, heroes and larger reserves.',
  ),
  barracks: label(
    'Caserne',
    'Barracks',
    'Forme de plus grands groupes et agrandit les réserves.',
    'Trains larger groups and enlarges reserves.',
  ),
  mill: label('Serres', 'Greenhouses', 'Cultive les vivres de la ville.', 'Grows the city’s rations.'),
  foundry: label('Fonderie', 'Foundry', 'Produit du métal.', 'Produces metal.'),
  lab: label(
    'Laboratoire',
    'Laboratory',
    'Renforce chaque soldat et débloque les niveaux supérieurs des héros.',
    'Strengthens every soldier and unlocks higher hero levels.',
  ),
  hospital: label(
    'Infirmerie',
    'Infirmary',
    'Moins de pertes, plus de lits et des soins plus rapides.',
    'Fewer losses, more beds and faster treatment.',
  ),
  depot: label(
    'Dépôt',
    'Depot',
    `+${GAINS.depot} places dans la garnison par niveau.`,
    `+${GAINS.depot} garrison capacity per level.`,
  ),
  academy: label(
    'Académie',
    'Academy',
    `+${GAINS.academy} % de vitesse de recherche par niveau.`,
    `+${GAINS.academy}% research speed per level.`,
  ),
  radar: label(
    'Radar',
    'Radar',
    '+1 secteur de portée de collecte à la construction, puis tous les 3 niveaux.',
    '+1 gathering range when built, then every 3 levels.',
  ),
  garage: label(
    'Garage',
    'Garage',
    `+${GAINS.garage} % de vitesse de marche par niveau.`,
    `+${GAINS.garage}% march speed per level.`,
  ),
  market: label(
    'Marché',
    'Market',
    `+${GAINS.market} % de cargaison de collecte par niveau.`,
    `+${GAINS.market}% gathering cargo per level.`,
  ),
  workshop: label(
    'Atelier',
    'Workshop',
    `L’équipement des héros coûte ${GAINS.workshop} % de métal en moins par niveau.`,
    `Hero equipment costs ${GAINS.workshop}% less metal per level.`,
  ),
  walltower: label(
    'Tour de garde',
    'Watchtower',
    `+${GAINS.walltower} de défense par niveau dans chaque secteur tenu.`,
    `+${GAINS.walltower} defense per level in each held sector.`,
  ),
  embassy: label(
    'Ambassade',
    'Embassy',
    `+1 renfort temporaire par allié et par niveau à l’assaut. Un aidant de plus par tâche tous les 3 niveaux, jusqu’à ${MAX_HELPERS}.`,
    `+1 temporary reinforcement per ally per level on assaults. One more helper per task every 3 levels, up to ${MAX_HELPERS}.`,
  ),
  hangar: label(
    'Hangar',
    'Hangar',
    `+${GAINS.hangar} % de dégâts de salve par niveau.`,
    `+${GAINS.hangar}% burst damage per level.`,
  ),
  power: label(
    'Centrale',
    'Power station',
    `+${GAINS.power} % de vitesse de construction par niveau.`,
    `+${GAINS.power}% construction speed per level.`,
  ),
  quarry: label(
    'Carrière',
    'Quarry',
    `+${GAINS.metalworks} métal par minute et par niveau, avant les bonus.`,
    `+${GAINS.metalworks} metal per minute per level, before bonuses.`,
  ),
  tavern: label(
    'Taverne',
    'Tavern',
    'Un billet de plus par jour à la construction, puis tous les 5 niveaux. Échange les fragments des héros cinq étoiles.',
    'One extra daily ticket when built, then every 5 levels. Trades shards of five-star heroes.',
  ),
  ...FACILITIES,
} satisfies Record<string, Label>;

/** A new building is a line above; the compiler then names the other tables that need one. */
export type BuildingId = keyof typeof BUILDINGS;
/** The six buildings that every town starts with. */
export type StarterId = 'hq' | 'barracks' | 'mill' | 'foundry' | 'lab' | 'hospital';
/** Those that are built later. */
export type SiteId = Exclude<BuildingId, StarterId>;

/**
 * Weight of a building's first level: its base price and time, and the headquarters level it needs unless a foundation
 * rule sets another. Those of a new town have none.
 */
export const unlock: Record<string, number> = {
  depot: 1,
  academy: 2,
  radar: 1,
  garage: 1,
  market: 2,
  workshop: 2,
  walltower: 3,
  embassy: 3,
  hangar: 4,
  power: 3,
  quarry: 1,
  tavern: 4,
  ...UNLOCK,
} satisfies Record<SiteId, number>;

/**
 * Membership is recorded here and nowhere else for the eighteen heroes written out below, so this
 * table must be filled before `HEROES` is built. An id belongs in one list only: `hero` takes the
 * first branch that contains it, in the order assault, guard, scout, and a second mention would go
 * unnoticed there while still showing up in the other list.
 */
export const BRANCHES: Record<BranchId, HeroBranch> = {
  assault: {
    fr: 'Assaut',
    en: 'Assault',
    effectFr: 'puissance',
    effectEn: 'power',
    heroes: ['nova', 'rex', 'volt', 'axel', 'atlas', 'titan'],
  },
  guard: {
    fr: 'Garde',
    en: 'Guard',
    effectFr: 'protection',
    effectEn: 'protection',
    heroes: ['bram', 'iris', 'sol', 'jade', 'odin', 'echo'],
  },
  scout: {
    fr: 'Exploration',
    en: 'Exploration',
    effectFr: 'collecte',
    effectEn: 'gathering',
    heroes: ['mei', 'orion', 'nyx', 'flint', 'sky', 'luna'],
  },
};
// Runs once at load and changes the lists in place, so importers of `BRANCHES` see the paragons
// too, after the six ids written above and in the order of `PARAGONS`. An id already written in a
// list would be added a second time, so paragons must not be listed by hand.
for (const [id, hero] of Object.entries(PARAGONS)) BRANCHES[hero.branch].heroes.push(id);

/**
 * Fills in what can be derived, so that an entry states only name, rarity and descriptions. For
 * example, "Mei" becomes the id `mei`, which is not in the assault or guard list but is in the
 * scout list, so the branch is `scout`. The one name serves both languages.
 */
function hero(name: string, rarity: Rarity, descFr: string, descEn: string): Hero {
  // The displayed name doubles as the lookup key, so its lower-case form must equal the id in
  // `BRANCHES`. Changing a name for display alone, say by adding a space or an accent, would break
  // the match.
  const id = name.toLowerCase();
  // The assertion holds only while each name passed in has its id in one of the lists. The
  // compiler can't check this: a forgotten id would leave `branch` undefined at run time.
  const branch = (Object.keys(BRANCHES) as BranchId[]).find((key) => BRANCHES[key].heroes.includes(id))!;
  return { ...label(name, name, descFr, descEn), branch, rarity };
}

/**
 * Adding a hero takes two edits: an entry here and its id in a `BRANCHES` list. The key must be
 * the lower-case name, since `hero` never sees the key and can't compare them. The order here
 * differs from that of the branch lists, and neither may be rearranged to match the other, as key
 * order is behaviour. Iris and Sol both quote `HEAL_SECONDS`, one as digits and the other through
 * the spelling helpers, so a new interval reaches both texts. Paragons are complete entries and
 * skip `hero`.
 */
export const HEROES: Record<string, Hero> = {
  nova: hero(
    'Nova',
    'SR',
    `Assaut : +${HERO_GAINS.nova} % de dégâts par niveau.`,
    `Assault: +${HERO_GAINS.nova}% damage per level.`,
  ),
  bram: hero('Bram', 'R', 'Gardien : moins de pertes au contact.', 'Guardian: fewer contact losses.'),
  iris: hero(
    'Iris',
    'R',
    `Médecin : soigne l’escouade toutes les ${HEAL_SECONDS} s.`,
    `Medic: heals the squad every ${HEAL_SECONDS} s.`,
  ),
  volt: hero(
    'Volt',
    'SR',
    'Arc : chaque tir frappe aussi les autres ennemis.',
    'Arc: each shot also strikes the other enemies.',
  ),
  nyx: hero(
    'Nyx',
    'SSR',
    'Éclaireuse : plus de vivres, de métal et de cristaux à la première prise, un gain qui diminue à haut niveau.',
    'Scout: more food, metal and crystals on first capture, diminishing at high level.',
  ),
  atlas: hero(
    'Atlas',
    'SSR',
    'Siège : dégâts accrus contre le gardien final.',
    'Siege: extra damage against the final guardian.',
  ),
  rex: hero(
    'Rex',
    'R',
    `Avant-garde : +${HERO_GAINS.rex} % de puissance par niveau.`,
    `Vanguard: +${HERO_GAINS.rex}% power per level.`,
  ),
  mei: hero(
    'Mei',
    'R',
    `Intendance : meilleure collecte, un gain qui diminue à haut niveau ; +${HERO_GAINS.mei} % de puissance par niveau.`,
    `Supply: better gathering with diminishing returns; +${HERO_GAINS.mei}% power per level.`,
  ),
  orion: hero(
    'Orion',
    'R',
    `Pisteur : +${HERO_GAINS.orion} % de vitesse de marche par niveau.`,
    `Pathfinder: +${HERO_GAINS.orion}% march speed per level.`,
  ),
  sol: hero(
    'Sol',
    'SR',
    `Soutien : soigne l’escouade toutes les ${spelled(HEAL_SECONDS)} secondes.`,
    `Support: heals the squad every ${inEnglish(HEAL_SECONDS)} seconds.`,
  ),
  echo: hero('Echo', 'SR', 'Synchronisation : la salve revient plus vite.', 'Synchronization: shorter burst cooldown.'),
  flint: hero(
    'Flint',
    'R',
    'Prospection : plus de métal dans les mines et aux premières prises.',
    'Prospecting: more metal from mines and first captures.',
  ),
  jade: hero(
    'Jade',
    'SR',
    'Sauvetage : plus de troupes reviennent après un combat.',
    'Rescue: more troops return after a fight.',
  ),
  odin: hero(
    'Odin',
    'SSR',
    'Rempart : moins de pertes au contact et au retrait.',
    'Bulwark: fewer contact and withdrawal losses.',
  ),
  sky: hero(
    'Sky',
    'SR',
    'Précision : meilleures attaques hors de la ligne visée.',
    'Precision: better attacks outside the aimed lane.',
  ),
  axel: hero('Axel', 'SR', 'Cadence : attaques plus rapides.', 'Tempo: faster attacks.'),
  luna: hero(
    'Luna',
    'SSR',
    'Prisme : salves plus fortes et plus de cristaux aux premières prises.',
    'Prism: stronger bursts, more crystals on first captures.',
  ),
  titan: hero(
    'Titan',
    'SSR',
    'Colosse : affaiblit le gardien et ajoute de la puissance.',
    'Colossus: weakens the guardian, more power.',
  ),
  ...PARAGONS,
};

/** The hero with this id, which must be one of the game's. */
export const heroOf = (id: string): Hero => HEROES[id]!;

/**
 * The keys are the nine values of `TileKind`, but the type accepts any string, so the compiler
 * won't report a kind that lacks a label: add it here by hand. The seven points in the city's text
 * are plain words, not read from a table, and need editing in both languages if the rule changes.
 */
export const TILES: Record<string, Label> = {
  base: label('Base', 'Base', 'Refuge permanent.', 'Permanent safe haven.'),
  ruins: label('Ruines', 'Ruins', 'Récupération et influence.', 'Salvage and influence.'),
  mine: label('Mine', 'Mine', 'Produit du métal chaque minute.', 'Produces metal every minute.'),
  farm: label('Ferme', 'Farm', 'Produit des vivres chaque minute.', 'Produces rations every minute.'),
  relay: label('Relais', 'Relay', 'Rapporte plus de points de saison.', 'Earns extra season points.'),
  fort: label(
    'Fort',
    'Fort',
    'Difficile à reprendre et riche en influence.',
    'Hard to retake and worth extra influence.',
  ),
  city: label(
    'Cité',
    'City',
    'Centre régional très défendu. Sept points par cycle et une production mixte.',
    'Heavily defended regional hub. Seven points each cycle and mixed production.',
  ),
  monster: label(
    'Antre',
    'Monster lair',
    'Bats son gardien pour des cristaux et un billet de recrutement.',
    'Defeat its guardian for crystals and a recruitment ticket.',
  ),
  core: label(
    'Capitale de la varrow',
    'Varrow capital',
    'Place forte centrale, influence maximale et cristaux chaque minute.',
    'Central stronghold, maximum influence and crystals every minute.',
  ),
};

/**
 * Four of these ids, `wins`, `train`, `elite` and `guard`, also occur in `EVENTS` with other
 * names. An id alone therefore doesn't tell which text to show; the caller must know whether it
 * holds a season mission or a daily challenge. Only `land` is peculiar to this table.
 */
export const MISSIONS: Record<string, Label> = {
  wins: label('Percée', 'Breakthrough', 'Capture des secteurs.', 'Capture sectors.'),
  train: label('Mobilisation', 'Mobilization', 'Termine la formation de soldats.', 'Finish training troops.'),
  land: label(
    'Expansion',
    'Expansion',
    'Tiens des secteurs en même temps, quartier général non compris.',
    'Hold sectors at the same time, headquarters not counted.',
  ),
  elite: label(
    'Avant-garde',
    'Vanguard',
    'Capture un fort, un relais, une cité, un antre ou la capitale.',
    'Capture a fort, relay, city, lair or the capital.',
  ),
  guard: label('Remparts', 'Ramparts', 'Fortifie des secteurs.', 'Fortify sectors.'),
};

/**
 * Unlike the tables around it, this one has a closed set of keys, so a missing or extra piece of
 * equipment fails to compile. The keys are also the names of the commander's fields that hold
 * these levels by hero. The French attack text passes its figure through `comma`, while the
 * scanner's is printed as it is: a fractional gain there would show a decimal point in French.
 */
export const GEAR: Record<'gear' | 'armor' | 'scanner', Label> = {
  gear: label(
    'Module offensif',
    'Assault module',
    `+${comma(GEAR_GAINS.gear)} % de puissance d’attaque de l’escouade par niveau.`,
    `+${GEAR_GAINS.gear}% squad attack power per level.`,
  ),
  armor: label(
    'Blindage',
    'Armor',
    'Moins de pertes au contact et au retrait ; s’additionne entre les héros déployés.',
    'Fewer contact and retreat losses; stacks across deployed heroes.',
  ),
  scanner: label(
    'Scanner',
    'Scanner',
    `+${GEAR_GAINS.scanner} % de vivres et de métal par niveau à la première prise d’un secteur.`,
    `+${GEAR_GAINS.scanner}% food and metal per level on the first capture of a sector.`,
  ),
};

/**
 * Each gain is quoted from `STUDY_GAINS`, with `comma` used only in the French text for logistics;
 * another study given a fractional gain would need it as well. Medicine's two beds per level are
 * written as words and don't follow the table. `ADVANCED` is spread last, so its studies come
 * after these eight, and a repeated key there would win over the text above.
 */
export const TECH: Record<string, Label> = {
  logistics: label(
    'Logistique',
    'Logistics',
    `+${comma(STUDY_GAINS.logistics)} % de vitesse de marche par niveau.`,
    `+${STUDY_GAINS.logistics}% march speed per level.`,
  ),
  agronomy: label(
    'Agronomie',
    'Agronomy',
    `+${STUDY_GAINS.agronomy} % de vivres par niveau.`,
    `+${STUDY_GAINS.agronomy}% food per level.`,
  ),
  industry: label(
    'Métallurgie',
    'Metallurgy',
    `+${STUDY_GAINS.industry} % de métal par niveau.`,
    `+${STUDY_GAINS.industry}% metal per level.`,
  ),
  engineering: label(
    'Génie civil',
    'Engineering',
    `+${STUDY_GAINS.engineering} % de vitesse de construction par niveau.`,
    `+${STUDY_GAINS.engineering}% construction speed per level.`,
  ),
  medicine: label(
    'Médecine',
    'Medicine',
    'Moins de pertes, deux lits de plus par niveau et des soins plus rapides.',
    'Fewer losses, two more beds per level and faster treatment.',
  ),
  tactics: label(
    'Tactique',
    'Tactics',
    `+${STUDY_GAINS.tactics} % de puissance par niveau.`,
    `+${STUDY_GAINS.tactics}% power per level.`,
  ),
  command: label(
    'Commandement',
    'Command',
    `+${STUDY_GAINS.command} places dans la garnison par niveau.`,
    `+${STUDY_GAINS.command} garrison capacity per level.`,
  ),
  prospecting: label(
    'Prospection',
    'Prospecting',
    `+${STUDY_GAINS.prospecting} % de butin de vivres et de métal par niveau.`,
    `+${STUDY_GAINS.prospecting}% food and metal loot per level.`,
  ),
  ...ADVANCED,
};

/**
 * Gains are nested by effect, so one specialty can quote several: the marshal reads `power` and
 * `speed` separately. The builder's single `speed` stands for both construction and research in
 * its sentence, which would need a second figure if the two ever differed.
 */
export const SPECS: Record<string, Label> = {
  builder: label(
    'Bâtisseur',
    'Builder',
    `Construit et recherche ${SPECIALTY_GAINS.builder.speed} % plus vite.`,
    `Builds and researches ${SPECIALTY_GAINS.builder.speed}% faster.`,
  ),
  marshal: label(
    'Maréchal',
    'Marshal',
    `+${SPECIALTY_GAINS.marshal.power} % de puissance et marches ${SPECIALTY_GAINS.marshal.speed} % plus rapides.`,
    `+${SPECIALTY_GAINS.marshal.power}% power and marches ${SPECIALTY_GAINS.marshal.speed}% faster.`,
  ),
  merchant: label(
    'Intendant',
    'Steward',
    `+${SPECIALTY_GAINS.merchant.production} % de production de vivres et de métal.`,
    `+${SPECIALTY_GAINS.merchant.production}% food and metal production.`,
  ),
};

/**
 * Names for the daily challenges, where `build` and `hero` have no counterpart in `MISSIONS`. The
 * `elite` text names the same five kinds of sector as the mission of that id, in another order.
 * Both lists are written by hand, so a change in what counts must be made in each table and in
 * both languages.
 */
export const EVENTS: Record<string, Label> = {
  wins: label('Retarrowen', 'Retarrowen', 'Capture des secteurs.', 'Capture sectors.'),
  train: label('Appel aux armes', 'Muster', 'Termine la formation de soldats.', 'Finish training troops.'),
  build: label(
    'Grands travaux',
    'Public works',
    'Termine des niveaux de bâtiments et de recherche.',
    'Finish building and research levels.',
  ),
  hero: label(
    'État-major',
    'High command',
    'Améliore tes héros : niveau, talent, étoiles ou équipement.',
    'Upgrade heroes: level, skill, stars or equipment.',
  ),
  guard: label('Front fortifié', 'Fortified front', 'Fortifie des secteurs.', 'Fortify sectors.'),
  elite: label(
    'Chasse aux gardiens',
    'Guardian hunt',
    'Capture un relais, un fort, une cité, un antre ou la capitale.',
    'Capture a relay, fort, city, lair or the capital.',
  ),
};

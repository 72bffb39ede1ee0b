/*
 * Fixed tables for the encounters on the map, all joined by the encounter kind: what taking part
 * pays, which kind a numbered slot holds, and the French names and lines that a player may read. A
 * slot number leads to a kind through SLOTS, and that kind is the key into both PROMISES and
 * STORIES. Position carries the meaning in SLOTS, so an entry put in the middle would change the
 * kind of every slot behind it that differs from its neighbour. The frontier has a promise and
 * stories but no slot, so it cannot be reached by a slot number. Nothing here pays or draws
 * anything; the tables are built once, when the module loads.
 */
import { spelled } from '../../../shared/typography.ts';
import { GIANT_MERIT, SHARED } from '../../ground/encounters.ts';
import { TRAILS } from '../../ground/travel.ts';
import type { EncounterKind } from '../../snapshot.ts';
import { MOST_PREMIUM } from '../../world/games/escort/tables.ts';
import { LEAST_GOLD, MOST_GOLD } from '../../world/games/hunt/tables.ts';
import type { Goods } from '../city/city.ts';

/**
 * What one kind of encounter offers, as numbers to reckon with and as the sentence that announces
 * them. Within this module the name hides the global Promise type, so an async function added here
 * could not use Promise<T> as its return type.
 */
interface Promise {
  /** Of the button that takes part. */
  label: string;
  /** Commanders who must take part for the shared premium. */
  goal: number;
  /** Gold for taking part, beside what a game's run earns. */
  gold: number;
  /** More gold for each of them once the goal is reached. */
  premium: number;
  /**
   * Only the giant's row takes this from GIANT_MERIT, which its reward text prints as well; the
   * other six kinds hold 0.
   */
  merit: number;
  /** For the city, which has food and metal in plenty and never enough of these. */
  goods?: Goods;
  /** What the player reads. */
  reward: string;
}

/**
 * Words the shared part of a reward from an entry of SHARED. Its gold is the premium of a promise,
 * not the gold for merely taking part: a goal of 3 and a gold of 5 give "À", the spelled 3, then
 * ", 5 or". The callers add "de plus pour chacun" themselves.
 */
const together = ({ goal, gold }: { goal: number; gold: number }): string => `À ${spelled(goal)}, ${gold} or`;

/**
 * The Record type makes a new encounter kind fail to compile until it has a row here. Amounts
 * taken from constants stay equal in number and text, but those written as digits stand twice: the
 * village's gold 2 and cores 1 are also "2 or et 1 cristal" in its reward, so both must change
 * together. Kinds with a goal of 1 have a premium of 0, since a single commander already reaches
 * that goal. The giant and the frontier have gold 0 because their text promises a range from
 * LEAST_GOLD to MOST_GOLD instead of a fixed sum.
 */
export const PROMISES: Record<EncounterKind, Promise> = {
  boss: {
    label: 'Affronter le géant',
    goal: SHARED.boss.goal,
    gold: 0,
    premium: SHARED.boss.gold,
    merit: GIANT_MERIT,
    reward: `${LEAST_GOLD.giant} à ${MOST_GOLD.giant} or et ${GIANT_MERIT} mérite · ${together(SHARED.boss)} de plus pour chacun`,
  },
  creature: {
    label: 'Chasser',
    goal: 1,
    gold: 0,
    premium: 0,
    merit: 0,
    reward: `${LEAST_GOLD.creature} à ${MOST_GOLD.creature} or · Pistes rapides pendant ${TRAILS.hunt} h`,
  },
  convoy: {
    label: 'Escorter',
    goal: SHARED.convoy.goal,
    gold: 2,
    premium: SHARED.convoy.gold,
    merit: 0,
    reward: `2 or, et jusqu’à ${MOST_PREMIUM} de plus pour une belle conduite · ${together(SHARED.convoy)} de plus pour chacun`,
  },
  village: {
    label: 'Aider le village',
    goal: SHARED.village.goal,
    gold: 2,
    premium: SHARED.village.gold,
    merit: 0,
    goods: { cores: 1 },
    reward: `2 or et 1 cristal · ${together(SHARED.village)} de plus pour chacun`,
  },
  ruins: { label: 'Fouiller', goal: 1, gold: 4, premium: 0, merit: 0, reward: '4 or' },
  resource: {
    label: 'Récolter le filon',
    goal: 1,
    gold: 1,
    premium: 0,
    merit: 0,
    goods: { cores: 2 },
    reward: '1 or et 2 cristaux',
  },
  frontier: {
    label: 'Défendre la frontière',
    goal: SHARED.frontier.goal,
    gold: 0,
    premium: SHARED.frontier.gold,
    merit: 0,
    reward: `${LEAST_GOLD.giant} à ${MOST_GOLD.giant} or · ${together(SHARED.frontier)} de plus pour chacun`,
  },
};

/** Kinds by slot: 0 is the giant's, 4 to 6 the creatures'. */
export const SLOTS: readonly EncounterKind[] = [
  'boss',
  'convoy',
  'village',
  'ruins',
  'creature',
  'creature',
  'creature',
  'resource',
  'convoy',
  'village',
  'ruins',
  'resource',
  'convoy',
  'village',
  'ruins',
  'resource',
];

/** Names with a line each. */
export const STORIES: Record<EncounterKind, readonly [name: string, description: string][]> = {
  boss: [
    ['Brise-col', 'Il s’est assis sur la route et ne comprend pas le mot « circulation ».'],
    ['Mère des congères', 'Là où elle passe, l’été demande pardon et repart.'],
    ['Le Dormeur de grès', 'Il dort debout depuis un siècle. Quelqu’un a klaxonné.'],
    ['Grand-Ressac', 'Une vague qui a oublié la mer et cherche à se rendre utile.'],
  ],
  creature: [
    ['Rôdeur de givre', 'Il suit les camions et compte les chauffeurs.'],
    ['Mâche-fer', 'Les barrières ne l’arrêtent pas. Il les mange.'],
    ['Vieille Épine', 'Elle connaît la vallée mieux que nos cartes.'],
    ['Croque-lanterne', 'Il n’aime pas la lumière. Surtout avec du sel.'],
    ['Louve des pylônes', 'Sa meute bourdonne les soirs d’orage.'],
    ['Gueule-de-four', 'Il fait chaud autour de lui. C’est son seul bon côté.'],
    ['Traîne-brume', 'On l’entend rire, puis on ne voit plus la route.'],
    ['Sire Cloporte', 'Très poli, pour quelque chose qui a quarante pattes.'],
    ['Pique-étoile', 'Il collectionne ce qui brille. Ton casque lui plaît.'],
  ],
  convoy: [
    ['Convoi du sel', 'Trois camions, une route, et personne qui avoue savoir conduire.'],
    ['La caravane des fours', 'Le pain est chaud. Les freins aussi.'],
    ['Convoi des infirmières', 'Elles ont tout prévu, sauf la neige.'],
    ['Les camions d’Ise', 'Elle a signé le bon de transport. La route n’a rien signé.'],
    ['Convoi des semences', 'Un hiver de plus dépend de ces sacs.'],
    ['La colonne des câbles', 'Six kilomètres de cuivre et un chauffeur très nerveux.'],
  ],
  village: [
    ['Les Hauts-Fours', 'La digue fuit et le maire tient le seau.'],
    ['Pont-aux-Chèvres', 'Les chèvres ont voté pour un nouveau pont.'],
    ['Sainte-Bougie', 'Plus de courant depuis mardi. Les chandelles commencent à discuter.'],
    ['Creux-du-Moulin', 'Le moulin tourne à l’envers et rend la farine au blé.'],
    ['La Halte', 'Quarante voyageurs, douze lits, une seule couverture honnête.'],
    ['Vieux-Quai', 'La rivière a reculé. Le quai attend des explications.'],
  ],
  ruins: [
    ['Archives noyées', 'L’eau a baissé d’un étage. Les rayons du haut sont secs.'],
    ['L’observatoire aveugle', 'La coupole est bloquée sur une étoile qui n’existe plus.'],
    ['Gare des Adieux', 'L’horloge est arrêtée. Le train, lui, est encore en retard.'],
    ['Le théâtre creux', 'Le souffleur a laissé ses notes, et un trou.'],
    ['Serres mortes', 'Tout a gelé, sauf les étiquettes.'],
    ['La banque des vents', 'Le coffre est ouvert. Il en sort un courant d’air poli.'],
  ],
  resource: [
    ['Filon à ciel ouvert', 'La pluie a mis le métal à nu. Le premier venu se sert.'],
    ['Champ d’éclats', 'Quelque chose est tombé du ciel, en pièces faciles à porter.'],
    ['Veine rouge', 'Elle affleure depuis le dernier éboulement.'],
    ['Cimetière de grues', 'Elles ne soulèvent plus rien. Leur acier est excellent.'],
    ['Décharge des Pionniers', 'Ils jetaient ce que nous cherchons.'],
    ['Le puits bavard', 'On y jette un seau, il remonte du minerai et un conseil.'],
  ],
  frontier: [
    ['Meute du loup de givre', 'Elle avance au pas, sûre que personne ne viendra.'],
    ['La Garde blanche', 'Des loups en rang. Quelqu’un leur a appris la discipline.'],
    ['Hurleurs du col', 'Ils prennent la frontière pour une suggestion.'],
  ],
};

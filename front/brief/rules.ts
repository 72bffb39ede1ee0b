/** The one thing to do next: seventeen rules in order of urgency, of which the first that holds counts. */
import { spelled } from '../../shared/typography.ts';
import { tooMany } from '../ground/campaign-route.ts';
import { DEPOT, SHARED } from '../ground/encounters.ts';
import { SMALLEST_MARCH, TRAILS } from '../ground/travel.ts';
import type { StateSnapshot, WarState } from '../snapshot.ts';
import { FULL_BONUS, NEEDED, SECONDS } from '../world/games/tables.ts';

/**
 * What a rule hands back when it holds. `target` names one thing on the map, such as `army-5` or
 * `depot-9`; rules that point to no single thing leave it out and may give a `place` instead.
 */
export interface Recommendation {
  /** The screen to open, and what the map shows there. */
  tab: 'map' | 'war' | 'alliance' | 'city';
  target?: string;
  /** What the map shows when the advice names no target. */
  place?: string;
  title: string;
  why: string;
}

/** What the advice reads; only the war is always there. */
type Situation = Pick<StateSnapshot, 'now' | 'player' | 'social' | 'world'> & { war: WarState };

/**
 * The lowest infection that triggers the warning: 40 does, 39 lets the later rules have their
 * turn.
 */
const ALARMING = 40;

/** Each rule gives its advice or nothing. */
const rules: ((s: Situation) => Recommendation | false | null | undefined)[] = [
  ({ now, player, world }) => {
    // Flattens the player's armies into one list of ramparts, each keeping the sector of its army
    // for the title. A rampart counts while at least NEEDED.rampart remains before its deadline
    // and its bonus is below the full one; a missing bonus counts as 0.
    const threats = own(world, player).flatMap(({ sector, ramparts }) =>
      (ramparts ?? [])
        .filter(({ until, bonus }) => until - now >= NEEDED.rampart && (bonus ?? 0) < FULL_BONUS)
        .map(({ until }) => ({ sector, until })),
    );
    // The soonest deadline wins. The list was newly made by flatMap, so sorting it in place leaves
    // the snapshot as it was. With no threat left, `first` is undefined and the rule passes.
    const first = threats.sort((a, b) => a.until - b.until)[0];
    return (
      first && {
        tab: 'map',
        target: 'rampart',
        title: `Défendre le rempart · ${first.sector}`,
        why: `Ta garnison est assiégée. Ferme les varrows pendant ${SECONDS.rampart} secondes pour renforcer la défense avant le résultat.`,
      }
    );
  },
  ({ now, player, world }) => {
    // Takes the first fitting army in the order of the snapshot, without comparing deadlines. An
    // assault with no bonus yet still qualifies, and so does one at 29 when the full bonus is 30;
    // at 30 there is nothing left to gain.
    const army = own(world, player).find(
      ({ assault }) => assault && assault.until - now >= NEEDED.assault && assault.bonus !== FULL_BONUS,
    );
    return (
      army && {
        tab: 'map',
        target: `army-${army.id}`,
        title: `Piloter l’assaut · ${army.sector}`,
        why: 'Suis ton détachement et touche Piloter l’assaut. Glisse entre les varrows et franchis les portes. Ton meilleur passage renforce ce siège.',
      }
    );
  },
  ({ world }) =>
    world?.frontier?.hunt?.status === 'active' && {
      tab: 'map',
      target: 'defense',
      title: `Reprendre la défense · ${world.frontier.sector}`,
      why: 'Ton escouade attend devant le Loup de givre. Reprends sur le même appareil pour retrouver ton combat.',
    },
  ({ now, world }) => {
    // Depots the player can use and that are still open, soonest closing first: one closing at 5
    // comes before one closing at 9. A depot whose `until` equals `now` is already out. The filter
    // makes a new array, so the sort does not reorder the snapshot.
    const depot = (world?.depots ?? [])
      .filter(({ can, until }) => can && until > now)
      .sort((a, b) => a.until - b.until)[0];
    return (
      depot && {
        tab: 'map',
        target: `depot-${depot.sector}`,
        title: `Récupérer les provisions · ${depot.sector}`,
        why: `La défense a ouvert un dépôt. Prends ta part de ${DEPOT.food} vivres et ${DEPOT.metal} métal avant sa fermeture. Chaque commandant a sa propre part.`,
      }
    );
  },
  ({ war }) =>
    war.day === 6 &&
    !war.elsewhere && {
      tab: 'war',
      title: war.role === 'Invasion' ? 'Préparer l’invasion' : 'Défendre les objectifs',
      why: 'Consulte la manche en cours et les détachements déjà engagés.',
    },
  ({ war }) =>
    war.day === 7 && {
      tab: 'war',
      title: 'Voir le résultat de la guerre',
      why: 'Retrouve le bilan, les gains et le retour des armées.',
    },
  ({ world }) =>
    world?.frontier?.can &&
    world.frontier.progress === 1 && {
      tab: 'map',
      target: 'defense',
      title: `Aider à défendre le secteur ${world.frontier.sector}`,
      why: `Un commandant a repoussé le loup. Ta victoire prolonge les pistes et le dépôt à ${TRAILS.together} h. Vous gagnez chacun ${SHARED.frontier.gold} or de plus.`,
    },
  ({ social, world }) =>
    social?.alliance &&
    world &&
    world.available >= SMALLEST_MARCH &&
    !world.battles?.length &&
    social.territories?.some((t) => t.available && !tooMany(world, t)) && {
      tab: 'map',
      target: 'tarrowen',
      title: 'Conquérir une terre',
      why: `Choisis au moins ${spelled(SMALLEST_MARCH)} soldats et confirme la tarrowen. Pendant la marche, pilote ton escouade pour renforcer le siège.`,
    },
  ({ war }) =>
    war.self.infection >= ALARMING && {
      tab: 'map',
      place: 'fronts',
      title: 'Repérer les foyers sur la carte',
      why: 'La contamination menace les revenus. Consulte les secteurs touchés.',
    },
  ({ world }) =>
    world?.frontier?.can &&
    !world.field?.explored.length && {
      tab: 'map',
      target: 'defense',
      title: 'Repousser le Loup de givre',
      why: `Choisis ton héros, glisse pour viser et esquive la glace.${world.frontier.done ? '' : ' Ta victoire ouvre un dépôt et des pistes rapides pour tout le monde.'}`,
    },
  ({ world }) =>
    !world?.field?.explored.length && {
      tab: 'map',
      place: 'field',
      title: 'Explorer un secteur',
      why: 'Touche une terre sur la carte, explore-la puis récolte des vivres, du métal et de l’or.',
    },
  ({ war }) =>
    !war.count &&
    !war.elsewhere && {
      tab: 'war',
      title: 'Participer au confinement',
      why: 'Découvre le chapitre et choisis une opération pour aider ton monde.',
    },
  ({ social }) =>
    !social?.alliance && {
      tab: 'alliance',
      title: 'Trouver une alliance',
      why: 'La tarrowen et les revenus des territoires se partagent avec ton alliance mondiale.',
    },
  ({ social }) =>
    !social?.territories?.some(({ owner }) => owner === social.alliance?.id) && {
      tab: 'map',
      place: 'tarrowen',
      title: 'Choisir une première terre',
      why: 'Repère une cible accessible à ton alliance et vérifie les soldats disponibles.',
    },
  ({ world }) =>
    !!world?.city?.wounded && {
      tab: 'city',
      title: 'Soigner les blessés',
      why: 'Touche l’infirmerie de ta cité pour préparer les prochains départs.',
    },
  ({ war }) => {
    const offered = (kind: string) => war.actions.find(({ data }) => data.kind === kind);
    // A story is preferred to an event wherever the two stand in the list of actions. With neither
    // on offer, `action` is undefined and the general advice follows.
    const action = offered('story') ?? offered('event');
    return action && { tab: 'war', title: action.label, why: war.status };
  },
];

/**
 * Returned when no rule holds, so the caller gets advice in every case.
 */
const last: Recommendation = {
  tab: 'map',
  title: 'Examiner les frontières',
  why: 'Consulte les marches, les garnisons et les foyers proches de tes terres.',
};

/**
 * The armies that belong to the player, shared by the rules for ramparts and assaults. Without a
 * world or a list of armies it gives an empty list, so those rules need no check of their own.
 */
function own(world: Situation['world'], player: Situation['player']) {
  return (world?.armies ?? []).filter((army) => army.player === player?.id);
}

/**
 * The snapshot must hold a war: several rules read `war.day` or `war.self.infection` unguarded,
 * and the assertion below merely quiets the type checker. World, social and player may be missing.
 */
export function recommend({ now, player, social, world, war }: StateSnapshot): Recommendation {
  // The position in the array is the priority, so a new rule has to be placed by its urgency. With
  // a rampart under threat on day 6, the rampart is advised because its rule stands first.
  for (const rule of rules) {
    const advice = rule({ now, player, social, world, war: war! });
    // Rules are written as `condition && advice`, so a failed one yields whatever falsy value
    // stopped it. Testing for truth covers false, null and undefined alike.
    if (advice) return advice;
  }
  return last;
}

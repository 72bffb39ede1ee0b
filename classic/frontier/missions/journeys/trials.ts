/*
 * Holds the personal task of each listed hero and decides whether a battle meets it. An entry of
 * `trials` joins a goal and its words in two languages to a `check`, which receives the hero, the
 * ids of the team in slot order and the battle, or null. The checks are put together from the
 * small conditions defined first, joined by `all` where several must hold, or written in place.
 * They only read their arguments and keep no count, so adding up successes towards `goal` falls to
 * the caller. No check looks at the outcome, so the caller must pass won battles only.
 */
import { SWIFT } from '../../battles/expedition/tables.ts';

/** What a trial reads of a won lane battle. */
export interface TrialBattle {
  /** Troops lost, standing at the end, and sent. */
  loss: number;
  /**
   * Minimums on this number are inclusive: exactly 80 troops satisfy a minimum of 80.
   */
  count: number;
  initial: number;
  /** Battle time, seconds. */
  t: number;
  /** Casts that had an effect, by hero. */
  journeyCasts?: Record<string, number>;
  /**
   * Without this, the conditions made by `expedition` all fail, while those on losses, casts or
   * troops can still hold.
   */
  expedition?: TrialExpedition | null;
}

export interface TrialExpedition {
  /** Set for the rescue of a district, and for a leg of the endless run. */
  site?: number | null;
  trail?: unknown;
  /**
   * A route without a number is treated as 0, below the minimums used here.
   */
  stage?: number;
  stars?: number;
  /** High-value gates taken. */
  gates?: number;
  /** Rescue beacons lit. */
  beacons?: number;
}

interface Trial {
  /** Won battles that must meet the condition. */
  goal: number;
  fr: string;
  en: string;
  /**
   * `ids` must be in slot order, since the first and last places are tested. With a null battle
   * only the conditions on the team can hold; the others come out false.
   */
  check: (hero: string, ids: readonly string[], battle: TrialBattle | null) => boolean;
}

type Check = Trial['check'];

/**
 * Counts the casts of the hero whose trial it is, not those of teammates. No battle, no record or
 * no entry for the hero counts as 0, so a minimum of 1 or more fails.
 */
const casts: (least: number) => Check = (least) => (hero, _ids, battle) => (battle?.journeyCasts?.[hero] ?? 0) >= least;
const cast = casts(1);
/**
 * Asks for a loss of exactly 0. With a null battle the left side is undefined, so an absent battle
 * does not pass as a lossless one.
 */
const lossless: Check = (_hero, _ids, battle) => battle?.loss === 0;
const captain: Check = (hero, ids) => ids[0] === hero;
/**
 * The length test is needed because a hero alone is both first and last in the team.
 */
const rear: Check = (hero, ids) => ids.length >= 2 && ids.at(-1) === hero;
const crowd: Check = (_hero, ids) => ids.length >= 3;
const beside: (friend: string) => Check = (friend) => (_hero, ids) => ids.includes(friend);
/**
 * The null test also lets the type checker accept the read of `count` after it.
 */
const survivors: (least: number) => Check = (least) => (_hero, _ids, battle) =>
  battle !== null && battle.count >= least;

/** A condition on a route of the fronts; districts and the endless run do not count as one. */
const expedition: (holds?: (route: TrialExpedition, battle: TrialBattle) => boolean) => Check =
  (holds = () => true) =>
  (_hero, _ids, battle) => {
    const route = battle?.expedition;
    // `== null` matches both null and undefined, so a `site` of 0 still counts as a district.
    // `holds` runs last and can rely on a route and a battle being there. When it is left out, any
    // route of the fronts will do, which is how `nimbus` uses it.
    return !!battle && !!route && route.site == null && !route.trail && holds(route, battle);
  };

const threeStars = expedition((route) => route.stars === 3);
const allGates = expedition((route) => route.gates === 3);
const rescue = expedition((route) => (route.beacons ?? 0) > 0);
/**
 * Strictly less: a battle that lasts exactly SWIFT seconds does not count.
 */
const quick = expedition((_route, battle) => battle.t < SWIFT);
/**
 * The stage itself is included: `beyond(5)` accepts route 5 and refuses route 4.
 */
const beyond = (stage: number): Check => expedition((route) => (route.stage ?? 0) >= stage);

/**
 * Hands the same three arguments to each condition and stops at the first that fails. Called with
 * no conditions, it would accept every battle.
 */
const all =
  (...checks: Check[]): Check =>
  (hero, ids, battle) =>
    checks.every((check) => check(hero, ids, battle));

/** The personal assignment of every hero but nova. */
export const trials: Readonly<Record<string, Trial>> = {
  bram: {
    goal: 3,
    fr: 'Escorte les familles. Gagne sans perte au contact sur les voies.',
    en: 'Escort the families. Win lane battles with zero losses.',
    check: lossless,
  },
  iris: {
    goal: 1,
    fr: 'Balise un refuge. Gagne une expédition de secours avec au moins une balise, dès la route 2.',
    en: 'Mark a shelter. Win a rescue expedition with a beacon, starting on route 2.',
    check: rescue,
  },
  volt: {
    goal: 3,
    fr: 'Rallume la centrale. Gagne en lançant deux arcs dans la même bataille sur les voies.',
    en: 'Restart the generator. Win after casting two arcs in one lane battle.',
    check: casts(2),
  },
  nyx: {
    goal: 2,
    fr: 'Retrouve la piste. Gagne une expédition en prenant ses trois meilleures portes.',
    en: 'Trace the trail. Win an expedition through all three high-value gates.',
    check: allGates,
  },
  atlas: {
    goal: 2,
    fr: 'Ouvre le col. Gagne une expédition de numéro 5 ou plus.',
    en: 'Open the pass. Win an expedition on route 5 or later.',
    check: beyond(5),
  },
  rex: {
    goal: 3,
    fr: 'Réunis les bannières. Gagne avec au moins trois héros.',
    en: 'Unite the banners. Win with at least three heroes.',
    check: crowd,
  },
  mei: {
    goal: 3,
    fr: 'Prépare les rations. Termine une victoire sur les voies avec le double des troupes initiales.',
    en: 'Pack rations. Win a lane battle with twice the starting troop count.',
    // Exactly double is enough: a start with 50 troops needs 100 at the end.
    check: (_hero, _ids, battle) => battle !== null && battle.count >= 2 * battle.initial,
  },
  orion: {
    goal: 3,
    fr: 'Balise le sentier. Mène l’équipe à trois étoiles en expédition.',
    en: 'Mark the trail. Lead the squad to three expedition stars.',
    check: all(captain, threeStars),
  },
  sol: {
    goal: 2,
    fr: 'Protège les pousses. Gagne sans perte sur les voies avec Aube.',
    en: 'Protect the seedlings. Win a lossless lane battle using Dawn.',
    check: all(lossless, cast),
  },
  echo: {
    goal: 2,
    fr: 'Fais résonner le tunnel. Gagne en lançant deux Échos temporels sur les voies.',
    en: 'Sound the tunnel. Win after using Time echo twice in a lane battle.',
    check: casts(2),
  },
  flint: {
    goal: 4,
    fr: 'Cherche la source. Gagne sur les voies avec Varrow.',
    en: 'Find the spring. Win a lane battle using Fault line.',
    check: cast,
  },
  jade: {
    goal: 3,
    fr: 'Ferme le cercle. Gagne en dernière position derrière au moins un autre héros.',
    en: 'Close the circle. Win in the last slot behind at least one hero.',
    check: rear,
  },
  odin: {
    goal: 2,
    fr: 'Assure la relève. Gagne avec Bram dans ton équipe.',
    en: 'Share the watch. Win with Bram in the squad.',
    check: beside('bram'),
  },
  sky: {
    goal: 2,
    fr: `Livre le courrier. Termine une expédition victorieuse en moins de ${SWIFT} s.`,
    en: `Deliver the mail. Win an expedition in under ${SWIFT} seconds.`,
    check: quick,
  },
  axel: {
    goal: 3,
    fr: `Règle l’horloge. Gagne une expédition en moins de ${SWIFT} s avec Surcadence.`,
    en: `Set the clock. Win an expedition in under ${SWIFT} seconds using Overdrive.`,
    check: all(quick, cast),
  },
  luna: {
    goal: 2,
    fr: 'Traverse avant la marée. Gagne à trois étoiles avec Marée lunaire.',
    en: 'Cross before the tide. Earn three expedition stars using Lunar tide.',
    check: all(threeStars, cast),
  },
  titan: {
    goal: 2,
    fr: 'Ramène la cloche. Gagne sur les voies avec au moins 80 soldats à l’arrivée.',
    en: 'Bring the bell home. Win with at least 80 troops at the end of a lane battle.',
    check: survivors(80),
  },
  sylva: {
    goal: 3,
    fr: 'Plante le verger. Gagne une expédition avec Floraison et les trois meilleures portes.',
    en: 'Plant the orchard. Win an expedition with Bloom and all three high-value gates.',
    check: all(allGates, cast),
  },
  copper: {
    goal: 3,
    fr: 'Relie les camps. Gagne avec exactement deux héros.',
    en: 'Connect the camps. Win with exactly two heroes.',
    // Only the size of the team matters, so this can hold without a battle record, and a third
    // hero makes it fail.
    check: (_hero, ids) => ids.length === 2,
  },
  neve: {
    goal: 3,
    fr: 'Guide la traversée. Mène une victoire sans perte sur les voies.',
    en: 'Guide the crossing. Lead a lossless lane victory.',
    check: all(captain, lossless),
  },
  prism: {
    goal: 2,
    fr: 'Fais briller les éclats. Gagne avec Spectre et Nova sur les voies.',
    en: 'Light the shards. Win a lane battle using Spectrum alongside Nova.',
    check: all(beside('nova'), cast),
  },
  cinder: {
    goal: 2,
    fr: 'Relance les fours. Mène une victoire en expédition sur la route 10 ou plus.',
    en: 'Relight the kilns. Lead an expedition win on route 10 or later.',
    check: all(captain, beyond(10)),
  },
  helios: {
    goal: 3,
    fr: 'Prolonge le jour. Gagne sur les voies avec Zénith et au moins trois héros.',
    en: 'Extend daylight. Win a lane battle using Zenith with at least three heroes.',
    check: all(crowd, cast),
  },
  mako: {
    goal: 2,
    fr: 'Rejoins le port. Gagne une expédition de secours en menant ton équipe, avec une balise ou plus.',
    en: 'Reach port. Lead a rescue expedition victory with at least one beacon.',
    check: all(captain, rescue),
  },
  patch: {
    goal: 2,
    fr: 'Réunis les familles. Gagne une expédition de secours avec ses deux balises, dès la route 2.',
    en: 'Reunite the families. Win a rescue expedition with both beacons, starting on route 2.',
    check: expedition((route) => route.beacons === 2),
  },
  spark: {
    goal: 3,
    fr: 'Allume les lanternes. Gagne sur les voies après avoir utilisé les pouvoirs de trois héros différents.',
    en: 'Light the lanterns. Win a lane battle after three different heroes cast powers.',
    // Counts the heroes with an entry, not their casts: five casts by `nova` and one by `volt`
    // make 2, which falls short. The hero of this trial need not be among them.
    check: (_hero, _ids, battle) => Object.keys(battle?.journeyCasts ?? {}).length >= 3,
  },
  rook: {
    goal: 2,
    fr: 'Ouvre le refuge. Gagne avec Forteresse et au moins 100 soldats à l’arrivée sur les voies.',
    en: 'Open the shelter. Win a lane battle using Fortress and finish with at least 100 troops.',
    check: all(survivors(100), cast),
  },
  saffron: {
    goal: 2,
    fr: 'Rassemble les cuisines. Gagne une expédition avec Mei et trois étoiles.',
    en: 'Gather the cooks. Win three expedition stars alongside Mei.',
    check: all(beside('mei'), threeStars),
  },
  nimbus: {
    goal: 3,
    fr: 'Gravis les terrasses. Gagne une expédition en dernière position avec Foudre.',
    en: 'Climb the terraces. Win an expedition in the last slot using Thunderbolt.',
    check: all(rear, expedition(), cast),
  },
};

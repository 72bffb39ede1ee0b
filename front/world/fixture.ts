/*
 * Fills a quiet world state with armies, encounters, battles and the other parts of a lively map.
 * `worldSection` first has `sceneOf` choose lands and people by owner and distance, then hands
 * that one scene to `armies`, `encounters` and `battles`, so that sectors, players and alliances
 * agree between them. Times are worked out from the `now` passed in, not read from a clock. Battle
 * results come from `resolve`, through `siege`, while most other values are written by hand. The
 * input must hold enough cities and lands, because the lookups assert their results instead of
 * checking them.
 */
import { DAY, HOUR, MINUTE } from '../realm/clock.ts';
import { type Fighter, resolve } from '../realm/map/siege-combat.ts';
import { simulatedTown } from '../realm/map/town.ts';
import type {
  CityTuple,
  Encounter,
  OrderPlan,
  SiegeSide,
  SocialState,
  SquadHero,
  Territory,
  WorldArmy,
  WorldBattleReport,
  WorldSquad,
  WorldState,
} from '../snapshot.ts';
import { CAPITAL, center, city, COLUMNS } from '../ground/geometry.ts';
import { neighbours } from '../ground/campaign-route.ts';
import { marchSeconds } from '../ground/travel.ts';

/**
 * The strategic map of a busy evening, as the server would tell it to its player: armies in each phase, two sieges, a
 * rally, trails, encounters of every kind, a frontier defence half won. People, cities and lands are the test world's.
 */

const heroes: SquadHero[] = (
  [
    ['rex', 'Rex', 'guard', 14],
    ['nova', 'Nova', 'assault', 0],
    ['iris', 'Iris', 'scout', 2],
  ] as const
).map(([id, name, skill, portrait], i) => ({
  id,
  name,
  skill,
  portrait,
  level: 9 - i,
  stars: 3 - i,
  ability: 2,
  gear: 3,
  armor: 2,
  scanner: 1,
}));

/**
 * Derives the flags from the team. The three heroes give `front` 1 because Rex is a guard,
 * `gather` 1 because there are more than two, and a factor of 1.24; Volt alone, an assault hero,
 * gives 0, 0 and 1. A squad that is not ready counts its whole team as absent, and only army 0 is
 * active.
 */
const squad = (army: number, name: string, team: SquadHero[], ready: boolean): WorldSquad => ({
  army,
  name,
  heroes: team,
  ids: team.map(({ id }) => id),
  ready,
  active: army === 0,
  absent: ready ? [] : team.map(({ id }) => id),
  front: team.some(({ skill }) => skill === 'guard') ? 1 : 0,
  attack: 0,
  gather: team.length > 2 ? 1 : 0,
  branches: [],
  bonds: [],
  factor: team.length > 1 ? 1.24 : 1,
});

/**
 * A copy of Nova with its own identity, level and stars; the assault skill and the equipment
 * values are Nova's, so changing those there changes Volt too.
 */
const volt: SquadHero = { ...heroes[1]!, id: 'volt', name: 'Volt', portrait: 3, level: 4, stars: 1 };

/**
 * The first squad is not ready because its heroes march with army 11 in `armies`. The last is an
 * empty slot: not ready either, yet with nobody absent.
 */
const squads: WorldSquad[] = [
  squad(0, 'Avant-garde', heroes, false),
  squad(1, '', [volt], true),
  squad(2, '', [], false),
];

/** Whoever stands on the map with a name. */
interface Person {
  id: number;
  name: string;
}

/**
 * One participant of a battle as written by hand, before `siege` turns it into a fighter. Without
 * a team there are no heroes in the report; without a game there is no score, and 0 points go into
 * the fight.
 */
interface Muster extends Person {
  count: number;
  power: number;
  plan: OrderPlan;
  team?: readonly SquadHero[];
  /** Score, percent and points of the assault or rampart. */
  game?: [score: number, bonus: number, points: number];
}

/**
 * Turns both lists into fighters, lets `resolve` settle the fight and merges its result into the
 * report. `attack` and `guards` come after the spread, so they win over fields of the same name in
 * the result. An empty garrison is allowed, as battle 4 shows.
 */
function siege(
  id: number,
  sector: number,
  at: number,
  fort: number,
  attackers: Muster[],
  garrison: Muster[],
): WorldBattleReport {
  // The kind decides under which key a game is stored: attackers get `assault`, defenders
  // `rampart`.
  const fighter =
    (kind: 'assault' | 'rampart') =>
    ({ id: player, name, count, power, plan, team = [], game }: Muster): Fighter => {
      const side: SiegeSide = {
        player,
        name,
        count,
        power,
        heroes: team.map(({ name: hero, skill, portrait }) => ({ name: hero, skill, portrait })),
      };
      // The key stays absent when nothing was played, which differs from a score of 0. For [88,
      // 22, 8] the side shows score 88, bonus 22 and points 8, and the 8 is also passed to the
      // fight as `points`.
      if (game) side[kind] = { score: game[0], bonus: game[1], points: game[2] };
      return { side, plan, points: game?.[2] ?? 0 };
    };
  const attack = attackers.map(fighter('assault'));
  const guards = garrison.map(fighter('rampart'));
  return {
    id,
    sector,
    at,
    fort,
    ...resolve(sector, fort, attack, guards),
    attack: attack.map(({ side }) => side),
    guards: guards.map(({ side }) => side),
  };
}

/** A point in a sector, off its middle. */
const spot = (sector: number, dx: number, dy: number): { sector: number; x: number; y: number } => {
  const { x, y } = center(sector);
  return { sector, x: x + dx, y: y + dy };
};

/** The test world has at least so many of each. */
type Some<T> = [T, T, T, T, ...T[]];

/** Who is who and where, for the player of the snapshot. */
interface Scene {
  now: number;
  home: WorldState['home'];
  cities: CityTuple[];
  territories: Territory[];
  me: Person;
  /** The own alliance, and the nearest hostile one with its nearest land. */
  mine: number;
  rival: number;
  rivalLand: Territory;
  /** Sectors: our own, and free ones, the nearest first. */
  held: Some<number>;
  /**
   * Sorted by distance and without the home sector, whereas `held` keeps the order of the
   * territories array.
   */
  open: Some<number>;
  /**
   * Members of the own alliance without the player, so an ally's army is never the player's own.
   */
  friends: Some<Person>;
  enemies: Some<Person>;
  /**
   * At most two people per remaining alliance, in the order of the alliances. When the first two
   * have two people each, indexes 0 and 1 are allies and index 2 belongs to somebody else, as the
   * siege of sector 204 in `armies` needs.
   */
  others: Some<Person>;
}

/**
 * Needs a player with an alliance and a city, and a list of territories. The casts to `Some` check
 * nothing: a list that is too short yields undefined at the index where it ends.
 */
function sceneOf(now: number, player: number, { home, cities = [] }: WorldState, social: SocialState): Scene {
  const territories = social.territories!;
  const mine = social.alliance!.id;
  const distance = (sector: number): number => Math.hypot(center(sector).x - home.x, center(sector).y - home.y);
  // Filtering makes a copy, so the sort leaves `social.territories` in place; `worldSection` looks
  // lands up there by id - 1. Distance is measured from the middle of a sector to the home city.
  const nearest = (wanted: (land: Territory) => unknown): Some<Territory> =>
    territories.filter(wanted).sort((a, b) => distance(a.id) - distance(b.id)) as Some<Territory>;
  // An owner of 0 means neutral land and fails the test. At least one land must belong to another
  // alliance, since the next line reads its owner unchecked.
  const [rivalLand] = nearest(({ owner }) => owner && owner !== mine);
  const rival = rivalLand.owner;
  // A city tuple begins with the id, the name and the alliance; the filters here and below rely on
  // that order.
  const people = (wanted: (one: CityTuple) => boolean): Some<Person> =>
    cities.filter(wanted).map(([id, name]) => ({ id, name })) as Some<Person>;
  return {
    now,
    home,
    cities,
    territories,
    me: people(([id]) => id === player)[0],
    mine,
    rival,
    rivalLand,
    held: territories.filter(({ owner }) => owner === mine).map(({ id }) => id) as Some<number>,
    open: nearest(({ id, available, owner }) => available && !owner && id !== home.sector).map(
      ({ id }) => id,
    ) as Some<number>,
    friends: people(([id, , alliance]) => alliance === mine && id !== player),
    enemies: people(([, , alliance]) => alliance === rival),
    others: social.alliances
      .filter(({ id }) => id !== mine && id !== rival)
      .flatMap(({ id }) => people(([, , alliance]) => alliance === id).slice(0, 2)) as Some<Person>,
  };
}

/**
 * Armies 11 to 14 are the player's, 21 and 22 the rival's against the same garrison, 23 and 24 a
 * rally of allies, and 25 to 28 belong to other alliances. Sectors 204, 238, 310 and 120 are fixed
 * numbers, so these armies do not follow the home city.
 */
function armies({
  now,
  home,
  cities,
  me,
  mine,
  rival,
  rivalLand,
  held,
  open,
  friends,
  enemies,
  others,
}: Scene): WorldArmy[] {
  // The owner of an army must have a city in the list, because the march is measured from there.
  const origin = (id: number): { x: number; y: number } => city(cities.find(([owner]) => owner === id)!);
  /** A march that has come this far at the moment of the snapshot. */
  const march = (
    id: number,
    owner: number,
    alliance: number,
    sector: number,
    count: number,
    share: number,
  ): WorldArmy => {
    const travel = marchSeconds(origin(owner), center(sector), false) * 1000;
    // Counts back from now: with a travel time of 100 s, a share of 0.45 departs 45 s ago and
    // arrives in 55 s. A share of 1 arrives at this moment, and a larger one puts the arrival in
    // the past, as for the garrisons, whose phase is then overwritten.
    const depart = now - Math.round(travel * share);
    // 1.2 per soldier, rounded: 30 soldiers give 36 and 14 give 17.
    const power = Math.round(count * 1.2);
    return { id, player: owner, alliance, sector, phase: 'out', count, power, depart, due: depart + travel, travel };
  };
  const allianceOf = (id: number): number => cities.find(([owner]) => owner === id)![2];
  // Fields shared by the player's armies that can be redirected. Army 14 does not take them, since
  // it is tied to another war and states its own reason.
  const own = { revision: 1, canRedirect: true, redirectBlock: '' };
  // Kept in a variable because the assault window of this army ends one minute after its own
  // arrival.
  const outbound = march(11, me.id, mine, open[0], 30, 0.45);
  const garrison = march(12, me.id, mine, held[0], 12, 40);
  // One moment for both sides of the siege: the threat on army 12 ends when army 21 is due.
  // Changing only one of them would let the rampart card and the siege on the map disagree.
  const siegeEnd = now + 42_000;
  // Keys written after a spread replace what `march` computed, so phase, departure and arrival
  // have to follow it.
  return [
    {
      ...outbound,
      ...own,
      label: 'Avant-garde',
      restUntil: 0,
      plan: ['guard', 'rush', 'balance'],
      team: { army: 0, name: 'Avant-garde', heroes },
      assault: { until: outbound.due + MINUTE, seed: 4711, score: 72, bonus: 18, points: 6 },
    },
    {
      ...garrison,
      ...own,
      phase: 'guard',
      depart: 0,
      due: 0,
      label: 'Armée 12',
      restUntil: 0,
      plan: ['guard', 'guard', 'balance'],
      ramparts: [{ enemy: rival, until: siegeEnd, seed: 99 }],
    },
    {
      ...march(13, me.id, mine, rivalLand.id, 18, 0),
      ...own,
      phase: 'return',
      // Recalled when a third of the way was done.
      depart: now - 5000,
      due: now - 5000 + Math.round((marchSeconds(home, rivalLand, false) * 1000) / 3),
      revision: 2,
      label: 'Armée 13',
      restUntil: now + 90_000,
      plan: ['balance', 'balance', 'balance'],
    },
    {
      ...march(14, me.id, mine, 238, 16, 3),
      revision: 0,
      canRedirect: false,
      redirectBlock: 'Cette armée sert dans la guerre des Varrows.',
      phase: 'war',
      label: 'Guerre des Varrows',
      restUntil: 0,
      plan: ['balance', 'balance', 'balance'],
    },
    { ...march(21, enemies[0].id, rival, held[0], 20, 1), phase: 'siege', depart: siegeEnd - MINUTE, due: siegeEnd },
    march(22, enemies[1].id, rival, held[0], 14, 0.8),
    {
      ...march(23, friends[0].id, mine, open[1], 15, 0),
      phase: 'rally',
      depart: now - MINUTE,
      due: now + 2 * MINUTE,
    },
    {
      ...march(24, friends[1].id, mine, open[1], 10, 0),
      phase: 'rally',
      depart: now - 20_000,
      due: now + 2 * MINUTE,
    },
    {
      ...march(25, others[0].id, allianceOf(others[0].id), 204, 40, 1),
      phase: 'siege',
      depart: now - 31_000,
      due: now + 29_000,
    },
    {
      ...march(26, others[2].id, allianceOf(others[2].id), 204, 25, 9),
      phase: 'guard',
      depart: 0,
      due: 0,
      travel: 0,
    },
    { ...march(27, others[1].id, allianceOf(others[1].id), 310, 22, 0.3), phase: 'return' },
    march(28, others[3].id, allianceOf(others[3].id), 120, 33, 0.6),
  ];
}

/**
 * Defaults of an open encounter for one person that ends in 3 h 12 min. Entries spread it first
 * and then override what differs, such as a higher goal or a finished state.
 */
const meetingAt = (now: number) => ({
  end: now + 3 * HOUR + 12 * MINUTE,
  goal: 1,
  progress: 0,
  done: false,
  can: true,
  reason: '',
  mine: false,
  featured: false,
});

function encounters({ now, home }: Scene): Encounter[] {
  const meeting = meetingAt(now);
  const near = spot(home.sector, 4, -4);
  // A creature needs a neighbour in its own row.
  const step = home.sector % COLUMNS ? 1 : -1;
  // Moves by columns in the direction of `step`, and by rows towards higher numbers up to home
  // sector 250 and towards lower ones above it, which keeps the targets on the map. Whatever still
  // falls outside is clamped: -3 becomes 1 and 510 becomes 500.
  const around = (columns: number, rows: number): number =>
    Math.min(500, Math.max(1, home.sector + step * columns + (home.sector > 250 ? -1 : 1) * COLUMNS * rows));
  // Base of the three creatures, which move on in 11 minutes; the next sector is added per entry.
  // `as const` keeps the kind a literal type, as `Encounter` requires.
  const wolf = {
    ...meeting,
    kind: 'creature' as const,
    label: 'Chasser',
    moveAt: now + 11 * MINUTE,
  };
  // Covers the states that the cards tell apart: open, already joined, a convoy or hunt under way,
  // and a hunt won. Creature 7-5 heads for the next higher sector and 7-6 for the next lower one;
  // both turn round at the edge of their row, so the target stays a neighbour in the same row.
  return [
    {
      ...meeting,
      ...spot(around(2, 1), -3, 4),
      id: '7-0',
      kind: 'boss',
      name: 'Brise-col',
      description: 'Un géant de pierre barre la route des convois. Il faut plusieurs commandants pour le lasser.',
      reward: '4 à 6 or pour chaque vainqueur',
      label: 'Affronter',
      goal: 3,
      progress: 1,
    },
    {
      ...meeting,
      ...spot(around(3, 2), -4, 5),
      id: '7-1',
      kind: 'convoy',
      name: 'Convoi du sel',
      description: 'Trois camions cherchent quelqu’un qui connaît la route.',
      reward: '1 à 5 or selon les coffres sauvés',
      label: 'Conduire le convoi',
      featured: true,
      escort: { status: 'active', seed: 137, token: 'e5c0', remaining: 400_000, crates: 0, life: 3, gold: 0 },
    },
    {
      ...meeting,
      ...spot(around(1, 3), 4, -5),
      id: '7-2',
      kind: 'village',
      name: 'Les Hauts-Fours',
      description: 'Le village répare ses digues et compte chaque paire de bras.',
      reward: '3 or et 30 vivres',
      label: 'Aider le village',
      goal: 4,
      progress: 2,
    },
    {
      ...meeting,
      ...spot(around(5, 0), 3, 5),
      id: '7-3',
      kind: 'ruins',
      name: 'Archives noyées',
      description: 'L’eau a baissé d’un étage. Les rayons du haut sont secs.',
      reward: '4 or',
      label: 'Fouiller',
      can: false,
      reason: 'Participation enregistrée',
      mine: true,
      progress: 1,
      done: true,
    },
    {
      ...wolf,
      ...near,
      id: '7-4',
      name: 'Rôdeur de givre',
      description: 'Il suit les camions et s’approche des maisons la nuit.',
      reward: '2 à 4 or et des pistes rapides pendant 1 h',
      nextSector: home.sector + step,
      hunt: {
        status: 'active',
        token: '4f1e',
        seed: 21,
        formation: 'wedge',
        remaining: 500_000,
        sector: home.sector,
        gold: 0,
        kills: 0,
        life: 0,
      },
    },
    {
      ...wolf,
      ...spot(around(4, 2), 0, 3),
      id: '7-5',
      name: 'Mâche-fer',
      description: 'Les barrières ne l’arrêtent pas, il les mange.',
      reward: '2 à 4 or et des pistes rapides pendant 1 h',
      featured: true,
      nextSector: around(4, 2) + (around(4, 2) % COLUMNS ? 1 : -1),
    },
    {
      ...wolf,
      ...spot(around(2, 4), 2, -3),
      id: '7-6',
      name: 'Vieille Épine',
      description: 'Elle connaît mieux la vallée que les cartes.',
      reward: '2 à 4 or et des pistes rapides pendant 1 h',
      nextSector: around(2, 4) + (around(2, 4) % COLUMNS === 1 ? 1 : -1),
      can: false,
      reason: 'Participation enregistrée',
      mine: true,
      progress: 1,
      done: true,
      hunt: {
        status: 'won',
        seed: 22,
        formation: 'wedge',
        remaining: 0,
        sector: around(2, 4),
        gold: 3,
        kills: 14,
        life: 61,
      },
    },
    {
      ...meeting,
      ...spot(around(0, 2), -5, -4),
      id: '7-7',
      kind: 'resource',
      name: 'Filon à ciel ouvert',
      description: 'La pluie a mis le métal à nu. Qui vient le premier se sert.',
      reward: '2 or et 40 métal',
      label: 'Récolter le filon',
    },
  ];
}

/**
 * Only the forces are given here; who wins is up to `resolve`. The texts under `reports` in
 * `worldSection` say that `held[0]` was taken 20 minutes ago and `held[1]` defended 3 hours ago,
 * and they do not follow the result, so a change of counts, plans or games has to be checked
 * against them.
 */
const battles = ({ now, me, rivalLand, held, friends, enemies }: Scene): WorldBattleReport[] => [
  siege(
    9,
    held[0],
    now - 20 * MINUTE,
    1,
    [
      { ...me, count: 30, power: 36, plan: ['guard', 'rush', 'balance'], team: heroes, game: [88, 22, 8] },
      { ...friends[0], count: 15, power: 17, plan: ['rush', 'rush', 'rush'] },
    ],
    [{ ...enemies[0], count: 24, power: 28, plan: ['flank', 'flank', 'balance'], game: [6, 18, 5] }],
  ),
  siege(
    7,
    held[1],
    now - 3 * HOUR,
    0,
    [{ ...enemies[1], count: 14, power: 15, plan: ['balance', 'balance', 'balance'] }],
    [{ ...me, count: 22, power: 24, plan: ['guard', 'guard', 'guard'], team: [volt] }],
  ),
  siege(4, held[2], now - DAY, 0, [{ ...me, count: 6, power: 6, plan: ['balance', 'balance', 'balance'] }], []),
  siege(
    2,
    rivalLand.id,
    now - 2 * DAY,
    2,
    [{ ...me, count: 12, power: 13, plan: ['flank', 'flank', 'flank'], team: [volt] }],
    [
      { ...enemies[0], count: 20, power: 22, plan: ['guard', 'rush', 'guard'] },
      { ...enemies[1], count: 9, power: 10, plan: ['balance', 'balance', 'balance'] },
    ],
  ),
];

export function worldSection(now: number, player: number, quiet: WorldState, social: SocialState): WorldState {
  const scene = sceneOf(now, player, quiet, social);
  const { home, territories, me, mine, held, open, friends } = scene;
  const meeting = meetingAt(now);
  const defended = held[1];
  // The first neighbour that is not ours, neutral land included, is where the attack comes from.
  // Territories are read by id - 1, so the array must be complete and ordered by id. At least one
  // such neighbour has to exist.
  const source = neighbours(defended).find((id) => territories[id - 1]!.owner !== mine)!;
  // The frontier encounter is drawn off the middle of the defended sector, shifted towards the
  // source by the sign of the difference. For a source with a larger x in the same row this is 7
  // units along x and 0 along y.
  const [from, to] = [center(source), center(defended)];
  // Shared by the trails, the frontier and its depot, which therefore close together.
  const trailsEnd = now + 5 * HOUR;
  // Opens the defended sector and its neighbours. The free land added further down may be one of
  // these; the filter there keeps the first entry per sector, so it then stays open for 5 hours
  // instead of 24 minutes.
  const trails = [defended, ...neighbours(defended)].map((sector) => ({ sector, until: trailsEnd }));
  // The next multiple of a day after now: at 2.5 days it is 3, and at exactly 3 days it is 4, so
  // the titan always has time left.
  const dayEnd = (Math.floor(now / DAY) + 1) * DAY;

  // Fields not listed here keep the value of `quiet`. Several numbers must match the armies: the
  // rally's 25 soldiers and 2 participants are armies 23 (15) and 24 (10), due at the same moment.
  // The set in `explored` drops a home sector that is also held, and the harvested sector is among
  // the explored ones, without which `fieldAction` would still offer exploring. A captain's power
  // is the stars plus half the level, rounded down: Rex with 3 stars at level 9 has 7.
  return {
    ...quiet,
    available: 64,
    armies: armies(scene),
    rallies: [
      {
        id: 3,
        sector: open[1],
        due: now + 2 * MINUTE,
        joined: false,
        leader: friends[0].id,
        count: 25,
        participants: 2,
      },
    ],
    trails: [...trails, { sector: open[0], until: now + 24 * MINUTE }].filter(
      ({ sector }, i, all) => all.findIndex((other) => other.sector === sector) === i,
    ),
    encounters: encounters(scene),
    frontier: {
      ...meeting,
      id: 'frontier-12',
      kind: 'frontier',
      sector: defended,
      x: to.x + Math.sign(from.x - to.x) * 7,
      y: to.y + Math.sign(from.y - to.y) * 8,
      name: 'Meute du loup de givre',
      description: 'La meute traverse la frontière. Chaque victoire ouvre la route aux autres.',
      reward: '3 à 5 or',
      label: 'Défendre',
      end: now + 7 * HOUR,
      goal: 2,
      progress: 1,
      source,
      start: now - 5 * HOUR,
      until: trailsEnd,
      echo: true,
      defenders: [friends[0].name],
      previous: { sector: 118, progress: 2, until: now + 2 * HOUR },
    },
    depots: [
      { id: 'frontier-12', sector: defended, until: trailsEnd, mine: false, can: true, reason: '' },
      { id: 'frontier-11', sector: 118, until: now + 2 * HOUR, mine: true, can: false, reason: '' },
    ],
    titan: {
      day: Math.floor(now / DAY),
      hp: 64,
      best: 22,
      paid: false,
      fighters: 2,
      leaders: [
        { name: me.name, best: 22 },
        { name: friends[0].name, best: 14 },
      ],
      end: dayEnd,
    },
    battles: battles(scene),
    pins: [
      { id: 1, sector: open[0], label: 'Prochaine terre', alliance: mine, player },
      { id: 2, sector: CAPITAL, label: 'Rendez-vous samedi', alliance: 0, player },
    ],
    reports: [
      { at: now - 20 * MINUTE, text: `Secteur ${held[0]} conquis. Tes soldats tiennent la position.` },
      { at: now - 3 * HOUR, text: `Secteur ${held[1]} défendu.` },
      { at: now - 5 * HOUR, text: '18 soldats sont rentrés dans la cité.' },
    ],
    squads,
    captains: [...heroes, volt].map(({ id, name, level, portrait, skill, stars }) => ({
      id,
      name,
      level,
      portrait,
      skill,
      power: stars + Math.floor(level / 2),
    })),
    field: {
      explored: [...new Set([home.sector, ...held, open[0]])],
      harvested: [held[0]],
      remaining: 4,
      helped: [friends[0].id],
      helpLeft: 2,
    },
    move: { reason: '', remaining: 1, until: 0 },
    visit: {
      ...simulatedTown({
        ...friends[1],
        hq: 9,
        account: 0,
        alliance: mine,
        rank: 3,
        slot: 0,
        behaviour: 'regular',
        joined: 0,
      }),
      id: friends[1].id,
      help: true,
    },
    chapter: {
      season: 1,
      week: 1,
      name: 'Les routes d’Ise',
      task: 'Répondre aux appels marqués',
      progress: 14,
      goal: 40,
      won: false,
      ending: 'Les routes sont ouvertes et les relais répondent de nouveau.',
      end: now + 3 * DAY,
      boost: false,
      history: [
        {
          season: 1,
          name: 'Le sel et la neige',
          progress: 43,
          goal: 40,
          ending: 'Les greniers tiendront jusqu’au dégel.',
        },
        { season: 1, name: 'Les feux du nord', progress: 21, goal: 40, ending: '' },
      ],
    },
  };
}

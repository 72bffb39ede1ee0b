/*
 * Runs each commander's expeditions, daily contract and orders, research, studies and season pass.
 * Stored rows are not swept when a day or season ends: ventureOf works out the present state on
 * reading, and editVenture writes that state back before a change. Orders therefore read through
 * ventureOf, check with must, settle gold and merit, and then change the row from editVenture.
 * Actions reach the day's counters and the pass through exert, while contract and order rewards
 * move the pass through climb alone. The view and the simulated commanders' habit use the same
 * calculations as the orders, so what is shown is what is paid.
 */
import { passLevel } from '../economy/rules.ts';
import {
  affinity,
  CHEST_GOLD,
  FAVOUR,
  PASS_XP,
  routes,
  sources,
  TALENT_RANKS,
  TOP_STUDY,
  TOP_SUPPORT,
  TOP_TECH,
} from '../economy/tables.ts';
import type { EconomyState, PassChest } from '../snapshot.ts';
import { between, type Checks, flag, listOf, recordOf, shape, text, whole } from './checks.ts';
import { noteOf } from './city.ts';
import { DAY, dayAt, MINUTE, WEEKS_IN_SEASON } from './clock.ts';
import { charge, type Commander, pay } from './commanders.ts';
import { contentOf } from './economy-content.ts';
import { STORIES, type Story } from './economy-stories.ts';
import { cartography, FIRST_ROLE, FIRST_THEME, ROLES, shareOf, TALENTS, TITLES } from './economy-tables.ts';
import { exact, listOf as listField, optional, whole as wholeField } from './fields.ts';
import { edit, insert, type Realm, type Row, type World } from './record.ts';
import { must } from './refusal.ts';
import type { Habit, Orders, Scene, Turn } from './subject.ts';

/** A commander's expeditions, under the commander's number; made with the first step. */
export interface Venture extends Row {
  /**
   * Sorties ever made. It decides the rank of the talent and does not go back with a new day or
   * season.
   */
  total: number;
  commandXP: number;
  /** End of the shared rest. */
  ready: number;
  /**
   * Position in ROLES; affinity turns it into the route that earns the extra FAVOUR.
   */
  role: number;
  /**
   * The moment from which the role may change again, not the moment it was changed. talentAt works
   * the same way.
   */
  switchAt: number;
  /** -1 before the first choice. */
  talent: number;
  talentAt: number;
  theme: string;
  /** Finished levels of cartography, and when the next one ends (0 without). */
  tech: number;
  /**
   * A finished research stays here until ventureOf is next asked; there it becomes one more level
   * of tech.
   */
  research: number;
  /**
   * Names of relics, with a count behind the name from the second one on; keepRelic writes them.
   */
  relics: string[];
  stars: number;
  /** The next five are about this season. */
  season: number;
  /**
   * Steps on the season pass, from 0 to PASS_XP. It opens levels and studies but is not spent.
   */
  xp: number;
  premium: boolean;
  /** Levels of the pass whose chest was opened. */
  opened: number[];
  /**
   * Rank reached in each study, under the study's id; a missing entry is rank 0.
   */
  studies: Record<string, number>;
  /** Closed chests of former seasons. */
  waiting: Waiting[];
  /** The rest is about this day, counted from the game's first. */
  day: number;
  /**
   * Sorties of this day, which shareOf turns into the share of the full reward.
   */
  sorties: number;
  /** Actions of the day, and those since the contract was accepted. */
  activity: number;
  progress: number;
  /** Accepted difficulty, or -1. */
  choice: number;
  /**
   * True once the contract's reward was paid. The choice stays in place, so both together keep a
   * second contract out until the next day.
   */
  done: boolean;
  /** Orders that were paid. */
  claimed: number[];
}

/**
 * A chest left closed when its season ended. Its stars are fixed at that moment, because the
 * season's premium flag is cleared afterwards.
 */
interface Waiting {
  season: number;
  level: number;
  stars: number;
}

export interface Tables {
  ventures: Venture;
}

/**
 * Accepts -1 for no choice and has no upper limit; whether a contract exists is checked against
 * the content when it is chosen.
 */
const isIndex = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= -1;

/**
 * Role and talent are limited by the present length of their lists, so shortening ROLES or TALENTS
 * would make stored rows fail their check.
 */
export const tables: Checks<Tables> = {
  ventures: {
    total: whole,
    commandXP: whole,
    ready: whole,
    role: between(0, ROLES.length - 1),
    switchAt: whole,
    talent: between(-1, TALENTS.length - 1),
    talentAt: whole,
    theme: text,
    tech: between(0, TOP_TECH),
    research: whole,
    relics: listOf(text),
    stars: whole,
    season: whole,
    xp: between(0, PASS_XP),
    premium: flag,
    opened: listOf(whole),
    studies: recordOf(whole),
    waiting: listOf(shape<Waiting>({ season: whole, level: whole, stars: whole })),
    day: whole,
    sorties: whole,
    activity: whole,
    progress: whole,
    choice: isIndex,
    done: flag,
    claimed: listOf(whole),
  },
};

const SEASON_DAYS = 7 * WEEKS_IN_SEASON;
/**
 * Seasons count from 1. A beginner's season 0 therefore matches none of them, and the first
 * reading sets up the current one.
 */
export const seasonAt = (realm: Realm, time: number): number => Math.floor(dayAt(realm, time) / SEASON_DAYS) + 1;
export const seasonDay = (realm: Realm, time: number): number => dayAt(realm, time) % SEASON_DAYS;

/**
 * Holds plain values only, because it is spread into many rows. The list of claimed orders is
 * given separately, as a new array each time, so that rows do not share one.
 */
const NEW_DAY = { sorties: 0, activity: 0, progress: 0, choice: -1, done: false };

const beginner = (id: number): Venture => ({
  id,
  total: 0,
  commandXP: 0,
  ready: 0,
  role: FIRST_ROLE,
  switchAt: 0,
  talent: -1,
  talentAt: 0,
  theme: FIRST_THEME.id,
  tech: 0,
  research: 0,
  relics: [],
  stars: 0,
  season: 0,
  xp: 0,
  premium: false,
  opened: [],
  studies: {},
  waiting: [],
  day: 0,
  ...NEW_DAY,
  claimed: [],
});

/** The record as it stands now: days and seasons end by themselves, and so does a research. */
export function ventureOf({ realm, world, time }: Scene, player: number): Readonly<Venture> {
  // A shallow copy: its lists are still those of the stored row. That is why chests are added by
  // building a new array, and why readers must not push into the result.
  const row: Venture = { ...(world.ventures[player] ?? beginner(player)) };
  const season = seasonAt(realm, time);
  if (row.season !== season) {
    // Has to come before the reset below, since closedChests reads the old season's number, xp,
    // premium flag and opened levels.
    row.waiting = [...row.waiting, ...closedChests(row)];
    Object.assign(row, { season, xp: 0, premium: false, opened: [], studies: {} });
  }
  const day = dayAt(realm, time);
  // The claimed orders belong to the day, too, so they can be earned again tomorrow.
  if (row.day !== day) Object.assign(row, { day, ...NEW_DAY, claimed: [] });
  // A research ends at its exact time, and zeroing it keeps the level from being counted twice
  // once the row is written back.
  if (row.research && row.research <= time) {
    row.tech += 1;
    row.research = 0;
  }
  return row;
}

/** The same, to be changed at once. */
export function editVenture(scene: Scene, player: number): Venture {
  const { world } = scene;
  // Brings the row up to date first, so changes fall on today's counters and not on yesterday's.
  // The deep clone separates the lists from those being replaced. Callers change the returned row
  // directly.
  const now = ventureOf(scene, player);
  if (!world.ventures[player]) return insert(world, 'ventures', structuredClone(now));
  return Object.assign(edit(world, 'ventures', player), structuredClone(now));
}

/**
 * With five levels reached and 1 and 3 opened, this leaves 2, 4 and 5. A premium pass gives each
 * of them one star.
 */
const closedChests = ({ season, xp, premium, opened }: Readonly<Venture>): Waiting[] =>
  Array.from({ length: passLevel(xp) }, (_, n) => n + 1)
    .filter((level) => !opened.includes(level))
    .map((level) => ({ season, level, stars: premium ? 1 : 0 }));

/** The pass moves faster for whoever is behind its even pace. */
const catchesUp = ({ realm, time }: Scene, xp: number): boolean =>
  xp < Math.floor((PASS_XP * seasonDay(realm, time)) / SEASON_DAYS);

/** An action counts for the day's orders, the contract and the pass. Nobody looks at a simulated commander's. */
export function exert(scene: Scene, player: number): void {
  // Without an account there is nothing to count, and no row is made or changed.
  if (!scene.world.commanders[player]?.account) return;
  const row = editVenture(scene, player);
  row.activity += 1;
  // Counts while a contract is open; actions before the choice or after the reward add to activity
  // alone.
  if (row.choice >= 0 && !row.done) row.progress += 1;
  climb(scene, row);
}

const climb = (scene: Scene, row: Venture): void => {
  // Two steps while behind, otherwise one, and never past PASS_XP. If the even pace stands at 50,
  // 49 becomes 51 and 50 becomes 51. On the season's first day the pace is 0, so nobody is behind.
  row.xp = Math.min(PASS_XP, row.xp + (catchesUp(scene, row.xp) ? 2 : 1));
};

/**
 * One story for each day of the season, starting over when the list is used up. All commanders of
 * the realm share it.
 */
export const storyOf = (realm: Realm, time: number): Story => STORIES[seasonDay(realm, time) % STORIES.length];

const TIMES = ' × ';

/** Each season brings the relics of the one before: whoever wins one again has two of it. */
function keepRelic(relics: string[], name: string): void {
  // Compares the part before the multiplication sign, so a counted relic is still recognised. A
  // name without a number counts as one: the second win writes 2 behind it, the third 3. The list
  // is changed in place and must come from editVenture.
  const place = relics.findIndex((entry) => entry.split(TIMES)[0] === name);
  if (place < 0) relics.push(name);
  else relics[place] = `${name}${TIMES}${Number(relics[place].split(TIMES)[1] ?? 1) + 1}`;
}

// Gains ---------------------------------------------------------------------------------------------------------------

const talentRank = (total: number): number => TALENT_RANKS.filter((sorties) => total >= sorties).length;
/**
 * At least one route is open even without a headquarters, and no more than there are. The habit
 * below relies on this: its reduce needs a mission to start from.
 */
const unlocked = ({ hq }: Readonly<Commander>): number => Math.min(routes.length, Math.max(1, hq));

/** Levels of the city that support a sortie for one more gold, and for one more merit. */
const GOLD_SUPPORT = 6;
const MERIT_SUPPORT = 12;

/**
 * Levels of the buildings listed in sources; a city without a note, or without one of them, counts
 * 0 there.
 */
function levelsOf(world: World, me: Readonly<Commander>): Record<(typeof sources)[number][0], number> {
  const buildings = noteOf(world, me)?.buildings ?? {};
  return Object.fromEntries(sources.map(([id]) => [id, buildings[id] ?? 0])) as ReturnType<typeof levelsOf>;
}

/** What one more sortie brings on each open route. */
function missionsOf(turn: Turn, row: Readonly<Venture>): EconomyState['missions'] {
  const { realm, world, me } = turn;
  const content = contentOf(realm);
  // Each building counts up to TOP_SUPPORT, so one very high level cannot stand in for the others.
  const support = Object.values(levelsOf(world, me)).reduce((sum, level) => sum + Math.min(TOP_SUPPORT, level), 0);
  // Before the first choice the index is -1 and this is undefined, which add treats as no bonus.
  const talent = TALENTS[row.talent];
  // Each level of cartography is worth one gold for each sortie, before the day's share is taken.
  const bonus = { gold: row.tech, merit: 0 };
  const add = (part: { gold: number; merit: number } | undefined, times: number): void => {
    bonus.gold += (part?.gold ?? 0) * times;
    bonus.merit += (part?.merit ?? 0) * times;
  };
  // Whole steps only: a support of 25 gives 4 gold (25 / 6) and 2 merit (25 / 12).
  add({ gold: Math.floor(support / GOLD_SUPPORT), merit: Math.floor(support / MERIT_SUPPORT) }, 1);
  // The talent counts once for each rank reached, a study once for each rank bought.
  add(talent, talentRank(row.total));
  for (const study of content.studies) add(study, row.studies[study.id] ?? 0);
  const share = shareOf(row.sorties);
  // The position in the content's routes is also the position in the static routes, which give the
  // name, so both lists must keep the same order. That position is the id which the order
  // receives.
  return content.routes.slice(0, unlocked(me)).map(({ gold, merit }, id) => {
    const favoured = affinity[row.role] === id;
    // The share applies to the sum with all bonuses: 10 gold plus 4 at a share of 0.5 gives 7. The
    // result is at least 1, even where the sum is 0.
    const reduced = (n: number): number => Math.max(1, Math.round(n * share));
    return {
      id,
      name: routes[id].name,
      gold: reduced(gold + bonus.gold + (favoured ? FAVOUR.gold : 0)),
      merit: reduced(merit + bonus.merit + (favoured ? FAVOUR.merit : 0)),
    };
  });
}

function restOf(realm: Realm, { talent, total }: Readonly<Venture>): number {
  // In minutes, and never below one. A rest of 10 with a talent that saves 2 at rank 3 comes to 4.
  return Math.max(1, contentOf(realm).rest - (TALENTS[talent]?.rest ?? 0) * talentRank(total));
}

/** Waits of an administrator's fast mode, ms. */
const FAST = 2000;
const isFast = (realm: Realm, { account }: Readonly<Commander>): boolean => realm.common.seats[account]?.fast ?? false;
/**
 * Takes and returns milliseconds. It is asked when a wait begins, and the end is then stored, so
 * the flag matters at that moment.
 */
const waitOf = ({ realm, me }: Turn, duration: number): number => (isFast(realm, me) ? FAST : duration);

/** Command experience for each level: the next one takes ten more than the one before. */
const experienceFor = (level: number): number => 5 * level * (level + 1);

/**
 * Counts up from level 1, so 9 is still level 1, 10 is level 2 and 30 is level 3. There is no
 * highest level.
 */
function commandLevel(xp: number): number {
  let level = 1;
  while (xp >= experienceFor(level)) level += 1;
  return level;
}

/** Cartography's next level, or null at the end. */
function projectOf(turn: Turn, row: Readonly<Venture>): EconomyState['projects'][number] | null {
  if (row.tech >= TOP_TECH) return null;
  const { hq, lab } = levelsOf(turn.world, turn.me);
  const needed = row.tech + 1;
  // The order decides which obstacle is named, as only the first one that holds is shown. Lack of
  // gold comes last.
  const why = [
    [row.research > 0, 'Une recherche est déjà en cours.'],
    [lab < needed, `Laboratoire niv. ${needed} requis`],
    [hq < needed, `QG niv. ${needed} requis`],
    [turn.world.purses[turn.me.id].gold < cartography(row.tech).cost, 'Il te manque de l’or.'],
  ] as const;
  const reason = why.find(([holds]) => holds)?.[1] ?? '';
  // An empty reason means that the research can start. The view shows it and economy.build refuses
  // by it, so both follow the same conditions.
  return { id: 'tech', level: row.tech, ...cartography(row.tech), reason };
}

// Orders --------------------------------------------------------------------------------------------------------------

/** What is offered today must have been seen today. */
function mustBeToday({ realm, time }: Scene, { season, day }: { season: number; day: number }): void {
  must(
    season === seasonAt(realm, time) && day === seasonDay(realm, time),
    'Cette journée est terminée. Regarde les nouveaux contrats.',
  );
}

/**
 * The upper limit is only a rough bound. Each order still looks the number up in its own list and
 * refuses when nothing is there.
 */
const index = wholeField(0, 99);
/**
 * The day here is the day within the season, as the view sends it, and not the venture's own day,
 * which counts from the game's first.
 */
const dayStamp = { season: wholeField(), day: wholeField() };

/**
 * Level 7 of season 3 becomes 3-7. The season is part of it because the same level can wait from
 * several seasons.
 */
const chestId = (season: number, level: number): string => `${season}-${level}`;

/** All chests of a commander: former seasons' closed ones first. */
export function chestsOf(row: Readonly<Venture>): PassChest[] {
  const chest = ({ season, level, stars }: Waiting, opened: boolean): PassChest => ({
    id: chestId(season, level),
    season,
    level,
    gold: CHEST_GOLD,
    stars,
    opened,
  });
  // For the running season the stars follow the pass as it is now, so turning premium also adds a
  // star to chests not yet opened.
  const stars = row.premium ? 1 : 0;
  return [
    ...row.waiting.map((entry) => chest(entry, false)),
    ...Array.from({ length: passLevel(row.xp) }, (_, n) =>
      chest({ season: row.season, level: n + 1, stars }, row.opened.includes(n + 1)),
    ),
  ];
}

export const orders: Orders = {
  'economy.mission': {
    fields: { id: index },
    apply(turn, { id }) {
      const { realm, world, me, time } = turn;
      // The reward and the rest are worked out from this reading, before the new sortie is
      // counted. The first sortie of a day is thus paid with the share for 0.
      const row = ventureOf(turn, me.id);
      must(row.ready <= time, 'La troupe se repose encore.');
      const mission = missionsOf(turn, row)[id];
      must(mission, 'Améliore ton QG pour ouvrir cette route.');
      pay(world, me.id, mission.gold, mission.merit);
      const own = editVenture(turn, me.id);
      own.ready = time + waitOf(turn, restOf(realm, row) * MINUTE);
      own.total += 1;
      own.sorties += 1;
      own.commandXP += 1;
      // Comes after the sortie's own counters are written, as exert reads the row again and builds
      // on them. Simulated commanders get the counters above but nothing from this call.
      exert(turn, me.id);
    },
  },
  'economy.start': {
    fields: { id: index, ...dayStamp },
    apply(turn, { id, ...stamp }) {
      mustBeToday(turn, stamp);
      const { realm, world, me } = turn;
      const { choice, done } = ventureOf(turn, me.id);
      const difficulty = contentOf(realm).difficulties[id];
      must(difficulty, 'Ce contrat n’est pas proposé.');
      // Contracts are numbered from 0, so a choice is recognised by not being negative, not by
      // being truthy.
      must(choice < 0 && !done, 'Tu as déjà choisi le contrat du jour.');
      charge(world, me.id, difficulty.cost);
      Object.assign(editVenture(turn, me.id), { choice: id, progress: 0 });
    },
  },
  'economy.finish': {
    fields: { id: index, ...dayStamp },
    apply(turn, { id, ...stamp }) {
      mustBeToday(turn, stamp);
      const { realm, world, me, time } = turn;
      const { choice, done, progress } = ventureOf(turn, me.id);
      must(!done, 'Cette prime a déjà été versée.');
      const difficulty = contentOf(realm).difficulties[id];
      // The id must match the accepted contract, so an easier one cannot be handed in instead.
      must(difficulty && choice === id, 'Ce contrat n’est pas en cours.');
      must(progress >= difficulty.goal, 'Le contrat n’est pas encore accompli.');
      pay(world, me.id, difficulty.gold, difficulty.merit);
      const own = editVenture(turn, me.id);
      own.done = true;
      keepRelic(own.relics, storyOf(realm, time).relic);
      own.commandXP += difficulty.goal;
      // Moves the pass without exert, so collecting a reward is not itself an action for the day's
      // orders.
      climb(turn, own);
    },
  },
  'economy.order': {
    fields: { id: index, ...dayStamp },
    apply(turn, { id, ...stamp }) {
      mustBeToday(turn, stamp);
      const { realm, world, me } = turn;
      const { claimed, activity } = ventureOf(turn, me.id);
      const order = contentOf(realm).orders[id];
      must(order, 'Cet ordre n’existe pas.');
      must(!claimed.includes(id), 'Cette prime a déjà été versée.');
      must(activity >= order.goal, 'Cet ordre n’est pas encore accompli.');
      pay(world, me.id, order.gold, order.merit);
      const own = editVenture(turn, me.id);
      own.claimed.push(id);
      own.commandXP += order.goal;
      climb(turn, own);
    },
  },
  'economy.build': {
    fields: { id: exact(20) },
    apply(turn, { id }) {
      const { world, me, time } = turn;
      const project = projectOf(turn, ventureOf(turn, me.id));
      // Cartography is the one project there is; null from projectOf means that its last level is
      // reached.
      must(id === 'tech' && project, 'Cette recherche est terminée.');
      must(!project.reason, project.reason);
      charge(world, me.id, project.cost);
      // Only the end is stored. The level rises in ventureOf once that time has come.
      editVenture(turn, me.id).research = time + waitOf(turn, project.minutes * MINUTE);
    },
  },
  'economy.study': {
    fields: { id: exact(20), price: optional(wholeField()), ...dayStamp },
    apply(turn, { id, price, ...stamp }) {
      mustBeToday(turn, stamp);
      const { realm, world, me } = turn;
      const { xp, studies } = ventureOf(turn, me.id);
      const study = contentOf(realm).studies.find((entry) => entry.id === id);
      must(study, 'Cette étude n’existe pas.');
      // The rank held is also the position of the next rank's price and requirement: rank 0 pays
      // cost[0] and becomes 1. The limit below keeps that position inside the lists.
      const rank = studies[id] ?? 0;
      must(rank < TOP_STUDY, 'Cette étude est au rang maximal.');
      // Another device may have taken the rank that this page still shows.
      must(price === undefined || price === study.cost[rank], 'Cette étude a progressé. Vérifie son prix.');
      must(xp >= study.required[rank], `Il faut ${study.required[rank]} XP de passe.`);
      charge(world, me.id, study.cost[rank]);
      editVenture(turn, me.id).studies[id] = rank + 1;
    },
  },
  'economy.talent': {
    fields: { id: index },
    apply(turn, { id }) {
      const { me, time } = turn;
      const { total, talent, talentAt } = ventureOf(turn, me.id);
      must(talentRank(total), `Le premier talent s’ouvre après ${TALENT_RANKS[0]} sorties.`);
      // The lookup refuses numbers beyond the list, and the comparison refuses a change to the
      // same talent, which would only start the wait again.
      must(TALENTS[id] && id !== talent, 'Choisis un autre talent.');
      must(talentAt <= time, 'Tu as changé de talent il y a moins d’un jour.');
      Object.assign(editVenture(turn, me.id), { talent: id, talentAt: time + waitOf(turn, DAY) });
    },
  },
  'economy.role': {
    fields: { id: index },
    apply(turn, { id }) {
      const { me, time } = turn;
      const { role, switchAt } = ventureOf(turn, me.id);
      must(ROLES[id] && id !== role, 'Choisis une autre spécialité.');
      must(switchAt <= time, 'Tu as changé de spécialité il y a moins d’un jour.');
      Object.assign(editVenture(turn, me.id), { role: id, switchAt: time + waitOf(turn, DAY) });
    },
  },
  'economy.openChest': {
    fields: { ids: listField(exact(20), 400) },
    apply(turn, { ids }) {
      const { world, me } = turn;
      // Collected before anything changes, so a chest's season, level and stars remain known while
      // the lists are being altered.
      const closed = new Map(
        chestsOf(ventureOf(turn, me.id))
          .filter(({ opened }) => !opened)
          .map((chest) => [chest.id, chest]),
      );
      // A repeated id would be paid twice, as the gold follows the length of the list: two equal
      // ids make a set of one and are refused.
      must(ids.length && new Set(ids).size === ids.length, 'Choisis un coffre.');
      // All chests are checked before the first is opened, so one wrong id leaves the whole
      // request without effect.
      must(
        ids.every((id) => closed.has(id)),
        'Un de ces coffres est déjà ouvert.',
      );
      const own = editVenture(turn, me.id);
      for (const id of ids) {
        const { season, level, stars } = closed.get(id)!;
        // A chest of this season is marked by its level, because chestsOf derives it from the xp
        // again each time. One of a former season exists only in the waiting list and is taken
        // out.
        if (season === own.season) own.opened.push(level);
        else own.waiting = own.waiting.filter((entry) => chestId(entry.season, entry.level) !== id);
        own.stars += stars;
      }
      pay(world, me.id, CHEST_GOLD * ids.length);
    },
  },
};

// What is seen --------------------------------------------------------------------------------------------------------

/** Everything about expeditions and the pass. */
export function expeditions(turn: Turn) {
  const { realm, world, me, time } = turn;
  const content = contentOf(realm);
  const row = ventureOf(turn, me.id);
  // The commander's level, grown from sorties and rewards. It is shown within field, while the
  // level further down is that of the season pass.
  const level = commandLevel(row.commandXP);
  const project = projectOf(turn, row);
  return {
    season: row.season,
    day: seasonDay(realm, time),
    roles: [...ROLES],
    role: row.role,
    talents: TALENTS.map((talent) => talent.name),
    ...(row.talent >= 0 && { talent: row.talent }),
    rank: talentRank(row.total),
    talentAt: row.talentAt,
    switchAt: row.switchAt,
    missions: missionsOf(turn, row),
    ready: row.ready,
    board: {
      event: { ...storyOf(realm, time) },
      difficulties: content.difficulties,
      choice: row.choice < 0 ? null : row.choice,
      done: row.done,
      orders: content.orders,
      claimed: row.claimed,
    },
    field: {
      progress: row.progress,
      activity: row.activity,
      studies: content.studies.map((study) => {
        const rank = row.studies[study.id] ?? 0;
        // At the highest rank there is no next price, so the last one is shown instead of reading
        // past the end of the list.
        const next = Math.min(rank, TOP_STUDY - 1);
        return { ...study, rank, required: study.required[next], cost: study.cost[next] };
      }),
      level,
      title: TITLES.find(([from]) => level >= from)![1],
      nextXP: experienceFor(level),
      minutes: restOf(realm, row),
    },
    relics: row.relics,
    xp: row.xp,
    catchup: catchesUp(turn, row.xp),
    fastTimers: isFast(realm, me),
    levels: { tech: row.tech, ...levelsOf(world, me) },
    project: row.research ? { end: row.research } : null,
    projects: [project ?? { id: 'tech', level: row.tech, cost: 0, minutes: 0, reason: '' }],
    total: row.total,
    commandXP: row.commandXP,
    level: passLevel(row.xp),
    premium: row.premium,
    stars: row.stars,
    chests: chestsOf(row),
  } satisfies Partial<EconomyState>;
}

/** Simulated commanders take the road, too: their gold comes from somewhere. */
export const habits: readonly Habit[] = [
  {
    weight: { explorer: 4, intensive: 3, regular: 2, casual: 2, industrial: 2, scientist: 2, conqueror: 1 },
    choose(turn) {
      const { me, time } = turn;
      // While the troop rests there is nothing to do, which null says. Otherwise the route with
      // the most gold is taken, the first of them when two are equal; merit is not weighed.
      const row = ventureOf(turn, me.id);
      if (row.ready > time) return null;
      const best = missionsOf(turn, row).reduce((top, mission) => (mission.gold > top.gold ? mission : top));
      return { action: 'economy.mission', id: best.id };
    },
  },
];

/*
 * Holds the orders and the page for sorties, daily contracts, studies, talents and the season's
 * pass. An order reads the commander's row with `ventureOf`, checks it with `must`, and only then
 * moves gold or writes the row through `editVenture`. Sorties feed the counters on which
 * contracts, daily orders, talents and chests depend, and `expeditions` shows that same row beside
 * the content that counts now. The habit sends simulated commanders out through the same sortie
 * order.
 */
import { passLevel } from '../../economy/rules.ts';
import { CHEST_GOLD, TALENT_RANKS, TOP_STUDY } from '../../economy/tables.ts';
import type { EconomyState, PassChest } from '../../snapshot.ts';
import { DAY, MINUTE } from '../clock.ts';
import { exact, listOf as listField, optional, whole as wholeField } from '../fields.ts';
import { charge, pay } from '../people/commanders.ts';
import { must } from '../refusal.ts';
import type { Habit, Orders, Scene, Turn } from '../subject.ts';
import { contentOf } from './content.ts';
import { ROLES, TALENTS, TITLES } from './tables.ts';
import {
  catchesUp,
  climb,
  commandLevel,
  editVenture,
  exert,
  experienceFor,
  isFast,
  keepRelic,
  levelsOf,
  missionsOf,
  projectOf,
  restOf,
  seasonAt,
  seasonDay,
  storyOf,
  talentRank,
  type Venture,
  ventureOf,
  type Waiting,
  waitOf,
} from './ventures.ts';

// Orders --------------------------------------------------------------------------------------------------------------

/** What is offered today must have been seen today. */
function mustBeToday({ realm, time }: Scene, { season, day }: { season: number; day: number }): void {
  // The day alone would not do, because its number comes round again in another season.
  must(
    season === seasonAt(realm, time) && day === seasonDay(realm, time),
    'Cette journée est terminée. Regarde les nouveaux contrats.',
  );
}

/**
 * Limits only the shape of a number. Whether an entry stands at that position is checked by each
 * order, since the lists differ in length.
 */
const index = wholeField(0, 99);
const dayStamp = { season: wholeField(), day: wholeField() };

/**
 * Level 2 of season 1 is "1-2". The page hands out this id and `economy.openChest` compares with
 * it, so both must build it here.
 */
const chestId = (season: number, level: number): string => `${season}-${level}`;

/** All chests of a commander: former seasons' closed ones first. */
function chestsOf(row: Readonly<Venture>): PassChest[] {
  const chest = ({ season, level, stars }: Waiting, opened: boolean): PassChest => ({
    id: chestId(season, level),
    season,
    level,
    gold: CHEST_GOLD,
    stars,
    opened,
  });
  // Asked when the chests are listed, not when a level is reached: buying the pass late still puts
  // a star on the levels before. Waiting chests keep the stars they were stored with.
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
      const row = ventureOf(turn, me.id);
      must(row.ready <= time, 'La troupe se repose encore.');
      // The list holds just the routes open to this commander, so no entry at this position means
      // a route still closed.
      const mission = missionsOf(turn, row)[id];
      must(mission, 'Améliore ton QG pour ouvrir cette route.');
      pay(world, me.id, mission.gold, mission.merit);
      const own = editVenture(turn, me.id);
      // `restOf` counts minutes, while `ready` is the moment from which the next sortie is
      // allowed.
      own.ready = time + waitOf(turn, restOf(realm, row) * MINUTE);
      own.total += 1;
      own.sorties += 1;
      own.commandXP += 1;
      // The contract's progress and the day's activity are not among the counters above; they are
      // left to this call.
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
      // A `choice` below 0 means that no contract is chosen; 0 is the first contract, so a test
      // for truth would be wrong here.
      must(choice < 0 && !done, 'Tu as déjà choisi le contrat du jour.');
      charge(world, me.id, difficulty.cost);
      // Progress starts at 0 on choosing, so sorties made earlier in the day do not count for the
      // contract.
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
      // Read at the time of payment: if an administrator saves other numbers while the contract
      // runs, the new goal and reward apply.
      const difficulty = contentOf(realm).difficulties[id];
      must(difficulty && choice === id, 'Ce contrat n’est pas en cours.');
      must(progress >= difficulty.goal, 'Le contrat n’est pas encore accompli.');
      pay(world, me.id, difficulty.gold, difficulty.merit);
      const own = editVenture(turn, me.id);
      own.done = true;
      keepRelic(own.relics, storyOf(realm, time).relic);
      own.commandXP += difficulty.goal;
      // Comes after `commandXP` has grown, so that it works on the new value.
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
      // Activity is compared and not used up: an activity of 5 meets the standard goals of 2 and
      // of 5, and each order pays once through `claimed`.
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
      // No project means that there is no further level to research.
      const project = projectOf(turn, ventureOf(turn, me.id));
      must(id === 'tech' && project, 'Cette recherche est terminée.');
      // An empty reason lets the project start; any other text is what the commander gets to read.
      must(!project.reason, project.reason);
      charge(world, me.id, project.cost);
      // The end of the research as a moment; 0 stands for none, which the page shows as no running
      // project.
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
      const rank = studies[id] ?? 0;
      must(rank < TOP_STUDY, 'Cette étude est au rang maximal.');
      // Another device may have taken the rank that this page still shows.
      must(price === undefined || price === study.cost[rank], 'Cette étude a progressé. Vérifie son prix.');
      // The current rank is also the position of the next one: for the standard's `trails`, rank 0
      // asks for 3 XP and 40 gold, rank 1 for 30 XP and 110 gold. The XP is only compared, while
      // the gold is spent.
      const required = study.required[rank]!;
      must(xp >= required, `Il faut ${required} XP de passe.`);
      charge(world, me.id, study.cost[rank]!);
      editVenture(turn, me.id).studies[id] = rank + 1;
    },
  },
  'economy.talent': {
    fields: { id: index },
    apply(turn, { id }) {
      const { me, time } = turn;
      const { total, talent, talentAt } = ventureOf(turn, me.id);
      // The rank is 0 until enough sorties are made, and 0 counts as a refusal.
      must(talentRank(total), `Le premier talent s’ouvre après ${TALENT_RANKS[0]} sorties.`);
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
      // Has its own wait beside that of talents, and asks for no number of sorties.
      must(switchAt <= time, 'Tu as changé de spécialité il y a moins d’un jour.');
      Object.assign(editVenture(turn, me.id), { role: id, switchAt: time + waitOf(turn, DAY) });
    },
  },
  'economy.openChest': {
    fields: { ids: listField(exact(20), 400) },
    apply(turn, { ids }) {
      const { world, me } = turn;
      // Collected before anything is written. An id that is absent here is open already, was never
      // reached or does not exist, and all three are refused alike.
      const closed = new Map(
        chestsOf(ventureOf(turn, me.id))
          .filter(({ opened }) => !opened)
          .map((chest) => [chest.id, chest]),
      );
      // The gold below is paid by the length of the list, so an id given twice would be paid
      // twice.
      must(ids.length && new Set(ids).size === ids.length, 'Choisis un coffre.');
      must(
        ids.every((id) => closed.has(id)),
        'Un de ces coffres est déjà ouvert.',
      );
      const own = editVenture(turn, me.id);
      for (const id of ids) {
        const { season, level, stars } = closed.get(id)!;
        // This season's chests stay listed and are marked by their level; a former season's chest
        // is gone once it leaves `waiting`.
        if (season === own.season) own.opened.push(level);
        else own.waiting = own.waiting.filter((entry) => chestId(entry.season, entry.level) !== id);
        own.stars += stars;
      }
      pay(world, me.id, CHEST_GOLD * ids.length);
    },
  },
};

// What is seen --------------------------------------------------------------------------------------------------------

/** Nobody has to choose by the sound of a name. */
function talentLabel({ name, gold, merit, rest }: (typeof TALENTS)[number]): string {
  // Names one effect, the first that is not 0 in the order gold, merit, rest.
  const effect = gold ? `+${gold} or` : merit ? `+${merit} mérite` : `−${rest} min de repos`;
  return `${name} · ${effect} par rang`;
}

/** Everything about expeditions and the pass. */
export function expeditions(turn: Turn) {
  const { realm, world, me, time } = turn;
  const content = contentOf(realm);
  const row = ventureOf(turn, me.id);
  const level = commandLevel(row.commandXP);
  const project = projectOf(turn, row);
  // A talent below 0 leaves its field out and a contract below 0 becomes null, so the page never
  // sees the negative mark. With nothing left to research, a project without cost or time still
  // shows the level reached.
  return {
    season: row.season,
    day: seasonDay(realm, time),
    roles: [...ROLES],
    role: row.role,
    talents: TALENTS.map(talentLabel),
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
        // At the top rank there is no next entry, so the last one stays on show: with three ranks,
        // rank 3 reads position 2.
        const next = Math.min(rank, TOP_STUDY - 1);
        return { ...study, rank, required: study.required[next]!, cost: study.cost[next]! };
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
    weight: { explorer: 4, intensive: 6, regular: 2, casual: 2, industrial: 2, scientist: 2, conqueror: 1 },
    choose(turn) {
      const { me, time } = turn;
      const row = ventureOf(turn, me.id);
      // No order while the troop rests, since the sortie would be refused.
      if (row.ready > time) return null;
      // Those who play a lot do it for their rank.
      const aim = me.behaviour === 'intensive' ? 'merit' : 'gold';
      // On a tie the earlier route wins. Going by the standard's rewards alone, with all six
      // routes open, gold picks the last route with 11 and merit the third with 4. There is no
      // start value, so the list must hold at least one route.
      const best = missionsOf(turn, row).reduce((top, mission) => (mission[aim] > top[aim] ? mission : top));
      return { action: 'economy.mission', id: best.id };
    },
  },
];

/*
 * Keeps one record a commander for exploring, harvesting, helping allies, visiting their towns and
 * moving the city. Orders read that record through today, which empties the daily lists once the
 * day has changed, check their conditions, and write back through note. Exploring comes first,
 * because harvesting and moving both ask for an explored sector. The view reads the same record,
 * so the remaining counts that players see follow the limits that the orders enforce.
 */
import { HARVEST } from '../../ground/encounters.ts';
import type { CityVisit } from '../../snapshot.ts';
import { harvestGold, PLACES_A_SECTOR, SECTOR_FULL, SECTORS, SETTLED_HOURS } from '../../ground/geometry.ts';
import { GIFT } from '../../world/visit/tables.ts';
import { pick } from '../chance.ts';
import { type Checks, listOf, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { dayAt, HOUR } from '../clock.ts';
import { whole as wholeField } from '../fields.ts';
import { CAPACITY, type Commander, pay } from '../people/commanders.ts';
import { honour } from '../people/honours.ts';
import { edit, insert, listBy, read, remember, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Habit, Orders, Scene, View } from '../subject.ts';
import { armiesOf } from './armies.ts';
import { tell } from './news.ts';
import { simulatedTown } from './town.ts';

/** What a commander does by hand on the map, under the commander's number. */
interface Fieldwork extends Row {
  /**
   * Sectors this commander has explored. The list outlives the day and only grows.
   */
  explored: number[];
  /** The day that the next two lists are about. */
  day: number;
  /**
   * Sectors harvested on that day; its length is what counts against the daily limit.
   */
  harvested: number[];
  /** Cities helped. */
  helped: number[];
  /** When the city may move again. */
  move: number;
  /** The ally whose town is being looked at, or 0. */
  guest: number;
}

export interface Tables {
  fieldwork: Fieldwork;
}

export const tables: Checks<Tables> = {
  fieldwork: {
    explored: listOf(whole),
    day: whole,
    harvested: listOf(whole),
    helped: listOf(whole),
    move: whole,
    guest: whole,
  },
};

/**
 * For one commander a day, over all sectors together; each sector also yields only once a day.
 */
const HARVESTS = 5;
const GIFTS = 3;

/**
 * These empty lists are shared by all who have no record yet, so a list must be replaced by a new
 * one and never pushed to.
 */
const START: Omit<Fieldwork, 'id'> = { explored: [], day: 0, harvested: [], helped: [], move: 0, guest: 0 };

/** A commander's record as it counts today. */
function today({ realm, world, time }: Scene, player: number): Readonly<Fieldwork> {
  // Reading creates no record: somebody who has done nothing gets the defaults under their own
  // number.
  const row = world.fieldwork[player] ?? { id: player, ...START };
  const day = dayAt(realm, time);
  // The reset happens in a copy, so looking at the map writes nothing. What was explored, the
  // moving time and the guest are carried over from earlier days.
  return row.day === day ? row : { ...row, day, harvested: [], helped: [] };
}

function note(scene: Scene, player: number, change: Partial<Fieldwork>): void {
  const { world } = scene;
  // Starts from today's state and not from the stored row, so the first change of a day also drops
  // yesterday's lists for good.
  const row = { ...today(scene, player), ...change };
  if (world.fieldwork[player]) Object.assign(edit(world, 'fieldwork', player), row);
  else insert(world, 'fieldwork', row);
}

/** Slot numbers of a sector's four places, as the map lays them out. */
const places = (sector: number): number[] =>
  Array.from({ length: PLACES_A_SECTOR }, (_, k) => {
    // The index n differs for each pair of sector and k, as k moves it on by a whole map.
    const n = sector - 1 + SECTORS * k;
    // The product is negative while n is below 249, and % keeps that sign. For sector 1 and k = 0
    // it is 273 * -249 = -67977, so CAPACITY is added and the remainder taken again to land
    // between 0 and CAPACITY - 1.
    return (((273 * (n - 249)) % CAPACITY) + CAPACITY) % CAPACITY;
  });

/**
 * Simulated commanders occupy their slots too, so the set covers everybody.
 */
const takenSlots = (world: World): Set<number> =>
  remember(world, 'slots', ['commanders'], () => new Set(Object.values(world.commanders).map(({ slot }) => slot)));

/** Why a city cannot move anywhere now. */
const moveBlock = (world: World, player: number): string =>
  armiesOf(world, player).length ? 'Rappelle d’abord tes détachements.' : '';

/**
 * The caller's own alliance is tested first, or two commanders without one would pass as allies. A
 * commander passes as their own ally here, so an order that must exclude that checks it itself.
 */
function ally(world: World, me: Readonly<Commander>, player: number): Readonly<Commander> {
  const friend = world.commanders[player];
  must(friend && me.alliance && friend.alliance === me.alliance, 'Cette cité n’est pas de ton alliance.');
  must(friend.hq > 0, 'Cette cité n’est pas encore fondée.');
  return friend;
}

export const orders: Orders = {
  'world.explore': {
    fields: { sector: wholeField(1, SECTORS) },
    apply(turn, { sector }) {
      const { world, me } = turn;
      const { explored } = today(turn, me.id);
      must(!explored.includes(sector), 'Ce secteur est déjà exploré.');
      note(turn, me.id, { explored: [...explored, sector] });
      sendHome(world, me.id, { journal: 'exploredWorld' });
    },
  },
  'world.harvest': {
    fields: { sector: wholeField(1, SECTORS) },
    apply(turn, { sector }) {
      const { world, me } = turn;
      const { explored, harvested } = today(turn, me.id);
      must(explored.includes(sector), 'Explore d’abord ce secteur.');
      must(!harvested.includes(sector), 'Récolte terminée ici pour aujourd’hui.');
      // With five sectors harvested, 5 < 5 fails and the sixth is refused.
      must(harvested.length < HARVESTS, 'Reviens demain pour récolter.');
      note(turn, me.id, { harvested: [...harvested, sector] });
      pay(world, me.id, harvestGold(sector));
      sendHome(world, me.id, { goods: HARVEST, journal: 'harvestedWorld' });
    },
  },
  'world.help': {
    fields: { player: wholeField(1) },
    apply(turn, { player }) {
      const { world, me } = turn;
      // Needed before ally, which would let a commander's own city through.
      must(player !== me.id, 'Choisis la cité d’un allié.');
      ally(world, me, player);
      const { helped } = today(turn, me.id);
      must(!helped.includes(player), 'Aide déjà envoyée aujourd’hui.');
      // The limit counts what the giver sends; nothing here limits how many gifts one city
      // receives from different allies.
      must(helped.length < GIFTS, 'Limite quotidienne atteinte.');
      note(turn, me.id, { helped: [...helped, player] });
      sendHome(world, player, { goods: GIFT });
      tell(turn, player, `${me.name} t’offre ${GIFT.food} vivres et ${GIFT.metal} métal.`);
      sendHome(world, me.id, { journal: 'helpedWorld' });
      honour(world, me.id, 'support');
    },
  },
  'world.visit': {
    fields: { player: wholeField(1) },
    apply(turn, { player }) {
      ally(turn.world, turn.me, player);
      // Only the choice is stored. The view builds the town at each look, and the choice stays
      // until another visit replaces it.
      note(turn, turn.me.id, { guest: player });
    },
  },
  'world.move': {
    fields: { sector: wholeField(1, SECTORS) },
    apply(turn, { sector }) {
      const { world, me, time } = turn;
      const block = moveBlock(world, me.id);
      // The same text is condition and message: empty means that nothing holds the city back.
      must(!block, block);
      const { explored, move } = today(turn, me.id);
      must(move <= time, 'Ta cité a déjà déménagé aujourd’hui.');
      must(explored.includes(sector), 'Explore ce secteur avant de déplacer ta cité.');
      // Owner 0 is neutral land.
      must([0, me.alliance].includes(read(world, 'lands', sector).owner), 'Choisis une terre neutre ou alliée.');
      // Without this, a city could spend its move on another of the four places in its own sector.
      must(!places(sector).includes(me.slot), 'Ta cité est déjà ici.');
      // Takes the first free place in the order of places.
      const slot = places(sector).find((place) => !takenSlots(world).has(place));
      // Compared with undefined because slot 0 is a possible place and would count as false.
      must(slot !== undefined, SECTOR_FULL);
      edit(world, 'commanders', me.id).slot = slot;
      note(turn, me.id, { move: time + SETTLED_HOURS * HOUR });
    },
  },
};

/** An ally's town as guests see it: looks and levels, nothing else of the private record. */
function town(scene: Scene, me: Readonly<Commander>, player: number): CityVisit | undefined {
  const { world } = scene;
  const host = world.commanders[player];
  // Checked again at each look, since either commander may have changed alliance after the visit
  // was stored.
  if (!host || !me.alliance || host.alliance !== me.alliance || !host.hq) return undefined;
  const { helped } = today(scene, me.id);
  // Mirrors the conditions of world.help, so the offer disappears after a gift to this ally or
  // after the third gift of the day.
  const help = player !== me.id && !helped.includes(player) && helped.length < GIFTS;
  // Commanders without an account get a town generated from their commander record instead of one
  // read from a stored city.
  if (!host.account) return { ...simulatedTown(host), id: player, help };
  const note = world.cities[player]?.note;
  if (!note?.looks) return undefined;
  const { looks } = note;
  // The looks decide which buildings appear, and the city's own record gives the level where it
  // has one: 3 in the looks and 4 in the record shows 4. The plaza's levels are spread last and
  // win over both.
  const levels = Object.entries(looks.buildings).map(([id, level]) => [id, note.buildings[id] ?? level] as const);
  return { ...looks, id: player, help, buildings: { ...Object.fromEntries(levels), ...looks.plaza.levels } };
}

export const view: View = {
  world(look) {
    const { world, me } = look;
    const { explored, harvested, helped, move, guest } = today(look, me.id);
    return {
      field: {
        explored,
        harvested,
        remaining: HARVESTS - harvested.length,
        helped,
        helpLeft: GIFTS - helped.length,
      },
      move: { reason: moveBlock(world, me.id), remaining: move > look.time ? 0 : 1, until: move },
      visit: guest ? town(look, me, guest) : undefined,
    };
  },
};

export const habits: readonly Habit[] = [
  {
    // They help the people of their alliance: nobody counts what reaches each other.
    weight: { collaborative: 3, regular: 1, industrial: 1 },
    choose({ world, me }) {
      if (!me.alliance) return null;
      // Helpers choose only founded cities of people with an account. Today's limits are left to
      // the order's own checks.
      const people = listBy(world, 'commanders', 'alliance', me.alliance).filter(({ account, hq }) => account && hq);
      return people.length ? { action: 'world.help', player: pick(world, people).id } : null;
    },
  },
];

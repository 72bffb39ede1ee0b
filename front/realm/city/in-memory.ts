/*
 * Plays a city's part with functions that take a CityNote and return a new or unchanged one,
 * without writing to the one they got. A wish uses its item first and then lends soldiers from the
 * resulting note; a parcel adds its soldiers and goods. Only the tending of cities writes to the
 * world: it stores each note through takeNote and deletes the parcel that it has just counted.
 */
import { CRATE } from '../../../shared/city-numbers.ts';
import { list, read, type Realm, remove, worlds } from '../record.ts';
import { must, Refusal } from '../refusal.ts';
import { type CityAnswer, type CityNote, type CityWish, type Lent, type Parcel, takeNote, type Team } from './city.ts';

/**
 * A city that is nothing but its note: for tests, and wherever no city thread stands behind a commander. It lends,
 * takes back and uses up by the same contract as the real one.
 */
export const founded = (): CityNote => ({
  free: 60,
  worth: worth(60),
  hourly: 0,
  squads: [],
  captains: [],
  stocks: {
    food: 200,
    metal: 200,
    cores: 0,
    tickets: 0,
    itemTargets: { build: [], study: [], module: [] },
    jobs: [],
    wounded: 0,
    healing: 0,
    last: '',
  },
  buildings: { hq: 1 },
});

/**
 * Each soldier is worth 1 here, so entry n − 1 is n. With more than 400 free the table is shorter
 * than `free`, and worthOf fills the rest from the average.
 */
const worth = (free: number): number[] => Array.from({ length: Math.min(free, 400) }, (_, n) => n + 1);

/**
 * The length of `worth` follows from `free`, so the two must change together.
 */
const withFree = (note: CityNote, free: number): CityNote => ({ ...note, free, worth: worth(free) });

function teamOf({ squads }: CityNote, { squad }: NonNullable<CityWish['soldiers']>): Team | undefined {
  if (!squad) return undefined;
  const found = squads.find(({ army }) => army === squad.army);
  must(found, 'Choisis une escouade valide.');
  must(found.ready, 'Ces héros sont déjà en mission. Choisis une autre escouade.');
  // Joined ids compare the order too: 3,5 does not match 5,3.
  must(found.ids.join() === squad.ids.join(), 'La formation a changé. Vérifie les héros avant le départ.');
  const { army, name, heroes, ids } = found;
  return { army, name, heroes, ids };
}

function lend(note: CityNote, soldiers: NonNullable<CityWish['soldiers']>): CityAnswer & { lent: Lent } {
  // Returning soldiers count before the check: with 10 free and 20 coming back, 25 may leave and 5
  // stay.
  const free = note.free + (soldiers.back?.count ?? 0);
  must(soldiers.count >= 1 && soldiers.count <= free, 'Effectif indisponible dans la cité.');
  const { count } = soldiers;
  const lent: Lent = { count, power: count, roster: {} };
  const team = teamOf(note, soldiers);
  if (team) lent.team = team;
  return { lent, note: withFree(note, free - count) };
}

function use(note: CityNote, item: NonNullable<CityWish['item']>): CityNote {
  const { stocks } = note;
  if (item.id === 'ration')
    return { ...note, stocks: { ...stocks, food: stocks.food + CRATE.food, metal: stocks.metal + CRATE.metal } };
  // An unknown id, or an inherited name such as "constructor", gets an empty list and is refused
  // below.
  const targets = Object.hasOwn(stocks.itemTargets, item.id)
    ? stocks.itemTargets[item.id as keyof typeof stocks.itemTargets]
    : [];
  must(
    targets.some(({ key }) => key === item.target),
    'Cible indisponible ou déjà modifiée. Ton objet est conservé.',
  );
  return note;
}

/** Does all that an order wants, or says why not. */
export function grantWish(note: CityNote, wish: CityWish): CityAnswer | { refused: string } {
  try {
    // Both steps work on copies, so a refusal while lending also drops what the item did.
    const used = wish.item ? use(note, wish.item) : note;
    return wish.soldiers ? lend(used, wish.soldiers) : { note: used };
  } catch (error) {
    // Only a refusal is an answer to the player; other errors go on to the caller.
    if (error instanceof Refusal) return { refused: error.message };
    throw error;
  }
}

/** Takes in what came home. */
export function unpack(note: CityNote, { soldiers, goods }: Omit<Parcel, 'id' | 'commander'>): CityNote {
  const stocks = { ...note.stocks };
  for (const kind of ['food', 'metal', 'cores', 'tickets'] as const) stocks[kind] += goods?.[kind] ?? 0;
  // The new stocks must come last, because withFree carries the old ones along.
  return { ...withFree(note, note.free + (soldiers?.count ?? 0)), stocks };
}

/** Founds the cities that are missing and lets every parcel arrive. */
export function tendCities(realm: Realm, time: number): void {
  for (const world of worlds(realm)) {
    for (const { id, account } of list(world, 'commanders')) {
      // Missing cities come first, so that the parcels below find a note to be added to.
      if (account && !world.cities[id]) takeNote(world, id, founded(), time);
    }
    for (const parcel of list(world, 'parcels')) {
      // The note is read anew for each parcel, so several for one commander add up. The parcel
      // counter stays as it was; removing the row is what keeps it from counting twice.
      takeNote(world, parcel.commander, unpack(read(world, 'cities', parcel.commander).note, parcel), time);
      remove(world, 'parcels', parcel.id);
    }
  }
}

import type { WorldTeam } from '../../../classic/frontier/ground/records.ts';
import { armiesOf } from '../map/armies.ts';
import { charge, seated } from '../people/commanders.ts';
import { attempt, edit, game, listBy, read, type Realm, remember, remove, type World } from '../record.ts';
import { must } from '../refusal.ts';
import { type CityNote, type Parcel, sendHome, takeNote } from './city.ts';

/** What the cities' own host needs to know of the strategic worlds, and may change in them. */

/** A player's city: its world, its commander's number there, and a name of its own for each game. */
export interface City {
  id: string;
  world: number;
  commander: number;
  name: string;
}

/** The world that a city lies in: there is no city without one. */
const worldOf = (realm: Realm, world: number): World => realm.worlds[world]!;

/** Gold of the world for one resupply, and the least that it brings. */
const COST = 20;
const LEAST = 100;

/** What food, and as much metal, costs when it is bought with the gold of the world: an hour of the city's own work. */
export function supplyFor(realm: Realm, { world, commander }: Pick<City, 'world' | 'commander'>) {
  const hourly = worldOf(realm, world).cities[commander]?.note.hourly ?? 0;
  return { cost: COST, amount: Math.max(LEAST, hourly) };
}

/** A new game gives everybody a new city, so its number is part of the name. */
const cityId = (realm: Realm, world: number, commander: number): string =>
  `${game(realm).generation}.${world}.${commander}`;

/** The city of the commander that an account plays now. */
export function cityOfAccount(realm: Realm, account: number): City | undefined {
  const seat = seated(realm, account);
  return seat && cityOf(realm, seat.world.id, seat.me.id);
}

/** A simulated commander has none. */
export function cityOf(realm: Realm, world: number, commander: number): City | undefined {
  const row = realm.worlds[world]?.commanders[commander];
  return row?.account ? { id: cityId(realm, world, commander), world, commander, name: row.name } : undefined;
}

/** The city of this name, if the present game has it. */
export function cityNamed(realm: Realm, id: string): City | undefined {
  const [generation, world = 0, commander = 0] = id.split('.').map(Number);
  return generation === game(realm).generation ? cityOf(realm, world, commander) : undefined;
}

/** What comes from the strategic side: parcels that wait, by number, and how the world treats the commander. */
export interface Delivery {
  parcels: readonly Parcel[];
  /** Teams that serve in the world. */
  teams: readonly WorldTeam[];
  /** An administrator's own waits last two seconds. */
  fast: boolean;
}

/** What waits for a city. The same record as long as nothing changes. */
export function deliveryFor(realm: Realm, { world, commander }: City): Delivery {
  const place = worldOf(realm, world);
  const fast = !!realm.common.seats[read(place, 'commanders', commander).account]?.fast;
  return remember(place, `delivery/${commander}/${fast}`, ['parcels', 'armies'], () => ({
    parcels: [...listBy(place, 'parcels', 'commander', commander)],
    teams: teamsOf(place, commander),
    fast,
  }));
}

const teamsOf = (world: World, commander: number): WorldTeam[] =>
  armiesOf(world, commander).flatMap(({ lent, phase, sector }) =>
    lent.team ? [{ army: lent.team.army, ids: lent.team.ids, phase, sector: String(sector) }] : [],
  );

/** Keeps what the city tells of itself; it has taken in all parcels up to this one. */
export function hearOf(realm: Realm, { world, commander }: City, note: CityNote, time: number, parcel: number): void {
  takeNote(worldOf(realm, world), commander, note, time, parcel);
}

/** What a sound copy of the city holds need not wait any longer. */
export function arrived(realm: Realm, { world, commander }: City, upTo: number): void {
  const place = worldOf(realm, world);
  for (const { id } of listBy(place, 'parcels', 'commander', commander)) if (id <= upTo) remove(place, 'parcels', id);
}

export const generationOf = (realm: Realm): number => game(realm).generation;

export const goldOf = (realm: Realm, { world, commander }: City): number =>
  worldOf(realm, world).purses[commander]?.gold ?? 0;

/** Buys food and metal with the gold of the world; refuses when it is short. */
export function resupply(realm: Realm, city: City, time: number): void {
  const { world, commander } = city;
  const { cost, amount } = supplyFor(realm, city);
  const place = worldOf(realm, world);
  must(place.purses[commander], 'Choisis d’abord un monde.');
  attempt(realm, () => {
    charge(place, commander, cost);
    sendHome(place, commander, { goods: { food: amount, metal: amount } });
    edit(place, 'purses', commander).seen = time;
  });
}

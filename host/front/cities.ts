/** The cities behind the commanders of the strategic worlds, as far as orders of those worlds touch them. */
import { type CityAnswer, type CityWish, takeNote } from '../../front/realm/city.ts';
import { founded, grantWish, unpack } from '../../front/realm/city-in-memory.ts';
import { list, type Realm, remove, worlds } from '../../front/realm/record.ts';

/** What a city did for an order. It stands still until it hears what became of that order. */
export interface Deed {
  answer: CityAnswer;
  done(): void;
  undo(): void;
}

export interface Cities {
  ask(world: number, commander: number, wish: CityWish): Promise<Deed | { refused: string }>;
  /** Brings home what waits for cities; a change of the realm, to be stored. */
  deliver(): void;
}

/** Cities that are nothing but the notes that the worlds keep of them. */
export function notedCities(realm: () => Realm): Cities {
  const noteOf = (world: number, commander: number) => realm().worlds[world]?.cities[commander]?.note ?? founded();
  return {
    async ask(world, commander, wish) {
      const answer = grantWish(noteOf(world, commander), wish);
      return 'refused' in answer ? answer : { answer, done() {}, undo() {} };
    },
    deliver() {
      const { time } = realm().common.game[1]!;
      for (const world of worlds(realm()))
        for (const parcel of list(world, 'parcels')) {
          takeNote(world, parcel.commander, unpack(noteOf(world.id, parcel.commander), parcel), time);
          remove(world, 'parcels', parcel.id);
        }
    },
  };
}

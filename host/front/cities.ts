/** The cities behind the commanders of the strategic worlds, as far as orders of those worlds touch them. */
import type { CityAnswer, CityWish } from '../../front/realm/city.ts';
import { founded, grantWish, tendCities } from '../../front/realm/city-in-memory.ts';
import type { Realm } from '../../front/realm/realm.ts';

/** What a city did for an order. It stands still until it hears what became of that order. */
export interface Deed {
  answer: CityAnswer;
  done(): void;
  undo(): void;
}

export interface Cities {
  ask(world: number, commander: number, wish: CityWish): Promise<Deed | { refused: string }>;
  /** Brings home what waits for cities; a change of the realm, to be stored. */
  deliver(time: number): void;
}

/** Cities that are nothing but the notes that the worlds keep of them. */
export function notedCities(realm: () => Realm): Cities {
  return {
    async ask(world, commander, wish) {
      const note = realm().worlds[world]?.cities[commander]?.note ?? founded();
      const answer = grantWish(note, wish);
      return 'refused' in answer ? answer : { answer, done() {}, undo() {} };
    },
    deliver: (time) => tendCities(realm(), time),
  };
}

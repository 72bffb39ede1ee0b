/** The worlds as somebody sees them who chooses one. */
import { commanderIn, freePlaces } from '../people/commanders.ts';
import { weekAt, WEEKS_IN_SEASON } from '../clock.ts';
import { about, list, type World, worlds } from '../record.ts';
import type { View } from '../subject.ts';
import { infectionOf } from '../war/outbreak.ts';
import { rivalOf } from '../war/pairing.ts';

/** With so few places left, the operator has time to open another world. */
const FEW = 100;
/** Worlds of which the operator has heard so. */
const crowded = new WeakSet<World>();

export function warnOfCrowd(world: World, tell?: (what: string) => void): void {
  const free = freePlaces(world);
  if (free > FEW || crowded.has(world)) return;
  crowded.add(world);
  tell?.(`world ${world.id}, ${about(world).name}, is nearly full; places left: ${free}`);
}

export const view: View = {
  desk: ({ realm, actor, time }) => {
    const week = (weekAt(realm, time) % WEEKS_IN_SEASON) + 1;
    return {
      worlds: worlds(realm).map((world) => {
        const rival = rivalOf(realm, world);
        return {
          id: world.id,
          name: about(world).name,
          count: list(world, 'commanders').length,
          joined: !!commanderIn(world, realm.common.seats[actor.account]),
          alliances: list(world, 'alliances').length,
          rival: rival && about(rival).name,
          infection: infectionOf(world),
          week,
        };
      }),
    };
  },
};

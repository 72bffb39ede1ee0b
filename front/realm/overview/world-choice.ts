/** The worlds as somebody sees them who chooses one. */
import { weekAt, WEEKS_IN_SEASON } from '../clock.ts';
import { list, worlds } from '../record.ts';
import type { View } from '../subject.ts';
import { infectionOf } from '../war/outbreak.ts';
import { rivalOf } from '../war/pairing.ts';

export const view: View = {
  desk: ({ realm, actor, time }) => {
    const week = (weekAt(realm, time) % WEEKS_IN_SEASON) + 1;
    return {
      worlds: worlds(realm).map((world) => ({
        id: world.id,
        name: world.about[1].name,
        count: list(world, 'commanders').length,
        joined: !!world.commanders[realm.common.seats[actor.account]?.commanders[world.id]],
        alliances: list(world, 'alliances').length,
        rival: rivalOf(realm, world)?.about[1].name,
        infection: infectionOf(world),
        week,
      })),
    };
  },
};

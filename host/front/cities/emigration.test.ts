/*
 * Moves commanders of one mid-season campaign into cities of their own and plays each city for a
 * few minutes, checking that the town came along and the old ties did not.
 */
import { expect, it } from 'vitest';
import { act } from '../../../classic/frontier/engine/act.ts';
import { migrate } from '../../../classic/frontier/engine/migrate.ts';
import type { World } from '../../../classic/frontier/ground/records.ts';
import { view } from '../../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../../classic/frontier/engine/world-step.ts';
import { midSeason, START } from '../../../tools/play/board.ts';
import { emigrate } from './emigration.ts';

it('brings any classic commander into a world of their own that loads and plays on', () => {
  const old = midSeason(3, 1);
  for (const former of old.players.slice(0, 3)) {
    const w = emigrate(JSON.stringify(old), former.id, START)!;
    const p = w.players[0]!;
    expect([p.troops, p.buildings, p.heroes]).toEqual([former.troops, former.buildings, former.heroes]);
    // Alliance and reports come from the fresh seat, not from the former commander.
    expect([w.season, w.time, p.alliance, p.reports]).toEqual([old.season, old.time, null, []]);
    for (let minute = 0; minute < 5; minute++) {
      tick(w, 60);
      act(w, former.id, { type: 'train' });
      view(w, former.id);
      // Migrating a JSON copy shows that each minute's state would load again, and leaves the
      // world being played untouched.
      migrate(JSON.parse(JSON.stringify(w)) as World, START);
    }
  }
  expect(emigrate(JSON.stringify(old), 'nobody', START)).toBeNull();
});

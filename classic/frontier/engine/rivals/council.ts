import { cityCouncil } from '../../alliance/city-war/rivals.ts';
import * as room from '../../alliance/room/rules.ts';
import { sendHome } from '../../battles/rally/columns.ts';
import { dispatch } from '../../battles/rally/rules.ts';
import { botExpansion } from '../../territory/expansion/rules.ts';
import { away, free } from '../../numbers/armies.ts';
import { ally, player, tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../services.ts';
import { grow } from './growth.ts';
import { assignCaptains } from './placement.ts';
import { raidCouncil } from './raids.ts';
import { contribution, GUARD_ARMY } from './support.ts';
import { rivals } from '../../numbers/rivals/tables.ts';

const INTERVAL = 2;
const GROWTH_TURN = 30;

/** The computer commanders' turn, every 2 s while a human is seated. */
export function council(w: World): void {
  w.nextCouncil = w.time + INTERVAL;
  room.tick(w, services);
  cityCouncil(w, services);
  for (const bot of w.bots) {
    keepCaptains(w, bot);
    // A rival that is several turns behind catches up one turn a council.
    if ((bot.nextGrowth ?? 0) <= w.time) {
      bot.nextGrowth = (bot.nextGrowth ?? w.time) + GROWTH_TURN;
      grow(w, bot);
    }
    defendAlly(w, bot);
  }
  for (const faction of w.botAlliances) {
    raidCouncil(
      w,
      faction,
      w.bots.filter(({ alliance }) => alliance === faction.id),
    );
  }
  for (const bot of w.bots) botExpansion(w, bot, services);
}

/** A faction's rival takes its own captains back as soon as it is at home. */
function keepCaptains(w: World, bot: Commander): void {
  const team = rivals.find(({ id }) => id === bot.alliance)?.bots.find(({ name }) => name === bot.name)?.captains;
  if (!team || (team.length === bot.squad.length && team.every((id, i) => id === bot.squad[i]))) return;
  if (!away(w, bot.id)) assignCaptains(bot, team);
}

/** A rival guards a threatened ally, one at a time, and goes home when the threat is over. */
export function defendAlly(w: World, p: Commander): void {
  const guard = w.marches.find(({ id, kind }) => id === p.id && (kind === 'reinforce' || kind === 'guard'));
  if (guard) {
    if (!guard.requested && !w.rallies.some(({ tile }) => tile === guard.tile)) sendHome(w, guard);
    return;
  }
  const threat = w.rallies.find(({ tile }) => {
    const dismissed = p.dismissed?.home === tile && p.dismissed.until > w.time;
    return tile !== p.home && !dismissed && ally(p, player(w, tileOf(w, tile).owner));
  });
  if (!threat) return;
  dispatch(w, p, { type: 'reinforce', tile: threat.tile, count: contribution(free(w, p), 0.48) }, GUARD_ARMY);
}

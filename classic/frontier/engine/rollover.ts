/*
 * Closes the running season and opens the next one on the same World, changed in place. The order
 * matters: the chronicle, the ranking and the archive come before the scores are zeroed, then
 * everything under way is dropped and each commander gets a prize and a message. Size, calendar
 * and map are renewed after that, and the new season's fronts, rivals and missions follow once the
 * map is there.
 */
import * as cityWar from '../alliance/city-war/rules.ts';
import * as commandPost from '../alliance/command-post/fronts.ts';
import { cancelDiplomacy } from '../alliance/embassy/rules.ts';
import { spawn } from '../battles/titan/rules.ts';
import * as freight from '../events/freight/rules.ts';
import * as isles from '../events/isles/turn.ts';
import { rolloverMissions } from '../missions/journal/rules.ts';
import * as astrolabe from '../progression/astrolabe/rules.ts';
import * as chronicle from '../territory/chronicle/rules.ts';
import { archiveSeason, finalizeSeason } from '../territory/season/archive.ts';
import { seasonOrder } from '../ground/sides.ts';
import * as season from '../territory/season/state.ts';
import { missions } from '../numbers/daily-challenges.ts';
import { WORLD_SIDE } from '../ground/geography.ts';
import { invasionRest } from './invasions.ts';
import { everyone, factions } from '../ground/lookups.ts';
import { tell } from '../ground/messages.ts';
import type { World } from '../ground/records.ts';
import { placeRivals } from './rivals/placement.ts';
import { services } from './services.ts';
import { map, SEASON } from './world-creation.ts';

const SEASONS_KEPT = 30;
const PRIZE = 40;
const CONSOLATION = 10;

/** Ends the season and starts the next one: a new board, fresh scores; towns, armies and alliances stay. */
export function rollover(w: World): void {
  chronicle.record(w, true);
  isles.fresh(w);
  commandPost.fresh(w);
  freight.pool(w).trucks = [];
  cancelDiplomacy(w, services);

  // The winner is named before any score is cleared.
  const [winner] = seasonOrder(w);
  archiveSeason(w, winner);
  // Newest first and cut at 30, so a 31st entry pushes out the oldest; without a winner the
  // history stays as it is.
  if (winner)
    w.history = [{ season: w.season, name: winner.name, score: winner.score }, ...w.history].slice(0, SEASONS_KEPT);
  const champion = winner && winner.score > 0 ? winner.id : null;

  // Whatever was on its way counts as home again, without losses and without loot.
  w.battles = [];
  w.marches = [];
  w.rallies = [];
  w.withdrawals = [];
  for (const p of everyone(w)) {
    // A commander without an alliance competes under their own id. With a best score of 0 the
    // champion is null, and everybody gets 10 instead of 40.
    const won = champion !== null && (p.alliance ?? p.id) === champion;
    const prize = won ? PRIZE : CONSOLATION;
    p.shieldUntil = 0;
    p.cores += prize;
    p.score = 0;
    p.missions = missions();
    p.looted = [];
    tell(
      w,
      p,
      `${won ? 'Saison remportée ! ' : 'Nouvelle saison · '}+${prize} cristaux`,
      `${won ? 'Season won! ' : 'New season · '}+${prize} crystals`,
    );
  }
  for (const alliance of factions(w)) {
    alliance.score = 0;
    alliance.war = null;
  }

  w.w = w.h = WORLD_SIDE;
  w.duration = SEASON;
  w.season += 1;
  astrolabe.rollover(w);
  w.left = w.duration;
  // Play time is not set back here, so this counts from the running w.time, not from zero.
  w.nextAI = w.time + invasionRest(w);
  map(w);

  cityWar.fresh(w);
  placeRivals(w);
  season.fresh(w);
  rolloverMissions(w);
  finalizeSeason(w);
  spawn(w, true);
}

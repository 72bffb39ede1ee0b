/** A commander of a classic campaign moves with the whole town into a city inside the main front. */
import { resume } from '../../../classic/frontier/engine/resume.ts';
import { createWorld, join } from '../../../classic/frontier/engine/world-creation.ts';
import { pick } from '../../../classic/frontier/ground/lookups.ts';
import type { Commander, World } from '../../../classic/frontier/ground/records.ts';
import { moveIn } from './hall.ts';

/** What belongs to the place that is left: home, alliance, sieges, reports, radar and the alliance's room. */
const LEFT_BEHIND = [
  'home',
  'alliance',
  'leaveAsked',
  'boundUntil',
  'enlistedAt',
  'score',
  'looted',
  'missions',
  'notice',
  'reports',
  'offline',
  'lastAway',
  'shieldUntil',
  'raidsAfter',
  'resting',
  'guardReady',
  'rallyReady',
  'lastRaid',
  'cohesionClaims',
  'replayIds',
  'selectedReplay',
  'siegeLosses',
  'defenseRecord',
  'garrison',
  'radarLog',
  'roomState',
  'governor',
  'objective',
  'crownedSeason',
  'reviewSeason',
  'reviewUntil',
  'shipping',
  'worldAway',
  'worldTeams',
] as const satisfies (keyof Commander)[];

/** Moments of a new world that follow its play time. */
const AHEAD = ['nextAI', 'nextScore', 'nextCrystal', 'nextCouncil'] as const;

/** The city's own world, at the season and time of the campaign that it comes from; null when nobody sits there. */
export function emigrate(campaign: string, seat: string, date: number): World | null {
  const old = JSON.parse(campaign) as World;
  resume(old, date);
  const former = pick(old.players, seat);
  if (!former) return null;

  const w = createWorld(old.seed, date, { individualCity: true });
  const { time, season, duration, left, excused } = old;
  Object.assign(w, { time, season, duration, left, excused });
  for (const moment of AHEAD) if (Number.isFinite(w[moment])) w[moment] += time;

  const p = join(w, former.id, former.name, former.color)!;
  const kept = Object.fromEntries(LEFT_BEHIND.map((field) => [field, p[field]]));
  Object.assign(p, former, kept);
  for (const field of LEFT_BEHIND) if (p[field] === undefined) delete (p as Partial<Commander>)[field];
  moveIn(w, p);
  return w;
}

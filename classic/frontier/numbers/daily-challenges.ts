import { inTurn } from '../../../shared/arithmetic.ts';
import type { Commander, DailyEvent, SeasonMission, World } from '../ground/records.ts';
import { day } from '../ground/lookups.ts';

/** The third challenge, by day number modulo 4. */
const ROTATING = [
  ['build', 1],
  ['guard', 2],
  ['train', 8],
  ['elite', 1],
] as const;

const challenge = (id: string, goal: number, cores: number, tickets: number): DailyEvent => ({
  id,
  goal,
  progress: 0,
  claimed: false,
  cores,
  tickets,
});

const mission = (id: string, goal: number, reward: number): SeasonMission => ({
  id,
  goal,
  reward,
  progress: 0,
  claimed: false,
});

/** A fresh set of season missions. */
export const missions = (): SeasonMission[] => [
  mission('wins', 4, 14),
  mission('train', 40, 12),
  mission('land', 9, 20),
  mission('elite', 5, 24),
  mission('guard', 4, 16),
];

/** Replaces the challenges of another day by today's. */
export function refreshEvents(w: Pick<World, 'clock'>, p: Pick<Commander, 'eventDay' | 'events'>): void {
  const today = day(w);
  if (p.eventDay === today) return;
  const [id, goal] = inTurn(ROTATING, today);
  p.eventDay = today;
  p.events = [challenge('wins', 2, 5, 1), challenge('hero', 1, 8, 1), challenge(id, goal, 11, 2)];
}

function add(list: readonly (DailyEvent | SeasonMission)[], id: string, n: number): void {
  const entry = list.find((item) => item.id === id);
  if (entry) entry.progress = Math.min(entry.goal, entry.progress + n);
}

/** Progress on today's challenge of that name, if there is one. */
export const progress = (p: Pick<Commander, 'events'>, id: string, n = 1): void => add(p.events, id, n);

/** Progress on the challenge and on the season mission of that name. */
export function advance(p: Pick<Commander, 'events' | 'missions'>, id: string, n = 1): void {
  progress(p, id, n);
  add(p.missions, id, n);
}

export interface DailyReward {
  ready: boolean;
  /** Day of the streak that a claim pays, 1 to 7; the stored one when today's is claimed. */
  streak: number;
  cores: number;
  tickets: number;
}

/** The daily reward on offer. */
export function daily(w: Pick<World, 'clock'>, p: Pick<Commander, 'lastDaily' | 'streak' | 'buildings'>): DailyReward {
  const today = day(w);
  const ready = today > p.lastDaily;
  const next = today === p.lastDaily + 1 ? (p.streak % 7) + 1 : 1;
  const streak = ready ? next : p.streak;
  return {
    ready,
    streak,
    cores: 4 + 2 * streak,
    tickets: (streak === 7 ? 5 : 1) + Math.ceil(p.buildings.tavern / 5),
  };
}

/** Names one exact job, so that a stale request never touches the next one. */
export const workKey = (job: { id: string; start: number; end: number }): string =>
  [job.id, job.start, job.end].join('/');

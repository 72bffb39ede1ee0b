import type { Commander, World } from '../../ground/records.ts';
import { CITY_RULES, WORLD_KINDS } from './city-tables.ts';
import { add, fresh, order, record, sync } from './rules.ts';

const inCity = (kind: string): boolean => CITY_RULES.POOLS.some((pool) => pool.some((goal) => goal === kind));

/** Switches a human's journal to the tables of a city played from the main front. Runs once. */
export function useWorldJournal(w: World, p: Commander | null | undefined): void {
  if (!p || p.bot || p.journal?.shared) return;
  fresh(w, p);
  const journal = p.journal!;
  // What is finished is paid by the rules it was finished under.
  order(w, p, { type: 'missionReward', id: 'all' });
  journal.shared = true;
  journal.honors.push(0);
  journal.life.roadWin = journal.life.expedition ?? 0;
  if (journal.contract && !inCity(journal.contract.kind)) {
    journal.contract = null;
    journal.retry = 0;
  }
  if (journal.lastContract && !inCity(journal.lastContract.kind)) journal.lastContract = null;
}

/** Counts progress that the main front reports; `historical` imports a total from before the journal. */
export function worldProgress(w: World, p: Commander, kind: string, n: number, historical = false): void {
  const goal = WORLD_KINDS.find((entry) => entry === kind);
  const { journal } = p;
  if (!journal?.shared || !goal || !Number.isSafeInteger(n) || n < 1) throw new Error('Invalid world mission');
  if (goal === 'joinedWorld') {
    if (journal.life.joinedWorld) return;
    n = 1;
  }
  if (historical) {
    add(journal.life, goal, n);
    return;
  }
  sync(w, p);
  record(w, p, journal, goal, n);
  if (goal !== 'harvestedWorld') return;
  const challenge = p.events.find(({ id }) => id === 'guard' || id === 'elite');
  if (challenge) challenge.progress = Math.min(challenge.goal, challenge.progress + n);
}

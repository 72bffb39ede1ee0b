/*
 * Runs a boss fight that the commanders of a world share for one day. The boss's health is not
 * stored: it is `LIFE` minus the best scores in the day's rows, so raising a row's `best` is what
 * deals damage. `strike` finds or makes the row, raises it and pays; `hour` drops rows of earlier
 * days and may send a simulated commander through the same `strike`. The view reads those rows
 * without adding any.
 */
import type { TitanRaid } from '../../snapshot.ts';
import { BEST, GOOD, LIFE, VICTORY } from '../../world/games/titan/rules.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { type Checks, optional, shape, text, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { DAY, dayAt, dayStart } from '../clock.ts';
import { pay } from '../people/commanders.ts';
import { edit, insert, list, listBy, remove, type Row, type World } from '../record.ts';
import type { Scene, View } from '../subject.ts';

/** A commander's part in the raid of a day. */
export interface Raider extends Row {
  player: number;
  day: number;
  /** Best confirmed score, 0 to 60. */
  best: number;
  /**
   * The fight under way; the view offers it only while `until` lies ahead.
   */
  run?: { seed: number; token: string; begun: number; until: number };
  /** Token of the run that was judged last. */
  judged?: string;
}

export interface Tables {
  raiders: Raider;
}

export const tables: Checks<Tables> = {
  raiders: {
    player: whole,
    day: whole,
    best: whole,
    run: optional(shape<NonNullable<Raider['run']>>({ seed: whole, token: text, begun: whole, until: whole })),
    judged: optional(text),
  },
};

const LEADERS = 5;
/** Simulated commanders leave this much for people to do. */
const SPARED = 35;
/** Chance an hour that one of them fights. */
const HELP = 0.25;

const raiders = (world: World, day: number): readonly Readonly<Raider>[] => listBy(world, 'raiders', 'day', day);

/** What the boss of the day has left. */
export const titanHealth = ({ realm, world, time }: Scene): number =>
  Math.max(0, LIFE - raiders(world, dayAt(realm, time)).reduce((sum, { best }) => sum + Math.min(BEST, best), 0));

/** A commander's row of today, made when it is missing. */
export function raider({ realm, world, time }: Scene, player: number): Readonly<Raider> {
  // The day is part of the search, so a new day starts from a fresh row with `best` 0.
  const day = dayAt(realm, time);
  return raiders(world, day).find((row) => row.player === player) ?? insert(world, 'raiders', { player, day, best: 0 });
}

/** Books a fight: only a better score than before counts. */
export function strike(scene: Scene, player: number, score: number): void {
  const { realm, world, time } = scene;
  // Read before the edit below: the killing blow itself brings health to 0, and a later fight must
  // stop here so that victory is not paid twice.
  const alive = titanHealth(scene) > 0;
  const { id, best } = raider(scene, player);
  if (!alive || score <= best) return;
  // Only the gain counts: a best of 20 followed by a score of 35 deals 15. A score above `BEST`
  // adds nothing once `best` has reached it.
  const points = Math.min(BEST, score) - best;
  edit(world, 'raiders', id).best = best + points;
  if (points > 0) sendHome(world, player, { journal: 'struckWorld', times: points });
  // `best` still holds the score from before the edit, so the gold is paid on crossing the
  // threshold, not for later improvements.
  if (best < GOOD.score && score >= GOOD.score) pay(world, player, GOOD.gold);
  if (titanHealth(scene) > 0) return;
  for (const row of raiders(world, dayAt(realm, time))) {
    // `raider` makes a row even for a fight that scores nothing; such a row earns no share.
    if (!row.best) continue;
    pay(world, row.player, VICTORY);
    sendHome(world, row.player, { journal: 'felledWorld' });
  }
}

export function hour(scene: Scene): void {
  const { realm, world, time } = scene;
  const today = dayAt(realm, time);
  for (const { id, day } of list(world, 'raiders')) if (day < today) remove(world, 'raiders', id);
  // No roll is drawn once health is down to `SPARED`.
  if (titanHealth(scene) <= SPARED || roll(world) > HELP) return;
  const fighters = list(world, 'commanders').filter(({ behaviour }) => behaviour && behaviour !== 'inactive');
  // The cap keeps the boss alive: with 40 left, the score is at most 5, and 35 remain.
  if (fighters.length)
    strike(scene, pick(world, fighters).id, Math.min(titanHealth(scene) - SPARED, 8 + rollWhole(world, 20)));
}

/**
 * `paid` needs a dead boss and a score of one's own, as the payment in `strike` does. Equal scores
 * rank by the lower row number.
 */
function titan(scene: Scene, me: number): TitanRaid {
  const { realm, world, time } = scene;
  const day = dayAt(realm, time);
  const fighters = raiders(world, day).filter(({ best }) => best > 0);
  const own = raiders(world, day).find(({ player }) => player === me);
  const hp = titanHealth(scene);
  const raid: TitanRaid = {
    day,
    hp,
    best: own?.best ?? 0,
    paid: !hp && !!own?.best,
    fighters: fighters.length,
    leaders: fighters
      .toSorted((a, b) => b.best - a.best || a.id - b.id)
      .slice(0, LEADERS)
      .map(({ player, best }) => ({ name: world.commanders[player]?.name ?? '', best })),
    end: dayStart(realm, time) + DAY,
  };
  if (own?.run && own.run.until > time) raid.run = { seed: own.run.seed, token: own.run.token };
  return raid;
}

export const view: View = { world: (look) => ({ titan: titan(look, look.me.id) }) };

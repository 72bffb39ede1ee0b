/**
 * Plays eight kinds of players for a year by the game's own rules, and writes what became of them for the report page:
 *
 *     node --import tsx tools/balance.ts gold > front/reports/balance-gold.csv
 *     node --import tsx tools/balance.ts merit > front/reports/balance-merit.csv
 */
import { act } from '../classic/frontier/engine/act.ts';
import { resume } from '../classic/frontier/engine/resume.ts';
import { createWorld, join } from '../classic/frontier/engine/world-creation.ts';
import type { World } from '../classic/frontier/ground/records.ts';
import { BUILDINGS, TECH } from '../classic/frontier/ground/vocabulary.ts';
import { affinity } from '../front/economy/tables.ts';
import { standingOf } from '../front/realm/alliance/contributions.ts';
import { takeNote } from '../front/realm/city/city.ts';
import { DAY, HOUR, MINUTE } from '../front/realm/clock.ts';
import { expeditions } from '../front/realm/economy/expeditions.ts';
import { shop } from '../front/realm/economy/shop.ts';
import { setting } from '../front/realm/env.ts';
import { openSecrets, person, playOn, testEnv } from '../front/realm/fixture.ts';
import { powerOf } from '../front/realm/overview/ranks.ts';
import { seated } from '../front/realm/people/commanders.ts';
import { freshRealm } from '../front/realm/realm.ts';
import { list, listBy } from '../front/realm/record.ts';
import type { Actor, Turn } from '../front/realm/subject.ts';
import { actionsFor } from '../front/realm/war/actions.ts';
import { warNow } from '../front/realm/war/records.ts';
import { troopsFor } from '../front/realm/war/rounds.ts';
import { columns, profiles, REPORTED } from '../front/reports/tables.ts';
import type { ActionRequest } from '../front/snapshot.ts';
import * as hall from '../host/front/cities/hall.ts';

type Aim = 'gold' | 'merit';
const aim = process.argv[2] as Aim;
if (aim !== 'gold' && aim !== 'merit') throw new Error('Say gold or merit.');

/** A sortie is possible this often; talents that shorten the rest are not used up. */
const STEP = 10 * MINUTE;
/**
 * One hour holds six steps of ten minutes, so a player of 4 hours a day counts on 24 sorties.
 */
const SORTIES_AN_HOUR = HOUR / STEP;
/** When somebody looks in, by hours a day: each time for an equal part of them. */
const VISITS: Record<number, number[]> = { 0.5: [19], 1: [19], 4: [12, 19], 10: [8, 12, 16, 20] };
const PERIOD = 30;

interface Life {
  actor: Actor;
  hours: number;
  /** Simulated money for each period, cents, and what is left of it. */
  budget: number;
  purse: number;
  /**
   * Each visit replaces this object by a worked-on copy, so read it from the life and keep no
   * reference to it.
   */
  city: World;
  fights: number;
}

/**
 * `env.now` is the one clock for realm and cities. `play.pass` moves it on, and whatever needs the
 * time reads it from here.
 */
const env = { ...testEnv(), secret: openSecrets(7) };
const realm = freshRealm(env);
const lives = profiles.map(({ name, hours, budget }, i): Life => {
  const actor = person(i + 1, name);
  const city = createWorld(i + 1, env.now, { individualCity: true });
  hall.moveIn(city, join(city, hall.SEAT, name)!);
  city.savedAt = env.now;
  return { actor, hours, budget: 100 * budget, purse: 0, city, fights: 0 };
});
const play = playOn(realm, env, lives[0]!.actor);
/**
 * Sends one request as this player and tells whether the answer has `done`. A refusal is an
 * ordinary result: callers simply try what they would like and go on with false.
 */
const tries = (life: Life, action: string, fields: object = {}): boolean =>
  'done' in play.send({ action, ...fields } as unknown as ActionRequest, life.actor);
/**
 * Built anew for each use, because time and records move on between requests. The seat is
 * asserted, so the player must have joined world 1 before the first call.
 */
const turnOf = ({ actor }: Life): Turn => ({
  ...setting(realm, env, env.now + realm.common.game[1]!.offset),
  ...seated(realm, actor.account)!,
});

for (const life of lives) tries(life, 'join', { world: 1 });

/** Builds, studies and trains what the city can pay; meanwhile it works on by itself. */
function visitCity(life: Life): void {
  // All that follows changes the copy, which is already the life's city, so nothing has to be
  // stored at the end.
  const copy = JSON.parse(JSON.stringify(life.city)) as World;
  resume(copy, env.now);
  life.city = copy;
  const p = copy.players[0]!;
  for (const id of ['mill', 'foundry', 'quarry']) hall.collect(copy, p, id);
  act(copy, hall.SEAT, { type: 'daily' });
  act(copy, hall.SEAT, { type: 'expand' });
  // Lowest level first, and what has no level yet counts as 0. With levels { a: 2, b: 1 } the ids
  // a, b, c come out as c, b, a; equals keep the order of the table.
  const byLevel = (levels: Record<string, number>, ids: string[]) =>
    ids.toSorted((a, b) => (levels[a] ?? 0) - (levels[b] ?? 0));
  // The headquarters gets the first chance at what the city can pay. There is no break, so one
  // visit may start several buildings.
  for (const id of ['hq', ...byLevel(p.buildings, Object.keys(BUILDINGS))]) act(copy, hall.SEAT, { type: 'build', id });
  // Ends with the first study that is accepted, so a visit starts at most one.
  for (const id of byLevel(p.research, Object.keys(TECH))) if (act(copy, hall.SEAT, { type: 'research', id })) break;
  act(copy, hall.SEAT, { type: 'train' });

  const { world, me, time } = turnOf(life);
  const away = listBy(world, 'armies', 'player', me.id).reduce((sum, { lent }) => sum + lent.count, 0);
  const { note } = hall.report(copy, p);
  // Soldiers lent to armies in the field are not free in the city. With 500 free and 620 away the
  // note says 0, not -120.
  takeNote(world, me.id, { ...note, free: Math.max(0, note.free - away) }, time);
}

/** What somebody does first: gifts, contract, research, shop, war. */
function settleIn(life: Life): void {
  const turn = turnOf(life);
  // Takes the first alliance that is open. If there is none, or it refuses, the next visit tries
  // again.
  if (!turn.me.alliance) {
    const home = list(turn.world, 'alliances').find(({ settings }) => !settings.closed);
    if (home) tries(life, 'social.join', { id: home.id });
  }
  const { season, day, board, missions, talents } = expeditions(turn);
  const stamp = { season, day };
  const daily = life.hours * SORTIES_AN_HOUR;
  // The last contract whose goal fits into a day's sorties. With goals of 10, 20 and 40, a player
  // with 24 sorties takes the one at index 1. If none fits, the index is -1 and no contract is
  // asked for.
  const contract = board.difficulties.findLastIndex(({ goal }) => goal <= daily);
  if (contract >= 0) tries(life, 'economy.start', { id: contract, ...stamp });
  tries(life, 'economy.talent', { id: aim === 'gold' ? 1 : talents.length - 1 });
  const favourite = missions.reduce((best, mission) => (mission[aim] > best[aim] ? mission : best));
  tries(life, 'economy.role', { id: affinity.indexOf(favourite.id) });
  tries(life, 'economy.build', { id: 'tech' });
  const { supplies, offers } = shop(turnOf(life));
  if (supplies) tries(life, 'economy.loginGift', { stamp: supplies.stamp, revision: supplies.revision });
  // The pass is moved to the front, and the others keep their order. Only an accepted purchase is
  // paid, and none above what is left: 1500 cents buy offers of 999 and 499, and the remaining 2
  // stay in the purse.
  for (const { id, cents } of offers.toSorted((a, b) => Number(b.id === 'pass') - Number(a.id === 'pass'))) {
    if (cents <= life.purse && tries(life, 'economy.buy', { id, season, cents })) life.purse -= cents;
  }
  fight(life);
}

function fight(life: Life): void {
  // At most eight plays a visit, fewer when no action is left or one is refused. The turn is read
  // anew for each, since the play before may have changed what is possible.
  for (let n = 0; n < 8; n++) {
    const turn = turnOf(life);
    const action = actionsFor(turn)[0];
    if (!action) return;
    const troops = Math.min(40, troopsFor(turn, warNow(realm, turn.world.id, turn.time)));
    // Only a battle is sent with troops, 40 at most; other kinds go out with the action's own
    // data.
    if (!tries(life, 'war.play', { ...action.data, ...(action.data.kind === 'battle' && { troops }) })) return;
    life.fights++;
  }
}

function goOut(life: Life): void {
  const { missions } = expeditions(turnOf(life));
  // Chosen again at every sortie, from the missions as they stand then. On a tie the earlier one
  // stays.
  const best = missions.reduce((top, mission) => (mission[aim] > top[aim] ? mission : top));
  tries(life, 'economy.mission', { id: best.id });
}

/** Takes what the day has earned. */
function collect(life: Life): void {
  const { season, day, board, field, chests } = expeditions(turnOf(life));
  const stamp = { season, day };
  // The choice is an index, and 0 is a valid one, hence the comparison with null. If finishing is
  // refused, the next call tries again.
  if (board.choice !== null && !board.done) tries(life, 'economy.finish', { id: board.choice, ...stamp });
  board.orders.forEach(({ goal }, id) => {
    if (field.activity >= goal && !board.claimed.includes(id)) tries(life, 'economy.order', { id, ...stamp });
  });
  const ids = chests.filter(({ opened }) => !opened).map(({ id }) => id);
  if (ids.length) tries(life, 'economy.openChest', { ids });
  // Studies that yield nothing of the chosen aim are left alone.
  for (const study of field.studies) if (study[aim]) tries(life, 'economy.study', { id: study.id, ...stamp });
}

function line(life: Life, day: number): string {
  const turn = turnOf(life);
  const { world, me } = turn;
  const { total, levels, field } = expeditions(turn);
  const [p] = life.city.players;
  const sum = (numbers: Record<string, number>): number => Object.values(numbers).reduce((all, n) => all + n, 0);
  const purse = world.purses[me.id]!;
  // Counted for the whole world, not for the player: all who share a world show the same number.
  const victories = list(realm.common, 'annals').filter(({ sides }) =>
    sides.some((side) => side.world === world.id && side.won),
  ).length;
  // The order has to match `columns`, which makes the header. A new figure needs its place in
  // both.
  const values = [
    shop(turn).spent / 100,
    total,
    purse.gold,
    p!.buildings.hq,
    sum(p!.buildings),
    levels.tech,
    sum(p!.research),
    powerOf(world, me),
    field.level,
    standingOf(world, me.id).points,
    life.fights,
    victories,
    purse.merit,
  ];
  return [day, me.name, ...values].join(';');
}

// Standard output is the CSV itself. Progress goes to standard error, so it does not end up in the
// redirected file.
console.log(['Jour', 'Profil', ...columns].join(';'));
// Goes on to the next midnight, so that the hours of VISITS count from the start of a day.
play.pass(DAY - (env.now % DAY));
// Takes the last reported day as the end, so REPORTED has to be in ascending order.
for (let day = 1; day <= REPORTED.at(-1)!; day++) {
  const midnight = env.now;
  // Pays on days 1, 31, 61 and so on. What was not spent is kept and added to.
  if (day % PERIOD === 1) for (const life of lives) life.purse += life.budget;
  for (let at = 0; at < DAY; at += STEP) {
    const active = lives.filter(({ hours }) => {
      const visits = VISITS[hours]!;
      // The hours are shared equally among the visits: 10 hours in 4 visits make 2.5 each, so the
      // first lasts from 8:00 to 10:30, its end excluded.
      const length = (hours * HOUR) / visits.length;
      return visits.some((start) => at >= start * HOUR && at < start * HOUR + length);
    });
    if (!active.length) continue;
    // `pass` takes a span, not a time. Steps in which nobody plays are skipped above and made up
    // here in one leap.
    play.pass(midnight + at - env.now);
    for (const life of active) {
      // True only in the step that begins on the hour of a visit: 12:00 gives 12, but 12:10 gives
      // 12.17.
      if (VISITS[life.hours]!.includes(at / HOUR)) {
        visitCity(life);
        settleIn(life);
      }
      goOut(life);
      // Collects in the last step of an hour, at ten to. Who plays half an hour from 19:00 has
      // steps at 19:00, 19:10 and 19:20 and would never get there, so he collects in each.
      if ((at + STEP) % HOUR === 0 || life.hours < 1) collect(life);
    }
  }
  // Passes the rest of the day, so the report shows the state at its end and the next day starts
  // exactly at midnight.
  play.pass(midnight + DAY - env.now);
  if (REPORTED.includes(day)) for (const life of lives) console.log(line(life, day));
  if (day % 30 === 0) console.error(`day ${day}`);
}

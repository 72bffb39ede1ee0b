/** A person with habits: a real city, and a visit that does the best things first until its time is over. */
import { act } from '../../classic/frontier/engine/act.ts';
import { resume } from '../../classic/frontier/engine/resume.ts';
import { createWorld, join } from '../../classic/frontier/engine/world-creation.ts';
import type { World as City } from '../../classic/frontier/ground/records.ts';
import { BUILDINGS, TECH } from '../../classic/frontier/ground/vocabulary.ts';
import { buildCost } from '../../classic/frontier/numbers/economy/prices.ts';
import { canPlace } from '../../classic/frontier/numbers/town-plots.ts';
import { neighbours } from '../../front/ground/campaign-route.ts';
import { CAPITAL, center, COLUMNS, SECTORS, sector as sectorAt } from '../../front/ground/geometry.ts';
import { terrainOrder } from '../../front/ground/siege-orders.ts';
import { MARCHES, marchSeconds, SMALLEST_MARCH } from '../../front/ground/travel.ts';
import { government, governor } from '../../front/realm/alliance/government.ts';
import { nextTeam } from '../../front/realm/alliance/teamwork.ts';
import { ownStock, treasuryOf } from '../../front/realm/alliance/treasury.ts';
import { arrived, cityOfAccount, deliveryFor, hearOf } from '../../front/realm/city/books.ts';
import { type CityAnswer, freeSoldiers } from '../../front/realm/city/city.ts';
import { DAY, dayAt, HOUR, weekday } from '../../front/realm/clock.ts';
import { expeditions } from '../../front/realm/economy/expeditions.ts';
import { shop } from '../../front/realm/economy/shop.ts';
import { type Env, setting } from '../../front/realm/env.ts';
import { armiesAt, armiesOf, hasFreePlace, homeOf } from '../../front/realm/map/armies.ts';
import { nameOf, succeed } from '../../front/realm/map/encounters.ts';
import { militia } from '../../front/realm/map/siege-combat.ts';
import { factsOf } from '../../front/realm/map/lands.ts';
import { blockOf, landLimit, landsOf, wardensAt } from '../../front/realm/map/territories.ts';
import { strike, titanHealth } from '../../front/realm/map/titan.ts';
import { pay, seated } from '../../front/realm/people/commanders.ts';
import { type Actor, advance, order, present, type Realm } from '../../front/realm/realm.ts';
import { attempt, list, listBy } from '../../front/realm/record.ts';
import type { Scene, Turn } from '../../front/realm/subject.ts';
import { actionsFor } from '../../front/realm/war/actions.ts';
import { warNow } from '../../front/realm/war/records.ts';
import { plansFor, troopsFor } from '../../front/realm/war/rounds.ts';
import type { ActionRequest } from '../../front/snapshot.ts';
import {
  hqPrice,
  relayPrice,
  researchPrice,
  TOP_FORT,
  TOP_HQ,
  TOP_LOGISTICS,
  TOP_RELAY,
} from '../../front/social/rules.ts';
import * as hall from '../../host/front/cities/hall.ts';
import type { Dice } from './dice.ts';
import type { Habit } from './lives-scenes.ts';

/** What all people of a run share. */
export interface Stage {
  realm: Realm;
  /**
   * Its `now` is the one clock of the run. visit moves it forward by the length of each step, so
   * whoever shares this stage sees the time that a visit has used up.
   */
  env: Env;
  /**
   * Shared as well, so the order in which people roll is part of the result: the same seed gives
   * the same run only if the same rolls come in the same order.
   */
  dice: Dice;
}

export interface Person {
  habit: Habit;
  actor: Actor;
  /**
   * Null until the first tend, which founds the city and joins the realm. send and exchange rely
   * on it being there, so neither may run before that.
   */
  city: City | null;
  /** Highest figures so far, and when one of them last rose. */
  reached: Record<string, number>;
  /**
   * One entry in milliseconds for each figure that rose, so a visit that raises three figures adds
   * the same time three times.
   */
  goals: number[];
  /** Actions refused in this visit: nobody asks twice. */
  refused: Set<string>;
  marches: number;
}

export const newcomer = (habit: Habit, actor: Actor): Person => ({
  habit,
  actor,
  city: null,
  reached: {},
  goals: [],
  refused: new Set(),
  marches: 0,
});

/**
 * Built afresh for each wish and each game, because an order or the clock may have changed the
 * world since the last one. The account must have a seat already, which found sees to with its
 * join order.
 */
export function turnOf({ realm, env }: Stage, { actor }: Person): Turn {
  return { ...setting(realm, env, present(realm, env.now)), ...seated(realm, actor.account)! };
}

// The city ------------------------------------------------------------------------------------------------------------

function found({ realm, env }: Stage, person: Person): void {
  const { account, name } = person.actor;
  const city = createWorld(account, env.now, { individualCity: true });
  hall.moveIn(city, join(city, hall.SEAT, name)!);
  city.savedAt = env.now;
  person.city = city;
  // The join has to be through before exchange runs: that one looks up the account's place in the
  // realm and takes it for granted.
  order(realm, person.actor, { action: 'join', world: 1 }, env);
}

/** The city takes in what waits for it and tells of itself. */
function exchange({ realm, env }: Stage, { actor, city }: Person): void {
  // Order matters here. The delivery goes into the city first, so the report is drawn up with it
  // included; the realm then hears the note, and only after that is the parcel booked as arrived.
  const place = cityOfAccount(realm, actor.account)!;
  const commander = city!.players[0]!;
  hall.receive(city!, commander, deliveryFor(realm, place));
  const { note, parcel } = hall.report(city!, commander);
  hearOf(realm, place, note, present(realm, env.now), parcel);
  arrived(realm, place, parcel);
}

/** Makes up the time since the last look. */
function wake(scene: Stage, person: Person): void {
  if (!person.city) found(scene, person);
  else {
    // Waking is for stored copies.
    person.city = structuredClone(person.city);
    resume(person.city, scene.env.now);
  }
  exchange(scene, person);
}

/** Time for taps in the city, and how often somebody who stays looks at it again. */
const TAPS = 40_000;
/**
 * Counted from the start of a look, not from its end: of these 240 seconds the taps take 40, which
 * leaves about 200 for orders and games before the next look.
 */
const ROUND = 4 * 60_000;
const HERO_TAPS = 40;
/** Where a town has room. */
const SPOTS = Array.from({ length: 25 * 25 }, (_, i) => ({ x: 2 + (i % 25), y: 2 + Math.floor(i / 25) }));

/**
 * One look at the city: catch up, spend, report. The final exchange is needed because the taps
 * have changed what wake reported at the start. No time passes in here; visit adds TAPS for the
 * looks inside its loop, while the closing one is free.
 */
function tend(scene: Stage, person: Person): void {
  wake(scene, person);
  const city = person.city!;
  const commander = city.players[0]!;
  const tap = (type: string, id?: string, spot = {}): boolean => act(city, hall.SEAT, { type, id, ...spot } as never);
  // Lowest level first, with a missing entry counted as 0, so what is not there yet leads the
  // list. Equal levels keep the order of the ids, which makes runs repeatable.
  const lowest = (levels: Record<string, number>, ids: string[]): string[] =>
    ids.toSorted((a, b) => (levels[a] ?? 0) - (levels[b] ?? 0));
  for (const id of ['mill', 'foundry', 'quarry']) hall.collect(city, commander, id);
  tap('daily');
  tap('expand');
  // New buildings stand within a minute; then the headquarters, and what its next level asks for.
  const all = lowest(commander.buildings, Object.keys(BUILDINGS));
  for (const id of all.filter((one) => !commander.buildings[one])) {
    // Tries the spots row by row from (2, 2) to (26, 26) and takes the first that fits. It asks
    // anew for each building, since the one just placed may cover the spot. Without a spot the
    // building is left for a later look.
    const spot = SPOTS.find(({ x, y }) => canPlace(commander, id, x, y));
    if (spot) tap('place', id, spot);
  }
  const needed = buildCost(commander, 'hq')?.requires?.map(({ id }) => id) ?? [];
  // Taps that cannot be done simply return false, so this list may name a building twice. Its
  // order is the priority: headquarters, bureau, what the headquarters asks for, then the rest
  // from the lowest level up.
  for (const id of ['hq', 'bureau', ...needed, ...all]) tap('build', id);
  // `some` stops at the first research that is accepted, so one look starts one at most.
  lowest(commander.research, Object.keys(TECH)).some((id) => tap('research', id));
  // Everybody wants better heroes: crystals and tickets go as fast as they come.
  while (tap('recruitTen') || tap('recruit'));
  // Read after the recruiting above, so that heroes won in this look are improved too.
  const heroes = Object.keys(commander.heroes);
  let taps = 0;
  for (const type of ['hero', 'skill', 'gear', 'armor', 'scanner', 'star']) {
    // Each hero is raised until the tap is refused, then comes the next. The count runs on over
    // all six kinds: if 'hero' takes 30 taps, the five others share the remaining 10. The limit
    // also ends the loop should taps never be refused.
    for (const id of lowest(commander.heroes, heroes)) while (taps < HERO_TAPS && tap(type, id)) taps += 1;
  }
  tap('train');
  exchange(scene, person);
}

// Orders --------------------------------------------------------------------------------------------------------------

function send({ realm, env }: Stage, person: Person, request: ActionRequest): boolean {
  // Orders go in two rounds at most. If the realm answers with an ask, the city grants it, and the
  // same request goes in again with the city's note and whatever was lent. The note is drawn up
  // after the grant, so it already counts what has left the city. An error on the way, from the
  // city or from the second order, becomes a refusal instead of ending the run.
  let answer = order(realm, person.actor, request, env);
  if ('ask' in answer) {
    const commander = person.city!.players[0]!;
    try {
      const lent = hall.grant(person.city!, commander, answer.ask);
      const city: CityAnswer = { note: hall.report(person.city!, commander).note, ...(lent && { lent }) };
      answer = order(realm, person.actor, request, env, city);
    } catch (error) {
      answer = { refused: (error as Error).message };
    }
  }
  return 'done' in answer;
}

/** What somebody does next: an order, or a game of skill with its result; and how long it takes, seconds. */
type Step = { seconds: number } & (
  | { play: (turn: Turn) => void }
  | { play?: never; action: string; [field: string]: unknown }
);
/**
 * A wish looks at the turn and proposes one step; carryOut does it. Undefined and false both mean
 * that there is nothing to do now, and the next wish is asked.
 */
type Wish = (turn: Turn, person: Person, scene: Stage) => Step | undefined | false;

/**
 * `seconds` and `play` are taken off, so the request holds nothing but the action and its fields.
 * A game always counts as done, won or lost, and thus always costs its time.
 */
function carryOut(scene: Stage, person: Person, { seconds: _, play, ...request }: Step): boolean {
  if (!play) return send(scene, person, request as unknown as ActionRequest);
  attempt(scene.realm, () => play(turnOf(scene, person)));
  return true;
}

/** Does the first thing that can be done, and says how long that took. */
function next(scene: Stage, person: Person): number {
  // Starts from the top for every step, so a wish may come up many times in a visit and needs to
  // propose only one thing at a time. Refusals are kept by action name: one refused 'world.march'
  // silences every wish that proposes a march until the visit ends. Games have no action, so they
  // are never held back. If nothing can be done, a minute passes, which keeps visit's loop moving.
  for (const wish of WISHES) {
    const step = wish(turnOf(scene, person), person, scene);
    const action = step && 'action' in step ? String(step.action) : '';
    if (!step || person.refused.has(action)) continue;
    if (carryOut(scene, person, step)) return step.seconds;
    person.refused.add(action);
  }
  return 60;
}

export function visit(scene: Stage, person: Person, minutes: number): void {
  const { realm, env } = scene;
  const end = env.now + minutes * 60_000;
  Object.assign(person, { refused: new Set(), marches: 0 });
  // Makes the first pass of the loop a look at the city. For a newcomer that look founds it, which
  // the wishes depend on.
  let tended = -Infinity;
  while (env.now < end) {
    if (env.now - tended >= ROUND) {
      tended = env.now;
      tend(scene, person);
      env.now += TAPS;
    } else env.now += next(scene, person) * 1000;
    // Follows each change of the clock, so the realm has caught up before the next wish is asked.
    // The last step may run past the end: a game of 75 seconds begun just before it is still
    // played out.
    advance(realm, env);
  }
  // Long works run while nobody looks.
  tend(scene, person);
  note(scene, person);
}

/** Notes what a player would call reached. */
function note(scene: Stage, person: Person): void {
  const turn = turnOf(scene, person);
  const { world, me } = turn;
  const { levels, rank, missions, field, season } = expeditions(turn);
  const figures: Record<string, number> = {
    hq: me.hq,
    cartography: levels.tech,
    talent: rank,
    routes: missions.length,
    command: field.level,
    rank: me.rank,
    headquarters: world.alliances[me.alliance]?.level ?? 0,
    logistics: treasuryOf(world, me.alliance).logistics,
    // Without an alliance, these would be all neutral ones.
    lands: me.alliance ? landsOf(world, me.alliance).length : 0,
  };
  // The season is part of the name, so a study that starts again from nothing in a new season can
  // count as a goal again.
  for (const study of field.studies) figures[`${study.id} ${season}`] = study.rank;
  for (const [name, figure] of Object.entries(figures)) {
    const before = person.reached[name] ?? 0;
    if (figure > before) {
      person.reached[name] = figure;
      // The first lands are stored but are no goal, since joining an alliance brings them at once.
      // Going from 0 to 6 adds nothing; from 6 to 7 adds one. A loss leaves the highest figure
      // standing, so winning back the seventh adds nothing either.
      if (name !== 'lands' || before) person.goals.push(scene.env.now);
    }
  }
}

// What people want, the best first ------------------------------------------------------------------------------------

const goldOf = ({ world, me }: Turn): number => world.purses[me.id]!.gold;

const company: Wish = ({ world, me }, { habit, actor }) => {
  const { side } = habit;
  if (me.alliance || side === 'alone') return;
  if (side === 'found') return { seconds: 20, action: 'social.create', name: `Ceux de ${actor.name}` };
  if (side === 'join') {
    // Most lands first, and the lower id on a tie. With no open alliance `best` is undefined, and
    // the wish waits.
    const [best] = list(world, 'alliances')
      .filter(({ settings }) => !settings.closed)
      .toSorted((a, b) => landsOf(world, b.id).length - landsOf(world, a.id).length || a.id - b.id);
    return best && { seconds: 20, action: 'social.join', id: best.id };
  }
  // Found by name among commanders with an account. As long as the friend is not there or has no
  // alliance, this gives false and is tried again at the next step.
  const friend = list(world, 'commanders').find(({ name, account }) => account && name === side.friend);
  return !!friend?.alliance && { seconds: 20, action: 'social.join', id: friend.alliance };
};

const office: Wish = ({ world, me, time }) => {
  const motion = government(world)?.motion;
  // Whoever does not govern can only vote, once for each motion. The governor goes on to the
  // boost, then to an objective, and neither is proposed again within a day.
  if (governor(world)?.id !== me.id) {
    return (
      !!motion && !(me.id in motion.votes) && { seconds: 6, action: 'social.vote', time: motion.time, vote: 'yes' }
    );
  }
  if ((world.governments[1]?.boosted ?? 0) <= time - DAY) return { seconds: 6, action: 'social.boost' };
  const notice = 'Tous à la capitale !';
  return !(motion && motion.time > time - DAY) && { seconds: 20, action: 'social.objective', sector: CAPITAL, notice };
};

/** The day's contract, gift and talent. */
const day: Wish = (turn, { habit }) => {
  const { season, day: today, board, rank, talent } = expeditions(turn);
  const minutes = habit.visits.reduce((sum, [, length]) => sum + length, 0);
  // The goal grows with the day's playing time: one visit of 10 minutes expects 5, one of 15 or 20
  // expects 8, and 40 plus 80 minutes expect 16. The last difficulty within that is chosen; if
  // even the first asks for more, the index is -1 and no contract is started.
  const expected = minutes <= 10 ? 5 : minutes <= 20 ? 8 : 16;
  const id = board.difficulties.findLastIndex(({ goal }) => goal <= expected);
  if (board.choice === null && !board.done && id >= 0) {
    return { seconds: 8, action: 'economy.start', id, season, day: today };
  }
  const { claimed, stamp, revision } = shop(turn).supplies;
  if (!claimed) return { seconds: 8, action: 'economy.loginGift', stamp, revision };
  return !!rank && talent === undefined && { seconds: 6, action: 'economy.talent', id: 0 };
};

const sortie: Wish = (turn) => {
  const { ready, missions } = expeditions(turn);
  if (ready > turn.time) return;
  // Gold and merit weigh the same, and the earlier mission wins a tie: 5 and 3 stays ahead of 4
  // and 4. Without a start value, reduce needs at least one mission.
  const { id } = missions.reduce((best, one) => (one.gold + one.merit > best.gold + best.merit ? one : best));
  return { seconds: 10, action: 'economy.mission', id };
};

const war: Wish = (turn, _, { dice }) => {
  const { realm, world, me, time } = turn;
  const now = warNow(realm, world.id, time);
  const free = freeSoldiers(world, me);
  // Plans are drawn up from weekday 5 on, one open slot at a time. With 30 soldiers or more free,
  // up to 25 go into the plan, and at least SMALLEST_MARCH stay free.
  const plan = weekday(realm, time) >= 5 ? plansFor(turn).find((entry) => !entry.order) : undefined;
  if (plan && free >= 30) {
    const troops = Math.min(25, free - SMALLEST_MARCH);
    return { seconds: 15, action: 'war.plan', start: now!.start, slot: plan.slot, choice: dice.whole(0, 3), troops };
  }
  const actions = actionsFor(turn);
  if (!actions.length) return;
  const isBattle = actions.some(({ data }) => data.kind === 'battle');
  const troops = Math.min(40, troopsFor(turn, now));
  if (isBattle && !troops) return;
  // A battle day picks among the actions at random; other actions are taken in their order without
  // a roll, so they leave the stream of dice as it was.
  const { data } = isBattle ? dice.pick(actions) : actions[0]!;
  return { seconds: 12, action: 'war.play', ...data, ...(isBattle && { troops }) };
};

const rewards: Wish = (turn) => {
  const { season, day: today, board, field, chests } = expeditions(turn);
  const stamp = { season, day: today };
  const { choice, done, difficulties, orders, claimed } = board;
  // Compared with null because the choice is an index, and 0 is a valid one.
  if (choice !== null && !done && field.progress >= difficulties[choice]!.goal) {
    return { seconds: 6, action: 'economy.finish', id: choice, ...stamp };
  }
  const earned = orders.findIndex(({ goal }, id) => field.activity >= goal && !claimed.includes(id));
  if (earned >= 0) return { seconds: 5, action: 'economy.order', id: earned, ...stamp };
  const ids = chests.filter(({ opened }) => !opened).map(({ id }) => id);
  return ids.length > 0 && { seconds: 6, action: 'economy.openChest', ids };
};

const HARVESTS = 5;
const SECTOR_NUMBERS = Array.from({ length: SECTORS }, (_, i) => i + 1);
/** Harvests are worth one to five gold, by column. */
const worthMost = (a: number, b: number): number => ((b - 1) % 5) - ((a - 1) % 5);

function awayFrom({ x, y }: { x: number; y: number }, sector: number): number {
  const to = center(sector);
  return Math.hypot(to.x - x, to.y - y);
}

/** Harvests, villages, ruins and veins. */
const fieldwork: Wish = ({ realm, world, me, time }) => {
  const row = world.fieldwork[me.id];
  const explored = row?.explored ?? [];
  // The row may be from an earlier day; its harvests then no longer count, while explored sectors
  // stay explored.
  const harvested = row?.day === dayAt(realm, time) ? row.harvested : [];
  if (harvested.length < HARVESTS) {
    // Harvesting starts once five sectors are explored, the richest column first: sector 5 gives
    // (5 - 1) % 5 = 4 and goes before sector 1 with 0. Until then, and when no explored sector is
    // ripe, the richest unexplored one nearest to home is explored.
    const [ripe] = explored.filter((sector) => !harvested.includes(sector)).toSorted(worthMost);
    if (ripe && explored.length >= HARVESTS) return { seconds: 6, action: 'world.harvest', sector: ripe };
    const home = homeOf(me);
    const [near] = SECTOR_NUMBERS.filter((sector) => !explored.includes(sector)).toSorted(
      (a, b) => worthMost(a, b) || awayFrom(home, a) - awayFrom(home, b),
    );
    return { seconds: 6, action: 'world.explore', sector: near };
  }
  const open = list(world, 'meetings').find(
    ({ kind, end, winners }) =>
      ['village', 'ruins', 'resource'].includes(kind) && end > time && !winners.includes(me.id),
  );
  return open && { seconds: 10, action: 'world.encounter', id: nameOf(open), sector: open.sector };
};

/** Seconds of a game with its dialogs, gold of a fair result, and how often one is lost. */
const GAME = 75;
const PRIZE = 3;
const LOST = 0.25;

const games: Wish = (turn, _, { dice }) => {
  const { realm, world, me, time } = turn;
  // An entry with a best of 0 does not count as a strike, so the person still plays against the
  // titan that day.
  const struck = listBy(world, 'raiders', 'day', dayAt(realm, time)).some(
    ({ player, best }) => player === me.id && best,
  );
  if (titanHealth(turn) > 0 && !struck) {
    return { seconds: GAME, play: (now) => strike(now, me.id, dice.whole(20, 44)) };
  }
  const open = list(world, 'meetings').find(
    ({ kind, end, winners }) =>
      ['frontier', 'convoy', 'boss', 'creature'].includes(kind) && end > time && !winners.includes(me.id),
  );
  if (!open) return;
  return {
    seconds: GAME,
    play(now) {
      // A roll below LOST ends the game without pay. The meeting stays open for this person, who
      // may try it again at a later step, for another 75 seconds.
      if (dice.chance(LOST)) return;
      pay(now.world, me.id, PRIZE);
      succeed(now, open.id, me.id);
    },
  };
};

/** What an officer does with the common purse, and everybody for the relay. */
const common: Wish = ({ world, me, time }, { habit }) => {
  const alliance = world.alliances[me.alliance];
  if (!alliance) return;
  const { id, level, settings } = alliance;
  const { gold, reserve, logistics, relay } = treasuryOf(world, id);
  // The common purse is spent in a fixed order: headquarters, research, forts, relay. Forts wait
  // until the alliance is rich, so that they do not eat up the savings for the next headquarters
  // level.
  if (me.rank >= settings.spend) {
    if (level < TOP_HQ && gold >= hqPrice(level)) return { seconds: 8, action: 'social.upgrade' };
    const kind = Object.keys(reserve).find((name) => reserve[name]! >= researchPrice(logistics));
    if (kind && logistics < TOP_LOGISTICS) return { seconds: 8, action: 'social.research', kind };
    const isRich = level >= TOP_HQ || gold > 3 * hqPrice(level);
    const weak = landsOf(world, id).find((land) => land.level < TOP_FORT);
    if (isRich && weak) return { seconds: 5, action: 'social.fortify', id: weak.id };
    if (!relay.required && relay.level < TOP_RELAY && gold >= relayPrice(relay.level)) {
      return { seconds: 8, action: 'social.build' };
    }
  }
  // Open to every rank, unlike what stands above and below. A relay with `required` set is being
  // built, and each member works on it whenever their waiting time is over.
  if (relay.required && nextTeam(world, me.id) <= time) return { seconds: 6, action: 'social.work' };
  if (me.rank < settings.manage) return;
  const foe = list(world, 'commanders').find(({ account, name }) => account && name === habit.foe)?.alliance;
  const declared = listBy(world, 'treaties', 'from', id).some(({ to, kind }) => to === foe && kind === 'war');
  return !!foe && !declared && { seconds: 10, action: 'social.treaty', id: foe, kind: 'war' };
};

/** Rows and columns between a sector and the capital. */
const toCapital = (sector: number): number =>
  Math.abs(((sector - 1) % COLUMNS) - ((CAPITAL - 1) % COLUMNS)) +
  Math.abs(Math.floor((sector - 1) / COLUMNS) - Math.floor((CAPITAL - 1) / COLUMNS));

/** Garrisons that are enough for the capital. */
const GUARDS = 4;

/** Soldiers that are enough against whoever stands on a land. */
function needed(scene: Scene, id: number): number {
  const { world } = scene;
  const guards = armiesAt(world, id).filter(({ phase }) => phase === 'guard');
  // Wardens and guards count 1.15 fold, and the sum gets another 1.15 as a margin. With a militia
  // of 10, wardens of 20 and one guard of 100: 10 + 23 + 115 = 148, times 1.15 is 170.2, so 171
  // plus SMALLEST_MARCH.
  const start = militia(world.lands[id]!.level) + 1.15 * wardensAt(scene, id);
  const power = guards.reduce((sum, { lent }) => sum + 1.15 * lent.power, start);
  return Math.ceil(1.15 * power) + SMALLEST_MARCH;
}

const go = (sector: number, count: number): Step => ({
  seconds: 25,
  action: 'world.march',
  sector,
  count: Math.max(SMALLEST_MARCH, count),
  plan: [terrainOrder(sector), 'balance', 'balance'],
  requireTrail: false,
  squad: null,
});

/** An alliance without land may choose freely: the richest ones, the farthest first, so that all are besieged together. */
const greed: Wish = (turn, { habit }) => {
  const { realm, world, me, time } = turn;
  if (!habit.greedy || !me.alliance || landsOf(world, me.alliance).length) return;
  const way = (id: number): number => marchSeconds(homeOf(me), center(id), false);
  const sent = armiesOf(world, me.id).map(({ sector }) => sector);
  const left = MARCHES - sent.length;
  // Equal shares: 300 free soldiers and three marches left give 100; after the first has gone, 200
  // and two give 100 again. With no march left the division yields no usable number, but the slice
  // below is then empty and the wish ends.
  const count = Math.floor(freeSoldiers(world, me) / left);
  // Lands are first cut down to the richest that one share can take, then put in order of
  // distance. SMALLEST_MARCH is added to the share because needed already includes it.
  const [first, second] = factsOf(world)
    .filter(({ id }) => !sent.includes(id) && !blockOf(realm, world, me.alliance, id, time).code)
    .filter(({ id }) => needed(turn, id) < count + SMALLEST_MARCH)
    .toSorted((a, b) => b.rate - a.rate)
    .slice(0, left)
    .toSorted((a, b) => way(b.id) - way(a.id));
  if (!first) return;
  // A look at the city may come between.
  const wait = second ? Math.max(0, way(first.id) - way(second.id) - TAPS / 2000) : 25;
  // The wait replaces the usual 25 seconds, so that the next march arrives close to this one. With
  // ways of 300 and 200 seconds it is 300 - 200 - 20 = 80. The 20 is half a look at the city: the
  // second march comes about 20 seconds early without a look between, or 20 late with one.
  return { ...go(first.id, count), seconds: wait };
};

/** Takes the best land within reach, guards an own one, or calls a garrison back. */
const march: Wish = (turn, { habit }) => {
  const { realm, world, me, time } = turn;
  const alliance = world.alliances[me.alliance];
  if (!alliance) return;
  if (!hasFreePlace(world, me.id)) {
    const tired = armiesOf(world, me.id).find(
      ({ phase, sector, due }) => phase === 'guard' && sector !== CAPITAL && due < time - 4 * HOUR,
    );
    return tired && { seconds: 8, action: 'world.recall', id: tired.id };
  }
  const free = freeSoldiers(world, me);
  const own = landsOf(world, alliance.id);
  // Sectors that members of the alliance are already marching on or besieging. They are left out
  // as targets, so that two people do not go for the same land, and they count towards the land
  // limit below.
  const busy = new Set(
    list(world, 'armies')
      .filter(
        ({ player, phase }) => world.commanders[player]?.alliance === alliance.id && ['out', 'siege'].includes(phase),
      )
      .map(({ sector }) => sector),
  );
  const home = homeOf(me);
  const near = sectorAt(home.x, home.y);
  const foe = list(world, 'commanders').find(({ account, name }) => account && name === habit.foe)?.alliance;
  // The capital outweighs everything, then lands of the foe. Among the others the rate decides,
  // less a tenth of the distance from home and, for the ambitious, 12 for each step from the
  // capital: three steps and a distance of 200 cost 36 + 20 = 56.
  const value = (id: number): number =>
    (id === CAPITAL ? 5000 : 0) +
    (foe && world.lands[id]!.owner === foe ? 1000 : 0) +
    factsOf(world)[id - 1]!.rate -
    (habit.ambitious ? 12 * toCapital(id) : 0) -
    awayFrom(home, id) / 10;
  // Growth goes outward from the alliance's own lands. Without any, it begins around the person's
  // home.
  const around = own.length ? own.flatMap(({ id }) => neighbours(id)) : [near, ...neighbours(near)];
  const [target] = [...new Set(around)]
    .filter((id) => !busy.has(id) && needed(turn, id) <= free && !blockOf(realm, world, alliance.id, id, time).code)
    .toSorted((a, b) => value(b) - value(a));
  if (target && own.length + busy.size < landLimit(alliance)) return go(target, needed(turn, target));
  const bare = own.find(({ id }) => !armiesAt(world, id).length && !busy.has(id));
  const guards = armiesAt(world, CAPITAL);
  const isWatched = guards.length >= GUARDS || guards.some(({ player }) => player === me.id);
  const capital = !isWatched && habit.ambitious ? own.find(({ id }) => id === CAPITAL) : undefined;
  const watched = capital ?? bare;
  // Half of the free soldiers go, so twice the smallest march must be free for that half to be a
  // valid one.
  return !!watched && free >= 2 * SMALLEST_MARCH && go(watched.id, Math.floor(free / 2));
};

/** A few marches early in the visit, the others when nothing else is left. */
const fewMarches: Wish = (turn, person, scene) => {
  const minutes = person.habit.visits[0]![1];
  // A first visit of 10 minutes gives a limit of 2.5, so three marches pass (0, 1 and 2 are below
  // it); 40 minutes give ten. A proposal counts even if it is then refused.
  if (person.marches >= minutes / 4) return;
  const step = march(turn, person, scene);
  if (step) person.marches += 1;
  return step;
};

/** Gold that stays in the purse while there is still something to learn, and afterwards. */
const RESERVE = 450;
const CHANGE = 100;
const TOP_TECH = 6;
const TOP_STUDY = 3;

const invest: Wish = (turn) => {
  const { world, me } = turn;
  const gold = goldOf(turn);
  const { season, day: today, field, projects, levels, project, xp } = expeditions(turn);
  const stamp = { season, day: today };
  if (!project && !projects[0]!.reason && levels.tech < TOP_TECH)
    return { seconds: 8, action: 'economy.build', id: 'tech' };
  // Studies may dip into the reserve and leave as little as 30 gold: the reserve is there for
  // them.
  const study = field.studies.find(
    ({ rank, required, cost }) => rank < TOP_STUDY && xp >= required && gold >= cost + 30,
  );
  if (study) return { seconds: 8, action: 'economy.study', id: study.id, ...stamp };
  const spare = me.alliance ? ownStock(world, me.id).find(({ amount }) => amount >= 50) : undefined;
  if (spare) return { seconds: 8, action: 'social.sell', ...spare };
  const learns = levels.tech < TOP_TECH || field.studies.some(({ rank }) => rank < TOP_STUDY);
  // Below the reserve this is negative, and the purchases and the gift that follow fall away.
  const left = gold - (learns ? RESERVE : CHANGE);
  const { goods, supplies } = shop(turn);
  const good = goods.findLast(({ used, limit, price }) => used < limit && left >= price);
  if (good) {
    const { id, stamp: quote, price, used } = good;
    return { seconds: 8, action: 'economy.orderGoods', id, stamp: quote, price, used };
  }
  const alliance = world.alliances[me.alliance]!;
  const offer = supplies.stock.findLast(
    ({ used, limit, price, group, level }) =>
      used < limit && left >= price && (!group || (!!alliance && alliance.level >= level)),
  );
  if (offer) {
    const { key, price, group } = offer;
    const quote = { stamp: supplies.stamp, revision: supplies.revision };
    return { seconds: 6, action: 'economy.buyItem', id: key, price, guild: group ? alliance.id : 0, ...quote };
  }
  // Rounded down to tens, with 500 more kept back. With 1247 gold and nothing left to learn: 1147
  // - 500 = 647, so 640 is given. While there is still something to learn: 797 - 500 = 297, so
  // 290.
  const amount = Math.min(100_000, 10 * Math.floor((left - 500) / 10));
  return !!alliance && alliance.level < TOP_HQ && amount >= 100 && { seconds: 8, action: 'social.donate', amount };
};

/**
 * Above 900 gold, investing comes before fieldwork and games; otherwise it waits for its place at
 * the end of the list.
 */
const investWhenRich: Wish = (turn, ...more) => goldOf(turn) > 2 * RESERVE && invest(turn, ...more);

const WISHES: readonly Wish[] = [
  company,
  greed,
  office,
  day,
  sortie,
  war,
  rewards,
  common,
  fewMarches,
  investWhenRich,
  fieldwork,
  games,
  march,
  invest,
];

/**
 * Plays the game at random. Every command type has a hand that draws its fields from the seat's own snapshot, as a
 * player's taps would; one command in ten takes any value at all, since anything may arrive from outside.
 */
import { adjacentPosts } from '../../classic/frontier/alliance/command-post/fronts.ts';
import { choices as trailChoices } from '../../classic/frontier/battles/trail/rules.ts';
import { MODULES } from '../../classic/frontier/progression/drone/tables.ts';
import { COMMAND_TYPES, frontierCommand } from '../../classic/frontier/engine/commands.ts';
import { buildCost } from '../../classic/frontier/numbers/economy/prices.ts';
import type { SeatPrivate, SeatView } from '../../classic/frontier/engine/snapshots.ts';
import { BUILDINGS, EVENTS, HEROES, MISSIONS, SPECS, TECH } from '../../classic/frontier/ground/vocabulary.ts';
import { boons } from '../../classic/frontier/events/spire/tables.ts';
import { SHOP } from '../../classic/frontier/missions/duel/tables.ts';
import { pathTo } from '../../classic/frontier/progression/planner/rules.ts';
import { CHARTERS } from '../../classic/frontier/progression/eras/tables.ts';
import { TALENTS } from '../../classic/frontier/progression/hero-mastery/tables.ts';
import { goals, monuments } from '../../classic/frontier/progression/plaza/tables.ts';
import { RELICS } from '../../classic/frontier/progression/relic-forge/tables.ts';
import { PEOPLE, POSTS } from '../../classic/frontier/progression/residents/tables.ts';
import { CORPS } from '../../classic/frontier/progression/specialists/tables.ts';
import { stamp } from '../../classic/frontier/progression/urban/rules.ts';
import { links } from '../../classic/frontier/progression/urban/tables.ts';
import { fastQuote } from '../../classic/frontier/progression/timed-tasks.ts';
import { tasks } from '../../classic/frontier/progression/factory/rules.ts';
import type { BoardSite } from '../../classic/frontier/territory/provinces/rules.ts';
import { objectiveTile } from '../../classic/frontier/ground/geography.ts';
import type { Dice } from './dice.ts';

/**
 * Hands read `me` without a check, so only a view with its private part may come in.
 */
type Seat = SeatView & { me: SeatPrivate };
/**
 * Values stay unknown because a hand leaves a field undefined when its list is empty, and
 * `randomCommand` may put in a value of another type.
 */
type Fields = Record<string, unknown>;
type Hand = (v: Seat, d: Dice) => Fields;

const keys = Object.keys;
const army = (d: Dice): number => d.whole(0, 2);
/**
 * A hero may be listed at zero, so the keys alone don't tell who has been recruited.
 */
const recruited = ({ me }: Seat): string[] => keys(me.heroes).filter((id) => me.heroes[id]! > 0);
/**
 * One draw in ten takes a hero from the whole table, so commands also name heroes that the seat
 * has not recruited.
 */
const hero = (v: Seat, d: Dice): string => (d.chance(0.9) ? d.pick(recruited(v)) : d.pick(keys(HEROES)));
const built = ({ me }: Seat): string[] => keys(BUILDINGS).filter((id) => me.buildings[id]! > 0);
/**
 * Gives 0 for a part that does not exist yet, such as a muster or a trail, so that the first
 * command about it still carries a number.
 */
const revisionOf = (part: { revision: number } | null | undefined): number => part?.revision ?? 0;
/**
 * Never below 5, even when the seat has fewer: with 40 available the bounds are 5 and 40, with 3
 * they close to 5 and 5.
 */
const troops = ({ me }: Seat, d: Dice): number => Math.max(5, d.whole(5, Math.max(5, me.available)));
const others = (v: Seat): Seat['players'] => v.players.filter((q) => q.id !== v.me.id);
/**
 * A player without an alliance is a side of one: player `p3` gives `solo:p3`.
 */
const side = ({ me }: Seat): string => me.alliance ?? `solo:${me.id}`;
/**
 * The first test on `alliance` matters: without it, a seat with none would count the others
 * without one as its allies.
 */
const allies = (v: Seat): Seat['players'] => others(v).filter((q) => q.alliance && q.alliance === v.me.alliance);
const owned = (v: Seat): number[] => v.tiles.filter((t) => t.owner === v.me.id).map((t) => t.id);
/**
 * A battle carries the id of its player, so several can share one. Commands about a battle
 * therefore name its army instead.
 */
const ownBattles = (v: Seat): Seat['battles'] => v.battles.filter((battle) => battle.id === v.me.id);
/** Rallies of the alliance that still take columns. */
const alliedRallies = (v: Seat): Seat['rallies'] =>
  v.rallies.filter((rally) => rally.phase === 'forming' && rally.group && rally.alliance === v.me.alliance);
/** Sieges in which the seat fights, with its heroes there. */
const ownSieges = (v: Seat): { id: string; heroes: string[] }[] =>
  v.rallies.flatMap(({ id, combat }) => {
    // The seat may stand on either side, so attackers and defenders are searched together. A rally
    // without combat gives no units and drops out below.
    const units = combat ? [...combat.attackers, ...combat.defenders].filter((unit) => unit.id === v.me.id) : [];
    return units.length ? [{ id, heroes: units.flatMap(({ heroes }) => heroes) }] : [];
  });
/** City offensives that the seat's column fights in, or that it could still join. */
const cityWars = (v: Seat, joined: boolean): Seat['cities']['wars'] => {
  // An order's `joined` must equal the argument: false asks for offensives still open to the seat,
  // true for those it is already in.
  const open = v.me.cities.orders.filter((order) => order.joined === joined).map(({ id }) => id);
  // The comparison turns with `joined`: true keeps only wars in the phase `fight`, false only wars
  // in some other phase. Dropping it would offer tactics before the fight and entry during it.
  return v.cities.wars.filter(({ id, phase }) => open.includes(id) && (phase === 'fight') === joined);
};
/** The alliance's breach, while the seat defends elsewhere. */
const openBreach = ({ me }: Seat): string | undefined =>
  me.breach.live?.units.some(({ id }) => id === me.id) ? undefined : me.breach.live?.id;
/** Guards of others at the seat's headquarters. */
const guests = (v: Seat): Seat['marches'] => v.marches.filter((m) => m.kind === 'guard' && m.tile === v.me.home);
/**
 * A site does not tell its owner; that is looked up in `tiles`, whose index is the tile's number.
 */
const ownProvinces = (v: Seat): BoardSite[] => v.provinces.sites.filter(({ tile }) => v.tiles[tile]!.owner === v.me.id);
/**
 * In seven of ten draws the fields repeat an existing site, so tile, kind and level agree with
 * each other. Otherwise, or without a site, an owned tile gets a random kind at level 0.
 */
const province = (v: Seat, d: Dice): Fields => {
  const site = d.pick(ownProvinces(v));
  if (site && d.chance(0.7)) return { tile: site.tile, kind: site.kind, level: site.level };
  return { tile: d.pick(owned(v)), kind: d.whole(0, 3), level: 0 };
};
/**
 * Shared by the league, freight and spire fights, which take the same moves. The slot goes along
 * with each kind, and without a live fight the id is undefined.
 */
const arenaMove = (id: string | undefined, d: Dice): Fields => ({
  id,
  kind: d.pick(['auto', 'focus', 'cast', 'yield']),
  slot: d.whole(0, 4),
});
/**
 * Draws from both lists at once. The fallback to an empty object keeps `in` from throwing when
 * both are empty, and an entry without a serial sends 0.
 */
const recruitment: Hand = (v, d) => {
  const offer = d.pick([...v.me.enlist.list, ...v.me.enlist.offers]);
  const serial = 'serial' in (offer ?? {}) ? (offer as { serial: number }).serial : 0;
  return { id: offer?.id, side: side(v), serial };
};

/** Fields by command type. A type without an entry has none. */
const HANDS: Record<string, Hand> = {
  // Only buildings above level zero; new ones come through `place`.
  build: (v, d) => ({ id: d.pick(built(v)) }),
  place: (v, d) => ({ id: d.pick([...keys(BUILDINGS), ...keys(monuments)]), x: d.whole(2, 26), y: d.whole(2, 26) }),
  // A technology without a cost in the snapshot is left out.
  research: ({ me }, d) => ({ id: d.pick(keys(TECH).filter((id) => me.researchCosts[id])) }),
  switchResearch: (v, d) => ({ id: d.pick(keys(TECH).filter((id) => v.me.research[id]! > 0)) }),
  specialize: (_, d) => ({ id: d.pick(keys(SPECS)) }),
  event: (_, d) => ({ id: d.pick(keys(EVENTS)) }),
  claim: (_, d) => ({ id: d.pick(keys(MISSIONS)) }),
  fortify: (v, d) => ({ tile: d.pick(owned(v)) }),
  hero: (_, d) => ({ id: d.pick(keys(HEROES)) }),
  squad: (v, d) => ({ id: hero(v, d) }),
  formation: (_, d) => ({ id: String(army(d)) }),
  ...Object.fromEntries(
    ['gear', 'armor', 'scanner', 'skill', 'star', 'focusShards'].map((type): [string, Hand] => [
      type,
      (v, d) => ({ id: hero(v, d) }),
    ]),
  ),
  // The team begins with the first formation even when another army is drawn, so a command may ask
  // for heroes who already serve elsewhere.
  lineup: (v, d) => {
    // Recruited heroes who stand in none of the formations.
    const free = recruited(v).filter((id) => !v.me.formations.flat().includes(id));
    // The cut decides between growing and shrinking: with three heroes in the first formation, a
    // draw of 4 adds one free hero, and a draw of 2 sends the third away.
    const team = [...new Set([...v.me.formations[0]!, ...free])].slice(0, d.whole(1, v.me.formationSize));
    const plan = { name: 'Garde 1', style: 'guard', exclusive: false, presets: { assault: team } };
    // Spreading `false` adds nothing, so six commands in ten have no `plan` field at all, rather
    // than an undefined one.
    return { army: d.chance(0.6) ? 0 : army(d), heroes: team, ...(d.chance(0.4) && { plan }) };
  },
  exchangeShards: ({ me }, d) => {
    // Only heroes at five stars with at least two shards qualify.
    const id = d.pick(keys(me.stars).filter((entry) => me.stars[entry] === 5 && me.shards[entry]! > 1));
    return {
      id,
      target: d.pick(['minutes', 'sparks', ...keys(HEROES)]),
      count: d.whole(1, 3),
      stock: me.shards[id ?? ''],
    };
  },

  // This and the next four hands take the tile from the list that the snapshot keeps for their own
  // kind of march, so the lists must not be swapped. The count comes from `troops` and may exceed
  // what is available.
  attack: (v, d) => ({ tile: d.pick(v.me.targets), army: army(d), count: troops(v, d) }),
  gather: (v, d) => ({ tile: d.pick(v.me.gatherTargets), army: army(d), count: troops(v, d) }),
  siege: (v, d) => ({ tile: d.pick(v.me.siegeTargets), army: army(d), count: troops(v, d) }),
  rally: (v, d) => ({ tile: d.pick(v.me.siegeTargets), army: army(d), count: troops(v, d) }),
  reinforce: (v, d) => ({ tile: d.pick(v.me.reinforceTargets), army: army(d), count: troops(v, d) }),
  requestRally: (v, d) => ({ tile: d.pick(v.me.delegateTargets) }),
  joinRally: (v, d) => ({ id: d.pick(alliedRallies(v))?.id, army: army(d), count: troops(v, d) }),
  // Looks only at the leader and not at the phase, unlike `alliedRallies`.
  launchRally: (v, d) => ({ id: d.pick(v.rallies.filter((rally) => rally.leader === v.me.id))?.id }),
  requestGuard: (v, d) => ({ id: d.pick(allies(v).filter((q) => q.canGuard))?.id }),
  dismissGuard: (v, d) => ({ id: d.pick(guests(v))?.id }),
  // Rally and bot are drawn apart, so one may be found while the other is undefined.
  inviteRally: (v, d) => ({ id: d.pick(alliedRallies(v))?.id, bot: d.pick(allies(v).filter((q) => q.canRally))?.id }),
  recall: (_, d) => ({ army: army(d) }),
  retreat: (v, d) => ({ army: d.pick(ownBattles(v))?.army }),
  burst: (v, d) => ({ army: d.pick(ownBattles(v))?.army }),
  move: (v, d) => ({ x: d.roll(), army: d.pick(ownBattles(v))?.army }),
  auto: (v, d) => ({ enabled: d.chance(0.7), army: d.pick(ownBattles(v))?.army }),
  autoPowers: (v, d) => ({ enabled: d.chance(0.5), army: d.pick(ownBattles(v))?.army }),
  // One pick serves both fields; with two picks the hero could come from a battle of another army.
  laneSkill: (v, d) => {
    const battle = d.pick(ownBattles(v));
    return { hero: d.pick(battle?.heroes ?? []), army: battle?.army };
  },
  hunt: (v, d) => ({ id: v.titan.id, army: army(d), count: troops(v, d) }),
  replay: (v, d) => ({ id: d.chance(0.3) ? '' : d.pick(v.me.replays)?.id }),
  siegeOrder: (v, d) => ({ id: d.pick(ownSieges(v))?.id, order: d.pick(['press', 'hold', 'jam']) }),
  // The hero must come from the siege that the id names, hence the single pick.
  siegeSkill: (v, d) => {
    const siege = d.pick(ownSieges(v));
    return { id: siege?.id, hero: d.pick(siege?.heroes ?? []) };
  },

  // A number follows the name, as in `Brume42`, so that few alliances ask for the same one.
  // Spaces, an emoji and tags occur among the names.
  create: (_, d) => ({ name: d.pick(['Aurore', 'Les Loups ❄️', 'Brume', 'Cap Nord', '<i>Sel</i>']) + d.whole(1, 99) }),
  join: (v, d) => ({ id: d.pick(v.alliances.filter(({ war }) => !war))?.id }),
  aid: (v, d) => ({ id: d.pick(allies(v))?.id }),
  // For a seat without an alliance every alliance passes the filter.
  war: (v, d) => ({ id: d.pick(v.alliances.filter((a) => a.id !== v.me.alliance))?.id }),
  inviteAI: recruitment,
  // The serial goes back with the id of the same offer, so the command names that very offer.
  cancelAI: (v, d) => {
    const offer = d.pick(v.me.enlist.offers);
    return { id: offer?.id, side: side(v), serial: offer?.serial };
  },
  // Only bots of the seat's own alliance. The serial stands in the enlist list and not with the
  // player, and a bot missing there sends 0.
  releaseAI: (v, d) => {
    const bot = d.pick(v.players.filter((q) => q.bot && q.alliance && q.alliance === v.me.alliance));
    const row = v.me.enlist.list.find((entry) => entry.id === bot?.id);
    return { id: bot?.id, side: side(v), serial: row?.serial ?? 0 };
  },

  // Sends the level now shown, not the next one. `honorBranch` does the same, while `planAdd`
  // sends the level to be reached.
  wonderBuild: ({ me }) => ({ level: me.astrolabe.level }),
  wonderFocus: (v, d) => ({ id: d.pick(['harvest', 'flight', 'legacy']), season: v.season }),
  honorBranch: ({ me }, d) => {
    const branch = d.whole(0, 2);
    return { branch, level: me.prestige.levels[branch] };
  },
  pairPlan: (_, d) => ({ slot: d.whole(0, 3), id: d.pick(['auto', 'cover', 'focus', 'rescue']) }),
  // The upper bound is the room left, but at least 1: capacity 100 with 80 troops gives 1 to 20,
  // and a full camp still asks for 1.
  musterAdd: ({ me }, d) => ({
    count: d.whole(1, Math.max(1, me.capacity - me.troops)),
    revision: revisionOf(me.muster),
  }),
  // The highest index is one below the queue's length. An empty or absent queue counts as one
  // entry, which gives index 0 instead of -1.
  musterCancel: ({ me }, d) => ({
    index: d.whole(0, (me.muster?.queue.length || 1) - 1),
    revision: revisionOf(me.muster),
  }),
  // The doubled 1 in the counts makes single pieces twice as likely as 3 or 5.
  factoryMake: ({ me }, d) => ({
    revision: me.factory.revision,
    index: d.whole(0, 6),
    count: d.pick([1, 1, 3, 5]),
  }),
  factoryCancel: ({ me }, d) => ({ revision: me.factory.revision, index: d.whole(0, 3) }),
  // Turns the calendar's seconds into a whole day, counted from 0: 200,000 gives day 2.
  factoryTrade: ({ me }, d) => ({
    revision: me.factory.revision,
    index: d.whole(0, 2),
    day: Math.floor(me.calendar / 86_400),
  }),
  factoryBook: (v, d) => ({ revision: v.me.factory.revision, id: hero(v, d) }),
  factoryGive: (v, d) => ({
    revision: v.me.factory.revision,
    id: d.pick(['books', 'seconds']),
    tile: d.pick(v.me.reinforceTargets),
  }),
  factoryFast: ({ me }, d) => ({
    revision: me.factory.revision,
    id: d.pick(tasks(me))?.key,
    seconds: d.pick([60, 300, 1800]),
  }),
  // Aims up to three levels higher, capped at 25: from 24 a draw of 3 still gives 25. The stamp is
  // worked out for exactly this id and level, so neither may change after the call to `pathTo`.
  planPath: (v, d) => {
    const id = d.pick(built(v));
    const level = Math.min(25, v.me.buildings[id]! + d.whole(1, 3));
    return { id, level, revision: v.me.plan.revision, stamp: pathTo(v.me, id, level, buildCost)?.stamp };
  },
  // Counts what is already under way for the same building: at level 3, with two entries queued
  // and one job running, the next level to plan is 7.
  planAdd: (v, d) => {
    const id = d.pick(built(v));
    const queued = v.me.plan.queue.filter((entry) => entry.id === id).length;
    const running = v.me.jobs.filter((job) => job.id === id).length;
    return { id, level: v.me.buildings[id]! + queued + running + 1, revision: v.me.plan.revision };
  },
  // The index ignores the queue's length, so it may point past the end of a short plan; the next
  // hand does the same.
  planCancel: ({ me }, d) => ({ index: d.whole(0, 2), revision: me.plan.revision }),
  planFirst: ({ me }, d) => ({ index: d.whole(0, 2), revision: me.plan.revision }),
  // Stamp and revision must come from the same snapshot, in this hand and in the two below.
  urbanFund: ({ me }, d) => ({ id: d.pick(keys(links)), stamp: stamp(me), revision: revisionOf(me.urban) }),
  urbanSave: ({ me }, d) => ({ index: d.whole(0, 2), stamp: stamp(me), revision: revisionOf(me.urban) }),
  urbanLoad: ({ me }, d) => ({ index: d.whole(0, 3), stamp: stamp(me), revision: revisionOf(me.urban) }),
  plazaShare: (_, d) => ({ enabled: d.chance(0.8) }),
  // Towns stand in the list twice and -1 once, so with three towns -1 is one entry of seven.
  // Without towns it is the only choice.
  plazaVisit: ({ me }, d) => ({ tile: d.pick([-1, ...me.visits.towns, ...me.visits.towns]) }),
  // The snapshot names the guest by player, but the command wants a tile, so the guest's home is
  // looked up.
  plazaPraise: (v) => ({ tile: v.players.find((q) => q.id === v.me.plaza.guest)?.home }),
  plazaFair: (_, d) => ({ id: d.pick(keys(goals)) }),
  // A monument counts as placed if it has its own entry in the layout, whatever that entry holds.
  plazaStore: ({ me }, d) => ({ id: d.pick(keys(monuments).filter((id) => Object.hasOwn(me.layout, id))) }),
  // A monument without an entry has level 0.
  plazaLevel: ({ me }, d) => {
    const id = d.pick(keys(monuments));
    return { id, level: me.plaza.levels[id] ?? 0 };
  },
  rescue: (_, d) => ({ id: d.pick(keys(PEOPLE)) }),
  assignResident: ({ me }, d) => ({ id: d.pick(keys(me.residents)), site: d.pick(['none', ...keys(POSTS)]) }),
  // Half the commands leave the count out. The others stay within the number of wounded, but ask
  // for at least 1.
  heal: ({ me }, d) => (d.chance(0.5) ? {} : { count: d.whole(1, Math.max(1, me.wounded.count)) }),
  // Building jobs take the prefix `build:` before their id, while `study` and `heal` stand alone.
  askAid: ({ me }, d) => ({ id: d.pick(['study', 'heal', ...me.jobs.map((job) => `build:${job.id}`)]) }),
  giveAid: ({ me }, d) => ({ id: d.pick(me.aid.requests)?.id }),
  mentor: (v, d) => ({ id: hero(v, d), count: d.pick([5, 5, 25]) }),
  // The quote's id belongs to this kind, this length and the snapshot's time, so the command must
  // send the same kind and minutes that were quoted.
  fastProject: (v, d) => {
    const kind = d.pick(['study', 'district']);
    const minutes = d.pick([5, 30]);
    return { id: fastQuote(v.me, kind, v.time, minutes)?.id, kind, minutes };
  },
  // Both corps are drawn apart and may turn out the same.
  retrain: (_, d) => ({ id: d.pick(keys(CORPS)), from: d.pick(keys(CORPS)), count: d.whole(1, 5) }),
  drill: (_, d) => ({ id: d.pick(keys(CORPS)), count: d.whole(1, 6) }),
  promote: ({ me }, d) => ({
    id: d.chance(0.5) ? d.pick(keys(me.idleRoster)) : d.pick(keys(CORPS)),
    count: d.whole(1, 4),
  }),
  convert: (_, d) => ({ id: d.pick(keys(CORPS)), count: d.whole(1, 6) }),
  doctrine: (_, d) => ({ id: d.pick(['balanced', ...keys(CORPS)]), army: army(d) }),
  talent: (v, d) => ({ id: d.pick(keys(TALENTS)), hero: hero(v, d) }),
  respec: ({ me }, d) => ({ hero: d.pick(keys(me.talents)) }),
  accelerate: ({ me }, d) => ({ id: d.pick(me.jobs)?.id }),
  charter: (_, d) => ({ id: d.pick(keys(CHARTERS)) }),
  forge: (_, d) => ({ id: d.pick(keys(RELICS)) }),
  equipRelic: (v, d) => ({ hero: hero(v, d), id: d.pick(keys(v.me.relics)) }),
  // Sends the present rank, or 0 for a hero without an heirloom.
  heirLevel: (v, d) => {
    const id = hero(v, d);
    return { id, level: v.me.heirlooms.items[id]?.rank ?? 0 };
  },
  heirMode: ({ me }, d) => ({ id: d.pick(keys(me.heirlooms.items)), mode: d.pick(['force', 'ward', 'pulse']) }),
  branchRole: (_, d) => ({ army: army(d), branch: d.whole(0, 2), value: d.whole(0, 2) }),
  branchMix: (_, d) => ({ army: army(d), branch: d.whole(0, 2), value: d.whole(0, 4) }),
  // Picks among the sites whose level is above zero: levels 0, 2, 0, 1 leave the sites 1 and 3. If
  // none is left, any number within the bounds goes out.
  restoreSite: ({ me }, d) => {
    const free = me.outskirts.levels.flatMap((level, i) => (level > 0 ? [i] : []));
    return { site: d.pick(free) ?? d.whole(0, 11) };
  },
  // Each shape belongs to one army. The values of all three are drawn before one is picked, so a
  // change to a shape not chosen still shifts the later draws.
  sortieSize: (_, d) =>
    d.pick([
      { army: 0, field: 'reset' },
      { army: 1, field: 'share', value: d.whole(50, 100) },
      { army: 2, field: 'addReserve', value: d.pick([-50, -10, -1, 1, 10, 50]) },
    ]),

  // The meaning of `id` follows `op`: a stance for `stance`, a hero for the other four.
  garrison: (v, d) =>
    d.chance(0.5)
      ? { op: 'stance', id: d.pick(['balanced', 'shelter', 'counter', 'reserve']) }
      : { op: d.pick(['add', 'remove', 'up', 'down']), id: hero(v, d) },
  // Four of the five entries are fixed, so the sites 0, 3, 6 and 9 come up far more often than the
  // rest.
  freeSite: (_, d) => ({ site: d.pick([0, 3, 6, 9, d.whole(0, 11)]), army: army(d) }),
  eliteStage: ({ me }, d) => ({ stage: d.whole(1, Math.max(1, me.front.stars.length)), army: army(d) }),
  // Reaches one stage beyond those with an entry in `stars`, up to 60: twelve entries allow stage
  // 13. `eliteStage` stops at the last entry instead.
  expedition: ({ me }, d) => ({ stage: d.whole(1, Math.min(60, me.front.stars.length + 1)), army: army(d) }),
  // Finds the first stage with three stars; stages count from 1, so stars 2, 3 give stage 2.
  // Without a match, -1 becomes 0 and then stage 1.
  sweep: ({ me }, d) => ({ stage: me.front.stars.indexOf(3) + 1 || 1, army: army(d) }),
  routeChest: (_, d) => ({ id: `${d.whole(0, 5)}:${d.whole(0, 2)}` }),
  displayTrophy: (_, d) => ({ region: d.whole(-1, 5) }),
  trailBank: ({ me }) => ({ revision: revisionOf(me.trail) }),
  trailBuy: ({ me }, d) => ({ index: d.whole(0, 5), revision: revisionOf(me.trail) }),
  // On a trail the index is one of the choices open there. Without one it is drawn from 0 to 5 and
  // the revision is 0.
  trailGo: (v, d) => ({
    index: v.me.trail ? d.pick(trailChoices(v, v.me.trail)) : d.whole(0, 5),
    army: army(d),
    revision: revisionOf(v.me.trail),
  }),
  droneSlot: (_, d) => ({ id: d.pick(keys(MODULES)) }),
  droneUpgrade: (_, d) => ({ id: d.pick(['frame', ...keys(MODULES)]) }),
  droneArmy: (_, d) => ({ army: army(d) }),

  provinceBuild: province,
  // Takes the same fields as building and adds `working` in three of ten commands.
  provinceRetire: (v, d) => ({ ...province(v, d), ...(d.chance(0.3) && { working: d.chance(0.5) }) }),
  // Both sites must have nothing `left`; one comes from the reserve and one does not. If either
  // group is empty, its field stays undefined.
  provinceSwap: (v, d) => {
    const idle = ownProvinces(v).filter(({ left }) => left === 0);
    return {
      tile: d.pick(idle.filter(({ reserve }) => reserve))?.tile,
      replace: d.pick(idle.filter(({ reserve }) => !reserve))?.tile,
    };
  },
  provinceLaw: (v, d) => ({ tile: d.pick(owned(v).filter((id) => objectiveTile(v.tiles[id]))), kind: d.whole(0, 2) }),
  // A side already recorded with the paths comes before the present one, which can differ from it
  // after a change of alliance.
  seasonPath: (v, d) => ({
    side: v.me.tarrowen.paths?.side ?? side(v),
    season: v.season,
    path: d.pick(['supply', 'vanguard']),
  }),
  seasonReview: (v, d) => ({ id: d.pick(['', ...v.tarrowen.archived.map(String)]) }),
  convoy: (v, d) => ({ id: v.tarrowen.convoy?.id, army: army(d), count: troops(v, d) }),
  // The level is that of the chosen project in the seat's alliance, and 0 if there is no alliance
  // or no such project.
  project: (v, d) => {
    const id = d.pick(['roads', 'bastions', 'trade'] as const);
    const level = v.alliances.find((a) => a.id === v.me.alliance)?.projects?.[id]?.level;
    return { id, count: d.pick([1, 5, 10]), level: level ?? 0 };
  },
  warPlan: (_, d) => ({ id: d.pick(['advance', 'siege', 'hold']) }),
  warJoin: ({ me }, d) => ({ id: me.tarrowen.plan?.id ?? d.pick(['advance', 'siege', 'hold']) }),
  objective: (v, d) => ({ tile: d.pick(v.tiles.filter(objectiveTile))?.id }),

  // With a front, about half the orders staff it, 15 in 100 begin a new one and 35 concern
  // members. Without a front it is 30 and 70.
  allianceOrder: (v, d) => {
    const own = v.alliances.find((a) => a.id === v.me.alliance);
    const front = v.me.command?.front;
    const base = { alliance: own?.id, leader: own?.leader, season: v.season };
    // Drawn before the branches, so it uses up a draw even when the order needs no member.
    const member = d.pick(others(v).filter((q) => q.alliance === own?.id));
    if (front && d.chance(0.5)) return { ...base, op: 'staff', id: front.id, tile: d.pick(front.posts).tile };
    // Begins with a city and at most two of the posts beside it.
    if (d.chance(0.3)) {
      const city = d.pick(v.tiles.filter((tile) => tile.kind === 'city'));
      const posts = adjacentPosts(v, city?.id ?? 0)
        .slice(0, 2)
        .map((tile) => tile.id);
      return { ...base, op: 'begin', tile: city?.id, posts };
    }
    const op = d.pick(['permit', 'deputy', 'officer', 'remove', 'handover', 'accept', 'decline', 'withdraw', 'close']);
    // The member's id goes out with each of these operations, `enabled` only with `permit`.
    return { ...base, op, id: member?.id, ...(op === 'permit' && { enabled: d.chance(0.5) }) };
  },
  roomRead: ({ me }, d) => ({ alliance: me.alliance, seen: me.room?.seq ?? 0, open: d.chance(0.8), page: 0 }),
  // With no row to pick, the action falls back on the room's `postId`.
  roomAction: ({ me }, d) => ({
    alliance: me.alliance,
    id: d.pick(me.room?.rows ?? [])?.id ?? me.room?.postId,
    action: d.pick(['pin', 'remove', 'mute', 'unmute', 'close', 'join', 'retry']),
  }),
  // Plain notes are twice as likely as any other kind. The texts include tags, joined emoji and
  // 160 letters in a row, and the tile list is never empty because the home is in it.
  roomPost: (v, d) => ({
    alliance: v.me.alliance,
    season: v.season,
    kind: d.pick(['note', 'note', 'guard', 'rally', 'capture', 'aid', 'city', 'hold', 'advance', 'meet']),
    tile: d.chance(0.6) ? d.pick([...v.me.targets, ...v.me.siegeTargets, v.me.home]) : null,
    text: d.pick(['', 'On y va ?', '<b>é̂👩‍🚀</b>  deux', 'x'.repeat(160)]),
    ref: d.pick(['', '', d.pick(v.rallies)?.id ?? '']),
  }),
  // Target and recipient must describe the same peer. Peace carries a duration, while trade
  // carries goods and amounts.
  envoy: (v, d) => {
    const peer = d.pick(v.me.tarrowen.embassy?.peers ?? []);
    const base = { side: side(v), target: peer?.id, recipient: peer?.recipient, season: v.season };
    if (d.chance(0.5)) return { ...base, kind: 'peace', duration: d.pick([300, 600]) };
    return { ...base, kind: 'trade', give: d.pick(['food', 'metal']), send: 100, ask: d.pick([50, 100, 200]) };
  },
  envoyReply: ({ me }, d) => ({
    id: d.pick(me.tarrowen.embassy?.offers ?? [])?.id,
    answer: d.pick(['accept', 'accept', 'decline', 'withdraw']),
  }),
  // The current one comes first, then the first of the past ones.
  jointDismiss: ({ me }) => ({ id: (me.tarrowen.joint?.current ?? me.tarrowen.joint?.past[0])?.id }),
  cityCall: (v, d) => ({ tile: d.pick(v.me.cities.sites), army: army(d), count: troops(v, d) }),
  cityJoin: (v, d) => ({ id: d.pick(cityWars(v, false))?.id, army: army(d), count: troops(v, d) }),
  // The round is the number of turns already recorded, so after two turns the command says 2.
  // `cityReserve` counts the same way.
  cityTactic: (v, d) => {
    const war = d.pick(cityWars(v, true));
    return { id: war?.id, round: war?.turns.length, choice: d.whole(0, 2) };
  },
  cityReserve: (v, d) => {
    const war = d.pick(cityWars(v, true));
    return { id: war?.id, round: war?.turns.length, enabled: d.chance(0.8) };
  },

  // Before joining, the only command is `join`; the others need a place in the storm. A forced
  // side of 0 still holds, because `??` passes over null and undefined only.
  isles: (v, d) => {
    const base = { id: v.me.storm.serial, season: v.season };
    if (!v.me.storm.joined)
      return { ...base, op: 'join', army: army(d), side: v.me.storm.forced ?? d.whole(0, 1), captain: d.whole(0, 4) };
    // The six shapes are equally many entries, and the last becomes `leave` once in ten, so a seat
    // leaves about once in sixty draws.
    return d.pick<Fields>([
      { ...base, op: 'ready', enabled: true },
      { ...base, op: 'auto', enabled: d.chance(0.5) },
      { ...base, op: 'ping', tile: d.whole(1, 5) },
      { ...base, op: 'go', k: d.whole(0, 1), tile: d.whole(0, 6) },
      { ...base, op: 'cast', k: d.whole(0, 1), skill: d.pick(['ward', 'restore', 'rally']) },
      { ...base, op: d.chance(0.1) ? 'leave' : 'ping', tile: d.whole(1, 5) },
    ]);
  },
  breachStart: (v, d) => ({ army: army(d), count: troops(v, d), tier: d.pick([1, 1, 2, 3]) }),
  // The id is undefined when there is no breach or the seat already defends in it.
  breachJoin: (v, d) => ({ army: army(d), count: troops(v, d), id: openBreach(v) }),
  breachLane: ({ me }, d) => ({ id: me.breach.live?.id, lane: d.whole(0, 2) }),
  breachPower: ({ me }, d) => ({ id: me.breach.live?.id, kind: d.pick(['wall', 'heal', 'freeze', 'blast']) }),
  breachAuto: ({ me }) => ({ id: me.breach.live?.id }),
  breachBot: ({ me }) => ({ id: me.breach.live?.id }),
  // At most one stage beyond the last cleared, and never above 30.
  leagueStage: ({ me }, d) => ({ army: army(d), stage: d.whole(1, Math.min(30, me.league.cleared + 1)) }),
  leagueInvite: (v, d) => ({ id: d.pick(others(v).filter((q) => !q.bot))?.id, army: army(d) }),
  leagueAccept: ({ me }, d) => ({ id: me.arena.invite?.id, army: army(d) }),
  leagueDecline: ({ me }) => ({ id: me.arena.invite?.id }),
  leaguePlay: ({ me }, d) => arenaMove(me.arena.live?.id, d),
  freightPlay: ({ me }, d) => arenaMove(me.freight.fight?.id, d),
  spirePlay: ({ me }, d) => arenaMove(me.spire.run?.live?.id, d),
  laurelFight: (v, d) => {
    const id = hero(v, d);
    return { id, army: army(d), tier: v.me.laurels?.[id]?.rank ?? 0 };
  },
  laurelLook: ({ me }, d) => ({ id: d.pick(keys(me.laurels ?? {})), classic: d.chance(0.5) }),
  freightSend: ({ me }, d) => ({ id: d.pick(me.freight.offers)?.id, army: army(d) }),
  // A truck that carries a `reason` is passed over.
  freightRaid: ({ me }, d) => ({
    id: d.pick(me.freight.trucks.filter((truck) => !truck.reason))?.id,
    army: army(d),
  }),
  // Takes the floor after the last one cleared in that house, up to 10. `cleared` needs a number
  // for every house drawn, or the floor becomes NaN.
  spireStart: ({ me }, d) => {
    const house = d.whole(0, 9);
    return { army: army(d), house, floor: Math.min(10, me.spire.cleared[house]! + 1) };
  },
  spireNext: ({ me }, d) => ({ id: me.spire.run?.key, round: me.spire.run?.round, boon: d.pick(keys(boons)) }),
  spireEnd: ({ me }) => ({ id: me.spire.run?.key }),

  // Two entries of three are `all`, and the third is too when the book has no offers.
  missionReward: ({ me }, d) => ({ id: d.pick(['all', 'all', d.pick(me.operationsBook?.offers ?? [])?.id ?? 'all']) }),
  duelBoost: ({ me }) => ({ id: String(me.duel.round) }),
  duelBuy: (_, d) => ({ id: d.pick(keys(SHOP)) }),
  signal: ({ me }, d) => ({ id: d.pick(me.radarBoard.offers)?.id, choice: d.whole(0, 1), army: army(d) }),
  redirect: ({ me }, d) => ({ id: d.pick(me.radarBoard.active)?.id, choice: d.whole(0, 1) }),
  // Only cells that hold -2 can be chosen, and their index is sent, not their value. Without a
  // dig, round, side and cell stay undefined.
  excavate: ({ me, season }, d) => {
    const dig = me.excavation;
    const cells = dig?.cells.flatMap((cell, i) => (cell === -2 ? [i] : [])) ?? [];
    return { round: dig?.round, season, side: dig?.side, cell: d.pick(cells) };
  },
  // Asks for the chapter after the present one: 1 for a hero without a path, and 4 again for one
  // already at 4.
  heroChapter: (v, d) => {
    const id = hero(v, d);
    return { id, chapter: Math.min(4, (v.me.paths[id]?.chapter ?? 0) + 1) };
  },
  heroStyle: ({ me }, d) => ({ id: d.pick(keys(me.paths)), style: d.pick(['solo', 'relay']) }),
};

/**
 * Holds values that ordinary checks let slip: a fraction, a number that overflows when doubled,
 * and names that a plain object answers to without having them as its own. The lists and the
 * object are shared between commands, so nobody may change them.
 */
const ANY = [
  null,
  -1,
  0,
  1,
  2.5,
  1368,
  1e308,
  '',
  'constructor',
  '__proto__',
  'nova',
  'hq',
  'solo:p0',
  true,
  [],
  ['nova', 'nova'],
  { id: 1 },
];

/** What a snapshot offers for a moment only. */
const MOMENTS: Record<string, (v: Seat) => unknown> = {
  // Only the truth of the result counts, so a length, an id or an object will do. Each entry
  // should look where the hand of the same name looks, or the type is favoured while its hand
  // finds nothing.
  joinRally: (v) => alliedRallies(v).length,
  inviteRally: (v) => alliedRallies(v).length,
  dismissGuard: (v) => guests(v).length,
  // One battle whose burst is ready is enough; the hand then picks among all battles of the seat.
  burst: (v) => ownBattles(v).some(({ burstReady }) => burstReady <= v.time),
  siegeOrder: (v) => ownSieges(v).length,
  siegeSkill: (v) => ownSieges(v).length,
  join: ({ me }) => !me.alliance,
  create: ({ me }) => !me.alliance,
  // Only for a chief with fewer than two offers open, and `cancelAI` waits until there are two.
  inviteAI: ({ me }) => me.enlist.chief && me.enlist.offers.length < 2,
  cancelAI: ({ me }) => me.enlist.offers.length > 1,
  musterCancel: ({ me }) => me.muster?.queue.length,
  // Asks only for a reserve, so the hand may still lack a site to replace.
  provinceSwap: (v) => ownProvinces(v).some(({ reserve }) => reserve),
  cityJoin: (v) => cityWars(v, false).length,
  cityTactic: (v) => cityWars(v, true).length,
  cityReserve: (v) => cityWars(v, true).length,
  breachJoin: openBreach,
  jointDismiss: ({ me }) => me.tarrowen.joint?.current,
  redirect: ({ me }) => me.radarBoard.active.length,
  leaguePlay: ({ me }) => me.arena.live,
  freightPlay: ({ me }) => me.freight.fight,
  spirePlay: ({ me }) => me.spire.run?.live,
};

/** One tap somewhere; every third time the player looks first at what will not wait. */
function tap(view: Seat, d: Dice): Fields {
  // Asks every entry anew for each tap, since the view changes between commands.
  const moments = keys(MOMENTS).filter((type) => MOMENTS[type]!(view));
  // Without moments no chance is drawn and the type comes from the full list, which also serves
  // seven taps in ten when there are some.
  const type = d.pick(moments.length && d.chance(0.3) ? moments : COMMAND_TYPES);
  // A type without a hand spreads undefined, which adds nothing, and the command is just its type.
  return { type, ...HANDS[type]?.(view, d) };
}

/** A command that a player of this seat might send now. */
export function randomCommand(view: Seat, d: Dice): Fields {
  // A command that `frontierCommand` does not read is drawn afresh up to five times, type
  // included. If the sixth still fails, it is sent as it is.
  let command = tap(view, d);
  // Where a hand finds nothing to point at, the screen has no button either.
  for (let tries = 0; tries < 5 && !frontierCommand(command).command; tries++) command = tap(view, d);
  // Comes after the check, so a spoilt field is not drawn again. The field may be `type` itself or
  // one that the command did not have, and the rest stays as drawn.
  return d.chance(0.1)
    ? { ...command, [d.pick([...keys(command), 'id', 'army', 'tile', 'count'])]: d.pick(ANY) }
    : command;
}

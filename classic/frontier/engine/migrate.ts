/*
 * Takes a stored world through shape checks, version steps and feature checks, all on the same
 * object. The shape checks come first because the later steps read tiles, players and battles
 * without testing them again. A version step runs only when `w.version` equals its number and
 * leaves a higher one behind, so an old save passes through the steps in turn within one call. The
 * checks of commanders and features follow for saves of every version, and they go through
 * `inspect`, which knows whether the save is an older one.
 */
import * as cityWar from '../alliance/city-war/save-check.ts';
import * as commandPost from '../alliance/command-post/save-check.ts';
import * as room from '../alliance/room/rules.ts';
import * as trail from '../battles/trail/save-check.ts';
import * as drone from '../progression/drone/save-check.ts';
import * as elite from '../battles/elite/save-check.ts';
import * as expedition from '../battles/expedition/save-check.ts';
import * as garrison from '../battles/garrison/rules.ts';
import * as powers from '../battles/powers/save-check.ts';
import * as road from '../battles/road/save-check.ts';
import * as siege from '../battles/siege/archive.ts';
import * as siegeSave from '../battles/siege/save-check.ts';
import * as titan from '../battles/titan/rules.ts';
import * as titanSave from '../battles/titan/save-check.ts';
import * as league from '../events/league/save-check.ts';
import * as breach from '../events/breach/save-check.ts';
import * as laurels from '../events/laurels/save-check.ts';
import * as freight from '../events/freight/rules.ts';
import * as isles from '../events/isles/save-check.ts';
import * as spire from '../events/spire/save-check.ts';
import * as duel from '../missions/duel/save-check.ts';
import * as dig from '../missions/dig/save-check.ts';
import * as journal from '../missions/journal/rules.ts';
import * as journeys from '../missions/journeys/save-check.ts';
import * as radar from '../missions/radar/save-check.ts';
import * as aid from '../progression/aid/save-check.ts';
import * as astrolabe from '../progression/astrolabe/save-check.ts';
import { fillHeritage, fillProgression, checkDevelopment } from '../progression/commander-record.ts';
import { projects } from '../progression/construction-crews.ts';
import * as planner from '../progression/planner/rules.ts';
import { readPlan } from '../progression/formations/rules.ts';
import * as plaza from '../progression/plaza/rules.ts';
import * as outskirts from '../progression/outskirts/save-check.ts';
import * as prestige from '../progression/prestige/save-check.ts';
import * as muster from '../progression/muster/rules.ts';
import * as research from '../progression/research/save-check.ts';
import * as residents from '../progression/residents/rules.ts';
import * as sorties from '../progression/sorties/rules.ts';
import * as urban from '../progression/urban/rules.ts';
import * as veterans from '../progression/veterans/rules.ts';
import * as factory from '../progression/factory/save-check.ts';
import * as chronicle from '../territory/chronicle/save-check.ts';
import * as provinces from '../territory/provinces/save-check.ts';
import { realignTerritory } from '../territory/season/crown.ts';
import * as season from '../territory/season/state.ts';
import * as seasonSave from '../territory/season/save-check.ts';
import * as withdrawals from '../territory/withdrawals.ts';
import { deployments, formationSize, free, inField, keyOf, support } from '../numbers/armies.ts';
import { development, upgradeTown } from './commander.ts';
import { upgradeDiplomacy, checkDiplomacy } from './diplomacy.ts';
import { tally } from '../numbers/economy/payment.ts';
import { buildCost } from '../numbers/economy/prices.ts';
import * as enlist from './enlist/rules.ts';
import { isNumber, isRecord } from '../../../shared/input-checks.ts';
import { everyone, levels, player } from '../ground/lookups.ts';
import { addLatecomers, isIntact } from './latecomers.ts';
import { goesOn, inspector } from './outgrown.ts';
import { validReturn } from './absence.ts';
import type { Commander, World } from '../ground/records.ts';
import { restoreRivals } from './rivals/placement.ts';
import { services } from './services.ts';
import { canPlace } from '../numbers/town-plots.ts';
import { BUILDINGS, HEROES, TILES } from '../ground/vocabulary.ts';

/**
 * Side lengths of the square maps: a side of 13 needs exactly 169 tiles.
 */
const SIDES = [13, 25, 37];
const SEATS = 8;
/**
 * The highest version that is accepted. Raising it calls for a step in `migrate` that starts from
 * the previous number.
 */
const VERSION = 6;

/**
 * Any falsy value fails, so a condition may end in a lookup that found nothing. The assertion type
 * lets the code after it rely on the condition.
 */
function require(sound: unknown, fault: string): asserts sound {
  if (!sound) throw new Error(fault);
}

/**
 * The integer test keeps out names such as "length", which are also `in` an array; negative and
 * too large ids are simply not there.
 */
const isTile = (w: World, id: unknown): boolean => Number.isInteger(id) && (id as number) in w.tiles;

/**
 * Checks a stored world and brings it to the current version, in place. Refuses it with an error that names the part at
 * fault; the object may then be half upgraded, so the caller drops it and keeps its stored copy. A world that another
 * version has stored is only refused when the game cannot go on with it.
 */
export function migrate(w: World, now: number = Date.now()): World {
  // `checkState` reads the lengths and entries of lists that only `checkCampaign` has proved to be
  // lists, so these two can't be swapped.
  checkCampaign(w);
  checkState(w);
  if (w.version === 1) addProgression(w, now);
  // Must follow the step from version 1, which creates the marches and the clock that are demanded
  // here.
  checkProgression(w);
  fillDefaults(w);
  if (w.version === 2) upgradeOperations(w);
  if (w.version === 3) upgradeDiplomacy(w);
  addLatecomers(w);
  // The mark alone is not enough: a number, list or record of the wrong kind makes the save count
  // as a current one. The mark is then removed, so that it is not stored again with the world.
  const older = w.older === true && isIntact(w);
  delete w.older;
  const inspect = inspector(w, older);
  restoreRivals(w);
  inspect(() => checkDiplomacy(w));
  // A save of version 5 still counts as old here, because `startTerritorySeason` sets 6 only
  // further down.
  if (w.version < VERSION) for (const p of everyone(w)) fillProgression(p);
  inspect(() => checkDeployments(w));
  if (w.version === 4) siege.upgrade(w);
  inspect(() => siegeSave.check(w));
  if (w.version === 5) startTerritorySeason(w);
  // One commander passes all of his checks before the next one begins, and each check has an
  // `inspect` of its own.
  for (const p of everyone(w)) for (const check of COMMANDER_CHECKS) inspect(() => check(p, w));
  for (const check of FEATURE_CHECKS) inspect(() => check(w));
  tally(w);
  // Decided last, when every check has had its turn; the error carries the first entry of
  // `w.excused`.
  if (older && w.excused && !goesOn(w)) throw new Error(w.excused[0]);
  return w;
}

function checkCampaign(w: World): void {
  // The tests stop at the first failure, so the order protects the later ones: a null world never
  // reaches `w.version`. A campaign with no time left is refused as well.
  require(isRecord(w) &&
    Number.isInteger(w.version) &&
    w.version >= 1 &&
    w.version <= VERSION &&
    SIDES.includes(w.w) &&
    w.h === w.w &&
    Array.isArray(w.tiles) &&
    w.tiles.length === w.w * w.h &&
    Array.isArray(w.players) &&
    Array.isArray(w.battles) &&
    Array.isArray(w.alliances) &&
    w.left > 0, 'Invalid Varrow campaign');
}

function checkState(w: World): void {
  // A tile's id must be its index, since ids are used directly to look up tiles. Own keys only, or
  // a kind called "constructor" would pass.
  const soundTile = (tile: World['tiles'][number], i: number): boolean =>
    isRecord(tile) && tile.id === i && Object.hasOwn(TILES, tile.kind);
  const soundSeat = (p: Commander): boolean =>
    isRecord(p) &&
    !!p.id &&
    isTile(w, p.home) &&
    isRecord(p.heroes) &&
    isRecord(p.buildings) &&
    Array.isArray(p.squad) &&
    Array.isArray(p.missions);
  // Seats are tested before battles, because `player` searches them for the commander of each
  // battle. `Number.isFinite` converts nothing, so a time stored as text is refused.
  require(Array.isArray(w.history) &&
    w.players.length <= SEATS &&
    [w.time, w.left, w.duration].every(Number.isFinite) &&
    w.tiles.every(soundTile) &&
    w.players.every(soundSeat) &&
    w.battles.every(
      (b) => isRecord(b) && player(w, b.id) && isTile(w, b.tile) && Array.isArray(b.objects) && Array.isArray(b.events),
    ), 'Invalid Varrow state');
}

/** Version 1 had neither marches, nor a calendar, nor anything to develop. */
function addProgression(w: World, now: number): void {
  w.marches = [];
  // The clock counts seconds and `savedAt` milliseconds: a `now` of 90000 gives 90 and 90000.
  w.clock = now / 1000;
  w.savedAt = now;
  for (const p of w.players) Object.assign(p, development(w, p));
  for (const alliance of w.alliances) alliance.war = null;
  for (const battle of w.battles) battle.burstReady = w.time + 2;
  w.version = 2;
}

function checkProgression(w: World): void {
  // These fields are read without a test by the steps that follow, and an empty list of marches is
  // fine.
  require(Number.isFinite(w.clock) &&
    Array.isArray(w.marches) &&
    w.marches.every((m) => isRecord(m) && isTile(w, m.from) && isTile(w, m.tile) && Number.isFinite(m.end)) &&
    w.players.every(
      (p) =>
        [p.research, p.gear, p.skills, p.stars, p.shards].every(isRecord) &&
        Array.isArray(p.formations) &&
        Array.isArray(p.events),
    ), 'Invalid Varrow progression');
}

function fillDefaults(w: World): void {
  for (const p of w.players) {
    // An unsound record of an absence is dropped and does not cost the player the campaign.
    if (p.lastAway !== undefined && !validReturn(p.lastAway)) delete p.lastAway;
    // Only null and undefined are filled, so levels already stored stay as they are.
    p.armor ??= levels(HEROES);
    p.scanner ??= levels(HEROES);
    // Sectors held now have given their first-capture loot already.
    p.looted ??= w.tiles.filter((tile) => tile.kind !== 'base' && tile.owner === p.id).map((tile) => tile.id);
  }
  // What left before there were specialists has none.
  for (const sent of [...w.marches, ...w.battles]) if (sent.id !== 'ai') sent.roster ??= {};
}

/** Version 2 had one army, no town plan and no keys on what is away. */
function upgradeOperations(w: World): void {
  for (const p of w.players) upgradeTown(p);
  for (const sent of [...w.marches, ...w.battles]) {
    const p = player(w, sent.id);
    // No commander has this id, so the entry belongs to the Varrow and its key is made from the
    // tile.
    if (!p) {
      sent.key = keyOf('ai', sent.tile);
    } else {
      // A battle that knows its initial strength uses that; for the others the support is taken
      // off the count.
      const count = 'initial' in sent ? (sent.initial as number) : sent.count - support(w, p);
      sent.army = p.formation;
      sent.key = keyOf(p.id, p.formation);
      // Held between 0 and the commander's troops: with 50 troops, a count of 70 becomes 50 and
      // one of -5 becomes 0.
      sent.regular = Math.min(p.troops, Math.max(0, count));
    }
    // Only battles carry `objects`, so marches end here. Battles of the Varrow go on too.
    if (!('objects' in sent)) continue;
    sent.initial ??= sent.regular;
    // Counted from the battle's own `t`, not from the time of the world.
    sent.manualUntil = sent.t + 4;
  }
  w.version = 3;
}

/** Every commander's town, presets and deployments. */
function checkDeployments(w: World): void {
  // Rivals are included, unlike in `checkState`, which looks at the players alone.
  for (const p of everyone(w)) {
    const size = formationSize(p);
    const owned = (id: unknown): boolean =>
      typeof id === 'string' && Object.hasOwn(HEROES, id) && (p.heroes[id] ?? 0) > 0;
    // The plans are rebuilt as exactly three entries, one for each army, whatever number was
    // stored.
    if (p.formationPlans) p.formationPlans = [0, 1, 2].map((army) => readPlan(p.formationPlans![army], owned, size));

    // A preset holds from one hero to `size`, all owned and none twice: nova listed twice gives a
    // set of 1 against a length of 2.
    const soundPreset = (team: unknown): boolean =>
      Array.isArray(team) &&
      team.length > 0 &&
      team.length <= size &&
      new Set(team).size === team.length &&
      team.every(owned);
    // A plot must exist exactly when the building stands or is under construction. At level 0 with
    // a running job it needs one; at level 0 without a job it must have none.
    const soundPlot = (id: string): boolean => {
      const plot = Object.hasOwn(p.layout, id) ? p.layout[id] : undefined;
      const built = (p.buildings[id] ?? 0) > 0 || projects(p).some((job) => job.id === id);
      return !!plot === built && (!plot || canPlace(p, id, plot.x, plot.y));
    };
    // `soundPlot` reads the layout, so the layout has to be proved a record before it runs.
    require([0, 1, 2].includes(p.formation) &&
      Array.isArray(p.formations) &&
      p.formations.length === 3 &&
      isRecord(p.layout) &&
      Object.keys(BUILDINGS).every(soundPlot) &&
      p.formations.every(soundPreset), 'Invalid town or formations');

    const sent = deployments(w, p.id);
    const heroes = inField(w, p);
    // An army can be away only once and a hero can't be in two places: two entries for army 0 give
    // a set of 1 against a length of 2. What is away must also leave no negative number of free
    // troops, and no order may lie in the future.
    require(sent.every(
      (entry) =>
        [0, 1, 2].includes(entry.army) &&
        entry.key === keyOf(p.id, entry.army) &&
        Number.isInteger(entry.regular) &&
        entry.regular >= 0 &&
        (entry.ordered === undefined || isNumber(entry.ordered, 0, w.time)),
    ) &&
      new Set(sent.map((entry) => entry.army)).size === sent.length &&
      new Set(heroes).size === heroes.length &&
      free(w, p) >= 0, 'Invalid deployed armies');
  }
}

/** Version 5 had no territory season, journals or titan. */
function startTerritorySeason(w: World): void {
  // Both are removed before the feature checks, where `chronicle.check` and `dig.check` meet a
  // world without them.
  delete w.chronicle;
  delete w.dig;
  season.fresh(w);
  journal.open(w);
  // The cast is needed because the type demands a titan, and TypeScript refuses to delete a
  // required field.
  delete (w as Partial<World>).titan;
  titan.spawn(w);
  w.version = 6;
}

/**
 * Run in this order for each commander. Some are wrapped to pass further arguments or to skip
 * rivals, and the last one gets the deployments that `checkDeployments` has already examined.
 */
const COMMANDER_CHECKS: ((p: Commander, w: World) => void)[] = [
  sorties.check,
  (p) => garrison.check(p, formationSize(p), HEROES),
  residents.check,
  (p) => !p.bot && journeys.check(p),
  fillHeritage,
  research.check,
  aid.check,
  (p, w) => checkDevelopment(p, deployments(w, p.id), free(w, p)),
];

/** Each feature checks its own part and creates it where an older save lacks it. The order is that of their needs. */
const FEATURE_CHECKS: ((w: World) => void)[] = [
  enlist.check,
  chronicle.check,
  muster.check,
  (w) => laurels.check(w, HEROES),
  (w) => urban.check(w, (id) => Object.hasOwn(BUILDINGS, id) || plaza.isMonument(id)),
  dig.check,
  (w) => isles.check(w, services),
  commandPost.check,
  seasonSave.check,
  room.check,
  (w) => cityWar.check(w, services),
  realignTerritory,
  withdrawals.check,
  journal.check,
  duel.check,
  (w) => w.titan || titan.spawn(w),
  titanSave.check,
  expedition.check,
  (w) => road.check(w, HEROES),
  trail.check,
  outskirts.check,
  veterans.check,
  prestige.check,
  astrolabe.check,
  league.check,
  (w) => freight.check(w, services),
  (w) => plaza.check(w, canPlace),
  provinces.check,
  (w) => {
    // These two take a commander, not the world, and rivals are left out. The whole loop is a
    // single check for `inspect`: an error at one player ends it for those after him.
    for (const p of w.players) {
      planner.check(p, buildCost);
      factory.check(p);
    }
  },
  spire.check,
  elite.check,
  radar.check,
  breach.check,
  powers.check,
  drone.check,
];

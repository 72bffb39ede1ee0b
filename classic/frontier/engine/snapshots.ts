import * as cityWar from '../alliance/city-war/view.ts';
import * as commandPost from '../alliance/command-post/rules.ts';
import * as room from '../alliance/room/rules.ts';
import * as trail from '../battles/trail/rules.ts';
import { gather } from '../progression/drone/rules.ts';
import { sweepsLeft } from '../battles/expedition/progress.ts';
import * as garrison from '../battles/garrison/view.ts';
import { gateBonus } from '../battles/lane/power.ts';
import type { LaneBattle, LaneBattleView } from '../battles/lane/rules.ts';
import type { March } from '../battles/march/rules.ts';
import { laneView } from '../battles/powers/rules.ts';
import { contingent, hostile, rallySummary, rallyTravel, strength } from '../battles/rally/columns.ts';
import { baseDefense } from '../battles/rally/defense.ts';
import type { Rally, RallyView } from '../battles/rally/rules.ts';
import * as siege from '../battles/siege/views.ts';
import * as titan from '../battles/titan/rules.ts';
import * as league from '../events/league/league.ts';
import * as breach from '../events/breach/rules.ts';
import * as freight from '../events/freight/rules.ts';
import * as isles from '../events/isles/view.ts';
import * as spire from '../events/spire/rules.ts';
import * as duel from '../missions/duel/rules.ts';
import * as dig from '../missions/dig/rules.ts';
import * as journal from '../missions/journal/rules.ts';
import * as radar from '../missions/radar/rules.ts';
import * as aid from '../progression/aid/rules.ts';
import { silhouette } from '../progression/astrolabe/rules.ts';
import { builders, projects } from '../progression/construction-crews.ts';
import * as plaza from '../progression/plaza/rules.ts';
import { requirements } from '../progression/paragons/rules.ts';
import { MIN_TROOPS } from '../progression/sorties/tables.ts';
import * as sorties from '../progression/sorties/rules.ts';
import { selectRoster, type SpecialistRoster, unitStats } from '../progression/specialists/rules.ts';
import { network, tarrowenTargets } from '../territory/network/rules.ts';
import * as withdrawals from '../territory/withdrawals.ts';
import * as provinces from '../territory/provinces/rules.ts';
import { SEASON_RULES } from '../territory/season/tables.ts';
import * as season from '../territory/season/view.ts';
import {
  bonus,
  canSend,
  cap,
  formationEffects,
  formationSize,
  free,
  idle,
  inField,
  power,
  squadFor,
  support,
} from '../numbers/armies.ts';
import { daily, type DailyReward } from '../numbers/daily-challenges.ts';
import {
  defense,
  gatherTargets,
  gatherYield,
  income,
  mineYield,
  ownerDefenses,
  type Resources,
} from '../numbers/economy/income.ts';
import {
  armorCost,
  buildCost,
  buildRates,
  expandCost,
  fortifyCost,
  gearCost,
  heroCost,
  recruitRate,
  researchCost,
  scannerCost,
  skillCost,
  starCost,
  studyRates,
  trainCost,
} from '../numbers/economy/prices.ts';
import * as enlist from './enlist/rules.ts';
import { ally, DAY, everyone, factions, pick, player, theme } from '../ground/lookups.ts';
import { journeyLocks } from './orders/heroes.ts';
import type { Alliance, Commander, Cost, Label, SeasonWinner, Tile, World } from '../ground/records.ts';
import { welcomeEnd } from '../numbers/rivals/pacing.ts';
import { botStatus, canDelegate, type BotStatus } from './rivals/support.ts';
import { services } from './services.ts';
import { BUILDINGS, HEROES, TECH } from '../ground/vocabulary.ts';

export interface PublicCommander extends Partial<BotStatus> {
  id: string;
  badge: number | null;
  name: string;
  color: string;
  alliance: string | null;
  score: number;
  home: number;
  /** Stage of the astrolabe, 0 to 6. */
  astrolabe: number;
  /** Headquarters level. */
  hq: number;
  squad: string[];
  bot: boolean;
  shieldUntil: number;
  /** Value of the headquarters' defence. */
  defense: number;
  /** Allied soldiers stationed at home. */
  reinforcements: number;
}

/** What everybody sees of a march and of an alliance. A new field stays secret until it is named here. */
const MARCH = [
  'id',
  'key',
  'army',
  'regular',
  'from',
  'tile',
  'start',
  'end',
  'kind',
  'count',
  'cargo',
  'power',
  'requested',
  'rallyId',
  'hunt',
  'breach',
  'truck',
  'grade',
  'carrier',
  'contact',
  'convoyId',
  'escort',
  'arrival',
  'influence',
  'returnX',
  'returnY',
  'cityId',
  'citySide',
] as const;
const ALLIANCE = [
  'id',
  'name',
  'leader',
  'score',
  'war',
  'cohesion',
  'projects',
  'truceUntil',
  'bot',
  'color',
  'nextRaid',
] as const;
export type PublicMarch = Pick<March, (typeof MARCH)[number]>;
export type PublicAlliance = Pick<Alliance, (typeof ALLIANCE)[number]>;

/** What every seat may see. */
export interface WallView {
  digTile: ReturnType<typeof dig.site>;
  provinces: ReturnType<typeof provinces.board>;
  /** Play time of the next territory pulse. */
  nextProvince: number;
  storm: ReturnType<typeof isles.wall>;
  breaches: ReturnType<typeof breach.markers>;
  titan: ReturnType<typeof titan.wall>;
  cities: ReturnType<typeof cityWar.wall>;
  tarrowen: ReturnType<typeof season.wall>;
  festival: ReturnType<typeof journal.wall>;
  time: number;
  /** Seconds to the next UTC midnight. */
  dayLeft: number;
  marches: PublicMarch[];
  season: number;
  left: number;
  duration: number;
  w: number;
  h: number;
  theme: Label;
  history: SeasonWinner[];
  alliances: PublicAlliance[];
  rallies: RallyView[];
  /** Sieges that ended a moment ago; absent without one. */
  siegeEnds?: siege.SiegeEnd[];
  /** None for a city inside the main front, which stands alone on its board. */
  tiles: (Tile & { power: number })[];
  players: PublicCommander[];
  battles: LaneBattleView[];
}

/** One of the seat's three armies. */
export interface ArmySummary {
  army: number;
  squad: string[];
  /** Strength of what the sortie shares would send, 0 when that is too few. */
  sortiePower: number;
  siegePower: number;
  power: number;
  blocked: boolean;
  /** Cargo per soldier on farms and on mines. */
  yield: number;
  mineYield: number;
}

type Costs = Record<string, Cost | null>;
/** Kept on the host, whoever asks. */
type Withheld = 'roomState' | 'siegeLosses' | 'defenseRecord' | 'radarLog' | 'journal' | 'courier';

/** The seat's own record with everything worked out that its screens need. */
export interface SeatPrivate extends Omit<Commander, Withheld | 'garrison'> {
  /** Computer commanders that the alliance may invite, and invitations under way. */
  enlist: ReturnType<typeof enlist.view>;
  /** How hard the computer rivals play. */
  rivalMode: World['rivalMode'];
  /** Play time until which rivals spare newcomers. */
  welcomeEnd: number;
  /** This season’s breakthroughs of all humans, the deepest first. */
  trailRank: ReturnType<typeof trail.ranking>;
  /** The alliance’s dig and the seat’s own finds. */
  excavation: ReturnType<typeof dig.view>;
  /** Who defends the headquarters, as chosen and as it stands. */
  garrison: ReturnType<typeof garrison.view>;
  /** The seat’s part in the storm isles; everybody’s is in the public snapshot. */
  storm: ReturnType<typeof isles.view>;
  /** The alliance’s leadership and its outposts; null without an alliance. */
  command: ReturnType<typeof commandPost.view>;
  /** Bonuses of the lineage towers still to win today. */
  spireDaily: number;
  /** Towns that may be visited, and the one visited now. */
  visits: ReturnType<typeof plaza.view>;
  /** The seat’s lorries, offers and targets. */
  freight: ReturnType<typeof freight.view>;
  /** League, invitations and duels. */
  arena: ReturnType<typeof league.view>;
  /** The alliance cup. */
  duel: ReturnType<typeof duel.view>;
  /** Most heroes in one preset, 3 to 5. */
  formationSize: number;
  /** Breach defences that the seat can see or join. */
  breach: ReturnType<typeof breach.view>;
  /** Signals on offer, missions and what they brought. */
  radarBoard: ReturnType<typeof radar.view>;
  /** Help asked and given within the alliance. */
  aid: ReturnType<typeof aid.view>;
  /** What each paragon asks for before joining. */
  paragons: ReturnType<typeof requirements>;
  /** Patrols left today. */
  sweepsLeft: number;
  /** The world’s calendar clock, seconds. */
  calendar: number;
  /** The seat’s part of the territory season; everybody’s is in the public snapshot. */
  tarrowen: ReturnType<typeof season.view>;
  /** Chapters, contracts and season track; null for a rival. */
  operationsBook: ReturnType<typeof journal.view>;
  /** Construction under way. */
  jobs: ReturnType<typeof projects>;
  /** Construction crews. */
  builders: number;
  /** Specialists neither away nor in a school. */
  idleRoster: ReturnType<typeof idle>;
  /** Headquarters that a computer ally would raid when asked. */
  delegateTargets: number[];
  /** Recorded sieges, newest first. */
  replays: ReturnType<typeof siege.view>['replays'];
  /** The recording being watched. */
  replay: ReturnType<typeof siege.view>['replay'];
  /** Headquarters that can be besieged. */
  siegeTargets: number[];
  /** Headquarters of allies. */
  reinforceTargets: number[];
  /** Soldiers at home and free. */
  available: number;
  /** The three armies. */
  armies: ArmySummary[];
  /** Heroes who are away. */
  deployedHeroes: string[];
  /** Armies that serve on the main front. */
  worldTeams: NonNullable<Commander['worldTeams']>;
  /** Heroes who cannot be changed now. */
  journeyLocks: string[];
  /** Sectors to gather from. */
  gatherTargets: number[];
  /** Garrison places. */
  capacity: number;
  /** Strength of all soldiers with the active squad and the allies’ support. */
  power: number;
  /** Allied reinforcements that an attack takes along. */
  support: number;
  /** Food and metal a minute. */
  income: Resources;
  /** Today’s gift. */
  daily: DailyReward;
  /** The specialty may be changed. */
  specialtyReady: boolean;
  /** Seconds until it may. */
  specialtyLeft: number;
  /** Next levels; null at the last one or out of reach. So for all costs below. */
  researchCosts: Costs;
  buildCosts: Costs;
  heroCosts: Costs;
  gearCosts: Costs;
  armorCosts: Costs;
  scannerCosts: Costs;
  skillCosts: Costs;
  starCosts: Costs;
  /** The next step of land. */
  expandCost: Cost | null;
  /** Sectors that can be attacked. */
  targets: number[];
  /** Those among them, and among the ones to gather from, that the seat has just left without taking them. */
  withdrawals: ReturnType<typeof withdrawals.view>;
  /** Training speed of recruits; 1 is normal. */
  recruitRate: number;
  /** One batch of recruits; null when the garrison is full. */
  trainCost: Cost | null;
  /** One level of any own sector. */
  fortifyCost: Cost;
  /** The alliance’s room; null without an alliance. */
  room: ReturnType<typeof room.view>;
  /** City offensives that the seat can call, join or steer. */
  cities: ReturnType<typeof cityWar.view>;
}

/** One seat's snapshot. `me` is null for anybody without a human seat. */
export interface SeatView extends WallView {
  me: SeatPrivate | null;
}

/**
 * The public snapshot, built once a publication and handed to every seat's `view`. It shares records with the world, so
 * it is written or compared before the next command or tick.
 */
export function wall(w: World): WallView {
  const net = network(w);
  const held = ownerDefenses(w);
  const siegeEnds = siege.justEnded(w);
  return {
    digTile: dig.site(w),
    provinces: provinces.board(w, net),
    nextProvince: w.nextScore,
    storm: isles.wall(w),
    breaches: breach.markers(w),
    titan: titan.wall(w),
    cities: cityWar.wall(w, services),
    tarrowen: season.wall(w, net),
    festival: journal.wall(w),
    time: w.time,
    dayLeft: DAY - (w.clock % DAY),
    marches: w.marches.map(publicMarch),
    season: w.season,
    left: w.left,
    duration: w.duration,
    w: w.w,
    h: w.h,
    theme: SEASON_RULES[theme(w)]!,
    history: w.history,
    alliances: factions(w).map((alliance) => only(alliance, ALLIANCE)),
    rallies: w.rallies.map((rally) => rallyView(w, rally)),
    ...(siegeEnds.length ? { siegeEnds } : {}),
    tiles: w.individualCity ? [] : w.tiles.map((tile) => publicTile(w, tile, held)),
    players: everyone(w).map((p) => publicCommander(w, p)),
    battles: w.battles.map((battle) => battleView(battle, player(w, battle.id)!)),
  };
}

/** Written out field by field: a spread costs more than all the rest of the wall. */
const publicTile = (w: World, tile: Tile, held: ReturnType<typeof ownerDefenses>): Tile & { power: number } => {
  const { id, x, y, kind, owner, level } = tile;
  return { id, x, y, kind, owner, level, power: defense(w, tile, held.get(owner)) };
};

/** The named fields of a record, as far as it has them. */
function only<T extends object, K extends keyof T>(record: T, names: readonly K[]): Pick<T, K> {
  const open = {} as Pick<T, K>;
  for (const name of names) if (record[name] !== undefined) open[name] = record[name];
  return open;
}

function publicMarch(march: March): PublicMarch {
  const open = only(march, MARCH);
  // The strength of a city's columns is known to nobody before the battle.
  if (march.cityId) delete open.power;
  return open;
}

function rallyView(w: World, rally: Rally): RallyView {
  const impact = {
    forming: () => rally.end + rallyTravel(w, contingent(w, rally)),
    march: () => rally.end,
    siege: () => rally.start,
  }[rally.phase]();
  return { ...rallySummary(w, rally), impact };
}

function publicCommander(w: World, p: Commander): PublicCommander {
  return {
    id: p.id,
    badge: p.badge ?? null,
    name: p.name,
    color: p.color,
    alliance: p.alliance,
    score: p.score,
    home: p.home,
    astrolabe: silhouette(p),
    hq: p.buildings.hq!,
    squad: p.squad,
    bot: !!p.bot,
    ...(p.bot ? botStatus(w, p) : {}),
    shieldUntil: p.shieldUntil,
    defense: baseDefense(w, p),
    reinforcements: w.marches.reduce(
      (sum, march) => sum + (march.kind === 'guard' && march.tile === p.home ? march.regular : 0),
      0,
    ),
  };
}

/** A battle without its schedule of what is still to come. */
function battleView(b: LaneBattle, p: Commander): LaneBattleView {
  const heroes = p.formations[b.army] ?? [];
  return {
    ...laneView(b, p),
    drone: b.drone,
    insignia: b.unitPlan?.levels,
    pairCast: b.pairCast,
    specialists: b.specialists,
    veteranCast: b.veteranCast,
    aim: b.aim,
    manualUntil: b.manualUntil,
    ...(b.expedition && { expedition: b.expedition }),
    gateBonus: gateBonus(squadFor(p, b.army)),
    captain: b.captain,
    crossing: b.roadLog?.gates?.at(-1),
    heroes,
    corps: Object.entries(b.roster).filter(([, count]) => count > 0),
    id: b.id,
    key: b.key,
    army: b.army,
    regular: b.regular,
    tile: b.tile,
    x: b.x,
    count: b.count,
    t: b.t,
    duration: b.duration,
    objects: b.objects,
    power: b.power,
    shot: b.shot,
    burstReady: b.burstReady,
    burstAt: b.burstAt,
    auto: b.t >= b.manualUntil,
    ...(b.titan && { titan: b.titan }),
  };
}

/** One seat's snapshot: the wall and the seat's own record. */
export function view(w: World, id: string, shared: WallView = wall(w)): SeatView {
  const p = pick(w.players, id);
  return { ...shared, me: p ? seatPrivate(w, p) : null };
}

const arena = (w: World, p: Commander) => league.view(w, p, { heroes: HEROES, effects: formationEffects });

/** What a match changes in the seat's own record many times a second. */
const MATCHES = {
  storm: (w: World, p: Commander) => isles.view(w, p, services),
  breach: breach.view,
  arena,
  spire: (_: World, p: Commander) => p.spire,
  freight: (w: World, p: Commander) => freight.view(w, p, services),
};
export type Match = keyof typeof MATCHES;

/** These matches' part of a seat's own record. */
export function matches(w: World, id: string, played: Match[]): Partial<SeatPrivate> {
  const p = pick(w.players, id)!;
  return Object.fromEntries(played.map((match) => [match, MATCHES[match](w, p)]));
}

function priced(catalog: object, price: (id: string) => Cost | null): Costs {
  const costs: Costs = {};
  for (const id in catalog) costs[id] = price(id);
  return costs;
}

const homesOf = (w: World, wanted: (q: Commander) => boolean): number[] =>
  everyone(w)
    .filter(wanted)
    .map((q) => q.home);

function seatPrivate(w: World, p: Commander): SeatPrivate {
  const available = free(w, p);
  const idleRoster = idle(w, p);
  const armies = [0, 1, 2].map((army) => armySummary(w, p, army, available, idleRoster));
  const operationsBook = journal.view(w, p);
  const targets = tarrowenTargets(w, p);
  const building = buildRates(p);
  const studying = studyRates(p);
  const {
    roomState: _rooms,
    siegeLosses: _losses,
    defenseRecord: _defenses,
    radarLog: _radar,
    journal: _journal,
    courier: _courier,
    ...open
  } = p;
  return {
    ...open,
    enlist: enlist.view(w, p),
    rivalMode: w.rivalMode,
    welcomeEnd: welcomeEnd(w, p),
    trailRank: trail.ranking(w),
    excavation: dig.view(w, p),
    garrison: garrison.view(w, p),
    storm: isles.view(w, p, services),
    command: commandPost.view(w, p),
    spireDaily: spire.daily(w, p.spire),
    visits: plaza.view(w, p, services),
    freight: freight.view(w, p, services),
    arena: arena(w, p),
    duel: duel.view(w, p),
    formationSize: formationSize(p),
    breach: breach.view(w, p),
    radarBoard: radar.view(w, p),
    aid: aid.view(w, p, services),
    paragons: requirements(p),
    sweepsLeft: sweepsLeft(w, p.front),
    calendar: w.clock,
    tarrowen: season.view(w, p, services),
    operationsBook,
    jobs: projects(p),
    builders: builders(p),
    idleRoster,
    delegateTargets: homesOf(w, (q) => canDelegate(w, p, q)),
    ...siege.view(w, p),
    siegeTargets: homesOf(w, (q) => hostile(w, p, q)),
    reinforceTargets: homesOf(w, (q) => q !== p && ally(p, q)),
    available,
    armies,
    deployedHeroes: inField(w, p),
    worldTeams: p.worldTeams ?? [],
    journeyLocks: journeyLocks(w, p),
    gatherTargets: gatherTargets(w, p),
    food: Math.floor(p.food),
    metal: Math.floor(p.metal),
    capacity: cap(p),
    power: power(w, p),
    support: support(w, p),
    income: income(w, p),
    daily: daily(w, p),
    specialtyReady: p.specialtyUntil <= w.clock,
    specialtyLeft: Math.max(0, p.specialtyUntil - w.clock),
    researchCosts: priced(TECH, (id) => researchCost(p, id, studying)),
    buildCosts: priced(BUILDINGS, (id) => buildCost(p, id, building)),
    heroCosts: priced(HEROES, (id) => heroCost(p, id)),
    gearCosts: priced(HEROES, (id) => gearCost(p, id)),
    armorCosts: priced(HEROES, (id) => armorCost(p, id)),
    scannerCosts: priced(HEROES, (id) => scannerCost(p, id)),
    skillCosts: priced(HEROES, (id) => skillCost(p, id)),
    starCosts: priced(HEROES, (id) => starCost(p, id)),
    expandCost: expandCost(p),
    targets,
    withdrawals: withdrawals.view(w, p),
    recruitRate: recruitRate(p),
    trainCost: trainCost(p),
    fortifyCost,
    room: room.view(w, p, services),
    cities: cityWar.view(w, p, services, targets),
  };
}

function armySummary(
  w: World,
  p: Commander,
  army: number,
  available: number,
  specialists: SpecialistRoster,
): ArmySummary {
  const team = squadFor(p, army);
  team.troops = available;
  const roster = selectRoster(p, specialists, army, available);
  const stats = unitStats(p, army, roster, available);
  const { count } = sorties.size(p, army, available);
  const sortie = count === available ? stats : unitStats(p, army, selectRoster(p, specialists, army, count), count);
  const load = stats.yield * gather(p, army);
  return {
    army,
    squad: p.formations[army]!,
    sortiePower: count >= MIN_TROOPS ? Math.round(count * bonus(team) * sortie.power) : 0,
    siegePower: strength(p, army, available, roster),
    power: Math.round(power(w, team) * stats.power),
    blocked: !canSend(w, p, army),
    yield: gatherYield(team) * load,
    mineYield: mineYield(team) * load,
  };
}

import { MIN_TROOPS } from '../progression/sorties/tables.ts';
import * as commandPost from '../alliance/command-post/orders.ts';
import * as embassy from '../alliance/embassy/rules.ts';
import * as room from '../alliance/room/rules.ts';
import * as garrison from '../battles/garrison/rules.ts';
import * as isles from '../events/isles/rules.ts';
import * as astrolabe from '../progression/astrolabe/rules.ts';
import { readPlan, type FormationPlan } from '../progression/formations/rules.ts';
import * as prestige from '../progression/prestige/rules.ts';
import * as sorties from '../progression/sorties/rules.ts';
import { MAX_SECTORS } from '../ground/geography.ts';
import { isNumber, isRecord, isToken as token, isWhole } from '../../../shared/input-checks.ts';

/** Answers whether one raw field is within its bounds, and so what it is. */
type Test<T = unknown> = (value: unknown) => value is T;
/** A test for a field that may be missing. A present one that fails it, null included, rejects the whole command. */
interface Maybe<T = unknown> {
  maybe: Test<T>;
}
type Fields = Record<string, Test | Maybe>;
type Raw = Record<string, unknown>;

const whole =
  (min: number, max = Infinity): Test<number> =>
  (value): value is number =>
    Number.isInteger(value) && (value as number) >= min && (value as number) <= max;
const safe =
  (min: number, max?: number): Test<number> =>
  (value): value is number =>
    isWhole(value, min, max);
const one =
  <T extends string>(...words: T[]): Test<T> =>
  (value): value is T =>
    words.includes(value as T);
const among =
  (...numbers: number[]): Test<number> =>
  (value): value is number =>
    numbers.includes(value as number);
const matches =
  (pattern: RegExp): Test<string> =>
  (value): value is string =>
    typeof value === 'string' && pattern.test(value);
const maybe = <T>(test: Test<T>): Maybe<T> => ({ maybe: test });

const flag = (value: unknown): value is boolean => typeof value === 'boolean';
const text = (value: unknown): value is string => typeof value === 'string';
const number = (value: unknown): value is number => isNumber(value);
const army = whole(0, 2);
const tile = whole(0, MAX_SECTORS - 1);
const troops = whole(MIN_TROOPS, 100_000);
const recruits = whole(1, 100_000);
const revision = safe(0);
const index = whole(0, 11);
const stamp = whole(0, 2 ** 32 - 1);

const line = { branch: whole(0, 2), army };
const province = { tile, kind: whole(0, 3), level: whole(0, 3) };
const move = { id: token, kind: one('auto', 'focus', 'cast', 'yield'), slot: whole(0, 4) };
const recruitment = { id: token, side: token, serial: safe(0) };
const NOTHING = {};
const ID = { id: token };
const TILE = { tile };
/** An army that is named, or else the active one; and its soldiers, or else as many as it can send. */
const ARMY = { army: maybe(army) };
const SENT = { ...ARMY, count: maybe(troops) };

/**
 * Every order, with a test for each of its fields. Rules and buttons take their types from here, so that a field which
 * no rule reads does not compile.
 */
const FIELDS = {
  // City, economy and heroes.
  build: ID,
  place: { id: matches(/^[a-z]{1,24}$/), x: whole(2, 26), y: whole(2, 26) },
  research: ID,
  switchResearch: ID,
  specialize: ID,
  expand: NOTHING,
  train: NOTHING,
  daily: NOTHING,
  recruit: NOTHING,
  recruitTen: NOTHING,
  separate: NOTHING,
  event: ID,
  claim: ID,
  fortify: TILE,
  hero: ID,
  squad: ID,
  formation: ID,
  gear: ID,
  armor: ID,
  scanner: ID,
  skill: ID,
  star: ID,
  lineup: { army, heroes: isLineup, plan: maybe(isPlan) },
  exchangeShards: { id: token, target: token, count: whole(1, 10), stock: safe(2) },
  focusShards: ID,

  // Armies, marches, lane battles and sieges.
  attack: { tile, ...SENT },
  gather: { tile, ...SENT },
  siege: { tile, ...SENT },
  rally: { tile, ...SENT },
  reinforce: { tile, ...SENT },
  requestRally: TILE,
  joinRally: { id: token, ...SENT },
  launchRally: ID,
  requestGuard: ID,
  dismissGuard: ID,
  inviteRally: { id: token, bot: token },
  recall: ARMY,
  retreat: ARMY,
  burst: ARMY,
  move: { x: number, ...ARMY },
  auto: { enabled: flag, ...ARMY },
  autoPowers: { enabled: flag, army },
  laneSkill: { hero: token, army },
  hunt: { id: token, army, count: troops },
  replay: { id: (value): value is string => value === '' || token(value) },
  siegeOrder: { id: token, order: one('press', 'hold', 'jam') },
  siegeSkill: { id: token, hero: token },

  // Alliance membership and computer recruits.
  create: { name: text },
  join: ID,
  aid: ID,
  war: ID,
  leave: NOTHING,
  inviteAI: recruitment,
  cancelAI: recruitment,
  releaseAI: recruitment,

  // City progression.
  musterAdd: { count: recruits, revision },
  musterCancel: { index, revision },
  factoryMake: { revision, index: whole(0, 6), count: among(1, 3, 5) },
  factoryCancel: { revision, index: whole(0, 9) },
  factoryTrade: { revision, index: whole(0, 2), day: whole(-Infinity) },
  factoryBook: { revision, id: token },
  factoryGive: { revision, id: one('books', 'seconds'), tile },
  factoryFast: { revision, id: matches(/^[\w.:+-]{1,128}$/), seconds: among(60, 300, 1800) },
  planPath: { id: token, level: whole(1, 25), revision, stamp: matches(/^[\d.]{9,64}$/) },
  planAdd: { id: token, level: whole(1, 25), revision },
  planCancel: { index, revision },
  planFirst: { index, revision },
  urbanFund: { id: token, stamp, revision },
  urbanSave: { index: whole(0, 3), stamp, revision },
  urbanLoad: { index: whole(0, 3), stamp, revision },
  plazaShare: { enabled: flag },
  plazaVisit: { tile: whole(-1, MAX_SECTORS - 1) },
  plazaPraise: { tile: whole(-1, MAX_SECTORS - 1) },
  plazaBoxes: NOTHING,
  plazaFair: ID,
  plazaStore: ID,
  plazaLevel: { id: token, level: whole(0, 4) },
  rescue: ID,
  assignResident: { id: token, site: token },
  heal: { count: maybe(whole(1, 9999)) },
  askAid: { id: matches(/^(study|heal|build:[a-z]{1,58})$/) },
  giveAid: { id: matches(/^help\d{1,60}$/) },
  aidAll: NOTHING,
  refine: NOTHING,
  mentor: { id: token, count: among(5, 25) },
  fastProject: { id: token, kind: one('study', 'district'), minutes: among(5, 30) },
  retrain: { id: token, from: token, count: recruits },
  drill: { id: token, count: recruits },
  promote: { id: token, count: recruits },
  convert: { id: token, count: recruits },
  doctrine: { id: token, army },
  talent: { id: token, hero: token },
  respec: { hero: token },
  accelerate: ID,
  charter: ID,
  forge: ID,
  equipRelic: { hero: token, id: token },
  heirLevel: { id: token, level: whole(0, 11) },
  heirMode: { id: token, mode: one('force', 'ward', 'pulse') },
  branchRole: { ...line, value: whole(0, 2) },
  branchMix: { ...line, value: whole(0, 4) },
  restoreSite: { site: whole(0, 11) },

  // Battles.
  freeSite: { site: whole(0, 11), army },
  eliteStage: { stage: whole(1, 60), army },
  expedition: { stage: whole(1, 60), army },
  sweep: { stage: whole(1, 60), army },
  routeChest: ID,
  displayTrophy: { region: whole(-1, 5) },
  trailBank: { revision },
  trailBuy: { index: whole(0, 5), revision },
  trailGo: { index: whole(0, 5), army, revision },
  droneSlot: ID,
  droneUpgrade: ID,
  droneArmy: { army },

  // Territory season.
  provinceSwap: { tile, replace: tile },
  provinceLaw: { tile, kind: whole(0, 2) },
  provinceBuild: province,
  provinceRetire: { ...province, working: maybe(flag) },
  seasonPath: { side: token, season: whole(1), path: one('supply', 'vanguard') },
  seasonReview: { id: matches(/^\d{0,10}$/) },
  convoy: { id: token, army, count: troops },
  project: { id: one('roads', 'bastions', 'trade'), count: among(1, 5, 10), level: whole(0, 4) },
  warPlan: { id: one('advance', 'siege', 'hold') },
  warJoin: { id: one('advance', 'siege', 'hold') },
  objective: TILE,

  // Alliance coordination and city war.
  jointDismiss: { id: matches(/^joint\d{1,16}$/) },
  cityCall: { tile, army, count: troops },
  cityJoin: { id: token, army, count: troops },
  cityTactic: { id: token, round: whole(0, 2), choice: whole(0, 2) },
  cityReserve: { id: token, round: whole(0, 2), enabled: flag },

  // Live events and arena.
  breachStart: { army, count: troops, tier: among(1, 2, 3) },
  breachJoin: { army, count: troops, id: token },
  breachLane: { id: token, lane: whole(0, 2) },
  breachPower: { id: token, kind: one('wall', 'heal', 'freeze', 'blast') },
  breachAuto: ID,
  breachBot: ID,
  leagueStage: { army, stage: whole(1, 30) },
  leagueInvite: { id: token, army },
  leagueAccept: { id: token, army },
  leagueDecline: ID,
  leaguePlay: move,
  freightPlay: move,
  spirePlay: move,
  laurelFight: { id: token, army, tier: whole(0, 2) },
  laurelLook: { id: token, classic: flag },
  freightRoll: NOTHING,
  freightSend: { id: token, army },
  freightRaid: { id: token, army },
  spireStart: { army, house: whole(0, 9), floor: whole(1, 10) },
  spireNext: { id: token, round: among(1, 2), boon: token },
  spireEnd: ID,

  // Missions and side activities.
  missionReward: ID,
  duelBoost: ID,
  duelBuy: ID,
  signal: { id: token, choice: among(0, 1), army },
  redirect: { id: token, choice: among(0, 1) },
  excavate: {
    round: safe(0),
    season: safe(1),
    side: (value): value is string => text(value) && value.length <= 102,
    cell: whole(0, 35),
  },
  heroChapter: { id: token, chapter: among(1, 2, 3, 4) },
  heroStyle: { id: token, style: one('solo', 'relay') },
} satisfies Record<string, Fields>;

/** Types that a feature reads itself; each reader answers a fresh record or nothing. */
const READERS = {
  wonderBuild: astrolabe.command,
  wonderFocus: astrolabe.command,
  honorBranch: prestige.command,
  pairPlan: prestige.command,
  sortieSize: sorties.command,
  garrison: garrison.command,
  allianceOrder: commandPost.command,
  roomRead: room.command,
  roomAction: room.command,
  roomPost: room.command,
  envoy: embassy.command,
  envoyReply: embassy.command,
  isles: isles.command,
} satisfies Record<string, (raw: unknown) => object | null>;

type Of<F> = F extends Test<infer T> | Maybe<infer T> ? T : never;
type Needed<F> = { [K in keyof F]: F[K] extends Maybe ? never : K }[keyof F];
type Checked<F> = { [K in Needed<F>]: Of<F[K]> } & { [K in Exclude<keyof F, Needed<F>>]?: Of<F[K]> };
type Flat<T> = { [K in keyof T]: T[K] };
type Tested = typeof FIELDS;
type Read = typeof READERS;

/** Every order by its type: what passes the validator, what buttons send and what rules take. */
export type Orders = {
  [K in keyof Tested | keyof Read]: K extends keyof Tested
    ? Flat<{ type: K } & Checked<Tested[K]>>
    : K extends keyof Read
      ? Extract<NonNullable<ReturnType<Read[K]>>, { type: K }>
      : never;
};
/** One of the named orders, or any. */
export type Order<K extends keyof Orders = keyof Orders> = Orders[K];

/** Every command type, for tools that play the game at random. */
export const COMMAND_TYPES: readonly string[] = [...Object.keys(FIELDS), ...Object.keys(READERS)];

const PLAN_HEROES = 5;

function isPlan(value: unknown): value is FormationPlan {
  return !!readPlan(value, () => true, PLAN_HEROES);
}

function isLineup(value: unknown): value is string[] {
  return (
    Array.isArray(value) &&
    value.length >= 1 &&
    value.length <= 5 &&
    value.every(token) &&
    new Set(value).size === value.length
  );
}

/** Controls, format characters, private use and halves of cut characters. */
const UNPRINTABLE = /[<>\p{C}]/gu;

/** An alliance's name; a cut in the middle of an emoji drops what is left of it. */
function allianceName(raw: string): string {
  return raw
    .replace(UNPRINTABLE, '')
    .trim()
    .slice(0, 24)
    .replace(/[\ud800-\udbff]$/, '');
}

/**
 * Tests the shape of one raw command and copies exactly the fields of its type. It knows neither world nor seat: the
 * order's rule asks whether it makes sense.
 */
export function frontierCommand(input: unknown): { command?: Order } {
  if (!isRecord(input)) return {};
  const { type } = input;
  if (typeof type !== 'string') return {};
  const command = isKey(READERS, type) ? READERS[type](input) : isKey(FIELDS, type) && copy(input, type, FIELDS[type]);
  return command ? { command: command as Order } : {};
}

const isKey = <T extends object>(table: T, key: string): key is keyof T & string => Object.hasOwn(table, key);

function copy(raw: Raw, type: string, fields: Fields): Raw | null {
  const command: Raw = { type };
  for (const [field, test] of Object.entries(fields)) {
    // A field that the record itself carries, never one it inherits.
    const value = Object.hasOwn(raw, field) ? raw[field] : undefined;
    if (typeof test !== 'function' && value === undefined) continue;
    const passes = typeof test === 'function' ? test : test.maybe;
    if (!passes(value)) return null;
    command[field] = Object.hasOwn(CLEAN, `${type}.${field}`) ? CLEAN[`${type}.${field}`]!(value as never) : value;
  }
  return command;
}

/** What becomes of a sound field before a rule sees it. */
const CLEAN: Record<string, (value: never) => unknown> = {
  'move.x': (x: number) => Math.min(1, Math.max(0, x)),
  'create.name': allianceName,
  'lineup.heroes': (heroes: string[]) => [...heroes],
  'lineup.plan': (plan: unknown) => readPlan(plan, () => true, PLAN_HEROES),
};

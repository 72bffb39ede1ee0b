import { commandInput } from '../alliance/command-post/orders.ts';
import { diplomaticCommand } from '../alliance/embassy/rules.ts';
import { roomCommand } from '../alliance/room/rules.ts';
import * as garrison from '../battles/garrison/rules.ts';
import { stormInput } from '../events/storm-isles/rules.ts';
import * as astrolabe from '../progression/astrolabe/rules.ts';
import { readPlan } from '../progression/formations/rules.ts';
import * as prestige from '../progression/prestige/rules.ts';
import { sortieInput } from '../progression/sortie-size/rules.ts';
import { MAX_SECTORS } from '../ground/geography.ts';
import { isRecord, isToken as token } from '../ground/input-checks.ts';
import type { Command } from '../ground/records.ts';

export type { Command };

/** Answers whether one raw field is within its bounds. */
type Test = (value: unknown) => boolean;
type Raw = Record<string, unknown>;

const whole =
  (min: number, max = Infinity): Test =>
  (value) =>
    Number.isInteger(value) && (value as number) >= min && (value as number) <= max;
const safe =
  (min: number, max = Infinity): Test =>
  (value) =>
    Number.isSafeInteger(value) && (value as number) >= min && (value as number) <= max;
const one =
  (...values: unknown[]): Test =>
  (value) =>
    values.includes(value);
const matches =
  (pattern: RegExp): Test =>
  (value) =>
    typeof value === 'string' && pattern.test(value);

const flag: Test = (value) => typeof value === 'boolean';
const army = whole(0, 2);
const tile = whole(0, MAX_SECTORS - 1);
const troops = whole(5, 100_000);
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

/** The fields of each type that the validator tests and copies itself. */
const FIELDS: Record<string, Record<string, Test>> = {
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
  lineup: { army, heroes: isLineup },
  exchangeShards: { id: token, target: token, count: whole(1, 10), stock: safe(2) },
  focusShards: ID,

  // Armies, marches, lane battles and sieges.
  attack: TILE,
  gather: TILE,
  siege: TILE,
  rally: TILE,
  reinforce: TILE,
  requestRally: TILE,
  joinRally: ID,
  launchRally: ID,
  requestGuard: ID,
  dismissGuard: ID,
  inviteRally: { id: token, bot: token },
  recall: NOTHING,
  retreat: NOTHING,
  burst: NOTHING,
  move: { x: Number.isFinite },
  auto: { enabled: flag },
  autoPowers: { enabled: flag, army },
  laneSkill: { hero: token, army },
  hunt: { id: token, army, count: troops },
  replay: { id: (value) => value === '' || token(value) },
  siegeOrder: { id: token, order: one('press', 'hold', 'jam') },
  siegeSkill: { id: token, hero: token },

  // Alliance membership and computer recruits.
  create: { name: (value) => typeof value === 'string' },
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
  factoryMake: { revision, index: whole(0, 6), count: one(1, 3, 5) },
  factoryCancel: { revision, index: whole(0, 9) },
  factoryTrade: { revision, index: whole(0, 2), day: Number.isInteger },
  factoryBook: { revision, id: token },
  factoryGive: { revision, id: one('books', 'seconds'), tile },
  factoryFast: { revision, id: matches(/^[\w.:+-]{1,128}$/), seconds: one(60, 300, 1800) },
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
  heal: NOTHING,
  askAid: { id: (value) => token(value) && /^(study|heal|build:[a-z]+)$/.test(value as string) },
  giveAid: { id: (value) => token(value) && /^help\d+$/.test(value as string) },
  aidAll: NOTHING,
  refine: NOTHING,
  mentor: { id: token, count: one(5, 25) },
  fastProject: { id: token, kind: one('study', 'district'), minutes: one(5, 30) },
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
  provinceRetire: province,
  seasonPath: { side: token, season: whole(1), path: one('supply', 'vanguard') },
  seasonReview: { id: matches(/^\d{0,10}$/) },
  convoy: { id: token, army, count: troops },
  project: { id: one('roads', 'bastions', 'trade'), count: one(1, 5, 10), level: whole(0, 4) },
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
  breachStart: { army, count: troops, tier: one(1, 2, 3) },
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
  spireNext: { id: token, round: one(1, 2), boon: token },
  spireEnd: ID,

  // Missions and side activities.
  missionReward: ID,
  duelBoost: ID,
  duelBuy: ID,
  signal: { id: token, choice: one(0, 1), army },
  redirect: { id: token, choice: one(0, 1) },
  excavate: {
    round: safe(0),
    season: safe(1),
    side: (value) => typeof value === 'string' && value.length <= 102,
    cell: whole(0, 35),
  },
  heroChapter: { id: token, chapter: one(1, 2, 3, 4) },
  heroStyle: { id: token, style: one('solo', 'relay') },
};

/** Types that a feature reads itself; each reader answers a fresh record or nothing. */
const READERS: Record<string, (raw: unknown) => object | null | undefined> = {
  wonderBuild: astrolabe.command,
  wonderFocus: astrolabe.command,
  honorBranch: prestige.command,
  pairPlan: prestige.command,
  sortieSize: sortieInput,
  garrison: garrison.command,
  allianceOrder: commandInput,
  roomRead: roomCommand,
  roomAction: roomCommand,
  roomPost: roomCommand,
  envoy: diplomaticCommand,
  envoyReply: diplomaticCommand,
  isles: stormInput,
};

/** Every command type, for tools that play the game at random. */
export const COMMAND_TYPES: readonly string[] = [...Object.keys(FIELDS), ...Object.keys(READERS)];

const TROOPS = ['attack', 'gather', 'siege', 'rally', 'reinforce', 'joinRally'];
const ARMIES = [...TROOPS, 'recall', 'retreat', 'move', 'burst', 'auto'];

/** Fields that may be missing. A present one that fails its test, null included, rejects the whole command. */
const OPTIONAL: Record<string, Record<string, Test>> = {
  heal: { count: whole(1, 9999) },
  provinceRetire: { working: flag },
  ...Object.fromEntries(ARMIES.map((type) => [type, { army }])),
  ...Object.fromEntries(TROOPS.map((type) => [type, { army, count: troops }])),
};

const PLAN_HEROES = 5;

function isLineup(value: unknown): boolean {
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
 * dispatcher asks whether the order makes sense.
 */
export function frontierCommand(input: unknown): { command?: Command } {
  if (!isRecord(input)) return {};
  const raw: Raw = input;
  const { type } = raw;
  if (typeof type !== 'string') return {};

  if (Object.hasOwn(READERS, type)) {
    const command = READERS[type]!(raw);
    return command ? { command: command as Command } : {};
  }
  if (!Object.hasOwn(FIELDS, type)) return {};

  const command: Raw = { type };
  for (const [field, passes] of Object.entries(FIELDS[type]!)) {
    const value = own(raw, field);
    if (!passes(value)) return {};
    command[field] = value;
  }
  if (Object.hasOwn(OPTIONAL, type))
    for (const [field, passes] of Object.entries(OPTIONAL[type]!)) {
      const value = own(raw, field);
      if (value === undefined) continue;
      if (!passes(value)) return {};
      command[field] = value;
    }

  if (type === 'move') command.x = Math.min(1, Math.max(0, command.x as number));
  if (type === 'create') command.name = allianceName(command.name as string);
  if (type === 'lineup') {
    command.heroes = [...(command.heroes as string[])];
    if (own(raw, 'plan') !== undefined) {
      const plan = readPlan(raw.plan, () => true, PLAN_HEROES);
      if (!plan) return {};
      command.plan = plan;
    }
  }
  return { command: command as unknown as Command };
}

/** A field that the record itself carries, never one it inherits. */
const own = (raw: Raw, field: string): unknown => (Object.hasOwn(raw, field) ? raw[field] : undefined);

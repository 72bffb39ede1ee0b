/** What a page may ask, with its fields. */
import type { Preferences } from './account.ts';
import type { ContentKind } from './administration.ts';
import type { Charter, Rank, Relation } from './society.ts';
import type { OrderPlan } from './world.ts';

/**
 * Adds no fields when `ActionRecord` intersects it with the action name, so a logout is just `{
 * action: 'logout' }`.
 */
interface Empty {}

/**
 * Joined by `&` to the economy orders that depend on the day; `economy.buy` names a season alone.
 * `day` counts from 0, as in `EconomyState`.
 */
interface DayStamp {
  season: number;
  day: number;
}

/** Absent: no choice was offered; null: soldiers alone. */
export type SquadChoice = { army: number; ids: string[] } | null;

/** Soldiers who leave the city. */
export interface Dispatch {
  /**
   * Keep absent and null apart: a plain truth test merges them, while JSON drops an undefined
   * field and keeps a null one.
   */
  squad?: SquadChoice;
  requireTrail: boolean;
  count: number;
  /**
   * Exactly three entries, read by position: `['rush', 'flank', 'guard']` puts `flank` in the
   * second round. `world.plan` sends the same tuple alone, for an army that already exists.
   */
  plan: OrderPlan;
}

/** Every order that a page can send, with its fields as the rules read them. On the way a number may be its text. */
export interface Actions {
  /**
   * `invitation` is optional because only a game whose snapshot says `inviteOnly` asks new
   * accounts for one.
   */
  register: { name: string; password: string; invitation?: string };
  login: { name: string; password: string };
  recover: { name: string; code: string; password: string };
  logout: Empty;
  logoutOther: Empty;
  /**
   * The code comes back as `recoveryCode` in a single answer, so the page has to show it then;
   * later snapshots do not repeat it.
   */
  recoveryCode: { password: string };
  /**
   * Sent both to enter a new world and to resume a joined one. The world cards disable it only
   * where `count` has reached `PLACES` and the user has not joined.
   */
  join: { world: number };
  /**
   * Carries the preferences whole. An alert category left out counts as on, so switching one off
   * means sending it as false.
   */
  profile: { avatar: number; preferences: Preferences };

  adminFastTimers: { enabled: boolean };
  /**
   * `generation` is required here, though `Envelope` leaves it optional for other orders.
   */
  adminReset: { generation: number; confirmation: string; confirmed: boolean };
  adminCancel: Empty;
  adminWorld: { name: string };
  adminAdvance: { hours: number };
  adminInvite: Empty;
  adminRevokeInvites: Empty;
  adminInvites: { locked: boolean };
  adminBackup: Empty;
  adminAnnounce: { body: string };
  adminBots: { world: number; profile: string; count: number };
  adminInfection: { world: number; value: number };
  adminJump: { phase: string };
  adminAccess: { name: string; mode: string };
  adminModerateDismiss: { id: number };
  adminModerateHide: { id: number };
  adminModerateMute: { id: number };
  /**
   * `content` travels as one string, so the compiler checks nothing inside it; only `kind` is
   * limited, to `war` or `economy`.
   */
  adminConfig: { kind: ContentKind; revision: number; content: string };

  practiceAlly: Empty;
  'social.create': { name: string };
  'social.join': { id: number };
  'social.apply': { id: number };
  'social.withdraw': { id: number };
  'social.sell': { kind: string; amount: number };
  'social.gift': { kind: string; amount: number };
  'social.donate': { amount: number };
  'social.upgrade': Empty;
  'social.fill': Empty;
  'social.rank': { id: number; rank: Rank };
  'social.kick': { id: number };
  'social.leave': Empty;
  'social.profile': Charter & { color: string };
  'social.invite': { target: string };
  'social.accept': { id: number };
  'social.reject': { id: number };
  'social.succeed': Empty;
  'social.research': { kind: string };
  'social.stabilize': Empty;
  'social.fortify': { id: number };
  'social.event': { title: string; sector: number; hours: number };
  'social.rsvp': { id: number };
  'social.cancel': { id: number };
  'social.ask': Empty;
  'social.help': { id: number };
  'social.build': Empty;
  'social.work': Empty;
  'social.treaty': { id: number; kind: Relation };

  'social.chat': { channel: string; text: string; reply?: number; report?: number };
  'social.read': { channel: string };
  'social.silent': { channel: string };
  'social.pin': { id: number };
  'social.block': { id: number };
  'social.report': { id: number };
  'social.thread': { target: string };
  'social.unblock': { id: number };

  'social.vote': { time: number; vote: 'yes' | 'no' };
  'social.appoint': { target: string; role: string };
  'social.boost': Empty;
  'social.objective': { sector: number; notice: string };
  'social.claim': { id: number };

  'economy.mission': { id: number };
  'economy.start': DayStamp & { id: number };
  'economy.finish': DayStamp & { id: number };
  'economy.order': DayStamp & { id: number };
  'economy.build': { id: string };
  'economy.study': DayStamp & { id: string; price?: number };
  'economy.talent': { id: number };
  'economy.role': { id: number };
  'economy.theme': { id: string };
  'economy.loginGift': { stamp: string; revision: number };
  'economy.useItem': { id: string; stamp: string; revision: number; target?: string };
  'economy.openChest': { ids: string[] };
  'economy.buyItem': { id: string; price: number; guild: number; stamp: string; revision: number };
  'economy.orderGoods': { id: string; stamp: string; price: number; used: number };
  'economy.buy': { id: string; season: number; cents: number };

  /** Daily jobs, chapter choices and engagements; which fields count depends on `kind`. */
  'war.play': {
    /**
     * The only required field: the compiler cannot tell which of the others a given kind needs, so
     * whoever builds the order must know.
     */
    kind: string;
    start?: number;
    slot?: number;
    choice?: number;
    /**
     * `WarState.powers` starts at one soldier: 30 troops read entry 29, and 0 troops have no
     * entry.
     */
    troops?: number;
    foyer?: number;
    forecast?: string;
    priority?: number;
    projection?: string;
    roundRevision?: string;
    expectedPower?: number;
  };
  'war.entry': { start: number; slot: number; choice: number };
  'war.plan': { start: number; slot: number; choice: number; troops: number };
  'war.cancel': { start: number; slot: number };
  'brief.read': { baseline: string };

  'world.march': Dispatch & { sector: number };
  'world.rally': Dispatch & { sector: number };
  'world.joinRally': Dispatch & { id: number };
  'world.leaveRally': { id: number };
  'world.redirect': { id: number; revision: number; sector: number; requireTrail: boolean; plan: OrderPlan };
  'world.plan': { id: number; plan: OrderPlan };
  'world.recall': { id: number };
  'world.pin': { sector: number; label: string; shared: 'yes' | null };
  'world.unpin': { id: number };
  'world.visit': { player: number };
  'world.help': { player: number };
  'world.explore': { sector: number };
  'world.harvest': { sector: number };
  'world.move': { sector: number };
  'world.depot': { id: string };
  'world.encounter': {
    /**
     * Taken from `Encounter.id`. The sector goes along separately because an encounter can move,
     * as `moveAt` and `nextSector` show.
     */
    id: string;
    sector: number;
    /**
     * One order covers both ends of a run, so `token` and `trace` stay optional even for `finish`.
     * The rampart orders are split in two, and there the finish requires both.
     */
    op?: 'start' | 'finish';
    token?: string;
    trace?: number[];
    formation?: string;
    echo?: boolean;
    captain?: string;
  };
  'world.assaultStart': { id: number };
  'world.assaultFinish': { id: number; trace: number[] | { path: number[]; activate: number } };
  'world.rampartStart': { id: number; enemy: number; until: number };
  'world.rampartFinish': { id: number; enemy: number; until: number; token: string; trace: number[] };
  'world.titanStart': { day: number };
  'world.titanFinish': { day: number; token: string; trace: number[] };
}

/**
 * Derived from the keys of `Actions`: a new entry there extends this union and `ActionRecord` with
 * it.
 */
export type ActionName = keyof Actions;

/** What the cycle adds to an order before it is sent. */
interface Envelope {
  generation?: number;
  /** The held player's. */
  expectedWorld?: number;
  /**
   * A retry must keep the id of the first attempt: that is how the server knows the order again
   * and answers with `repeated`. A fresh id makes it a new order.
   */
  requestId?: string;
}

/** Body of POST /api/action: values from buttons and forms are texts. */
export type ActionRequest = Envelope & { action: string; [field: string]: unknown };

/** An order written in code, with typed fields. */
export type ActionRecord<A extends ActionName = ActionName> = { [K in A]: { action: K } & Actions[K] }[A];

/** Parts that the page already holds, by the keys it got with them. */
export interface HeldKeys {
  /**
   * Matches `mapKey` and covers `social.territories`. When the key is current that list is absent,
   * which means unchanged, not empty, so the page must keep its own copy.
   */
  map?: string;
  battles?: string;
  /**
   * Matches `citiesKey`; `world.cities` is then left out in the same way.
   */
  cities?: string;
}

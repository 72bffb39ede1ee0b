/** What alliances may hold and what they pay: the server charges what the buttons show. */
import { HOUR } from '../../shared/milliseconds.ts';
import type { AllianceDetail, SocialState } from '../snapshot.ts';

export const MOST_MEMBERS = 100;
/** Members of this rank and above mark lands for everybody, and have a room of their own. */
export const OFFICER = 4;
/** A leader who was away for so many days can be replaced. */
export const ABSENCE_DAYS = 14;
export const TOP_HQ = 50;
export const TOP_LOGISTICS = 10;
export const TOP_RELAY = 3;
export const TOP_FORT = 5;

/** Lands that a headquarters of this level can hold. */
export const landCapacity = (hq: number): number => 5 + 3 * hq;

/** Gold of the treasury for the next level. */
export const hqPrice = (hq: number): number => 1000 * hq;
export const fortPrice = (fort: number): number => 500 * (fort + 1);
export const relayPrice = (relay: number): number => 250 * (relay + 1);
export const STABILIZE_PRICE = 750;

/** Units of one resource out of the reserve. */
export const researchPrice = (logistics: number): number => 100 * (logistics + 1);

/** Teams that the works of the next relay level need. */
export const relayTeams = (relay: number): number => 3 * (relay + 1);

/** Percent of its lands' base that an alliance earns by each level of its headquarters and so on, and while a governor supports all. */
export const YIELD = { hq: 5, logistics: 2, relay: 2, support: 5 };
/** How long that support lasts, and how long a member waits between two teams for the relay. */
export const SUPPORT_HOURS = 6;
export const TEAM_HOURS = 6;
/** Percent of an hour's income that goes to all in equal parts (the half, say texts), by contribution, and to the treasury. */
export const SHARES = { equal: 50, earned: 30, kept: 20 };
/** Contribution for a team or for help, and for an operation of the weekly war. */
export const SERVICE = 5;
export const CONTAINED = 1;
/** Gold or goods given for one point of contribution. */
export const GIFT_STEP = 10;
/** Nobody's contribution weighs more than this in the income. */
export const MOST_WEIGHT = 100_000;
/** Units or gold that one order moves. */
export const MOST_MOVED = 100_000;
/** With a trade treaty, a sale brings one more gold for so many units. */
export const TRADE_STEP = 10;

/** Gold that whoever helps gives out of their own purse. */
export const HELP_PRICE = 25;

/** Invitations to an alliance, or applications to the own one, that wait for this player's answer. */
export function admissions({ alliance, alliances }: SocialState): number {
  if (!alliance) return alliances.filter(({ request }) => request === 'invite').length;
  return alliance.rank >= alliance.settings.manage
    ? alliance.requests.filter(({ kind }) => kind === 'apply').length
    : 0;
}

/** Operations that this player has signed up for and that are about to begin. */
export const dueOperations = ({ events }: AllianceDetail, now: number): number =>
  events.filter(({ joined, start }) => joined && start - HOUR <= now && now < start).length;

/** What asks for this player at the alliance: requests, lands that others attack, and operations about to begin. */
export function alarms(social: SocialState, now: number): number {
  const { alliance } = social;
  return admissions(social) + (alliance ? (alliance.attacks?.length ?? 0) + dueOperations(alliance, now) : 0);
}

/** Messages that wait in rooms which aren't silenced. */
export const unreadMessages = ({ rooms }: SocialState): number =>
  rooms.reduce((sum, room) => sum + (room.silent ? 0 : room.unread), 0);

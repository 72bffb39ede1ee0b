import type { Alliance, Commander, World } from '../../engine/records.ts';
import type { OutpostFront } from './fronts.ts';

export interface CouncilRole {
  /** A human member who does not lead. */
  id: string;
  role: 'deputy' | 'officer';
  /** May declare war. */
  war: boolean;
}

/** An open offer of the leadership. */
export interface Handover {
  id: string;
  to: string;
  /** Play time of its expiry. */
  end: number;
}

export interface CityBoost {
  /** The objective at which the alliance's formations are stronger. */
  tile: number;
  end: number;
  /** The human with whom a computer alliance won it. */
  partner?: string;
}

export interface CouncilEntry {
  at: number;
  fr: string;
  en: string;
}

/** An alliance's council. */
export interface CommandBoard {
  /** The alliance. */
  id: string;
  roles: CouncilRole[];
  handover: Handover | null;
  front: OutpostFront | null;
  boost: CityBoost | null;
  /** Play time before which no new front may open; 0 when free. */
  ready: number;
  /** Decisions, newest first. */
  log: CouncilEntry[];
}

/** A commander was rewarded for outposts at this objective this season. */
export interface OutpostAward {
  tile: number;
  id: string;
}

/** The council as one of its members sees it. */
export interface CommandPrivateView {
  leader: string;
  bot: boolean;
  roles: CouncilRole[];
  /** Member who acts for an absent leader. */
  acting: string | null;
  /** Play time from which a member may act for the absent leader. */
  after: number | null;
  /** Members who are computers or connected; null while the host never reported. */
  online: string[] | null;
  /** The viewer's rights: to direct, to declare war, to open an outpost front. */
  directs: boolean;
  declares: boolean;
  plan: boolean;
  /** Shown to its target and to the leader. */
  handover: Handover | null;
  front: OutpostFront | null;
  boost: CityBoost | null;
  ready: number;
  log: CouncilEntry[];
  /** Cities for which the viewer already received the outpost award this season. */
  paid: number[];
}

type Order<Op extends string, Fields = unknown> = {
  type: 'allianceOrder';
  alliance: string;
  leader: string;
  season: number;
  op: Op;
} & Fields;

/** An order prepared under the leader and in the season that it names. */
export type AllianceOrder =
  | Order<'begin', { tile: number; posts: [number, number] }>
  | Order<'staff', { id: string; tile: number }>
  | Order<'permit', { id: string; enabled: boolean }>
  | Order<
      'deputy' | 'officer' | 'remove' | 'handover' | 'accept' | 'decline' | 'withdraw' | 'close' | 'release',
      { id: string }
    >;

/** Whether the commander may direct his alliance: outposts, objective and war operation. */
export function directs(_w: World, _p: Commander): boolean {
  return false; // stand-in: alliance council
}

/** Whether the commander may declare a war for his alliance. Acting for the leader is not enough. */
export function declares(_w: World, _p: Commander): boolean {
  return false; // stand-in: alliance council
}

/** The deputy's id while he acts for the absent leader. */
export function actingDeputy(_w: World, _alliance: Alliance): string | null {
  return null; // stand-in: alliance council
}

/** Who leads after the leader left: the deputy, else the first human member in seat order. */
export function succeeds(_w: World, _alliance: Alliance): Commander | undefined {
  return undefined; // stand-in: alliance council
}

/** Puts a member's decision into the council's log. */
export function recordOrder(_w: World, _p: Commander, _fr: string, _en: string): void {
  // stand-in: alliance council
}

/** Reads a council order from the wire. */
export function commandInput(_raw: unknown): AllianceOrder | null {
  return null; // stand-in: alliance council
}

export function commandView(_w: World, _p: Commander): CommandPrivateView | null {
  return null; // stand-in: alliance council
}

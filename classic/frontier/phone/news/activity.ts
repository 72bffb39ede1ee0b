import type { PhoneSnapshot } from '../../../frames.ts';
import { incoming } from '../../alliance/embassy/panel.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import type { SeatPrivate } from '../../engine/snapshots.ts';
import * as freight from '../../events/freight/panel.ts';
import type { Notice } from '../../ground/records.ts';
import { tierAt } from '../../missions/journal/tables.ts';
import * as journeys from '../../missions/journeys/panel.ts';
import { tasks } from '../../progression/factory/rules.ts';
import * as residents from '../../progression/residents/panel.ts';
import * as commandPost from '../../alliance/command-post/panel.ts';
import * as jointFront from '../../alliance/joint-front/panel.ts';
import * as room from '../../alliance/room/panel.ts';
import { eligible } from '../city/catalogue.ts';
import { builders, jobs } from '../kit/jobs.ts';
import { once } from '../kit/lookups.ts';
import type { Phone } from '../kit/phone.ts';
import { pendingOrders, pendingVotes } from './alerts.ts';

/** What waits behind each destination; keys are dialogs and tabs. */
export type ActivityKey =
  | 'fxStock'
  | 'pzVisits'
  | 'ftHome'
  | 'buildings'
  | 'dailies'
  | 'msSeason'
  | 'msBook'
  | 'season'
  | 'trHome'
  | 'spHome'
  | 'lgHome'
  | 'front'
  | 'jointOffer'
  | 'twCommand'
  | 'twDiplomacy'
  | 'twWorld'
  | 'reports'
  | 'twRoom'
  | 'pgClinic'
  | 'pgAid'
  | 'heroes'
  | 'jrBook'
  | 'rvTown';

export type Message = Notice | LaneReport;
/** The away summary, once it can be shown. */
export type AwaySummary = NonNullable<SeatPrivate['lastAway']>;

/** Reports and lane reports, newest first; a report that repeats a lane report is left out. */
export function merged(reports: Notice[], laneReports: LaneReport[]): Message[] {
  const repeats = (report: Notice) =>
    laneReports.some((lane) => lane.at === report.at && report.fr.startsWith(lane.fr));
  return [...reports.filter((report) => !repeats(report)), ...laneReports].sort((a, b) => b.at - a.at);
}

const listed = once(({ me }: PhoneSnapshot) => merged(me.reports, me.laneReports));

/** Reports and lane reports in one list, newest first, duplicates dropped. */
export const messages = ({ v }: Phone): Message[] => listed(v);

export function away(phone: Phone): AwaySummary | null {
  const summary = phone.m.lastAway;
  return summary && Number.isFinite(summary.at) && Array.isArray(summary.buildings) ? summary : null;
}

/** The away summary has not been read. */
export const newAway = (phone: Phone): boolean => !!away(phone) && away(phone)!.at !== phone.awayRead;
/** Reports not read yet; a new away summary counts as one. */
export const unread = (phone: Phone): number =>
  messages(phone).filter(({ at }) => at > phone.readTo).length + Number(newAway(phone));

const finished = (entry: { progress: number; goal: number; claimed: boolean }) =>
  entry.progress >= entry.goal && !entry.claimed;

const freeBuilders = (phone: Phone) =>
  Object.keys(phone.m.buildCosts).some((id) => eligible(phone, id))
    ? Math.max(0, builders(phone) - jobs(phone).length)
    : 0;

/** What waits behind each destination, counted once a render. */
export function count(phone: Phone): Record<ActivityKey, number> {
  const { m } = phone;
  const { ready = 0, track } = m.operationsBook ?? {};
  const tiers = track ? Math.max(0, tierAt(track.points) - track.paid) : 0;
  const invited = m.arena?.invite?.to === m.id;
  const elsewhere = {
    pzVisits: m.plaza?.boxes.length ?? 0,
    ftHome: Number(freight.urgent(phone)),
    season: m.missions.filter(finished).length,
    lgHome: Number(!!m.arena?.live || invited),
    front: pendingOrders(phone).length,
    jointOffer: jointFront.pending(phone),
    twCommand: commandPost.pending(phone),
    twDiplomacy: incoming(phone),
    twWorld: pendingVotes(phone).length,
    twRoom: room.unread(phone),
    pgAid: m.aid?.available ?? 0,
  };
  // The main front counts these itself.
  if (phone.embedded) for (const key of Object.keys(elsewhere)) elsewhere[key as keyof typeof elsewhere] = 0;
  return {
    ...elsewhere,
    fxStock: m.factory.seconds > 0 ? tasks(m).length : 0,
    buildings: freeBuilders(phone),
    dailies: Number(m.daily.ready) + m.events.filter(finished).length,
    msSeason: tiers,
    msBook: Math.max(0, ready - tiers),
    trHome: Number(!!m.trail?.run),
    spHome: Number(!!m.spire.run),
    reports: unread(phone),
    pgClinic: m.wounded.count,
    heroes: Object.entries(m.paragons).filter(([id, task]) => !m.heroes[id] && task.progress >= task.goal).length,
    jrBook: Number(journeys.hasPending(phone)),
    rvTown: residents.readyCount(phone),
  };
}

const marksKey = (phone: Phone) => `ostravel.varrow.reports.${phone.v.campaign}.${phone.m.id}`;

/** Reads this seat's marks from the device. */
export function loadReadMarks(phone: Phone): void {
  const read = (key: string) => Number(localStorage.getItem(key) ?? -1);
  phone.readTo = -1;
  phone.awayRead = -1;
  phone.chosen.news.awayExpanded = false;
  try {
    phone.readTo = read(marksKey(phone));
    phone.awayRead = read(`${marksKey(phone)}.away`);
  } catch {
    // Everything then counts as unread.
  }
}

/** While the reports are open, everything counts as read; the device remembers it. */
export function markReportsRead(phone: Phone): void {
  if (phone.dialog !== 'reports' || !unread(phone)) return;
  phone.readTo = Math.max(phone.readTo, ...messages(phone).map(({ at }) => at));
  if (newAway(phone)) {
    phone.awayRead = away(phone)!.at;
    phone.chosen.news.awayExpanded = true;
  }
  try {
    localStorage.setItem(marksKey(phone), String(phone.readTo));
    if (away(phone)) localStorage.setItem(`${marksKey(phone)}.away`, String(phone.awayRead));
  } catch {
    // The marks then last as long as the page.
  }
}

/** Destinations with something to do, for the tasks button. */
export const mailboxCount = (phone: Phone): number =>
  Object.entries(phone.counts).filter(([key, waiting]) => key !== 'buildings' && waiting > 0).length;

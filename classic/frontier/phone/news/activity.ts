import type { LaneReport } from '../../battles/lane/report.ts';
import type { Notice } from '../../ground/records.ts';
import { tierAt } from '../../missions/journal/tables.ts';
import { tasks } from '../../progression/factory/rules.ts';
import { eligible } from '../city/catalogue.ts';
import { keep } from '../kit/display.ts';
import type { Activity, ActivityKey, AwaySummary, Message, Shell } from '../kit/state.ts';

/** Reports and lane reports, newest first; a report that repeats a lane report is left out. */
export function merged(reports: Notice[], laneReports: LaneReport[]): Message[] {
  const repeats = (report: Notice) =>
    laneReports.some((lane) => lane.at === report.at && report.fr.startsWith(lane.fr));
  return [...reports.filter((report) => !repeats(report)), ...laneReports].sort((a, b) => b.at - a.at);
}

/** What waits for the player, by destination. */
export function activity(shell: Shell): Activity {
  const { state, screens } = shell;

  const messages = keep(
    () => state.v,
    () => merged(shell.m.reports, shell.m.laneReports),
  );

  function away(): AwaySummary | null {
    const summary = shell.m.lastAway;
    return summary && Number.isFinite(summary.at) && Array.isArray(summary.buildings) ? summary : null;
  }

  const newAway = () => !!away() && away()!.at !== state.awayRead;
  const unread = () => messages().filter(({ at }) => at > state.readTo).length + Number(newAway());

  const finished = (entry: { progress: number; goal: number; claimed: boolean }) =>
    entry.progress >= entry.goal && !entry.claimed;

  const freeBuilders = () =>
    Object.keys(shell.m.buildCosts).some((id) => eligible(shell, id))
      ? Math.max(0, shell.builders() - shell.jobs().length)
      : 0;

  function count(): Record<ActivityKey, number> {
    const { m, panels } = shell;
    const { ready = 0, track } = m.operationsBook ?? {};
    const tiers = track ? Math.max(0, tierAt(track.points) - track.paid) : 0;
    const invited = m.arena?.invite?.to === m.id;
    const elsewhere = {
      pzVisits: m.plaza?.boxes.length ?? 0,
      ftHome: Number(panels.freight.urgent()),
      season: m.missions.filter(finished).length,
      lgHome: Number(!!m.arena?.live || invited),
      front: screens.alerts.pendingOrders().length,
      jointOffer: panels.tarrowen.joint.pending(),
      twCommand: panels.tarrowen.command.pending(),
      twDiplomacy: panels.tarrowen.embassy.incoming(),
      twWorld: screens.alerts.pendingVotes().length,
      twRoom: panels.tarrowen.unread(),
      pgAid: m.aid?.available ?? 0,
    };
    // The main front counts these itself.
    if (shell.embedded) for (const key of Object.keys(elsewhere)) elsewhere[key as keyof typeof elsewhere] = 0;
    return {
      ...elsewhere,
      fxStock: m.factory.seconds > 0 ? tasks(m).length : 0,
      buildings: freeBuilders(),
      dailies: Number(m.daily.ready) + m.events.filter(finished).length,
      msSeason: tiers,
      msBook: Math.max(0, ready - tiers),
      trHome: Number(!!m.trail?.run),
      spHome: Number(!!m.spire.run),
      reports: unread(),
      pgClinic: m.wounded.count,
      heroes: Object.entries(m.paragons).filter(([id, task]) => !m.heroes[id] && task.progress >= task.goal).length,
      jrBook: Number(panels.journeys.hasPending()),
      rvTown: panels.residents.readyCount(),
    };
  }

  const counts = keep(() => state.renders, count);

  const marksKey = () => `ostravel.varrow.reports.${shell.v.campaign}.${shell.m.id}`;

  function loadReadMarks(): void {
    const read = (key: string) => Number(localStorage.getItem(key) ?? -1);
    state.readTo = -1;
    state.awayRead = -1;
    state.awayExpanded = false;
    try {
      state.readTo = read(marksKey());
      state.awayRead = read(`${marksKey()}.away`);
    } catch {
      // Everything then counts as unread.
    }
  }

  function markReportsRead(): void {
    if (state.dialog !== 'reports' || !unread()) return;
    state.readTo = Math.max(state.readTo, ...messages().map(({ at }) => at));
    if (newAway()) {
      state.awayRead = away()!.at;
      state.awayExpanded = true;
    }
    try {
      localStorage.setItem(marksKey(), String(state.readTo));
      if (away()) localStorage.setItem(`${marksKey()}.away`, String(state.awayRead));
    } catch {
      // The marks then last as long as the page.
    }
  }

  return {
    counts,
    mailboxCount: () => Object.entries(counts()).filter(([key, waiting]) => key !== 'buildings' && waiting > 0).length,
    messages,
    unread,
    away,
    newAway,
    loadReadMarks,
    markReportsRead,
  };
}

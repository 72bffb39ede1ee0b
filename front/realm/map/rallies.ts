/*
 * Lets an alliance pool armies against one sector, wait for a common departure and arrive
 * together. Gathering creates the rally, schedules its departure and adds the caller's army;
 * others may join or leave until then. At the due time the armies either set off with one shared
 * travel time or are dissolved along with the rally. Membership lives in the armies, which carry
 * the rally's id, so the rally row holds no list of its own.
 */
import type { OrderPlan } from '../../snapshot.ts';
import { spelled } from '../../../shared/typography.ts';
import { SECTORS } from '../../ground/geometry.ts';
import { rallyEnded } from '../../ground/siege-orders.ts';
import { RALLY_MINUTES } from '../../ground/travel.ts';
import { members } from '../alliance/alliances.ts';
import { announceTo, linesOf } from '../chat/rooms.ts';
import { between, type Checks, whole } from '../checks.ts';
import type { Lent } from '../city/city.ts';
import { HOUR, MINUTE } from '../clock.ts';
import { whole as wholeField } from '../fields.ts';
import { type Moment, schedule } from '../moments.ts';
import { edit, insert, list, listBy, read, remove, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, Turn, View } from '../subject.ts';
import { type Army, armiesOf, dissolve, homeOf, muster, sideOf, travelTime } from './armies.ts';
import { call } from './calls.ts';
import { dispatchFields, mobilize, warn } from './marches.ts';
import { tellAll } from './news.ts';
import { blockOf } from './territories.ts';

/** Armies of an alliance gather for a few minutes, then leave and arrive together. */
export interface Rally extends Row {
  sector: number;
  alliance: number;
  leader: number;
  /**
   * Time of departure, not of arrival; it matches the scheduled moment.
   */
  due: number;
}

export interface Tables {
  rallies: Rally;
}

export const tables: Checks<Tables> = {
  rallies: { sector: between(1, SECTORS), alliance: whole, leader: whole, due: whole },
};

export const gathered = (world: World, id: number): readonly Readonly<Army>[] => listBy(world, 'armies', 'rally', id);

/**
 * Players without an alliance have 0 there and get an empty list.
 */
export const ralliesOf = (world: World, alliance: number): readonly Readonly<Rally>[] =>
  alliance ? listBy(world, 'rallies', 'alliance', alliance) : [];

export const hasJoined = (world: World, player: number, rally: number): boolean =>
  armiesOf(world, player).some((army) => army.rally === rally);

export function join(
  { world, me, time }: Turn,
  { id, sector, due }: Readonly<Rally>,
  plan: OrderPlan,
  lent: Lent,
): void {
  // The army waits under the rally's own due time. Travel stays 0 because it depends on who else
  // takes part, which is known only at departure.
  muster(world, { player: me.id, phase: 'rally', sector, lent, plan, rally: id, depart: time, due, travel: 0 });
}

/** The caller's friends read of it, once an hour: all calls of a busy evening would bury what they write. */
function invite(turn: Turn, sector: number): void {
  const { realm, world, me, time } = turn;
  // Nothing is written unless another member has an account and could read it.
  if (!members(world, me.alliance).some(({ id, account }) => account && id !== me.id)) return;
  const opening = `${me.name} rassemble l’alliance`;
  // Announcements are recognised by having no player and by their opening words. These include the
  // caller's name, so two callers within the same hour are both announced.
  const isTold = linesOf(realm, `alliance/${world.id}/${me.alliance}`).some(
    ({ player, at, text }) => !player && at > time - HOUR && text.startsWith(opening),
  );
  if (isTold) return;
  const start = `Départ dans ${spelled(RALLY_MINUTES)} minutes.`;
  announceTo(turn, me.alliance, `${opening} pour le secteur ${sector}. ${start}`);
}

/** Calls the alliance together against a land. */
export function gather(turn: Turn, sector: number, plan: OrderPlan, lent: Lent): void {
  const { world, me, time } = turn;
  const due = time + RALLY_MINUTES * MINUTE;
  const rally = insert(world, 'rallies', { sector, alliance: me.alliance, leader: me.id, due });
  // The row comes first because the moment, the caller's army and the call all refer to its id.
  schedule(world, due, 'rally', rally.id);
  join(turn, rally, plan, lent);
  call(turn, 'rallyCall', rally.id);
  invite(turn, sector);
}

function open({ world, me, time }: Turn, id: number): Readonly<Rally> {
  const rally = world.rallies[id];
  // At the due time itself the rally is already closed, so nobody slips in or out while it
  // departs.
  must(rally && rally.due > time && rally.alliance === me.alliance, 'Ce rassemblement est terminé.');
  return rally;
}

/** Ends a rally that does not leave: everybody's soldiers are home at once. */
function cancel(world: World, id: number): void {
  for (const army of gathered(world, id)) dissolve(world, army.id);
  // The scheduled moment is left in place; when it fires, `leave` finds no rally and does nothing.
  remove(world, 'rallies', id);
}

export const orders: Orders = {
  'world.rally': {
    fields: { ...dispatchFields, sector: wholeField(1, 500) },
    ask(turn, fields) {
      const { world, me } = turn;
      const wish = mobilize(turn, fields.sector, fields);
      // One rally for each sector and alliance, so that later callers strengthen the first one
      // instead of splitting the forces.
      const exists = ralliesOf(world, me.alliance).some(({ sector }) => sector === fields.sector);
      must(!exists, 'Ton alliance se rassemble déjà pour ce secteur. Rejoins-la.');
      return wish;
    },
    apply: (turn, { sector, plan }, lent) => gather(turn, sector, plan, lent!),
  },
  'world.joinRally': {
    fields: { ...dispatchFields, id: wholeField(1) },
    ask(turn, fields) {
      const rally = open(turn, fields.id);
      must(!hasJoined(turn.world, turn.me.id, rally.id), 'Tu participes déjà à ce rassemblement.');
      return mobilize(turn, rally.sector, fields);
    },
    // The rally is looked up again here, so one that has closed since the question was asked is
    // refused.
    apply: (turn, fields, lent) => join(turn, open(turn, fields.id), fields.plan, lent!),
  },
  'world.leaveRally': {
    fields: { id: wholeField(1) },
    apply(turn, { id }) {
      const { world, me } = turn;
      const rally = open(turn, id);
      const own = gathered(world, id).filter(({ player }) => player === me.id);
      must(own.length, 'Tu ne participes pas à ce rassemblement.');
      // A leader who withdraws ends the rally for everybody, and the other participants are told;
      // anyone else takes only their own armies home.
      if (rally.leader === me.id) {
        const others = gathered(world, id).filter(({ player }) => player !== me.id);
        tellAll(turn, others, `${rallyEnded(rally.sector)} ${me.name} renonce.`);
        cancel(world, id);
      } else for (const army of own) dissolve(world, army.id);
    },
  },
};

/** All leave together; the farthest one sets the pace. */
function leave(scene: Scene, { target }: Readonly<Moment>): void {
  const { realm, world, time } = scene;
  const rally = world.rallies[target];
  if (!rally) return;
  const { sector, alliance } = rally;
  // Who changed sides meanwhile stays at home.
  for (const army of gathered(world, target)) if (sideOf(world, army) !== alliance) dissolve(world, army.id);
  // Read again because the loop above may have dissolved some armies, or all of them.
  const armies = gathered(world, target);
  const { code, text } = blockOf(realm, world, alliance, sector, time);
  // A block coded 'owned' or 'delay' does not stop the departure; any other code cancels the rally
  // and its text is passed on to the participants.
  if (!armies.length || (code && code !== 'owned' && code !== 'delay')) {
    tellAll(scene, armies, `${rallyEnded(sector)} ${text}`);
    cancel(world, target);
    return;
  }
  const ways = armies.map(({ player }) => travelTime(scene, player, homeOf(read(world, 'commanders', player)), sector));
  // If one army needs 5 minutes and another 9, both take 9 and are due at the same time.
  const travel = Math.max(...ways);
  for (const { id } of armies) {
    // Setting the rally to 0 detaches the army before the row is removed, and the phase 'out'
    // keeps `mend` from dissolving it as an orphan.
    Object.assign(edit(world, 'armies', id), { phase: 'out', rally: 0, depart: time, due: time + travel, travel });
    schedule(world, time + travel, 'arrival', id);
  }
  // One warning stands for the whole group, given through its first army.
  warn(scene, armies[0]!.id);
  remove(world, 'rallies', target);
}

export const moments = { rally: leave };

/** Armies whose rally was set aside go home, rallies without armies end. */
export function mend({ world }: Scene): void {
  const planned = new Set(list(world, 'moments').flatMap(({ kind, target }) => (kind === 'rally' ? target : [])));
  for (const { id, phase, rally } of list(world, 'armies')) {
    if (phase === 'rally' && !world.rallies[rally]) dissolve(world, id);
  }
  // A rally that lost its moment gets a new one at its old due time. Should it have no armies
  // left, `leave` then cancels it.
  for (const { id, due } of list(world, 'rallies')) if (!planned.has(id)) schedule(world, due, 'rally', id);
}

export const view: View = {
  world: ({ world, me, time }) => ({
    rallies: ralliesOf(world, me.alliance)
      .filter(({ due }) => due > time)
      .map(({ id, sector, due, leader }) => {
        // Armies of 300 and 200 soldiers give a count of 500 and 2 participants.
        const armies = gathered(world, id);
        return {
          id,
          sector,
          due,
          joined: hasJoined(world, me.id, id),
          leader,
          count: armies.reduce((sum, { lent }) => sum + lent.count, 0),
          participants: armies.length,
        };
      }),
  }),
};

/*
 * Gives administrators their orders over the running game and assembles what the desk shows. An
 * order passes its field checks, refuses through must before it changes the realm, and then writes
 * one line into the journal with record. The clock is not moved here: advancing and jumping set
 * the hours in remaining, which cancelling puts back to zero. The view hands out the announcement
 * and, to administrators, the operations panel, whose count of active commanders comes from the
 * looks noted by top. On a restart, outlive carries the journal and the announcement into the new
 * realm.
 */
import { grouped } from '../../../shared/typography.ts';
import type { Operations, WorldReport } from '../../snapshot.ts';
import { inhabit } from '../alliance/settlement.ts';
import { type Checks, text, whole } from '../checks.ts';
import { DAY, HOUR, MINUTE, WEEK, weekday, WEEKS_IN_SEASON } from '../clock.ts';
import { among, exact, flag, line, whole as wholeField } from '../fields.ts';
import { hasten } from '../economy/ventures.ts';
import { editSeat, freePlaces } from '../people/commanders.ts';
import { populate } from '../people/population.ts';
import { PROFILES } from '../people/simulated.ts';
import { about, editGame, game, insert, list, type Realm, remove, type Row, type World, worlds } from '../record.ts';
import { must } from '../refusal.ts';
import type { Desk, DeskOrders, Look, Setting, Subject, View } from '../subject.ts';
import { infect, infectionOf } from '../war/outbreak.ts';
import { warNow } from '../war/records.ts';
import { SATURDAY } from '../war/rounds.ts';
import { nameOf, sidesOf } from '../war/scores.ts';
import { openWars } from '../war/war.ts';
import { newWorld } from '../worlds.ts';

/** A line in the journal of operations. */
export interface Operation extends Row {
  at: number;
  account: number;
  action: string;
}

/** What everybody reads at the top of their screens. One row, number 1, while there is something to say. */
interface Announcement extends Row {
  body: string;
}

export interface CommonTables {
  audit: Operation;
  announcements: Announcement;
}

export const commonTables: Checks<CommonTables> = {
  audit: { at: whole, account: whole, action: text },
  announcements: { body: text },
};

/**
 * Lines the journal keeps; record drops the first one beyond that.
 */
const JOURNAL = 200;
const SHOWN = 30;
/** A season at once, and half a year in all. */
const LONGEST_ADVANCE = 7 * WEEKS_IN_SEASON * 24;
/**
 * 180 days in hours, 4320. It limits what already waits plus what is asked for, so several smaller
 * advances cannot pass it together.
 */
const MOST_WAITING = 180 * 24;
/** People of a world that an administrator adds. */
const PEOPLE = 60;
/**
 * The fixed number of the announcement's row; announce, outlive and the view all find it under
 * this number.
 */
const ONLY = 1;
const LONGEST_ANNOUNCEMENT = 400;

/** Operators read real time, whatever the game's clock was advanced by. */
export const realTime = ({ realm, time }: Setting): number => time - game(realm).offset;

/** Writes into the journal who did what. */
export function record(desk: Desk, what: string): void {
  // The line goes in first and the list is read afterwards, so the count includes it. One removal
  // for each insertion holds the journal at 200: the 201st line pushes out the first. This relies
  // on list giving the oldest line first, as newest does too.
  const { realm, actor } = desk;
  insert(realm.common, 'audit', { at: realTime(desk), account: actor.account, action: `${actor.name} · ${what}` });
  const lines = list(realm.common, 'audit');
  if (lines.length > JOURNAL) remove(realm.common, 'audit', lines[0]!.id);
}

/** Days of the week, counted from 1, that an administrator can jump to; the last two begin on a Monday. */
const PHASES = { vote: 3, orders: 5, battle: 6, result: 7, week: 1, season: 1 } as const;

/** Hours until a phase comes up next; one whose day has begun comes next week. */
function hoursUntil(realm: Realm, time: number, phase: keyof typeof PHASES): number {
  // A season comes round once in WEEKS_IN_SEASON weeks, the other phases once a week. The floor
  // plus one gives the first start strictly after now. For the vote, on day 3, noon of that day is
  // 12 h past the start, so the answer is 156 h; a day before the very first vote the floor is -1
  // and the answer 24 h. Part of an hour is rounded up, so the jump does not stop short of the
  // phase.
  const cycle = phase === 'season' ? WEEKS_IN_SEASON * WEEK : WEEK;
  const { start } = game(realm);
  const first = start + (PHASES[phase] - 1) * DAY;
  const next = first + (Math.floor((time - first) / cycle) + 1) * cycle;
  return Math.ceil((next - time) / HOUR);
}

/**
 * Replaces the single row: the old text goes first because the new one takes the same number. An
 * empty body just takes the announcement down.
 */
function announce(realm: Realm, body: string): void {
  remove(realm.common, 'announcements', ONLY);
  if (body) insert(realm.common, 'announcements', { id: ONLY, body });
}

/**
 * Finds a world by its number, not its name, and refuses when there is none, so callers can go on
 * without a check of their own.
 */
function worldNamed(realm: Realm, id: number): World {
  const world = worlds(realm).find((entry) => entry.id === id);
  must(world, 'Ce monde n’existe pas.');
  return world;
}

export const deskOrders: DeskOrders = {
  adminFastTimers: {
    admin: true,
    fields: { enabled: flag },
    apply(desk, { enabled }) {
      const { account } = desk.actor;
      // The flag belongs to the account's seat, not to one commander, so it holds in every world
      // the account plays in. It is set before hasten is called.
      editSeat(desk.realm, account).fast = enabled;
      if (enabled) hasten(desk, account);
      record(desk, enabled ? 'Mode rapide activé' : 'Mode rapide arrêté');
    },
  },
  adminAdvance: {
    admin: true,
    anytime: true,
    fields: { hours: wholeField(1, LONGEST_ADVANCE) },
    apply(desk, { hours }) {
      must(!desk.natural, 'L’horloge de ce serveur avance en temps réel.');
      // Adds to the hours that still wait, unlike adminJump, which replaces them. With 4300 h
      // waiting, 20 more are accepted and 21 are refused.
      const waiting = game(desk.realm).remaining + hours;
      must(waiting <= MOST_WAITING, `${grouped(MOST_WAITING)} h au plus peuvent attendre.`);
      editGame(desk.realm).remaining = waiting;
      record(desk, `Horloge avancée de ${hours} h`);
    },
  },
  adminCancel: {
    admin: true,
    anytime: true,
    fields: {},
    apply(desk) {
      // The number is taken out before the reset, since the journal line below still has to tell
      // how much was dropped. Zero is refused, so no empty cancellation is recorded.
      const { remaining } = game(desk.realm);
      must(remaining, 'Aucune avance en cours.');
      editGame(desk.realm).remaining = 0;
      record(desk, `Avance annulée, il restait ${remaining} h`);
    },
  },
  adminWorld: {
    admin: true,
    fields: { name: line(30, 2) },
    apply(desk, { name }) {
      const taken = worlds(desk.realm).some((world) => about(world).name === name);
      must(!taken, 'Un monde porte déjà ce nom.');
      // The new world exists before inhabit runs, and the desk is copied with that world in it,
      // because the order itself is not tied to one. Wars are opened once the people are there.
      inhabit({ ...desk, world: newWorld(desk, name) }, PEOPLE);
      openWars(desk);
      record(desk, `Monde « ${name} » créé`);
    },
  },
  adminBots: {
    admin: true,
    fields: { world: wholeField(1), profile: among(...PROFILES), count: wholeField(1, 2000) },
    apply(desk, { world, profile, count }) {
      const place = worldNamed(desk.realm, world);
      // The whole number is refused when it exceeds the free places; nobody is added in part. With
      // no place left the refusal says that the world is full instead of naming zero.
      const free = freePlaces(place);
      must(count <= free, free ? `Places libres dans ce monde : ${free}.` : 'Ce monde est complet.');
      populate({ ...desk, world: place }, count, profile as (typeof PROFILES)[number]);
      record(desk, `Joueurs simulés dans « ${about(place).name} » · +${count}`);
    },
  },
  adminInfection: {
    admin: true,
    fields: { world: wholeField(1), value: wholeField(0, 100) },
    apply(desk, { world, value }) {
      const { realm, time } = desk;
      // Only the days before Saturday are open to this order; the weekend refuses it.
      must(weekday(realm, time) < SATURDAY, 'Le confinement reprend lundi.');
      const place = worldNamed(realm, world);
      infect(place, value);
      record(desk, `Infection de « ${about(place).name} » réglée à ${value} %`);
    },
  },
  adminJump: {
    admin: true,
    backup: true,
    fields: { phase: among('battle', 'vote', 'orders', 'result', 'week', 'season') },
    apply(desk, { phase }) {
      must(!desk.natural, 'L’horloge de ce serveur avance en temps réel.');
      // Counted from the present game time, so the result replaces waiting hours instead of being
      // added to them. The cast holds because the field accepts the keys of PHASES alone.
      const hours = hoursUntil(desk.realm, desk.time, phase as keyof typeof PHASES);
      editGame(desk.realm).remaining = hours;
      record(desk, `Saut de phase, ${hours} h`);
    },
  },
  adminAnnounce: {
    admin: true,
    fields: { body: line(LONGEST_ANNOUNCEMENT) },
    apply(desk, { body }) {
      announce(desk.realm, body);
      record(desk, body ? 'Annonce affichée' : 'Annonce retirée');
    },
  },
  adminInvites: {
    admin: true,
    anytime: true,
    fields: { locked: flag },
    apply(desk, { locked }) {
      editGame(desk.realm).inviteOnly = locked;
      record(desk, locked ? 'Invitations exigées' : 'Inscriptions ouvertes');
    },
  },
  adminReset: {
    admin: true,
    backup: true,
    fields: { generation: wholeField(), confirmation: exact(), confirmed: flag },
    apply(desk, { confirmation, confirmed }) {
      // Both the ticked box and the exact word are required. The journal line is written before
      // the restart is asked for, so that outlive finds it in the old realm and carries it over.
      must(confirmed && confirmation === 'RESET', 'Écris RESET pour confirmer.');
      record(desk, 'Partie réinitialisée pour tous');
      return { restart: true };
    },
  },
};

/** The journal outlives a restart, and so does what everybody shall read. */
export function outlive({ realm }: Setting, old: Realm): void {
  // Lines are copied without their old numbers and in their old order, so newest still finds the
  // latest at the end. Their times are taken as they are, being real time already.
  for (const { at, account, action } of list(old.common, 'audit')) {
    insert(realm.common, 'audit', { at, account, action });
  }
  announce(realm, old.common.announcements[ONLY]?.body ?? '');
}

/** When each commander's page last asked for the state. Nothing of it is stored: after a restart all ask again. */
const looks = new WeakMap<World, Map<number, number>>();

/**
 * Keeps one time for each commander, the latest. The map hangs on the world object, so it can go
 * when that world is dropped.
 */
function noteLook({ world, me, time }: Look): void {
  if (!looks.has(world)) looks.set(world, new Map());
  looks.get(world)!.set(me.id, time);
}

function report(realm: Realm, world: World, time: number): WorldReport {
  const people = list(world, 'commanders');
  // Without a war there is no side either, and the score below becomes 0. A commander counts as
  // active when the last look is less than a minute old, and as a bot when it has no account.
  const war = warNow(realm, world.id, time);
  const side = war && sidesOf(realm, war, time).find(({ id }) => id === world.id);
  return {
    name: about(world).name,
    active: [...(looks.get(world)?.values() ?? [])].filter((at) => at > time - MINUTE).length,
    bots: people.filter(({ account }) => !account).length,
    alliances: list(world, 'alliances').length,
    lands: list(world, 'lands').filter(({ owner }) => owner).length,
    opponent: nameOf(realm, about(world).rival),
    infection: infectionOf(world),
    score: side?.score ?? 0,
  };
}

const operations = ({ realm, actor, time }: Desk): Partial<Operations> => ({
  fastTimers: realm.common.seats[actor.account]?.fast ?? false,
  remaining: game(realm).remaining,
  audit: newest(list(realm.common, 'audit')),
  worlds: worlds(realm).map((world) => report(realm, world, time)),
});

/**
 * Takes the end of the journal and turns it round: of 200 lines the last 30, latest first. The
 * account number is left out of what is shown.
 */
const newest = (lines: readonly Readonly<Operation>[]): { at: number; action: string }[] =>
  lines
    .slice(-SHOWN)
    .toReversed()
    .map(({ at, action }) => ({ at, action }));

/** An account as the host has found it. */
interface Found {
  /**
   * The account's number, which finds both its seat and its lines in the journal.
   */
  id: number;
  name: string;
  admin: boolean;
  /** What happened at the door. */
  signals: { at: number; kind: string }[];
}

const directoryEntry = (realm: Realm, { id, name, admin, signals }: Found): object => ({
  name,
  admin,
  cities: Object.entries(realm.common.seats[id]?.commanders ?? {}).flatMap(([place, commander]) => {
    // Seats name worlds by text keys, hence the conversion. A world or purse that no longer exists
    // yields an empty list, which flatMap drops. In the history below, 30 journal lines and 12
    // signals are sorted together by time and cut to 30.
    const world = realm.worlds[Number(place)];
    const purse = world?.purses[commander];
    return purse ? [{ name: about(world).name, gold: purse.gold, merit: purse.merit }] : [];
  }),
  history: [
    ...newest(list(realm.common, 'audit').filter(({ account }) => account === id)),
    // The journal tells of the invitations already.
    ...signals.filter(({ kind }) => !kind.startsWith('Invitation')).map(({ at, kind }) => ({ at, action: kind })),
  ]
    .sort((a, b) => b.at - a.at)
    .slice(0, SHOWN),
});

export const questions: Subject['questions'] = {
  accounts: {
    admin: true,
    // The cast checks nothing, so the caller has to supply accounts in the shape of Found.
    answer: ({ realm }, { accounts }) => ({
      rows: (accounts as Found[]).map((account) => directoryEntry(realm, account)),
    }),
  },
};

export const view: View = {
  // For anyone but an administrator the spread adds nothing, so ops is missing altogether and not
  // merely empty.
  desk: (desk) => ({
    announcement: desk.realm.common.announcements[ONLY]?.body,
    ...(desk.actor.admin && { ops: operations(desk) }),
  }),
  // Called for its side effect: it adds no fields to the view but notes the look that report
  // counts.
  top(look) {
    noteLook(look);
    return {};
  },
};

/*
 * Runs what members of an alliance do together: planned gatherings, pleas for help paid by another
 * member, and the works on the seasonal relay. Gatherings and pleas have tables here, while the
 * relay lives in the treasury and each member's limits live in their standing. Each order checks
 * its conditions before it writes, and the views use the same functions as the orders, so a player
 * reads the same limits that are enforced. Rows are let go hourly, when a member leaves, or when
 * the world is mended.
 */
import { HELP_PRICE, relayPrice, relayTeams, SERVICE, TEAM_HOURS, TOP_RELAY } from '../../social/rules.ts';
import { SECTORS } from '../../ground/geometry.ts';
import { announceTo } from '../chat/rooms.ts';
import { between, type Checks, listOf, text, whole } from '../checks.ts';
import { dayAt, HOUR, MINUTE } from '../clock.ts';
import { line, whole as wholeField } from '../fields.ts';
import { schedule } from '../moments.ts';
import { charge, pay } from '../people/commanders.ts';
import { honour } from '../people/honours.ts';
import { edit, insert, list, listBy, remove, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, Turn } from '../subject.ts';
import { note, noteBy } from './chronicle.ts';
import { contribute, editStanding, standingOf, WEIGHED_DAYS } from './contributions.ts';
import { authorized, editTreasury, ownAlliance, spend, treasuryOf } from './treasury.ts';

/** Something that an alliance plans to do together. */
export interface Gathering extends Row {
  alliance: number;
  title: string;
  sector: number;
  /**
   * A moment on the same clock as the turn's time, not a number of hours.
   */
  start: number;
  /**
   * Commanders' numbers, each at most once. The planner is the first, but may leave like anybody
   * else, and the list may become empty.
   */
  joined: number[];
}

/** A member asks for help, under the commander's number. */
interface Plea extends Row {
  alliance: number;
}

export interface Tables {
  gatherings: Gathering;
  pleas: Plea;
}

export const tables: Checks<Tables> = {
  gatherings: { alliance: whole, title: text, sector: between(1, SECTORS), start: whole, joined: listOf(whole) },
  pleas: { alliance: whole },
};

/**
 * Gatherings that have started still count until the hourly pass removes them.
 */
const MOST_GATHERINGS = 12;
/** By one member in an hour: the alliance hears of each. */
const MOST_PLANNED = 6;
/** How long one stays on the list after its start. */
const LASTS = 2 * HOUR;

/** The next one first. */
export const gatheringsOf = (world: World, alliance: number): readonly Readonly<Gathering>[] =>
  listBy(world, 'gatherings', 'alliance', alliance).toSorted((a, b) => a.start - b.start || a.id - b.id);

export const pleasOf = (world: World, alliance: number): readonly Readonly<Plea>[] =>
  listBy(world, 'pleas', 'alliance', alliance);

/** What keeps a member from asking for help now; empty when nothing does. */
export function askBlock({ realm, world, time }: Scene, player: number): string {
  // The day is stored one higher, so that day 0 becomes 1 and cannot be taken for an unset 0. This
  // holds even after the plea has been answered.
  if (standingOf(world, player).asked === dayAt(realm, time) + 1) return 'Tu as déjà demandé de l’aide aujourd’hui.';
  // A plea from an earlier day blocks as well: the row is under the commander's number, so there
  // can be only one.
  return world.pleas[player] ? 'Ta demande attend encore un volontaire.' : '';
}

/** When a member may send the next team to the relay. */
export const nextTeam = (world: World, player: number): number => {
  const { worked } = standingOf(world, player);
  // Whoever has never sent a team gets 0, which is before any time and so lets them start at once.
  return worked ? worked + TEAM_HOURS * HOUR : 0;
};

/** Past gatherings go, and so do those that the world forgot. */
export function hour({ world, time }: Scene): void {
  // A gathering that starts at 10:00 is kept through the pass at 11:00 and goes with the one at
  // 12:00.
  for (const { id, start } of list(world, 'gatherings')) if (start + LASTS <= time) remove(world, 'gatherings', id);
}

/** Somebody has left their alliance. */
export function withdraw(world: World, player: number, alliance: number): void {
  remove(world, 'pleas', player);
  for (const { id, joined } of listBy(world, 'gatherings', 'alliance', alliance)) {
    // Only gatherings that the player had joined are edited. The others stay untouched, and one
    // that loses its last participant still stands.
    if (joined.includes(player)) edit(world, 'gatherings', id).joined = joined.filter((member) => member !== player);
  }
}

export function mend({ world }: Scene): void {
  for (const { id, alliance } of list(world, 'pleas')) {
    // A commander who is gone gives undefined here, which equals no alliance, so this removes
    // their plea as well as that of somebody who has moved.
    if (world.commanders[id]?.alliance !== alliance) remove(world, 'pleas', id);
  }
  for (const { id, alliance } of list(world, 'gatherings')) {
    if (!world.alliances[alliance]) remove(world, 'gatherings', id);
  }
}

function ownGathering(turn: Turn, id: number): Readonly<Gathering> {
  const gathering = turn.world.gatherings[id];
  // A number that no longer exists and one that belongs to another alliance get the same refusal.
  must(gathering?.alliance === ownAlliance(turn).id, 'Cette opération n’existe plus.');
  return gathering;
}

/** How the alliance's room names an operation, without the title, which nobody could report there. */
const planned = (sector: number, hours: number): string => `une opération au secteur ${sector}, dans ${hours} h.`;

const id = wholeField(1);

export const orders: Orders = {
  'social.event': {
    fields: { title: line(100, 1), sector: wholeField(1, SECTORS), hours: wholeField(1, 168) },
    speaks: () => true,
    apply(turn, { title, sector, hours }) {
      const { world, me, time } = turn;
      const alliance = authorized(turn, 'plan');
      must(
        gatheringsOf(world, alliance.id).length < MOST_GATHERINGS,
        `${MOST_GATHERINGS} opérations au plus. Annules-en une d’abord.`,
      );
      // New moments are added at the end, so the first one left is the oldest and decides when a
      // place becomes free.
      const lately = standingOf(world, me.id).planned.filter((at) => at > time - HOUR);
      // With six plans, the oldest 50.5 minutes ago, 9.5 minutes remain and are shown as 10.
      // Rounding up matters: anything still within the hour gives at least 1, so the check below
      // cannot let it through.
      const left = lately.length < MOST_PLANNED ? 0 : Math.ceil((lately[0]! + HOUR - time) / MINUTE);
      must(!left, `Encore ${left} min avant de planifier une autre opération.`);
      // Writes back only the moments of the last hour, which keeps the list at six or fewer.
      editStanding(world, me.id).planned = [...lately, time];
      const start = time + hours * HOUR;
      insert(world, 'gatherings', { alliance: alliance.id, title, sector, start, joined: [me.id] });
      // The message has to end with the planned() sentence, because a cancellation recognises it
      // by that ending.
      announceTo(turn, alliance.id, `${me.name} prépare ${planned(sector, hours)}`);
    },
  },
  'social.rsvp': {
    fields: { id },
    apply(turn, order) {
      const { me, world } = turn;
      const { joined } = ownGathering(turn, order.id);
      // The same order joins and leaves. A new array is assigned in both cases, so the one that
      // was read is not changed in place.
      edit(world, 'gatherings', order.id).joined = joined.includes(me.id)
        ? joined.filter((member) => member !== me.id)
        : [...joined, me.id];
    },
  },
  'social.cancel': {
    fields: { id },
    apply(turn, order) {
      const { world, me, time } = turn;
      // The right to plan is enough: whoever has it may cancel another member's operation too.
      const alliance = authorized(turn, 'plan');
      const { id: event, sector, start } = ownGathering(turn, order.id);
      remove(world, 'gatherings', event);
      // An hour and a half ahead is told as 2 h. Once the start has come this is 0 or less, and
      // the message gives no delay.
      const left = Math.ceil((start - time) / HOUR);
      const due = left > 0 ? `, prévue dans ${left} h` : '';
      // The last argument finds the announcement of this operation: the start less the message's
      // own time gives back the hours it was told with. Sector 12 announced 5 h ahead ends with
      // "une opération au secteur 12, dans 5 h."
      announceTo(
        turn,
        alliance.id,
        `${me.name} annule l’opération au secteur ${sector}${due}.`,
        'alliance',
        ({ at, text: told }) => told.endsWith(planned(sector, (start - at) / HOUR)),
      );
    },
  },
  'social.ask': {
    fields: {},
    apply(turn) {
      const { realm, world, me, time } = turn;
      const alliance = ownAlliance(turn);
      const blocked = askBlock(turn, me.id);
      must(!blocked, blocked);
      editStanding(world, me.id).asked = dayAt(realm, time) + 1;
      insert(world, 'pleas', { id: me.id, alliance: alliance.id });
      // Only for people; simulated commanders have no account.
      if (me.account) schedule(world, time + 2 * MINUTE, 'plea', me.id);
    },
  },
  'social.help': {
    fields: { id },
    apply(turn, { id: friend }) {
      const { realm, world, me, time } = turn;
      // A plea that is gone and one from another alliance are refused alike. Later steps may then
      // rely on the friend being in the helper's own alliance.
      must(world.pleas[friend]?.alliance === ownAlliance(turn).id, 'Quelqu’un a déjà répondu à cette demande.');
      must(friend !== me.id, 'Laisse un autre membre répondre.');
      charge(world, me.id, HELP_PRICE);
      // The friend gets exactly what the helper paid, so help moves gold and makes none.
      pay(world, friend, HELP_PRICE);
      remove(world, 'pleas', friend);
      const today = dayAt(realm, time);
      // Gold that only goes to and fro between two players earns nothing.
      const returned = (standingOf(world, friend).helped[me.id] ?? -Infinity) > today - WEIGHED_DAYS;
      const { helped } = editStanding(world, me.id);
      // Uses the same bound as the check above, so no day that still counts is lost. If
      // WEIGHED_DAYS were 7, on day 20 the entries up to day 13 would go and day 14 would stay.
      for (const [other, day] of Object.entries(helped)) if (day <= today - WEIGHED_DAYS) delete helped[other];
      // Noted before the return below, so that help which earns nothing still counts when the
      // friend helps back.
      helped[friend] = today;
      if (returned) return;
      contribute(turn, me.id, SERVICE);
      honour(world, me.id, 'support');
    },
  },
  'social.build': {
    fields: {},
    apply(turn) {
      const { world } = turn;
      const alliance = authorized(turn, 'spend');
      const { level, required } = treasuryOf(world, alliance.id).relay;
      // Zero required teams means that no works are open, so a second payment cannot restart works
      // under way.
      must(!required, 'Le chantier du relais est déjà ouvert.');
      must(level < TOP_RELAY, 'Le relais est terminé pour cette saison.');
      spend(world, alliance.id, relayPrice(level));
      // The level stays as it is until the last team has come; only then does it rise.
      editTreasury(world, alliance.id).relay = { level, required: relayTeams(level), work: 0 };
      noteBy(turn, `Relais saisonnier · chantier ${level + 1} ouvert`);
    },
  },
  'social.work': {
    fields: {},
    apply(turn) {
      const { world, me, time } = turn;
      const alliance = ownAlliance(turn);
      const { required } = treasuryOf(world, alliance.id).relay;
      must(required, 'Aucun chantier n’est ouvert au relais.');
      must(nextTeam(world, me.id) <= time, 'Ta prochaine équipe n’est pas encore prête.');
      // The wait belongs to the member, not to the works, so it also holds when the next works
      // open.
      editStanding(world, me.id).worked = time;
      contribute(turn, me.id, SERVICE);
      const { relay } = editTreasury(world, alliance.id);
      relay.work += 1;
      // If 20 teams are required, the first 19 end here and the 20th finishes the level.
      if (relay.work < relay.required) return;
      // Setting the required teams back to 0 is what allows the next works to be opened. The note
      // below reads the level after this step, so it names the finished one.
      Object.assign(relay, { level: relay.level + 1, required: 0, work: 0 });
      note(turn, alliance.id, `Relais saisonnier · niveau ${relay.level}`);
    },
  },
};

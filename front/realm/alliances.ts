/*
 * Keeps alliances and the treaties they declare to each other, and turns both into what one player
 * sees. Membership is stored only on the commanders, so member lists, leaders and head counts are
 * looked up afresh. A treaty row is one side's word; relation() compares the rows of both
 * directions before anything but neutral holds. found() and enter() write memberships, and mend()
 * restores the rules between the tables after rows have gone missing. The view reads all this and
 * changes nothing.
 */
import type { AllianceDetail, AllianceListing, Charter, Rank, Relation } from '../snapshot.ts';
import { among, between, type Checks, flag, shape, text, whole } from './checks.ts';
import type { Commander } from './commanders.ts';
import { edit, insert, list, listBy, remove, type Row, type World } from './record.ts';
import type { Habit, Look, Orders, Scene, View } from './subject.ts';

/** Its members are the commanders that name it; who has rank 5 leads. */
export interface Alliance extends Row {
  name: string;
  settings: Charter;
  /** # and six hexadecimal digits. */
  color: string;
  /** Headquarters, 1 to 50. */
  level: number;
  gold: number;
  founded: number;
}

/** What one alliance declared to another. */
export interface Treaty extends Row {
  /**
   * Treaties have a direction: two alliances that both declared have two rows, one each way.
   */
  from: number;
  to: number;
  kind: Relation;
}

export interface Tables {
  alliances: Alliance;
  treaties: Treaty;
}

/**
 * The cast only tells the compiler that a number which passed is a Rank; the range is checked by
 * between().
 */
const rank = between(1, 5) as (value: unknown) => value is Rank;

export const tables: Checks<Tables> = {
  alliances: {
    name: text,
    settings: shape<Charter>({
      tag: text,
      badge: text,
      description: text,
      welcome: text,
      closed: flag,
      manage: rank,
      spend: rank,
      plan: rank,
    }),
    color: text,
    level: between(1, 50),
    gold: whole,
    founded: whole,
  },
  treaties: {
    from: whole,
    to: whole,
    kind: among<Relation>('neutral', 'allied', 'coalition', 'pact', 'trade', 'truce', 'rival', 'war'),
  },
};

export const MAX_MEMBERS = 100;

/** Banners that can be told apart on the map. */
const COLORS = ['#e0a458', '#7dbbac', '#c86b7c', '#8d9be0', '#b7c65a', '#d98cc4', '#5fb0d9', '#c7a27c'];

/** In the order of their numbers. */
export const members = (world: World, alliance: number): readonly Readonly<Commander>[] =>
  alliance ? listBy(world, 'commanders', 'alliance', alliance) : [];

/**
 * Undefined for alliance 0, for an empty one, and for one whose members all rank below 5.
 */
export const leader = (world: World, alliance: number): Readonly<Commander> | undefined =>
  members(world, alliance).find((member) => member.rank === 5);

/**
 * The empty string means that nothing was declared, which the view keeps apart from a declared
 * 'neutral'.
 */
const declared = (world: World, from: number, to: number): Relation | '' =>
  listBy(world, 'treaties', 'from', from).find((treaty) => treaty.to === to)?.kind ?? '';

/** The relation in force: what both sides declared alike. */
export function relation(world: World, a: number, b: number): Relation {
  const ours = declared(world, a, b);
  // Without the first test, two silent sides would match as '' === '' and the empty string would
  // pass for a relation. If one says 'pact' and the other 'truce', the result is 'neutral'.
  return ours && ours === declared(world, b, a) ? ours : 'neutral';
}

/** Founds an alliance; its founder leads. */
export function found({ world, time }: Scene, founder: number, name: string, badge = '⚑'): Alliance {
  // The tag drops a leading article: "Les Lanternes" gives "LAN". The colour is chosen before the
  // new row counts: the first alliance takes colour 0, and with eight on the list 8 % 8 = 0 starts
  // over.
  const alliance = insert(world, 'alliances', {
    name,
    settings: {
      tag: name
        .replace(/^(Les|La|Le|L’)\s*/i, '')
        .slice(0, 3)
        .toLocaleUpperCase('fr'),
      badge,
      description: '',
      welcome: '',
      closed: false,
      manage: 4,
      spend: 4,
      plan: 3,
    },
    color: COLORS[list(world, 'alliances').length % COLORS.length],
    level: 1,
    gold: 0,
    founded: time,
  });
  // Needs the number that insert() gave, so it comes after it. Rank 5 is what makes leader() find
  // the founder.
  enter(world, founder, alliance.id, 5);
  return alliance;
}

/**
 * Alliance and rank change together, since a rank means nothing without its alliance. Joining
 * overwrites the former membership, so no other list needs an update.
 */
export function enter(world: World, commander: number, alliance: number, newRank: Rank = 1): void {
  Object.assign(edit(world, 'commanders', commander), { alliance, rank: newRank });
}

/** Members and treaties of an alliance that was set aside go free; without a leader the highest rank leads. */
export function mend({ world }: Scene): void {
  // Memberships are freed first, so that the last loop counts and promotes by settled ones.
  for (const { id, alliance } of list(world, 'commanders')) {
    if (alliance && !world.alliances[alliance]) Object.assign(edit(world, 'commanders', id), { alliance: 0, rank: 0 });
  }
  // One missing side is enough to drop a treaty.
  for (const { id, from, to } of list(world, 'treaties')) {
    if (!world.alliances[from] || !world.alliances[to]) remove(world, 'treaties', id);
  }
  for (const { id } of list(world, 'alliances')) {
    const [first, ...others] = members(world, id);
    if (!first) remove(world, 'alliances', id);
    else if (!leader(world, id)) {
      // Only a strictly higher rank replaces the best so far, so a tie goes to whoever comes
      // first: with ranks 3, 4, 4 the second member leads.
      const heir = others.reduce((best, member) => (member.rank > best.rank ? member : best), first);
      edit(world, 'commanders', heir.id).rank = 5;
    }
  }
}

/**
 * Null when the player's alliance number matches no row, as for a commander without one.
 */
function detail({ world, me }: Look): AllianceDetail | null {
  const alliance = world.alliances[me.alliance];
  if (!alliance) return null;
  const { id, name, settings, gold, level } = alliance;
  return {
    id,
    name,
    settings,
    gold,
    level,
    rank: me.rank as Rank,
    members: members(world, id).map((member) => ({
      id: member.id,
      name: member.name,
      rank: member.rank as Rank,
      points: 0,
      seen: world.purses[member.id].seen,
      bot: !member.account,
      weight: 0,
      eligibleUntil: 0,
    })),
    requests: [],
    inventory: [],
    stock: {},
    infection: 100,
    tech: 0,
    lands: listBy(world, 'lands', 'owner', id).map((land) => ({ id: land.id, level: land.level })),
    events: [],
    aid: [],
    relay: { level: 0, required: 0, work: 0, ready: 0 },
    rate: 0,
    reports: [],
  };
}

/**
 * Takes the viewer first and gives back the function for map(), so that each entry is told from
 * that viewer's side: outgoing is what the own alliance declared, incoming what the listed one
 * did.
 */
const listing =
  ({ world, me }: Look) =>
  ({ id, name, color, settings }: Readonly<Alliance>): AllianceListing => ({
    id,
    name,
    color,
    badge: settings.badge,
    tag: settings.tag,
    description: settings.description,
    closed: settings.closed,
    count: members(world, id).length,
    lands: listBy(world, 'lands', 'owner', id).length,
    request: '',
    relation: relation(world, me.alliance, id),
    incoming: declared(world, id, me.alliance),
    outgoing: declared(world, me.alliance, id),
  });

export const orders: Orders = {};

export const view: View = {
  social: (look) => ({
    alliance: detail(look),
    alliances: list(look.world, 'alliances').map(listing(look)),
    inventory: [],
    practice: false,
  }),
};

export const habits: readonly Habit[] = [];

import { inTurn } from '../../../shared/arithmetic.ts';
import type { Charter, Rank, Relation } from '../../snapshot.ts';
import { ABSENCE_DAYS } from '../../social/rules.ts';
import { among, between, type Checks, flag, shape, since, text, whole } from '../checks.ts';
import { DAY } from '../clock.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, list, listBy, read, remove, type Row, type World } from '../record.ts';
import type { Scene } from '../subject.ts';
import { standingOf } from './contributions.ts';

/** Its members are the commanders that name it; who has rank 5 leads. What they own stands in its treasury. */
export interface Alliance extends Row {
  name: string;
  settings: Charter;
  /** The colour of its flag: # and six hexadecimal digits. */
  banner: string;
  /** Headquarters, 1 to 50. */
  level: number;
  founded: number;
}

/** What one alliance declared to another. */
interface Treaty extends Row {
  from: number;
  to: number;
  kind: Relation;
}

export interface Tables {
  alliances: Alliance;
  treaties: Treaty;
}

export const RELATIONS: readonly Relation[] = [
  'neutral',
  'allied',
  'coalition',
  'pact',
  'trade',
  'truce',
  'rival',
  'war',
];

const rank = between(1, 5) as (value: unknown) => value is Rank;

/** What each new alliance gets in turn: colours that can be told apart on the far map, by day and by night. */
const COLORS = ['#ff8a1f', '#3d7bff', '#f0343c', '#8b4dff', '#c4e600', '#ff4fb8', '#00b8ff', '#8a5a2b'];
/** The first versions gave these, which got lost on the land. */
const PALE = ['#e0a458', '#7dbbac', '#c86b7c', '#8d9be0', '#b7c65a', '#d98cc4', '#5fb0d9', '#c7a27c'];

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
    // Stored as `color` at first. Whoever chose another keeps it.
    banner: since(text, ({ color }) => COLORS[PALE.indexOf(color as string)] ?? (color as string)),
    level: between(1, 50),
    founded: whole,
  },
  treaties: {
    from: whole,
    to: whole,
    kind: among(...RELATIONS),
  },
};

/** In the order of their numbers. */
export const members = (world: World, alliance: number): readonly Readonly<Commander>[] =>
  alliance ? listBy(world, 'commanders', 'alliance', alliance) : [];

/** Whether anybody but simulated commanders is in it. */
export const hasPeople = (world: World, alliance: number): boolean =>
  members(world, alliance).some(({ account }) => account);

export const leader = (world: World, alliance: number): Readonly<Commander> | undefined =>
  members(world, alliance).find((member) => member.rank === 5);

/** In the order of the roll: rank, then points. */
export const rollOf = (world: World, alliance: number): Readonly<Commander>[] =>
  members(world, alliance).toSorted(
    (a, b) => b.rank - a.rank || standingOf(world, b.id).points - standingOf(world, a.id).points || a.id - b.id,
  );

/** A person who was away for as long as a leader who can be replaced is nobody's heir. */
const ABSENCE = ABSENCE_DAYS * DAY;

export const isAway = (world: World, player: number, time: number): boolean =>
  lastSeen(world, player) <= time - ABSENCE;

/** Whoever only builds up the city plays, too. */
export const lastSeen = (world: World, player: number): number =>
  Math.max(read(world, 'purses', player).seen, world.cities[player]?.at ?? 0);

/**
 * Who leads when the leader has gone: a person who plays, then a simulated commander who does. People who come back have
 * to stay for two weeks before they can claim the command from this one.
 */
export function heirOf(world: World, alliance: number, time: number): Readonly<Commander> | undefined {
  const roll = rollOf(world, alliance);
  return (
    roll.find(({ id, account }) => account && !isAway(world, id, time)) ??
    roll.find(({ behaviour }) => behaviour && behaviour !== 'inactive') ??
    roll[0]
  );
}

/** What one alliance said to another, or nothing. */
export const declared = (world: World, from: number, to: number): Relation | '' =>
  listBy(world, 'treaties', 'from', from).find((treaty) => treaty.to === to)?.kind ?? '';

/** The relation in force: what both sides declared alike. */
export function relation(world: World, a: number, b: number): Relation {
  const ours = declared(world, a, b);
  return ours && ours === declared(world, b, a) ? ours : 'neutral';
}

/** Three letters of the name for the map, the first ones unless another alliance bears them. */
function freeTag(world: World, name: string): string {
  const letters = name
    .replace(/^(?:(?:Les|La|Le)\s+|L[’'])/i, '')
    .replace(/[^\p{L}\p{N}]/gu, '')
    .toLocaleUpperCase('fr');
  const taken = new Set(list(world, 'alliances').map(({ settings }) => settings.tag));
  const tags = [...letters.slice(2)].map((last) => letters.slice(0, 2) + last);
  return tags.find((tag) => !taken.has(tag)) ?? letters.slice(0, 3);
}

/** Founds an alliance; its founder leads. */
export function found({ world, time }: Scene, founder: number, name: string, badge = '⚑'): Alliance {
  const alliance = insert(world, 'alliances', {
    name,
    settings: {
      tag: freeTag(world, name),
      badge,
      description: '',
      welcome: '',
      closed: false,
      manage: 4,
      spend: 4,
      plan: 3,
    },
    banner: inTurn(COLORS, list(world, 'alliances').length),
    level: 1,
    founded: time,
  });
  enter(world, founder, alliance.id, 5);
  return alliance;
}

export function enter(world: World, commander: number, alliance: number, newRank: Rank = 1): void {
  Object.assign(edit(world, 'commanders', commander), { alliance, rank: newRank });
}

/** Members and treaties of an alliance that was set aside go free; one without a leader gets its heir. */
export function mend({ world, time }: Scene): void {
  for (const { id, alliance } of list(world, 'commanders')) {
    if (alliance && !world.alliances[alliance]) Object.assign(edit(world, 'commanders', id), { alliance: 0, rank: 0 });
  }
  for (const { id, from, to } of list(world, 'treaties')) {
    if (!world.alliances[from] || !world.alliances[to]) remove(world, 'treaties', id);
  }
  for (const { id } of list(world, 'alliances')) {
    const heir = leader(world, id) ?? heirOf(world, id, time);
    if (!heir) remove(world, 'alliances', id);
    else if (heir.rank < 5) edit(world, 'commanders', heir.id).rank = 5;
  }
}

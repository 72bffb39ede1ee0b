import type { ActionRecord, Rank, Relation } from '../../snapshot.ts';
import {
  fortPrice,
  HELP_PRICE,
  hqPrice,
  MOST_MEMBERS,
  relayPrice,
  researchPrice,
  TOP_FORT,
  TOP_HQ,
  TOP_LOGISTICS,
  TOP_RELAY,
} from '../../social/rules.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { pick, roll } from '../chance.ts';
import { DAY, dayAt } from '../clock.ts';
import { landLimit, landsOf } from '../map/territories.ts';
import type { Moment } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { attempt, edit, list, read, remember, type World } from '../record.ts';
import { Refusal } from '../refusal.ts';
import type { Habit, Scene, Turn } from '../subject.ts';
import { admissionOf, admit } from './admissions.ts';
import { type Alliance, declared, leader, members, relation } from './alliances.ts';
import { standingOf } from './contributions.ts';
import { gatheringsOf, nextTeam, orders as teamwork, pleasOf } from './teamwork.ts';
import { treasuryOf } from './treasury.ts';
import { declare, PAIR } from './treaties.ts';

/**
 * Simulated commanders are members like others: they give, work, help, apply and leave, by the orders that people have,
 * and they answer when a person asks them something.
 */

/** Gold that they keep for themselves. */
const OWN_GOLD = 60;
const MOST_GIVEN = 50;
/** They leave as much in the common purse as they spend, so that people still find something to decide. */
const THRIFT = 2;
/** Without people, an alliance stays this long on each level of its headquarters, and of its logistics. */
const BUILDING_PACE = 20 * DAY;
const RESEARCH_PACE = 18 * DAY;
/** Agreements that protect lands: with too many of them nobody could move on the map. */
const PEACEFUL: readonly Relation[] = ['allied', 'coalition', 'pact', 'trade', 'truce'];
const MOST_AGREEMENTS = 2;
/** How long they wait for a person to decide. */
const PATIENCE = 3 * DAY;
/** Alliances that grow without people stop here. */
const ENOUGH = 25;
const FEW = 6;
/** Contribution points that make a simulated leader promote a person. */
const PROMOTIONS: readonly { points: number; rank: Rank }[] = [
  { points: 300, rank: 4 },
  { points: 80, rank: 3 },
  { points: 20, rank: 2 },
];

function give({ world, me }: Turn): ActionRecord | null {
  const spare = read(world, 'purses', me.id).gold - OWN_GOLD;
  if (!me.alliance || spare < 20) return null;
  return { action: 'social.donate', amount: Math.min(MOST_GIVEN, 10 * Math.ceil(spare / 40)) };
}

function work({ world, me, time }: Turn): ActionRecord | null {
  if (!treasuryOf(world, me.alliance).relay.required || nextTeam(world, me.id) > time) return null;
  return { action: 'social.work' };
}

function help({ world, me }: Turn): ActionRecord | null {
  const pleas = me.alliance ? pleasOf(world, me.alliance).filter(({ id }) => id !== me.id) : [];
  if (!pleas.length || read(world, 'purses', me.id).gold < HELP_PRICE) return null;
  return { action: 'social.help', id: pick(world, pleas).id };
}

/** One of them at a time asks for help, so that people find somebody to help. */
function ask({ realm, world, me, time }: Turn): ActionRecord | null {
  if (!me.alliance || pleasOf(world, me.alliance).length) return null;
  return standingOf(world, me.id).asked === dayAt(realm, time) + 1 ? null : { action: 'social.ask' };
}

function takePart({ world, me }: Turn): ActionRecord | null {
  const open = me.alliance && gatheringsOf(world, me.alliance).find(({ joined }) => !joined.includes(me.id));
  return open && roll(world) < 0.6 ? { action: 'social.rsvp', id: open.id } : null;
}

/**
 * What an officer can do with the common purse: one of the things that it is full enough for. While a person is there
 * who may decide, they leave it alone.
 */
function manage({ world, me, time }: Turn): ActionRecord | null {
  const alliance = world.alliances[me.alliance];
  if (!alliance || me.rank < alliance.settings.spend) return null;
  const decides = ({ id, account, rank }: Readonly<Commander>): boolean =>
    account > 0 && rank >= alliance.settings.spend && read(world, 'purses', id).seen > time - PATIENCE;
  if (members(world, alliance.id).some(decides)) return null;
  const { gold, reserve, logistics, relay } = treasuryOf(world, alliance.id);
  const age = time - alliance.founded;
  const ideas: ActionRecord[] = [];
  // Without room for one more land nobody in it could fight.
  const isFull = landsOf(world, alliance.id).length >= landLimit(alliance) - 1;
  const grows = alliance.level < TOP_HQ && (isFull || age >= alliance.level * BUILDING_PACE);
  if (grows && gold >= THRIFT * hqPrice(alliance.level)) ideas.push({ action: 'social.upgrade' });
  if (!relay.required && relay.level < TOP_RELAY && gold >= THRIFT * relayPrice(relay.level)) {
    ideas.push({ action: 'social.build' });
  }
  const kind = Object.keys(reserve).find((key) => reserve[key]! >= THRIFT * researchPrice(logistics));
  if (kind && logistics < TOP_LOGISTICS && age >= (logistics + 1) * RESEARCH_PACE)
    ideas.push({ action: 'social.research', kind });
  // Walls come after the headquarters, or it would never grow.
  const land = landsOf(world, alliance.id).find(
    ({ level }) => level < TOP_FORT && gold >= 2 * THRIFT * fortPrice(level),
  );
  if (land) ideas.push({ action: 'social.fortify', id: land.id });
  return ideas.length ? pick(world, ideas) : null;
}

/** A simulated leader lets people rise who do something for the alliance. */
function promote({ world, me }: Turn): ActionRecord | null {
  if (me.rank !== 5) return null;
  for (const { id, account, rank } of members(world, me.alliance)) {
    const next = PROMOTIONS.find(({ points }) => standingOf(world, id).points >= points);
    if (account && next && next.rank > rank) return { action: 'social.rank', id, rank: next.rank };
  }
  return null;
}

function comeOrGo({ world, me }: Turn): ActionRecord | null {
  if (me.alliance) {
    const count = members(world, me.alliance).length;
    return me.rank < 4 && count > FEW && roll(world) < 0.03 ? { action: 'social.leave' } : null;
  }
  const open = list(world, 'alliances').filter(({ id }) => members(world, id).length < Math.min(ENOUGH, MOST_MEMBERS));
  const target = open.length && roll(world) < 0.3 ? pick(world, open) : undefined;
  if (!target) return null;
  const request = admissionOf(world, me.id, target.id)?.kind;
  if (request && request !== 'invite') return null;
  return { action: target.settings.closed && !request ? 'social.apply' : 'social.join', id: target.id };
}

/** Every so many days an alliance thinks its agreement over. */
const TERM = 5;

const agreements = (world: World, alliance: number): Readonly<Alliance>[] =>
  list(world, 'alliances').filter(({ id }) => id !== alliance && PEACEFUL.includes(relation(world, alliance, id)));

/** Alliances of other people whose lands touch an alliance's own. */
const neighboursOf = (world: World, alliance: number): number[] =>
  remember(world, `neighbours/${alliance}`, ['lands'], () => {
    const beside = landsOf(world, alliance).flatMap(({ id }) => neighbours(id));
    return [...new Set(beside.map((id) => read(world, 'lands', id).owner))].filter(
      (owner) => owner && owner !== alliance,
    );
  });

/**
 * A leader has one agreement at a time, for some days: between two enemies with the stronger one, else with somebody far
 * away. Who has only one neighbour fights it, or the map would stand still.
 */
function treat({ realm, world, me, time }: Turn): ActionRecord | null {
  if (me.rank !== 5) return null;
  const isOver = (dayAt(realm, time) + me.alliance) % TERM === 0;
  const offered = list(world, 'alliances').find(({ id }) =>
    PEACEFUL.includes(declared(world, me.alliance, id) as Relation),
  );
  if (offered) return isOver ? { action: 'social.treaty', id: offered.id, kind: 'rival' } : null;
  const enemies = neighboursOf(world, me.alliance);
  const free = list(world, 'alliances').filter(({ id }) => id !== me.alliance && !agreements(world, id).length);
  const [strongest] = free
    .filter(({ id }) => enemies.includes(id) === enemies.length > 1)
    .toSorted((a, b) => landsOf(world, b.id).length - landsOf(world, a.id).length);
  if (isOver || !strongest) return null;
  const kind = pick(world, enemies.length > 1 ? (['pact', 'truce'] as const) : (['trade', 'allied'] as const));
  return { action: 'social.treaty', id: strongest.id, kind };
}

export const habits: readonly Habit[] = [
  {
    weight: {
      collaborative: 4,
      regular: 4,
      casual: 6,
      intensive: 4,
      conqueror: 4,
      explorer: 4,
      industrial: 4,
      scientist: 4,
    },
    choose: treat,
  },
  {
    weight: { collaborative: 4, industrial: 3, regular: 2, scientist: 2, intensive: 2, casual: 1, conqueror: 1 },
    choose: give,
  },
  {
    weight: { collaborative: 4, industrial: 4, regular: 2, scientist: 3, intensive: 2, casual: 2, explorer: 1 },
    choose: work,
  },
  { weight: { collaborative: 4, regular: 2, intensive: 1, casual: 1, scientist: 1 }, choose: help },
  { weight: { casual: 2, regular: 1, explorer: 1, scientist: 1 }, choose: ask },
  { weight: { collaborative: 2, regular: 1, conqueror: 1, intensive: 1 }, choose: takePart },
  {
    weight: { industrial: 3, scientist: 3, collaborative: 2, regular: 2, intensive: 2, conqueror: 2, casual: 1 },
    choose: manage,
  },
  {
    weight: { collaborative: 3, regular: 2, intensive: 2, conqueror: 2, industrial: 2, scientist: 2, casual: 2 },
    choose: promote,
  },
  {
    weight: { regular: 1, casual: 1, explorer: 2, collaborative: 2, conqueror: 1, intensive: 1, industrial: 1 },
    choose: comeOrGo,
  },
];

// What cannot wait for somebody's next turn --------------------------------------------------------------------------

/** A refusal is their own affair. */
function quietly({ realm }: Scene, deed: () => void): void {
  try {
    attempt(realm, deed);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
}

const isSimulated = (commander: Readonly<Commander> | undefined): boolean => !!commander?.behaviour;

/** The leader of a closed alliance has read an application. */
function readApplication(scene: Scene, { target }: Readonly<Moment>): void {
  const { world } = scene;
  const request = world.admissions[target];
  if (request?.kind !== 'apply' || !isSimulated(leader(world, request.alliance))) return;
  quietly(scene, () => admit(scene, request.player, request.alliance));
}

function readInvitation(scene: Scene, { target }: Readonly<Moment>): void {
  const { world, time } = scene;
  const request = world.admissions[target];
  if (request?.kind !== 'invite') return;
  const me = read(world, 'commanders', request.player);
  if (me.behaviour === 'inactive') return;
  if (roll(world) < 0.8) quietly(scene, () => admit(scene, me.id, request.alliance));
  else Object.assign(edit(world, 'admissions', target), { kind: 'declined', at: time });
}

/** How a simulated leader takes another alliance's position. */
function readProposal(scene: Scene, { target }: Readonly<Moment>): void {
  const { world } = scene;
  const [mine, theirs] = [Math.floor(target / PAIR), target % PAIR];
  const me = leader(world, mine);
  if (!me || !world.alliances[theirs] || !isSimulated(me)) return;
  const offer = declared(world, theirs, mine);
  if (!offer || offer === declared(world, mine, theirs)) return;
  const held = agreements(world, mine).filter(({ id }) => id !== theirs);
  const agrees = PEACEFUL.includes(offer) ? held.length < MOST_AGREEMENTS && roll(world) < 0.8 : roll(world) < 0.9;
  if (agrees) declare({ ...scene, me }, theirs, offer);
}

/** A friend with gold answers a person's call. */
function answerPlea(scene: Scene, { target }: Readonly<Moment>): void {
  const { world } = scene;
  const plea = world.pleas[target];
  if (!plea) return;
  const friends = members(world, plea.alliance).filter(
    ({ id, behaviour }) => behaviour && behaviour !== 'inactive' && read(world, 'purses', id).gold >= HELP_PRICE,
  );
  if (!friends.length) return;
  const me = pick(world, friends);
  quietly(scene, () => teamwork['social.help']!.apply({ ...scene, me }, { id: target }));
}

export const moments = {
  applied: readApplication,
  invited: readInvitation,
  proposed: readProposal,
  plea: answerPlea,
};

import type { ActionName, ActionRecord, Actions, HeldKeys, Operations, Profile, StateSnapshot } from '../snapshot.ts';
import type { RowCheck } from './checks.ts';
import type { CityWish, Lent } from './city/city.ts';
import type { Reader } from './fields.ts';
import type { Finished } from './finished.ts';
import type { Moment, MomentKind } from './moments.ts';
import type { Commander } from './people/commanders.ts';
import type { Behaviour } from './people/simulated.ts';
import type { CommonTables, Realm, World, WorldTables } from './record.ts';

/**
 * A subject of the strategic world is a file that exports some of these, under these names. Its line in `subjects.ts`
 * plugs it in, its line in `record.ts` adds its tables' types.
 */
export interface Subject {
  /** How its stored rows are checked when the realm is loaded. */
  tables?: { [T in keyof WorldTables]?: RowCheck<WorldTables[T]> };
  commonTables?: { [T in keyof CommonTables]?: RowCheck<CommonTables[T]> };
  /** What commanders can order of it. */
  orders?: Orders;
  /** What accounts and administrators can order, who may have no commander. */
  deskOrders?: DeskOrders;
  /** What is read apart from the snapshot, such as the tables of ranks. */
  questions?: Partial<Record<QuestionName, Question>>;
  /** What happens when a moment comes up that it has scheduled, by the moment's kind. */
  moments?: { [K in MomentKind]?: (scene: Scene, moment: Readonly<Moment>) => void };
  /** A new world begins. Simulated commanders join afterwards. */
  fresh?(scene: Scene): void;
  /** A commander has just joined the world. */
  arrive?(scene: Scene, commander: Readonly<Commander>): void;
  /** The game began anew for all: takes over what lasts from the old one. */
  outlive?(setting: Setting, old: Realm): void;
  /** After loading: lets go of what points to rows that were set aside. */
  mend?(scene: Scene): void;
  /** Every whole hour, after the moments up to it; `time` is that hour. */
  hour?(scene: Scene): void;
  /** Every whole hour, once all worlds had their hour of this subject. */
  hourTogether?(setting: Setting): void;
  /** What simulated commanders do in it. */
  habits?: readonly Habit[];
  /** Its part of the answer. */
  view?: View;
}

/** What rules may use beside the record. They read no clock and no chance of their own. */
export interface Setting {
  realm: Realm;
  /** The game's clock, Unix milliseconds. */
  time: number;
  /** 64 hexadecimal digits that nobody can guess: for tokens, seeds of runs and draws. */
  secret: () => string;
  /** Whether an account has this name. */
  nameTaken: (name: string) => boolean;
  /** All subjects: who begins a world or admits a commander lets each add its own. */
  subjects: readonly Subject[];
}

export interface Scene extends Setting {
  world: World;
}

/** A commander's turn to do something: a player's order or a simulated commander's. */
export interface Turn extends Scene {
  /** Gold and merit stand in `world.purses[me.id]`. */
  me: Readonly<Commander>;
}

/** Who asks, as the host knows from the session. */
export interface Actor {
  account: number;
  name: string;
  admin: boolean;
  profile: Profile;
}

/** An order of an account or an administrator, who may have no commander. */
export interface Desk extends Setting {
  actor: Actor;
  /** The clock runs by itself: no advance, no jump. */
  natural: boolean;
}

type Fields<A extends ActionName> = { [K in keyof Actions[A]]-?: Reader<Actions[A][K]> };

/** An order of a commander: `ask`, if there is one, runs first and once more before `apply`. */
export interface Order<A extends ActionName = ActionName> {
  fields: Fields<A>;
  /** Writes words that others will read: closed to whom the moderation has suspended. */
  speaks?: (turn: Turn, fields: Actions[A]) => boolean;
  /** Refuses what it can, changes nothing, and says what the order wants of the commander's city. */
  ask?: (turn: Turn, fields: Actions[A]) => CityWish | null;
  /** Refuses or changes. `lent` are the soldiers that `ask` wished for. */
  apply: (turn: Turn, fields: Actions[A], lent?: Lent) => Outcome | void;
}

export interface DeskOrder<A extends ActionName = ActionName> {
  /** Administrators only. */
  admin: boolean;
  /** The host makes and checks a backup first. */
  backup?: true;
  /** Taken also while the worlds are behind; touches nothing that they simulate. */
  anytime?: true;
  fields: Fields<A>;
  apply: (desk: Desk, fields: Actions[A]) => Outcome | void;
}

export type Orders = { [A in ActionName]?: Order<A> };
export type DeskOrders = { [A in ActionName]?: DeskOrder<A> };

export type QuestionName = 'accounts' | 'config' | 'ranks';

/** Changes nothing. `query` is what the address or the host says: texts that nobody has checked. */
interface Question {
  admin: boolean;
  answer: (desk: Desk, query: Readonly<Record<string, unknown>>) => object;
}

interface Outcome {
  /** The host begins the game anew once the changes are stored. */
  restart?: true;
}

/** One thing that simulated commanders do now and then, as an order like any player's. */
export interface Habit {
  /** How often, against the other habits; behaviours left out never do it. */
  weight: Partial<Record<Behaviour, number>>;
  /** What to order now, or null when there is nothing to do. A refusal is no harm. Draw with `roll`. */
  choose: (turn: Turn) => ActionRecord | null;
}

/** Whoever looks, and the parts that the page already holds. */
export interface Look extends Turn {
  actor: Actor;
  held: HeldKeys;
}

type Section = 'war' | 'world' | 'social' | 'economy' | 'brief';
type Part<S> = { [K in keyof S]?: S[K] | Finished<S[K]> };

/**
 * Each subject gives the fields that it owns; together they make the section. A field shown alike to many is
 * `finished`. Write out field by field what another player may know.
 */
export type View = {
  [S in Section]?: (look: Look) => Part<NonNullable<StateSnapshot[S]>>;
} & {
  /** Fields beside the sections. */
  top?: (look: Look) => Part<StateSnapshot>;
  /** Fields that do not need a commander. `ops` and `reports` reach administrators only. */
  desk?: (desk: Desk) => Part<Omit<StateSnapshot, 'ops'>> & { ops?: Partial<Operations> };
};

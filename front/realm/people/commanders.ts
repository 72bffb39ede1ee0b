import { grouped } from '../../../shared/typography.ts';
import type { CityTuple, MeritRow } from '../../snapshot.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { isDry } from '../../ground/dry-places.ts';
import { city, PLACES } from '../../ground/geometry.ts';
import { guisesOf, shapeOf } from '../../sign-in/rules.ts';
import { among, between, type Checks, flag, listOf, recordOf, shape, since, text, whole } from '../checks.ts';
import { WEEK } from '../clock.ts';
import { whole as wholeField } from '../fields.ts';
import { type Finished, finished } from '../finished.ts';
import { wardensOf } from '../map/lands.ts';
import {
  about,
  edit,
  insert,
  keep,
  list,
  read,
  type Realm,
  remember,
  remove,
  type Row,
  type World,
  worlds,
} from '../record.ts';
import { must } from '../refusal.ts';
import type { DeskOrders, Scene, Setting, View } from '../subject.ts';
import { BEHAVIOURS, type Behaviour } from './simulated.ts';

/** Somebody who plays in a world. What changes all the time stands in the purse, so that lists of people keep. */
export interface Commander extends Row {
  /** 0 for simulated commanders. */
  account: number;
  name: string;
  /** 0 without one; rank 1 to 5, 5 leads. */
  alliance: number;
  rank: number;
  /** Place on the map, 0 to 1999, never shared. */
  slot: number;
  /** Headquarters level, 0 until the city is founded. */
  hq: number;
  /** Empty for players. */
  behaviour: Behaviour | '';
  joined: number;
}

/** Under the commander's number. */
interface Purse extends Row {
  gold: number;
  merit: number;
  /** Soldiers of a simulated commander who are out in the world. */
  away: number;
  seen: number;
}

/** Somebody whom an account does not want to hear, whatever world they meet in. */
interface Blocked {
  /** In this list. */
  id: number;
  name: string;
  /** 0 for a simulated commander, whom only the other two numbers name. */
  account: number;
  world: number;
  player: number;
}

/** Where an account plays, under the account's number. */
export interface Seat extends Row {
  /** The world that it looks at. */
  world: number;
  /** Its commander by world. */
  commanders: Record<string, number>;
  /** An administrator's own waits last two seconds. */
  fast: boolean;
  blocked: Blocked[];
}

export interface Tables {
  commanders: Commander;
  purses: Purse;
}

export interface CommonTables {
  seats: Seat;
}

export const tables: Checks<Tables> = {
  commanders: {
    account: whole,
    name: text,
    alliance: whole,
    rank: between(0, 5),
    slot: between(0, 1999),
    hq: whole,
    behaviour: among('', ...BEHAVIOURS),
    joined: whole,
  },
  purses: { gold: whole, merit: whole, away: whole, seen: whole },
};

export const commonTables: Checks<CommonTables> = {
  seats: {
    world: whole,
    commanders: recordOf(whole),
    fast: flag,
    blocked: since(listOf(shape<Blocked>({ id: whole, name: text, account: whole, world: whole, player: whole })), []),
  },
};

/** Commanders that a world has room for. */
export const CAPACITY = PLACES;
/** Everybody brings it along. It is for the city: given away on the first day, it would pay for accounts made for that. */
export const FIRST_GOLD = 100;

/** Two names are the same when their folds are. */
export const fold = (name: string): string => name.normalize('NFKC').trim().toLocaleLowerCase('fr');

const byName = (world: World): Map<string, Readonly<Commander>> =>
  remember(
    world,
    'commanders by name',
    ['commanders'],
    () => new Map(list(world, 'commanders').map((row) => [fold(row.name), row])),
  );

/** A commander by number or by name. */
export const find = (world: World, target: string): Readonly<Commander> | undefined =>
  /^\d{1,15}$/.test(target) ? world.commanders[Number(target)] : byName(world).get(fold(target));

/** A person without a visit for so long no longer counts where a world asks how many play. */
const ABSENT = WEEK;

/** Whoever plays: simulated commanders who have not left, and people who came by within a week. */
export const plays = (world: World, { id, account, behaviour }: Readonly<Commander>, time: number): boolean =>
  account ? read(world, 'purses', id).seen > time - ABSENT : behaviour !== 'inactive';

/** The game's own signature in the chat. */
export const GAME = 'Tarrowen';

/** The shape of a name at a glance: an i may be an l, too. */
const glance = (name: string): string => shapeOf(name).replaceAll('i', 'l');

/** Whom a child would tell a password, also with an article. Beside other words these are anybody's. */
const OFFICES =
  'Admin Administrateur Administratrice Administration Modérateur Modératrice Modération Support Système'.split(' ');
const OFFICE = new RegExp(`^(?:l[ae]?s?)?(?:${OFFICES.map(glance).join('|')})s?$`);

/** Whether a new name, of a person or an alliance, passes for the game's own: bears its name, or is only an office. */
export const speaksForGame = (name: string): boolean =>
  glance(name).includes(glance(GAME)) || OFFICE.test(glance(name.normalize('NFKD').replace(/^\P{L}+|\P{L}+$/gu, '')));

const shapes = (world: World): Set<string> =>
  remember(
    world,
    'shapes of names',
    ['commanders'],
    () => new Set(list(world, 'commanders').map(({ name }) => shapeOf(name))),
  );

/** Whether a new name is the game's, or somebody of any world has one that looks like it, simulated commanders included. */
export function nameTaken(realm: Realm, name: string): boolean {
  const guises = guisesOf(name);
  return speaksForGame(name) || worlds(realm).some((world) => guises.some((shape) => shapes(world).has(shape)));
}

/** The commander that an account has in a world. */
export const commanderIn = (world: World, seat: Readonly<Seat> | undefined): Readonly<Commander> | undefined =>
  world.commanders[seat?.commanders[world.id] ?? 0];

/** The account behind a commander, 0 for simulated ones. */
export const accountOf = (realm: Realm, { world, player }: { world: number; player: number }): number =>
  realm.worlds[world]?.commanders[player]?.account ?? 0;

/** The commander that an account plays now. */
export function seated(realm: Realm, account: number): { world: World; me: Readonly<Commander> } | undefined {
  const seat = realm.common.seats[account];
  const world = seat && realm.worlds[seat.world];
  const me = world && commanderIn(world, seat);
  return me && { world, me };
}

/** Pays into a commander's purse. */
export function pay(world: World, commander: number, gold: number, merit = 0): void {
  if (!gold && !merit) return;
  const row = edit(world, 'purses', commander);
  row.gold += gold;
  row.merit += merit;
}

/** Takes gold out of a commander's purse, or refuses. */
export function charge(world: World, commander: number, gold: number): void {
  const missing = gold - read(world, 'purses', commander).gold;
  must(missing <= 0, `Il te manque ${grouped(missing)} or.`);
  edit(world, 'purses', commander).gold -= gold;
}

const sectorOf = (slot: number): number => city([0, '', 0, slot, 0]).sector;

/** Whether other lands lie on all sides of a place's land. */
const isInland = (slot: number): boolean => neighbours(sectorOf(slot)).length === 4;

/**
 * A place that nobody has, or -1: on land as long as there is some, in strongholds last, then in the sea. `inland` ones go
 * first to people, who would otherwise see half a map of nothing. The first are given in their order, so the search begins
 * behind them.
 */
export function freeSlot(world: World, inland = false): number {
  const taken = new Set(list(world, 'commanders').map(({ slot }) => slot));
  const free = Array.from({ length: CAPACITY }, (_, n) => (taken.size + n) % CAPACITY).filter(
    (slot) => !taken.has(slot),
  );
  // Whoever lives among a stronghold's soldiers can't begin at home.
  const isPeaceful = (slot: number): boolean => isDry(slot) && !wardensOf(world, sectorOf(slot));
  const best = inland ? free.find((slot) => isPeaceful(slot) && isInland(slot)) : undefined;
  return best ?? free.find(isPeaceful) ?? free.find(isDry) ?? free[0] ?? -1;
}

/** How many can still join the world. */
export const freePlaces = (world: World): number => CAPACITY - list(world, 'commanders').length;

type Newcomer = Pick<Commander, 'account' | 'name' | 'behaviour' | 'hq'>;

/** Gives somebody a place in the world; every subject hears of it. */
export function admit(scene: Scene, newcomer: Newcomer): Commander {
  const { world, time, subjects } = scene;
  const slot = freeSlot(world, newcomer.account > 0);
  must(slot >= 0, 'Ce monde est complet.');
  const row = insert(world, 'commanders', { ...newcomer, alliance: 0, rank: 0, slot, joined: time });
  insert(world, 'purses', { id: row.id, gold: FIRST_GOLD, merit: 0, away: 0, seen: time });
  for (const subject of subjects) subject.arrive?.(scene, row);
  return row;
}

/** What an account keeps beside its commanders, made when it is first needed. */
export const editSeat = (realm: Realm, account: number): Seat =>
  realm.common.seats[account]
    ? edit(realm.common, 'seats', account)
    : insert(realm.common, 'seats', { id: account, world: 0, commanders: {}, fast: false, blocked: [] });

export const deskOrders: DeskOrders = {
  join: {
    admin: false,
    fields: { world: wholeField(1) },
    apply(desk, fields) {
      const { realm, actor } = desk;
      const world = worlds(realm).find(({ id }) => id === fields.world);
      must(world, 'Ce monde n’existe pas.');
      const seat = editSeat(realm, actor.account);
      if (!commanderIn(world, seat)) {
        const { account, name } = actor;
        seat.commanders[world.id] = admit({ ...desk, world }, { account, name, behaviour: '', hq: 0 }).id;
      }
      seat.world = world.id;
    },
  },
};

/**
 * Everybody keeps their places in the worlds, with a new city, and the people whom they have blocked, and an administrator
 * the fast mode.
 */
export function outlive(setting: Setting, old: Realm): void {
  const { realm } = setting;
  for (const held of list(old.common, 'seats')) {
    const { id, fast, world } = held;
    const seat = editSeat(realm, id);
    Object.assign(seat, { fast, world, blocked: held.blocked.filter(({ account }) => account) });
    for (const place of worlds(realm)) {
      const before = old.worlds[place.id];
      const former = before && commanderIn(before, held);
      if (!former) continue;
      const { account, name } = former;
      seat.commanders[place.id] = admit({ ...setting, world: place }, { account, name, behaviour: '', hq: 0 }).id;
    }
  }
}

/**
 * A purse that was set aside begins anew; one without its commander goes. Whoever has settled on the place of somebody who
 * was away moves on.
 */
export function mend({ world, time }: Scene): void {
  const taken = new Set<number>();
  for (const { id, slot } of list(world, 'commanders')) {
    if (taken.has(slot)) edit(world, 'commanders', id).slot = freeSlot(world);
    taken.add(read(world, 'commanders', id).slot);
  }
  for (const { id } of list(world, 'commanders')) {
    if (!world.purses[id]) insert(world, 'purses', { id, gold: FIRST_GOLD, merit: 0, away: 0, seen: time });
  }
  for (const { id } of list(world, 'purses')) if (!world.commanders[id]) remove(world, 'purses', id);
}

/** Rows of a merit table, and how long one is kept. */
const RANKED = 20;
const RANKING_LIFE = 15_000;

const merits = (world: World): MeritRow[] =>
  list(world, 'purses').map(({ id, merit }) => ({
    name: read(world, 'commanders', id).name,
    merit,
    world: about(world).name,
  }));

const best = (rows: MeritRow[]): Finished<MeritRow[]> =>
  finished(rows.sort((a, b) => b.merit - a.merit).slice(0, RANKED));

/** Everybody's city on the map. */
const cities = (world: World): Finished<CityTuple[]> =>
  remember(world, 'cities', ['commanders'], () =>
    finished(
      list(world, 'commanders').map(({ id, name, alliance, slot, hq }): CityTuple => [id, name, alliance, slot, hq]),
    ),
  );

function home({ id, name, alliance, slot, hq }: Readonly<Commander>): { sector: number; x: number; y: number } {
  const { sector, x, y } = city([id, name, alliance, slot, hq]);
  return { sector, x, y };
}

export const view: View = {
  top: ({ realm, world, me, time }) => ({
    player: {
      id: me.id,
      world: world.id,
      name: me.name,
      gold: read(world, 'purses', me.id).gold,
      merit: read(world, 'purses', me.id).merit,
    },
    ranking: keep(world, 'ranking', time, RANKING_LIFE, () => best(merits(world))),
    globalRanking: keep(realm.common, 'ranking', time, RANKING_LIFE, () => best(worlds(realm).flatMap(merits))),
  }),
  world: ({ world, me }) => ({ home: home(me), cities: cities(world) }),
};

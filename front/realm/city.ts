import type { CityStocks, HuntCaptain, ItemTarget, SquadChoice, WorldSquad } from '../snapshot.ts';
import type { Skyline } from '../../classic/frontier/progression/plaza/rules.ts';
import { listOf, number, optional, recordOf, shape, type Test, text, whole, type Checks } from './checks.ts';
import type { Commander } from './commanders.ts';
import { freeOfSimulated, noteOfSimulated } from './simulated-town.ts';
import { edit, insert, type Row, type World } from './record.ts';
import type { View } from './subject.ts';

/** Soldiers that a city lent to the world. Each loan goes home once, as it left. */
export interface Lent {
  count: number;
  power: number;
  /** Specialists among them, by regiment. */
  roster: Record<string, number>;
  /** The formation that leads them, as the map shows it. */
  team?: Team;
}

export type Team = Pick<WorldSquad, 'army' | 'name' | 'heroes' | 'ids'>;

/** What an order can want of its commander's city. All of it happens, or nothing. */
export interface CityWish {
  /** Lends soldiers; `back` goes home in the same breath, for an order that replaces another. */
  soldiers?: { count: number; squad?: SquadChoice; back?: Lent };
  /** Uses an item: a ration, or something aimed at one of the note's targets. */
  item?: { id: string; target?: string };
}

/** What the city did, and how it looks now. */
export interface CityAnswer {
  lent?: Lent;
  note: CityNote;
}

/** What the strategic side knows of a city between two copies of it, so that nobody has to wake it. */
export interface CityNote {
  /** Free soldiers. */
  free: number;
  /** Entry n − 1 is what n soldiers without heroes are worth; a few hundred entries at most. */
  worth: number[];
  squads: WorldSquad[];
  captains: HuntCaptain[];
  stocks: Omit<CityStocks, 'at'>;
  /** All levels by building, the headquarters' among them; 0 until it is founded. */
  buildings: Record<string, number>;
  /** As guests see the town; absent until it is founded. */
  looks?: Skyline;
}

/** A city's last note, under its commander's number. */
export interface CityRow extends Row {
  at: number;
  note: CityNote;
}

/** What goes home. The city takes parcels in the order of their numbers, each once; then the host deletes them. */
export interface Parcel extends Row {
  commander: number;
  soldiers?: Lent;
  goods?: Goods;
  /** Something that the city's daily tasks count. */
  journal?: Deed;
}

export type Goods = Partial<Record<'food' | 'metal' | 'cores' | 'tickets', number>>;
export type Deed = 'exploredWorld' | 'harvestedWorld' | 'wonWorld' | 'helpedWorld' | 'joinedWorld';

export interface Tables {
  cities: CityRow;
  parcels: Parcel;
}

const anything = (value: unknown): value is never => typeof value === 'object' && value !== null;
const target: Test<ItemTarget> = shape<ItemTarget>({ key: text, name: text, seconds: optional(number) });

export const isLent: Test<Lent> = shape<Lent>({
  count: whole,
  power: number,
  roster: recordOf(whole),
  team: optional(anything as Test<Team>),
});

const isNote: Test<CityNote> = shape<CityNote>({
  free: whole,
  worth: listOf(number),
  squads: listOf(anything as Test<WorldSquad>),
  captains: listOf(anything as Test<HuntCaptain>),
  stocks: shape<CityNote['stocks']>({
    food: number,
    metal: number,
    cores: number,
    tickets: number,
    itemTargets: shape<CityStocks['itemTargets']>({
      build: listOf(target),
      study: listOf(target),
      module: listOf(target),
    }),
    jobs: listOf(shape<CityStocks['jobs'][number]>({ name: text, seconds: number })),
    wounded: number,
    healing: number,
    last: text,
  }),
  buildings: recordOf(number),
  looks: optional(anything as Test<Skyline>),
});

export const tables: Checks<Tables> = {
  cities: { at: whole, note: isNote },
  parcels: {
    commander: whole,
    soldiers: optional(isLent),
    goods: optional(recordOf(number) as Test<Goods>),
    journal: optional(text as Test<Deed>),
  },
};

/** The city as far as the strategic side knows it; simulated commanders' towns are made up from their number. */
export function noteOf(world: World, commander: Readonly<Commander>): CityNote | undefined {
  return commander.account ? world.cities[commander.id]?.note : noteOfSimulated(world, commander);
}

export const freeSoldiers = (world: World, commander: Readonly<Commander>): number =>
  commander.account ? (world.cities[commander.id]?.note.free ?? 0) : freeOfSimulated(world, commander);

/** Keeps a city's newest note. */
export function takeNote(world: World, commander: number, note: CityNote, time: number): void {
  if (world.cities[commander]) Object.assign(edit(world, 'cities', commander), { at: time, note });
  else insert(world, 'cities', { id: commander, at: time, note });
  const hq = note.buildings.hq ?? 0;
  if (world.commanders[commander].hq !== hq) edit(world, 'commanders', commander).hq = hq;
}

/** Sends soldiers, goods or a deed to the commander's city. Never fails; the city need not be awake. */
export function sendHome(world: World, commander: number, parcel: Omit<Parcel, 'id' | 'commander'>): void {
  const row = world.commanders[commander];
  // A simulated commander's soldiers are a number, and nobody counts the goods.
  if (row && !row.account) {
    if (parcel.soldiers) edit(world, 'purses', commander).away -= parcel.soldiers.count;
    return;
  }
  insert(world, 'parcels', { commander, ...parcel });
}

export const view: View = {
  world: ({ world, me }) => {
    const row = world.cities[me.id];
    return {
      available: row?.note.free ?? 0,
      squads: row?.note.squads ?? [],
      captains: row?.note.captains ?? [],
      city: row && { ...row.note.stocks, at: row.at },
    };
  },
};

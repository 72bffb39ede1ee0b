import type { Skyline } from '../../../classic/frontier/progression/plaza/rules.ts';
import type { CityStocks, HuntCaptain, ItemTarget, SquadChoice, WorldSquad } from '../../snapshot.ts';
import { listOf, number, optional, recordOf, shape, since, type Test, text, whole, type Checks } from '../checks.ts';
import type { Baseline } from '../overview/brief.ts';
import { type Commander, pay } from '../people/commanders.ts';
import { edit, insert, listBy, read, type Row, type World } from '../record.ts';
import type { View } from '../subject.ts';
import { freeOfSimulated, noteOfSimulated } from './simulated-town.ts';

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
  /** What it makes in an hour, food and metal on average. */
  hourly: number;
  /** All levels by building, the headquarters' among them; 0 until it is founded. */
  buildings: Record<string, number>;
  /** As guests see the town; absent until it is founded. */
  looks?: Skyline;
}

/** A city's last note, under its commander's number. */
interface CityRow extends Row {
  at: number;
  note: CityNote;
  /** The highest level that its headquarters ever had. */
  record?: number;
  /** The note counts what came home up to this parcel, which may wait longer for a checked copy. */
  parcel?: number;
}

/** What goes home. The city takes parcels in the order of their numbers, each once; then the host deletes them. */
export interface Parcel extends Row {
  commander: number;
  soldiers?: Lent;
  goods?: Goods;
  /** Something that the city counts, and how often it happened; once if that is left out. */
  journal?: Deed;
  times?: number;
}

export type Goods = Partial<Record<'food' | 'metal' | 'cores' | 'tickets', number>>;
export type Deed =
  | 'exploredWorld'
  | 'harvestedWorld'
  | 'wonWorld'
  | 'helpedWorld'
  | 'joinedWorld'
  /** A hunt won or a ruin searched. */
  | 'solvedWorld'
  /** A siege won with others. */
  | 'alliedWorld'
  /** Points scored in the day's raid, and its end. */
  | 'struckWorld'
  | 'felledWorld'
  /** A site of the outbreak treated. */
  | 'treatedWorld';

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
  hourly: since(whole, 0),
  buildings: recordOf(number),
  looks: optional(anything as Test<Skyline>),
});

export const tables: Checks<Tables> = {
  cities: { at: whole, note: isNote, record: optional(whole), parcel: optional(whole) },
  parcels: {
    commander: whole,
    soldiers: optional(isLent),
    goods: optional(recordOf(number) as Test<Goods>),
    journal: optional(text as Test<Deed>),
    times: optional(whole),
  },
};

/** The city as far as the strategic side knows it; simulated commanders' towns are made up from their number. */
export function noteOf(world: World, commander: Readonly<Commander>): CityNote | undefined {
  return commander.account ? world.cities[commander.id]?.note : noteOfSimulated(world, commander);
}

/** A new city's garrison, until it has told of itself for the first time. */
const FOUNDERS = 28;

/** Soldiers who came home while the city slept count at once. */
export const freeSoldiers = (world: World, commander: Readonly<Commander>): number =>
  commander.account
    ? waiting(world, commander.id).reduce(
        (sum, { soldiers }) => sum + (soldiers?.count ?? 0),
        world.cities[commander.id]?.note.free ?? FOUNDERS,
      )
    : freeOfSimulated(world, commander);

/** What the city's note does not count yet. */
function waiting(world: World, commander: number): readonly Readonly<Parcel>[] {
  const counted = world.cities[commander]?.parcel ?? 0;
  return listBy(world, 'parcels', 'commander', commander).filter(({ id }) => id > counted);
}

/** What so many free soldiers are worth, by their number; those who came home since the note as much as the others. */
export function worthOf(world: World, commander: Readonly<Commander>, most: number): readonly number[] {
  const known = noteOf(world, commander)?.worth ?? [];
  const each = known.length ? known.at(-1)! / known.length : 1;
  const free = Math.min(most, freeSoldiers(world, commander));
  return Array.from({ length: free }, (_, n) => known[n] ?? Math.round(each * (n + 1)));
}

/** Merit for each level that the headquarters reaches for the first time. */
export const HQ_MERIT = 5;

/** Keeps a city's newest note, which counts all parcels up to this one. */
export function takeNote(
  world: World,
  commander: number,
  note: CityNote,
  time: number,
  parcel = world.cities[commander]?.parcel ?? 0,
): void {
  const hq = note.buildings.hq ?? 0;
  const known = world.cities[commander];
  const record = Math.max(hq, known?.record ?? known?.note.buildings.hq ?? 0);
  if (known) {
    const risen = record - (known.record ?? known.note.buildings.hq ?? 0);
    Object.assign(edit(world, 'cities', commander), { at: time, note, record, parcel });
    pay(world, commander, 0, risen * HQ_MERIT);
  } else insert(world, 'cities', { id: commander, at: time, note, record, parcel });
  if (read(world, 'commanders', commander).hq !== hq) edit(world, 'commanders', commander).hq = hq;
  // Whoever had no city yet is compared with its first state.
  const before = world.baselines[commander];
  if (hq && before && !before.buildings.hq)
    Object.assign(edit(world, 'baselines', commander), holdings(world, commander));
}

/** What a founded city has, or nothing. */
export function holdings(world: World, commander: number): Pick<Baseline, 'city' | 'buildings'> {
  const buildings = world.cities[commander]?.note.buildings;
  if (!buildings?.hq) return { buildings: {} };
  const { food, metal, cores } = stocksOf(world, commander)!;
  return { city: { food, metal, cores }, buildings: { ...buildings } };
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

/** What a city has in stock, with all that has come home since it told of itself. */
function stocksOf(world: World, commander: number): CityNote['stocks'] | undefined {
  const note = world.cities[commander]?.note;
  if (!note) return undefined;
  const sum = { ...note.stocks };
  for (const { goods = {} } of waiting(world, commander)) {
    for (const kind of ['food', 'metal', 'cores', 'tickets'] as const) sum[kind] += goods[kind] ?? 0;
  }
  return sum;
}

const MINUTE = 60;

/** Works go on while the city sleeps: those that have ended since it told of them can't be aimed at any more. */
function present<S extends Pick<CityStocks, 'itemTargets'>>(stocks: S, passed: number): S {
  // By the minute, so that an unchanged city makes an unchanged answer.
  const gone = Math.floor(passed / 1000 / MINUTE) * MINUTE;
  if (gone <= 0) return stocks;
  const left = (targets: ItemTarget[]) =>
    targets.flatMap(({ seconds = 0, ...target }) => (seconds > gone ? [{ ...target, seconds: seconds - gone }] : []));
  const { build, study, module } = stocks.itemTargets;
  return { ...stocks, itemTargets: { build: left(build), study: left(study), module } };
}

export const view: View = {
  world: ({ world, me, time }) => {
    const row = world.cities[me.id];
    return {
      available: freeSoldiers(world, me),
      squads: row?.note.squads ?? [],
      captains: row?.note.captains ?? [],
      city: row && { ...present(stocksOf(world, me.id)!, time - row.at), at: row.at },
    };
  },
};

import { type BuildingId, BUILDINGS } from '../../../classic/frontier/ground/vocabulary.ts';
import type { BriefState } from '../../snapshot.ts';
import { type Checks, number, optional, recordOf, shape, text, whole } from '../checks.ts';
import { holdings } from '../city/city.ts';
import { HOUR, weekStart } from '../clock.ts';
import { whole as wholeField } from '../fields.ts';
import { landsOf } from '../map/territories.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, list, read, remove, type Row, type World } from '../record.ts';
import type { Orders, Scene, View } from '../subject.ts';
import { infectionOf } from '../war/outbreak.ts';

/** How things stood when a player last read the briefing, under the commander's number. */
export interface Baseline extends Row {
  /** Grows with every reading. */
  revision: number;
  at: number;
  gold: number;
  merit: number;
  /** Start of the war week. */
  week: number;
  infection: number;
  /** Absent until the city is founded, like its buildings: founding it is no news. */
  city?: { food: number; metal: number; cores: number };
  alliance: string;
  land: number;
  /** Levels of the city's buildings. */
  buildings: Record<string, number>;
  /** The player's part of the lands' income since then, by kind. */
  income: Record<string, number>;
  /** Wars paid by then, and their gold. */
  wars: number;
  spoils: number;
}

export interface Tables {
  baselines: Baseline;
}

export const tables: Checks<Tables> = {
  baselines: {
    revision: whole,
    at: whole,
    gold: whole,
    merit: whole,
    week: whole,
    infection: number,
    city: optional(shape<NonNullable<Baseline['city']>>({ food: number, metal: number, cores: number })),
    alliance: text,
    land: whole,
    buildings: recordOf(number),
    income: recordOf(whole),
    wars: whole,
    spoils: whole,
  },
};

/** Whoever was here so lately needs no welcome; a newcomer may still be at their first visit. */
const SHORT_WAY = HOUR;
const FIRST_VISIT = 6 * HOUR;

function measure({ realm, world, time }: Scene, me: Readonly<Commander>, revision: number): Baseline {
  const { gold, merit } = read(world, 'purses', me.id);
  const fighter = world.fighters[me.id];
  return {
    id: me.id,
    revision,
    at: time,
    gold,
    merit,
    week: weekStart(realm, time),
    infection: infectionOf(world),
    ...holdings(world, me.id),
    alliance: world.alliances[me.alliance]?.name ?? '',
    land: me.alliance ? landsOf(world, me.alliance).length : 0,
    income: {},
    wars: fighter?.wars ?? 0,
    spoils: fighter?.gold ?? 0,
  };
}

export function arrive(scene: Scene, commander: Readonly<Commander>): void {
  if (commander.account) insert(scene.world, 'baselines', measure(scene, commander, 1));
}

/** Books a player's part of an hour's income. */
export function noteIncome(world: World, player: number, kind: string, amount: number): void {
  if (!world.baselines[player] || amount <= 0) return;
  const { income } = edit(world, 'baselines', player);
  income[kind] = (Object.hasOwn(income, kind) ? income[kind]! : 0) + amount;
}

export function mend(scene: Scene): void {
  const { world } = scene;
  for (const { id } of list(world, 'baselines')) if (!world.commanders[id]) remove(world, 'baselines', id);
  for (const commander of list(world, 'commanders')) {
    if (commander.account && !world.baselines[commander.id]) arrive(scene, commander);
  }
}

export const orders: Orders = {
  'brief.read': {
    fields: { baseline: (value) => String(wholeField(1)(value)) },
    apply(turn, { baseline }) {
      const { world, me } = turn;
      const revision = world.baselines[me.id]?.revision ?? 0;
      // Another device has read it already, perhaps a moment ago.
      if (baseline !== String(revision)) return;
      remove(world, 'baselines', me.id);
      insert(world, 'baselines', measure(turn, me, revision + 1));
    },
  },
};

function gainsSince(world: World, player: number, base: Readonly<Baseline>): BriefState['gains'] {
  if (!base.buildings.hq) return [];
  const buildings = world.cities[player]?.note.buildings ?? {};
  return Object.entries(buildings)
    .filter(([id, level]) => level > (base.buildings[id] ?? 0))
    .map(([id, level]) => ({ name: Object.hasOwn(BUILDINGS, id) ? BUILDINGS[id as BuildingId].fr : id, level }));
}

export const view: View = {
  brief: (look) => {
    const { world, me, time } = look;
    const now = measure(look, me, 0);
    const base = world.baselines[me.id] ?? now;
    const { revision, at, gold, merit, week, infection, city, alliance, land, income, wars, spoils } = base;
    const gains = gainsSince(world, me.id, base);
    const isNews =
      gains.length > 0 ||
      [gold !== now.gold, merit !== now.merit, land !== now.land, alliance !== now.alliance].includes(true);
    return {
      pending: time - at >= (revision > 1 ? SHORT_WAY : FIRST_VISIT) && isNews,
      revision,
      base: { at, gold, merit, week, infection, ...(city && { city }), alliance, land },
      gains,
      income: Object.entries(income).map(([kind, amount]) => ({ kind, amount })),
      rewards: { n: now.wars - wars, gold: now.spoils - spoils },
    };
  },
};

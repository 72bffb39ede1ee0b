import { CAPITAL } from '../../ground/geometry.ts';
import { type Checks, flag, listOf, nullable, recordOf, shape, text, whole } from '../checks.ts';
import { SUPPORT_HOURS } from '../../social/rules.ts';
import { HOUR } from '../clock.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, read, type Row, type World } from '../record.ts';
import { type Alliance, leader } from './alliances.ts';

/** What the governor proposes to the whole world. */
export interface Motion {
  sector: number;
  notice: string;
  /** Identifies it. */
  time: number;
  /** By commander. */
  votes: Record<string, boolean>;
}

/** Who governs with whom, under number 1. It holds for one alliance: with a new capital everything begins anew. */
interface Government extends Row {
  alliance: number;
  /** An empty role: somebody who wants none. */
  cabinet: { player: number; role: string }[];
  motion: Motion | null;
  /** When the latest objective was published. */
  published: number;
  /** When the production boost began last, also under an earlier government. */
  boosted: number;
}

export interface Tables {
  governments: Government;
}

export const tables: Checks<Tables> = {
  governments: {
    alliance: whole,
    cabinet: listOf(shape<Government['cabinet'][number]>({ player: whole, role: text })),
    motion: nullable(shape<Motion>({ sector: whole, notice: text, time: whole, votes: recordOf(flag) })),
    published: whole,
    boosted: whole,
  },
};

const ONLY = 1;

/** How the world's room tells a motion. */
export const motionLine = ({ sector, notice }: Pick<Motion, 'sector' | 'notice'>): string =>
  `⚑ Objectif du gouverneur · Secteur ${sector} · ${notice}`;

/** The alliance that holds the capital. */
export const ruling = (world: World): Readonly<Alliance> | undefined =>
  world.alliances[read(world, 'lands', CAPITAL).owner];

export function governor(world: World): Readonly<Commander> | undefined {
  const alliance = ruling(world);
  return alliance && leader(world, alliance.id);
}

/** What the present government has done; nothing of an earlier one. */
export function government(world: World): Readonly<Government> | undefined {
  const row = world.governments[ONLY];
  return row && row.alliance === ruling(world)?.id ? row : undefined;
}

/** To be called only while somebody governs. */
export function editGovernment(world: World): Government {
  const fresh = { alliance: ruling(world)?.id ?? 0, cabinet: [], motion: null, published: 0 };
  if (!world.governments[ONLY]) return insert(world, 'governments', { id: ONLY, boosted: 0, ...fresh });
  const isPresent = !!government(world);
  const row = edit(world, 'governments', ONLY);
  return isPresent ? row : Object.assign(row, fresh);
}

/** The governor and whoever has an office, as long as they play in this world. */
export const governs = (world: World, player: number): boolean =>
  governor(world)?.id === player ||
  !!government(world)?.cabinet.some((office) => office.player === player && office.role);

/** Whether the governor's support lifts everybody's production now. */
export function isBoosted(world: World, time: number): boolean {
  const began = world.governments[ONLY]?.boosted;
  return !!began && time < began + SUPPORT_HOURS * HOUR;
}

/** What the player has chosen on the map, kept between two snapshots: view, open panel, followed army, unsent orders. */
import type { SiegeOrder, OrderPlan, WorldArmy, WorldRally } from '../snapshot.ts';
import { EDITABLE } from '../ground/siege-orders.ts';
import type { Point } from '../ground/geometry.ts';

/** An order plan that the player is editing. */
export interface OrderDraft {
  /** The plan it was made from, joined by "/". */
  saved: string;
  plan: OrderPlan;
  /** The round being edited, 0 to 2. */
  round: number;
  open: boolean;
}

/** What the outbreak board is trying out. */
export interface ForecastDraft {
  id?: number;
  kind?: number | null;
  /** Waves ahead. */
  steps?: number;
  /** The outbreak's revision when the draft was last repaired. */
  revision?: string | number;
  changed?: boolean;
  pending?: boolean;
  /** When an order was done whose receipt lies over the next ones; 0 once it has been read. */
  justDone?: number;
  unconfirmed?: boolean;
}

/** How the player looks at an ally's city. */
export interface VisitCamera {
  zoom: number;
  panX: number;
  panY: number;
  /** The building that is looked at. */
  selected?: string | null;
  initialized?: boolean;
}

/** The last move of a wandering creature. */
export interface Crossing {
  sector: number;
  nextSector?: number;
  moveAt?: number;
  /** When it came into its sector; nothing when it was always there. */
  arrival?: number | null;
  direction: number;
}

export type MapLayer = 'political' | 'terrain' | 'infection';

/** Times are the server's, in Unix milliseconds; everything optional is absent until first set. */
export interface MapChoices {
  player: number;
  world: number;
  /** The selected sector. */
  id: number;
  /** The middle of the view in world units, and its scale from 1 to 18. */
  x: number;
  y: number;
  zoom: number;
  layer: MapLayer;
  /** The open panel, or nothing. */
  panel: string;
  /** Overview and number field are unfolded, where they fold. */
  lens?: boolean;
  /** The search text of the atlas. */
  query: string;
  /** When each sector last changed hands before the player's eyes. */
  changes: Map<number, number>;
  /** The owners of the last snapshot. */
  owners?: number[];
  orders: Map<string, OrderDraft>;
  /** Soldiers last typed for a sector. */
  counts: Map<number, number>;
  /** The city's army that goes with the soldiers, by order; null for soldiers alone. */
  squads: Map<string, number | null>;
  home?: number;
  /** The wanted land, the way there, and the device's key for it. */
  campaignKey?: string;
  objective?: number;
  path?: number[];
  recommended?: number | null;
  /** The followed army; null when none is, absent before the first decision. */
  follow?: { id: number; sector: number; since: number; goal?: number | null; finished?: boolean } | null;
  /** The view follows the army. */
  locked?: boolean;
  /** A march that was just sent and has no army yet. */
  pending?: { sector: number; ids: number[]; at: number; goal?: number | null } | null;
  pendingRedirect?: { id: number; revision: number; at: number; sector: number } | null;
  /** The army that waits for a new destination. */
  redirect?: { id: number; revision: number } | null;
  goal?: number | null;
  /** The encounter and the city that are shown. */
  hunt?: string | null;
  target?: number | null;
  visitCam?: VisitCamera | null;
  forecast?: ForecastDraft;
  crossings?: Map<string, Crossing>;
  /** When the player took a share of each depot while the map was open. */
  shares?: Map<string, number>;
}

export const neutral: OrderPlan = ['balance', 'balance', 'balance'];

export const CLOSE = 14;

/** Nothing chosen yet: the view stands above the player's home. */
export function freshChoices(player: number, world: number, home: Point & { sector: number }): MapChoices {
  return {
    player,
    world,
    id: home.sector,
    x: home.x,
    y: home.y,
    zoom: CLOSE,
    layer: 'political',
    panel: '',
    query: '',
    changes: new Map(),
    orders: new Map(),
    counts: new Map(),
    squads: new Map(),
  };
}

/** The draft under a key; it starts again whenever the plan behind it has changed, but stays open. */
export function draft(choices: MapChoices, key: string, base: readonly SiegeOrder[] = neutral): OrderDraft {
  const saved = base.join('/');
  const old = choices.orders.get(key);
  if (old?.saved === saved) return old;
  const fresh: OrderDraft = { saved, plan: [...base] as OrderPlan, round: 0, open: old?.open ?? false };
  choices.orders.set(key, fresh);
  return fresh;
}

/** Forgets drafts whose army or rally needs none any more; those for a sector's next march stay. */
export function pruneDrafts(
  choices: MapChoices,
  armies: Pick<WorldArmy, 'id' | 'player' | 'phase'>[],
  rallies: Pick<WorldRally, 'id' | 'joined'>[],
): void {
  const active = new Set([
    ...armies
      .filter((army) => army.player === choices.player && EDITABLE.includes(army.phase))
      .map(({ id }) => `army-${id}`),
    ...rallies.filter(({ joined }) => !joined).map(({ id }) => `join-${id}`),
  ]);
  const route = choices.redirect && `route-${choices.redirect.id}-`;
  for (const key of choices.orders.keys())
    if (!key.startsWith('send-') && !(route && key.startsWith(route)) && !active.has(key)) choices.orders.delete(key);
}

/** Notes which lands changed hands since the last snapshot; the first one tells nothing. */
export function noteOwners(choices: MapChoices, owners: number[], now: number): void {
  for (const [id, at] of choices.changes) if (now - at > CHANGE_SHOWN) choices.changes.delete(id);
  if (choices.owners)
    owners.forEach((owner, i) => {
      if (owner !== choices.owners![i]) choices.changes.set(i + 1, now);
    });
  choices.owners = owners;
}

/** How long a change of owner is shown, in milliseconds. */
export const CHANGE_SHOWN = 12_000;

import type { March } from '../battles/march/rules.ts';
import { IRON_TIDE } from '../territory/season/tables.ts';
import { busyTiles } from '../numbers/armies.ts';
import { defense } from '../numbers/economy/income.ts';
import { near, player, theme } from '../ground/lookups.ts';
import { tell } from '../ground/messages.ts';
import { rand } from '../../../shared/random-stream.ts';
import type { Tile, World } from '../ground/records.ts';
import { sheltered } from '../numbers/rivals/pacing.ts';

/** Play seconds between two invasions, and in the season of the iron tide. */
const REST = 75;
const IRON_TIDE_REST = 45;
/** Play seconds that an invasion travels. */
const JOURNEY = 8;
/** Sectors of a commander tempt the Varrow more than empty ones. */
const OWNED_WEIGHT = 3;

/** Play seconds to the next invasion. */
export const invasionRest = (w: Pick<World, 'season'>): number => (theme(w) === IRON_TIDE ? IRON_TIDE_REST : REST);

/** The Varrow's sector from which a tile can be invaded. */
function neighbour({ w: width, tiles }: World, tile: Tile): Tile | undefined {
  for (const step of [-1, 1, -width, width]) {
    const from = tiles[tile.id + step];
    // An id beyond the edge belongs to another row.
    if (from?.owner === 'ai' && near(from, tile)) return from;
  }
  return undefined;
}

/** The Varrow tries to spread into one sector beside its own. Takes one draw, even when there is none. */
export function invade(w: World): void {
  const busy = busyTiles(w);
  const candidates: Tile[] = [];
  for (const tile of w.tiles) {
    if (tile.owner === 'ai' || tile.kind === 'base' || busy.has(tile.id)) continue;
    if (!neighbour(w, tile) || sheltered(w, tile)) continue;
    for (let i = tile.owner ? OWNED_WEIGHT : 1; i > 0; i--) candidates.push(tile);
  }
  const target = candidates[Math.floor(rand(w) * candidates.length)];
  if (!target) return;
  w.marches.push({
    id: 'ai',
    key: `ai#${target.id}`,
    kind: 'invasion',
    from: neighbour(w, target)!.id,
    tile: target.id,
    count: defense(w, target),
    start: w.time,
    end: w.time + JOURNEY,
    ordered: w.time,
  } as March);
  const owner = player(w, target.owner);
  if (owner) tell(w, owner, 'Invasion en approche !', 'Invasion approaching!');
}

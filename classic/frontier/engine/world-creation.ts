import type { Commander, Tile, TileKind, World } from '../ground/records.ts';
import * as cityWar from '../alliance/city-war/rules.ts';
import * as drone from '../progression/drone/rules.ts';
import * as elite from '../battles/elite/rules.ts';
import * as expedition from '../battles/expedition/progress.ts';
import { upgrade } from '../battles/siege/archive.ts';
import { scale, spawn } from '../battles/titan/rules.ts';
import * as league from '../events/league/league.ts';
import * as breach from '../events/breach/rules.ts';
import * as freight from '../events/freight/rules.ts';
import * as isles from '../events/isles/turn.ts';
import * as spire from '../events/spire/rules.ts';
import * as duel from '../missions/duel/rules.ts';
import * as journal from '../missions/journal/rules.ts';
import * as radar from '../missions/radar/rules.ts';
import * as astrolabe from '../progression/astrolabe/rules.ts';
import * as planner from '../progression/planner/rules.ts';
import * as heirlooms from '../progression/heirlooms/rules.ts';
import * as plaza from '../progression/plaza/rules.ts';
import * as outskirts from '../progression/outskirts/rules.ts';
import * as prestige from '../progression/prestige/rules.ts';
import * as veterans from '../progression/veterans/rules.ts';
import * as factory from '../progression/factory/rules.ts';
import * as provinces from '../territory/provinces/rules.ts';
import * as season from '../territory/season/state.ts';
import { commander } from './commander.ts';
import { upgradeDiplomacy } from './diplomacy.ts';
import { homes, WORLD_SIDE } from '../ground/geography.ts';
import { clean, pick, player, tileOf } from '../ground/lookups.ts';
import { rand } from '../../../shared/random-stream.ts';

/** Length of a season, play seconds. */
export const SEASON = 21_600;

export const MAX_HUMANS = 8;
const MAX_ID = 128;
const DEFAULT_COLOR = '#53e1cc';

interface WorldOptions {
  /** 25 for a small board; anything else gives the full one. */
  size?: number;
  /** A world for one city: no computer rivals and no invasions. */
  individualCity?: boolean;
}

/** Parts that the board and the features open, each in its turn. */
type Opened =
  | 'tiles'
  | 'bots'
  | 'botAlliances'
  | 'rallies'
  | 'archive'
  | 'nextCouncil'
  | 'tarrowen'
  | 'expansion'
  | 'cityFront'
  | 'titan'
  | 'breaches'
  | 'isles';

/** A new campaign without humans. The seed alone decides the board and the rivals. */
export function createWorld(seed = 1, now: number = Date.now(), options: WorldOptions = {}): World {
  const side = options.size === 25 ? 25 : WORLD_SIDE;
  const fresh: Omit<World, Opened> = {
    version: 6,
    rivalMode: 'learn',
    seed: seed >>> 0,
    time: 0,
    clock: now / 1000,
    savedAt: now,
    season: 1,
    duration: SEASON,
    left: SEASON,
    w: side,
    h: side,
    commandPosts: [],
    commandAwards: [],
    players: [],
    alliances: [],
    rooms: [],
    history: [],
    battles: [],
    marches: [],
    withdrawals: [],
    serial: 0,
    nextAI: 75,
    nextScore: 15,
    nextCrystal: 60,
  };
  const w = fresh as World;
  if (options.individualCity === true) w.individualCity = true;
  map(w);

  cityWar.fresh(w);
  upgradeDiplomacy(w);
  upgrade(w);
  season.fresh(w);
  journal.open(w);
  spawn(w);
  w.version = 6;

  breach.open(w);
  duel.tick(w);
  league.tick(w);
  spire.tick(w);
  freight.pool(w);
  isles.fresh(w);
  return w;
}

/** Draws a new board from the world's stream and gives the humans their starts in seat order. */
export function map(w: World): void {
  delete w.provinces;
  provinces.pool(w);
  const starts = homes(w);
  const centre = (w.w - 1) / 2;
  const cityDistance = w.w === 37 ? 9 : 6;

  w.tiles = Array.from({ length: w.w * w.h }, (_, id): Tile => {
    const x = id % w.w;
    const y = Math.floor(id / w.w);
    const dx = Math.abs(x - centre);
    const dy = Math.abs(y - centre);
    const ring = Math.max(dx, dy);
    const draw = rand(w);
    const start = starts.includes(id);
    const city = dx + dy === cityDistance && (!dx || !dy);
    const kind = start ? 'base' : city ? 'city' : landscape(x, y, ring, draw);
    // The second draw is taken only where the sector could be either free or held.
    const held = !start && (city || ring <= 3 || (ring < centre - 1 && rand(w) < 0.22));
    return { id, x, y, kind, owner: held ? 'ai' : null, level: 1 };
  });

  for (const start of starts) clearStart(w, tileOf(w, start));
  w.players.forEach((p, seat) => settle(w, p, starts[seat]!));
}

function landscape(x: number, y: number, ring: number, draw: number): TileKind {
  if (ring === 0) return 'core';
  if (ring === 1 && !(x % 2 && y % 2)) return 'fort';
  if (draw < 0.22) return 'farm';
  if (draw < 0.44) return 'mine';
  if (draw < 0.61) return 'ruins';
  if (draw < 0.75) return 'relay';
  return draw < 0.87 ? 'monster' : 'fort';
}

/** The sectors above, left, right and below a start, in id order. */
const SURROUNDINGS: readonly TileKind[] = ['farm', 'mine', 'ruins', 'relay'];

/** Every start gets the same peaceful surroundings, whether it is taken or not. */
function clearStart(w: World, start: Tile): void {
  if (w.w === 37) {
    for (const tile of w.tiles) {
      if (Math.abs(tile.x - start.x) + Math.abs(tile.y - start.y) <= 3) tile.owner = null;
    }
  }
  [-w.w, -1, 1, w.w].forEach((step, i) => {
    const tile = tileOf(w, start.id + step);
    tile.kind = SURROUNDINGS[i]!;
    tile.owner = null;
  });
}

function settle(w: World, p: Commander, home: number): void {
  p.home = home;
  tileOf(w, home).owner = p.id;
}

/** Seats a human, or renames one who is back. Null for a bad id, a rival's id, or a full world. */
export function join(w: World, id: unknown, name: unknown, color?: unknown): Commander | null {
  if (typeof id !== 'string' || !id || id === 'ai' || id.length > MAX_ID) return null;
  const known = pick(w.players, id);
  if (!known && (player(w, id) || w.players.length >= MAX_HUMANS)) return null;
  const p = known ?? seat(w, id);
  p.name = clean(name, 20) || `P${w.players.indexOf(p) + 1}`;
  p.color = typeof color === 'string' ? color : DEFAULT_COLOR;
  return p;
}

function seat(w: World, id: string): Commander {
  const home = homes(w)[w.players.length]!;
  const p = commander(w, id, home);
  p.enlistedAt = w.time;
  w.players.push(p);
  settle(w, p, home);

  journal.fresh(w, p);
  expedition.fresh(p);
  radar.fresh(p);
  breach.fresh(p);
  drone.fresh(p);
  duel.fresh(p);
  outskirts.fresh(p);
  veterans.fresh(p);
  prestige.fresh(p);
  astrolabe.fresh(w, p);
  league.fresh(p);
  elite.fresh(p);
  freight.fresh(p);
  plaza.fresh(p);
  provinces.fresh(p);
  planner.fresh(p);
  factory.fresh(p);
  spire.fresh(p);
  heirlooms.fresh(p);
  scale(w);
  return p;
}

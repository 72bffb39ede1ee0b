/** Boards in the middle of a season, for tests, benches and screens that need more than a fresh world. */
import { setPresence } from '../../classic/frontier/alliance/command-post/presence.ts';
import { act } from '../../classic/frontier/engine/act.ts';
import { cap } from '../../classic/frontier/numbers/armies.ts';
import { frontierCommand } from '../../classic/frontier/engine/commands.ts';
import type { Commander, Tile, World } from '../../classic/frontier/ground/records.ts';
import { view, wall, type SeatPrivate, type SeatView } from '../../classic/frontier/engine/snapshots.ts';
import { services } from '../../classic/frontier/engine/services.ts';
import { canPlace } from '../../classic/frontier/numbers/town-plots.ts';
import { BUILDINGS, HEROES, TECH } from '../../classic/frontier/ground/vocabulary.ts';
import { createWorld, join } from '../../classic/frontier/engine/world-creation.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { ERAS } from '../../classic/frontier/progression/eras/tables.ts';
import { PARAGON_IDS } from '../../classic/frontier/progression/paragons/tables.ts';
import { node } from '../../classic/frontier/progression/research/rules.ts';
import { GRID_MAX, GRID_MIN } from '../../classic/frontier/progression/urban/tables.ts';
import { tarrowenTargets } from '../../classic/frontier/territory/network/rules.ts';
import { limit, pool } from '../../classic/frontier/territory/provinces/rules.ts';
import { adjacent } from '../../classic/frontier/ground/geography.ts';
import { dice, type Dice } from './dice.ts';
import { randomCommand } from './player.ts';

/**
 * The tables of names and colours have eight entries each, so `freshBoard` can take at most eight
 * seats.
 */
const SEATS = 8;
const SEASON = 4;
const NAMES = ['Élodie', 'Marius', 'Odile', 'Théo', 'Inès', 'Bastien', 'Noémie', 'Gaspard'];
const COLORS = ['#53e1cc', '#ff8a5c', '#8f7bff', '#ffd05a', '#69b9ff', '#ff74a8', '#9ad95b', '#e6e6f0'];
/**
 * Months count from zero in `Date.UTC`, so this is a morning in January. A fixed start keeps
 * boards independent of the clock.
 */
export const START = Date.UTC(2027, 0, 4, 9);

/** A fresh campaign with all its seats taken. */
export function freshBoard(seed: number, seats = SEATS): World {
  const w = createWorld(seed, START);
  // Some achievements take several seasons.
  w.season = SEASON;
  // The ids run from `seat0` upwards, in the order of `w.players`; later steps choose by that
  // position.
  for (let i = 0; i < seats; i++) join(w, `seat${i}`, NAMES[i]!, COLORS[i]!);
  // Must follow the joins, as `connected` reads the players who are there by now.
  setPresence(w, connected(w));
  return w;
}

export const connected = (w: World): string[] => w.players.map((p) => p.id);

/** Gives a commander the town, heroes and stocks of somebody who has played for weeks, a veteran's for months. */
function develop(p: Commander, d: Dice, veteran: boolean): void {
  p.land = 5;
  p.buildings.hq = 23;
  // Headquarters keep the 23 from above. A building for which `findPlot` finds no place gets no
  // level here and draws no dice.
  for (const id of Object.keys(BUILDINGS)) {
    if (!p.layout[id]) findPlot(p, id);
    if (id !== 'hq' && p.layout[id]) p.buildings[id] = d.whole(8, 14);
  }
  // After the loop, so that these levels replace the drawn ones.
  for (const school of ['infantry', 'armory', 'airfield']) p.buildings[school] = 22;
  for (const id of Object.keys(TECH)) p.research[id] = Math.min(10, node(id)!.max);
  for (const id of Object.keys(HEROES)) {
    // Paragons are left out about six times in ten; the dice are thrown for them alone.
    if ((PARAGON_IDS as readonly string[]).includes(id) && !d.chance(0.4)) continue;
    p.heroes[id] = d.whole(5, 14);
    p.stars[id] = d.whole(1, 5);
    p.skills[id] = d.whole(0, 5);
    p.shards[id] = d.whole(0, 60);
    p.experience[id] = d.whole(0, 900);
  }
  p.heirlooms.items = { nova: { rank: 5, mode: 'force' }, bram: { rank: 4, mode: 'force' } };
  // Fixed heroes come after the drawn ones, so that these three are there with known levels
  // whatever the dice said.
  Object.assign(p.heroes, { rex: 15, nova: 15, bram: 15 });
  Object.assign(p.stars, { rex: 4, nova: 5, bram: 5 });
  p.laurels = { rex: { rank: 2, classic: false } };
  p.front.stars = [3, 3, 3, 3, 2, 3, 3, 3, 3, 3];
  p.elite.medals[0] = 3;
  p.outskirts.levels = [2, 1, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0];
  // Replaces the modest progress above. The history of three seasons fits the fourth, which
  // `freshBoard` sets.
  if (veteran) {
    p.front.stars = Array.from({ length: 60 }, () => 3);
    p.elite.medals = p.elite.medals.map(() => 3);
    p.outskirts.levels = p.outskirts.levels.map(() => 2);
    p.charters = ERAS.map((era) => era.choices[0]);
    p.astrolabe.history = [3, 2, 1].map((season) => ({ season, tracks: ['roads', 'lands', 'works'] }));
    p.astrolabe.count = 3;
    p.astrolabe.level = 6;
  }
  p.veterans.xp = [1_443, 900, 300];
  p.prestige.marks = [48, 48, 48];
  p.regiments = { infantry6: 30, armor4: 12, air2: 8, infantry1: 10 };
  p.troops = 120;
  // Comes last because it compares the 120 troops with `cap(p)` and raises them when they are
  // under half of it.
  supply(p);
}

/** Gives a commander the sectors from the headquarters to the nearest city, and some beside them. */
function settle(w: World, p: Commander): void {
  const around = (tile: Tile): Tile[] => adjacent(w, tile.id).map((id) => w.tiles[id]!);
  const free = (tile: Tile): boolean => tile.owner === null || tile.owner === 'ai';
  // A breadth-first search: a Map also visits keys that are added while it is walked, in the order
  // of their arrival, so the first city met is a nearest one. Each sector remembers the one it was
  // reached from; the null of the home ends the way back.
  const cameFrom = new Map<Tile, Tile | null>([[w.tiles[p.home]!, null]]);
  for (const tile of cameFrom.keys()) {
    for (const next of around(tile)) {
      if (cameFrom.has(next) || !free(next) || next.kind === 'core') continue;
      cameFrom.set(next, tile);
      if (next.kind !== 'city') continue;
      // Walks back from the sector before the city to the home and takes each step with its free
      // neighbours. Sectors of other commanders stay theirs, since `free` accepts only unowned
      // ones and those of `ai`.
      for (let step: Tile | null = tile; step; step = cameFrom.get(step)!)
        for (const side of [step, ...around(step)])
          if (free(side) && side.kind !== 'city' && side.kind !== 'core') side.owner = p.id;
      // With eight players, seats 0 and 4 own their city too. If no city can be reached, the loop
      // runs out and nothing is claimed.
      if (w.players.indexOf(p) % 4 === 0) next.owner = p.id;
      return;
    }
  }
}

/** One province more than the commander can run. */
function govern(w: World, p: Commander): void {
  const { sites } = pool(w);
  const free = ({ id, kind, owner }: Tile): boolean =>
    owner === p.id && kind !== 'base' && kind !== 'city' && !sites.some((site) => site.tile === id);
  // With a limit of 2, the first three suitable sectors in the order of `w.tiles` become
  // provinces, or fewer if there are not enough. The kinds follow from the id: sector 10 gets kind
  // 2.
  for (const { id } of w.tiles.filter(free).slice(0, limit(p) + 1))
    sites.push({ tile: id, kind: id % 4, level: 1, left: 0 });
}

function findPlot(p: Commander, id: string): void {
  // Tries row by row and takes the first place that fits. When none does, the layout stays without
  // an entry, which `develop` checks.
  for (let y = GRID_MIN; y <= GRID_MAX; y++)
    for (let x = GRID_MIN; x <= GRID_MAX; x++)
      if (canPlace(p, id, x, y)) {
        p.layout[id] = { x, y };
        return;
      }
}

/** Fills the stores and the barracks, so that play never ends for want of means. */
export function supply(p: Commander): void {
  // Stocks are only raised to a floor, so a richer commander loses nothing and repeated calls do
  // not pile up. Influence is the exception: it is set to 120 even from a higher value.
  p.food = Math.max(p.food, 60_000);
  p.metal = Math.max(p.metal, 60_000);
  p.cores = Math.max(p.cores, 4_000);
  p.tickets = Math.max(p.tickets, 40);
  p.heirlooms.dust = Math.max(p.heirlooms.dust, 60);
  p.factory.books = Math.max(p.factory.books, 5);
  p.factory.seconds = Math.max(p.factory.seconds, 4_000);
  p.governor.influence = 120;
  if (p.drone) {
    p.drone.level = Math.max(p.drone.level, 1);
    p.drone.parts = Math.max(p.drone.parts, 60);
  }
  // With a cap of 1,000, 499 troops become 700, while 500 stay as they are.
  if (p.troops < cap(p) / 2) p.troops = Math.floor(cap(p) * 0.7);
}

/**
 * `sent` counts the refused commands as well; `accepted` counts by command type.
 */
export interface Played {
  accepted: Map<string, number>;
  sent: number;
}

/** Lets every seat send random commands, a few a second, for some play seconds. */
export function play(w: World, d: Dice, seconds: number, played: Played = { accepted: new Map(), sent: 0 }): Played {
  for (let t = 0; t < seconds; t++) {
    // The shared part is made once a second, before anybody acts, and each seat's view once before
    // its own commands. A later command of the same second may thus rest on a state that an
    // earlier one has changed, and be refused.
    const shared = wall(w);
    for (const { id } of w.players) {
      const seat = view(w, id, shared) as SeatView & { me: SeatPrivate };
      for (let n = d.whole(0, 3); n > 0; n--) send(w, id, randomCommand(seat, d), played);
    }
    tick(w, 1);
  }
  return played;
}

/** Takes one raw command the way the host does. */
export function send(w: World, id: string, raw: unknown, played?: Played): boolean {
  // Input that yields no command is refused without reaching `act`, yet still counts as sent.
  const { command } = frontierCommand(raw);
  const accepted = !!command && act(w, id, command);
  if (played) {
    played.sent += 1;
    if (accepted) played.accepted.set(command.type, (played.accepted.get(command.type) ?? 0) + 1);
  }
  return accepted;
}

/** Two alliances of four. */
function ally(w: World, played?: Played): void {
  for (const first of [0, 4]) {
    // Seats 0 to 3 and 4 to 7. The leader must create the alliance first, because the members join
    // by the id that this leaves in `leader.alliance`. On a board of four seats or fewer the
    // second group has no leader, and the work ends.
    const [leader, ...members] = w.players.slice(first, first + 4);
    if (!leader) return;
    send(w, leader.id, { type: 'create', name: `Alliance ${leader.name}` }, played);
    for (const p of members) send(w, p.id, { type: 'join', id: leader.alliance }, played);
  }
}

/** Sends every army of everybody somewhere: to an ally's headquarters for good, else against a neighbour's sector. */
export function fieldArmies(w: World, d: Dice): void {
  for (const p of [...w.players, ...w.bots]) {
    // Two commanders without an alliance are no friends, although their values may be equal.
    const friends = [...w.players, ...w.bots].filter((q) => q !== p && q.alliance && q.alliance === p.alliance);
    for (const army of [0, 1, 2]) {
      // An eighth of the troops, but at least five: 700 troops give 87.
      const count = Math.max(5, Math.floor(p.troops / 8));
      // Army 2 always attacks. The other two do so when there is no friend or the reinforcement is
      // refused.
      const friend = army < 2 && d.pick(friends);
      if (friend && services.orders(w, p, { type: 'reinforce', tile: friend.home, army, count })) continue;
      services.orders(w, p, { type: 'attack', tile: d.pick(tarrowenTargets(w, p)), army, count });
    }
  }
}

/** Eight developed humans in two alliances, past the hour in which rivals leave them alone. */
export function settledBoard(seed: number, d: Dice, played?: Played): World {
  const w = freshBoard(seed);
  // Seats 0, 3 and 6 are veterans. Sectors are claimed in seat order, so a later commander must
  // find a way around those already taken.
  w.players.forEach((p, seat) => {
    develop(p, d, seat % 3 === 0);
    settle(w, p);
  });
  ally(w, played);
  // An hour has 3,600 seconds; this goes 100 beyond it.
  tick(w, 3_700);
  for (const p of w.players) {
    // Needs the sectors that `settle` gave out. The stores are filled again here, after the hour
    // that has just been played.
    govern(w, p);
    supply(p);
  }
  return w;
}

/** Humans and rivals in the middle of a season, with some sixty detachments away from home. */
export function midSeason(seed: number, minutes = 10): World {
  // One dice serves every step, so an additional draw anywhere shifts all the draws after it.
  const d = dice(seed);
  const w = settledBoard(seed, d);
  play(w, d, minutes * 60);
  // Comes last, with no tick after it, so that the board is handed over with the armies just sent.
  fieldArmies(w, d);
  return w;
}

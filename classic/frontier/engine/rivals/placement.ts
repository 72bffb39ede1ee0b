import { busyTiles } from '../../numbers/armies.ts';
import { cohesion } from '../../numbers/cohesion.ts';
import { commander } from '../commander.ts';
import { homes } from '../../ground/geography.ts';
import { factions, pick, player, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, Tile, World } from '../../ground/records.ts';
import { mode, style } from '../../numbers/rivals/pacing.ts';
import {
  type Personality,
  type RivalFaction,
  rivals,
  type Settler,
  settlers,
  SITE_GRID,
} from '../../numbers/rivals/tables.ts';

/** Smaller boards are crowded: everybody stands closer, and no settler comes. */
const SMALL_BOARD = 25;
const GROWTH_TURN = 30;

type Place = Pick<Tile, 'x' | 'y'>;

const steps = (a: Place, b: Place): number => Math.abs(a.x - b.x) + Math.abs(a.y - b.y);
const farFrom = (anchors: readonly Place[], tile: Place, least: number): boolean =>
  anchors.every((anchor) => steps(anchor, tile) >= least);

/** Squared distance to a site, whose coordinates are stretched from the grid to the board. */
function distanceTo(w: World, site: Place): (tile: Place) => number {
  const x = (site.x * (w.w - 1)) / SITE_GRID;
  const y = (site.y * (w.h - 1)) / SITE_GRID;
  return (tile) => (tile.x - x) ** 2 + (tile.y - y) ** 2;
}

/** Busy sectors, and those where a march starts or goes. */
function occupied(w: World): Set<number> {
  const tiles = busyTiles(w);
  for (const march of w.marches) tiles.add(march.from).add(march.tile);
  return tiles;
}

/**
 * Seats both rival factions and, on large boards, the settlers. Runs at creation and at every season's start, when
 * the rivals of the last season keep all but their bases.
 */
export function placeRivals(w: World): void {
  if (w.individualCity) return;
  const seats = homes(w).map((id) => tileOf(w, id));
  const taken = occupied(w);
  const distance = w.w <= SMALL_BOARD ? 2 : 4;
  const open = w.tiles.filter(
    ({ id, x, y, kind, owner }) =>
      (owner === null || owner === 'ai') &&
      kind !== 'base' &&
      kind !== 'core' &&
      kind !== 'city' &&
      !taken.has(id) &&
      farFrom(seats, { x, y }, distance),
  );
  if (open.length < 2 * rivals.length) return;
  for (const faction of rivals) placeFaction(w, faction, open);
  if (w.w > SMALL_BOARD || w.bots.some(({ independent }) => independent)) placeSettlers(w, open);
}

/** Each site takes the nearest sector off the list. The order that one sort leaves settles the ties of the next. */
function placeFaction(w: World, faction: RivalFaction, open: Tile[]): void {
  const alliance = pick(w.botAlliances, faction.id) ?? foundFaction(w, faction);
  alliance.nextRaid = w.time + faction.raid;
  faction.bots.forEach((site, i) => {
    const distance = distanceTo(w, site);
    open.sort((a, b) => distance(a) - distance(b));
    const tile = open.shift()!;
    const known = w.bots.find((bot) => bot.alliance === faction.id && bot.name === site.name);
    const bot = known ?? createBot(w, `bot-${faction.id}${i}`, tile, site.name, faction.color, GROWTH_TURN);
    if (!known) {
      bot.alliance = faction.id;
      bot.troops = i === 0 ? 20 : 13;
    }
    bot.personality ??= i === 1 ? 'rookie' : faction.id === 'ash' ? 'regular' : 'skilled';
    assignCaptains(bot, site.captains);
    if (i === 0) alliance.leader = bot.id;
    settle(bot, tile);
    bot.nextExpansion = w.time + Math.round((faction.expand + 42 * i) * mode(w).delay * style(bot).delay);
  });
}

function foundFaction(w: World, { id, name, color }: RivalFaction): Alliance {
  const alliance: Alliance = { id, name, color, bot: true, score: 0, war: null, cohesion: cohesion(), leader: '' };
  w.botAlliances.push(alliance);
  return alliance;
}

/** A new computer commander. An id that somebody has already gets hyphens until it is free. */
function createBot(w: World, id: string, tile: Tile, name: string, color: string, growth: number): Commander {
  while (player(w, id)) id += '-';
  const bot = commander(w, id, tile.id);
  Object.assign(bot, { bot: true, name, color, nextGrowth: w.time + growth, growth: 0 });
  w.bots.push(bot);
  return bot;
}

function settle(bot: Commander, tile: Tile): void {
  bot.home = tile.id;
  tile.kind = 'base';
  tile.owner = bot.id;
  tile.level = 1;
}

/** Seats the eight settlers on tiles of the list, well away from everybody. */
function placeSettlers(w: World, open: readonly Tile[]): void {
  const rivalHomes = w.bots.filter(({ independent }) => !independent).map(({ home }) => home);
  const anchors = [...homes(w), ...rivalHomes].map((id) => tileOf(w, id));
  const distance = w.w <= SMALL_BOARD ? 3 : 5;
  settlers.forEach((settler, i) => {
    const known = w.bots.find((bot) => bot.independent && bot.name === settler.name);
    const tile = nearest(
      open.filter((option) => farFrom(anchors, option, distance)),
      distanceTo(w, settler),
    );
    if (!tile) {
      if (known) removeSettler(w, known);
      return;
    }
    anchors.push(tile);
    const bot = known ?? createSettler(w, settler, i, tile);
    assignCaptains(bot, settler.captains);
    settle(bot, tile);
    bot.nextExpansion = w.time + 90 + 18 * i;
  });
}

/** The first of the nearest. */
function nearest(tiles: readonly Tile[], distance: (tile: Tile) => number): Tile | undefined {
  let best: Tile | undefined;
  for (const tile of tiles) if (!best || distance(tile) < distance(best)) best = tile;
  return best;
}

function createSettler(w: World, { name, color, personality }: Settler, i: number, tile: Tile): Commander {
  const bot = createBot(w, `settler-${i}`, tile, name, color, GROWTH_TURN + i);
  bot.independent = true;
  bot.personality = personality;
  bot.troops = 16 + (i % 4);
  return bot;
}

/**
 * A commander without a base of its own would make the campaign unloadable, and so would a recording of a siege that
 * names somebody unknown.
 */
function removeSettler(w: World, bot: Commander): void {
  w.bots = w.bots.filter((other) => other !== bot);
  w.invitationsAI = w.invitationsAI?.filter(({ id }) => id !== bot.id);
  const fought = ({ id }: { id: string }) => id === bot.id;
  const lost = new Set(
    w.archive
      .filter(({ combat }) => combat.attackers.some(fought) || combat.defenders.some(fought))
      .map(({ id }) => id),
  );
  w.archive = w.archive.filter(({ id }) => !lost.has(id));
  for (const p of w.players) {
    p.replayIds = p.replayIds.filter((id) => !lost.has(id));
    if (p.selectedReplay && lost.has(p.selectedReplay)) p.selectedReplay = null;
  }
}

const KNOWN_PERSONALITIES: Record<string, Personality> = { Skadi: 'skilled', Vesper: 'regular' };

/** Completes the rivals of a loaded save; runs before diplomacy is checked. */
export function restoreRivals(w: World): void {
  const old = w.rivalMode === undefined;
  if (old) {
    w.welcomeRestart = w.time;
    w.rivalMode = 'learn';
  }
  for (const bot of w.bots) bot.personality ??= KNOWN_PERSONALITIES[bot.name] ?? 'rookie';
  // Otherwise the settlers come with the next season.
  if (!old || w.w < SMALL_BOARD || w.bots.length !== 4) return;
  const taken = occupied(w);
  for (const tile of reserved(w)) taken.add(tile);
  const wild = ['mine', 'farm', 'ruins', 'relay'];
  placeSettlers(
    w,
    w.tiles.filter(
      ({ id, kind, owner, level }) => owner === null && level === 1 && wild.includes(kind) && !taken.has(id),
    ),
  );
}

/** Sectors that a running season counts on. An old save may lack any of these parts. */
function reserved(w: Partial<World> & Pick<World, 'alliances' | 'botAlliances'>): number[] {
  const { dig, titan, tarrowen, commandPosts = [] } = w;
  const tiles: (number | null | undefined)[] = [dig?.tile, titan?.tile];
  for (const { objective } of factions(w)) tiles.push(objective);
  for (const route of tarrowen?.paths?.routes ?? []) tiles.push(...route.tiles);
  for (const { front } of commandPosts) for (const post of front?.posts ?? []) tiles.push(post.tile);
  for (const { front } of tarrowen?.wars ?? []) tiles.push(front);
  return tiles.filter((tile) => typeof tile === 'number');
}

/** Makes these heroes a rival's captains: they keep up with its headquarters. */
export function assignCaptains(p: Commander, team: readonly string[]): void {
  const { hq } = p.buildings;
  team.forEach((id, i) => {
    p.heroes[id] = Math.max(p.heroes[id]!, i === 0 ? hq : Math.ceil(hq / 2));
    p.stars[id] = Math.max(1, p.stars[id]!);
  });
  p.formations[0] = [...team];
  p.squad = [...team];
}

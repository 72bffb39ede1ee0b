import { objectiveTile, sectorName } from '../../ground/geography.ts';
import { everyone, faction, near, player, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, Realm, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../../territory/network/rules.ts';
import { memberOf } from '../../ground/sides.ts';
import { reportAlliance } from '../../territory/season/rules.ts';
import { EPS } from '../../territory/season/tables.ts';
import type { JointInvitation } from '../joint-front/rules.ts';
import { isDistinct, isNumber, isToken, isWhole } from '../../../../shared/input-checks.ts';
import { boardOf, type CommandBoard, ensure, mayPlan, note } from './rules.ts';
import {
  AWARD,
  AWARD_LIMIT,
  BONUS,
  BOOST,
  BOT_START,
  BOT_STOCK,
  COOLDOWN,
  COST,
  FIRST_SUPPLY,
  HOLD,
  PARTNER_CALL,
  PARTNER_WINDOW,
  POST_LEVEL,
  POST_VALUE,
  SEASON_MARGIN,
  STAFFING,
  SUPPLY_EVERY,
  WINDOW,
} from './tables.ts';

/** Rounding that saved times may carry. */
const TOLERANCE = 0.001;

export interface Outpost {
  tile: number;
  /** The volunteer who paid its deposit. */
  id: string | null;
}

/** Two outposts on the approaches of a city; times in play seconds. */
export interface OutpostFront {
  id: string;
  /** The objective. */
  tile: number;
  start: number;
  end: number;
  /** Since when both posts have been staffed, linked and fortified without a break. */
  since: number | null;
  posts: [Outpost, Outpost];
  /** The organizer. */
  by: string;
  /** Next supply pass of the computer members. */
  next: number;
  /** The human to whom a computer alliance offered it after a joint offensive. */
  partner?: string;
}

type Linked = ReadonlySet<number>;

/** The approaches of an objective: north, east, south, west. */
export function adjacentPosts(w: Pick<Realm, 'tiles' | 'w'>, tile: number): Tile[] {
  const goal = w.tiles[tile];
  if (!goal || !objectiveTile(goal)) return [];
  return [tile - w.w, tile + 1, tile + w.w, tile - 1]
    .flatMap((id) => w.tiles[id] ?? [])
    .filter((post) => post.kind !== 'base' && !objectiveTile(post) && near(post, goal));
}

function linkedFor(w: World, linked: Linked, alliance: string, tile: number): boolean {
  const { owner } = tileOf(w, tile);
  return linked.has(tile) && owner !== null && player(w, owner)?.alliance === alliance;
}

/** Both posts are staffed, linked and fortified: the hold may run. */
function holding(w: World, board: CommandBoard, front: OutpostFront, linked: Linked): boolean {
  return front.posts.every(
    ({ id, tile }) => id !== null && tileOf(w, tile).level >= POST_LEVEL && linkedFor(w, linked, board.id, tile),
  );
}

/** Opens a front. The posts need not be held yet: the alliance has to take, link and fortify them. */
export function begin(w: World, p: Commander, tile: number, posts: readonly number[], s: EngineServices): boolean {
  if (!p.alliance || !mayPlan(w, p)) return false;
  const board = ensure(w, p.alliance);
  if (board.front || board.boost || board.ready > w.time || w.left < SEASON_MARGIN) return false;
  const approaches = adjacentPosts(w, tile);
  const [first, second] = posts;
  if (first === undefined || second === undefined || posts.length !== 2 || first === second) return false;
  if (!posts.every((id) => approaches.some((post) => post.id === id))) return false;
  if (memberOf(w, board.id).length < 2) return false;

  board.front = {
    id: `front${++w.serial}`,
    tile,
    start: w.time,
    end: w.time + Math.min(WINDOW, w.left),
    since: null,
    posts: [
      { tile: first, id: null },
      { tile: second, id: null },
    ],
    by: p.id,
    next: w.time + FIRST_SUPPLY,
  };
  const sector = sectorName(tile, w.w);
  const { fr, en } = note(
    w,
    board,
    `${p.name} ouvre deux avant-postes près de ${sector}`,
    `${p.name} opens two outposts near ${sector}`,
  );
  reportAlliance(w, board.id, fr, en, s);
  return true;
}

/** Staffs a post for its deposit. Tile owner and volunteer may be different members. */
export function assign(w: World, board: CommandBoard, p: Commander, tile: number, s: EngineServices): boolean {
  const { front } = board;
  const post = front?.posts.find((outpost) => outpost.tile === tile);
  if (!front || !post || post.id !== null || front.end - w.time < STAFFING) return false;
  if (front.posts.some(({ id }) => id === p.id) || p.food < COST.food || p.metal < COST.metal) return false;
  p.food -= COST.food;
  p.metal -= COST.metal;
  post.id = p.id;
  if (front.posts.every(({ id }) => id !== null) && holding(w, board, front, s.supplied(w))) front.since = w.time;
  const sector = sectorName(tile, w.w);
  note(w, board, `${p.name} approvisionne ${sector}`, `${p.name} supplies ${sector}`);
  return true;
}

/** Gives a volunteer's deposit back and empties his post. */
export function release(w: World, board: CommandBoard, p: Commander): boolean {
  const post = board.front?.posts.find(({ id }) => id === p.id);
  if (!board.front || !post) return false;
  refund(w, post);
  board.front.since = null;
  return true;
}

function refund(w: World, post: Outpost): void {
  const p = post.id === null ? undefined : player(w, post.id);
  post.id = null;
  if (!p) return;
  p.food += COST.food;
  p.metal += COST.metal;
}

export function abandon(w: World, board: CommandBoard): void {
  if (!board.front) return;
  for (const post of board.front.posts) refund(w, post);
  board.front = null;
  board.ready = w.time + COOLDOWN;
  note(w, board, 'Avant-postes fermés. Dépôts rendus.', 'Outposts closed. Deposits returned.');
}

/** The councils' share of a territory pass. */
export function tick(w: World, net: SupplyNetwork, s: EngineServices): void {
  for (const alliance of w.botAlliances ?? []) robotPosts(w, alliance, net, s);
  for (const board of w.commandPosts) {
    if (board.handover && board.handover.end <= w.time) board.handover = null;
    if (board.boost && board.boost.end <= w.time) board.boost = null;
    if (board.front) advanceFront(w, board, board.front, net.linked, s);
  }
}

function advanceFront(w: World, board: CommandBoard, front: OutpostFront, linked: Linked, s: EngineServices): void {
  supplyBots(w, board, front, linked, s);
  front.since = holding(w, board, front, linked) ? (front.since ?? w.time) : null;
  // A hold that was complete by the front's end counts, even when this pass comes later.
  if (front.since !== null && front.since + HOLD <= Math.min(w.time, front.end) + EPS) {
    complete(w, board, front, s);
  } else if (w.time >= front.end) {
    abandon(w, board);
  }
}

function complete(w: World, board: CommandBoard, front: OutpostFront, s: EngineServices): void {
  const { tile, partner } = front;
  board.boost = { tile, end: w.time + BOOST, ...(partner ? { partner } : {}) };
  board.front = null;
  for (const { id } of front.posts) {
    const p = id === null ? undefined : player(w, id);
    if (!p || w.commandAwards.some((award) => award.id === id && award.tile === tile)) continue;
    // The list is full for this season: the boost runs, but nobody is paid twice for want of a row.
    if (w.commandAwards.length >= AWARD_LIMIT) continue;
    w.commandAwards.push({ tile, id: p.id });
    p.cores += AWARD.cores;
    p.tickets += AWARD.tickets;
    s.score(w, p, AWARD.points);
    if (p.bot) continue;
    s.report(
      w,
      p,
      `Avant-poste · +${AWARD.cores} cristaux, +${AWARD.tickets} billet et +${AWARD.points} points`,
      `Outpost · +${AWARD.cores} crystals, +${AWARD.tickets} ticket and +${AWARD.points} points`,
    );
  }
  const sector = sectorName(tile, w.w);
  note(
    w,
    board,
    `Liaison établie à ${sector} · bonus de ville actif`,
    `Link established at ${sector} · city bonus active`,
  );
}

/** Restarts every hold whose posts the changed map no longer links. */
export function interruptPosts(w: World, net: SupplyNetwork): void {
  for (const board of w.commandPosts) {
    const { front } = board;
    if (front && front.since !== null && !holding(w, board, front, net.linked)) front.since = null;
  }
}

function wealthy(p: Commander): boolean {
  return p.food >= BOT_STOCK.food && p.metal >= BOT_STOCK.metal;
}

/** A computer alliance without humans prepares the first objective whose approaches it holds. */
function robotPosts(w: World, alliance: Alliance, net: SupplyNetwork, s: EngineServices): void {
  if (w.time < BOT_START || w.left < SEASON_MARGIN) return;
  const board = boardOf(w, alliance.id);
  if (board && (board.front || board.boost || board.ready > w.time)) return;
  const allies = memberOf(w, alliance.id);
  const leader = player(w, alliance.leader);
  if (!leader || allies.some(({ bot }) => !bot)) return;
  for (const site of net.sites) {
    const posts = linkedApproaches(w, site, alliance.id, net.linked);
    if (posts.length < 2) continue;
    if (allies.every(({ id }) => w.commandAwards.some((award) => award.tile === site && award.id === id))) continue;
    if (begin(w, leader, site, posts.slice(0, 2), s)) return;
  }
}

function linkedApproaches(w: World, site: number, alliance: string, linked: Linked): number[] {
  return adjacentPosts(w, site)
    .map(({ id }) => id)
    .filter((id) => linkedFor(w, linked, alliance, id));
}

/** Computer members fortify the posts they own and staff what the humans leave to them. */
function supplyBots(w: World, board: CommandBoard, front: OutpostFront, linked: Linked, s: EngineServices): void {
  if (w.time < front.next) return;
  const helpers = (w.bots ?? []).filter((p) => p.alliance === board.id);
  if (!helpers.length) return;
  front.next = w.time + SUPPLY_EVERY;
  const staffedByHuman = ({ id }: Outpost) => id !== null && w.players.some((p) => p.id === id);
  const humans = w.players.some((p) => p.alliance === board.id);
  for (const post of front.posts) {
    if (!linkedFor(w, linked, board.id, post.tile)) continue;
    const tile = tileOf(w, post.tile);
    const owner = helpers.find(({ id }) => id === tile.owner);
    if (tile.level < POST_LEVEL && owner && wealthy(owner)) s.orders(w, owner, { type: 'fortify', tile: post.tile });
    if (post.id !== null || (humans && !front.posts.some(staffedByHuman))) continue;
    const helper = helpers.find((p) => wealthy(p) && !front.posts.some(({ id }) => id === p.id));
    if (helper) assign(w, board, helper, post.tile, s);
  }
}

/** Percent of power that the side's boost gives at this city. */
export function frontBonus(w: Pick<World, 'time' | 'commandPosts'>, side: string, tile: number): number {
  const boost = boardOf(w, side)?.boost;
  return boost && boost.tile === tile && boost.end > w.time ? BONUS : 0;
}

/** What the side's open front adds to a tile's value. */
export function postPriority(w: Pick<World, 'commandPosts'>, side: string, tile: number): number {
  return boardOf(w, side)?.front?.posts.some((post) => post.tile === tile) ? POST_VALUE : 0;
}

/** The city that a computer alliance prepares or may now attack with its human partner. */
export function jointCity(w: World, side: string): { tile: number; building: boolean } | null {
  const board = boardOf(w, side);
  if (board?.front?.partner) return { tile: board.front.tile, building: true };
  const boost = board?.boost;
  const fresh = boost?.partner && w.time < boost.end - BOOST + PARTNER_CALL;
  return fresh ? { tile: boost.tile, building: false } : null;
}

/** Opens a short front for the pair that won a joint offensive; its computer staffs the first post. */
export function offerPosts(w: World, pair: JointInvitation, net: SupplyNetwork, s: EngineServices): boolean {
  const lead = player(w, pair.lead.id);
  if (!faction(w, pair.side)?.bot || !pair.wing || !lead?.bot || !wealthy(lead)) return false;
  const approaches = linkedApproaches(w, pair.goal, pair.side, net.linked);
  const own = [pair.lead.tile, pair.wing.tile].filter((tile) => approaches.includes(tile));
  const [first, second = approaches.find((tile) => tile !== first)] = own;
  if (first === undefined || second === undefined) return false;
  const posts = [first, second];
  if (!begin(w, lead, pair.goal, posts, s)) return false;
  const board = ensure(w, pair.side);
  const front = board.front!;
  front.partner = pair.wing.id;
  front.end = Math.min(front.end, w.time + PARTNER_WINDOW);
  return assign(w, board, lead, first, s);
}

/** Settles the front after a member left. The alliance still exists. */
export function leaveFront(w: World, board: CommandBoard, p: Commander): void {
  release(w, board, p);
  const { front } = board;
  if (!front) return;
  const left = memberOf(w, board.id);
  if (left.length < 2 || front.partner === p.id) {
    abandon(w, board);
    return;
  }
  if (front.by !== p.id || !faction(w, board.id)?.bot) return;
  const humans = left.filter(({ bot }) => !bot);
  const heir = humans.find(({ id }) => front.posts.some((post) => post.id === id)) ?? humans[0];
  if (!heir) {
    abandon(w, board);
    return;
  }
  front.by = heir.id;
  note(w, board, `${heir.name} reprend les avant-postes.`, `${heir.name} takes over the outposts.`);
}

/** Closes every front at the season's end and starts the awards again. Roles stay. */
export function fresh(w: World): void {
  for (const board of w.commandPosts) {
    abandon(w, board);
    board.boost = null;
    board.handover = null;
    board.log = [];
    board.ready = 0;
  }
  w.commandAwards = [];
}

/** The load check of a council's front and boost. */
export function soundFront(w: World, { id: alliance, front, boost }: CommandBoard): boolean {
  const human = (id: unknown) => w.players.some((p) => p.id === id);
  const partnered = (partner: unknown) => partner === undefined || human(partner);
  const objective = (tile: unknown) => isWhole(tile, 0) && objectiveTile(w.tiles[tile]);
  if (boost) {
    if (front || !objective(boost.tile) || !partnered(boost.partner)) return false;
    return isNumber(boost.end, 0) && boost.end <= w.time + BOOST + TOLERANCE;
  }
  if (!front) return true;
  const { start, end, since, posts } = front;
  const commanders = everyone(w);
  const approaches = objective(front.tile) ? adjacentPosts(w, front.tile).map(({ id }) => id) : [];
  const staffed = (Array.isArray(posts) ? posts : []).map(({ id }) => id).filter((id) => id !== null);
  return (
    isToken(front.id) &&
    commanders.some(({ id }) => id === front.by) &&
    partnered(front.partner) &&
    isNumber(start, 0) &&
    start <= w.time &&
    isNumber(end, 0) &&
    end > start &&
    end <= start + WINDOW + TOLERANCE &&
    isNumber(front.next, 0) &&
    Array.isArray(posts) &&
    posts.length === 2 &&
    posts.every(({ tile }) => approaches.includes(tile)) &&
    posts[0].tile !== posts[1].tile &&
    isDistinct(staffed) &&
    staffed.every((id) => commanders.some((p) => p.id === id && p.alliance === alliance)) &&
    (since === null || (isNumber(since, 0) && since >= start && since <= w.time && staffed.length === 2))
  );
}

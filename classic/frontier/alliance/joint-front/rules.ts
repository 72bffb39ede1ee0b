import { objectiveTile, sectorName } from '../../ground/geography.ts';
import { player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { holder, holds, network, type SupplyNetwork } from '../../territory/network/rules.ts';
import { offerPosts, postPriority } from '../command-post/fronts.ts';
import { seatOnline } from '../command-post/presence.ts';
import { soundBoard } from './check.ts';
import { captures, distance, missing, regionalPlan, roadPlan, safe } from './roads.ts';
import { FOLLOW, HISTORY, RECENT, REST, ROAD, SHOWN, WINDOW } from './tables.ts';

/** A disputed city must stay disputed this long to be worth a pair. */
const WAR_MARGIN = 40;

/** One move of a pair. */
export interface JointLeg {
  id: string;
  tile: number;
  army: number;
  state: 'moving' | 'won' | 'lost' | 'withdrawn';
  /** War points of the capture. */
  warPoints?: number;
  /** The sector at the conclusion: held and linked, held only, or not held. */
  link?: 'linked' | 'cut' | 'outside';
}

/** A computer commander's open invitation to its alliance's humans; times in play seconds. */
export interface JointInvitation {
  id: string;
  side: string;
  start: number;
  end: number;
  /** The city or capital that the pair works toward. */
  goal: number;
  /** The sector offered to the humans. */
  target: number;
  /** The target does not depend on the lead's capture. */
  parallel: boolean;
  /** The pair extends the region of a disputed city. */
  regional?: boolean;
  /** Sectors left on the road when the invitation was made. */
  before?: number | null;
  lead: JointLeg;
  wing: JointLeg | null;
  /** Humans who declined. */
  skip: string[];
}

export interface JointResult {
  id: string;
  side: string;
  at: number;
  goal: number;
  lead: JointLeg;
  wing: JointLeg | null;
  /** Sectors of the pair that are held and linked. */
  held: number;
  /** The goal itself is linked, or may now be attacked. */
  reached: boolean;
  open: boolean;
  /** An outpost front was opened for the pair. */
  posts: boolean;
  before?: number | null;
  after: number | null;
  /** Humans who had declined. */
  silent?: string[];
  /** The computer's next move on the same road, and its last change. */
  follow?: JointLeg;
  updated?: number;
}

export interface JointBoard {
  active: JointInvitation[];
  /** Newest first. */
  history: JointResult[];
  /** Alliance to the play time before which it gets no new invitation. */
  next: Record<string, number>;
}

export interface JointPlan {
  tile: number;
  goal: number;
  target: number;
  parallel: boolean;
  regional?: boolean;
  before?: number | null;
}

interface FollowPlan {
  /** The result that the move continues. */
  h: JointResult;
  tile: number;
}

export interface JointPublicRow {
  id: string;
  side: string;
  legs: Pick<JointLeg, 'id' | 'tile' | 'army' | 'state'>[];
  follow?: true;
  held?: number;
}

export interface JointPrivateView {
  current: Pick<
    JointInvitation,
    'id' | 'start' | 'end' | 'parallel' | 'regional' | 'goal' | 'lead' | 'target' | 'wing'
  > | null;
  past: (Omit<JointResult, 'silent'> & { muted: boolean })[];
}

function invitationOf(w: World, side: string): JointInvitation | undefined {
  return w.tarrowen.joint.active.find((pair) => pair.side === side);
}

function humans(w: World, side: string): Commander[] {
  return w.players.filter(({ alliance }) => alliance === side);
}

/** Without any report from the host a seat counts as awake. */
function awake(w: World, p: Commander): boolean {
  return !p.resting && seatOnline(w, p.id) !== false;
}

function expired(w: World, pair: JointInvitation): boolean {
  return w.time >= pair.end || humans(w, pair.side).every(({ id }) => pair.skip.includes(id));
}

/** A move of the computer commander that humans of its alliance could accompany. `candidates` are ranked, best first. */
export function jointPlan(
  w: World,
  p: Commander,
  net: SupplyNetwork,
  candidates: readonly number[],
  preferred: number | null | undefined,
): JointPlan | null {
  const side = p.alliance;
  const best = candidates[0];
  if (!side || best === undefined || objectiveTile(w.tiles[best]) || postPriority(w, side, best)) return null;
  if (w.left < WINDOW + ROAD) return null;
  if (invitationOf(w, side) || (w.tarrowen.joint.next[side] ?? 0) > w.time) return null;
  if (!humans(w, side).some((human) => awake(w, human))) return null;

  const goal = preferred ?? null;
  const war = w.tarrowen.wars.find(
    ({ legacy, front, end, sides }) =>
      !legacy && front !== null && front === goal && end > w.time + WAR_MARGIN && sides.some(({ id }) => id === side),
  );
  if (war && goal !== null && holds(w, net, side, goal)) {
    const taken = war.sides.find(({ id }) => id === side)!.taken;
    return regionalPlan(w, candidates, goal, taken);
  }
  return roadPlan(w, net, side, candidates, goal);
}

/** Announces the plan once the computer's march has left. */
export function invite(w: World, p: Commander, plan: JointPlan, army: number, s: EngineServices): void {
  const side = p.alliance!;
  const { joint } = w.tarrowen;
  joint.active.push({
    id: `joint${++w.serial}`,
    side,
    start: w.time,
    end: w.time + WINDOW,
    goal: plan.goal,
    target: plan.target,
    parallel: plan.parallel,
    regional: plan.regional === true,
    ...(plan.before === undefined ? {} : { before: plan.before }),
    lead: { id: p.id, tile: plan.tile, army, state: 'moving' },
    wing: null,
    skip: [],
  });
  joint.next[side] = w.time + REST;
  const lead = sectorName(plan.tile, w.w);
  const target = sectorName(plan.target, w.w);
  for (const human of humans(w, side)) {
    if (!awake(w, human)) continue;
    s.report(
      w,
      human,
      `${p.name} avance sur ${lead}. Tu peux prendre ${target} dans Tarrowen. Aucune troupe envoyée sans ton ordre.`,
      `${p.name} is moving on ${lead}. You can take ${target} in Tarrowen. No troops sent without your order.`,
    );
  }
}

/** The computer's next move after a pair concluded: a sector that joins both captures, if that is no detour. */
export function followPlan(
  w: World,
  p: Commander,
  net: SupplyNetwork,
  candidates: readonly number[],
  preferred: number | null | undefined,
): FollowPlan | null {
  const side = p.alliance;
  const h = w.tarrowen.joint.history.find((result) => result.side === side);
  if (!side || !h?.wing || h.follow || w.time > h.at + FOLLOW) return null;
  if (preferred !== null && preferred !== undefined && preferred !== h.goal) return null;
  const linked = (tile: number) => holds(w, net, side, tile);
  if (player(w, h.wing.id)?.alliance !== side || linked(h.goal)) return null;

  const open = candidates.filter((tile) => safe(w, tile));
  const best = captures(w, net, side, open)(h.goal);
  if (!best.length) return null;
  const pair = [h.lead.tile, h.wing.tile];
  const meeting = pair.every(linked) ? open.filter((tile) => pair.every((leg) => distance(w, tile, leg) === 1)) : [];
  const bridge = captures(w, net, side, meeting)(h.goal);
  return { h, tile: bridge.length && bridge.length <= best.length ? bridge[0]! : best[0]! };
}

export function followMarch(w: World, p: Commander, { h, tile }: FollowPlan, army: number, s: EngineServices): void {
  h.follow = { id: p.id, tile, army, state: 'moving' };
  h.updated = w.time;
  const goal = sectorName(h.goal, w.w);
  const target = sectorName(tile, w.w);
  for (const human of humans(w, h.side)) {
    if (!awake(w, human) || h.silent?.includes(human.id)) continue;
    s.report(
      w,
      human,
      `${p.name} poursuit l’avancée vers ${goal} en visant ${target}.`,
      `${p.name} continues towards ${goal} by moving on ${target}.`,
    );
  }
}

/** The tile is offered to a human of the alliance, so its computers leave it alone. */
export function heldForPartner(w: World, side: string, tile: number): boolean {
  const pair = invitationOf(w, side);
  return pair !== undefined && pair.target === tile && !pair.wing && !expired(w, pair);
}

/** The alliance's computers wait for the outcome of a pair. */
export function awaitingPair(w: World, side: string): boolean {
  const pair = invitationOf(w, side);
  return Boolean(pair?.wing) && w.time < pair!.start + WINDOW + ROAD;
}

/** Makes a human's attack the wing of his alliance's open invitation on that tile. */
export function joinMarch(w: World, p: Commander, tile: number, army: number): void {
  const pair = p.bot || !p.alliance ? undefined : invitationOf(w, p.alliance);
  if (!pair || pair.wing || pair.target !== tile || pair.end <= w.time || pair.skip.includes(p.id)) return;
  pair.wing = { id: p.id, tile, army, state: 'moving' };
}

/** Ends the leg that matches an attack or its battle: won, lost, or withdrawn (null). */
export function finishMarch(
  w: World,
  operation: { id: string; army?: number; tile: number },
  won: boolean | null,
  warPoints = 0,
): void {
  const { active, history } = w.tarrowen.joint;
  const end = (leg: JointLeg | null | undefined): boolean => {
    if (leg?.state !== 'moving' || leg.id !== operation.id) return false;
    if (leg.army !== operation.army || leg.tile !== operation.tile) return false;
    leg.state = won === null ? 'withdrawn' : won ? 'won' : 'lost';
    if (warPoints) leg.warPoints = warPoints;
    return true;
  };
  for (const { lead, wing } of active) {
    end(lead);
    end(wing);
  }
  for (const result of history) if (end(result.follow)) result.updated = w.time;
}

/** A human declines his alliance's invitation. */
export function dismiss(w: World, p: Commander, id: string): boolean {
  const pair = p.alliance ? invitationOf(w, p.alliance) : undefined;
  if (!pair || pair.id !== id || pair.wing || expired(w, pair) || pair.skip.includes(p.id)) return false;
  pair.skip.push(p.id);
  return true;
}

/** Withdraws legs whose march has vanished, and concludes finished pairs. Runs in every slice. */
export function tick(w: World, s: EngineServices): void {
  const { active, history } = w.tarrowen.joint;
  for (const result of history) if (vanish(w, result.follow)) result.updated = w.time;
  if (!active.length) return;
  for (const pair of active) {
    vanish(w, pair.lead);
    vanish(w, pair.wing);
    if (pair.lead.state === 'moving' || pair.wing?.state === 'moving') continue;
    // A target behind a failed capture can no longer open.
    const hopeless = !pair.parallel && pair.lead.state !== 'won';
    if (pair.wing || hopeless || w.left <= 0 || expired(w, pair)) conclude(w, pair, s);
  }
}

/** Withdraws a moving leg that has neither march nor battle left. */
function vanish(w: World, leg: JointLeg | null | undefined): boolean {
  if (leg?.state !== 'moving') return false;
  const own = (operation: { id: string; army?: number; tile: number }) =>
    operation.id === leg.id && operation.army === leg.army && operation.tile === leg.tile;
  if (w.marches.some((m) => m.kind === 'attack' && own(m))) return false;
  if (w.battles.some((battle) => own(battle) && !battle.expedition && !battle.titan)) return false;
  leg.state = 'withdrawn';
  return true;
}

function conclude(w: World, pair: JointInvitation, s: EngineServices): void {
  const { joint } = w.tarrowen;
  const { id, side, goal, lead, wing, before, skip } = pair;
  const net = network(w);
  let held = 0;
  for (const leg of wing ? [lead, wing] : [lead]) {
    const ours = holder(net, w.tiles[leg.tile]) === side;
    leg.link = !ours ? 'outside' : net.linked.has(leg.tile) ? 'linked' : 'cut';
    if (leg.link === 'linked') held++;
  }
  const commander = player(w, lead.id);
  const reached = holds(w, net, side, goal);
  const open = !reached && commander !== undefined && s.targets(w, commander).includes(goal);
  const won = held === 2 && lead.state === 'won' && wing?.state === 'won';
  const posts = won && player(w, wing.id)?.alliance === side && offerPosts(w, pair, net, s);
  const after = missing(w, net, side, goal);
  joint.active = joint.active.filter((other) => other !== pair);
  joint.history.unshift({
    id,
    side,
    at: w.time,
    goal,
    lead,
    wing,
    held,
    reached,
    open,
    posts,
    ...(before === undefined ? {} : { before }),
    after,
    silent: skip,
  });
  joint.history.length = Math.min(joint.history.length, HISTORY);
  if (!wing) return;

  const sector = sectorName(goal, w.w);
  const [fr, en] = reached
    ? [`${sector} est reliée.`, `${sector} is linked.`]
    : open
      ? [`${sector} est accessible.`, `${sector} is accessible.`]
      : [`Poursuis la route vers ${sector}.`, `Continue towards ${sector}.`];
  for (const human of humans(w, side)) {
    if (skip.includes(human.id)) continue;
    s.report(
      w,
      human,
      `Offensive coordonnée · ${held}/2 secteurs reliés. ${fr}`,
      `Joint offensive · ${held}/2 sectors linked. ${en}`,
    );
  }
}

export function privateJoint(w: World, p: Commander): JointPrivateView | null {
  const side = p.alliance;
  if (!side) return null;
  const pair = invitationOf(w, side);
  const past = w.tarrowen.joint.history
    .filter((result) => result.side === side && result.wing)
    .slice(0, SHOWN)
    .map(({ silent, ...result }) => ({ ...result, muted: silent?.includes(p.id) === true }));
  let current: JointPrivateView['current'] = null;
  if (pair && !pair.skip.includes(p.id)) {
    const { id, start, end, parallel, regional, goal, lead, target, wing } = pair;
    current = { id, start, end, parallel, regional, goal, lead, target, wing };
  }
  return current || past.length ? { current, past } : null;
}

/** What everybody may see: moves that have left. Targets, goals and declines stay private. */
export function publicJoint(w: World): JointPublicRow[] {
  const legs = (...moves: (JointLeg | null)[]) =>
    moves.filter((leg) => leg !== null).map(({ id, tile, army, state }) => ({ id, tile, army, state }));
  const { active, history } = w.tarrowen.joint;
  const rows: JointPublicRow[] = active.map(({ id, side, lead, wing }) => ({ id, side, legs: legs(lead, wing) }));
  for (const { id, side, at, lead, wing, held, follow, updated } of history) {
    if (!wing) continue;
    if (follow && w.time - (updated ?? at) < RECENT) {
      rows.push({ id: `${id}f`, side, legs: legs(follow), follow: true, held });
    } else if (w.time - at < RECENT) {
      rows.push({ id, side, legs: legs(lead, wing), held });
    }
  }
  return rows;
}

/** Creates a missing board, else checks it. */
export function check(w: World): void {
  w.tarrowen.joint ??= { active: [], history: [], next: {} };
  if (!soundBoard(w)) throw new Error('Invalid Varrow joint offensive');
}

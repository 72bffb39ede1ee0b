/*
 * Runs cargo missions from order to delivery. An order puts a truck on the shared board or sets an
 * interceptor on one, and each adds a march that carries the truck's id. The tick then starts
 * duels at contact, settles them, delivers what is left and gives the computer rivals their turns.
 * Board entry and march must stay in step, because the entry holds cargo and duel while the march
 * holds the position on the road. The view gives a commander the same state with lineups reduced
 * to ratings.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import { protectedPair } from '../../alliance/embassy/pacts.ts';
import * as drone from '../../progression/drone/rules.ts';
import { player } from '../../ground/lookups.ts';
import { mix } from '../../../../shared/random-stream.ts';
import type { March } from '../../battles/march/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { learning } from '../../numbers/rivals/pacing.ts';
import type { EngineServices } from '../../engine/services.ts';
import { sideOf } from '../../ground/sides.ts';
import { frame, lineup, newestOf, play, rating, toTick } from '../league/engine.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import {
  CYCLE,
  DUEL,
  GOODS,
  HISTORY,
  METAL_PER_PART,
  RAIDER_GRADE,
  REPLAYS,
  REROLLS,
  REST,
  RIVAL_TROOPS,
  TOO_LATE,
  TROOPS,
  TURN,
} from './tables.ts';
import { garageOf, goodsOf, fresh, offers, pool, share, sync, tooYoung } from './offers.ts';
import { marchOf, position } from './road.ts';
import type { ArenaFrame, ArenaMatch, ArenaOrder } from '../league/records.ts';
import type { Cargo, FreightBoard, FreightPrivateView, FreightTruck, RaidRefusal } from './records.ts';

export { fresh, pool } from './offers.ts';
export { position } from './road.ts';
export { check } from './save-check.ts';

interface FreightOrder extends ArenaOrder {
  type: string;
  army?: number;
}

/** Seconds from an interceptor's departure to its contact with a truck. */
const eta = (p: Commander) => Math.max(12, 20 - Math.floor(garageOf(p) / 2));

/**
 * A commander has one mission at a time, as owner or as interceptor. Delivery or recall of the
 * truck ends the owner's, and release ends the interceptor's.
 */
const missionOf = (w: World, id: string) => pool(w).trucks.find((x) => x.owner === id || x.raider === id);

/**
 * The first match wins, so lasting obstacles such as an alliance are reported before passing ones
 * such as rest. The empty string means allowed, which lets callers test the result as a boolean.
 */
function reason(w: World, p: Commander, x: FreightTruck): RaidRefusal {
  const owner = player(w, x.owner);
  if (x.owner === p.id) return 'self';
  if (p.alliance && owner?.alliance === p.alliance) return 'ally';
  if (owner && protectedPair(w, sideOf(p), sideOf(owner))) return 'truce';
  if (x.spent) return 'hit';
  if (x.raider !== null || missionOf(w, p.id) || fresh(p).ready > w.time || tooYoung(p)) return 'busy';
  return x.end - w.time <= TOO_LATE ? 'late' : '';
}

export function order(w: World, p: Commander, a: FreightOrder, s: EngineServices): boolean {
  // Duel moves come before the checks below, since a commander in a duel has a mission and would
  // be refused there.
  if (a.type === 'freightPlay') return play(w, p, missionOf(w, p.id)?.fight, a);
  if (tooYoung(p)) return false;
  // Syncing first means the redraw limit is checked against this cycle's count, not an earlier
  // one.
  const record = sync(w, p);
  if (a.type === 'freightRoll') {
    if (record.roll >= REROLLS) return false;
    record.roll += 1;
    // Used slots belong to the old draw. The new one has a different seed and fresh ids, so all
    // its slots are open.
    record.used = [];
    return true;
  }
  const { army } = a;
  if (missionOf(w, p.id) || record.ready > w.time || !isWhole(army, 0, 2)) return false;
  if (!s.canSend(w, p, army) || s.free(w, p) < TROOPS) return false;
  if (a.type === 'freightSend') return send(w, p, a.id, army, s);
  return a.type === 'freightRaid' && raid(w, p, a.id, army, s);
}

/** Sends the five troops of a mission; the march is the newest of the world. */
function depart(w: World, p: Commander, tile: number, kind: March['kind'], army: number, s: EngineServices): March {
  // The new march is read back from the end of the list, so nothing may add another between these
  // two lines.
  s.march(w, p, p.home, tile, kind, army, TROOPS);
  return w.marches.at(-1)!;
}

function send(w: World, p: Commander, id: string | undefined, army: number, s: EngineServices): boolean {
  const offer = offers(w, p).find((o) => o.id === id);
  // The id is compared with a freshly computed board. It contains both building levels, so an id
  // taken before an upgrade no longer matches. The world must also last more than a second beyond
  // the delivery.
  if (!offer || w.left <= offer.seconds + 1) return false;
  const { grade, tile, loot } = offer;
  const team = lineup(p, army, s);
  const end = w.time + offer.seconds;
  sync(w, p).used.push(offer.id);
  w.serial += 1;
  const truck = `truck${w.serial}`;
  // The march gets the offer's own end, so it arrives at the moment the truck is delivered. The
  // truck id is what marchOf searches for later.
  Object.assign(depart(w, p, tile, 'freight', army, s), { truck, grade, end });
  pool(w).trucks.push({
    id: truck,
    owner: p.id,
    tile,
    grade,
    end,
    loot,
    team,
    raider: null,
    contact: null,
    spent: false,
    robbed: false,
  });
  return true;
}

function raid(w: World, p: Commander, id: string | undefined, army: number, s: EngineServices): boolean {
  const x = pool(w).trucks.find((truck) => truck.id === id);
  if (!x || reason(w, p, x)) return false;
  // The delay depends on the raider's garage: 20 seconds at level 0, 18 at level 5 and never under
  // 12.
  const contact = w.time + eta(p);
  x.raider = p.id;
  x.contact = contact;
  x.rivals = lineup(p, army, s);
  // The march lasts past contact by DUEL, while contact itself is kept apart because position
  // steers by it.
  const march = { truck: x.id, grade: RAIDER_GRADE, carrier: x.owner, contact, end: contact + DUEL };
  Object.assign(depart(w, p, x.tile, 'intercept', army, s), march);
  const fr = 'Interception en approche · Ouvre Transports';
  note(w, x.owner, fr, 'Interception incoming · Open Freight', s);
  return true;
}

/** Sends a march home from where it is on the road; its commander rests before the next mission. */
function goHome(w: World, m: March, s: EngineServices): void {
  // The position is taken while the outbound march is still listed; an interceptor's also needs
  // the truck's march to be there.
  const { x, y } = position(w, m, w.time);
  s.sendHome(w, m);
  Object.assign(w.marches.at(-1)!, { returnX: x, returnY: y });
  const p = player(w, m.id);
  if (p) fresh(p).ready = w.time + REST;
}

/** Calls a truck or an interceptor back. A recalled truck loses its cargo. */
export function recall(w: World, m: March, s: EngineServices): boolean {
  const board = pool(w);
  const x = board.trucks.find((truck) => truck.id === m.truck);
  if (!x || x.spent || x.fight) return false;
  if (m.kind === 'freight') {
    // With an interceptor on its way the owner can no longer withdraw. The interceptor may still
    // turn back, but only before contact.
    if (x.raider !== null) return false;
    board.trucks = board.trucks.filter((truck) => truck !== x);
  } else {
    if (x.contact === null || w.time >= x.contact) return false;
    release(x);
  }
  goHome(w, m, s);
  return true;
}

/** The truck drives on without its interceptor. */
function release(x: FreightTruck): void {
  // The spent flag stays as it is: after a recall the truck can be chased again, after a duel it
  // cannot.
  x.raider = null;
  x.contact = null;
  delete x.rivals;
  delete x.fight;
}

export function tick(w: World, s: EngineServices): void {
  const board = pool(w);
  if (w.time >= board.think) {
    board.think = w.time + TURN;
    rivalTurn(w, board, s);
  }
  if (!board.trucks.length) return;
  // A delivery replaces the board's list instead of editing it, so this loop keeps walking the old
  // array and skips no truck. The duel step runs first, so a robbery settled in this tick reduces
  // what is delivered.
  for (const x of board.trucks) {
    if (x.contact !== null && w.time >= x.contact) duel(w, x, s);
    if (w.time >= x.end) deliver(w, x, s);
  }
}

function duel(w: World, x: FreightTruck, s: EngineServices): void {
  // The match is created once, on the first tick at or after contact. Its start is the contact
  // time, so a late tick does not shift the duel.
  x.fight ??= meet(w, x);
  const f = frame(x.fight, toTick(w, x.fight));
  if (f.winner !== null) settle(w, x, x.fight, f, s);
}

function meet(w: World, x: FreightTruck): ArenaMatch {
  w.serial += 1;
  // The interceptor is side 0 here and in teams, which is why winner 0 means a robbery when the
  // duel is settled.
  const ids: [string, string] = [x.raider!, x.owner];
  return {
    id: `cargo${w.serial}`,
    cargo: true,
    ids,
    names: [player(w, ids[0])?.name ?? '', player(w, ids[1])?.name ?? ''],
    stage: 0,
    start: x.contact!,
    teams: [x.rivals!, x.team],
    log: [],
  };
}

function settle(w: World, x: FreightTruck, fight: ArenaMatch, f: ArenaFrame, s: EngineServices): void {
  const board = pool(w);
  const raider = x.raider!;
  fight.end = f.tick;
  fight.winner = f.winner!;
  x.spent = true;
  if (f.winner === 0) {
    x.robbed = true;
    const taken = rob(x);
    const p = player(w, raider);
    if (p) {
      fresh(p).raids += 1;
      credit(p, taken);
    }
    const { fr, en } = summary(taken);
    note(w, raider, `Interception réussie · ${fr}`, `Interception won · ${en}`, s);
    const frOwner = 'Cargaison réduite · Le camion poursuit sa route';
    note(w, x.owner, frOwner, 'Cargo reduced · The truck is still moving', s);
  } else {
    note(w, raider, 'Interception repoussée', 'Interception repelled', s);
    note(w, x.owner, 'Cargaison protégée', 'Cargo protected', s);
  }
  board.archive = newestOf([fight, ...board.archive], w.players, REPLAYS);
  // The march goes home before release, and the archive already holds the match when release
  // removes it from the truck.
  const march = marchOf(w, x, 'intercept');
  if (march) goHome(w, march, s);
  release(x);
}

/** Takes the interceptor's share of each good off the truck. */
function rob(x: FreightTruck): Cargo {
  const taken: Cargo = {};
  for (const [good, amount] of goodsOf(x.loot)) {
    taken[good] = share(amount);
    // What remains is the amount minus the same rounded share, so both parts add up to the
    // original. The entries were copied out beforehand, so changing the cargo does not disturb the
    // loop.
    x.loot[good] = amount - share(amount);
  }
  return taken;
}

function deliver(w: World, x: FreightTruck, s: EngineServices): void {
  const board = pool(w);
  const p = player(w, x.owner);
  // Without a commander nothing is credited, yet the truck still leaves the board.
  if (p) {
    credit(p, x.loot);
    fresh(p).delivered += 1;
    const { fr, en } = summary(x.loot);
    note(w, x.owner, `Livraison · ${fr}`, `Delivery · ${en}`, s);
  }
  const march = marchOf(w, x, 'freight');
  if (march) goHome(w, march, s);
  board.trucks = board.trucks.filter((truck) => truck !== x);
}

function credit(p: Commander, loot: Cargo): void {
  for (const [good, amount] of goodsOf(loot)) {
    // Parts are not a plain stock. A bot gets metal for them, while others have them added to the
    // drone, which drone.fresh must prepare first.
    if (good !== 'parts') p[good] += amount;
    else if (p.bot) p.metal += METAL_PER_PART * amount;
    else {
      drone.fresh(p);
      p.drone!.parts += amount;
    }
  }
}

function summary(loot: Cargo): { fr: string; en: string } {
  // A good that was robbed down to zero is left out rather than listed as +0.
  const goods = goodsOf(loot).filter(([, amount]) => amount);
  const list = (lang: 'fr' | 'en') => goods.map(([good, amount]) => `+${amount} ${GOODS[good][lang]}`).join(' · ');
  return { fr: list('fr'), en: list('en') };
}

/** Tells a human what happened on the road, and writes it into his freight book. */
function note(w: World, id: string, fr: string, en: string, s: EngineServices): void {
  // Only members of w.players are looked up, so for any other id this does nothing.
  const p = w.players.find((q) => q.id === id);
  if (!p) return;
  const record = fresh(p);
  record.history = [{ at: w.time, fr, en }, ...record.history].slice(0, HISTORY);
  s.report(w, p, fr, en);
}

/** One computer rival in turn goes after a truck or sends one of its own. Draws nothing from the world's stream. */
function rivalTurn(w: World, board: FreightBoard, s: EngineServices): void {
  // Leaving here does not use up a turn number, so the rotation waits until some player has
  // outgrown tooYoung.
  if (!w.bots?.length || w.players.every(tooYoung)) return;
  const { turn } = board;
  board.turn += 1;
  const p = inTurn(w.bots, turn);
  if (missionOf(w, p.id) || fresh(p).ready > w.time || s.free(w, p) < RIVAL_TROOPS) return;
  const army = [1, 2, 0].find((n) => s.canSend(w, p, n));
  if (army === undefined) return;

  const target = board.trucks.find((x) => !learning(w, player(w, x.owner)) && !reason(w, p, x));
  // The raid is tried when the mixed number divides by three. If the order is refused, the rival
  // goes on to consider a truck of its own.
  if (target && mix(turn + w.seed) % 3 === 0 && order(w, p, { type: 'freightRaid', id: target.id, army }, s)) return;
  // A missing alliance counts as null on both sides, so an unallied rival is held back by a truck
  // of any unallied owner.
  const allied = board.trucks.some((x) => (player(w, x.owner)?.alliance ?? null) === (p.alliance ?? null));
  if (allied) return;
  const choice = offers(w, p);
  // With no offers left the index is NaN and the result undefined, which the next line skips.
  const offer = choice[mix(turn + 17) % choice.length];
  if (offer) order(w, p, { type: 'freightSend', id: offer.id, army }, s);
}

export function view(w: World, p: Commander, s: EngineServices): FreightPrivateView {
  const board = pool(w);
  // Building a view can write: sync may create the record or move it to a new cycle. That keeps
  // refreshAt and rerolls in line with the offers shown.
  const record = sync(w, p);
  const own = missionOf(w, p.id);
  const understaffed = s.free(w, p) < TROOPS;
  return {
    offers: offers(w, p),
    refreshAt: (record.cycle + 1) * CYCLE,
    rerolls: REROLLS - record.roll,
    ready: record.ready,
    trucks: board.trucks.map((x) => ({
      id: x.id,
      owner: x.owner,
      grade: x.grade,
      tile: x.tile,
      end: x.end,
      loot: x.loot,
      power: rating(x.team),
      raider: x.raider,
      contact: x.contact,
      robbed: x.robbed,
      spent: x.spent,
      reason: reason(w, p, x),
    })),
    own: own?.id ?? null,
    fight: own?.fight ?? null,
    replays: board.archive.filter((g) => g.ids.includes(p.id)).slice(0, REPLAYS),
    history: record.history,
    delivered: record.delivered,
    raids: record.raids,
    teams: [0, 1, 2].map((army) => ({
      army,
      power: rating(lineup(p, army, s)),
      blocked: understaffed || !s.canSend(w, p, army),
      eta: eta(p),
    })),
  };
}

/*
 * Turns the orders of commanders into changes of the breaches in the world: opening and joining
 * one, using powers, recalling an army and paying out at the close. An order first finds the
 * breach that concerns its sender, then the sender's place among the defenders, and is refused
 * when either does not fit. Each defender is tied to a march by a shared key, so that its army can
 * be found again on the road or at the wall. Powers are timed by the breach's own clock, rests
 * between breaches by the world's.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import type { March } from '../../battles/march/rules.ts';
import { pick, teamOf } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import {
  BARRIER,
  type BreachPower,
  COST,
  ENERGY,
  FREEZE,
  HISTORY,
  LANES,
  LIMIT,
  MAX_EFFECTS,
  MAX_ENERGY,
  POWER_REST,
  PREP,
  PULSE,
  REFILL,
  REPAIR,
  START_REST,
  STARTING_LANES,
  TIERS,
  WALL,
  WAVES,
} from './tables.ts';
import type {
  Breach,
  BreachDefender,
  BreachEffectKind,
  BreachEnemy,
  BreachMarker,
  BreachView,
  DefenseRecord,
  DefenseResult,
} from './records.ts';

interface DefenseOrder {
  type: string;
  id?: string;
  army?: number;
  count?: number;
  tier?: number;
  lane?: number;
  kind?: string;
}

/**
 * Creates the record on first use and keeps it on the commander, so callers hold the stored object
 * itself and may write into it.
 */
export function fresh(p: Pick<Commander, 'defenseRecord'>): DefenseRecord {
  return (p.defenseRecord ??= { best: [0, 0, 0], ready: 0, history: [] });
}

export function open(w: Pick<World, 'breaches' | 'players'>): void {
  w.breaches ??= [];
  for (const p of w.players) fresh(p);
}

/** The breach that concerns a commander: its own, or its alliance's. */
function find(w: Pick<World, 'breaches'>, p: Pick<Commander, 'id' | 'alliance'>): Breach | undefined {
  // Two commanders without an alliance would match on their empty values, so the alliance counts
  // only when there is one.
  return w.breaches.find((b) => b.host === p.id || (Boolean(p.alliance) && b.alliance === p.alliance));
}

const defender = (b: Breach | undefined, id: string) => b && pick(b.units, id);

/**
 * Opening requires that no breach concerns the sender. Every other order must name the breach it
 * was meant for, so one that comes late cannot touch a later breach. Joining is handled before the
 * search for a defender, because whoever joins is not one yet.
 */
export function order(w: World, p: Commander, a: DefenseOrder, s: EngineServices): boolean {
  const b = find(w, p);
  if (a.type === 'breachStart') return !b && start(w, p, a, s);
  if (!b || b.id !== a.id) return false;
  if (a.type === 'breachJoin') return join(w, p, b, a.army, a.count, s);
  const u = defender(b, p.id);
  if (!u) return false;
  if (a.type === 'breachBot') {
    if (b.host !== p.id || b.units.some((unit) => unit.bot)) return false;
    return inviteRival(w, b, s) || tell(w, p, 'Aucune armée IA disponible.', 'No AI army available.');
  }
  if (a.type === 'breachPower') return power(b, u, a.kind);
  if (a.type === 'breachAuto') {
    u.auto = !u.auto;
    return true;
  }
  if (a.type !== 'breachLane' || !isWhole(a.lane, 0, LANES - 1)) return false;
  u.lane = a.lane;
  // Without this the lane chosen by hand would not count as a focus; `breachAuto` can switch it
  // back later.
  u.auto = false;
  return true;
}

export function start(w: World, p: Commander, { army, count, tier }: DefenseOrder, s: EngineServices): boolean {
  const record = fresh(p);
  // A breach may last LIMIT seconds, so a season with no more than that left cannot hold one.
  if (p.bot || record.ready > w.time || w.left <= LIMIT || !isWhole(tier, 1, TIERS.length)) return false;
  // `best` starts with the first tier at index 0: opening tier 2 looks at `best[0]`, which must
  // show all waves.
  if (tier > 1 && record.best[tier - 2] !== WAVES) return false;
  const b: Breach = {
    id: `bd${w.serial + 1}`,
    host: p.id,
    alliance: p.alliance || null,
    tile: p.home,
    tier,
    time: w.time,
    start: w.time,
    end: w.time + LIMIT,
    wave: 0,
    cleared: 0,
    next: w.time + PREP,
    spawned: 0,
    energy: ENERGY,
    hp: WALL,
    max: WALL,
    freezeUntil: 0,
    barriers: Array.from({ length: LANES }, () => 0),
    units: [],
    enemies: [],
    effects: [],
    schedule: [],
    kills: 0,
    serial: 0,
  };
  // The host joins before the breach enters the world's list, so a refused army leaves no breach
  // without defenders behind.
  if (!join(w, p, b, army, count, s)) return false;
  w.serial += 1;
  w.breaches.push(b);
  for (const q of w.players) {
    // The breach must already be listed here, since `find` is what tells whom it concerns.
    if (q === p || find(w, q) !== b) continue;
    tell(w, q, `${p.name} ouvre une brèche · assaut dans ${PREP} s`, `${p.name} opens a breach · assault in ${PREP} s`);
  }
  return true;
}

/** Sends an army to the breach. The host's own takes the road too. */
function join(
  w: World,
  p: Commander,
  b: Breach,
  army: number | undefined,
  count: number | undefined,
  s: EngineServices,
): boolean {
  // One army for each commander, and none once the last wave has begun.
  if (defender(b, p.id) || b.wave >= WAVES || !isWhole(army, 0, 2) || !s.canSend(w, p, army)) return false;
  if (!isWhole(count, 5, s.free(w, p))) return false;
  s.march(w, p, p.home, b.tile, 'breach', army, count);
  // Relies on `s.march` having just put its march at the end of the list; nothing may add another
  // in between.
  const m = w.marches.at(-1)!;
  m.breach = b.id;
  const strength = s.strength(p, army, count, m.roster);
  // A strength of 400 gives a power of 1.35 × 20 = 27, and four times that strength, 1600, only
  // 54. Very weak armies still get 4.
  b.units.push({
    id: p.id,
    key: m.key,
    army,
    name: p.name,
    color: p.color,
    heroes: [...teamOf(p, army)],
    bot: Boolean(p.bot),
    // The root keeps one veteran army from carrying the whole defence.
    power: Math.max(4, Math.round(1.35 * Math.sqrt(strength))),
    lane: inTurn(STARTING_LANES, b.units.length),
    arrived: false,
    skipped: b.cleared,
    eta: m.end,
    auto: true,
    next: w.time,
    ready: 0,
    damage: 0,
    shot: null,
  });
  return true;
}

/** Brings the first allied computer commander that can spare an army; one a breach. */
function inviteRival(w: World, b: Breach, s: EngineServices): boolean {
  for (const p of w.bots ?? []) {
    if (find(w, p) !== b) continue;
    // With nine free troops the half is 4, below the five that `join` demands, so such a commander
    // is passed over; ten are enough.
    const count = Math.min(25, Math.floor(s.free(w, p) / 2));
    for (const army of [0, 1, 2]) if (join(w, p, b, army, count, s)) return true;
  }
  return false;
}

/** A defender's march arrives: it takes its place at the wall. */
export function station(w: World, m: March): boolean {
  const b = w.breaches.find((other) => other.id === m.breach);
  const u = defender(b, m.id);
  if (!b || !u) return false;
  u.arrived = true;
  u.next = w.time;
  // Waves before the arrival are not paid, but the one under way is. Arriving in wave 5 with 3
  // cleared skips 4; before the first wave the result is 0.
  u.skipped = Math.max(b.cleared, b.wave - 1);
  // It stays a little longer than the breach can last, so that only the close sends it home.
  w.marches.push({ ...m, kind: 'bastion', from: b.tile, start: w.time, end: b.start + LIMIT + 2 });
  return true;
}

function sendHome(w: World, u: BreachDefender, s: EngineServices): void {
  // The key stays the same from the road to the wall, so either kind of march may be the one to
  // send back.
  const m = w.marches.find((other) => other.key === u.key && (other.kind === 'breach' || other.kind === 'bastion'));
  if (m) s.sendHome(w, m);
}

/** Recalls a defender, who leaves unpaid; a host that leaves ends the breach for everybody. */
export function leaveDefense(w: World, m: March, s: EngineServices): boolean {
  const b = w.breaches.find((other) => other.id === m.breach);
  const u = defender(b, m.id);
  if (!b || !u) return false;
  sendHome(w, u, s);
  // Must come before the close, which would otherwise send this army home again and pay its owner.
  b.units = b.units.filter((other) => other !== u);
  if (u.id === b.host) {
    const host = pick(w.players, u.id);
    if (host) fresh(host).ready = w.time + START_REST;
    close(w, b, s, false);
  }
  return true;
}

export function fx(
  b: Pick<Breach, 'time' | 'effects'>,
  kind: BreachEffectKind,
  lane: number,
  y: number,
  amount: number,
): void {
  b.effects.push({ at: b.time, kind, lane, y, amount });
  // The oldest effect gives way, which keeps the list within the length that the save check
  // accepts.
  if (b.effects.length > MAX_EFFECTS) b.effects.shift();
}

/** A defender strikes an enemy; a kill refills the shared energy. */
export function damage(b: Breach, u: BreachDefender, e: BreachEnemy, n: number): void {
  // Only what the enemy still had counts: a blow of 50 on 30 hit points adds 30 to the defender's
  // damage. An enemy already at zero gives nothing, so no kill is counted twice.
  const amount = Math.min(n, e.hp);
  if (!amount) return;
  e.hp -= amount;
  u.damage += amount;
  fx(b, e.hp > 0 ? 'hit' : 'kill', e.lane, e.y, amount);
  if (e.hp > 0) return;
  b.kills += 1;
  b.energy = Math.min(MAX_ENERGY, b.energy + (e.boss ? REFILL.boss : REFILL.common));
}

/** Uses one of the four powers on the defender's lane. Its price is taken after what its kills bring. */
export function power(b: Breach, u: BreachDefender, kind: string | undefined): boolean {
  // Asks for an own key, so that inherited names such as `toString` do not pass as powers.
  if (kind === undefined || !Object.hasOwn(COST, kind)) return false;
  const key = kind as BreachPower;
  // The power itself must stay last: it changes the breach as soon as it is called. When it
  // answers false, neither energy nor rest is spent.
  if (!u.arrived || u.ready > b.time || b.energy < COST[key] || !POWERS[key](b, u)) return false;
  b.energy -= COST[key];
  u.ready = b.time + POWER_REST;
  return true;
}

/**
 * Each power answers false before changing anything if it would have no use now.
 */
const POWERS: Record<BreachPower, (b: Breach, u: BreachDefender) => boolean> = {
  wall(b, u) {
    if (b.barriers[u.lane]! >= BARRIER.refusedFrom) return false;
    b.barriers[u.lane] = Math.min(BARRIER.max, b.barriers[u.lane]! + BARRIER.gain);
    fx(b, 'wall', u.lane, 0.97, BARRIER.gain);
    return true;
  },
  heal(b) {
    const gain = Math.min(REPAIR, b.max - b.hp);
    if (gain <= 0) return false;
    b.hp += gain;
    fx(b, 'heal', 1, 1, gain);
    return true;
  },
  freeze(b) {
    if (b.freezeUntil > b.time || !b.enemies.some((e) => e.hp > 0)) return false;
    b.freezeUntil = b.time + FREEZE;
    fx(b, 'freeze', 1, 0.45, FREEZE);
    return true;
  },
  blast(b, u) {
    const struck = b.enemies.filter((e) => e.lane === u.lane && e.hp > 0);
    if (!struck.length) return false;
    // The share is taken from full health, not from what is left, and rounded up.
    for (const e of struck) damage(b, u, e, Math.ceil(e.max * (e.boss ? PULSE.boss : PULSE.common)));
    b.enemies = b.enemies.filter((e) => e.hp > 0);
    fx(b, 'blast', u.lane, 0.5, struck.length);
    return true;
  },
};

/** Ends a breach: every army walks home, every human defender is paid for the waves since its arrival. */
export function close(w: World, b: Breach, s: EngineServices, won: boolean): void {
  for (const u of b.units) {
    sendHome(w, u, s);
    const p = u.bot ? undefined : pick(w.players, u.id);
    if (p) pay(w, b, u, p, s, won);
  }
  w.breaches = w.breaches.filter((other) => other !== b);
}

function pay(w: World, b: Breach, u: BreachDefender, p: Commander, s: EngineServices, won: boolean): void {
  const { tier } = b;
  const record = fresh(p);
  // A lost defence never counts as all waves. Out of ten, losing with 7 cleared after skipping 3
  // gives 4; losing with 3 cleared after skipping 4 would give −1 and becomes 0.
  const completed = Math.max(0, (won ? WAVES : Math.min(WAVES - 1, b.cleared)) - u.skipped);
  const eligible = u.damage > 0;
  // Has to be read before `best` is raised below, or no victory would ever be the first.
  const first = eligible && won && completed === WAVES && record.best[tier - 1]! < WAVES;
  let loot: DefenseResult['loot'] = {};
  if (eligible) {
    // A first victory over ten waves on tier 2 brings 320 food, 380 metal, 20 + 48 = 68 cores and
    // 4 tickets.
    const prize = {
      food: 16 * completed * tier,
      metal: 19 * completed * tier,
      cores: completed * tier + (first ? 24 * tier : 0),
      tickets: won && completed > 0 ? (first ? 4 : 1) : 0,
    };
    p.food += prize.food;
    p.metal += prize.metal;
    p.cores += prize.cores;
    p.tickets += prize.tickets;
    loot = prize;
    record.best[tier - 1] = Math.max(record.best[tier - 1]!, completed);
    s.experience(p, u.heroes, 3 * completed * tier);
    if (completed > 0) s.missionEvent(w, p, 'defended', completed);
    s.score(w, p, completed * tier);
  }
  // The rest applies to those who dealt no damage as well.
  record.ready = w.time + START_REST;
  const { skipped, damage: dealt } = u;
  const result = { at: w.time, won, tier, completed, skipped, damage: dealt, kills: b.kills, loot, first };
  // Newest first; the screens take the first entry for the latest result.
  record.history = [result, ...record.history].slice(0, HISTORY);
  s.report(
    w,
    p,
    `Brèche · ${completed}/${WAVES} vagues · ${dealt} dégâts`,
    `Breach · ${completed}/${WAVES} waves · ${dealt} damage`,
  );
}

/** What everybody sees of the breaches on the map. */
export function markers(w: Pick<World, 'breaches'>): BreachMarker[] {
  return w.breaches.map(({ id, tile, host, wave, tier, hp, max, units }) => ({
    id,
    tile,
    host,
    wave,
    tier,
    hp,
    max,
    count: units.length,
  }));
}

export function view(w: World, p: Commander): BreachView {
  const record = fresh(p);
  const b = find(w, p);
  if (!b) return { record };
  // The schedule of coming enemies stays out of what players receive.
  const { schedule: _hidden, ...live } = b;
  return { record, live };
}

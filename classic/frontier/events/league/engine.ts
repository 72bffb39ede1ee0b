import { inTurn } from '../../../../shared/arithmetic.ts';
import { powerOf, POWERS } from '../../battles/powers/tables.ts';
import type { Commander, World } from '../../ground/records.ts';
import { route } from '../../missions/journeys/rules.ts';
import * as heirlooms from '../../progression/heirlooms/rules.ts';
import { heroSkill, mastery } from '../../progression/hero-mastery/rules.ts';
import * as laurels from '../laurels/rules.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { EVENT_AGE, EVENTS, INPUTS, LATE, LIMIT, MANUAL, TICKS_PER_SECOND } from './tables.ts';
import type {
  ArenaEvent,
  ArenaFighter,
  ArenaFrame,
  ArenaInput,
  ArenaInputKind,
  ArenaMatch,
  ArenaOrder,
  ArenaServices,
  ArenaSide,
  ArenaUnit,
  LeagueBoard,
  LeagueRecord,
} from './records.ts';

/** The 30 heroes in the order from which stages and trials pick their rivals. */
export const ARENA_HEROES = Object.keys(POWERS);

export const isArenaHero = (id: unknown): id is string => typeof id === 'string' && Object.hasOwn(POWERS, id);

/** The league record, created when absent. */
export function fresh(p: { league?: LeagueRecord }): LeagueRecord {
  return (p.league ??= { cleared: 0, wins: 0, losses: 0, draws: 0 });
}

/** The arena, created when absent. */
export function pool(w: { league?: LeagueBoard }): LeagueBoard {
  return (w.league ??= { live: [], invitations: [], archive: [] });
}

interface FighterStats {
  hp: number;
  attack: number;
  skill: number;
  path?: ArenaFighter['path'];
}

// The order of the factors is part of the rule: host and phones must round to the same integers.
function fighter(id: string, slot: number, stats: FighterStats, s: Pick<ArenaServices, 'heroes'>): ArenaFighter {
  const front = slot < 2;
  const { branch } = s.heroes[id]!;
  return {
    id,
    branch,
    hp: Math.round(305 * stats.hp * (front ? 1.18 : 1) * (branch === 'guard' ? 1.25 : 1)),
    attack: Math.round(37 * stats.attack * (branch === 'assault' ? 1.15 : 1) * (front ? 1 : 1.08)),
    skill: Math.round(stats.skill * 100),
    path: stats.path ?? '',
    tempo: branch === 'scout' ? 10 : 12,
  };
}

/** The frozen lineup of one of a commander's formations. */
export function lineup(p: Commander, army: number, s: ArenaServices): ArenaFighter[] {
  const ids = p.formations[army] ?? [];
  return ids.length ? squad(p, ids, s) : [];
}

/** What a lineup needs to know of its commander; the phone knows as much of its own. */
export type Recruiter = Omit<Commander, 'siegeLosses'>;

/** The frozen lineup of any heroes of a commander, as if they were a formation. */
export function squad(p: Recruiter, ids: readonly string[], s: ArenaServices): ArenaFighter[] {
  const formation = s.effects(ids);
  const branches = formation.branches.reduce((sum, { percent }) => sum + percent / 200, 0);
  const bond = 0.05 * formation.bonds.length + branches;
  return ids.map((id, slot) => {
    const base =
      1 + 0.035 * ((p.heroes[id] ?? 0) - 1) + 0.095 * ((p.stars[id] ?? 0) - 1) + 0.024 * mastery(p, id) + bond;
    const stats = {
      hp: (base + 0.055 * (p.armor[id] ?? 0) + formation.front / 200) * (1 + 0.07 * heirlooms.stat(p, id, 'ward')),
      attack: (base + 0.055 * (p.gear[id] ?? 0) + formation.attack / 200) * (1 + 0.07 * heirlooms.stat(p, id, 'force')),
      skill: (1 + 0.06 * (p.skills[id] ?? 0) + 0.025 * (p.scanner[id] ?? 0)) * heroSkill(p, id),
      path: route(p, id),
    };
    const built = fighter(id, slot, stats, s);
    const medal = laurels.rank(p, id);
    if (medal > 0) {
      built.medal = medal;
      built.dressed = laurels.dressed(p, id);
      built.hp = Math.round(built.hp * (1 + 0.03 * medal));
    }
    const heir = heirlooms.rank(p, id);
    if (heir > 0) built.heir = heir;
    return built;
  });
}

/** The computer's lineup of a stage, with its own choice of heroes or the given one. */
export function opponent(
  stage: number,
  s: Pick<ArenaServices, 'heroes'>,
  roster: readonly string[] = stageHeroes(stage),
): ArenaFighter[] {
  const scale = (0.77 + 0.032 * stage + 0.00245 * stage * stage) * (stage % 5 === 0 ? 1.06 : 1);
  const stats = { hp: scale, attack: scale, skill: 1 + 0.021 * stage };
  return roster.map((id, slot) => fighter(id, slot, stats, s));
}

function stageHeroes(stage: number): string[] {
  const count = Math.min(5, 2 + Math.floor((stage + 1) / 7));
  return Array.from({ length: count }, (_, i) => inTurn(ARENA_HEROES, stage * 7 + i * 11));
}

/** Keeps the newest n matches of every player; one that two of them share stays while either still finds it. */
export function newestOf(archive: readonly ArenaMatch[], players: readonly { id: string }[], n: number): ArenaMatch[] {
  const seen = new Map(players.map((p) => [p.id, 0]));
  return archive.filter((g) => {
    let kept = false;
    for (const id of g.ids) {
      const count = id === null ? undefined : seen.get(id);
      if (count === undefined) continue;
      seen.set(id!, count + 1);
      kept ||= count < n;
    }
    return kept;
  });
}

/** The power figure shown for a lineup. */
export function rating(team: readonly ArenaFighter[]): number {
  return team.reduce((sum, u) => sum + Math.round(u.hp + (u.attack * (6 + u.skill / 35) * 12) / u.tempo), 0);
}

function initial(g: Pick<ArenaMatch, 'teams'>): ArenaFrame {
  const units: ArenaUnit[] = [];
  for (const side of [0, 1] as const) {
    g.teams[side].forEach((u, slot) => {
      units.push({
        ...u,
        side,
        slot,
        max: u.hp,
        hp: u.current ?? u.hp,
        shield: u.openShield ?? 0,
        energy: u.openEnergy ?? 0,
        next: 13 + 2 * slot,
        ready: 0,
        fury: 0,
        haste: 0,
        relay: 0,
        damage: 0,
        healing: 0,
      });
    });
  }
  return { tick: 0, winner: null, events: [], focus: [-1, -1], auto: [true, true], units };
}

/** A hit that waits until every unit of the tick has acted. */
interface QueuedHit {
  from: ArenaUnit;
  to: ArenaUnit;
  amount: number;
  kind: ArenaEvent['kind'];
}

function log(f: ArenaFrame, from: ArenaUnit, to: ArenaUnit, kind: ArenaEvent['kind'], n: number): void {
  f.events.push({ t: f.tick, side: from.side, slot: from.slot, to: to.side, target: to.slot, kind, n });
  if (f.events.length > EVENTS) f.events.shift();
}

/** Whom a unit strikes first: the front row shields the back; then focus, the own column and the weakest decide. */
function firstTarget(f: ArenaFrame, u: ArenaUnit): ArenaUnit | null {
  let best: ArenaUnit | null = null;
  for (const v of f.units) {
    if (v.side === u.side || v.hp <= 0) continue;
    if (!best || precedes(f, u, v, best)) best = v;
  }
  return best;
}

function precedes(f: ArenaFrame, u: ArenaUnit, v: ArenaUnit, best: ArenaUnit): boolean {
  const row = Number(v.slot > 1) - Number(best.slot > 1);
  if (row) return row < 0;
  const focus = f.focus[u.side];
  if (v.slot === focus || best.slot === focus) return v.slot === focus;
  const column = Math.abs((v.slot % 2) - (u.slot % 2)) - Math.abs((best.slot % 2) - (u.slot % 2));
  return column ? column < 0 : v.hp < best.hp;
}

function hit(f: ArenaFrame, { from, to, amount, kind }: QueuedHit): void {
  const raw = Math.round(amount * (from.fury > f.tick ? 1.32 : 1) * (f.tick > LATE ? 1.65 : 1));
  const blocked = Math.min(raw, to.shield);
  const dealt = Math.min(to.hp, raw - blocked);
  to.shield -= blocked;
  to.hp -= dealt;
  from.damage += dealt;
  to.energy = Math.min(100, to.energy + 6);
  log(f, from, to, kind, dealt);
}

/** Fires a full gauge. Its hits land at once, or join the queue of the running tick. */
function cast(f: ArenaFrame, u: ArenaUnit | undefined, manual: boolean, queue?: QueuedHit[]): boolean {
  if (!u || u.hp <= 0 || u.energy < 100 || u.ready > f.tick) return false;
  const first = firstTarget(f, u);
  if (!first) return false;
  const { kind, cd, scale } = powerOf(u.id);
  const boost = (manual ? 1 + MANUAL / 100 : 1) * (u.path === 'solo' ? 1.18 : 1) * (u.relay > f.tick ? 1.3 : 1);
  const power = ((u.attack * u.skill) / 100) * scale * boost;
  const strike = (to: ArenaUnit, amount: number) => {
    const blow = { from: u, to, amount, kind };
    if (queue) queue.push(blow);
    else hit(f, blow);
  };

  u.energy = 0;
  u.ready = f.tick + Math.round(cd * 5);
  u.relay = 0;
  const allies = f.units.filter((v) => v.side === u.side && v.hp > 0);
  if (u.path === 'relay') for (const v of allies) if (v !== u) v.relay = f.tick + 50;

  if (kind === 'strike') strike(first, power * 3.35);
  else if (kind === 'wave') for (const v of f.units) if (v.side !== u.side && v.hp > 0) strike(v, power * 1.22);
  if (kind === 'heal') {
    const weakest = allies.reduce((a, b) => (b.hp / b.max < a.hp / a.max ? b : a));
    const gain = Math.min(weakest.max - weakest.hp, Math.round(power * 3.4));
    weakest.hp += gain;
    u.healing += gain;
    log(f, u, weakest, kind, gain);
  }
  if (kind === 'shield') {
    for (const v of allies) {
      v.shield = Math.min(Math.round(v.max * 0.5), v.shield + Math.round(power * 1.55));
      log(f, u, v, kind, v.shield);
    }
  }
  if (kind === 'haste' || kind === 'fury') {
    for (const v of allies) {
      v[kind] = f.tick + Math.round(45 * boost);
      log(f, u, v, kind, 0);
    }
  }
  return true;
}

/** Applies a player's input; false when it would change nothing. */
function apply(f: ArenaFrame, { side, kind, slot }: ArenaInput): boolean {
  if (f.winner !== null) return false;
  const rival = side === 0 ? 1 : 0;
  if (kind === 'yield') {
    f.winner = rival;
    return true;
  }
  if (kind === 'auto') {
    if (f.auto[side] === (slot !== 0)) return false;
    f.auto[side] = slot !== 0;
    return true;
  }
  if (kind === 'focus') {
    if (f.focus[side] === slot || !f.units.some((v) => v.side === rival && v.slot === slot && v.hp > 0)) return false;
    f.focus[side] = slot;
    return true;
  }
  const caster = f.units.find((v) => v.side === side && v.slot === slot);
  if (!cast(f, caster, true)) return false;
  decide(f, false);
  return true;
}

/** One tick. All hits land after everybody has acted, so that equal teams fall together. */
function step(f: ArenaFrame): void {
  f.tick += 1;
  while (f.events[0] && f.tick - f.events[0].t >= EVENT_AGE) f.events.shift();
  const acting = f.units.filter((u) => u.hp > 0);
  const queue: QueuedHit[] = [];
  for (const u of acting) if (f.auto[u.side]) cast(f, u, false, queue);
  for (const u of acting) {
    if (f.tick < u.next) continue;
    const to = firstTarget(f, u);
    if (!to) continue;
    queue.push({ from: u, to, amount: u.attack, kind: 'basic' });
    u.next = f.tick + Math.max(5, u.haste > f.tick ? u.tempo - 4 : u.tempo);
    u.energy = Math.min(100, u.energy + 26);
  }
  for (const blow of queue) hit(f, blow);
  decide(f, f.tick >= LIMIT);
}

function decide(f: ArenaFrame, timeout: boolean): void {
  const a = health(f, 0);
  const b = health(f, 1);
  if (a > 0 && b > 0 && !timeout) return;
  f.winner = Math.abs(a - b) < 1e-8 ? 2 : a > b ? 0 : 1;
}

function health(f: ArenaFrame, side: ArenaSide): number {
  let hp = 0;
  let max = 0;
  for (const u of f.units) {
    if (u.side !== side) continue;
    hp += u.hp;
    max += u.max;
  }
  return hp / max;
}

interface Replay {
  frame: ArenaFrame;
  /** Next log entry to apply. */
  index: number;
}

const replays = new WeakMap<ArenaMatch, Replay>();

/** The match at a tick, or at its end if that came first. The frame is shared: read it before the next call, never change it. */
export function frame(g: ArenaMatch, to: number): ArenaFrame {
  const goal = Math.min(LIMIT, Math.max(0, Math.floor(to)));
  let replay = replays.get(g);
  if (!replay || replay.frame.tick > goal || replay.index > g.log.length) {
    replay = { frame: initial(g), index: 0 };
    replays.set(g, replay);
  }
  const f = replay.frame;
  for (;;) {
    for (let e = g.log[replay.index]; e && e.t <= f.tick; e = g.log[replay.index]) {
      apply(f, e);
      replay.index += 1;
    }
    if (f.tick >= goal || f.winner !== null) return f;
    step(f);
  }
}

/** The host's tick of a live match. */
export function toTick(w: Pick<World, 'time'>, g: Pick<ArenaMatch, 'start'>): number {
  return Math.min(LIMIT, Math.max(0, Math.floor((w.time - g.start) * TICKS_PER_SECOND + 1e-6)));
}

export const INPUT_KINDS: readonly string[] = ['auto', 'focus', 'cast', 'yield'] satisfies ArenaInputKind[];

/** Records a player's input if it changes the fight. */
export function play(
  w: Pick<World, 'time'>,
  p: { id: string },
  g: ArenaMatch | null | undefined,
  a: ArenaOrder,
): boolean {
  const side = g ? g.ids.indexOf(p.id) : -1;
  if (!g || (side !== 0 && side !== 1) || a.id !== g.id) return false;
  const { slot } = a;
  const kind = a.kind as ArenaInputKind;
  if (g.log.length >= INPUTS && kind !== 'yield') return false;
  if (!isWhole(slot, 0, 4) || !INPUT_KINDS.includes(kind)) return false;
  if (kind === 'auto' && slot > 1) return false;
  if (kind === 'focus' && slot >= g.teams[side === 0 ? 1 : 0].length) return false;

  const t = toTick(w, g);
  const last = g.log.at(-1);
  if (last && last.side === side && last.t === t && last.kind === kind) return false;
  const input: ArenaInput = { t, side, kind, slot };
  if (!apply(frame(g, t), input)) return false;
  g.log.push(input);
  // The shared frame already holds this input.
  replays.get(g)!.index += 1;
  return true;
}

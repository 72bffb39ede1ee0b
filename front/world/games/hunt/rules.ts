/**
 * The hunt: three waves of foes come down a field, a squad slides sideways, fires on its own and leaves the zones where
 * blows will land. Page and server play the same inputs to the same end, so the order of the phases is part of the rules.
 */
import { clamp } from '../../../../shared/arithmetic.ts';
import type { HuntCaptain } from '../../../snapshot.ts';
import {
  ARMOR,
  BLOW,
  CURE,
  type Formation,
  formations,
  GOLD,
  HEAL,
  LIMIT,
  LINE,
  MIDDLE,
  NOVA,
  ORDER,
  PIERCE_REACH,
  SMALL,
  SUPPLIES,
  SUPPLY_REACH,
  SUPPLY_STEPS,
  WARD,
  WAVE_STEPS,
  WAVES,
  WIDTH,
} from './tables.ts';

export { LIMIT, MS } from './tables.ts';

export interface Foe {
  /** 10 × wave and its number in the wave. */
  id: number;
  x: number;
  y: number;
  hp: number;
  max: number;
  /** The last one. */
  big: boolean;
}

/** A blow that will land. */
export interface Warning {
  /** Middle and half width of its zone. */
  x: number;
  r: number;
  /** The step on which it lands. */
  at: number;
  /** Where the leader stood. */
  from: number;
  y: number;
  /** Ice travels from its origin to its end while it is pending. */
  ice?: true;
  begin?: number;
  origin?: number;
  end?: number;
}

type EffectKind =
  | 'beam'
  | 'hit'
  | 'burst'
  | 'nova'
  | 'heal'
  | 'pierce'
  | 'guard'
  | 'scout'
  | 'link'
  | 'strike'
  | 'hurt';

/** Something to see and hear; the rules never read it. */
export interface Effect {
  kind: EffectKind;
  x: number;
  y: number;
  n: number;
  at: number;
}

/** Positions of a defence's first winner, one list a wave. */
export type Echo = number[][];

/** Whole numbers only. */
export interface HuntState {
  seed: number;
  /** A giant, or the frontier. */
  boss: boolean;
  formation: Formation;
  max: number;
  hp: number;
  /** Steps played. */
  tick: number;
  x: number;
  kills: number;
  wave: number;
  foes: Foe[];
  warnings: Warning[];
  /** Of the last ten steps. */
  fx: Effect[];
  /** Steps from which the wave power and the heal are ready. */
  nova: number;
  iris: number;
  /** Step of the leader's next blow. */
  next: number;
  won: boolean;
  captain: HuntCaptain | null;
  /** The frontier defence. */
  frost: boolean;
  /** Wave in which the captain's order was spent. */
  used: number;
  shield: number;
  /** Step until which the squad fires twice as fast. */
  haste: number;
  echo: Echo | null;
  track: Echo;
  echoX: number | null;
  /** Wave in which the echo was joined, and how often it was. */
  linked: number;
  links: number;
  ward: number;
  supply: { side: number; ticks: number } | null;
  pickup: 'ward' | 'refresh' | null;
  armor: number;
}

const BIG_LIFE = 96;
const BOSS_LIFE = 135;

export function start(
  seed: number,
  boss: boolean,
  formation: string,
  captain: HuntCaptain | null = null,
  frost = false,
  echo: Echo | null = null,
): HuntState {
  if (!Object.hasOwn(formations, formation)) throw new Error('Formation inconnue.');
  const { life } = formations[formation as Formation];
  return {
    seed,
    boss,
    formation: formation as Formation,
    max: life,
    hp: life,
    tick: 0,
    x: MIDDLE,
    kills: 0,
    wave: 1,
    foes: [],
    warnings: [],
    fx: [],
    nova: 0,
    iris: 0,
    next: 38,
    won: false,
    captain,
    frost,
    used: 0,
    shield: 0,
    haste: 0,
    echo,
    track: [[], [], []],
    echoX: null,
    linked: 0,
    links: 0,
    ward: 0,
    supply: null,
    pickup: null,
    armor: 0,
  };
}

export const over = (s: HuntState): boolean => s.won || s.hp === 0 || s.tick >= LIMIT;

export function premium(s: HuntState): number {
  if (!s.won) return 0;
  return (
    GOLD.victory + (s.hp * 2 >= s.max ? GOLD.life : 0) + (s.tick <= 500 ? GOLD.speed : 0) + (s.boss ? GOLD.giant : 0)
  );
}

const tenths = new Intl.NumberFormat('fr-CA');

/** What a captain's order does. */
export function ability(captain: HuntCaptain | null): { name: string; amount: number; detail: string } | null {
  if (!captain) return null;
  const { skill, power } = captain;
  if (skill === 'assault') {
    const amount = 18 + 2 * power;
    return { name: 'Percée', amount, detail: `${amount} dégâts aux ennemis dans ton axe.` };
  }
  if (skill === 'guard') {
    const amount = 22 + 3 * power;
    return { name: 'Rempart', amount, detail: `Absorbe les ${amount} prochains dégâts.` };
  }
  const amount = 40 + 6 * power;
  const seconds = tenths.format(amount / 20);
  return {
    name: 'Éclair',
    amount,
    detail: `Dissipe les alertes et double le rythme de tir pendant ${seconds} s.`,
  };
}

function note(s: HuntState, kind: EffectKind, x: number, y: number, n: number): void {
  s.fx.push({ kind, x, y, n, at: s.tick });
}

const noteSquad = (s: HuntState, kind: EffectKind, n: number): void => note(s, kind, s.x, LINE, n);

function hit(s: HuntState, foe: Foe, n: number): void {
  if (!foe.hp) return;
  foe.hp = Math.max(0, foe.hp - n);
  note(s, 'hit', foe.x, foe.y, n);
  if (foe.hp) return;
  s.kills++;
  note(s, 'burst', foe.x, foe.y, 0);
}

const raging = (foe: Foe): boolean => foe.big && foe.hp * 2 < foe.max;

function spawn(s: HuntState): void {
  if ((s.tick - 1) % WAVE_STEPS || s.tick > WAVE_STEPS * WAVES) return;
  s.wave = 1 + (s.tick - 1) / WAVE_STEPS;
  s.supply = s.pickup = null;
  const small = SMALL[s.wave - 1];
  const life = small?.life ?? (s.boss ? BOSS_LIFE : BIG_LIFE);
  for (let i = 0; i < (small?.count ?? 1); i++) {
    const column = (i + (s.seed % 3)) % 3;
    s.foes.push({
      id: 10 * s.wave + i,
      x: 34 + 76 * column,
      y: 70 - 40 * Math.floor(i / 3),
      hp: life,
      max: life,
      big: !small,
    });
  }
}

/** Second one to five of each wave: the squad leaves its track, and may join the one of the first winner. */
function followEcho(s: HuntState): void {
  const since = s.tick - 1 - WAVE_STEPS * (s.wave - 1) - 20;
  s.echoX = null;
  if (since < 0 || since > 80) return;
  if (since % 5 === 0) s.track[s.wave - 1]!.push(s.x);
  const way = s.echo?.[s.wave - 1];
  if (!way?.length || s.linked === s.wave) return;
  const i = Math.min(way.length - 1, Math.floor(since / 5));
  const a = way[i]!;
  s.echoX = Math.round(a + (((way[i + 1] ?? a) - a) * (since % 5)) / 5);
  if (Math.abs(s.x - s.echoX) > 18) return;
  s.linked = s.wave;
  s.links++;
  s.ward = WARD;
  s.echoX = null;
  noteSquad(s, 'link', WARD);
}

function moveFoes(s: HuntState): void {
  for (const foe of s.foes) {
    if (!foe.big) {
      foe.y = Math.min(foe.id % 10 < 3 ? 310 : 252, foe.y + 2);
      continue;
    }
    const period = raging(foe) ? 80 : 120;
    const k = (s.tick + s.seed) % period;
    const aim = 30 + Math.round((Math.min(k, period - k) * 360) / period);
    foe.x += clamp(aim - foe.x, -5, 5);
    foe.y = Math.min(150, foe.y + 2);
  }
}

function support(s: HuntState, input: number): void {
  if (input & NOVA && s.tick >= s.nova) {
    s.nova = s.tick + 145;
    for (const foe of s.foes) hit(s, foe, foe.big ? 16 : 7);
    noteSquad(s, 'nova', 0);
  }
  if (input & HEAL && s.tick >= s.iris && s.hp < s.max) {
    s.iris = s.tick + 175;
    const life = Math.min(CURE, s.max - s.hp);
    s.hp += life;
    noteSquad(s, 'heal', life);
  }
}

/** The captain's order, once a wave; it isn't spent on nothing. */
function command(s: HuntState): void {
  const { amount } = ability(s.captain)!;
  if (s.captain!.skill === 'assault') {
    const targets = s.foes.filter((foe) => foe.hp && Math.abs(s.x - foe.x) <= PIERCE_REACH);
    if (!targets.length) return;
    for (const foe of targets) hit(s, foe, amount);
    noteSquad(s, 'pierce', amount);
  } else if (s.captain!.skill === 'guard') {
    if (s.shield) return;
    s.shield = amount;
    noteSquad(s, 'guard', amount);
  } else {
    s.warnings = [];
    s.haste = s.tick + amount;
    noteSquad(s, 'scout', amount);
  }
  s.used = s.wave;
}

function fire(s: HuntState): void {
  if (s.tick % (s.haste > s.tick ? 3 : 6)) return;
  const { reach, damage } = formations[s.formation];
  let target: Foe | null = null;
  let nearest = Infinity;
  for (const foe of s.foes) {
    const distance = Math.abs(foe.x - s.x);
    if (!foe.hp || distance > reach + (foe.big ? 18 : 0)) continue;
    if (distance > nearest || (distance === nearest && foe.y <= target!.y)) continue;
    target = foe;
    nearest = distance;
  }
  if (!target) return;
  note(s, 'beam', target.x, target.y, s.x);
  hit(s, target, damage);
}

/** Between two waves the squad may take armour or fresh powers, by standing in a circle for a moment. */
function resupply(s: HuntState): void {
  if (!(s.frost || s.captain) || s.foes.length || s.pickup || s.warnings.length) return;
  if (!s.supply && WAVE_STEPS * s.wave - s.tick >= 42) s.supply = { side: 0, ticks: 0 };
  if (!s.supply) return;
  const [left, right] = SUPPLIES.map((x) => Math.abs(s.x - x) <= SUPPLY_REACH);
  const side = left ? -1 : right ? 1 : 0;
  s.supply.ticks = side && side === s.supply.side ? s.supply.ticks + 1 : 0;
  s.supply.side = side;
  if (s.supply.ticks < SUPPLY_STEPS) return;
  s.supply = null;
  if (left) {
    s.pickup = 'ward';
    s.armor += ARMOR;
  } else {
    s.pickup = 'refresh';
    s.nova = s.iris = 0;
  }
  noteSquad(s, 'link', 0);
}

function telegraph(s: HuntState): void {
  if (s.tick < s.next || !s.foes.length) return;
  const leader = s.foes.find(({ big }) => big) ?? s.foes[0]!;
  const rage = raging(leader);
  const t = s.tick;
  const source = { from: leader.x, y: leader.y };
  const blow = (x: number): void => {
    s.warnings.push({ x, r: rage ? 35 : 41, at: t + (rage ? 19 : 26), ...source });
  };
  const dir = s.x < MIDDLE ? 1 : -1;
  if (s.frost && leader.big) {
    const end = clamp(s.x + 36 * dir, 0, WIDTH);
    const origin = end - 98 * dir;
    const at = t + (rage ? 23 : 30);
    s.warnings.push({ x: origin, r: rage ? 48 : 39, at, ...source, ice: true, begin: t, origin, end });
    if (rage) blow(dir > 0 ? 205 : 35);
  } else {
    blow(s.x);
    if (rage && s.boss) blow(dir > 0 ? 203 : 37);
  }
  s.next = t + (rage ? 32 : 44);
}

function land(s: HuntState): void {
  for (const w of s.warnings)
    if (w.ice) w.x = Math.round(w.origin! + ((w.end! - w.origin!) * (s.tick - w.begin!)) / (w.at - w.begin!));
  for (const w of s.warnings) {
    if (w.at !== s.tick) continue;
    note(s, 'strike', w.x, LINE, w.r);
    if (Math.abs(w.x - s.x) > w.r) continue;
    let damage = BLOW;
    for (const cover of ['ward', 'armor', 'shield'] as const) {
      const absorbed = Math.min(s[cover], damage);
      s[cover] -= absorbed;
      damage -= absorbed;
    }
    if (damage < BLOW) noteSquad(s, 'guard', BLOW - damage);
    if (!damage) continue;
    s.hp = Math.max(0, s.hp - damage);
    noteSquad(s, 'hurt', damage);
  }
  s.warnings = s.warnings.filter(({ at }) => at > s.tick);
}

/** One step. The input is the aimed position, with the bits of the powers that are asked for. */
export function step(s: HuntState, input: number): void {
  const most = WIDTH + NOVA + HEAL + (s.captain ? ORDER : 0);
  if (over(s) || !Number.isInteger(input) || input < 0 || input > most || input % 256 > WIDTH)
    throw new Error('Commandes de chasse invalides.');
  s.tick++;
  s.x += clamp((input % 256) - s.x, -9, 9);
  s.fx = s.fx.filter(({ at }) => s.tick - at < 10);
  spawn(s);
  if (s.frost) followEcho(s);
  moveFoes(s);
  support(s, input);
  if (input & ORDER && s.used !== s.wave) command(s);
  fire(s);
  s.foes = s.foes.filter(({ hp }) => hp);
  if (!s.foes.length && s.wave === WAVES) {
    s.won = true;
    return;
  }
  resupply(s);
  telegraph(s);
  land(s);
}

/** Plays a trace; a whole one must end the fight, a partial one may stop anywhere. */
export function replay(
  seed: number,
  boss: boolean,
  formation: string,
  trace: unknown,
  partial = false,
  captain: HuntCaptain | null = null,
  frost = false,
  echo: Echo | null = null,
): HuntState {
  if (!Array.isArray(trace) || trace.length > LIMIT) throw new Error('Durée de chasse invalide.');
  const s = start(seed, boss, formation, captain, frost, echo);
  for (const input of trace) step(s, input);
  if (!partial && !over(s)) throw new Error('Chasse inachevée.');
  return s;
}

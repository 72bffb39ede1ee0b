/**
 * Who stands where at a moment of a siege, and who does what. It follows from combat and time alone: the same two always
 * give the same picture, so a jump in a recording needs no reset.
 */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { CombatEvent, SiegeCombat, SiegeFighter, SiegePools, SiegeSide } from '../../battles/siege/rules.ts';
import { opposite } from '../../battles/tactics/rules.ts';

/** Seconds for which an event is seen. */
export const RECENT = 1.25;
/** Heroes who strike at close range: they leap at their target. */
export const CHARGERS = new Set(['bram', 'rex', 'odin', 'titan', 'atlas', 'flint']);
/** Heroes on stage, and other figures on tall and wide surfaces. */
const MOST_HEROES = 5;
const MOST_TROOPS = { tall: 9, wide: 16 };
const TALL = 0.85;
/** Seeds of the defence start here. */
const DEFENSE_SEED = 80;

export const SIDES: readonly SiegeSide[] = ['attack', 'defense'];

/** A number in [0, 1) that belongs to n. */
export function noise(n: number): number {
  const value = Math.sin(41.73 * n + 9.33) * 43_758.5453;
  return value - Math.floor(value);
}
export const ease = (x: number): number => 1 - (1 - clamp(x, 0, 1)) ** 3;
export const mix = (a: number, b: number, f: number): number => a + (b - a) * f;
const unit = (x: number): number => clamp(x, 0, 1);

export interface SiegeFigure {
  /** Feet, in units of the surface. */
  x: number;
  y: number;
  /** Height above the ground. */
  bounce: number;
  size: number;
  /** Opacity; 0 is not drawn. */
  life: number;
  /** 1 looks right, −1 left. */
  dir: 1 | -1;
  /** 1 while it comes onto the stage, 0 once it stands. */
  run: number;
  /** Phase of its steps. */
  step: number;
  seed: number;
  /** Cell of a soldier or vehicle. */
  type: number;
  hero: string | undefined;
  member: SiegeFighter;
  side: SiegeSide;
  vehicle: boolean;
  drone: boolean;
  /** How far it is in striking and in being struck, 1 to 0. */
  action: number;
  shock: number;
  /** Where it leapt from. */
  from: { x: number; y: number } | null;
}

/** An event that is seen now. */
export interface Act {
  event: CombatEvent;
  /** Seconds since it happened. */
  age: number;
  source: SiegeFigure;
  /** The source itself when it supports its own camp. */
  target: SiegeFigure;
  seed: number;
}

export type Camps = Record<SiegeSide, SiegeFigure[]>;

export interface Moment {
  t: number;
  pools: SiegePools;
  camps: Camps;
  acts: Act[];
  /** What the caption card tells. */
  featured: Act | null;
  /** 0 to 1: the picture trembles; the gate flares up, and how badly it burns. */
  shake: number;
  flash: number;
  damage: number;
}

/** Somebody whose power is seen, so that they have to be on stage; a relay names no army. */
interface Caster {
  side: SiegeSide;
  id: string;
  army?: number;
  hero: string | null;
  kind?: CombatEvent['kind'];
}

/** The fighters of a camp at a time. */
export const present = (combat: SiegeCombat, side: SiegeSide, t: number): SiegeFighter[] =>
  (side === 'attack' ? combat.attackers : combat.defenders).filter(
    ({ joined = 0, left }) => joined <= t && (left === undefined || left > t),
  );

/** Strength left, 0 to 1. */
export const fraction = (pools: SiegePools, side: SiegeSide): number =>
  unit(pools[side] / Math.max(1, pools[`${side}Max`]));

interface Champion {
  hero: string;
  member: SiegeFighter;
  place: number;
}

/** Every contingent's first hero comes before any second one; whoever casts a power takes a place. */
function champions(members: SiegeFighter[], casters: Caster[]): Champion[] {
  const all = members
    .flatMap((member) => member.heroes.map((hero, place): Champion => ({ hero, member, place })))
    .sort((a, b) => a.place - b.place);
  const shown = all.slice(0, MOST_HEROES);
  for (const { id, army, hero } of casters) {
    const caster = all.find(
      (one) => one.hero === hero && one.member.id === id && (army === undefined || one.member.army === army),
    );
    if (!caster || shown.includes(caster)) continue;
    const own = shown.findIndex(({ member }) => member === caster.member);
    shown[own >= 0 ? own : shown.length - 1] = caster;
  }
  return shown;
}

/** Width and height of the surface, and the unit of size. */
export interface Space {
  w: number;
  h: number;
  s: number;
}

export const space = (w: number, h: number): Space => ({ w, h, s: Math.min(0.29 * h, 0.22 * w) });

/** Where the card that names a deed stands, and its height. */
export const card = ({ w, h }: Space): { top: number; size: number } => ({
  top: 0.06 * h,
  size: clamp(Math.min(0.19 * h, 0.16 * w), 32, 98),
});

function formation(
  combat: SiegeCombat,
  side: SiegeSide,
  strength: number,
  casters: Caster[],
  t: number,
  after: number,
  { w, h, s }: Space,
): SiegeFigure[] {
  const members = present(combat, side, t);
  if (!members.length) return [];
  const dir = side === 'attack' ? 1 : -1;
  const clock = t + after;
  const count = members.reduce((sum, member) => sum + member.count, 0);
  const heroes = champions(
    members,
    casters.filter((one) => one.side === side && one.hero && one.kind !== 'hit'),
  );
  const most = w / h < TALL ? MOST_TROOPS.tall : MOST_TROOPS.wide;
  const troops = clamp(Math.round(1.65 * Math.sqrt(count)), 3, most);
  const figures: SiegeFigure[] = [];
  for (let i = 0; i < heroes.length + troops; i++) {
    const champion = heroes[i];
    const j = i - heroes.length;
    const member = champion?.member ?? members[j % members.length]!;
    const seed = i + (side === 'defense' ? DEFENSE_SEED : 0);
    // Recordings from before the branches show one vehicle and one drone for large armies.
    const legacy = member.branch === undefined;
    const lead = Math.floor(j / members.length) % 3 === 0;
    const vehicle = !champion && (legacy ? j === 2 && count >= 16 : lead && member.branch === 'armor');
    const drone = !champion && (legacy ? j === 4 && count >= 24 : lead && member.branch === 'air');
    const depth = champion ? (i + 0.52) / (heroes.length + 0.04) : ((j % 4) + 0.45 + 0.23 * noise(seed)) / 4.3;
    const run = 1 - ease((clock - (member.joined ?? 0)) / (0.86 + 0.42 * noise(seed)));
    const step = clock * (12 + 4 * noise(seed)) + seed;
    const scale = champion ? (heroes.length > 3 ? 0.79 : 0.95) : vehicle ? 0.87 : drone ? 0.48 : 0.54;
    const size = s * scale * (0.83 + 0.33 * depth);
    const rank = champion ? 0.405 - 0.081 * (i % 2) : 0.222 - 0.058 * Math.floor(j / 4);
    figures.push({
      x: w * (dir > 0 ? rank : 1 - rank) + dir * (0.039 * s * Math.sin(2.4 * clock + seed) - 0.31 * w * run),
      y: h * (0.53 + 0.39 * depth),
      bounce: drone
        ? s * (0.23 + 0.045 * Math.sin(5 * clock))
        : vehicle
          ? 0
          : size * (0.009 + 0.068 * run) * Math.abs(Math.sin(step)),
      size,
      // Heroes stay to the last; the rows of troops thin out from behind. Nobody stands in a beaten camp.
      life: unit(Math.min(10 * strength, champion ? 1 : (strength - (j + 0.2) / troops) * troops + 1)),
      dir,
      run,
      step,
      seed,
      type: vehicle ? (count > 45 ? 9 : 8) : drone ? 10 : Math.max(0, j) % 4,
      hero: champion?.hero,
      member,
      side,
      vehicle,
      drone,
      action: 0,
      shock: 0,
      from: null,
    });
  }
  return figures;
}

/** The figure that stands for whoever caused an event. */
function actor(figures: SiegeFigure[], { id, army, hero }: CombatEvent): SiegeFigure | undefined {
  const own = figures.filter(({ member }) => member.id === id && member.army === army);
  return (hero && own.find((figure) => figure.hero === hero)) || own[0] || figures[0];
}

const isStrike = ({ kind }: CombatEvent): boolean => kind === 'hit' || kind === 'burst';

function act(event: CombatEvent, t: number, camps: Camps): Act | null {
  const source = actor(camps[event.side], event);
  if (!source) return null;
  const seed = Math.round(997 * event.t) + event.army;
  const age = t - event.t;
  if (!isStrike(event)) return { event, age, source, target: source, seed };
  const enemies = camps[opposite(event.side)];
  const living = enemies.filter(({ life }) => life > 0);
  const target = living[Math.floor(noise(seed) * living.length)] ?? enemies[0];
  return target ? { event, age, source, target, seed } : null;
}

/** Whoever strikes leans in or leaps, and whoever is struck gives way. */
function move({ event, age, source, target }: Act, s: number): void {
  source.action = Math.max(source.action, unit(1 - 4 * age));
  target.shock = Math.max(target.shock, unit(1 - 3 * age));
  if (!event.hero || !CHARGERS.has(event.hero) || age >= 0.42) return;
  const f = 1 - ease(Math.max(0, age - 0.08) / 0.34);
  source.from = { x: source.x, y: source.y };
  source.x = mix(source.x, target.x - source.dir * 0.5 * s, f);
  source.y = mix(source.y, target.y + 0.07 * s, f);
  source.bounce += 0.13 * s * Math.sin(Math.PI * f);
}

/** The last event with a link or a disruption, else the last one that is no plain hit. */
function headline(acts: Act[]): Act | null {
  const told = ({ event }: Act): boolean => !!(event.link || event.jam);
  return acts.findLast(told) ?? acts.findLast(({ event }) => event.kind !== 'hit') ?? null;
}

/** `after`: seconds since the end, in which nothing happens any more and the last deeds fade. */
export function moment(combat: SiegeCombat, time: number, size: Space, after = 0): Moment {
  const t = clamp(time, 0, combat.duration);
  const clock = t + after;
  let pools: SiegePools = combat.initial ?? combat;
  const recent: CombatEvent[] = [];
  for (const event of combat.events) {
    if (event.t > t) continue;
    pools = event;
    if (event.amount && clock - event.t <= RECENT) recent.push(event);
  }
  const casters: Caster[] = recent.flatMap(({ side, link, relay }): Caster[] => {
    const partner = link ?? relay;
    return partner ? [{ side, id: partner.id, hero: partner.hero, ...(link ? { army: link.army } : {}) }] : [];
  });
  casters.push(...recent);
  const camp = (side: SiegeSide) => formation(combat, side, fraction(pools, side), casters, t, after, size);
  const camps: Camps = { attack: camp('attack'), defense: camp('defense') };

  const acts: Act[] = [];
  let shake = 0;
  let flash = 0;
  for (const event of recent) {
    const one = act(event, clock, camps);
    if (isStrike(event) && event.side === 'attack') flash = Math.max(flash, unit(1 - 4 * (clock - event.t)));
    if (!one) continue;
    acts.push(one);
    if (!isStrike(event)) continue;
    move(one, size.s);
    if (event.kind === 'burst') shake = Math.max(shake, unit(1 - 2.7 * one.age));
  }
  const damage = unit(0.88 - pools.defense / Math.max(1, pools.defenseMax));
  return { t: clock, pools, camps, acts, featured: headline(acts), shake, flash, damage };
}

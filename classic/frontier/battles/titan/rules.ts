import { inTurn } from '../../../../shared/arithmetic.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import { pick } from '../../ground/lookups.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import * as powers from '../powers/rules.ts';
import { COLOSSUS, MOST_LEVEL, REST_SECONDS, SCARAB, SPECIES, WINDOW_SECONDS, WOLF } from './tables.ts';

/** The world's titan: one pool of hit points for all hunters. Times are play time. */
export interface TitanHunt {
  /** "t" and the serial number. */
  id: string;
  serial: number;
  /** Species. */
  index: number;
  /** 1 to 30. */
  level: number;
  tile: number;
  /** When the hunt closes, or when the rest after it ends. */
  end: number;
  /** False during the rest. */
  active: boolean;
  hp: number;
  max: number;
  /** Damage of each human hunter, in the order of their first hit; the sum is always `max` − `hp`. */
  scores: { id: string; damage: number }[];
  /** The first hunt has left, so the hit points are fixed. */
  scaled: boolean;
}

/** What makes a lane battle a hunt. */
export interface HuntRecord {
  id: string;
  index: number;
  /** Damage that this battle dealt to the titan. */
  damage: number;
  /** The lane about to be slammed, and the seconds left. */
  warning: { x: number; left: number } | null;
  /** The shell is closed. */
  armored: boolean;
  /** Slams resolved. */
  slam: number;
}

interface TitanReward {
  food: number;
  metal: number;
  cores: number;
  tickets: number;
}

export interface TitanView {
  fr: string;
  en: string;
  id: string;
  index: number;
  level: number;
  tile: number;
  active: boolean;
  hp: number;
  max: number;
  /** Seconds until the escape, or until the next titan. */
  left: number;
  /** Highest damage first. */
  scores: TitanHunt['scores'];
  reward: TitanReward;
}

interface HuntServices {
  finish: (w: World, b: LaneBattle, won: boolean) => void;
  report: (w: World, p: Commander, fr: string, en: string) => void;
  score: (w: World, p: Commander, n: number) => void;
}

const SLAM_CYCLE = 3.6;
const SLAM_AT = 1.55;
const SLAM_REACH = 0.19;
const SLAM_LANES = [0.5, 0.23, 0.77, 0.5, 0.77];

export function reward(level: number): TitanReward {
  return { food: 70 + 25 * level, metal: 90 + 30 * level, cores: 6 + 2 * level, tickets: 1 };
}

/** Replaces the world's titan: a level stronger after a kill, weaker after an escape, from 1 on a reset. */
export function spawn(w: World, reset = false): void {
  const previous = w.titan as TitanHunt | undefined;
  const serial = (previous?.serial ?? 0) + 1;
  const change = previous?.hp === 0 ? 1 : -1;
  const level = reset || !previous ? 1 : Math.max(1, Math.min(MOST_LEVEL, previous.level + change));
  w.titan = {
    id: `t${serial}`,
    serial,
    index: (serial - 1) % SPECIES.length,
    level,
    tile: lair(w, serial),
    end: w.time + WINDOW_SECONDS,
    active: true,
    hp: 1,
    max: 1,
    scores: [],
    scaled: false,
  };
  scale(w);
}

/** Reads the random stream's state without drawing, so that a titan changes no other draw. */
function lair(w: World, serial: number): number {
  const lairs = w.tiles.filter((t) => t.kind === 'monster');
  const places = lairs.length > 0 ? lairs : w.tiles.filter((t) => !['core', 'city', 'base'].includes(t.kind));
  return places.length === 0 ? 0 : inTurn(places, w.seed + 41 * serial).id;
}

/** Sets the hit points by the humans' number and headquarters, until the first hunt leaves. */
export function scale(w: World): void {
  const { titan, players } = w;
  if (titan.scaled) return;
  const hq = players.reduce((highest, p) => Math.max(highest, p.buildings.hq), 1);
  titan.max = Math.ceil(
    (1700 + 85 * hq ** 2) * (1 + 0.48 * Math.max(0, players.length - 1)) * 1.24 ** (titan.level - 1),
  );
  titan.hp = titan.max;
}

export function wall(w: World): TitanView {
  const { id, index, level, tile, active, hp, max, end, scores } = w.titan;
  return {
    ...SPECIES[index]!,
    id,
    index,
    level,
    tile,
    active,
    hp,
    max,
    left: Math.max(0, Math.min(w.left, end - w.time)),
    scores: scores.map((entry) => ({ ...entry })).sort((a, b) => b.damage - a.damage),
    reward: reward(level),
  };
}

/** Turns a freshly built sector battle into a hunt: two gate pairs, then the titan, then reinforcements. */
export function prepareHunt(w: World, b: LaneBattle): void {
  const { id, index, hp } = w.titan;
  b.titan = { id, index, damage: 0, warning: null, armored: false, slam: 0 };
  b.duration = 27;
  b.events = [
    ...b.events.filter((event) => event.kind !== 'boss' && event.at < 9),
    { at: 10, kind: 'boss', x: 0.5, hp },
    { at: 15, kind: 'enemy', x: 0.23, hp: 2 * b.power },
    { at: 21, kind: 'enemy', x: 0.77, hp: 2 * b.power },
  ];
}

/** Moves the titan, which never reaches the contact line, and lets it fight by its species. */
export function huntMotion(w: World, b: LaneBattle, o: LaneObject): void {
  const hunt = b.titan!;
  const age = b.t - o.at;
  o.y = Math.min(0.38, 0.06 + 0.14 * age);
  o.hp = w.titan.hp;
  o.maxHp = w.titan.max;
  if (hunt.index === WOLF) o.x = 0.5 + 0.32 * Math.tanh(2 * Math.sin(1.7 * age));
  else if (hunt.index === SCARAB) hunt.armored = age % 4 < 2;
  else if (hunt.index === COLOSSUS) slam(b, hunt, age);
}

function slam(b: LaneBattle, hunt: HuntRecord, age: number): void {
  const cycle = Math.floor(age / SLAM_CYCLE);
  const since = age - SLAM_CYCLE * cycle;
  const x = inTurn(SLAM_LANES, cycle);
  hunt.warning = since < SLAM_AT ? { x, left: SLAM_AT - since } : null;
  if (since < SLAM_AT || hunt.slam > cycle) return;
  hunt.slam = cycle + 1;
  if (Math.abs(b.x - x) >= SLAM_REACH) return;
  powers.absorb(b, Math.min(b.count, Math.max(1, Math.ceil(0.22 * b.count))), 'boss');
}

/** Takes damage off the shared pool; answers what the titan really lost. */
export function hitTitan(w: World, b: LaneBattle, damage: number): number {
  const { titan } = w;
  const hunt = b.titan!;
  if (!titan.active || titan.id !== hunt.id || damage <= 0) return 0;
  const actual = Math.min(titan.hp, Math.max(1, Math.round(damage * (hunt.armored ? 0.2 : 1))));
  if (actual === 0) return 0;
  titan.hp -= actual;
  hunt.damage += actual;
  const entry = titan.scores.find((score) => score.id === b.id);
  if (entry) entry.damage += actual;
  else titan.scores.push({ id: b.id, damage: actual });
  const hunter = pick(w.players, b.id);
  if (hunter) missionEvent(w, hunter, 'titan', actual);
  for (const other of w.battles) {
    if (other.titan?.id !== titan.id) continue;
    for (const o of other.objects) if (o.kind === 'boss') o.hp = titan.hp;
  }
  return actual;
}

/** Closes the hunt when the titan fell or its time is over, and brings the next one after the rest. */
export function tick(w: World, services: HuntServices): void {
  const { titan } = w;
  if (!titan.active) {
    if (w.time >= titan.end) spawn(w);
    return;
  }
  if (titan.hp > 0 && w.time < titan.end) return;
  titan.active = false;
  titan.end = w.time + REST_SECONDS;
  const slain = titan.hp === 0;
  for (const b of w.battles.filter((battle) => battle.titan)) services.finish(w, b, slain);
  const best = Math.max(0, ...titan.scores.map((entry) => entry.damage));
  for (const { id, damage } of titan.scores) {
    const p = pick(w.players, id);
    if (!p) continue;
    if (slain) payHunter(w, p, damage === best, services);
    else {
      services.report(
        w,
        p,
        `Le titan s’est échappé. Dégâts infligés · ${damage}`,
        `The titan escaped. Damage dealt · ${damage}`,
      );
    }
  }
}

function payHunter(w: World, p: Commander, best: boolean, services: HuntServices): void {
  const { level, index } = w.titan;
  const { food, metal, cores, tickets } = reward(level);
  const paid = tickets + Number(best);
  p.food += food;
  p.metal += metal;
  p.cores += cores;
  p.tickets += paid;
  services.score(w, p, 10 + 3 * level);
  missionEvent(w, p, 'slay', 1);
  const { fr, en } = SPECIES[index]!;
  services.report(
    w,
    p,
    `${fr} vaincu · +${food} vivres · +${metal} métal · +${cores} cristaux · +${paid} billet(s)`,
    `${en} defeated · +${food} food · +${metal} metal · +${cores} cores · +${paid} ticket(s)`,
  );
}

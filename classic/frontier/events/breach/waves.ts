import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { close, damage, fx, power } from './rules.ts';
import {
  BOSS_LEAK,
  BOSS_SPEED,
  CROWD,
  EFFECT_AGE,
  FAST,
  HEAVY,
  LANES,
  PLAIN,
  REGIONS,
  SHOT,
  SHOT_REST,
  TIERS,
  WAVE,
  WAVES,
} from './tables.ts';
import type { Breach, BreachDefender, BreachEnemy } from './records.ts';

/** Computer armies use a power from this much energy on. */
const RIVAL_ENERGY = 80;

/** Seconds over which the common enemies of a wave come out, and after which its guardian follows. */
const SPREAD = 9;
const GUARDIAN_DELAY = 4;

/** Opens the next wave. */
function openWave(b: Breach): void {
  b.wave += 1;
  b.next = b.time + WAVE;
  const k = b.wave;
  const count = 4 + Math.floor(0.55 * k);
  const scale = TIERS[b.tier - 1]! * (1 + CROWD * (b.units.length - 1));
  const region = (k + b.tier - 2) % REGIONS;
  for (let i = 0; i < count; i++) {
    const turn = (i + k) % 4;
    const heavy = turn === 0;
    const build = heavy ? HEAVY : turn === 2 ? FAST : PLAIN;
    const hp = Math.ceil((11 + 2.6 * k) * scale * build.hp);
    b.schedule.push({
      at: b.time + (i * SPREAD) / count,
      kind: 2 * region + (heavy ? 1 : 0),
      boss: false,
      lane: (i * ((k % 3) + 1) + k + Math.floor(i / 3)) % LANES,
      hp,
      max: hp,
      speed: build.speed + 0.0015 * k,
    });
  }
  if (k % 5 === 0) {
    const hp = Math.ceil((k === 5 ? 125 : 220) * scale);
    const at = b.time + GUARDIAN_DELAY;
    b.schedule.push({ at, kind: region, boss: true, lane: k % LANES, hp, max: hp, speed: BOSS_SPEED });
  }
  b.schedule.sort((x, y) => x.at - y.at);
}

/** Plays every breach for one slice of time. */
export function tick(w: World, dt: number, s: EngineServices): void {
  if (!w.breaches?.length) return;
  for (const b of w.breaches) play(w, b, dt, s);
}

function play(w: World, b: Breach, dt: number, s: EngineServices): void {
  b.time = w.time;
  if (b.effects[0] && b.time - b.effects[0].at >= EFFECT_AGE) {
    b.effects = b.effects.filter((e) => b.time - e.at < EFFECT_AGE);
  }
  if (b.time >= b.next && b.wave < WAVES) openWave(b);
  spawn(b);
  b.enemies.sort((x, y) => y.y - x.y);
  for (const u of b.units) if (u.arrived && u.next <= b.time) shoot(b, u);
  if (b.time >= b.freezeUntil) for (const e of b.enemies) if (e.hp > 0) walk(b, e, dt);
  if (b.enemies.some((e) => e.hp <= 0)) b.enemies = b.enemies.filter((e) => e.hp > 0);
  if (b.wave) b.cleared = clearedWaves(b);

  // A wall that falls with the last enemy is lost.
  if (b.hp <= 0 || b.time >= b.end) close(w, b, s, false);
  else if (b.wave === WAVES && b.cleared === WAVES) close(w, b, s, true);
}

function spawn(b: Breach): void {
  while (b.schedule[0] && b.schedule[0].at <= b.time) {
    b.serial += 1;
    b.spawned += 1;
    b.enemies.push({ ...b.schedule.shift()!, id: b.serial, y: 0, wave: b.wave });
  }
}

/** A wave is cleared once it is all out and nobody of it or of an earlier one is left. */
function clearedWaves(b: Breach): number {
  let oldest = b.schedule.length ? b.wave : b.wave + 1;
  for (const e of b.enemies) oldest = Math.min(oldest, e.wave);
  return oldest - 1;
}

/** In the first three waves an enemy must clear the portal before it can be shot. */
function targetable(b: Breach, e: BreachEnemy): boolean {
  return e.hp > 0 && (b.wave > 3 || e.y >= 0.09 || b.time >= e.at + 1);
}

function shoot(b: Breach, u: BreachDefender): void {
  const first = b.enemies.find((e) => targetable(b, e));
  if (!first) return;
  if (u.auto) u.lane = first.lane;
  if (u.bot && b.energy >= RIVAL_ENERGY) rivalPower(b, u);
  const target = b.enemies.find((e) => e.lane === u.lane && targetable(b, e)) ?? first;
  const factor = target.lane !== u.lane ? SHOT.elsewhere : u.auto ? SHOT.auto : SHOT.manual;
  damage(b, u, target, Math.max(1, Math.round(u.power * factor)));
  u.shot = { at: b.time, lane: target.lane, y: target.y };
  u.next = b.time + SHOT_REST;
}

function rivalPower(b: Breach, u: BreachDefender): void {
  if (b.hp <= b.max - 50) power(b, u, 'heal');
  else if (b.enemies.filter((e) => targetable(b, e)).length >= 4) power(b, u, 'freeze');
}

/** An enemy strikes the wall: what the lane's barrier does not hold, the wall loses. */
export function strike(b: Pick<Breach, 'time' | 'hp' | 'barriers' | 'effects'>, e: BreachEnemy): void {
  const strength = e.boss ? BOSS_LEAK : Math.min(44, 12 + Math.ceil((25 * e.hp) / e.max));
  const blocked = Math.min(strength, b.barriers[e.lane]!);
  b.barriers[e.lane]! -= blocked;
  b.hp = Math.max(0, b.hp - (strength - blocked));
  fx(b, 'leak', e.lane, 1, strength - blocked);
}

function walk(b: Breach, e: BreachEnemy, dt: number): void {
  e.y += dt * e.speed;
  if (e.y < 1) return;
  strike(b, e);
  e.hp = 0;
}

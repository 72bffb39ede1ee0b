import type { LaneBattleView, LaneObject } from '../../classic/frontier/battles/lane/rules.ts';
import type { Breach, BreachDefender } from '../../classic/frontier/events/breach/records.ts';
import { WALL, WAVES } from '../../classic/frontier/events/breach/tables.ts';
import { tick as hold } from '../../classic/frontier/events/breach/waves.ts';
import type { EngineServices } from '../../classic/frontier/engine/services.ts';
import type { World } from '../../classic/frontier/ground/records.ts';
import { launchTrail } from '../../classic/frontier/battles/lane/launch.ts';
import { frontBattle } from '../../classic/frontier/battles/expedition/rules.ts';
import { player } from '../../classic/frontier/ground/lookups.ts';
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { freshBoard } from '../play/board.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';

/** Seconds between two snapshots, and of the scene. */
const EVERY = 0.15;
const SECONDS = 1.8;

/** A final guardian with two packs that fall one after the other, before 999 soldiers with every effect at once. */
function fullestRoad(): LaneBattleView[] {
  const w = freshBoard(5);
  const p = player(w, 'seat0')!;
  p.formations[0] = ['nova', 'bram', 'iris', 'volt', 'nyx'];
  launchTrail(w, p, frontBattle(w, p, 0, 'seat0#0', 300, { infantry5: 100, armor3: 100 }, 50));
  const battle = view(w, 'seat0').battles[0]!;

  const foe = (kind: LaneObject['kind'], x: number, y: number, hp: number): LaneObject => {
    return { at: x, origin: x, kind, x, y, value: '', hp: Math.max(0, hp), maxHp: 400 };
  };
  const now = { at: 0, x: 0.7, y: 0.3 };
  const scene: Partial<LaneBattleView> = {
    count: 999,
    burstAt: 0,
    shot: now,
    cast: { ...now, hero: 'nova', kind: 'wave', fr: '', en: '', amount: 80, duration: 0, style: 'solo', rank: 2 },
    barrier: 120,
    furyUntil: 99,
    hasteUntil: 99,
    impacts: Array.from({ length: 14 }, (_, i) => {
      return { at: 0, x: i / 14, y: 0.3, spawn: 0, lane: 0, amount: 37 * i, dead: i % 3 === 0 };
    }),
    drone: { ...now, frame: 1, level: 1, ready: 0, damage: 9 },
    pairCast: { ...now, id: 'focus', amount: 90 },
    crossing: { ...now, value: '+9', before: 400, after: 640, charged: false, crate: false, beacon: false },
    expedition: { ...battle.expedition!, warning: { x: 0.72, left: 0.8 }, armored: true },
  };
  return Array.from({ length: Math.round(SECONDS / EVERY) }, (_, i) => {
    const packs = [foe('enemy', 0.25, 0.3 + 0.02 * i, 400 - 60 * i), foe('enemy', 0.75, 0.2 + 0.02 * i, 400 - 30 * i)];
    const objects = [...packs.filter(({ hp }) => hp > 0), foe('boss', 0.5, 0.3, 300)];
    return { ...battle, ...scene, t: EVERY * i, x: 0.5 + 0.3 * Math.sin(i / 2), objects };
  });
}

/** The last waves of a breach before a defender who strikes everybody down in the portals. */
function strongestBreach(): Breach[] {
  const unit: BreachDefender = {
    id: 'seat0',
    key: 'seat0#0',
    army: 0,
    name: '',
    color: '#ffd05a',
    heroes: ['nova', 'bram', 'iris', 'volt', 'nyx'],
    bot: false,
    power: 9999,
    lane: 0,
    arrived: true,
    skipped: 0,
    eta: 0,
    auto: true,
    next: 0,
    ready: 0,
    damage: 0,
    shot: null,
  };
  const b = { id: 'bd1', tier: 3, time: 100, end: 999, next: 100, wave: WAVES - 2, cleared: 0, spawned: 0, serial: 0 };
  const wall = { hp: WALL, max: WALL, freezeUntil: 0, barriers: [90, 90, 90], energy: 0, kills: 0 };
  const breach = { ...b, ...wall, units: [unit], enemies: [], effects: [], schedule: [] } as unknown as Breach;
  const step = () => hold({ time: breach.time + EVERY, breaches: [breach] } as World, EVERY, {} as EngineServices);
  // Most of the wave has come out by now.
  for (let i = 0; i < 8 / EVERY; i++) step();
  return Array.from({ length: Math.round(SECONDS / EVERY) }, () => {
    step();
    return structuredClone(breach);
  });
}

/**
 * One frame of a scene at a phone's size: what script and canvas calls take, and then with the drawing itself, which the
 * browser would put off and a phone's graphics chip would do.
 */
export async function* figures(): AsyncGenerator<Figure> {
  const scenes: [name: string, scene: Scene][] = [
    ['lane battle at its fullest', { road: fullestRoad(), every: EVERY, seconds: SECONDS }],
    ['breach whose enemies fall in the portals', { breach: strongestBreach(), every: EVERY, seconds: SECONDS }],
  ];
  const { page, close } = await canvasPage();
  try {
    for (const [name, scene] of scenes) {
      const { calls, drawn, first } = await page.evaluate(play, scene);
      yield { name: `${name}: median frame`, value: quantile(calls, 0.5), unit: 'ms', most: 8 };
      yield { name: `${name}: slowest of twenty`, value: quantile(calls, 0.95), unit: 'ms' };
      yield { name: `${name}: without a graphics chip`, value: quantile(drawn, 0.5), unit: 'ms', most: 8 };
      yield { name: `${name}: first frame, likewise`, value: Math.min(...first), unit: 'ms' };
    }
  } finally {
    await close();
  }
  const laptop = await canvasPage({ width: 1440, height: 900 }, 1);
  try {
    const times = await laptop.page.evaluate(playWide, fullestRoad());
    const name = 'lane battle on a laptop without a graphics chip: median frame';
    yield { name, value: quantile(times, 0.5), unit: 'ms', most: 20 };
  } finally {
    await laptop.close();
  }
}

interface Scene {
  road?: LaneBattleView[];
  breach?: Breach[];
  every: number;
  seconds: number;
}

interface Times {
  calls: number[];
  drawn: number[];
  /** On surfaces that have never shown the scene. */
  first: number[];
}

/** Runs in the page. Every frame is played a few times and counts with its fastest, so that other programs do not. */
async function play({ road, breach, every, seconds }: Scene): Promise<Times> {
  const addresses = ['/classic/frontier/art/lane/renderer.ts', '/classic/frontier/events/breach/renderer.ts'];
  const [lane, defence] = (await Promise.all(addresses.map((address) => import(/* @vite-ignore */ address)))) as [
    typeof import('../../classic/frontier/art/lane/renderer.ts'),
    typeof import('../../classic/frontier/events/breach/renderer.ts'),
  ];
  // The two scenes ask the browser for different surfaces.
  let canvas: HTMLCanvasElement;
  const renew = (height = 453) => {
    canvas = document.createElement('canvas');
    document.querySelector('canvas')!.replaceWith(canvas);
    canvas.style.cssText = `width:100vw;height:${height}px`;
  };
  renew();
  const pause = () => new Promise((resolve) => setTimeout(resolve, 20));
  const frame = (i: number, round: number, drawn: boolean) => {
    const time = 1e5 * round + (1000 * i) / 60;
    const snapshot = Math.floor(i / 60 / every);
    const start = performance.now();
    if (road) lane.drawBattle(canvas, road[snapshot]!, { time });
    else defence.drawBreach(canvas, breach![snapshot]!, { me: 'seat0', time });
    // Whoever asks for a pixel gets it drawn.
    if (drawn) canvas.getContext('2d')!.getImageData(0, 0, 1, 1);
    return performance.now() - start;
  };

  // The pictures load on use.
  for (let i = 0; i < 40; i++) {
    frame(0, 0, false);
    await pause();
  }
  const measure = async (drawn: boolean): Promise<number[]> => {
    const times = Array.from({ length: Math.floor(60 * seconds) }, () => Infinity);
    for (let round = 1; round <= 5; round++) {
      for (let i = 0; i < times.length; i++) {
        times[i] = Math.min(times[i]!, frame(i, round, drawn));
        if (i % 10 === 0) await pause();
      }
    }
    return times;
  };
  const [calls, drawn] = [await measure(false), await measure(true)];
  const first: number[] = [];
  for (let i = 0; i < 8; i++) {
    // Another size makes everything prepared outdated.
    renew(450 + (i % 2));
    first.push(frame(0, 10 + i, true));
    await pause();
  }
  return { calls, drawn, first };
}

/** Runs in the page: the battle over the land that surrounds it on wide screens, drawn to the last pixel. */
async function playWide(road: LaneBattleView[]): Promise<number[]> {
  const address = '/classic/frontier/art/lane/renderer.ts';
  const { drawBattle, drawLand } = (await import(
    /* @vite-ignore */ address
  )) as typeof import('../../classic/frontier/art/lane/renderer.ts');
  const land = document.querySelector('canvas')!;
  const battle = document.createElement('canvas');
  battle.style.cssText = 'position:absolute;left:160px;top:80px;width:710px;height:820px';
  document.body.append(battle);
  const times: number[] = [];
  for (let i = 0; i < 120; i++) {
    const start = performance.now();
    drawBattle(battle, road[Math.floor(i / 10)]!, { time: i * 15 });
    drawLand(land, battle);
    for (const canvas of [battle, land]) canvas.getContext('2d')!.getImageData(0, 0, 1, 1);
    // The pictures load on use.
    if (i >= 60) times.push(performance.now() - start);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  return times;
}

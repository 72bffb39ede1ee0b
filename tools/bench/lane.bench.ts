import type { LaneBattleView, LaneObject } from '../../classic/frontier/battles/lane/rules.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';

/** A road at its fullest: a gate pair, three columns, a guardian, a whole squad, and every effect at once. */
function crowdedRoad(): LaneBattleView {
  const object = (kind: LaneObject['kind'], x: number, y: number, value = ''): LaneObject => {
    const hp = kind === 'gate' ? 0 : 400;
    return { at: 10 * y, kind, x, y, value, hp, maxHp: hp };
  };
  const now = { at: 0, x: 0.7, y: 0.3 };
  return {
    id: 'seat0',
    key: 'seat0#0',
    army: 0,
    regular: 300,
    tile: 0,
    x: 0.4,
    aim: 0.4,
    count: 640,
    t: 0,
    duration: 26,
    power: 60,
    objects: [
      object('gate', 0.25, 0.6, '×2'),
      object('gate', 0.75, 0.6, '−120'),
      object('enemy', 0.3, 0.45),
      object('enemy', 0.7, 0.3),
      object('enemy', 0.5, 0.2),
      object('boss', 0.5, 0.1),
    ],
    shot: now,
    burstReady: 0,
    burstAt: 0,
    manualUntil: 4,
    auto: true,
    heroes: ['nova', 'bram', 'iris', 'volt', 'nyx'],
    corps: [
      ['infantry5', 100],
      ['armor3', 100],
    ],
    gateBonus: 0.2,
    abilities: [],
    cast: { ...now, hero: 'nova', kind: 'wave', fr: '', en: '', amount: 80, duration: 0, style: 'solo', rank: 2 },
    autoPowers: true,
    barrier: 120,
    furyUntil: 99,
    hasteUntil: 99,
    impacts: Array.from({ length: 14 }, (_, i) => ({
      at: 0,
      x: i / 14,
      y: 0.3,
      spawn: 0,
      lane: 0,
      amount: 37 * i,
      dead: i % 3 === 0,
    })),
    drone: { ...now, frame: 1, level: 1, ready: 0, damage: 9 },
    pairCast: { ...now, id: 'focus', amount: 90 },
    crossing: { ...now, value: '+9', before: 400, after: 640, charged: false, crate: false, beacon: false },
  };
}

/** Script and canvas calls of one frame of the lane battle at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const { page, close } = await canvasPage();
  try {
    const times = await page.evaluate(play, crowdedRoad());
    yield { name: 'lane battle, everything at once: median frame', value: quantile(times, 0.5), unit: 'ms', most: 8 };
    yield { name: 'lane battle, everything at once: slowest of twenty', value: quantile(times, 0.95), unit: 'ms' };
  } finally {
    await close();
  }
}

/** Runs in the page. Every frame is played a few times and counts with its fastest, so that other programs do not. */
async function play(battle: LaneBattleView): Promise<number[]> {
  const address = '/classic/frontier/art/lane/renderer.ts';
  const { drawBattle } = (await import(
    /* @vite-ignore */ address
  )) as typeof import('../../classic/frontier/art/lane/renderer.ts');
  const canvas = document.querySelector('canvas')!;
  const pause = () => new Promise((resolve) => setTimeout(resolve, 20));
  /** Effects start at battle time 0, so that the first seconds show them all. */
  const frame = (i: number, round: number) => {
    const view = { ...battle, t: Math.floor(i / 9) * 0.15, x: 0.5 + 0.3 * Math.sin(i / 12) };
    const start = performance.now();
    drawBattle(canvas, view, { time: 1e5 * round + i * 16.7 });
    return performance.now() - start;
  };

  // The pictures load on use.
  for (let i = 0; i < 40; i++) {
    frame(0, 0);
    await pause();
  }
  const times = Array.from({ length: 60 }, () => Infinity);
  for (let round = 1; round <= 5; round++) {
    for (let i = 0; i < times.length; i++) {
      times[i] = Math.min(times[i]!, frame(i, round));
      if (i % 10 === 0) await pause();
    }
  }
  return times;
}

/*
 * Measures how long frames of two co-operative games take to draw in a page of a phone's size. The
 * snapshots are made here in Node by the game's own steps, then handed to the page as plain data,
 * where the scenes module draws them and returns the times. Both series are ready before the
 * browser opens.
 */
import { setPresence } from '../../classic/frontier/alliance/command-post/presence.ts';
import type { EngineServices } from '../../classic/frontier/engine/services.ts';
import { wall } from '../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import type { Breach } from '../../classic/frontier/events/breach/records.ts';
import { WALL, WAVES } from '../../classic/frontier/events/breach/tables.ts';
import { tick as hold } from '../../classic/frontier/events/breach/waves.ts';
import type { StormPublic } from '../../classic/frontier/events/isles/view.ts';
import type { World } from '../../classic/frontier/ground/records.ts';
import { connected, freshBoard, send } from '../play/board.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';
import type { Shots } from './scenes/events.ts';

/** A snapshot comes about as often, s. */
const EVERY = 0.15;
/**
 * 14 snapshots, 0.15 s apart, make 2.1 s. `largestWave` takes half of them on each side of its
 * peak, so the number has to be even.
 */
const SNAPSHOTS = 14;

/** Two seconds of the last wave while most of it is on the field, against nine defenders. */
function largestWave(): Breach[] {
  // Three defenders to each of the three lanes; the first three seats are not on automatic, the
  // other six are.
  const units = Array.from({ length: 9 }, (_, i) => ({
    id: `seat${i}`,
    key: `seat${i}#0`,
    army: 0,
    name: `${i}`,
    color: '#ffd05a',
    bot: false,
    power: 4,
    heroes: ['nova', 'bram', 'iris', 'volt', 'nyx'],
    lane: i % 3,
    arrived: true,
    skipped: 0,
    eta: 0,
    auto: i > 2,
    next: 0,
    ready: 0,
    damage: 0,
    shot: null,
  }));
  const b: Breach = {
    id: 'bd1',
    host: 'seat0',
    alliance: null,
    tile: 5,
    tier: 3,
    time: 100,
    start: 0,
    end: 999,
    next: 100,
    wave: WAVES - 2,
    cleared: WAVES - 2,
    spawned: 0,
    energy: 100,
    hp: WALL,
    max: WALL,
    freezeUntil: 0,
    barriers: [90, 90, 90],
    units,
    enemies: [],
    effects: [],
    schedule: [],
    kills: 0,
    serial: 0,
  };
  const seen: Breach[] = [];
  // Runs until the last wave has begun and its schedule is empty, so the peak lies within what was
  // seen.
  while (b.wave < WAVES || b.schedule.length) {
    // The casts hide that the step gets a world of two fields and no services at all. If it comes
    // to read more, that has to be added here.
    hold({ time: b.time + 0.05, breaches: [b] } as World, 0.05, {} as EngineServices);
    // Nobody wins meanwhile, and half of the wall burns.
    b.hp = WALL / 5;
    // Keeps every third step, as 0.15 / 0.05 is 3. Rounding is needed because the time is a sum of
    // fractions. The clone is needed because the next steps change the same object.
    if (Math.round(b.time / 0.05) % Math.round(EVERY / 0.05) === 0) seen.push(structuredClone(b));
  }
  const fullest = seen.reduce((best, one, i) => (one.enemies.length > seen[best]!.enemies.length ? i : best), 0);
  // With the peak at index 20 this gives 13 to 26.
  return seen.slice(fullest - SNAPSHOTS / 2, fullest + SNAPSHOTS / 2);
}

/** Two seconds of a match between eight commanders, in its second minute. */
function busySea(): StormPublic[] {
  const w = freshBoard(5);
  // Fills in season and serial from the board at the moment of each order.
  const order = (id: string, op: string, fields: object) =>
    send(w, id, { type: 'isles', season: w.season, id: w.isles.serial, op, ...fields });
  // Even and odd places go to opposite sides. Everybody has joined before the first one reports
  // ready.
  connected(w).forEach((id, i) => order(id, 'join', { army: 0, side: i % 2 }));
  for (const id of connected(w)) order(id, 'ready', { enabled: true });
  for (const id of connected(w)) order(id, 'auto', { enabled: true });
  setPresence(w, connected(w));
  // Leads 75 s into the match before the first snapshot is taken.
  tick(w, 75);
  return Array.from({ length: SNAPSHOTS }, () => {
    tick(w, EVERY);
    return structuredClone(wall(w).storm!);
  });
}

/** Script and canvas calls of a frame of the co-operative games at their busiest, at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const shots: Shots = { every: EVERY, breach: largestWave(), isles: busySea() };
  const { page, close } = await canvasPage();
  try {
    for (const scene of ['breach', 'isles'] as const) {
      const times = await page.evaluate(play, { scene, shots });
      const name = scene === 'breach' ? 'breach at its largest wave' : 'Storm Isles with eight commanders';
      yield { name: `${name}: median frame`, value: quantile(times, 0.5), unit: 'ms', most: 8 };
      // The 95th percentile. It has no `most`, so it is reported without an aim.
      yield { name: `${name}: slowest of twenty`, value: quantile(times, 0.95), unit: 'ms' };
    }
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play({ scene, shots }: { scene: 'breach' | 'isles'; shots: Shots }): Promise<number[]> {
  const address = '/tools/bench/scenes/events.ts';
  const scenes = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/events.ts');
  return scenes[scene](document.querySelector('canvas')!, shots);
}

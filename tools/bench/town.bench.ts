/*
 * Measures how long a grown town takes to draw in a browser page, in several states of touch,
 * season and hour. One town view is made from a full board and shared by the scenes, which run in
 * turn on a single page. Each scene's times give two figures, so six scenes give twelve.
 */
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { fullBoard } from './board.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';
import type { TownScene, TownShot } from './scenes/town.ts';

/**
 * Spread into two scenes, so that the still and the dragged night differ in nothing but the drag.
 */
const RAINY_NIGHT = { season: 2, seconds: 1125 };
const SCENES: TownScene[] = [
  { name: 'at rest' },
  { name: 'dragged', drag: 12 },
  { name: 'pinched', pinch: 0.02 },
  { name: 'on a rainy night', ...RAINY_NIGHT },
  { name: 'dragged on a rainy night', drag: 12, ...RAINY_NIGHT },
  { name: 'dragged in snow', drag: 12, season: 3, seconds: 225 },
];

/** Script and canvas calls of one frame of a grown town at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const town = view(fullBoard(), 'seat0').me!;
  const { page, close } = await canvasPage();
  try {
    for (const scene of SCENES) {
      const times = await page.evaluate(play, { town, scene });
      yield { name: `town ${scene.name}: median frame`, value: quantile(times, 0.5), unit: 'ms', most: 8 };
      // The 0.95 quantile leaves out the slowest twentieth, so a lone hiccup does not decide the
      // figure.
      yield { name: `town ${scene.name}: slowest of twenty`, value: quantile(times, 0.95), unit: 'ms', most: 8 };
    }
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play(shot: TownShot): Promise<number[]> {
  const address = '/tools/bench/scenes/town.ts';
  const scenes = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/town.ts');
  return scenes.play(shot);
}

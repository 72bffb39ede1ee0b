/*
 * Times the drawing of the world map in a browser page and yields two figures for each scene. One
 * seat's view of the full board is made once and sent into the page with each scene in turn. There
 * play loads the drawing code and hands back the frame times, from which the quantiles are taken
 * on this side.
 */
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { fullBoard } from './board.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';
import type { MapShot, Scene } from './scenes/map.ts';

/**
 * A pinch of 0.02 swings the zoom by a factor of up to exp(0.2), so a zoom of 3 goes between about
 * 2.5 and 3.7.
 */
const SCENES: Scene[] = [
  { name: 'at rest', zoom: 4.4 },
  { name: 'dragged', zoom: 4.4, drag: 0.15 },
  { name: 'whole board, dragged', zoom: 1, drag: 0.15 },
  { name: 'pinched', zoom: 3, pinch: 0.02 },
  { name: 'dragged on a rainy night', zoom: 4.4, drag: 0.15, season: 2, seconds: 1125 },
];

/** Script and canvas calls of one frame of the world map at a phone's size, with sixty armies on the move. */
export async function* figures(): AsyncGenerator<Figure> {
  const board = view(fullBoard(), 'seat0');
  const { page, close } = await canvasPage();
  try {
    for (const scene of SCENES) {
      const times = await page.evaluate(play, { board, scene });
      const name = `world map, sixty armies, ${scene.name}`;
      yield { name: `${name}: median frame`, value: quantile(times, 0.5), unit: 'ms', most: 8 };
      yield { name: `${name}: slowest of twenty`, value: quantile(times, 0.95), unit: 'ms', most: 8 };
    }
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play(shot: MapShot): Promise<number[]> {
  // The function is sent to the page as text, so it can use nothing from this module's scope, only
  // its argument and what it imports here.
  const address = '/tools/bench/scenes/map.ts';
  const scenes = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/map.ts');
  return scenes.play(shot);
}

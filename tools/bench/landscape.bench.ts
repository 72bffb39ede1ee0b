/*
 * Times the dragged strategic map in a real page at three zoom levels. One snapshot is made here
 * and handed to the page for each zoom, where the scene module drags the map and returns its frame
 * times; these become a median and a 95th percentile.
 */
import { snapshotOf } from '../../front/fixture.ts';
import type { PlayerSnapshot } from '../../front/snapshot.ts';
import { canvasPage } from './canvas-page.ts';
import { type Figure, quantile } from './figure.ts';

/** Script and canvas calls of a frame while the strategic map is dragged, with 2,000 cities and 100 marches. */
export async function* figures(): AsyncGenerator<Figure> {
  const { page, close } = await canvasPage();
  const s = snapshotOf('leader');
  try {
    for (const zoom of [3, 7, 14]) {
      const times = await page.evaluate(play, { s, zoom });
      const name = `strategic map dragged, 2,000 cities, 100 marches, zoom ${zoom}`;
      yield { name: `${name}: median`, value: quantile(times, 0.5), unit: 'ms', most: 8 };
      yield { name: `${name}: 95th percentile`, value: quantile(times, 0.95), unit: 'ms', most: 8 };
    }
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play({ s, zoom }: { s: PlayerSnapshot; zoom: number }): Promise<number[]> {
  // The function is sent to the page as text, so it can use nothing from this module but its
  // argument.
  const address = '/tools/bench/scenes/landscape.ts';
  const { drag } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/landscape.ts');
  return drag(document.querySelector('canvas')!, s, zoom);
}

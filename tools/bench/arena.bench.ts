import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';

/** Script and canvas calls of a frame of the arena at its busiest, at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const { page, close } = await canvasPage();
  try {
    const times = await page.evaluate(play);
    yield { name: 'duel of heroes, five against five: median frame', value: quantile(times, 0.5), unit: 'ms', most: 8 };
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play(): Promise<number[]> {
  const address = '/tools/bench/scenes/arena.ts';
  const { duel } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/arena.ts');
  return duel(document.querySelector('canvas')!);
}

import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';
import type { Game } from './scenes/games.ts';

/** Script and canvas calls of a frame of each game of skill at its busiest, at a phone's size. */
export async function* figures(): AsyncGenerator<Figure> {
  const { page, close } = await canvasPage();
  try {
    for (const game of await page.evaluate(all)) {
      const times = await page.evaluate(play, game);
      yield { name: `game of skill, ${game}: median frame`, value: quantile(times, 0.5), unit: 'ms', most: 8 };
    }
  } finally {
    await close();
  }
}

/** Runs in the page, as does the next one. */
async function all(): Promise<Game[]> {
  const address = '/tools/bench/scenes/games.ts';
  const { scenes } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/games.ts');
  return Object.keys(scenes) as Game[];
}

async function play(game: Game): Promise<number[]> {
  const address = '/tools/bench/scenes/games.ts';
  const { scenes } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/games.ts');
  return scenes[game](document.querySelector('canvas')!);
}

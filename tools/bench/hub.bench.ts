import type { PhoneSnapshot } from '../../classic/frames.ts';
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { fullBoard } from './board.ts';
import { canvasPage } from './canvas-page.ts';
import { median, type Figure } from './figure.ts';

/** What a tap on the territory hub costs, on a full board in mid-season. */
export async function* figures(): AsyncGenerator<Figure> {
  const board = { ...view(fullBoard(), 'seat0'), campaign: 'bench' } as PhoneSnapshot;
  const { page, close } = await canvasPage();
  try {
    yield { name: 'opening the territory hub', value: median(await page.evaluate(play, board)), unit: 'ms', most: 16 };
  } finally {
    await close();
  }
}

/** Runs in the page. */
async function play(board: PhoneSnapshot): Promise<number[]> {
  const address = '/tools/bench/scenes/hub.ts';
  const { open } = (await import(/* @vite-ignore */ address)) as typeof import('./scenes/hub.ts');
  return open(board);
}

import type { Figure } from './figure.ts';
import { walk } from './walk.ts';

/** What a phone holds at most of canvases and decoded pictures on two ways through all screens. */
export async function* figures(): AsyncGenerator<Figure> {
  let most = 0;
  for await (const { canvases, pictures } of walk(2, 250)) most = Math.max(most, canvases + pictures);
  yield { name: 'pictures and canvases of a phone on all screens', value: most / 1e6, unit: 'MB', most: 150 };
}

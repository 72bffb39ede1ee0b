import { afterAll, beforeAll, expect, test } from 'vitest';
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { canvasPage } from '../../tools/bench/canvas-page.ts';
import { freshBoard } from '../../tools/play/board.ts';
import { dice } from '../../tools/play/dice.ts';

let stage: Awaited<ReturnType<typeof canvasPage>>;
beforeAll(async () => {
  stage = await canvasPage();
});
afterAll(() => stage?.close());

test('ground that was moved and patched looks like ground drawn at once', async () => {
  const d = dice(7);
  const board = view(freshBoard(7), 'seat0');
  // Whole pixels, so that both pictures fall on the same raster.
  const pixel = 1 / 64;
  const steps = Array.from({ length: 16 }, (_, i) => ({
    cx: 12 + Math.round(4 * Math.sin(i) * 64) * pixel,
    cy: 14 + Math.round(5 * Math.cos(i / 2) * 64) * pixel,
    tile: d.whole(0, board.tiles.length - 1),
    owner: d.pick([...board.players.map(({ id }) => id), 'ai', null]),
  }));

  const content = `import { drawWorld } from '/classic/frontier/art/world-map/renderer.ts'; Object.assign(window, { drawWorld });`;
  await stage.page.addScriptTag({ type: 'module', content });
  await stage.page.waitForFunction('window.drawWorld');
  const differing = await stage.page.evaluate(compare, { board, steps, visible: 24 });
  // A few pixels where borders cross; a lost strip would be thousands.
  expect(Math.max(...differing)).toBeLessThan(200);
});

interface Script {
  /** Smaller differences come from smoothing. */
  visible: number;
  board: ReturnType<typeof view>;
  steps: { cx: number; cy: number; tile: number; owner: string | null }[];
}

/** Runs in the page: how many values differ after each step. */
async function compare({ board, steps, visible }: Script): Promise<number[]> {
  const { drawWorld } = globalThis as unknown as typeof import('../../classic/frontier/art/world-map/renderer.ts');
  const canvas = (): HTMLCanvasElement => Object.assign(document.createElement('canvas'), { width: 400, height: 600 });
  const pixels = (on: HTMLCanvasElement) => on.getContext('2d')!.getImageData(0, 0, on.width, on.height).data;
  const played = canvas();
  const zoom = (32 * board.w) / 400;
  let v = board;
  // The pictures load on use, some only once others are there.
  const { fetch, createImageBitmap } = window;
  let loading = 0;
  const load = (...what: Parameters<typeof fetch>) => (loading++, fetch(...what));
  const decode = (...what: [ImageBitmapSource]) => createImageBitmap(...what).finally(() => loading--);
  Object.assign(window, { fetch: load, createImageBitmap: decode });
  do {
    while (loading) await new Promise((resolve) => setTimeout(resolve, 10));
    drawWorld(played, v, { zoom, ...steps[0], time: 0 });
  } while (loading);
  return steps.map(({ tile, owner, cx, cy }) => {
    const tiles = v.tiles.with(tile, { ...v.tiles[tile]!, owner });
    v = { ...v, tiles };
    const fresh = canvas();
    for (const on of [played, fresh]) drawWorld(on, v, { zoom, cx, cy, time: 0, worldTime: v.time });
    const expected = pixels(fresh);
    return pixels(played).filter((value, i) => Math.abs(value - expected[i]!) > visible).length;
  });
}

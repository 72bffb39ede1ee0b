/*
 * Draws maps on canvases in a real browser page and judges them by their pixels. Each test first
 * loads a drawing module through a script tag that hangs it on `window`, then sends a function to
 * the page, which paints frames and returns plain numbers or words to compare. Those functions
 * travel as text, so they can use only their argument and what the page holds. The first two tests
 * share one page, which is why whatever they replace there matters to the other; the last one
 * opens and closes its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { canvasPage } from '../../tools/bench/canvas-page.ts';
import { freshBoard } from '../../tools/play/board.ts';
import { dice } from '../../tools/play/dice.ts';

let stage: Awaited<ReturnType<typeof canvasPage>>;
beforeAll(async () => {
  stage = await canvasPage();
});
// If the page never opened, `stage` is still unset, and closing it must not hide the first error.
afterAll(() => stage?.close());

test('ground that was moved and patched looks like ground drawn at once', async () => {
  const d = dice(7);
  const board = view(freshBoard(7), 'seat0');
  // Whole pixels, so that both pictures fall on the same raster.
  const pixel = 1 / 64;
  // Centres are rounded to multiples of 1/64. For step 1, 4 × sin 1 × 64 is about 215.4, so 215 /
  // 64 = 3.359375 and `cx` is 15.359375. Sine and cosine run at different speeds, so the map moves
  // both ways, and each step also gives one tile another owner, or none.
  const steps = Array.from({ length: 16 }, (_, i) => ({
    cx: 12 + Math.round(4 * Math.sin(i) * 64) * pixel,
    cy: 14 + Math.round(5 * Math.cos(i / 2) * 64) * pixel,
    tile: d.whole(0, board.tiles.length - 1),
    owner: d.pick([...board.players.map(({ id }) => id), 'ai', null]),
  }));

  // What a module imports stays private to it; on `window` the function sent to the page can find
  // it.
  const content = `import { drawWorld } from '/classic/frontier/art/world-map/renderer.ts'; Object.assign(window, { drawWorld });`;
  await stage.page.addScriptTag({ type: 'module', content });
  await stage.page.waitForFunction('window.drawWorld');
  // One number comes back for each step. Red, green, blue and alpha are compared singly, so one
  // pixel can count up to four times, and 200 values are at least 50 pixels.
  const differing = await stage.page.evaluate(compare, { board, steps, visible: 24 });
  // A few pixels where borders cross; a lost strip would be thousands.
  expect(Math.max(...differing)).toBeLessThan(200);
});

/**
 * Handed over by `evaluate`, so it has to be plain data that survives being copied into the page.
 */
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
  // This canvas lives through all steps and carries over what earlier frames left; its rival is
  // new at each step.
  const played = canvas();
  const zoom = (32 * board.w) / 400;
  let v = board;
  // The pictures load on use, some only once others are there.
  const { fetch, createImageBitmap } = window;
  // Counts pictures from the start of their request to the end of their decoding: `fetch` adds
  // one, a finished `createImageBitmap` takes one away. This holds as long as each request leads
  // to one decoding; a request that never reached it would keep the loop below waiting.
  let loading = 0;
  const load = (...what: Parameters<typeof fetch>) => (loading++, fetch(...what));
  const decode = (...what: [ImageBitmapSource]) => createImageBitmap(...what).finally(() => loading--);
  Object.assign(window, { fetch: load, createImageBitmap: decode });
  // Drawing itself may start requests, so the count is looked at after each drawing. The loop ends
  // with a drawing that finds nothing under way and asks for nothing more.
  do {
    while (loading) await new Promise((resolve) => setTimeout(resolve, 10));
    drawWorld(played, v, { zoom, ...steps[0], time: 0 });
  } while (loading);
  return steps.map(({ tile, owner, cx, cy }) => {
    // `with` copies the list, so the board of the step before stays as it was. Changes add up:
    // step 5 still shows the owners set by steps 0 to 4.
    const tiles = v.tiles.with(tile, { ...v.tiles[tile]!, owner });
    v = { ...v, tiles };
    const fresh = canvas();
    // Both canvases get the same board, place and times, so a difference can come only from what
    // the older one has kept.
    for (const on of [played, fresh]) drawWorld(on, v, { zoom, cx, cy, time: 0, worldTime: v.time });
    const expected = pixels(fresh);
    return pixels(played).filter((value, i) => Math.abs(value - expected[i]!) > visible).length;
  });
}

/**
 * A field left out keeps its value from the step before, except `returns`, which holds for its own
 * step.
 */
interface Step {
  scale?: number;
  left?: number;
  /** How far to the east the finest land has come. */
  loaded?: number;
  light?: 'day' | 'night';
  /** The player comes back from another screen. */
  returns?: boolean;
}

test('the strategic map follows a finger at once, and sharpens as a whole', async () => {
  const content = `import * as mosaic from '/front/world/landscape/mosaic.ts'; Object.assign(window, { mosaic });`;
  await stage.page.addScriptTag({ type: 'module', content });
  await stage.page.waitForFunction('window.mosaic');
  // What happens; what the next frame shows, with + if it painted land; what stands in the end, with … if it never stands.
  const story: [Step, string, string][] = [
    [{}, 'coarse 344 town 20 coarse 394 day 10 +', 'coarse 344 town 20 coarse 394 day 10'],
    [{ loaded: 600 }, 'coarse 344 town 20 coarse 394 day 10 +', 'coarse 344 town 20 coarse 394 day 10'],
    [{ loaded: 9000 }, 'fine 344 town 20 fine 394 day 10 +', 'fine 344 town 20 fine 394 day 10'],
    [{ light: 'night' }, 'fine 344 town 20 fine 394 night 10', 'fine 344 town 20 fine 394 night 10'],
    [{ left: -266 }, 'fine 334 town 20 fine 404 night 10 +', 'fine 334 town 20 fine 404 night 10'],
    [{ left: -276 }, 'fine 324 town 20 fine 414 night 10', 'fine 324 town 20 fine 414 night 10'],
    [{ scale: 2, left: -900 }, 'fine 300 town 40 fine 418 night 10', 'fine 300 town 20 fine 438 night 10'],
    [{ returns: true, loaded: 0 }, 'fine 300 town 20 fine 438 night 10', 'fine 300 town 20 fine 438 night 10 …'],
    [{ loaded: 9000 }, 'fine 300 town 20 fine 438 night 10 +', 'fine 300 town 20 fine 438 night 10'],
    [{ left: -1900 }, 'fine 660 far 98 night 10 +', 'fine 758 night 10'],
    [{ left: -5000 }, 'far 758 night 10 +', 'fine 758 night 10'],
  ];
  // To read a row: the town begins at 600 on the map, so with `left` at -256 it stands at pixel
  // 344, and 344 + 20 + 394 + 10 fill the 768 pixels. At scale 2 and -900 it stands at 2 × 600 -
  // 900 = 300. There it is first 40 wide, the old picture stretched, and then 20, painted anew.
  const steps = story.map(([step]) => step);
  expect(await stage.page.evaluate(paintStory, steps)).toEqual(story.map(([, ...rows]) => rows));
});

/** Runs in the page: a row across the strategic map, colour by colour, when its land has plain ones. */
function paintStory(story: Step[]): string[][] {
  const { lay, newMosaic, rest } = (
    globalThis as unknown as { mosaic: typeof import('../../front/world/landscape/mosaic.ts') }
  ).mosaic;
  // Each channel is one hex digit doubled, a multiple of 17, so that `row` can turn pixels back
  // into these short forms: 136 / 17 = 8 gives `#888`. A blended colour matches no name and shows
  // up in the row as raw digits.
  const COLORS = { far: '#00f', coarse: '#f00', fine: '#0f0', town: '#000', day: '#fff', night: '#888' };
  const [WIDTH, HEIGHT, SIDE] = [768, 256, 256];
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  const c = canvas.getContext('2d')!;
  // Smoothing would mix colours at the edges of a stretched picture and add runs of unnamed
  // colours.
  c.imageSmoothingEnabled = false;
  // Far taller than the window, so the vertical place of a strip never matters to the row that is
  // read.
  const strip = (to: CanvasRenderingContext2D, color: keyof typeof COLORS, x: number, width: number): void => {
    to.fillStyle = COLORS[color];
    to.fillRect(x, -9000, width, 18_000);
  };
  const row = (): string => {
    const { data } = c.getImageData(0, HEIGHT / 2, WIDTH, 1);
    const runs: [color: string, pixels: number][] = [];
    for (let i = 0; i < data.length; i += 4) {
      const digits = [...data.slice(i, i + 3)].map((n) => (n / 17).toString(16)).join('');
      const color = Object.entries(COLORS).find(([, one]) => one === `#${digits}`)?.[0] ?? digits;
      if (runs.at(-1)?.[0] === color) runs.at(-1)![1]++;
      else runs.push([color, 1]);
    }
    return runs.flat().join(' ');
  };

  const mosaic = newMosaic();
  const now = { scale: 1, left: -SIDE, loaded: 0, light: 'day' as const };
  // Reset at the start of each frame, so both tell of the latest frame alone.
  let [painted, composed] = [false, false];
  const frame = (): void => {
    const { scale, left, loaded, light } = now;
    [painted, composed] = [false, false];
    const painter: Parameters<typeof lay>[3] = {
      // With `loaded` at 600, land that starts at 500 is ready and land at 700 is not. The story's
      // second row still expects coarse land all across: sharp pieces must not appear one by one.
      ready: (area) => area.left < loaded,
      paint(to, area) {
        painted = true;
        strip(to, area.left < loaded ? 'fine' : 'coarse', area.left * scale, SIDE);
        // As wide at every scale, so that a stretched picture can be told from a new one.
        strip(to, 'town', 600 * scale, 20);
      },
    };
    // The light is the cover's key. Where it changes alone, in the fourth row, the new light is
    // expected at once and without a +, so no land may be painted for it.
    const cover = {
      key: light,
      paint(to: CanvasRenderingContext2D) {
        composed = true;
        // Placed by the window and not by the map: the last ten pixels, wherever the map has gone.
        strip(to, light, WIDTH - 10, 10);
      },
    };
    const view = { scale, left, top: -SIDE, width: WIDTH, height: HEIGHT };
    lay(
      c,
      mosaic,
      view,
      painter,
      (area) => strip(c, 'far', left + area.left * scale, (area.right - area.left) * scale),
      cover,
    );
  };

  // However busy the machine is, a frame has time for all that it may paint.
  performance.now = () => 0;
  // `returns` is split off because it is an event and no part of the view; it has to reach the
  // mosaic before the next frame is laid.
  const shown = story.map(({ returns, ...step }) => {
    if (returns) rest(mosaic);
    Object.assign(now, step);
    frame();
    const next = row() + (painted ? ' +' : '');
    // Time enough for the picture to settle. A cover still painted in the twentieth frame means
    // that it never does, hence the ….
    for (let i = 0; i < 20; i++) frame();
    return [next, row() + (composed ? ' …' : '')];
  });
  // The stand-still clock is a property of the object itself; once it is deleted, the browser's
  // own `now` shows through again for whoever uses this page next.
  Reflect.deleteProperty(performance, 'now');
  return shown;
}

test('after a leap to another scale no graphics chip shows the place that was left', async () => {
  const { page, close } = await canvasPage(undefined, undefined, true);
  try {
    const content = `import * as mosaic from '/front/world/landscape/mosaic.ts'; Object.assign(window, { mosaic });`;
    await page.addScriptTag({ type: 'module', content });
    await page.waitForFunction('window.mosaic');
    expect(await page.evaluate(leap)).toEqual(['near', 'far']);
  } finally {
    // This page is not the shared one, so it has to be closed here, even when the comparison
    // fails.
    await close();
  }
});

/** Runs in the page: what the middle of the map shows before and after. */
async function leap(): Promise<string[]> {
  const { lay, newMosaic } = (
    globalThis as unknown as { mosaic: typeof import('../../front/world/landscape/mosaic.ts') }
  ).mosaic;
  const SIDE = 512;
  const canvas = (): CanvasRenderingContext2D =>
    Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE }).getContext('2d')!;
  const c = canvas();
  const fill = (to: CanvasRenderingContext2D, color: string): void => {
    to.fillStyle = color;
    // Covers the canvas however far the drawing has been shifted.
    to.fillRect(-9000, -9000, 18_000, 18_000);
  };
  const mosaic = newMosaic();
  const frame = (scale: number, left: number): void => {
    const painter = { ready: () => true, paint: (to: CanvasRenderingContext2D) => fill(to, '#0f0') };
    // The chip keeps an old picture only if it holds lines.
    const cover = { key: '', paint: (to: CanvasRenderingContext2D) => to.stroke(new Path2D('M9 9L99 29L49 49')) };
    lay(c, mosaic, { scale, left, top: 0, width: SIDE, height: SIDE }, painter, () => fill(c, '#00f'), cover);
  };
  // A copy is read, since a canvas that is read itself leaves the chip.
  const middle = (): string => {
    const copy = canvas();
    copy.drawImage(c.canvas, 0, 0);
    return copy.getImageData(SIDE / 2, SIDE / 2, 1, 1).data[1] ? 'near' : 'far';
  };
  // Each turn waits for a real animation frame, so the picture of the first place can settle
  // before the leap.
  for (let i = 0; i < 12; i++) {
    frame(2, 0);
    await new Promise(requestAnimationFrame);
  }
  const before = middle();
  frame(1, -5000);
  return [before, middle()];
}

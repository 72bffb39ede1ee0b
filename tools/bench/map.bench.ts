import { view } from '../../classic/frontier/engine/snapshots.ts';
import { fullBoard } from './board.ts';
import { canvasPage } from './canvas-page.ts';
import { quantile, type Figure } from './figure.ts';

/** How the view changes from frame to frame: sectors of the centre, and the zoom's factor. */
interface Scene {
  name: string;
  zoom: number;
  drag?: number;
  pinch?: number;
}

const SCENES: Scene[] = [
  { name: 'at rest', zoom: 4.4 },
  { name: 'dragged', zoom: 4.4, drag: 0.15 },
  { name: 'whole board, dragged', zoom: 1, drag: 0.15 },
  { name: 'pinched', zoom: 3, pinch: 0.02 },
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
      yield { name: `${name}: slowest of twenty`, value: quantile(times, 0.95), unit: 'ms' };
    }
  } finally {
    await close();
  }
}

/** Runs in the page. Every frame is played a few times and counts with its fastest, so that other programs do not. */
async function play({ board, scene }: { board: ReturnType<typeof view>; scene: Scene }): Promise<number[]> {
  const address = '/classic/frontier/art/world-map/renderer.ts';
  const { drawWorld } = (await import(
    /* @vite-ignore */ address
  )) as typeof import('../../classic/frontier/art/world-map/renderer.ts');
  const canvas = document.querySelector('canvas')!;
  const home = board.tiles[board.me!.home]!;
  const pause = () => new Promise((resolve) => setTimeout(resolve, 20));
  const frame = (i: number) => {
    const drag = (scene.drag ?? 0) * 20;
    const camera = {
      cx: home.x + drag * Math.sin(i / 20),
      cy: home.y + drag * Math.cos(i / 30),
      zoom: scene.zoom * Math.exp((scene.pinch ?? 0) * 10 * Math.sin(i / 10)),
    };
    const start = performance.now();
    drawWorld(canvas, board, { ...camera, time: 1000 + i * 16.7, worldTime: board.time + i / 60 });
    return performance.now() - start;
  };

  // The pictures load on use.
  for (let i = 0; i < 40; i++) {
    frame(0);
    await pause();
  }
  const times = Array.from({ length: 120 }, () => Infinity);
  for (let round = 0; round < 5; round++) {
    for (let i = 0; i < times.length; i++) {
      times[i] = Math.min(times[i]!, frame(i));
      if (i % 10 === 0) await pause();
    }
  }
  return times;
}

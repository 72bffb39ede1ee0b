/*
 * Runs scenes and their picture store together on a fake clock, with the browser's canvas, fetch
 * and image decoding replaced by stubs. A sheet and a drawn fight act as two keepers of the same
 * pictures, and `held` shows what is left after each step. Frames count only while `draw` is
 * called, so a test closes a fight by letting time pass without it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let scenes: typeof import('./scenes.ts');
let pictures: typeof import('./pictures.ts');
const held = () => ['land', 'heroes', 'sea'].filter((name) => pictures.picture(name));

const duel = { name: 'duel', pictures: ['land', 'heroes'], light: {} };

/** A frame of a scene on the screen. */
function draw(scene: typeof duel): boolean {
  // Any property reads as a function that does nothing, and any write succeeds, so the drawing
  // setup runs without a real context.
  const context = new Proxy({}, { get: () => () => undefined, set: () => true });
  const canvas = { clientWidth: 300, clientHeight: 200, getContext: () => context };
  return scenes.begin(canvas as unknown as HTMLCanvasElement, scene)!.ready;
}

/** The open sheet leads to this fight, or to none. */
const open = (...names: string[]) => pictures.keepPictures('sheet', names);

/** Time goes by; a running fight is drawn all the while. */
async function pass(seconds: number, ask = () => {}): Promise<void> {
  // Half-second steps keep the frames closer together than the 1.5 seconds after which a scene
  // counts as closed. The async timer call also lets pending loads settle.
  for (let i = 0; i < 2 * seconds; i++) {
    ask();
    await vi.advanceTimersByTimeAsync(500);
  }
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('devicePixelRatio', 1);
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  vi.stubGlobal('createImageBitmap', async () => ({ width: 9, height: 9, close: vi.fn() }));
  vi.stubGlobal('fetch', async () => ({ ok: true, arrayBuffer: async () => new ArrayBuffer(0) }));
  // The stores live in module variables, so each test imports fresh modules. Both imports follow
  // the same reset and therefore share one picture store.
  vi.resetModules();
  scenes = await import('./scenes.ts');
  pictures = await import('./pictures.ts');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // Other files would be calm, too.
  vi.resetModules();
});

test('a fight opens with what its sheet has unpacked, and keeps it', async () => {
  open(...duel.pictures);
  expect(scenes.isComing(duel)).toBe(true);
  await pass(1);
  expect(scenes.isComing(duel)).toBe(false);
  expect(draw(duel)).toBe(true);
  open();
  await pass(20, () => draw(duel));
  expect(held()).toEqual(['land', 'heroes']);
  // Closing is checked every 1.5 seconds and needs a longer gap than that, so it can take about 3
  // seconds after the last frame.
  await pass(4);
  expect(held()).toEqual([]);
});

test('what a sheet has unpacked goes with it, but for what the next one needs', async () => {
  open('land', 'heroes');
  await pass(1);
  open('sea', 'heroes');
  // "land" goes at once, "heroes" stays because the new list names it too, and "sea" is still
  // loading.
  expect(held()).toEqual(['heroes']);
  await pass(1);
  expect(held()).toEqual(['heroes', 'sea']);
  open();
  expect(held()).toEqual([]);
});

test('a fight waits three seconds for its pictures, then it begins without them', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  expect(draw(duel)).toBe(false);
  await pass(2.5, () => draw(duel));
  // At 2.5 seconds the fight still waits; at 3.5 its patience of 3 is over, though no picture
  // came.
  expect([draw(duel), scenes.isComing(duel)]).toEqual([false, true]);
  await pass(1, () => draw(duel));
  expect([draw(duel), scenes.isComing(duel)]).toEqual([true, false]);
});

/*
 * Paints whole towns on fake canvases and checks that no paint throws, when a patient caller gets
 * to see the town, when snow and glow sheets are fetched, and what a tap finds. The browser's
 * globals are stubbed before the first test, so pictures seem to load but no pixel is ever made.
 * Most tests paint with drawBase and then ask the grid's lookups about the tap areas left with
 * that canvas. The renderer keeps its state by canvas, so a new canvas starts from nothing while a
 * reused one carries on.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { createWorld, join } from '../../engine/world-creation.ts';
import { citySky } from '../../../../shared/drawing/daylight.ts';
import { buildingAt, cityShortcutAt, project } from './grid.ts';
import { type CityPaintOptions, drawBase, type Town } from './renderer.ts';

const SIZE = 900;

/** A context that draws nothing, counts nothing and accepts everything. */
function context(canvas: object): unknown {
  const gradient = { addColorStop() {} };
  // Only what the drawing code reads as a value needs an entry here. A method whose result is used
  // must be listed too, since the fallback returns undefined.
  const known: Record<string, unknown> = {
    canvas,
    globalAlpha: 1,
    // The transform stays at scale 1 whatever the zoom, so plotPicture takes its stored-picture
    // branch here and not the direct one for large scales.
    getTransform: () => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 }),
    createLinearGradient: () => gradient,
    createRadialGradient: () => gradient,
    getImageData: () => ({ data: [] }),
  };
  // Unknown names read as a function that does nothing. There is no set trap, so assigned
  // properties such as fillStyle land in the target and read back as usual.
  return new Proxy(known, { get: (target, key) => target[key as string] ?? (() => {}) });
}

function canvas(): HTMLCanvasElement {
  const made = {
    width: 1,
    height: 1,
    getBoundingClientRect: () => ({ left: 0, top: 0, width: SIZE, height: SIZE }),
    // Made on first use and then kept, as a real canvas returns the same context each time.
    getContext: () => (made.drawing ??= context(made)),
    drawing: undefined as unknown,
  };
  return made as unknown as HTMLCanvasElement;
}

beforeAll(() => {
  vi.stubGlobal('document', { createElement: canvas });
  vi.stubGlobal(
    'Path2D',
    class {
      /**
       * An object returned from a constructor replaces the instance, so every Path2D accepts any
       * method as well.
       */
      constructor() {
        return context({}) as object;
      }
    },
  );
  // Each request succeeds with an empty buffer, and the bitmap stub below turns it into a picture
  // of 512 by 512.
  vi.stubGlobal('fetch', async () => ({ ok: true, arrayBuffer: async () => new ArrayBuffer(0) }));
  vi.stubGlobal('createImageBitmap', async () => ({ width: 512, height: 512, close() {} }));
});

/** A town with something of everything. */
function busyTown(): Town {
  const p = join(createWorld(3, 0), 'ann', 'Ann', '#238c92')!;
  // Shared by all jobs of the town; a gameTime of 30 puts each of them halfway.
  const task = { start: 0, end: 60 };
  Object.assign(p.buildings, { hq: 25, hangar: 3, workshop: 18, refinery: 12, infantry: 8 });
  Object.assign(p.layout, { hangar: { x: 4, y: 16 }, workshop: { x: 4, y: 4 }, firebird: { x: 4, y: 10 } });
  return {
    ...p,
    available: 12,
    jobs: [{ kind: 'build', id: 'lab', ...task }],
    study: task,
    training: task,
    healing: task,
    refining: task,
    forging: task,
    factory: { queue: [task] },
    drills: [{ id: 'infantry', ...task }],
    plaza: { levels: { firebird: 5 } },
    outskirts: { levels: [0, 1, 5, 0, 0, 0, 2, 0, 0, 0, 0, 0], job: { site: 1, ...task } },
    astrolabe: { level: 3, job: task },
    residents: { ines: { site: 'hq', xp: 0, shift: 9 }, tao: { site: 'lab', xp: 0, shift: 0 } },
    drone: { level: 25 },
    elite: { display: 2 },
    squad: ['nobody', 'iris'],
  };
}

/**
 * The clock is fixed at 4000 ms, so the animation stands at the same moment in each paint unless
 * the options say otherwise. Every call makes a new canvas.
 */
const paint = (town: Town, options: CityPaintOptions = {}) => {
  const el = canvas();
  drawBase(el, town, { time: 4000, top: 0, bottom: 0, ...options });
  return el;
};

/** What a tap on the middle of a cell finds; the whole town is in view. */
function tap(el: HTMLCanvasElement, x: number, y: number, up = 0): string | null {
  const point = project(x, y);
  // The width decides: 900 / 2200 is about 0.409. This fits only a centred town painted at that
  // scale, which is why the tests that tap this way zoom to 0.32. An up of 60 units is then about
  // 25 pixels.
  const s = Math.min(SIZE / 2200, SIZE / 1450);
  return buildingAt(el, SIZE / 2 + s * point.x, SIZE / 2 + s * (point.y - up));
}

test.each<[string, Town, CityPaintOptions]>([
  ['nothing at all', {}, {}],
  ['a ghost in an empty town', {}, { placement: { id: 'lab', x: 3, y: 3, valid: true } }],
  ['a visited town', { id: 'bob', buildings: { hq: 5 }, layout: { hq: { x: 9, y: 9 } }, land: 1 }, { reduced: true }],
  [
    'a besieged one at night',
    busyTown(),
    { sky: citySky(1, 1125), defense: { guards: 9, shield: true, danger: true, assault: true } },
  ],
  [
    'rain, harvests and a choice',
    busyTown(),
    { sky: citySky(2, 0), harvest: { mill: 'food' }, selected: 'hq', gameTime: 30 },
  ],
  ['snow from close by', busyTown(), { sky: citySky(3, 900), zoom: 2.5 }],
  ['prisms from afar', busyTown(), { sky: citySky(4, 900), zoom: 0.32 }],
])('%s can be drawn, without pictures and with them', async (_name, town, options) => {
  expect(() => paint(town, options)).not.toThrow();
  // The stubbed loading settles in microtasks, which run before this timer fires, so the second
  // paint finds the sheets the first one asked for.
  await new Promise((resolve) => setTimeout(resolve));
  expect(() => paint(town, options)).not.toThrow();
});

test('at night the town stands through every change of zoom and drag, also while its lamps are being lit', () => {
  const el = canvas();
  const town = busyTown();
  const sky = citySky(1, 1125);
  // Each view is held for one to five paints, so that a change meets the lamps at different stages
  // of being lit: 60 paints on one canvas. There is no expectation; the test fails if a paint
  // throws.
  for (const turn of [1, 2, 3, 4, 5])
    for (const [zoom, panX] of [
      [1, 0],
      [1.001, 0],
      [1, 30],
      [1, -100],
    ])
      for (let i = 0; i < turn; i++) drawBase(el, town, { time: 4000, sky, zoom, panX });
});

test('who paints on sees nothing until the town is whole, and no paint does all of the work', () => {
  const el = canvas();
  const shown: boolean[] = [];
  const tapped: (string | null)[] = [];
  // The limit of 50 ends the loop if the town never shows; the check for true below then fails.
  while (!shown.at(-1) && shown.length < 50) {
    shown.push(drawBase(el, busyTown(), { zoom: 0.32, patient: true }));
    tapped.push(tap(el, 10, 10, 60));
  }
  // Setting up the scene, the plots and the light withhold one paint each, so a fourth could
  // already show the town. More than four means that the work was spread further.
  expect(shown.length).toBeGreaterThan(4);
  expect(shown.at(-1)).toBe(true);
  // Its houses stand there out of focus from the second paint on, and open.
  expect(new Set(tapped.slice(1))).toEqual(new Set(['hq']));
});

test('snow and night lights are fetched once the town stands, not before', async () => {
  const asked: string[] = [];
  const { fetch } = globalThis;
  // The inner fetch is the local constant, the earlier stub, so the recorder does not call itself.
  vi.stubGlobal('fetch', (url: string) => (asked.push(url), fetch(url)));
  // Sheets loaded by earlier tests would not be asked for again; a fresh import starts with empty
  // caches.
  vi.resetModules();
  const fresh = await import('./renderer.ts');
  const options = { sky: citySky(3, 1125), patient: true };
  const covers = () => asked.filter((url) => /snow|glow/.test(url));
  const el = canvas();
  const town = busyTown();
  // The paint happens in the loop's condition, so the body checks only paints that withheld the
  // town.
  for (let i = 0; i < 50 && !fresh.drawBase(el, town, options); i++) {
    expect(covers()).toEqual([]);
    await new Promise((resolve) => setTimeout(resolve));
  }
  // The paint that first shows the town calls wantCovers after its plots and light are drawn; one
  // more lets them ask for their covers.
  fresh.drawBase(el, town, options);
  expect(covers()).toContain('/classic/frontier/snow/citadel.webp');
  expect(covers()).toContain('/classic/frontier/glow/eras.webp');
  vi.stubGlobal('fetch', fetch);
});

test('everything that shows can be tapped, with badges or without', () => {
  // Without badges the tap areas must remain; the terrace, for one, adds its area before it looks
  // at clear.
  for (const clear of [false, true]) {
    const el = paint(busyTown(), { zoom: 0.32, clear });
    expect(tap(el, 10, 10, 60)).toBe('hq');
    expect(tap(el, 4, 10, 60)).toBe('firebird');
    expect(tap(el, 32, 32, 100)).toBe('astrolabe');
    expect(tap(el, -4, 5, 60)).toBe('out0');
    // The sign over one that can be freed.
    expect(tap(el, -4, 5, 168)).toBe('out0');
  }
});

test('on a phone the headquarters has its badge from afar, too', () => {
  // The bottom inset takes 640 of 900 pixels and leaves a strip 260 high with its middle at y =
  // 130, from which the tap below is measured.
  const el = paint({ buildings: { hq: 5 }, layout: { hq: { x: 15, y: 15 } } }, { zoom: 0.32, bottom: SIZE - 260 });
  // Below the building itself.
  expect(buildingAt(el, SIZE / 2, 130 + 22)).toBe('hq');
});

test('while a plot is placed only buildings and its ghost can be tapped', () => {
  const placement = { id: 'hq', x: 24, y: 24, valid: true };
  const el = paint(busyTown(), { zoom: 0.32, placement });
  expect(tap(el, 24, 24, 60)).toBe('hq');
  // During placement drawBase skips the terrace and the outer lots, so points that answered in the
  // earlier test find nothing.
  expect(tap(el, 32, 32, 100)).toBeNull();
  expect(tap(el, -4, 5, 60)).toBeNull();
});

test('the first known hero of the squad has a shortcut over the barracks', () => {
  const shortcuts = (options: CityPaintOptions) => {
    const el = paint(busyTown(), { shortcuts: true, ...options });
    const found = new Set<string>();
    // Samples the canvas every 20 pixels, 45 by 45 points, so the test need not know where the
    // shortcut stands. Misses are stored as an empty name and filtered out.
    for (let y = 0; y < SIZE; y += 20) {
      for (let x = 0; x < SIZE; x += 20) found.add(cityShortcutAt(el, x, y) ?? '');
    }
    return [...found].filter(Boolean);
  };
  // The squad begins with an id that is no hero, so the second one is expected.
  expect(shortcuts({})).toEqual(['hero:iris']);
  expect(shortcuts({ clear: true })).toEqual([]);
  expect(shortcuts({ zoom: 0.32 })).toEqual([]);
});

/*
 * Drives the sheet loader through a simulated browser: fetch, decoding, the screen, page
 * visibility and the clock are all stubs. A request stays open in `requests` until a test lets it
 * arrive or fail, so the state in between can be checked too. Asking for a sheet is what starts a
 * load, and asking again after the arrival hands out the picture. Each test begins with a newly
 * imported module, because the loader keeps its state between calls.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/** A request whose end the test decides. */
interface Request {
  url: string;
  priority: string;
  arrive(): Promise<void>;
  fail(): Promise<void>;
}

let requests: Request[] = [];
let now = 0;
const page = { hidden: false };
let sheets: typeof import('./sheets.ts');

/**
 * A timer runs after the promise callbacks already queued, so the loader has finished its chain of
 * fetch, read and decode before a test goes on.
 */
const settled = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

beforeEach(async () => {
  requests = [];
  now = 1000;
  page.hidden = false;
  vi.stubGlobal('document', page);
  // The picture reports the width that the loader asked for, or 2300 if it asked for none, which
  // shows whether a sheet was decoded small. Its `close` is a spy, so tests can tell when a
  // picture was released.
  const decode = async (_: Blob, { resizeWidth: width = 2300 }: ImageBitmapOptions = {}) => ({
    width,
    height: 2300,
    close: vi.fn(),
  });
  vi.stubGlobal('createImageBitmap', decode);
  vi.stubGlobal('screen', { width: 1440, height: 900 });
  vi.stubGlobal(
    'fetch',
    (url: string, { priority }: { priority: string }) =>
      new Promise((resolve, reject) => {
        const arrive = () => (resolve({ ok: true, arrayBuffer: async () => new ArrayBuffer(0) }), settled());
        const fail = () => (reject(new Error('offline')), settled());
        requests.push({ url, priority, arrive, fail });
      }),
  );
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  // The order matters: without the reset the import would return the module of the previous test,
  // with its sheets still loaded.
  vi.resetModules();
  sheets = await import('./sheets.ts');
});

test('a sheet loads once and is handed out when it has been decoded', async () => {
  expect(sheets.sheet('capitals')).toBeNull();
  // Asking again while the request is open must not send a second one.
  expect(sheets.sheet('capitals')).toBeNull();
  expect(requests.map(({ url }) => url)).toEqual(['/classic/frontier/capitals.webp']);
  await requests[0]!.arrive();
  const picture = sheets.sheet('capitals');
  expect(picture).toMatchObject({ width: 2300 });
  expect(sheets.sheet('capitals')).toBe(picture);
});

test('what stands on the ground waits for it', async () => {
  const names = ['continent', 'capitals'];
  names.forEach(sheets.sheet);
  // Only the continent has been requested; the capitals must be asked for again once it is there.
  expect(requests).toHaveLength(1);
  await requests[0]!.arrive();
  names.forEach(sheets.sheet);
  expect(requests.map(({ url }) => url)).toEqual(names.map((name) => `/classic/frontier/${name}.webp`));
});

test('sheets that the last two scenes have not shown go once there are too many, never those of the town', async () => {
  const names = ['village', 'fronts', 'units', 'wilds'];
  names.forEach(sheets.sheet);
  await Promise.all(requests.map((request) => request.arrive()));
  const [village, fronts, units, wilds] = names.map(sheets.sheet);
  // After these two changes `fronts` was last shown before both scenes, while `wilds` and `units`
  // were each shown in one of them. `village` was shown in neither and still has to stay.
  for (const [place, shown] of [
    ['world', 'wilds'],
    ['base', 'units'],
  ] as const) {
    sheets.changeScene(place);
    sheets.sheet(shown);
  }
  // Whoever comes back finds the sheets that were there.
  expect(fronts!.close).toHaveBeenCalled();
  sheets.changeScene('world');
  expect([village, units, wilds].map((picture) => vi.mocked(picture!.close).mock.calls.length)).toEqual([0, 0, 0]);
  expect(sheets.sheet('wilds')).toBe(wilds);
  expect(sheets.sheet('fronts')).toBeNull();
});

test('a closed dialog takes its sheets along, except to the battle that it leads to', async () => {
  const names = ['village', 'wilds', 'routes'];
  for (const [place, left] of [
    ['battle', true],
    ['world', false],
  ] as const) {
    sheets.sheet('village');
    // Inside the callback all three are asked for as a dialog would. `village` and `wilds` are
    // also asked for outside it, so `routes` alone belongs to the dialog.
    sheets.inPassing(() => names.forEach(sheets.sheet));
    sheets.sheet('wilds');
    // Emptying the list keeps the second round from settling requests of the first.
    await Promise.all(requests.splice(0).map((request) => request.arrive()));
    sheets.changeScene(place);
    expect([!!sheets.sheet('wilds'), !!sheets.sheet('routes')]).toEqual([true, left]);
    sheets.changeScene('base');
  }
});

test('a phone decodes what only its map shows small, and whole once the town shows it too', async () => {
  const width = async (id: string) => {
    sheets.sheet(id);
    await Promise.all(requests.splice(0).map((request) => request.arrive()));
    return sheets.sheet(id)?.width;
  };
  sheets.changeScene('world');
  expect(await width('provinces')).toBe(2300);
  vi.stubGlobal('screen', { width: 844, height: 390 });
  expect([await width('village'), await width('capitals')]).toEqual([480, 2300]);
  sheets.changeScene('base');
  // The small picture is still handed out while the whole one loads, so the town has something to
  // draw; it is closed once its replacement has arrived.
  const small = sheets.sheet('village');
  expect(small).toMatchObject({ width: 480 });
  expect(sheets.isWhole('village')).toBe(false);
  expect(await width('village')).toBe(2300);
  expect(small!.close).toHaveBeenCalled();
  expect(sheets.isWhole('village')).toBe(true);
  sheets.changeScene('world');
  expect(sheets.sheet('village')).toMatchObject({ width: 2300 });
  // Back on the map the whole picture is kept, and no small one is requested.
  expect(requests).toEqual([]);
});

test('addresses and priorities', () => {
  for (const id of ['outpost/hq', 'outpost', 'village', 'eras']) sheets.sheet(id);
  expect(requests.map(({ url, priority }) => [url, priority])).toEqual([
    ['/classic/frontier/outpost/hq.png', 'auto'],
    ['/classic/frontier/outpost.webp', 'auto'],
    ['/classic/frontier/village.webp', 'high'],
    ['/classic/frontier/eras.webp', 'high'],
  ]);
});

test('a failed sheet is asked for again later and later, and only from a visible page', async () => {
  sheets.sheet('props');
  expect(sheets.sheetFailed('props')).toBe(false);
  // The wait doubles from 1500 ms with each failure, and 48,000 is cut to 30,000.
  for (const delay of [1500, 3000, 6000, 12_000, 24_000, 30_000, 30_000]) {
    const count = requests.length;
    await requests.at(-1)!.fail();
    expect(sheets.sheetFailed('props')).toBe(true);
    // One millisecond before the wait ends nothing may be sent.
    now += delay - 1;
    sheets.sheet('props');
    expect(requests).toHaveLength(count);
    now += 1;
    // The wait is over now, so the hidden page is all that holds the request back.
    page.hidden = true;
    sheets.sheet('props');
    expect(requests).toHaveLength(count);
    page.hidden = false;
    sheets.sheet('props');
    expect(requests).toHaveLength(count + 1);
  }
});

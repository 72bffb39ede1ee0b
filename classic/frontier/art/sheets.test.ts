/*
 * Checks the sheet cache with a fake image, clock and page, so that loading, decoding, failure and
 * waiting happen only when a test says so. Every test imports the module afresh, because its
 * entries and scene count live at module level. Tests reach the images through `FakeImage.made` or
 * the cache itself, and settle their decodes by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/** An image whose load and decoding the test decides. */
class FakeImage extends EventTarget {
  static made: FakeImage[] = [];
  complete = false;
  naturalWidth = 0;
  fetchPriority = 'auto';
  loads: string[] = [];
  decodes: { resolve: () => void; reject: () => void }[] = [];
  constructor() {
    super();
    FakeImage.made.push(this);
  }
  /**
   * Only records the address, so the length of `loads` counts the requests made for this image.
   */
  set src(url: string) {
    this.loads.push(url);
  }
  /**
   * Each call adds its own pair of callbacks, so index 0 belongs to the first request and index 1
   * to the retry.
   */
  decode(): Promise<void> {
    return new Promise((resolve, reject) => this.decodes.push({ resolve, reject }));
  }
  fail(): void {
    this.complete = true;
    this.dispatchEvent(new Event('error'));
  }
}

let now = 0;
const page = { hidden: false };
let sheets: typeof import('./sheets.ts');

beforeEach(async () => {
  FakeImage.made = [];
  now = 1000;
  page.hidden = false;
  vi.stubGlobal('Image', FakeImage);
  vi.stubGlobal('document', page);
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.resetModules();
  sheets = await import('./sheets.ts');
});

test('a sheet loads once, is handed out when it has decoded, and keeps its image', async () => {
  expect(sheets.sheet('capitals')).toBeNull();
  expect(sheets.sheet('capitals')).toBeNull();
  const [img] = FakeImage.made;
  expect(FakeImage.made).toHaveLength(1);
  expect(img!.loads).toEqual(['/classic/frontier/capitals.webp']);
  Object.assign(img!, { complete: true, naturalWidth: 600 });
  // Loaded but still decoding, so the sheet is held back.
  expect(sheets.sheet('capitals')).toBeNull();
  // Decoding may fail although the picture can be drawn.
  img!.decodes[0]!.reject();
  // Lets the queued decode callback run before the next look.
  await Promise.resolve();
  await Promise.resolve();
  expect(sheets.sheet('capitals')).toBe(img);
  expect(sheets.sheetImage('capitals')).toBe(img);
});

test('sheets that the last scenes have not shown are let go once there are too many, never those of the town', () => {
  // Each sheet counts as 4 * 3000 * 3000 = 36 MB. Three make 108 MB, above the limit of 80 MB, and
  // dropping one leaves 72 MB.
  const load = (id: string) => Object.assign(sheets.sheetImage(id), { naturalWidth: 3000, naturalHeight: 3000 });
  const [village, fronts, units] = ['village', 'fronts', 'units'].map(load);
  // After three changes `fronts` and `village` were last asked for three scenes ago, but `units`
  // only one. The village is spared as a sheet of the town.
  for (let i = 0; i < 3; i++) {
    sheets.sheet('units');
    sheets.changeScene();
  }
  expect(sheets.sheetImage('village')).toBe(village);
  expect(sheets.sheetImage('units')).toBe(units);
  // Asking again opens a new image, which shows that the old entry was gone.
  expect(sheets.sheetImage('fronts')).not.toBe(fronts);
});

test('addresses and priorities', () => {
  for (const id of ['outpost/hq', 'outpost', 'village', 'eras', 'citadel']) sheets.sheetImage(id);
  expect(FakeImage.made.map((img) => [img.loads[0], img.fetchPriority])).toEqual([
    ['/classic/frontier/outpost/hq.png', 'auto'],
    ['/classic/frontier/outpost.webp', 'auto'],
    ['/classic/frontier/village.webp', 'high'],
    ['/classic/frontier/eras.webp', 'high'],
    ['/classic/frontier/citadel.webp', 'high'],
  ]);
});

test('a failed sheet is asked for again later and later, and only from a visible page', () => {
  const img = sheets.sheetImage('props') as unknown as FakeImage;
  // The wait doubles after each failure until 48 seconds would be due, where the cap of 30 seconds
  // takes over.
  for (const delay of [1500, 3000, 6000, 12_000, 24_000, 30_000, 30_000]) {
    const loads = img.loads.length;
    img.fail();
    // One millisecond too early, so no request may go out yet.
    now += delay - 1;
    sheets.sheet('props');
    expect(img.loads).toHaveLength(loads);
    now += 1;
    page.hidden = true;
    sheets.sheet('props');
    expect(img.loads).toHaveLength(loads);
    page.hidden = false;
    // This call already sends the retry; the `sheet` call after it must not send a second one.
    expect(sheets.sheetImage('props')).toBe(img);
    sheets.sheet('props');
    expect(img.loads).toHaveLength(loads + 1);
  }
});

test('the decoding of an older request does not release a newer one', async () => {
  const img = sheets.sheetImage('units') as unknown as FakeImage;
  img.fail();
  now += 1500;
  sheets.sheet('units');
  Object.assign(img, { complete: true, naturalWidth: 600 });
  // The first request's decode ends after the retry has begun, so its pass number is outdated and
  // the sheet stays withheld.
  img.decodes[0]!.resolve();
  await Promise.resolve();
  await Promise.resolve();
  expect(sheets.sheet('units')).toBeNull();
  img.decodes[1]!.resolve();
  await Promise.resolve();
  await Promise.resolve();
  expect(sheets.sheet('units')).toBe(img);
});

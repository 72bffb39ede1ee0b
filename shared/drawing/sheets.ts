/** Where the game's pictures are served. */
export const PICTURES = '/classic/frontier/';

/** Columns and rows of the sheets that hold pictures of one size, as `assets/sheets` draws them. */
export const GRIDS = {
  arenas: [2, 3],
  artisans: [4, 4],
  'asc-champions': [4, 3],
  'asc-heroes': [3, 2],
  'asc-paragons': [4, 3],
  capitals: [3, 3],
  caravans: [3, 1],
  champions: [4, 3],
  citizens: [4, 3],
  column: [3, 2],
  'columns-map': [4, 2],
  companions: [4, 2],
  constellations: [3, 1],
  crests: [3, 2],
  'dig-relics': [4, 4],
  distinctions: [3, 3],
  districts: [4, 3],
  'districts-ascended': [4, 3],
  'districts-elite': [4, 3],
  'districts-map': [6, 3],
  eras: [3, 2],
  'factory-goods': [3, 3],
  fighters: [4, 3],
  freight: [3, 2],
  fronts: [3, 2],
  giants: [4, 1],
  hazards: [3, 2],
  'heirlooms-a': [5, 3],
  'heirlooms-b': [5, 3],
  heroes: [3, 2],
  industries: [5, 1],
  insignia: [4, 4],
  journal: [3, 2],
  landmarks: [4, 3],
  legends: [6, 3],
  mobs: [4, 3],
  modules: [4, 2],
  outskirts: [4, 3],
  'outskirts-elite': [4, 3],
  'outskirts-lost': [4, 3],
  'paragon-rear': [4, 3],
  'paragon-side': [4, 3],
  paragons: [4, 3],
  passages: [4, 1],
  'power-stages': [3, 2],
  props: [4, 3],
  provinces: [4, 3],
  regiments: [4, 2],
  regions: [3, 2],
  relics: [4, 3],
  research: [4, 4],
  'research-advanced': [4, 4],
  residents: [5, 4],
  routes: [3, 2],
  seasons: [3, 2],
  shores: [6, 6],
  signals: [3, 2],
  signs: [8, 9],
  'storm-fleet': [4, 1],
  'storm-posts': [4, 1],
  supplies: [4, 2],
  titans: [3, 1],
  'tower-fields': [2, 5],
  'trail-kit': [3, 3],
  trophies: [3, 2],
  'ui-icons': [4, 4],
  units: [4, 3],
  upgrades: [3, 2],
  vanguard: [6, 3],
  'verge-ashes': [8, 1],
  'verge-caves': [8, 1],
  'verge-glacier': [8, 1],
  'verge-pines': [8, 1],
  'verge-plain': [8, 1],
  'verge-rust': [8, 1],
  'verge-sky': [8, 1],
  veterans: [3, 3],
  'veterans-rear': [3, 3],
  village: [3, 2],
  'village-ascended': [3, 2],
  'village-elite': [3, 2],
  'war-works': [3, 2],
  wardens: [3, 2],
  wilds: [4, 3],
  works: [4, 2],
  'works-ascended': [4, 2],
  'works-elite': [4, 2],
  world: [4, 3],
} satisfies Record<string, readonly [columns: number, rows: number]>;

/** A sheet with a grid. */
export type Grid = keyof typeof GRIDS;

/** Ground and buildings of the town, which is the first screen. */
const URGENT = new Set(['citadel', 'eras', 'village']);
/** The ground of the world. What stands on it comes after it: a slow line brings one thing soon, or all of them late. */
const GROUND = 'continent';
/** Sheets of the town and of all screens stay: whoever comes home must not wait. */
const HOME = /^(eras|village|works|districts|outskirts|landmarks|props|citizens|units|ui-icons|outpost)(?!.*-map)/;
/** Decoded pictures take this much room before any is let go, bytes. */
const ROOM = 50e6;
/**
 * A phone's map shows the cells of these at half their size at most, even from close by. Decoded for it alone, they are this
 * wide, which takes a quarter of the room.
 */
const SMALL: { readonly [Id in Grid]?: number } = {
  'districts-map': 768,
  'outskirts-lost': 512,
  provinces: 512,
  village: 480,
  wilds: 724,
};
/** The shorter side of a phone's screen stays below this, CSS pixels. */
const PHONE = 450;
const FIRST_DELAY = 1500;
const LONGEST_DELAY = 30_000;

interface SheetEntry {
  /** Nothing while it loads, or after a failure. */
  picture: ImageBitmap | null;
  /** As `SMALL` has it. */
  small: boolean;
  /** Wait after the next failure, ms; it never shrinks again. */
  delay: number;
  /** Monotonic ms from which a failed sheet may be asked for again; infinite while loading and once loaded. */
  retryAt: number;
  /** The last scene that asked for it, by its number and by its name. */
  scene: number;
  place: string;
  /** Only a dialog asked for it there, not the screen below. */
  passing: boolean;
}

const entries = new Map<string, SheetEntry>();
let scene = 0;
let place = '';
let inDialog = false;

/** What `work` asks for, a dialog shows: it needs no room once that is closed. */
export function inPassing(work: () => void): void {
  inDialog = true;
  try {
    work();
  } finally {
    inDialog = false;
  }
}

/** Where a sheet, or a picture that has an address of its own, is served. */
export const addressOf = (id: string): string =>
  id.startsWith('/') ? id : PICTURES + id + (id.startsWith('outpost/') ? '.png' : '.webp');

/** Whether it is the map that asks. */
const onMap = (): boolean => place === 'world' && !inDialog;

/** Loads a picture and decodes it aside: one that is decoded while a canvas draws it holds up the whole page. */
export async function loadPicture(id: string, options?: ImageBitmapOptions): Promise<ImageBitmap> {
  const url = addressOf(id);
  const answer = await fetch(url, { priority: URGENT.has(id) ? 'high' : 'auto' });
  if (!answer.ok) throw new Error(`${answer.status} ${url}`);
  // Of a picture that the page has fetched ahead and that is still on its way, Chromium breaks off `blob`.
  return createImageBitmap(new Blob([await answer.arrayBuffer()]), options);
}

const expected = new Set<string>();

/** Fetches what will be wanted soon, so that it can be drawn at once. Only the browser's cache keeps it. */
export function expectPictures(ids: Iterable<string>): void {
  for (const id of ids) {
    if (expected.has(id)) continue;
    expected.add(id);
    // Whoever draws it asks again. The browser keeps only what was read to its end.
    void fetch(addressOf(id))
      .then((answer) => answer.blob())
      .catch(() => expected.delete(id));
  }
}

async function request(id: string, entry: SheetEntry): Promise<void> {
  entry.retryAt = Infinity;
  const resizeWidth = onMap() && Math.min(screen.width, screen.height) < PHONE ? SMALL[id as Grid] : undefined;
  entry.small = !!resizeWidth;
  try {
    const picture = await loadPicture(id, resizeWidth ? { resizeWidth, resizeQuality: 'high' } : {});
    // Its scene may be over by now.
    if (entries.get(id) !== entry) return picture.close();
    entry.picture?.close();
    entry.picture = picture;
  } catch {
    entry.retryAt = performance.now() + entry.delay;
    entry.delay = Math.min(LONGEST_DELAY, 2 * entry.delay);
  }
}

const isOnItsWay = (entry: SheetEntry | undefined): boolean => entry?.retryAt === Infinity && !entry.picture;

/** The entry of a sheet. Nothing runs in the background: a failed load is tried again only when a scene still asks. */
function ask(id: string): SheetEntry {
  let entry = entries.get(id);
  if (!entry) {
    entry = { picture: null, small: false, delay: FIRST_DELAY, retryAt: 0, scene: -1, place, passing: false };
    entries.set(id, entry);
  }
  entry.passing = inDialog && (entry.passing || entry.scene !== scene);
  entry.scene = scene;
  entry.place = place;
  // The small one serves until the whole one is there.
  if (entry.small && entry.picture && !onMap()) entry.retryAt = 0;
  const due = entry.retryAt !== Infinity && performance.now() >= entry.retryAt && !document.hidden;
  if (due && !isOnItsWay(entries.get(GROUND))) void request(id, entry);
  return entry;
}

/** The sheet once it can be drawn, else null; asking starts the load. Its copies are keyed by it. */
export const sheet = (id: string): ImageBitmap | null => ask(id).picture;

/** Whether a sheet is there in its full size: what was drawn from a phone's small one is drawn again. */
export function isWhole(id: Grid): boolean {
  const picture = sheet(id);
  return !!picture && picture.width !== SMALL[id];
}

/** Whether a sheet could not be had so far. */
export function sheetFailed(id: string): boolean {
  const { picture, delay } = ask(id);
  return !picture && delay > FIRST_DELAY;
}

const size = ({ picture }: SheetEntry): number => (picture ? 4 * picture.width * picture.height : 0);

/** Dialogs lead to it, with the pictures of its road. */
const BATTLE = 'battle';

/**
 * Another scene begins. Phones end pages that hold too many pictures, so sheets that neither this scene nor the last one
 * shows are let go, and those of closed dialogs, the longest unseen first, and with them the copies that are keyed by them.
 * They come back when asked for.
 */
export function changeScene(name: string): void {
  scene += 1;
  place = name;
  let held = 0;
  for (const entry of entries.values()) {
    held += size(entry);
    if (entry.place === name && !entry.passing) entry.scene = scene;
  }
  const unseen = [...entries].filter(
    ([id, entry]) => (entry.scene < scene - 1 || (entry.passing && name !== BATTLE)) && !HOME.test(id),
  );
  for (const [id, entry] of unseen.sort(([, a], [, b]) => a.scene - b.scene)) {
    if (held <= ROOM) return;
    entries.delete(id);
    held -= size(entry);
    entry.picture?.close();
  }
}

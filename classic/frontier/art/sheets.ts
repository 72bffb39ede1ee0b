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
  hazards: [3, 2],
  'heirlooms-a': [5, 3],
  'heirlooms-b': [5, 3],
  heroes: [3, 2],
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
  signals: [3, 2],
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
/** Sheets of the town and of all screens stay: whoever comes home must not wait. */
const HOME = /^(citadel|eras|village|works|districts|outskirts|landmarks|props|citizens|ui-icons|outpost)(?!.*-map)/;
/** Decoded pictures take this much room before any is let go, bytes. */
const ROOM = 80e6;
/** Whatever one of so many last scenes has drawn stays too. */
const REMEMBERED = 3;
const FIRST_DELAY = 1500;
const LONGEST_DELAY = 30_000;

interface SheetEntry {
  /** Caches are keyed by it: a retry loads into the same image. */
  img: HTMLImageElement;
  url: string;
  /** Wait after the next failure, ms; it never shrinks again. */
  delay: number;
  /** Counts the requests, so that an old one's decoding cannot end the newest one's. */
  pass: number;
  /** Monotonic ms from which a failed sheet may be asked for again; infinite while loading and once loaded. */
  retryAt: number;
  decoding: boolean;
  /** The last scene that asked for it. */
  scene: number;
}

const entries = new Map<string, SheetEntry>();
let scene = 0;

function request(entry: SheetEntry): void {
  entry.retryAt = Infinity;
  entry.img.src = entry.url;
  if (!entry.img.decode) return;
  const pass = ++entry.pass;
  const settle = () => {
    if (entry.pass === pass) entry.decoding = false;
  };
  entry.decoding = true;
  entry.img.decode().then(settle, settle);
}

function open(id: string): SheetEntry {
  const img = new Image();
  img.decoding = 'async';
  if (URGENT.has(id)) img.fetchPriority = 'high';
  const url = PICTURES + id + (id.startsWith('outpost/') ? '.png' : '.webp');
  const entry: SheetEntry = { img, url, delay: FIRST_DELAY, pass: 0, retryAt: Infinity, decoding: false, scene };
  img.addEventListener('error', () => {
    entry.retryAt = performance.now() + entry.delay;
    entry.delay = Math.min(LONGEST_DELAY, 2 * entry.delay);
  });
  entries.set(id, entry);
  request(entry);
  return entry;
}

/** The entry of a sheet. Nothing runs in the background: a failed load is tried again only when a scene still asks. */
function ask(id: string): SheetEntry {
  const entry = entries.get(id);
  if (!entry) return open(id);
  entry.scene = scene;
  if (entry.retryAt !== Infinity && performance.now() >= entry.retryAt && !document.hidden) request(entry);
  return entry;
}

/** The one image of this id; it may not have loaded yet. */
export const sheetImage = (id: string): HTMLImageElement => ask(id).img;

/** The sheet once it can be drawn, else null; asking starts the load. */
export function sheet(id: string): HTMLImageElement | null {
  const { img, decoding } = ask(id);
  return !decoding && img.complete && img.naturalWidth > 0 ? img : null;
}

const size = ({ img }: SheetEntry): number => 4 * img.naturalWidth * img.naturalHeight;

/**
 * Another scene begins. Phones end pages that hold too many pictures, so sheets that the last scenes have not shown are
 * let go, the longest unseen first, and with them the copies that are keyed by their images. They come back when asked for.
 */
export function changeScene(): void {
  scene += 1;
  let held = 0;
  for (const entry of entries.values()) held += size(entry);
  const unseen = [...entries].filter(([id, entry]) => entry.scene <= scene - REMEMBERED && !HOME.test(id));
  for (const [id, entry] of unseen.sort(([, a], [, b]) => a.scene - b.scene)) {
    if (held <= ROOM) return;
    entries.delete(id);
    held -= size(entry);
  }
}

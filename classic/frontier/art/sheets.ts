/** Where the game's pictures are served. */
export const PICTURES = '/classic/frontier/';

/** Ground and buildings of the town, which is the first screen. */
const URGENT = new Set(['citadel', 'eras', 'village']);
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
}

const entries = new Map<string, SheetEntry>();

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
  const entry: SheetEntry = { img, url, delay: FIRST_DELAY, pass: 0, retryAt: Infinity, decoding: false };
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

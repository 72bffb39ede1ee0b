/** Pictures of a stage: loaded when its game opens, let go when it closes. */
import { type GRIDS, loadPicture } from '../sheets.ts';

/** A sheet of pictures of one size. */
export type Sheet = keyof typeof GRIDS;

/** Pictures that did not come are asked for again after this, ms. */
const RETRY = 3000;

const pictures = new Map<string, ImageBitmap>();
const loading = new Map<string, Promise<void>>();

function load(name: string): Promise<void> {
  const under = loading.get(name);
  if (under) return under;
  const done = loadPicture(name).then((picture) => {
    // Let go meanwhile: nobody waits for it any more.
    if (loading.get(name) === done) pictures.set(name, picture);
    else picture.close();
  });
  loading.set(name, done);
  // What failed is asked for again by the next game.
  done.catch(() => loading.delete(name));
  return done;
}

/** Resolves when every picture can be drawn, fails with the first that can't. */
export async function loadPictures(names: string[]): Promise<void> {
  await Promise.all(names.map(load));
}

/** Nothing until it has arrived. */
export const picture = (name: string): ImageBitmap | undefined => pictures.get(name);

/** Lets go of these pictures. */
export function forgetPictures(names: Iterable<string> = [...loading.keys()]): void {
  for (const name of names) {
    pictures.get(name)?.close();
    pictures.delete(name);
    loading.delete(name);
  }
}

/** Who keeps which pictures, and when he last asked for them, monotonic ms. */
const keepers = new Map<string, { names: readonly string[]; asked: number }>();

/** Lets go of pictures that nobody keeps any more. */
function forgetUnless(names: readonly string[]): void {
  const kept = new Set([...keepers.values()].flatMap((keeper) => keeper.names));
  forgetPictures(names.filter((name) => !kept.has(name)));
}

/**
 * Keeps pictures for a scene that is on the screen, or about to be, until it wants others or none. Answers whether all of
 * them can be drawn; what does not come is asked for again.
 */
export function keepPictures(by: string, names: readonly string[]): boolean {
  let keeper = keepers.get(by);
  if (!keeper || (keeper.names !== names && keeper.names.join() !== names.join())) {
    const before = keeper?.names ?? [];
    keepers.set(by, (keeper = { names, asked: -Infinity }));
    if (!names.length) keepers.delete(by);
    forgetUnless(before);
  }
  if (names.every(picture)) return true;
  const now = performance.now();
  if (now - keeper.asked >= RETRY) {
    keeper.asked = now;
    loadPictures([...names]).catch(() => undefined);
  }
  return false;
}

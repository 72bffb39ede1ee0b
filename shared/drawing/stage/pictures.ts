/** Pictures of a stage: loaded when its game opens, let go when it closes. */
import { type GRIDS, loadPicture } from '../sheets.ts';

/** A sheet of pictures of one size. */
export type Sheet = keyof typeof GRIDS;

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

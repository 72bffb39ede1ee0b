/** Pictures of a stage: loaded when its game opens, let go when it closes. */
import { type GRIDS, PICTURES } from '../sheets.ts';

/** A sheet of pictures of one size. */
export type Sheet = keyof typeof GRIDS;

const pictures = new Map<string, HTMLImageElement>();
const loading = new Map<string, Promise<void>>();

function load(name: string): Promise<void> {
  const under = loading.get(name);
  if (under) return under;
  const image = new Image();
  image.src = name.startsWith('/') ? name : `${PICTURES}${name}.webp`;
  const done = image.decode().then(() => {
    // Let go meanwhile: nobody waits for it any more.
    if (loading.get(name) === done) pictures.set(name, image);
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
export const picture = (name: string): HTMLImageElement | undefined => pictures.get(name);

/** Lets go of these pictures. */
export function forgetPictures(names: Iterable<string> = [...loading.keys()]): void {
  for (const name of names) {
    pictures.delete(name);
    loading.delete(name);
  }
}

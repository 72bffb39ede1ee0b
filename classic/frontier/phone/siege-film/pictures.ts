import { PICTURES } from '../../../../shared/drawing/sheets.ts';

const asked = new Set<string>();

/** Fetches the pictures of a siege against this alliance before it starts. Only the browser's cache keeps them. */
export function prepareSiege(alliance: string | null): void {
  const arena = alliance === 'ash' ? 'caldera' : alliance === 'frost' ? 'glacier' : 'rampart';
  for (const name of ['fighters', 'legends', arena]) {
    if (asked.has(name)) continue;
    asked.add(name);
    // What fails here is asked for again by the film.
    new Image().src = `${PICTURES}${name}.webp`;
  }
}

import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PAGES } from './settings.ts';

/** Changes with every build of the pages, so that open ones learn of a new one; null when there is none. */
export const buildMark: string | null = existsSync(PAGES) ? markOf(PAGES) : null;

function markOf(folder: string): string {
  const hash = createHash('sha256');
  for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' }).toSorted())
    if (/\.(js|css|html)$/.test(file)) hash.update(file).update(readFileSync(join(folder, file)));
  return hash.digest('hex').slice(0, 12);
}

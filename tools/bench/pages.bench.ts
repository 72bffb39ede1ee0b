import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { buildPages } from '../build.mjs';
import { ROOT } from '../install.mjs';
import type { Figure } from './figure.ts';

const read = (path: string): string => readFileSync(`${ROOT}dist${path}`, 'utf8');

/** Scripts and styles that a page's markup names. */
const linked = (page: string): string[] =>
  [...read(page).matchAll(/(?:src|href)="(\/[^"]+\.(?:js|css))"/g)].map(([, path = '']) => path);

/** Adds a file and every module that it imports before it runs; what it loads later counts for nothing. */
function collect(path: string, files: Set<string>): void {
  if (files.has(path) || !existsSync(`${ROOT}dist${path}`)) return;
  files.add(path);
  if (!path.endsWith('.js')) return;
  for (const [, name = ''] of read(path).matchAll(/\b(?:from|import)\s*"(\.[^"]+\.js)"/g))
    collect(join(dirname(path), name), files);
}

/** Compressed size of a page with all that it needs at once, KB. */
function weight(page: string, ...later: string[]): number {
  const files = new Set<string>();
  for (const path of [page, ...linked(page), ...later]) collect(path, files);
  return [...files].reduce((sum, path) => sum + statSync(`${ROOT}dist${path}.br`).size, 0) / 1024;
}

/** What a phone downloads of script and styles, compressed, until the first screen can be used. */
export function* figures(): Generator<Figure> {
  buildPages();
  const styles = '/classic/frontier/phone.css';
  const of = (front: string) => `${front}: script and styles until the first screen`;
  yield { name: of('city front'), value: weight('/classic/player.html', styles), unit: 'KB', most: 150 };
  yield { name: of('main front'), value: weight('/index.html'), unit: 'KB', most: 200 };
}

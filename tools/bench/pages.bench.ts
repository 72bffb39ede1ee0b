import { existsSync, readFileSync, statSync } from 'node:fs';
import { buildPages } from '../build.mjs';
import { ROOT } from '../install.mjs';
import type { Figure } from './figure.ts';

/** What a phone downloads of script and styles, compressed, until the first screen can be used. */
export function* figures(): Generator<Figure> {
  buildPages();
  const page = `${ROOT}dist/classic/player.html`;
  const linked = [...readFileSync(page, 'utf8').matchAll(/(?:src|href)="(\/[^"]+\.(?:js|css))"/g)].map(
    ([, path]) => path,
  );
  const files = ['/classic/player.html', ...linked, '/classic/frontier/phone.js', '/classic/frontier/phone.css'];
  const sizes = files
    .map((file) => `${ROOT}dist${file}.br`)
    .map((file) => (existsSync(file) ? statSync(file).size : 0));
  const total = sizes.reduce((sum, size) => sum + size, 0);
  yield { name: 'city front: script and styles until the first screen', value: total / 1024, unit: 'KB', most: 200 };
}

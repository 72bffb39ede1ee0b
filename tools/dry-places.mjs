/** Finds the city places that the painted continent leaves dry, for front/ground/dry-places.ts. Run it when that picture was drawn anew. */
import { readFileSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';
import { ROOT } from './install.mjs';

const { city } = await import('tsx/esm/api').then(({ tsImport }) =>
  tsImport('../front/ground/geometry.ts', import.meta.url),
);
const places = Array.from({ length: 2000 }, (_, slot) => city([0, '', 0, slot, 0])).map(({ x, y }) => [x, y]);
const picture = readFileSync(`${ROOT}assets/public/classic/frontier/continent.webp`, 'base64');

const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined, args: ['--no-sandbox'] });
const page = await browser.newPage();
const digits = await page.evaluate(findDry, { picture, places });
await browser.close();

const file = `${ROOT}front/ground/dry-places.ts`;
writeFileSync(file, readFileSync(file, 'utf8').replace(/'[0-9a-f]*'/, `'${digits}'`));

/** Runs in the page: one hexadecimal digit for every four places. */
async function findDry({ picture, places }) {
  const SIDE = 500;
  /** Houses, walls and a little shore. */
  const ROOM = 6;
  const image = new Image();
  image.src = `data:image/webp;base64,${picture}`;
  await image.decode();
  const c = new OffscreenCanvas(SIDE, SIDE).getContext('2d');
  c.drawImage(image, 0, 0, SIDE, SIDE);
  const { data } = c.getImageData(0, 0, SIDE, SIDE);
  // As shared/drawing/continent.ts reads it.
  const isWet = (x, y) => {
    const at = 4 * (y * SIDE + x);
    const [r, g, b] = [data[at], data[at + 1], data[at + 2]];
    return b > 112 && g - r > 38 && b - r > 38;
  };
  const isDry = ([x, y]) => {
    for (let dx = -ROOM; dx <= ROOM; dx++)
      for (let dy = -ROOM; dy <= ROOM; dy++) {
        if (Math.hypot(dx, dy) > ROOM || x + dx < 0 || y + dy < 0 || x + dx >= SIDE || y + dy >= SIDE) continue;
        if (isWet(x + dx, y + dy)) return false;
      }
    return true;
  };
  const bits = places.map((place) => Number(isDry(place)));
  return Array.from({ length: bits.length / 4 }, (_, i) => {
    const [a, b, c, d] = bits.slice(4 * i);
    return (a + 2 * b + 4 * c + 8 * d).toString(16);
  }).join('');
}

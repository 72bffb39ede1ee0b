/** Prints the colours of `first-houses.ts` after new building pictures: `node tools/tiny-towns.mjs`. */
import { readFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';
import { ROOT } from './install.mjs';

/**
 * Picture name, columns, rows. The grid must match the picture, since cells are cut by plain
 * division; the lines are printed in this order.
 */
const SHEETS = [
  ['village', 3, 2],
  ['village-elite', 3, 2],
  ['village-ascended', 3, 2],
  ['upgrades', 3, 2],
  ['districts', 4, 3],
  ['districts-elite', 4, 3],
  ['districts-ascended', 4, 3],
  ['works', 4, 2],
  ['works-elite', 4, 2],
  ['works-ascended', 4, 2],
  ['landmarks', 4, 3],
  ['eras', 3, 2],
];

const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
const page = await browser.newPage();
for (const [id, columns, rows] of SHEETS) {
  const picture = readFileSync(`${ROOT}assets/public/classic/frontier/${id}.webp`, 'base64');
  const colors = await page.evaluate(main, [`data:image/webp;base64,${picture}`, columns, rows]);
  // A name with a hyphen is no bare object key, so it gets quotes.
  console.log(`  ${id.includes('-') ? `'${id}'` : id}: '${colors}',`);
}
await browser.close();

/** Runs in the browser: the mean colour of each building's upper and lower half, three digits each. */
async function main([source, columns, rows]) {
  const image = new Image();
  image.src = source;
  await image.decode();
  const [w, h] = [image.width / columns, image.height / rows];
  const c = new OffscreenCanvas(w, h).getContext('2d', { willReadFrequently: true });
  let text = '';
  for (let i = 0; i < columns * rows; i++) {
    // Without this the building before would show through the transparent parts of the next.
    c.clearRect(0, 0, w, h);
    // Shifts the whole sheet so that cell i lands on the canvas: with 3 columns, cell 4 is column
    // 1, row 1.
    c.drawImage(image, -(i % columns) * w, -Math.floor(i / columns) * h);
    for (const [from, to] of [
      [0.2, 0.48],
      [0.48, 0.72],
    ]) {
      const top = Math.floor(from * h);
      // Reads the middle half of the width only, so the cell's sides do not tint the mean.
      const { data } = c.getImageData(Math.floor(w / 4), top, Math.floor(w / 2), Math.floor(to * h) - top);
      const sum = [0, 0, 0, 0];
      for (let p = 0; p < data.length; p += 4) {
        // Opacity is the weight, so transparent pixels add nothing and soft edges count in part.
        const there = data[p + 3] / 255;
        for (let n = 0; n < 3; n++) sum[n] += data[p + n] * there;
        sum[3] += there;
      }
      // Dividing by 17 brings 0 to 255 down to one hex digit: 136 becomes 8. A fully transparent
      // half gives 000 instead of NaN.
      for (let n = 0; n < 3; n++) text += Math.round(sum[n] / (sum[3] || 1) / 17).toString(16);
    }
  }
  return text;
}

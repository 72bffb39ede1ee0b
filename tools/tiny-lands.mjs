/** Prints the dots of `tiny-lands.ts` after a new picture: `node tools/tiny-lands.mjs continent 60 60 22`, size and colours. */
import { readFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';
import { ROOT } from './install.mjs';

const [name, ...sizes] = process.argv.slice(2);
const picture = readFileSync(`${ROOT}assets/public/classic/frontier/${name}.webp`, 'base64');
const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
const page = await browser.newPage();
// Playwright sends the function to the page as source text, so it can use nothing from this
// module; everything it needs travels in the one array.
console.log(await page.evaluate(dots, [`data:image/webp;base64,${picture}`, ...sizes.map(Number)]));
await browser.close();

/** Runs in the browser: shrinks the picture, finds its main colours and writes one letter a dot. */
async function dots([source, w, h, count]) {
  const image = new Image();
  image.src = source;
  await image.decode();
  const bitmap = await createImageBitmap(image, { resizeWidth: w, resizeHeight: h, resizeQuality: 'high' });
  const c = new OffscreenCanvas(w, h).getContext('2d');
  c.drawImage(bitmap, 0, 0);
  const { data } = c.getImageData(0, 0, w, h);
  // The canvas gives four bytes a pixel; the slice keeps red, green and blue and drops alpha.
  const pixels = Array.from({ length: w * h }, (_, i) => [...data.slice(4 * i, 4 * i + 3)]);
  const far = (a, b) => a.reduce((sum, part, n) => sum + (part - b[n]) ** 2, 0);
  const colors = [pixels[0]];
  const away = (pixel) => Math.min(...colors.map((color) => far(color, pixel)));
  // Each further colour is the pixel farthest from its closest colour so far. No chance is
  // involved, so the same pixels give the same start.
  while (colors.length < count) colors.push(pixels.reduce((a, b) => (away(b) > away(a) ? b : a)));
  let nearest = [];
  // Each round gives every pixel to its closest colour, then moves each colour to the mean of its
  // pixels.
  for (let round = 0; round < 40; round++) {
    nearest = pixels.map((pixel) =>
      colors.reduce((best, color, n) => (far(color, pixel) < far(colors[best], pixel) ? n : best), 0),
    );
    colors.forEach((color, n) => {
      const own = pixels.filter((_, i) => nearest[i] === n);
      // A colour that won no pixel stays as it is; a mean over none would be NaN.
      if (own.length) colors[n] = color.map((_, part) => own.reduce((sum, pixel) => sum + pixel[part], 0) / own.length);
    });
  }
  const hex = (color) => color.map((part) => Math.round(part).toString(16).padStart(2, '0')).join('');
  // Letter and palette share one order: index 2 is 'c' and its colour starts at palette digit 12.
  // With 22 colours the last letter is 'v'.
  return { w, palette: colors.map(hex).join(''), pixels: nearest.map((n) => String.fromCharCode(97 + n)).join('') };
}

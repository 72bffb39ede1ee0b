/**
 * Draws what snow and night add to the town's sheets: `node studio/covers.mjs [sheet …]`. From the same models it asks of every
 * pixel whether it lies open to the sky and how steep it is (snow), and how much it shines in the dark (glow). Both files
 * have the sheet's grid at about half its size, and no transparency: black means nothing.
 */
import { readFileSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { findBrowser } from '../../tools/browser.mjs';
import { Model } from './model.js';
import { cellSize } from './sheets.js';
import { DAY } from './stages.js';

const OUT = fileURLToPath(new URL('../public/classic/frontier/', import.meta.url));
const FAMILIES = ['village', 'districts', 'works', 'scenery', 'outskirts', 'monuments', 'ground'];

/**
 * Eases from 0 to 1 while `value` goes from `from` to `to`, and stays at 0 or 1 outside that
 * range. For `smooth(0.9, 0.975, 0.9375)` t is 0.5 and the result 0.5. The two limits must differ,
 * since their distance is the divisor.
 */
const smooth = (from, to, value) => {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
};
/**
 * The same three whole numbers give the same result, so patches of snow stay where they are from
 * one run to the next. `Math.imul` keeps the products to 32 bits, and `>>> 0` drops the sign
 * before the division, which leaves a number from 0 to just under 1.
 */
function hash(i, j, k) {
  let n = Math.imul(i, 374761393) ^ Math.imul(j, 668265263) ^ Math.imul(k, 1274126177);
  n = Math.imul(n ^ (n >>> 13), 1274126177);
  return ((n ^ (n >>> 16)) >>> 0) / 4294967296;
}
/** Soft patches between 0 and 1. */
function noise(x, y, z) {
  // Mixes the hashes of the eight corners of the unit cube round the point. The weights of the
  // corners add up to 1, so the sum stays in the range of `hash`.
  const at = [x, y, z].map(Math.floor);
  const f = [x, y, z].map((v, i) => smooth(0, 1, v - at[i]));
  let sum = 0;
  for (let c = 0; c < 8; c++) {
    const on = [c & 1, (c >> 1) & 1, c >> 2];
    sum += hash(...at.map((v, i) => v + on[i])) * on.reduce((p, o, i) => p * (o ? f[i] : 1 - f[i]), 1);
  }
  return sum;
}

/* How much snow lies on a surface; `up` is 1 when it is level, `grain` a patch of noise. */
/** Flat roofs and ledges are white, slopes carry patches, so that roofs keep their colours. */
function onBuildings({ up, grain, y }) {
  // `slope` is held back by `1 - flat`, so the two kinds of snow blend and never add up beyond
  // full cover. At `up` 0.8 only the slope counts: 0.1 where `grain` is at most 0.46, 0.9 from
  // 0.64 on. Below height 0.3 even level places are patchy.
  const flat = smooth(0.9, 0.975, up);
  const slope = smooth(0.42, 0.62, up) * (1 - flat);
  return (
    flat * (y < 0.3 ? 0.12 + 0.75 * smooth(0.38, 0.62, grain) : 0.97) + slope * (0.1 + 0.8 * smooth(0.46, 0.64, grain))
  );
}
const onMeadow = (at) => (at.y < 0.35 && at.up > 0.8 ? 0.5 + 0.48 * smooth(0.25, 0.55, at.grain) : onBuildings(at));
function onLand({ up, grain, x, y, z }) {
  // Low, level land is nearly all white. Its noise has a fixed second coordinate, so the patches
  // depend on x and z alone and small bumps don't break them up.
  if (y < 0.12 && up > 0.8)
    return 0.8 + 0.19 * smooth(0.3, 0.6, 0.65 * noise(x * 0.35, 5, z * 0.35) + 0.35 * noise(x * 1.3, 9, z * 1.3));
  const flat = smooth(0.84, 0.97, up);
  return flat * 0.97 + smooth(0.3, 0.56, up) * (1 - flat) * (0.3 + 0.65 * smooth(0.36, 0.62, grain));
}
/**
 * Snow starts at `up` 0.12, against 0.42 on buildings, so even steep foliage catches some.
 */
function onTrees({ up, grain }) {
  const flat = smooth(0.84, 0.97, up);
  return flat * 0.97 + smooth(0.12, 0.5, up) * (1 - flat) * (0.5 + 0.48 * smooth(0.3, 0.55, grain));
}

/** Pixels of a cell, samples a pixel's side, fineness of the sky's view in units, and the kind of snow. */
const PLAIN = { size: 128, samples: 4, sky: 0.02, cover: onBuildings };
/**
 * Laid over `PLAIN` by the sheet's id, so an entry names only what differs. `quality` counts for
 * the snow file alone; `from` is the share of a cell's height, from the top, that stays black in
 * both files.
 */
const OWN = {
  eras: { size: 152 },
  props: { cover: onTrees },
  outskirts: { cover: onMeadow },
  'outskirts-elite': { cover: onMeadow },
  citadel: { size: 560, samples: 3, sky: 0.05, cover: onLand, quality: 0.05 },
  /* The town shows the lower strip of the woods only. */
  terrain: { size: 418, samples: 3, sky: 0.08, cover: onLand, quality: 0.08, from: 0.73 },
};

/** Calls `set(pixel, depth, triangle, b, c)` for every pixel centre that a triangle covers. */
function fill(index, X, Y, Z, w, h, set) {
  for (let t = 0; t < index.length; t += 3) {
    const [i, j, l] = [index[t], index[t + 1], index[t + 2]];
    const [ax, ay, bx, by] = [X[j] - X[i], Y[j] - Y[i], X[l] - X[i], Y[l] - Y[i]];
    // The area has a sign that depends on the triangle's winding. `b` and `c` are divided by it,
    // so triangles facing either way are filled.
    const area = ax * by - bx * ay;
    // A triangle seen edge-on covers no pixel centre worth having and would make the divisions
    // below blow up.
    if (Math.abs(area) < 1e-9) continue;
    const [left, top] = [Math.min(X[i], X[j], X[l]), Math.min(Y[i], Y[j], Y[l])];
    const [right, bottom] = [Math.max(X[i], X[j], X[l]), Math.max(Y[i], Y[j], Y[l])];
    // Rows are tested at their centres: with `top` 2.7 the first is 3, whose centre 3.5 lies
    // inside, while 2.5 would not. The limits also keep the loop within the raster.
    for (let y = Math.max(0, Math.ceil(top - 0.5)); y <= Math.min(h - 1, bottom - 0.5); y++)
      for (let x = Math.max(0, Math.ceil(left - 0.5)); x <= Math.min(w - 1, right - 0.5); x++) {
        const [px, py] = [x + 0.5 - X[i], y + 0.5 - Y[i]];
        const b = (px * by - bx * py) / area;
        const c = (ax * py - px * ay) / area;
        // The small slack keeps pixels on a shared edge from slipping between two triangles. Such
        // a pixel may be set twice, so each `set` has to decide which value stays.
        if (b >= -1e-6 && c >= -1e-6 && b + c <= 1 + 1e-6)
          set(y * w + x, Z[i] + b * (Z[j] - Z[i]) + c * (Z[l] - Z[i]), t, b, c);
      }
  }
}

/** Snow (one number a pixel) and glow (three) of one model. */
function coversOf(draw, stage, width, height, { samples, sky, cover }) {
  const model = new Model();
  draw(model);
  const { azimuth, elevation, width: across, middle, ground, target } = { ...DAY, ...stage };
  const [a, e] = [azimuth, elevation].map((degrees) => (degrees * Math.PI) / 180);
  const [w, h] = [width * samples, height * samples];
  // Samples per unit of the model, the same in both directions.
  const k = w / across;
  // Right, up and towards the viewer, as unit vectors square to each other. A larger value along
  // the third means nearer to the viewer.
  const axes = [
    [Math.cos(a), 0, -Math.sin(a)],
    [-Math.sin(a) * Math.sin(e), Math.cos(e), -Math.cos(a) * Math.sin(e)],
    [Math.sin(a) * Math.cos(e), Math.sin(e), Math.cos(a) * Math.cos(e)],
  ];
  const { position: P, normal: N, colour: C, surface: S, index } = model.solid;
  const count = P.length / 3;
  const along = (axis, i) => axis.reduce((sum, part, n) => sum + part * (P[3 * i + n] - target[n]), 0);
  const list = (value) => Float32Array.from({ length: count }, (_, i) => value(i));
  const depth = new Float32Array(w * h).fill(-1e9);
  const seen = new Int32Array(w * h).fill(-1);
  const share = new Float32Array(2 * w * h);
  const [X, Y, Z] = [
    list((i) => along(axes[0], i) * k + w * middle),
    list((i) => h * ground - along(axes[1], i) * k),
    list((i) => along(axes[2], i)),
  ];
  // Keeps the nearest surface of each sample. `t` is the place of the triangle's first entry in
  // `index`, not the triangle's number; with `b` and `c` it lets the loop below work out position,
  // normal and colour for visible samples only.
  fill(index, X, Y, Z, w, h, (pixel, z, t, b, c) => {
    if (z <= depth[pixel]) return;
    depth[pixel] = z;
    seen[pixel] = t;
    share.set([b, c], 2 * pixel);
  });

  /* The sky's view: how high the topmost thing lies over each place. */
  const low = [0, 2].map((n) => P.reduce((least, v, i) => (i % 3 === n && v < least ? v : least), Infinity));
  const high = [0, 2].map((n) => P.reduce((most, v, i) => (i % 3 === n && v > most ? v : most), -Infinity));
  // One cell more than the steps, so that the far edge has a place too: 1 unit at 0.05 gives 21
  // cells. Here `n` 0 stands for x and 1 for z.
  const [sw, sh] = [0, 1].map((n) => Math.ceil((high[n] - low[n]) / sky) + 1);
  const roof = new Float32Array(sw * sh).fill(-1e9);
  const over = [0, 1].map((n) => list((i) => (P[3 * i + 2 * n] - low[n]) / sky));
  fill(
    index,
    ...over,
    list((i) => P[3 * i + 1]),
    sw,
    sh,
    (place, y) => (roof[place] = Math.max(roof[place], y)),
  );
  // Outside the grid nothing can lie overhead, so the answer is the same very low height as for an
  // empty place.
  const above = (x, z) => {
    const [i, j] = [Math.round((x - low[0]) / sky), Math.round((z - low[1]) / sky)];
    return i < 0 || j < 0 || i >= sw || j >= sh ? -1e9 : roof[j * sw + i];
  };

  const snow = new Float32Array(w * h);
  const glow = new Float32Array(3 * w * h);
  const AROUND = [
    [0, 0],
    [0.09, 0],
    [-0.09, 0],
    [0, 0.09],
    [0, -0.09],
    [0.2, 0.2],
    [-0.2, -0.2],
    [0.2, -0.2],
    [-0.2, 0.2],
  ];
  for (let pixel = 0; pixel < w * h; pixel++) {
    const t = seen[pixel];
    if (t < 0) continue;
    const [b, c] = share.subarray(2 * pixel, 2 * pixel + 2);
    // Blends component `n` of the triangle's three corners; `size` is how many numbers the array
    // holds for each vertex.
    const at = (values, n, size) =>
      values[index[t] * size + n] * (1 - b - c) +
      values[index[t + 1] * size + n] * b +
      values[index[t + 2] * size + n] * c;
    const night = at(S, 3, 4);
    // Between 0.05 and 0.3 a sample has both glow and snow; above that it only glows.
    if (night > 0.05) for (let n = 0; n < 3; n++) glow[3 * pixel + n] = at(C, n, 3) * night;
    if (night > 0.3) continue;
    const [x, y, z] = [0, 1, 2].map((n) => at(P, n, 3));
    const normal = [0, 1, 2].map((n) => at(N, n, 3));
    // A blend of normals is shorter than 1 where they differ, so it is stretched again before `up`
    // is compared with limits. `|| 1` avoids dividing by zero.
    const [nx, up, nz] = normal.map((part) => part / (Math.hypot(...normal) || 1));
    // Looks at the place itself and eight around it. Anything up to 0.06 higher counts as open, so
    // a surface doesn't cover itself through the coarse grid; up to 0.3 counts as 0.45. Six open,
    // two half covered and one covered give 6.9 / 9 = 0.77.
    let open =
      AROUND.reduce(
        (sum, [dx, dz]) => sum + (above(x + dx, z + dz) < y + 0.06 ? 1 : above(x + dx, z + dz) < y + 0.3 ? 0.45 : 0),
        0,
      ) / 9;
    // A cover straight overhead outweighs open sides. Under a roof more than 0.3 up with all eight
    // neighbours open, 8 / 9 × 0.25 = 0.22, of which `smooth` below leaves about 0.12.
    if (above(x, z) > y + 0.12) open *= 0.25;
    const grain = 0.7 * noise(3.1 * x, 3.1 * y, 3.1 * z) + 0.3 * noise(7 * x, 7 * y, 7 * z);
    // The snow is stored already shaded: a level place in the open gets 0.74 + 0.26 × 0.8 = 0.948,
    // and closed-in places up to 0.16 less.
    const light = 0.74 + 0.26 * Math.max(0, 0.8 * up - 0.42 * nx + 0.43 * nz) - 0.16 * (1 - open);
    snow[pixel] = cover({ up, grain, x, y, z }) * smooth(0.12, 0.6, open) * light;
  }
  // Averages the square of samples behind one pixel. Samples without a surface count as 0, so
  // outlines fade into black.
  const mean = (values, size, n, x, y) => {
    let sum = 0;
    for (let j = 0; j < samples; j++)
      for (let i = 0; i < samples; i++) sum += values[size * ((y * samples + j) * w + x * samples + i) + n];
    return sum / samples ** 2;
  };
  return {
    snow: (x, y) => 255 * Math.min(1, mean(snow, 1, 0, x, y)),
    // Glow is averaged first and brightened by the power afterwards: 0.2 becomes 0.48, or about
    // 123 of 255. Snow is stored as it is.
    glow: (x, y, n) => 255 * Math.min(1, mean(glow, 3, n, x, y)) ** (1 / 2.2),
  };
}

const wanted = process.argv.slice(2);
/**
 * Playwright takes `undefined`, but not `null`, as the wish to use its own browser.
 */
const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
const page = await browser.newPage();
for (const family of FAMILIES) {
  const { sheets } = await import(`../sheets/town/${family}.js`);
  for (const [id, sheet] of Object.entries(sheets)) {
    if (wanted.length && !wanted.includes(id)) continue;
    const look = { ...PLAIN, ...OWN[id] };
    const { columns = 1, rows = 1 } = sheet;
    // The first cell sets the proportions for the whole sheet.
    const [cw, ch] = cellSize(sheet, 0);
    const [w, h] = [look.size, Math.round((look.size * ch) / cw)];
    // Filled with 255 for the sake of the fourth byte: the loop below writes three bytes a pixel
    // and leaves opacity alone.
    const files = {
      snow: Buffer.alloc(4 * w * columns * h * rows, 255),
      glow: Buffer.alloc(4 * w * columns * h * rows, 255),
    };
    sheet.cells.forEach((cell, i) => {
      // A cell is either the drawing function itself or an object with `draw`, whose stage wins
      // over the sheet's. An empty cell leads to black.
      const covers = cell && coversOf(cell.draw ?? cell, { ...sheet.stage, ...cell.stage }, w, h, look);
      for (let y = 0; y < h; y++)
        for (let x = 0; x < w; x++)
          for (let n = 0; n < 3; n++) {
            // Cells run row by row: with 4 columns, cell 5 starts `h` pixels down and `w` pixels
            // across.
            const to = 4 * ((Math.floor(i / columns) * h + y) * w * columns + (i % columns) * w + x) + n;
            for (const kind of ['snow', 'glow'])
              files[kind][to] = covers && y >= (look.from ?? 0) * h ? covers[kind](x, y, n) : 0;
          }
    });
    for (const [kind, pixels] of Object.entries(files)) {
      const webp = await page.evaluate(encode, [
        pixels.toString('base64'),
        w * columns,
        h * rows,
        kind === 'glow' ? (id.endsWith('-ascended') ? 0.08 : 0.2) : (look.quality ?? 0.04),
      ]);
      await mkdir(OUT + kind, { recursive: true });
      await writeFile(`${OUT}${kind}/${id}.webp`, Buffer.from(webp, 'base64'));
      console.log(`${kind}/${id}.webp  ${Math.round(readFileSync(`${OUT}${kind}/${id}.webp`).length / 1024)} KB`);
    }
  }
}
await browser.close();

/** Runs in the browser. */
function encode([text, width, height, quality]) {
  // Playwright sends this function to the page as text, so it can use its arguments and the
  // browser's globals, but nothing from this module.
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const bytes = Uint8ClampedArray.from(atob(text), (letter) => letter.charCodeAt(0));
  canvas.getContext('2d').putImageData(new ImageData(bytes, width, height), 0, 0);
  // What follows the comma of a data URL is the base64 text.
  return canvas.toDataURL('image/webp', quality).split(',')[1];
}

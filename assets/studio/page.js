/** The browser's half of the studio: draws single cells, and joins them into a sheet. `draw.mjs` calls it. */
import { Model } from './model.js';
import { Renderer } from './renderer.js';
import { cellPlace, cellSize, sheetSize } from './sheets.js';

/**
 * One renderer per picture size, kept as long as the page lives. Each holds a WebGL context with
 * its targets and shaders, which are slow to set up, and browsers allow only a limited number of
 * live contexts.
 */
const renderers = new Map();

function rendererFor(width, height) {
  const key = `${width}×${height}`;
  if (!renderers.has(key)) renderers.set(key, new Renderer(width, height));
  return renderers.get(key);
}

const newCanvas = (width, height) => Object.assign(document.createElement('canvas'), { width, height });

async function asText(canvas, type, quality) {
  // The reader gives a data URL, and what follows its first comma is the bare base64 text, the
  // form that `join` puts its own prefix before. PNG ignores `quality`.
  const blob = await new Promise((resolve) => canvas.toBlob(resolve, type, quality));
  const reader = new FileReader();
  return new Promise((resolve) => {
    reader.onload = () => resolve(reader.result.slice(reader.result.indexOf(',') + 1));
    reader.readAsDataURL(blob);
  });
}

window.studio = {
  async drawCell(file, id, index, passes) {
    const { sheets } = await import(`/${file}`);
    const sheet = sheets[id];
    const cell = sheet.cells[index];
    const [width, height] = cellSize(sheet, index);
    // A cell may be a bare drawing function or a record. For a function, `cell.draw` is undefined,
    // so the default takes the cell itself and the stage stays empty.
    const { draw = cell, stage = {}, retouch } = cell;
    const model = new Model();
    draw(model);
    // Later records win: the cell's stage overrides the sheet's, and the renderer lays both over
    // its own defaults.
    const settings = { ...sheet.stage, ...stage };
    let picture;
    if (!passes) picture = rendererFor(width, height).draw(model, settings);
    else {
      /* A draft of a large scene is drawn at half its size. */
      const size = width > 700 ? 0.5 : 1;
      // A cell 900 wide is rendered at 450 and stretched back below, so a draft has the same size
      // as a finished cell and fits the same place in the sheet.
      const small = rendererFor(Math.round(width * size), Math.round(height * size));
      const draft = small.draw(model, { ...settings, passes, shadowMap: Math.min(2048, settings.shadowMap ?? 1024) });
      picture = newCanvas(width, height);
      picture.getContext('2d').drawImage(draft, 0, 0, width, height);
    }
    const finish = retouch ?? sheet.retouch;
    return asText(finish ? finish(picture, index) : picture, 'image/png');
  },

  /** A part of a finished file, its picture as large as a cell of this size can hold it. */
  async cutCell(file, [left, top, width, height], [wide, high]) {
    const image = new Image();
    image.src = `/public/${file}`;
    await image.decode();
    const part = newCanvas(width, height);
    const context = part.getContext('2d', { willReadFrequently: true });
    context.drawImage(image, -left, -top);
    const { data } = context.getImageData(0, 0, width, height);
    // The box starts inside out, so the first pixel that counts sets all four sides. Right and
    // bottom are exclusive, hence the `+ 1` below, and `x1 - x0` is the width without a
    // correction.
    let [x0, y0, x1, y1] = [width, height, 0, 0];
    for (let i = 0; i < width * height; i++) {
      // Nearly transparent pixels, with alpha under 24 of 255, do not widen the box, so a faint
      // fringe cannot make the picture smaller.
      if (data[4 * i + 3] < 24) continue;
      const [x, y] = [i % width, Math.floor(i / width)];
      [x0, y0, x1, y1] = [Math.min(x0, x), Math.min(y0, y), Math.max(x1, x + 1), Math.max(y1, y + 1)];
    }
    // Leaves at least 2 pixels free on each side and may enlarge too. A part of 100×50 in a 64×64
    // cell gets min(0.6, 1.2) = 0.6, becomes 60×30 and lands at 2, 17.
    const scale = Math.min((wide - 4) / (x1 - x0), (high - 4) / (y1 - y0));
    const [w, h] = [(x1 - x0) * scale, (y1 - y0) * scale];
    const cell = newCanvas(wide, high);
    const target = cell.getContext('2d');
    target.imageSmoothingQuality = 'high';
    target.drawImage(part, x0, y0, x1 - x0, y1 - y0, (wide - w) / 2, (high - h) / 2, w, h);
    return asText(cell, 'image/png');
  },

  /** Joins drawn cells, given as PNG texts (or null for an empty cell), and returns the finished file. */
  async join(file, id, pictures) {
    const { sheets } = await import(`/${file}`);
    const sheet = sheets[id];
    const whole = newCanvas(...sheetSize(sheet));
    const context = whole.getContext('2d');
    for (const [index, picture] of pictures.entries()) {
      // Skipping keeps the index running, so the cells after an empty one stay in their own
      // places.
      if (!picture) continue;
      const image = new Image();
      image.src = `data:image/png;base64,${picture}`;
      await image.decode();
      context.drawImage(image, ...cellPlace(sheet, index).slice(0, 2));
    }
    return asText(whole, sheet.png ? 'image/png' : 'image/webp', sheet.quality ?? 0.77);
  },

  /** Every finished file with its name on one picture, scaled to fit `width` across. */
  async contactSheet(files, width) {
    const size = 300;
    const line = 24;
    // Only whole columns fit: a `width` of 1000 gives 3 columns and a canvas 900 wide, and 7 files
    // then need 3 rows of 324 pixels.
    const columns = Math.floor(width / size);
    const whole = newCanvas(columns * size, Math.ceil(files.length / columns) * (size + line));
    const context = whole.getContext('2d');
    context.fillStyle = '#7d9a62';
    context.fillRect(0, 0, whole.width, whole.height);
    context.font = '600 15px sans-serif';
    context.textAlign = 'center';
    for (const [i, file] of files.entries()) {
      const image = new Image();
      image.src = `/public/${file}`;
      // A file that cannot be loaded must not stop the rest: the error is swallowed, its natural
      // width stays 0, and its square is left blank.
      await image.decode().catch(() => null);
      if (!image.naturalWidth) continue;
      const scale = Math.min((size - 12) / image.naturalWidth, (size - 12) / image.naturalHeight);
      const [w, h] = [image.naturalWidth * scale, image.naturalHeight * scale];
      const x = (i % columns) * size;
      const y = Math.floor(i / columns) * (size + line);
      context.drawImage(image, x + (size - w) / 2, y + (size - h) / 2, w, h);
      context.fillStyle = '#13203f';
      context.fillText(file.replace(/^classic\/frontier\//, '').replace(/\.webp$/, ''), x + size / 2, y + size + 12);
    }
    return asText(whole, 'image/webp', 0.85);
  },
};
// Set last, so whoever sees this title can rely on `window.studio` being there.
document.title = 'ready';

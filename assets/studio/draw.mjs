/**
 * Draws the game's pictures: `node studio/draw.mjs [sheet …] [cell …] [--draft]`, all of them without a name. With cell
 * numbers only those are drawn anew; `--draft` is quick and grainy. `contact` makes the contact sheet.
 */
import { execFileSync } from 'node:child_process';
import { createServer } from 'node:http';
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { dirname, extname, join, normalize } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { chromium } from 'playwright-core';
import { findBrowser } from '../../tools/browser.mjs';
import { cellPlace, cellSize, fileOf } from './sheets.js';

const ROOT = fileURLToPath(new URL('..', import.meta.url));
/**
 * Holds every drawn cell as a picture of its own, so that a sheet can be joined again after only
 * some of its cells were redrawn.
 */
const CACHE = join(ROOT, '.cache');
/**
 * Half the processors, but at least 1 and at most 4: 6 give 3 browsers. `ART_BROWSERS` overrides
 * this unless it is 0 or no number.
 */
const BROWSERS = Number(process.env.ART_BROWSERS) || Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)));
const DRAFT_PASSES = 8;
const TYPES = { '.html': 'text/html', '.js': 'text/javascript', '.webp': 'image/webp', '.png': 'image/png' };
/**
 * Makes Chromium render WebGL on the processor, so that drawing needs no graphics card.
 */
const SOFTWARE_GRAPHICS = [
  '--use-gl=angle',
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
];

/** Every sheet of the folder `sheets`: id → { id, file, sheet }. A family with a mistake is named and left out. */
async function findSheets() {
  // Files are sorted, so the order of the sheets, and which of two files keeps a disputed id,
  // doesn't depend on the file system.
  const found = new Map();
  const files = (await readdir(join(ROOT, 'sheets'), { recursive: true }))
    .filter((name) => name.endsWith('.js'))
    .sort();
  for (const name of files) {
    const file = `sheets/${name}`;
    try {
      const { sheets = {} } = await import(pathToFileURL(join(ROOT, file)));
      for (const [id, sheet] of Object.entries(sheets)) {
        // Ends the loop for this file only: sheets it registered before the clash stay in the map,
        // later ones are not reached.
        if (found.has(id)) throw new Error(`${id} is already drawn by ${found.get(id).file}`);
        found.set(id, { id, file, sheet });
      }
    } catch (error) {
      console.error(`${file}: ${error.stack}`);
      // Sets the exit code without stopping, so the other families are still drawn and the run
      // still counts as failed.
      process.exitCode = 1;
    }
  }
  return found;
}

/** Serves the studio's own folder to its browsers. */
async function serve() {
  const server = createServer(async (request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url, 'http://studio').pathname));
    try {
      const body = await readFile(join(ROOT, path));
      response.setHeader('content-type', TYPES[extname(path)] ?? 'application/octet-stream');
      response.end(body);
    } catch {
      response.writeHead(404).end();
    }
  });
  // Port 0 lets the system pick a free one, which callers read from `server.address()`. The server
  // listens on this machine only.
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve));
  return server;
}

async function openPage(browser, port) {
  const page = await browser.newPage();
  // Zero switches off Playwright's time limits, which the slow start of a page under software
  // rendering could exceed.
  page.setDefaultTimeout(0);
  page.on('console', (message) => {
    if (!/GL Driver Message|GPU stall/.test(message.text())) console.log(message.text().slice(0, 2000));
  });
  page.on('pageerror', (error) => console.error(error.stack));
  await page.goto(`http://127.0.0.1:${port}/studio/page.html`);
  // The page reports through its title that it is ready; `window.studio` is not called before
  // that.
  await page.waitForFunction(() => document.title === 'ready');
  return page;
}

/**
 * Slashes are replaced so that the cache stays one flat folder: cell 3 of `a/b` is `a-b-3.png`.
 */
const cellFile = (id, index) => join(CACHE, `${id.replaceAll('/', '-')}-${index}.png`);

async function save(path, base64) {
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, Buffer.from(base64, 'base64'));
}

/** A cell that shows what another sheet has drawn: `{ from: 'works', cell: 3 }`. */
function cut(page, { from, cell }, size) {
  // `sheets` is the constant set further down, which is filled before any drawing starts. The
  // picture is taken from the other sheet's joined file, not from the cache.
  const { id, sheet } = sheets.get(from);
  const place = [...cellPlace(sheet, cell).slice(0, 2), ...cellSize(sheet, cell)];
  return page.evaluate((args) => window.studio.cutCell(...args), [fileOf(id, sheet), place, size]);
}

/** Draws all wanted cells with a few browsers at once; a sheet is joined as soon as its last cell is there. */
async function drawSheets(wanted, cells, draft, port) {
  // The index is attached before the filter, so a cell keeps its number when empty or unwanted
  // ones drop out.
  const jobs = wanted.flatMap(({ id, file, sheet }) =>
    sheet.cells
      .map((cell, index) => ({ id, file, sheet, index, cell }))
      .filter(({ cell, index }) => cell && (!cells.length || cells.includes(index))),
  );
  // Counts the cells still to come for each sheet, of this run only.
  const left = new Map();
  for (const { id } of jobs) left.set(id, (left.get(id) ?? 0) + 1);

  // One worker with its own browser. All workers take from the same `jobs`; `shift` runs without a
  // pause, so no two get the same cell.
  const work = async () => {
    if (!jobs.length) return;
    const browser = await chromium.launch({ executablePath: findBrowser(), args: SOFTWARE_GRAPHICS });
    try {
      const page = await openPage(browser, port);
      for (let job = jobs.shift(); job; job = jobs.shift()) {
        const { id, file, sheet, index } = job;
        try {
          const drawn = job.cell.from
            ? await cut(page, job.cell, cellSize(sheet, index))
            : await page.evaluate(
                (args) => window.studio.drawCell(...args),
                [file, id, index, draft ? DRAFT_PASSES : 0],
              );
          await save(cellFile(id, index), drawn);
        } catch (error) {
          console.error(`${id}, cell ${index}: ${error.message}`);
          process.exitCode = 1;
        }
        // Counts a failed cell too, or its sheet would never reach zero and never be joined.
        // Nothing is awaited between this and the check, so exactly one worker sees the zero.
        left.set(id, left.get(id) - 1);
        if (left.get(id)) continue;
        // Reads all cells of the sheet, also those not drawn this time. One that was never drawn,
        // or is empty, becomes `null`.
        const pictures = await Promise.all(
          sheet.cells.map((_, i) => readFile(cellFile(id, i), 'base64').catch(() => null)),
        );
        const whole = await page.evaluate((args) => window.studio.join(...args), [file, id, pictures]);
        await save(join(ROOT, 'public', fileOf(id, sheet)), whole);
        for (const copy of sheet.copies ?? []) await save(join(ROOT, 'public', copy), whole);
        // Four base64 letters hold three bytes, and 4096 is 4 × 1024: 400,000 letters make 293 KB.
        console.log(`${fileOf(id, sheet)}  ${Math.round((whole.length * 3) / 4096)} KB`);
      }
    } finally {
      // Also runs when the page fails to open, so no browser is left behind.
      await browser.close();
    }
  };
  // Starts no more browsers than there are cells; without jobs none starts.
  await Promise.all(Array.from({ length: Math.min(BROWSERS, jobs.length) }, work));
}

async function drawContactSheet(port) {
  /* The squares of the land say nothing that the continent does not. */
  const files = (await readdir(join(ROOT, 'public'), { recursive: true })).filter(
    (name) => /\.(webp|png)$/.test(name) && !/\/(land|snow|glow)\//.test(name),
  );
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await openPage(browser, port);
  await save(
    join(ROOT, 'contact-sheet.webp'),
    await page.evaluate(([list, width]) => window.studio.contactSheet(list, width), [files.sort(), 2400]),
  );
  await browser.close();
  console.log(`assets/contact-sheet.webp  ${files.length} pictures`);
}

const words = process.argv.slice(2);
/**
 * `works 3 --draft` gives the name `works` and the cell 3. Cell numbers hold for every sheet
 * named, and for all sheets when none is.
 */
const names = words.filter((word) => !/^\d+$|^--/.test(word));
const cells = words.filter((word) => /^\d+$/.test(word)).map(Number);
const sheets = await findSheets();
const unknown = names.filter((name) => name !== 'contact' && !sheets.has(name));
if (unknown.length) {
  // Stops before the server starts, so one mistyped name means that nothing is drawn.
  console.error(`No sheet is called ${unknown.join(', ')}. There are: ${[...sheets.keys()].sort().join(', ')}`);
  process.exit(1);
}
const server = await serve();
/**
 * With `contact` as the only name this list is empty, and only the contact sheet is made.
 */
const wanted = names.length
  ? names.filter((name) => name !== 'contact').map((name) => sheets.get(name))
  : [...sheets.values()];
await drawSheets(wanted, cells, words.includes('--draft'), server.address().port);
/* The town's snow and night lights come from the same models. */
const town = wanted.filter(({ file }) => file.startsWith('sheets/town/')).map(({ id }) => id);
// The length check matters: without names `covers.mjs` would draw all town sheets. The call blocks
// until it is done and throws if it fails, so the contact sheet then isn't made.
if (town.length && !words.includes('--draft'))
  execFileSync(process.execPath, [fileURLToPath(new URL('covers.mjs', import.meta.url)), ...town], {
    stdio: 'inherit',
  });
// Comes after the drawing, because it collects its pictures from the `public` folder.
if (!names.length || names.includes('contact')) await drawContactSheet(server.address().port);
// An open server would keep Node running.
server.close();

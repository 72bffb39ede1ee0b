import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { extname, resolve } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import globalData from '@csstools/postcss-global-data';
import customMedia from 'postcss-custom-media';
import { defineConfig, type Plugin } from 'vite';
import { fill } from './front/reports/tables.ts';
import { earlyStyles } from './tools/early-styles.ts';

/** Pages load the phone at run time under these names, so that the first screen does not wait for it. */
const PHONE = 'classic/frontier/phone';

/** The phone of the development server: its styles come with its modules. */
const phoneInDevelopment: Plugin = {
  name: 'phone-in-development',
  apply: 'serve',
  configureServer({ middlewares }) {
    middlewares.use((request, response, next) => {
      const path = request.url?.split('?')[0];
      if (path === `/${PHONE}.js`) request.url = `/${PHONE}/shell/shell.ts`;
      if (path !== `/${PHONE}.css`) return next();
      response.setHeader('content-type', 'text/css');
      // A sheet without a rule counts as lost.
      response.end(':root {}');
    });
  },
};

/** Files that devices ask for at the site's root, as they are: manifest, offline page and its worker. */
const ROOT_FILES = 'front/root';

const atTheRoot: Plugin = {
  name: 'at-the-root',
  configureServer({ middlewares }) {
    middlewares.use((request, _response, next) => {
      if (request.url !== '/' && existsSync(ROOT_FILES + request.url)) request.url = `/${ROOT_FILES}${request.url}`;
      next();
    });
  },
  async generateBundle() {
    for (const fileName of await readdir(ROOT_FILES)) {
      this.emitFile({ type: 'asset', fileName, source: await readFile(`${ROOT_FILES}/${fileName}`) });
    }
  },
};

const REPORTS = 'front/reports';
const measured = (file: string): Promise<string> => readFile(`${REPORTS}/${file}`, 'utf8');

/** Reports are written beside their figures and open at the site's root. */
const reports: Plugin = {
  name: 'reports',
  enforce: 'post',
  configureServer({ middlewares }) {
    middlewares.use((request, _response, next) => {
      if (/^\/(performance|balance)\.html/.test(request.url!)) request.url = `/${REPORTS}${request.url}`;
      next();
    });
  },
  transformIndexHtml: {
    order: 'pre',
    async handler(page, { filename }) {
      if (!filename.includes(REPORTS)) return page;
      return fill(page, {
        gold: await measured('balance-gold.csv'),
        merit: await measured('balance-merit.csv'),
        load: await measured('load.json'),
      });
    },
  },
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const [name, part] of Object.entries(bundle)) {
        if (part.type !== 'asset' || !name.startsWith(`${REPORTS}/`)) continue;
        delete bundle[name];
        this.emitFile({ type: 'asset', fileName: name.slice(REPORTS.length + 1), source: part.source });
      }
    },
  },
};

/** Each page carries the mark of all that was built with it, so that it knows a newer server (`shared/drawing/newer-pages.ts`). */
const marked: Plugin = {
  name: 'marked',
  apply: 'build',
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      const hash = createHash('sha256');
      const parts = Object.values(bundle).toSorted((a, b) => (a.fileName < b.fileName ? -1 : 1));
      for (const part of parts) hash.update(part.fileName).update(part.type === 'chunk' ? part.code : part.source);
      const mark = hash.digest('hex').slice(0, 12);
      for (const part of parts)
        if (part.type === 'asset' && part.fileName.endsWith('.html'))
          part.source = String(part.source)
            .replace('<html ', `<html data-build="${mark}" `)
            .replace('frontier/phone.css', `$&?v=${mark}`);
    },
  },
};

/** Compresses once what the host would compress for every player. */
const compressed: Plugin = {
  name: 'compressed',
  apply: 'build',
  async writeBundle({ dir }) {
    const files = await readdir(dir!, { recursive: true });
    await Promise.all(
      files
        .filter((file) => /\.(js|css|html|svg)$/.test(file))
        .map(async (file) => {
          const content = await readFile(`${dir}/${file}`);
          await writeFile(`${dir}/${file}.br`, await promisify(brotliCompress)(content));
          await writeFile(`${dir}/${file}.gz`, await promisify(gzip)(content));
        }),
    );
  },
};

const PUBLIC = 'assets/public';

/** Pictures and sounds carry their version in the address, so that browsers keep them until there are others. */
const lasting = (): Plugin => {
  const drawn = createHash('sha1');
  for (const file of readdirSync(PUBLIC, { recursive: true }).map(String).sort())
    if (extname(file)) drawn.update(file).update(readFileSync(`${PUBLIC}/${file}`));
  const version = `?v=${drawn.digest('hex').slice(0, 10)}`;
  const mark = (text: string): string => text.replace(/\.(webp|png|wav)(?=['"`)])/g, `$&${version}`);
  const markStyle = (style: { value: string }): void => {
    const marked = mark(style.value);
    if (marked !== style.value) style.value = marked;
  };
  return {
    name: 'lasting',
    apply: 'build',
    enforce: 'pre',
    transform: (code, id) => (id.endsWith('.ts') ? mark(code) : null),
    // Here styles stand with all that they import.
    config: () => ({ css: { postcss: { plugins: [{ postcssPlugin: 'lasting', Declaration: markStyle }] } } }),
    transformIndexHtml: { order: 'pre', handler: mark },
  };
};

type Bundle = Parameters<Extract<Plugin['generateBundle'], (...given: never[]) => void>>[1];

const phoneIn = (bundle: Bundle) => Object.values(bundle).find((part) => part.type === 'chunk' && part.name === PHONE);

/**
 * What a page has fetched ahead, iPhones never ask for again under the same address, not even after an update. So the phone
 * is built under one that changes with it, and each page carries that: a file under its name that only leads there would
 * take a slow line another turn. Pages that open with the phone also fetch ahead all that it imports.
 */
const phoneAhead: Plugin = {
  name: 'phone-ahead',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(page, { bundle = {} }) {
      const phone = phoneIn(bundle);
      if (phone?.type !== 'chunk') return page;
      const address = `/${phone.fileName}`;
      const html = page.replace('<html ', `<html data-phone="${address}" `);
      if (!page.includes('frontier/phone.js')) return html;
      const tags = phone.imports
        .filter((file) => !page.includes(file))
        .map((file) => ({ tag: 'link', attrs: { rel: 'modulepreload', crossorigin: true, href: `/${file}` } }));
      return { html: html.replace('./frontier/phone.js', address), tags };
    },
  },
  // Pages that were opened before an update still ask for it by its name.
  generateBundle(_options, bundle) {
    const source = `export * from "../../${phoneIn(bundle)!.fileName}";`;
    this.emitFile({ type: 'asset', fileName: `${PHONE}.js`, source });
  },
};

/** The engine room would double what a phone loads, and belongs to the host alone. */
const HOST_ONLY = /\/classic\/frontier\/engine\//;

/** Fails the build when a page pulls in the engine room, or the main front the whole phone at its start. */
const lightPages: Plugin = {
  name: 'light-pages',
  apply: 'build',
  generateBundle(_options, bundle) {
    for (const part of Object.values(bundle)) {
      const heavy = part.type === 'chunk' && part.moduleIds.find((id) => HOST_ONLY.test(id));
      if (heavy) this.error(`${part.fileName} holds ${heavy}, which only the host may load.`);
      if (part.type === 'chunk' && part.name === 'front' && part.imports.includes(phoneIn(bundle)!.fileName))
        this.error(`${part.fileName} imports the phone: what it needs of the city belongs into shared.`);
    }
  },
};

/** What both fronts count with, and what they draw with: apart, so that neither brings the whole phone to the main front. */
const BOTH_COUNT_WITH = /\/shared\/[\w-]+\.ts$/;
/** Small parts of the city's pages: each file of its own would take a slow line another turn. */
const PAGES_OF_THE_CITY = /\/classic\/(frames|loader)\.ts$/;
const BOTH_DRAW_WITH = /\/shared\/drawing\//;

const host = `http://localhost:${process.env.HOST_PORT ?? 8081}`;

/** What pages import; the benchmarks' pages import their scenes. */
const IMPORTED = ['assets', 'classic', 'front', 'node_modules', 'shared', 'tools/bench/scenes'];
/** Everything that players wrote, as a pattern: no sign of the folder's name means anything else. */
const STORED = resolve(import.meta.dirname, process.env.DATA_DIR || 'data')
  .replaceAll('\\', '/')
  .replace(/[^\w/:.-]/g, '\\$&');

export default defineConfig({
  appType: 'mpa',
  // Pictures and sounds stand in their folder under their addresses; the host serves it as it is.
  publicDir: PUBLIC,
  // Every sheet may ask for a window by its name.
  css: { postcss: { plugins: [globalData({ files: ['classic/windows.css'] }), customMedia()] } },
  plugins: [
    phoneInDevelopment,
    atTheRoot,
    reports,
    lasting(),
    phoneAhead,
    marked,
    compressed,
    lightPages,
    earlyStyles(PHONE, 'screens'),
  ],
  server: {
    fs: {
      allow: IMPORTED,
      deny: [`${STORED}/**`, '**/.git/**', '.env*', '.npmrc', '*.{crt,pem,key,p12,pfx,cer,der}'],
    },
    proxy: {
      '^/classic/socket$': { target: host, ws: true },
      '/healthz': host,
      // As it is, so that the host sees its own page's address.
      '^/api/': { target: host },
    },
  },
  build: {
    target: 'es2022',
    copyPublicDir: false,
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: {
        front: 'index.html',
        'sign-in': 'classic/index.html',
        player: 'classic/player.html',
        unified: 'classic/unified.html',
        performance: `${REPORTS}/performance.html`,
        balance: `${REPORTS}/balance.html`,
        [PHONE]: `${PHONE}/shell/shell.ts`,
      },
      // The phone's module is imported by its name, so it keeps what it exports.
      preserveEntrySignatures: 'allow-extension',
      output: {
        entryFileNames: ({ name }) => (name === PHONE ? 'built/phone-[hash].js' : 'built/[name]-[hash].js'),
        chunkFileNames: 'built/[name]-[hash].js',
        assetFileNames: ({ names }) => (names.includes('phone.css') ? `${PHONE}.css` : 'built/[name]-[hash][extname]'),
        codeSplitting: {
          groups: [
            {
              name: 'shared',
              test: (id) => id.startsWith('\0') || BOTH_COUNT_WITH.test(id) || PAGES_OF_THE_CITY.test(id),
            },
            { name: 'drawing', test: BOTH_DRAW_WITH },
            { name: 'phone', test: /\/classic\/frontier\//, tags: ['$initial'] },
            { name: 'screens', test: /\/classic\/frontier\// },
          ],
        },
      },
    },
  },
});

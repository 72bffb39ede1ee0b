import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { openBrowser } from '../../tests/browser/game.ts';
import { ROOT } from '../install.mjs';

const PAGE = '<style>body{margin:0}</style><canvas style="width:100vw;height:100vh"></canvas>';

const PHONE = { width: 390, height: 844 };

/** A page with nothing but a canvas, which can import the game's modules by their addresses. */
export async function canvasPage(
  viewport = PHONE,
  deviceScaleFactor = 2,
  graphics = false,
): Promise<{ page: Page; close(): Promise<void> }> {
  const server = await createServer({ root: ROOT, logLevel: 'error', server: { port: 0, hmr: false, watch: null } });
  await server.listen();
  const browser = await openBrowser(graphics);
  const page = await browser.newPage({ viewport, deviceScaleFactor });
  // Functions that are sent to the page bring calls of this name along from the compiler.
  await page.addInitScript('globalThis.__name = (target) => target');
  const address = `${server.resolvedUrls!.local[0]}canvas`;
  await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body: PAGE }));
  await page.goto(address);
  return {
    page,
    async close() {
      await browser.close();
      await server.close();
    },
  };
}

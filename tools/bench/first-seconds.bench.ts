import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { openBrowser, PHONE, startGame } from '../../tests/browser/game.ts';
import { buildPages } from '../build.mjs';
import { type Figure, median } from './figure.ts';

/** An old phone at the edge of its network: six times slower than this machine, 200 KB/s, 300 ms to the server. */
const SLOW_DOWN = 6;
const LINE = { offline: false, latency: 300, downloadThroughput: 200 * 1024, uploadThroughput: 100 * 1024 };
const ROUNDS = 3;
/** What a screen looks like after that long is its true look, ms. */
const SETTLED = 20_000;
/** Filmed so small that walking citizens and clouds hardly count. */
const FILM = { format: 'jpeg', quality: 70, maxWidth: 98, maxHeight: 211 } as const;

interface Still {
  at: number;
  data: string;
}

/** Slows a page down; the returned function films it from the first request on. */
async function slowPhone(context: BrowserContext): Promise<{ page: Page; film(url: string): Promise<Still[]> }> {
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  const stills: Still[] = [];
  tools.on('Page.screencastFrame', ({ data, metadata, sessionId }) => {
    stills.push({ at: metadata.timestamp! * 1000, data });
    void tools.send('Page.screencastFrameAck', { sessionId });
  });
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', LINE);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOW_DOWN });
  return {
    page,
    async film(url) {
      await tools.send('Page.startScreencast', FILM);
      const start = Date.now();
      await page.goto(url, { waitUntil: 'commit' });
      await page.waitForTimeout(SETTLED);
      await tools.send('Page.stopScreencast');
      return stills.map(({ at, data }) => ({ at: at - start, data })).filter(({ at }) => at > 0);
    },
  };
}

/** What stands on the ground may come later, and so may its light: so much of the picture must already look as it stays. */
const SHARE = 0.75;
/** Of 255, by which a colour may still differ. */
const SHADE = 36;

/** From when on controls and ground look as they do in the end, ms. */
const settledAt = (judge: Page, film: Still[]): Promise<number> =>
  judge.evaluate(
    async ({ stills, share, shade }) => {
      const width = 13;
      const height = 28;
      const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
      const looks: Uint8ClampedArray[] = [];
      for (const { data } of stills) {
        const image = await createImageBitmap(await (await fetch(`data:image/jpeg;base64,${data}`)).blob());
        canvas.drawImage(image, 0, 0, width, height);
        looks.push(canvas.getImageData(0, 0, width, height).data);
      }
      const last = looks.at(-1)!;
      const isTrue = (look: Uint8ClampedArray): boolean => {
        let same = 0;
        for (let i = 0; i < look.length; i += 4)
          if ([0, 1, 2].every((c) => Math.abs(look[i + c]! - last[i + c]!) < shade)) same += 1;
        return same >= share * width * height;
      };
      return stills[looks.findLastIndex((look) => !isTrue(look)) + 1]!.at;
    },
    { stills: film, share: SHARE, shade: SHADE },
  );

/** What somebody waits for who opens the game on the way, the first time and again. */
export async function* figures(): AsyncGenerator<Figure> {
  buildPages();
  const [game, browser] = await Promise.all([startGame(), openBrowser()]);
  const open = (more: BrowserContextOptions = {}) =>
    browser.newContext({ viewport: PHONE, deviceScaleFactor: 2, ...more });
  try {
    const judge = await (await open()).newPage();
    await judge.evaluate('globalThis.__name = (target) => target');
    const player = await (await open()).newPage();
    await player.goto(game.url);
    await player.getByRole('link', { name: 'Créer un compte' }).click();
    await player.getByLabel('Nom du commandant').fill('Ann');
    await player.getByLabel('Mot de passe').fill('une longue phrase');
    await player.getByRole('button', { name: 'Fonder ma cité' }).click();
    await player.getByRole('button', { name: 'Rejoindre' }).first().click();
    await player.frameLocator('#campaign').locator('canvas[data-art="base"]').waitFor();
    const storageState = await player.context().storageState();
    await player.context().close();

    for (const [screen, most] of [
      ['login', 3000],
      ['city', 6000],
      ['map', 6000],
    ] as const) {
      const first: number[] = [];
      const again: number[] = [];
      for (let i = 0; i < ROUNDS; i++) {
        const context = await open(screen === 'login' ? {} : { storageState });
        for (const times of [first, again]) {
          const { page, film } = await slowPhone(context);
          times.push(await settledAt(judge, await film(`${game.url}/#${screen}`)));
          await page.close();
        }
        await context.close();
      }
      yield { name: `slow phone, first visit: ${screen} can be used`, value: median(first), unit: 'ms', most };
      yield { name: `slow phone, second visit: ${screen} can be used`, value: median(again), unit: 'ms', most: 2000 };
    }
  } finally {
    await browser.close();
    await game.close();
  }
}

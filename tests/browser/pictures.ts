/** What the open pages show when a test fails; its message tells where the pictures lie. */
import { join } from 'node:path';
import { beforeEach } from 'vitest';
import { CACHE } from '../../tools/install.mjs';
import { opened } from './game.ts';

/** A page that no longer answers has no picture, ms. */
const PATIENCE = 5000;

beforeEach(({ task, onTestFailed }) =>
  onTestFailed(async () => {
    const [error] = task.result?.errors ?? [];
    const pages = opened.flatMap((browser) => browser.contexts()).flatMap((context) => context.pages());
    for (const [i, page] of pages.entries()) {
      const path = join(CACHE, 'failed', `${task.name.replace(/[^\p{L}\d]+/gu, '-').slice(0, 80)}-${i + 1}.png`);
      const picture = await page.screenshot({ path, timeout: PATIENCE }).catch(() => null);
      if (error && picture) error.message += `\nSee ${path}`;
    }
  }),
);

/**
 * What the open pages show when a test fails; its message tells where the pictures lie. Whoever waits in vain does so until
 * the page has gone on, so there are pictures of the wait's first seconds, too.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect } from 'vitest';
import { CACHE } from '../../tools/install.mjs';
import { listeners, opened } from './game.ts';

const FOLDER = join(CACHE, 'failed');
/** A page that no longer answers has no picture, ms. */
const PATIENCE = 5000;
/** Few waits last longer, ms. */
const LONG = 5000;

async function photograph(): Promise<Buffer[]> {
  const pages = opened.flatMap((browser) => browser.contexts()).flatMap((context) => context.pages());
  const pictures = await Promise.all(pages.map((page) => page.screenshot({ timeout: PATIENCE }).catch(() => null)));
  return pictures.filter((picture) => picture !== null);
}

/** What pages showed in the test's last long wait, when it had lasted a while. */
let early: Promise<Buffer[]> | undefined;
let timer: NodeJS.Timeout;

// Most waits are a question that is asked again and again.
const { poll } = expect;
expect.poll = (ask, options) => {
  const late = Date.now() + LONG;
  early = undefined;
  return poll(() => {
    if (Date.now() > late) early ??= photograph();
    return ask();
  }, options);
};

// Others are a single call. What is evaluated may be a game of skill, which a picture would disturb.
listeners.push((told) => {
  clearTimeout(timer);
  if (/^=> (?!.*(evaluate|screenshot))/.test(told)) timer = setTimeout(() => (early = photograph()), LONG);
});

beforeEach(({ task, onTestFailed }) => {
  early = undefined;
  onTestFailed(async () => {
    const [error] = task.result?.errors ?? [];
    const name = task.name.replace(/[^\p{L}\d]+/gu, '-').slice(0, 80);
    mkdirSync(FOLDER, { recursive: true });
    const moments = { waiting: (await early) ?? [], end: await photograph() };
    for (const [moment, pictures] of Object.entries(moments))
      for (const [i, picture] of pictures.entries()) {
        const path = join(FOLDER, `${name}-${i + 1}-${moment}.png`);
        writeFileSync(path, picture);
        if (error) error.message += `\nSee ${path}`;
      }
  });
});

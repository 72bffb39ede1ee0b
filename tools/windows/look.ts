/** Opens each screen on a snapshot that stands still, and walks it through the windows. */
import { mkdirSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { SECTIONS } from '../../classic/frontier/phone/guide/tables.ts';
import { snapshotOf, type STATES } from '../../front/fixture.ts';
import { screenKeys } from '../../front/shell/screens.ts';
import { openBrowser, signIn, startGame } from '../../tests/browser/game.ts';
import { visit, standingCity } from '../bench/walk.ts';
import { demandKnown } from '../demand-known.mjs';
import { measure } from './measure.ts';

/** As browsers leave them: phones upright and on their side, a laptop at 200 %, tablets, laptops, a desktop. */
const WINDOWS = [
  [320, 480],
  [360, 560],
  [390, 664],
  [667, 331],
  [844, 340],
  [932, 368],
  [1093, 500],
  [768, 954],
  [1024, 698],
  [1366, 625],
  [1536, 703],
  [1920, 945],
] as const;
/** Narrower ones are pressed with a thumb. */
const FINGER = 1100;

/** Functions that are sent to a page bring calls of this name along from the compiler. */
const NAMES = 'globalThis.__name = (target) => target';

function toTop(): void {
  for (const part of document.querySelectorAll('*')) if (part.scrollTop) part.scrollTop = 0;
}

/** Says nothing. A line that is silent for seconds is dead to the city, and it writes so over its screen. */
const PULSE = '{}';

const RANKS = {
  note: 'Saison 1',
  rows: ['Judith', 'Lazare Épine', 'Maud', 'Thibault Nocturne'].map((name, i) => ({ name, score: 9120 >> i })),
};

type State = (typeof STATES)[number];
/** A screen of the main front by its key, and what is visit there. */
type Way = [name: string, state: State, key: string, ...presses: string[]];

const PANELS: Way[] = [
  ['menu', 'leader', 'rank', '[data-open-hub]'],
  ['map-land', 'leader', 'map', '.wm-conquer'],
  ...['near', 'army', 'atlas'].map((panel): Way => [`map-${panel}`, 'leader', 'map', `[data-wm-panel=${panel}]`]),
  ['map-outbreak', 'wednesday', 'map', '[data-wm-panel=fronts]'],
  ['game-titan', 'leader', 'guide', '[data-titan]'],
  ['game-rampart', 'leader', 'map', '[data-wm-panel=army]', '[data-wm-practice]'],
  ['game-hunt', 'leader', 'map', '.wm-defense', '[data-wm-encounter]'],
];

const ways = (): Way[] => [
  ...['login', 'register', 'recover'].map((key): Way => [key, 'signedOut', key]),
  ['worlds', 'noWorld', 'worlds'],
  ...screenKeys(snapshotOf('leader'))
    .filter((key) => key !== 'city')
    .map((key): Way => [key, 'leader', key]),
  ...(['wednesday', 'saturday', 'sunday'] as const).map((state): Way => [`war-${state}`, state, 'war']),
  ...PANELS,
];

export async function look(words: string[]): Promise<void> {
  const places = SECTIONS.flatMap((section) => section.places).map(({ id }) => id);
  demandKnown(words, [...ways().map(([name]) => name), ...places.map(cityName)]);
  const asked = (name: string): boolean => !words.length || words.some((word) => name.includes(word));
  const folder = mkdtempSync(join(tmpdir(), 'windows-'));
  const [game, browser] = await Promise.all([startGame(), openBrowser()]);
  /** In which windows each fault was seen. */
  const faults = new Map<string, string[]>();
  const walk = async (page: Page, name: string): Promise<void> => {
    mkdirSync(join(folder, name), { recursive: true });
    for (const [width, height] of WINDOWS) {
      const size = `${width}x${height}`;
      await page.setViewportSize({ width, height });
      await page.waitForTimeout(150);
      // Measuring the window before has scrolled to each control.
      await page.evaluate(toTop);
      await page.screenshot({ path: join(folder, name, `${size}.jpg`), type: 'jpeg', quality: 75 });
      for (const fault of await page.evaluate(measure, width < FINGER))
        faults.set(`${name}  ${fault}`, [...(faults.get(`${name}  ${fault}`) ?? []), size]);
    }
  };
  try {
    for (const way of ways().filter(([name]) => asked(name))) await front(browser, game.url, way, walk);
    const visited = places.filter((id) => asked(cityName(id)));
    if (visited.length) await city(browser, game.url, ['', ...visited], walk);
  } finally {
    await browser.close();
    await game.close();
  }
  for (const [fault, windows] of [...faults].sort())
    console.log(`${fault}   [${windows.length === WINDOWS.length ? 'everywhere' : windows.join(', ')}]`);
  console.log(`${faults.size} faults; the pictures lie in ${folder}.`);
}

const cityName = (place: string): string => `city-${place}`;

type Walk = (page: Page, name: string) => Promise<void>;

async function front(browser: Browser, url: string, [name, state, key, ...presses]: Way, walk: Walk): Promise<void> {
  const context = await browser.newContext({ hasTouch: true, reducedMotion: 'reduce' });
  await context.route('**/api/*', (route) => route.fulfill({ json: snapshotOf(state) }));
  await context.route('**/api/ranks*', (route) => route.fulfill({ json: RANKS }));
  const page = await context.newPage();
  await page.addInitScript(NAMES);
  await page.goto(`${url}/#${key}`);
  await page.locator('main:not(.waiting) :is(h1, h2, canvas)').first().waitFor({ state: 'attached' });
  for (const press of presses) await page.locator(press).first().click();
  await page.waitForTimeout(600);
  await walk(page, name);
  await context.close();
}

/** The city's own page; the first place is the town itself. */
async function city(browser: Browser, url: string, places: string[], walk: Walk): Promise<void> {
  const page = await browser.newPage({ hasTouch: true, reducedMotion: 'reduce' });
  await page.addInitScript(NAMES);
  const frame = standingCity();
  await page.routeWebSocket('**/classic/socket', (phone) => {
    phone.onMessage(() => phone.send(frame));
    setInterval(() => phone.send(PULSE), 1000).unref();
  });
  await signIn(page, url, 'Ann');
  await page.locator('canvas[data-art="base"]').waitFor();
  for (const place of places) {
    const press: [string, string] = place ? ['gdVisit', place] : ['tab', 'base'];
    await page.evaluate(visit, { presses: [press], dwell: 500 });
    await walk(page, place ? cityName(place) : 'city');
  }
}

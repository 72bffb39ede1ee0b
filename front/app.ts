/** The main front's start: joins the cycle with the screens and begins to ask. */
import { fetchAhead } from './shell/ahead.ts';
import { closeOpen, goBack, layCity, wentBack } from './shell/back.ts';
import { listenToCity } from './shell/city-frame.ts';
import { listen } from './shell/delegation.ts';
import { recallPreferences } from './kit/device/preferences.ts';
import { listenToChoices } from './kit/device/sound.ts';
import { purpose } from './kit/purpose.ts';
import { watchPresses } from './frame/gain.ts';
import { renewed } from './frame/outdated.ts';
import { feelFinger } from './shell/finger.ts';
import { heedAim } from '../shared/drawing/aim.ts';
import { heedDoubleTaps } from '../shared/drawing/double-tap.ts';
import { heedEmptyStyles } from '../shared/drawing/empty-styles.ts';
import { circle } from '../shared/drawing/tab-circle.ts';
import { rested } from './shell/line.ts';
import { render } from './shell/render.ts';
import { isWritten } from './shell/restore.ts';
import { load } from './shell/screens.ts';
import { forgetSecrets } from './shell/secret.ts';
import { keepPolling, openCycle, type Held } from './shell/sync.ts';

/** So long after an order the city has reported its works and stocks to the world, ms. */
const CITY_REPORT = 900;

declare global {
  /** The wrapper application calls it for its Back key, and closes when it answers false. */
  var varrowBack: () => boolean;
}

recallPreferences();
const held: Held = { busy: false };
const show = (reset?: string | true): void => render(held, send, reset);
const send = openCycle(held, show);

heedAim(purpose);
heedDoubleTaps();
heedEmptyStyles();
listen(held, send, show);
listenToChoices();
listenToCity(held, send);
forgetSecrets();
feelFinger();
addEventListener('keydown', (event) => circle(event, [...document.querySelectorAll('dialog[open]')].at(-1)));
watchPresses();
wentBack();
globalThis.varrowBack = () => goBack(held.state);
addEventListener('click', layCity, true);
addEventListener('hashchange', () => {
  const { screen } = document.body.dataset;
  // The browser's own Back was meant for what was open: the screen stays.
  if (wentBack() && closeOpen(screen)) return history.forward();
  const fromCity = screen === 'city';
  show();
  if (fromCity) setTimeout(() => void send(), CITY_REPORT);
});
// A page whose styles got lost on the way can't be used, and nothing else would ask for them again. The colour is one that
// only they name: the city's sheets, fetched ahead, bring those of both fronts.
addEventListener('answered', () => {
  if (!isWritten(document) && !getComputedStyle(document.body).getPropertyValue('--bright')) void renewed();
});
keepPolling(held, send);
fetchAhead();

addEventListener('load', () => {
  // The map is where players go next.
  void rested().then(() => {
    void load('map');
    navigator.serviceWorker?.register('/offline-worker.js').catch(() => {});
  });
});

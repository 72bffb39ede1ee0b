/** The way back: through what is open on a screen, then through the screens visited. */
import { cityBack } from './city-frame.ts';
import { chooseScreen } from './screens.ts';
import type { StateSnapshot } from '../snapshot.ts';
import * as map from '../world/map/state.ts';
import { chosen } from '../kit/device/preferences.ts';

/** More sheets never lie over the map. */
const LAYERS = 5;

/** Screens visited since the player was last at home. */
let screens: string[] = [];
/** Whose visits they are. */
let pathOwner = '';
/** Number of the present entry in the browser's history; those before it have lower ones. */
let entry = 0;
/** The entry at which a visitor came to the door; 0 inside. */
let door = 0;
const OUTSIDE = ['login', 'register', 'recover'];
/** Nothing lies below these. */
const HOMES = [...OUTSIDE, 'city', 'worlds'];

export function rememberScreen(screen: string, owner: string): void {
  if (owner !== pathOwner || screen === 'city' || screen === 'worlds') screens = [];
  pathOwner = owner;
  // A screen that is visited again ends the round trip that led back to it.
  const visited = screens.indexOf(screen);
  if (visited >= 0) screens.length = visited;
  screens.push(screen);

  if (OUTSIDE.includes(screen)) door = Math.min(door || entry, entry);
  else if (door) enter();
}

/** Inside there is no way back to the forms: the browser's Back would do nothing that one sees. */
function enter(): void {
  const steps = door - entry;
  entry = door;
  door = 0;
  if (!steps) return;
  // That entry may still ask for a screen.
  addEventListener('popstate', () => history.replaceState(history.state, '', location.pathname), { once: true });
  history.go(steps);
}

/**
 * Who opened the game straight at a screen would leave it with the first step back, whatever is open there: the city is
 * laid below that screen. Browsers pass over what was laid there before the first press.
 */
export function layCity(): void {
  const { screen } = document.body.dataset;
  if (entry > 1 || !screen || HOMES.includes(screen)) return;
  history.replaceState(history.state, '', '#city');
  history.pushState({ entry: ++entry }, '', `#${screen}`);
}

/** Closes what is open on a screen, if anything is. */
export function closeOpen(screen: string | undefined): boolean {
  const dialog = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].pop();
  dialog?.close();
  if (dialog) return true;
  if (screen === 'city') return cityBack();
  return screen === 'map' && map.back(document.getElementById('app')!);
}

/** The tab of the open screen leads to its beginning: the map itself, or the head of a page. */
export function backToStart(app: HTMLElement): void {
  for (let i = 0; i < LAYERS && map.back(app); i++);
  app.querySelector('main')?.scrollTo({ top: 0, behavior: chosen.calm ? 'auto' : 'smooth' });
}

/** Whether the browser went back just now, rather than on. To be asked at the start and at every change of the address. */
export function wentBack(): boolean {
  const state = history.state as { entry?: number } | null;
  const before = entry;
  entry = state?.entry ?? before + 1;
  if (!state?.entry) history.replaceState({ ...state, entry }, '');
  return entry < before;
}

/** True when there was something to go back from; else the wrapper application may close. */
export function goBack(s: StateSnapshot | undefined): boolean {
  const screen = s ? chooseScreen(s) : 'login';
  if (closeOpen(screen)) return true;
  const home = !s?.user ? 'login' : s.player ? 'city' : 'worlds';
  if (screen === home) return false;
  location.hash = s?.user ? (screens.at(-2) ?? home) : home;
  return true;
}

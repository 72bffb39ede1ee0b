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

export function rememberScreen(screen: string, owner: string): void {
  if (owner !== pathOwner || screen === 'city' || screen === 'worlds') screens = [];
  pathOwner = owner;
  // A screen that is visited again ends the round trip that led back to it.
  const visited = screens.indexOf(screen);
  if (visited >= 0) screens.length = visited;
  screens.push(screen);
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

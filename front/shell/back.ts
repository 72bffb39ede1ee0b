/** The way back: through what is open on a screen, then through the screens visited. */
import { cityBack } from './city-frame.ts';
import { chooseScreen } from './screens.ts';
import type { StateSnapshot } from '../snapshot.ts';
import * as map from '../world/map/state.ts';

/** Screens visited since the player was last at home. */
let screens: string[] = [];
/** Whose visits they are. */
let pathOwner = '';

export function rememberScreen(screen: string, owner: string): void {
  if (owner !== pathOwner || screen === 'city' || screen === 'worlds') screens = [];
  pathOwner = owner;
  // A screen that is visited again ends the round trip that led back to it.
  const visited = screens.indexOf(screen);
  if (visited >= 0) screens.length = visited;
  screens.push(screen);
}

/** Closes what lies over the screen, if anything does. */
export function closeDialog(): boolean {
  const dialog = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].pop();
  dialog?.close();
  return !!dialog;
}

/** True when there was something to go back from; else the wrapper application may close. */
export function goBack(s: StateSnapshot | undefined): boolean {
  if (closeDialog()) return true;
  const screen = s ? chooseScreen(s) : 'login';
  if (screen === 'city') return cityBack();
  if (screen === 'map' && map.back(document.getElementById('app')!)) return true;
  const home = !s?.user ? 'login' : s.player ? 'city' : 'worlds';
  if (screen === home) return false;
  location.hash = s?.user ? (screens.at(-2) ?? home) : home;
  return true;
}

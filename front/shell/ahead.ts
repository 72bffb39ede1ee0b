/**
 * What the first screen will need comes while the server is still being asked who plays. The device remembers whether a
 * city was open on it; nothing else of the game is kept there.
 */
import { PICTURES } from '../../shared/drawing/sheets.ts';
import { load } from './screens.ts';

const HOME = 'varrow.home';

const preload = (href: string, more: Partial<HTMLLinkElement>): void =>
  document.head.append(Object.assign(document.createElement('link'), { rel: 'preload', href, ...more }));

/** As the canvases fetch them, or they would come twice. */
const picture = (name: string): void =>
  preload(`${PICTURES}${name}.webp`, { as: 'fetch', crossOrigin: 'anonymous', fetchPriority: 'low' });

/** Called once the server has been asked: browsers fetch six things at a time, and that answer must be among them. */
export function fetchAhead(): void {
  if (!recall()) return;
  const screen = location.hash.slice(1);
  if (!screen || screen === 'city') {
    preload(document.documentElement.dataset.phone ?? `${PICTURES}phone.js`, { rel: 'modulepreload' });
    for (const name of ['citadel', 'terrain']) picture(name);
  }
  if (screen === 'map') void load('map');
}

function recall(): boolean {
  try {
    return localStorage.getItem(HOME) === '1';
  } catch {
    return false;
  }
}

export function rememberHome(there: boolean): void {
  try {
    if (there) localStorage.setItem(HOME, '1');
    else localStorage.removeItem(HOME);
  } catch {
    // Without storage the first screen comes a little later.
  }
}

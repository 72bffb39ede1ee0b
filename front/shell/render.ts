/** Shows the held snapshot: one screen, replaced only when its markup has changed. */
import { glue } from '../../shared/typography.ts';
import { settlePurse } from '../frame/gain.ts';
import { bindFrame, frame } from '../frame/panel.ts';
import { titles } from '../frame/tables.ts';
import { commanderOf } from '../kit/commander.ts';
import { carry, entry, type EntryMode } from '../sign-in/panel.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { settle } from '../social/panel.ts';
import { goBack, rememberScreen } from './back.ts';
import { enterCity, updateCity } from './city-frame.ts';
import { capture, type Capture, restoreDisclosures, restoreFields, restoreFocus, restoreScroll } from './restore.ts';
import { chooseScreen, content, load, screenKeys, screenOf } from './screens.ts';
import type { Held, Send } from './sync.ts';

/** The markup that stands in the page, and whose it is. */
let lastHTML = '';
let lastPage = '';
let lastUser: string | undefined;
/** What somebody was doing when the page began to show another player, by their name: they go on there. */
const left = new Map<string, { page: string; held: Capture }>();

/** `reset` is the order that was just accepted, or true to show unchanged markup anew. */
export function render(held: Held, send: Send, reset?: string | true): void {
  const s = held.state;
  if (!s) return;
  settle(s, reset);
  const key = chooseScreen(s);
  announce(s, key);

  const app = document.getElementById('app')!;
  const isCity = key === 'city';
  updateCity(s, isCity);
  app.hidden = isCity;
  const page = identity(s, key);
  if (lastUser && lastUser !== s.user) leave(app, lastUser, reset);
  lastUser = s.user;
  if (isCity) {
    app.replaceChildren();
    if (page !== lastPage) enterCity();
    [lastHTML, lastPage] = ['', page];
    return;
  }

  const screen = screenOf(key);
  void load(key, () => render(held, send, true));
  screen?.settle?.(s);
  const html = glue(s.user ? frame(s, key, screenKeys(s), content(s, key)) : entry(s, key as EntryMode));
  if (html === lastHTML && !reset) return;

  const before = page === lastPage ? capture(app) : resume(s.user, page);
  const fill = s.user || before ? undefined : carry(app, key as EntryMode);
  app.innerHTML = html;
  [lastHTML, lastPage] = [html, page];

  bindFrame(app, () => goBack(held.state), !!before?.hub);
  settlePurse(s.player);
  screen?.bind?.(app, s, send);
  restoreDisclosures(app, before);
  screen?.unfolded?.(app);
  if (before) restoreFields(app, before, reset);
  fill?.();
  screen?.filled?.(app, s);
  if (before) {
    restoreScroll(app, before);
    // An open menu has taken it for its first link.
    if (before.hub || !hasFocus(app)) restoreFocus(app, before);
  }
  window.scrollTo(0, before?.window ?? 0);
  screen?.shown?.(app, s, reset, !before);
  if (!before && !hasFocus(app)) app.querySelector<HTMLElement>('main[tabindex]')?.focus({ preventScroll: true });
}

/** Who signs out here leaves nothing behind; a password is never kept. */
function leave(app: HTMLElement, user: string, reset: string | true | undefined): void {
  if (reset === 'logout') return void left.delete(user);
  for (const field of app.querySelectorAll<HTMLInputElement>('[type=password]')) field.value = '';
  left.set(user, { page: lastPage, held: capture(app) });
}

function resume(user = '', page: string): Capture | undefined {
  const there = left.get(user);
  if (there?.page !== page) return undefined;
  left.delete(user);
  return there.held;
}

/** What a link has opened on the map takes the focus as soon as it stands there, and keeps it. */
const hasFocus = (app: HTMLElement): boolean => app.contains(document.activeElement);

/** Who joins or leaves an alliance sees another page under the same name, from its head. */
const identity = (s: StateSnapshot, key: string): string =>
  JSON.stringify([s.user, commanderOf(s), key, key === 'alliance' ? s.social?.alliance?.id : undefined]);

/** Tells tab, way back and styles which screen it is. */
function announce(s: StateSnapshot, key: string): void {
  const { user, scenario } = s;
  const title = user ? `${titles[key] ?? 'Mondes'} · Tarrowen` : 'Tarrowen';
  document.title = scenario ? `[Essai] ${title}` : title;
  rememberScreen(key, JSON.stringify([user, commanderOf(s)]));
  document.body.dataset.screen = key;
}

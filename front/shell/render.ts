/** Shows the held snapshot: one screen, replaced only when its markup has changed. */
import { glue } from '../../shared/typography.ts';
import * as admin from '../admin/panel.ts';
import { goBack, rememberScreen } from './back.ts';
import { updateCampaign } from './city-frame.ts';
import { bindFrame, frame } from '../frame/panel.ts';
import { titles } from '../frame/tables.ts';
import * as ranks from '../ranks/panel.ts';
import { capture, restoreDisclosures, restoreFields, restoreFocus, restoreScroll } from './restore.ts';
import { chooseScreen, content, load, loaded, screenKeys } from './screens.ts';
import { entry, type EntryMode } from '../sign-in/panel.ts';
import { bindSocial, settle } from '../social/panel.ts';
import type { Held, Send } from './sync.ts';
import { bindImpact } from '../war/impact.ts';

/** The markup that stands in the page, and whose it is. */
let lastHTML = '';
let lastPage = '';

/** `reset` is the order that was just accepted, or true to show unchanged markup anew. */
export function render(held: Held, send: Send, reset?: string | true): void {
  const s = held.state;
  if (!s) return;
  settle(s, reset);
  const screen = chooseScreen(s);
  // Who joins or leaves an alliance sees another page under the same name, from its head.
  const banner = screen === 'alliance' ? s.social?.alliance?.id : undefined;
  const page = JSON.stringify([s.user, s.player?.id, screen, banner]);
  const title = s.user ? `${titles[screen] ?? 'Mondes'} · Tarrowen` : 'Tarrowen';
  document.title = s.scenario ? `[Essai] ${title}` : title;
  rememberScreen(screen, JSON.stringify([s.user, s.player?.id]));
  document.body.dataset.screen = screen;
  const isCity = screen === 'city';
  updateCampaign(s, isCity);

  const app = document.getElementById('app')!;
  app.hidden = isCity;
  if (isCity) {
    app.replaceChildren();
    [lastHTML, lastPage] = ['', page];
    return;
  }
  void load(screen, () => render(held, send, true));
  if (screen === 'map') loaded.map?.settle(s);
  const html = glue(s.user ? frame(s, screen, screenKeys(s), content(s, screen)) : entry(s, screen as EntryMode));
  if (html === lastHTML && !reset) return;

  const before = page === lastPage ? capture(app) : undefined;
  app.innerHTML = html;
  [lastHTML, lastPage] = [html, page];

  // What a binding draws must stand before its fields and scrolls are put back, hence the order.
  bindFrame(app, () => goBack(held.state), !!before?.hub);
  if (screen === 'map') loaded.map?.bind(app, s, send);
  if (screen === 'admin') admin.bind(app, s, send);
  if (screen === 'rank') ranks.bind(app, s);
  restoreDisclosures(app, before);
  if (screen === 'battles') loaded.battles?.bindBattles(app);
  if (before) restoreFields(app, before, reset);
  if (screen === 'war' && s.war && app.querySelector('[data-impact]')) bindImpact(app, s.war);
  if (before) {
    restoreScroll(app, before);
    restoreFocus(app, before);
  }
  window.scrollTo(0, before?.window ?? 0);
  // The long form of an engagement has given way to a line that would stay out of sight.
  if (reset === 'war.play') app.querySelector('.vg-sent')?.scrollIntoView({ block: 'center' });
  if (screen === 'chat' || screen === 'alliance') bindSocial(app, s, reset);
  if (!before) app.querySelector<HTMLElement>('main[tabindex]')?.focus({ preventScroll: true });
}

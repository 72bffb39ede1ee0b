/**
 * The player's city: its own page in a frame that stays alive behind the other screens. The two pages only talk by
 * messages, each to its own origin and to the partner that it knows.
 */
import { isServed } from '../../shared/drawing/newer-pages.ts';
import { recommend } from '../brief/rules.ts';
import { titles } from '../frame/tables.ts';
import { isNewer } from '../frame/panel.ts';
import { commanderOf } from '../kit/commander.ts';
import { inform } from '../profile/alerts.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { alarms, unreadMessages } from '../social/rules.ts';
import { map } from '../world/map/state.ts';
import { heed } from './advice.ts';
import { rememberHome } from './ahead.ts';
import { rested } from './line.ts';
import { isWritten } from './restore.ts';
import type { Held, Send } from './sync.ts';

const TELL: Record<string, string> = {
  build: 'Construction terminée dans ta cité.',
  research: 'Recherche terminée dans ta cité.',
};

/** A city that did not come is asked for again after this, ms. */
const AGAIN = 5000;
/** The game's own page about a lost line, by its title: it asks by itself. */
const OFFLINE = 'Tarrowen · Hors connexion';

let frame: HTMLIFrameElement | undefined;
/** The snapshot that the city was last told about. */
let held: Held | undefined;
/** Asked for while the city was not there yet. */
let wantsReports = false;

const post = (message: object) => frame?.contentWindow?.postMessage(message, location.origin);

/** Called with every render; `visible` on the city's own screen. */
export function updateCity(s: StateSnapshot, visible: boolean): void {
  const { player } = s;
  const language = s.profile?.preferences.language === 'en' ? 'en' : 'fr';
  const owner = commanderOf(s);
  if (frame && (frame.dataset.owner !== owner || frame.lang !== language)) {
    frame.remove();
    frame = undefined;
  }
  if (!frame) rememberHome(!!player);
  if (!player) return;
  frame ??= openFrame(s, player.id, owner!, language);
  frame.hidden = !visible;
  if (visible) load(frame);
  post(context(s, visible));
}

/** Keys and a reader go on in the city, not in the emptied page behind it. */
export const enterCity = (): void => frame?.focus({ preventScroll: true });

/**
 * Only in the document its page loads. Waiting with `loading = 'lazy'` instead would leave the frame without an entry in
 * WebKit's history: on iPhones Back left the game rather than close a sheet.
 */
function load(made: HTMLIFrameElement): void {
  if (made === frame && !made.isConnected) document.body.append(made);
}

function openFrame({ generation }: StateSnapshot, player: number, owner: string, language: string): HTMLIFrameElement {
  const made = document.createElement('iframe');
  made.id = 'campaign';
  made.title = 'Tarrowen · Ma cité';
  made.allowFullscreen = true;
  made.lang = language;
  // Behind another screen the city waits until that one stands: its pictures are many.
  void rested().then(() => load(made));
  Object.assign(made.dataset, { player, owner });
  made.src = `/classic/unified.html?player=${player}&lang=${language}&generation=${generation}`;
  made.addEventListener('load', () => {
    delete made.dataset.there;
    if (made === frame && holdsCity(made)) arrive(made);
  });
  // Of a frame that failed, some browsers tell nothing.
  const watch = setInterval(() => (made === frame ? void askAgain(made) : clearInterval(watch)), AGAIN);
  return made;
}

const holdsCity = ({ contentDocument, contentWindow }: HTMLIFrameElement): boolean =>
  !!contentDocument && 'varrowCityWaits' in contentWindow!;

function arrive(made: HTMLIFrameElement): void {
  const s = held?.state;
  if (!s?.player) return;
  made.dataset.there = '';
  // What was posted before the page was there is lost.
  updateCity(s, !made.hidden);
  if (wantsReports) openCityReports();
}

/** Nothing has come so far, or something else: the browser's page about a broken line, or that of a café's sign-in. */
function isLost(made: HTMLIFrameElement): boolean {
  const page = made.contentDocument;
  return made.isConnected && (!page || (page.readyState === 'complete' && page.title !== OFFLINE && !holdsCity(made)));
}

/**
 * A small question goes first: whoever is signing in at the café is not disturbed, and a page that is only slow not broken
 * off, since it comes before that answer.
 */
async function askAgain(made: HTMLIFrameElement): Promise<void> {
  if (!isLost(made)) return;
  const comes = await isServed(made.src);
  // With another entry in the history, Back would lead to what stood there.
  if (comes && made === frame && isLost(made)) made.contentWindow!.location.replace(made.src);
}

/** The strategic world in one record, as far as the city shows it. */
function context(s: StateSnapshot, visible: boolean): object {
  const { war, economy, social } = s;
  const chests = economy?.chests?.filter(({ opened }) => !opened).length ?? 0;
  const items = Object.values(economy?.supplies?.items ?? {});
  const supplies = items.reduce((sum, { chest, count }) => sum + (chest ? count : 0), 0);
  const next = war && recommend(s);
  return {
    type: 'context',
    visible,
    updateVersion: isNewer(s) ? s.androidVersion : null,
    inventoryCount: chests + supplies,
    unread: social && unreadMessages(social),
    admissions: social && alarms(social, s.now),
    alliance: social?.alliance?.name,
    pending: s.brief?.pending,
    next: next?.title,
    nextTab: next?.tab,
    infection: war?.self.infection,
    enemy: war?.enemy.name,
    scenario: s.scenario,
    admin: s.admin,
    announcement: s.announcement,
    world: s.worlds?.find(({ id }) => id === s.player?.world)?.name,
    season: war?.season,
    week: war?.week,
    day: war?.day,
    calm: document.documentElement.classList.contains('calm'),
  };
}

/** Installed once: takes the city's messages. */
export function listenToCity(holder: Held, send: Send): void {
  held = holder;
  addEventListener('message', ({ data, origin, source }) => {
    if (origin !== location.origin || !frame || source !== frame.contentWindow) return;
    const s = holder.state;
    if (data?.type === 'refresh') void send();
    if (data?.type === 'panel' && Object.hasOwn(titles, data.tab)) {
      // What a link of the city is about, in the map's own words.
      if (data.tab === 'map' && typeof data.target === 'string') map.wanted = data.target;
      openPanel(data.tab, data.objective === true, s, send);
    }
    if (data?.type === 'completed' && s && Object.hasOwn(TELL, data.kind))
      inform(s, data.kind, TELL[data.kind]!, 'city');
  });
}

function openPanel(tab: string, objective: boolean, s: StateSnapshot | undefined, send: Send): void {
  // The city may have heard the advice before it changed.
  if (objective && s?.player && s.war && recommend(s).tab === tab) heed(s);
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {});
  location.hash = tab;
  void send();
}

export function openCityReports(): void {
  location.hash = 'city';
  wantsReports = !cityIsThere();
  if (!wantsReports) post({ type: 'cityReports' });
}

/** Closes what is open in the city; false when nothing is. */
export function cityBack(): boolean {
  const city = frame?.contentDocument;
  // The browser's own page in its place lets nobody ask.
  if (!city) return false;
  const question = city.querySelector<HTMLDialogElement>('dialog[open]');
  question?.close();
  const page = frame!.contentWindow as Window & { varrowCityBack?: () => boolean };
  return !!question || (page.varrowCityBack?.() ?? false);
}

/** Its page has come, and tells by itself when the line breaks. */
export const cityIsThere = (): boolean => !!frame && 'there' in frame.dataset;

/**
 * The town has been drawn, and can be seen as soon as nothing covers it; or its page asks which one it shall be. When it is
 * `late`, whatever its page can say by now is enough.
 */
export function cityStands(late: boolean): boolean {
  const city = frame?.contentDocument;
  if (city?.querySelector('#claim:not([hidden])')) return true;
  if (late && city?.querySelector('#city') && city.styleSheets.length) return true;
  const town = city?.querySelector<HTMLCanvasElement>('canvas[data-art="base"]');
  return !!town?.width && !city!.querySelector('.classic-waiting');
}

const OCCUPIED = '[data-scene="battle"], .vr-dialog:not([hidden]), .vr-theater:not([hidden]), .vr-placement';

/**
 * The city holds an order that has no answer yet or something written, or it is on the screen and somebody fights there,
 * watches a film or has a sheet open.
 */
export function cityIsBusy(): boolean {
  const city = frame?.contentDocument;
  if (!frame || !city) return false;
  const page = frame.contentWindow as (Window & Pick<typeof globalThis, 'varrowCityWaits'>) | null;
  return !!page?.varrowCityWaits?.() || isWritten(city) || (!frame.hidden && !!city.querySelector(OCCUPIED));
}

/*
 * Turns the phone's record into markup for its regions, and puts into the page those that differ
 * from what was put there last. The builders for head, bar and body return strings; render calls
 * them after the headings and counts they share have been worked out once. It then sets what
 * markup does not carry: which layers can be reached, the toast, the back gesture, scroll places
 * and the focus. What was last shown is remembered in the record itself.
 */
import { changeScene, expectPictures } from '../../../../shared/drawing/sheets.ts';
import { keepPictures } from '../../../../shared/drawing/stage/pictures.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import * as hub from '../../territory/hub/panel.ts';
import { base } from '../city/city.ts';
import * as guide from '../guide/panel.ts';
import { armyName, operations, orderLabel, orderTime } from '../kit/armies.ts';
import { coords, isMarch, relevant } from '../kit/board.ts';
import { art } from '../kit/heroes.ts';
import { icon, line } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, countBadge, meter, noticeDot } from '../kit/markup.ts';
import { MESSAGE_TIME, note, unavailable } from '../kit/orders.ts';
import { set } from '../kit/patch.ts';
import type { Operation, Phone, Resource, Shown, Tab } from '../kit/phone.ts';
import { insignia } from '../kit/pieces.ts';
import { resourceName } from '../kit/stocks.ts';
import { tabs } from '../kit/tables.ts';
import { clock, compact, esc, label, n, t, told } from '../kit/text.ts';
import { count, mailboxCount, markReportsRead, messages, newAway, unread } from '../news/activity.ts';
import { alerts } from '../news/alerts.ts';
import { mainFront, strategic } from '../news/main-front.ts';
import { tellsEnd } from '../siege-film/film.ts';
import { outOfStep, syncBack } from './back-gesture.ts';
import { forgetCover } from './cameras.ts';
import { headings } from './features.ts';
import { enterDialog, enterPage, holdFocus, noteFocus } from './keyboard.ts';
import { dialogBody, screens, tabBody } from './later.ts';
import { sheet } from './sheet.ts';

const STOCKS: Resource[] = ['food', 'metal', 'cores', 'troops'];
/** Scenes under the open sky; one button leads from city to map and back, and keeps the focus. */
const OUTSIDE = ['base', 'world', 'battle'];

// Head.

function avatar(phone: Phone): string {
  const { battle } = phone;
  const hero = (battle ? battle.heroes[0] : phone.m.squad[0]) ?? 'nova';
  const face = art(hero) + `<span class="vr-level">${phone.m.buildings.hq}</span>`;
  return button('profileHero', face, { look: 'vr-avatar', disabled: !!battle, spoken: t('Mes héros', 'My heroes') });
}

function identity(phone: Phone): string {
  const { battle, journalReturn } = phone;
  // Both parts go in as markup, so a commander's name is escaped before it gets here. Inside, note
  // is the small text and hides the imported function.
  const name = (title: string, note: string) => `<span class="vr-name"><b>${title}</b><small>${note}</small></span>`;
  if (battle) {
    const heroes = battle.heroes.map((hero) => label(own(HEROES, hero))).join(' · ');
    return name(`${armyName(phone, battle.army)} · ${n(battle.count)}`, heroes);
  }
  if (journalReturn) {
    const target = journalReturn.dialog === 'msBook' ? 'Journal' : t('Retour', 'Back');
    return button('returnJournal', `‹ ${target}`, { look: 'vr-return' });
  }
  const { world, day = 1 } = mainFront();
  const when = phone.embedded
    ? `${esc(world || t('Monde', 'World'))} · J${day}`
    : `S${phone.v.season} · ${clock(phone.v.left)}`;
  return name(
    insignia((phone.m as { badge?: number | null }).badge) + esc(phone.m.name),
    `⚡ ${n(phone.m.power)} · ${when}`,
  );
}

function stocks(phone: Phone): string {
  // For troops the chip shows those available, not the whole number, and sets the capacity beside
  // them.
  const held = (key: Resource) => (key === 'troops' ? phone.m.available : phone.m[key]);
  const chip = (key: Resource) => {
    const amount = held(key);
    const capacity = key === 'troops' ? `<small>/${compact(phone.m.capacity)}</small>` : '';
    const shownAmount = compact(Math.floor(amount));
    return `<span class="vr-num ${key}" title="${resourceName(key)} · ${n(amount)}">${icon(key)}${shownAmount}${capacity}</span>`;
  };
  const spoken = STOCKS.map((key) => `${resourceName(key)} ${n(held(key))}`).join(', ');
  const chips = button('treasury', STOCKS.map(chip).join(''), { look: 'vr-stocks', spoken });
  return `<div class="vr-stores">${chips}</div>`;
}

function tools(phone: Phone): string {
  const { battle, placement, laneSound } = phone;
  const help = t('Guide et sortie', 'Guide and exit');
  // Without the word Menu the button is an icon alone and needs a spoken name.
  const menu = button('help', battle || placement ? line('help') : `${line('menu')}<span>Menu</span>`, {
    look: 'vr-plate vr-tool',
    spoken: battle || placement ? help : '',
  });
  // While something is being placed, help is the one tool left; a battle adds the sound, other
  // scenes the tasks.
  if (placement) return menu;
  if (battle) {
    const look = { look: 'vr-plate vr-tool', spoken: t('Effets sonores', 'Sound effects'), pressed: laneSound };
    return button('laneSound', line(laneSound ? 'sound' : 'muted'), look) + menu;
  }
  const tasks = `${icon('tasks')}<span>${t('À faire', 'Tasks')}</span>${countBadge(mailboxCount(phone))}`;
  return button('mailbox', tasks, { look: 'vr-plate vr-tool' }) + menu;
}

function operationButton(phone: Phone, order: Operation): string {
  const solo = !isMarch(order) && !!order.expedition;
  const place = solo ? '' : ` · ${coords(phone, order.tile)}`;
  const followed = order.army === phone.watching;
  // Armies count from 0 in the record and from 1 on the button: army 0 shows as 1, but its id
  // stays 0.
  return button(
    'operation',
    `<b>${order.army + 1}</b>${orderLabel(order)}${place} <time>${orderTime(phone, order)}</time>`,
    { id: order.army, look: followed ? 'on' : '' },
  );
}

/** The running operations, under the head. */
function strip(phone: Phone): string {
  const running = operations(phone);
  // In a battle, a single running operation gets no strip; from two on, each has its button.
  if (!running.length || phone.placement || (phone.battle && running.length === 1)) return '';
  return `<div class="vr-strip">${running.map((order) => operationButton(phone, order)).join('')}</div>`;
}

function titanBar(phone: Phone): string {
  const { titan } = phone.v;
  if (!titan || phone.battle?.titan?.id !== titan.id) return '';
  // A maximum of 0 counts as 1, to keep from dividing by zero. With 300 of 1200 left, the meter
  // gets 0.25.
  return `<div class="vr-titanbar danger"><b>${label(titan)}</b><span>${n(titan.hp)} / ${n(titan.max)}</span>${meter(titan.hp / Math.max(1, titan.max))}</div>`;
}

function ribbon(phone: Phone): string {
  const { battle, placement, tab, clearMap } = phone;
  const inCity = tab === 'base' && !battle && !placement && !clearMap;
  // Alerts must stay first: showFirstAlert looks at the ribbon's first button to tell whether
  // there is one.
  const content = alerts(phone) + strip(phone) + (inCity ? guide.favoriteBar(phone) : '');
  const review = !phone.embedded && tab === 'base' && !placement && !clearMap ? hub.endCard(phone) : '';
  return (content && `<div class="vr-ribbon">${content}</div>`) + review;
}

/** Those who listen go from heading to heading. */
const scene = ({ battle, tab }: Phone): string =>
  `<h1 class="vr-unseen">${battle ? t('Combat', 'Battle') : t(...tabs[tab])}</h1>`;

export const head = (phone: Phone): string =>
  `${scene(phone)}<div class="vr-bar"><div class="vr-plate vr-who">${avatar(phone)}${identity(phone)}</div>${phone.battle ? '' : stocks(phone)}${tools(phone)}</div>${titanBar(phone)}${ribbon(phone)}`;

// Bottom bar.

const tabIcons: Record<Tab, string> = {
  base: 'base',
  world: 'world',
  heroes: 'heroes',
  alliance: 'alliance',
  season: 'season',
};

/** The tab holds something that wants attention. */
function noticed(phone: Phone, tab: Tab): boolean {
  // Reads the counts that survey has put into the record. City and map never count as noticed;
  // they fall through to false.
  const { counts } = phone;
  if (tab === 'heroes') return counts.heroes > 0 || counts.jrBook > 0;
  if (tab === 'season') {
    const chests = !phone.embedded && counts.pzVisits > 0;
    return counts.season > 0 || counts.dailies > 0 || chests || !!phone.m.operationsBook?.ready;
  }
  return tab === 'alliance' && (counts.twRoom > 0 || phone.v.rallies.some((rally) => relevant(phone, rally)));
}

const tabButton = (phone: Phone, tab: Tab): string =>
  button(tab, `${icon(tabIcons[tab])}<span>${t(...tabs[tab])}</span>${noticeDot(noticed(phone, tab))}`, {
    attributes: phone.tab === tab ? 'aria-current="page"' : '',
  });

function dispatchButton(phone: Phone): string {
  const inner = (key: string, title: string, note: string, dot: boolean) =>
    `${icon(key)}<span>${title}</span><small>${note}</small>${noticeDot(dot)}`;
  const waiting = unread(phone);
  // Embedded, the city's button leads to a summary from the main front. Its dot also lights for
  // unread reports, since this bar then has no reports button.
  if (phone.embedded && phone.tab === 'base') {
    const { pending = false, next } = mainFront();
    const title = pending ? t('Ton retour', 'Welcome back') : t('Mon bilan', 'My summary');
    const note = esc(next) || t('Cité et monde', 'City and world');
    return button('dominion', inner('away', title, note, pending || waiting > 0), {
      id: 'brief',
      look: 'vr-dispatch',
    });
  }
  const [newest] = messages(phone);
  const none = phone.embedded
    ? t('Aucun rapport', 'No reports yet')
    : t('Aucun rapport pour le moment', 'No reports yet');
  const note = newAway(phone) ? t('Bilan du retour', 'While away') : (newest && esc(told(newest))) || none;
  const title = t('Rapports', 'Reports') + (waiting ? ` · ${waiting}` : '');
  return button('reports', inner('mail', title, note, waiting > 0), { look: 'vr-dispatch' });
}

function inventoryButton(): string {
  // Whole and not negative: 3.7 becomes 3, and -2 becomes 0, which shows no badge. From 100 on the
  // badge reads 99+.
  const count = Math.max(0, Math.floor(mainFront().inventoryCount ?? 0));
  const badge = count ? `<span class="vr-count vr-item-count">${count > 99 ? '99+' : count}</span>` : '';
  return button('dominion', `${icon('chest')}<span>${t('Inventaire', 'Inventory')}</span>${badge}`, {
    id: 'inventory',
  });
}

export function bar(phone: Phone): string {
  if (phone.battle || phone.placement) return '';
  const inScene = phone.tab === 'base' || phone.tab === 'world';
  const opposite = tabButton(phone, phone.tab === 'base' ? 'world' : 'base');
  if (!phone.embedded) {
    return inScene
      ? tabButton(phone, 'heroes') +
          tabButton(phone, 'season') +
          dispatchButton(phone) +
          tabButton(phone, 'alliance') +
          opposite
      : (Object.keys(tabs) as Tab[]).map((tab) => tabButton(phone, tab)).join('');
  }
  const varrows = strategic('war', 'varrow', 'Varrows');
  const alliance = strategic('alliance', 'alliance', 'Alliance', !!mainFront().admissions);
  const world = strategic('map', 'world', t('Monde', 'World'));
  if (!inScene) {
    const back = button('base', `${icon('base')}<span>← ${t('Retour', 'Back')}</span>`);
    return back + tabButton(phone, 'heroes') + varrows + alliance + world;
  }
  // The last button leads out of the scene: from the city to the main front's map, from the
  // phone's own map to the city.
  const inCity = phone.tab === 'base';
  const inventory = inCity ? inventoryButton() : '';
  return (
    tabButton(phone, 'heroes') +
    varrows +
    dispatchButton(phone) +
    inventory +
    alliance +
    (inCity ? world : tabButton(phone, 'base'))
  );
}

// Applying.

/** True when the region's markup has changed. */
function apply({ shown, regions, theater }: Phone, region: keyof Shown['markup'], markup: string): boolean {
  // Compared with the string applied last, not with the page: a change that other code makes in
  // the page stays until the markup itself differs.
  if (shown.markup[region] === markup) return false;
  shown.markup[region] = markup;
  set(region === 'theater' ? theater : regions[region], markup);
  return true;
}

/** What came while a result hid the toast is told once that is closed, unless it is older than this, ms. */
const STALE = 12_000;

/** Keeps what a friend calls to somebody who reads a result. */
function keepNews(phone: Phone, now: number, hidden: boolean): void {
  const { shown, message, until } = phone;
  if (hidden) {
    // Set at the first call that finds the toast hidden and then kept, so since marks when the
    // result came.
    shown.veil ??= { since: now, message: '', at: 0 };
    // Counts back from the message's end to when it was put up. With the veil set at 5000, a
    // message from 5000 is passed over and one from 5300 is kept. Of several, the latest replaces
    // those before.
    const at = until - MESSAGE_TIME;
    // What came together with the result speaks of it.
    if (at > shown.veil.since) Object.assign(shown.veil, { message, at });
  } else if (shown.veil) {
    const missed = shown.veil;
    shown.veil = null;
    // A newer message that is still on show is not pushed aside by the missed one.
    const isLast = now >= until || message === missed.message;
    // Missed at 5300 and uncovered at 9000, a message is 3700 ms old and is told; from 17300 on it
    // is dropped.
    if (missed.message && isLast && now - missed.at < STALE) note(phone, missed.message);
  }
}

/** Shows the message of the moment, or what the line is at. */
export function toast(phone: Phone, now: number): void {
  const { offline, paused } = phone.v;
  const hidden = (phone.dialog === 'laneResult' || tellsEnd(phone)) && !unavailable(phone);
  // Must come before the message is read below, since it may put the missed one back into the
  // record.
  keepNews(phone, now, hidden);
  const noted = now < phone.until && !hidden ? phone.message : '';
  const text = offline
    ? t('Reconnexion…', 'Reconnecting…')
    : paused
      ? t('En pause sur le mur', 'Paused on the wall')
      : noted;
  const { toast: element } = phone;
  // Writing the same text again would still replace the text node.
  if (element.textContent !== text) element.textContent = text;
  element.hidden = !text;
  element.classList.toggle('offline', !!offline);
  element.classList.toggle('paused', !offline && !!paused);
}

/** Brings the head back to its start when another alert has come first. */
function showFirstAlert(phone: Phone): void {
  const first = phone.regions.top.querySelector<HTMLElement>('.vr-ribbon button');
  // Known by action and id, so an alert whose wording alone changes leaves the head where the
  // player has scrolled it.
  const alert = first?.classList.contains('vr-alert') ? `${first.dataset.act}/${first.dataset.id}` : '';
  if (alert === phone.shown.alert) return;
  phone.shown.alert = alert;
  phone.regions.top.querySelector('.vr-ribbon')?.scrollTo({ left: 0 });
  phone.regions.top.scrollTop = 0;
}

/** Places the open dialog's content, and moves the keyboard into a dialog and out again. */
function settleDialog(phone: Phone): void {
  const { dialog, shown, regions } = phone;
  // The button loses the focus as soon as the sheet lies over it, perhaps long before the sheet has its content.
  if (!shown.dialog) shown.opener = dialog ? (shown.opener ?? document.activeElement) : null;
  // While the content is still coming, the early return leaves returnScroll, returnFocus and
  // shown.dialog as they are, so that a later render can finish the work.
  const content = regions.modal.querySelector<HTMLElement>('.vr-content');
  // What is still on its way gets its place when it comes.
  if (content?.querySelector('.vr-coming')) return;
  // A new dialog starts at the top, one returned to at its remembered place, and a mere redraw is
  // not scrolled. The test is against null, because 0 is a place too.
  if (content && (dialog !== shown.dialog || phone.returnScroll !== null)) content.scrollTop = phone.returnScroll ?? 0;
  phone.returnScroll = null;
  const opener = phone.returnFocus;
  phone.returnFocus = null;
  if (dialog === shown.dialog && !opener) return;
  shown.dialog = dialog;
  regions.modal.style.removeProperty('--vr-held');
  // A redraw may have removed the button that opened the sheet; the focus is then not moved.
  // Without preventScroll the page could jump to it.
  if (dialog) enterDialog(phone, opener);
  else if (shown.opener?.isConnected) (shown.opener as HTMLElement).focus({ preventScroll: true });
  // The next sheet may open before anything else is drawn.
  if (!dialog) shown.opener = null;
}

/** The tab's body; the city's is here from the start. */
function body(phone: Phone): string {
  const { battle, tab } = phone;
  return tab === 'base' && !battle ? base(phone) : tabBody(phone, battle ? 'battle' : tab);
}

/** Works out once what all screens of a render ask for. */
export function survey(phone: Phone): void {
  phone.headings = headings(phone);
  phone.counts = count(phone);
}

/** Builds the phone's regions from its record, and applies what has changed. */
export function render(phone: Phone): void {
  if (!phone.v) return;
  // The end of a message is compared with this clock, so whoever sets it must use performance.now
  // too, not the date.
  const now = performance.now();
  if (!phone.dialog) phone.trail = [];
  markReportsRead(phone);
  survey(phone);
  phone.lastRender = now;

  const { root, regions, battle, placement, tab } = phone;
  // Within render this name hides the heading builder above. A battle is a scene of its own,
  // whatever tab lies under it.
  const scene = battle ? 'battle' : tab;
  // Still the scene of the last render. It is undefined at the first one, which therefore does not
  // count as a turned page.
  const before = root.dataset.scene;
  if (scene !== before) changeScene(scene);
  root.dataset.scene = scene;
  root.classList.toggle('vr-outpost', tab === 'base' && !battle && !placement);
  root.classList.toggle('vr-clear', phone.clearMap && !placement);
  regions.nav.hidden = !!(battle || placement);

  // Comes before the regions are replaced, as the focused element may go with them; holdFocus at
  // the end is its counterpart.
  noteFocus(phone);
  const headChanged = apply(phone, 'top', head(phone));
  if (apply(phone, 'scroll', body(phone))) forgetCover(phone);
  apply(phone, 'nav', bar(phone));
  regions.modal.hidden = !phone.dialog;
  apply(phone, 'modal', sheet(phone));
  // Sieges and battles on the road open by themselves, whatever dialog is open.
  for (const next of [phone.dialog, 'film', 'road']) {
    // Both calls are made even when there is nothing to list. The dialog's pictures go under the
    // one name sheet, whichever dialog is open.
    expectPictures(own(screens.ahead, next)?.(phone) ?? []);
    keepPictures(next === phone.dialog ? 'sheet' : next, own(screens.fights, next)?.(phone) ?? []);
  }
  if (headChanged) showFirstAlert(phone);
  toast(phone, now);
  phone.theater.hidden = !phone.film;
  apply(phone, 'theater', phone.film ? dialogBody(phone, 'film') : '');

  // Only the topmost layer can be reached.
  for (const region of [regions.top, regions.scroll, regions.nav]) region.inert = !!(phone.dialog || phone.film);
  regions.modal.inert = !!phone.film;

  // These are the layers that dismiss in record.ts deals with. One added here must be added there
  // too, or going back would find nothing to remove.
  const layered = !!(phone.dialog || phone.film || placement || (phone.journalReturn && !battle));
  // Fights are steered from the glass's very edge, where phones have their swipe for Back.
  const handler = layered ? phone.dismiss : battle ? phone.toCity : null;
  // In a battle with a dialog open, going back deals with the dialog; with no layer left it leads
  // to the city. With neither layer nor battle the handler is null.
  if (outOfStep(handler)) syncBack(handler);

  const slider = root.querySelector<HTMLInputElement>('input[data-count]');
  // Once a slider has been moved, the browser no longer follows its value attribute, so the
  // record's number is set on the element itself.
  if (slider) slider.value = String(phone.chosen.war.amount);
  // Must follow the inert flags: an element that is still inert cannot take the focus.
  settleDialog(phone);
  // From city to map the focus stays with its button; from city to heroes it enters the page,
  // unless a dialog or film is open.
  const turned = before && scene !== before && !(OUTSIDE.includes(before) && OUTSIDE.includes(scene));
  if (turned && !phone.dialog && !phone.film) enterPage(phone);
  holdFocus(phone);
}

/** Tabs, dialogs, and the ways there and back. Nothing here renders by itself, unless it says so. */
import { tileOf } from '../../ground/lookups.ts';
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import { operation } from './armies.ts';
import { baseAt, contested, isMarch } from './board.ts';
import { own } from './lookups.ts';
import { note, unavailable } from './orders.ts';
import type { Opener, Origin, Phone, Tab } from './phone.ts';
import { arenaParents, destinations, mapTargets, tabs } from './tables.ts';
import { t } from './text.ts';

const LONGEST_TRAIL = 16;
/** Zoom at which the city shows a place that a panel names. */
const SITE_ZOOM = 1.12;
/** Sectors that a close view shows of the board's width, and the zoom that does so on a small board. */
const CLOSE = { zoom: 3, side: 25 };

const sheetTop = ({ regions }: Phone): number => regions.modal.querySelector('.vr-content')?.scrollTop ?? 0;

/** The dialog's button that has the focus. */
function opener({ regions }: Phone): Opener | null {
  const active = globalThis.document?.activeElement as HTMLElement | null | undefined;
  const { act, id } = (active && regions.modal.contains(active) && active.dataset) || {};
  return act ? { act, id } : null;
}

/** Lets go of whatever steers the lane battle. */
function dropSteering(phone: Phone): void {
  phone.drag = null;
  phone.nextX = null;
}

// Dialogs.

/** Opens a dialog over the current one; `rememberSame` keeps a dialog that opens itself again on the way back. */
export function openDialog(phone: Phone, next: string, rememberSame = false): void {
  if (leave(phone, next)) return;
  const { dialog, trail } = phone;
  if (next === 'front' && dialog !== 'front') phone.chosen.war.query = '';
  const parent = arenaParents.includes(next);
  const replaces = (parent && dialog === 'lgFight') || (dialog === 'lrHero' && next === 'lrHall');
  const earlier = parent ? trail.findLastIndex((entry) => entry.dialog === next) : -1;
  if (earlier >= 0) {
    trail.length = earlier;
    phone.returnScroll = 0;
  } else if (dialog && !replaces && (dialog !== next || rememberSame)) remember(phone);
  phone.dialog = next;
  dropSteering(phone);
  phone.message = '';
  phone.until = 0;
}

/** Milliseconds for which a layer that nobody asked for takes no tap: the finger still means what it lies over. */
const SURPRISE = 500;

/** To be called when a layer opens by itself. */
export function unasked({ classList }: HTMLElement): void {
  classList.add('vr-surprise');
  setTimeout(() => classList.remove('vr-surprise'), SURPRISE);
}

/** Closes the dialog, and forgets those under it. */
export function closeDialog(phone: Phone): void {
  phone.dialog = '';
  phone.trail = [];
  phone.returnScroll = null;
  phone.returnFocus = null;
}

/** Returns to the dialog before, or closes the last one. */
export function back(phone: Phone): void {
  const entry = phone.trail.pop();
  if (!entry) {
    phone.dialog = '';
    return;
  }
  const { top, opener: returnFocus, ...subjects } = entry;
  Object.assign(phone, subjects, { returnScroll: top, returnFocus });
}

/** The open dialog begins at its top again. */
export function scrollTop(phone: Phone): void {
  phone.returnScroll = 0;
}

/** Puts the open dialog on the trail. */
export function remember(phone: Phone): void {
  const { dialog, hero, building, tile } = phone;
  phone.trail.push({ dialog, hero, building, tile, top: sheetTop(phone), opener: opener(phone) });
  if (phone.trail.length > LONGEST_TRAIL) phone.trail.shift();
}

export function showBuilding(phone: Phone, id: string): void {
  if (!own(BUILDINGS, id)) return;
  openDialog(phone, 'building');
  phone.building = id;
}

export function showHero(phone: Phone, id: string): void {
  if (!own(HEROES, id)) return;
  openDialog(phone, 'selectHero');
  phone.hero = id;
}

// Tabs.

/** Hands a page to the main front, and renders; `target` is what the map shall open. */
export function strategicPage(phone: Phone, page: string, objective = false, target = ''): void {
  closeDialog(phone);
  phone.journalReturn = null;
  phone.clearMap = false;
  if (!phone.battle) phone.tab = 'base';
  phone.render();
  phone.send({ type: 'dominion', tab: page, objective, ...(target && { target }) });
}

/** Goes to the main front, if that is who has this place; false when it is the phone's own. */
export function leave(phone: Phone, id: string): boolean {
  const page = phone.embedded ? own(destinations, id) : undefined;
  if (page) strategicPage(phone, page, false, own(mapTargets, id));
  return !!page;
}

/** Shows a tab without any dialog; for a `combat` the main front does not take over. */
export function showTab(phone: Phone, next: string, combat = false): void {
  if (!combat && leave(phone, next)) return;
  closeDialog(phone);
  phone.journalReturn = null;
  phone.clearMap = false;
  // Whoever leaves the battle's screen hands the squad back to the autopilot.
  if (phone.battle && !unavailable(phone)) phone.send({ type: 'auto', army: phone.battle.army, enabled: true });
  phone.manual = false;
  phone.mix?.stop();
  phone.lastCue = null;
  dropSteering(phone);
  phone.points.clear();
  phone.gesture = null;
  phone.root.classList.remove('vr-panning');
  phone.tab = next as Tab;
  phone.placement = null;
  phone.centerSite = null;
  phone.cityFocus = null;
  phone.watching = null;
  phone.battle = null;
  phone.regions.scroll.scrollTop = 0;
}

/** Goes to a destination of the guide: a tab, a building, a dialog, or a word for what the player wants to do. */
export function visit(phone: Phone, id: string): void {
  if (leave(phone, id)) return;
  // The tactical centre and the command post share a name; whoever says it means the dialog.
  if (Object.hasOwn(BUILDINGS, id) && !Object.hasOwn(phone.headings, id)) showBuilding(phone, id);
  else if (Object.hasOwn(tabs, id)) showTab(phone, id);
  else if (id === 'defend') {
    openDialog(phone, 'stronghold');
    centerMap(phone, phone.m.home);
  } else if ((id === 'twRoom' || id === 'twMarkers') && !phone.m.alliance) {
    showTab(phone, 'alliance');
    note(
      phone,
      t(
        'Rejoins une alliance pour accéder au salon et aux repères.',
        'Join an alliance to access chat and map markers.',
      ),
    );
  } else if (id === 'capture' || id === 'gather') showTarget(phone, id);
  else if (Object.hasOwn(phone.headings, id)) openDialog(phone, id);
}

/** Sectors up to this much stronger than the weakest are as easy to take. */
const ALIKE = 1.25;

/** Shows a sector that the seat could capture or gather on: of the weakest ones, the nearest to its headquarters. */
function showTarget(phone: Phone, id: 'capture' | 'gather'): void {
  const { targets, gatherTargets, home } = phone.m;
  const at = (sector: number) => tileOf(phone.v, sector);
  const open = id === 'capture' ? targets.filter((sector) => !contested(phone, sector)) : gatherTargets;
  const weakest = Math.min(...open.map((sector) => at(sector).power));
  const way = (sector: number) => Math.hypot(at(sector).x - at(home).x, at(sector).y - at(home).y);
  const best = open
    .filter((sector) => at(sector).power <= ALIKE * weakest)
    .reduce<number | null>((near, sector) => (near === null || way(sector) < way(near) ? sector : near), null);
  showTab(phone, 'world');
  centerMap(phone, best ?? home);
  phone.chosen.war.harvest = id === 'gather' ? best : null;
  if (best === null) note(phone, t('Aucune cible disponible pour le moment.', 'No target available right now.'));
}

// The map.

/** Selects a sector of the board and centres the map on it. */
export function centerMap(phone: Phone, sector: number): void {
  const tile = phone.v.tiles[sector];
  if (!tile) return;
  phone.tile = sector;
  phone.mapCam.cx = tile.x + 0.5;
  phone.mapCam.cy = tile.y + 0.5;
}

/** The map's zoom after a search or a reset. */
export const closeZoom = ({ v }: Phone): number => CLOSE.zoom * Math.max(1, v.w / CLOSE.side);

/** Shows a sector on the map. */
export function locateSector(phone: Phone, sector: number): void {
  if (!phone.v.tiles[sector]) return;
  showTab(phone, 'world');
  if (phone.tab === 'world') centerMap(phone, sector);
}

/** Shows a sector that was searched for, from near by. */
export function findSector(phone: Phone, sector: number): void {
  if (!phone.v.tiles[sector]) return;
  showTab(phone, 'world');
  centerMap(phone, sector);
  phone.watching = null;
  Object.assign(phone.mapCam, { zoom: closeZoom(phone), freePan: true });
}

/** Shows a sector on the map, and what there is to know about it. */
export function showSector(phone: Phone, sector: number): void {
  if (phone.embedded) return strategicPage(phone, 'map');
  if (!phone.v.tiles[sector]) return;
  showTab(phone, 'world');
  centerMap(phone, sector);
  openDialog(phone, baseAt(phone, sector) ? 'stronghold' : 'intel');
}

function accompany(phone: Phone, army: number, next: Tab): void {
  const { tab } = phone;
  showTab(phone, next, true);
  phone.setOut = tab;
  phone.watching = army;
}

/** Follows an army's operation; false when there is none. */
export function follow(phone: Phone, army: number): boolean {
  const order = operation(phone, army);
  if (!order) return false;
  accompany(phone, army, phone.embedded && isMarch(order) ? 'base' : 'world');
  centerMap(phone, order.tile);
  if (!isMarch(order)) {
    phone.battle = order;
    phone.heldAim = order.aim ?? order.x;
  } else if (order.kind === 'convoy') openDialog(phone, 'twConvoy');
  return true;
}

/** Follows an army that may only just have got its order, which then shows up with the next snapshot. */
export function track(phone: Phone, army: number): void {
  if (!follow(phone, army)) accompany(phone, army, phone.embedded ? 'base' : 'world');
}

// Excursions: the player looks at something and comes back.

/** The open dialog as a place to return to; null when none is open. */
export function origin(phone: Phone): Origin | null {
  const { dialog, tab, trail } = phone;
  return dialog ? { dialog, tab, trail: [...trail], top: sheetTop(phone), opener: opener(phone) } : null;
}

/** Shows a place of the city and remembers the dialog that asked. */
export function showSite(phone: Phone, site: Plot | undefined, building: string | null, zoom: number): void {
  if (!site) return;
  const from = origin(phone);
  const subjects = { building: phone.building, hero: phone.hero, tile: phone.tile };
  showTab(phone, 'base');
  phone.cityCam.zoom = zoom;
  phone.centerSite = { x: site.x, y: site.y };
  phone.cityFocus = building;
  phone.journalReturn = from && { ...from, ...subjects };
}

/** The same for a plot, whatever stands there. */
export function locateSite(phone: Phone, site: Plot): void {
  const standing = Object.entries(phone.m.layout).find(([, { x, y }]) => x === site.x && y === site.y);
  showSite(phone, site, standing?.[0] ?? null, SITE_ZOOM);
}

/** Ends an excursion where it began. */
export function returnToSource(phone: Phone): void {
  const source = phone.journalReturn;
  if (!source) return;
  if (source.tab !== phone.tab) showTab(phone, source.tab);
  if (source.building !== undefined) {
    phone.building = source.building;
    phone.hero = source.hero!;
    phone.tile = source.tile!;
  }
  phone.dialog = source.dialog;
  phone.trail = source.trail;
  phone.returnScroll = source.top;
  phone.returnFocus = source.opener;
  phone.journalReturn = null;
}

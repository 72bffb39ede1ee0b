/** What the shell's own buttons do: tabs, the ways back, the views of map and city, and sheets about one thing. */
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { own } from '../kit/lookups.ts';
import {
  back,
  centerMap,
  closeDialog,
  follow,
  leave,
  openDialog,
  returnToSource,
  scrollTop,
  showTab,
  strategicPage,
} from '../kit/navigation.ts';
import { note, unavailable } from '../kit/orders.ts';
import type { Phone, Tap } from '../kit/phone.ts';
import { destinations } from '../kit/tables.ts';
import { t } from '../kit/text.ts';
import { zoomAt } from './cameras.ts';

/** Scrolls to a marked place of the open screen; the first button there takes the focus. */
function jumpTo({ dialog, regions }: Phone, anchor: string): false {
  const surface = dialog ? regions.modal : regions.scroll;
  const place = surface.querySelector(`[data-gd-anchor="${CSS.escape(anchor)}"]`);
  place?.scrollIntoView({ block: 'start' });
  place?.querySelector<HTMLElement>('button:not(:disabled)')?.focus({ preventScroll: true });
  return false;
}

function openMenu(phone: Phone): void {
  phone.chosen.guide.lookup = '';
  if (phone.trail.some((entry) => entry.dialog === 'help')) while (phone.dialog !== 'help') back(phone);
  else openDialog(phone, 'help');
  scrollTop(phone);
}

/** The sector after the selected one in a list, around to the first; the home sector when there is none. */
function showNext(phone: Phone, sectors: number[]): void {
  phone.watching = null;
  centerMap(phone, sectors[(sectors.indexOf(phone.tile) + 1) % sectors.length] ?? phone.m.home);
}

function recenter(phone: Phone): void {
  const { placement } = phone;
  if (phone.tab === 'world') centerMap(phone, phone.tile);
  else if (placement) phone.centerSite = { x: placement.x, y: placement.y };
  else {
    closeDialog(phone);
    if (phone.tab !== 'base') showTab(phone, 'base');
    phone.cityFocus = null;
    Object.assign(phone.cityCam, { zoom: 1, panX: 0, panY: 0 });
  }
}

const tab =
  (name: string): Tap =>
  (phone) =>
    showTab(phone, name);

export const taps: Record<string, Tap> = {
  gdJump: jumpTo,
  gdMenu: openMenu,
  close: closeDialog,
  back,
  leavePhone(phone) {
    phone.send({ type: 'leavePhone' });
    return false;
  },
  returnJournal: returnToSource,

  base: tab('base'),
  world: tab('world'),
  heroes: tab('heroes'),
  alliance: tab('alliance'),
  season: tab('season'),
  profileHero: tab('heroes'),
  roster: tab('heroes'),
  backMap: tab('world'),

  clearMap(phone) {
    phone.clearMap = !phone.clearMap;
  },
  center: recenter,
  overview(phone) {
    phone.watching = null;
    Object.assign(phone.mapCam, { zoom: 1, cx: phone.v.w / 2, cy: phone.v.h / 2, freePan: false });
    note(phone, t('Touche une région pour la voir de près.', 'Tap a region to zoom in.'));
  },
  in: (phone) => zoomAt(phone, 1.4),
  out: (phone) => zoomAt(phone, 1 / 1.4),
  home(phone) {
    phone.watching = null;
    centerMap(phone, phone.m.home);
  },
  next: (phone) => showNext(phone, phone.m.targets),
  resource(phone) {
    showNext(phone, phone.m.gatherTargets);
    phone.chosen.war.harvest = phone.tile;
  },
  operation: (phone, id) => void follow(phone, Number(id)),

  // Sheets about one thing. Were their taps to come with their screens, a press in the first seconds would lose the thing.
  building(phone, id) {
    openDialog(phone, 'building');
    if (own(BUILDINGS, id)) phone.building = id;
  },
  selectHero(phone, id) {
    openDialog(phone, 'selectHero');
    if (own(HEROES, id)) phone.hero = id;
    phone.chosen.heroes.welcomeId = null;
  },
  stronghold(phone, id) {
    openDialog(phone, 'stronghold');
    phone.watching = null;
    if (id) centerMap(phone, Number(id));
  },
  intel(phone) {
    openDialog(phone, 'intel');
    phone.watching = null;
  },
  laneResult(phone, id) {
    openDialog(phone, 'laneResult');
    phone.resultKey = id;
  },
  /** A challenge at the head of the screen. */
  gdInvite: (phone) => openDialog(phone, 'lgFriends'),
};

/** What only the main front's page knows; undefined for everything else. */
export function strategicTap(action: string): Tap | undefined {
  if (action === 'dominion' || action === 'vdObjective') {
    return (phone, id) => {
      strategicPage(phone, id, action === 'vdObjective');
      return false;
    };
  }
  if (Object.hasOwn(destinations, action)) {
    return (phone) => {
      leave(phone, action);
      return false;
    };
  }
  // The transport asks the player to confirm.
  return action === 'vdSupply'
    ? (phone) => (unavailable(phone) ? false : (phone.send({ type: 'supply' }), false))
    : undefined;
}

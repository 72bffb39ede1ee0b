/*
 * Moves one shared state between tabs, dialogs, the lane battle and the map, and keeps what is
 * needed to return. Opening a dialog pushes the one before it on a bounded trail, while changing
 * the tab clears dialogs, steering and battle together. A detour to a site in the city keeps its
 * starting point separately in `journalReturn`. In embedded mode, names found in `destinations`
 * become a `dominion` message instead of a local screen. Since changing the tab resets so much,
 * callers set their own battle, watched army or focus only afterwards.
 */
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import type { PanelContext } from '../kit/context.ts';
import { keep, own } from '../kit/display.ts';
import type { Navigation, Shell, Tab } from '../kit/state.ts';
import { arenaParents, destinations, headings as shellHeadings } from '../kit/tables.ts';

type Shared = Pick<
  PanelContext,
  | 'open'
  | 'close'
  | 'back'
  | 'currentDialog'
  | 'scrollTop'
  | 'goto'
  | 'visit'
  | 'focusMap'
  | 'locateTile'
  | 'locateSite'
  | 'building'
  | 'hero'
  | 'planAttack'
  | 'track'
>;

const LONGEST_TRAIL = 16;
/** Zoom at which the city shows a place that a panel names. */
const SITE_ZOOM = 1.12;

/** Tabs, dialogs and the ways back. */
export function navigation(shell: Shell): Navigation & Shared {
  const { state, t, embedded } = shell;

  const sheetTop = () => shell.regions.modal.querySelector('.vr-content')?.scrollTop ?? 0;

  const headings = keep(
    () => state.renders,
    (): Record<string, string> => {
      // Later assignments win: the shell's headings replace a panel's of the same id, and those
      // that depend on the state come last. `help` reads `gdManual` from the merged result, so it
      // has to follow the merge.
      const merged = Object.assign({}, ...shell.extensions.map((panel) => panel.headings?.())) as Record<
        string,
        string
      >;
      for (const [id, texts] of Object.entries(shellHeadings)) merged[id] = t(...texts);
      merged.deploy = state.mission === 'gather' ? t('Récolte', 'Gather') : t('Déploiement', 'Deployment');
      merged.building = shell.label(own(BUILDINGS, state.building));
      merged.selectHero = shell.label(own(HEROES, state.hero));
      merged.help = state.battle || state.placement ? merged.gdManual : 'Menu';
      return merged;
    },
  );

  /** Lets go of whatever steers the lane battle. */
  function dropSteering(): void {
    state.drag = null;
    state.nextX = null;
  }

  // Must run while the state still describes the dialog being left, subjects and scroll position
  // included. A seventeenth entry pushes out the oldest.
  function remember(): void {
    const { dialog, hero, building, tile } = state;
    state.trail.push({ dialog, hero, building, tile, top: sheetTop() });
    if (state.trail.length > LONGEST_TRAIL) state.trail.shift();
  }

  function close(): void {
    state.dialog = '';
    state.trail = [];
    state.returnScroll = null;
  }

  function strategicPage(page: string, objective = false): void {
    close();
    state.journalReturn = null;
    state.clearMap = false;
    // During a battle the tab stays, so the battle is not left without its screen.
    if (!state.battle) state.tab = 'base';
    shell.render();
    shell.send({ type: 'dominion', tab: page, objective });
  }

  function open(next: string, rememberSame = false): void {
    const page = embedded ? own(destinations, next) : undefined;
    if (page) return strategicPage(page);
    const { dialog, trail } = state;
    if (next === 'front' && dialog !== 'front') state.mapQuery = '';
    const parent = arenaParents.includes(next);
    const replaces = (parent && dialog === 'lgFight') || (dialog === 'lrHero' && next === 'lrHall');
    // Going back to a parent cuts the trail instead of growing it: with `lgHome` on the trail at
    // index 0, opening it from `lgFight` sets the length to 0. Other dialogs get -1 and skip this.
    const earlier = parent ? trail.findLastIndex((entry) => entry.dialog === next) : -1;
    if (earlier >= 0) {
      trail.length = earlier;
      state.returnScroll = 0;
    } else if (dialog && !replaces && (dialog !== next || rememberSame)) remember();
    state.dialog = next;
    dropSteering();
    state.message = '';
    state.until = 0;
  }

  // Takes the subjects back together with the dialog, so a building sheet shows the building it
  // had. With no entry left, it just closes the dialog.
  function back(): void {
    const entry = state.trail.pop();
    if (!entry) {
      state.dialog = '';
      return;
    }
    const { top, ...subjects } = entry;
    Object.assign(state, subjects);
    state.returnScroll = top;
  }

  // `combat` keeps an embedded phone on its own screens, where `destinations` might otherwise turn
  // the name into a message and end the call early.
  function goto(next: string, combat = false): void {
    const page = embedded && !combat ? own(destinations, next) : undefined;
    if (page) return strategicPage(page);
    close();
    state.journalReturn = null;
    state.clearMap = false;
    // Whoever leaves the battle's screen hands the squad back to the autopilot.
    if (state.battle && !shell.unavailable()) shell.send({ type: 'auto', army: state.battle.army, enabled: true });
    state.manual = false;
    state.mix?.stop();
    state.lastCue = null;
    dropSteering();
    state.points.clear();
    state.gesture = null;
    shell.root.classList.remove('vr-panning');
    state.tab = next as Tab;
    state.placement = null;
    state.centerSite = null;
    state.cityFocus = null;
    state.watching = null;
    // Cleared only now, because the order to the autopilot above still needs the battle's army.
    state.battle = null;
    shell.regions.scroll.scrollTop = 0;
  }

  function origin(): ReturnType<Navigation['origin']> {
    const { dialog, tab, trail } = state;
    // The trail is copied because `open` and `back` change the array in place.
    return dialog ? { dialog, tab, trail: [...trail], top: sheetTop() } : null;
  }

  const showSite: Navigation['showSite'] = (site, building, zoom) => {
    if (!site) return;
    // Origin and subjects are read before `goto` clears the dialog and trail; `journalReturn` is
    // set last because `goto` clears that as well. Without an open dialog it stays null, and there
    // is nothing to return to.
    const from = origin();
    const subjects = { building: state.building, hero: state.hero, tile: state.tile };
    goto('base');
    state.cityCam.zoom = zoom;
    state.centerSite = { x: site.x, y: site.y };
    state.cityFocus = building;
    state.journalReturn = from && { ...from, ...subjects };
  };

  function returnToSource(): void {
    const source = state.journalReturn;
    if (!source) return;
    if (source.tab !== state.tab) goto(source.tab);
    if (source.building !== undefined) {
      state.building = source.building;
      state.hero = source.hero!;
      state.tile = source.tile!;
    }
    // Restored after the change of tab, which would have closed the dialog and emptied the trail
    // again.
    state.dialog = source.dialog;
    state.trail = source.trail;
    state.returnScroll = source.top;
    state.journalReturn = null;
  }

  // Takes away one layer per call, the film first and the detour last; a detour is not ended while
  // a battle runs.
  function dismissOverlay(): void {
    if (state.film) shell.screens.film.closeFilm();
    else if (state.dialog) back();
    else if (state.placement) shell.screens.placement.cancelPlace();
    else if (state.journalReturn && !state.battle) returnToSource();
    shell.render();
  }

  function follow(army: number): boolean {
    const order = shell.operation(army);
    if (!order) return false;
    // An order with a `kind` is a march; one without is a lane battle and becomes `state.battle`.
    const march = 'kind' in order;
    goto(embedded && march ? 'base' : 'world', true);
    state.watching = army;
    shell.centerMap(order.tile);
    if (!march) {
      state.battle = order;
      state.heldAim = order.aim ?? order.x;
    } else if (order.kind === 'convoy') open('twConvoy');
    return true;
  }

  function showTile(sector: number): void {
    if (embedded) return strategicPage('map');
    if (!shell.v.tiles[sector]) return;
    goto('world');
    shell.centerMap(sector);
    open(shell.screens.bases.baseAt(sector) ? 'stronghold' : 'intel');
  }

  const chooseMission: Navigation['chooseMission'] = (mission) => {
    state.watching = null;
    state.mission = mission;
    open('deploy');
    const { available, formation } = shell.m;
    const free = shell.teams().map(({ army }) => army);
    // Keeps the current formation if its army is free, else takes the first free one, or 0 when
    // none is.
    state.selection = free.includes(formation) ? formation : (free[0] ?? 0);
    // An even share among the free armies, at least 5: 12 available for two armies give 6, while 7
    // give 3 and are raised to 5.
    state.amount = Math.max(5, Math.floor(available / Math.max(1, free.length)));
    const haul = mission === 'gather' ? shell.screens.deploy.chapterHaul() : null;
    // A gathering may take more than its share, up to half of the troops: with 50 available and
    // four free armies the share is 12, but a need of 20 is met because it is within 25.
    if (haul && haul.need <= Math.floor(available / 2)) state.amount = Math.max(state.amount, haul.need);
  };

  return {
    headings,
    open,
    close,
    back,
    goto,
    strategicPage,
    showSite,
    origin,
    remember,
    returnToSource,
    dismissOverlay,
    follow,
    chooseMission,
    currentDialog: () => state.dialog,
    scrollTop() {
      state.returnScroll = 0;
    },
    visit: (id) => shell.screens.popup.visit(id),
    focusMap: showTile,
    locateTile(sector) {
      if (!shell.v.tiles[sector]) return;
      goto('world');
      // An embedded `goto` may have sent a message instead of changing the tab.
      if (state.tab === 'world') shell.centerMap(sector);
    },
    locateSite(site) {
      // Only a building whose layout entry has exactly these coordinates gets the focus; otherwise
      // the city just centres on the spot.
      const standing = Object.entries(shell.m.layout).find(([, { x, y }]) => x === site.x && y === site.y);
      showSite(site, standing?.[0] ?? null, SITE_ZOOM);
    },
    building(id) {
      if (!own(BUILDINGS, id)) return;
      // Opened before the subject changes, so that the trail remembers the former building and not
      // the new one.
      open('building');
      state.building = id;
    },
    hero(id) {
      if (!own(HEROES, id)) return;
      open('selectHero');
      state.hero = id;
    },
    planAttack(sector) {
      if (!shell.m.targets.includes(sector)) return;
      goto('world');
      if (embedded) return;
      shell.centerMap(sector);
      chooseMission('attack');
    },
    track(army) {
      if (follow(army)) return;
      // The order that was just sent shows up with the next snapshot.
      goto(embedded ? 'base' : 'world', true);
      // Set after `goto`, which resets it to null.
      state.watching = army;
    },
  };
}

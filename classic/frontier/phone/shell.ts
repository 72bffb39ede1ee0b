/*
 * Assembles the city interface inside one root element and turns each incoming snapshot into
 * screen state. `mount` creates the page regions, fills one shared `shell` object with helpers and
 * screens from the imported factories, then starts the loop. The parts meet in `shell.state`: the
 * updater stores the snapshot there, works out battle, map, dialog and notice changes against the
 * one before, and renders after that. Orders go the other way through `send`, and a placement or
 * squad order stays pending until a later snapshot confirms it or its wait runs out. Embedded in
 * the main front, it also answers that page's events and its Back request.
 */
import './phone.css';
import type { PhoneSnapshot } from '../../frames.ts';
import { sheet } from '../art/sheets.ts';
import { laneScreen } from '../battles/lane/panel.ts';
import type { LaneReport } from '../battles/lane/report.ts';
import { laneResultScreen } from '../battles/lane/result.ts';
import { laneCues } from '../battles/lane/sound.ts';
import { siegeFilm } from '../battles/siege-film/film.ts';
import { muteSiegeAudio, prepareSiege } from '../battles/siege-film/renderer.ts';
import { BUILDINGS, HEROES } from '../engine/vocabulary.ts';
import { emptySwap, SKY_KEY } from './actions.ts';
import { activity } from './activity.ts';
import { alertsScreen } from './alerts.ts';
import { allianceScreen } from './alliance.ts';
import { armyScreen } from './army.ts';
import { syncBack } from './back-gesture.ts';
import { basesScreen } from './bases.ts';
import { buildingsScreen } from './buildings.ts';
import { cameras } from './cameras.ts';
import { chrome } from './chrome.ts';
import { cityScreen } from './city.ts';
import { commandScreen } from './command.ts';
import type { CatalogEntry, Lang, Named, PanelContext } from './context.ts';
import { dailiesScreen } from './dailies.ts';
import { deployScreen } from './deploy.ts';
import { dispatcher } from './dispatcher.ts';
import { display } from './display.ts';
import { gestures } from './gestures.ts';
import { heroesScreen } from './heroes.ts';
import { loop } from './loop.ts';
import { mailboxScreen } from './mailbox.ts';
import * as markup from './markup.ts';
import { resultId } from './markup.ts';
import { navigation } from './navigation.ts';
import { placementRules } from './placement.ts';
import { popupScreen } from './popup.ts';
import { ralliesScreen } from './rallies.ts';
import { registerPanels } from './registry.ts';
import { renderer } from './render.ts';
import { reportsScreen } from './reports.ts';
import { seasonScreen } from './season.ts';
import { squadsScreen } from './squads.ts';
import type { Operation, Screens, Shell, ShellState } from './state.ts';
import { tradeScreen } from './trade.ts';
import { worldScreen } from './world.ts';

export { destinations, tabs } from './tables.ts';

export interface Phone {
  update(snapshot: PhoneSnapshot): void;
  destroy(): void;
}

/** Milliseconds for which a message shows, and for which an order waits for the snapshot that confirms it. */
const MESSAGE_TIME = 4500;
const PLACEMENT_WAIT = 1700;
/**
 * After this long without confirmation, the next snapshot clears the pending mark and the squad
 * can be saved again.
 */
const SQUAD_WAIT = 3000;
/** Play seconds after which the seat's notice is no news. */
const NOTICE_AGE = 5;
/** The city's least zoom on a building that has just found its place. */
const SETTLED_ZOOM = 1.05;

declare global {
  interface Window {
    /** Asked by the main front before it takes Back itself; true when the city has used it. */
    varrowCityBack?: () => boolean;
  }
}

/**
 * Just a stored 'off' turns the light off, so a device with no saved choice starts with it on.
 */
function storedLight(): boolean {
  try {
    return localStorage.getItem(SKY_KEY) !== 'off';
  } catch {
    // Reading storage can throw where the browser blocks it; mounting then goes on with the
    // default.
    return true;
  }
}

/**
 * A function, so that each mount gets its own maps, sets and nested objects. Tile -1 matches no
 * sector, which makes the first update choose one.
 */
const freshState = (): ShellState => ({
  v: null,
  battle: null,
  renders: 0,
  lastRender: 0,
  tab: 'base',
  dialog: '',
  trail: [],
  returnScroll: null,
  journalReturn: null,
  building: 'hq',
  hero: 'nova',
  tile: -1,
  message: '',
  until: 0,
  lastNotice: '',
  readTo: -1,
  awayRead: -1,
  awayExpanded: false,
  mapCam: { zoom: 3, cx: 0, cy: 0, freePan: false },
  cityCam: { zoom: 1, panX: 0, panY: 0 },
  selectedSeason: null,
  mapQuery: '',
  clearMap: false,
  centerSite: null,
  cityFocus: null,
  watching: null,
  seasonalLight: storedLight(),
  drag: null,
  points: new Map(),
  gesture: null,
  nextX: null,
  heldAim: 0.5,
  lastMove: 0,
  manual: false,
  placement: null,
  priorCity: null,
  lineup: null,
  selection: 0,
  amount: 5,
  mission: 'attack',
  rallyId: null,
  filter: 'all',
  catalog: 'all',
  district: 'all',
  swap: emptySwap(),
  draft: '',
  welcomeId: null,
  lastRecruit: 0,
  laneSound: false,
  mix: null,
  lastCue: null,
  resultKey: '',
  film: null,
  audioOn: false,
  replayCache: null,
  missingReplay: '',
  sampleAt: 0,
  seen: new Set(),
});

/** Builds the phone in `root`. Commands leave through `send`; nothing shows before the first update. */
export function mount(root: HTMLElement, send: PanelContext['send'], lang: Lang = 'fr'): Phone {
  // The mere presence of `data-dominion` on the html element counts, even with an empty value. It
  // is read once per mount.
  const embedded = 'dominion' in document.documentElement.dataset;
  // One signal serves `shell.listen`, the document events and the main front's events, so a single
  // abort in `destroy` removes all those listeners.
  const controller = new AbortController();
  const { signal } = controller;
  const state = freshState();
  const t = (fr: string, en: string) => (lang === 'en' ? en : fr);

  root.classList.add('varrow-phone');
  root.translate = false;
  root.lang = lang;
  root.tabIndex = -1;
  sheet('ui-icons');

  // Appends as it creates, so the order of the calls below is the order in the page.
  const element = (tag: string, cls: string, attributes: Record<string, string> = {}) => {
    const made = document.createElement(tag);
    made.className = cls;
    for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
    root.append(made);
    return made;
  };
  const regions = {
    top: element('header', 'vr-top'),
    scroll: element('main', 'vr-scroll'),
    nav: element('nav', 'vr-nav'),
    modal: element('div', 'vr-dialog'),
  };
  regions.modal.hidden = true;
  const toast = element('div', 'vr-toast', { role: 'status', 'aria-live': 'polite' });
  toast.hidden = true;
  const theater = element('div', 'vr-theater', {
    role: 'dialog',
    'aria-modal': 'true',
    'aria-label': t('Combat de siège', 'Siege battle'),
  });
  theater.hidden = true;

  let roomDraft = '';
  let hudHeight = 0;
  // Gives the observer something to call until `shell` supplies the real function further down.
  let forgetCover = () => {};
  // The header's height depends on its content, so it is measured at each resize and handed on
  // twice: to the styles as a variable and to code through `shell.hudHeight()`.
  const observer = new ResizeObserver(() => {
    hudHeight = regions.top.offsetHeight;
    root.style.setProperty('--vr-hud-height', `${hudHeight}px`);
    forgetCover();
  });
  observer.observe(regions.top);

  /** Buildings or heroes for the guide's search. */
  const catalog = (table: Record<string, Named>, levels: () => Record<string, number>, none: string) => {
    // Returns a function so that levels are read when the search asks. At mount there is no
    // snapshot yet, and `shell` is declared further down.
    return (): CatalogEntry[] =>
      Object.entries(table).map(([id, { fr, en }]) => {
        // A missing entry counts as level 0, and level 0 shows the `none` text. A building at
        // level 3 gets its level label, one without an entry gets 'Unbuilt'.
        const level = levels()[id] ?? 0;
        return { id, label: shell.label({ fr, en }), status: level ? shell.level(level) : none, fr, en };
      });
  };
  const sites = catalog(BUILDINGS, () => shell.m.buildings, t('À bâtir', 'Unbuilt'));
  const heroes = catalog(HEROES, () => shell.m.heroes, t('À recruter', 'Recruit'));

  // Members join one by one; each factory reads the others only when it is used.
  const shell = {
    ...markup,
    // Getters, because each update replaces `state.v` and a copied reference would go stale.
    // Before the first snapshot `v` is null despite its type and reading `m` throws, so callers
    // must wait for an update.
    get v() {
      return state.v!;
    },
    get m() {
      return state.v!.me;
    },
    get sound() {
      return state.laneSound;
    },
    get roomDraft() {
      return roomDraft;
    },
    set roomDraft(text: string) {
      roomDraft = text;
    },
    get catalogSites() {
      return sites();
    },
    get catalogHeroes() {
      return heroes();
    },
    lang,
    root,
    state,
    embedded,
    regions,
    toast,
    theater,
    send,
    hudHeight: () => hudHeight,
    teamStatus: (army) => shell.screens.army.teamStatus(army),
    note(text) {
      state.message = text;
      state.until = performance.now() + MESSAGE_TIME;
    },
    // The signal is spread in last, so a caller's options can't replace it and the listener ends
    // with the phone.
    listen: (event, handler, options) => root.addEventListener(event, handler, { ...options, signal }),
  } as Partial<Shell> as Shell;
  // The three results are all built before any is assigned. None of these factories can therefore
  // take another's members out of `shell` while it is being built, just later, when used.
  Object.assign(shell, display(shell), activity(shell), cameras(shell));
  ({ forgetCover } = shell);
  // Filled in place further down, so a factory may keep a reference to this object early. It must
  // not read a screen from it before the assignment below is done.
  shell.screens = {} as Screens;
  Object.assign(shell, chrome(shell), navigation(shell));
  Object.assign(shell.screens, {
    city: cityScreen(shell),
    placement: placementRules(shell),
    trade: tradeScreen(shell),
    army: armyScreen(shell),
    deploy: deployScreen(shell),
    world: worldScreen(shell),
    heroes: heroesScreen(shell),
    squads: squadsScreen(shell),
    dailies: dailiesScreen(shell),
    buildings: buildingsScreen(shell),
    bases: basesScreen(shell),
    rallies: ralliesScreen(shell),
    alliance: allianceScreen(shell),
    reports: reportsScreen(shell),
    alerts: alertsScreen(shell),
    mailbox: mailboxScreen(shell),
    season: seasonScreen(shell),
    command: commandScreen(shell),
    popup: popupScreen(shell),
    lane: laneScreen(shell),
    laneResult: laneResultScreen(shell),
    laneCues: laneCues(shell),
    film: siegeFilm(shell),
  } satisfies Screens);
  shell.render = renderer(shell);
  registerPanels(shell);
  dispatcher(shell);
  gestures(shell);
  const animation = loop(shell);

  const onPage = (event: string, handler: () => void) => document.addEventListener(event, handler, { signal });
  onPage('visibilitychange', () => (document.hidden ? animation.suspend() : animation.resume()));
  onPage('freeze', animation.suspend);
  onPage('resume', animation.resume);
  // None of the events above fires for a page that is already visible, so the first start is made
  // by hand.
  animation.resume();
  if (embedded) joinMainFront(shell, signal);

  // `updater` takes `screens` and `panels` out of the shell as soon as it is called, so it has to
  // come after the whole assembly.
  return {
    update: updater(shell),
    // Takes back what outlives the phone's own elements: observer, listeners, sounds, the global
    // Back hook and the marks on `root`, which belongs to the caller and stays in the page.
    destroy() {
      observer.disconnect();
      root.style.removeProperty('--vr-hud-height');
      if (embedded) delete window.varrowCityBack;
      syncBack(null);
      muteSiegeAudio();
      state.mix?.stop();
      animation.suspend();
      controller.abort();
      root.replaceChildren();
      root.classList.remove('varrow-phone', 'vr-illustrated', 'vr-clear', 'vr-outpost', 'vr-panning');
      for (const name of ['translate', 'lang', 'tabindex', 'data-scene']) root.removeAttribute(name);
    },
  };
}

/** Answers what the main front asks of its city. */
function joinMainFront(shell: Shell, signal: AbortSignal): void {
  const { state, root } = shell;
  const onRoot = (event: string, handler: () => void) => root.addEventListener(event, handler, { signal });
  // Redraws just the plain view. During a battle, a placement or an open dialog the event is
  // ignored.
  onRoot('worldContext', () => {
    if (state.v && !state.battle && !state.placement && !state.dialog) shell.render();
  });
  onRoot('openReports', () => {
    // Until the phone can show them, the flag stays and the page asks again.
    if (!state.v || state.battle || state.placement || !('openReports' in root.dataset)) return;
    // Taken down before the dialog opens, so one request opens the reports once.
    delete root.dataset.openReports;
    shell.open('reports');
    shell.render();
  });
  // Handles one layer per call: first an overlay, film or placement, then another tab or a battle.
  // On the bare base tab it gives false, and the main front takes Back itself.
  window.varrowCityBack = () => {
    if (state.dialog || state.film || state.placement || (state.journalReturn && !state.battle)) shell.dismissOverlay();
    else if (state.tab !== 'base' || state.battle) {
      shell.goto('base');
      shell.render();
    } else return false;
    return true;
  };
}

/**
 * An operation without a `kind` field is a battle, so the field's absence is the test.
 */
const isBattle = (order: Operation | undefined) => !!order && !('kind' in order);

/** Takes snapshots: what they start, confirm and end, then the screen. */
function updater(shell: Shell): Phone['update'] {
  const { state, screens, panels, embedded, t } = shell;

  // Runs for the first snapshot and when the campaign or the player changes, after the new
  // snapshot is stored, since it reads `shell.m`. Fields not listed, such as `seasonalLight` and
  // `laneSound`, keep their values. `lastRecruit` starts at the current serial, so an old recruit
  // is not revealed again.
  function restart(): void {
    Object.assign(state, {
      tab: 'base',
      building: 'hq',
      hero: 'nova',
      draft: '',
      welcomeId: null,
      lastNotice: '',
      message: '',
      until: 0,
      lastRecruit: shell.m.lastRecruit?.serial ?? 0,
      journalReturn: null,
      clearMap: false,
      placement: null,
      priorCity: null,
      centerSite: null,
      cityFocus: null,
      lineup: null,
      selection: 0,
      filter: 'all',
      catalog: 'all',
      district: 'all',
      watching: null,
    });
    shell.loadReadMarks();
    shell.close();
    shell.roomDraft = '';
    shell.squadEditor.reset();
    for (const panel of shell.extensions) panel.reset?.();
    // A battle already under way is followed at once. When not embedded, the updater shows a
    // battle on the world tab alone, hence the change of tab.
    const fight = shell.operations().find(isBattle);
    if (fight) {
      state.watching = fight.army;
      state.tab = 'world';
    }
  }

  // Looked up afresh at each call, because the updater compares the result before and after it
  // stores a snapshot. The test is against null, since army 0 is a real choice.
  const followed = () => (state.watching === null ? undefined : shell.operation(state.watching));

  /** The map of another season, or a first look at one. */
  function openMap(fresh: boolean): void {
    if (fresh) Object.assign(state.mapCam, { zoom: shell.closeZoom(), freePan: false });
    state.mapQuery = '';
    state.selectedSeason = shell.v.season;
    // Prefers the followed operation, then the first target, then home. Sector 0 would be kept, as
    // `??` passes over just null and undefined.
    shell.centerMap(followed()?.tile ?? shell.m.targets[0] ?? shell.m.home);
  }

  // Ends the placement once the snapshot's layout holds the pending spot. Until then it waits: for
  // an order sent at 10000 ms, a snapshot at 11000 does nothing, while one at 11700 passes the
  // same spot to the placement rules again. A placement not yet sent is passed on with each
  // snapshot.
  function confirmPlacement(now: number): void {
    const { placement, priorCity } = state;
    if (!placement) return;
    const { id, x, y, pending } = placement;
    const placed = Object.hasOwn(shell.m.layout, id) ? shell.m.layout[id] : undefined;
    if (pending && placed?.x === x && placed.y === y) {
      Object.assign(state, { placement: null, priorCity: null, centerSite: { x, y }, cityFocus: id });
      // A former zoom of 1 becomes 1.05, while 1.8 stays as it was.
      state.cityCam.zoom = Math.max(SETTLED_ZOOM, priorCity?.camera.zoom ?? 1);
      state.clearMap = priorCity?.clear ?? false;
      shell.note(t('Position enregistrée', 'Position saved'));
    } else if (!pending || now - pending >= PLACEMENT_WAIT) screens.placement.position(x, y);
  }

  function confirmSquad(now: number): void {
    const { lineup } = state;
    if (state.dialog !== 'teamEditor' || !lineup?.pending) return;
    if (!shell.squadEditor.confirmed(lineup)) {
      // Clears just the mark; the draft stays in the editor.
      if (now - lineup.pending >= SQUAD_WAIT) lineup.pending = 0;
      return;
    }
    lineup.pending = 0;
    // Another unsaved draft takes the editor over instead of closing it.
    const draft = shell.squadEditor.unsaved();
    if (draft) {
      state.lineup = draft;
      shell.scrollTop();
      shell.note(t('Équipe enregistrée. Il reste ce brouillon.', 'Squad saved. This draft is still open.'));
      return;
    }
    shell.back();
    // `back` has already run, so this asks about the dialog underneath. A deployment then starts
    // with the squad just saved.
    if (shell.currentDialog() === 'deploy') state.selection = lineup.army;
    shell.note(t('Composition enregistrée', 'Squad saved'));
  }

  function showRecruit(): void {
    const recruit = shell.m.lastRecruit;
    if (!recruit || recruit.serial === state.lastRecruit) return;
    // Remembered before the dialog opens, so the next snapshot with the same serial does not
    // reveal it again.
    state.lastRecruit = recruit.serial;
    shell.open('reveal');
    state.hero = recruit.id;
    shell.scrollTop();
  }

  /** Another battle on the screen, or none any more. `ended` is the one that was there, `known` the newest report then. */
  function changeBattle(ended: string | undefined, known: LaneReport | undefined): void {
    const { battle } = state;
    // Steering left over from the last battle must not move the next one.
    Object.assign(state, { drag: null, nextX: null, gesture: null, manual: false });
    state.heldAim = battle?.aim ?? battle?.x ?? 0.5;
    shell.close();
    shell.regions.scroll.scrollTop = 0;
    const order = followed();
    if (order) shell.centerMap(order.tile);
    // A result opens just when a battle has ended and no other has taken its place.
    if (!ended || battle) return;
    const report = shell.m.laneReports.find(({ key }) => key === ended);
    // The report must be newer than the newest one known before. With that one at time 120, a
    // report at 90 is old, while one at 120 counts if its key differs.
    const isNew = report && (!known || report.at > known.at || (report.at === known.at && report.key !== known.key));
    if (!isNew) return;
    shell.open('laneResult');
    state.resultKey = resultId(report);
  }

  function showNotice(): void {
    const { notice, time } = shell.v;
    const own = shell.m.notice;
    // The shared notice goes before the player's own, which counts for less than 5 seconds: given
    // at 99 it still shows at 103, but not at 104.
    const news = notice ?? (own && time - own.at < NOTICE_AGE ? own : null);
    // Compared by content, since equal notices can arrive as different objects. With no news the
    // text is emptied, so the same notice may show again later.
    const text = news ? JSON.stringify(news) : '';
    if (news && text !== state.lastNotice) shell.note(t(news.fr, news.en || news.fr));
    state.lastNotice = text;
  }

  /** Loads the pictures of sieges that are about to begin. */
  function prepareSieges(): void {
    for (const rally of shell.v.rallies) {
      if (rally.phase !== 'march' || !screens.bases.relevant(rally)) continue;
      prepareSiege(screens.bases.baseAt(rally.tile)?.alliance ?? null);
    }
  }

  return (snapshot) => {
    // A snapshot without a player changes nothing, not even the screen.
    if (!snapshot.me) return;
    const now = performance.now();
    // What follows describes the previous snapshot and must be read before `state.v` is replaced.
    const before = state.v;
    const reset = !before || before.campaign !== snapshot.campaign || before.me.id !== snapshot.me.id;
    const knownRallies = new Set(before?.rallies.map(({ id }) => id));
    const shownBattle = state.battle?.key;
    const newestReport = before?.me.laneReports[0];
    const followedBefore = before && followed();

    state.v = snapshot;
    if (reset) restart();

    const order = followed();
    // Stops following just when the operation was there before and is now gone. An army sent a
    // moment ago, not yet listed in a snapshot, stays followed.
    if (followedBefore && !order && !reset) state.watching = null;
    // Embedded, a battle shows whatever the tab; otherwise it needs the world tab.
    const onMap = embedded || state.tab === 'world';
    state.battle = onMap && order && !('kind' in order) ? order : null;
    if (embedded && state.tab === 'world' && !state.battle) state.tab = 'base';

    const rollover = !reset && state.selectedSeason !== null && snapshot.season !== state.selectedSeason;
    // A selected sector that is absent from the new snapshot also reopens the map, but without
    // touching the zoom.
    if (reset || rollover || !snapshot.tiles[state.tile]) openMap(reset || rollover);

    confirmPlacement(now);
    confirmSquad(now);
    // With 30 available, an amount of 40 becomes 30; with 3 available it becomes 5, the lower
    // bound used here.
    if (state.dialog === 'deploy') state.amount = Math.min(state.amount, Math.max(5, shell.m.available));
    if (!reset) showRecruit();
    // After a reset the ended battle is withheld, so no result from another campaign or player
    // opens.
    if (reset || state.battle?.key !== shownBattle) changeBattle(reset ? undefined : shownBattle, newestReport);
    // Recentres when the followed operation turns into a battle or stops being one.
    if (order && followedBefore && isBattle(order) !== isBattle(followedBefore)) shell.centerMap(order.tile);

    showNotice();
    // While orders can't leave, the steering in progress is dropped.
    if (shell.unavailable()) {
      state.drag = null;
      state.nextX = null;
    }
    // `film.pending` holds a deadline; a shared notice ends the wait early.
    if (state.film?.pending && (snapshot.notice || now >= state.film.pending)) state.film.pending = 0;
    prepareSieges();
    screens.film.receiveFilm(reset);
    panels.tarrowen.receive();
    const free = !state.film && !state.placement && !state.battle;
    // A new season closes just these dialogs; others stay open under the player's hands.
    if (rollover && !embedded && free && ['', 'intel', 'deploy', 'stronghold'].includes(state.dialog)) {
      shell.close();
      panels.tarrowen.rollover();
    }
    screens.laneCues.laneAudio();
    shell.render();

    const answered = snapshot.rallies.some(
      ({ id, tile, requester }) => tile === state.tile && requester === shell.m.id && !knownRallies.has(id),
    );
    // Runs after the render, so that the scroll applies to the content with the player's new rally
    // in it.
    if (!reset && answered && state.dialog === 'stronghold') {
      shell.regions.modal.querySelector('.vr-content')?.scrollTo(0, 0);
    }
  };
}

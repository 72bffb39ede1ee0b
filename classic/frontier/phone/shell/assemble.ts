/*
 * Builds the one mutable record that the phone's screens and panels share. Nearly every factory
 * receives that same object, so a function made early can call a member that joins later, provided
 * it does so after assembly. Game data is reached through state.v, which getters read afresh.
 * Display members join first, then the shell's own functions, the screens, the renderer and the
 * panels.
 */
import { laneScreen } from '../lane/panel.ts';
import { laneResultScreen } from '../lane/result.ts';
import { laneCues } from '../lane/sound.ts';
import { siegeFilm } from '../siege-film/film.ts';
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { emptySwap } from './actions.ts';
import { activity } from '../news/activity.ts';
import { alertsScreen } from '../news/alerts.ts';
import { allianceScreen } from '../alliance/alliance.ts';
import { armyScreen } from '../war/army.ts';
import { basesScreen } from '../war/bases.ts';
import { buildingsScreen } from '../city/buildings.ts';
import { cameras } from './cameras.ts';
import { chrome } from './chrome.ts';
import { cityScreen } from '../city/city.ts';
import { commandScreen } from '../news/command.ts';
import type { CatalogEntry, Named } from '../kit/context.ts';
import { dailiesScreen } from '../city/dailies.ts';
import { deployScreen } from '../war/deploy.ts';
import { display } from '../kit/display.ts';
import { heroesScreen } from '../heroes/heroes.ts';
import { mailboxScreen } from '../news/mailbox.ts';
import * as markup from '../kit/markup.ts';
import { navigation } from './navigation.ts';
import { placementRules } from '../city/placement.ts';
import { popupScreen } from './popup.ts';
import { ralliesScreen } from '../war/rallies.ts';
import { registerPanels } from './registry.ts';
import { renderer } from './render.ts';
import { reportsScreen } from '../news/reports.ts';
import { seasonScreen } from '../war/season.ts';
import { squadsScreen } from '../heroes/squads.ts';
import type { Screens, Shell, ShellState } from '../kit/state.ts';
import { tradeScreen } from '../heroes/trade.ts';
import { worldScreen } from '../war/world.ts';

/** What the page gives the shell; tests give less. */
export type Page = Pick<
  Shell,
  'root' | 'regions' | 'toast' | 'theater' | 'hudHeight' | 'listen' | 'send' | 'lang' | 'embedded'
>;

/** Milliseconds for which a message shows. */
const MESSAGE_TIME = 4500;

/**
 * A function, so that each shell gets its own cameras, Map and Set instead of sharing them.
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
  seasonalLight: true,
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

/** Makes the shell's record: its own functions, the screens, then the panels, which may use all of it. */
export function assemble(page: Page): Shell {
  const state = freshState();
  let roomDraft = '';

  /** Buildings or heroes for the guide's search. */
  const catalog = (table: Record<string, Named>, levels: Record<string, number>, none: string): CatalogEntry[] =>
    Object.entries(table).map(([id, { fr, en }]) => {
      // A missing entry counts as level 0 and gets the none text: with levels { hq: 3 }, hq shows
      // shell.level(3) and a building absent from it shows Unbuilt.
      const level = levels[id] ?? 0;
      // shell is declared further down; this works because a catalog is built only when its getter
      // is read, after the record exists.
      return { id, label: shell.label({ fr, en }), status: level ? shell.level(level) : none, fr, en };
    });

  // Members join one by one; each factory reads the others only when it is used.
  const shell = {
    ...markup,
    ...page,
    state,
    // Read through at each access, so a new snapshot is seen at once. The assertion only quiets
    // the compiler: before the first snapshot this gives null, and m below throws.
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
      return catalog(BUILDINGS, shell.m.buildings, shell.t('À bâtir', 'Unbuilt'));
    },
    get catalogHeroes() {
      return catalog(HEROES, shell.m.heroes, shell.t('À recruter', 'Recruit'));
    },
    // The lookup waits for the call, because screens is still empty while this literal is made.
    teamStatus: (army) => shell.screens.army.teamStatus(army),
    // A later message replaces the one before and starts the time again: noted at 10000 ms, it
    // runs until 14500. Nothing is drawn here.
    note(text) {
      state.message = text;
      state.until = performance.now() + MESSAGE_TIME;
    },
    screens: {} as Screens,
  } as Partial<Shell> as Shell;
  // A statement of its own, because Object.assign evaluates all its arguments before it copies
  // any. The factories on the next line therefore find the display members in place, but not yet
  // each other's.
  Object.assign(shell, display(shell));
  Object.assign(shell, activity(shell), cameras(shell), chrome(shell), navigation(shell));
  // Fills the object that is already there, so a reference to shell.screens taken earlier stays
  // good. The satisfies check reports a missing screen, which the cast on the shell itself would
  // not.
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
  return shell;
}

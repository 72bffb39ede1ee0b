/**
 * What the shell's own buttons do, table by table in the order in which they are tried. A handler that gives `false` has
 * changed nothing that a render would show, or has rendered itself.
 */
import type { Order, Orders } from '../../engine/commands.ts';
import { createAudio } from '../../../quaddle/audio.ts';
import { muteSiegeAudio, unlockSiegeAudio } from '../siege-film/renderer.ts';
import { BONDS, BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { exchangeQuote } from '../../progression/hero-mastery/rules.ts';
import { own } from '../kit/display.ts';
import { onRoad } from './gestures.ts';
import type { ExchangeQuote, Mission, Shell, Swap } from '../kit/state.ts';
import { sameQuote } from '../heroes/trade.ts';

export type Handler = (id: string, element: HTMLElement) => void | false;
export type Actions = Record<string, Handler>;

/** Where the device keeps whether the city's light follows the campaign's hours. */
export const SKY_KEY = 'ostravel.varrow.citySky';

const LANE_VOLUME = 0.42;
/** A siege jump starts this many seconds before the moment. */
const LEAD_IN = 0.65;
/** Milliseconds for which a siege power counts as on its way. */
const POWER_WAIT = 1300;

export const emptySwap = (from = ''): Swap => ({ from, target: '', kind: 'hero', count: 1, check: null });

/** The tavern's shard exchange. `reviewed` is the quote that the press before this one put under review. */
export function exchangeActions(shell: Shell, reviewed: ExchangeQuote | null): Actions {
  const { state } = shell;
  const { swap } = state;
  // Worked out once, when the table is built, from the swap as it stands before the press.
  // Handlers that change the swap don't refresh it, and it can be missing, hence the checks.
  const quote = exchangeQuote(shell.m, swap.from, swap.target, swap.count);
  // The count goes back to 1 with each choice, because the largest allowed count belongs to the
  // former pair.
  const choose = (change: Partial<Swap>) => Object.assign(swap, change, { count: 1 });
  return {
    shTavern(id) {
      shell.building('tavern');
      shell.scrollTop();
      state.swap = emptySwap(id);
    },
    shFrom: (id) => void choose({ from: id }),
    shTarget: (id) => void choose({ target: id }),
    // For a hero the target still has to be picked; for another kind, the kind itself is the
    // target.
    shKind: (id) => void choose({ kind: id as Swap['kind'], target: id === 'hero' ? '' : id }),
    shCount(id) {
      if (!quote) return;
      // An id other than 'max' and 'up' counts down. With a maximum of 8 and a count of 3, 'up'
      // gives 4 and 'max' gives 8; going down from 1 gives 0, which is raised to 1.
      const count = id === 'max' ? quote.max : swap.count + (id === 'up' ? 1 : -1);
      swap.count = Math.max(1, Math.min(quote.max, count));
    },
    shReview() {
      if (!quote) return;
      swap.check = quote;
      shell.scrollTop();
    },
    shConfirm() {
      // The quote worked out now must match the one reviewed, so an exchange whose terms have
      // changed in between is not sent.
      if (!quote || !reviewed || shell.unavailable() || !sameQuote(quote, reviewed)) return;
      const { id, target, count, stock } = quote;
      shell.send({ type: 'exchangeShards', id, target, count, stock });
      state.swap = emptySwap();
    },
    // Returns nothing rather than `false`, so the press still counts as a change to render.
    shCancel() {},
  };
}

/** Siege film and lane battle. */
export function battleActions(shell: Shell): Actions {
  const { state, screens } = shell;

  /** Runs only while the battle's orders can leave. */
  const inBattle = (order: (army: number, id: string) => Order) => (id: string) => {
    if (state.battle && !shell.unavailable()) shell.send(order(state.battle.army, id));
  };
  // Orders and powers belong to a live siege; a replay gives null here.
  const liveFilm = () => (state.film && !state.film.replay ? state.film : null);

  function jump(id: string): void {
    const film = state.film?.replay ? state.film : null;
    if (!film) return;
    // A moment at 12 seconds starts at 11.35, and one at 0.4 starts at 0 instead of below it.
    film.position = Math.max(0, Number(id) - LEAD_IN);
    film.paused = false;
    film.last = performance.now();
    shell.theater.querySelector('[data-film-orders]')?.scrollTo(0, 0);
  }

  // The flag flips before the wait, so the button can answer at once. If unlocking fails or
  // throws, the flag goes back, and that needs its own render because the press has long been
  // handled.
  async function switchSiegeSound(): Promise<void> {
    state.audioOn = !state.audioOn;
    if (!state.audioOn) muteSiegeAudio();
    else if (!(await unlockSiegeAudio().catch(() => false))) {
      state.audioOn = false;
      shell.render();
    }
  }

  // Here the flag turns on after the browser has unlocked the sound, not before. The mix is
  // created at the first use and kept for later ones.
  async function switchLaneSound(): Promise<void> {
    if (state.laneSound) {
      state.laneSound = false;
      state.mix?.stop();
    } else {
      state.mix ??= createAudio();
      state.mix.setVolume(LANE_VOLUME);
      state.laneSound = await state.mix.unlock();
      if (!state.laneSound) {
        shell.note(shell.t('Son indisponible sur ce navigateur.', 'Audio unavailable in this browser.'));
      }
    }
    shell.render();
  }

  return {
    gdInvite: () => shell.open('lgFriends'),
    watchSiege: (id) => screens.film.openFilm(id, false),
    replay: (id) => screens.film.openFilm(id, true),
    closeFilm: () => screens.film.closeFilm(),
    toggleFilm() {
      const { film } = state;
      if (!film) return;
      // Pressed at the end, the button starts the film over. Without data there is no duration to
      // compare with, so the position stays.
      if (film.data && film.position >= film.data.duration) film.position = 0;
      film.paused = !film.paused;
      film.last = performance.now();
    },
    speedFilm() {
      const { film } = state;
      // Goes round from 1 to 2 to 0.5 and back to 1.
      if (film) film.rate = film.rate === 1 ? 2 : film.rate === 2 ? 0.5 : 1;
    },
    filmAudio: () => void switchSiegeSound(),
    siegeOrder(order) {
      const film = liveFilm();
      if (film) shell.send({ type: 'siegeOrder', id: film.id, order: order as Order<'siegeOrder'>['order'] });
    },
    srToggle() {
      if (state.film?.replay) state.film.analysis = !state.film.analysis;
    },
    siegeSeek: jump,
    srJump: jump,
    siegeSkill(hero) {
      const film = liveFilm();
      if (!film) return;
      // A deadline, unlike the `pending` of a placement or a squad, which holds the time of
      // sending. The updater compares it with the current time directly.
      film.pending = performance.now() + POWER_WAIT;
      shell.send({ type: 'siegeSkill', id: film.id, hero });
    },
    guildJump(id) {
      // The id is escaped because it stands inside a quoted selector, where a quote mark would
      // break the query.
      shell.regions.scroll.querySelector(`[data-guild="${CSS.escape(id)}"]`)?.scrollIntoView({ block: 'start' });
    },
    // `void` drops whatever `follow` returns, so it can't be read as a handler's `false`.
    operation: (id) => void shell.follow(Number(id)),
    backMap: () => shell.goto('world'),
    // Gives `false` because `switchLaneSound` renders by itself once the browser has answered.
    laneSound() {
      void switchLaneSound();
      return false;
    },
    laneSkill: inBattle((army, hero) => ({ type: 'laneSkill', army, hero })),
    autoPowers: inBattle((army) => ({ type: 'autoPowers', army, enabled: !state.battle!.autoPowers })),
    auto() {
      const { battle } = state;
      if (!battle) return;
      // Flipped before the order is built, so `enabled` is the opposite of the new value. The held
      // aim starts from the battle's own aim or position, which keeps manual control from starting
      // at an old one.
      state.manual = !state.manual;
      state.heldAim = battle.aim ?? battle.x;
      shell.send({ type: 'auto', army: battle.army, enabled: !state.manual });
    },
    laneResult(id) {
      shell.open('laneResult');
      state.resultKey = id;
    },
    roadDetail: () => shell.open('rrDetail'),
    recall: (id) => shell.send({ type: 'recall', army: Number(id) }),
  };
}

/** Map, sectors and rallies. */
export function mapActions(shell: Shell): Actions {
  const { state } = shell;
  const order =
    (type: 'launchRally' | 'requestGuard' | 'dismissGuard') =>
    (id: string): void =>
      shell.send({ type, id });
  return {
    mapFind: (id) => shell.screens.bases.findSector(Number(id)),
    mapClear() {
      state.mapQuery = '';
      const field = shell.regions.modal.querySelector<HTMLInputElement>('[data-map-search]');
      if (!field) return;
      // Emptied directly as well as in the state, and focused so that typing can go on.
      field.value = '';
      field.focus();
    },
    showBase(id) {
      shell.goto('world');
      shell.centerMap(Number(id));
    },
    quickGuard: order('requestGuard'),
    launchRally: order('launchRally'),
    requestGuard: order('requestGuard'),
    dismissGuard: order('dismissGuard'),
    requestRally: (id) => shell.send({ type: 'requestRally', tile: Number(id) }),
    // The id names the guest; the rally comes from the pressed element's `data-rally`, which must
    // be present.
    inviteRally: (bot, element) => shell.send({ type: 'inviteRally', id: element.dataset.rally!, bot }),
  };
}

/** Deployments, and what opens the squad editor. */
export function deploymentActions(shell: Shell): Actions {
  const { state, screens } = shell;

  const against =
    (mission: Mission) =>
    (id: string): void | false => {
      // For `joinRally` the id names a rally and the sector comes from it; for the other missions
      // the id is the sector. A rally that no longer exists gives sector -1, and a sector without
      // a base ends the press with nothing changed.
      const rally = mission === 'joinRally' ? shell.v.rallies.find((entry) => entry.id === id) : undefined;
      const sector = mission === 'joinRally' ? (rally?.tile ?? -1) : Number(id);
      if (!screens.bases.baseAt(sector)) return false;
      state.rallyId = rally?.id ?? null;
      shell.centerMap(sector);
      shell.chooseMission(mission);
    };
  const editSquad = (id: string) => screens.squads.editTeam(Number(id));

  return {
    siege: against('siege'),
    rally: against('rally'),
    joinRally: against('joinRally'),
    reinforce: against('reinforce'),
    attack: () => shell.chooseMission('attack'),
    gather: () => shell.chooseMission('gather'),
    pickArmy(id) {
      state.selection = Number(id);
    },
    chapterCount() {
      if (state.mission !== 'gather') return;
      // Takes what the chapter needs, up to what is available: with 40 available, a need of 25
      // gives 25 and a need of 60 gives 40. With no need known, the current amount is kept within
      // the same limit.
      state.amount = Math.min(shell.m.available, screens.deploy.chapterHaul()?.need ?? state.amount);
    },
    share(id) {
      // The id is a fraction. With 130 available, 0.5 gives 65; with 7 available it gives 3,
      // raised to 5.
      state.amount = Math.max(5, Math.floor(shell.m.available * Number(id)));
    },
    dispatch() {
      // Copied out before `close`, so the steps after it don't depend on what closing does to the
      // state.
      const { mission, tile, selection: army, amount: count, rallyId } = state;
      // Joining addresses a rally by its id, while the other missions address the selected sector.
      // Without a rally id nothing is sent.
      if (mission !== 'joinRally') shell.send({ type: mission, tile, army, count });
      else if (rallyId) shell.send({ type: mission, id: rallyId, army, count });
      shell.close();
      // Followed at once, before a snapshot lists the operation; the updater allows for that gap.
      // Rally, siege and reinforcement orders lead to the sector's dialog instead.
      if (mission === 'attack' || mission === 'gather') state.watching = army;
      else {
        state.watching = null;
        shell.open('stronghold');
      }
    },
    relatedHero(id) {
      if (state.dialog === 'selectHero') shell.remember();
      shell.hero(id);
      shell.scrollTop();
    },
    editTeam: editSquad,
    teamArmy: editSquad,
    bondTeam(id) {
      // An unknown bond gives an empty list. Heroes without a level and heroes already deployed
      // are left out, so the proposal may be shorter than the bond.
      const heroes = BONDS[Number(id)]?.heroes ?? [];
      const ready = heroes.filter((hero) => shell.m.heroes[hero] > 0 && !shell.deployed(hero));
      screens.squads.editTeam(shell.m.formation, ready);
    },
  };
}

/** The squad being edited; its own module is asked first. */
export function squadActions(shell: Shell): Actions {
  const { state } = shell;
  // Callers must have checked that a lineup exists.
  const settle = (slot: number) => Object.assign(state.lineup!, { slot, swap: false, tip: '' });
  return {
    teamRemove() {
      const { lineup } = state;
      if (!lineup) return;
      lineup.ids.splice(lineup.slot, 1);
      // The selected slot becomes the first free one: removing any of three heroes leaves two and
      // selects slot 2.
      settle(lineup.ids.length);
    },
    teamPick(id) {
      const { lineup } = state;
      if (!lineup) return;
      lineup.ids = shell.screens.squads.previewTeam(id);
      // With places for three, two heroes select slot 2, and a full squad goes round to slot 0.
      // The fallback of 3 keeps a size of 0 from making the remainder NaN.
      settle(lineup.ids.length % (shell.m.formationSize || 3));
      shell.scrollTop();
    },
    saveTeam() {
      const { lineup } = state;
      // One save at a time: `pending` blocks a second until the updater confirms the first or
      // gives up waiting.
      if (!lineup || lineup.pending || shell.unavailable()) return;
      lineup.pending = performance.now();
      // The heroes are copied, so later edits of the draft can't alter an order already handed
      // over.
      shell.send({ type: 'lineup', army: lineup.army, heroes: [...lineup.ids], plan: lineup.plan });
    },
  };
}

/** Heroes, city and cameras. */
export function cityActions(shell: Shell): Actions {
  const { state, screens, t } = shell;

  function showFilter(filter: string): void {
    state.filter = filter;
    shell.goto('heroes');
  }

  /** The sector after the selected one in a list, around to the first; the home sector when there is none. */
  const after = (sectors: () => number[]) => () => {
    const list = sectors();
    state.watching = null;
    // In the list 4, 9, 12, sector 9 leads to 12 and 12 leads to 4. A sector outside the list has
    // index -1, which leads to the first entry. An empty list makes the index NaN, so the lookup
    // gives undefined and home is used.
    shell.centerMap(list[(list.indexOf(state.tile) + 1) % list.length] ?? shell.m.home);
  };

  // What is centred depends on the view: the selected sector on the world tab, the building being
  // placed during a placement, and otherwise the whole city with its camera reset.
  function recenter(): void {
    const { placement } = state;
    if (state.tab === 'world') shell.centerMap(state.tile);
    else if (placement) state.centerSite = { x: placement.x, y: placement.y };
    else {
      shell.close();
      if (state.tab !== 'base') shell.goto('base');
      state.cityFocus = null;
      Object.assign(state.cityCam, { zoom: 1, panX: 0, panY: 0 });
    }
  }

  function showBuilding(id: string): void {
    if (!own(BUILDINGS, id)) return;
    state.building = id;
    shell.scrollTop();
  }

  function switchSky(): void {
    state.seasonalLight = !state.seasonalLight;
    try {
      // When the page is mounted again, just 'off' is told apart; 'auto' reads the same as no
      // entry.
      localStorage.setItem(SKY_KEY, state.seasonalLight ? 'auto' : 'off');
    } catch {
      // The choice then lasts as long as the page.
    }
    shell.note(
      state.seasonalLight
        ? t('Un jour dure 30 minutes de campagne.', 'One day lasts 30 campaign minutes.')
        : t('Jour fixe sur cet appareil.', 'Fixed daylight on this device.'),
    );
  }

  return {
    earnedList() {
      showFilter('earned');
      // Rendered here because the filter button has to be in the page before it can be scrolled
      // to.
      shell.render();
      shell.regions.scroll.querySelector('[data-act="filter"]')?.scrollIntoView({ block: 'center' });
    },
    goalGo(id) {
      // A goal that is missing or names no known place falls through the cases below, and nothing
      // opens.
      const goal = own(shell.m.paragons, id)?.go ?? '';
      if (goal === 'hq') shell.building('hq');
      else if (goal === 'heroes') showFilter('owned');
      else if (goal === 'world') shell.goto('world');
      else if (Object.hasOwn(shell.headings(), goal)) shell.open(goal);
    },
    filter(id) {
      state.filter = id;
    },
    readyWorks() {
      state.catalog = 'ready';
      state.district = 'all';
      shell.open('buildings');
    },
    catalog(id) {
      state.catalog = id;
    },
    district(id) {
      state.district = id;
    },
    prerequisite(id) {
      shell.open('building', true);
      showBuilding(id);
    },
    adjacent: showBuilding,
    freePlot: () => screens.placement.suggestPlot(),
    citySky: switchSky,
    clearMap() {
      state.clearMap = !state.clearMap;
    },
    place: (id) => screens.placement.beginPlace(id),
    locate: (id) => shell.showSite(own(shell.m.layout, id), id, 1.35),
    cancelPlace: () => screens.placement.cancelPlace(),
    confirmPlace() {
      const { placement } = state;
      if (!placement?.valid) return;
      // The time of sending, from which the updater measures its wait. The placement itself stays
      // until a snapshot shows the building on this spot.
      placement.pending = performance.now();
      shell.send({ type: 'place', id: placement.id, x: placement.x, y: placement.y });
    },
    profileHero: () => shell.goto('heroes'),
    roster: () => shell.goto('heroes'),
    base: () => shell.goto('base'),
    world: () => shell.goto('world'),
    heroes: () => shell.goto('heroes'),
    alliance: () => shell.goto('alliance'),
    season: () => shell.goto('season'),
    center: recenter,
    overview() {
      state.watching = null;
      // Zoom 1 around the middle: on a map of 60 by 40 the centre is 30, 20.
      Object.assign(state.mapCam, { zoom: 1, cx: shell.v.w / 2, cy: shell.v.h / 2, freePan: false });
      shell.note(t('Touche une région pour la voir de près.', 'Tap a region to zoom in.'));
    },
    in: () => shell.zoomAt(1.4),
    // The exact inverse of the step above, so one press in and one out cancel unless `zoomAt`
    // meets a limit.
    out: () => shell.zoomAt(1 / 1.4),
    home() {
      state.watching = null;
      shell.centerMap(shell.m.home);
    },
    next: after(() => shell.m.targets),
    resource: after(() => shell.m.gatherTargets),
    awayToggle() {
      state.awayExpanded = !state.awayExpanded;
    },
  };
}

/** Dialogs by their own ids, and the ways out. */
export function dialogActions(shell: Shell, action: string): Actions {
  const { state } = shell;
  // What some dialogs need besides being opened. An unknown building or hero id leaves the former
  // selection in place.
  const subjects: Actions = {
    stronghold(id) {
      state.watching = null;
      if (id) shell.centerMap(Number(id));
    },
    intel() {
      state.watching = null;
    },
    building(id) {
      if (own(BUILDINGS, id)) state.building = id;
    },
    selectHero(id) {
      if (own(HEROES, id)) state.hero = id;
      state.welcomeId = null;
    },
  };
  // An action that has a heading is a dialog, and the table then holds that action alone. Dialogs
  // without an entry above simply open.
  if (Object.hasOwn(shell.headings(), action)) {
    return {
      [action](id, element) {
        shell.open(action);
        own(subjects, action)?.(id, element);
      },
    };
  }
  return {
    close: () => shell.close(),
    back: () => shell.back(),
    leavePhone() {
      shell.send({ type: 'leavePhone' });
      return false;
    },
  };
}

type Plain = 'separate' | 'train' | 'expand' | 'daily' | 'recruit' | 'recruitTen';
/**
 * Keeps the order types whose fields are just `type` and a string `id`. An order that gains
 * another field drops out of this union, and its name in `withId` below then fails to compile.
 */
type ById = {
  [K in keyof Orders]: Orders[K] extends { type: K; id: string }
    ? Exclude<keyof Orders[K], 'type' | 'id'> extends never
      ? K
      : never
    : never;
}[keyof Orders];

/** Orders that leave as they are, while the link is up. */
export function orderActions(shell: Shell): Actions {
  const { state } = shell;
  /** Buttons whose action is the order's type, and whose id is its only field. */
  const withId = (...types: ById[]): Actions =>
    Object.fromEntries(types.map((type) => [type, (id) => shell.send({ type, id } as Order<ById>)]));
  const plain = (...types: Plain[]): Actions =>
    Object.fromEntries(types.map((type) => [type, () => shell.send({ type })]));
  const fromBattle = (type: 'burst' | 'retreat'): Handler => {
    return () => {
      if (state.battle) shell.send({ type, army: state.battle.army });
      // Closes the dialog even when the battle has ended in the meantime and no order goes out.
      shell.close();
    };
  };
  /** Keys that press an arrow button move the aim; fingers steer with it themselves. */
  const aimBy =
    (step: number): Handler =>
    () => {
      // Sets the next position for the state and sends nothing here. From 0.5, a press to the left
      // hands 0.35 to `onRoad`.
      if (state.battle) state.nextX = onRoad(state.battle.x + step);
    };

  return {
    ...withId(
      'focusShards',
      'squad',
      'build',
      'claim',
      'join',
      'aid',
      'gear',
      'armor',
      'scanner',
      'skill',
      'star',
      'formation',
      'research',
      'specialize',
      'event',
    ),
    ...plain('separate', 'train', 'expand', 'daily', 'recruit', 'recruitTen'),
    hero(id) {
      // A level of 0 or no entry means the hero is not owned yet, so the welcome is prepared
      // before the order leaves.
      if (!shell.m.heroes[id]) {
        state.welcomeId = id;
        shell.scrollTop();
      }
      shell.send({ type: 'hero', id });
    },
    burst: fromBattle('burst'),
    retreat: fromBattle('retreat'),
    fortify: () => shell.send({ type: 'fortify', tile: state.tile }),
    leave() {
      shell.send({ type: 'leave' });
      shell.close();
    },
    create() {
      const name = state.draft.trim();
      // A name of nothing but spaces is trimmed to an empty one and not sent.
      if (name) shell.send({ type: 'create', name });
    },
    left: aimBy(-0.15),
    right: aimBy(0.15),
  };
}

/*
 * Makes the record that holds the phone's state, with its starting values, and the step that takes
 * the player back by one layer. The record carries its own functions for drawing and going back,
 * which work on that same object.
 */
import { cancelPlace } from '../city/placement.ts';
import { back, returnToSource, showTab } from '../kit/navigation.ts';
import type { Page, Phone } from '../kit/phone.ts';
import { closeFilm } from '../siege-film/film.ts';
import { freshChoices } from './features.ts';
import { render } from './render.ts';

/** Removes the topmost layer, and draws. */
function dismiss(phone: Phone): void {
  // The order is that of the layers, with the film on top. One call deals with one layer: while a
  // dialog lies over a placement, the placement is left alone.
  if (phone.film) closeFilm(phone);
  else if (phone.dialog) back(phone);
  else if (phone.placement) cancelPlace(phone);
  else if (phone.journalReturn && !phone.battle) returnToSource(phone);
  phone.render();
}

/** The phone's record before its first snapshot. */
export function makePhone(page: Page): Phone {
  const phone: Phone = {
    ...page,
    // The first snapshot comes before anything is asked.
    v: undefined!,
    // Read through the snapshot each time, so a new snapshot needs no second assignment. Before
    // the first one, reading this throws.
    get m() {
      return this.v.me;
    },
    // These use the constant and not their receiver, so they can be handed on alone, as render
    // does with dismiss for the back gesture.
    render: () => render(phone),
    dismiss: () => dismiss(phone),
    toCity() {
      showTab(phone, 'base');
      phone.render();
    },

    tab: 'base',
    dialog: '',
    trail: [],
    returnScroll: null,
    returnFocus: null,
    journalReturn: null,
    building: 'hq',
    hero: 'nova',
    tile: -1,
    watching: null,
    setOut: 'base',
    battle: null,

    chosen: freshChoices(),
    armed: '',
    asked: {},

    headings: {},
    counts: {} as Phone['counts'],
    lastRender: 0,
    shown: {
      markup: { top: '', scroll: '', nav: '', modal: '', theater: '' },
      alert: '',
      dialog: '',
      opener: null,
      held: [],
      resting: null,
      veil: null,
      cover: null,
    },

    message: '',
    until: 0,
    lastNotice: '',
    readTo: -1,
    awayRead: -1,

    mapCam: { zoom: 3, cx: 0, cy: 0, freePan: false },
    cityCam: { zoom: 1, panX: 0, panY: 0 },
    selectedSeason: null,
    clearMap: false,
    centerSite: null,
    cityFocus: null,
    seasonalLight: true,
    placement: null,
    priorCity: null,
    hudHeight: 0,

    drag: null,
    points: new Map(),
    gesture: null,
    nextX: null,
    heldAim: 0.5,
    pressed: { x: 0, y: 0, at: -Infinity },
    lastMove: 0,
    manual: false,
    column: { known: null, since: 0, before: 0, x: 0.5 },

    laneSound: false,
    mix: null,
    lastCue: null,
    resultKey: '',
    lastRecruit: 0,
    film: null,
    audioOn: false,
    replayCache: null,
    sampleAt: 0,
    seen: new Set(),
  };
  return phone;
}

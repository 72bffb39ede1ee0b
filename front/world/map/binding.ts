/** The map of the world: its life in the page. */
import { isCalm } from '../../../shared/drawing/calm.ts';
import { mountBoard } from '../../outbreak/panel.ts';
import type { PlayerSnapshot } from '../../snapshot.ts';
import type { Send } from '../../shell/sync.ts';
import { icon } from '../markup.ts';
import type { MapLayer } from '../choices.ts';
import { map } from './state.ts';
import { ramparts } from '../events/gates.ts';
import { sector } from '../../ground/geometry.ts';
import { landscape } from '../landscape/renderer.ts';
import { weigh } from '../dispatch/odds.ts';
import { bindControls } from './taps.ts';
import { close, focus, open, openVisit, reframe, select, setLayer, show } from './open.ts';
import { body, type Life, type Listen, placeCities } from './life.ts';
import { bindPointer, bringOut, glide, isMoving } from './pointer.ts';
import { search } from './search.ts';
import { draw, keepScroll } from './view.ts';

/** Between frames while only vehicles and water move, and under calm motion, ms. */
const FRAME = 33;
/**
 * It is also the longest step that glide gets, so after a long gap the view does not leap.
 */
const CALM_FRAME = 100;

/** By how much of what is seen these keys turn a panel's pages. */
const LEAPS: Record<string, number> = { PageUp: -0.9, PageDown: 0.9 };

let stop = (): void => {};
/** The canvases stay when the markup around them is replaced, so the map never blinks. */
let canvases: HTMLCanvasElement[] = [];

/** Called after each render of the map; what the last call installed ends with it. */
export function bind(root: HTMLElement, s: PlayerSnapshot, send: Send): void {
  // The last binding ends first; otherwise its listeners on root and window would answer a second
  // time. The empty function that follows matters for the early return below, which leaves no
  // binding at all.
  stop();
  stop = () => {};
  const stage = root.querySelector<HTMLElement>('.wm-stage');
  const c = map.choices;
  if (!stage || !c) return;
  const end = new AbortController();
  const { signal } = end;
  stop = () => end.abort();
  const life = begin(stage, s, send, signal);
  const { listen } = life;

  const council = stage.querySelector('.wm-council')!;
  // What the markup puts behind the stage moves into the council, inside the stage. Each append
  // takes the next sibling away, which is what ends the loop.
  while (stage.nextSibling) council.append(stage.nextSibling);
  const fronts = body(life, 'fronts');
  if (fronts && s.war?.outbreak?.revision) {
    // An existing forecast stays, so the board opens with the choices made before this snapshot.
    c.forecast ??= {};
    life.paintBoard = mountBoard(fronts, s.war, c.forecast, icon, listen, send, life.now);
  }
  listen<KeyboardEvent>(window, 'keydown', ({ key }) => {
    // Keys belong to an open dialog before they belong to a panel.
    if (!c.panel || document.querySelector('dialog[open]')) return;
    if (key === 'Escape') close(life);
    else if (Object.hasOwn(LEAPS, key)) leaf(stage, LEAPS[key]!);
  });
  show(life, c.panel);
  if (c.panel === 'visit') openVisit(life);
  listen(stage, 'input', ({ target }) => {
    const field = target as HTMLInputElement;
    if (field.id !== 'wm-count') return;
    // The number is kept by the selected sector in map.choices, outside of the markup, which the
    // next render replaces.
    c.counts.set(c.id, Number(field.value));
    weigh(field.form);
  });
  bindControls(life, root);
  bindPointer(life);
  bindForms(life);
  // A query outlives the markup, and its results are put into the new one here.
  if (c.query) search(life);
  focus(life);
  keepScroll(life);
  reframe(life);
  draw(life);
  keepDrawing(life);
  const { wanted } = map;
  // The wish is cleared before it is carried out, so that a later binding does not open it again.
  map.wanted = undefined;
  if (wanted) open(life, wanted);
}

/** An open panel's way out has the focus, which stands outside of what there is to read. */
function leaf(stage: HTMLElement, share: number): void {
  const pages = stage.querySelector('.wm-panel:not([hidden]) .wm-body');
  // With the focus inside the text, the browser turns the page itself, and doing it here too would
  // scroll twice. At a height of 600 px a leap is 540 px, so 60 px of what was read stay in view.
  if (pages && !pages.contains(document.activeElement)) pages.scrollBy({ top: share * pages.clientHeight });
}

/**
 * Builds what the handlers and the drawing loop of one binding share. It needs map.choices, which
 * bind has checked, and adds its listeners with the signal, so one abort removes them.
 */
function begin(stage: HTMLElement, s: PlayerSnapshot, send: Send, signal: AbortSignal): Life {
  const c = map.choices!;
  const world = s.world;
  const bound = Date.now();
  // Just the difference of two local times is added to the server's time, so a device whose clock
  // is wrong by an hour still counts correctly. If s.now is 1000000, the result 250 ms later is
  // 1000250.
  const now = (): number => s.now + Date.now() - bound;
  const fresh = [...stage.querySelectorAll<HTMLCanvasElement>('.wm-canvas, .wm-mini')];
  // From the second binding on, the first canvases take the places of the new ones. They are
  // matched by their order in the document, so the large canvas must stand before the small one in
  // the markup.
  if (canvases.length) fresh.forEach((canvas, i) => canvas.replaceWith(canvases[i]!));
  else canvases = fresh;
  const [canvas, mini] = canvases as [HTMLCanvasElement, HTMLCanvasElement];
  const listen: Listen = (target, type, listener, options) =>
    target.addEventListener(type, listener as EventListener, { ...options, signal });

  const sites = s.social.territories ?? [];
  const cities = placeCities(s);
  const byId = new Map(cities.map((place) => [place.id, place]));
  const groups = new Map(s.social.alliances.map((alliance) => [alliance.id, alliance]));
  const { war } = s;
  const occupations = new Map(
    (war?.occupation ?? []).filter((one) => one.world === s.player.world).map((one) => [one.territory, one]),
  );
  // 0 stands for a missing motion or landmark and is filtered out; sector numbers begin at 1.
  const marked = new Set<number>(
    [
      ...world.pins.map((pin) => pin.sector),
      s.social.government?.motion?.sector ?? 0,
      war?.landmark?.territory ?? 0,
    ].filter(Boolean),
  );
  // Without an outbreak the map is empty, and threat answers 0 for each land.
  const levels = new Map(war?.outbreak?.sites.map(({ id, level }) => [id, level]));
  const picture = landscape({
    canvas,
    mini,
    c,
    sites,
    cities,
    byId,
    groups,
    mine: s.social.alliance,
    occupations,
    marked,
    s,
    threat: ({ id }) => levels.get(id) ?? 0,
    now,
  });
  // From these times comes the expiry below: the earliest one after s.now, or Infinity when none
  // is left. An encounter without moveAt counts as 0 and so falls out.
  const ends = [
    ...world.trails.map(({ until }) => until),
    ...world.encounters.map(({ moveAt }) => moveAt ?? 0),
    ...world.rallies.map(({ due }) => due),
    // The player waits for how it went.
    ...world.armies.filter(({ player }) => player === s.player.id).map(({ due }) => due),
  ];
  return {
    s,
    c,
    send,
    stage,
    canvas,
    picture,
    now,
    listen,
    signal,
    sites,
    cities,
    byId,
    groups,
    gates: ramparts(s),
    second: -1,
    plates: [],
    sheet: { right: 0, bottom: 0 },
    expiry: Math.min(...ends.filter((at) => at > s.now), Infinity),
  };
}

function bindForms(life: Life): void {
  const { c, stage, listen } = life;
  // The element must be in the markup, as a missing one would throw here. Preventing the default
  // keeps a submitted form from loading a page.
  const on = (selector: string, type: string, run: (element: HTMLElement) => void): void => {
    const element = stage.querySelector<HTMLElement>(selector)!;
    listen(element, type, (event) => {
      event.preventDefault();
      run(element);
    });
  };
  on('.wm-jump', 'submit', (form) => select(life, Number(form.querySelector('input')!.value)));
  on('.wm-layer', 'change', (choice) => setLayer(life, (choice as HTMLSelectElement).value as MapLayer));
  on('.wm-search', 'submit', (form) => {
    // The query is stored before the search and is used again by bind after the next render.
    c.query = form.querySelector('input')!.value;
    const id = search(life);
    if (id) select(life, id);
  });
  const mini = stage.querySelector<HTMLElement>('.wm-mini')!;
  listen<MouseEvent>(mini, 'click', ({ offsetX, offsetY }) => {
    // The small map shows the whole world of 500 by 500 units. At a width of 125 px, a click at 50
    // px means x = 200.
    const id = sector((offsetX * 500) / mini.clientWidth, (offsetY * 500) / mini.clientHeight);
    select(life, id, true, false);
  });
  listen(window, 'resize', () => {
    reframe(life);
    bringOut(life);
  });
  listen<CustomEvent<{ sector: number; id: string }>>(stage, 'wm-hunt-return', ({ detail }) => {
    // The frontier defence has a panel of its own; after any other hunt the land where it took
    // place opens.
    const defended = detail.id === life.s.world.frontier?.id;
    open(life, defended ? 'defense' : `land-${detail.sector}`);
    // The victory has opened it.
    if (defended) body(life, 'defense')?.querySelector('.wm-depot')?.scrollIntoView({ block: 'nearest' });
  });
}

/** Draws as often as something moves; a hidden page asks for no frames, and a game of skill gets them all. */
function keepDrawing(life: Life): void {
  const { canvas, signal } = life;
  let last = performance.now();
  let coming = true;
  const pause = isCalm() ? CALM_FRAME : FRAME;
  const frame = (time: number): void => {
    if (signal.aborted) return;
    // bind aborts the old binding before it sets a new stop, so a loop that passed the check above
    // is the current one, and stop ends its own binding.
    if (!canvas.isConnected || !life.stage.isConnected) return stop();
    // The next frame is asked for before the returns below, so a skipped frame does not end the
    // loop.
    requestAnimationFrame(frame);
    const elapsed = time - last;
    // Frames come a little early at times.
    if (!isMoving() && !coming && elapsed < pause - 4) return;
    // While a dialog is open, `last` stands still. The first frame after it therefore has a large
    // elapsed time, which is cut to 100 ms for glide.
    if (document.querySelector('dialog[open]')) return;
    last = time;
    glide(life, Math.min(elapsed, CALM_FRAME));
    // While draw returns true, the next frame is not held back by the pause. At 60 frames a
    // second, a false result means that about every second frame is drawn.
    coming = draw(life);
  };
  requestAnimationFrame(frame);
}

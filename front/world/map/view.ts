/** Moves the camera, opens panels, and keeps both alive from frame to frame. */
import { clamp } from '../../../shared/arithmetic.ts';
import { underway } from '../campaign/pursuit.ts';
import { CLOSE, type MapLayer } from './rules.ts';
import { ASSAULT_TIME, ownArmy, pilot, routePrompt } from '../dispatch/panel.ts';
import { routeTime } from '../dispatch/targets.ts';
import { GATE_TIME, gateKey, playable, quarry } from '../events/gates.ts';
import { quarryCard, siegeBanner } from '../events/panel.ts';
import { center, type Point, SECTORS } from '../../ground/geometry.ts';
import { remaining } from '../../ground/position.ts';
import { visit } from '../visit/panel.ts';
import { body, eventNamed, followed, type Life, scaleOf } from './life.ts';
import { selection, sheet } from './sheet.ts';

/** Below this width panels are sheets from below, which leave the map's upper part free. */
const NARROW = 620;
const TALL = 556;
const FREE_SHARE = 0.22;
const [FARTHEST, NEAREST] = [1, 18];
const EVENT_ZOOM = 11;

const moveTo = (life: Life, { x, y }: Point): void => void Object.assign(life.c, { x, y });

// Panels -------------------------------------------------------------------------------------------------------------

/** Where the open panel was scrolled to; a snapshot that changes what stands before it must not move it. */
let scrolled = { panel: '', top: 0 };

const placeOfPanel = ({ c }: Life): string => `${c.panel} ${c.panel === 'focus' ? c.id : ''}`;

export function keepScroll(life: Life): void {
  const open = body(life, life.c.panel);
  if (open && scrolled.panel === placeOfPanel(life)) open.scrollTop = scrolled.top;
  life.listen(
    life.stage,
    'scroll',
    ({ target }) => {
      const { scrollTop, className } = target as HTMLElement;
      if (className === 'wm-body') scrolled = { panel: placeOfPanel(life), top: scrollTop };
    },
    { capture: true },
  );
}

/** Opens a panel, or closes all; `move` takes the focus along. */
export function show(life: Life, key: string, move = false): void {
  const { c, s, stage } = life;
  const open = key ? stage.querySelector<HTMLElement>(`#wm-${key}-panel`) : null;
  c.panel = open ? key : '';
  if (key === 'fronts') life.paintBoard?.();
  stage.dataset.panel = c.panel;
  stage.classList.toggle('wm-routing-active', !!c.redirect);
  stage.classList.toggle('wm-on-trail', key === 'quarry' || key === 'defense');
  const prompt = stage.querySelector<HTMLElement>('.wm-destination')!;
  prompt.hidden = !c.redirect || !!open;
  if (!prompt.hidden) prompt.innerHTML = routePrompt(c, s);
  stage.querySelector('.wm-defense')?.setAttribute('aria-expanded', String(key === 'defense'));
  for (const panel of stage.querySelectorAll<HTMLElement>('.wm-panel')) panel.hidden = panel !== open;
  for (const control of stage.querySelectorAll<HTMLElement>('[data-wm-panel]')) {
    const { wmPanel } = control.dataset;
    control.setAttribute('aria-controls', `wm-${wmPanel}-panel`);
    control.setAttribute('aria-expanded', String(wmPanel === key));
  }
  if (!move || !open) return;
  open.querySelector('.wm-body')!.scrollTop = 0;
  open.querySelector<HTMLElement>('.vd-back-bar [data-wm-close]')!.focus({ preventScroll: true });
}

/** Gives the focus back to what opened the panel, and shows the creature that it was about. */
export function close(life: Life): void {
  const { c, s, stage } = life;
  const opener =
    c.panel === 'defense'
      ? stage.querySelector<HTMLElement>('.wm-defense')
      : stage.querySelector<HTMLElement>('[data-wm-panel][aria-expanded=true]');
  const event = c.panel === 'defense' ? s.world!.frontier : c.panel === 'quarry' ? eventNamed(life, c.hunt) : undefined;
  show(life, '');
  if (event) moveTo(life, event);
  opener?.focus({ preventScroll: true });
}

/** Fills what belongs to the selected land. */
export function focus(life: Life): void {
  const { c, s, stage, sites, cities, groups, gates } = life;
  const t = sites[c.id - 1];
  if (!t) return;
  stage.querySelector<HTMLInputElement>('.wm-sector')!.value = String(t.id);
  stage.querySelector('.wm-selected')!.innerHTML = selection(t);
  const here = cities.filter(({ sector }) => sector === t.id);
  stage.querySelector('.wm-focus')!.innerHTML = sheet(t, { c, s, groups, gates, cities: here, now: life.now() });
  life.second = -1;
}

// Places -------------------------------------------------------------------------------------------------------------

export function select(life: Life, id: number, centre = true, inspect = true): void {
  const { c } = life;
  c.locked = false;
  c.id = clamp(Math.round(id) || 1, 1, SECTORS);
  focus(life);
  show(life, inspect ? 'focus' : '', inspect);
  if (!centre) return;
  moveTo(life, center(c.id));
  if (inspect) uncover(life);
}

/** Moves the map so that its middle stands in the part that the land's sheet leaves free. */
function uncover(life: Life): void {
  const { c, canvas, stage } = life;
  const scale = scaleOf(life);
  if (!scale) return;
  if (innerWidth > NARROW) c.x += stage.querySelector<HTMLElement>('#wm-focus-panel')!.offsetWidth / 2 / scale;
  else if (innerHeight >= TALL) c.y += (FREE_SHARE * canvas.clientHeight) / scale;
}

/** Also tells the atlas, whose choice and note go along. */
export function setLayer(life: Life, layer: MapLayer): void {
  life.c.layer = layer;
  life.stage.querySelector<HTMLSelectElement>('.wm-layer')!.value = layer;
  life.second = -1;
}

export function openTerritory(life: Life, id: number): void {
  setLayer(life, 'political');
  select(life, id);
}

export function openDepot(life: Life, sector: number): void {
  openTerritory(life, sector);
  const card = life.stage.querySelector('.wm-focus .wm-depot');
  card?.querySelector('button')?.focus({ preventScroll: true });
  card?.scrollIntoView({ block: 'nearest' });
}

export function openEvent(life: Life, id: string | undefined): void {
  const { c, s } = life;
  const event = eventNamed(life, id);
  if (!event) return;
  moveTo(life, event);
  c.zoom = Math.max(c.zoom, EVENT_ZOOM);
  const defense = event === s.world!.frontier;
  if (!defense && !quarry(event)) return select(life, event.sector, false);
  c.locked = false;
  c.id = event.sector;
  if (!defense) {
    c.hunt = event.id;
    body(life, 'quarry')!.innerHTML = quarryCard(event);
  }
  focus(life);
  show(life, defense ? 'defense' : 'quarry', true);
  frameQuarry(life, event);
}

/** Shows a city, and asks for its looks when the player may see them. */
export function openCity(life: Life, id: number): void {
  const { c, s, byId } = life;
  const place = byId.get(id);
  if (!place) return;
  c.locked = false;
  moveTo(life, place);
  Object.assign(c, { id: place.sector, target: id, zoom: Math.max(c.zoom, CLOSE), visitCam: null });
  focus(life);
  show(life, 'visit', true);
  openVisit(life);
  const ally = !!place.alliance && place.alliance === s.social!.alliance?.id;
  if (id !== s.player!.id && ally && place.hq > 0 && s.world!.visit?.id !== id)
    void life.send({ action: 'world.visit', player: id });
}

export function openVisit(life: Life): void {
  const { c, s, byId, groups, signal, stage } = life;
  const place = stage.querySelector<HTMLElement>('.wm-visit')!;
  life.paintVisit = visit({ body: place, c, s, byId, groups, mine: s.social!.alliance, signal });
}

/** Puts a creature into the middle of what the open panel leaves free. */
export function frameQuarry(life: Life, event: Point): void {
  const { c, canvas, stage } = life;
  const panel = stage.querySelector('.wm-panel:not([hidden])')?.getBoundingClientRect();
  const area = canvas.getBoundingClientRect();
  const scale = scaleOf(life);
  if (!panel || !scale) return;
  const below = innerWidth <= NARROW;
  const x = below ? area.width / 2 + 20 : Math.max(110, (panel.left - area.left + 74) / 2);
  const y = below ? (panel.top - area.top + 65) / 2 : area.height / 2;
  c.x = event.x + (area.width / 2 - x) / scale;
  c.y = event.y + (area.height / 2 - y) / scale;
}

/** The creature of the open panel stays in sight when the window changes. */
export function reframe(life: Life): void {
  const { c, s } = life;
  const event = c.panel === 'defense' ? s.world!.frontier : c.panel === 'quarry' ? eventNamed(life, c.hunt) : undefined;
  if (event) frameQuarry(life, event);
}

export const zoom = ({ c }: Life, factor: number): void => void (c.zoom = clamp(c.zoom * factor, FARTHEST, NEAREST));

export function pan(life: Life, dx: number, dy: number): void {
  const { c } = life;
  const scale = scaleOf(life);
  if (!scale) return;
  c.x = clamp(c.x - dx / scale, 0, 500);
  c.y = clamp(c.y - dy / scale, 0, 500);
}

// Frames -------------------------------------------------------------------------------------------------------------

/** One frame of the map; true while finer parts of the picture are still to come. */
export function draw(life: Life): boolean {
  const { c, canvas, picture } = life;
  const clock = life.now();
  const second = Math.floor(clock / 1000);
  if (second !== life.second) {
    life.second = second;
    tick(life, clock);
  }
  const army = followed(life);
  if (c.locked && !c.redirect && army && (underway(army) || army.phase === 'return')) {
    const place = picture.locate(army);
    if (place) moveTo(life, place);
  }
  if (c.panel === 'visit') life.paintVisit?.();
  return picture.draw({
    width: canvas.clientWidth,
    height: canvas.clientHeight,
    z: scaleOf(life),
    ratio: Math.min(2, devicePixelRatio || 1),
  });
}

const setText = (element: Element, text: string): void => {
  if (element.textContent !== text) element.textContent = text;
};

/** Once a second: countdowns, and what they end. */
function tick(life: Life, clock: number): void {
  const { c, s, stage, gates } = life;
  if (clock >= life.expiry) {
    life.expiry = Infinity;
    void life.send();
  }
  const each = (selector: string, change: (element: HTMLElement) => void): void =>
    stage.querySelectorAll<HTMLElement>(selector).forEach(change);

  const gate = gates.find((one) => playable(one, clock));
  const alarm = stage.querySelector<HTMLElement>('.rp-alert')?.dataset.wmGate ?? '';
  if (alarm !== (gate ? gateKey(gate) : '')) stage.querySelector('.rp-banner')!.innerHTML = siegeBanner(s, clock);
  each('[data-gate-until]', (button) => {
    const left = Number(button.dataset.gateUntil) - clock;
    if (left >= GATE_TIME) return;
    (button as HTMLButtonElement).disabled = true;
    setText(button, left > 0 ? 'Moins de 15 s · départ fermé' : 'Siège terminé');
  });
  const t = life.sites[c.id - 1];
  if (c.panel === 'focus' && t)
    each('[data-route-time]', (element) => {
      const army = ownArmy(s, Number(element.dataset.routeTime));
      if (army) setText(element, routeTime(s, army, t, clock));
    });
  each('[data-wm-until]', (element) => setText(element, remaining(Number(element.dataset.wmUntil), clock)));
  const army = followed(life);
  const bar = stage.querySelector<HTMLProgressElement>('.wm-pursuit > progress');
  if (army && bar) bar.value = clamp((clock - army.depart) / Math.max(1, army.due - army.depart), 0, 1);
  each('[data-wm-piloting]', (slot) => {
    const assaulting = ownArmy(s, Number(slot.dataset.wmPiloting));
    if (slot.querySelector('button') && (assaulting?.assault?.until ?? 0) - clock < ASSAULT_TIME)
      slot.innerHTML = assaulting ? pilot(assaulting, clock) : '';
  });
  const note = stage.querySelector('.wm-layer-note');
  if (note) setText(note, LAYER_NOTES[c.layer]);
}

const LAYER_NOTES = {
  infection: 'Le violet signale les foyers actifs. Touche un secteur pour consulter sa prévision.',
  terrain: 'Le relief et les bâtiments indiquent les ressources.',
  political:
    'Le vert turquoise délimite tes terres. Les deux couleurs restent visibles quand deux alliances partagent une frontière. Les numéros dorés suivent ton objectif.',
};

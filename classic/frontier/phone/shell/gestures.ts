import { buildingAt, cityHarvestAt, cityPoint, cityShortcutAt } from '../../art/town/grid.ts';
import { operationAt, operationKey, tileAt } from '../../art/world-map/camera.ts';
import { sectorAtName } from '../../ground/geography.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { isMonument } from '../../progression/plaza/rules.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';

/** CSS pixels that a finger may wander and still tap. */
const TAP = 6;
/** Cells around a building in placement by which it can be picked up. */
const GRAB = 2;
/** The column stays this far from the road's edges. */
const EDGE = 0.08;

/** An aim within the road. */
export const onRoad = (x: number): number => Math.min(1 - EDGE, Math.max(EDGE, x));

/** Midpoint and distance of the first two fingers, or the only one. */
function reading(points: { x: number; y: number }[]): { x: number; y: number; d: number } {
  const [a, b = a] = points;
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, d: Math.hypot(a.x - b.x, a.y - b.y) };
}

/** Fingers, wheel, keys and text fields. */
export function gestures(shell: Shell): void {
  const { state, screens, listen } = shell;
  const sceneOf = (target: EventTarget | null) =>
    (target as Element).closest<HTMLCanvasElement>('canvas[data-art="world"], canvas[data-art="base"]');

  // Map and city.

  function press(event: PointerEvent, canvas: HTMLCanvasElement): void {
    canvas.setPointerCapture(event.pointerId);
    state.points.set(event.pointerId, { x: event.clientX, y: event.clientY });
    const alone = state.points.size === 1;
    const { placement } = state;
    let moving = false;
    let offset = { x: 0, y: 0 };
    if (placement && alone) {
      const cell = cityPoint(canvas, event.clientX, event.clientY);
      offset = { x: placement.x - cell.x, y: placement.y - cell.y };
      moving =
        buildingAt(canvas, event.clientX, event.clientY) === placement.id ||
        Math.max(Math.abs(offset.x), Math.abs(offset.y)) <= GRAB;
    }
    state.gesture = { ...reading([...state.points.values()]), moved: !alone, el: canvas, moving, offset };
  }

  function drag(event: PointerEvent): void {
    const { gesture, points, placement } = state;
    points.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (!gesture) return;
    const next = reading([...points.values()]);
    const dx = next.x - gesture.x;
    const dy = next.y - gesture.y;
    if (!gesture.moved && Math.hypot(dx, dy) < TAP) return;
    if (gesture.moving && placement && !placement.pending) {
      gesture.moved = true;
      const cell = cityPoint(gesture.el, event.clientX, event.clientY);
      screens.placement.position(cell.x + gesture.offset.x, cell.y + gesture.offset.y);
      shell.render();
      return;
    }
    if (state.tab === 'base' && !placement) shell.root.classList.add('vr-panning');
    if (gesture.d && next.d) {
      // The map holds the point under the fingers as they are now, the city the one under them before.
      const anchor = state.tab === 'world' ? next : gesture;
      const box = gesture.el.getBoundingClientRect();
      shell.zoomAt(next.d / gesture.d, anchor.x - box.left - box.width / 2, anchor.y - box.top - box.height / 2);
    }
    shell.panBy(dx, dy);
    Object.assign(gesture, next, { moved: true });
  }

  function release(event: PointerEvent): void {
    const { gesture, points } = state;
    if (!points.delete(event.pointerId)) return;
    if (points.size) {
      if (gesture) Object.assign(gesture, reading([...points.values()]), { moved: true });
      return;
    }
    shell.root.classList.remove('vr-panning');
    state.gesture = null;
    if (event.type !== 'pointerup' || !gesture || gesture.moved) return;
    if (state.tab === 'world') tapMap(gesture.el, event);
    else if (state.placement) tapPlot(gesture.el, event);
    else tapCity(gesture.el, event);
  }

  function tapMap(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    const key = operationAt(canvas, clientX, clientY);
    const truck = shell.v.marches.find((march) => operationKey(march) === key);
    if (truck && (truck.kind === 'freight' || truck.kind === 'intercept')) {
      shell.panels.freight.select(truck.key);
      shell.render();
      return;
    }
    const sector = tileAt(canvas, shell.v, clientX, clientY);
    if (shell.v.tiles[sector]) {
      state.watching = null;
      if (state.mapCam.zoom === 1) {
        state.mapCam.zoom = shell.closeZoom();
        state.mapCam.freePan = true;
        shell.centerMap(sector);
        state.message = '';
        state.until = 0;
      } else if (state.clearMap || sector === state.tile) {
        shell.open(screens.bases.baseAt(sector) ? 'stronghold' : 'intel');
      }
      state.tile = sector;
    }
    shell.render();
  }

  function tapPlot(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    if (!state.placement?.pending) {
      const cell = cityPoint(canvas, clientX, clientY);
      screens.placement.position(cell.x, cell.y);
    }
    shell.render();
  }

  function tapCity(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    const producer = cityHarvestAt(canvas, clientX, clientY);
    if (producer) return screens.buildings.collect(producer);
    const shortcut = cityShortcutAt(canvas, clientX, clientY);
    if (shortcut?.startsWith('hero:')) {
      state.welcomeId = null;
      shell.hero(shortcut.slice('hero:'.length));
    } else openPlace(buildingAt(canvas, clientX, clientY));
    shell.render();
  }

  /** Opens what stands in the city under this id. */
  function openPlace(id: string | null): void {
    const district = /^out(\d+)$/.exec(id ?? '');
    if (id === 'astrolabe') shell.open('obHome');
    else if (id && isMonument(id)) shell.panels.plaza.select(id);
    else if (district) shell.panels.outskirts.select(Number(district[1]));
    else {
      const building = own(BUILDINGS, id) ? id : null;
      state.cityFocus = building;
      if (building) shell.building(building);
    }
  }

  // Steering.

  const steerable = () => !!state.battle && !state.dialog && !state.film && !shell.unavailable();
  const across = (event: PointerEvent, element: Element) => {
    const { left, width } = element.getBoundingClientRect();
    return onRoad((event.clientX - left) / width);
  };

  function steer(event: PointerEvent): void {
    if (state.drag || !steerable()) return;
    const el = (event.target as Element).closest<HTMLElement>(
      'canvas[data-art="battle"], [data-steer], [data-act="left"], [data-act="right"]',
    );
    if (!el) return;
    el.setPointerCapture(event.pointerId);
    const dir = el.dataset.act === 'left' ? -1 : el.dataset.act === 'right' ? 1 : 0;
    const start = state.battle!.aim ?? state.battle!.x;
    const x = dir ? onRoad(start + 0.12 * dir) : across(event, el);
    state.drag = { pointer: event.pointerId, el, dir, x, at: event.timeStamp };
    state.nextX = x;
  }

  function follow(event: PointerEvent): void {
    const { drag } = state;
    if (!drag || drag.pointer !== event.pointerId || drag.dir) return;
    drag.x = across(event, drag.el);
    state.nextX = drag.x;
  }

  const end = (event: PointerEvent): void => {
    if (state.drag?.pointer === event.pointerId) state.drag = null;
    release(event);
  };

  listen('pointerdown', (event) => {
    if (!state.v) return;
    const canvas = state.dialog ? null : sceneOf(event.target);
    if (canvas) press(event, canvas);
    else steer(event);
  });
  listen('pointermove', (event) => {
    if (state.points.has(event.pointerId)) drag(event);
    else follow(event);
  });
  listen('pointerup', end);
  listen('pointercancel', end);
  listen('lostpointercapture', end);

  listen(
    'wheel',
    (event) => {
      const canvas = state.v && sceneOf(event.target);
      if (!canvas) return;
      event.preventDefault();
      const { left, top, width, height } = canvas.getBoundingClientRect();
      shell.zoomAt(event.deltaY > 0 ? 0.86 : 1.16, event.clientX - left - width / 2, event.clientY - top - height / 2);
    },
    { passive: false },
  );

  // Keys.

  function moveSelection(key: string): boolean {
    const { w, tiles } = shell.v;
    const column = state.tile % w;
    const steps: Record<string, number> = {
      ArrowLeft: column > 0 ? -1 : 0,
      ArrowRight: column < w - 1 ? 1 : 0,
      ArrowUp: -w,
      ArrowDown: w,
    };
    if (!Object.hasOwn(steps, key)) return false;
    if (steps[key] && tiles[state.tile + steps[key]]) {
      shell.centerMap(state.tile + steps[key]);
      shell.render();
    }
    return true;
  }

  function steerByKey(key: string, slider: boolean): boolean {
    const aim = state.nextX ?? state.battle!.aim ?? state.battle!.x;
    const aims: Record<string, number> = { ArrowLeft: aim - 0.15, ArrowRight: aim + 0.15 };
    if (slider) Object.assign(aims, { ArrowDown: aim - 0.05, ArrowUp: aim + 0.05, Home: EDGE, End: 1 - EDGE });
    if (!Object.hasOwn(aims, key)) return false;
    state.nextX = onRoad(aims[key]);
    return true;
  }

  listen('keydown', (event) => {
    const target = event.target as HTMLElement;
    if (event.key === 'Escape') return shell.dismissOverlay();
    if (event.key === 'Enter' && target.matches('[data-map-search]') && !event.isComposing) {
      event.preventDefault();
      const sector = sectorAtName(state.mapQuery, shell.v.w);
      if (sector >= 0) screens.bases.findSector(sector);
      return shell.render();
    }
    if (state.film || !state.v || state.dialog) return;
    const handled = target.matches('canvas[data-art="world"]')
      ? moveSelection(event.key)
      : !!state.battle && !shell.unavailable() && steerByKey(event.key, target.matches('[data-steer]'));
    if (handled) event.preventDefault();
  });

  // Text fields, each known by its attribute.

  function seek(value: string, paused: boolean): void {
    const { film } = state;
    if (!film?.replay) return;
    film.position = Number(value);
    film.last = performance.now();
    if (paused) film.paused = true;
  }

  const fields: Record<string, (value: string) => void> = {
    'data-army-name': (value) => {
      if (state.lineup) state.lineup.plan.name = value;
    },
    'data-map-search': (value) => {
      state.mapQuery = value;
    },
    'data-guide-search': (value) => shell.panels.guide.search(value),
    'data-room-draft': (value) => {
      shell.roomDraft = value;
    },
    'data-draft': (value) => {
      state.draft = value;
    },
    'data-count': (value) => {
      state.amount = Number(value);
    },
  };

  listen('input', (event) => {
    const field = event.target as HTMLInputElement;
    if (field.hasAttribute('data-sr-seek')) {
      seek(field.value, true);
      screens.film.renderFilm();
    } else if (field.hasAttribute('data-seek')) seek(field.value, false);
    else {
      const name = Object.keys(fields).find((attribute) => field.hasAttribute(attribute));
      if (!name) return;
      fields[name](field.value);
      shell.render();
    }
  });
}

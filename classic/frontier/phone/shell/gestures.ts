/*
 * Turns pointers, wheel, keys and text fields into camera moves, selections, placements and
 * steering. A pointer that lands on the map or the city with no dialog open is kept in
 * `phone.points`, and `phone.gesture` follows it from press through drag to release; one that
 * lands elsewhere may start `phone.drag`, which steers a battle. A gesture that never moved ends
 * as a tap, and the open tab and a placement decide what the tap means. Steering draws nothing and
 * only leaves its aim in `phone.nextX`.
 */
import { buildingAt, cityHarvestAt, cityPoint, cityShortcutAt } from '../../art/town/grid.ts';
import { operationAt, operationKey, tileAt } from '../../art/world-map/camera.ts';
import * as freight from '../../events/freight/panel.ts';
import { sectorAtName } from '../../ground/geography.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import * as outskirts from '../../progression/outskirts/panel.ts';
import * as plaza from '../../progression/plaza/panel.ts';
import { isMonument } from '../../progression/plaza/rules.ts';
import { collect } from '../city/harvest.ts';
import { position } from '../city/placement.ts';
import { baseAt } from '../kit/board.ts';
import { own } from '../kit/lookups.ts';
import { centerMap, closeZoom, findSector, openDialog, showBuilding, showHero } from '../kit/navigation.ts';
import { unavailable } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { EDGE, onRoad } from '../lane/road.ts';
import { panBy, zoomAt } from './cameras.ts';
import { screens } from './later.ts';

/** CSS pixels that a finger may wander and still tap. */
const TAP = 6;
/** Cells around a building in placement by which it can be picked up. */
const GRAB = 2;
/** Midpoint and distance of the first two fingers, or the only one. */
function reading(points: { x: number; y: number }[]): { x: number; y: number; d: number } {
  // Needs at least one point. A single finger is paired with itself, so its distance is 0, which
  // keeps `drag` from zooming; a third finger is ignored.
  const a = points[0]!;
  const b = points[1] ?? a;
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, d: Math.hypot(a.x - b.x, a.y - b.y) };
}

/** Fingers, wheel, keys and text fields. */
export function gestures(phone: Phone): void {
  const { listen } = phone;
  const sceneOf = (target: EventTarget | null) =>
    (target as Element).closest<HTMLCanvasElement>('canvas[data-art="world"], canvas[data-art="base"]');

  // Map and city.

  function press(event: PointerEvent, canvas: HTMLCanvasElement): void {
    canvas.setPointerCapture(event.pointerId);
    phone.points.set(event.pointerId, { x: event.clientX, y: event.clientY });
    const alone = phone.points.size === 1;
    const { placement } = phone;
    let moving = false;
    let offset = { x: 0, y: 0 };
    if (placement && alone) {
      const cell = cityPoint(canvas, event.clientX, event.clientY);
      // Keeps the building from jumping under the finger. Placed at x 10 and touched at 11, it has
      // an offset of -1, and a finger on cell 15 puts it at 14.
      offset = { x: placement.x - cell.x, y: placement.y - cell.y };
      moving =
        buildingAt(canvas, event.clientX, event.clientY) === placement.id ||
        Math.max(Math.abs(offset.x), Math.abs(offset.y)) <= GRAB;
    }
    // A second finger starts a new gesture that already counts as moved, so a pinch never taps,
    // and `moving` is off, so it lets go of a building.
    phone.gesture = { ...reading([...phone.points.values()]), moved: !alone, el: canvas, moving, offset };
  }

  function drag(event: PointerEvent): void {
    const { gesture, points, placement } = phone;
    points.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (!gesture) return;
    const next = reading([...points.values()]);
    const dx = next.x - gesture.x;
    const dy = next.y - gesture.y;
    // The gesture's start stays where it was, so small steps add up: 3 pixels and then 3 more in
    // the same direction make 6 and begin the drag.
    if (!gesture.moved && Math.hypot(dx, dy) < TAP) return;
    if (gesture.moving && placement && !placement.pending) {
      gesture.moved = true;
      const cell = cityPoint(gesture.el, event.clientX, event.clientY);
      position(phone, cell.x + gesture.offset.x, cell.y + gesture.offset.y);
      phone.render();
      return;
    }
    if (phone.tab === 'base' && !placement) phone.root.classList.add('vr-panning');
    // Both distances must be above zero, which rules out a single finger and a division by zero.
    if (gesture.d && next.d) {
      // The map holds the point under the fingers as they are now, the city the one under them before.
      const anchor = phone.tab === 'world' ? next : gesture;
      const box = gesture.el.getBoundingClientRect();
      zoomAt(phone, next.d / gesture.d, anchor.x - box.left - box.width / 2, anchor.y - box.top - box.height / 2);
    }
    // Panning follows the zoom, so the midpoint's way is measured at the new scale.
    panBy(phone, dx, dy);
    // The next event then measures only its own step.
    Object.assign(gesture, next, { moved: true });
  }

  function release(event: PointerEvent): void {
    const { gesture, points } = phone;
    // Losing the capture follows a `pointerup` and ends here too; by then the point is gone and
    // nothing happens twice.
    if (!points.delete(event.pointerId)) return;
    if (points.size) {
      // Measured afresh from the fingers that remain, or the map would leap from the old midpoint
      // to the finger left behind.
      if (gesture) Object.assign(gesture, reading([...points.values()]), { moved: true });
      return;
    }
    phone.root.classList.remove('vr-panning');
    phone.gesture = null;
    // A cancelled pointer or a lost capture cleans up but never taps.
    if (event.type !== 'pointerup' || !gesture || gesture.moved) return;
    if (phone.tab === 'world') tapMap(gesture.el, event);
    else if (phone.placement) tapPlot(gesture.el, event);
    else tapCity(gesture.el, event);
  }

  function tapMap(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    const key = operationAt(canvas, clientX, clientY);
    const truck = phone.v.marches.find((march) => operationKey(march) === key);
    if (truck && (truck.kind === 'freight' || truck.kind === 'intercept')) {
      freight.select(phone, truck.truck ?? '');
      phone.render();
      return;
    }
    const sector = tileAt(canvas, phone.v, clientX, clientY);
    if (phone.v.tiles[sector]) {
      phone.watching = null;
      // At zoom 1 a tap comes closer to the sector and selects it without opening anything.
      if (phone.mapCam.zoom === 1) {
        phone.mapCam.zoom = closeZoom(phone);
        phone.mapCam.freePan = true;
        centerMap(phone, sector);
        phone.message = '';
        phone.until = 0;
      } else if (phone.clearMap || sector === phone.tile) {
        openDialog(phone, baseAt(phone, sector) ? 'stronghold' : 'intel');
      }
      // Set after the comparison above, which needs the sector chosen before; set earlier, the
      // first tap would already open the dialog.
      phone.tile = sector;
    }
    phone.render();
  }

  function tapPlot(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    if (!phone.placement?.pending) {
      const cell = cityPoint(canvas, clientX, clientY);
      position(phone, cell.x, cell.y);
    }
    phone.render();
  }

  function tapCity(canvas: HTMLCanvasElement, { clientX, clientY }: PointerEvent): void {
    // What can be harvested goes before shortcuts, and both before the building at the same spot.
    const producer = cityHarvestAt(canvas, clientX, clientY);
    if (producer) return collect(phone, producer);
    const shortcut = cityShortcutAt(canvas, clientX, clientY);
    if (shortcut?.startsWith('hero:')) {
      phone.chosen.heroes.welcomeId = null;
      showHero(phone, shortcut.slice('hero:'.length));
    } else openPlace(buildingAt(canvas, clientX, clientY));
    phone.render();
  }

  /** Opens what stands in the city under this id. */
  function openPlace(id: string | null): void {
    const district = /^out(\d+)$/.exec(id ?? '');
    if (id === 'astrolabe') openDialog(phone, 'obHome');
    else if (id && isMonument(id)) plaza.select(phone, id);
    else if (district) outskirts.select(phone, Number(district[1]));
    else {
      // Anything that is not a known building clears the focus, open ground included.
      const building = own(BUILDINGS, id) ? id : null;
      phone.cityFocus = building;
      if (building) showBuilding(phone, building);
    }
  }

  // Steering.

  const steerable = () => !!phone.battle && !phone.dialog && !phone.film && !unavailable(phone);
  const across = (event: PointerEvent, element: Element) => {
    const { left, width } = element.getBoundingClientRect();
    return onRoad((event.clientX - left) / width);
  };

  function steer(event: PointerEvent): void {
    // One pointer steers at a time; a second is ignored until the first ends.
    if (phone.drag || !steerable()) return;
    const el = (event.target as Element).closest<HTMLElement>(
      'canvas[data-art="battle"], [data-steer], [data-act="left"], [data-act="right"]',
    );
    if (!el) return;
    el.setPointerCapture(event.pointerId);
    const dir = el.dataset.act === 'left' ? -1 : el.dataset.act === 'right' ? 1 : 0;
    const start = phone.battle!.aim ?? phone.battle!.x;
    // An arrow steps from the current aim, so left from 0.5 asks for 0.38; elsewhere the aim goes
    // straight to the finger.
    const x = dir ? onRoad(start + 0.12 * dir) : across(event, el);
    phone.drag = { pointer: event.pointerId, el, dir, x, at: event.timeStamp };
    phone.nextX = x;
  }

  function follow(event: PointerEvent): void {
    const { drag } = phone;
    // An arrow keeps its one step however the finger wanders.
    if (!drag || drag.pointer !== event.pointerId || drag.dir) return;
    drag.x = across(event, drag.el);
    phone.nextX = drag.x;
  }

  const end = (event: PointerEvent): void => {
    if (phone.drag?.pointer === event.pointerId) phone.drag = null;
    release(event);
  };

  listen('pointerdown', (event) => {
    if (!phone.v) return;
    const canvas = phone.dialog ? null : sceneOf(event.target);
    if (canvas) press(event, canvas);
    else steer(event);
  });
  listen('pointermove', (event) => {
    if (phone.points.has(event.pointerId)) drag(event);
    else follow(event);
  });
  listen('pointerup', end);
  listen('pointercancel', end);
  listen('lostpointercapture', end);

  listen(
    'wheel',
    (event) => {
      const canvas = phone.v && sceneOf(event.target);
      if (!canvas) return;
      event.preventDefault();
      const { left, top, width, height } = canvas.getBoundingClientRect();
      // The two factors nearly cancel out, 0.86 × 1.16 being about 0.998, so a notch out and a
      // notch in lead almost back.
      zoomAt(phone, event.deltaY > 0 ? 0.86 : 1.16, event.clientX - left - width / 2, event.clientY - top - height / 2);
    },
    { passive: false },
  );

  // Keys.

  function moveSelection(key: string): boolean {
    const { w, tiles } = phone.v;
    if (key === 'Enter') {
      openDialog(phone, baseAt(phone, phone.tile) ? 'stronghold' : 'intel');
      phone.render();
      return true;
    }
    // Without the column check a step left from sector 25 on a board 25 wide would land on 24, at
    // the far end of the row above. Steps off the top or bottom find no tile.
    const column = phone.tile % w;
    const steps: Record<string, number> = {
      ArrowLeft: column > 0 ? -1 : 0,
      ArrowRight: column < w - 1 ? 1 : 0,
      ArrowUp: -w,
      ArrowDown: w,
    };
    if (!Object.hasOwn(steps, key)) return false;
    if (steps[key] && tiles[phone.tile + steps[key]]) {
      centerMap(phone, phone.tile + steps[key]);
      phone.render();
    }
    // An arrow at the edge moves nothing but still counts as handled, so the page does not scroll
    // instead.
    return true;
  }

  function steerByKey(key: string, slider: boolean): boolean {
    // An aim not yet taken up goes first, so quick presses add up: from 0.5, two to the right ask
    // for 0.65 and then 0.8.
    const aim = phone.nextX ?? phone.battle!.aim ?? phone.battle!.x;
    const aims: Record<string, number> = { ArrowLeft: aim - 0.15, ArrowRight: aim + 0.15 };
    if (slider) Object.assign(aims, { ArrowDown: aim - 0.05, ArrowUp: aim + 0.05, Home: EDGE, End: 1 - EDGE });
    if (!Object.hasOwn(aims, key)) return false;
    phone.nextX = onRoad(aims[key]!);
    return true;
  }

  listen('keydown', (event) => {
    const target = event.target as HTMLElement;
    // Comes before the checks below, so Escape also works in a dialog, during a film and before
    // the first snapshot.
    if (event.key === 'Escape') return phone.dismiss();
    // While an input method is composing, Enter confirms its text and must not start a search.
    if (event.key === 'Enter' && target.matches('[data-map-search]') && !event.isComposing) {
      event.preventDefault();
      const sector = sectorAtName(phone.chosen.war.query, phone.v.w);
      if (sector >= 0) findSector(phone, sector);
      return phone.render();
    }
    if (phone.film || !phone.v || phone.dialog) return;
    const handled = target.matches('canvas[data-art="world"]')
      ? moveSelection(event.key)
      : !!phone.battle && !unavailable(phone) && steerByKey(event.key, target.matches('[data-steer]'));
    if (handled) event.preventDefault();
  });

  // Text fields.

  listen('input', (event) => {
    const field = event.target as HTMLInputElement;
    // A field is known by an attribute that a screen has registered; input in others is left
    // alone.
    const name = Object.keys(screens.fields).find((attribute) => field.hasAttribute(attribute));
    if (!name) return;
    screens.fields[name]!(phone, field.value);
    phone.render();
  });
}

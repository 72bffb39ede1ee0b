/** The hand on the map: drag, pinch, wheel and tap. */
import { isCalm } from '../../../shared/drawing/calm.ts';
import { center, type Point, sector } from '../../ground/geometry.ts';
import type { MapTarget } from '../landscape/scene.ts';
import { eventNamed, type Life, scaleOf } from './life.ts';
import { open, shown } from './open.ts';
import { pan, shift, zoom } from './view.ts';

/** A finger that moves less is a tap, px. */
const STILL = 3;
/** A thrown map glides on: speed that counts as a throw, px a ms, and what is left of it after one ms. */
const THROW = 0.25;
const FRICTION = 0.9955;
const REST = 0.02;
/** Movements that say how fast the hand was at last, ms. */
const MEMORY = 80;

interface Finger {
  x: number;
  y: number;
}

/** A snapshot may come while a finger is down: the gesture then goes on with the new markup. */
const hand = {
  fingers: new Map<number, Finger>(),
  moved: false,
  /** Of the map under the hand, px a ms. */
  speed: { x: 0, y: 0 },
  /** Last movement, ms. */
  at: 0,
  /** Nobody has thrown the map: it shows what a panel would hide. */
  pushed: false,
};

/** The map moves at this moment, so that each frame counts. */
export const isMoving = (): boolean => hand.fingers.size > 0 || !!(hand.speed.x || hand.speed.y);

const halt = (): void => void (hand.speed = { x: 0, y: 0 });

/** Lets a thrown map glide for the time since the last frame. */
export function glide(life: Life, elapsed: number): void {
  const { speed } = hand;
  if (hand.fingers.size || !(speed.x || speed.y)) return;
  (hand.pushed ? shift : pan)(life, speed.x * elapsed, speed.y * elapsed);
  const left = FRICTION ** elapsed;
  speed.x *= left;
  speed.y *= left;
  if (Math.hypot(speed.x, speed.y) < REST) halt();
}

export function bindPointer(life: Life): void {
  const { canvas, listen, c } = life;
  const { fingers } = hand;

  listen<PointerEvent>(canvas, 'pointerdown', (event) => {
    if (event.button) return;
    canvas.setPointerCapture(event.pointerId);
    hand.moved = fingers.size > 0;
    hand.pushed = false;
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    halt();
  });

  listen<PointerEvent>(window, 'pointermove', ({ pointerId, clientX, clientY, timeStamp }) => {
    const finger = fingers.get(pointerId);
    if (!finger) return;
    const [dx, dy] = [clientX - finger.x, clientY - finger.y];
    if (!hand.moved && Math.hypot(dx, dy) < STILL) return;
    c.locked = false;
    hand.moved = true;
    const spread = distance(fingers);
    Object.assign(finger, { x: clientX, y: clientY });
    if (spread) return zoom(life, distance(fingers)! / spread);
    pan(life, dx, dy);
    const elapsed = Math.max(1, timeStamp - hand.at);
    const weight = Math.min(1, elapsed / MEMORY + 0.25);
    hand.speed.x += (dx / elapsed - hand.speed.x) * weight;
    hand.speed.y += (dy / elapsed - hand.speed.y) * weight;
    hand.at = timeStamp;
  });

  listen<PointerEvent>(window, 'pointercancel', ({ pointerId }) => {
    fingers.delete(pointerId);
    halt();
  });

  listen<PointerEvent>(window, 'pointerup', ({ pointerId, clientX, clientY, timeStamp }) => {
    if (!fingers.delete(pointerId)) return;
    const { x, y } = hand.speed;
    if (fingers.size || timeStamp - hand.at > MEMORY || Math.hypot(x, y) < THROW || isCalm()) halt();
    if (hand.moved) return;
    const area = canvas.getBoundingClientRect();
    tap(life, clientX - area.left, clientY - area.top);
  });

  listen<WheelEvent>(
    canvas,
    'wheel',
    (event) => {
      event.preventDefault();
      zoom(life, Math.exp(-0.0015 * event.deltaY));
    },
    { passive: false },
  );
}

/** Between the first two fingers; nothing with one. */
function distance(fingers: Map<number, Finger>): number | undefined {
  const [a, b] = fingers.values();
  return a && b && Math.max(1, Math.hypot(a.x - b.x, a.y - b.y));
}

/** What stands there, or else the land below it; an army that waits for its destination is sent to the land of either. */
function tap(life: Life, u: number, v: number): void {
  const { c, canvas, picture } = life;
  const scale = scaleOf(life);
  const x = c.x + (u - canvas.clientWidth / 2) / scale;
  const y = c.y + (v - canvas.clientHeight / 2) / scale;
  const below = x >= 0 && y >= 0 && x < 500 && y < 500 ? sector(x, y) : undefined;
  const hit = picture.hit(u, v) ?? below;
  if (!hit) return;
  if (!c.redirect) {
    open(life, target(hit));
    // A creature already stands in the middle of what its panel leaves free.
    return shown(life) ? undefined : uncover(life, typeof hit === 'number' ? center(hit) : { x, y });
  }
  const destination = sectorOf(life, hit) ?? below;
  if (destination) open(life, `land-${destination}`);
}

/** Room between what was tapped and the panel that it opened, px. */
const CLEAR = 80;

/** The same for the chosen land, whose sheet opens at a button or gets another place when a phone is turned. */
export function bringOut(life: Life): void {
  if (life.c.panel === 'focus') uncover(life, center(life.c.id));
}

/** Lets the map glide from under a panel that has come to lie on what was tapped. */
function uncover(life: Life, { x, y }: Point): void {
  const { c, canvas, stage } = life;
  const panel = stage.querySelector('.wm-panel:not([hidden])')?.getBoundingClientRect();
  const area = canvas.getBoundingClientRect();
  const scale = scaleOf(life);
  if (!panel || !scale) return;
  const u = area.width / 2 + (x - c.x) * scale;
  const v = area.height / 2 + (y - c.y) * scale;
  const [left, top] = [panel.left - area.left, panel.top - area.top];
  // On a phone it is a sheet from below, else it stands at the right.
  const below = left < CLEAR;
  const dx = below ? into(u, area.width, area.width - CLEAR) : into(u, left - CLEAR);
  const dy = below ? into(v, Math.max(top / 2, top - CLEAR)) : into(v, area.height, area.height - CLEAR);
  push(life, dx, dy);
}

/** How far a place has to move that lies before the view or beyond its free part, which ends at `limit`. */
function into(place: number, limit: number, last = limit): number {
  if (place < 0) return CLEAR - place;
  return place > limit ? last - place : 0;
}

/** Moves the map by so many px, as if it had been thrown there. */
function push(life: Life, dx: number, dy: number): void {
  if (isCalm()) return shift(life, dx, dy);
  hand.pushed = true;
  hand.speed = { x: dx * (1 - FRICTION), y: dy * (1 - FRICTION) };
}

function target(hit: MapTarget): string {
  if (typeof hit === 'number') return `ground-${hit}`;
  if ('army' in hit) return `detachment-${hit.army}`;
  if ('city' in hit) return `city-${hit.city}`;
  return 'depot' in hit ? `depot-${hit.depot}` : `event-${hit.event}`;
}

function sectorOf(life: Life, hit: MapTarget): number | undefined {
  if (typeof hit === 'number') return hit;
  if ('army' in hit) return hit.sector;
  if ('city' in hit) return life.byId.get(hit.city)?.sector;
  return 'depot' in hit ? hit.depot : eventNamed(life, hit.event)?.sector;
}

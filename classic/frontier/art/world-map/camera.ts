import type { PhoneSnapshot } from '../../../frames.ts';
import type { Operation, PhoneMapCamera } from '../../phone/state.ts';

// stand-in: map camera

/** A camera as the map draws it, in CSS pixels of the canvas. */
export interface WorldCamera {
  /** The board's top left corner. */
  x: number;
  y: number;
  /** Pixels a sector. */
  s: number;
  w: number;
  h: number;
  /** The view's centre in sectors. */
  cx: number;
  cy: number;
  zoom: number;
}

/** Resolves a requested camera; a returned one comes out unchanged. */
export function worldCamera(canvas: HTMLCanvasElement, v: PhoneSnapshot, cam?: Partial<PhoneMapCamera>): WorldCamera {
  const [w, h] = [canvas.clientWidth, canvas.clientHeight];
  const { zoom = 1, cx = v.w / 2, cy = v.h / 2 } = cam ?? {};
  const s = zoom * Math.min(w / v.w, h / v.h);
  return { x: w / 2 - cx * s, y: h / 2 - cy * s, s, w, h, cx, cy, zoom };
}

/** The sector under a client point, or −1. */
export function tileAt(
  _canvas: HTMLCanvasElement,
  _v: PhoneSnapshot,
  _clientX: number,
  _clientY: number,
  _cam?: Partial<PhoneMapCamera>,
): number {
  return -1;
}

/** The key of the operation drawn under a client point. */
export function operationAt(_canvas: HTMLCanvasElement, _clientX: number, _clientY: number): string | null {
  return null;
}

/** Names a march or battle for as long as it lasts. */
export function operationKey(order: Pick<Operation, 'id' | 'army' | 'tile'> & { key?: string }): string {
  return order.key ?? `${order.id}#${order.id === 'ai' ? order.tile : (order.army ?? 0)}`;
}

import { clamp } from '../../../../shared/drawing/canvas.ts';
import { cityZoom, limitCityPan } from '../../art/town/grid.ts';
import { worldCamera } from '../../art/world-map/camera.ts';
import { button, tool } from '../kit/markup.ts';
import type { Cover, Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';

/** Room that labels keep from controls, CSS pixels. */
const MARGIN = 2;

/** What covers the city: everything pressed, and what hangs over the edge of docks. */
const COVERS = 'button, .vr-camera, .vr-placement, .vr-dock > span, .vr-dot';

const onMap = (phone: Phone) => phone.tab === 'world';
/** The canvas of map or city. */
const sceneCanvas = (phone: Phone): HTMLCanvasElement | null =>
  phone.regions.scroll.querySelector<HTMLCanvasElement>('canvas[data-art="world"], canvas[data-art="base"]');

/** Takes over what the renderer makes of the requested view. */
function limit(phone: Phone, canvas: HTMLCanvasElement): void {
  if (!onMap(phone)) return limitCityPan(canvas, phone.cityCam);
  const { cx, cy, zoom } = worldCamera(canvas, phone.v, phone.mapCam);
  Object.assign(phone.mapCam, { cx, cy, zoom });
}

/** Zooms about a point, in CSS pixels from the canvas's centre; without one, about the view's centre. */
export function zoomAt(phone: Phone, scale: number, x?: number, y = 0): void {
  const canvas = sceneCanvas(phone);
  if (!canvas) return;
  limit(phone, canvas);
  const cam = onMap(phone) ? phone.mapCam : phone.cityCam;
  const old = cam.zoom;
  cam.zoom = onMap(phone) ? clamp(old * scale, 1, 8) : clamp(old * scale, 0.32, 2.5);
  if (onMap(phone)) {
    const sector = Math.min(canvas.clientWidth / phone.v.w, canvas.clientHeight / phone.v.h);
    const shift = (1 / old - 1 / cam.zoom) / sector;
    phone.mapCam.freePan = true;
    phone.mapCam.cx += (x ?? 0) * shift;
    phone.mapCam.cy += y * shift;
  } else cityZoom(canvas, phone.cityCam, old, x ?? 0, y, x !== undefined);
  limit(phone, canvas);
}

/** Moves the view with the fingers, CSS pixels. */
export function panBy(phone: Phone, dx: number, dy: number): void {
  const canvas = sceneCanvas(phone);
  if (!canvas) return;
  if (onMap(phone)) {
    const { s, cx, cy, zoom } = worldCamera(canvas, phone.v, phone.mapCam);
    Object.assign(phone.mapCam, { cx: cx - dx / s, cy: cy - dy / s, zoom, freePan: true });
  } else {
    phone.cityCam.panX += dx;
    phone.cityCam.panY += dy;
  }
  limit(phone, canvas);
}

function measure(phone: Phone, canvas: HTMLCanvasElement): Cover[] {
  const { top, nav } = phone.regions;
  const { left, top: above } = canvas.getBoundingClientRect();
  const covering = [...canvas.parentElement!.querySelectorAll(COVERS), top, ...nav.querySelectorAll('button')];
  return covering
    .map((element) => element.getBoundingClientRect())
    .filter((box) => box.width && box.height)
    .map((box) => ({
      left: box.left - left - MARGIN,
      top: box.top - above - MARGIN,
      right: box.right - left + MARGIN,
      bottom: box.bottom - above + MARGIN,
    }));
}

/** Buttons to zoom, recentre and hide the controls, for the world map. */
export function cameraTools(phone: Phone): string {
  const tools = phone.clearMap
    ? button('clearMap', t('Afficher les commandes', 'Show controls'))
    : tool('clearMap', t('Masquer les commandes', 'Hide controls'));
  return `<div class="vr-camera">
    ${button('in', '+', { spoken: 'Zoom +' })}
    ${button('out', '−', { spoken: 'Zoom −' })}
    ${tool('center', t('Recentrer', 'Recenter'))}
    ${tools}
  </div>`;
}

/** Where controls cover the city; measured again only after `forgetCover`. */
export function cityOverlays(phone: Phone, canvas: HTMLCanvasElement): Cover[] {
  const key = [canvas.clientWidth, canvas.clientHeight, phone.clearMap, document.fonts.status].join();
  const { shown } = phone;
  if (shown.cover?.canvas !== canvas || shown.cover.key !== key)
    shown.cover = { key, canvas, boxes: measure(phone, canvas) };
  return shown.cover.boxes;
}

export function forgetCover(phone: Phone): void {
  phone.shown.cover = null;
}

import { cityZoom, limitCityPan } from '../../art/town/grid.ts';
import { worldCamera } from '../../art/world-map/camera.ts';
import { button } from '../kit/markup.ts';
import type { Cameras, Cover, Shell } from '../kit/state.ts';

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Sectors that a close view shows of the board's width, and the zoom that does so on a small board. */
const CLOSE = { zoom: 3, side: 25 };
/** Room that labels keep from controls, CSS pixels. */
const MARGIN = 2;

/** What covers the city: everything pressed, and what hangs over the edge of docks. */
const COVERS = 'button, .vr-camera, .vr-placement, .vr-dock > span, .vr-dot';

export function cameras(shell: Shell): Cameras {
  const { state, t } = shell;
  const { mapCam, cityCam } = state;
  let cover: { key: string; canvas: HTMLCanvasElement; boxes: Cover[] } | null = null;

  const onMap = () => state.tab === 'world';
  const sceneCanvas = () =>
    shell.regions.scroll.querySelector<HTMLCanvasElement>('canvas[data-art="world"], canvas[data-art="base"]');

  /** Takes over what the renderer makes of the requested view. */
  function limit(canvas: HTMLCanvasElement): void {
    if (!onMap()) return limitCityPan(canvas, cityCam);
    const { cx, cy, zoom } = worldCamera(canvas, shell.v, mapCam);
    Object.assign(mapCam, { cx, cy, zoom });
  }

  function zoomAt(scale: number, x?: number, y = 0): void {
    const canvas = sceneCanvas();
    if (!canvas) return;
    limit(canvas);
    const cam = onMap() ? mapCam : cityCam;
    const old = cam.zoom;
    cam.zoom = onMap() ? clamp(old * scale, 1, 8) : clamp(old * scale, 0.32, 2.5);
    if (onMap()) {
      const sector = Math.min(canvas.clientWidth / shell.v.w, canvas.clientHeight / shell.v.h);
      const shift = (1 / old - 1 / cam.zoom) / sector;
      mapCam.freePan = true;
      mapCam.cx += (x ?? 0) * shift;
      mapCam.cy += y * shift;
    } else cityZoom(canvas, cityCam, old, x ?? 0, y, x !== undefined);
    limit(canvas);
  }

  function panBy(dx: number, dy: number): void {
    const canvas = sceneCanvas();
    if (!canvas) return;
    if (onMap()) {
      const { s, cx, cy, zoom } = worldCamera(canvas, shell.v, mapCam);
      Object.assign(mapCam, { cx: cx - dx / s, cy: cy - dy / s, zoom, freePan: true });
    } else {
      cityCam.panX += dx;
      cityCam.panY += dy;
    }
    limit(canvas);
  }

  function measure(canvas: HTMLCanvasElement): Cover[] {
    const { top, nav } = shell.regions;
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

  return {
    centerMap(sector) {
      const tile = shell.v.tiles[sector];
      if (!tile) return;
      state.tile = sector;
      mapCam.cx = tile.x + 0.5;
      mapCam.cy = tile.y + 0.5;
    },
    closeZoom: () => CLOSE.zoom * Math.max(1, shell.v.w / CLOSE.side),
    sceneCanvas,
    zoomAt,
    panBy,
    cameraTools() {
      const tools = state.clearMap
        ? button('clearMap', t('Afficher les commandes', 'Show controls'))
        : shell.tool('clearMap', t('Masquer les commandes', 'Hide controls'));
      return `<div class="vr-camera">
        ${button('in', '+', '', false, '', 'aria-label="Zoom +"')}
        ${button('out', '−', '', false, '', 'aria-label="Zoom −"')}
        ${shell.tool('center', t('Recentrer', 'Recenter'))}
        ${tools}
      </div>`;
    },
    cityOverlays(canvas) {
      const key = [canvas.clientWidth, canvas.clientHeight, state.clearMap, document.fonts.status].join();
      if (cover?.canvas !== canvas || cover.key !== key) cover = { key, canvas, boxes: measure(canvas) };
      return cover.boxes;
    },
    forgetCover() {
      cover = null;
    },
  };
}

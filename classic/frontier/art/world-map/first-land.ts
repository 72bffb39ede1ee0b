/** The map before its screen has come: the real land, out of focus, where the map itself will show it. */
import type { PhoneMapCamera } from '../../phone/kit/phone.ts';
import { CONTINENT, firstSight } from '../../../../shared/drawing/tiny-lands.ts';
import { worldCamera } from './camera.ts';
import { type BoardView, stage } from './canvas-state.ts';

const SEA = '#40aac6';

export function drawFirstLand(canvas: HTMLCanvasElement, v: Pick<BoardView, 'w' | 'h'>, camera: PhoneMapCamera): void {
  const [c, w, h] = stage(canvas);
  const { x, y, s } = worldCamera(canvas, v, camera);
  c.fillStyle = SEA;
  c.fillRect(0, 0, w, h);
  c.drawImage(firstSight(CONTINENT), x, y, s * v.w, s * v.h);
}

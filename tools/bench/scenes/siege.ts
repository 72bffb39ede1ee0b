/** Runs in the browser: a siege with both line-ups full, from its first exchange to its last. */
import type { SiegeCombat } from '../../../classic/frontier/battles/siege/rules.ts';
import { drawSiege } from '../../../classic/frontier/phone/siege-film/stage.ts';
import { frameTimes } from './frame-times.ts';

const FRAMES = 120;

export const film = (canvas: HTMLCanvasElement, combat: SiegeCombat): Promise<number[]> =>
  frameTimes((i) => drawSiege(canvas, combat, (combat.duration * i) / FRAMES), FRAMES);

import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { column, fallen, footfall, guardian, health } from './foes.ts';
import { advance, type LaneFrame, newFrame, shake } from './frame.ts';
import { crossingArt, gate, passedGates, promised } from './gates.ts';
import { air, birds, ground, horde, horizon, surroundings, verge } from './land.ts';
import { chosenHalf, obstacle, roadFlash, routeOf, strikeWarning, supplyDrop } from './road.ts';
import { badge, squad } from './squad.ts';
import { prepare } from './stamps.ts';
import { burstRing, drone, manoeuvre, shotTracer, veteranAction } from './support.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { stage } from '../town/drawing.ts';
import { effects } from './powers.ts';

/** The playfield on which all sizes are given. */
const FIELD = { w: 370, h: 490 };

const frames = new WeakMap<HTMLCanvasElement, LaneFrame>();

/**
 * Draws a lane battle; without one the canvas is cleared. `led` is where the player's thumb has brought the column, 0 to 1,
 * when the controls know that before the host's next snapshot.
 */
export function drawBattle(
  canvas: HTMLCanvasElement,
  battle: LaneBattleView | null,
  { time = performance.now(), lang }: { time?: number; lang?: string },
  led?: number,
): void {
  const { c, w, h } = stage(canvas);
  if (!battle) return;
  let f = frames.get(canvas);
  if (!f) frames.set(canvas, (f = newFrame()));
  f.c = c;
  f.w = w;
  f.h = h;
  f.s = Math.min(w / FIELD.w, h / FIELD.h);
  f.motion = !isCalm();
  f.english = lang === 'en';
  advance(f, battle, time / 1000, led);
  if (!f.motion) f.turn = 0;
  prepare(canvas.width / w, f.s, w, routeOf(battle));
  request(battle);

  // By whole pixels: what is prepared is stamped twice as fast on them.
  const fine = canvas.width / w;
  const push = shake(f);
  const aside = Math.round(push * fine) / fine;
  const down = Math.round((0.6 * push + 1.6 * f.s * footfall(f)) * fine) / fine;
  c.translate(aside, down);
  ground(f);
  horizon(f);
  birds(f);
  horde(f);
  verge(f, false);
  chosenHalf(f);
  supplyDrop(f);
  obstacle(f);
  roadFlash(f);
  strikeWarning(f);
  fallen(f);
  for (const o of f.objects) {
    if (o.kind === 'gate') gate(f, o);
    else if (o.hp > 0) (o.kind === 'boss' ? guardian : column)(f, o);
  }
  verge(f, true);
  air(f);
  for (const o of battle.objects) if (o.kind !== 'gate' && o.hp > 0) health(f, o);
  shotTracer(f);
  passedGates(f);
  squad(f);
  manoeuvre(f);
  veteranAction(f);
  burstRing(f);
  drone(f);
  crossingArt(f);
  effects(c, battle, f);
  c.translate(-aside, -down);
  badge(f);
  for (const o of battle.objects) if (o.kind === 'gate') promised(f, o);
}

/** Draws the land around the battle on `canvas`, which lies behind it on wide screens. */
export function drawLand(canvas: HTMLCanvasElement, battle: HTMLCanvasElement): void {
  const f = frames.get(battle);
  if (f?.b) surroundings(f, canvas);
}

/** Sheets that a battle needs later are on the way from its first frame on. */
function request({ expedition, titan }: LaneBattleView): void {
  if (expedition) {
    sheet('wardens');
    sheet('supplies');
    sheet('mobs');
  } else if (titan) sheet('titans');
}

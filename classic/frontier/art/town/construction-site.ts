/*
 * Draws the works on a building: the next level coming into view from the ground up, a scaffold
 * with its platform, a crane and a small crew. `constructionSite` derives the height of the
 * visible part and of the platform from the job's progress, while one looping phase drives both
 * the crane's hook and the carrier on the ground. House and crane go through `plotPicture`;
 * everything that moves is drawn directly, from back to front. `workPose` and `deckFace` are
 * exported and need nothing from a site.
 */
import { clamp, type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { easeWork, glow, loopWork, sprite, stamp } from './drawing.ts';
import { isWhole, sheet } from '../../../../shared/drawing/sheets.ts';
import type { CityView } from './grid.ts';
import { citizen, footShadow } from './life/figures.ts';
import { BUILDING_FOOT, buildingArt, model } from './models.ts';
import { plotPicture } from './plot-pictures.ts';
import type { TownTask } from './renderer.ts';
import { progress } from './tasks.ts';

/** From this scale on, people at work throw chips and sparks. */
export const RICH_DETAIL = 0.45;

/** Artisans of the `artisans` sheet, one row each. */
export type Role = 0 | 1 | 2 | 3;

/** The same people on the `citizens` sheet. */
export const WALKERS = [0, 2, 1, 3] as const;
/**
 * Six steps there and back over four frames, so the movement returns without a jump and the end
 * frames are not shown twice in a row.
 */
const PING_PONG = [0, 1, 2, 3, 2, 1];

/** Somebody at work: 0 builder, 1 scientist, 2 carer, 3 any other. `t` counts work cycles, `dir` is −1 to face left. */
export function workPose(
  c: Context,
  role: Role,
  x: number,
  y: number,
  dir: number,
  size: number,
  t: number,
  effects: boolean,
): void {
  const phase = loopWork(t);
  const frame = role === 0 ? Math.floor(4 * phase) : PING_PONG[Math.floor(6 * phase)]!;
  c.save();
  c.translate(x, y);
  footShadow(c, 0, 0, 0.2 * size, 0.08 * size);
  c.scale(dir, 1);
  // Until the `artisans` sheet is there, the matching figure from `citizens` stands in, bobbing by
  // 1.4 either way because it has no working frames.
  if (!sprite(c, 'artisans', role * 4 + frame, 0, -0.43 * size, size)) {
    sprite(c, 'citizens', WALKERS[role], 0, -0.38 * size - 1.4 * Math.cos(2 * Math.PI * phase), size);
  }
  // Drawn while the context is still mirrored by `dir`, so the effects appear on the side the
  // figure faces.
  if (effects) effort(c, role, phase, frame);
  c.restore();
}

function effort(c: Context, role: Role, phase: number, frame: number): void {
  // The chips fly from 0.51 to 0.81 of the cycle. At phase 0.66 `f` is 0.5: the sine peaks, the
  // five chips are 13 to 25 above their start and have shrunk from 2.2 to 1.7.
  if (role === 0 && phase > 0.51 && phase < 0.81) {
    const f = (phase - 0.51) / 0.3;
    c.fillStyle = '#ffd45c';
    for (let i = 0; i < 5; i++) {
      c.fillRect(13 + (i * 5 - 7) * f, -9 - (13 + 3 * i) * Math.sin(Math.PI * f), 2.2 - f, 2.2 - f);
    }
  } else if (role === 1 && frame >= 2) glow(c, 13, -18, 10, '#5ff2ff');
  else if (role === 2 && phase > 0.35 && phase < 0.9) {
    const f = (phase - 0.35) / 0.55;
    const before = c.globalAlpha;
    c.globalAlpha = before * Math.sin(Math.PI * f);
    c.fillStyle = '#58e58b';
    c.fillRect(10, -30 - 18 * f, 8, 2.8);
    c.fillRect(12.6, -32.6 - 18 * f, 2.8, 8);
    c.globalAlpha = before;
  }
}

/**
 * Finished platforms by width and colour. Nothing removes an entry, so callers should keep to a
 * few fixed pairs.
 */
const decks = new Map<string, HTMLCanvasElement>();

function drawDeck(width: number, color: string): HTMLCanvasElement {
  // Twice the drawn size for sharpness, with a margin of 4 at the sides and the origin 12 down.
  // `deckFace` subtracts the same margins when it stamps the picture, so both must change
  // together.
  const c = offscreen((width + 8) * 2, 56);
  c.scale(2, 2);
  c.translate(4, 12);
  const shape = (down: number) => {
    c.beginPath();
    c.moveTo(0, -7 + down);
    c.lineTo(width, -7 + down);
    c.lineTo(width - 13, 6 + down);
    c.lineTo(12, 6 + down);
    c.closePath();
  };
  shape(6);
  c.fillStyle = '#1c183033';
  c.fill();
  shape(2.6);
  c.fillStyle = '#6a5a4c';
  c.fill();
  const steel = c.createLinearGradient(0, -7, 0, 6);
  steel.addColorStop(0, '#dcd2bf');
  steel.addColorStop(1, '#a89d8f');
  shape(0);
  c.fillStyle = steel;
  c.fill();
  c.save();
  // Clips to the path of the latest `shape(0)`, which keeps joints and chevrons on the plate.
  c.clip();
  c.lineWidth = 1;
  c.strokeStyle = '#6a5a4c3d';
  for (let x = 19; x < width; x += 19) {
    c.beginPath();
    c.moveTo(x, -7);
    c.lineTo(x, 6);
    c.stroke();
  }
  c.lineWidth = 2.6;
  c.strokeStyle = color;
  for (let x = 8; x < width; x += 11) {
    c.beginPath();
    c.moveTo(x, 6.5);
    c.lineTo(x + 4, 2.5);
    c.lineTo(x + 8, 6.5);
    c.stroke();
  }
  c.restore();
  c.lineWidth = 1;
  c.strokeStyle = '#f4ead6';
  c.beginPath();
  c.moveTo(12, 6);
  c.lineTo(width - 13, 6);
  c.stroke();
  return c.canvas;
}

/** A work platform of steel with chevrons; `slope` shears it. */
export function deckFace(c: Context, x: number, y: number, width: number, color: string, slope = 0): void {
  const key = `${width} ${color}`;
  let deck = decks.get(key);
  if (!deck) decks.set(key, (deck = drawDeck(width, color)));
  c.save();
  c.transform(1, slope, 0, 1, x, y);
  stamp(c, deck, -width / 2 - 4, -12, width + 8, 28);
  c.restore();
}

const SLOPE = 0.36;

function scaffold(c: Context, x: number, y: number, deck: number): void {
  c.beginPath();
  // The posts stand 35 apart, as far as each brace reaches sideways. With the slope the next foot
  // lies 12.6 lower, so a brace that ends 12 below its own foot meets it.
  for (const dx of [-67, -32, 3]) {
    const lean = SLOPE * dx;
    c.moveTo(x + dx, y + 46 + lean);
    c.lineTo(x + dx, deck + lean);
    c.lineTo(x + dx + 35, y + 58 + lean);
  }
  c.lineCap = c.lineJoin = 'round';
  c.lineWidth = 4.5;
  // One path stroked twice: the wide dark line remains as an outline around the narrower light
  // one.
  c.strokeStyle = '#4a3325';
  c.stroke();
  c.lineWidth = 2.6;
  c.strokeStyle = '#c8935a';
  c.stroke();
}

/** The crane's hook lifts a crate onto the platform every seven seconds and comes back empty. */
function hook(c: Context, x: number, y: number, deck: number, phase: number, u: number): void {
  // The hook waits below until `u` is 0.18, is up at 0.5, stays there until 0.69 and is down again
  // at 1, where the next round begins without a jump.
  const lift = u < 0.69 ? easeWork((u - 0.18) / 0.32) : 1 - easeWork((u - 0.69) / 0.31);
  const top = Math.max(deck + 5, y - 45);
  const hookX = x + 15 + 1.8 * Math.sin(1.8 * phase) * (1 - lift);
  const hookY = y + 26 + (top - y - 26) * lift;
  c.lineWidth = 1.6;
  c.strokeStyle = '#20263a';
  c.beginPath();
  c.moveTo(x + 15, y - 58);
  c.lineTo(hookX, hookY);
  c.stroke();
  c.beginPath();
  c.arc(hookX, hookY + 2.5, 2.5, -Math.PI / 2, Math.PI * 0.8);
  c.stroke();
  // The crate leaves the hook at 0.63, while the hook rests at `top` without sway, so it starts
  // its slide exactly where it hung. It moves 24 to the left and is gone from 0.88 on.
  if (u < 0.63) sprite(c, 'props', 4, hookX, hookY + 12, 25);
  else if (u < 0.88) sprite(c, 'props', 4, hookX - 24 * easeWork((u - 0.63) / 0.25), top + 12, 25);
}

/** Somebody who brings what the works need now: earth first, then crates, then a look at the finished walls. */
function runner(c: Context, x: number, y: number, f: number, u: number, t: number, rich: boolean): void {
  // Starts at the right end, reaches the left one at `u` 0.5 and walks back; `dir` turns at that
  // same moment. The crate is therefore carried only on the way left.
  const pos = 0.5 + 0.5 * Math.cos(2 * Math.PI * u);
  const dir = u > 0.5 ? 1 : -1;
  const at = { x: x - 65 + 102 * pos, y: y + 25 + 17 * Math.sin(Math.PI * pos) };
  if (f >= 0.81) {
    citizen(c, { ...at, dx: dir, dy: 1, moving: true, seed: 2, citizen: 2, size: 40 }, t, rich);
    return;
  }
  const digging = f < 0.25;
  if (digging && rich) {
    for (let i = 0; i < 4; i++) {
      const age = loopWork(1.3 * t + i / 4);
      glow(c, at.x - dir * (17 + 14 * age), at.y - 3 - 9 * age, 5 + 8 * age, '#d9c19a', 0.55 * (1 - age));
    }
  }
  c.save();
  c.translate(at.x, at.y);
  c.scale(dir, 1);
  footShadow(c, 0, 0, 18, 7);
  if (digging) sprite(c, 'units', 8, 0, -17, 54);
  else {
    sprite(c, 'props', 10, 0, -15, 51);
    if (dir < 0) sprite(c, 'props', 4, 0, -25, 20);
  }
  c.restore();
}

/** What the crane covers off its plot's point. */
const CRANE = { left: 12, right: 150, top: 167, bottom: -5 };

/** The names of a site's own pictures: the house as it will be, and the crane. */
export const sitePictures = (id: string) => [`${id} next`, `${id} crane`] as const;

/**
 * The works on a building, over its present state. The new level rises with play time; crane and crew follow the
 * animation clock.
 */
export function constructionSite(
  c: Context,
  view: CityView,
  id: string,
  x: number,
  y: number,
  size: number,
  level: number,
  job: TownTask,
  t: number,
  now: number,
  detail: number,
): void {
  const f = progress(job, now);
  // The upper edge of what shows of the new level. It stays at `y + 45` up to a progress of 0.12
  // and then climbs: at 0.525 it is half of 217 higher, at `y - 63.5`, and at 0.93 it reaches `y -
  // 172`.
  const top = y + 45 - Math.max(0, (f - 0.12) / 0.81) * 217;
  const [nextPicture, cranePicture] = sitePictures(id);
  if (f > 0.12) {
    c.save();
    c.beginPath();
    c.rect(x - size / 2, top, size, y + 80 - top);
    c.clip();
    const art = buildingArt(id, level + 1);
    const key = `${level} ${!!art && isWhole(art.sheet)}`;
    const house = (still: Context) => model(still, id, level + 1, 0, BUILDING_FOOT - size / 2, size);
    const area = { left: size / 2, right: size / 2, top: size - BUILDING_FOOT, bottom: BUILDING_FOOT };
    plotPicture(c, view, nextPicture, key, x, y, house, area);
    c.restore();
  }
  // The platform follows 18 below that edge, but only between `y - 4` and `y - 49`, so it rises
  // roughly from progress 0.37 to 0.54 and rests before and after.
  const deck = clamp(top + 18, y - 49, y - 4);
  scaffold(c, x, y, deck);
  deckFace(c, x - 18, deck - 6, 122, '#efb74c', SLOPE);
  // Centred at 69 and −86 with size 162, the crane spans −12 to 150 across and −167 to −5 in
  // height. `CRANE` states the same bounds and has to follow any change here.
  const crane = (still: Context) => sprite(still, 'props', 7, 69, -86, 162);
  plotPicture(c, view, cranePicture, String(!!sheet('props')), x, y, crane, CRANE);
  // The share of `x` puts neighbouring sites out of step. A round takes 7 of this phase, about 7.8
  // of `t`.
  const phase = 0.9 * t + 0.013 * x;
  const u = loopWork(phase / 7);
  hook(c, x, y, deck, phase, u);
  if (!detail) return;
  const rich = detail >= RICH_DETAIL;
  workPose(c, 0, x - 56, deck - 21, 1, 39, 0.9 * t, rich);
  workPose(c, 1, x - 7, deck - 3, -1, 35, 0.5 * t, rich);
  runner(c, x, y, f, u, t, rich);
}

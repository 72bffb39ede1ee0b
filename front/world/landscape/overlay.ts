/** Everything on the map that moves or counts, painted in each frame as a function of the clock alone. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { Context } from '../../../shared/drawing/canvas.ts';
import { emblem } from '../../kit/shield.ts';
import type { AllianceListing } from '../../snapshot.ts';
import { CHANGE_SHOWN } from '../choices.ts';
import { remaining } from '../../ground/position.ts';
import { armies } from './armies.ts';
import { cutout, gleam } from './atlas.ts';
import { cellPath, corners } from './borders.ts';
import { flagFoot, floods, planting } from './conquest.ts';
import { depots, encounters } from './encounters.ts';
import { alarm, frontier } from './frontier.ts';
import { FOUGHT_FOR, looks, placeLabels, takeRoom } from './labels.ts';
import type { HitBox } from './labels.ts';
import { birds, smoke, waves } from './life.ts';
import { names } from './names.ts';
import { noise } from './places.ts';
import { allianceColor } from './scene.ts';
import type { Scene } from './scene.ts';
import { siteSize } from './sizes.ts';
import { clouds, daylight, lamps, ownersByNight, weather } from './sky.ts';
import { DETAILS_FROM, ellipse, hoop, NAVY, near } from './stage.ts';
import type { Frame, Stage } from './stage.ts';
import { gold, mint } from './tables.ts';

/** The chosen sector: lit ground inside a thin line with strong corners. */
function selectionGround({ c, scene, X, Y, z, t }: Stage): void {
  const { id } = scene.c;
  // Sector ids count from 1 while places are indexed from 0. An id without a place, as when
  // nothing is chosen, paints nothing here or in selection.
  if (!scene.places[id - 1]) return;
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  // Swings between 0.09 and 0.17. When calm, t is 0 and the ground keeps an even 0.13.
  c.globalAlpha = 0.13 + 0.04 * Math.sin(2.4 * t);
  c.fillStyle = '#ffe27a';
  c.fill(cellPath(id));
  c.restore();
}

/**
 * Outlines the chosen sector in still strokes that do not depend on t, so cover can paint it with
 * the land while the pulsing ground is left to overlay.
 */
function selection({ c, scene, X, Y, z }: Stage): void {
  const { id } = scene.c;
  if (!scene.places[id - 1]) return;
  const path = cellPath(id);
  c.save();
  // From here the canvas counts in map units, with the map's origin at X(0), Y(0), which lets the
  // ready-made cell path be stroked unchanged at any scale.
  c.translate(X(0), Y(0));
  c.scale(z, z);
  c.lineJoin = c.lineCap = 'round';
  // Dividing by z cancels the canvas scale, so this is 5 pixels on screen at any zoom. The 2-pixel
  // bright line on top leaves 1.5 pixels of dark on either side.
  c.lineWidth = 5 / z;
  c.strokeStyle = `${NAVY}90`;
  c.stroke(path);
  c.lineWidth = 2 / z;
  c.strokeStyle = '#ffe08a';
  c.stroke(path);
  if (z >= 1.5) {
    const marks = corners(id);
    // Corners thicken with the zoom within bounds: at z = 2 the 2.2 is raised to 4 pixels, and
    // from z = 10 it stays at 11.
    c.lineWidth = clamp(1.1 * z, 4, 11) / z;
    c.strokeStyle = NAVY;
    c.stroke(marks);
    c.lineWidth = clamp(0.66 * z, 2.2, 6.5) / z;
    c.strokeStyle = '#ffc533';
    c.stroke(marks);
  }
  c.restore();
}

/** The gate above the world's capital breathes and sheds sparks. */
function portal({ c, scene, X, Y, z, t, ratio, calm }: Stage, frame: Frame): void {
  const place = scene.places.find(({ royal }) => royal);
  if (!place || z < DETAILS_FROM) return;
  const busy = scene.towns[place.t.id]!.length > 0;
  const size = siteSize(scene, place, z);
  const [x, y] = [X(place.x + 0), Y(place.y) - (busy ? 0.62 : 0.52) * size];
  if (!near(frame, x, y, size)) return;
  const r = size * 0.16;
  // At rest the beat is 0, which leaves the glow at its middle size and strength; the sparks are
  // then skipped altogether.
  const beat = calm ? 0 : Math.sin(1.7 * t);
  gleam(c, x, y, r * 2.4, '#8a3df0', 0.5 + 0.1 * beat);
  cutout(c, 'hazards', 5, x, y + r * 0.1 * beat, r * 1.9, ratio);
  gleam(c, x, y, r * (1 + 0.12 * beat), '#ff9af5', 0.75);
  if (calm) return;
  for (let i = 0; i < 22; i++) {
    // Each spark climbs from u = 0 to 1 in about 4.8 seconds and starts over, shifted by its own
    // noise. Its light follows sin(πu), which is 0 at both ends, so the jump back to the bottom
    // cannot be seen.
    const u = (0.21 * t + noise(i)) % 1;
    const angle = 2.4 * i + 0.67 * t;
    const [sx, sy] = [x + Math.cos(angle) * r * (0.6 + 0.8 * noise(i + 77)), y + r * (1.6 - 3.4 * u)];
    gleam(c, sx, sy, 2.5 + 4 * noise(i + 9), '#e9a8ff', Math.sin(Math.PI * u));
  }
}

/** Pennants this large carry their alliance's sign. */
const SIGNS_FROM = 0.9;
const signs = new WeakMap<AllianceListing, string>();

/**
 * Builds an alliance's sign once per listing object. The weak map lets the sign go together with
 * its listing, and a new listing object gets a new sign.
 */
function signOf(group: AllianceListing): string {
  let sign = signs.get(group);
  if (!sign) signs.set(group, (sign = emblem(group.badge)));
  return sign;
}

/** Pennants above owned sites wave in their alliance's colour. */
function flags(stage: Stage, seen: number[]): void {
  const { c, scene, X, Y, z, t, labels } = stage;
  if (scene.c.layer !== 'political' || z < DETAILS_FROM) return;
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  for (const id of seen) {
    const place = scene.places[id - 1]!;
    if (!place.t.owner) continue;
    const size = siteSize(scene, place, z);
    const [dx, dy] = flagFoot(size);
    // Planting can hold the pennant above its foot and change its size; lift moves the whole
    // drawing up, and its scale is applied after the clamp below, so k may leave the range 0.42 to
    // 1.5.
    const { lift, scale } = planting(stage, id);
    const [x, y] = [X(place.x) + dx, Y(place.y) + dy - lift];
    // A site 70 pixels large gives k = 1. At a planting scale of 1, signs therefore appear from 63
    // pixels, where k reaches 0.9.
    const k = clamp(size / 70, 0.42, 1.5) * scale;
    // The position enters the phase, so pennants side by side do not wave in step. With t at 0
    // they hang still.
    const wave = t ? 2.4 * Math.sin(3 * t + x * 0.05) : 0;
    // Claims the pennant's place among the labels, which are laid out together at the end of
    // overlay.
    labels.push(takeRoom(x + 11 * k, y - 17 * k, 12 * k, 17 * k, FOUGHT_FOR));
    c.lineCap = 'round';
    c.lineWidth = 3.6 * k;
    c.strokeStyle = NAVY;
    c.beginPath();
    c.moveTo(x, y);
    c.lineTo(x, y - 32 * k);
    c.stroke();
    c.lineWidth = 1.7 * k;
    c.strokeStyle = '#f4ead2';
    // The pole's path is still current, so this second, thinner stroke runs over the dark one and
    // leaves it as an edge.
    c.stroke();
    c.beginPath();
    c.moveTo(x, y - 31 * k);
    // Both ends at the pole stay fixed and the free end takes the whole wave: at wave = 2.4 the
    // upper tip moves from 28k to 25.6k above the foot.
    c.quadraticCurveTo(x + 9 * k, y - (35 - wave) * k, x + 23 * k, y - (28 - wave) * k);
    c.lineTo(x + 17 * k, y - (22 - wave) * k);
    c.lineTo(x + 23 * k, y - (15 - wave) * k);
    c.quadraticCurveTo(x + 9 * k, y - (19 - wave) * k, x, y - 16 * k);
    c.closePath();
    c.fillStyle = allianceColor(scene, place.t.owner);
    c.fill();
    c.lineWidth = 1.3;
    c.stroke();
    const group = scene.groups.get(place.t.owner);
    if (k < SIGNS_FROM || !group) continue;
    c.font = `700 ${10 * k}px 'DejaVu Sans', system-ui, sans-serif`;
    c.fillStyle = NAVY;
    c.fillText(signOf(group), x + 9.5 * k, y - (25 - 0.7 * wave) * k);
  }
}

/** The way to the land that the player has set his heart on, step by step. */
function campaign(stage: Stage): void {
  const { c, scene, X, Y, z, hits } = stage;
  const { path = [], layer } = scene.c;
  if (!path.length || layer !== 'political') return;
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  // Lands are filled in map units inside this saved state. The line and the numbers come after
  // restore, in screen pixels, so their widths do not grow with the map.
  path.forEach((id, i) => {
    const last = i === path.length - 1;
    c.fillStyle = last ? '#ffcf5540' : '#ffcf5522';
    c.fill(cellPath(id));
    c.strokeStyle = last ? gold : '#ffe6a0b0';
    c.lineWidth = (last ? 2.4 : 1.2) / z;
    c.stroke(cellPath(id));
  });
  c.restore();
  const spots = path.map((id) => {
    const { x, y } = scene.places[id - 1]!.t;
    return [X(x), Y(y - 8)] as const;
  });
  c.lineJoin = c.lineCap = 'round';
  c.beginPath();
  // After beginPath the first lineTo merely sets the starting point, so the first stop needs no
  // case of its own. The path is then stroked twice, wide and dark before narrow and gold.
  for (const [x, y] of spots) c.lineTo(x, y);
  for (const [width, color] of [
    [6.5, '#4a3206'],
    [3, gold],
  ] as const) {
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke();
  }
  const r = clamp(1.6 * z, 9, 15);
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.font = `800 ${Math.max(10, r)}px Bricolage, sans-serif`;
  spots.forEach(([x, y], i) => {
    const last = i === spots.length - 1;
    // Below scale 2 the stops in between get neither a number nor a hit box; the last one keeps
    // both.
    if (!last && z < 2) return;
    ellipse(c, x, y, r, r, last ? gold : '#17366e', last ? '#4a3206' : gold, 2);
    c.fillStyle = last ? '#221a05' : '#fff3c8';
    c.fillText(String(i + 1), x, y + 0.5);
    // The box is 8 pixels wider and higher than the disc, which gives a finger some margin.
    hits.push({ x, y, w: 2 * r + 8, h: 2 * r + 8, id: path[i]! });
  });
}

/**
 * Labels each open trail with the time it has left. The longer wording appears from scale 13 on,
 * or at once for the chosen sector.
 */
function trails({ scene, X, Y, z, clock, labels }: Stage, frame: Frame): void {
  if (z < DETAILS_FROM) return;
  const { trails: open, depots: crates } = scene.s.world;
  for (const { sector, until } of open) {
    const place = scene.places[sector - 1];
    // A trail gives way to a depot in the same sector for as long as that depot lasts, so the two
    // do not both claim the spot.
    if (!place || clock >= until || crates.some((q) => q.sector === sector && q.until > clock)) continue;
    const [x, y] = [X(place.t.x), Y(place.t.y + 9.4)];
    if (!near(frame, x, y, 90, 30)) continue;
    const short = z < 13 && sector !== scene.c.id;
    const text = `» ${short ? '' : 'Marche rapide · '}${remaining(until, clock)}`;
    labels.push({ text, x, y, size: 12, look: looks.ally, priority: 3.5, target: sector });
  }
}

/** Lands that changed hands a moment ago. */
function changes({ c, scene, X, Y, z, clock, calm, labels }: Stage, frame: Frame): void {
  if (z < DETAILS_FROM) return;
  for (const [sector, at] of scene.c.changes) {
    const place = scene.places[sector - 1];
    const age = clock - at;
    // Changes dated ahead of the clock are held back, and those older than CHANGE_SHOWN are passed
    // over.
    if (!place || age < 0 || age > CHANGE_SHOWN) continue;
    const { owner, rate } = place.t;
    const [x, y] = [X(place.t.x), Y(place.t.y)];
    if (!near(frame, x, y, 14 * z)) continue;
    const ours = !!owner && owner === scene.mine?.id;
    const color = ours ? mint : owner ? '#ffaf72' : gold;
    // The ring spreads anew every 1800 ms: at age 2700, p is 0.5, the ring is 6z wide to each side
    // and its alpha is 0.57. Calm holds it at one middling size.
    const p = calm ? 0.45 : (age % 1800) / 1800;
    c.globalAlpha = 1 - 0.86 * p;
    // Appending 40 makes an eight-digit colour of about a quarter opacity, so the colours chosen
    // above must be six-digit hex.
    ellipse(c, x, y, z * (3 + 6 * p), z * (1.6 + 4 * p), `${color}40`, color, 3);
    // Nothing is saved and restored in this loop, so the alpha must be put back by hand or
    // everything painted later would be faint.
    c.globalAlpha = 1;
    if (ours && age < 2400 && !calm) {
      const k = age / 2400;
      c.globalAlpha = 1 - k;
      for (let i = 0; i < 28; i++) {
        // The root makes confetti burst out fast and slow down: a quarter of the way through the
        // time it has gone half its distance, while the fall by 70k² has barely begun.
        const far = (38 + 68 * noise(i)) * Math.sqrt(k);
        c.fillStyle = i % 2 ? gold : mint;
        c.fillRect(x + Math.cos(2.4 * i) * far, y - 20 + Math.sin(2.4 * i) * far + 70 * k * k, 3, 6);
      }
      c.globalAlpha = 1;
    }
    const text = ours ? `⚑ ${rate} or/h de base` : owner ? 'Nouveau contrôle' : 'Terre libérée';
    const look = ours ? looks.ally : owner ? looks.foe : looks.gold;
    labels.push({ text, x, y: y + clamp(5 * z, 35, 85), size: 14, look, priority: 8.5, target: sector });
  }
}

/**
 * Points out the recommended sector with a hoop and a bobbing label. It keeps quiet while follow
 * is set or a campaign is drawn, so that one goal is shown at a time.
 */
function recommended({ c, scene, X, Y, z, t, labels }: Stage): void {
  const { recommended: id, follow, path, layer } = scene.c;
  const place = id && scene.places[id - 1];
  if (!place || z < DETAILS_FROM || follow || (path?.length && layer === 'political')) return;
  const r = clamp(4 * z, 21, 56);
  const [x, y] = [X(place.x), Y(place.y)];
  hoop(c, x, y, siteSize(scene, place, z), gold);
  const bob = 2 * Math.sin(3 * t);
  labels.push({
    text: `⚑ Cible · ${id}`,
    x,
    y: y - r - 14 + bob,
    size: 13.5,
    look: looks.gold,
    priority: 7,
    target: id,
    pointer: true,
  });
}

/**
 * Rallies are marked at every scale: below DETAILS_FROM by a bare flag, above it with the time
 * remaining.
 */
function rallies({ scene, X, Y, z, clock, labels }: Stage, frame: Frame): void {
  for (const { sector, due } of scene.s.world.rallies) {
    const place = scene.places[sector - 1];
    if (!place) continue;
    const [x, y] = [X(place.x), Y(place.y) - clamp(6 * z, 12, 78)];
    if (!near(frame, x, y, 90)) continue;
    const text = z >= DETAILS_FROM ? `Ralliement · ${remaining(due, clock)}` : '⚑';
    labels.push({ text, x, y, size: 13.5, look: looks.ally, priority: 7.5, target: sector });
  }
}

/**
 * The clock is in milliseconds. Calm stops the motion, and light drops the costlier scenery such
 * as clouds, waves and birds.
 */
interface Moment {
  clock: number;
  calm: boolean;
  light: boolean;
}

/**
 * Bundles what the painters share. Hits and labels start empty and are filled by them, so a stage
 * kept for a second overlay would gather everything twice. The time t is in seconds and wraps
 * after a day; calm pins it to 0.
 */
export function stageOf(c: Context, scene: Scene, frame: Frame, { clock, calm, light }: Moment): Stage {
  const { width, height, z } = frame;
  return {
    ...frame,
    c,
    scene,
    clock,
    calm,
    light,
    t: calm ? 0 : (clock / 1000) % 86_400,
    // The camera's map point falls in the middle of the view and z is pixels per map unit: with
    // width 800, camera x 250 and z 4, map x 300 lands at 600.
    X: (x) => width / 2 + (x - scene.c.x) * z,
    Y: (y) => height / 2 + (y - scene.c.y) * z,
    hits: [],
    labels: [],
  };
}

/** What lies over the land as still as the land itself, or nearly so. */
export function cover(stage: Stage): void {
  if (!stage.light) {
    clouds(stage);
    daylight(stage);
    ownersByNight(stage);
  }
  // Comes after clouds and daylight, so neither covers the outline.
  selection(stage);
}

/**
 * Paints the moment and answers with what can be tapped, the topmost last. `built` is 0 while the land is still empty, then 1;
 * of the sectors in view, only those of `standing` show their buildings.
 */
export function overlay(stage: Stage, frame: Frame, built: number, seen: number[], standing: number[]): HitBox[] {
  const { light } = stage;
  if (!light) {
    waves(stage);
    if (built) smoke(stage, standing);
    weather(stage);
  }
  // The order from here on is the stacking order: lit ground lies under pennants, routes and
  // armies.
  selectionGround(stage);
  if (!light) lamps(stage, standing, built);
  portal(stage, frame);
  floods(stage);
  flags(stage, seen);
  campaign(stage);
  trails(stage, frame);
  changes(stage, frame);
  recommended(stage);
  encounters(stage);
  depots(stage);
  frontier(stage);
  rallies(stage, frame);
  armies(stage);
  alarm(stage);
  if (!light) birds(stage);
  names(stage, seen);
  // The painters above merely collect their labels, so this has to follow the last of them; a
  // label pushed later would not be placed. The hits are handed back after it.
  placeLabels(stage);
  return stage.hits;
}

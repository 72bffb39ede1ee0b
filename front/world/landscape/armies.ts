/** Armies: on their way, in front of a land, or behind its walls. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import { marchInk, marchRelations } from './march-lines.ts';
import { leg, marchPosition, remaining } from '../../ground/position.ts';
import type { WorldArmy } from '../../snapshot.ts';
import { beads, cutout, gleam, spot } from './atlas.ts';
import { FOUGHT_FOR, type Look, looks, takeRoom } from './labels.ts';
import { SITES_FROM, siteSize } from './sizes.ts';
import { DETAILS_FROM, ellipse, groundRing, hoop, NAVY, near, type Stage } from './stage.ts';
import { allianceColor, type Scene } from './scene.ts';
import { gold, mint } from './tables.ts';

type Relation = ReturnType<ReturnType<typeof marchRelations>>;

/**
 * First of three neighbouring soldier cells in the sheet; train and camp add 0, 1 or 2 to it,
 * while vehicle picks among cells 0 to 2.
 */
const SOLDIER = 4;
const OWN_LIVERY = '#3672e8';
const SIGNS: Record<Relation, Look> = { ally: looks.ally, attack: looks.foe, neutral: looks.quiet };

/**
 * One relation function for each scene, built on first use. The weak keys let a replaced scene go
 * together with its entry, so a new scene object is needed for changed groups or armies to count.
 */
const relations = new WeakMap<Scene, (army: WorldArmy) => Relation>();

function relationOf(scene: Scene): (army: WorldArmy) => Relation {
  let known = relations.get(scene);
  if (!known) {
    const groups = [...scene.groups.values()];
    known = marchRelations(scene.player, scene.mine?.id, groups, scene.sites, scene.s.world.armies);
    relations.set(scene, known);
  }
  return known;
}

/** Lorry, carrier or tank: a large army is seen from afar. */
const vehicle = (count: number): number => (count < 25 ? 2 : count < 60 ? 0 : 1);

/**
 * Head counts of one sector, summed by armies over the troops standing there and drawn by camp.
 */
interface Camp {
  guards: number;
  besiegers: number;
  /** The guards are the player's own or those of friends. */
  ours: boolean;
}

/** From here on strangers' garrisons are counted; from afar their numbers would cover the map. */
const STRANGERS_FROM = 6;

function redeployment({ c, scene, X, Y, clock }: Stage, army: WorldArmy): void {
  const { redirect, panel, id } = scene.c;
  // The planned redirect is drawn only while its revision equals the army's; once the army has
  // changed, the line vanishes. This scene.c is not the stage's c, which is the drawing context.
  if (redirect?.id !== army.id || redirect.revision !== army.revision || panel !== 'focus') return;
  const at = marchPosition(army, scene.byId.get(army.player), scene.places[army.sector - 1], clock);
  const to = scene.places[id - 1];
  if (!at || !to) return;
  c.save();
  c.lineCap = 'round';
  // Round caps lengthen each dash by the line's width: the dark stroke, 6 wide, gives marks of 8
  // with gaps of 1, the gold one on top marks of 5 with gaps of 4. save and restore keep the
  // dashes from later strokes.
  c.setLineDash([2, 7]);
  c.beginPath();
  c.moveTo(X(at.x), Y(at.y));
  c.lineTo(X(to.x), Y(to.y));
  c.lineWidth = 6;
  c.strokeStyle = `${NAVY}90`;
  c.stroke();
  c.lineWidth = 3;
  c.strokeStyle = gold;
  c.stroke();
  c.restore();
}

/** Beads along the way that is left, faint ones behind. */
function way(stage: Stage, army: WorldArmy, x: number, y: number, color: string, own: boolean): void {
  const { c, scene, X, Y, z, t, ratio, width, height } = stage;
  const target = scene.places[army.sector - 1]!;
  const [from, to] = leg(army, scene.byId.get(army.player)!, target);
  const [x0, y0, x1, y1] = [X(from.x), Y(from.y), X(to.x), Y(to.y)];
  // Skipped only if both ends lie beyond the same edge, so a way that crosses the screen with both
  // ends outside is still drawn.
  if (Math.max(x0, x1) < 0 || Math.min(x0, x1) > width || Math.max(y0, y1) < 0 || Math.min(y0, y1) > height) return;
  // In steps, so that a zoom does not need new beads in each frame.
  const thick = Math.round(5 * clamp(0.42 * z, 1.6, own ? 5 : 4)) / 5;
  const concerns = own || color !== marchInk.neutral[0];
  const gap = thick * 2.7;
  if (z >= 2) {
    c.globalAlpha = 0.35;
    beads(c, [x0, y0], [x, y], gap, 0, ratio, [[0.4 * thick, color]]);
  }
  // The beads run ahead.
  c.globalAlpha = concerns ? 1 : 0.55;
  // The wider dark rim must come first: beads takes the height of its picture from the first
  // entry, and the coloured bead is painted over it.
  const rim = concerns ? [[thick / 2 + 1.3, `${NAVY}8c`] as const] : [];
  // The offset wraps at one gap, where each bead has reached the place of the next, so no jump
  // shows. With thick 2 the gap is 5.4, and at t = 1 the first bead is 10 % 5.4 = 4.6 ahead.
  beads(c, [x, y], [x1, y1], gap, (10 * t) % gap, ratio, [...rim, [thick / 2, color]]);
  c.globalAlpha = 1;
  if (own && z >= SITES_FROM && army.phase === 'out') hoop(c, x1, y1, siteSize(scene, target, z), color);
}

/** A vehicle on its way: where it is, how large, and where it goes. */
interface Column {
  x: number;
  y: number;
  r: number;
  /** Its heading, one pixel long. */
  dx: number;
  dy: number;
  color: string;
}

function arrow({ c }: Stage, { x, y, r, dx, dy, color }: Column): void {
  const [px, py] = [x + dx * 0.78 * r, y + 0.2 * r + dy * 0.52 * r];
  c.beginPath();
  // The tip lies 8 ahead and the two corners 5 to either side, since (-dy, dx) is the heading
  // turned by a right angle. Heading right, that is (px + 8, py) and (px, py ± 5).
  c.moveTo(px + dx * 8, py + dy * 8);
  c.lineTo(px - dy * 5, py + dx * 5);
  c.lineTo(px + dy * 5, py - dx * 5);
  c.closePath();
  c.lineJoin = 'round';
  c.lineWidth = 3;
  c.strokeStyle = NAVY;
  c.stroke();
  c.fillStyle = color;
  c.fill();
}

/** Dust, and up to three soldiers who keep step. */
function train({ c, t, calm, ratio }: Stage, { x, y, r, dx, dy, color }: Column, soldiers: number): void {
  if (!calm)
    for (let i = 0; i < 6; i++) {
      // Six puffs, a sixth of a cycle apart. As k goes from 0 to 1 each falls back, grows from 0.1
      // to 0.26 r and fades to nothing, which hides its return to the start.
      const k = (1.3 * t + i / 6) % 1;
      const far = r * (0.34 + 0.72 * k);
      const side = 0.12 * r * Math.sin(2.7 * i);
      const size = r * (0.1 + 0.16 * k);
      const [px, py] = [x - dx * far - dy * side, y - dy * far + dx * side + r * (0.24 - 0.16 * k)];
      spot(c, px, py, size, 0.8 * size, '#f3dfb4', 0.85 * (1 - k));
    }
  for (let i = 0; i < Math.min(3, soldiers); i++) {
    // The first two walk side by side, the third in the middle behind them.
    const far = r * (i === 2 ? 1.12 : 0.78);
    const side = r * [0.26, -0.26, 0][i]!;
    const [px, py] = [x - dx * far - dy * side, y - dy * far * 0.7 + dx * side * 0.7 + r * 0.08];
    const hop = calm ? 0 : Math.abs(Math.sin(7 * t + i)) * 2.4;
    spot(c, px, py + 0.2 * r, 0.2 * r, 0.08 * r, '#1c1830', 0.7);
    cutout(c, 'columns-map', SOLDIER + i, px, py - hop, 0.56 * r, ratio, dx < 0, color);
  }
}

function march(stage: Stage, army: WorldArmy, relation: Relation): void {
  const { c, scene, X, Y, z, t, clock, ratio, calm, labels, hits } = stage;
  const home = scene.byId.get(army.player)!;
  const target = scene.places[army.sector - 1]!;
  const at = marchPosition(army, home, target, clock)!;
  const [x, y] = [X(at.x), Y(at.y)];
  const own = army.player === scene.player;
  const color = own ? gold : marchInk[relation][0];
  // From afar, only the ways that concern the player are shown.
  if (z >= DETAILS_FROM || own || relation === 'attack') way(stage, army, x, y, color, own);
  if (z < 2) {
    // This far out a march is a dot, and the return below leaves it without label or hit area.
    if (!near(stage, x, y, 8)) return;
    const dot = own ? 5.5 : relation === 'neutral' ? 2.6 : 4;
    ellipse(c, x, y, dot, dot, color, NAVY, 1.4);
    return;
  }
  const r = clamp((own ? 4.6 : 4) * z, 20, own ? 62 : 52);
  // The margin keeps a vehicle just outside the screen, because its dust, soldiers and label may
  // still reach in.
  if (!near(stage, x, y, 2 * r + 60)) return;
  const returning = army.phase === 'return';
  const waiting = clock < army.depart;
  const goal = returning ? home : target;
  const angle = Math.atan2(goal.y - at.y, goal.x - at.x);
  // The player's vehicles wear the livery while their way, ring and arrow stay gold; that is why
  // arrow gets the column with its colour replaced.
  const column = { x, y, r, dx: Math.cos(angle), dy: Math.sin(angle), color: own ? OWN_LIVERY : color };

  groundRing(c, x, y + 0.22 * r, 0.54 * r, 0.21 * r, color, 2);
  if (!waiting) {
    // Close to its goal, the way speaks for itself.
    if (z >= 4 && Math.hypot(goal.x - at.x, goal.y - at.y) * z > 1.4 * r) arrow(stage, { ...column, color });
    // The vehicle stands for one of the army, so a lone soldier has nobody walking behind, and
    // from four on there are three.
    if (z >= 5) train(stage, column, army.count - 1);
  }
  // The id shifts the phase, so that neighbouring vehicles don't bob in step.
  const bob = waiting || calm ? 0 : 0.8 * Math.sin(8 * t + army.id);
  spot(c, x, y + 0.24 * r, 0.5 * r, 0.18 * r, '#1c1830', 0.75);
  cutout(c, 'columns-map', vehicle(army.count), x, y + bob, r * 1.12, ratio, column.dx < 0, column.color);

  const id = own && army.canRedirect ? { army: army.id, sector: army.sector } : army.sector;
  // At least 40 each way, so a small vehicle can still be hit. Pushed before the return below, so
  // strangers without a label have it too.
  hits.push({ x, y, w: Math.max(40, r), h: Math.max(40, r), id });
  // The last number stays just under the priority of the march's own label below: 9.45 against
  // 9.5, and 8.75 against 8.8.
  if (own || relation === 'attack') labels.push(takeRoom(x, y, 0.42 * r, 0.36 * r, own ? 9.45 : 8.75));
  if (!own && z < 8 && relation !== 'attack') return;
  const word = waiting ? 'Départ' : returning ? 'Retour' : 'Arrivée';
  labels.push({
    text: `${relation === 'attack' ? 'Attaque · ' : ''}${word} ${remaining(waiting ? army.depart : army.due, clock)}`,
    x,
    y: y - 0.62 * r - 10,
    // The player's own city, which it leaves, has its name below.
    elsewhere: [y + 0.62 * r + 10, ...(own ? [y - r - 26] : [])],
    size: own ? 13.5 : 12,
    look: own ? looks.own : SIGNS[relation],
    priority: own ? 9.5 : relation === 'attack' ? 8.8 : 2.5,
    target: id,
  });
}

/**
 * Guards stand to the left of the place and besiegers to the right, each `out` pixels away, so
 * both fit when a sector has both.
 */
function camp(stage: Stage, sector: number, { guards, besiegers, ours }: Camp): void {
  const { c, scene, X, Y, z, t, ratio, calm, labels } = stage;
  const place = scene.places[sector - 1]!;
  const [qx, qy] = [X(place.x), Y(place.y)];
  if (!near(stage, qx, qy, 90)) return;
  const out = clamp(4.6 * z, 12, 70);
  const color = ours ? '#2fbf9c' : allianceColor(scene, place.t.owner);
  // Strangers who only stand guard become soldiers later than the player's own.
  if (z < 2 || (z < DETAILS_FROM && !ours && !besiegers)) {
    // One dot stands for the whole camp, and a siege decides its colour before the guards do.
    ellipse(c, qx - out, qy, 3.2, 3.2, besiegers ? '#ff9064' : ours ? mint : color, NAVY, 1.2);
    return;
  }
  const size = clamp(3.4 * z, 18, 42);
  const troop = (x: number, color: string, left: boolean): void => {
    // Listed from the back to the front: the third soldier stands lowest and is drawn last, over
    // the other two.
    for (const [i, dx, dy] of [
      [0, -0.42, -0.1],
      [1, 0.42, -0.06],
      [2, 0, 0.12],
    ] as const) {
      const [sx, sy] = [x + dx * size, qy - size * 0.34 + dy * size];
      spot(c, sx, sy + 0.42 * size, 0.34 * size, 0.13 * size, '#1c1830', 0.7);
      cutout(c, 'columns-map', SOLDIER + i, sx, sy, size, ratio, left, color);
    }
  };
  const sign = (text: string, x: number, look: Look, priority: number): void =>
    void labels.push({ text, x, y: qy + size * 0.5, size: 12, look, priority, target: sector });
  if (guards) {
    // They wear the colour of the flag that they guard.
    troop(qx - out, color, false);
    if (z >= (ours ? 3.5 : STRANGERS_FROM))
      sign(`Garde ${guards}`, qx - out, ours ? looks.ally : looks.quiet, ours ? 6.5 : 2.4);
  }
  if (!besiegers) return;
  const u = qx + out;
  troop(u, '#f0603a', true);
  labels.push(takeRoom(u, qy - 0.34 * size, 0.8 * size, 0.55 * size, FOUGHT_FOR));
  // Shots fly towards the walls.
  const f = calm ? 0.5 : (1.1 * t + sector * 0.37) % 1;
  // The sine lifts the shot into an arc: 0.4 of size above the place at both ends, 0.9 halfway.
  gleam(c, u + (qx - u) * f, qy - size * 0.4 - size * 0.5 * Math.sin(Math.PI * f), size * 0.3, '#ffd060');
  if (f > 0.78) gleam(c, qx, qy - size * 0.5, size * 0.75, '#ff8a3a', 1 - (f - 0.78) * 3);
  if (z >= 3.5) sign(`Siège ${besiegers}`, u, looks.foe, 6.5);
}

/**
 * Marches are drawn as the loop meets them, while standing troops are only added up by sector. The
 * camps follow after the loop, when their sums are complete, and so lie over the marches.
 */
export function armies(stage: Stage): void {
  const { c, scene, X, Y, z, t, calm } = stage;
  const relation = relationOf(scene);
  const camps = new Map<number, Camp>();
  for (const army of scene.s.world.armies) {
    const to = scene.places[army.sector - 1];
    // Soldiers who hold a stronghold for nobody have no city.
    if (!to || (army.player && !scene.byId.has(army.player))) continue;
    redeployment(stage, army);
    // Rallying armies are neither drawn nor counted, but their planned redirect has already been
    // shown above.
    if (army.phase === 'rally') continue;
    if (army.phase === 'out' || army.phase === 'return') {
      march(stage, army, relation(army));
      continue;
    }
    if (army.phase === 'siege' && army.player === scene.player) {
      // The ring widens from 1 to 1.6 times its size while its opacity falls from 1 to 0.1, then
      // starts again.
      const p = calm ? 0.5 : (0.6 * t) % 1;
      const r = clamp(5 * z, 24, 72) * (1 + 0.6 * p);
      c.globalAlpha = 1 - 0.9 * p;
      ellipse(c, X(to.x), Y(to.y) + 0.16 * r, r, 0.5 * r, null, '#ff9064', 3);
      c.globalAlpha = 1;
    }
    let group = camps.get(army.sector);
    if (!group) camps.set(army.sector, (group = { guards: 0, besiegers: 0, ours: false }));
    // Whatever is left here and isn't a guard counts as a besieger; a new phase would land there
    // too unless it is handled above.
    group[army.phase === 'guard' ? 'guards' : 'besiegers'] += army.count;
    // One allied guard is enough and the flag stays set; besiegers never set it, even the player's
    // own.
    group.ours ||= army.phase === 'guard' && relation(army) === 'ally';
  }
  for (const [sector, group] of camps) camp(stage, sector, group);
}

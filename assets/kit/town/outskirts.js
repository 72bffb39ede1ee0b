/**
 * The twelve districts outside the walls. Each is drawn once and wears three states: lost to the Varrow, restored, splendid.
 * A state is a set of paints; what is lost also leans, and thorns grow over it.
 */
import { goldenDome, orbit, tower, walls } from '../building.js';
import { star } from './monuments.js';
import { egg } from '../../studio/fields.js';
import { random } from '../../studio/numbers.js';
import { mix, P, tone } from '../../studio/palette.js';
import { barrel, bed, crate, dish, flag, lamp, tent, cog } from '../things.js';
import { bush, pine, tree } from '../nature.js';
import { person } from '../people.js';

/**
 * With restored at 0, the order of the numbers matters: tests for state > LOST cover both restored
 * and splendid, and a plain truth test on the state in district tells splendid from restored.
 */
const LOST = -1;
const SPLENDID = 1;
/**
 * Burnt paints are mixed towards this colour, and lost districts also use it plain for dead
 * banners and lights.
 */
const ASH = '#5d5560';

/** The paints of a state; `accent` is the district's own colour. */
function paints(state, accent) {
  if (state === LOST) {
    // Accepts either a plain colour or a paint object, since a string has no colour field and
    // falls through to itself. Only the colour is passed on, so glow and other surface settings
    // are dropped.
    const burnt = (paint) => mix(paint.colour ?? paint, ASH, 0.62);
    const dark = '#3a3340';
    // Both returns must offer the same keys, because the sites read them without checking.
    // Windows, cool panes and lamps share one dark colour here, so nothing in a lost district
    // appears lit.
    return {
      state,
      wall: burnt(P.cream),
      stone: burnt(P.stone),
      roof: burnt(accent),
      trim: burnt(P.wood),
      metal: burnt(P.steel),
      wood: burnt(P.wood),
      leaf: '#6d6a52',
      window: dark,
      cool: dark,
      light: dark,
      water: '#5b6a58',
    };
  }
  // Splendid differs from restored in walls, stone, trim, metal and light; roof, wood, leaf,
  // windows and water stay as they are.
  const rich = state === SPLENDID;
  return {
    state,
    wall: rich ? P.ivory : P.cream,
    stone: rich ? P.pearl : P.stone,
    roof: accent,
    trim: rich ? P.gold : P.wood,
    metal: rich ? P.gold : P.steel,
    wood: P.wood,
    leaf: P.lightLeaf,
    window: P.window,
    cool: P.coolWindow,
    light: rich ? P.wonder : P.lamp,
    water: { colour: '#4fc4dc', glow: 0.12, rough: 0.12 },
  };
}

/** Round ground in the look of a state; returns its height. */
function plot(m, state) {
  if (state === LOST) {
    m.drum(0, 0, 0, 1.36, 0.09, '#6a5f58', { sides: 22 });
    // Scorched patches wind outward in steps of 2.4 radians, from 0.4 to 1.04 off the centre, so
    // they scatter without a visible pattern.
    for (let i = 0; i < 9; i++)
      m.drum(
        Math.sin(i * 2.4) * (0.4 + i * 0.08),
        0.08,
        Math.cos(i * 2.4) * (0.4 + i * 0.08),
        0.2 + (i % 3) * 0.08,
        0.012,
        '#564c4e',
        { sides: 9, bevel: 0 },
      );
    // The top of the bare disc. Lost ground is lower than the 0.15 of the other states, so sites
    // must build from the returned height and not from a constant.
    return 0.09;
  }
  m.drum(0, 0, 0, 1.36, 0.1, state === SPLENDID ? P.navy : P.darkStone, { sides: 40 });
  m.drum(0, 0.08, 0, 1.28, 0.07, state === SPLENDID ? '#dcd8cf' : P.grass, { sides: 40 });
  if (state === SPLENDID) m.ring(0, 0.15, 0, 1.25, 0.035, P.gold, { sides: 48 });
  // The upper drum starts at 0.08 and is 0.07 high. Restored and splendid share this height, so a
  // district does not jump when it is improved.
  return 0.15;
}

/** Thorned roots, amber sacs and rubble of a place that the Varrow hold. */
function infest(m, y, seed) {
  // All the scatter below draws on this one sequence in turn. Adding, removing or reordering a
  // call to next changes everything drawn after it.
  const next = random(seed);
  for (let i = 0; i < 6; i++) {
    // Six steps of 1.05 radians go once around the plot, and the random part shifts each root by
    // less than one step.
    const a = i * 1.05 + next();
    let from = [Math.sin(a) * 1.2, y, Math.cos(a) * 1.2];
    // Three pieces make a root that climbs inward from the rim: radii 1.05, 0.73 and 0.41, with
    // the height rising by 0.34 a piece plus a little chance.
    for (let k = 0; k < 3; k++) {
      const r = 1.05 - k * 0.32;
      const to = [Math.sin(a + k * 0.35) * r, y + 0.18 + k * 0.34 + next() * 0.16, Math.cos(a + k * 0.35) * r];
      // A piece ends at nearly the thickness with which the next begins, 0.062 against 0.063, so
      // the root looks like one tapering stem.
      m.beam(from, to, 0.085 - k * 0.022, P.varrow, { end: 0.062 - k * 0.022, sides: 7 });
      // The first joint, near the ground, gets no thorn. The factor 57 turns the angle from
      // radians into the degrees that turn expects.
      if (k) m.at(...to, { turn: a * 57, roll: 40 }, () => m.cone(0, 0, 0, 0.035, 0.17, P.bone, { sides: 4 }));
      // The next piece starts where this one ended; without this step all three would spring from
      // the rim.
      from = to;
    }
  }
  for (let i = 0; i < 4; i++) {
    const a = i * 1.7 + next() * 2;
    m.ball(Math.sin(a) * 0.95, y + 0.1, Math.cos(a) * 0.95, 0.1 + next() * 0.07, P.amber, { glow: 0.5 });
  }
  // The rubble stays at z from 0.5 to 1.05, on one side of the plot, instead of all around it.
  for (let i = 0; i < 7; i++)
    m.rock((next() - 0.5) * 2, y + 0.05, 0.5 + next() * 0.55, 0.08 + next() * 0.08, '#7d7470', i, { lumps: 0 });
}

/** A house of the district, with windows that are lit, or dark when lost. */
function hall(m, x, y, z, w, h, d, c, roof = 'gable', pitch = 0.42) {
  // The roof and windows below hang on what walls returns: its top height and its left and right
  // faces.
  const house = walls(m, x, y, z, w, h, d, c.wall, { plinth: c.stone });
  // Roofs start 0.02 below the wall top, so no gap shows between them. A name other than gable,
  // hip or flat draws no roof at all.
  if (roof === 'gable') m.gable(x, house.top - 0.02, z, w + 0.22, pitch, d + 0.22, c.roof);
  if (roof === 'hip') m.hip(x, house.top - 0.02, z, w + 0.24, pitch, d + 0.24, c.roof, { flat: 0.25 });
  if (roof === 'flat') m.box(x, house.top - 0.02, z, w + 0.1, 0.09, d + 0.1, c.roof, { bevel: 0.03 });
  if (c.state === SPLENDID && roof !== 'flat') {
    const peak = house.top + pitch;
    // A gable has a ridge along z with an ornament at both ends, while a hip has a single peak in
    // the middle.
    const ends = roof === 'gable' ? [-d / 2 - 0.08, d / 2 + 0.08] : [0];
    // The gold ridge needs two ends, so a hip roof skips it.
    if (ends.length > 1) m.beam([x, peak + 0.02, z + ends[0]], [x, peak + 0.02, z + ends[1]], 0.045, P.gold);
    for (const end of ends) {
      m.cone(x, peak, z + end, 0.055, 0.24, P.gold, { sides: 7 });
      m.ball(x, peak + 0.25, z + end, 0.045, P.wonder, { sides: 10 });
    }
    m.box(x, house.top - 0.05, z, w + 0.12, 0.07, d + 0.12, P.gold, { bevel: 0.02 });
  }
  // Panes are at most 0.28 high and otherwise 45 percent of the wall: a wall of 0.42 gets panes of
  // 0.189, so they fit low houses too.
  const pane = { pane: c.window, h: Math.min(0.28, h * 0.45), w: 0.19 };
  // Added to the returned house so that a site can choose the number of windows per face in the
  // same statement. A count of 0 leaves that face bare, and the house is returned again for
  // further use.
  house.windowsBoth = (left, right) => {
    if (left) house.left.windows(left, h * 0.34, pane);
    if (right) house.right.windows(right, h * 0.34, pane);
    return house;
  };
  return house;
}

/**
 * One drawing function per district, called with the builder, the ground height and the paints of
 * the state. The position here is the district's number: it must match the list of accents, and
 * district also tests for one of these numbers.
 */
const SITES = [
  function waterTower(m, y, c) {
    // The signs place four legs that lean inward, from 0.52 off the centre at the ground to 0.38
    // at 1.05, just inside the platform that starts at 1.
    for (const [sx, sz] of [
      [-1, -1],
      [1, -1],
      [-1, 1],
      [1, 1],
    ])
      m.beam([sx * 0.52, y, sz * 0.52], [sx * 0.38, y + 1.05, sz * 0.38], 0.055, c.metal);
    for (const side of [-1, 1]) m.beam([-0.5 * side, y + 0.1, 0.5], [0.4 * side, y + 0.95, 0.4], 0.025, c.metal);
    m.drum(0, y + 1, 0, 0.64, 0.08, c.trim, { sides: 20 });
    m.drum(0, y + 1.07, 0, 0.58, 0.72, c.wall, { sides: 20 });
    for (const up of [0.16, 0.56]) m.ring(0, y + 1.07 + up, 0, 0.59, 0.035, c.roof, { sides: 36 });
    m.cone(0, y + 1.78, 0, 0.7, 0.42, c.roof, { sides: 18 });
    m.ball(0, y + 2.22, 0, 0.06, c.trim);
    m.drum(0, y, 0, 0.11, 1.05, c.metal, { sides: 10 });
    // A drop shape pushed right through the tank: 1.24 thick against a width of 1.16, so it stands
    // out a little on two opposite sides. The group sits at height 0, which is why the outline
    // itself contains y.
    m.at(0, 0, 0, { turn: 45 }, () =>
      m.plate(
        [
          [-0.1, y + 1.32],
          [0, y + 1.58],
          [0.1, y + 1.32],
          [0, y + 1.2],
        ],
        1.24,
        c.water,
        { bevel: 0.01 },
      ),
    );
    hall(m, 0.88, y, 0.35, 0.5, 0.42, 0.5, c, 'gable', 0.24).windowsBoth(1, 1);
    m.drum(-0.2, y, 0.95, 0.25, 0.12, c.stone, { sides: 14 });
    m.drum(-0.2, y + 0.1, 0.95, 0.2, 0.03, c.water, { sides: 14 });
  },
  function refugeeStation(m, y, c) {
    const station = hall(m, -0.3, y, -0.45, 1.5, 0.62, 0.85, c, 'hip', 0.42);
    station.windowsBoth(3, 2);
    m.box(0.05, y, 0.3, 2, 0.08, 0.4, c.stone, { bevel: 0.02 });
    for (const x of [-0.75, 0, 0.75]) m.drum(x, y, 0.36, 0.035, 0.72, c.trim, { sides: 8 });
    m.at(0, y + 0.7, 0.24, { pitch: 12 }, () => m.box(0, 0, 0, 1.95, 0.05, 0.6, c.roof, { bevel: 0.015 }));
    for (const side of [-1, 1]) m.box(0, y, 0.68 + side * 0.1, 2.1, 0.04, 0.035, c.metal, { bevel: 0 });
    /* A railcar that brings people home. */
    m.at(0.45, y + 0.08, 0.68, () => {
      m.box(0, 0, 0, 0.95, 0.36, 0.36, c.roof, { bevel: 0.06 });
      // The window band is 0.02 larger than the car in length and depth, so it shows around the
      // body instead of being hidden in it.
      m.box(0, 0.16, 0, 0.97, 0.13, 0.38, c.cool, { bevel: 0.02 });
      m.box(0, 0.34, 0, 0.9, 0.06, 0.34, c.wall, { bevel: 0.02 });
    });
    tower(m, -0.95, y, -0.1, 0.17, 1.15, c.wall, c.roof, { pitch: 0.36, windows: false });
    // The outer turn picks the direction, the inner step moves out to the tower's radius of 0.17,
    // and the pitch of 90 stands the disc on edge as a dial.
    m.at(-0.95, y + 0.95, -0.1, { turn: 45 }, () =>
      m.at(0, 0, 0.17, { pitch: 90 }, () => m.drum(0, 0, 0, 0.12, 0.04, P.white, { sides: 14 })),
    );
    if (c.state > LOST) tent(m, -0.72, y, 0.72, 0.4, 0.36, 0.34, P.canvas, c.roof, 0);
  },
  function fieldClinic(m, y, c) {
    hall(m, -0.2, y, -0.3, 1.35, 0.7, 1.2, c, 'gable', 0.5).windowsBoth(2, 2);
    const porch = walls(m, -0.2, y, 0.45, 0.6, 0.8, 0.35, c.wall);
    m.gable(-0.2, porch.top - 0.02, 0.45, 0.78, 0.3, 0.45, c.roof);
    // Even a lost clinic keeps its cross, but in a faded colour.
    porch.left.cross(0, 0.62, 0.24, c.state === LOST ? '#8a6a66' : P.coral);
    porch.left.door(0, { w: 0.26, h: 0.4, paint: c.roof, step: false });
    if (c.state > LOST) {
      bed(m, 0.9, y, 0.25);
      m.at(0.95, y, -0.45, () => m.drum(0, 0, 0, 0.28, 0.02, P.white, { sides: 20 }));
      m.box(0.95, y + 0.02, -0.45, 0.34, 0.012, 0.1, P.coral, { bevel: 0 });
      // The second bar is 0.014 high against 0.012 for the first. With equal tops the two surfaces
      // would flicker where they cross.
      m.box(0.95, y + 0.02, -0.45, 0.1, 0.014, 0.34, P.coral, { bevel: 0 });
    }
    flag(m, -0.95, y, 0.6, 0.95, c.roof, 0.8);
  },
  function hangingGardens(m, y, c) {
    // Three tiers, each 0.48 above the last and narrower. The index gives the height and the value
    // the radius, so the leaf beds and plants below follow both.
    for (const [i, r] of [1.05, 0.78, 0.5].entries()) {
      m.drum(0, y + i * 0.48, 0, r, 0.46, c.wall, { top: r * 0.97, sides: 8 });
      m.drum(0, y + 0.44 + i * 0.48, 0, r * 1.03, 0.07, c.trim, { sides: 8 });
      m.drum(0, y + 0.5 + i * 0.48, 0, r * 0.96, 0.03, c.leaf, { sides: 8 });
      m.around(0, y + 0.5 + i * 0.48, 0, 8, (k) => {
        bush(m, 0, 0, r * 0.84, 0.12, k % 2 ? c.leaf : tone(c.leaf, 0.8), k);
        // Flowers need a living district. The colours go by k modulo 3 while the bushes alternate
        // by 2, so the pairing varies around the tier.
        if (c.state > LOST) m.ball(0.07, 0.16, r * 0.9, 0.045, [P.coral, '#ffd36a', P.white][k % 3], { sides: 9 });
        // Greenery hanging over the edge: the box starts 0.24 below the planted surface and ends
        // just under it.
        m.box(0, -0.24, r * 0.98, 0.07, 0.22, 0.04, tone(c.leaf, 0.9), { bevel: 0.02 });
      });
      m.around(
        0,
        y + 0.1 + i * 0.48,
        0,
        4,
        () =>
          m.plate(
            [
              [-0.09, 0],
              [0.09, 0],
              [0.09, 0.16],
              [0, 0.25],
              [-0.09, 0.16],
            ],
            2 * r * 0.965,
            c.window,
            { bevel: 0 },
          ),
        0,
      );
    }
    // The top tier carries a full tree, or a bare leaning trunk when the district is lost.
    if (c.state > LOST) tree(m, 0, y + 1.45, 0, 0.8, P.leaf, 4);
    else m.beam([0, y + 1.4, 0], [0.12, y + 2, 0.05], 0.06, c.wood, { end: 0.02 });
    m.at(0, y, 0, { turn: 45 }, () => m.box(0, 0, 0.95, 0.16, 1, 0.1, c.water, { bevel: 0.02 }));
  },
  function prismMine(m, y, c) {
    // Centres lie at 0.35 of the rock's vertical radius, so much of each rock is buried and it
    // looks like part of a hillside.
    for (const [x, z, r, h, i] of [
      [-0.35, -0.4, 0.62, 0.95, 1],
      [0.4, -0.55, 0.5, 0.7, 2],
      [-0.75, 0.15, 0.36, 0.5, 3],
    ])
      m.rock(x, y + h * 0.35, z, [r, h, r], c.state === LOST ? '#6d6470' : '#8f8a9c', i + 3, { jagged: 0.3 });
    // Three colours in both states, because the crystals and the ore in the cart pick them by
    // index 0 to 2.
    const gems = c.state === LOST ? ['#6d5f80', '#6d5f80', '#5f6b80'] : ['#b884ff', P.wonder, '#ff8ac0'];
    // Position, lean, size and colour index of the crystals. When lost they are drawn with glow
    // and night set to 0, so they stay dull after dusk too.
    for (const [x, up, z, roll, size, i] of [
      [0.05, 0.8, -0.1, -10, 1.2, 0],
      [-0.6, 0.85, -0.1, 25, 0.9, 1],
      [0.62, 0.6, -0.25, -35, 1, 2],
      [-0.2, 1.15, -0.45, 5, 1.1, 1],
      [0.85, 0.05, 0.1, -20, 0.8, 0],
    ])
      m.at(x, y + up, z, { roll, pitch: 12 }, () =>
        m.crystal(0, 0, 0, 0.12 * size, 0.55 * size, gems[i], c.state === LOST ? { glow: 0, night: 0 } : {}),
      );
    // A dark block stands in for the tunnel mouth. Its front is at z 0.35, and the timber frame
    // just before it at 0.36 covers the edges.
    m.box(-0.12, y, 0.2, 0.52, 0.5, 0.3, '#2f2834', { bevel: 0.02 });
    for (const side of [-1, 1])
      m.beam([-0.12 + side * 0.28, y, 0.36], [-0.12 + side * 0.28, y + 0.56, 0.36], 0.05, c.trim);
    m.box(-0.12, y + 0.54, 0.36, 0.72, 0.09, 0.1, c.trim, { bevel: 0.02 });
    for (const side of [-1, 1]) m.box(-0.12 + side * 0.1, y, 0.75, 0.03, 0.03, 0.9, c.metal, { bevel: 0 });
    m.at(-0.12, y + 0.05, 0.75, () => {
      m.box(0, 0, 0, 0.32, 0.2, 0.36, c.metal, { bevel: 0.03 });
      // The remainder by 2 sets the ore in two columns at x -0.06 and 0.06, while z advances by
      // 0.07 to fill the cart's length.
      for (let i = 0; i < 4; i++)
        m.rock((i % 2) * 0.12 - 0.06, 0.22, i * 0.07 - 0.1, 0.07, gems[i % 3], i, {
          lumps: 0,
          glow: c.state === LOST ? 0 : 0.2,
        });
    });
    hall(m, 0.75, y, 0.55, 0.5, 0.42, 0.45, c, 'gable', 0.24).windowsBoth(1, 1);
  },
  function summitAntenna(m, y, c) {
    for (const [x, z, r, h, i] of [
      [0, -0.1, 0.95, 0.85, 1],
      [0.5, 0.3, 0.55, 0.5, 2],
      [-0.6, 0.3, 0.5, 0.45, 3],
    ])
      m.rock(x, y + h * 0.25, z, [r, h, r], c.state === LOST ? '#6f6870' : '#a3a8b4', i + 6, { jagged: 0.25 });
    m.rock(0, y + 0.75, -0.12, [0.55, 0.3, 0.52], c.state === LOST ? '#8a8690' : P.white, 12, { jagged: 0.2 });
    // Four struts start at the corners of a square on the peak and meet in one point at 2.35, just
    // under the beacon.
    for (const [sx, sz] of [
      [-1, -1],
      [1, -1],
      [-1, 1],
      [1, 1],
    ])
      m.beam([sx * 0.2, y + 0.9, -0.12 + sz * 0.2], [0, y + 2.35, -0.12], 0.028, c.roof);
    // Hoops shrink with height to follow the narrowing mast: radius 0.1725 at 1.25, 0.12 at 1.6
    // and 0.0675 at 1.95.
    for (const up of [1.25, 1.6, 1.95]) m.ring(0, y + up, -0.12, 0.2 * (2.4 - up) * 0.75, 0.018, c.roof);
    m.ball(0, y + 2.4, -0.12, 0.08, c.state === LOST ? ASH : P.coral, { glow: c.state === LOST ? 0 : 0.6, night: 2 });
    dish(m, 0.34, y + 0.95, 0.2, 0.75, 60, c.wall, c.roof);
    // The second dish is what the splendid state adds to this site.
    if (c.state === SPLENDID) dish(m, -0.42, y + 0.85, 0.2, 0.7, 20, c.wall, c.roof);
    hall(m, 0.6, y + 0.1, 0.75, 0.5, 0.4, 0.42, c, 'gable', 0.26).windowsBoth(1, 1);
    if (c.state > LOST)
      for (const [x, z] of [
        [-0.95, 0.5],
        [-0.7, 0.85],
        [1.05, -0.3],
      ])
        pine(m, x, y, z, 0.5);
  },
  function rapidsPlant(m, y, c) {
    m.box(-0.2, y, -0.55, 1.9, 0.85, 0.35, c.stone, { shade: 0.3 });
    m.box(-0.2, y + 0.83, -0.55, 2, 0.08, 0.45, c.trim, { bevel: 0.02 });
    for (const x of [-0.8, -0.2, 0.4]) {
      // Water sheets lie against the front of the dam, which is at z -0.375, and foam is added at
      // their feet if the plant is running.
      m.box(x, y + 0.1, -0.36, 0.34, 0.62, 0.06, c.water, { bevel: 0.02 });
      if (c.state > LOST) m.ball(x, y + 0.12, -0.22, [0.22, 0.1, 0.13], P.white);
    }
    // Raised by 0.005 so its underside does not share a plane with the ground.
    m.drum(-0.2, y + 0.005, 0.25, 0.85, 0.025, c.water, { sides: 26 });
    m.box(-0.2, y + 0.85, -0.75, 1.8, 0.04, 0.35, c.water, { bevel: 0 });
    const house = hall(m, 0.85, y, 0.15, 0.6, 0.66, 0.85, c, 'hip', 0.3);
    house.windowsBoth(1, 2);
    // The quarter turn lays the wheel against the side of the house, whose wall is at x 0.85 - 0.3
    // = 0.55.
    m.at(0.48, y + 0.32, 0.25, { turn: 90 }, () => cog(m, 0, 0, 0, 0.36, c.wood, { teeth: 10, thick: 0.16 }));
    for (const x of [-0.75, -0.45]) {
      m.drum(x, y, 0.95, 0.08, 0.3, c.metal, { sides: 10 });
      m.ball(x, y + 0.34, 0.95, 0.06, c.light, { sides: 10 });
    }
  },
  function airshipDock(m, y, c) {
    m.drum(-0.45, y, -0.2, 0.28, 1.35, c.wall, { top: 0.2, sides: 10 });
    m.drum(-0.45, y + 1.33, -0.2, 0.42, 0.08, c.trim, { sides: 12 });
    m.cone(-0.45, y + 1.4, -0.2, 0.2, 0.3, c.roof, { sides: 10 });
    hall(m, 0.7, y, 0.55, 0.65, 0.42, 0.6, c, 'gable', 0.26).windowsBoth(1, 1);
    const wreck = c.state === LOST;
    // One group holds hull, hoops, cabin and fins, so the wreck sinks from 1.85 to 0.55 and tilts
    // as a whole.
    m.at(0.35, y + (wreck ? 0.55 : 1.85), -0.3, { turn: 45, roll: wreck ? -14 : 0 }, () => {
      m.ball(0, 0, 0, [0.95, wreck ? 0.28 : 0.4, 0.4], c.state === SPLENDID ? P.coral : c.wall, { sides: 26 });
      // Hoop radii follow the hull's oval outline: the middle one is 0.41, and those at 0.5 shrink
      // by the root of 1 - (0.5 / 0.95) squared, about 0.85, to 0.35. The wreck starts from 0.3
      // because its hull is flatter.
      for (const x of [-0.5, 0, 0.5])
        m.at(x, 0, 0, { turn: 90 }, () =>
          m.ring(0, 0, 0, (wreck ? 0.3 : 0.41) * Math.sqrt(1 - (x / 0.95) ** 2), 0.025, c.trim, { upright: true }),
        );
      m.box(0, wreck ? -0.4 : -0.58, 0, 0.62, 0.2, 0.22, c.wood, { bevel: 0.05 });
      m.box(0, wreck ? -0.32 : -0.5, 0.02, 0.5, 0.08, 0.23, c.cool, { bevel: 0.02 });
      // The same fin drawn twice, the second a quarter turn about the hull's long axis, makes a
      // cross-shaped tail.
      for (const roll of [0, 90])
        m.at(-0.88, 0, 0, { pitch: roll }, () =>
          m.plate(
            [
              [0.1, 0.12],
              [-0.25, 0.4],
              [-0.3, 0],
              [-0.25, -0.4],
              [0.1, -0.12],
            ],
            0.05,
            c.roof,
            { bevel: 0.01 },
          ),
        );
    });
    // Drawn outside the ship's group, in site coordinates. Moving the ship means moving the far
    // end of this rope too, and a wreck has none.
    if (!wreck) m.beam([-0.45, y + 1.65, -0.2], [-0.2, y + 1.8, 0.2], 0.012, P.rope);
    crate(m, -0.3, y, 0.85, 0.26, 20, c.wood);
    crate(m, 0, y, 0.95, 0.22, 50, c.wood);
  },
  function sunriseArena(m, y, c) {
    // Radius, base height and wall height of the two tiers. The profile rises up the outer wall
    // and slopes down again towards the middle, which forms the stands.
    for (const [r, up, h] of [
      [1.12, 0, 0.5],
      [0.98, 0.48, 0.35],
    ])
      m.lathe(
        0,
        y + up,
        0,
        [
          [r * 0.72, 0],
          [r, 0],
          [r, h],
          [r * 0.86, h],
          [r * 0.72, 0.02],
        ],
        c.wall,
        { sides: 28 },
      );
    m.ring(0, y + 0.83, 0, 0.92, 0.045, c.trim, { sides: 48 });
    m.around(0, y, 0, 16, (i) => {
      m.plate(
        [
          [-0.09, 0.08],
          [0.09, 0.08],
          [0.09, 0.28],
          [0, 0.37],
          [-0.09, 0.28],
        ],
        0.04,
        c.window,
        { bevel: 0 },
      );
      // Moved out to 1.12, the outer radius of the lower tier, so the windows lie on its wall.
      m.at(0, 0.08, 1.12, () =>
        m.plate(
          [
            [-0.09, 0],
            [0.09, 0],
            [0.09, 0.2],
            [0, 0.29],
            [-0.09, 0.2],
          ],
          0.04,
          c.window,
          { bevel: 0 },
        ),
      );
      // Every fourth of the sixteen places carries a flag. Of these four, numbers 0 and 8 take the
      // roof paint and 4 and 12 take teal, or ash when lost.
      if (i % 4 === 0) flag(m, 0, 0.8, 0.95, 0.5, i % 8 === 0 ? c.roof : c.state === LOST ? ASH : P.teal, 0.55);
    });
    m.drum(0, y, 0, 0.82, 0.05, c.state === LOST ? '#7a6a5c' : '#e4c890', { sides: 28 });
    if (c.state > LOST) {
      m.ring(0, y + 0.06, 0, 0.45, 0.02, P.white);
      person(m, -0.15, y + 0.05, 0.1, P.teal, 60, { hat: 'helmet', holds: 'spear' });
      person(m, 0.2, y + 0.05, -0.1, P.coral, -120, { hat: 'helmet', holds: 'spear' });
    }
    // Turned to the far side and moved out to the rim, then turned back by 180 so that the emblem
    // faces the arena.
    m.at(0, y + 0.95, 0, { turn: 225 }, () =>
      m.at(0, 0, 0.95, { turn: 180 }, () => {
        // Nine points with a fairly wide inner radius of 0.27 against 0.42 make short rays, a sun
        // and not a sharp star.
        m.plate(star(0.42, 0.27, 9), 0.1, c.state === LOST ? ASH : '#ffc94a', {
          bevel: 0.03,
          glow: c.state === LOST ? 0 : 0.2,
          night: 1.2,
        });
      }),
    );
  },
  function shipyard(m, y, c) {
    m.drum(0.25, y + 0.002, 0.25, 1, 0.03, c.water, { sides: 26 });
    hall(m, -0.55, y, -0.65, 1.15, 0.6, 0.7, c, 'gable', 0.36).windowsBoth(2, 1);
    m.box(-0.45, y, 0.25, 0.32, 0.13, 1.1, c.wood, { bevel: 0.02 });
    // Hull, deck, cabin, mast and sail share this group, so the lost ship lists by 22 degrees in
    // one piece.
    m.at(0.35, y + 0.1, 0.3, { turn: 90, roll: c.state === LOST ? 22 : 0 }, () => {
      // The larger of two distances keeps only what lies inside both shapes: an egg, and
      // everything below 0.24. That slices the egg flat, and the deck, from 0.2 to 0.24, closes
      // the cut.
      const hull = (px, py, pz) => Math.max(egg(px, py, pz, 0, 0.18, 0, 0.27, 0.28, 0.85), py - 0.24);
      m.body(hull, [-0.4, -0.2, -1], [0.4, 0.3, 1], 0.035, c.wood, { shade: 0.3 });
      m.box(0, 0.2, 0, 0.4, 0.04, 1.15, c.state === LOST ? '#6a5848' : P.plank, { bevel: 0.01 });
      m.box(0, 0.24, -0.45, 0.3, 0.2, 0.3, c.wall, { bevel: 0.03 });
      // A lost ship keeps a stump of 0.5 instead of the full mast, and the sail below is left out
      // with it.
      m.drum(0, 0.2, 0.1, 0.03, c.state === LOST ? 0.5 : 1.15, c.trim, { sides: 8 });
      if (c.state > LOST)
        m.at(0, 0.42, 0.12, { turn: 90 }, () =>
          m.plate(
            [
              [-0.05, 0],
              [-0.05, 0.85],
              [-0.62, 0.05],
            ],
            0.03,
            c.state === SPLENDID ? P.coral : P.canvas,
            { bevel: 0.01 },
          ),
        );
    });
    m.beam([-0.85, y, 0.75], [-0.85, y + 1.45, 0.75], 0.055, c.trim);
    m.beam([-0.95, y + 1.3, 0.65], [-0.1, y + 1.62, 0.75], 0.04, c.trim);
    // The rope hangs from near the end of the crane's arm, so it has to follow if the arm is
    // moved.
    m.beam([-0.15, y + 1.6, 0.75], [-0.15, y + 1, 0.75], 0.01, P.rope);
    barrel(m, -0.62, y, 0.98, c.wood);
  },
  function observatory(m, y, c) {
    m.drum(-0.1, y, -0.1, 0.72, 0.85, c.wall, { top: 0.68, sides: 18 });
    m.drum(-0.1, y, -0.1, 0.78, 0.14, c.stone, { sides: 18 });
    m.drum(-0.1, y + 0.83, -0.1, 0.74, 0.08, c.trim, { sides: 20 });
    // Both domes have the same place, radius and height, so the state alters the finish but not
    // the outline.
    if (c.state === SPLENDID) goldenDome(m, -0.1, y + 0.9, -0.1, 0.68, 0.7, c.roof, { ribs: 6 });
    else m.dome(-0.1, y + 0.9, -0.1, 0.68, 0.7, c.roof, { rough: 0.5, sides: 22 });
    m.at(-0.1, y + 0.92, -0.1, { turn: 45 }, () => {
      // A dark block set into the dome passes for an opening. The telescope starts within it, so
      // its lower end needs no further drawing.
      m.box(0, 0.14, 0.38, 0.24, 0.5, 0.46, c.state === LOST ? '#1f1a28' : '#2c2a44');
      if (c.state > LOST)
        m.at(0, 0.34, 0.42, { pitch: 50 }, () => {
          m.drum(0, 0, 0, 0.1, 0.62, P.gold, { top: 0.13, sides: 14 });
          m.drum(0, 0.6, 0, 0.11, 0.03, c.light, { sides: 14 });
        });
    });
    m.around(-0.1, y + 0.32, -0.1, 8, () => m.box(0, 0, 0.68, 0.16, 0.28, 0.07, c.window, { bevel: 0.03 }), 22);
    hall(m, 0.75, y, 0.6, 0.5, 0.4, 0.5, c, 'hip', 0.24).windowsBoth(1, 1);
    if (c.state === SPLENDID) orbit(m, -0.1, y + 1.3, -0.1, 1, 0.03, 14, 12);
  },
  function victoryGate(m, y, c) {
    m.at(0, y, 0, { turn: 45 }, () => {
      for (const side of [-1, 1]) {
        // When lost, the tower on the positive side is broken off at 0.75 instead of 1.35.
        m.box(side * 0.72, 0, 0, 0.55, c.state === LOST && side > 0 ? 0.75 : 1.35, 0.62, c.wall, { shade: 0.3 });
        m.box(side * 0.72, 0, 0, 0.64, 0.15, 0.72, c.stone);
        // The broken tower ends here, without roof, window or banner. The stone foot is drawn
        // before this line so that both towers keep theirs.
        if (c.state === LOST && side > 0) continue;
        m.hip(side * 0.72, 1.33, 0, 0.72, 0.4, 0.78, c.roof, { flat: 0.15 });
        m.box(side * 0.72, 0.7, 0.3, 0.16, 0.28, 0.06, c.window, { bevel: 0.03 });
        m.plate(
          [
            [side * 0.62, 0.6],
            [side * 0.82, 0.6],
            [side * 0.82, 0.28],
            [side * 0.72, 0.18],
            [side * 0.62, 0.28],
          ],
          0.68,
          c.state === LOST ? ASH : P.coral,
          { bevel: 0.01 },
        );
      }
      if (c.state > LOST) {
        // Nine points over the passage from left to right, rising from 0.68 to 0.98 in the middle.
        // The outline below runs through them and returns over the top, so their order matters.
        const arch = Array.from({ length: 9 }, (_, i) => [
          Math.cos(Math.PI - (i / 8) * Math.PI) * 0.44,
          0.68 + Math.sin((i / 8) * Math.PI) * 0.3,
        ]);
        m.plate([[-0.46, 0.68], ...arch, [0.46, 0.68], [0.46, 1.22], [-0.46, 1.22]], 0.42, c.wall);
        m.box(0, 1.2, 0, 0.98, 0.09, 0.52, c.trim, { bevel: 0.02 });
        m.at(0, 1.55, 0, () => m.plate(star(0.26), 0.12, P.gold, { bevel: 0.04 }));
      } else {
        m.at(0.3, 0.1, 0.5, { roll: 24, turn: 20 }, () => m.box(0, 0, 0, 0.7, 0.2, 0.3, c.wall));
        // A jagged lump at 0.75 sits on the broken tower and hides its flat top.
        m.rock(0.75, 0.75, 0, [0.28, 0.14, 0.28], c.wall, 4, { lumps: 0 });
      }
      m.box(0, 0, 0.55, 0.8, 0.05, 0.7, c.stone, { bevel: 0.02 });
    });
    if (c.state > LOST)
      for (const [x, z] of [
        [0.95, 0.3],
        [0.3, 0.95],
      ])
        lamp(m, x, y, z, 0.55);
  },
];

/**
 * Roof and banner colour of each district, in the same order as SITES; an entry added to one list
 * needs its partner in the other.
 */
const ACCENTS = [
  P.teal,
  P.coral,
  '#3fae90',
  P.green,
  P.violet,
  '#5b8fc4',
  '#3f8fc0',
  P.orange,
  P.coral,
  P.teal,
  P.violet,
  '#c8963c',
];

/** Draws district `i` in a state: -1 lost, 0 restored, 1 splendid. */
export function district(m, i, state) {
  // The ground comes first because its height depends on the state and everything else stands on
  // it.
  const y = plot(m, state);
  const colours = paints(state, ACCENTS[i]);
  // Kept as a function so that a lost district can run it inside a tilted group and the other
  // states can run it directly.
  const draw = () => SITES[i](m, y, colours);
  if (state === LOST) {
    // Odd and even districts lean opposite ways, so neighbours in the list do not tilt alike.
    // Sinking the site by 0.06 helps to bury the edges that the tilt lifts.
    m.at(0, -0.06, 0, { roll: i % 2 ? 4 : -4, pitch: 2 }, draw);
    // Drawn outside the tilted group, so the roots stay level with the plot. The seed comes from
    // the district's number, which gives each its own growth.
    infest(m, y, i + 3);
    // Lost districts stop here and get no bushes, inhabitant or gold posts.
    return;
  }
  draw();
  // Number 3 is hangingGardens, which brings its own planting. This test goes by position, so it
  // must change if the sites are reordered.
  if (i !== 3)
    for (const [x, z, r] of [
      [-1.05, 0.55, 0.12],
      [1.1, -0.35, 0.13],
      [0.35, 1.12, 0.1],
    ])
      bush(m, x, y, z, r, P.lightLeaf, i);
  // Here the state is 0 or 1, so the truth test dresses a splendid district's inhabitant in navy
  // with a gold hat, and a restored one's in the accent colour. The remainder by 3 varies the
  // place.
  person(m, 0.05 + (i % 3) * 0.15, y, 1.08, state ? P.navy : ACCENTS[i], 40, { hat: state ? P.gold : 'hair' });
  if (state === SPLENDID)
    m.around(0, y, 0, 6, (k) => {
      // Six gold posts near the rim carry crystals and lamps in turn; their tops at 0.22 set the
      // height of what stands on them.
      m.drum(0, 0, 1.2, 0.06, 0.22, P.gold, { sides: 8 });
      if (k % 2) m.crystal(0, 0.22, 1.2, 0.06, 0.26, P.wonder);
      else m.ball(0, 0.28, 1.2, 0.06, P.lamp, { sides: 10 });
    });
}

/** The first picture of all: a rift has opened above the capital, and somebody has to go there. Then the war, and the stores. */
import { drawHero } from '../../kit/hero/hero.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { air, soil } from '../../kit/field.js';
import { banner, smoke } from '../../kit/fortress.js';
import { COVER, country, litter, massif, woodland } from '../../kit/panorama.js';
import { bush } from '../../kit/nature.js';
import { houses, rampart } from '../../kit/sites.js';
import { barrel, bars, basket, crate, flag, tent } from '../../kit/things.js';
import { headquarters } from '../../kit/town/headquarters.js';
import { lorry, soldier, tank } from '../../kit/vehicles.js';
import { rift } from '../../kit/wonders.js';
import { blend, patches, rise } from '../../kit/land.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';

/* --- Before the capital ----------------------------------------------------------------------------------------------------------- */

const CITY = -23;
/**
 * Gives the road's x for a depth z. Ground, lorries, soldiers, knoll and plants all ask this one
 * function, so a new curve moves them together. The bends fade out towards the city, where the
 * road meets the middle.
 */
const road = (z) => 2.1 * Math.sin((z + 1) * 0.17) * rise(-21, -6, z) + 0.9 * rise(-4, 8, z);

/** A town on its hill: two rings of wall, roofs between them, the citadel on top. */
function capital(m) {
  m.at(0, 0, CITY, () => {
    // Each terrace starts at -0.4 and is h + 0.4 high, so its top lies at h. The walls, houses and
    // citadel below repeat these heights, 0.9, 2.4 and 3.8, and have to change with them.
    for (const [r, h, paint] of [
      [8.2, 0.9, '#8fa861'],
      [5.6, 2.4, '#9bb068'],
      [3.4, 3.8, '#c9b998'],
    ])
      m.drum(0, -0.4, 0, r * 1.12, h + 0.4, paint, { top: r, sides: 40, shade: 0.3, bevel: 0.12 });
    rampart(m, 0.9, 7.7, 0.75, '#e2d2b4', { towers: 10, roof: P.teal, gate: 0 });
    rampart(m, 2.4, 5.2, 0.65, '#eadcc0', { towers: 8, roof: P.coral, gate: 0 });
    // Evenly spaced angles in degrees: 24 houses from 8 give 8, 23, 38 and so on to 353. With
    // these offsets no house lands on 0, the angle given for the gates.
    const ring = (count, from = 0) => Array.from({ length: count }, (_, i) => from + (i * 360) / count);
    houses(m, 0.9, 6.6, ring(24, 8), [P.coral, P.orange, P.teal, '#c9584a'], { scale: 1.3 });
    houses(m, 2.4, 4.3, ring(16, 12), [P.coral, P.violet, P.coral, P.teal], { scale: 1.2 });
    m.at(0, 3.8, 0, { turn: -45, scale: 1.5 }, () => headquarters.citadel(m));
    for (const [x, h] of [
      [-3.6, 3],
      [3.6, 3.4],
      [-5.8, 2.4],
      [5.9, 2.6],
    ]) {
      // The shaft ends at h + 2.4. The gold collar spans that edge and the roof starts on it: for
      // h = 3, the collar lies from 5.3 to 5.44 and the roof rises from 5.4 to 6.7.
      m.drum(x, 1.4, -1.4, 0.5, h + 1, P.ivory, { top: 0.4, sides: 14 });
      m.drum(x, h + 2.3, -1.4, 0.56, 0.14, P.gold, { sides: 16 });
      m.cone(x, h + 2.4, -1.4, 0.62, 1.3, x < 0 ? P.teal : P.coral, { sides: 14, shade: 0.3 });
    }
  });
}

function signIn(m) {
  // Converted once, out here, because the tint function mixes them again at each call.
  const lake = linear('#4fa6c4');
  const shore = linear('#e6d3a0');
  country(m, ['#86a653', '#9bb65c'], {
    way: '#dcc08c',
    path: road,
    wide: 0.72,
    lift: 0.55,
    calm: -9,
    tint: (x, z, colour) => {
      // Distance from the lake's middle, measured so that 1 is the edge of an ellipse 6.2 by 5.
      // The patches make the shoreline uneven.
      const d = Math.hypot((x + 9.5) / 6.2, (z + 11) / 5) + 0.1 * patches(x, z, 2.2);
      // Below 0.97 there is water, around 1 to 1.04 pure shore, and past 1.12 the ground keeps its
      // colour. Between these the colours blend, so no hard line appears.
      return d > 1.12 ? colour : blend(lake, blend(shore, colour, rise(1.04, 1.12, d)), rise(0.97, 1, d));
    },
  });
  massif(m, -30, -62, 26, 24, { seed: 2 });
  massif(m, 27, -64, 28, 27, { seed: 5 });
  massif(m, 0, -84, 30, 19, { seed: 8 });
  // The clearing is wider beyond -12 because the city's lowest terrace is about 9.2 in radius at
  // its foot; 10.5 keeps trees out of it.
  woodland(m, { near: -6, far: -42, clear: (z) => (z < -12 ? 10.5 : 6.5), count: 190, size: 1.5 });
  capital(m);
  /* The rift, and stones that it lifts out of the ground. */
  rift(m, 0, 13.1, CITY - 3, 3.9, { shards: 25 });
  // The plants on the knoll further down draw from this same generator. One more draw for the
  // stones would rearrange them as well.
  const next = random(8);
  for (let i = 0; i < 26; i++) {
    // Slightly more than a full turn in radians, so stones can appear all around the rift.
    const a = next() * 6.3;
    const r = 5.2 + 3.4 * next();
    // Multiplying two draws makes small stones common and large ones rare, between 0.16 and 0.56.
    const size = 0.16 + 0.4 * next() * next();
    m.rock(
      Math.cos(a) * r,
      12.4 + Math.sin(a) * r * 0.6,
      CITY - 2 + next(),
      [size * 1.2, size, size],
      i % 4 ? '#77689a' : '#b58cff',
      i,
      { lumps: 0 },
    );
  }
  // A see-through shaft of light that widens from 0.26 above the citadel to 1.5 at 12.8, just
  // under the height of the rift's centre.
  m.drum(
    0,
    8.4,
    CITY - 2.4,
    0.26,
    4.4,
    { colour: '#c9a2ff', glass: true, opacity: 0.42, glow: 0.6 },
    { top: 1.5, sides: 20, bevel: 0 },
  );
  /* People on their way. */
  m.at(road(-6.4), 0, -6.4, { turn: 196, scale: 0.42 }, () => lorry(m, { cab: P.orange }));
  m.at(road(-9.6), 0, -9.6, { turn: 186, scale: 0.42 }, () => lorry(m, { cab: P.teal }));
  // Seven soldiers in two files, 0.5 apart in depth. Each takes its x from the road at its own z,
  // so the column follows the bend, and neighbours step with opposite legs.
  for (let i = 0; i < 7; i++)
    soldier(m, road(-2 - i * 0.5) + (i % 2 ? 0.34 : -0.3), 0, -2 - i * 0.5, i % 3 ? 0 : 1, 186, {
      scale: 0.48,
      skin: P.skin[i % 4],
      stride: i % 2 ? 0.1 : -0.1,
    });
  tent(m, -4.2, 0, -2.6, 1.2, 0.9, 1, P.canvas, P.teal, 24);
  tent(m, -5.4, 0, -4, 1.2, 0.9, 1, P.teal, P.gold, 10);
  flag(m, -3.4, 0, -2.2, 1.5, P.teal, 1);
  /* Three heroes on a knoll look at what awaits them. */
  const [green, sunny, trodden] = ['#7c9c4e', '#93ae58', '#d4b682'].map(linear);
  // Rises towards us and more strongly to the right: before the small bumps, x = 3 and z = 6.4
  // give 0.55 * 1.2 = 0.66. The second term sinks the far edge to -0.22 at z = 1.6, so it
  // disappears under the ground there.
  const knoll = (x, z) =>
    0.55 * rise(2.6, 6.4, z) * (0.7 + 0.5 * rise(-2, 3, x)) - 0.22 * rise(3, 1.6, z) + 0.03 * patches(x, z, 0.8);
  // Trodden earth near the road's middle changes to grass between about 0.5 and 0.95 from it, with
  // patches to roughen the border.
  soil(
    m,
    6.6,
    (x, z) =>
      blend(
        trodden,
        blend(green, sunny, 0.5 + 0.8 * patches(x, z, 1.9)),
        rise(0.5, 0.95, Math.abs(x - road(z)) + 0.3 * patches(x, z, 0.9)),
      ),
    knoll,
    0.08,
    8,
  );
  // The first number picks the hero, so the list must hold at least three. Feet take their height
  // from the knoll, less 0.02 so that they don't hover on a slope.
  for (const [i, x, z, turn] of [
    [0, 1.05, 3.5, 194],
    [1, 1.95, 3.85, 176],
    [2, 2.8, 3.4, 162],
  ])
    m.at(x, knoll(x, z) - 0.02, z, { turn, scale: 0.215 }, () => drawHero(m, HEROES[i], 'own'));
  litter(m, { near: 2.4, far: -7, count: 120, free: (x, z) => Math.abs(x - road(z)) > 0.8 });
  for (let i = 0; i < 46; i++) {
    const [x, z] = [(next() * 2 - 1) * 3.6, 3.4 + 5.4 * next()];
    // Keeps the road bare, and also the ground around and in front of the heroes, so no plant
    // hides them. Skipped spots are not replaced, so fewer than 46 grow.
    if (Math.abs(x - road(z)) < 0.75 || (x > 0.3 && x < 3.5 && z > 3)) continue;
    const y = knoll(x, z);
    // Bushes are kept to the sides; a fourth spot nearer the middle gets grass instead.
    if (i % 4 === 0 && Math.abs(x) > 1.9) bush(m, x, y, z, 0.13 + 0.08 * next(), i % 3 ? P.leaf : P.lightLeaf, i);
    else
      for (let k = 0; k < 5; k++) {
        const [fx, fz] = [x + 0.3 * next(), z + 0.2 * next()];
        m.cone(fx, y, fz, 0.016, 0.09 + 0.05 * next(), '#8fae52', { sides: 4 });
        // Three of the five blades carry a flower. The colour depends on i, not k, so a tuft has
        // one colour.
        if (k < 3)
          m.ball(fx + 0.05, y + 0.08, fz, 0.024, ['#ffe08a', P.white, '#f08a7a', '#c9a2ee'][i % 4], { sides: 7 });
      }
  }
}

/* --- The war ------------------------------------------------------------------------------------------------------------------------ */

function standard(m, x, z, paint, h = 3.2) {
  // Ball and banner are both measured from the top, so a taller pole lifts them along. The banner
  // hangs 0.08 forward to clear the pole.
  m.drum(x, 0, z, 0.055, h, P.darkWood, { sides: 8 });
  m.ball(x, h + 0.06, z, 0.1, P.gold);
  banner(m, x, h - 1.75, z + 0.08, 0.95, 1.6, paint);
}

function warBanner(m) {
  country(m, ['#a58a5a', '#8f9a54'], { way: '#caa978', path: () => 0, wide: 1.5, lift: 0.4 });
  massif(m, -34, -70, 26, 20, { seed: 3, rock: '#8f84a4' });
  massif(m, 30, -72, 28, 23, { seed: 6, rock: '#8f84a4' });
  massif(m, -2, -90, 26, 15, { seed: 9, rock: '#8f84a4' });
  woodland(m, { near: -14, far: -50, clear: () => 13, count: 90, size: 1.6 });
  m.at(0, 0, -21, { scale: 1.05 }, () => {
    // The hill's top is at -0.3 + 1.2 = 0.9, the height at which wall and citadel are set.
    m.drum(0, -0.3, 0, 6.4, 1.2, '#9a9a5c', { top: 5.4, sides: 40, bevel: 0.1 });
    rampart(m, 0.9, 4.9, 1.1, '#e2d2b4', { towers: 8, roof: P.violet, gate: 0 });
    m.at(0, 0.9, 0, { turn: -45, scale: 1.1 }, () => headquarters.citadel(m));
  });
  /* Two hosts, one prize. */
  for (const side of [-1, 1]) {
    const [coat, helmet] = side < 0 ? ['#2f8f94', '#1f6f78'] : ['#c9584a', '#9c3c34'];
    // Seeds 4 and 6 give each host its own small shifts, so they face each other without being
    // mirror images.
    const next = random(side + 5);
    // Four rows of six per host. Each row stands 1.25 further back and 0.25 further out, and
    // multiplying by side mirrors both place and turn.
    for (let row = 0; row < 4; row++)
      for (let i = 0; i < 6; i++)
        soldier(
          m,
          side * (2.5 + i * 0.82 + 0.2 * next() + row * 0.25),
          0,
          0.4 - row * 1.25 + 0.3 * next(),
          0,
          -side * 74,
          {
            scale: 0.82,
            coat,
            helmet,
            skin: P.skin[(i + row) % 4],
            stride: (i + row) % 2 ? 0.12 : -0.12,
          },
        );
    m.at(side * 5.2, 0, -6.6, { turn: -side * 72, scale: 0.8 }, () => tank(m, 0, { body: coat, mark: P.gold }));
    m.at(side * 8.4, 0, -8.4, { turn: -side * 72, scale: 0.8 }, () => tank(m, 0, { body: coat, mark: P.gold }));
    standard(m, side * 2.05, -1.4, side < 0 ? P.teal : P.coral, 2.9);
    standard(m, side * 4.6, -3.4, side < 0 ? P.teal : P.coral, 3);
    standard(m, side * 7.4, -5, side < 0 ? P.teal : P.coral, 3);
    smoke(m, side * 8.6, 0.2, -12, 0.5, '#e6d0b4', { drift: side * 0.16, rise: 0.5 });
  }
  // Here the test keeps the strip between the hosts and leaves out the rest, so blades don't grow
  // through the soldiers.
  litter(m, { free: (x) => Math.abs(x) < 2.6, blade: '#a3a554' });
  m.at(0, 0.02, 0.6, () => m.rock(0, 0, 0, [0.2, 0.1, 0.2], tone(P.stone, 0.9), 2));
}

/* --- The commander's stores: a vault full of finds ----------------------------------------------------------------------------------- */

function chest(m) {
  m.box(0, 0, 0, 2, 0.86, 1.2, '#a9683a', { bevel: 0.05 });
  // The straps are 0.06 deeper than the box, so they stand out 0.03 at front and back.
  for (const x of [-0.86, 0, 0.86]) m.box(x, 0, 0, 0.2, 0.9, 1.26, P.gold, { bevel: 0.03 });
  m.box(0, 0.78, 0, 2.06, 0.12, 1.26, P.gold, { bevel: 0.03 });
  // The origin moves to the upper back edge first, so the pitch swings the lid open about its
  // hinge.
  m.at(0, 0.9, -0.6, { pitch: -62 }, () => {
    // The drum is laid along x, then flattened to 0.6 of its height. The scale has to stay outside
    // the roll, or it would shorten the lid instead. The shift of 0.6 puts its back edge on the
    // hinge.
    m.at(0, 0, 0.6, { scale: [1, 0.6, 1] }, () =>
      m.at(-1, 0, 0, { roll: -90 }, () => m.drum(0, 0, 0, 0.6, 2, '#b9743f', { sides: 20 })),
    );
    for (const x of [-0.86, 0, 0.86])
      m.at(x - 0.1, 0, 0.6, { scale: [1, 0.6, 1] }, () =>
        m.at(0, 0, 0, { roll: -90 }, () => m.drum(0, 0, 0, 0.63, 0.2, P.gold, { sides: 20 })),
      );
  });
  const next = random(4);
  // A glowing mound fills the chest up to 1.06, so the sixty loose coins need to cover only its
  // surface.
  m.ball(0, 0.8, 0, [0.9, 0.26, 0.5], { colour: '#ffd052', glow: 0.5, rough: 0.3 }, { sides: 20 });
  for (let i = 0; i < 60; i++)
    m.at(
      (next() * 2 - 1) * 0.85,
      0.92 + 0.14 * next(),
      (next() * 2 - 1) * 0.46,
      { pitch: next() * 80 - 40, roll: next() * 80 - 40 },
      () => m.drum(0, 0, 0, 0.11, 0.035, { ...P.gold, glow: 0.18 }, { sides: 12 }),
    );
  // The roll follows x, so the crystals fan outwards: -0.46 leans 11 degrees to the left, 0.66
  // about 16 to the right.
  for (const [x, paint] of [
    [-0.46, P.wonder],
    [0.34, { colour: '#c98cff', glow: 0.5 }],
    [0.66, { colour: '#ff7a6a', glow: 0.4 }],
  ])
    m.at(x, 0.98, 0.1, { roll: -x * 24 }, () => m.crystal(0, 0, 0, 0.13, 0.52, paint));
}

function stores(m) {
  const next = random(12);
  for (let i = 0; i < 26; i++)
    m.box(0, -0.1, 3 - i * 0.44, 26, 0.1, 0.42, tone('#a87444', 0.84 + 0.24 * next()), { bevel: 0.02 });
  m.box(0, 0, -7.2, 30, 8, 0.5, '#a2968c', { bevel: 0.02, shade: 0.3 });
  // About four in ten stones are drawn, standing slightly out of the wall, whose plain face shows
  // in between. Odd rows shift by half a stone, as in a real bond.
  for (let row = 0; row < 15; row++)
    for (let i = 0; i < 25; i++)
      if (next() < 0.4)
        m.box(
          -11 + i * 0.92 + (row % 2) * 0.46,
          row * 0.46,
          -6.93,
          0.84,
          0.38,
          0.08,
          tone('#b3a79a', 0.84 + 0.26 * next()),
          { bevel: 0.04 },
        );
  for (const x of [-9.4, -4.4, 4.4, 9.4]) {
    m.box(x, 0, -6.5, 0.6, 7, 0.7, '#8a5a36', { bevel: 0.06 });
    m.ball(x, 3.1, -6, 0.2, { ...P.lamp, glow: 1 }, { sides: 14 });
    m.beam([x, 3.5, -6.2], [x, 3.2, -6], 0.03, P.dark);
  }
  /* Shelves, each board with its own kind of goods. */
  for (const side of [-1, 1])
    for (const [level, y] of [0.5, 1.7, 2.9].entries()) {
      // A board 4.2 wide here reaches from 4.8 to 9, which fits between the posts at 4.4 and 9.4.
      const x = side * 6.9;
      m.box(x, y, -6, 4.2, 0.12, 1, P.plank, { bevel: 0.03 });
      // The comparison counts as 0 or 1, so the right side is one kind ahead. From the bottom up,
      // the left holds barrels, crates and jars, the right crates, jars and barrels.
      for (let i = 0; i < 6; i++) {
        const px = x + (i - 2.5) * 0.64;
        if ((level + (side > 0)) % 3 === 0)
          m.at(px, y + 0.12, -5.9, { scale: 1.7 }, () => barrel(m, 0, 0, 0, [P.wood, P.teal, P.coral][i % 3]));
        else if ((level + (side > 0)) % 3 === 1) crate(m, px, y + 0.12, -5.9, 0.48, i * 7 - 14);
        else {
          // Gold is a whole material in the palette, so only its colour is taken here to match the
          // plain colours beside it.
          m.drum(px, y + 0.12, -5.9, 0.16, 0.3, [P.teal, P.violet, P.coral, P.gold.colour, P.mint, P.orange][i], {
            sides: 14,
            top: 0.08,
            glow: 0.18,
          });
          m.drum(px, y + 0.4, -5.9, 0.06, 0.14, P.gold, { sides: 10 });
        }
      }
    }
  /* The chest in the middle, its light on everything. */
  m.drum(0, 0, -2.8, 2.3, 0.16, '#b5493f', { sides: 50, shade: 0 });
  m.ring(0, 0.15, -2.8, 2.16, 0.05, P.gold, { sides: 60 });
  m.at(0, 0.16, -2.8, { turn: -14, scale: 1.12 }, () => chest(m));
  for (const [x, z, turn] of [
    [-3, -3.4, 20],
    [3.2, -3.6, -16],
  ])
    m.at(x, 0, z, { turn, scale: 1.8 }, () => bars(m, 0, 0, 0, x < 0 ? P.silver : P.gold, 4));
  crate(m, -4.6, 0, -2.8, 1, 14);
  // Stands on the crate before it, whose size of 1 gives this height.
  crate(m, -4.4, 1, -2.9, 0.7, 34);
  m.at(4.9, 0, -2.6, { scale: 3.2 }, () => barrel(m, 0, 0, 0, P.wood));
  m.at(5.9, 0, -3.1, { scale: 3.2 }, () => barrel(m, 0, 0, 0, P.teal));
  m.at(-6.4, 0, -2.4, { scale: 2.6 }, () => basket(m, 0, 0, 0, P.coral));
}

/**
 * The stages spread COVER first, so the keys after it win. The vault sets haze to null to drop the
 * shared one, and its two equal colour stops make a flat backdrop.
 */
export const sheets = {
  inventory: {
    cell: [1280, 540],
    quality: 0.77,
    stage: { ...COVER, haze: null, sunFrom: [-0.6, 1, 1.1], sun: '#ffd6a4', sunStrength: 2.6, night: 0.4, glow: 0.8 },
    retouch: air([
      [0, '#4a3a3a'],
      [1, '#4a3a3a'],
    ]),
    cells: [stores],
  },
  'sign-in-scene': {
    cell: [1600, 1200],
    quality: 0.74,
    stage: {
      ...COVER,
      lens: { height: 3.6, back: 14, focal: 1, horizon: 0.5 },
      haze: { colour: '#e2c8dc', from: 24, to: 120 },
      reach: 24,
      centre: [0, 2, -12],
      shadowMap: 4096,
      sun: '#ffd6a0',
      sunFrom: [-1, 0.8, 0.55],
      skyTop: '#b8b8f4',
      skyHorizon: '#ffd0b0',
      glow: 0.75,
    },
    retouch: air(
      [
        [0, '#2f4fa4'],
        [0.2, '#7f7cc8'],
        [0.4, '#f0a8a8'],
        [0.52, '#ffe2ac'],
      ],
      {
        sun: [0.2, 0.4, 0.022, '#fff4cc'],
        clouds: [
          [0.16, 0.17, 0.26],
          [0.86, 0.14, 0.28],
          [0.68, 0.27, 0.16],
          [0.31, 0.29, 0.13],
        ],
        cloud: ['#ffe6d4', '#a48cc8'],
        wisps: '#ffd9d0',
        band: [0.05, 0.4],
        seed: 5,
      },
    ),
    cells: [signIn],
  },
  'war-banner': {
    cell: [1280, 540],
    quality: 0.77,
    stage: {
      ...COVER,
      sun: '#ffcf98',
      sunFrom: [-1, 0.85, 0.6],
      skyHorizon: '#ffd0ac',
      haze: { colour: '#f0c4b0', from: 20, to: 96 },
    },
    retouch: air(
      [
        [0, '#5a68b4'],
        [0.2, '#e0989c'],
        [0.38, '#ffdf9e'],
      ],
      {
        sun: [0.5, 0.2, 0.03, '#fff2c8'],
        clouds: [
          [0.2, 0.17, 0.2],
          [0.82, 0.15, 0.22],
        ],
        cloud: ['#ffe4d0', '#b48cb4'],
        seed: 9,
      },
    ),
    cells: [warBanner],
  },
};

/** Who lives and works in the town: passers-by, cars, garrison and foes, and the artisans at their work. */
import { drawHero } from '../../kit/hero/hero.js';
import { brute, golem, stalker } from '../../kit/creatures.js';
import { car, drone, lorry, soldier } from '../../kit/vehicles.js';
import { crate, lamp } from '../../kit/things.js';
import { trooper } from '../../kit/troops.js';
import { P, tone } from '../../studio/palette.js';
import { DAY, FULL_FIGURE, UNIT } from '../../studio/stages.js';

/** From a little above, as everything in the town is seen. */
const WALKER = { ...FULL_FIGURE, elevation: 30, width: 7.6, ground: 0.88, target: [0, 0, 0] };

/**
 * The fields in more come last and replace the defaults: a mouth of 'firm' wins over the smile,
 * while the eye sizes stay unless named too.
 */
const face = (eye, more = {}) => ({ eye, eyeWidth: 0.25, eyeHeight: 0.21, mouth: 'smile', lid: 0.08, ...more });
/**
 * Works as face does: gold trim and metal, a jacket and navy legs hold until more names others.
 */
const cloth = (main, second, more = {}) => ({
  main,
  second,
  trim: P.gold,
  metal: P.gold,
  cut: 'jacket',
  legs: tone(P.navy, 1),
  ...more,
});

/**
 * Hands are given as x, y, z places: the right swings forward at z 0.75, the left back at -0.3.
 * The object is shared between passers-by, so variants spread it into a new one instead of
 * changing it.
 */
const stroll = {
  twist: 8,
  head: { turn: -22, pitch: 3 },
  right: [0.25, 2.35, 0.75],
  left: [0.3, 2.3, -0.3],
  legs: { stride: 0.5, spread: 0.05 },
  weapon: {},
};

/**
 * Drawn about the gripping hand as origin: the basket hangs below it and the arc of the handle
 * tops out near 0.15.
 */
const basketOfApples = (m) => {
  m.drum(0, -0.75, 0.1, 0.42, 0.5, P.plank, { top: 0.52, sides: 14 });
  m.at(0, -0.3, 0.1, () => m.ring(0, 0, 0, 0.45, 0.06, P.darkWood, { upright: true, arc: 180 }));
  // Using i directly as an angle in radians spaces the apples about 57 degrees apart on a ring of
  // 0.24; the first and fourth are green.
  for (let i = 0; i < 6; i++)
    m.ball(Math.sin(i) * 0.24, -0.2, 0.1 + Math.cos(i) * 0.24, 0.17, i % 3 ? P.coral : P.limeLeaf, { sides: 12 });
};

const PASSERS_BY = [
  {
    skin: '#8f5b3d',
    hair: { style: 'bun', colour: '#2b2024' },
    head: { width: 0.95, jaw: 0.56, nose: 0.85, neck: 0.36 },
    face: face('#5a3a22', { lashes: true, lips: '#a84a50' }),
    outfit: cloth('#d8a13a', '#f0e4cc', { cut: 'robe', boots: '#7a3f34', collar: 'round', trim: P.coral }),
    weapon: basketOfApples,
    build: { shoulders: 0.92, bulk: 0.86 },
    pose: stroll,
  },
  {
    skin: '#e0a07c',
    hair: { style: 'short', colour: '#7a4a2a' },
    beard: { style: 'short' },
    head: { width: 1.02, jaw: 0.68, nose: 1.15 },
    face: face('#3f6f9a', { browWidth: 0.075 }),
    gear: ['hat'],
    outfit: cloth(P.teal, '#efe4cf', { pattern: 'apron', sleeves: '#efe4cf', hat: '#c9a05a', legs: '#6a4a3c' }),
    build: { shoulders: 1.15, bulk: 1.08 },
    pose: { ...stroll, right: [0.3, 2.3, -0.35], left: [0.3, 2.4, 0.7] },
  },
  {
    skin: '#f2c4a0',
    hair: { style: 'ponytail', colour: '#d8672a' },
    head: { width: 0.98, jaw: 0.56, nose: 0.8, neck: 0.34 },
    face: face('#3f9a58', { lashes: true, freckles: true, lips: '#c0505a' }),
    outfit: cloth(P.coral, '#f6ead2', {
      cut: 'coat',
      collar: 'scarf',
      trim: '#f6ead2',
      legs: '#4d5a72',
      pack: '#a4703f',
    }),
    build: { shoulders: 0.9, bulk: 0.84 },
    pose: stroll,
  },
  {
    skin: '#b97a50',
    hair: { style: 'curls', colour: '#e6e2da' },
    beard: { style: 'goatee', colour: '#e6e2da' },
    head: { width: 0.97, jaw: 0.6, nose: 1.25 },
    face: face('#4a3a2a', { old: true, browColour: '#d8d2c6' }),
    gear: ['glasses'],
    outfit: cloth(P.violet, '#efe4cf', { cut: 'coat', pattern: 'vest', collar: 'high', legs: '#5a4a48' }),
    build: { shoulders: 0.98, bulk: 0.95 },
    pose: { ...stroll, right: [0.2, 2.5, 0.85], left: [0.25, 2.6, -0.25] },
    // The stick reaches 2.3 below the grip, nearly the 2.5 at which this pose holds the right
    // hand, so its tip ends close to the ground.
    weapon: (m) => m.beam([0, -2.3, 0.2], [0, 0.15, 0], 0.07, P.darkWood),
  },
];

const passerBy = (person) => ({
  draw: (m) => m.at(0, 0, 0, { turn: 58 }, () => drawHero(m, person, 'street')),
  stage: WALKER,
});

const CARS = [
  ['hatch', P.coral],
  ['van', P.teal],
  ['buggy', '#efb23c'],
  ['coach', P.violet],
];
/**
 * The coach gets a width of 3.5 instead of 2.75; the test is on the exact look name in CARS, so
 * renaming it there means renaming it here.
 */
const vehicle = ([look, paint], turn) => ({
  draw: (m) => m.at(0, 0, 0, { turn }, () => car(m, look, paint)),
  stage: { ...UNIT, width: look === 'coach' ? 3.5 : 2.75, ground: 0.72, reach: 3 },
});

/* --- Garrison and foes ------------------------------------------------------------------------------------------------ */

/** A tower shield and a spear for guardians. */
function shieldBearer(m, grade) {
  // Drawn unarmed, because the shield and spear below are placed by hand to suit this figure's
  // scale of 2; another scale means moving them too.
  soldier(m, 0, 0, 0, grade, 0, { scale: 2, skin: P.skin[1], armed: false });
  m.at(0.1, 0.55, 1, { pitch: -6 }, () => {
    m.plate(
      [
        [-0.55, 1.35],
        [0, 1.55],
        [0.55, 1.35],
        [0.5, 0.25],
        [0, -0.1],
        [-0.5, 0.25],
      ],
      0.14,
      grade ? P.teal : P.coral,
      { bevel: 0.05 },
    );
    // The gold field is the shield's outline raised by 0.4 and then scaled by 0.6. The raise keeps
    // it centred: it spans 0.24 to 1.17, middle 0.705, against the shield's 0.725. Moving it by
    // 0.07, half the shield's thickness, brings it to the front.
    m.at(0, 0, 0.07, { scale: 0.6 }, () =>
      m.plate(
        [
          [-0.55, 1.75],
          [0, 1.95],
          [0.55, 1.75],
          [0.5, 0.75],
          [0, 0.4],
          [-0.5, 0.75],
        ],
        0.1,
        P.gold,
        { bevel: 0.04 },
      ),
    );
  });
  m.beam([-0.65, 0, 0.35], [-0.65, 3.3, 0.15], 0.05, P.darkWood);
  // The blade starts at 3.25, 0.05 below the end of the shaft, so the two join.
  m.at(-0.65, 3.25, 0.15, () =>
    m.plate(
      [
        [0, 0.6],
        [0.16, 0.15],
        [0, 0],
        [-0.16, 0.15],
      ],
      0.08,
      P.silver,
    ),
  );
}

/** A small digger on tracks with its bucket ahead. */
function digger(m) {
  for (const side of [-1, 1]) {
    m.box(side * 0.55, 0.03, 0, 0.36, 0.46, 1.9, '#3a3d47', { bevel: 0.18 });
    // Four wheels at -0.63, -0.21, 0.21 and 0.63. The roll tips each drum on its side, and the
    // sign of side makes it point outwards on both tracks.
    for (let i = 0; i < 4; i++)
      m.at(side * 0.74, 0.26, (i - 1.5) * 0.42, { roll: -side * 90 }, () =>
        m.drum(0, 0, 0, 0.14, 0.05, '#8a8f99', { sides: 12 }),
      );
  }
  m.box(0, 0.45, -0.1, 1.2, 0.2, 1.3, P.dark);
  m.box(0, 0.62, -0.5, 1.2, 0.55, 0.75, P.orange, { bevel: 0.1 });
  m.box(-0.22, 0.62, 0.2, 0.72, 0.95, 0.72, P.orange, { bevel: 0.08 });
  // Slightly wider than the cab and pushed forward, so the glass stands 0.02 out at each side and
  // 0.03 in front instead of being buried in the cab.
  m.box(-0.22, 0.92, 0.24, 0.76, 0.5, 0.7, P.coolWindow, { bevel: 0.05 });
  m.box(-0.22, 1.52, 0.2, 0.8, 0.1, 0.8, P.orange);
  m.beam([0.38, 0.85, 0.25], [0.38, 1.95, 1], 0.12, P.gold);
  m.beam([0.38, 1.95, 1], [0.38, 1.0, 1.75], 0.1, P.gold);
  m.beam([0.38, 1.1, 0.5], [0.38, 1.65, 0.95], 0.05, P.silver);
  // The quarter turn lays the side profile along z, so the plate's thickness of 0.62 becomes the
  // bucket's width.
  m.at(0.38, 0.62, 1.72, { turn: 90 }, () =>
    m.plate(
      [
        [-0.3, 0.45],
        [0.2, 0.5],
        [0.3, 0.1],
        [0, -0.12],
        [-0.34, 0.05],
      ],
      0.62,
      P.iron,
      { bevel: 0.05 },
    ),
  );
  for (const x of [0.15, 0.38, 0.6]) m.box(x, 0.46, 1.88, 0.08, 0.1, 0.16, P.silver, { bevel: 0.02 });
  lamp(m, 0.45, 1.15, -0.65, 0.3);
}

/**
 * The stage holds just the width and extras, while UNIT sits in the sheet's own stage. When
 * rightward is called without more, it passes undefined, which still triggers the default here.
 */
const turned = (turn, draw, width, more = {}) => ({
  draw: (m) => m.at(0, 0, 0, { turn }, () => draw(m)),
  stage: { width, ...more },
});
const rightward = (draw, width, more) => turned(82, draw, width, more);
/**
 * A recruit on the march, away from us to the right, with one thing of his own. Seen from low behind, so that shoulders and pack
 * show where ranks cover each other.
 */
const recruit = (face, pack, own) => ({
  draw: (m) =>
    m.at(0, 0, 0, { turn: 150, scale: [1.24, 1, 1.2] }, () => {
      // Inside this callback the name hides the imported soldier, as the numeric parameter face
      // hides the helper above.
      const soldier = trooper({
        face,
        outfit: { back: 'marching', pack },
        build: { shoulders: 1.16, bulk: 1.04 },
        weapon: own ? undefined : 'rifle',
      });
      // Spreads into new objects to set the head size to 0.8, leaving what trooper returned
      // unchanged.
      drawHero(m, { ...soldier, head: { ...soldier.head, size: 0.8 } }, 'rear');
      // Called inside the turned, stretched frame so that the mast or pennant follows the recruit;
      // a recruit without one is given the rifle instead.
      own?.(m);
    }),
  stage: { ...FULL_FIGURE, elevation: 8, width: 8, ground: 0.516 },
});
const radioMast = (m) => {
  m.beam([-0.5, 3.6, -1.1], [-0.72, 6.5, -1.3], 0.05, P.dark);
  m.ball(-0.72, 6.5, -1.3, 0.11, P.coral, { sides: 10 });
};
const pennant = (m) => {
  m.beam([0.5, 2.6, -1.05], [0.5, 6.4, -1.2], 0.06, P.darkWood);
  // Turning by 170 degrees sends the cloth, 1.4 long, back across the figure from x 0.5 to about
  // -0.88.
  m.at(0.5, 6.3, -1.2, { turn: 170 }, () =>
    m.plate(
      [
        [0, 0],
        [1.4, -0.36],
        [0, -0.8],
      ],
      0.08,
      P.coral,
      { bevel: 0.02 },
    ),
  );
};

/* --- Artisans ----------------------------------------------------------------------------------------------------------- */

const mallet = (m) => {
  m.beam([0, -0.35, 0], [0, 1.1, 0], 0.08, P.wood);
  // The head starts at 0.95, below the handle's end at 1.1, so the handle runs into it.
  m.box(0, 0.95, 0, 0.42, 0.45, 0.85, P.steel, { bevel: 0.07 });
};
const tablet = (m) => {
  m.at(0.1, 0.1, 0.2, { pitch: -35 }, () => {
    m.box(0, -0.35, 0, 1, 0.75, 0.1, P.white, { bevel: 0.04 });
    m.box(0, -0.28, 0.04, 0.85, 0.6, 0.06, P.wonder, { bevel: 0.02, glow: 0.2 });
  });
};
const bandages = (m) => {
  m.box(0, -0.85, 0.05, 0.85, 0.6, 0.5, P.white, { bevel: 0.08 });
  m.box(0, -0.72, 0.3, 0.32, 0.1, 0.08, P.coral, { bevel: 0.01 });
  // Both bars are centred on -0.67, which makes the cross even; they straddle the front face of
  // the case at z 0.3 and so stand out by 0.04.
  m.box(0, -0.83, 0.3, 0.1, 0.32, 0.08, P.coral, { bevel: 0.01 });
  m.ring(0, -0.2, 0.05, 0.18, 0.05, P.darkWood, { upright: true, arc: 180 });
};
/**
 * Shifted 0.7 sideways because it is held between two hands, not in one.
 */
const parcel = (m) => crate(m, 0.7, -0.35, 0.35, 1.05, 0);

/** Each artisan has one gesture: the hands move from the first of two places to the second in four frames. */
const ARTISANS = [
  {
    skin: '#c98e66',
    hair: { style: 'short', colour: '#4a3020' },
    beard: { style: 'short' },
    head: { width: 1.04, jaw: 0.72, nose: 1.2 },
    face: face('#4a3a2a', { browWidth: 0.08, mouth: 'firm' }),
    gear: ['helmet'],
    outfit: cloth(P.orange, '#efe4cf', {
      pattern: 'straps',
      plate: undefined,
      sleeves: '#efe4cf',
      legs: '#4d5a72',
      trim: '#7a4f30',
      gloves: '#7a4f30',
    }),
    weapon: mallet,
    build: { shoulders: 1.2, bulk: 1.1 },
    /* Lift, swing, strike, recover: a loop. */
    frames: [
      { right: [0.1, 4.7, 0.5], pitch: -35, lean: -4 },
      { right: [0.05, 4.2, 1.1], pitch: 15, lean: 4 },
      { right: [0, 2.75, 1.35], pitch: 78, lean: 16 },
      { right: [0.05, 3.5, 1.15], pitch: 30, lean: 8 },
    ],
  },
  {
    skin: '#6d4636',
    hair: { style: 'bun', colour: '#241a22' },
    head: { width: 0.94, jaw: 0.55, nose: 0.9, neck: 0.35 },
    face: face('#3a2a20', { lashes: true, lips: '#a04a52' }),
    gear: ['glasses'],
    outfit: cloth(P.white, P.violet, { cut: 'coat', pattern: 'vest', collar: 'high', trim: P.violet, legs: '#4a3a6a' }),
    weapon: tablet,
    build: { shoulders: 0.94, bulk: 0.86 },
    frames: [0, 1, 2, 3].map((i) => ({
      right: [-0.35, 3 + i * 0.12, 1],
      left: [-0.4 + i * 0.05, 3.25 + i * 0.22, 1.05],
      pitch: -i * 3,
      lean: 3 - i * 2,
      nod: 9 - i * 4,
    })),
  },
  {
    skin: '#f0c4a0',
    hair: { style: 'bob', colour: '#b4652a' },
    head: { width: 0.97, jaw: 0.58, nose: 0.85, neck: 0.35 },
    face: face('#3f8a7a', { lashes: true, lips: '#c0606a' }),
    gear: ['band'],
    outfit: cloth(P.mint, P.white, { cut: 'coat', pattern: 'apron', trim: P.white, legs: '#3f6f68', gloves: P.white }),
    weapon: bandages,
    build: { shoulders: 0.95, bulk: 0.88 },
    frames: [0, 1, 2, 3].map((i) => ({
      right: [0.15, 2.6, 0.55],
      left: [0.15, 2.8 + i * 0.36, 0.9 + i * 0.1],
      lean: 2 + i * 3,
      nod: i * 3,
    })),
  },
  {
    skin: '#8f5b3d',
    hair: { style: 'mohawk', colour: '#2b2024' },
    head: { width: 1, jaw: 0.66, nose: 1.05, neck: 0.46 },
    face: face('#5a3a22', { stubble: true, mouth: 'grin' }),
    gear: [],
    outfit: cloth('#d8b25a', '#6a4a3c', {
      pattern: 'yoke',
      legs: '#5a6a4a',
      gloves: '#6a4a3c',
      trim: '#6a4a3c',
      collar: 'round',
    }),
    weapon: parcel,
    build: { shoulders: 1.2, bulk: 1.08 },
    frames: [0, 1, 2, 3].map((i) => ({
      right: [-0.35, 2.1 + i * 0.5, 1.15],
      left: [-0.35, 2.1 + i * 0.5, 1.15],
      lean: 22 - i * 8,
      nod: 4,
    })),
  },
];

/**
 * There is no default for right, so each frame must give it. The rest fall back: the first
 * artisan's strike names no left or nod and gets [0.15, 2.5, 0.6] and 0, with its own lean of 16
 * and weapon pitch of 78.
 */
const artisan = (person, { right, left = [0.15, 2.5, 0.6], pitch = 0, lean = 0, nod = 0 }) => ({
  draw(m) {
    const pose = {
      lean,
      twist: 0,
      head: { turn: -16, pitch: nod },
      right,
      left,
      legs: { stride: 0.25, spread: 0.16 },
      weapon: { pitch },
    };
    // The pose is new for each frame and comes last, so drawHero gets the shared person with just
    // this frame's gesture.
    m.at(0, 0, 0, { turn: 50 }, () => drawHero(m, { ...person, pose }, 'work'));
  },
  stage: { ...WALKER, width: 7.9, ground: 0.93 },
});

/**
 * Cells go by position, so order and count must fit the grid: 4 walkers and 4 cars drawn twice
 * make 12 for citizens, and 4 artisans with 4 frames each make 16, one artisan to a row.
 */
export const sheets = {
  citizens: {
    columns: 4,
    rows: 3,
    cell: 128,
    stage: DAY,
    /* The same four cars twice: coming towards us, and going away. */
    cells: [
      ...PASSERS_BY.map(passerBy),
      ...CARS.map((model) => vehicle(model, 90)),
      ...CARS.map((model) => vehicle(model, 180)),
    ],
  },
  units: {
    columns: 4,
    rows: 3,
    stage: { ...UNIT, ground: 0.8, azimuth: 45 },
    cells: [
      recruit(0, '#b8743c'),
      recruit(1, '#8a6a48', radioMast),
      recruit(2, '#c4904c'),
      recruit(3, '#a8603c', pennant),
      rightward((m) => shieldBearer(m, 0), 4.4),
      rightward((m) => brute(m), 4.4),
      rightward((m) => stalker(m), 4),
      rightward((m) => golem(m), 5.6, { reach: 5, centre: [0, 2, 0] }),
      rightward(digger, 3.9),
      rightward((m) => drone(m), 4.2),
      rightward((m) => lorry(m), 4.1, { ground: 0.76 }),
      rightward((m) => shieldBearer(m, 1), 4.3),
    ],
  },
  artisans: {
    columns: 4,
    rows: 4,
    cell: 128,
    cells: ARTISANS.flatMap((person) => person.frames.map((frame) => artisan(person, frame))),
  },
};

/**
 * How heroes stand. Places are in units of the figure (6.5 tall, facing +z); x counts outwards from the shoulder, so broad and
 * narrow bodies share a pose. The right hand (on the left of a front view) holds the weapon, the left one the second weapon.
 *
 * `lean` tips the chest forward, `twist` turns it, `sway` bends it over one hip; `head` turns on its own. `legs` stand `spread`
 * apart and one `stride` before the other; `lift` raises the hind foot. `weapon` and `offhand` tip what is held forward (`pitch`)
 * and outward (`roll`). `side`, `rear` and `ceremony` change a pose for these views: from the side a weapon points ahead and never
 * hides the face.
 */

const ON_HIP = [-0.2, 2.72, 0.42];
const AT_REST = [0.3, 2.4, 0.25];

const POSES = {
  /** Straight and calm, the weapon planted beside the body. */
  proud: {
    sway: 3,
    twist: 6,
    head: { turn: 4, roll: -3 },
    right: [0.62, 2.95, 0.75],
    left: ON_HIP,
    legs: { stride: 0, spread: 0.1 },
    weapon: {},
    side: { right: [0.1, 3.05, 1.6], weapon: { pitch: 26 }, legs: { stride: 0.42, spread: 0.1 } },
  },
  /** Weight forward, the weapon held out before the body. */
  ready: {
    lean: 6,
    twist: 14,
    head: { turn: -8, pitch: 3 },
    right: [0.25, 3, 1],
    left: [0.45, 2.9, 0.55],
    legs: { stride: 0.45, spread: 0.16 },
    weapon: { pitch: 20 },
    side: { lean: 12, right: [0.05, 3.15, 1.6], weapon: { pitch: 52 }, legs: { stride: 0.75, spread: 0.1 } },
  },
  /** The weapon across the shoulder. */
  easy: {
    sway: -4,
    twist: -5,
    head: { turn: 6, roll: 5 },
    right: [0.12, 3.25, 0.85],
    left: ON_HIP,
    legs: { stride: 0.1, spread: 0.14 },
    weapon: { pitch: -32, roll: 16 },
    side: { right: [0.2, 3.2, 1.15], weapon: { pitch: -48, roll: 24 }, legs: { stride: 0.55, spread: 0.08 } },
  },
  /** An open hand raised, as if explaining. */
  telling: {
    sway: 3,
    twist: 4,
    head: { turn: -5, roll: 4 },
    right: [0.55, 2.85, 0.7],
    left: [0.55, 3.6, 0.95],
    legs: { stride: 0, spread: 0.1 },
    weapon: {},
    side: { right: [0.1, 3, 1.6], left: [0.2, 3.9, 1.1], weapon: { pitch: 24 }, legs: { stride: 0.4, spread: 0.1 } },
  },
  /** Low and sideways, blades ahead. */
  sly: {
    lean: 10,
    twist: 22,
    head: { turn: -10, pitch: -4, roll: 4 },
    right: [0.3, 2.9, 0.9],
    left: [0.35, 2.7, 0.5],
    legs: { stride: 0.4, spread: 0.24 },
    weapon: { pitch: 20, roll: 24 },
    offhand: { pitch: 20, roll: -24 },
    side: {
      lean: 24,
      right: [0.1, 3.1, 1.55],
      left: [0.3, 2.9, -0.9],
      weapon: { pitch: 78 },
      offhand: { pitch: -70 },
      legs: { stride: 0.85, spread: 0.1 },
    },
  },
  /** The weapon held high, as a signal to the others. */
  rallying: {
    lean: -4,
    twist: -8,
    sway: -3,
    head: { turn: 8, pitch: -7 },
    right: [0.55, 4.5, 0.6],
    left: [0.35, 2.75, 0.3],
    legs: { stride: 0.25, spread: 0.18 },
    weapon: { pitch: -6, roll: 14 },
    side: { lean: 4, right: [0.35, 4.3, 1.3], weapon: { pitch: 38 }, legs: { stride: 0.7, spread: 0.1 } },
    ceremony: { right: [0.5, 3.3, 0.8], weapon: { roll: 5 } },
  },
  /** Feet wide, chest out, both fists ready. */
  mighty: {
    lean: -3,
    head: { pitch: 4 },
    right: [0.75, 2.75, 0.65],
    left: [0.5, 2.75, 0.7],
    legs: { stride: 0, spread: 0.3 },
    weapon: { roll: 6 },
    offhand: {},
    side: { lean: 6, right: [0.1, 3.05, 1.7], weapon: { pitch: 58 }, legs: { stride: 0.6, spread: 0.2 } },
  },
  /** One eye along the weapon. */
  aiming: {
    twist: 12,
    head: { turn: -8, roll: 6 },
    right: [0.35, 2.9, 0.75],
    left: [-0.1, 3.3, 1],
    legs: { stride: 0.2, spread: 0.16 },
    weapon: { roll: 12 },
    side: {
      lean: 5,
      right: [-0.1, 3.55, 1.25],
      left: [-0.35, 3.55, 1.75],
      weapon: { pitch: 88 },
      legs: { stride: 0.55, spread: 0.14 },
    },
  },
  /** At full speed. */
  dashing: {
    lean: 8,
    twist: 16,
    sway: -4,
    head: { turn: -10, pitch: -4, roll: 5 },
    right: [0.4, 3.3, 0.95],
    left: [0.45, 2.7, 0.3],
    legs: { stride: 0.5, spread: 0.12 },
    weapon: { pitch: 10, roll: 24 },
    offhand: { pitch: 20, roll: -20 },
    side: {
      lean: 20,
      right: [0.1, 3.4, 1.5],
      left: [0.25, 3, -0.75],
      weapon: { pitch: 72 },
      offhand: { pitch: -60 },
      legs: { stride: 0.95, spread: 0.05, lift: 0.75 },
    },
  },
  /** The staff aside, power gathering in the free hand. */
  casting: {
    lean: -3,
    sway: 3,
    twist: 8,
    head: { turn: -4, pitch: 3 },
    right: [0.68, 3.1, 0.6],
    left: [0.4, 3.9, 1.1],
    legs: { stride: 0.12, spread: 0.12 },
    weapon: { roll: 6 },
    side: { right: [0.2, 3.35, 1.3], left: [0, 4, 1.65], weapon: { pitch: 26 }, legs: { stride: 0.5, spread: 0.1 } },
  },
  /** Behind the shield. */
  guarding: {
    lean: 3,
    twist: -10,
    head: { turn: 8, pitch: 3 },
    right: [0.6, 2.8, 0.5],
    left: [0.1, 3, 1.05],
    legs: { stride: -0.25, spread: 0.28 },
    weapon: { roll: 12 },
    offhand: {},
    side: {
      lean: 9,
      right: [0.45, 3.9, -0.2],
      left: [0, 3.1, 1.6],
      weapon: { pitch: -20, roll: 10 },
      legs: { stride: 0.65, spread: 0.2 },
    },
  },
};

/** What a view changes in every pose. */
const USUAL = {
  /* Portraits show no hands. */
  bust: { right: AT_REST, left: AT_REST, weapon: null, offhand: null },
  side: { head: { turn: -14 }, twist: 0, sway: 0 },
  /* Hands and weapon stay beside the body, where they are seen from behind. */
  rear: {
    lean: 4,
    right: [0.55, 2.75, 0.6],
    left: AT_REST,
    weapon: { roll: 8 },
    head: {},
    legs: { stride: 0.3, spread: 0.14, lift: 0.3 },
  },
};

/** The pose of a hero in a view: `bust`, `ceremony`, `side` or `rear`; any other word keeps the hero's own. */
export function poseOf({ pose = 'proud', bust }, view) {
  const own = typeof pose === 'string' ? POSES[pose] : pose;
  return { ...own, ...USUAL[view], ...own[view], ...(view === 'bust' && bust) };
}

/** Where an elbow or knee lies between two joints, bent towards `way`; both bones are `length` long. */
export function bend(from, to, length, way) {
  const across = from.map((value, i) => to[i] - value);
  const distance = Math.hypot(...across);
  const out = Math.sqrt(Math.max(0.0025, length * length - (distance * distance) / 4));
  const along = across.map((value) => value / distance);
  const dot = along.reduce((sum, value, i) => sum + value * way[i], 0);
  const side = way.map((value, i) => value - along[i] * dot);
  const size = Math.hypot(...side);
  return from.map((value, i) => value + across[i] / 2 + (side[i] / size) * out);
}

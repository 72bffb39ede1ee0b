/**
 * How heroes stand. Places are in units of the figure (6.5 tall, facing +z); x counts outwards from the shoulder, so broad and
 * narrow bodies share a pose. The right hand (on the left of a front view) holds the weapon.
 *
 * `lean` tips the chest forward, `twist` turns it, `sway` bends it over one hip; `head` turns on its own.
 * `weapon` tips the weapon forward (`pitch`) and outward (`roll`).
 */

const ON_HIP = [-0.2, 2.72, 0.42];

const STAND = { stride: 0, spread: 0.1 };

export const POSES = {
  /** Straight and calm, the weapon planted beside the body. */
  proud: {
    sway: 3,
    twist: 6,
    head: { turn: 4, roll: -3 },
    right: [0.62, 2.95, 0.75],
    left: ON_HIP,
    legs: STAND,
    weapon: {},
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
  },
  /** An open hand raised, as if explaining. */
  telling: {
    sway: 3,
    twist: 4,
    head: { turn: -5, roll: 4 },
    right: [0.55, 2.85, 0.7],
    left: [0.55, 3.6, 0.95],
    legs: STAND,
    weapon: {},
  },
  /** Feet wide, chest out, both fists ready. */
  mighty: {
    lean: -3,
    head: { pitch: 4 },
    right: [0.75, 2.75, 0.65],
    left: [0.5, 2.75, 0.7],
    legs: { stride: 0, spread: 0.3 },
    weapon: { roll: 6 },
  },
};

/* From the side the weapon always points ahead and low, so that it never hides the face; from behind it stays beside the body. */
const SIDE = { right: [0.05, 2.95, 1.45], weapon: { pitch: 24, roll: 0 }, head: { turn: -14 }, twist: 0, sway: 0 };
const REAR = { right: [0.55, 2.75, 0.6], weapon: { pitch: 0, roll: 4 }, head: {} };

/** The pose of a hero in a view: `bust`, `ceremony`, `side` or `rear`. */
export function poseOf({ pose = 'proud' }, view) {
  const own = typeof pose === 'string' ? POSES[pose] : pose;
  if (view === 'side')
    return { ...own, ...SIDE, legs: { spread: own.legs.spread, stride: Math.max(0.38, own.legs.stride) } };
  if (view === 'rear') return { ...own, ...REAR };
  return own;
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

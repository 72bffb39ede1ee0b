/**
 * The army as figures: soldiers drawn like heroes, and the vehicles that carry a specialty. Grade 0 is the plain army in olive
 * and coral, 1 the elite in ivory, teal and gold.
 */
import { P } from '../studio/palette.js';
import { crate } from './things.js';
import { gunship, jet, lorry, tank } from './vehicles.js';

const OLIVE = '#7a8a4e';

const UNIFORMS = [
  {
    gear: 'steel',
    outfit: {
      main: OLIVE,
      second: '#a8946a',
      trim: P.coral,
      metal: P.copper,
      hat: '#66783f',
      pauldrons: P.coral,
      legs: '#5c5040',
      gloves: '#6a4630',
      pattern: 'straps',
      cut: 'jacket',
      collar: 'round',
      pack: P.wood,
      gem: P.amber,
    },
  },
  {
    gear: 'parade',
    outfit: {
      main: P.ivory,
      second: P.teal,
      trim: P.teal,
      metal: P.gold,
      hat: P.ivory,
      pauldrons: P.gold,
      legs: P.navy,
      gloves: P.teal,
      pattern: 'vest',
      cut: 'jacket',
      collar: 'high',
      pack: P.teal,
      gem: P.wonder,
    },
  },
];

const FACES = [
  { skin: '#e8ac80', eye: '#5a7a9a', hair: '#8a5a34' },
  { skin: '#9a6444', eye: '#5a3a22', hair: '#2a2022' },
  { skin: '#f4c8a4', eye: '#4f8a5a', hair: '#d8903c', lashes: true },
  { skin: '#c4885a', eye: '#6a4426', hair: '#3a2620' },
];

/** A soldier for `kit/hero`: `grade`, one of four `face`s, and changes to outfit, gear, weapon and pose. */
export function trooper({ grade = 0, face = 0, gear, outfit, ...more } = {}) {
  const uniform = UNIFORMS[grade];
  const { skin, eye, hair, lashes } = FACES[face];
  return {
    skin,
    hair: { style: lashes ? 'bob' : 'short', colour: hair },
    head: { width: 1, jaw: lashes ? 0.56 : 0.66, nose: lashes ? 0.75 : 1.1, neck: 0.42 },
    face: { eye, lashes, mouth: 'firm', browAngle: 0.04, browWidth: 0.065, lid: 0.1 },
    gear: gear ?? [uniform.gear],
    outfit: { ...uniform.outfit, ...outfit },
    weapon: 'rifle',
    build: { shoulders: 1.04, bulk: 0.98 },
    pose: 'ready',
    ...more,
  };
}

const ELITE = { body: P.ivory, trim: P.teal, mark: P.gold };

/** A tank behind a wall of steel. */
export function bulwark(m, paint = ELITE) {
  tank(m, 1, paint);
  m.at(0, 0.12, 1.62, { pitch: -10 }, () => {
    for (const side of [-1, 0, 1])
      m.at(side * 0.72, 0, -0.16 * Math.abs(side), { turn: side * 24 }, () => {
        m.box(0, 0, 0, 0.76, 1.25, 0.16, paint.trim, { bevel: 0.06 });
        m.box(0, 0.18, 0.07, 0.46, 0.86, 0.1, paint.body, { bevel: 0.04 });
      });
    m.ball(0, 0.62, 0.14, [0.17, 0.17, 0.08], P.gold);
  });
}

/** A tank with a ram's head for a bow. */
export function ram(m, paint = { body: '#c8503c', trim: '#7a3430', mark: P.gold }) {
  tank(m, 0, paint);
  m.at(0, 0.62, 1.55, () => {
    m.ball(0, 0, 0, [0.5, 0.46, 0.62], P.gold);
    m.ball(0, -0.12, 0.5, [0.3, 0.28, 0.26], P.gold);
    for (const side of [-1, 1]) {
      m.at(side * 0.56, 0.06, -0.02, { turn: 90 + side * 12 }, () => {
        m.ring(0, 0, 0, 0.34, 0.14, P.bone, { upright: true, arc: 300 });
      });
      m.ball(side * 0.25, 0.1, 0.5, 0.08, P.molten, { glow: 0.7, sides: 10 });
    }
  });
}

/** A lorry with a crane and everything to build a bridge. */
export function engineers(m, cab = '#f0b02c') {
  lorry(m, {
    cab,
    load() {
      m.drum(0, 0, 0.4, 0.42, 0.25, P.dark, { sides: 16 });
      m.box(0, 0.2, 0.35, 0.6, 0.55, 0.6, cab, { bevel: 0.09 });
      m.beam([0, 0.55, 0.3], [0, 1.75, -1.1], 0.11, cab, { sides: 6 });
      m.beam([0, 0.45, -0.05], [0, 1.1, -0.5], 0.06, P.silver);
      m.beam([0, 1.75, -1.1], [0, 1.1, -1.12], 0.025, P.dark, { sides: 6 });
      m.ring(0, 1.02, -1.12, 0.11, 0.04, P.coral, { upright: true });
      for (let i = 0; i < 3; i++)
        m.beam([-0.4 + i * 0.24, 0.1, -0.95], [-0.4 + i * 0.24, 0.1, 0], 0.09, P.steel, { sides: 8 });
      crate(m, 0.4, 0, -0.55, 0.36, 8);
    },
  });
}

/** A dart of a plane. */
export const interceptor = (m, body = '#3f6cb0', mark = P.coral) => jet(m, { body, mark });

/** A gunship full of crates. */
export function carrier(m, body = '#e8873a', mark = P.ivory) {
  gunship(m, { body, mark, y: 1.75 });
  for (const z of [-0.25, 0.45]) {
    crate(m, 0, 0.42, z, 0.6, 0);
    for (const side of [-1, 1]) m.beam([side * 0.26, 1.02, z], [side * 0.2, 1.36, z], 0.02, P.rope);
  }
}

/** Fire under the feet of a soldier who flies. */
export function thrust(m) {
  for (const side of [-1, 1])
    m.at(side * 0.4, 0, 0, { pitch: 180 }, () => {
      m.cone(0, 0, 0, 0.24, 0.95, P.fire, { sides: 10, glow: 0.7 });
      m.cone(0, 0, 0, 0.14, 0.6, '#fff0a0', { sides: 10, glow: 1 });
    });
}

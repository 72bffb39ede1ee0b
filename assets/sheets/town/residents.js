/** Portraits of the twenty residents, row by row; their clothes say what they do. */
import { portrait } from '../../kit/hero/hero.js';
import { P } from '../../studio/palette.js';

/**
 * The keys are the words resident takes as skin; a word not listed here would look up undefined.
 */
const SKIN = { pale: '#f6cba6', light: '#eab48a', tan: '#c98e66', brown: '#9a6444', dark: '#70452f' };
/**
 * Shared base for head and face. In resident each person's own face fields win over these, but the
 * head is taken as it stands, so all the women have one head shape.
 */
const WOMAN = { head: { width: 0.96, jaw: 0.55, nose: 0.8, neck: 0.34 }, face: { lashes: true, browWidth: 0.045 } };
/**
 * The build is chosen in resident by comparing with this very object, so a copy or variant of it
 * would be given the narrower one, shoulders 0.92 and bulk 0.84.
 */
const MAN = { head: { width: 1, jaw: 0.66, nose: 1.15, neck: 0.46 }, face: { browWidth: 0.07 } };

/** Each trade has its colours: the commander knows a builder from a medic at a glance. */
const TRADES = {
  builder: { main: '#f0982c', second: '#f4ead6', trim: '#7a4f30', pattern: 'apron', collar: 'round' },
  science: { main: '#8460c8', second: '#f4ead6', trim: P.gold, pattern: 'vest', collar: 'high' },
  care: { main: P.white, second: '#5fcfa8', trim: '#3fa888', pattern: 'vest', collar: 'round' },
  supply: { main: '#3f8fb4', second: '#c8a060', trim: '#f4ead6', pattern: 'straps', collar: 'scarf' },
  coach: { main: '#cc4a3c', second: '#3b4152', trim: P.gold, pattern: 'yoke', collar: 'high' },
};

/**
 * Four looks against five columns: the index wraps at 4, so each row starts one look further on.
 * The first column holds residents 0, 5, 10 and 15, which take looks 0, 1, 2 and 3. Neighbours in
 * a row or column therefore differ; with a fifth look every column would repeat a single one.
 */
const LOOKS = [
  { twist: 20, sway: 3, head: { turn: 0, pitch: 0, roll: -6 } },
  { twist: -18, sway: -3, head: { turn: 8, pitch: 0, roll: 6 } },
  { twist: 12, sway: -4, head: { turn: -2, pitch: -3, roll: 5 } },
  { twist: -24, sway: 3, head: { turn: 9, pitch: 2, roll: -4 } },
];

/**
 * Builds one portrait description by layering spreads, the later winning. The outfit goes from the
 * common coat, metal and gem to the trade's colours and then more.outfit: the stonemason replaces
 * main and adds a hat but keeps the builder's apron and trim. The face goes from smile and lid to
 * the kind's fields and then the person's, so his browWidth of 0.09 beats 0.07. The hair is a pair
 * of style and colour. With no more given, beard and gear are undefined and the framing is width
 * 3.6, ground 0.54.
 */
function resident(kind, trade, skin, hair, face, more = {}) {
  return {
    skin: SKIN[skin],
    hair: { style: hair[0], colour: hair[1] },
    beard: more.beard && { style: more.beard },
    head: kind.head,
    face: { mouth: 'smile', lid: 0.06, ...kind.face, ...face },
    gear: more.gear,
    outfit: { cut: 'coat', metal: P.gold, gem: P.wonder, ...TRADES[trade], ...more.outfit },
    build: kind === MAN ? { shoulders: 1.06, bulk: 1 } : { shoulders: 0.92, bulk: 0.84 },
    framing: { width: 3.6, ground: 0.54, ...more.framing },
  };
}

/**
 * Position decides the cell and the look, and the order kept here gives each column one trade:
 * every row of five runs builder, science, care, supply, coach. Inserting or moving an entry
 * therefore shifts the poses and trades of those after it. A framing that names just a width keeps
 * the ground of 0.54; the widest, 4.25, goes with the veteran's hat.
 */
const RESIDENTS = [
  /* Inès, carpenter */
  resident(
    WOMAN,
    'builder',
    'tan',
    ['braids', '#5a3424'],
    { eye: '#5a3a22', freckles: true },
    {
      gear: ['tiedBand'],
      framing: { width: 4 },
      outfit: { trim: '#d25843' },
    },
  ),
  /* Tao, researcher in the greenhouses */
  resident(
    MAN,
    'science',
    'light',
    ['fringe', '#2a2226'],
    { eye: '#4a3626', tilt: 0.06, browHeight: 0.04 },
    {
      gear: ['glasses'],
      outfit: { second: '#78b84f' },
    },
  ),
  /* Mara, first responder */
  resident(
    WOMAN,
    'care',
    'dark',
    ['cords', '#2a2022'],
    { eye: '#6a4426', lips: '#b84a50' },
    {
      gear: ['band', 'earrings'],
      outfit: { main: '#e0503c', trim: P.white },
    },
  ),
  /* Jules, courier of the northern roads */
  resident(
    MAN,
    'supply',
    'pale',
    ['short', '#c8702c'],
    { eye: '#3f86c0', mouth: 'grin', freckles: true },
    {
      gear: ['beanie'],
      outfit: { hat: '#d25843' },
      framing: { width: 3.85, ground: 0.56 },
    },
  ),
  /* Nia, who trains the patrols */
  resident(
    WOMAN,
    'coach',
    'brown',
    ['ponytail', '#241c20'],
    { eye: '#5a3a22', mouth: 'grin', browAngle: 0.05 },
    {
      gear: ['tiedBand'],
      framing: { width: 4 },
      outfit: { trim: '#ffd25a' },
    },
  ),
  /* Gus, stonemason */
  resident(
    MAN,
    'builder',
    'pale',
    ['short', '#9a948c'],
    { eye: '#5a7a8a', old: true, browWidth: 0.09 },
    {
      beard: 'full',
      gear: ['flatCap'],
      outfit: { hat: '#8a7a6a', main: '#a8906c' },
    },
  ),
  /* Lila, botanist */
  resident(
    WOMAN,
    'science',
    'tan',
    ['ringlets', '#4a2c20'],
    { eye: '#4f9a48' },
    {
      gear: ['flower'],
      outfit: { main: '#5fa04a', flower: '#ff8ab0' },
      framing: { width: 3.75 },
    },
  ),
  /* Kenji, nurse at the east gate */
  resident(MAN, 'care', 'light', ['sweep', '#26222c'], { eye: '#4a3626', tilt: 0.06, veil: '#bfeee0' }),
  /* Rami, leader of the desert caravan */
  resident(
    MAN,
    'supply',
    'brown',
    ['short', '#241c1c'],
    { eye: '#6a4426', mouth: 'smirk' },
    {
      beard: 'short',
      gear: ['turban'],
      outfit: { hat: '#f0e2c0', main: '#c8823c', trim: '#3f8fb4' },
      framing: { width: 4, ground: 0.59 },
    },
  ),
  /* Alba, who teaches the scouts */
  resident(
    WOMAN,
    'coach',
    'pale',
    ['plait', '#e6e2dc'],
    { eye: '#4f8a9a', old: true, browColour: '#c8c2b8' },
    {
      gear: ['feathered'],
      outfit: { hat: '#4f8a48', main: '#4f8a48', trim: '#e0503c' },
      framing: { width: 3.75 },
    },
  ),
  /* Béa, mechanic of the viaduct */
  resident(
    WOMAN,
    'builder',
    'dark',
    ['puffs', '#2a2022'],
    { eye: '#6a4426', mouth: 'laugh', plaster: '#f6dcb8' },
    {
      gear: ['goggles'],
      outfit: { main: '#4f78a8', second: '#f0982c' },
      framing: { width: 4.15 },
    },
  ),
  /* Ravi, engineer of the power grid */
  resident(
    MAN,
    'science',
    'brown',
    ['short', '#241c1c'],
    { eye: '#5a3a22', browWidth: 0.085 },
    {
      beard: 'moustache',
      gear: ['steel'],
      outfit: { hat: '#ffcc3c', main: '#4a5a80', trim: '#ffcc3c' },
      framing: { width: 3.8 },
    },
  ),
  /* Zoé, doctor of the highlands */
  resident(
    WOMAN,
    'care',
    'brown',
    ['afro', '#3a2420'],
    { eye: '#5a3a22', lips: '#b84a50' },
    {
      gear: ['glasses', 'earrings'],
      outfit: { metal: '#e0503c' },
      framing: { width: 3.85 },
    },
  ),
  /* Otis, cook of the convoys */
  resident(
    MAN,
    'supply',
    'dark',
    ['bald', '#2a2022'],
    { closed: true, eye: '#2a2022', mouth: 'laugh' },
    {
      beard: 'moustache',
      gear: ['chef'],
      outfit: { main: P.white, pattern: 'buttons', second: '#f4ead6', trim: '#e0503c' },
      framing: { width: 4.05, ground: 0.58 },
    },
  ),
  /* Sora, mentor of the guard */
  resident(
    WOMAN,
    'coach',
    'light',
    ['knot', '#8a8890'],
    { eye: '#4a3626', tilt: 0.08, scar: 1, mouth: 'firm' },
    {
      outfit: { main: '#3b4a68', trim: '#d25843' },
      framing: { width: 4, ground: 0.58 },
    },
  ),
  /* Omar, architect of the citadel */
  resident(
    MAN,
    'builder',
    'brown',
    ['curls', '#6a6468'],
    { eye: '#5a3a22', old: true, browWidth: 0.085 },
    {
      beard: 'short',
      gear: ['glasses'],
      outfit: { main: '#2f8f94', pattern: 'vest', collar: 'high', trim: P.gold },
    },
  ),
  /* Yuna, physicist of the observatory */
  resident(
    WOMAN,
    'science',
    'pale',
    ['bob', '#2c2a44'],
    { eye: '#6a52b0', tilt: 0.07 },
    {
      gear: ['moon'],
      outfit: { metal: '#ffd25a', gem: '#b48cff' },
      framing: { width: 3.85, ground: 0.56 },
    },
  ),
  /* Félix, surgeon of the last line */
  resident(
    MAN,
    'care',
    'tan',
    ['bald', '#4a3020'],
    { eye: '#3f8a7a', stubble: true, mouth: 'smirk' },
    {
      gear: ['headMirror'],
      outfit: { main: '#5fcfa8', second: P.white, trim: P.white },
    },
  ),
  /* Liv, navigator of the flooded lands */
  resident(
    WOMAN,
    'supply',
    'pale',
    ['long', '#f2cc6a'],
    { eye: '#2f9ab8', mouth: 'smirk' },
    {
      gear: ['cap'],
      outfit: { main: '#2f4a7d', hat: P.white, second: '#2f4a7d', pattern: 'buttons', collar: 'high', trim: P.gold },
      framing: { width: 3.85, ground: 0.56 },
    },
  ),
  /* Dario, veteran of all six regions */
  resident(
    MAN,
    'coach',
    'tan',
    ['short', '#b8b2aa'],
    { eye: '#6a4426', old: true, browColour: '#a8a29a' },
    {
      beard: 'moustache',
      gear: ['hat', 'eyepatch'],
      outfit: { hat: '#7a4f30', main: '#8a5c38', trim: '#d25843' },
      framing: { width: 4.25, ground: 0.55 },
    },
  ),
];

/**
 * Each portrait call is made while the module loads, and its result is the cell. The bust is
 * written after the spread, so the look picked by index wins over a bust in the person. Twenty
 * residents fill the 5 by 4 grid exactly; one more would need another row.
 */
export const sheets = {
  residents: {
    columns: 5,
    rows: 4,
    cell: 128,
    cells: RESIDENTS.map((person, i) => portrait({ ...person, bust: LOOKS[i % LOOKS.length] })),
  },
};

/** The colours of the game. A paint is a colour, or a colour with its surface: `{ colour, rough, metal, glow, night }`. */
import { Color } from 'three';

const GOLD = { metal: 0.45, rough: 0.3 };
const STEEL = { metal: 0.3, rough: 0.4 };
const lit = (colour, glow, night) => ({ colour, glow, night, rough: 0.3 });

export const P = {
  cream: '#efe2c8',
  ivory: '#e9e0d0',
  pearl: '#efe7d8',
  white: '#f6f1e6',
  stone: '#b9b0a4',
  darkStone: '#8f8a88',
  paving: '#beb3a4',
  wood: '#a4703f',
  darkWood: '#7a4f30',
  plank: '#c29460',
  canvas: '#e3cfa0',
  darkCanvas: '#c9ad78',
  rope: '#d8bf8a',
  brick: '#b8694a',
  soil: '#6b4a30',
  earth: '#a98a5e',
  navy: '#2f4a6d',
  dark: '#3b4152',
  coal: '#4b4a55',

  teal: '#238c92',
  coral: '#d25843',
  orange: '#ee8a35',
  violet: '#7d5fc0',
  mint: '#5fcfa8',
  green: '#5da04a',

  grass: '#86ad55',
  leaf: '#4f9a48',
  lightLeaf: '#78b84f',
  limeLeaf: '#9cc95a',
  pine: '#3f8a50',
  autumn: '#e0a04a',

  gold: { colour: '#efb74c', ...GOLD },
  copper: { colour: '#c9764a', ...GOLD },
  silver: { colour: '#c9d3dc', ...STEEL },
  steel: { colour: '#7f8b99', ...STEEL },
  iron: { colour: '#565d6b', ...STEEL },

  window: lit('#ffcf70', 0.42, 1.3),
  coolWindow: lit('#8fd2de', 0.2, 1.3),
  lamp: lit('#ffcf70', 0.7, 2),
  wonder: lit('#56e6e2', 0.55, 1.6),
  fire: lit('#ff6418', 0.8, 1.8),
  molten: lit('#ff8a22', 0.7, 2),
  glass: { colour: '#a8e0e0', rough: 0.12, glass: true },
  clearGlass: { colour: '#c8f0ee', rough: 0.1, glass: true, opacity: 0.13 },

  skin: ['#e0a87c', '#8f5b3d', '#f0c4a0', '#b97a50'],
  varrow: '#5b3a66',
  bone: '#e8d8b8',
  amber: lit('#ff9a3a', 1, 1.9),
};

const LINEAR = new Map();

/** The colour of a paint as linear light, `[r, g, b]`; such a list passes through. */
export function linear(paint) {
  if (Array.isArray(paint)) return paint;
  const colour = paint.colour ?? paint;
  if (Array.isArray(colour)) return colour;
  let rgb = LINEAR.get(colour);
  if (!rgb) LINEAR.set(colour, (rgb = new Color(colour).toArray()));
  return rgb;
}

/** A paint between two others: `share` 0 gives the first, 1 the second. Keeps the first one's surface. */
export function mix(first, second, share) {
  const colour = `#${new Color(first.colour ?? first).lerp(new Color(second.colour ?? second), share).getHexString()}`;
  return first.colour ? { ...first, colour } : colour;
}

/** The same paint, lighter (above 1) or darker. */
export function tone(paint, factor) {
  const colour = linear(paint).map((channel) => channel * factor);
  return { ...(paint.colour ? paint : {}), colour };
}

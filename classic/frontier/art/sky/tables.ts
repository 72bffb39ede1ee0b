import type { BuildingId } from '../../ground/vocabulary.ts';
import type { SkyPhase } from '../../../../shared/drawing/daylight.ts';

interface Season {
  fr: string;
  en: string;
  /** Tint over the whole view. */
  day: string;
  /** Air at night: above, and at the horizon. */
  night: string;
  edge: string;
  /** Light of its lamps. */
  lamp: string;
}

/** The four seasons' looks. */
export const palette: Season[] = [
  { fr: 'Braises', en: 'Embers', day: '#f4aa4713', night: '#29173e', edge: '#913f35', lamp: '#ffaf39' },
  { fr: 'Pluie', en: 'Rain', day: '#2474a31a', night: '#081b3b', edge: '#256c86', lamp: '#ffbf55' },
  { fr: 'Neige', en: 'Snow', day: '#9dd4ff27', night: '#111442', edge: '#3e5ba0', lamp: '#ffd892' },
  { fr: 'Prismes', en: 'Prisms', day: '#8f59c314', night: '#1b0c40', edge: '#67368c', lamp: '#ffb861' },
];

export const phases: Record<SkyPhase, { icon: string; fr: string; en: string }> = {
  night: { icon: '☾', fr: 'Nuit', en: 'Night' },
  dawn: { icon: '☀', fr: 'Aube', en: 'Dawn' },
  day: { icon: '☀', fr: 'Jour', en: 'Day' },
  dusk: { icon: '◐', fr: 'Crépuscule', en: 'Dusk' },
};

/** Where a building's window and lamp shine, off its foot in world units. */
export const facades: Record<string, [windowX: number, windowY: number, lampX: number, lampY: number]> = {
  hq: [-19, -23, 28, -30],
  barracks: [7, -24, -27, -48],
  foundry: [34, -31, 14, -56],
  lab: [-33, -41, 30, -26],
  mill: [14, -49, -35, -21],
  hospital: [-37, -23, 29, -48],
  tavern: [17, -32, -38, -29],
  market: [-28, -24, 27, -22],
  workshop: [30, -26, -20, -18],
} satisfies Partial<Record<BuildingId, [number, number, number, number]>>;

/** Buildings with cold light. */
export const cool = new Set(['lab', 'hospital', 'academyhall', 'power', 'refinery', 'radar']);

export const fract = (n: number): number => n - Math.floor(n);

/** Where the weather's particles start, as fractions of the view, and how each one moves. */
export const motes = Array.from({ length: 52 }, (_, i) => ({
  x: fract(0.618034 * i + 0.19),
  y: fract(0.4133 * i * i + 0.3),
  size: 0.45 + 0.54 * fract(0.731 * i),
  wave: 1.618 * i,
  speed: 0.75 + 0.45 * fract(0.929 * i),
}));

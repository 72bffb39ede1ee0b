/**
 * Where models stand to be drawn: camera, light and colour step in one record. A sheet names one of these and may change
 * single values. Widths are in model units, so a stage fits cells of any pixel size.
 */

/** Late-morning sun from the upper left, an open sky, a warm ground. */
export const DAY = {
  /* Camera: degrees, then how many units fit across the picture, and where `target` lands as shares of it. */
  azimuth: 45,
  elevation: 38.682,
  width: 5.25,
  middle: 0.5,
  ground: 0.69,
  target: [0, 0, 0],
  /**
   * True perspective instead, looking level to -z: `{ height, back, focal, horizon }`. `height` above the ground and `back`
   * before the origin, `focal` in picture widths, `horizon` as a share of the height (below 0 is above the picture).
   */
  lens: null,
  /** Air between us and what is far: `{ colour, from, to }`, in units behind the target (with a lens: from the lens). */
  haze: null,

  sun: '#ffe3b8',
  sunStrength: 3.1,
  sunFrom: [-0.55, 1.05, 0.72],
  sunSoftness: 0.09,
  skyTop: '#bcd4ff',
  skyHorizon: '#ffe9d2',
  skyStrength: 2.1,
  bounceTop: '#cfe2ff',
  bounceGround: '#9a7a58',
  bounceStrength: 0.42,
  room: 0.3,
  /** 0 shows the glow by day, 1 that by night. */
  night: 0,

  /** Half the width of the space that casts shadows, and its middle. */
  reach: 4,
  centre: [0, 1, 0],
  shadowMap: 1024,
  shadowBias: 0.012,
  /** How dark the shadow on the ground is; the game draws its own under most pictures. */
  groundShadow: 0,

  exposure: 1,
  ridge: 0.5,
  crease: 0.45,
  contour: 0.6,
  contourStep: 0.12,
  saturation: 1.15,
  contrast: 0.3,
  rim: 0.55,
  grain: 0.06,
  grainScale: 3,
  /** Share of the picture over which ground shadows fade out at its edge. */
  fade: 0.08,
  glow: 0.55,
  glowSize: 1,
  /** Width of a dark outline stamped round the finished picture, as a share of the cell. */
  outline: 0,

  passes: 32,
};

/** A town building on its plot: pads are 3.3 units wide. */
export const BUILDING = DAY;

/** A soldier, vehicle or creature about 3 units long; it looks along +z. */
export const UNIT = {
  ...DAY,
  width: 4.4,
  ground: 0.72,
  centre: [0, 1.2, 0],
  contourStep: 0.16,
  grainScale: 2,
};

/** A large piece of land with many models on it. */
export const LAND = {
  ...DAY,
  ground: 0.5,
  reach: 30,
  centre: [0, 0, 0],
  shadowMap: 4096,
  shadowBias: 0.03,
  contourStep: 0.14,
  contour: 0.5,
  saturation: 1.06,
  exposure: 0.97,
  glow: 0.35,
  fade: 0,
  passes: 32,
};

/* People and heroes are 6.5 units tall; a softer light keeps the features of dark skin. */
const FIGURE = {
  ...DAY,
  sunFrom: [-0.75, 0.95, 1],
  sunStrength: 2.9,
  skyStrength: 1.9,
  bounceStrength: 0.72,
  bounceGround: '#b08a6c',
  reach: 5.5,
  centre: [0, 3.5, 0],
  shadowBias: 0.03,
  rim: 1,
  ridge: 0.35,
  crease: 0.4,
  contour: 0.45,
  contourStep: 0.3,
  grain: 0.035,
  grainScale: 1.2,
  fade: 0,
};

/** Head and shoulders, for round and square portraits. */
export const BUST = {
  ...FIGURE,
  azimuth: 14,
  elevation: 4,
  width: 3.88,
  target: [0, 5.45, 0],
  ground: 0.56,
  reach: 2.9,
  centre: [0, 5.3, 0],
  shadowMap: 512,
};

/** Down to the waist, with a weapon and a medallion behind. */
export const CEREMONY = {
  ...FIGURE,
  azimuth: 0,
  elevation: 3,
  width: 5.5,
  target: [0, 5.25, 0],
  ground: 0.52,
  reach: 3.6,
  centre: [0, 5, -0.5],
  shadowMap: 512,
};

/** The whole figure on the ground: from the side or from behind. */
export const FULL_FIGURE = { ...FIGURE, azimuth: 0, elevation: 12, width: 8.26, target: [0, 3.4, 0], ground: 0.53 };

/** An icon about 2.4 units wide round the origin. */
export const ICON = {
  ...DAY,
  azimuth: 20,
  elevation: 16,
  width: 3.12,
  ground: 0.5,
  sunFrom: [-0.7, 1, 1.1],
  bounceStrength: 0.7,
  reach: 2.6,
  centre: [0, 0, 0],
  exposure: 1.08,
  ridge: 0.6,
  contourStep: 0.25,
  rim: 0.8,
  grain: 0.02,
  fade: 0,
  glow: 0.2,
  outline: 0.0266,
};

import type { Tile } from '../../ground/records.ts';

/** Where objects meet the column on the road, which runs from 0.02 down to here. */
export const CONTACT = 0.82;
/** Neither gates nor powers bring a column above this, nor its barrier. */
export const MOST_TROOPS = 999;
/** Objects fall this far a second; a guardian comes slower. */
export const FALL = 0.26;
export const GUARDIAN_FALL = 0.1;
/** From this difficulty on a sector has a heavy guardian, and it weaves. */
export const HEAVY_POWER = 55;
/** Seconds between two healings on the road. */
export const HEAL_SECONDS = 5;
/** How far a column slides in a second, in widths of the road. */
export const SLIDE = 1.9;
/** Seconds between two gate pairs. */
export const PAIR_SECONDS = 6;
/** When the guardian of a sector steps onto the road, and when the battle is lost at the latest. */
export const GUARDIAN_AT = 18;
export const SECTOR_SECONDS = 26;

/** Battle seconds that a player's own steering holds; as long, nobody steers a fresh column. */
export const MANUAL_SECONDS = 4;

/** What every battle starts with at play time `now`. */
export const freshBattle = (now: number) => ({
  manualUntil: MANUAL_SECONDS,
  x: 0.5,
  aim: 0.5,
  burstReady: now + 2,
  burstAt: null,
  t: 0,
  objects: [],
  nextShot: 0,
  nextHeal: HEAL_SECONDS,
  loss: 0,
  shot: null,
  autoPowers: false,
});

type GatePairs = readonly (readonly [string, string])[];

const OPEN_GROUND: GatePairs = [
  ['+14', '−6'],
  ['÷2', '×2'],
  ['×2', '−9'],
];

const GATES: Partial<Record<Tile['kind'], GatePairs>> = {
  farm: [
    ['+8', '+3'],
    ['×2', '−5'],
    ['+12', '÷2'],
  ],
  mine: [
    ['+5', '+12'],
    ['−8', '+10'],
    ['×2', '÷2'],
  ],
  relay: [
    ['+10', '−4'],
    ['÷2', '×2'],
    ['+18', '−9'],
  ],
  fort: [
    ['−6', '+5'],
    ['×2', '+9'],
    ['−12', '÷2'],
  ],
  core: [
    ['×2', '−12'],
    ['−16', '÷2'],
    ['×2', '+16'],
  ],
  ruins: [
    ['+4', '+11'],
    ['÷2', '+14'],
    ['−7', '×2'],
  ],
};

/** The three gate pairs of a sector, in road order. */
export function gatesOf(kind: Tile['kind']): GatePairs {
  return GATES[kind] ?? OPEN_GROUND;
}

/** Seconds from one wave's opening to the next, of preparation before the first, and of a breach's whole life. */
export const WAVE = 18;
export const PREP = 12;
export const WAVES = 10;
export const LIMIT = PREP + WAVES * WAVE + 12;

export const LANES = 3;
export const WALL = 240;
export const ENERGY = 55;
export const MAX_ENERGY = 100;

/** Seconds between two powers of one defender, and between two of its shots. */
export const POWER_REST = 3;
export const SHOT_REST = 0.4;

/** Seconds before a defender may open a breach of its own. */
export const START_REST = 90;

/** Bounds of the lists that a save may hold. */
export const MAX_BREACHES = 8;
export const MAX_DEFENDERS = 9;
export const MAX_ENEMIES = 100;
export const MAX_EFFECTS = 32;
export const MAX_SCHEDULE = 12;
export const HISTORY = 6;

/** Enemies come in twelve looks: a light and a heavy one for each of six regions. */
export const REGIONS = 6;

/** Seconds that an effect stays on the phones' screens. */
export const EFFECT_AGE = 1.2;

export type BreachPower = 'wall' | 'heal' | 'freeze' | 'blast';

/** Energy price of each power. */
export const COST: Readonly<Record<BreachPower, number>> = { wall: 24, heal: 38, freeze: 35, blast: 48 };

export const BARRIER = { gain: 45, max: 90, refusedFrom: 70 } as const;
export const REPAIR = 55;
export const FREEZE = 4;

/** Part of an enemy's full health that a pulse takes. */
export const PULSE = { boss: 0.34, common: 0.9 } as const;

/** Energy that a kill brings. */
export const REFILL = { boss: 18, common: 4 } as const;

/** Strength of the enemies at difficulties 1, 2 and 3, and what each further defender adds to it. */
export const TIERS = [1, 1.85, 3.1] as const;
export const CROWD = 0.61;

/** What sets heavy and fast enemies apart; speeds are lane lengths a second. */
export const HEAVY = { hp: 1.65, speed: 0.105 } as const;
export const FAST = { hp: 0.66, speed: 0.18 } as const;
export const PLAIN = { hp: 1, speed: 0.132 } as const;
export const BOSS_SPEED = 0.076;

/** Damage to the wall by a guardian. */
export const BOSS_LEAK = 112;

/** Lanes of the first, second and third defender, and so on around. */
export const STARTING_LANES = [1, 0, 2] as const;

/** A shot's strength: into the own lane by itself or as ordered, and into another lane. */
export const SHOT = { auto: 1, manual: 1.32, elsewhere: 0.28 } as const;

/** How the picture shows who falls, and how waves come: seconds, and progress from the portal (0) to the wall (1). */
export const FALL = {
  /** Whoever is struck above this is thrown out of the portal, to `far` or up to `spread` further. */
  portal: 0.16,
  far: 0.2,
  spread: 0.18,
  /** An enemy of the last snapshot this close above a death is the one that died. */
  near: 0.14,
  thrown: 0.55,
  lies: 2.9,
  /** The ground remembers so many deaths for so long. */
  scar: 14,
  most: 20,
  flash: 0.45,
  /** The next wave gathers behind the portals for so long, and is called out for so long. */
  gather: 8,
  called: 2.2,
} as const;

/** The end of a breach as the page plays it on: seconds after it, and shares of the way and of the wall. */
export const END = {
  lasts: 1.5,
  /** A picture older than this is too old to play on from. */
  stale: 2,
  /** Who is this close to the wall strikes it; the others are shot. */
  near: 0.03,
  crash: 0.22,
  swing: 0.06,
  /** Whoever has struck it bursts for so long until he is gone. */
  bursts: 0.3,
  shot: 0.12,
  /** Gates begin to close, and take so long; defenders jump for joy. */
  closes: 0.4,
  closing: 0.34,
  cheers: 0.5,
  /** A wall with no more than this part of its strength gives way. */
  weak: 0.05,
  /** How fast foes run through it: lane lengths a second, a second. */
  run: 0.8,
  through: 1.8,
} as const;

import type { BuildingId } from '../../ground/vocabulary.ts';

export type RivalMode = 'learn' | 'social' | 'lively';
export type Personality = 'rookie' | 'regular' | 'skilled';
type FactionId = 'ash' | 'frost';

export interface PacingMode {
  fr: string;
  en: string;
  /** Play seconds of a human's beginner period. */
  grace: number;
  /** Multiplier of every waiting time of the rivals. */
  delay: number;
  /** Play seconds a human is spared after a raid. */
  rest: number;
  /** Headquarters levels a rival may run ahead of the median human. */
  lead: number;
}

export const modes: Record<RivalMode, PacingMode> = {
  learn: { fr: 'Découverte', en: 'Learning', grace: 3600, delay: 1.35, rest: 1800, lead: 1 },
  social: { fr: 'Détente', en: 'Casual', grace: 1800, delay: 1, rest: 1200, lead: 2 },
  lively: { fr: 'Soutenu', en: 'Active', grace: 900, delay: 0.82, rest: 900, lead: 3 },
};

export interface Profile {
  fr: string;
  en: string;
  /** Multiplier of the rival's own waiting times. */
  delay: number;
  /** Chance that a decision is wasted. */
  miss: number;
  /** Among how many of the best targets it picks. */
  choice: number;
  /** Added to the mode's lead. */
  lead: number;
}

export const profiles: Record<Personality, Profile> = {
  rookie: { fr: 'Débutant', en: 'Beginner', delay: 1.43, miss: 0.38, choice: 5, lead: 0 },
  regular: { fr: 'Habitué', en: 'Regular', delay: 1, miss: 0.22, choice: 3, lead: 1 },
  skilled: { fr: 'Expérimenté', en: 'Experienced', delay: 0.83, miss: 0.11, choice: 2, lead: 2 },
};

interface FactionBot {
  name: string;
  captains: [string, string];
  /** Site on the 24-step grid that is stretched over the board. */
  x: number;
  y: number;
}

export interface RivalFaction {
  id: FactionId;
  name: string;
  color: string;
  /** The first one leads. */
  bots: [FactionBot, FactionBot];
  /** Play seconds to the first raid council and to the first border expansion. */
  raid: number;
  expand: number;
}

export const rivals: RivalFaction[] = [
  {
    id: 'ash',
    name: 'Cendre',
    color: '#ff714d',
    bots: [
      { name: 'Vesper', captains: ['nova', 'bram'], x: 7, y: 6 },
      { name: 'Scoria', captains: ['volt', 'jade'], x: 7, y: 10 },
    ],
    raid: 210,
    expand: 95,
  },
  {
    id: 'frost',
    name: 'Givre',
    color: '#48c6ff',
    bots: [
      { name: 'Skadi', captains: ['odin', 'luna'], x: 17, y: 18 },
      { name: 'Isen', captains: ['sky', 'iris'], x: 17, y: 14 },
    ],
    raid: 320,
    expand: 115,
  },
];

export interface Settler extends FactionBot {
  personality: Personality;
  color: string;
}

/** Independent computer commanders. Their position here is part of their ids and timings. */
export const settlers: Settler[] = [
  { name: 'Milo', personality: 'rookie', color: '#ffb96b', x: 2, y: 2, captains: ['nova', 'mei'] },
  { name: 'Yara', personality: 'regular', color: '#be91ff', x: 22, y: 2, captains: ['jade', 'bram'] },
  { name: 'Pico', personality: 'rookie', color: '#8adc84', x: 2, y: 22, captains: ['sky', 'iris'] },
  { name: 'Nora', personality: 'skilled', color: '#ff8df1', x: 22, y: 22, captains: ['volt', 'luna'] },
  { name: 'Léo', personality: 'regular', color: '#ffd44f', x: 12, y: 2, captains: ['rex', 'iris'] },
  { name: 'Suki', personality: 'rookie', color: '#67d8ca', x: 2, y: 12, captains: ['mei', 'bram'] },
  { name: 'Otis', personality: 'regular', color: '#96aeff', x: 22, y: 12, captains: ['odin', 'nova'] },
  { name: 'Alba', personality: 'regular', color: '#e5ed82', x: 12, y: 22, captains: ['luna', 'jade'] },
];

/** The grid of the sites above spans this many steps, whatever the board's size. */
export const SITE_GRID = 24;

/** What a rival may build. */
export const RIVAL_BUILDINGS = [
  'barracks',
  'foundry',
  'mill',
  'lab',
  'hospital',
  'walltower',
] as const satisfies readonly BuildingId[];

/** The last building level. */
export const MOST_LEVEL = 25;

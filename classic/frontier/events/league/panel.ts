import { openDialog } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import type { ArenaMatch, Bout } from './records.ts';

export interface ArenaCue {
  /** The match. */
  key: string;
  /** Its tick. */
  at: number;
  /** 920 when the second side was struck, else 360. */
  x: number;
  strong?: boolean;
}

/** Whose matches the fight screen shows. */
export type Arena = 'league' | 'tower' | 'cargo';

/** The match on the screen. The record stays the same one while snapshots tell nothing new of it: frames hang on it. */
interface Kept {
  key: string;
  game: ArenaMatch;
  /** This match was still being fought when the screen showed it before. */
  watched: boolean;
}

/** What the player has chosen in the league, and what he watches. Times are monotonic ms. */
interface Choice {
  /** Formation 0 to 2. */
  army: number;
  /** League stage; 0 is the next one. */
  stage: number;
  arena: Arena;
  /** The match to show; empty for the one being fought. */
  record: string;
  kept: Kept | null;
  /** Until then the screen waits for a match that was just asked for. */
  pending: number;
  /** That match as it will open, if all of it is known. */
  expected: ArenaMatch | null;
  /** A replay's tick when it last started or stopped, and when that was. */
  cursor: number;
  started: number;
  paused: boolean;
  /** Play time of the newest snapshot, and when it came. */
  stamp: number;
  received: number;
  /** The tick that a live match has reached on the screen, and when it was worked out. */
  head: { tick: number; at: number } | null;
  /** The latest blow, for the sounds. */
  cue: ArenaCue | null;
}

/** A match that was asked for is waited for this long, ms. */
const STAGE_WAIT = 2000;
const TOWER_WAIT = 1300;

export const fresh = (): Choice => ({
  army: 0,
  stage: 0,
  arena: 'league',
  record: '',
  kept: null,
  pending: 0,
  expected: null,
  cursor: 0,
  started: 0,
  paused: true,
  stamp: 0,
  received: 0,
  head: null,
  cue: null,
});

const FIGHTS: Record<Arena, readonly [fr: string, en: string]> = {
  league: ['Arène', 'Arena'],
  tower: ['Tours des lignées', 'Lineage towers'],
  cargo: ['Interception', 'Interception'],
};

export const headings = ({ chosen }: Phone) => ({
  lgHome: t('Ligue des héros', 'Hero league'),
  lgFight: t(...FIGHTS[chosen.league.arena]),
  lgFriends: t('Défis amicaux', 'Friendly matches'),
  lgRules: t('Règles de la ligue', 'League rules'),
});

/** A match whose first tick is still to come. */
const awaited = ({ m }: Phone, bout: Bout): ArenaMatch => ({
  id: '',
  ids: [m.id, null],
  names: [m.name, ''],
  start: Infinity,
  log: [],
  ...bout,
});

/** Opens the fight screen: on a match that is known, or on the one that begins within `wait` ms. */
function watch(phone: Phone, arena: Arena, record: string, wait: number, bout?: Bout): void {
  const now = performance.now();
  const pending = wait && now + wait;
  const expected = bout ? awaited(phone, bout) : null;
  const start = { cursor: 0, started: now, paused: false, kept: null, head: null, cue: null };
  Object.assign(phone.chosen.league, { arena, record, pending, expected, ...start });
  openDialog(phone, 'lgFight');
}

/** A league match: the one with this id, or the one being fought. */
export const watchLeague = (phone: Phone, id = ''): void => watch(phone, 'league', id, 0);

/** The league match or trial that was just asked for. */
export function watchTrial(phone: Phone, bout?: Bout): void {
  phone.chosen.league.stage = 0;
  watch(phone, 'league', '', STAGE_WAIT, bout);
}

/** A tower fight. */
export const watchTower = (phone: Phone, id: string): void => watch(phone, 'tower', id, 0);

/** The tower fight that was just asked for. */
export const watchClimb = (phone: Phone, bout: Bout): void => watch(phone, 'tower', '', TOWER_WAIT, bout);

/** The duel for a truck's cargo, live or recorded. */
export const watchRaid = (phone: Phone, id: string): void => watch(phone, 'cargo', id, 0);

/** The latest blow of the fight on the screen, for the sounds. */
export const cue = (phone: Phone): ArenaCue | null => phone.chosen.league.cue;

export const screens = () => import('./screens.ts');

import { tileOf } from '../../ground/lookups.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import { modes, MOST_LEVEL, type PacingMode, type Personality, type Profile, profiles } from './tables.ts';

/** The clock of the beginners' period; the phone's snapshot has it too. */
type Pace = Pick<World, 'time' | 'rivalMode' | 'welcomeRestart'>;
type Newcomer = Pick<Commander, 'bot' | 'enlistedAt'>;

const HEADQUARTERS_SHELTER = 2;

export const mode = (w: Pick<World, 'rivalMode'>): PacingMode =>
  Object.hasOwn(modes, w.rivalMode) ? modes[w.rivalMode] : modes.learn;

export const personality = ({ personality: key }: Pick<Commander, 'personality'>): Personality =>
  key && Object.hasOwn(profiles, key) ? key : 'regular';

export const style = (p: Pick<Commander, 'personality'>): Profile => profiles[personality(p)];

/** Play time at which a human's beginner period ends; 0 for a computer commander. */
export const welcomeEnd = (w: Omit<Pace, 'time'>, p: Newcomer): number =>
  p.bot ? 0 : Math.max(p.enlistedAt ?? 0, w.welcomeRestart ?? 0) + mode(w).grace;

export const learning = (w: Pace, p: Newcomer | null | undefined): boolean =>
  !!p && !p.bot && w.time < welcomeEnd(w, p);

/** Sectors of a beginner, and those within two steps of its headquarters. */
export function sheltered(w: Pace & Pick<World, 'players' | 'tiles'>, tile: Tile): boolean {
  return w.players.some((p) => {
    if (!learning(w, p)) return false;
    const home = tileOf(w, p.home);
    return tile.owner === p.id || Math.abs(tile.x - home.x) + Math.abs(tile.y - home.y) <= HEADQUARTERS_SHELTER;
  });
}

/** The highest headquarters level a rival may build: a little ahead of the median human. */
export function ceiling(w: Pick<World, 'players' | 'rivalMode'>, p: Pick<Commander, 'personality'>): number {
  const levels = w.players.map(({ buildings }) => buildings.hq).sort((a, b) => a - b);
  const typical = levels[Math.floor((levels.length - 1) / 2)] ?? 1;
  return Math.min(MOST_LEVEL, typical + mode(w).lead + style(p).lead);
}

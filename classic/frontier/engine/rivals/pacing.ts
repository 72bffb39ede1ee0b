import type { Commander, Tile, World } from '../records.ts';
import { modes, profiles } from './tables.ts';
import type { PacingMode, Profile } from './tables.ts';

/** What the pacing reads of a world; the phone's snapshot has most of it too. */
export type PacedWorld = Pick<World, 'time' | 'players' | 'tiles' | 'rivalMode' | 'welcomeRestart'>;

export function mode(w: Pick<World, 'rivalMode'>): PacingMode {
  const key = w.rivalMode;
  return key && Object.hasOwn(modes, key) ? modes[key] : modes.learn;
}

export function style(p: Pick<Commander, 'personality'>): Profile {
  const key = p.personality;
  return key && Object.hasOwn(profiles, key) ? profiles[key] : profiles.regular;
}

/** Play time at which a human's beginner period ends; 0 for a computer commander. */
export function welcomeEnd(w: Pick<World, 'rivalMode' | 'welcomeRestart'>, p: Pick<Commander, 'bot' | 'enlistedAt'>): number {
  if (p.bot) return 0;
  return Math.max(p.enlistedAt ?? 0, w.welcomeRestart ?? 0) + mode(w).grace;
}

export function learning(
  w: Pick<World, 'time' | 'rivalMode' | 'welcomeRestart'>,
  p: Pick<Commander, 'bot' | 'enlistedAt'> | null | undefined,
): boolean {
  return !!p && !p.bot && w.time < welcomeEnd(w, p);
}

/** Sectors of a beginner, and those within two steps of its headquarters. */
export function sheltered(w: PacedWorld, tile: Tile): boolean {
  return false; // stand-in: rival pacing
}

/** The highest headquarters level a rival may build. */
export function ceiling(w: Pick<World, 'players' | 'rivalMode'>, p: Pick<Commander, 'personality'>): number {
  return 1; // stand-in: rival pacing
}

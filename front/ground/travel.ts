/**
 * Whether a march to a land is possible, how long it takes, and which open trails are worth taking. The server counts alike
 * when an army leaves; those of a rally leave later, at the pace of the farthest and by the trails that are open then.
 */
import { FAST_WAIT } from '../../shared/city-numbers.ts';
import { spelled } from '../../shared/typography.ts';
import type { PlayerSnapshot, Territory, WorldTrail } from '../snapshot.ts';
import { tooMany } from './campaign-route.ts';
import type { Point } from './geometry.ts';

export const MARCHES = 3;
export const ALL_AWAY = `Tes ${spelled(MARCHES)} détachements sont déjà mobilisés.`;
export const SMALLEST_MARCH = 5;
export const LARGEST_MARCH = 100_000;
/** A rally waits so many minutes for others before it leaves. */
export const RALLY_MINUTES = 3;
/** How long trails stay open after a hunt, and after one and two victories in a frontier's defence, hours. */
export const TRAILS = { hunt: 1, defence: 6, together: 24 };

export interface MarchPreview {
  /** The player's alliance owns the land. */
  ally: boolean;
  /** No detachment is left. */
  full: boolean;
  /** What stands in the way; empty when the march can start. */
  reason: string;
  /** Seconds without and with the trail. */
  normal: number;
  travel: number;
}

export interface TrailOption extends MarchPreview {
  t: Territory;
  until: number;
  /** An own army is there or on its way. */
  sent: boolean;
  /** 0 free, 1 held by others, 2 allied, 3 already served, 4 out of reach. */
  rank: number;
}

/** Seconds of a march over this distance; a trail halves it. */
export function marchSeconds(from: Point, to: Point, trail: boolean): number {
  // A whole distance stays whole here; `hypot` leaves a trace beyond it, which would cost a second.
  const normal = 30 + Math.ceil(Math.sqrt((to.x - from.x) ** 2 + (to.y - from.y) ** 2));
  return trail ? Math.ceil(normal / 2) : normal;
}

/** The same for the player's own soldiers. */
export const ownMarch = (s: PlayerSnapshot, from: Point, to: Point, trail: boolean): number =>
  s.economy?.fastTimers ? FAST_WAIT : marchSeconds(from, to, trail);

export function marchPreview(s: PlayerSnapshot, t: Territory, trail?: WorldTrail | null): MarchPreview {
  const { alliance } = s.social;
  const { home, available, armies } = s.world;
  const ally = !!alliance && t.owner === alliance.id;
  const full = armies.filter((army) => army.player === s.player.id && army.phase !== 'war').length >= MARCHES;
  let reason = '';
  if (!alliance) reason = t.blocked || 'Une alliance est nécessaire pour conquérir une terre.';
  else if (!ally && !t.available) reason = t.blocked || 'Ce secteur est fermé à la tarrowen.';
  else if (full) reason = ALL_AWAY;
  else if (available < SMALLEST_MARCH)
    reason = `Il faut ${SMALLEST_MARCH} soldats dans ta cité. Tu en as ${available}.`;
  return { ally, full, reason, normal: ownMarch(s, home, t, false), travel: ownMarch(s, home, t, !!trail) };
}

/** Open trails, the best first. */
export function trailOptions(s: PlayerSnapshot): TrailOption[] {
  const busy = new Set(
    s.world.armies
      .filter(({ player, phase }) => player === s.player.id && ['out', 'siege', 'rally'].includes(phase))
      .map(({ sector }) => sector),
  );
  const options: TrailOption[] = [];
  for (const trail of s.world.trails) {
    const t = s.social.territories?.[trail.sector - 1];
    if (trail.until <= s.now || !t) continue;
    const preview = marchPreview(s, t, trail);
    const sent = busy.has(t.id);
    const rank = preview.reason || tooMany(s.world, t) ? 4 : sent ? 3 : preview.ally ? 2 : t.owner ? 1 : 0;
    options.push({ t, until: trail.until, sent, rank, ...preview });
  }
  return options.sort((a, b) => a.rank - b.rank || a.travel - b.travel || b.t.rate - a.t.rate || a.t.id - b.t.id);
}

import type { PlayerSnapshot, StateSnapshot } from '../snapshot.ts';

/** Who plays. The number alone won't do: each world counts its commanders from 1. */
export const commanderOf = ({ player }: StateSnapshot): string | undefined => player && `${player.world}/${player.id}`;

export const plays = (s: StateSnapshot): s is PlayerSnapshot => !!(s.player && s.world?.home && s.social);

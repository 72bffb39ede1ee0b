import type { PlayerSnapshot, StateSnapshot, With } from '../snapshot.ts';

/** Who plays. The number alone won't do: each world counts its commanders from 1. */
export const commanderOf = ({ player }: StateSnapshot): string | undefined => player && `${player.world}/${player.id}`;

export const has = <K extends keyof StateSnapshot>(s: StateSnapshot, ...parts: K[]): s is With<K> =>
  parts.every((part) => s[part]);

export const plays = (s: StateSnapshot): s is PlayerSnapshot => has(s, 'player', 'world', 'social') && !!s.world.home;

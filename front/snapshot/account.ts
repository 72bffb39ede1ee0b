/** Who plays, and in which world. */

export interface Player {
  /** The commander's number in the world. */
  id: number;
  world: number;
  name: string;
  gold: number;
  merit: number;
}

export interface WorldEntry {
  id: number;
  name: string;
  /** Occupied places of 2,000. */
  count: number;
  joined: boolean;
  alliances?: number;
  /** Whom it fights this week; absent for the echo. */
  rival?: string;
  /** Percent. */
  infection?: number;
  /** Of its season, 1 to 6. */
  week?: number;
}

export type AlertKind =
  | 'build'
  | 'research'
  | 'chat'
  | 'private'
  | 'invite'
  | 'war'
  | 'infection'
  | 'chapter'
  | 'reward'
  | 'governor'
  | 'siege'
  | 'frontier';

/** Absent alert categories count as on. */
export interface Preferences extends Partial<Record<AlertKind, boolean>> {
  language: 'fr' | 'en';
  alerts: boolean;
  /** "22:00", or empty. */
  quietStart: string;
  quietEnd: string;
}

export interface Profile {
  /** 1 to 8. */
  avatar: number;
  preferences: Preferences;
}

export interface MeritRow {
  name: string;
  merit: number;
  /** Name of the commander's world. */
  world?: string;
}

import type { Phone } from '../../phone/kit/phone.ts';

export interface ArenaCue {
  /** The match. */
  key: string;
  /** Its tick. */
  at: number;
  /** 920 when the second side was struck, else 360. */
  x: number;
  strong?: boolean;
}

// stand-in: hero league

export const headings = () => ({});

/** The latest blow of the fight on the screen, for the sounds. */
export const cue = (_phone: Phone): ArenaCue | null => null;

import type { Realm } from './record.ts';
import type { Setting } from './subject.ts';
import { SUBJECTS } from './subjects.ts';

/** What the rules need from outside. */
export interface Env {
  /** The real clock, Unix milliseconds. */
  now: number;
  /** 64 hexadecimal digits from a strong source, new at each call. */
  secret: () => string;
  /** The clock runs by itself: administrators cannot advance it. */
  natural: boolean;
  /** Whether an account has this name. */
  nameTaken: (name: string) => boolean;
  /** Hears what the operator should know. */
  tell?: (what: string) => void;
  /** Hears of faults in the rules; what they had begun is undone. */
  fault?: (error: unknown, where: string) => void;
}

export const setting = (realm: Realm, { secret, nameTaken }: Env, time: number): Setting => ({
  realm,
  time,
  secret,
  nameTaken,
  subjects: SUBJECTS,
});

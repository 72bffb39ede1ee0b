import { DAY, MINUTE } from '../../shared/milliseconds.ts';

/** Longer leaps than this are doubted at first, ms. */
const LEAP = DAY;
/** A clock that still says so after this long is believed, ms. */
const DOUBT = 5 * MINUTE;

/**
 * The system's clock, but for a leap while the server runs: some machines wake up in the wrong year for a minute, and the
 * worlds would live through all of it. `leapt` hears of one that was believed after all.
 */
export function steadyClock(
  leapt: (by: number) => void,
  system: () => number = Date.now,
  uptime: () => number = () => performance.now(),
): () => number {
  let started = system() - uptime();
  let since: number | undefined;
  return () => {
    const leap = Math.round(system() - uptime() - started);
    const isLeap = Math.abs(leap) > LEAP;
    if (isLeap) since ??= uptime();
    if (isLeap && uptime() - since! < DOUBT) return Math.round(started + uptime());
    since = undefined;
    started += leap;
    if (isLeap) leapt(leap);
    return system();
  };
}

import type { Commander, World } from './records.ts';

type Clock = Pick<World, 'time'>;
const REPORTS = 24;

/** Leaves a message; false, so that a refused order can end with it. */
export function tell(w: Clock, p: Commander, fr: string, en: string): false {
  p.notice = { fr, en, at: w.time };
  return false;
}

/** Also logs the message. Notice and first report are one record: what is added to the report later shows in both. */
export function report(w: Clock, p: Commander, fr: string, en: string): void {
  tell(w, p, fr, en);
  p.reports = [p.notice!, ...p.reports].slice(0, REPORTS);
}

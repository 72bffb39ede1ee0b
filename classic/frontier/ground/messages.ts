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

/** News of others that takes the place of the last such: whoever acts again and again would push out all that a member keeps. */
export function renew(w: Clock, p: Commander, about: string, fr: string, en: string): void {
  p.reports = p.reports.filter((old) => old.about !== about);
  report(w, p, fr, en);
  p.notice!.about = about;
}

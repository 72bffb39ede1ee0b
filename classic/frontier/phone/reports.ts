import type { Shell } from './state.ts';
import type { CasualtyOutcome } from '../progression/clinic/rules.ts';

/** What happened: reports, absence and recordings. */
export interface ReportsScreen {
  reports(): string;
  awayReport(): string;
  archive(): string;
  /** Survivors, wounded and dead as one strip. */
  outcome(losses: CasualtyOutcome | undefined): string;
}

// stand-in: reports
export function reportsScreen(_shell: Shell): ReportsScreen {
  return {
    reports: () => '',
    awayReport: () => '',
    archive: () => '',
    outcome: () => '',
  };
}

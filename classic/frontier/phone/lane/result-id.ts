import type { LaneReport } from '../../battles/lane/report.ts';

/** Identifies a lane report for the result dialog. */
export const resultId = (report: Pick<LaneReport, 'key' | 'at'>): string => `${report.key}@${report.at}`;

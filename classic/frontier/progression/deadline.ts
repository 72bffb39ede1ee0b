/** Whether a job is done at play time `now`. Time passes in slices, whose sum may fall short of a deadline by a hair. */
export const isDue = (job: { end: number }, now: number): boolean => job.end <= now + 1e-8;

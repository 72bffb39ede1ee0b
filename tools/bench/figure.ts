import { readFileSync } from 'node:fs';

/** One line of the report; every bench file exports `figures`, which yields them. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** The aim; a larger value is a fault. */
  most?: number;
}

/** Processor time of this thread, ms. Linux alone tells it; elsewhere all of the process counts. */
function used(): number {
  try {
    return Number(readFileSync('/proc/thread-self/schedstat', 'utf8').split(' ')[0]) / 1e6;
  } catch {
    const { user, system } = process.cpuUsage();
    return (user + system) / 1000;
  }
}

/** Processor time that some work takes on average, ms: what else the machine does hardly counts. */
export function processorTime(work: () => void, times: number): number {
  // The first rounds still compile.
  for (let i = 0; i < times / 4; i++) work();
  const start = used();
  for (let i = 0; i < times; i++) work();
  return (used() - start) / times;
}

export const median = (values: number[]): number => quantile(values, 0.5);

export function quantile(values: number[], share: number): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? NaN;
}

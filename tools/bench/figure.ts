export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** The aim; a larger value is a fault. */
  most?: number;
}

/** Every bench file exports this. */
export type Figures = () => Iterable<Figure> | AsyncIterable<Figure>;

/** Median of the processor time that some work takes, ms: what else the machine does hardly counts. */
export function medianTime(work: () => void, times: number): number {
  // The first rounds still compile.
  for (let i = 0; i < times / 4; i++) work();
  return median(
    Array.from({ length: times }, () => {
      const start = process.cpuUsage();
      work();
      const { user, system } = process.cpuUsage(start);
      return (user + system) / 1000;
    }),
  );
}

export const median = (values: number[]): number => quantile(values, 0.5);

export function quantile(values: number[], share: number): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? NaN;
}

import { readFileSync } from 'node:fs';
import { cpus } from 'node:os';

/** Processor time and memory of a process; nothing where the system does not say. */
export function usage(pid: number): { seconds: number; megabytes: number } | null {
  try {
    const fields = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ')[1]!.split(' ');
    // User and system time in hundredths of a second, resident pages of 4 KB.
    return { seconds: (Number(fields[11]) + Number(fields[12])) / 100, megabytes: Number(fields[21]) / 256 };
  } catch {
    return null;
  }
}

/** Says later how much of the machine's processors was in use since now, whoever used them. */
export function machine(): () => number {
  const times = () =>
    cpus().map(({ times: { idle, ...busy } }) => ({ idle, busy: Object.values(busy).reduce((a, b) => a + b) }));
  const sum = (all: ReturnType<typeof times>, key: 'idle' | 'busy') =>
    all.reduce((total, core) => total + core[key], 0);
  const before = times();
  return () => {
    const now = times();
    const busy = sum(now, 'busy') - sum(before, 'busy');
    return busy / (busy + sum(now, 'idle') - sum(before, 'idle'));
  };
}

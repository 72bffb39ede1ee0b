import { readFileSync } from 'node:fs';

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

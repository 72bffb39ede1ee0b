/** Turns the time between two frames into whole steps. */

/** A longer stall isn't made up, so that nothing jumps. */
const LONGEST = 200;

export interface StepClock {
  /** Milliseconds towards the next step. */
  carry: number;
  /** When the last frame was drawn. */
  last: number;
}

export const startClock = (now: number): StepClock => ({ carry: 0, last: now });

/** Runs the steps that are due; `step` answers false when the run is over. */
export function runSteps(clock: StepClock, now: number, ms: number, step: () => boolean): void {
  clock.carry += Math.min(LONGEST, Math.max(0, now - clock.last));
  clock.last = now;
  while (clock.carry >= ms) {
    if (!step()) return;
    clock.carry -= ms;
  }
}

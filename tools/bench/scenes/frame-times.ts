/** Runs in the browser. */
const ROUNDS = 4;

const shown = (): Promise<unknown> => new Promise(requestAnimationFrame);

/**
 * Milliseconds of script and canvas calls, frame by frame. Each frame is shown a few times and counts with its fastest,
 * so that other programs on the machine do not.
 */
export async function frameTimes(draw: (frame: number) => void, frames: number): Promise<number[]> {
  // The pictures load on use.
  for (let i = 0; i < 60; i++) {
    draw(0);
    await shown();
  }
  const times = Array.from({ length: frames }, () => Infinity);
  for (let round = 0; round < ROUNDS; round++) {
    for (let i = 0; i < frames; i++) {
      const start = performance.now();
      draw(i);
      times[i] = Math.min(times[i]!, performance.now() - start);
      await shown();
    }
  }
  return times;
}

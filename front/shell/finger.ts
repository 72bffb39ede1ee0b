/** Nothing is replaced under a finger: a tap that began on a button, or a drag on the map, comes to its end first. */

/** Some taps end where the page doesn't hear of it; ms. */
const LONGEST = 10_000;

let down = false;
const waiting: (() => void)[] = [];

export function feelFinger(): void {
  addEventListener('pointerdown', ({ button }) => (down = button === 0), true);
  const lift = () => {
    down = false;
    // The click comes after the finger has left.
    setTimeout(() => waiting.splice(0).forEach((resolve) => resolve()));
  };
  addEventListener('pointerup', lift, true);
  addEventListener('pointercancel', lift, true);
}

/** Resolves as soon as no finger is on the page. */
export async function released(): Promise<void> {
  if (!down) return;
  await new Promise<void>((resolve) => {
    waiting.push(resolve);
    setTimeout(resolve, LONGEST);
  });
}

/** What nobody looks at yet leaves the line to the open screen. */

/** Without a new arrival for so long, the open screen has all that it needs, ms. */
const REST = 2500;
/** Somebody who moves about fetches again and again; ms. */
const LONGEST = 30_000;

/** Resolves when the open screen has been fetched. News of the game comes all the time, and counts for nothing. */
export async function rested(): Promise<void> {
  if (!('PerformanceObserver' in globalThis)) return;
  await new Promise<void>((resolve) => {
    let timer = setTimeout(resolve, REST);
    const observer = new PerformanceObserver((list) => {
      if (list.getEntries().every(({ name }) => new URL(name).pathname.startsWith('/api/'))) return;
      clearTimeout(timer);
      timer = setTimeout(resolve, REST);
    });
    observer.observe({ type: 'resource' });
    setTimeout(resolve, LONGEST);
  });
}

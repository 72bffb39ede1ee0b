/** Lets go of what was made for a canvas once it has not been painted for half a minute. */
const TICK = 10_000;
const PATIENCE = 3;

/** How often a canvas was found unpainted, and what drops all that is kept for it. */
const canvases = new Map<HTMLCanvasElement, { missed: number; forget: (canvas: HTMLCanvasElement) => void }>();
let watching: ReturnType<typeof setInterval> | undefined;

function tidy(): void {
  // Nothing is painted on a hidden page, but all of it is wanted when the player returns.
  if (document.hidden) return;
  for (const [canvas, entry] of canvases) {
    if (++entry.missed < PATIENCE) continue;
    canvases.delete(canvas);
    entry.forget(canvas);
  }
  if (canvases.size) return;
  clearInterval(watching);
  watching = undefined;
}

/** Notes a paint. */
export function attend(canvas: HTMLCanvasElement, forget: (canvas: HTMLCanvasElement) => void): void {
  const known = canvases.get(canvas);
  if (known) known.missed = 0;
  else canvases.set(canvas, { missed: 0, forget });
  watching ??= setInterval(tidy, TICK);
}

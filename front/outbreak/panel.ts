/** The forecast board of the outbreak, in the map's panel of its sites. */
import type { WarState } from '../snapshot.ts';
import type { Send } from '../sync.ts';
import type { ForecastDraft } from '../world/camera/rules.ts';
import type { Listen } from '../world/tab/life.ts';

/** Fills the panel's body; answers what to call when the panel opens. */
export function mountBoard(
  body: HTMLElement,
  war: WarState,
  draft: ForecastDraft,
  icon: (cell: number) => string,
  listen: Listen,
  send: Send,
  now: () => number,
): () => void {
  return () => {};
}

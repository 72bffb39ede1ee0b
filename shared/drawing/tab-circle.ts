import { isSeen } from './seen.ts';

const STOPS = 'a[href], button, input, select, textarea, summary, [tabindex]';

/**
 * In a layer that covers the page Tab goes round. Past the last control the browser itself would get the keys, and Escape
 * would close nothing.
 */
export function circle(event: KeyboardEvent, layer: Element | null | undefined): void {
  if (event.key !== 'Tab' || !layer) return;
  const stops = [...layer.querySelectorAll<HTMLElement>(STOPS)].filter(
    (stop) => stop.tabIndex >= 0 && !stop.matches(':disabled') && isSeen(stop),
  );
  const at = event.target as Element;
  const ahead = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  if (!layer.contains(at) || stops.some((stop) => at.compareDocumentPosition(stop) & ahead)) return;
  event.preventDefault();
  stops.at(event.shiftKey ? -1 : 0)?.focus();
}

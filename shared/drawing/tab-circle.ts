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
  const ends = [stops[0], stops.at(-1)];
  const [to, from] = event.shiftKey ? ends.toReversed() : ends;
  if (!to || event.target !== from) return;
  event.preventDefault();
  to.focus();
}

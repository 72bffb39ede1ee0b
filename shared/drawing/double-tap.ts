/**
 * Many people tap twice. The first tap closes a sheet, changes the screen or the button's own meaning, and the second
 * would press whatever is there by now: a sheet's "Retour" stands over the tabs, "Pause" in the place of "Combattre". So
 * a button counts only for a finger that could see it. What is switched or unfolded stays so.
 */

/** Taps that follow so soon and so near are one gesture; ms and px. */
const SOON = 400;
const NEAR = 24;
/** No finger is so quick: a tap on a label goes on to its field, ms. */
const AT_ONCE = 30;

interface Tap extends Button {
  at: number;
  x: number;
  y: number;
}

/** Its words and what it does: "+" does more each time, "2 restants" says something else. Only one of them may change. */
interface Button {
  words: string;
  does: string;
  switches: boolean;
}

declare global {
  /** The outermost page keeps it: a tap in the city may open a screen around it, and the other way round. */
  var lastTap: Tap | undefined;
}

export function heedDoubleTaps(): void {
  const keeper = top as unknown as typeof globalThis;
  addEventListener(
    'click',
    (event) => {
      // Keys and scripts press without a place.
      if (!event.detail) return;
      const { clientX: x, clientY: y, target } = event;
      // When the finger came, not when a busy page got round to it.
      const at = performance.timeOrigin + event.timeStamp;
      const button = pressed(target as Element);
      const last = keeper.lastTap;
      const other = button.words !== last?.words && button.does !== last?.does;
      const undoes = button.switches && at - (last?.at ?? 0) > AT_ONCE;
      if (last && (other || undoes) && follows(event, at, last)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else keeper.lastTap = { at, x, y, ...button };
    },
    true,
  );
}

/** A mouse counts its clicks itself. */
const follows = (event: MouseEvent, at: number, last: Tap): boolean =>
  (event as PointerEvent).pointerType === 'mouse'
    ? event.detail > 1
    : at - last.at < SOON && Math.hypot(event.clientX - last.x, event.clientY - last.y) < NEAR;

/** A field answers for its label. */
function pressed(target: Element): Button {
  const control = target.closest<HTMLElement>('a, button, summary, label, input, select, textarea');
  const named = (control as HTMLInputElement | null)?.labels?.[0] ?? control;
  const words = named?.textContent.trim() ?? '';
  const data = Object.entries(named?.dataset ?? {});
  const switches = !!named?.matches('summary, [type=checkbox], :has([type=checkbox])');
  return { words, does: data.join() || words, switches };
}

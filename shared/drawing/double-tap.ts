/**
 * Many people tap twice. The first tap closes a sheet, changes the screen or the button itself, and the second would
 * press whatever is there by now: a sheet's "Retour" stands over the tabs, "Pause" in the place of "Combattre", and
 * "Confirmer" in that of what should be confirmed. So a button counts only for somebody who could read it. What is
 * switched or unfolded stays so.
 */

/** Taps that follow so soon and so near are one gesture; ms and px. */
const SOON = 300;
const NEAR = 24;

interface Tap {
  at: number;
  x: number;
  y: number;
  /** What stood on the pressed button, but for its numbers. */
  words: string;
}

declare global {
  /** The outermost page keeps it: a tap in the city may open a screen around it, and the other way round. */
  var lastTap: Tap | undefined;
}

export function heedDoubleTaps(): void {
  const keeper = top as unknown as typeof globalThis;
  /** A tap on a label goes on to its field, which may have other labels elsewhere: still the same tap. */
  let field: EventTarget | null = null;
  addEventListener(
    'click',
    (event) => {
      const { clientX: x, clientY: y, target } = event;
      const onward = target === field;
      field = null;
      // Keys and scripts press without a place.
      if (onward || !event.detail) return;
      // When the finger came, not when a busy page got round to it.
      const at = performance.timeOrigin + event.timeStamp;
      const button = pressed(target as Element);
      const words = wordsOn(button);
      const last = keeper.lastTap;
      if (last && follows(event, at, last) && (words !== last.words || switches(button))) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      keeper.lastTap = { at, x, y, words };
      const labelled = (target as Element).closest('label')?.control;
      if (labelled && labelled !== target) field = labelled;
    },
    true,
  );
}

/** A mouse counts its clicks itself. */
const follows = (event: MouseEvent, at: number, { at: before, x, y }: Tap): boolean =>
  at - before < SOON &&
  ((event as PointerEvent).pointerType === 'mouse'
    ? event.detail > 1
    : Math.hypot(event.clientX - x, event.clientY - y) < NEAR);

/** A field answers for its label. */
function pressed(target: Element): Element | null {
  const control = target.closest('a, button, summary, label, input, select, textarea');
  return (control as HTMLInputElement | null)?.labels?.[0] ?? control;
}

/** A price or what is left changes at every tap, and all of them count. */
function wordsOn(button: Element | null): string {
  const text = button?.getAttribute('aria-label') ?? button?.textContent.trim() ?? '';
  return text.replace(/\d[\d\s.,]*/g, '') || text;
}

const switches = (button: Element | null): boolean =>
  !!button?.matches('summary, [type=checkbox], :has([type=checkbox])');

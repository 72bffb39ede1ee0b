/**
 * Many people tap twice. The first tap closes a sheet or changes the screen, and the second would press whatever lies
 * there by now: a sheet's "Retour" stands over the tabs. So a button counts only for a finger that could see it.
 */

/** Taps that follow so soon and so near are one gesture; ms and px. */
const SOON = 400;
const NEAR = 24;

interface Tap {
  at: number;
  x: number;
  y: number;
  target: WeakRef<Element>;
  /** The button that it pressed, as it will be again when the page is drawn anew. */
  button: string;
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
      const { clientX: x, clientY: y } = event;
      const { pointerType } = event as PointerEvent;
      const target = event.target as Element;
      const button = buttonAt(target);
      // When the finger came, not when a busy page got round to it.
      const at = performance.timeOrigin + event.timeStamp;
      const last = keeper.lastTap;
      // A mouse counts its clicks itself.
      const again =
        pointerType === 'mouse'
          ? event.detail > 1
          : at - (last?.at ?? 0) < SOON && Math.hypot(x - last!.x, y - last!.y) < NEAR;
      if (
        last &&
        again &&
        button !== last.button &&
        document.elementFromPoint(last.x, last.y) !== last.target.deref()
      ) {
        last.at = at;
        event.preventDefault();
        event.stopImmediatePropagation();
      } else keeper.lastTap = { at, x, y, target: new WeakRef(target), button };
    },
    true,
  );
}

function buttonAt(target: Element): string {
  const pressed = target.closest('a, button, summary, label, input, select, textarea');
  if (!pressed) return '';
  const { left, top: above } = pressed.getBoundingClientRect();
  return [pressed.localName, Math.round(left), Math.round(above), pressed.textContent].join();
}

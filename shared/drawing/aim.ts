/**
 * Screens change while a finger is down: a list gets another entry, an answer draws the page anew, and a tap on the land
 * opens a panel under the finger before its click has come. So a press goes to what stood there when the finger came,
 * wherever that is by now, or else to nobody.
 */
import { isSeen } from './seen.ts';

const CONTROLS = 'a, button, summary, label, input, select, textarea';

interface Aim {
  x: number;
  y: number;
  target: Element;
  /** What the control does there, and to what; nothing where none is. */
  purpose: string | undefined;
}

/** `tell` says what a control does, and to what. */
export function heedAim(tell: (control: HTMLElement) => string): void {
  const purposeOf = (place: Element | null): string | undefined => {
    const control = place?.closest<HTMLElement>(CONTROLS);
    return control ? tell(control) : undefined;
  };
  /** The press of a finger that is still down, or has just left. */
  let aim: Aim | undefined;

  addEventListener(
    'pointerdown',
    (event) => {
      const target = event.target as Element;
      aim = { x: event.clientX, y: event.clientY, target, purpose: purposeOf(target) };
    },
    true,
  );
  // A swipe ends without a click: what it began on is not meant by the next one.
  addEventListener('pointercancel', () => (aim = undefined), true);
  addEventListener(
    'click',
    (event) => {
      const meant = aim;
      // Keys and scripts press without a place, and a label goes on to its field.
      if (!meant || !event.isTrusted || !event.detail) return;
      aim = undefined;
      if (meant.purpose !== undefined && meant.purpose === purposeOf(event.target as Element)) return;
      // Nothing has changed: the finger slid off, or the browser took it for a near miss.
      const there = document.elementFromPoint(meant.x, meant.y);
      if (meant.purpose === undefined ? there === meant.target : purposeOf(there) === meant.purpose) return;

      event.preventDefault();
      event.stopImmediatePropagation();
      if (meant.purpose === undefined) return;
      const alike = [...document.querySelectorAll<HTMLElement>(CONTROLS)].filter(
        (control) => tell(control) === meant.purpose && !control.matches(':disabled') && isSeen(control),
      );
      if (alike.length === 1) alike[0]!.dispatchEvent(new PointerEvent('click', event));
    },
    true,
  );
}

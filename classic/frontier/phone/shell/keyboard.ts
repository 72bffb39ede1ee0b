/** Keeps the keyboard where the player was when the control under it goes, for keys only reach what holds the focus. */
import type { Phone } from '../kit/phone.ts';

/** Something around the control that holds the focus. Another look after a render tells another piece in its place. */
interface Piece {
  element: Element;
  look: string;
  /** What a button does. */
  action: string | undefined;
}

const actionOf = (element: Element): string | undefined => (element as HTMLElement).dataset.act;

/** The control that holds the focus and all that stands around it, from near to far. */
export function surroundings({ root }: Phone): Piece[] {
  const found: Piece[] = [];
  for (let at = document.activeElement; at && at !== root && root.contains(at); at = at.parentElement)
    found.push({ element: at, look: at.className, action: actionOf(at) });
  return found;
}

/** What lies over everything else, else the phone itself. */
function topmost({ root, regions, theater, film, dialog, placement }: Phone): Element {
  const layer = film
    ? theater
    : dialog
      ? regions.modal.querySelector('.vr-content')
      : placement && regions.scroll.querySelector('.vr-placement');
  return layer || root;
}

/** Nobody holds the focus, or in a dialog a button that is another one by now: whoever presses twice would spend there. */
function lost({ root }: Phone, layer: Element, [control]: readonly Piece[]): boolean {
  const { activeElement } = document;
  if (!activeElement || activeElement === document.body || activeElement.matches(':disabled')) return true;
  return layer !== root && activeElement === control?.element && actionOf(activeElement) !== control.action;
}

const remains = ({ element, look, action }: Piece): boolean =>
  element.className === look &&
  actionOf(element) === action &&
  !element.matches(':disabled') &&
  !element.querySelector('.vr-scene') &&
  element.checkVisibility();

/** Hands a lost focus to what stood around its control, so that Tab goes on from there, and another Enter does nothing. */
export function holdFocus(phone: Phone, before: readonly Piece[]): void {
  const layer = topmost(phone);
  if (!document.hasFocus() || !lost(phone, layer, before)) return;
  const place = before.find((piece) => layer.contains(piece.element) && remains(piece));
  const next = (place?.element ?? layer) as HTMLElement;
  if (next.tabIndex < 0) next.tabIndex = -1;
  next.focus({ preventScroll: true });
}

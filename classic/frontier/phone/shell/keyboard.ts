/** Keeps the keyboard where the player was when the control under it goes, for keys only reach what holds the focus. */
import { isSeen } from '../../../../shared/drawing/seen.ts';
import type { Opener, Phone, Piece } from '../kit/phone.ts';

const actionOf = (element: Element): string | undefined => (element as HTMLElement).dataset.act;

/** Notes the control that holds the focus and all that stands around it, from near to far. */
export function noteFocus({ root, shown }: Phone): void {
  const found: Piece[] = [];
  for (let at = document.activeElement; at && at !== root && root.contains(at); at = at.parentElement)
    found.push({ element: at, look: at.className, action: actionOf(at) });
  // A control that goes out between two renders has left the focus to nobody by now.
  if (found.length || !lostControl(shown.held[0])) shown.held = found;
}

const lostControl = (piece: Piece | undefined): boolean =>
  !!piece && (!piece.element.isConnected || piece.element.matches(':disabled'));

/** Gives the focus to the dialog's content or, on the way back, to the button that led on from there. */
export function enterDialog({ regions, shown }: Phone, opener: Opener | null): void {
  const buttons = [...regions.modal.querySelectorAll('button')];
  const isOpener = ({ dataset, disabled }: HTMLButtonElement) =>
    dataset.act === opener!.act && dataset.id === opener!.id && !disabled;
  const target = (opener && buttons.find(isOpener)) ?? regions.modal.querySelector<HTMLElement>('.vr-content');
  target?.focus({ preventScroll: true });
  // The button that had it before may be this one by now.
  shown.held = [];
}

/** Another page begins at its head: keys scroll it, and a reader and Tab go on there. */
export function enterPage({ regions }: Phone): void {
  if (document.hasFocus()) take(regions.scroll);
}

/** What lies over everything else, else the phone itself. */
function topmost({ root, regions, theater, film, dialog, placement }: Phone): Element {
  if (film) return theater;
  const layer = dialog
    ? regions.modal.querySelector('.vr-content')
    : placement && regions.scroll.querySelector('.vr-placement');
  return layer || root;
}

/** Nobody holds the focus, or in a dialog a button that is another one by now: whoever presses twice would spend there. */
function lost({ root, shown }: Phone, layer: Element): boolean {
  const [control] = shown.held;
  const { activeElement } = document;
  if (!activeElement || activeElement === document.body || activeElement.matches(':disabled')) return true;
  return layer !== root && activeElement === control?.element && actionOf(activeElement) !== control.action;
}

const ready = ({ element, action }: Piece): boolean =>
  actionOf(element) === action && !element.matches(':disabled') && isSeen(element);

const remains = (piece: Piece): boolean =>
  piece.element.className === piece.look && !piece.element.querySelector('.vr-scene') && ready(piece);

function take(element: Element): void {
  const target = element as HTMLElement;
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus({ preventScroll: true });
}

/**
 * Hands a lost focus to what stood around its control, so that Tab goes on from there, and another Enter does nothing.
 * A control that only rests, as powers do, gets it back.
 */
export function holdFocus(phone: Phone): void {
  if (!document.hasFocus()) return;
  const { shown } = phone;
  const { resting, held } = shown;
  if (resting && document.activeElement === resting.place) {
    if (!ready(resting.control)) return;
    shown.resting = null;
    return take(resting.control.element);
  }
  const layer = topmost(phone);
  if (!lost(phone, layer)) return;
  const [control] = held;
  const place = held.find((piece) => layer.contains(piece.element) && remains(piece))?.element ?? layer;
  const rests = control?.element.matches(':disabled') && actionOf(control.element) === control.action;
  shown.resting = rests ? { control: control!, place } : null;
  take(place);
}

import type { FormationCopy } from '../../progression/formations/panel.ts';
import type { Phone } from '../kit/phone.ts';

/** CSS pixels that a press may travel and still be a tap. */
const TAP = 7;
/** Milliseconds for which taps on places are ignored after a drop, so that its own click does not count. */
const SETTLE = 250;
/** Where the floating portrait hangs, seen from the finger. */
const HOLD = { x: 32, y: 78 };

/** A press on a portrait of the squad being edited. */
export interface PortraitDrag {
  pointer: number;
  from: number;
  x: number;
  y: number;
  portrait: HTMLCanvasElement;
  copy: FormationCopy;
  /** The portrait under the finger, once the press has become a drag. */
  floating?: HTMLCanvasElement;
}

/** The place under an element, if a hero stands on it. */
function placeOf(element: Element | null, copy: FormationCopy): { button: HTMLElement; place: number } | null {
  const button = element?.closest<HTMLButtonElement>('button[data-act="teamSlot"]');
  const place = Number(button?.dataset.id);
  return button && !button.disabled && copy.ids[place] ? { button, place } : null;
}

function end({ chosen }: Phone): void {
  chosen.formations.drag?.floating?.remove();
  chosen.formations.drag = null;
}

function lift({ root }: Phone, portrait: HTMLCanvasElement): HTMLCanvasElement {
  const floating = portrait.cloneNode() as HTMLCanvasElement;
  floating.getContext('2d')?.drawImage(portrait, 0, 0);
  floating.className = 'fm-floating';
  // It is a picture of its own; the phone's painter must leave it alone.
  floating.removeAttribute('data-art');
  floating.setAttribute('aria-hidden', 'true');
  floating.style.width = `${portrait.clientWidth}px`;
  floating.style.height = `${portrait.clientHeight}px`;
  root.append(floating);
  return floating;
}

/** Lets a portrait be dragged onto another one; `exchange` swaps the two places and tells whether it did. */
export function portraitDrag(
  phone: Phone,
  exchange: (phone: Phone, copy: FormationCopy, from: number, to: number) => boolean,
): void {
  const held = (event: PointerEvent) => {
    const { drag } = phone.chosen.formations;
    return drag?.pointer === event.pointerId ? drag : null;
  };

  phone.listen('pointerdown', (event) => {
    const copy = phone.chosen.heroes.lineup;
    if (!copy || !event.isPrimary || !(event.target instanceof Element)) return;
    const start = placeOf(event.target, copy);
    const portrait = start?.button.querySelector('canvas');
    if (!start || !portrait) return;
    end(phone);
    const { pointerId: pointer, clientX: x, clientY: y } = event;
    Object.assign(phone.chosen.formations, { settled: 0, drag: { pointer, from: start.place, x, y, portrait, copy } });
    start.button.setPointerCapture(pointer);
  });

  phone.listen('pointermove', (event) => {
    const drag = held(event);
    if (!drag) return;
    const { clientX: x, clientY: y } = event;
    if (!drag.floating && Math.hypot(x - drag.x, y - drag.y) < TAP) return;
    drag.floating ??= lift(phone, drag.portrait);
    drag.floating.style.transform = `translate(${x - HOLD.x}px, ${y - HOLD.y}px) rotate(-4deg)`;
  });

  phone.listen('pointerup', (event) => {
    const drag = held(event);
    if (!drag) return;
    end(phone);
    if (!drag.floating || phone.chosen.heroes.lineup !== drag.copy) return;
    const target = placeOf(document.elementFromPoint(event.clientX, event.clientY), drag.copy);
    if (!target || !exchange(phone, drag.copy, drag.from, target.place)) return;
    phone.chosen.formations.settled = performance.now() + SETTLE;
    phone.render();
  });

  const abandon = (event: PointerEvent) => {
    if (held(event)) end(phone);
  };
  phone.listen('pointercancel', abandon);
  phone.listen('lostpointercapture', abandon);
}

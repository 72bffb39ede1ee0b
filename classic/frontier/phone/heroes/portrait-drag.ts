import type { SquadContext } from '../kit/context.ts';
import type { FormationCopy } from '../../progression/formations/panel.ts';

/** CSS pixels that a press may travel and still be a tap. */
const TAP = 7;
/** Milliseconds for which taps on places are ignored after a drop, so that its own click does not count. */
const SETTLE = 250;
/** Where the floating portrait hangs, seen from the finger. */
const HOLD = { x: 32, y: 78 };

interface Gesture {
  pointer: number;
  from: number;
  x: number;
  y: number;
  portrait: HTMLCanvasElement;
  copy: FormationCopy;
  /** The portrait under the finger, once the press has become a drag. */
  floating?: HTMLCanvasElement;
}

export interface PortraitDrag {
  /** A drop has just happened; its click is no tap. */
  settling(): boolean;
  end(): void;
}

/** Lets a portrait be dragged onto another one; `swap` exchanges the two places and tells whether it did. */
export function portraitDrag(
  ui: SquadContext,
  swap: (copy: FormationCopy, from: number, to: number) => boolean,
): PortraitDrag {
  let gesture: Gesture | null = null;
  let settled = 0;

  /** The place under an element, if a hero stands on it. */
  function placeOf(element: Element | null, copy: FormationCopy): { button: HTMLElement; place: number } | null {
    const button = element?.closest<HTMLButtonElement>('button[data-act="teamSlot"]');
    const place = Number(button?.dataset.id);
    return button && !button.disabled && copy.ids[place] ? { button, place } : null;
  }

  function end(): void {
    gesture?.floating?.remove();
    gesture = null;
  }

  function lift({ portrait }: Gesture): HTMLCanvasElement {
    const floating = portrait.cloneNode() as HTMLCanvasElement;
    floating.getContext('2d')?.drawImage(portrait, 0, 0);
    floating.className = 'fm-floating';
    // It is a picture of its own; the phone's painter must leave it alone.
    floating.removeAttribute('data-art');
    floating.setAttribute('aria-hidden', 'true');
    floating.style.width = `${portrait.clientWidth}px`;
    floating.style.height = `${portrait.clientHeight}px`;
    ui.root.append(floating);
    return floating;
  }

  ui.listen('pointerdown', (event) => {
    const copy = ui.draft();
    if (!copy || !event.isPrimary || !(event.target instanceof Element)) return;
    const start = placeOf(event.target, copy);
    const portrait = start?.button.querySelector('canvas');
    if (!start || !portrait) return;
    end();
    settled = 0;
    gesture = { pointer: event.pointerId, from: start.place, x: event.clientX, y: event.clientY, portrait, copy };
    start.button.setPointerCapture(event.pointerId);
  });

  ui.listen('pointermove', (event) => {
    if (gesture?.pointer !== event.pointerId) return;
    const { clientX: x, clientY: y } = event;
    if (!gesture.floating && Math.hypot(x - gesture.x, y - gesture.y) < TAP) return;
    gesture.floating ??= lift(gesture);
    gesture.floating.style.transform = `translate(${x - HOLD.x}px, ${y - HOLD.y}px) rotate(-4deg)`;
  });

  ui.listen('pointerup', (event) => {
    if (gesture?.pointer !== event.pointerId) return;
    const { copy, from, floating } = gesture;
    end();
    if (!floating || ui.draft() !== copy) return;
    const target = placeOf(document.elementFromPoint(event.clientX, event.clientY), copy);
    if (!target || !swap(copy, from, target.place)) return;
    settled = performance.now() + SETTLE;
    ui.render();
  });

  const abandon = (event: PointerEvent) => {
    if (gesture?.pointer === event.pointerId) end();
  };
  ui.listen('pointercancel', abandon);
  ui.listen('lostpointercapture', abandon);

  return { settling: () => performance.now() < settled, end };
}

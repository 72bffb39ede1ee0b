/** A slider takes the finger's place at once. When the finger turns out to scroll the page, it gets its value back. */
export function steadySliders(root: HTMLElement, signal?: AbortSignal): void {
  let slider: HTMLInputElement | undefined;
  let value = '';
  root.addEventListener(
    'pointerdown',
    ({ target }) => {
      slider = target instanceof HTMLInputElement && target.type === 'range' ? target : undefined;
      value = slider?.value ?? '';
    },
    { capture: true, signal },
  );
  root.addEventListener(
    'pointercancel',
    () => {
      if (!slider || slider.value === value) return;
      slider.value = value;
      slider.dispatchEvent(new Event('input', { bubbles: true }));
    },
    { capture: true, signal },
  );
}

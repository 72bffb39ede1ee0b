/**
 * Makes the browser's Back close the topmost layer. While a layer is open the page holds one history entry of its own, at
 * the same address; Back consumes it. The state is the page's, not a mount's: a phone mounted while the step back of the
 * last one is still on its way must wait for it too.
 */
const KEY = 'ostravelVarrowOverlay';

/** What Back must call now. */
let overlayBack: (() => void) | null = null;
/** Our entry is the current one, and we listen for it to go. */
let armed = false;
/** We stepped back ourselves and wait for the answer. */
let unwinding = false;

const marked = () => (history.state as Record<string, unknown> | null)?.[KEY] === location.href;

/** The history must be brought in step: another handler, or an entry that is missing or left over. */
export const outOfStep = (handler: (() => void) | null): boolean =>
  handler !== overlayBack || (!armed && (!!handler || marked()));

export function syncBack(handler: (() => void) | null): void {
  overlayBack = handler;
  if (unwinding) return;
  try {
    if (handler && !marked()) history.pushState({ ...(history.state as object | null), [KEY]: location.href }, '');
    armed = !!handler && marked();
    if (armed || marked()) addEventListener('popstate', onBack);
    if (!handler && marked() && history.length > 1) {
      unwinding = true;
      history.back();
    } else if (!armed) removeEventListener('popstate', onBack);
  } catch {
    // Some embedded browsers refuse; Back then leaves the page.
    unwinding = false;
    armed = false;
  }
}

function onBack(): void {
  const byPlayer = armed && !unwinding && !marked();
  unwinding = false;
  armed = false;
  if (byPlayer && overlayBack) overlayBack();
  else syncBack(overlayBack);
}

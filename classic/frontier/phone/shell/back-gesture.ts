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

/** The frame that we stand in, if any, and the state of the entry that the page around it is at. */
const frame = () => window.frameElement as HTMLElement | null;
const around = () => frame()?.ownerDocument.defaultView?.history.state as unknown;
/** In a frame our mark stays on entries that the page around adds later. Only on the one it was made for is it ours. */
const place = () => location.href + (frame() ? JSON.stringify(around()) : '');
const marked = () => (history.state as Record<string, unknown> | null)?.[KEY] === place();
/** The page around us shows another screen: Back is not for us. */
const covered = () => !!frame()?.hidden;

/** The history must be brought in step: another handler, or an entry that is missing or left over. */
export const outOfStep = (handler: (() => void) | null): boolean =>
  handler !== overlayBack || (armed ? !marked() && !covered() : !!handler || marked());

export function syncBack(handler: (() => void) | null): void {
  overlayBack = handler;
  if (unwinding) return;
  try {
    if (handler && !marked() && !covered()) {
      // An entry from before a reload knows nothing of this frame: Back to it would pass us by, and the next one leave the page.
      history.replaceState(history.state, '');
      history.pushState(history.state, '');
      // Only now: in WebKit our entry may hide the state of the page around us.
      history.replaceState({ ...(history.state as object | null), [KEY]: place() }, '');
    }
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

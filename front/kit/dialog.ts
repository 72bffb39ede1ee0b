/** Dialogs that lie over the page, which polls draw anew below them. */
import { isSeen } from '../../shared/drawing/seen.ts';
import { purpose } from './purpose.ts';

/**
 * Shows a dialog until it closes, by its own button, the Back key or the wrapper application; then `closed` runs once,
 * the dialog is gone, and the keyboard is where it was.
 */
export function openDialog(dialog: HTMLDialogElement, closed?: () => void): void {
  const opener = document.activeElement;
  dialog.addEventListener('close', () => {
    closed?.();
    dialog.remove();
    giveBack(dialog, opener);
  });
  document.body.append(dialog);
  dialog.showModal();
}

/** The browser gives the keyboard back to what opened a dialog, unless that was drawn anew meanwhile. */
export function giveBack(closed: HTMLDialogElement, opener: Element | null): void {
  const at = document.activeElement;
  if (!opener || opener === document.body || (at !== document.body && !closed.contains(at))) return;
  successor(opener as HTMLElement)?.focus({ preventScroll: true });
}

/** What stands in a button's place now: the same one, or one of its kind. */
function successor(opener: HTMLElement): HTMLElement | null {
  const meant = purpose(opener);
  const marks = [...opener.attributes].map(({ name }) => name).filter((name) => name.startsWith('data-'));
  const alike = [...document.querySelectorAll<HTMLElement>(opener.localName)].filter(isSeen);
  return (
    alike.find((control) => purpose(control) === meant) ??
    alike.find((control) => marks.length > 0 && marks.every((mark) => control.hasAttribute(mark))) ??
    document.querySelector('main')
  );
}

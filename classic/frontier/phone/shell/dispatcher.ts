/** From the press of a button to the tap that its action names. */
import { own } from '../kit/lookups.ts';
import { closeDialog, openDialog, origin } from '../kit/navigation.ts';
import type { Phone, Tap } from '../kit/phone.ts';
import { allHere, needAll, screens } from './later.ts';
import { strategicTap, taps } from './taps.ts';

/** Taps that may lead away from the open dialog, which then waits for the player's return. */
const DEPARTURES = ['msGo', 'gdVisit', 'gdFavorite', 'ftMap'];

/** Finds what an action does. One that names a dialog opens it, unless a feature has a use of its own for it. */
export function find(phone: Phone, action: string): Tap | undefined {
  if (phone.embedded) {
    const away = strategicTap(action);
    if (away) return away;
  }
  const occupied = phone.battle || phone.placement;
  if (action === 'help' && !occupied) return taps.gdMenu;
  const tap = own(taps, action) ?? own(screens.taps, action);
  return tap ?? (Object.hasOwn(phone.headings, action) ? (_, id) => openDialog(phone, action) : undefined);
}

/** Runs the tap, and draws what it has changed. Whatever was armed for a second tap is armed no more. */
function run(phone: Phone, action: string, tap: Tap, id: string, element: HTMLElement): void {
  const { armed, dialog } = phone;
  const sheet = phone.regions.modal.querySelector<HTMLElement>('.vr-sheet');
  const height = sheet?.offsetHeight;
  const from = DEPARTURES.includes(action) ? origin(phone) : null;
  const quiet = tap(phone, id, element) === false;
  if (phone.armed === armed) phone.armed = '';
  if (from && !phone.dialog) phone.journalReturn = from;
  if (quiet) return;
  phone.render();
  // While it stays open a sheet never shrinks, or its tabs would jump away from the finger.
  if (sheet && dialog === phone.dialog) phone.regions.modal.style.setProperty('--vr-held', `${height}px`);
}

/** Answers the press of a button. A screen that is still on its way is waited for. */
export function press(phone: Phone, action: string, id: string, element: HTMLElement): void {
  const tap = find(phone, action);
  if (tap) run(phone, action, tap, id, element);
  else if (!allHere()) void needAll().then(() => allHere() && press(phone, action, id, element));
  else phone.render();
}

/** Routes every press. */
export function dispatcher(phone: Phone): void {
  phone.listen('click', (event) => {
    if (!phone.v) return;
    const target = event.target as Element;
    if (target === phone.regions.modal) {
      closeDialog(phone);
      return phone.render();
    }
    const element = target.closest('button');
    if (!element || element.disabled) return;
    const { act = '', id = '' } = element.dataset;
    // Fingers on the arrows steer through the drag; only keys press them.
    if ((act === 'left' || act === 'right') && event.detail > 0) return;
    const { left, top, width, height } = element.getBoundingClientRect();
    phone.pressed = { x: left + width / 2, y: top + height / 2, at: -Infinity };
    press(phone, act, id, element);
  });
}

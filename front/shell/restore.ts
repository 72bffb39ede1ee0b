/**
 * A poll may replace a screen while the player is using it. What they typed, opened, scrolled and focused is noted
 * before and put back after; but never into a form or a button that by now stands for something else.
 */

import { isSeen } from '../../shared/drawing/seen.ts';
import { FILLED, formOf, purpose } from '../kit/purpose.ts';

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

export interface Capture {
  /** By what each field is for; one list entry a field of the same purpose, in order. */
  fields: Map<string, { value: string; checked: boolean; changed: boolean }[]>;
  /** Of disclosures without a key, in order. */
  open: boolean[];
  keys: Set<string>;
  /** By the element's place among those of its kind, which a number that appears elsewhere doesn't change. */
  scrolls: Map<string, [top: number, left: number]>;
  /** Of the body of the map's fronts panel. */
  fronts: number | undefined;
  focus: Focus | undefined;
  window: number;
  hub: boolean;
}

interface Focus {
  index: number;
  purpose: string;
  /** In the fronts panel: the element's id. */
  fronts?: string;
  /** On a button of a form that stands for one moment. */
  projection?: string;
  minimum: boolean;
  /** What stands around it, from near to far, each by its place. */
  around: string[];
  /** Of the text that is being written. */
  selection?: [start: number, end: number];
}

const FIELDS = 'input, textarea, select';
/** The screen itself has the focus when it has just been opened: keys scroll it, and a reader goes on from there. */
const CONTROLS = 'main, button, a, input, textarea, select, summary';
/** What can have the focus in the place of a control that has gone. Elements without a look are too many to tell apart. */
const HOLDERS =
  '[class]:not(button, a, input, textarea, select, summary, svg, svg *), section, article, form, li, main';
/** Fields for words and numbers. The map's closed panels keep what was last looked for, and browsers fill in a new page, too. */
const WRITING = `input:not([type=hidden], [type=checkbox], [type=radio], [type=range], .wm-panel[hidden] *, ${FILLED}), textarea`;

/** Whether somebody has written something that would go with the page. */
export const isWritten = (page: Document): boolean =>
  [...page.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(WRITING)].some(
    ({ value, defaultValue }) => value !== defaultValue,
  );

const all = <T extends HTMLElement>(root: HTMLElement, selector: string): T[] => [
  ...root.querySelectorAll<T>(selector),
];

/** Every element, by its name, its classes and how many like it stand before it; a fold by its key. */
function places(root: HTMLElement): [place: string, element: Element][] {
  const counts = new Map<string, number>();
  return [...root.querySelectorAll('*')].map((element) => {
    const { disclosure } = (element as HTMLElement).dataset;
    const kind = `${element.localName}.${disclosure ?? element.getAttribute('class') ?? ''}`;
    const count = counts.get(kind) ?? 0;
    counts.set(kind, count + 1);
    return [`${kind} ${count}`, element];
  });
}

/** The line of a list that the markup has chosen. Without one, browsers show the first. */
const proposal = (field: HTMLSelectElement): HTMLOptionElement | null => field.querySelector('[selected]');

/** Whether a field holds something else than it began with. */
function isChanged(field: Field): boolean {
  if (field instanceof HTMLSelectElement) return field.value !== (proposal(field) ?? field.options[0])?.value;
  if ('checked' in field && field.checked !== field.defaultChecked) return true;
  // A box whose markup gives it no value has "on".
  return field.type !== 'checkbox' && field.value !== field.defaultValue;
}

export function capture(root: HTMLElement): Capture {
  const fields: Capture['fields'] = new Map();
  for (const field of all<Field>(root, FIELDS)) {
    const key = purpose(field);
    const state = { value: field.value, checked: 'checked' in field && field.checked, changed: isChanged(field) };
    fields.set(key, [...(fields.get(key) ?? []), state]);
  }
  const details = all<HTMLDetailsElement>(root, 'details');
  const scrolls: Capture['scrolls'] = new Map();
  const elements = places(root);
  for (const [place, { scrollTop, scrollLeft }] of elements) {
    if (scrollTop || scrollLeft) scrolls.set(place, [scrollTop, scrollLeft]);
  }
  return {
    fields,
    open: details.filter(({ dataset }) => !dataset.disclosure).map(({ open }) => open),
    keys: new Set(details.filter(({ open }) => open).map(({ dataset }) => dataset.disclosure ?? '')),
    scrolls,
    fronts: root.querySelector('#wm-fronts-panel .wm-body')?.scrollTop,
    focus: captureFocus(root, elements),
    window: window.scrollY,
    hub: !!root.querySelector<HTMLDialogElement>('#vd-hub')?.open,
  };
}

function captureFocus(root: HTMLElement, elements: ReturnType<typeof places>): Focus | undefined {
  const active = document.activeElement as HTMLElement | null;
  if (!active || !root.contains(active)) return undefined;
  const index = all(root, CONTROLS).indexOf(active);
  const { selectionStart, selectionEnd } = active as HTMLInputElement;
  return {
    index,
    purpose: purpose(active),
    fronts: active.closest('#wm-fronts-panel') ? active.id : undefined,
    projection: active.matches('form[data-projection] button') ? formOf(active)!.dataset.projection : undefined,
    minimum: 'minimum' in active.dataset,
    around: elements
      .filter(([, element]) => element.contains(active) && element.matches(HOLDERS))
      .map(([place]) => place)
      .toReversed(),
    selection: typeof selectionStart === 'number' ? [selectionStart, selectionEnd ?? selectionStart] : undefined,
  };
}

/** On a new screen nothing was captured, and every keyed disclosure is closed. */
export function restoreDisclosures(root: HTMLElement, held: Capture | undefined): void {
  let place = 0;
  for (const details of all<HTMLDetailsElement>(root, 'details')) {
    const { disclosure } = details.dataset;
    details.open = disclosure ? !!held?.keys.has(disclosure) : (held?.open[place++] ?? details.open);
  }
}

/**
 * A field that nobody changed follows the game, or saving its form would take back what was changed elsewhere. Only a list
 * for which the game proposes nothing keeps the line that it showed. `reset` names the order that was just accepted: its
 * form starts afresh.
 */
export function restoreFields(root: HTMLElement, { fields }: Capture, reset?: string | true): void {
  const seen = new Map<string, number>();
  for (const field of all<Field>(root, FIELDS)) {
    const key = purpose(field);
    const place = seen.get(key) ?? 0;
    seen.set(key, place + 1);
    const state = fields.get(key)?.[place];
    const { action, op } = formOf(field)?.dataset ?? {};
    if (!state || field.type === 'hidden' || (reset && (action === reset || op === reset))) continue;
    const follows = !(field instanceof HTMLSelectElement) || proposal(field);
    if (!state.changed && follows) continue;
    if (field instanceof HTMLSelectElement) {
      if ([...field.options].some(({ value }) => value === state.value)) field.value = state.value;
    } else {
      field.value = state.value;
      if ('checked' in field) field.checked = state.checked;
    }
  }
}

export function restoreScroll(root: HTMLElement, { scrolls, fronts }: Capture): void {
  if (scrolls.size) {
    for (const [place, element] of places(root)) {
      const held = scrolls.get(place);
      if (held) [element.scrollTop, element.scrollLeft] = held;
    }
  }
  const body = root.querySelector('#wm-fronts-panel .wm-body');
  if (body && fronts !== undefined) body.scrollTop = fronts;
}

export function restoreFocus(root: HTMLElement, { focus }: Capture): void {
  if (!focus) return;
  const target = successor(root, focus) ?? holder(root, focus);
  if (!target) return;
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus({ preventScroll: true });
  if (focus.selection && 'setSelectionRange' in target) {
    (target as HTMLInputElement).setSelectionRange(...focus.selection);
  }
}

/**
 * The control is gone, and what took its place must not answer a second press of Enter. So the focus goes to what stood
 * around it: keys scroll there, and Tab and a reader go on from there. On the map that is its own main button.
 */
function holder(root: HTMLElement, { around }: Focus): HTMLElement | null | undefined {
  const now = new Map(places(root));
  const near = around.map((place) => now.get(place) as HTMLElement | undefined).find((one) => one && isSeen(one));
  if (near?.matches('.wm-stage')) return near.querySelector<HTMLElement>('.wm-conquer');
  // A fold that could have the focus itself would hide its head from Tab.
  return near?.matches('details') ? near.querySelector('summary') : near;
}

const isUsable = (control: HTMLElement): boolean => isSeen(control) && !control.matches(':disabled');

/** The control that does now what the focused one did before. */
function successor(root: HTMLElement, focus: Focus): HTMLElement | null | undefined {
  if (focus.fronts !== undefined) {
    const panel = root.querySelector('#wm-fronts-panel:not([hidden])');
    const same = focus.fronts && panel?.querySelector<HTMLElement>(`#${CSS.escape(focus.fronts)}`);
    return same && isUsable(same) ? same : panel?.querySelector<HTMLElement>('[data-wm-close]');
  }
  if (focus.projection !== undefined) {
    const form = root.querySelector<HTMLElement>('form[data-projection]');
    if (form?.dataset.projection !== focus.projection) return null;
    const minimum = focus.minimum && form.querySelector<HTMLElement>('[data-minimum]');
    return minimum || form.querySelector<HTMLElement>('button:not([type=button])');
  }
  const controls = all(root, CONTROLS);
  const there = controls.slice(Math.max(focus.index, 0), focus.index + 1);
  return [...there, ...controls].find((control) => purpose(control) === focus.purpose && isUsable(control));
}

/** What a control is there for, whatever it looks like by now: so it is found again when a poll has drawn the page anew. */

/** Marks of the price or the state on screen; the thing stays the same when they change. */
const ECHOES = ['price', 'cents', 'used', 'stamp', 'revision', 'roundRevision', 'expectedPower'];

const dataOf = (element: HTMLElement): [string, string | undefined][] =>
  Object.entries(element.dataset)
    .filter(([name]) => !ECHOES.includes(name))
    .sort();

/** What a form is about: its projection where it has one, else its data and its hidden id. */
function subject(form: HTMLFormElement | null | undefined): unknown {
  if (!form) return null;
  const { action, op, projection } = form.dataset;
  if (projection) return [action, op, projection];
  const hidden = [...form.querySelectorAll<HTMLInputElement>('input[type=hidden]:is([name=id], [name=channel])')];
  return [form.id, dataOf(form), hidden.map(({ value }) => value)];
}

/** What a control does, and to what. */
export function purpose(control: HTMLElement): string {
  const { name, type, value } = control as HTMLInputElement;
  const choice = type === 'radio' && value;
  const target = control.getAttribute('href') ?? control.closest('details')?.dataset.disclosure;
  return JSON.stringify([
    control.localName,
    control.id,
    name,
    choice,
    dataOf(control),
    target,
    subject(formOf(control)),
  ]);
}

export const formOf = (control: HTMLElement): HTMLFormElement | null => control.closest('form');

/** Filled in by the browser, perhaps for somebody else. Not every browser knows both names. */
export const FILLED = ':is(:autofill, :-webkit-autofill)';

/** What a player was doing survives a new snapshot, but never moves into something else. */
import { readFileSync } from 'node:fs';
import type { Browser, Page } from 'playwright-core';
import { transformWithOxc } from 'vite';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type * as Dialogs from '../../front/kit/dialog.ts';
import { check, choice, field, form } from '../../front/kit/pieces.ts';
import type * as Restore from '../../front/shell/restore.ts';
import { openBrowser } from './game.ts';

let browser: Browser;
/**
 * One page serves all tests here. Each sets its own markup first, so none depends on what the one
 * before left behind.
 */
let page: Page;

beforeAll(async () => {
  browser = await openBrowser();
  page = await browser.newPage();
  // The arrow function keeps the index that `map` passes along from becoming `from`. The order of
  // the two paths must match the names taken apart in the script below.
  const modules = await Promise.all(['front/shell/restore.ts', 'front/kit/dialog.ts'].map((path) => moduleOf(path)));
  await page.evaluate(`Promise.all(${JSON.stringify(modules)}.map((module) => import(module)))
    .then(([restore, dialogs]) => { Object.assign(window, { restore, dialogs }); })`);
});
afterAll(() => browser.close());

/** A source file as an address that a page can import, with those that it imports itself. */
async function moduleOf(path: string, from = new URL('../..', import.meta.url)): Promise<string> {
  // `from` is the project's root for the first call and the importing file for those below it, so
  // each relative import is resolved from where it stands.
  const file = new URL(path, from);
  // Types are removed before imports are looked for, so what was imported just for its types is no
  // longer followed.
  let { code } = await transformWithOxc(readFileSync(file, 'utf8'), file.pathname);
  // A `data:` address has no folder against which a relative import could be resolved, so each one
  // is replaced by the full address of its own module. Files that import each other in a circle
  // would make this run without end.
  for (const [, name] of code.matchAll(/from "(\.[^"]+)"/g)) {
    code = code.replace(`"${name}"`, `"${await moduleOf(name!, file)}"`);
  }
  // The result is placed between quotes and loaded as an address, so everything special is
  // encoded. `encodeURIComponent` leaves the apostrophe as it is, hence the extra step.
  return `data:text/javascript,${encodeURIComponent(code).replaceAll("'", '%27')}`;
}

/** Types into or opens what `touch` names, replaces the markup, and tells what stands there then. Without `before`, what stands there goes on. */
const refresh = (before: string | null, touch: Record<string, string>, after: string, reset?: string) =>
  page.evaluate(
    ([before, touch, after, reset]) => {
      const { restore } = window as unknown as { restore: typeof Restore };
      const root = document.body;
      if (before !== null) root.innerHTML = before;
      // The entries are carried out in their order, each on the first element that matches. "open"
      // and "focus" are commands, so neither can be used as typed text.
      for (const [selector, value] of Object.entries(touch)) {
        const element = root.querySelector<HTMLInputElement & HTMLDetailsElement>(selector)!;
        if (value === 'open') element.open = true;
        else if (value === 'focus') element.focus();
        else element.value = value;
      }
      // Has to come before the markup is replaced, which throws away the old elements along with
      // their values and focus.
      const held = restore.capture(root);
      root.innerHTML = after;
      // Folds are opened first: an element inside a closed one can't take the focus.
      restore.restoreDisclosures(root, held);
      restore.restoreFields(root, held, reset);
      restore.restoreFocus(root, held);
      // Checkboxes are told as "true" or "false", and hidden inputs are among the values. An
      // element without an id is named by its text, as the folds' heads are below.
      return {
        values: [...root.querySelectorAll<HTMLInputElement>('input, select')].map(({ type, value, checked }) =>
          type === 'checkbox' ? String(checked) : value,
        ),
        open: [...root.querySelectorAll('details')].map(({ open }) => open),
        focus: document.activeElement!.id || document.activeElement!.textContent,
      };
    },
    [before, touch, after, reset] as const,
  );

const row = (id: number) => `<form data-action="social.rank" data-id="${id}"><input name="rank" value="1"></form>`;
const hidden = (id: number) =>
  `<form data-action="x"><input type="hidden" name="id" value="${id}"><input name="n"></form>`;
/**
 * `week` says which round the form belongs to, while `stamp` changes with every new drawing of the
 * same round. What was typed must depend on the first alone.
 */
const round = (week: string, stamp = 1) =>
  `<form data-projection="${week}" data-revision="${stamp}"><input name="troops" value="5"><button>Go</button></form>`;
/** The last list proposes nothing: browsers show its first line. */
const charter = (text: string, rank: string, closed: boolean, kinds: string[]) =>
  form(
    'social.profile',
    '',
    field('', 'text', { value: text }),
    choice('', 'rank', { 4: '', 5: '', 6: '' }, rank),
    check('', 'closed', closed),
    choice('', 'kind', Object.fromEntries(kinds.map((kind) => [kind, '']))),
  );
/**
 * The two charters differ in every proposed value and in the list, so each result shows whether it
 * comes from the player or from the newer markup.
 */
const earlier = charter('a', '4', true, ['Fer', 'Or']);
const later = charter('b', '5', false, ['Bois', 'Fer', 'Or']);
const button = (id: number, price = 1) =>
  `<button id="b${id}" data-action="buy" data-id="${id}" data-price="${price}"></button>`;
const fold = (key: string) => `<details data-disclosure="${key}"><summary>${key}</summary></details>`;

// In the first case "4" is typed in row 2, and afterwards rows 2 and 3 stand there: the value
// moves to the first place, and row 3 keeps its "1". In the fifth, "Fer" was merely shown, yet it
// stays, although "Bois" now heads the list.
it.each([
  ['follows its row', row(1) + row(2), { '[data-id="2"] input': '4' }, row(2) + row(3), ['4', '1']],
  ['follows a hidden id', hidden(1) + hidden(2), { 'form+form [name=n]': 'two' }, hidden(2), ['2', 'two']],
  ['stays while prices move', round('7-1'), { input: '40' }, round('7-1', 2), ['40']],
  ['goes with its round', round('7-1'), { input: '40' }, round('7-2'), ['5']],
  ['leaves the fields beside it to the game', earlier, { input: 'mine' }, later, ['mine', '5', 'false', 'Fer']],
  ['or chosen stays', earlier, { '[name=rank]': '6', '[name=kind]': 'Or' }, later, ['b', '6', 'false', 'Or']],
] as const)('what was typed %s', async (_name, before, touch, after, values) => {
  expect((await refresh(before, touch, after)).values).toEqual(values);
});

it('a form that was just sent starts afresh', async () => {
  // Without the name of the sent action the "4" would come back, as in the first case above.
  expect((await refresh(row(1), { input: '4' }, row(1), 'social.rank')).values).toEqual(['1']);
});

it('focus returns only to the same action on the same thing', async () => {
  const first = { '#b1': 'focus' };
  // Button 1 comes back in second place and at price 9 instead of 1, and still gets the focus. In
  // the next line it is gone, and no other button may take its place.
  expect((await refresh(button(1) + button(2), first, button(0) + button(1, 9))).focus).toBe('b1');
  expect((await refresh(button(1) + button(2), first, button(2) + button(3))).focus).not.toMatch(/^b\d/);
  // A screen that has just been opened has it itself, and its keys go on scrolling.
  const screen = (text: string) => `<main id="screen" tabindex="-1">${text}</main>`;
  expect((await refresh(screen('1'), { main: 'focus' }, screen('2'))).focus).toBe('screen');
});

it.each([
  ['has gone', [1, 3, 4], ''],
  ['rests after its order', [1, 2, 3], 'disabled'],
])(
  'the row has the focus when its button %s, also after the next poll, and Tab goes on there',
  async (_name, ids, rests) => {
    // The first ">" ends the opening tag of button 2, so `state` becomes an attribute of it.
    const rows = (list: number[], state = '') =>
      `<main>${list.map((id) => `<li>${id === 2 ? button(2).replace('>', ` ${state}>`) : button(id)}</li>`).join('')}</main>`;
    await refresh(rows([1, 2, 3]), { '#b2': 'focus' }, rows(ids, rests));
    // The place of the focused row in the list, or -1 when no row has the focus.
    const place = () =>
      page.evaluate(() => [...document.querySelectorAll('li')].indexOf(document.activeElement as never));
    expect(await place()).toBe(1);
    // Starts from what the first refresh left, where the row itself has the focus. That has to
    // survive being captured and restored as well.
    await refresh(null, {}, rows(ids, rests));
    expect(await place()).toBe(1);
    await page.keyboard.press('Tab');
    // Both cases end at button 3: either it stands in the focused row itself, or the disabled
    // button 2 is passed over.
    expect(await page.evaluate(() => document.activeElement!.id)).toBe('b3');
  },
);

it('when a button in a fold goes, the fold’s own head has the focus, whatever the folds look like now', async () => {
  // The first space follows the tag's name, so the class goes there; "</d" first occurs at the end
  // of the fold, so `inside` lands after its head.
  const plan = (key: string, look: string, inside = '') =>
    fold(key).replace(' ', ` class="${look}" `).replace('</d', `${inside}</d`);
  const before = plan('a', 'plan', button(1)) + plan('b', 'plan lead');
  const after = plan('a', 'plan lead') + plan('b', 'plan');
  // The fold is opened before its button is focused, as a hidden button can't have the focus.
  // Afterwards "a" bears the look that "b" had, so a search by class would find the wrong one.
  const { focus } = await refresh(before, { details: 'open', '#b1': 'focus' }, after);
  expect(focus).toBe('a');
  await page.keyboard.press('Tab');
  expect(await page.evaluate(() => document.activeElement!.textContent)).toBe('b');
});

it('a closed dialog gives the keyboard back to the button that opened it, drawn anew meanwhile at another price', async () => {
  const focus = await page.evaluate(
    ([before, after]) => {
      const { dialogs } = window as unknown as { dialogs: typeof Dialogs };
      const root = document.createElement('main');
      document.body.replaceChildren(root);
      root.innerHTML = before;
      root.querySelector<HTMLElement>('#b2')!.focus();
      const dialog = document.createElement('dialog');
      return new Promise((resolve) => {
        // The focus is read in a microtask, after the code that is closing the dialog has run to
        // its end.
        dialogs.openDialog(dialog, () => queueMicrotask(() => resolve(document.activeElement!.id)));
        // The button that had the focus no longer exists when the dialog closes, so its successor
        // has to be found by action and id, not by price.
        root.innerHTML = after;
        dialog.close();
      });
    },
    [button(1) + button(2), button(1) + button(2, 9)] as const,
  );
  expect(focus).toBe('b2');
});

it('open disclosures keep their own state when a neighbour goes', async () => {
  const { open } = await refresh(
    fold('a') + fold('b') + fold('c'),
    { 'details:nth-of-type(2)': 'open' },
    fold('b') + fold('c'),
  );
  // The second fold, "b", was open. Going by position would give the reverse, with "c" open.
  expect(open).toEqual([true, false]);
});

it('a page stays where it was scrolled to when a number appears in the menu before it', async () => {
  const top = await page.evaluate(() => {
    const { restore } = window as unknown as { restore: typeof Restore };
    const root = document.body;
    const show = (badge: string) => {
      root.innerHTML = `<nav>${badge}</nav><main style="height:50px;overflow:auto"><p style="height:900px"></p></main>`;
      return root.querySelector('main')!;
    };
    show('').scrollTop = 300;
    // `refresh` doesn't restore scrolling, so this test goes through its own steps in the same
    // order: capture, replace, restore. The 300 is well within reach, with 900 pixels of content
    // in a box of 50.
    const held = restore.capture(root);
    const after = show('<b>1</b>');
    restore.restoreScroll(root, held);
    return after.scrollTop;
  });
  expect(top).toBe(300);
});

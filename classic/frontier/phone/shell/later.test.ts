/*
 * Checks that names stay unique across the screens' tables and that button names do not collide
 * with dialog names.
 */
import { expect, test } from 'vitest';
import { headings, panels } from './features.ts';
import { testPhone } from './fixture.ts';
import { screens } from './later.ts';
import { canvases } from './loop.ts';

test('no two screens answer to one name: the later would silently take the place of the other', async () => {
  const names = Object.keys(canvases).map((name) => `canvases ${name}`);
  for (const panel of panels) {
    // `attach` is set aside because it is no table of names; a panel without screens adds nothing.
    const { attach: _, ...tables } = (await panel.screens?.()) ?? {};
    for (const [kind, table] of Object.entries(tables))
      names.push(...Object.keys(table).map((name) => `${kind} ${name}`));
  }
  // Without this floor, tables that came back empty would pass the check for doubles.
  expect(names.length).toBeGreaterThan(300);
  expect(names.filter((name, i) => names.indexOf(name) !== i)).toEqual([]);
});

test('a button that names a dialog does the same before the dialog has come', () => {
  const dialogs = headings(testPhone().phone);
  expect(Object.keys(screens.taps).filter((action) => Object.hasOwn(dialogs, action))).toEqual([]);
});

/*
 * Draws the screens of every sample state that has a user, cuts the forms out of the markup and
 * compares the names each one sends with the fields its order reads. Mismatches are gathered in a
 * set, so one run reports all of them, each once.
 */
import { expect, it } from 'vitest';
import { snapshotOf, STATES } from '../fixture.ts';
import { SUBJECTS } from '../realm/subjects.ts';
import { content, load, loaded, screenKeys } from '../shell/screens.ts';
import { plays } from './commander.ts';
import { dataName } from './pieces.ts';

/**
 * Captures the order's name; the lazy match with the `s` flag ends at the nearest closing tag,
 * across line breaks.
 */
const FORM = /<form[^>]* data-(?:action|op)="([^"]+)".*?<\/form>/gs;
/**
 * The first branch matches the form's own tag and leaves the name empty; its data attributes are
 * then taken as names.
 */
const SENT = /<form[^>]*>|<(?:input|select|textarea|button)[^>]* name="([^"]+)"/g;
/** What a form says about itself; by its projection the page knows it again. */
const MARKS = ['data-action', 'data-op', 'data-projection'];
/** Read where accounts are kept. */
const ACCOUNTS = ['profile', 'recoveryCode'];

const ops = { fastTimers: false, remaining: 0, accounts: 1, dbBytes: 0, rss: 0, audit: [] };

type Read = (value: unknown) => unknown;
const orders: Record<string, { fields: Record<string, Read> }> = Object.assign(
  {},
  ...SUBJECTS.flatMap((subject) => [subject.orders, subject.deskOrders]),
);

/**
 * A reader that throws on undefined marks its field as required; one that accepts it makes the
 * field optional.
 */
function isNeeded(read: Read): boolean {
  try {
    read(undefined);
    return false;
  } catch {
    return true;
  }
}

it('a form sends its fields by the names that its order reads, and none is missing', async () => {
  await Promise.all([load('map'), load('battles')]);
  const seen = new Set<string>();
  const faults = new Set<string>();
  for (const state of STATES) {
    const s = { ...snapshotOf(state), admin: true, ops };
    if (!s.user) continue;
    if (plays(s)) loaded.map!.settle(s);
    const screens = screenKeys(s).map((key) => (key === 'city' ? '' : content(s, key)));
    for (const [form, action = ''] of screens.join('').matchAll(FORM)) {
      if (ACCOUNTS.includes(action)) continue;
      seen.add(action);
      const fields = Object.entries(orders[action]!.fields);
      const known = [...MARKS, ...fields.map(([name]) => dataName(name))];
      const sent = [...form.matchAll(SENT)].flatMap(([tag, name]) =>
        name ? dataName(name) : tag.match(/data-[\w-]+/g)!,
      );
      for (const name of sent) if (!known.includes(name)) faults.add(`${action} doesn't read ${name}`);
      for (const [name, read] of fields)
        if (!sent.includes(dataName(name)) && isNeeded(read)) faults.add(`${action} needs ${name}`);
    }
  }
  expect([...faults]).toEqual([]);
  // Without this, a pattern that matched no form would pass with no faults.
  expect(seen.size).toBeGreaterThan(15);
});

import { expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../snapshot.ts';

const seenBy = (user?: string) => ({ user, player: user && { world: 1, id: user.length } }) as StateSnapshot;
const draft = { text: 'On se retrouve au', reply: '', report: '' };

/** A page that has just been loaded in the same tab. */
async function load() {
  vi.resetModules();
  const { keepDrafts, memory, remember } = await import('./memory.ts');
  return {
    keepDrafts,
    write: () => void memory.drafts.set('world', draft),
    /** What is being written, once the page shows this player. */
    show(user?: string) {
      remember(seenBy(user));
      return [...memory.drafts.values()].map(({ text }) => text);
    },
  };
}

test('a message that was begun is there again for its writer alone, and after an update once', async () => {
  const tab = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => tab.get(key) ?? null,
    setItem: (key: string, value: string) => tab.set(key, value),
    removeItem: (key: string) => tab.delete(key),
  });
  let page = await load();
  page.show('Ann');
  page.write();
  page.keepDrafts();
  page = await load();
  expect(page.show('Ann')).toEqual([draft.text]);
  expect([page.show('Robert'), page.show(), page.show('Ann')]).toEqual([[], [], [draft.text]]);

  // The device keeps nothing of somebody whom the page doesn't show.
  for (const other of ['Robert', undefined]) {
    page.show(other);
    page.keepDrafts();
    expect([...tab.values()].join()).not.toContain(draft.text);
    page.show('Ann');
  }
  page.keepDrafts();
  page = await load();
  expect([page.show('Robert'), page.show('Ann')]).toEqual([[], []]);
});

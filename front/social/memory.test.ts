import { expect, test, vi } from 'vitest';
import { keepDrafts, memory, remember } from './memory.ts';

test('a message that was begun is there again after an update, once, and for its writer alone', () => {
  const tab = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => tab.get(key) ?? null,
    setItem: (key: string, value: string) => tab.set(key, value),
    removeItem: (key: string) => tab.delete(key),
  });
  const draft = { text: 'On se retrouve au', reply: '', report: '' };
  const texts = () => [...memory.drafts.values()].map(({ text }) => text);
  const write = () => {
    remember('1/61');
    memory.drafts.set('world', draft);
    keepDrafts();
    memory.commander = undefined;
  };
  write();
  remember('1/61');
  expect(texts()).toEqual([draft.text]);
  remember('1/62');
  expect(texts()).toEqual([]);
  write();
  remember('1/62');
  remember('1/61');
  expect(texts()).toEqual([]);
});

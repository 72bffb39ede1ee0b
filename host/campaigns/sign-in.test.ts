/*
 * Signs people in against a real store in a temporary folder and follows which campaign each one
 * lands in, with or without naming one. The steps build on each other: seats taken early still
 * fill their campaign later.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { profile } from '../fixture.ts';
import { openStore, type Store } from '../store/store.ts';
import { signIn } from './sign-in.ts';

let folder: string;
let store: Store;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'varrow-'));
  store = openStore(folder);
});
afterEach(() => {
  store.close();
  rmSync(folder, { recursive: true });
});

it('friends who open the same address meet, and passers-by take none of their seats', () => {
  const enter = signIn(store, { warn() {}, error() {} });
  // One digit stands for one person, so a repeated digit is the same code again. The 18 tries
  // without a known seat stay within the 100 that one address may spend at once.
  const come = (digit: string, campaign?: string) => {
    const answer = enter({ ...profile('Ann', digit), campaign }, '::1');
    return answer.seat ? answer.seat.campaign : answer.refusal;
  };
  const strangers = come('0')!;
  for (const digit of '123456') expect(come(digit)).toBe(strangers);
  store.setFault(strangers, 'closed for a moment');
  const friends = come('7')!;
  expect(friends).not.toBe(strangers);

  // The strangers' campaign has one free seat, and was played last.
  store.save(strangers, new Uint8Array(1), true);
  expect([come('8', friends), come('9', friends)]).toEqual([friends, friends]);
  // A known code goes back to its own seat; the campaign it names counts only for a new one.
  expect(come('8', strangers)).toBe(friends);

  // Whoever has no address fills the other one, then opens a third, also while the friends play.
  store.save(friends, new Uint8Array(1), true);
  expect(come('a')).toBe(strangers);
  const others = come('b')!;
  expect([strangers, friends]).not.toContain(others);
  expect([come('c'), come('d', friends)]).toEqual([others, friends]);

  // A refused try leaves no seat behind, so the same code can try on until the fault is lifted.
  expect(come('e', strangers)).toContain('is full or does not open');
  expect(come('e', 'misspelt')).toContain('is full or does not open');
  store.setFault(friends, 'does not load');
  expect(come('e', friends)).toContain('is full or does not open');
  store.setFault(friends, null);
  expect(come('e', friends)).toBe(friends);
});

/*
 * Holds the name rules to samples: first which names look alike or mix alphabets, then what is
 * left of typed names and titles. In the loops each name stands beside its result, so a failure
 * shows which one broke.
 */
import { expect, it } from 'vitest';
import { hasLetter, isMixed, newName, newTitle, posesAs } from './rules.ts';

it('knows which names can hardly be told apart', () => {
  const posing = [
    'Tаrrowen',
    'ТАRRОWЕN',
    'Tar\u200drowen',
    'Tar\u3164rowen',
    'Tarr0wen',
    'Tarrovven',
    'ᴛᴀʀʀᴏᴡᴇɴ',
    'Tạrrówen.',
    'Tarrowen ✓',
    'Tarrøwєn',
  ];
  for (const name of posing) expect([name, posesAs(name, 'Tarrowen')]).toEqual([name, true]);
  for (const name of ['AIice', 'АІісе', 'A∣ice', 'Aǀice', 'Aliceʼ', 'Aliceꞌ'])
    expect([name, posesAs(name, 'Alice')]).toEqual([name, true]);
  for (const name of ['ßob', 'Воþ', 'Bᲂb']) expect([name, posesAs(name, 'Bob')]).toEqual([name, true]);
  // At a word's head l and 1 are also read as I, so lnès and 1nes both come to ines.
  for (const name of ['INÈS', 'inès.', 'lnès', '1nes', 'Ιnes'])
    expect([name, posesAs(name, 'Inès')]).toEqual([name, true]);
  expect(posesAs('Iéa', 'léa')).toBe(true);
  // Armenian, Thai and Coptic among Latin.
  for (const name of ['Tarroweո', 'Tarr๐wen', 'Tarrⲟwen']) expect([name, isMixed(name)]).toEqual([name, true]);
  for (const name of ['Équipe Ω 7', 'Kenji 健', 'Վարդան', 'Вася']) expect([name, isMixed(name)]).toEqual([name, false]);
  for (const [a, b] of [
    ['Ella', 'Elia'],
    ['ELLA', 'ELIA'],
    ['Ann 1', 'Ann 10'],
    ['Вася', 'Саша'],
    ['राम', 'रम'],
  ] as const)
    expect([a, posesAs(a, b), posesAs(b, a)]).toEqual([a, false, false]);
});

it('leaves nothing unseen in a new name, and no tower of accents', () => {
  expect(newName(' Al\u200d\u00adi\ufe0fce\u2800  Ségur\u0000 ')).toBe('Alice Ségur');
  expect(newName(`Zo${'e\u0301\u0302\u0303\u0304'}`).normalize('NFD')).toBe('Zoe\u0301\u0302');
  expect(['Noé · Valcendre', 'Noé ·Valcendre', 'Gal·la'].map(newName)).toEqual([
    'Noé Valcendre',
    'Noé Valcendre',
    'Gal·la',
  ]);
  expect(newTitle(' Les \u200d👩🏽‍🚀\u200d ❤️ de\u200d Zoé')).toBe('Les 👩🏽‍🚀 ❤️ de Zoé');
  // The first sign is an emoji to come.
  expect(newTitle('\u{1fc00}🔥 Loups')).toBe('🔥 Loups');
  // Two halves around an unseen sign: were that sign taken out first, they would join into a new
  // unseen one.
  expect(newName('Ann\udb40\u200b\udd00')).toBe('Ann');
  // The first two signs count as letters themselves, so hasLetter is asked after the cleaning,
  // which leaves 12.
  expect(hasLetter(newName('\u3164\u115f\u2800 12'))).toBe(false);
});

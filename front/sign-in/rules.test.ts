import { expect, it } from 'vitest';
import { hasLetter, newName, shapeOf } from './rules.ts';

it('knows which names can hardly be told apart', () => {
  const alike = (a: string, b: string) => shapeOf(a) === shapeOf(b);
  const posing = [
    'Tаrrowen',
    'ТАRRОWЕN',
    'Tar\u200drowen',
    'Tar\u3164rowen',
    'Tarr0wen',
    'Tarrovven',
    'ᴛᴀʀʀᴏᴡᴇɴ',
    'Tạrrówen.',
  ];
  for (const name of posing) expect([name, alike(name, 'Tarrowen')]).toEqual([name, true]);
  expect(alike('AIice', 'Alice')).toBe(true);
  for (const [a, b] of [
    ['Ella', 'Elia'],
    ['ELLA', 'ELIA'],
    ['Ann 1', 'Ann 10'],
    ['Вася', 'Саша'],
    ['राम', 'रम'],
  ])
    expect([a, alike(a, b)]).toEqual([a, false]);
});

it('leaves nothing unseen in a new name, and no tower of accents', () => {
  expect(newName(' Al\u200d\u00adi\ufe0fce\u2800  Ségur\u0000 ')).toBe('Alice Ségur');
  expect(newName(`Zo${'e\u0301\u0302\u0303\u0304'}`).normalize('NFD')).toBe('Zoe\u0301\u0302');
  expect(hasLetter(newName('\u3164\u115f\u2800 12'))).toBe(false);
});

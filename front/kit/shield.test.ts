/*
 * Checks that an emblem is cut to its first visible sign, and that a bad colour gives way to the
 * default while markup is escaped.
 */
import { expect, test } from 'vitest';
import { emblem, shield } from './shield.ts';

test('a shield carries the first sign of an emblem, joined emoji in one piece', () => {
  expect(['👩🏽‍🚀 Lune', 'ROI', '⚓', ''].map(emblem)).toEqual(['👩🏽‍🚀', 'R\ufe0e', '⚓\ufe0e', '⚑\ufe0e']);
  // Phones would draw four pictures side by side.
  expect(emblem(['🐉', '🐉', '🐉', '🐉'].join('\u200d'))).toBe('🐉\ufe0e');
  expect(shield('<', 'red;x:url(//a)')).toMatch(/--house:#7d8db0.*&lt;/);
});

/*
 * Sends the same typed texts through `line` and `clean` and expects one result from both: piled
 * accents cut to three, unseen signs gone, joined emoji and accented scripts unchanged.
 */
import { expect, it } from 'vitest';
import { clean } from '../classic/frontier/ground/lookups.ts';
import { line } from '../front/realm/fields.ts';

it('no player’s words climb out of their line, or turn those of others around', () => {
  for (const [typed, shown] of [
    [`a${'\u0301'.repeat(300)} Bob`, 'a\u0301\u0301\u0301 Bob'],
    ['\u202ennA', 'nnA'],
    ['\u200b\u2066 ', ''],
    ['👩🏽‍🚀 1️⃣ हिन्दी שָׁלוֹם', '👩🏽‍🚀 1️⃣ हिन्दी שָׁלוֹם'],
  ] as const)
    expect([line(40)(typed), clean(typed, 40)]).toEqual([shown, shown]);
});

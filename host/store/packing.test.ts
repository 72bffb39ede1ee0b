/*
 * Compares the text of a record packed piece by piece with that of the same record packed whole,
 * then checks which endings of a stored text make it count as older.
 */
import { brotliCompressSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { loaded, pack, packRecord, unpack } from './packing.ts';

it('packs a record piece by piece into the same text as in one', () => {
  const entry = { name: 'Ségur’s “Æther” 🜂', values: [1.5, -0, null, undefined, NaN], gone: undefined };
  // The 3000 entries are more than the 64 above which a list goes in slices; the shorter lists go
  // entry by entry.
  const records = [
    {},
    { gone: undefined },
    { empty: [], list: [entry], nested: { 'a"b': entry }, text: '\u2028\ud800', flag: false },
    { long: Array.from({ length: 3000 }, (_, i) => ({ ...entry, i })), holes: [undefined, () => 1, 'x'] },
  ];
  for (const record of records) {
    expect(unpack(packRecord(record))).toBe(unpack(pack(JSON.stringify(record))));
    expect(loaded(record)).toEqual(JSON.parse(JSON.stringify(record)));
  }
});

it('tells a copy of this version from an older one', () => {
  const text = '{"version":6,"players":[]}';
  // Compresses without pack, which would put the present mark at the end.
  const stored = (end: string) => JSON.parse(unpack(brotliCompressSync(text.slice(0, -1) + end)));
  expect(unpack(pack(text))).toBe(text);
  for (const end of ['}', ',"rules":"0123456789ab"}'])
    expect(stored(end)).toEqual({ ...JSON.parse(text), older: true });
});

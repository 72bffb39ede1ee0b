/*
 * Renders the dig screen on a test phone and counts its pressable cells as the clues, the energy
 * and the found treasures change.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const open = (markup: string): number =>
  markup.match(/data-act="dgTap"[^>]*class="soil"(?![^>]* disabled)/g)?.length ?? 0;

test('only earth that may hide something can be dug, and only with energy', () => {
  const { phone, refresh, press, body, send } = testPhone();
  const { rows, cols } = phone.m.excavation;
  // Rows times columns that still hide something; the product is exact only while none of those
  // crossings has been dug.
  const promising = rows.filter(Boolean).length * cols.filter(Boolean).length;
  expect(open(body('dgHome'))).toBe(promising);
  press('dgTap', 8);
  const { round, season, side } = phone.m.excavation;
  expect(send).toHaveBeenLastCalledWith({ type: 'excavate', round, season, side, cell: 8 });
  phone.m.excavation.stock = 0;
  expect(open(body('dgHome'))).toBe(0);
  refresh();
  for (const piece of phone.m.excavation.pieces) piece.n = 3;
  expect(open(body('dgHome'))).toBe(0);
  expect(body('dgHome')).toContain('Site cleared');
});

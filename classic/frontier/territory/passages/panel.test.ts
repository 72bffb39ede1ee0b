/*
 * Drives the season path panel through a test phone, by pressing its buttons and reading the HTML
 * it draws.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('a side’s path is chosen at the second press, with nothing in between', () => {
  const { phone, press, send, body } = testPhone();
  const choose = (path: string) => press('spPathPick', path);
  choose('supply');
  // A commit for another path sends nothing and also uses up the pick, so the matching commit
  // after it fails too.
  press('spCommit', 'vanguard');
  press('spCommit', 'supply');
  choose('supply');
  press('spTab', 'supply');
  press('spCommit', 'supply');
  choose('supply');
  // A pick made in one season is not valid in the next, even for the same path.
  phone.v.season++;
  press('spCommit', 'supply');
  phone.v.season--;
  expect(send).not.toHaveBeenCalled();

  choose('supply');
  expect(body('twPaths')).toContain('Confirm for the entire season');
  press('spCommit', 'supply');
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'seasonPath', side: 'solo:ana', season: 1, path: 'supply' });
});

test('an unmet goal names a sector that can be taken now, even when a nearer one cannot', () => {
  const { phone, body } = testPhone();
  const { v, m } = phone;
  const away = ({ x, y }: { x: number; y: number }) =>
    Math.abs(x - v.tiles[m.home]!.x) + Math.abs(y - v.tiles[m.home]!.y);
  const farms = v.tiles.filter(({ kind }) => kind === 'farm').sort((a, b) => away(a) - away(b));
  m.tarrowen.paths.order = { id: 'solo:ana', path: 'supply', stage: 0, held: 0 };
  const target = () => Number(/data-act="twTile" data-id="(\d+)"/.exec(body('twPaths'))![1]);
  // With nothing in reach the panel falls back to the nearest farm; once a target exists, the
  // third nearest wins because it can be taken.
  m.targets = [];
  expect(target()).toBe(farms[0]!.id);
  m.targets = [farms[2]!.id];
  expect(target()).toBe(farms[2]!.id);
});

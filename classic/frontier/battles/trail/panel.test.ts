/*
 * Taps the trail buttons of a test phone and compares what reaches `send`, covering outdated
 * button ids, a repeated tap and the confirmation before spending.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { fresh } from './rules.ts';

/**
 * Revision 4 is the first half of every valid button id here, and 30 parts cover the first garage
 * level, which costs 4.
 */
const veteran = () => {
  const play = testPhone();
  play.me.front.stars = [3];
  play.me.troops = 50;
  play.me.trail = { ...fresh(), revision: 4, scrap: 30, run: { legs: 3, cargo: 9, boost: [1, 0, 0, 0, 0, 0] } };
  play.refresh();
  return play;
};

test('an offer leaves once, and only for the run that the screen shows', () => {
  const { press, send, me, refresh } = veteran();
  // Revision 3 is out of date, so this tap is dropped.
  press('trGo', '3-0');
  expect(send).not.toHaveBeenCalled();
  press('trGo', '4-2');
  press('trGo', '4-2');
  // One call only: the second tap found the first order still unanswered.
  expect(send.mock.calls).toEqual([[{ type: 'trailGo', revision: 4, index: 2, army: 0 }]]);
  me.trail!.revision = 5;
  refresh();
  press('trGo', '5-1');
  expect(send).toHaveBeenCalledTimes(2);
});

test('cargo and parts are spent at the second tap on the same button', () => {
  const { press, send, body } = veteran();
  press('trBuy', '4-0');
  press('trBuy', '4-1');
  expect(send).not.toHaveBeenCalled();
  expect(body('trGarage')).toContain('Confirm · 4 parts');
  press('trBuy', '4-1');
  expect(send).toHaveBeenLastCalledWith({ type: 'trailBuy', revision: 4, index: 1 });
  const other = veteran();
  other.press('trBank', '4');
  expect(other.body('trHome')).toContain('Confirm and start over');
  other.press('trBank', '4');
  expect(other.send).toHaveBeenLastCalledWith({ type: 'trailBank', revision: 4 });
});

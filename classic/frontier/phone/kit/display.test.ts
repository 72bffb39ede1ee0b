/*
 * Checks the texts and orderings that the phone shows for costs, running jobs, marches, reports,
 * task counts and long numbers. Most tests take a fresh phone from `testPhone`, change the seat's
 * record and call `refresh()` before they read the phone again. The expectations sit on the
 * boundaries, so a changed comparison or tie rule shows up here.
 */
import { expect, test } from 'vitest';
import type { LaneReport } from '../../battles/lane/report.ts';
import { mailboxCount, merged } from '../news/activity.ts';
import { testPhone } from '../shell/fixture.ts';
import { orderTime } from './armies.ts';
import { runningTasks } from './jobs.ts';
import { countBadge } from './markup.ts';
import { afford, canPay, costLine } from './stocks.ts';
import { speak, told } from './text.ts';

test('a cost shows what is asked for, and what is short', () => {
  const { phone, me, refresh } = testPhone();
  Object.assign(me, { food: 50, metal: 100 });
  refresh();
  // Food is left out because its price is 0, metal is marked low because 100 is less than 120, and
  // 62 seconds read 1:02.
  const line = costLine(phone, { food: 0, metal: 120, seconds: 62, hq: 3 });
  expect(line).not.toContain('Food');
  expect(line).toContain('vr-num metal low');
  expect(line).toContain('◷ 1:02');
  expect(line).toContain('HQ required · 3');
  expect(canPay(phone, { metal: 120 })).toBe(false);
  // A stock equal to the price is enough. The next check keeps that price and fails on the lab's
  // level alone.
  expect(canPay(phone, { metal: 100 })).toBe(true);
  expect(afford(phone, { metal: 100, requires: [{ id: 'lab', level: 2, have: 1 }] })).toBe(false);
});

test('running jobs stand in order of their end, equal ones in the order of the list', () => {
  const { phone, me, refresh } = testPhone();
  const job = (end: number) => ({ start: 0, end });
  me.training = { ...job(50), count: 5 };
  me.study = { ...job(20), id: 'medicine' };
  me.job = { ...job(50), kind: 'build', id: 'mill' };
  refresh();
  // The study ends first, at 20. Building and training both end at 50, and the building stays
  // ahead although the training was set first here.
  expect(runningTasks(phone).map(({ action }) => action)).toEqual(['science', 'building', 'army']);
});

test('a garrison counts down only near its end', () => {
  const { phone } = testPhone();
  const guard = (left: number) => ({ kind: 'guard', end: phone.v.time + left }) as (typeof phone.v.marches)[number];
  // One second decides: 182 seconds left still read as stationed, 181 count down as 3:01.
  expect(orderTime(phone, guard(182))).toBe('Stationed');
  expect(orderTime(phone, guard(181))).toBe('3:01');
});

test('a report that repeats a lane report is dropped; of equal ones the ordinary report comes first', () => {
  const report = (fr: string, at: number) => ({ fr, en: fr, at });
  const lane = { ...report('Victoire', 5), key: 'ana#0' } as LaneReport;
  const reports = [report('Raid', 9), report('Victoire · secteur B4', 5), report('Siège', 5)];
  // The second report shares its time and its opening word with the lane report, so only the
  // lane's entry remains. The siege, also at 5, precedes it.
  expect(merged(reports, [lane]).map(({ fr }) => fr)).toEqual(['Raid', 'Siège', 'Victoire']);
});

test('the tasks count destinations, not what waits there; free builders are none', () => {
  const { phone, me, refresh } = testPhone();
  const before = mailboxCount(phone);
  me.wounded.count = 40;
  refresh();
  expect(phone.counts).toMatchObject({ pgClinic: 40 });
  // Forty wounded wait behind a single destination, so the total rises by one, not by forty.
  expect(mailboxCount(phone)).toBe(before + 1);
  expect(countBadge(100)).toContain('99+');
});

test('long numbers in what the rules say are grouped, not those of names and sectors', () => {
  speak('en');
  const text = (en: string) => told({ fr: '', en });
  // The digits of J19 stay as they are, while the negative number is grouped behind its minus
  // sign.
  expect(text('Hunt · 23074 damage, J19 · −12345')).toBe('Hunt · 23,074 damage, J19 · −12,345');
  expect(text('Max 12345 → Clan2027 · 0 / 30630 · +20000 food')).toBe(
    'Max 12345 → Clan2027 · 0 / 30,630 · +20,000 food',
  );
  // `speak` sets the language for later calls, which take none themselves, so the test switches
  // back to French.
  speak('fr');
});

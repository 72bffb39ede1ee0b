/*
 * Checks the calendar both as data, through the functions of `rows.ts`, and as the markup of the
 * `caHome` dialog. Tests that need a seat take one from `testPhone`, change its snapshots in place
 * and read the rows again. The steps within such a test therefore build on one another, and their
 * order matters.
 */
import { expect, test } from 'vitest';
import { ROUNDS } from '../../missions/duel/tables.ts';
import { FESTIVALS } from '../../missions/journal/tables.ts';
import { speak } from '../kit/text.ts';
import { testPhone } from '../shell/fixture.ts';
import { duration, liveRows, nextRows, overlaps, points } from './rows.ts';

// 93,784 s is one day of 86,400 s plus 7,384 s, which reads 2:03:04. The case of 59.2 s pins that
// a started second counts in full.
test.each([
  ['fr', 93_784, '1 j 2:03:04', '0,5 pts'],
  ['en', 93_784, '1 d 2:03:04', '0.5 pts'],
  ['en', 59.2, '1:00', '0.5 pts'],
] as const)('in %s, %d s reads %s and half a point %s', (lang, seconds, text, half) => {
  speak(lang);
  expect(duration(seconds)).toBe(text);
  expect(points(0.5)).toBe(half);
});

/** A member of an alliance in the festival and the round of builders. */
function builder() {
  const { phone } = testPhone();
  const { m } = phone;
  m.alliance = 'a1';
  m.operationsBook!.event = { id: 0, counts: {}, claimed: [] };
  m.duel.round = 0;
  // A seat without a cup entry can still take part, so the duel stays among the sources.
  delete m.duel.me;
  const sources = (kind: string) => overlaps(m).find(({ k }) => k === kind)?.sources ?? [];
  return { phone, m, sources };
}

test('a goal that several objectives count is worth pointing out, while each still counts it', () => {
  const { m, sources } = builder();
  expect(sources('works')).toEqual([
    ['event', FESTIVALS[0]!.points.works],
    ['duel', [ROUNDS[0]!.tasks[0]![1], 1]],
    ['day', [0, 1]],
    ['week', [0, 14]],
  ]);
  const entry = { id: m.id, team: 'a1', name: '', points: 10, boost: true, counts: {} };
  m.duel.me = entry;
  // The boost doubles the task's 16 points to 32, while the step stays 1.
  expect(sources('works')[1]).toEqual(['duel', [32, 1]]);
  m.duel.me = { ...entry, team: 'former' };
  expect(sources('works').map(([source]) => source)).toEqual(['event', 'day', 'week']);
  // 390 points reach the festival's last step, so it no longer counts as an open objective.
  m.operationsBook!.event.counts.points = 390;
  expect(sources('works').map(([source]) => source)).toEqual(['day', 'week']);
});

test('without an alliance its deadlines are missing, and the cup invites', () => {
  const { phone, m } = builder();
  const guild = () => liveRows(phone).filter(({ group }) => group === 'guild');
  expect(guild().map(({ go }) => go)).toContain('twWorld');
  m.alliance = null;
  expect(guild().map(({ go }) => go)).toEqual(['duHome']);
  expect(guild()[0]).toMatchObject({ detail: 'Join an alliance' });
  expect(guild()[0]!.ratio).toBeUndefined();
});

test('the calendar sorts by time left, marks the last 90 seconds and previews a round', () => {
  const { phone, press, body } = testPhone();
  const page = () => body('caHome');
  // The festival now ends first and takes the banner, which pushes the season into the plain rows,
  // where `ca-hot` can appear.
  phone.v.festival.left = 1;
  phone.v.left = 90;
  expect(page()).toMatch(/ca-banner.*data-act="msSeason"[^>]*ca-hot/s);
  phone.v.left = 91;
  expect(page()).toMatch(/data-act="msSeason"[^>]*class="ca-row"/);
  press('caMode', 'next');
  const round = nextRows(phone).find(({ id }) => id?.startsWith('d'))!;
  expect(page()).not.toContain('data-act="msGo"');
  press('caPreview', round.id);
  // Suggestions are not drawn in this mode, so the `msGo` buttons counted here come from the
  // preview.
  expect(page().match(/data-act="msGo"/g)).toHaveLength(round.tasks!.length);
  press('caScope', 'me');
  expect(page()).not.toContain('Alliance duel');
  press('caMode', 'daily');
  expect(page()).toContain('Completed missions · 0 / 8');
});

test('rows that end together stay level while the clock is ahead of the seat’s own record', () => {
  const { phone, world, me, refresh } = testPhone();
  me.buildings.radar = 1;
  world.time = 1190;
  refresh();
  // The clock reads 1190.6 and both rows end at 1200, hence 9.4 s for each.
  phone.v.time += 0.6;
  const left = (go: string) => liveRows(phone).find((row) => row.go === go)?.left;
  expect(left('msRadar')).toBeCloseTo(9.4);
  expect(left('msRadar')).toBe(left('duHome'));
});

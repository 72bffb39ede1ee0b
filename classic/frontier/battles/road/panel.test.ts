/*
 * Checks the advice and the debrief on their own, then inside the result screen that `laneResult`
 * builds. Cases start from `quiet`, a log without losses, and `report` lays a partial log and
 * other report fields over it, so a case states just what differs. The last test writes to the
 * shared `phone` before each rendering.
 */
import { expect, test } from 'vitest';
import { laneResult } from '../../phone/lane/result.ts';
import { resultId } from '../../phone/lane/result-id.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import type { LaneReport } from '../lane/report.ts';
import { advice, debrief } from './panel.ts';
import type { RoadLog } from './rules.ts';

const { phone } = testPhone();
/**
 * Nova has casts here, because an empty `heroes` would set off the advice about portraits in cases
 * that are not about it.
 */
const quiet: RoadLog = {
  gates: [],
  heroes: { nova: { kind: 'wave', uses: 2, manual: 1, amount: 200, extra: 0 } },
  damage: 1200,
  blocked: 0,
  loss: { column: 0, hazard: 0, boss: 0 },
  bursts: 0,
};
/**
 * Both spreads are shallow: a case that gives `loss` must give all three counts, and a `roadLog`
 * in `rest` would replace the merged one.
 */
const report = (log: Partial<RoadLog>, rest: object = {}): LaneReport =>
  ({
    key: 'ana#0',
    at: 9,
    army: 0,
    tile: 30,
    heroes: ['nova'],
    won: false,
    titan: false,
    expedition: null,
    training: [],
    marks: [],
    pairs: [],
    cooperation: null,
    losses: 3,
    outcome: { survived: 1, wounded: 2, dead: 1 },
    loot: {},
    fr: 'Repli',
    en: 'Defeat',
    roadLog: { ...quiet, ...log },
    ...rest,
  }) as unknown as LaneReport;

// Several rows fit more than one tip, to pin the order. The first has losses to columns and boss,
// yet one beacon out of the two wanted comes first.
test.each<[string, LaneReport]>([
  ['Take beacon gates', report({ loss: { column: 9, hazard: 0, boss: 9 } }, { expedition: { site: 1, beacons: 1 } })],
  ['Leave the orange strip', report({ loss: { column: 9, hazard: 9, boss: 1 } })],
  ['The dotted box', report({ loss: { column: 9, hazard: 1, boss: 0 } })],
  ['Line up with an approaching column', report({ loss: { column: 1, hazard: 0, boss: 0 } })],
  ['Crate gates add cargo', report({}, { expedition: { trail: { boxes: 0 }, road: { charged: 0 } } })],
  ['Stay lined up with a gate', report({ heroes: {} }, { expedition: { road: { charged: 1 } } })],
  ['Tap the portraits', report({ heroes: {} })],
  ['', report({})],
])('the advice worth hearing first: %s', (start, lost) => {
  const text = advice(lost);
  // Every text starts with an empty string, so for the silent case the expression yields the text
  // itself, which must then be empty.
  expect(text.startsWith(start) && (start || text)).toBe(start);
});

test('a gate is compared with the other one, if that still stood', () => {
  // Only the first of the two steps has a rival, hence exactly one "Other gate" in the markup.
  const gate = { at: 3, x: 0.2, value: '×2', before: 30, after: 60, charged: true, crate: false, beacon: true };
  const markup = debrief(report({ gates: [{ ...gate, other: '−5', alternative: 25 }, gate] }));
  expect(markup).toContain('← ×2 ⚡ · beacon');
  expect(markup).toContain('30 → 60 (+30)');
  expect(markup.match(/Other gate −5 → 25/g)).toHaveLength(1);
  expect(debrief({ ...report({}), roadLog: undefined })).toBe('');
});

test('the result tells a loser what would have helped, and a hunter where the hunt goes on', () => {
  const shown = (entry: LaneReport) => {
    phone.v = { ...phone.v, me: { ...phone.m, laneReports: [entry] } };
    phone.resultKey = resultId(entry);
    return laneResult(phone);
  };
  const lost = report({ loss: { column: 0, hazard: 0, boss: 4 } });
  expect(shown(lost)).toMatch(/Withdrawal[^]*Leave the orange strip[^]*data-act="showBase"/);
  // The tip does not look at `won`, so keeping it from a winner is up to `laneResult`.
  expect(shown({ ...lost, won: true })).not.toContain('Leave the orange strip');
  const hunt = shown({ ...lost, won: null, titan: true, roadLog: undefined });
  expect(hunt).toMatch(/Hunt complete[^]*data-act="msTitan"/);
  expect(hunt).not.toMatch(/roadDetail|Damage dealt/);
  // A key that matches no report must still leave a way to the report list.
  phone.resultKey = 'gone@1';
  expect(laneResult(phone)).toContain('data-act="reports"');
});

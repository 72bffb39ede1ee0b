/*
 * Renders the war page from a test realm's snapshot and looks for words, marks and classes in the
 * resulting string, without a browser. Some cases overwrite fields of that snapshot to land on a
 * given day or round. Others send the offered actions through the realm and render a fresh
 * snapshot after them, so there the order of the sends counts.
 */
import { expect, it } from 'vitest';
import { DAY, HOUR, WEEK } from '../realm/clock.ts';
import { testRealm } from '../realm/fixture.ts';
import { editGame } from '../realm/record.ts';
import type { ActionRequest, WarState } from '../snapshot.ts';
import { recap } from './impact.ts';
import { render } from './panel.ts';

it('ticks the days that are over, counts reserved soldiers, and tells a round without the own group', () => {
  const s = testRealm().see();
  // The pattern finds bold text that closes a list item. The week's seven days come first on the
  // page, and the slice keeps later lists that end the same way out of the count.
  const marks = (day: number): string[] =>
    [...render({ war: { ...s.war!, day } }).matchAll(/<b>([^<]*)<\/b><\/li>/g)].slice(0, 7).map(([, mark]) => mark!);
  expect(marks(3).join(' ')).toBe('✓ ✓ Ici · · Guerre Bilan');
  expect(marks(6).join(' ')).toBe('✓ ✓ ✓ ✓ ✓ Guerre Bilan');

  const order = { units: 10, choice: 0 };
  // The 4 soldiers at hand and the 10 already in this order make 14, since a new order takes the
  // place of the old one.
  const friday = { ...s.war!, day: 5, available: 4, plans: [{ slot: 0, due: 0, entry: 0, order }] };
  expect(render({ war: friday })).toContain('maximum 14');

  // The own effort of 3 includes the player's 2, so 3 against 2 turns into 1 against 2 without
  // them.
  const side = { ...s.war!.self, base: 1 };
  const saturday: WarState = {
    ...s.war!,
    day: 6,
    window: 1,
    self: { ...side, effort: [3] },
    enemy: { ...side, effort: [2] },
    deployments: [{ slot: 0, choice: 0, power: 2, units: 4 }],
  };
  expect(recap(saturday)).toContain('Manche 1 · 1 à 0 · Tu as joué');
  expect(recap(saturday)).toContain('sans ton groupe, le score aurait été de 0 à 1.');
});

it('tells how to reach the boss until today’s fight is done', () => {
  const play = testRealm();
  const hint = 'Termine la première opération';
  for (const kind of ['event', 'boss']) {
    // The hint must stand before both sends: after the first operation the fight is on offer but
    // has not been had yet.
    expect(render(play.see())).toContain(hint);
    const { action, data } = play.see().war!.actions.find((offer) => offer.data.kind === kind)!;
    expect(play.send({ action, ...data } as ActionRequest)).toEqual({ done: true });
  }
  expect(render(play.see())).toContain('vg-foe');
  expect(render(play.see())).not.toContain(hint);
});

it('says of the season’s choices that they are one vote, and how it stands once it is cast', () => {
  const play = testRealm();
  // Ages the game by five weeks at a stroke, to a point where story and legacy are both on offer,
  // as the lookups below need.
  editGame(play.realm).start -= 5 * WEEK;
  play.pass(HOUR);
  expect(render(play.see())).toContain('la majorité décide');
  for (const kind of ['story', 'legacy']) {
    const { action, data } = play.see().war!.actions.find((offer) => offer.data.kind === kind)!;
    expect(play.send({ action, ...data } as ActionRequest)).toEqual({ done: true });
  }
  expect(render(play.see())).not.toContain('la majorité décide');
  expect(render(play.see())).toMatch(/Ta voix est comptée · .+ \d+, .+ \d+\./);
  expect(render(play.see())).toMatch(/Ta voix pour l’héritage est comptée · .+ \d+, .+ \d+\./);
});

it('has one saffron action a day; on Friday it waits in the first round without soldiers', () => {
  const order = (kind: string) => ({ action: 'war.play', label: kind, data: { kind, start: 0, slot: 0, choice: 0 } });
  const free = [0, 1, 2, 3].map((slot) => ({ slot, due: 0, entry: 0 }));
  const week: WarState = { ...testRealm().see().war!, available: 9, troops: 9, plans: free };
  const days = [1, 2, 3, 4, 5].map((day) => ({ ...week, day }));
  days.push({ ...week, day: 6, actions: [order('battle')] }, { ...week, day: 7, actions: [order('repair')] });
  // The map leads from Monday to Thursday, the round without an order on Friday, then the battle
  // form and the repair.
  expect(days.map((war) => render({ war }).match(/class="go\b/g)?.length)).toEqual(days.map(() => 1));

  const plans = free.map((round) => (round.slot ? round : { ...round, order: { units: 3, choice: 0 } }));
  const [, lead] = /vg-plan lead" data-disclosure="plan-\d+-(\d)"/.exec(render({ war: { ...week, day: 5, plans } }))!;
  expect(lead).toBe('1');
});

it.each([
  [new Date(2027, 0, 7, 1), 'jeudi 7 janvier à 1 h.'],
  [new Date(2027, 0, 1, 13, 5), 'vendredi 1er janvier à 13 h 05.'],
])('says until Friday when the game’s Saturday really begins, %s', (saturday, words) => {
  // The page adds five days to the start to find Saturday, so they are taken off here.
  const week = { ...testRealm().see().war!, start: saturday.getTime() - 5 * DAY };
  const told = [1, 2, 3, 4, 5, 6, 7].map((day) => render({ war: { ...week, day } }).includes(`commence le ${words}`));
  expect(told).toEqual([true, true, true, true, true, false, false]);
});

it('tells Saturday’s guests first what they get, then what their soldiers add and how they will count', () => {
  const actions = [{ action: 'war.play', label: '', data: { kind: 'battle', start: 0, slot: 0, choice: 0 } }];
  const start = new Date(2027, 0, 4).getTime();
  const saturday: WarState = { ...testRealm().see().war!, start, day: 6, actions, troops: 9, room: 4 };
  const steps = ['6 or et 1 mérite', 'au plus 4 de puissance', 'du lundi 11 janvier à 0 h au samedi 16 janvier à 0 h'];
  expect(render({ war: saturday })).toMatch(new RegExp(steps.join('.*')));
  // The general pay line names the same sums, but with plus signs and bold marks between them, so
  // it does not match.
  expect(render({ war: { ...saturday, room: undefined } })).not.toContain(steps[0]);
});

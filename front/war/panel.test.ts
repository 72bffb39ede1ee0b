import { expect, it } from 'vitest';
import { testRealm } from '../realm/fixture.ts';
import type { ActionRequest } from '../snapshot.ts';
import { render } from './panel.ts';

it('tells how to reach the boss until today’s fight is done', () => {
  const play = testRealm();
  const hint = 'Termine la première opération';
  for (const kind of ['event', 'boss']) {
    expect(render(play.see())).toContain(hint);
    const { action, data } = play.see().war!.actions.find((offer) => offer.data.kind === kind)!;
    expect(play.send({ action, ...data } as ActionRequest)).toEqual({ done: true });
  }
  expect(render(play.see())).toContain('vg-foe');
  expect(render(play.see())).not.toContain(hint);
});

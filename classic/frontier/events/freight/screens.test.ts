/*
 * Drives the freight dialog through a test phone: buttons are pressed by tap name, the rendered
 * text is read back, and sent orders are caught by a mock. Since the mock changes nothing in the
 * world, the first test applies the order itself with act before refreshing.
 */
import { expect, test, vi } from 'vitest';
import { act } from '../../engine/act.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { findDepartures } from '../../phone/war/departure.ts';
import { alert, select, urgent } from './panel.ts';
import type { FreightTruckView } from './records.ts';

test('a truck leaves once, and comes back only when the player means it', () => {
  // The guard against repeated orders reads performance.now(), so faking that clock is enough to
  // step past it.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { phone, world, me, send, refresh, press, body } = testPhone();
  expect(body('ftHome')).toContain('Unlock at HQ 2');

  Object.assign(me, { troops: 40 }).buildings.hq = 2;
  refresh();
  const best = phone.m.freight.offers.toSorted((a, b) => b.grade - a.grade)[0]!;
  expect(body('ftHome')).toContain('Dispatch truck');
  press('ftSend', best.id);
  // The second press falls inside the 650 ms guard, hence a single call below.
  press('ftSend', best.id);
  expect(send.mock.calls).toEqual([[{ type: 'freightSend', id: best.id, army: 0 }]]);
  // 700 ms outlasts the guard, so the recall further down can be sent.
  vi.advanceTimersByTime(700);

  expect(act(world, me.id, { type: 'freightSend', id: best.id, army: 0 })).toBe(true);
  refresh();
  expect(body('ftHome')).toContain('Delivery underway');
  expect([urgent(phone), alert(phone)]).toEqual([false, '']);
  press('ftAsk', 'recall');
  expect(body('ftHome')).toContain('forfeits the reward');
  press('ftRecall', 0);
  expect(send).toHaveBeenLastCalledWith({ type: 'recall', army: 0 });

  // Somebody comes after it: now it must drive on.
  Object.assign(world.freight!.trucks[0]!, { raider: 'bob', contact: world.time + 12, rivals: [] });
  refresh();
  vi.advanceTimersByTime(700);
  expect(alert(phone)).toContain('0:12');
  expect(body('ftHome')).not.toContain('Recall army');
  select(phone, world.freight!.trucks[0]!.id);
  expect(phone).toMatchObject({ dialog: 'ftHome', chosen: { freight: { tab: 'offers' } } });
  vi.useRealTimers();
});

test('of several who go after one truck, those who came too late are told', () => {
  const { phone, me, refresh, press } = testPhone();
  Object.assign(me, { troops: 40 }).buildings.hq = 2;
  const goAfter = (rivals: string): string => {
    refresh();
    const { v, m } = phone;
    const tile = m.targets[0]!;
    m.freight.trucks = [{ id: 'truck', owner: 'bob', tile, reason: '' } as FreightTruckView];
    // The real clock runs here, so the guard of the previous call is cleared by hand.
    phone.chosen.freight.pending = 0;
    press('ftRaid', 'truck');
    // With the same truck id this march explains the failed departure; with another id the general
    // message remains.
    const march = { id: 'cat', army: 0, tile, kind: 'intercept', truck: rivals, start: 0, end: 99 };
    phone.v = { ...v, time: v.time + 3, marches: [march as (typeof v.marches)[number]] };
    findDepartures(phone);
    return phone.message;
  };
  expect(goAfter('truck')).toContain('others were faster');
  expect(goAfter('another')).toBe('Army 1 could not leave');
});

/*
 * Presses buttons by action name on a phone without a page, then checks which orders reach the
 * mocked `send` and where navigation leaves the player. Every test builds its own phone over the
 * same small world and sets up its case by writing to the commander or the phone. What is written
 * to the commander reaches the phone only with `refresh`, which takes a new snapshot.
 */
import { expect, test } from 'vitest';
import { testPhone } from './fixture.ts';

test('shards are traded only when the review is confirmed at once and nothing has changed', () => {
  const { me, send, refresh, press } = testPhone();
  me.buildings.tavern = 1;
  me.heroes.nova = me.heroes.bram = 1;
  me.stars.nova = 5;
  me.stars.bram = 1;
  me.shards.nova = 9;
  refresh();
  const prepare = () => {
    press('shTavern', 'nova');
    press('shTarget', 'bram');
    press('shReview');
  };
  prepare();
  press('close');
  press('shConfirm');
  expect(send).not.toHaveBeenCalled();

  prepare();
  // The review showed a stock of 9, so a snapshot with 7 makes it stale. The next round reviews 7
  // and sends that number along.
  me.shards.nova = 7;
  refresh();
  press('shConfirm');
  expect(send).not.toHaveBeenCalled();

  prepare();
  press('shConfirm');
  expect(send.mock.calls).toEqual([[{ type: 'exchangeShards', id: 'nova', target: 'bram', count: 1, stock: 7 }]]);
});

test('an action that names a dialog opens that dialog', () => {
  const { phone, press } = testPhone();
  press('muHome');
  expect(phone.dialog).toBe('muHome');
});

test('deployments keep to five soldiers at least and carry the rally that they join', () => {
  const { phone, me, send, refresh, press } = testPhone();
  me.troops = 9;
  refresh();
  press('share', 0.5);
  // Half of nine is 4.5, which the floor lifts to five.
  expect(phone.chosen.war.amount).toBe(5);
  Object.assign(phone, { tile: 12, dialog: 'deploy' });
  Object.assign(phone.chosen.war, { mission: 'joinRally', rallyId: 'r4', selection: 2 });
  press('dispatch');
  expect(send).toHaveBeenCalledWith({ type: 'joinRally', army: 2, count: 5, id: 'r4' });
  expect(phone).toMatchObject({ dialog: 'stronghold', trail: [] });
});

test('targets follow each other in a ring, and home stands in for none', () => {
  const { phone, press } = testPhone();
  const { m } = phone;
  m.targets = [3, 8];
  // The third press goes past the last target and returns to the first.
  for (const expected of [3, 8, 3]) {
    press('next');
    expect(phone.tile).toBe(expected);
  }
  m.gatherTargets = [];
  press('resource');
  expect(phone.tile).toBe(m.home);
});

test('orders wait for the link, the way around the phone does not', () => {
  const { phone, send, press } = testPhone();
  phone.v.offline = true;
  press('train');
  press('buildings');
  expect(send).not.toHaveBeenCalled();
  expect(phone.dialog).toBe('buildings');
  phone.v.offline = false;
  press('train');
  expect(send).toHaveBeenCalledWith({ type: 'train' });
});

import { expect, test, vi } from 'vitest';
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
  me.shards.nova = 7;
  refresh();
  press('shConfirm');
  expect(send).not.toHaveBeenCalled();

  prepare();
  press('shConfirm');
  expect(send.mock.calls).toEqual([[{ type: 'exchangeShards', id: 'nova', target: 'bram', count: 1, stock: 7 }]]);
});

test('the first panel that takes an action keeps it; an action that names a dialog opens that dialog', () => {
  const { shell, press } = testPhone();
  const clicks = [false, true, true].map((takes) => vi.fn(() => takes));
  shell.extensions = clicks.map((click) => ({ click, headings: () => ({ muHome: 'Queue' }) }));
  shell.state.renders++;
  press('anything', 4);
  expect(clicks.map((click) => click.mock.calls.length)).toEqual([1, 1, 0]);
  press('muHome');
  expect(shell.state.dialog).toBe('muHome');
  expect(clicks[0]).toHaveBeenCalledTimes(1);
});

test('deployments keep to five soldiers at least and carry the rally that they join', () => {
  const { shell, me, send, refresh, press } = testPhone();
  me.troops = 9;
  refresh();
  press('share', 0.5);
  expect(shell.state.amount).toBe(5);
  Object.assign(shell.state, { mission: 'joinRally', rallyId: 'r4', tile: 12, selection: 2, dialog: 'deploy' });
  press('dispatch');
  expect(send).toHaveBeenCalledWith({ type: 'joinRally', army: 2, count: 5, id: 'r4' });
  expect(shell.state).toMatchObject({ dialog: 'stronghold', trail: [] });
});

test('targets follow each other in a ring, and home stands in for none', () => {
  const { shell, press } = testPhone();
  const { m, state } = shell;
  m.targets = [3, 8];
  for (const expected of [3, 8, 3]) {
    press('next');
    expect(state.tile).toBe(expected);
  }
  m.gatherTargets = [];
  press('resource');
  expect(state.tile).toBe(m.home);
});

test('orders wait for the link, the way around the phone does not', () => {
  const { shell, send, press } = testPhone();
  shell.v.offline = true;
  press('train');
  press('buildings');
  expect(send).not.toHaveBeenCalled();
  expect(shell.state.dialog).toBe('buildings');
  shell.v.offline = false;
  press('train');
  expect(send).toHaveBeenCalledWith({ type: 'train' });
});

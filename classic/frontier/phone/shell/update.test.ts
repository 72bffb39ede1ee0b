import { afterEach, expect, test, vi } from 'vitest';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { testPhone } from './fixture.ts';
import { updater } from './update.ts';

/** A phone that has taken its first snapshot, and a way to send it the next. */
function livePhone() {
  const phone = testPhone();
  const { shell } = phone;
  const first = shell.v;
  shell.state.v = null;
  const update = updater(shell);
  update(first);
  const next = (changes: Partial<PhoneSnapshot> = {}, own: Partial<PhoneSnapshot['me']> = {}) =>
    update({ ...shell.v, ...changes, me: { ...shell.m, ...own } });
  return { ...phone, next };
}

afterEach(() => {
  vi.useRealTimers();
});

test('another campaign starts afresh, the same one keeps what is open', () => {
  const { shell, next } = livePhone();
  const reset = vi.fn();
  shell.extensions = [{ reset }];
  shell.open('buildings');
  shell.state.filter = 'SSR';
  next();
  expect(shell.state).toMatchObject({ dialog: 'buildings', filter: 'SSR' });
  next({ campaign: 'another' });
  expect(shell.state).toMatchObject({ dialog: '', filter: 'all', tab: 'base' });
  expect(reset).toHaveBeenCalledTimes(1);
});

test('a notice is news once, and the seat’s own only while it is fresh', () => {
  const { shell, next } = livePhone();
  const { state } = shell;
  next({ notice: { fr: 'Bonjour', en: 'Hello' } });
  expect(state.message).toBe('Hello');
  state.message = '';
  next();
  expect(state.message).toBe('');
  const told = (age: number) => ({ fr: `Refus ${age}`, en: '', at: shell.v.time - age });
  next({ notice: undefined }, { notice: told(6) });
  expect(state.message).toBe('');
  next({}, { notice: told(4) });
  expect(state.message).toBe('Refus 4');
});

test('a placement ends when the city shows it, and can be edited again when it does not', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const { shell, press, send, next } = livePhone();
  const { state } = shell;
  press('place', 'mill');
  press('freePlot');
  press('confirmPlace');
  const { x, y } = state.placement!;
  expect(send).toHaveBeenLastCalledWith({ type: 'place', id: 'mill', x, y });
  vi.advanceTimersByTime(1600);
  next();
  expect(state.placement!.pending).toBeDefined();
  vi.advanceTimersByTime(100);
  next();
  expect(state.placement).toMatchObject({ x, y, valid: true });
  expect(state.placement!.pending).toBeUndefined();
  press('confirmPlace');
  next({}, { layout: { ...shell.m.layout, mill: { x, y } } });
  expect(state).toMatchObject({ placement: null, cityFocus: 'mill', message: 'Position saved' });
});

test('a battle that ends on the screen opens its result, but only with a new report', () => {
  const fight = (key: string) =>
    ({ id: 'ana', key, army: 0, tile: 5, aim: 0.4, heroes: [] }) as unknown as LaneBattleView;
  const report = (at: number) => ({ key: 'ana#0', at, fr: '', en: '' }) as LaneReport;
  const { shell, next } = livePhone();
  const { state } = shell;
  const play = (reports: LaneReport[]) => {
    next({ battles: [fight('ana#0')] });
    shell.follow(0);
    next();
    expect(state.battle?.key).toBe('ana#0');
    next({ battles: [] }, { laneReports: reports });
    expect(state.battle).toBeNull();
  };
  play([report(7)]);
  expect(state).toMatchObject({ dialog: 'laneResult', resultKey: 'ana#0@7' });
  shell.close();
  play([report(7)]);
  expect(state.dialog).toBe('');
});

test('a new recruit shows up by itself, the one known at the start does not', () => {
  const { shell, next } = livePhone();
  next({}, { lastRecruit: { id: 'mako', shards: 0, serial: 9 } });
  expect(shell.state).toMatchObject({ dialog: 'reveal', hero: 'mako' });
  shell.close();
  next();
  expect(shell.state.dialog).toBe('');
});

/*
 * Feeds snapshots through update and checks what the phone record holds afterwards: open dialogs,
 * messages, drafts, placements, battles and marches. Each test starts from a phone that has
 * already taken one snapshot, and every later snapshot is built from the current one, so a change
 * stays until it is overridden. Waits in real time run on a faked performance clock, while play
 * time comes from the snapshot itself.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { closeDialog, follow, openDialog, showTab } from '../kit/navigation.ts';
import { note } from '../kit/orders.ts';
import { keepDrafts } from './drafts.ts';
import { testPhone } from './fixture.ts';
import { toast } from './render.ts';
import { update } from './update.ts';

/** A phone that has taken its first snapshot, and a way to send it the next. */
function livePhone() {
  const seat = testPhone();
  const { phone } = seat;
  const first = phone.v;
  // Without a previous snapshot, update treats the first one as a reset and runs its whole
  // restart.
  Object.assign(phone, { v: undefined });
  update(phone, first);
  // The seat's changes are merged last, so they belong in the second argument: a `me` among the
  // first would be overwritten.
  const next = (changes: Partial<PhoneSnapshot> = {}, own: Partial<PhoneSnapshot['me']> = {}) =>
    update(phone, { ...phone.v, ...changes, me: { ...phone.m, ...own } });
  return { ...seat, next };
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('another campaign starts afresh, the same one keeps what is open', () => {
  const { phone, next } = livePhone();
  openDialog(phone, 'buildings');
  phone.chosen.heroes.filter = 'SSR';
  // Same campaign and seat in a new object, so nothing is reset.
  next();
  expect(phone).toMatchObject({ dialog: 'buildings', chosen: { heroes: { filter: 'SSR' } } });
  next({ campaign: 'another' });
  expect(phone).toMatchObject({ dialog: '', tab: 'base', chosen: { heroes: { filter: 'all' } } });
});

test('what was being written is there again after the one reload of an update, for nobody else', () => {
  const tab = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => tab.get(key) ?? null,
    setItem: (key: string, value: string) => tab.set(key, value),
    removeItem: (key: string) => tab.delete(key),
  });
  const { phone, next } = livePhone();
  const write = () => {
    phone.chosen.alliance.name = 'Les Lant';
    phone.chosen.room.draft = 'On se';
    keepDrafts(phone);
  };
  write();
  expect(livePhone().phone.chosen).toMatchObject({ alliance: { name: 'Les Lant' }, room: { draft: 'On se' } });
  // The phone mounted just before has used up the draft, so a second one finds none.
  expect(livePhone().phone.chosen.alliance.name).toBe('');
  write();
  next({ campaign: 'another' });
  expect(phone.chosen.alliance.name).toBe('');
});

test('a notice is news once, and the seat’s own only while it is fresh', () => {
  const { phone, next } = livePhone();

  next({ notice: { fr: 'Bonjour', en: 'Hello' } });
  expect(phone.message).toBe('Hello');
  phone.message = '';
  next();
  // The notice is still in the snapshot, but its serialized text equals the last one noted.
  expect(phone.message).toBe('');
  const told = (age: number) => ({ fr: `Refus ${age}`, en: '', at: phone.v.time - age });
  // The general notice has to be cleared first, because update prefers it to the seat's own. With
  // a limit of 5 play seconds, an age of 6 is stale and 4 is news.
  next({ notice: undefined }, { notice: told(6) });
  expect(phone.message).toBe('');
  next({}, { notice: told(4) });
  expect(phone.message).toBe('Refus 4');
});

test('whoever reads a result hears afterwards what a friend called meanwhile, unless it is old by then', () => {
  // Only performance is faked: update, note and toast are tested against that clock.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { phone } = livePhone();
  const shown = (): string | null => {
    toast(phone, performance.now());
    return phone.toast.textContent;
  };
  // Both times are milliseconds from the opening of the result; a call at 0 comes together with
  // it. Gives back the toast's text at closing, 4400 ms later and 4600 ms later.
  const hears = (callAt: number, closeAt: number) => {
    openDialog(phone, 'laneResult');
    if (!callAt) note(phone, 'Bob opens the isles');
    expect(shown()).toBe('');
    vi.advanceTimersByTime(callAt);
    if (callAt) note(phone, 'Bob opens the isles');
    expect(shown()).toBe('');
    vi.advanceTimersByTime(closeAt - callAt);
    expect(shown()).toBe('');
    closeDialog(phone);
    return [shown(), (vi.advanceTimersByTime(4400), shown()), (vi.advanceTimersByTime(200), shown())];
  };
  const told = ['Bob opens the isles', 'Bob opens the isles', ''];
  expect(hears(1000, 2000)).toEqual(told);
  // Called at 1000 and closed at 12,500, the message is 11.5 seconds old and still told; at 13,500
  // it is 12.5 seconds old and dropped.
  expect(hears(1000, 12_500)).toEqual(told);
  expect(hears(1000, 13_500)).toEqual(['', '', '']);
  // What comes with the result speaks of it.
  expect(hears(0, 9000)).toEqual(['', '', '']);
});

test('a placement ends when the city shows it, and can be edited again when it does not', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const { phone, press, send, next } = livePhone();

  press('place', 'mill');
  press('freePlot');
  press('confirmPlace');
  const { x, y } = phone.placement!;
  expect(send).toHaveBeenLastCalledWith({ type: 'place', id: 'mill', x, y });
  // 1600 ms is short of the 1700 ms wait, so the order stays pending. The next 100 ms reach the
  // limit exactly, which is enough, and the building can be moved again.
  vi.advanceTimersByTime(1600);
  next();
  expect(phone.placement!.pending).toBeDefined();
  vi.advanceTimersByTime(100);
  next();
  expect(phone.placement).toMatchObject({ x, y, valid: true });
  expect(phone.placement!.pending).toBeUndefined();
  press('confirmPlace');
  // The placement ends only while an order is pending and the layout holds exactly the same x and
  // y, hence the second confirmation before this snapshot.
  next({}, { layout: { ...phone.m.layout, mill: { x, y } } });
  expect(phone).toMatchObject({ placement: null, cityFocus: 'mill', message: 'Position saved' });
});

test('a battle that ends on the screen opens its result, but only with a new report', () => {
  const fight = (key: string) =>
    ({ id: 'ana', key, army: 0, tile: 5, aim: 0.4, heroes: [] }) as unknown as LaneBattleView;
  const report = (at: number) => ({ key: 'ana#0', at, fr: '', en: '' }) as LaneReport;
  const { phone, next } = livePhone();

  const play = (reports: LaneReport[]) => {
    // The battle must be on the board before it can be followed, and it takes one more snapshot
    // for update to put it on the screen.
    next({ battles: [fight('ana#0')] });
    follow(phone, 0);
    next();
    expect(phone.battle?.key).toBe('ana#0');
    // With the battle gone from the board, update stops watching it and looks for a report under
    // the same key.
    next({ battles: [] }, { laneReports: reports });
    expect(phone.battle).toBeNull();
  };
  play([report(7)]);
  expect(phone).toMatchObject({ dialog: 'laneResult', resultKey: 'ana#0@7' });
  closeDialog(phone);
  // The same report was already the newest before this battle ended, so it is not taken for its
  // result.
  play([report(7)]);
  expect(phone.dialog).toBe('');

  // The map keeps whoever fought for a place on it; after an expedition he is back where he set out.
  expect(phone.tab).toBe('world');
  showTab(phone, 'heroes');
  // At 8 the report is newer than the known one at 7, and its expedition sends the tab back to
  // where the player set out.
  play([{ ...report(8), expedition: { stage: 0 } as LaneReport['expedition'] }]);
  expect(phone).toMatchObject({ dialog: 'laneResult', tab: 'heroes' });
});

test('a new recruit shows up by itself, the one known at the start does not', () => {
  const { phone, next } = livePhone();
  next({}, { lastRecruit: { id: 'mako', shards: 0, serial: 9 } });
  expect(phone).toMatchObject({ dialog: 'reveal', hero: 'mako' });
  closeDialog(phone);
  // The recruit is still in the snapshot, but serial 9 has been remembered, so the closed dialog
  // stays closed.
  next();
  expect(phone.dialog).toBe('');
});

test('an army that could not leave is missed after two seconds of play, and never while the line is down', () => {
  const { phone, next, press } = livePhone();
  const [tile] = phone.m.targets;
  const march = (id: string, army: number) =>
    ({ id, army, tile, kind: 'attack', start: 0, end: 99 }) as PhoneSnapshot['marches'][number];
  const start = phone.v.time;
  const send = (marches: PhoneSnapshot['marches'], offline = false) => {
    Object.assign(phone.chosen.war, { mission: 'attack', selection: 0 });
    phone.tile = tile!;
    // Puts the clock and the board back, so that each case starts alike.
    next({ time: start, marches: [], offline: false });
    phone.message = '';
    press('dispatch');
    next({ time: start + 1, marches });
    expect(phone.message).toBe('');
    // The first look, one second after the order, is too early for a message; 2.1 seconds is past
    // the limit.
    next({ time: start + 2.1, marches, offline });
    return [phone.message, phone.watching];
  };
  expect(send([march(phone.m.id, 0)])).toEqual(['', 0]);
  // A rival's march on the same sector explains the failure, and the army is no longer watched.
  expect(send([march('rival', 0)])).toEqual([expect.stringContaining('others were faster'), null]);
  // Army 0 was sent but only army 1 is marching. The message counts armies from one, so it names
  // army 0 "Army 1".
  expect(send([march(phone.m.id, 1)])).toEqual(['Army 1 could not leave', null]);
  expect(send([], true)).toEqual(['', 0]);
});

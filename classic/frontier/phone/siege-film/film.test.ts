/*
 * Runs sieges in a small world and checks what the phone's film makes of them, live and as a
 * recording. Two clocks are involved: `tick` moves the world, while the film's playback follows
 * the page's clock, which the tests set by hand. State reaches the film only when a test hands it
 * over, by refreshing the phone and then calling `receiveFilm`. The later tests on pictures and
 * figures skip the phone and pass an altered copy of an archived combat straight to the functions
 * that compute them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { join } from '../../engine/world-creation.ts';
import { tick } from '../../engine/world-step.ts';
import { dispatch } from '../../battles/rally/rules.ts';
import { testPhone, type TestPhone } from '../shell/fixture.ts';
import { advanceFilm, receiveFilm, tellsEnd } from './film.ts';
import { moment, space } from './formation.ts';
import { canvases } from './screens.ts';
import { breakdown, path } from './timeline.ts';

/**
 * Milliseconds of the page's clock. The mock reads this variable at each call, so assigning to it
 * is enough to move time.
 */
let now = 0;
let game: TestPhone;
let rival: ReturnType<typeof join>;

/** The seat attacks a rival; the siege has run for so many seconds. */
beforeEach(() => {
  now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  game = testPhone();
  const { world, me } = game;
  rival = join(world, 'bob', 'Bob', '#ff8800');
  me.troops = rival!.troops = 60;
  dispatch(world, me, { type: 'siege', tile: rival!.home, count: 50 }, 0);
  // Marching takes as long as it takes; the loop stops at the first step in which the siege
  // stands, and the 1.6 seconds after it let some fighting happen.
  while (world.rallies[0]!.phase !== 'siege') tick(world, 0.5);
  tick(world, 1.6);
});

function snapshot(): void {
  // The refresh has to come first, or the film would be given the state from before the last
  // ticks.
  game.refresh();
  receiveFilm(game.phone, false);
}

/**
 * Runs the world until the rally is gone and the combat is in the archive; the page's clock stands
 * still meanwhile.
 */
const finish = () => {
  while (game.world.rallies.length) tick(game.world, 0.05);
};

test('an own siege opens once by itself, and ends on its recording', () => {
  const { phone, world, me, send, body, press } = game;
  snapshot();
  // Kept now, because the rally leaves the list when the siege ends.
  const id = world.rallies[0]!.id;
  expect(phone.film).toMatchObject({ id, replay: false });
  expect(body('film')).toContain('Choose an order');
  press('siegeOrder', 'hold');
  expect(send).toHaveBeenLastCalledWith({ type: 'siegeOrder', id, order: 'hold' });

  press('closeFilm');
  // A further snapshot of the same siege must not reopen what the player has closed.
  snapshot();
  expect(phone.film).toBeNull();

  press('watchSiege', id);
  finish();
  // Two snapshots arrive before any answer, yet the recording may be requested only once.
  snapshot();
  snapshot();
  const asked = send.mock.calls.filter(([order]) => order.type === 'replay');
  expect(asked).toEqual([[{ type: 'replay', id }]]);
  // `send` is a mock, so the test itself does what the request would have led to.
  me.selectedReplay = id;
  snapshot();
  expect(phone.film!.data!.t).toBe(world.archive[0]!.combat.t);
  expect(body('film')).toContain('Battle breakdown');
  press('closeFilm');
  expect(send).toHaveBeenLastCalledWith({ type: 'replay', id: '' });
});

test('an ally who only watches sees the last figures, and is told who won', () => {
  const { phone, world, press, refresh } = game;
  // Holding on to `combat` keeps its last figures at hand for comparison after the rally has gone.
  const { id, combat } = world.rallies[0]!;
  const look = () => {
    refresh();
    // The same siege, seen by somebody else.
    phone.v.me.replays = [];
    receiveFilm(phone, false);
  };
  phone.seen.add(id);
  look();
  press('watchSiege', id);
  finish();
  look();
  expect(phone.film!.data).toMatchObject({ t: combat!.t, attack: combat!.attack, defense: combat!.defense });
  expect(tellsEnd(phone)).toBe(false);
  // Two seconds later the film must still show the last state it had.
  tick(world, 2);
  look();
  expect(phone.film!.data).toMatchObject({ t: combat!.t });
});

test('a live film never runs far ahead, and stands still without a link', () => {
  const { phone } = game;
  snapshot();
  const { t } = phone.film!.data!;
  // Five seconds pass without news, but the film may run just 0.4 seconds beyond the last known
  // time.
  advanceFilm(phone, now + 5000);
  expect(phone.film!.position).toBeCloseTo(t + 0.4);
  // Offline it returns to exactly that time, giving up even the 0.4 seconds.
  phone.v = { ...phone.v, offline: true };
  advanceFilm(phone, now + 5000);
  expect(phone.film!.position).toBe(t);
  expect(game.body('film')).toContain('Reconnecting…');
});

test('a recording plays at its speed, pauses at its end, and starts again', () => {
  const { phone, world, me, press } = game;
  finish();
  me.selectedReplay = world.archive[0]!.id;
  press('replay', me.selectedReplay);
  snapshot();
  // One press doubles the speed: 1000 milliseconds of the page move the film by 2 seconds.
  press('speedFilm');
  advanceFilm(phone, (now += 1000));
  expect(phone.film!.position).toBeCloseTo(2);
  press('srJump', 0.3);
  expect(phone.film!.position).toBe(0);
  // A minute is far more than the siege lasted, so the position must stop at the duration.
  advanceFilm(phone, (now += 60_000));
  expect(phone.film).toMatchObject({ paused: true, position: phone.film!.data!.duration });
  press('toggleFilm');
  expect(phone.film).toMatchObject({ paused: false, position: 0 });
});

test('the picture follows from combat and time alone', () => {
  finish();
  const { combat } = structuredClone(game.world.archive[0]!);
  const size = space(390, 360);
  // Cloned, so that the later calls cannot alter what they are compared with. The call for the end
  // in between shows that nothing carries over from one moment to the next.
  const first = structuredClone(moment(combat, 2.1, size));
  moment(combat, combat.duration, size);
  expect(moment(combat, 2.1, size)).toEqual(first);
  const end = moment(combat, 99, size);
  // A time past the end counts as the end.
  expect(end.t).toBe(combat.duration);
  expect(end.acts).not.toEqual([]);
  expect(moment(combat, 99, size, 2).acts).toEqual([]);
  // With the defence's pool at 0 in the last event, none of its figures may be left alive.
  combat.events.at(-1)!.defense = 0;
  expect(moment(combat, 99, size).camps.defense.filter(({ life }) => life)).toEqual([]);
});

test('whoever casts a power is on stage, and the last change of the lead is found', () => {
  finish();
  const { combat } = structuredClone(game.world.archive[0]!);
  const heroes = ['bram', 'iris', 'volt', 'nyx', 'atlas', 'rex'];
  combat.attackers[0]!.heroes = heroes;
  const event = { ...combat.events[0]!, t: 3, side: 'attack' as const, kind: 'burst' as const, amount: 9, hero: 'rex' };
  // With both maxima at 100 the pools read as percentages.
  const pools = (attack: number, defense: number) => ({ attack, defense, attackMax: 100, defenseMax: 100 });
  combat.initial = pools(100, 100);
  // The defence leads by 100 to 90, draws level at 2, and falls behind at 3 with 70 against 90;
  // the gap at 5 widens but changes no lead.
  combat.events = [
    { ...event, t: 1, hero: 'bram', kind: 'hit', ...pools(90, 100) },
    { ...event, t: 2, hero: 'bram', kind: 'hit', ...pools(90, 90) },
    { ...event, ...pools(90, 70) },
    { ...event, t: 5, ...pools(90, 60) },
  ];
  const shown = moment(combat, 3.5, space(390, 360)).camps.attack.flatMap(({ hero }) => hero ?? []);
  // Rex is sixth in the list and the stage shows five, so he takes the place of the first.
  expect(shown).toEqual(['rex', 'iris', 'volt', 'nyx', 'atlas']);
  const { lead, moments, groups } = breakdown(combat);
  expect(lead!.t).toBe(3);
  // The plain hits at 1 and 2 are no key moments; the two bursts are.
  expect(moments.map(({ t }) => t)).toEqual([3, 5]);
  // Four events of 9 each by the same commander make 36.
  expect(groups).toMatchObject([{ damage: 36, support: 0 }]);
  combat.duration = 4;
  // A width of 300 over 4 seconds is 75 per second, and the event at 5 is held at the right edge.
  // Heights lie 0.8 apart per point of the pool: 100 is at 8, 90 at 16, 70 at 32 and 60 at 40.
  expect(path(combat, 'defense')).toBe('M0 8.00H75.00V8.00H150.00V16.00H225.00V32.00H300.00V40.00H300');
});

test('a recording waits for its armies where it stands', () => {
  const { phone, world, me, press } = game;
  const { id } = world.rallies[0]!;
  finish();
  press('replay', id);
  me.selectedReplay = id;
  snapshot();
  const film = phone.film!;
  film.position = 3;
  // Back from another application: the pictures were let go meanwhile.
  for (let i = 0; i < 9; i++) {
    now += 40;
    advanceFilm(phone, now);
    // A canvas without size, painted after each advance, stands for a picture that cannot be shown
    // yet. Nine frames of 40 milliseconds would otherwise have brought the film to 3.36.
    canvases!.siege!(phone, { clientWidth: 0, clientHeight: 0 } as HTMLCanvasElement, {} as never);
  }
  expect(film.position).toBeCloseTo(3, 1);
});

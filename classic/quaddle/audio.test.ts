/*
 * Checks the mixer's choice of voices against a fake audio context, with no real sound. Tests pass
 * explicit times and a fixed random source, so each spacing, fade and clip choice can be worked
 * out by hand. Results are read from the number of started voices, the voice count, and the nodes
 * that the fake lists in order of creation. The last test goes through the loading handle instead,
 * with stubbed globals.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createAudio, quaddleMixer, type SoundEvent } from './audio.ts';
import { clips } from './clips.ts';

interface FakeNode {
  gain?: { value: number; setTargetAtTime: ReturnType<typeof vi.fn> };
  pan?: { value: number };
  start?: ReturnType<typeof vi.fn>;
  stop?: ReturnType<typeof vi.fn>;
}

/** An audio context that only remembers its nodes. */
function fakeContext() {
  // The scheduling calls leave `value` alone, so a test reads `value` for what is assigned
  // directly and the mock's calls for what is ramped.
  const param = () => ({ value: 0, setTargetAtTime: vi.fn(), cancelScheduledValues: vi.fn() });
  const sources: FakeNode[] = [];
  const panners: FakeNode[] = [];
  const gains: FakeNode[] = [];
  const node = (parts: FakeNode & Record<string, unknown> = {}, list?: FakeNode[]) => {
    const made = { connect: vi.fn(), disconnect: vi.fn(), addEventListener: vi.fn(), ...parts };
    list?.push(made);
    return made;
  };
  const context = {
    currentTime: 0,
    state: 'running',
    destination: {},
    createDynamicsCompressor: () =>
      node({ threshold: param(), knee: param(), ratio: param(), attack: param(), release: param() }),
    createWaveShaper: () => node(),
    createGain: () => node({ gain: param() }, gains),
    createStereoPanner: () => node({ pan: param() }, panners),
    createBufferSource: () => node({ playbackRate: param(), start: vi.fn(), stop: vi.fn() }, sources),
    decodeAudioData: () => Promise.resolve({}),
  };
  return { context: context as unknown as AudioContext, sources, panners, gains };
}

/**
 * With `random` at 0 a cannon runs at 0.945 speed, so its 0.48 s clip lasts about 0.51 s.
 */
function mixerOf(random = () => 0) {
  const fake = fakeContext();
  const mixer = quaddleMixer(fake.context, {} as AudioBuffer, random);
  const at = (time: number, ...events: SoundEvent[]) => mixer.update({}, events, true, time);
  return { ...fake, mixer, at };
}

const shot = (kind = 'cannon', x?: number): SoundEvent => ({ type: 'shot', kind, x });

// Each clip takes its length plus 1323 frames: four cannons fill 89,964, and four machine steps of
// 9,261 more give 127,008.
test('the bank holds its clips where the recording has them', () => {
  expect(clips.machine.at(-1)).toEqual([127_008, 7_938]);
  expect(clips.boss).toEqual([
    [372_204, 81_585],
    [455_112, 81_585],
  ]);
  expect(clips.tracks).toEqual([[659_736, 110_250]]);
});

test('events of one kind make one voice at their middle', () => {
  const { at, panners } = mixerOf();
  expect(at(0, ...[0, 1280, 640, 0].map((x) => ({ type: 'hit', x })))).toBe(1);
  expect(panners[0]!.pan!.value).toBeCloseTo((480 - 640) / 970);
  expect(at(1, shot('cannon', 0), { type: 'burst', x: Number.NaN }, { type: 'song' })).toBe(2);
  // The blast starts first by priority, and its NaN counts as the centre. The cannon's -640 / 970
  // is about -0.66, cut to -0.65.
  expect(panners.slice(1).map((node) => node.pan!.value)).toEqual([0, -0.65]);
});

test('a kind keeps its distance, and small sounds keep silent after a blast', () => {
  const { at } = mixerOf();
  expect(at(0, shot())).toBe(1);
  expect(at(0.1, shot())).toBe(0);
  expect(at(0.106, shot())).toBe(1);
  expect(at(2, { type: 'burst', kind: 'boss' })).toBe(1);
  expect(at(2.1, shot('enemy'), shot('machine'))).toBe(1);
  // The refusal at 2.1 left no start time for the enemy's gun, so only the 0.13 s after the blast
  // had to pass.
  expect(at(2.14, shot('enemy'))).toBe(1);
});

test('a full mixer drops what matters less and makes room for what matters more', () => {
  const { mixer, at, sources } = mixerOf();
  const boss = { type: 'burst', kind: 'boss' };
  const blast = { type: 'burst' };
  // The times respect each kind's spacing and voice limit, and are close enough that nothing has
  // ended by 0.85: nine voices by 0.5, then two cannons and three impacts make 14.
  at(0, boss);
  at(0.1, blast, shot('missile'));
  at(0.3, blast, shot('missile'));
  at(0.4, shot());
  at(0.5, blast, boss, shot('missile'));
  for (const time of [0.51, 0.62]) at(time, shot());
  for (const time of [0.64, 0.74, 0.84]) at(time, { type: 'hit' });
  expect(mixer.voiceCount()).toBe(14);
  expect(at(0.85, shot('enemy'))).toBe(1);
  expect(at(0.85, blast)).toBe(1);
  expect(mixer.voiceCount()).toBe(14);
  // The oldest voice below the newcomer went each time: an impact for the enemy's gun, a missile for the blast.
  const released = sources.filter((source) => source.stop!.mock.calls.length);
  // Listed by creation, not by release: the impact, source 11, went first.
  expect(released).toEqual([sources[2], sources[11]]);
});

test('the same clip never plays twice in a row', () => {
  // Of two clips, 0.99 picks index 1 first; later draws give 0, which moves up to 1 only when 0
  // played last.
  const { at, sources } = mixerOf(() => 0.99);
  for (const time of [0, 1, 2, 3]) at(time, { type: 'burst', kind: 'boss' });
  const starts = sources.map((source) => source.start!.mock.calls[0]![1]);
  for (let i = 1; i < starts.length; i++) expect(starts[i]).not.toBe(starts[i - 1]);
});

test('the motor follows the movers and falls silent behind them', () => {
  const { mixer } = mixerOf();
  const players = [{ hp: 5, moving: true, x: 900 }];
  mixer.update({ players }, [shot()], true, 0);
  expect(mixer.voiceCount()).toBe(2);
  mixer.stop(0.1, true);
  expect(mixer.voiceCount()).toBe(1);
  mixer.update({ players }, [], true, 1);
  // Last movement was at 1, so 0.6 s is still within the motor's 0.62 s tail and 0.63 s is past
  // it.
  mixer.update({}, [], true, 1.6);
  expect(mixer.voiceCount()).toBe(1);
  mixer.update({}, [], true, 1.63);
  expect(mixer.voiceCount()).toBe(0);
});

test('volume 0 and a pause silence everything', () => {
  const { mixer, at, gains } = mixerOf();
  at(0, shot());
  mixer.setVolume(0.5, 0);
  // The master gain is created before those of the voices, and 0.5 ** 1.3 is about 0.406.
  expect(gains[0]!.gain!.setTargetAtTime.mock.lastCall![0]).toBeCloseTo(0.406, 3);
  mixer.setVolume(Number.NaN, 0.1);
  expect(mixer.voiceCount()).toBe(0);
  expect(at(1, shot())).toBe(0);
  mixer.setVolume(1, 1);
  expect(at(1, shot())).toBe(1);
  expect(mixer.update({}, [shot()], false, 2)).toBe(0);
  expect(mixer.voiceCount()).toBe(0);
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('the bank loads once, and again after a failure', async () => {
  const { context } = fakeContext();
  const answer = { ok: false, arrayBuffer: () => Promise.resolve(new ArrayBuffer(0)) };
  const fetcher = vi.fn(() => Promise.resolve(answer));
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.stubGlobal('fetch', fetcher);
  // A plain function, since `new` can't call an arrow; the object it returns replaces the new
  // instance.
  vi.stubGlobal('AudioContext', function () {
    return context;
  });
  const audio = createAudio();
  expect(await audio.unlock()).toBe(false);
  expect(warning).toHaveBeenCalledOnce();
  answer.ok = true;
  // Both calls share one pending load, so the failed fetch and this one make two.
  expect(await Promise.all([audio.unlock(), audio.unlock()])).toEqual([true, true]);
  expect(fetcher).toHaveBeenCalledTimes(2);
});

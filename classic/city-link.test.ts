/*
 * Drives the city link with a faked host and clock, and checks when it asks, what a question
 * carries and what the page is told. The stubbed `fetch` puts each question into `asked` and
 * leaves it open until the test calls its `answer` or the link's patience runs out. The setup
 * opens a link and lets it look, so a test begins with one question already waiting. From there it
 * answers, moves the clock, and reads `last()` or the page's mocks.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openCityLink, type CityLink, type CityPage, type CityRequest, type Item } from './city-link.ts';

/** A host that answers when the test says so. */
let asked: { request: CityRequest; answer: (status: number, body: unknown) => Promise<void> }[];
let page: { [K in keyof CityPage]: any };
let link: CityLink;
let watched: boolean;

/**
 * Even an immediate question goes through a timer of 0 ms, so this runs what is due now and lets
 * the promises behind it finish.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const city = (more: object = {}) => ({
  me: { buildings: { hq: 1 }, research: {} },
  battles: [],
  marches: [],
  storm: {},
  ...more,
});
/**
 * Only frame 1 brings a whole city; later ones hold just the changes given in `more`, which also
 * wins over the defaults.
 */
const framed = (seq: number, more: object = {}) => ({
  varrowFrame: { seq, removed: [], privateRemoved: [] },
  ...(seq === 1 && city()),
  ...more,
});
/**
 * The id defaults to the type, so `command('train')` is later recognised by the id `train`.
 */
const command = (type: string, requestId = type): Item => ({ command: { type }, requestId });
const last = () => asked.at(-1)!;

beforeEach(async () => {
  vi.useFakeTimers();
  asked = [];
  watched = true;
  // The platform's own timeout does not follow the test's clock.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
    const controller = new AbortController();
    setTimeout(() => controller.abort(new Error('timeout')), ms);
    return controller.signal;
  });
  vi.stubGlobal('fetch', (_url: string, { body, signal }: { body: string; signal: AbortSignal }) => {
    return new Promise((resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason));
      asked.push({
        request: JSON.parse(body),
        async answer(status, content) {
          // A string goes out as it is, so `<html>` makes `json()` reject as a real page of HTML
          // would.
          const text = typeof content === 'string' ? content : JSON.stringify(content);
          resolve({ ok: status < 400, status, json: async () => JSON.parse(text) });
          await settle();
        },
      });
    });
  });
  const events = ['say', 'askForClaim', 'show', 'refresh', 'completed', 'rested'] as const;
  page = {
    player: 7,
    generation: 2,
    // Reads the variable at each call, so a test can turn the watcher away halfway through.
    watched: () => watched,
    ...Object.fromEntries(events.map((e) => [e, vi.fn()])),
  } as never;
  link = openCityLink(page);
  link.look();
  await settle();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('asks in the rhythm of the city, and not at all while nobody looks', async () => {
  expect(last().request).toEqual({
    player: 7,
    generation: 2,
    stream: expect.stringMatching(/^[0-9a-f]{32}$/),
    frame: 0,
  });
  // The city adds up over the frames: frame 3 still has the march of frame 2, but a battle
  // outranks it. Frame 4 ends the battle, and the live breach alone keeps the pace at 150.
  const paces: [object, number][] = [
    [framed(1), 1500],
    [framed(2, { marches: [{}] }), 650],
    [framed(3, { battles: [{}] }), 150],
    [framed(4, { battles: [], me: { ...city().me, breach: { live: {} } } }), 150],
  ];
  for (const [answer, pace] of paces) {
    await last().answer(200, answer);
    const { length } = asked;
    await vi.advanceTimersByTimeAsync(pace - 1);
    expect(asked.length).toBe(length);
    await vi.advanceTimersByTimeAsync(1);
    expect(asked.length).toBe(length + 1);
  }
  expect(last().request.frame).toBe(4);
  // Only the first snapshot calls for it; the others answered plain polls.
  expect(page.refresh).toHaveBeenCalledTimes(1);

  watched = false;
  await last().answer(200, framed(5));
  await vi.advanceTimersByTimeAsync(60_000);
  const { length } = asked;
  // An order goes out although nobody looks, but no poll follows it.
  link.send(command('train'));
  await settle();
  expect(last().request.command).toEqual({ type: 'train' });
  await last().answer(200, framed(5));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked.length).toBe(length + 1);
  watched = true;
  link.look();
  await settle();
  expect(asked.length).toBe(length + 2);
});

it('sends an order until it is answered, and only the newest steering', async () => {
  // The question under way carries no order, so these three replace one another in the queue and
  // only `3` is left.
  for (const id of ['1', '2', '3']) link.send(command('move', id));
  await last().answer(200, framed(1));
  expect(last().request.requestId).toBe('3');
  // `3` is on its way now and may not be replaced, so `4` queues behind it.
  link.send(command('move', '4'));
  link.send(command('train'));
  await vi.advanceTimersByTimeAsync(20_000);
  // Nobody answered: the same order goes out again, and a whole frame is wanted.
  await vi.advanceTimersByTimeAsync(2500);
  expect(last().request).toMatchObject({ requestId: '3', frame: 0 });
  await last().answer(409, { error: 'Refusé.' });
  expect(page.say).toHaveBeenLastCalledWith('Refusé.');
  expect(last().request.requestId).toBe('4');
  // An unreadable body and a readable 503 count alike as a broken line: the order stays in the
  // queue and returns after 2500 ms. The 409 above was a real answer and ended its order.
  for (const broken of ['<html>', { error: 'Service Unavailable', statusCode: 503 }]) {
    await last().answer(503, broken);
    expect(link.waits).toBe(true);
    expect(page.say).toHaveBeenLastCalledWith('Connexion interrompue. Nouvelle tentative…');
    await vi.advanceTimersByTimeAsync(2500);
    expect(last().request.requestId).toBe('4');
  }
  await last().answer(200, framed(1));
  expect(last().request.requestId).toBe('train');
});

it('says that nothing can be stored for as long as that lasts', async () => {
  await last().answer(200, framed(1, { saveError: true }));
  expect(page.say).toHaveBeenLastCalledWith('Sauvegarde serveur indisponible');
  await vi.advanceTimersByTimeAsync(1500);
  // Naming `saveError` in `removed` takes it out of the snapshot, and the warning goes with it.
  await last().answer(200, { varrowFrame: { seq: 2, removed: ['saveError'], privateRemoved: [] } });
  expect(page.say).toHaveBeenLastCalledWith('');
});

it('drops a claim whose answer never came, and shows its panel only when it is asked for', async () => {
  await last().answer(200, { claimRequired: true });
  expect(page.askForClaim).toHaveBeenLastCalledWith(true);
  link.send({ claim: 'c0de' });
  await settle();
  expect(last().request.claim).toBe('c0de');
  // Unlike an order, a claim leaves the queue when the line breaks, so the next question is a
  // plain one.
  await last().answer(503, '');
  await vi.advanceTimersByTimeAsync(2500);
  expect(last().request).not.toHaveProperty('claim');
  await last().answer(200, { waiting: true, recovering: true });
  expect(page.say).toHaveBeenLastCalledWith('Préparation de ta cité…');
  await vi.advanceTimersByTimeAsync(120);
  await last().answer(200, framed(1));
  expect(page.askForClaim).toHaveBeenLastCalledWith(false);
});

it('tells what was finished, and asks for a whole frame after a gap', async () => {
  await last().answer(200, framed(1));
  await vi.advanceTimersByTimeAsync(1500);
  // Two buildings rose, `hq` from 1 to 2 and `lab` from nothing to 1, yet `build` is reported once
  // per snapshot.
  await last().answer(200, framed(2, { me: { buildings: { hq: 2, lab: 1 }, research: { tactics: 1 } } }));
  expect(page.completed.mock.calls).toEqual([['build'], ['research']]);
  await vi.advanceTimersByTimeAsync(1500);
  const { length } = asked;
  // Frame 9 does not follow frame 2, so the link forgets its state and asks from 0 after 50 ms.
  await last().answer(200, framed(9));
  await vi.advanceTimersByTimeAsync(50);
  expect([asked.length, last().request.frame]).toEqual([length + 1, 0]);
});

it('waits longer for a whole snapshot than for what has changed', async () => {
  await last().answer(200, framed(1));
  await vi.advanceTimersByTimeAsync(1500);
  // A poll for changes is given up after 8000 ms.
  await vi.advanceTimersByTimeAsync(8000);
  expect(page.say).toHaveBeenLastCalledWith('Connexion interrompue. Nouvelle tentative…');
  // The next question is for everything, which takes a slow line its time.
  await vi.advanceTimersByTimeAsync(2500);
  expect(last().request.frame).toBe(0);
  // Within the 20 000 ms a whole snapshot is granted, but far beyond the patience for a poll.
  await vi.advanceTimersByTimeAsync(19_000);
  await last().answer(200, framed(1));
  expect(page.say).toHaveBeenLastCalledWith('');
});

/*
 * Gives an operator's orders and questions to a test realm and compares the answers with what
 * players and the operator then see. Each test builds its own realm through the helper below,
 * moves time on where it needs to, and reads the state again. Covered are jumps in time, versions
 * of seasons and prices, the boards, and timers that are shortened while they run.
 */
import { expect, test } from 'vitest';
import type { ActionRequest, StateSnapshot } from '../../snapshot.ts';
import { DAY, WEEK } from '../clock.ts';
import { person, playOn, testRealm } from '../fixture.ts';
import { question, restartRealm } from '../realm.ts';
import { edit } from '../record.ts';

const ada = person(2, 'Ada', true);

/**
 * Adds two shortcuts to the test realm: `order` gives '' on success and the refusal's text
 * otherwise, so a failed comparison shows the reason; `ask` gives the answer or an object with
 * `error`.
 */
function desk() {
  const play = testRealm();
  const { realm, env, send } = play;
  const order = (action: string, fields: object = {}): string => {
    const answer = send({ action, ...fields } as ActionRequest, ada);
    return 'refused' in answer ? answer.refused : '';
  };
  // Ada needs a commander of her own in world 2, which the test of fast mode edits directly.
  order('join', { world: 2 });
  const ask = (name: 'config' | 'ranks', query: object, actor = ada) => {
    const reply = question(realm, actor, env, name, { ...query });
    return 'refused' in reply ? { error: reply.refused } : (reply.answer as Record<string, any>);
  };
  return { ...play, order, ask };
}

test('a jump ends on the day that was chosen, a week later when that day has begun', () => {
  const { order, see, pass, env } = desk();
  // Each row starts where the last one ended. The second vote is asked for when day 3 of week 1
  // has begun, so it lands in week 2; from day 6 of that week, the next first day is in week 3.
  for (const [phase, day, week] of [
    ['vote', 3, 1],
    ['vote', 3, 2],
    ['battle', 6, 2],
    ['week', 1, 3],
    ['orders', 5, 3],
  ] as const) {
    expect(order('adminJump', { phase })).toBe('');
    pass(0);
    expect(see().war, phase).toMatchObject({ day, week });
  }
  expect(order('adminInfection', { world: 1, value: 80 })).toBe('');
  expect(see(ada).ops!.worlds![0]!.infection).toBe(80);
  // The journal tells when an operator did it, not what the game's clock said.
  expect(see(ada).ops!.audit[0]!.at).toBe(env.now);
  // Once the result is reached, the same kind of order is refused with a message that names
  // Monday.
  expect(order('adminJump', { phase: 'result' })).toBe('');
  pass(0);
  expect(order('adminInfection', { world: 1, value: 10 })).toMatch('lundi');
});

test('a season is written for the next one, in versions, and outlives a restart', () => {
  const { order, ask, see, realm, env } = desk();
  const first = ask('config', { kind: 'war' });
  // Revision 0 means that nothing has been saved yet; season 2 is the one after the running
  // season.
  expect(first).toMatchObject({ season: 2, revision: 0 });
  const changed = first.content.replace('Une étoile de trop', 'Deux étoiles');
  const save = (content: string, revision = 0) => order('adminConfig', { kind: 'war', revision, content });
  // Three refusals follow: text that can't be parsed, JSON of the wrong shape, and a single value
  // out of bounds, for which the message names chapter and field.
  expect(save('{')).toMatch('JSON');
  expect(save('[]')).toMatch('chapitres');
  expect(save(first.content.replace('"territory": 238', '"territory": 501'))).toBe(
    'Chapitre 1 : « landmark » est incomplet ou trop long.',
  );
  expect(save(changed)).toBe('');
  // The same save still names revision 0, but the first one has made it 1.
  expect(save(changed)).toMatch('autre version');
  // The running season keeps its title. After the restart below, the saved text counts from the
  // first season, so the new title shows at once.
  expect(see().war!.title).toBe('Une étoile de trop');
  const version = see(ada).ops!.changes![0]!;
  expect(version).toMatchObject({ kind: 'war', id: 1 });
  // Each version leads back to what it has replaced.
  expect(ask('config', { kind: 'war', history: String(version.id) }).content).toBe(first.content);
  expect(order('adminAnnounce', { body: 'À ce soir' })).toBe('');

  const anew = playOn(restartRealm(realm, env), env, ada);
  expect(anew.see()).toMatchObject({ announcement: 'À ce soir', war: { title: 'Deux étoiles' } });
});

test('a spoilt price can be taken back, however often prices were changed', () => {
  const { order, ask, see } = desk();
  // Without a number nothing is spread into the query, which then asks for the current prices.
  const rest = (history?: number): number =>
    JSON.parse(ask('config', { kind: 'economy', ...(history && { history }) }).content).rest;
  const standard = rest();
  const rests = Array.from({ length: 23 }, (_, i) => standard + i + 1);
  // Every save adds one version, so the index is also the revision that the next save must name.
  for (const [revision, next] of rests.entries()) {
    const content = ask('config', { kind: 'economy' }).content.replace(/"rest": \d+/, `"rest": ${next}`);
    expect(order('adminConfig', { kind: 'economy', revision, content })).toBe('');
    if (!revision) expect(rest(1)).toBe(standard);
  }
  const shown = see(ada).ops!.changes!;
  // Version n set rests[n − 1], and asking for its history gives the price before it, rests[n −
  // 2]. The 20 versions shown are 23 down to 4, so the answers run from rests[21] down to
  // rests[2].
  expect(shown.map(({ id }) => rest(id))).toEqual(rests.slice(2, -1).toReversed());
});

test('every board answers, best first, and the pantheon tells how the week ended', () => {
  const { ask, pass, see, maud } = desk();
  const empty = ask('ranks', { kind: 'wins', season: '1' }, maud);
  expect(empty).toMatchObject({ rows: [] });
  pass(WEEK - 2 * DAY);
  pass(2 * DAY);
  const { war } = see() as Required<StateSnapshot>;
  const boards = ['power', 'merit', 'explore', 'research', 'production', 'contribution', 'containment', 'support'];
  boards.push('season', 'influence', 'land', 'strength', 'service', 'treasury', 'team', 'record', 'global');
  for (const kind of boards) {
    const { rows } = ask('ranks', { kind, season: '1' }, maud);
    const scores = rows.map(({ score }: { score: number }) => score);
    expect(scores.length, kind).toBeGreaterThan(0);
    // The comparison needs numbers: without a comparator, toSorted would order the scores as text.
    expect(scores, kind).toEqual(scores.toSorted((a: number, b: number) => b - a));
  }
  const { own, rows: first } = ask('ranks', { kind: 'power' }, maud);
  expect(own.name).toBe('Maud');
  // Maud is too far down to be among the rows, yet her own place is still told.
  expect(own.place).toBeGreaterThan(first.length);

  const { rows } = ask('ranks', { kind: 'archive', season: '1' }, maud);
  expect(rows).toEqual([expect.objectContaining({ week: 1, summary: war.history[0]!.summary })]);
  // Every plain object inherits this name, so a board must not be found by it.
  expect(ask('ranks', { kind: 'constructor' }, maud)).toHaveProperty('error');
});

test('fast mode also ends the rest and the research that were begun before', () => {
  const { order, see, pass, realm } = desk();
  // Time left until the next mission and until the project ends. Without a project the second
  // value would be far below zero.
  const waits = () => [see(ada).economy!.ready, see(ada).economy!.project?.end ?? 0].map((end) => end - see(ada).now);
  const { id } = see(ada).player!;
  edit(realm.worlds[2]!, 'purses', id).gold = 9999;
  edit(realm.worlds[2]!, 'cities', id).note.buildings.lab = 1;
  expect([order('economy.mission', { id: 0 }), order('economy.build', { id: 'tech' })]).toEqual(['', '']);
  // Both waits must be long at first, or the 2000 below would not show that fast mode had
  // shortened them.
  expect(Math.min(...waits())).toBeGreaterThan(60_000);
  expect(order('adminFastTimers', { enabled: true })).toBe('');
  expect(waits()).toEqual([2000, 2000]);
  pass(2000);
  // After those two seconds a new mission is accepted and the research has reached level 1.
  expect([order('economy.mission', { id: 0 }), see(ada).economy!.levels.tech]).toEqual(['', 1]);
});

/*
 * Plays the games of skill through the same orders that a page sends, in a small test realm, and
 * checks what the state then shows. A test starts a run, reads its seed from the state, computes a
 * trace from that seed and submits it. The clock moves only by `pass`, so the order of `pass` and
 * finish decides whether a result comes too early, in time or too late. `finish` adds the case of
 * a lost answer, and `stand` writes a siege straight into the record for the two games that need
 * one.
 */
import { expect, test } from 'vitest';
import type { Encounter, StateSnapshot } from '../snapshot.ts';
import * as assault from '../world/games/assault/rules.ts';
import * as hunt from '../world/games/hunt/rules.ts';
import { DAY, MINUTE } from './clock.ts';
import { setting } from './env.ts';
import { person, type Play, testRealm } from './fixture.ts';
import { muster } from './map/armies.ts';
import { besiege, SIEGE } from './map/sieges.ts';
import { edit, list, takeChanges } from './record.ts';
import { charge, drive, fight, hold, raid } from '../../tools/play/runs.ts';

const SECOND = 1000;

/**
 * The frontier stands apart from the list of encounters. Of the other kinds this gives the first
 * that is not marked `mine`, so a test that needs one particular encounter after its end searches
 * by id.
 */
const find = (s: StateSnapshot, kind: Encounter['kind']): Encounter =>
  kind === 'frontier' ? s.world!.frontier! : s.world!.encounters.find((other) => other.kind === kind && !other.mine)!;
/**
 * An accepted order gives an empty text, so comparing with '' asserts success.
 */
const refused = (answer: object): string => (answer as { refused?: string }).refused ?? '';

/** Sends it twice, as a page does whose first answer was lost: the second time nothing may change. */
function finish(play: Play, request: Parameters<Play['send']>[0], actor = play.maud): StateSnapshot {
  // The first `takeChanges` empties the list of changes; what the second one returns can only come
  // from the repeated order.
  expect(refused(play.send(request, actor))).toBe('');
  takeChanges(play.realm);
  const s = play.see(actor);
  expect(refused(play.send(request, actor))).toBe('');
  expect(takeChanges(play.realm)).toEqual([]);
  return s;
}

test('a convoy is paid once, for the drive that the server has seen', () => {
  const play = testRealm();
  const { id, sector } = find(play.see(), 'convoy');
  // Without `op` this would be a plain visit; start and finish are built from it.
  const order = { action: 'world.encounter', id, sector };
  const start = { ...order, op: 'start' };
  play.send(start);
  const run = find(play.see(), 'convoy').escort!;
  // The run has its full ten minutes, so the convoy doesn't leave earlier: its end would have cut
  // them.
  expect(run).toMatchObject({ status: 'active', remaining: 10 * MINUTE });
  // Another page goes on with the same run.
  play.pass(5 * SECOND);
  // Starting an active run again draws no new seed or token, so everything but the remaining time
  // is equal.
  play.send(start);
  expect(find(play.see(), 'convoy').escort).toEqual({ ...run, remaining: run.remaining - 5 * SECOND });

  const { token, seed } = run;
  const end = { ...order, op: 'finish', token, trace: drive(seed) };
  const before = play.see();
  // The checks run in the order token, trace, time. Only five seconds have passed, yet a bad trace
  // gets its own message, and only the correct one is told that it came too early. No refusal may
  // end the run, since `end` must still win below.
  const wrong: [object, string][] = [
    [end, 'Résultat arrivé trop tôt. Renvoie-le dans quelques secondes.'],
    [{ ...end, token: 'x' }, 'Cette tentative est terminée ou remplacée.'],
    [{ ...end, trace: drive(seed).slice(1) }, 'Trajet incomplet.'],
    [{ ...end, trace: 'abc' }, 'Trajet invalide.'],
    [{ ...end, trace: [999] }, 'Commande de conduite invalide.'],
  ];
  for (const [request, text] of wrong) expect(refused(play.send(request as typeof end))).toBe(text);
  const stranger = person(2, 'Noé');
  play.send({ action: 'join', world: 1 }, stranger);
  // Attempts are looked up by player, so Maud's token is worth nothing in the hands of somebody
  // without a run here.
  expect(refused(play.send(end, stranger))).toBe('Cette tentative est terminée ou remplacée.');
  expect(play.see().player).toEqual(before.player);

  // Together with the five seconds above, the run is now thirty seconds old.
  play.pass(25 * SECOND);
  const after = finish(play, end);
  const convoy = after.world!.encounters.find((other) => other.id === id)!;
  expect(convoy.escort).toMatchObject({ status: 'won', crates: 12, life: 3, gold: 7 });
  expect(convoy.escort!.token).toBeUndefined();
  // A lower bound leaves room for whatever else the 25 seconds since `before` brought in.
  expect(after.player!.gold - before.player!.gold).toBeGreaterThanOrEqual(7);
  expect(refused(play.send(start))).toBe('Participation déjà enregistrée.');
});

test('a lost hunt can be tried again with another course', () => {
  const play = testRealm();
  const { id, sector } = find(play.see(), 'boss');
  const order = { action: 'world.encounter', id, sector };
  const start = { ...order, op: 'start', formation: 'line' };
  // Every plain object inherits `constructor`, so a mere lookup in a table of formations could
  // find it.
  expect(refused(play.send({ ...start, formation: 'constructor' }))).toBe('Formation inconnue.');
  expect(refused(play.send({ ...start, captain: 'nobody' }))).toBe('Ce capitaine n’est plus disponible.');
  play.send(start);
  const first = find(play.see(), 'boss').hunt!;
  play.pass(30 * SECOND);
  // Plays the course here with the same input at each step until the rules call it over; the trace
  // therefore has exactly as many entries as the fight has steps.
  const still = hunt.start(first.seed, true, 'line');
  const trace: number[] = [];
  while (!hunt.over(still)) {
    trace.push(120);
    hunt.step(still, 120);
  }
  finish(play, { ...order, op: 'finish', token: first.token, trace });
  expect(find(play.see(), 'boss').hunt).toMatchObject({ status: 'lost', gold: 0, life: 0 });
  // A lost attempt is no longer active and its player is no winner, so a start draws a new course
  // instead of giving out the old one.
  play.send(start);
  const second = find(play.see(), 'boss').hunt!;
  expect(second.seed).not.toBe(first.seed);
  play.pass(30 * SECOND);
  const won = fight(hunt.start(second.seed, true, 'line'));
  const merit = play.see().player!.merit;
  const s = finish(play, { ...order, op: 'finish', token: second.token, trace: won });
  expect(s.world!.encounters.find((other) => other.id === id)!.hunt).toMatchObject({ status: 'won', kills: 11 });
  expect(s.player!.merit).toBe(merit + 1);
});

test('the first defender leaves an echo that the second can join', () => {
  const play = testRealm();
  const noe = person(2, 'Noé');
  play.send({ action: 'join', world: 1 }, noe);
  // Plays one whole defence. `echo` is read before the start and says whether a track is on offer;
  // `run.echo` is the track that this run received.
  const defend = (actor = play.maud) => {
    const { id, sector, echo } = play.see(actor).world!.frontier!;
    const order = { action: 'world.encounter', id, sector };
    play.send({ ...order, op: 'start', formation: 'guard', echo: true }, actor);
    const run = play.see(actor).world!.frontier!.hunt!;
    play.pass(30 * SECOND);
    const track = run.echo as hunt.Echo | undefined;
    // The fight must be computed with the same track that the server replays, or the trace would
    // belong to another fight.
    const trace = fight(hunt.start(run.seed, true, 'guard', null, true, track ?? null));
    const after = finish(play, { ...order, op: 'finish', token: run.token, trace }, actor);
    return { echo, track, gold: after.world!.frontier!.hunt!.gold };
  };
  const first = defend();
  expect([first.echo, first.track]).toEqual([false, undefined]);
  const second = defend(noe);
  expect(second.echo).toBe(true);
  expect(second.track!.map(({ length }) => length)).toEqual([17, 17, 17]);
  // The shared premium reaches both.
  expect(play.see().world!.frontier!.hunt!.gold).toBe(first.gold + 3);
});

/** Maud's army of ten before a land, or on its wall. */
function stand(play: Play, phase: 'out' | 'guard'): { id: number; enemy: number } {
  const world = play.realm.worlds[1]!;
  const [side, enemy] = list(world, 'alliances').map(({ id }) => id) as [number, number];
  const me = play.see().player!.id;
  edit(world, 'commanders', me).alliance = side;
  // With 'out' the enemy holds land 300 and Maud's army comes to take it; with 'guard' her own
  // side holds it.
  edit(world, 'lands', 300).owner = phase === 'out' ? enemy : side;
  // Only a neighbour can besiege it.
  edit(world, 'lands', 299).owner = side;
  const lent = { count: 10, power: 100, team: null } as never;
  const time = play.env.now;
  const plan = ['balance', 'balance', 'balance'] as const;
  const way = { depart: time, due: time + MINUTE, travel: MINUTE, plan: [...plan], lent };
  const { id } = muster(world, { player: me, phase, sector: 300, ...way } as never);
  if (phase === 'guard') {
    // A garrison can only be tested against a siege, so an army of the first enemy commander is
    // mustered and its siege opened at once.
    const other = list(world, 'commanders').find(({ alliance }) => alliance === enemy)!;
    const attacker = muster(world, { player: other.id, phase: 'out', sector: 300, ...way } as never);
    besiege({ ...setting(play.realm, play.env, time), world }, attacker.id, enemy);
  }
  return { id, enemy };
}

test('an assault keeps one course a siege and the best of its runs', () => {
  const play = testRealm();
  const { id } = stand(play, 'out');
  // Read anew at each call, because a state is a parsed copy that later orders don't change.
  const record = () => play.see().world!.armies.find((army) => army.id === id)!.assault!;
  const finishWith = { action: 'world.assaultFinish', id };
  const idle = Array<number>(assault.TICKS).fill(500);
  // Nothing has been started yet, so there is no `begun` and the trace isn't even looked at.
  expect(refused(play.send({ ...finishWith, trace: idle }))).toBe('Cette tentative est terminée ou remplacée.');
  play.send({ action: 'world.assaultStart', id });
  const { seed } = record();
  const perfect = charge(seed);
  expect(refused(play.send({ ...finishWith, trace: perfect }))).toMatch('trop tôt');
  play.pass(20 * SECOND);
  const best = finish(play, { ...finishWith, trace: perfect });
  expect(best.world!.armies.find((army) => army.id === id)!.assault).toMatchObject({
    score: 120,
    bonus: 30,
    points: 30,
  });
  // With the full bonus of 30 a start changes nothing, not even `begun`. That is why the idle run
  // below can be sent without another `pass`.
  play.send({ action: 'world.assaultStart', id });
  expect(record().seed).toBe(seed);
  finish(play, { ...finishWith, trace: idle });
  expect(record().score).toBe(120);
  // The army was lent no team, so no captain's skill can be activated.
  expect(refused(play.send({ ...finishWith, trace: { path: perfect, activate: 3 } }))).toMatch('capitaine');
  play.pass(3 * MINUTE);
  // Any refusal will do here: after three minutes the army or its siege may be what is missing.
  expect(refused(play.send({ ...finishWith, trace: perfect }))).not.toBe('');
});

test('a rampart run belongs to its siege and counts until its result', () => {
  const play = testRealm();
  const { id, enemy } = stand(play, 'guard');
  const threat = () => play.see().world!.armies.find((army) => army.id === id)!.ramparts![0]!;
  const { until } = threat();
  // The moment of the result is part of what names a siege in the orders, so one millisecond more,
  // as below, names none.
  expect(until).toBe(play.env.now + SIEGE);
  const siege = { id, enemy, until };
  const start = { action: 'world.rampartStart', ...siege };
  expect(refused(play.send({ ...start, until: until + 1 }))).toBe('Cette défense est terminée.');
  play.send(start);
  const { seed, token } = threat();
  play.pass(16 * SECOND);
  // Stops seven crystals; at three points each that gives the bonus of 21.
  const trace = hold(seed, 7);
  finish(play, { action: 'world.rampartFinish', ...siege, token, trace });
  expect(threat()).toMatchObject({ score: 7, bonus: 21, points: 21 });
  expect(threat().token).toBeUndefined();
  // A worse run changes nothing but is over.
  play.send(start);
  play.pass(16 * SECOND);
  // The second start gave out a new token; the first is spent.
  const again = threat();
  finish(play, { action: 'world.rampartFinish', ...siege, token: again!.token, trace: Array(300).fill(0) });
  expect(threat()).toMatchObject({ score: 7, bonus: 21 });
});

test('a day’s raid counts each commander’s best fight, until midnight', () => {
  const play = testRealm();
  const { day } = play.see().world!.titan!;
  const begin = () => {
    expect(refused(play.send({ action: 'world.titanStart', day }))).toBe('');
    return play.see().world!.titan!.run!;
  };
  const { seed, token } = begin();
  const trace = raid(seed);
  const end = { action: 'world.titanFinish', day, token, trace };
  expect(refused(play.send(end))).toMatch('trop tôt');
  play.pass(18 * SECOND);
  // Read after the waiting and just before the result, so that the gain of 5 can be compared
  // exactly.
  const { gold } = play.see().player!;
  const after = finish(play, end);
  expect(after.world!.titan).toMatchObject({ best: 60, hp: 40 });
  expect(after.world!.titan!.run).toBeUndefined();
  expect(after.player!.gold).toBe(gold + 5);
  const late = begin();
  play.pass(DAY);
  // The order still names yesterday, and the day is checked before the token.
  expect(refused(play.send({ ...end, token: late.token }))).toMatch('Ce raid est terminé');
});

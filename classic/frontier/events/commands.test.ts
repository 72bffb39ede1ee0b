/*
 * Runs whole events from the first command to the prize against a real world of three commanders,
 * with nothing mocked. Tests give orders through `send`, let time pass with `run`, and read the
 * outcome from the records (`who`), from one player's view (`seat`) or from the public one
 * (`wall`). All of them share `w`, which is built anew before each test and replaced by `reload`
 * in the middle of many, so that a running event has to survive being saved. Some tests write into
 * the records directly to reach a state quickly.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { setPresence } from '../alliance/command-post/presence.ts';
import { act } from '../engine/act.ts';
import { frontierCommand } from '../engine/commands.ts';
import { migrate } from '../engine/migrate.ts';
import type { Commander, World } from '../ground/records.ts';
import { services } from '../engine/services.ts';
import { view, wall } from '../engine/snapshots.ts';
import { createWorld, join } from '../engine/world-creation.ts';
import { tick } from '../engine/world-step.ts';
import { position } from './freight/rules.ts';

// Every event is played here as a phone plays it: by commands, while the world runs.

let w: World;

// Ann, bob and cat start equal, with 300 troops and the same four strong heroes, so the tests can
// rely on who may do what and on how a fight ends. Their order here is also the order of
// `w.players`.
beforeEach(() => {
  w = createWorld(7, 1.7e12, { individualCity: true });
  for (const id of ['ann', 'bob', 'cat']) {
    const p = join(w, id, id)!;
    p.buildings.hq = 5;
    p.troops = 300;
    for (const hero of ['nova', 'bram', 'rex', 'mei']) Object.assign(p, rise(p, hero));
  }
});

/**
 * Copies what the commander has so far, so that the four calls in a row add up instead of each
 * replacing the hero before it.
 */
const rise = (p: Commander, hero: string) => ({
  heroes: { ...p.heroes, [hero]: 15 },
  stars: { ...p.stars, [hero]: 3 },
});

/**
 * Looks the commander up anew on each call. `reload` puts other objects into `w`, and a commander
 * kept in a variable from before it would no longer change.
 */
const who = (id: string): Commander => w.players.find((p) => p.id === id)!;
const seat = (id: string) => view(w, id).me!;
const stocks = ({ food, metal, cores, tickets }: Commander) => ({ food, metal, cores, tickets });

/**
 * False has two meanings here: `frontierCommand` made no command of the input, or `act` refused
 * the one it made. A misspelt type or field can therefore look like a rule at work where a test
 * expects a refusal.
 */
function send(id: string, type: string, fields: object = {}): boolean {
  const { command } = frontierCommand({ type, ...fields });
  return command !== undefined && act(w, id, command);
}

/**
 * Four ticks make a second, so halves and quarters are exact: `run(20.5)` is 82 ticks.
 */
function run(seconds: number): void {
  for (let i = 0; i < seconds * 4; i++) tick(w, 0.25);
}

/** Stores the campaign and loads it, as after a restart of the host. */
function reload(): void {
  // The way through JSON drops whatever is not plain data, such as functions and undefined fields,
  // and two places that shared one object get a copy each. State that leans on either shows up
  // after this.
  w = migrate(JSON.parse(JSON.stringify(w)), w.savedAt);
}

describe('the hero league', () => {
  // Both rounds expect the same stock, 5 cores and 1 ticket above the start: the second win of
  // stage 1 adds a match to the archive but no pay. Stage 2 is refused at first because stage 1
  // has not been won.
  test('pays the first win of the next stage, once', () => {
    expect(send('ann', 'leagueStage', { army: 0, stage: 2 })).toBe(false);
    const { cores, tickets } = who('ann');
    for (const n of [1, 2]) {
      expect(send('ann', 'leagueStage', { army: 0, stage: 1 })).toBe(true);
      expect(send('ann', 'leagueStage', { army: 1, stage: 1 })).toBe(false);
      run(3);
      // Three seconds in, the match is still running, so it is the live fight that has to come
      // through the save.
      reload();
      run(38);
      expect(who('ann')).toMatchObject({ cores: cores + 5, tickets: tickets + 1, league: { cleared: 1 } });
      expect(seat('ann').arena.archive).toHaveLength(n);
    }
    expect(seat('bob').arena.archive).toEqual([]);
  });

  // Presence is a list of who is here, and bob is missing from it. He counts as away somewhere
  // between 59 and 61 seconds later, and stops doing so as soon as he is listed again, without a
  // tick.
  test('tells who has been away for longer than a challenge waits', () => {
    const away = () => seat('ann').arena.ranks.flatMap((rank) => (rank.away ? [rank.id] : []));
    setPresence(w, ['ann', 'cat']);
    run(59);
    expect(away()).toEqual([]);
    run(2);
    expect(away()).toEqual(['bob']);
    setPresence(w, ['ann', 'bob', 'cat']);
    expect(away()).toEqual([]);
  });

  // A waiting challenge binds bob: he can neither start a stage nor be challenged by cat, and ann
  // cannot accept in his place. Once the match runs, only its two commanders may give orders in
  // it, so cat's yield is refused.
  test('lets two commanders meet, and ends with a yield', () => {
    expect(send('ann', 'leagueInvite', { id: 'bob', army: 0 })).toBe(true);
    expect(send('bob', 'leagueStage', { army: 0, stage: 1 })).toBe(false);
    expect(send('cat', 'leagueInvite', { id: 'bob', army: 0 })).toBe(false);
    const { id } = seat('bob').arena.invite!;
    expect(send('ann', 'leagueAccept', { id, army: 0 })).toBe(false);
    expect(send('bob', 'leagueAccept', { id, army: 2 })).toBe(true);
    run(1);
    const match = seat('bob').arena.live!;
    // League stages count from 1; a match between two commanders carries 0.
    expect(match).toMatchObject({ ids: ['ann', 'bob'], stage: 0 });
    expect(send('cat', 'leaguePlay', { id: match.id, kind: 'yield', slot: 0 })).toBe(false);
    expect(send('bob', 'leaguePlay', { id: match.id, kind: 'yield', slot: 0 })).toBe(true);
    // The yield settles win and loss within the command itself, with no tick in between.
    expect([who('ann').league.wins, who('bob').league.losses]).toEqual([1, 1]);
    expect(who('bob').notice!.en).toBe('League · Defeat · ann');
    reload();
  });

  // The end of the challenge also sets bob free: the stage refused to him in the test before is
  // open to him again.
  test('forgets a challenge after a minute', () => {
    send('ann', 'leagueInvite', { id: 'bob', army: 0 });
    run(59);
    expect(seat('ann').arena.invite).not.toBeNull();
    run(2);
    expect(seat('ann').arena.invite).toBeNull();
    expect(send('bob', 'leagueStage', { army: 0, stage: 1 })).toBe(true);
  });

  // Tiers count from 0 and ranks from 1, so winning tier 0 gives rank 1, and tier 1 is closed
  // until then. The first trial sets nova alone against a nova. Each rank shows in the hero's
  // strength too: the first adds 3 percent of health.
  test('raises a hero from rank to rank in his trials', () => {
    const trial = (tier: number, army = 0) => send('ann', 'laurelFight', { id: 'nova', army, tier });
    const { hp } = seat('ann').arena.teams[0]![0]!;
    expect(trial(1)).toBe(false);
    expect(trial(0)).toBe(true);
    const [allies, rivals] = seat('ann').arena.live!.teams;
    expect([allies.length, rivals.length, rivals[0]!.id]).toEqual([1, 1, 'nova']);
    run(41);
    expect(who('ann').laurels).toEqual({ nova: { rank: 1, classic: false } });
    expect(seat('ann').arena.teams[0]![0]).toMatchObject({ medal: 1, dressed: false, hp: Math.round(hp * 1.03) });
    // The other look is refused at rank 1 and granted below at rank 2.
    expect(send('ann', 'laurelLook', { id: 'nova', classic: true })).toBe(false);

    // Silver wants a companion.
    who('ann').formations[0] = ['nova'];
    who('ann').squad = ['nova'];
    expect(trial(1)).toBe(false);
    for (const hero of ['nova', 'rex']) {
      who('ann').gear[hero] = 15;
      who('ann').armor[hero] = 15;
    }
    // Army 1 still has a companion to offer, while army 0 was cut down to nova alone. Two fighters
    // go in, not the whole army.
    expect(trial(1, 1)).toBe(true);
    expect(seat('ann').arena.live!.teams[0].map((u) => u.id)).toEqual(['nova', 'rex']);
    reload();
    run(41);
    expect(who('ann').laurels!.nova!.rank).toBe(2);
    expect(send('ann', 'laurelLook', { id: 'nova', classic: true })).toBe(true);
    expect(trial(2, 1)).toBe(false);
    reload();
  });
});

// No time passes in this test, as `run` is not called: every notice comes from the command itself.
// The lists give the notices of ann, bob and cat in that order, with an empty string for whoever
// heard nothing.
test('friends hear of what they can join, of answers, and of who comes and goes', () => {
  const told = () => w.players.map(({ notice }) => notice?.en ?? '');
  // Old notices are wiped first, so that none can pass for a new one. The type stands beside the
  // result only to name the command when the check fails.
  const heard = (id: string, type: string, fields = {}) => {
    for (const p of w.players) p.notice = null;
    expect([type, send(id, type, fields)]).toEqual([type, true]);
    return told();
  };
  heard('ann', 'create', { name: 'Red' });
  const { alliance } = who('ann');
  expect(heard('bob', 'join', { id: alliance })).toEqual(['bob joined the alliance.', '', '']);
  const lobby = { op: 'join', season: w.season, id: w.isles.serial, army: 0, side: 0, captain: 0 };
  const invited = 'ann opens the Storm Isles · 30 s to join';
  expect(heard('ann', 'isles', lobby)).toEqual(['', invited, invited]);
  // To take another captain she leaves and comes again: no news for anybody.
  const { notice } = who('bob');
  // Ann is alone in the lobby, so leaving closes it and joining opens another with the next
  // serial. That is why `id` is read again in each round instead of being taken from `lobby`.
  for (const op of ['leave', 'join'])
    expect(send('ann', 'isles', { ...lobby, op, captain: 1, id: w.isles.serial })).toBe(true);
  // Compares the object itself, not its words: even the same notice sent a second time would fail.
  expect(who('bob').notice).toBe(notice);
  expect(heard('bob', 'isles', { ...lobby, id: w.isles.serial })).toEqual(['', '', '']);

  for (const answer of ['leagueDecline', 'leagueAccept']) {
    heard('ann', 'leagueInvite', { id: 'cat', army: 0 });
    const { id } = seat('cat').arena.invite!;
    const words = answer === 'leagueAccept' ? 'cat accepted your challenge' : 'cat declined your challenge';
    expect(heard('cat', answer, { id, army: 0 })).toEqual([words, '', '']);
  }
  expect(heard('bob', 'leave')).toEqual(['bob left the alliance.', '', '']);
  // Somebody who came and went without end would push out all others.
  expect(who('ann').reports.filter(({ en }) => en.startsWith('bob'))).toEqual([]);
  // Coming back is not announced again, unlike bob's first arrival.
  expect(heard('bob', 'join', { id: alliance })).toEqual(['', '', '']);
  expect(heard('ann', 'leave')).toEqual(['', 'ann left the alliance. bob takes command.', '']);
  heard('ann', 'join', { id: alliance });
  const breach = { army: 0, count: 20, tier: 1 };
  expect(heard('ann', 'breachStart', breach)).toEqual(['', 'ann opens a breach · assault in 12 s', '']);
});

describe('the lineage towers', () => {
  // Reads the climb afresh at each call. `next` answers the current round unless a test names
  // another one on purpose.
  const climb = () => {
    const run = who('ann').spire.run!;
    return { run, next: (boon: string, round = run.round) => send('ann', 'spireNext', { id: run.key, round, boon }) };
  };

  test('a floor is three fights with boons between them', () => {
    expect(send('ann', 'spireStart', { army: 0, house: 0, floor: 2 })).toBe(false);
    expect(send('ann', 'spireStart', { army: 0, house: 0, floor: 1 })).toBe(true);
    // While a fight is going on the climb cannot be ended.
    expect(send('ann', 'spireEnd', { id: climb().run.key })).toBe(false);
    run(41);
    reload();
    who('ann').spire.run!.team[1]!.current = 0;
    // House 0, floor 1, one fight won: the circle stands at its first boon.
    expect(climb().next('camp')).toBe(false);
    // Round 1 is the current one, so a choice that names round 2 is refused even if the boon
    // itself might be on offer.
    expect(climb().next('return', 2)).toBe(false);
    // The charge gives opening energy to those who still stand; the second fighter, set to 0
    // health above, gets none.
    expect(climb().next('charge')).toBe(true);
    expect(climb().run.team).toMatchObject([{ openEnergy: 60 }, { current: 0 }]);
    expect(climb().run.team[1]).not.toHaveProperty('openEnergy');
    run(41);
    expect(climb().run).toMatchObject({ round: 2, picks: ['charge'] });
    expect(climb().next('return')).toBe(true);
    const fallen = climb().run.team[1]!;
    // This boon brings the fallen back with three quarters of full health, rounded up.
    expect(fallen.current).toBe(Math.ceil(0.75 * fallen.hp));
    reload();
    run(41);
    // A first win pays 12 sparks, nova is of the house, and today's bonus adds 4.
    expect(who('ann')).toMatchObject({ spire: { run: null, wins: 1, bonuses: 1 }, heirlooms: { dust: 17 } });
    expect(seat('ann').spireDaily).toBe(2);
    // Floor 2, refused at the start, is open after the win on floor 1.
    expect(send('ann', 'spireStart', { army: 0, house: 0, floor: 2 })).toBe(true);
  });

  // Giving up the first fight ends the whole climb, not just the fight: no win is counted and no
  // sparks are paid.
  test('a lost fight ends the climb unpaid', () => {
    send('ann', 'spireStart', { army: 0, house: 3, floor: 1 });
    const { id } = climb().run.live!;
    expect(send('ann', 'spirePlay', { id, kind: 'yield', slot: 0 })).toBe(true);
    run(1);
    expect(who('ann')).toMatchObject({ spire: { run: null, wins: 0 }, heirlooms: { dust: 0 } });
    reload();
  });
});

describe('road freight', () => {
  // Offers are replaced as trucks leave and draws are made, so their ids are read at the moment of
  // use.
  const offer = (index: number) => seat('ann').freight.offers[index]!;

  // Two things hold ann back in turn: while her truck is on the road she cannot send another, and
  // after the delivery she has to wait, even with a different army. The amounts promised in the
  // offer are the ones in the final notice.
  test('delivers what was offered, and rests', () => {
    const { id, seconds, loot } = offer(0);
    expect(loot).toEqual({ food: 290, metal: 118 });
    expect(send('ann', 'freightSend', { id, army: 0 })).toBe(true);
    expect(seat('ann').freight.offers).toHaveLength(2);
    expect(send('ann', 'freightSend', { id: offer(0).id, army: 1 })).toBe(false);
    const truck = w.marches[0]!;
    // The place on the road is worked out from the time given, so half the journey can be asked
    // for without running the world.
    expect(position(wall(w), truck, w.time + seconds / 2)).toMatchObject({ p: 0.5 });
    // Stops one second short and saves there: the delivery must neither come early nor get lost.
    run(seconds - 1);
    reload();
    expect(who('ann').shipping.delivered).toBe(0);
    run(2);
    expect(who('ann').notice!.en).toBe('Delivery · +290 food · +118 metal');
    expect(w.marches[0]).toMatchObject({ id: 'ann', kind: 'return', regular: 5 });
    expect(send('ann', 'freightSend', { id: offer(0).id, army: 1 })).toBe(false);
    run(90);
    expect(send('ann', 'freightSend', { id: offer(0).id, army: 1 })).toBe(true);
  });

  test('an interceptor that wins the duel takes its share; the truck drives on', () => {
    // The weakest army drives, the strongest hunts.
    expect(send('ann', 'freightSend', { id: offer(2).id, army: 2 })).toBe(true);
    const truck = seat('bob').freight.trucks[0]!;
    // A copy, so that the expected numbers stand apart from whatever the raid does to the truck's
    // load.
    const loot = { ...truck.loot };
    // One interceptor at a time: bob's hunt makes the truck busy for cat, and his recall sets it
    // free. Ann has no such choice, for a driving army cannot be called back.
    expect(send('bob', 'freightRaid', { id: truck.id, army: 0 })).toBe(true);
    expect(seat('cat').freight.trucks[0]!.reason).toBe('busy');
    expect(send('ann', 'recall', { army: 2 })).toBe(false);
    run(10);
    expect(send('bob', 'recall', { army: 0 })).toBe(true);
    expect(seat('cat').freight.trucks[0]!.reason).toBe('');

    expect(send('cat', 'freightRaid', { id: truck.id, army: 0 })).toBe(true);
    run(20.5);
    const { fight } = seat('ann').freight;
    // The attacker comes first. Handing the fight over to the computer works once; a second press
    // changes nothing and is refused.
    expect(fight!.ids).toEqual(['cat', 'ann']);
    expect(send('cat', 'freightPlay', { id: fight!.id, kind: 'auto', slot: 0 })).toBe(true);
    expect(send('cat', 'freightPlay', { id: fight!.id, kind: 'auto', slot: 0 })).toBe(false);
    reload();
    run(41);
    expect(who('cat').shipping.raids).toBe(1);
    expect(seat('bob').freight.trucks[0]).toMatchObject({ robbed: true, raider: null, reason: 'hit' });
    for (const [good, amount] of Object.entries(loot)) {
      const left = w.freight!.trucks[0]!.loot[good as keyof typeof loot];
      // The robber's share is rounded up for each good: of 118 he would take 36 and leave 82.
      expect(left).toBe(amount - Math.ceil(0.3 * amount));
    }
    reload();
    run(120);
    expect(who('ann').shipping.delivered).toBe(1);
    expect(seat('ann').freight.replays).toHaveLength(1);
  });

  // Two draws are granted, the third is not. Ten minutes later both are back. With headquarters at
  // level 1 there are no offers at all, hence the empty string, and no draw either.
  test('offers change with every draw and every ten minutes', () => {
    const ids = () =>
      seat('ann')
        .freight.offers.map((o) => o.id)
        .join();
    const first = ids();
    expect([send('ann', 'freightRoll'), send('ann', 'freightRoll'), send('ann', 'freightRoll')]).toEqual([
      true,
      true,
      false,
    ]);
    expect(ids()).not.toBe(first);
    run(600);
    expect(seat('ann').freight).toMatchObject({ rerolls: 2, refreshAt: 1200 });
    who('ann').buildings.hq = 1;
    expect([ids(), send('ann', 'freightRoll')]).toEqual(['', false]);
  });
});

describe('the breach defence', () => {
  // Cat stays outside the alliance, which the next tests use for refusals.
  const ally = () => {
    send('ann', 'create', { name: 'Aces' });
    send('bob', 'join', { id: w.alliances[0]!.id });
  };
  const start = (tier = 1, army = 0) => send('ann', 'breachStart', { army, count: 200, tier });

  // Waves open at 12, 30, 48, 66 and 84 seconds, so after 100 the fifth is on; the sixth would
  // come at 102. Both runs together make 204 seconds, a breach's whole life, and the win has to
  // fall before that ends.
  test('ten waves won from the first open the next difficulty', () => {
    expect(start(2)).toBe(false);
    const before = stocks(who('ann'));
    expect(start()).toBe(true);
    expect(start(1, 1)).toBe(false);
    expect(w.marches[0]).toMatchObject({ kind: 'breach', regular: 200 });
    run(100);
    expect(wall(w).breaches).toMatchObject([{ host: 'ann', wave: 5, count: 1 }]);
    // The player's view leaves out which enemies are still to come.
    expect(seat('ann').breach.live).not.toHaveProperty('schedule');
    reload();
    run(104);
    const { best, history } = who('ann').defenseRecord!;
    expect(best).toEqual([10, 0, 0]);
    expect(history[0]).toMatchObject({ won: true, completed: 10, first: true });
    // Farms and foundries worked on meanwhile.
    expect(who('ann').food).toBeGreaterThanOrEqual(before.food + 160);
    expect(who('ann')).toMatchObject({ cores: before.cores + 34, tickets: before.tickets + 4, troops: 300 });
    // Difficulty 2 is open by now, yet the win alone is not enough: it is accepted only after a
    // further 90 seconds, as long as `START_REST`.
    expect(start(2)).toBe(false);
    run(90);
    expect(start(2)).toBe(true);
  });

  // Bob may be in one breach with one army only. He can pick his lane while still marching, which
  // switches off automatic aiming, but powers are refused until he has arrived. Leaving early
  // costs him no rest and writes no result.
  test('allies join on the next lane, and leave without pay', () => {
    ally();
    start();
    const { id } = w.breaches[0]!;
    expect(send('cat', 'breachJoin', { id, army: 0, count: 50 })).toBe(false);
    expect(send('bob', 'breachJoin', { id, army: 0, count: 50 })).toBe(true);
    expect(send('bob', 'breachJoin', { id, army: 1, count: 50 })).toBe(false);
    expect(w.breaches[0]!.units.map((u) => u.lane)).toEqual([1, 0]);
    expect(send('bob', 'breachLane', { id, lane: 2 })).toBe(true);
    expect(w.breaches[0]!.units[1]).toMatchObject({ lane: 2, auto: false, arrived: false });
    expect(send('bob', 'breachPower', { id, kind: 'wall' })).toBe(false);
    run(60);
    expect(w.breaches[0]!.units[1]).toMatchObject({ arrived: true });
    expect(send('bob', 'recall', { army: 0 })).toBe(true);
    expect(who('bob').defenseRecord).toMatchObject({ ready: 0, history: [] });
    expect(w.breaches[0]!.units).toHaveLength(1);
    reload();
  });

  test('the host that leaves ends it for everybody', () => {
    ally();
    start();
    send('bob', 'breachJoin', { id: w.breaches[0]!.id, army: 0, count: 50 });
    run(80);
    // Taken before the recall, since the list of breaches is empty afterwards.
    const { cleared, units } = w.breaches[0]!;
    expect(send('ann', 'recall', { army: 0 })).toBe(true);
    expect(w.breaches).toEqual([]);
    expect(who('ann').defenseRecord!.history).toEqual([]);
    const [result] = who('bob').defenseRecord!.history;
    // Bob is credited with the waves cleared less those he skipped. Ann, who broke it off, gets no
    // entry at all.
    expect(result).toMatchObject({ won: false, completed: cleared - units[1]!.skipped });
    expect(w.marches.map((m) => m.kind)).toEqual(['return', 'return']);
    expect(start()).toBe(false);
    reload();
  });

  // This world is built without the individual city and has computer alliances for ann to belong
  // to. Half of the rival's 40 troops come along.
  test('one computer ally may be asked for', () => {
    w = createWorld(7, 1.7e12);
    const p = join(w, 'ann', 'ann')!;
    Object.assign(p, { troops: 100, alliance: w.botAlliances[0]!.id });
    const rival = w.bots.find((q) => q.alliance === p.alliance)!;
    rival.troops = 40;
    services.orders(w, p, { type: 'breachStart', army: 0, count: 50, tier: 1 });
    const { id } = w.breaches[0]!;
    expect(send('ann', 'breachBot', { id })).toBe(true);
    expect(w.breaches[0]!.units[1]).toMatchObject({ id: rival.id, bot: true });
    expect(w.marches[1]!.regular).toBe(20);
    expect(send('ann', 'breachBot', { id })).toBe(false);
  });
});

describe('the Storm Isles', () => {
  // Each command names the season and the serial of the match it is meant for. The default serial
  // is read when the call is made, so only a test that passes its own can be out of date.
  const isles = (id: string, op: string, fields: object = {}, serial = w.isles.serial) =>
    send(id, 'isles', { op, season: w.season, id: serial, ...fields });
  const enter = (id: string, side: number, fields: object = {}) => isles(id, 'join', { army: 0, side, ...fields });

  test('a match from the lobby to its prizes', () => {
    const before = stocks(who('ann'));
    expect(enter('ann', 0, { captain: null })).toBe(true);
    // Bob pressed before he saw the new match.
    expect(isles('bob', 'join', { army: 0, side: 1 }, 0)).toBe(false);
    expect(enter('bob', 1, { captain: 1 })).toBe(true);
    expect(isles('ann', 'go', { k: 0, tile: 3 })).toBe(false);
    // The lobby lasts 30 seconds, so one second of play has passed. The two seats nobody took have
    // been filled.
    run(31);
    expect(wall(w).storm).toMatchObject({ phase: 'play', t: 1, rookie: -1 });
    expect(wall(w).storm!.seats).toHaveLength(4);
    // The public view hides where units are heading; ann learns her own goals from her seat.
    expect(wall(w).storm!.units[0]).not.toHaveProperty('goal');
    expect(seat('ann').storm.me!.goals).toEqual([1, 2]);
    expect(isles('ann', 'go', { k: 0, tile: 6 })).toBe(false);
    for (const tile of [3, 1, 3]) {
      expect(isles('ann', 'go', { k: 0, tile })).toBe(true);
      run(10);
    }
    expect(isles('bob', 'auto', { enabled: true })).toBe(true);
    reload();
    expect(enter('cat', 0)).toBe(false);
    run(150);

    const report = seat('ann').storm.history[0]!;
    const { winner } = report;
    const won = { cores: 18, tickets: 2, score: 70 };
    const lost = { cores: 10, tickets: 1, score: 35 };
    // Who wins is left open, with -1 for a draw. The test fixes only that the pay fits the result,
    // seen from side 0, where ann sits.
    const prize = winner === -1 ? { cores: 14, tickets: 1, score: 50 } : winner === 0 ? won : lost;
    // Ann sent five orders, but the one in the lobby and the one to tile 6 were refused, so three
    // count.
    expect(report.mine).toEqual({ index: 0, orders: 3, eligible: true, prize });
    expect(report.rows[0]).not.toHaveProperty('prize');
    expect(who('ann')).toMatchObject({ cores: before.cores + prize.cores, tickets: before.tickets + prize.tickets });
    // The pilot's orders earn nothing.
    expect(seat('bob').storm.history[0]!.mine).toMatchObject({ eligible: false, prize: null });
    expect(w.isles.table).toMatchObject([{ id: 'solo:ann', games: 1 }]);
    reload();
    expect(enter('cat', 0)).toBe(true);
    expect(w.isles.live!.phase).toBe('lobby');
  });

  // Ann's seat decides the side for her whole alliance. Bob is not ready, so the lobby waits for
  // him; when he leaves, everybody still in it is ready and play begins at once, with two seats on
  // each side.
  test('allies share a side, and a lobby starts when all are ready', () => {
    send('ann', 'create', { name: 'Aces' });
    send('bob', 'join', { id: w.alliances[0]!.id });
    enter('ann', 1, { pace: 'calm' });
    expect(seat('bob').storm.forced).toBe(1);
    expect(enter('bob', 0)).toBe(false);
    expect(enter('bob', 1)).toBe(true);
    expect(isles('ann', 'ready', { enabled: true })).toBe(true);
    reload();
    expect(isles('bob', 'leave')).toBe(true);
    expect(w.isles.live).toMatchObject({ phase: 'play', rookie: 0 });
    expect(w.isles.live!.seats.map((x) => x.side)).toEqual([1, 0, 0, 1]);
    reload();
  });

  // The serial grows when a lobby opens, not when it closes: it stays at 1 after ann has left and
  // becomes 2 with her next entry.
  test('the last one to leave closes the lobby', () => {
    enter('ann', 0);
    isles('ann', 'leave');
    expect(w.isles).toMatchObject({ live: null, serial: 1 });
    expect(enter('ann', 1)).toBe(true);
    expect(w.isles.serial).toBe(2);
  });

  // Ten seconds of absence are still forgiven, eleven are not. Once she is back, ann has her seat
  // again within a second.
  test('the pilot takes over from a commander who is gone for ten seconds', () => {
    enter('ann', 0);
    isles('ann', 'ready', { enabled: true });
    setPresence(w, []);
    const piloted = () => w.isles.live!.seats[0]!.pilot;
    run(10);
    expect(piloted()).toBe(false);
    run(1);
    expect(piloted()).toBe(true);
    setPresence(w, ['ann']);
    run(1);
    expect(piloted()).toBe(false);
  });
});

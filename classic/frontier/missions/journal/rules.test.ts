/*
 * Checks the journal rules from outside: events go in through `missionEvent`, claims through
 * `order`, and time passes by setting the world's fields by hand. Play time (`time`) drives
 * festival rounds and contracts, the calendar `clock` drives days and weeks, and `season` drives
 * the renown track. A changed field has no effect on the journal until some call syncs it, such as
 * an event, a claim, a view or a tick.
 */
import { describe, expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { OperationsJournal } from './records.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { useWorldJournal, worldProgress } from './city-mode.ts';
import { contractOffers, journalRules } from './goals.ts';
import { wall, missionEvent, order, view, rolloverMissions, tick, check } from './rules.ts';
import { badgeAt, chapterPrize, seasonLoot, STANDARD_RULES } from './tables.ts';

const DAY = 86_400;
const ROUND = 720;

/** A first seat on a Thursday, in the first festival round. */
function campaign(): [World, Commander, OperationsJournal] {
  // The returned journal is the commander's own object, not a copy. Syncing replaces its `day`,
  // `week`, `event` and `track`, so tests read those through the journal again after time has
  // moved.
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  return [w, p, p.journal!];
}

/**
 * False means that nothing was paid or changed. Wearing an insignia and taking or dropping a
 * contract answer true without any payment.
 */
const claim = (w: World, p: Commander, id: string): boolean => order(w, p, { type: 'missionReward', id });

describe('counting', () => {
  test('one capture reaches everything it counts for', () => {
    const [w, p, journal] = campaign();
    w.time = 3 * ROUND;
    missionEvent(w, p, 'signals');
    // One capture short of its goal, and ending far beyond the current play time of 2160, so that
    // syncing does not expire it first.
    const base = { kind: 'capture', goal: 3, progress: 2, end: 1e6 } as const;
    const reward = { food: 60, metal: 70, cores: 5, tickets: 0 };
    journal.contract = { ...base, id: 'take:0:capture', seconds: 600, reward };
    const { food } = p;
    // Read after the first event, so that the difference holds only the renown of the capture and
    // what follows from it.
    const points = journal.track.points;
    // A fort is an elite sector, so `elite` is recorded as well. The capture also fills the
    // contract, which pays its reward and records `contracts` in turn.
    missionEvent(w, p, 'capture', 1, { tile: 3, kind: 'fort' });
    expect(journal.day.counts).toMatchObject({ capture: 1, elite: 1, contracts: 1 });
    expect(journal.event.counts.points).toBe(65);
    expect(journal.life).toMatchObject({ capture: 1, medals: 65 });
    expect(journal.track.points - points).toBe(15 + 35);
    expect(journal.contract).toBeNull();
    expect(journal.lastContract).toMatchObject({ kind: 'capture', success: true, reward });
    expect(p.food - food).toBe(60);
    expect(p.notice!.fr).toBe('Récompenses · +60 vivres · +70 métal · +5 cristaux · +0 billets');
  });

  test('orders count by their type', () => {
    const [w, p, journal] = campaign();
    const order = (details: object) => missionEvent(w, p, 'order', 1, details);
    order({ type: 'recruitTen' });
    order({ type: 'promote', count: 250 });
    order({ type: 'star' });
    // None of these may count. `constructor` exists on every plain object by inheritance, which is
    // why order types are looked up with `Object.hasOwn`.
    for (const type of ['duelBuy', 'constructor', undefined]) order({ type });
    expect(journal.day.counts).toEqual({ recruits: 10, promoted: 250, upgrades: 1 });
  });

  test('many small deliveries earn what one large one does', () => {
    const [w, p, journal] = campaign();
    w.time = ROUND;
    // Each unit is worth 50 hundredths of a festival point and 4 hundredths of renown. Rounding
    // every delivery down to whole points would leave both at 0; the stored hundredths add up to
    // 50 points and 4 renown.
    for (let i = 0; i < 100; i++) missionEvent(w, p, 'gathered', 1);
    expect(journal.event.counts.points).toBe(50);
    expect(journal.track).toMatchObject({ points: 4, activity: { gathered: 400 } });
  });

  test('nothing counts for rivals, or without a positive number', () => {
    const [w, p, journal] = campaign();
    const before = structuredClone(journal);
    for (const n of [0, -1, Infinity, NaN]) missionEvent(w, p, 'trained', n);
    missionEvent(w, null, 'trained', 1);
    // The spread copy shares the same journal object, so a count wrongly made for the rival would
    // show in the comparison below.
    missionEvent(w, { ...p, bot: true }, 'trained', 1);
    missionEvent(w, p, 'battleDamage', 50);
    expect(journal).toEqual(before);
  });
});

describe('periods', () => {
  test('whatever ended while nobody looked is paid in one delivery', () => {
    const [w, p, journal] = campaign();
    missionEvent(w, p, 'works', 14);
    const stocks = [p.food, p.metal, p.cores, p.tickets];
    // A hair before the boundary already belongs to round 1, so a tiny rounding error in the
    // summed play time cannot delay the change. `wall` caps the time left at one full round for
    // the same reason.
    w.time = ROUND - 5e-9;
    w.clock = 8 * DAY;
    tick(w);
    // One daily task, one weekly task, and all four festival chests of 14 × 45 points.
    expect([p.food, p.metal, p.cores, p.tickets].map((n, i) => n - stocks[i]!)).toEqual([532, 608, 42, 3]);
    expect(p.notice!.en).toMatch(/^Auto delivery/);
    expect(journal.last).toEqual({ id: 0, points: 630 });
    expect([journal.day.id, journal.week.id, journal.event.id]).toEqual([8, 1, 1]);
    expect(wall(w)).toMatchObject({ id: 1, en: 'Supply rush', left: ROUND });
  });

  test('the closing season pays its tiers in silence', () => {
    const [w, p, journal] = campaign();
    // Tiers 11 to 34 are still unpaid. Of these, 20 and 30 bring insignia 1 and 2, which makes the
    // two new ones in the summary.
    Object.assign(journal.track, { points: 3450, paid: 10 });
    journal.badges = [0];
    w.season = 2;
    rolloverMissions(w);
    expect(journal.lastSeason).toMatchObject({ season: 1, points: 3450, tier: 34, badges: 2 });
    expect(journal.track).toEqual({ season: 2, points: 0, paid: 0, activity: {} });
    // The closing payout goes into `lastSeason` instead of a message. Time and clock have not
    // moved, so no other delivery sends one either.
    expect([journal.badges, p.notice]).toEqual([[0, 1, 2], null]);
  });
});

describe('claims', () => {
  test('"all" opens finished chapters one after another, a single id only its own', () => {
    const [w, p, journal] = campaign();
    p.buildings.hq = 3;
    p.buildings.depot = 1;
    p.heroes.nova = 6;
    Object.assign(journal.life, { capture: 1, gathered: 25, trained: 8 });
    p.research.tactics = 1;
    // Cloned before the first claim, so that the single id and "all" start from the same state.
    const other = structuredClone(w);
    expect(claim(w, p, 'chapter:0')).toBe(true);
    expect([journal.chapter, p.notice!.fr]).toEqual([
      1,
      'Récompenses · +65 vivres · +85 métal · +6 cristaux · +1 billet',
    ]);
    expect(claim(w, p, 'chapter:0')).toBe(false);
    const twin = other.players[0]!;
    // Three chapters can be finished, yet only the current one counts as ready. "all" builds the
    // rows again after each payment and so reaches chapters 1 and 2 as well.
    expect(view(other, twin)!.ready).toBe(1);
    expect(claim(other, twin, 'all')).toBe(true);
    expect(twin.journal!.chapter).toBe(3);
    expect(claim(other, twin, 'all')).toBe(false);
  });

  test('insignia are worn when they are earned', () => {
    const [w, p, journal] = campaign();
    Object.assign(journal.track, { points: 2000 });
    // The track belongs to season 1, so the id of another season pays nothing and leaves the tiers
    // unpaid for the next line.
    expect(claim(w, p, 'season:2')).toBe(false);
    expect(claim(w, p, 'season:1')).toBe(true);
    // Both insignia are earned in one claim, but only the first one ever is put on by itself. Its
    // number is 0, so code must test for null or undefined, not for a falsy value.
    expect([journal.badges, p.badge]).toEqual([[0, 1], 0]);
    expect(claim(w, p, 'badge:1')).toBe(true);
    expect(p.badge).toBe(1);
    // Names are compared as text with the earned numbers, so `01` does not pass for 1.
    for (const id of ['badge:2', 'badge:01', 'badge:']) expect(claim(w, p, id)).toBe(false);
    expect(claim(w, p, 'badge:none')).toBe(true);
    expect(p.badge).toBeNull();
  });

  test('a contract is accepted once and abandoned by its own number', () => {
    const [w, p, journal] = campaign();
    const [first, second] = view(w, p)!.offers;
    expect(claim(w, p, first!.id)).toBe(true);
    expect(claim(w, p, second!.id)).toBe(false);
    // Accepting raised the serial from 0 to 1, and a drop must name the current serial. A late or
    // repeated drop thus cannot end a newer contract.
    expect(claim(w, p, 'drop:0')).toBe(false);
    expect(claim(w, p, 'drop:1')).toBe(true);
    const next = view(w, p)!.offers[0]!;
    // Dropping starts a waiting time in play seconds, which is over at 30.
    expect(claim(w, p, next.id)).toBe(false);
    w.time = 30;
    expect(claim(w, p, next.id)).toBe(true);
    w.time = 630;
    // Viewing syncs the journal first, and that closes the contract whose end has been reached as
    // failed.
    expect(view(w, p)).toMatchObject({ contract: null, lastContract: { success: false } });
    expect(journal.serial).toBe(2);
  });

  test('contracts ask more of larger cities', () => {
    const [w, p, journal] = campaign();
    p.buildings.hq = 24;
    const asked = new Map<string, number>();
    // The offers depend on the serial, so the loop steps the journal's own field to see twelve
    // sets. The map keeps the last goal asked for each kind.
    for (journal.serial = 0; journal.serial < 12; journal.serial++) {
      for (const { kind, goal } of contractOffers(w, p, journal)) asked.set(kind, goal);
    }
    expect(Object.fromEntries(asked)).toEqual({
      gathered: 143,
      works: 3,
      studied: 3,
      capture: 5,
      titan: 100,
      elite: 3,
      siegeWin: 3,
      trained: 18,
      upgrades: 5,
      recruits: 3,
    });
  });
});

test('prizes follow their formulas', () => {
  expect([0, 4, 9, 10, 29].map(chapterPrize).map(Object.values)).toEqual([
    [65, 85, 6, 1],
    [257, 325, 14, 4],
    [1037, 1300, 24, 4],
    [1265, 1585, 26, 1],
    [10157, 12700, 64, 4],
  ]);
  const track = Array.from({ length: 40 }, (_, i) => seasonLoot(i + 1));
  const sum = (key: keyof (typeof track)[0]) => track.reduce((total, loot) => total + loot[key], 0);
  expect([sum('food'), sum('metal'), sum('cores'), sum('tickets')]).toEqual([6100, 6500, 520, 24]);
  // Four insignia a season make sixteen in four seasons: the last tier of season 4 gives 15, and
  // season 5 begins again at 0.
  expect([badgeAt(5, 10), badgeAt(4, 40)]).toEqual([0, 15]);
});

describe('a city played from the main front', () => {
  test('has its own chapters', () => {
    const rules = journalRules({ shared: true });
    const changed = rules.CHAPTERS.flatMap(({ goals }, i) =>
      JSON.stringify(goals) === JSON.stringify(STANDARD_RULES.CHAPTERS[i]!.goals)
        ? []
        : [`${i} ${goals.map((goal) => goal.join(' ')).join(', ')}`],
    );
    expect(changed).toEqual([
      '1 exploredWorld 1, harvestedWorld 1, research 1',
      '3 exploredWorld 3, gear 2, sites 9',
      '5 heroes 5, best 4, exploredWorld 5',
      '6 expedition 1, harvestedWorld 3, hq 5',
      '8 roadWin 5, levels 16, hq 6',
      '11 exploredWorld 8, medals 250, harvestedWorld 6',
      '12 hq 8, best 10, expedition 5',
      '13 roadWin 10, trained 80, contracts 6',
      '16 hq 10, sites 19, exploredWorld 14',
      '17 harvestedWorld 12, contracts 12, medals 900',
      '18 hq 12, expedition 15, trained 150',
      '20 hq 14, sites 22, exploredWorld 50',
      '21 roadWin 40, gear 50, medals 2200',
      '22 hq 16, research 50, harvestedWorld 25',
      '24 hq 18, exploredWorld 25, expedition 35',
      '28 hq 23, exploredWorld 120, roadWin 100',
    ]);
    expect(Object.keys(rules.RENOWN)).toHaveLength(14);
  });

  test('keeps its progress, and counts what the main front reports', () => {
    const [w, p, journal] = campaign();
    expect(() => worldProgress(w, p, 'wonWorld', 1)).toThrow('Invalid world mission');
    journal.honors[0] = 2;
    journal.life.expedition = 4;
    claim(w, p, contractOffers(w, p, journal)[1]!.id);
    useWorldJournal(w, p);
    // Switching a second time must change nothing: the 4 expeditions carried over to `roadWin`
    // stay 4 and are not added again.
    useWorldJournal(w, p);
    expect(journal.honors).toEqual([2, 0, 0, 0, 0, 0, 0, 0, 0, 0]);
    expect([journal.contract, journal.life.roadWin]).toEqual([null, 4]);

    // With the last argument true, the report raises the lifetime count alone; the day and the
    // renown track stay as they were.
    worldProgress(w, p, 'exploredWorld', 50, true);
    expect([journal.life.exploredWorld, journal.day.counts, journal.track.points]).toEqual([50, {}, 0]);
    worldProgress(w, p, 'joinedWorld', 5);
    // This goal stays at 1, whatever number is reported and however often.
    worldProgress(w, p, 'joinedWorld', 5);
    expect(journal.life.joinedWorld).toBe(1);
    w.clock = DAY;
    p.events[2] = { id: 'guard', goal: 2, progress: 0, claimed: false, cores: 11, tickets: 2 };
    worldProgress(w, p, 'harvestedWorld', 3);
    // The daily count takes all 3 units, while the event's progress stops at its goal of 2.
    expect([journal.day.counts.harvestedWorld, p.events[2].progress]).toEqual([3, 2]);
    expect(() => worldProgress(w, p, 'capture', 1)).toThrow('Invalid world mission');
    expect(() => check(structuredClone(w))).not.toThrow();
  });
});

test.each<[string, (journal: OperationsJournal, p: Commander) => void]>([
  ['a chapter beyond the last', (journal) => (journal.chapter = 31)],
  ['a missing honor', (journal) => journal.honors.pop()],
  ['renown without activity', (journal) => (journal.track.points = 1)],
  ['activity above its cap', (journal) => (journal.track.activity = { works: 90_001 })],
  ['an insignia twice', (journal) => (journal.badges = [3, 3])],
  ['an insignia that was not earned', (_journal, p) => (p.badge = 3)],
  ['a negative count', (journal) => (journal.week.counts.works = -1)],
  ['no journal', (_journal, p) => delete p.journal],
])('a save with %s is refused', (_name, spoil) => {
  const [w, p, journal] = campaign();
  missionEvent(w, p, 'works', 3);
  // Proves the journal valid before it is spoiled, so that the refusal below can come only from
  // the one change.
  expect(() => check(w)).not.toThrow();
  spoil(journal, p);
  expect(() => check(w)).toThrow('Invalid Varrow journal');
});

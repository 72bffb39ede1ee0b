/*
 * Checks the siege reports from the recorded numbers to the markup and the figures on the stage.
 * The sieges of the `leader` fixture feed most tests, which change copies of them to reach ties,
 * old reports, hostile names and empty garrisons. Power choice and starting points are also tried
 * on small hand-made teams.
 */
import { expect, test } from 'vitest';
import { snapshotOf } from '../../fixture.ts';
import type { WorldBattleReport } from '../../snapshot.ts';
import { line, worn } from './moment.ts';
import { battles, board, damageReport, report } from './panel.ts';
import { cast, initial } from './rules.ts';

const reports = (): WorldBattleReport[] => snapshotOf('leader').world!.battles!;
/**
 * Line breaks become spaces too, since `.*` in the patterns below does not cross a line.
 */
const words = (markup: string): string => markup.replace(/<[^>]*>/g, ' ').replace(/\s+/g, ' ');

test('a report reads from the side of whoever looks', () => {
  const [won] = reports();
  const [attacker, guard] = [won!.attack[0]!.player, won!.guards[0]!.player];
  expect(words(report(won!, attacker, 0))).toMatch(/Victoire.*En attaque.*Secteur conquis/);
  expect(words(report(won!, guard, 0))).toMatch(/Défaite.*En défense.*Secteur perdu.*15 min de repos/);
  // Equal scores leave a margin of 0, which is the only way to the sentence about the tie.
  const held = { ...won!, won: false, atk: 9, def: 9 };
  expect(words(report(held, guard, 1))).toMatch(/Victoire.*Défense maintenue.*À égalité, la défense tient/);
  expect(report(won!, attacker, 0)).toMatch(/data-at="\d+" open/);
  expect(report(won!, attacker, 1)).not.toMatch(/data-at="\d+" open/);
});

test('the start that is told is the one that the siege was fought from', () => {
  for (const one of reports()) {
    const start = initial(one);
    // With a first round recorded at 0 for the attack, `&&` yields 0 and the bonuses of both sides
    // stay out of the sum.
    const bonus = (side: 'attack' | 'defense') =>
      one.rounds[0]!.atk && one.rounds[0]![side].reduce((n, u) => n + u.bonus, 0);
    expect([one.rounds[0]!.atk, one.rounds[0]!.def]).toEqual([
      start.attack + bonus('attack'),
      start.defense + bonus('defense'),
    ]);
  }
  // A power of 10 becomes 11.5 with the walls and is rounded up to 12; ground and two levels of
  // fortification bring the other 8.
  const guards = [{ player: 1, name: '', count: 9, power: 10, heroes: [] }];
  expect(initial({ attack: [], guards, fort: 2 })).toEqual({ attack: 0, defense: 20 });
});

test('reports without rounds are told without a film, hostile names stay words', () => {
  const [one] = reports();
  const old = { ...one!, rounds: [], endurance: undefined } as WorldBattleReport;
  const markup = report(old, 0, 0);
  expect(markup).not.toContain('data-film');
  expect(markup).not.toContain('film-detail');
  expect(words(markup)).toContain('avant les ordres par manche');
  // The clone is deep, so the nested names can be overwritten without touching `one`.
  const hostile = structuredClone(one!);
  // The name stands both in the side and in the round's unit, and different parts of the markup
  // print one or the other.
  hostile.attack[0]!.name = hostile.rounds[0]!.attack[0]!.name = '<img src=x onerror=1>';
  expect(report(hostile, 0, 0) + damageReport(hostile) + board(hostile, 0)).not.toContain('<img src=x');
  expect(battles({ ...snapshotOf('leader'), world: undefined })).toContain('Aucun siège enregistré');
});

test('one hero uses a power, and equals take turns', () => {
  const team = ['assault', 'guard', 'scout'].map((skill) => ({ skill }));
  // Slots 0 and 1 tie at 5 %, so the place where the search starts decides: slot 0 in round 0,
  // slot 1 in round 1.
  expect(cast(team, 'rush', 0)).toMatchObject({ slot: 0, percent: 5 });
  expect(cast(team, 'rush', 1)).toMatchObject({ slot: 1, percent: 5 });
  // With a single hero the start wraps around: 2 % 1 is slot 0.
  expect(cast([{ skill: 'guard' }], 'guard', 2)).toMatchObject({ slot: 0, percent: 8 });
  expect(cast([], 'guard', 0)).toBeNull();
});

test('lines stand, fall back and burn as the report tells', () => {
  const [won] = reports();
  const at = (round: number, change: Partial<WorldBattleReport> = {}) => ({
    report: { ...won!, ...change },
    round,
    phase: 1,
    settled: round > 0,
  });
  // `line` puts the figure in front last, hence `at(-1)`.
  const front = (round: number, won: boolean) => line(at(round, { won }), 1).at(-1)!.x;
  expect(front(0, true)).toBe(640 - 204);
  // Only the loser falls back, by 32 at the end. The defence faces left, so its retreat makes x
  // larger.
  expect(front(3, true) - front(3, false)).toBe(32);
  const few = structuredClone(won!.rounds);
  few[0]!.defense = [];
  few[0]!.attack = [{ ...few[0]!.attack[0]!, count: 2 }];
  // The start borrows the first round's lines, and two soldiers make two figures.
  expect(line(at(0, { rounds: few }), 0)).toHaveLength(2);
  expect(line(at(1, { rounds: few }), 1)).toMatchObject([{ fort: true, x: 508, y: 304 }]);
  const losses = [0, 1, 2, 3].map((round) => worn(at(round)));
  expect(losses).toEqual(losses.toSorted((a, b) => a - b));
  expect([losses[0], losses[3]]).toEqual([0, 1]);
});

/*
 * Checks which advice wins for a given snapshot. Every case in the table starts from a quiet
 * snapshot in which no rule holds, lays a small change over it and compares the resulting title
 * and target. Several changes make two rules hold at once or sit on either side of a limit, so
 * both the order of the rules and their thresholds are pinned down.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../snapshot.ts';
import { recommend } from './rules.ts';

/** A snapshot in which everything urgent is done; each case brings one thing back. */
const quiet = {
  now: 0,
  player: { id: 1 },
  war: { day: 3, role: 'Invasion', count: 2, status: 'Calme.', self: { infection: 10 }, actions: [] },
  social: { alliance: { id: 7 }, territories: [{ owner: 7, available: false }] },
  world: { available: 50, armies: [], depots: [], battles: [], field: { explored: [4] }, city: { wounded: 0 } },
};
const army = (more: object) => ({ id: 5, player: 1, sector: 40, ...more });
/**
 * The merge is one level deep: a changed `territories` replaces the whole quiet list but keeps the
 * alliance. An absent target is left out, since an array of two with undefined in it would not
 * equal the expected array of one.
 */
const advice = (change: { war?: object; social?: object; world?: object }): [string, string?] => {
  const part = (key: 'war' | 'social' | 'world') => ({ ...quiet[key], ...change[key] });
  const s = { ...quiet, war: part('war'), social: part('social'), world: part('world') };
  const { title, target } = recommend(s as unknown as StateSnapshot);
  return target ? [title, target] : [title];
};

test('the most urgent thing comes first', () => {
  // The sector is the deadline in seconds, so the title tells which rampart won. Of the first
  // four, 14_900 leaves too little time and bonus 30 is already full, so 60 wins over 90 as the
  // earlier deadline.
  const threats = (until: number, bonus = 0) => army({ sector: until / 1000, ramparts: [{ until, bonus }] });
  const cases: [object, string, string?][] = [
    [
      { world: { armies: [threats(90_000), threats(14_900), threats(20_000, 30), threats(60_000)] } },
      'Défendre le rempart · 60',
      'rampart',
    ],
    [{ war: { day: 6 }, world: { armies: [threats(15_000)] } }, 'Défendre le rempart · 15', 'rampart'],
    [{ world: { armies: [army({ assault: { until: 20_000, bonus: 29 } })] } }, 'Piloter l’assaut · 40', 'army-5'],
    [{ world: { armies: [army({ assault: { until: 20_000, bonus: 30 } })] } }, 'Examiner les frontières'],
    [
      {
        world: {
          depots: [
            { sector: 8, until: 9, can: true },
            { sector: 9, until: 5, can: true },
          ],
        },
      },
      'Récupérer les provisions · 9',
      'depot-9',
    ],
    [{ war: { day: 6 } }, 'Préparer l’invasion'],
    [{ war: { day: 7 } }, 'Voir le résultat de la guerre'],
    [
      { world: { available: 5 }, social: { territories: [{ owner: 7 }, { available: true }] } },
      'Conquérir une terre',
      'tarrowen',
    ],
    [
      { world: { available: 4 }, social: { territories: [{ owner: 7 }, { available: true }] } },
      'Examiner les frontières',
    ],
    [{ war: { self: { infection: 40 } }, world: { field: { explored: [] } } }, 'Repérer les foyers sur la carte'],
    [{ war: { count: 0 } }, 'Participer au confinement'],
    [{ war: { count: 0, elsewhere: 'Aubevarrow' } }, 'Examiner les frontières'],
    [{ social: { alliance: null } }, 'Trouver une alliance'],
    [{ world: { city: { wounded: 3 } } }, 'Soigner les blessés'],
    [{ war: { actions: [{ label: 'Traiter', data: { kind: 'event' } }] } }, 'Traiter'],
  ];
  for (const [change, ...expected] of cases) expect(advice(change)).toEqual(expected);
});

// Without world and social, the rules for exploring and for finding an alliance both hold;
// exploring stands earlier in the list.
test('a snapshot without a map still gets advice', () => {
  const { title } = recommend({ now: 0, war: { ...quiet.war } } as unknown as StateSnapshot);
  expect(title).toBe('Explorer un secteur');
});

/*
 * Checks the rules by which sites, countries and wandering creatures get their place and picture,
 * without drawing anything. Sites are built from the facts of the first map under names of the
 * test's choosing. The crossing test feeds one `choices` object a row of snapshots, so its steps
 * depend on their order.
 */
import { expect, test } from 'vitest';
import { STORIES } from '../../realm/map/encounter-tables.ts';
import { MAPS } from '../../realm/map/lands.ts';
import type { Encounter, Territory } from '../../snapshot.ts';
import { freshChoices } from '../choices.ts';
import { encounterSprite } from './encounter-sprite.ts';
import { noteCrossings, patrol } from './encounters.ts';
import { position } from './places.ts';
import { terrainName } from './terrain.ts';

const FACTS = MAPS[0]!;
/**
 * Ids start at 1, the facts at 0.
 */
const land = (id: number, name: string): Territory => ({ ...FACTS[id - 1]!, name }) as Territory;

test('a site looks like its kind, large ones stand in the middle', () => {
  // Same name, different ids: the name alone does not settle the picture.
  expect([10, 11].map((id) => position(land(id, 'Mine · A')).art)).toEqual([
    ['world', 5],
    ['outskirts', 1],
  ]);
  expect(position(land(263, 'Capitale mondiale · A'))).toMatchObject({
    royal: true,
    art: ['capitals', 4],
    x: 250,
    y: 262,
  });
  const { x, y } = FACTS[29]!;
  expect(position(land(30, 'Forteresse · A'))).toMatchObject({ major: true, x, y });
  // Every kind that the server builds has a picture of its own.
  const kinds = new Set(FACTS.map((facts) => facts.name.split(' · ')[0]));
  // As text, the pair of sheet and cell can be compared at once. Only ruins may end up with this
  // cell.
  const ruins = FACTS.filter((facts) => `${position(facts as Territory).art}` === 'world,7');
  expect(new Set(ruins.map((facts) => facts.name.split(' · ')[0]))).toEqual(new Set(['Ruines']));
  expect(kinds.size).toBeGreaterThan(8);
});

test('countries lie where the picture shows them', () => {
  const at = (x: number, y: number) => terrainName({ x, y });
  expect([at(250, 262), at(250, 290), at(235, 60), at(450, 250), at(200, 460), at(20, 250), at(150, 250)]).toEqual([
    'Varrow',
    'Bassin volcanique',
    'Montagne enneigée',
    'Désert',
    'Lagunes',
    'Forêt',
    'Plaine',
  ]);
});

test('a creature walks to its border, and comes in from there whenever the snapshot tells of it', () => {
  // `moveAt` is in milliseconds, while `patrol` takes seconds: 1000 is the very moment of
  // crossing.
  const wolf = { id: 'w-4', kind: 'creature', sector: 7, nextSector: 8, moveAt: 1_000_000, mine: false } as Encounter;
  const z = 10;
  expect(patrol(wolf, 999, z)).toMatchObject({ direction: 1 });
  expect(patrol(wolf, 1000, z).x).toBeCloseTo(99);
  // One's own encounter does not wander.
  expect(patrol({ ...wolf, mine: true }, 999, z)).toEqual({ x: 0, y: 0, direction: 1 });

  const choices = freshChoices(1, 1, { sector: 1, x: 0, y: 0 });
  const crossing = () => choices.crossings!.get('w-4')!;
  noteCrossings(choices, [wolf]);
  // At first sight nobody knows of a crossing.
  expect(crossing().arrival).toBeNull();
  const moved = { ...wolf, sector: 8, nextSector: 7, moveAt: 2_000_000 };
  noteCrossings(choices, [moved]);
  // The arrival is the `moveAt` of the snapshot before, not the new one.
  expect(crossing()).toMatchObject({ arrival: 1_000_000, direction: 1 });
  // The same snapshot again must not restart the arrival.
  noteCrossings(choices, [moved]);
  expect(crossing().arrival).toBe(1_000_000);
  // Whoever is missing from the snapshot is forgotten.
  noteCrossings(choices, []);
  expect(choices.crossings!.size).toBe(0);
});

test('each giant and each creature has a picture of its own', () => {
  // All share one id, so the differences can only come from the name.
  const giants = STORIES.boss.map(([name]) => encounterSprite({ id: 'w-0', kind: 'boss', name }));
  expect(new Set(giants.map(([sheet, cell]) => `${sheet} ${cell}`)).size).toBe(STORIES.boss.length);
  expect(new Set(giants.map(([, , tint]) => tint)).size).toBe(STORIES.boss.length);
  expect(encounterSprite({ id: 'w1-d3-6', kind: 'creature', name: '' }).slice(0, 2)).toEqual(['mobs', 2]);
});

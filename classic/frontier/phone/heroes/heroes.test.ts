/*
 * Renders the hero screens to markup strings and reads them back with regular expressions, without
 * a DOM. The tests take a fresh fixture phone, edit its model `m` or its chosen state directly,
 * and then render again, because the screens read the phone anew at each call. The patterns depend
 * on the order of a button's attributes: action, id, then class.
 */
import { expect, test } from 'vitest';
import { CHAPTERS } from '../../missions/journal/tables.ts';
import { testPhone } from '../shell/fixture.ts';
import { reveal } from './draws.ts';
import { heroDetail, roster } from './heroes.ts';

const ids = (markup: string) => [...markup.matchAll(/data-act="selectHero" data-id="(\w+)"/g)].map(([, id]) => id);

test('the collection begins with heroes who only wait to be claimed', () => {
  const { phone } = testPhone();
  const { paragons, heroes } = phone.m;
  // With each task at 0 of 5, raising neve to 5 makes her the one claimable hero. That gives three
  // sort groups: neve 0, copper 1 because he has a level, and the rest 2.
  for (const task of Object.values(paragons)) Object.assign(task, { progress: 0, goal: 5 });
  paragons.neve.progress = 5;
  heroes.copper = 3;
  phone.chosen.heroes.filter = 'earned';
  const listed = ids(roster(phone));
  expect(listed.slice(0, 3)).toEqual(['neve', 'copper', 'sylva']);
  expect(listed).toHaveLength(12);
  phone.chosen.heroes.filter = 'owned';
  expect(ids(roster(phone))).toContain('copper');
  expect(ids(roster(phone))).not.toContain('neve');
});

test.each<[string, [string, number][], string | undefined]>([
  [
    'the new SSR',
    [
      ['odin', 5],
      ['nyx', 0],
      ['rex', 0],
    ],
    'nyx',
  ],
  [
    'an SSR known already',
    [
      ['rex', 0],
      ['odin', 5],
    ],
    'odin',
  ],
])('ten draws show %s first', (_, draws, first) => {
  const { phone } = testPhone();
  const batch = draws.map(([id, shards]) => ({ id, shards }));
  // In the second case rex leads the batch and is also the recruit's own `id`, so odin can come
  // first only if the draws are sorted.
  phone.m.lastRecruit = { id: 'rex', shards: 0, serial: 9, batch };
  const shown = ids(reveal(phone));
  expect(shown[0]).toBe(first);
  expect(shown.toSorted()).toEqual(draws.map(([id]) => id).toSorted());
});

test('a profile says why a hero cannot grow or change squads', () => {
  const { phone } = testPhone();
  const { m } = phone;
  phone.hero = 'nova';
  const control = (action: string) =>
    new RegExp(`<button[^>]*data-act="${action}"[^>]*>[^<]*`).exec(heroDetail(phone))![0];
  m.heroes.nova = 10;
  m.buildings.lab = 5;
  // A cost of zero rules out missing resources as the reason for the disabled button. Laboratory 5
  // caps levels at 2 × 5 = 10, which nova has reached.
  m.heroCosts.nova = { food: 0, metal: 0, cores: 0, seconds: 0, hq: 1 };
  // The last member cannot be removed, so a squad of one disables its own button.
  m.squad = ['nova'];
  expect(control('hero')).toMatch(/disabled.*Upgrade the laboratory/);
  expect(control('squad')).toMatch(/disabled.*Remove from squad/);
  m.squad = ['bram', 'rex', 'mei'];
  expect(control('squad')).toMatch(/disabled.*Free a slot/);
  m.squad = ['bram'];
  expect(control('squad')).toContain('Add to squad');
  expect(control('squad')).not.toContain('disabled');
});

test('the hero whom the chapter’s step can be taken with stands out, until there is nothing to pay with', () => {
  const { phone } = testPhone();
  const { m } = phone;
  const next = () => [...roster(phone).matchAll(/data-id="(\w+)" class="[^"]* next"/g)].map(([, id]) => id);
  const chapter = CHAPTERS.findIndex(({ goals }) => goals.some(([kind]) => kind === 'gear'));
  // The chapter's other goals are recorded as met, so that the gear goal is the step still open.
  const met = CHAPTERS[chapter]!.goals.filter(([kind]) => kind !== 'gear');
  Object.assign(m.operationsBook!, { chapter, life: Object.fromEntries(met) });
  Object.assign(m, { food: 900, metal: 900, cores: 90, squad: ['bram', 'nova'] });
  expect(next()).toEqual(['bram']);
  // Without metal the gear can no longer be paid for, and no card is marked.
  m.metal = 0;
  expect(next()).toEqual([]);
});

import { expect, test } from 'vitest';
import type { RallyView } from '../../battles/rally/rules.ts';
import { CHAPTERS } from '../../missions/journal/tables.ts';
import { openDialog } from '../kit/navigation.ts';
import { testPhone } from '../shell/fixture.ts';
import { favoriteBar, foldButton } from './panel.ts';
import { matcher, nextStep, readPreferences } from './rules.ts';
import { menu, search } from './screens.ts';
import { embeddedSections, SECTIONS } from './tables.ts';

test.each([
  ['héros', 'Recruter un hero', true],
  ['Heros', 'HÉRO', true],
  ['mars', 'la mar', false],
  ['coeur', 'Cœur de la ville', true],
  ['guerre ville', 'Ville en paix', false],
  [' … ', 'anything', true],
])('searching %j in %j finds it: %s', (search, text, found) => {
  expect(matcher(search)(text)).toBe(found);
});

test('stored preferences are read with care; a newcomer starts with the simple city', () => {
  const known = (id: string) => ['msBook', 'army', 'reports', 'science'].includes(id);
  const pins = ['msBook', 'msBook', 'gone', 'army', 'reports', 'science'];
  expect(readPreferences(JSON.stringify({ pins }), known)).toEqual({
    pins: ['msBook', 'army', 'reports'],
    folded: false,
    simple: false,
  });
  const fresh = { pins: [], folded: false, simple: true };
  for (const stored of [null, 'null', '{pins']) expect(readPreferences(stored, known)).toEqual(fresh);
});

test('the city inside the main front leaves map, alliance and war to it', () => {
  const ids = (sections: typeof SECTIONS) => sections.flatMap(({ places }) => places.map(({ id }) => id));
  const kept = ids(embeddedSections());
  expect(ids(SECTIONS)).toEqual(expect.arrayContaining(kept));
  for (const id of ['buildings', 'science', 'heroes', 'msBook']) expect(kept).toContain(id);
  for (const id of ['front', 'msTitan', 'twWorld', 'duHome']) expect(kept).not.toContain(id);
});

test('the next step serves the chapter, or waits for what blocks it', () => {
  const { phone } = testPhone();
  const { m, v } = phone;
  const step = () => nextStep(phone).id;
  const book = m.operationsBook!;
  Object.assign(book, { chapter: 0, life: { hq: 1, sites: 5, heroes: 3 } });
  Object.assign(m, { food: 1e6, metal: 1e6, cores: 1e6 });
  expect(step()).toBe('hq');
  m.buildCosts.hq!.requires = [{ id: 'mill', level: 9, have: 8 }];
  m.buildCosts.mill!.hq = 1;
  expect(step()).toBe('mill');
  m.jobs = [{ id: 'mill', start: 0, end: 9 }] as typeof m.jobs;
  expect(step()).toBe('heroes');
  book.life = { hq: 2, sites: 7, heroes: 4 };
  expect(step()).toBe('msBook');
  book.chapter = 1;
  book.life = {};
  expect(step()).toBe('capture');
  m.targets = [];
  m.gatherTargets = [];
  expect(step()).toBe('science');
  m.study = { id: 'medicine', start: 0, end: 9 };
  m.daily.ready = true;
  expect(step()).toBe('dailies');
  book.chapter = CHAPTERS.length;
  expect(step()).toBe('msBook');
  v.rallies = [{ tile: m.home } as RallyView];
  expect(step()).toBe('defend');
});

test('three favourites at most; pinning shows them again, and their stars say so', () => {
  const { phone, press, body } = testPhone();
  const page = () => body('gdSection0');
  expect(favoriteBar(phone) + foldButton(phone)).toBe('');
  for (const id of ['hq', 'buildings', 'science', 'treasury']) press('gdPin', id);
  expect(favoriteBar(phone).match(/gdFavorite/g)).toHaveLength(3);
  expect(page()).toMatch(/data-act="gdPin" data-id="treasury"[^>]* disabled/);
  press('gdFold');
  expect(favoriteBar(phone)).toBe('');
  press('gdRemove', 'hq');
  press('gdPin', 'treasury');
  expect(favoriteBar(phone)).toMatch(/buildings.*science.*treasury/s);
});

test('the menu finds buildings before activities when they are few', () => {
  const { phone } = testPhone();

  openDialog(phone, 'help');
  search(phone, 'barracks');
  expect(menu(phone)).toContain('data-act="gdBuilding" data-id="barracks"');
  search(phone, 'labo');
  expect(menu(phone)).toMatch(/gdBuilding.*gdVisit/s);
  search(phone, 'hero');
  expect(menu(phone)).toMatch(/gdVisit.*gdHero/s);
  search(phone, 'xyzzy');
  expect(menu(phone)).toContain('No results');
  search(phone, ' . ');
  expect(menu(phone)).toContain('gdSection5');
});

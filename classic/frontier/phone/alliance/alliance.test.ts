/*
 * Checks the alliance page through its markup: each test builds a phone, changes its snapshot or
 * draft by hand, draws `groups` or `allianceList` again and reads the string with patterns. The
 * tests cover who may change sides, the order of the list and the names that can be founded.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import type { PublicAlliance, PublicMarch } from '../../engine/snapshots.ts';
import { testPhone } from '../shell/fixture.ts';
import { allianceList, groups } from './alliance.ts';

test('whoever is attacked may ask to change sides; from the field and at the season’s end nobody does, and the page says it', () => {
  const { phone, world, me, refresh, body } = testPhone();
  phone.chosen.alliance.name = 'Les Cimes';
  // Keeps the actions that have a button without ` disabled` later in its tag, so an absent button
  // and a disabled one count the same.
  const open = () =>
    ['create', 'join', 'leaveGroup'].filter((action) =>
      new RegExp(`data-act="${action}"(?![^>]* disabled)`).test(groups(phone)),
    );
  const fixed = 'Alliances are fixed until the next season, in 10 min.';
  const march = (id: string) => {
    phone.v = { ...phone.v, marches: [{ id, kind: 'attack', tile: me.home, army: 0, end: 9 } as PublicMarch] };
  };
  march(me.id);
  expect(open()).toEqual([]);
  march('x');
  expect(open()).toEqual(['create', 'join']);
  phone.v.left = 600;
  // Splitting into 3 pieces means that the sentence stands twice: in the founding panel and above
  // the list.
  expect([open(), groups(phone).split(fixed).length]).toEqual([[], 3]);

  act(world, me.id, { type: 'create', name: 'Les Cimes' });
  refresh();
  march('x');
  expect(open()).toEqual(['leaveGroup']);
  // The farewell’s warning starts at exactly 720 seconds left; at 721 it is absent.
  const warned = [721, 720].map((left) => {
    phone.v.left = left;
    return body('leaveGroup').includes('until the next season');
  });
  expect(warned).toEqual([false, true]);
  phone.v.left = 600;
  expect([open(), groups(phone).includes(fixed)]).toEqual([[], true]);
});

test('players’ alliances come first, then the score decides, then the order of founding', () => {
  const { phone } = testPhone();
  const alliance = (name: string, score: number, bot = false) =>
    ({ id: name, name, score, bot, leader: 'x', war: null }) as unknown as PublicAlliance;
  // “Un” and “Trois” tie at 5 points, so their order here must survive the sort.
  phone.v.alliances = [alliance('Bots', 900, true), alliance('Un', 5), alliance('Deux', 9), alliance('Trois', 5)];
  const list = allianceList(phone, undefined, false);
  expect([...list.matchAll(/<h2>(.*?)<\/h2>/g)].map(([, name]) => name)).toEqual(['Deux', 'Un', 'Trois', 'Bots']);
});

test('a name that no alliance can have cannot be sent, and a taken one says why', () => {
  const { phone } = testPhone();
  const [rival] = phone.v.alliances;
  const founding = (name: string) => {
    phone.chosen.alliance.name = name;
    const tab = groups(phone);
    return [/data-act="create"[^>]* disabled/.test(tab), tab.includes('already taken')];
  };
  expect(founding('Les Cimes')).toEqual([false, false]);
  // A leading space and capitals do not make a taken name new.
  expect(founding(` ${rival!.name.toUpperCase()}`)).toEqual([true, true]);
  expect(founding('<>')).toEqual([true, false]);
});

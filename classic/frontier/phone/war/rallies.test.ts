/*
 * Checks the HTML strings that the rally card, the recall button, the support row, the base list
 * and the crest return. Every test takes its phone from one helper, which puts the player and a
 * computer ally into an alliance and sets up a rally against an enemy home. The tests then change
 * the snapshot objects in place and render again, which is why most renderings sit in small
 * closures.
 */
import { expect, test } from 'vitest';
import type { RallyView } from '../../battles/rally/rules.ts';
import type { PublicCommander, PublicMarch } from '../../engine/snapshots.ts';
import { coords, friendly, player } from '../kit/board.ts';
import { testPhone } from '../shell/fixture.ts';
import { crest, front } from './bases.ts';
import { rallyCard, recallButton, supportOrder } from './rallies.ts';

/** A phone in an alliance, with a rally on an enemy headquarters that the tests shape. */
function atWar(changes: Partial<RallyView> = {}) {
  const seat = testPhone();
  const { phone, me } = seat;
  const [ally, enemy] = phone.v.players.filter(({ bot }) => bot) as [PublicCommander, PublicCommander];
  // Membership goes into the private view, the ally's entry and the player's own public entry, so
  // that the three agree.
  phone.m.alliance = ally.alliance = 'a1';
  phone.v.players.find(({ id }) => id === me.id)!.alliance = 'a1';
  // The cohesion bonus of 4 comes back in the group bonus that the first test expects.
  phone.v.alliances.push({ id: 'a1', name: 'Les Cimes', cohesion: { rank: 2, xp: 0, next: 9, bonus: 4 } } as never);
  const rally = {
    id: 'r1',
    leader: me.id,
    alliance: 'a1',
    tile: enemy.home,
    group: true,
    phase: 'forming',
    start: 0,
    end: 45,
    impact: 60,
    power: 90,
    members: [{ id: me.id, army: 0, count: 9, power: 40 }],
    ...changes,
  } as RallyView;
  // The list holds the same object that is returned, so a test that changes rally changes what the
  // phone shows.
  phone.v.rallies = [rally];
  return { ...seat, rally, ally, enemy };
}

test('a group gains with every further commander, not with every army', () => {
  const { phone, me, rally, ally, enemy } = atWar();
  // Reads the first "+N %" on the card; a card without one makes the test throw.
  const bonus = () => rallyCard(phone, rally).match(/\+(\d+) %/)![1];
  // A second army under the same id leaves one distinct commander, hence no helper and a bonus of
  // 0.
  rally.members.push({ ...rally.members[0]!, army: 1 });
  expect(bonus()).toBe('0');
  // Two new ids make two helpers: 20 percent for them plus the cohesion bonus of 4 gives 24.
  rally.members.push({ ...rally.members[0]!, id: ally.id }, { ...rally.members[0]!, id: 'third' });
  expect(bonus()).toBe('24');
  expect(friendly(phone, enemy)).toBe(false);
  expect(friendly(phone, player(phone, me.id))).toBe(true);
});

test('only the leader’s last army takes the group home with it', () => {
  const { phone, me, rally } = atWar();
  const march = { id: me.id, kind: 'rally', rallyId: 'r1', army: 0, end: 45 } as PublicMarch;
  const recall = (changes: object = {}) => recallButton(phone, { ...march, ...changes });
  expect(recall()).toContain('Cancel rally');
  // With two own entries the group survives a recall, so the label changes from cancelling to
  // recalling.
  rally.members.push({ ...rally.members[0]!, army: 1 });
  expect(recall()).toContain('Recall');
  expect(recall({ kind: 'assault' })).toBe('');
});

test('the own headquarters under attack shows its defence; live, the way into the fight', () => {
  const { phone, me, rally, enemy } = atWar({ phase: 'march' });
  Object.assign(rally, { tile: me.home, leader: enemy.id, alliance: null });
  const card = () => rallyCard(phone, rally);
  expect(card()).toContain('Expected impact in');
  // The power row belongs to the emergency block here; the lower part of the card leaves it out
  // for the own base, so it must appear once.
  expect(card().match(/Attack \/ defense/g)).toHaveLength(1);
  expect(card()).not.toContain('Follow armies');
  // An empty object is enough, because the card only tests whether combat is set.
  rally.combat = {} as RallyView['combat'];
  expect(card()).toContain('Defend live');
});

test('an ally is called to the headquarters, sent home, or waited for', () => {
  const { phone, me, ally } = atWar();
  const row = () => supportOrder(phone, ally);
  Object.assign(ally, { canGuard: true, available: 30 });
  expect(row()).toMatch(/data-act="requestGuard"[^>]*>Request.*/);
  Object.assign(ally, { canGuard: false, guardReady: phone.v.time + 30 });
  expect(row()).toMatch(/Ready in 0:30.* disabled/s);
  // A march of the ally on the own home counts before readiness, so the row offers dismissal
  // although guardReady still lies ahead.
  phone.v.marches.push({ id: ally.id, kind: 'guard', tile: me.home, army: 2, end: 1e9 } as PublicMarch);
  expect(row()).toMatch(/Stationed.*data-act="dismissGuard"/s);
});

test('bases are found by name without accents, by alliance and by sector', () => {
  const { phone, ally, enemy } = atWar();
  ally.name = 'Éloïse';
  const found = (query: string) => {
    phone.chosen.war.query = query;
    // Drops everything before the search box, so that bases shown further up do not enter the
    // count.
    const list = front(phone).replace(/.*<div class="vr-search">/s, '');
    return [...list.matchAll(/class="wa-base"/g)].length;
  };
  expect(found('ELOISE')).toBe(1);
  // The alliance name matches two bases, the player's and the ally's.
  expect(found('cimes')).toBe(2);
  expect(found(coords(phone, enemy.home).toLowerCase())).toBe(1);
  expect(front(phone)).toContain(`Show sector ${coords(phone, enemy.home)}`);
  expect(found('zzz')).toBe(0);
  expect(front(phone)).toContain('Sectors run from A1 to Y25.');
});

test('a colour from the outside never leaves its style', () => {
  const { enemy } = atWar();
  expect(crest({ ...enemy, color: '#12ABef' })).toContain('--crest:#12ABef"');
  // A value that is not a plain hex colour is replaced by the default instead of being written
  // into the style attribute.
  expect(crest({ ...enemy, color: 'red;x:y' })).toContain('--crest:#80dfff"');
});

/*
 * Sends commands through services.orders to a small world and checks the answer, the changed
 * records and the notice. Each test builds its own world with seats, so none depends on another.
 * Accepted commands go through order, while refused also proves that a failed one left the world
 * as it was. Tests often set fields such as troops, clock or marches directly to reach a state
 * quickly, and they rely on the starting values from createWorld and seat. Some alliance tests
 * step the world with tick, because battles and returns need time to pass.
 */
import { describe, expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import { seat, type Seated } from '../../territory/fixture.ts';
import { march, type March } from '../../battles/march/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { free } from '../../numbers/armies.ts';
import { services } from '../services.ts';
import { createWorld } from '../world-creation.ts';
import { migrate } from '../migrate.ts';
import { tick } from '../world-step.ts';
import { journeyLocks } from './heroes.ts';

/**
 * In seconds, the unit of w.clock. Moving that clock lets a day pass without stepping the world.
 */
const DAY = 86_400;

/**
 * The const type parameter keeps the names as a tuple, so destructuring gives one typed commander
 * for each name after the world.
 */
function seats<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const w = createWorld(1, 0, { individualCity: true });
  return [w, ...seat(w, ...names)];
}

/**
 * The cast lets the tests send malformed commands, such as a number where a string belongs.
 */
const order = (w: World, p: Commander, command: object): boolean => services.orders(w, p, command as never);

/** A refused order leaves nothing but a notice. */
function refused(w: World, p: Commander, command: object): string | undefined {
  // The copy is taken before the notice is cleared. Clearing it makes sure that the text returned
  // comes from this order and not from an earlier one.
  const before = structuredClone(w);
  p.notice = null;
  expect(order(w, p, command)).toBe(false);
  const notice = p.notice as Commander['notice'];
  const index = w.players.indexOf(p);
  // Puts the old notice back into a copy of the commander, so that every other difference in the
  // world makes the test fail.
  expect({ ...w, players: w.players.with(index, { ...p, notice: before.players[index]!.notice }) }).toEqual(before);
  return notice?.en;
}

/**
 * The notice expected when a payment is refused. An order that fails earlier may leave no notice
 * at all.
 */
const POOR = 'Check headquarters level and resources.';

describe('city', () => {
  test('a daily reward grows for seven days, then starts again', () => {
    const [w, p] = seats('ann');
    const gains: number[][] = [];
    // Eight days in a row, then day 8 is left out.
    for (const day of [0, 1, 2, 3, 4, 5, 6, 7, 9]) {
      w.clock = day * DAY + 100;
      const { cores, tickets } = p;
      expect(order(w, p, { type: 'daily' })).toBe(true);
      gains.push([p.streak, p.cores - cores, p.tickets - tickets]);
      refused(w, p, { type: 'daily' });
    }
    // The entries are for days 5, 6, 7 and 9. Day 7 starts again after a full week. Day 9 would
    // have been the second of a new run, but the missed day sets it back to 1.
    expect(gains.slice(-4)).toEqual([
      [6, 16, 1],
      [7, 18, 5],
      [1, 6, 1],
      [1, 6, 1],
    ]);
  });

  test('a foundation is placed and paid once, and moving it is free', () => {
    const [w, p] = seats('ann');
    // Build is for upgrades, so it fails while the depot has no foundation.
    refused(w, p, { type: 'build', id: 'depot' });
    refused(w, p, { type: 'place', id: 'depot', x: 13, y: 13 });
    expect(order(w, p, { type: 'place', id: 'depot', x: 4, y: 4 })).toBe(true);
    expect(p.job).toEqual({ kind: 'build', id: 'depot', start: 0, end: 12 });
    const { metal } = p;
    expect(order(w, p, { type: 'place', id: 'depot', x: 4, y: 8 })).toBe(true);
    // The metal is the same before and after the move, so the second place order cost none.
    expect([p.metal, p.layout.depot]).toEqual([metal, { x: 4, y: 8 }]);
    refused(w, p, { type: 'place', id: 'quarry', x: 22, y: 4 });
  });

  test('land, studies, specialties and recruits', () => {
    const [w, p] = seats('ann');
    expect(order(w, p, { type: 'expand' })).toBe(true);
    p.land = 6;
    expect(refused(w, p, { type: 'expand' })).toBe(POOR);
    expect(order(w, p, { type: 'research', id: 'tactics' })).toBe(true);
    // Undefined shows that the running study refuses this order silently, before any price is
    // looked at.
    expect(refused(w, p, { type: 'research', id: 'medicine' })).toBeUndefined();
    expect(order(w, p, { type: 'specialize', id: 'builder' })).toBe(true);
    refused(w, p, { type: 'specialize', id: 'marshal' });
    // The wait ends exactly now. The two refusals below therefore have other causes: the specialty
    // is already held, and 'constructor' is not an own key of the table.
    w.clock += DAY;
    refused(w, p, { type: 'specialize', id: 'builder' });
    refused(w, p, { type: 'specialize', id: 'constructor' });
    p.troops = 100;
    expect(refused(w, p, { type: 'train' })).toBe(POOR);
  });

  test('a sector is fortified while an invasion comes, but not during any other march', () => {
    const [w, p] = seats('ann');
    const tile = tileOf(w, p.home + 1);
    tile.owner = p.id;
    const command = { type: 'fortify', tile: tile.id };
    const march = { id: 'ai', key: `ai#${tile.id}`, tile: tile.id, kind: 'invasion' } as March;
    // An attack on the sector makes it busy. The same march as an invasion counts as announced and
    // lets the order through.
    w.marches.push({ ...march, kind: 'attack' });
    refused(w, p, command);
    w.marches = [march];
    expect(order(w, p, command)).toBe(true);
    // The second number shows that fortifying also counts towards the commander's last mission.
    expect([tile.level, p.missions.at(-1)!.progress]).toEqual([2, 1]);
    // Sets the sector to the highest level, so that one more step is refused.
    tile.level = 5;
    refused(w, p, command);
    refused(w, p, { type: 'fortify', tile: p.home });
    // There is no such sector on the board, so the rule gets no tile.
    refused(w, p, { type: 'fortify', tile: 1e6 });
  });
});

describe('heroes', () => {
  test('presets: choosing, editing and sharing out', () => {
    const [w, p] = seats('ann');
    refused(w, p, { type: 'formation', id: '3' });
    // The right preset, but as a number instead of a string.
    refused(w, p, { type: 'formation', id: 1 });
    expect(order(w, p, { type: 'lineup', army: 2, heroes: ['mei', 'rex'] })).toBe(true);
    // Preset 0 is still active, so editing preset 2 does not touch the squad.
    expect(p.squad).toEqual(['nova', 'bram']);
    expect(order(w, p, { type: 'formation', id: '2' })).toBe(true);
    // The squad order works as a switch: mei is in the squad, so she leaves it. That makes rex the
    // last one, who cannot be removed.
    expect(order(w, p, { type: 'squad', id: 'mei' })).toBe(true);
    refused(w, p, { type: 'squad', id: 'rex' });
    expect(p.formations).toEqual([['nova', 'bram'], ['rex'], ['rex']]);
    // In turn: no heroes, one named twice, one not owned, more than the formation holds, an
    // inherited property name, and a string instead of a list.
    for (const heroes of [[], ['rex', 'rex'], ['iris'], ['nova', 'bram', 'rex', 'mei'], ['constructor'], 'rex']) {
      refused(w, p, { type: 'lineup', army: 0, heroes });
    }
    expect(order(w, p, { type: 'separate' })).toBe(true);
    // rex stood in two presets. Sharing out leaves each hero in one, and the squad follows preset
    // 2, which is still active.
    expect(p.formations).toEqual([['nova', 'bram'], ['mei'], ['rex']]);
    expect(p.squad).toEqual(['rex']);
  });

  test('heroes in the field stay as they are, and the laboratory caps their level', () => {
    const [w, p] = seats('ann');
    p.heroes.nova = 2;
    p.cores = p.metal = 1000;
    expect(refused(w, p, { type: 'hero', id: 'nova' })).toBe('Upgrade the laboratory to progress.');
    expect(order(w, p, { type: 'gear', id: 'rex' })).toBe(true);
    // Puts army 1 in the field. rex belongs to it, so the gear order that worked one line earlier
    // is now refused.
    w.marches.push({ id: 'ann', key: 'ann#1', army: 1, regular: 5, tile: 0, kind: 'gather', roster: {} } as March);
    refused(w, p, { type: 'gear', id: 'rex' });
    refused(w, p, { type: 'lineup', army: 1, heroes: ['rex'] });
    expect(journeyLocks(w, p)).toEqual(['rex']);
    expect(order(w, p, { type: 'hero', id: 'iris' })).toBe(true);
    // iris joins the squad at once, because army 0 has a free place and is not locked by the march
    // of army 1.
    expect([p.heroes.iris, p.stars.iris, p.squad]).toEqual([1, 1, ['nova', 'bram', 'iris']]);
  });

  test('stars cost the hero its shards', () => {
    const [w, p] = seats('ann');
    p.stars.nova = 4;
    // One shard short: the step from 4 to 5 stars takes 20. With 21, the order passes and leaves
    // 1.
    p.shards.nova = 19;
    refused(w, p, { type: 'star', id: 'nova' });
    p.shards.nova = 21;
    expect(order(w, p, { type: 'star', id: 'nova' })).toBe(true);
    expect([p.stars.nova, p.shards.nova, p.cores]).toEqual([5, 1, 8]);
  });

  test('a trade at the tavern happens once for a repeated tap', () => {
    const [w, p] = seats('ann');
    p.buildings.tavern = 1;
    p.stars.nova = 5;
    p.shards.nova = 12;
    // The count is what bram receives. nova gives 4 shards for it, so her stock falls from 12 to 8
    // and the repeated command no longer matches.
    const trade = { type: 'exchangeShards', id: 'nova', target: 'bram', count: 2, stock: 12 };
    expect(order(w, p, trade)).toBe(true);
    expect([p.shards.nova, p.shards.bram, p.notice!.fr]).toEqual([8, 2, 'Nova −4 → Bram · +2 frag.']);
    refused(w, p, trade);
  });

  test('ten draws bring at least one of the best', () => {
    const [w, p] = seats('ann');
    // Draws vary, so one lucky batch would prove little. Each round starts with exactly ten
    // tickets, which also shows that they suffice.
    for (let i = 0; i < 30; i++) {
      p.tickets = 10;
      expect(order(w, p, { type: 'recruitTen' })).toBe(true);
      const { batch, id } = p.lastRecruit!;
      expect(batch).toHaveLength(10);
      expect(batch!.at(-1)!.id).toBe(id);
      expect(batch!.some((draw) => services.heroes[draw.id]!.rarity === 'SSR')).toBe(true);
    }
    p.tickets = 9;
    refused(w, p, { type: 'recruitTen' });
  });
});

describe('armies', () => {
  // Replaces all marches with a single one of army 0 and returns the object that lies in the
  // world, so a test can watch an order change it.
  const afield = (w: World, p: Commander, kind: March['kind'], fields: Partial<March> = {}): March => {
    const march = { id: p.id, key: `${p.id}#0`, army: 0, regular: 10, from: p.home, tile: 40, start: 0, end: 30 };
    w.marches = [{ ...march, count: 10, kind, cargo: null, roster: {}, ...fields }];
    return w.marches[0]!;
  };

  test('troops leave only for legal sectors and in legal numbers', () => {
    const [w, p] = seats('ann');
    const farm = p.home - 37;
    // 4 is too few, 5.5 is not a whole number, and 29 is one more than the commander has.
    for (const count of [4, 5.5, 29]) refused(w, p, { type: 'attack', tile: farm, count });
    refused(w, p, { type: 'attack', tile: p.home + 10 });
    refused(w, p, { type: 'gather', tile: 0 });
    // Armies are numbered 0 to 2.
    refused(w, p, { type: 'attack', tile: farm, army: 3 });
    expect(order(w, p, { type: 'gather', tile: farm, army: 1, count: 8 })).toBe(true);
    // Without a count the rest leaves: 28 troops less the 8 already gathering makes 20.
    expect(order(w, p, { type: 'attack', tile: p.home + 37 })).toBe(true);
    expect(w.marches.map(({ kind, army, regular }) => [kind, army, regular])).toEqual([
      ['gather', 1, 8],
      ['attack', 0, 20],
    ]);
    expect(free(w, p)).toBe(0);
  });

  test('a recalled march needs as long to come back as it has travelled', () => {
    const [w, p] = seats('ann');
    w.time = 12;
    const march = afield(w, p, 'attack');
    expect(order(w, p, { type: 'recall' })).toBe(true);
    expect(march).toMatchObject({ kind: 'return', from: 40, tile: p.home, start: -6, end: 24 });
    // The march is already on its way home, and army 1 has no march to recall.
    refused(w, p, { type: 'recall' });
    refused(w, p, { type: 'recall', army: 1 });
  });

  test('a harvest broken off brings home its share', () => {
    const [w, p] = seats('ann');
    w.time = 15;
    afield(w, p, 'harvest', { cargo: { food: 41, metal: 10 } });
    expect(order(w, p, { type: 'recall' })).toBe(true);
    expect(w.marches).toHaveLength(1);
    // Half the time has passed, so half the cargo comes along, rounded down. The new march starts
    // now, and its end depends on the way home, so the test checks just that it lies ahead.
    expect(w.marches[0]).toMatchObject({ kind: 'return', from: 40, start: 15, cargo: { food: 20, metal: 5 } });
    expect(w.marches[0]!.end).toBeGreaterThan(15);
  });

  test('a route is fought, steered and left', () => {
    const [w, p] = seats('ann');
    // There is no battle to steer yet.
    refused(w, p, { type: 'move', x: 0 });
    // Elite stages need a star from the normal stage, and stage 2 needs stage 1 to be won first.
    refused(w, p, { type: 'eliteStage', stage: 1 });
    refused(w, p, { type: 'expedition', stage: 2 });
    expect(order(w, p, { type: 'expedition', stage: 1 })).toBe(true);
    // A different army, but the commander already has an expedition battle running.
    refused(w, p, { type: 'expedition', stage: 1, army: 1 });
    const battle = w.battles[0]!;
    expect(order(w, p, { type: 'move', x: 0 })).toBe(true);
    expect([battle.aim, battle.manualUntil]).toEqual([0.08, battle.t + 4]);
    expect(order(w, p, { type: 'auto', enabled: true })).toBe(true);
    expect(battle.manualUntil).toBe(0);
    expect(order(w, p, { type: 'autoPowers', enabled: true, army: 0 })).toBe(true);
    expect([p.autoPowers, battle.autoPowers]).toEqual([true, true]);
    // An inherited property name, a hero who is owned but not in this squad, and a value that is
    // no string.
    for (const hero of ['constructor', 'rex', 7]) refused(w, p, { type: 'laneSkill', hero });
    refused(w, p, { type: 'replay', id: 'r1' });
    expect(order(w, p, { type: 'replay', id: '' })).toBe(true);
    w.left = 30;
    refused(w, p, { type: 'expedition', stage: 1, army: 1 });
    expect(order(w, p, { type: 'retreat' })).toBe(true);
    // Retreating takes the battle out of the world at once, without a tick.
    expect(w.battles).toEqual([]);
  });
});

describe('alliances', () => {
  test('from foundation to dissolution', () => {
    const [w, ann, bob] = seats('ann', 'bob');
    ann.score = 30;
    bob.score = 12;
    refused(w, ann, { type: 'create', name: '<>&' });
    expect(order(w, ann, { type: 'create', name: ' Dawn ' })).toBe(true);
    const dawn = w.alliances[0]!;
    expect(dawn).toMatchObject({ name: 'Dawn', leader: 'ann', score: 30, war: null });
    // Names are compared without regard to case.
    refused(w, bob, { type: 'create', name: 'DAWN' });
    // A war blocks both directions: nobody can join, and no member can leave.
    dawn.war = { id: 'a9', end: 100 };
    refused(w, bob, { type: 'join', id: dawn.id });
    refused(w, ann, { type: 'leave' });
    dawn.war = null;
    expect(order(w, bob, { type: 'join', id: dawn.id })).toBe(true);
    // The alliance's score is the sum of its members: 30 + 12. When ann leaves, bob's 12 remain
    // and he becomes the leader.
    expect(dawn.score).toBe(42);
    refused(w, bob, { type: 'create', name: 'Dusk' });
    expect(order(w, ann, { type: 'leave' })).toBe(true);
    expect(dawn).toMatchObject({ leader: 'bob', score: 12 });
    expect(order(w, bob, { type: 'leave' })).toBe(true);
    // The last member to leave dissolves the alliance.
    expect(w.alliances).toEqual([]);
  });

  test('at the season’s end alliances stay as they are, unless the season is held', () => {
    const [w, ann, bob] = seats('ann', 'bob');
    order(w, ann, { type: 'create', name: 'Dawn' });
    w.left = 600;
    const changes: [Commander, object][] = [
      [ann, { type: 'leave' }],
      [bob, { type: 'join', id: ann.alliance }],
      [bob, { type: 'create', name: 'Dusk' }],
    ];
    for (const [p, change] of changes) {
      // The 600 seconds left in the season appear as 10 minutes in the notice.
      expect(refused(w, p, change)).toBe('Alliances are fixed until the next season, in 10 min.');
    }
    // The same 600 seconds are left, so it is this flag that lets bob join.
    w.holdCycle = true;
    expect(order(w, bob, { type: 'join', id: ann.alliance })).toBe(true);
  });

  test.each(['create', 'join', 'leave'])(
    'an enemy on her land delays once that Ann may %s, whatever he attacks next',
    (type) => {
      const [w, ann, bob, eve] = seats('ann', 'bob', 'eve');
      order(w, bob, { type: 'create', name: 'Dawn' });
      // To test leaving, Ann first has to be a member.
      if (type === 'leave') order(w, ann, { type: 'join', id: bob.alliance });
      // Gives the sector to Ann, so that Eve's march with 5 troops is an attack on her land.
      const attack = (tile: number, army: number) => {
        w.tiles[tile]!.owner = ann.id;
        march(w, eve, eve.home, tile, 'attack', army, 5);
      };
      // One command carries the fields of all three types, and each rule reads those it needs.
      const change = () => order(w, ann, { type, id: bob.alliance, name: 'Dusk' });
      attack(ann.home + 1, 0);
      w.time += 1;
      expect(change()).toBe(false);
      expect(ann.notice!.en).toContain('Those that leave from now on will not');
      w.time += 1;
      // This attack leaves after Ann's first try. The refusal below comes while the older attack
      // is still on its way.
      attack(ann.home - 1, 1);
      expect(change()).toBe(false);
      order(w, eve, { type: 'recall', army: 0 });
      // A try counts for ten minutes.
      w.time += 600;
      // The first try has lapsed by now, so the second attack delays her once. This try counts
      // afresh, and the attack sent one second later no longer holds her back.
      expect(change()).toBe(false);
      w.time += 1;
      order(w, eve, { type: 'recall', army: 1 });
      attack(ann.home + 1, 2);
      // The battle is as late as the march.
      while (!w.battles.length) tick(w, 0.05);
      expect(change()).toBe(true);
    },
  );

  test.each(['rally', 'siege', 'assault', 'attack', 'battle'])(
    'no member keeps Ann out of his alliance: his %s goes home when she joins, and she stays for ten minutes',
    (phase) => {
      const [w, ann, eve] = seats('ann', 'eve');
      order(w, eve, { type: 'create', name: 'Dawn' });
      const join = () => order(w, ann, { type: 'join', id: eve.alliance });
      const leave = () => order(w, ann, { type: 'leave' });
      const tile = ann.home + 1;
      w.tiles[tile]!.owner = ann.id;
      // Remembered to show at the end that Eve gets all her troops back.
      const { troops } = eve;
      march(w, eve, eve.home, tile, 'attack', 1, 5);
      // The first try fails because of this attack. Recalling it and waiting a second makes the
      // next attack one that was sent after the try.
      expect(join()).toBe(false);
      order(w, eve, { type: 'recall', army: 1 });
      w.time += 1;
      if (phase === 'attack' || phase === 'battle') march(w, eve, eve.home, tile, 'attack', 0, 5);
      else order(w, eve, { type: phase === 'rally' ? 'rally' : 'siege', tile: ann.home, count: 5 });
      // A battle is found among the battles. The other phases are recognised by the kind of a
      // march.
      const reached = () => (phase === 'battle' ? w.battles.length : w.marches.some(({ kind }) => kind === phase));
      while (!reached()) tick(w, 0.05);
      expect(join()).toBe(true);
      // Joining breaks off fights midway. The world left behind must still be one that migrate
      // accepts.
      expect(() => migrate(structuredClone(w))).not.toThrow();
      // Long enough for the troops to be home: no march, battle or rally is left.
      tick(w, 30);
      expect([w.marches, w.battles, w.rallies, eve.troops]).toEqual([[], [], [], troops]);

      expect([leave(), ann.notice!.en]).toEqual([false, expect.stringContaining('leave it in 10 min')]);
      // Together with the 30 seconds of the tick this makes 600, the ten minutes named in the
      // notice.
      w.clock += 570;
      expect(leave()).toBe(true);
      // It is no way out of every attack.
      march(w, eve, eve.home, tile, 'attack', 0, 5);
      // Joining again on the same day does not send Eve's new attack home.
      expect([join(), ann.notice!.en]).toEqual([false, expect.stringContaining('Troops of this alliance')]);
      // Next day it is open again, also when nobody has played since.
      w.clock += DAY;
      // No tick has run since, so the attack is still on its way, and the clock alone opens the
      // way again.
      expect(join()).toBe(true);
    },
  );

  test('allies lend troops and send each other home', () => {
    const [w, ann, bob, eve] = seats('ann', 'bob', 'eve');
    order(w, ann, { type: 'create', name: 'Dawn' });
    order(w, bob, { type: 'join', id: ann.alliance });
    // In turn: herself, a commander outside the alliance, an unknown id and no id.
    for (const id of ['ann', 'eve', 'nobody', undefined]) refused(w, ann, { type: 'aid', id });
    expect(order(w, ann, { type: 'aid', id: 'bob' })).toBe(true);
    // Both began with 28, and 5 moved from ann to bob. The repeated order below is refused.
    expect([ann.troops, bob.troops, bob.notice!.en]).toEqual([23, 33, 'Allied reinforcements · +5']);
    refused(w, ann, { type: 'aid', id: 'bob' });

    // Bob has no guard with her yet, so there is nothing to send home.
    refused(w, ann, { type: 'dismissGuard', id: 'bob' });
    refused(w, eve, { type: 'requestGuard', id: 'bob' });
    expect(order(w, bob, { type: 'reinforce', tile: ann.home, count: 10 })).toBe(true);
    expect(order(w, ann, { type: 'dismissGuard', id: 'bob' })).toBe(true);
    expect(bob.reports[0]!.fr).toBe('ann a renvoyé tes renforts.');
    // The guard is not removed but turned into a march home, and bob learns of it from a report.
    expect(w.marches.map((march) => march.kind)).toEqual(['return']);
  });
});

/*
 * Plays marches, sieges, rallies and garrisons through the orders that players send, on a clock
 * that the tests move themselves. Each test begins with `rivals`; many then pick a neutral land
 * with `target`, send orders, pass time and read armies, battles and reports from a player's
 * snapshot. Where a situation would take long to play out, they write it into the world directly
 * with `hand`, `enter` or `edit`. Arrivals and sieges are exact to the second, so the order of
 * sending and passing within a test matters.
 */
import { expect, it } from 'vitest';
import type { StateSnapshot, WorldArmy } from '../../snapshot.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { center } from '../../ground/geometry.ts';
import { marchSeconds } from '../../ground/travel.ts';
import { enter, found } from '../alliance/alliances.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { setting } from '../env.ts';
import { person, type Play, testRealm } from '../fixture.ts';
import { edit, list } from '../record.ts';
import type { Actor, Scene } from '../subject.ts';
import { homeOf } from './armies.ts';
import { wardensOf } from './lands.ts';
import { hand, landsOf } from './territories.ts';
import { openTrails } from './trails.ts';

const SECOND = 1000;
const plan = ['balance', 'balance', 'balance'];
const zoe = person(2, 'Zoé');

/**
 * A scene carries the time at which it was made, so it is built anew wherever the time counts. The
 * world in it can be kept: the tests go on reading it after time has passed.
 */
const scene = ({ realm, env }: Play): Scene => ({ ...setting(realm, env, env.now), world: realm.worlds[1]! });
const commander = ({ realm }: Play, { account }: Actor): number => realm.common.seats[account]!.commanders[1]!;

/** Maud and Zoé in the same world, each at the head of an alliance that nobody joins. */
function rivals(): Play {
  // Maud is in world 1 from the start. Zoé has to join first, because founding an alliance needs
  // her commander there.
  const play = testRealm();
  play.send({ action: 'join', world: 1 }, zoe);
  found(scene(play), commander(play, play.maud), 'Lanternes').settings.closed = true;
  found(scene(play), commander(play, zoe), 'Braises').settings.closed = true;
  return play;
}

/** A neutral land that touches no other alliance, and its way from a player's city in seconds. */
function target(play: Play, actor: Actor): { sector: number; seconds: number } {
  const { world } = scene(play);
  const home = homeOf(world.commanders[commander(play, actor)]!);
  const away = (id: number): number => Math.hypot(center(id).x - home.x, center(id).y - home.y);
  // The nearest land comes first, but none within 40 units: at 30 seconds plus one for each unit
  // begun, the way takes at least 71 seconds without a trail. The test that recalls an army after
  // 40 seconds needs it to be still under way.
  const [land] = list(world, 'lands')
    .filter(({ id, owner }) => !owner && away(id) > 40)
    .toSorted((a, b) => away(a.id) - away(b.id));
  return { sector: land!.id, seconds: 30 + Math.ceil(away(land!.id)) };
}

const own = (s: StateSnapshot) => s.world!.armies.filter(({ player }) => player === s.player!.id);

it('marches by the clock: trail, siege of a minute, garrison, recall, and the loser’s rest', () => {
  const play = rivals();
  const { world } = scene(play);
  const { sector, seconds } = target(play, play.maud);
  const dispatch = { sector, count: 20, plan, requireTrail: false };
  // No trail leads there yet, so an order that insists on one is refused and no soldier leaves.
  // Once a trail is open the same order goes through and takes half the time, rounded up: 101
  // seconds would become 51.
  expect(play.send({ action: 'world.march', ...dispatch, requireTrail: true })).toHaveProperty('refused');
  openTrails(world, sector, play.env.now + HOUR);
  const quick = Math.ceil(seconds / 2);
  expect(play.send({ action: 'world.march', ...dispatch, requireTrail: true })).toEqual({ done: true });
  expect(own(play.see())).toMatchObject([{ phase: 'out', travel: quick * SECOND, count: 20 }]);

  // One second short of its arrival the army is still out; the next second brings it before the
  // land and starts the minute of siege.
  play.pass((quick - 1) * SECOND);
  expect(own(play.see())[0]!.phase).toBe('out');
  play.pass(SECOND);
  expect(own(play.see())[0]).toMatchObject({ phase: 'siege', assault: { until: play.env.now + MINUTE } });
  play.pass(MINUTE);
  const taken = play.see();
  expect(own(taken)[0]).toMatchObject({ phase: 'guard' });
  // Territories are listed by number from 1, so sector n stands at n − 1.
  expect(taken.social!.territories![sector - 1]).toMatchObject({
    owner: taken.social!.alliance!.id,
    blockCode: 'owned',
  });
  expect(taken.world!.battles).toMatchObject([{ sector, won: true, def: 4, guards: [] }]);

  // Protected for a day; then Zoé comes with too few, loses, rests and walks home.
  const way = { action: 'world.march', sector, count: 5, plan, requireTrail: false };
  expect(play.send(way, zoe)).toHaveProperty('refused');
  play.pass(DAY + HOUR);
  expect(play.send(way, zoe)).toEqual({ done: true });
  const march = own(play.see(zoe))[0]!;
  play.pass(march.travel);
  expect(own(play.see())[0]!.ramparts).toMatchObject([{ enemy: own(play.see(zoe))[0]!.alliance }]);
  play.pass(MINUTE);
  const beaten = own(play.see(zoe))[0]!;
  // The loser rests for a quarter of an hour, then needs as long for the way home as for the way
  // out. Her five soldiers count as away until the end of it: 60 − 5 = 55, then 60 again. A lost
  // battle costs time here, but no soldiers.
  expect(beaten).toMatchObject({ phase: 'return', depart: play.env.now + 15 * MINUTE });
  expect(beaten.due - beaten.depart).toBe(march.travel);
  expect(play.see(zoe).world!.available).toBe(55);
  play.pass(15 * MINUTE + march.travel);
  expect(play.see(zoe).world!.available).toBe(60);
  expect(own(play.see(zoe))).toEqual([]);
});

it('a defender reads once what became of a siege, also of one that was called off', () => {
  const play = rivals();
  const { world } = scene(play);
  const { sector, seconds } = target(play, play.maud);
  // A capture dated 0 lies so far back that its day of protection is over, and Zoé can attack at
  // once. Later tests hand out lands at 0 to the same effect.
  hand(world, sector, world.commanders[commander(play, play.maud)]!.alliance, 0);
  const order = { action: 'world.march', sector, count: 10, plan, requireTrail: false };
  for (let n = 0; n < 2; n++) play.send(order);
  play.pass(seconds * SECOND);
  const besiege = (): void => {
    play.send({ ...order, count: 5 }, zoe);
    // Armies that were called back may still be walking home, so the newest one, last in the list,
    // tells how long to wait.
    play.pass(own(play.see(zoe)).at(-1)!.travel);
  };
  const news = (): string[] => play.see().world!.reports!.map(({ text }) => text);
  const before = news().length;
  for (let n = 0; n < 2; n++) {
    besiege();
    play.send({ action: 'world.recall', id: own(play.see(zoe)).at(-1)!.id }, zoe);
  }
  besiege();
  play.pass(MINUTE);
  const lines = news();
  // New reports stand in front, the latest first. Two armies guard the land and two sieges were
  // called off, yet Maud gets one line about the lifting and one about the battle.
  expect(lines.slice(0, lines.length - before)).toEqual([
    expect.stringContaining('défendu'),
    expect.stringContaining('Siège levé'),
  ]);
});

it('an alliance sees who comes for its land, and others take its target: a march turns round, a siege goes on', () => {
  const play = rivals();
  const { world } = scene(play);
  const side = (actor: Actor): number => world.commanders[commander(play, actor)]!.alliance;
  const { sector } = target(play, play.maud);
  hand(world, sector, side(play.maud), 0);
  hand(world, neighbours(sector)[0]!, side(zoe), 0);
  const noor = person(3, 'Noor');
  play.send({ action: 'join', world: 1 }, noor);
  found(scene(play), commander(play, noor), 'Lisières').settings.closed = true;
  const order = { action: 'world.march', sector, plan, requireTrail: false };
  // Both armies leave the same city at the same moment, so the alliance under attack sees them as
  // one threat: 10 + 15 = 25 soldiers, and an end one minute after they arrive.
  for (const count of [10, 15]) play.send({ ...order, count }, zoe);
  const { due } = own(play.see(zoe))[0]!;
  const attacks = (): unknown => play.see().social!.alliance!.attacks;
  expect(attacks()).toEqual([{ sector, enemy: 'Braises', count: 25, until: due + MINUTE }]);

  // Noor stands before the walls already, and sends more just in time to be too late.
  const seat = edit(play.realm.common, 'seats', noor.account);
  // A fast seat shortens the ways of orders sent while it is set. It is switched off before the
  // second army leaves, which must still be on the road when the land falls.
  seat.fast = true;
  play.pass(due + MINUTE / 2 - play.env.now);
  play.send({ ...order, count: 5 }, noor);
  seat.fast = false;
  play.pass(due + MINUTE - SECOND - play.env.now);
  expect(own(play.see(noor))[0]!.phase).toBe('siege');
  expect(play.send({ ...order, count: 5 }, noor)).toEqual({ done: true });
  // This army is still out, but its alliance already besieges the land, so it has an assault to
  // show before it gets there.
  expect(own(play.see(noor))[1]!.assault).toBeDefined();
  play.pass(SECOND);
  expect(attacks()).toBeUndefined();
  // The land falls to Zoé one second after the second army has left. The siege that stands goes
  // on; the army on the road turns round and needs one second for the one it has walked.
  expect(own(play.see(noor))).toMatchObject([{ phase: 'siege' }, { phase: 'return', due: play.env.now + SECOND }]);
  expect(play.see(noor).world!.reports![0]!.text).toMatch(/pris par Braises/);
  // The siege now threatens the new holder: Zoé sees Noor's five soldiers, and within the next
  // minute her own 25 beat them off.
  expect(play.see(zoe).social!.alliance!.attacks).toMatchObject([{ sector, enemy: 'Lisières', count: 5 }]);
  play.pass(MINUTE);
  expect(play.see(noor).world!.reports![0]!.text).toMatch(/Assaut repoussé/);
  expect(list(world, 'sieges').filter((siege) => siege.sector === sector)).toEqual([]);
});

it('an alliance made for a raid holds nothing in safety, and whoever wins back their own land does', () => {
  const play = rivals();
  const { world } = scene(play);
  const { sector } = target(play, play.maud);
  const mine = world.commanders[commander(play, play.maud)]!.alliance;
  const [next, beside] = neighbours(sector) as [number, number];
  const lands = [sector, next];
  for (const id of lands) hand(world, id, mine, 0);
  for (const { account } of [play.maud, zoe]) edit(play.realm.common, 'seats', account).fast = true;
  const attack = (id: number, actor: Actor, count: number) =>
    play.send({ action: 'world.march', sector: id, count, plan, requireTrail: false }, actor);
  for (const id of lands) attack(id, zoe, 20);
  play.pass(2 * MINUTE);
  expect(own(play.see(zoe)).map(({ phase }) => phase)).toEqual(['guard', 'guard']);
  expect(play.see(zoe).world!.reports![0]!.text).toMatch('n’est pas protégée');
  const lostBy = (actor: Actor): number[] =>
    play.see(actor).social!.territories!.flatMap(({ id, lost }) => (lost ? id : []));
  // Territories come by number, while a neighbour may have a lower number than the sector itself.
  // The comparison is spelled out because a plain sort would order numbers as text.
  expect(lostBy(play.maud)).toEqual(lands.toSorted((a, b) => a - b));
  expect(attack(next, play.maud, 5)).toEqual({ done: true });
  // Both lands that Maud had are gone, so she is given one that touches the sector before she goes
  // for it. Five of her 60 soldiers are out already, which leaves 55 for the 50 sent next.
  hand(world, beside, mine, 0);
  expect(attack(sector, play.maud, 50)).toEqual({ done: true });
  play.pass(2 * MINUTE);
  expect(world.lands[sector]!.owner).toBe(mine);
  expect(lostBy(zoe)).toContain(sector);
  // Zoé's raid gave her no protection, but Maud's win over the same sector does: it was hers
  // before, so the next attack is refused at once.
  expect(attack(sector, zoe, 20)).toMatchObject({ refused: expect.stringContaining('protégée') });
});

it('what robbers leave to nobody stays their victim’s for a day: no friend holds it in safety', () => {
  const play = rivals();
  const { world } = scene(play);
  const { now } = play.env;
  const [victim, robbers, friend] = [97, 98, 99] as const;
  // The land goes from victim to robbers, to nobody and to the friend; the first step gives it
  // back to the victim for the next run. A minute after the robbery it still counts as raided in
  // the friend's hands, after two days it no longer does.
  const isSafeAfter = (wait: number): boolean => {
    hand(world, 30, victim, 0);
    hand(world, 30, robbers, now);
    hand(world, 30, 0, now);
    hand(world, 30, friend, now + wait);
    return !world.lands[30]!.raided;
  };
  expect([isSafeAfter(MINUTE), isSafeAfter(2 * DAY)]).toEqual([false, true]);
});

it('only one land is free to choose, however many sieges begin in the same minute', () => {
  const play = rivals();
  const { world } = scene(play);
  edit(play.realm.common, 'seats', play.maud.account).fast = true;
  // Maud's alliance has no land yet, so each of the three marches is accepted as a free choice.
  // The first siege to succeed uses that choice up. The other two lands do not touch the one she
  // won, so their sieges end with a report: 3 − 1 = 2.
  for (const sector of [101, 250, 401]) {
    expect(play.send({ action: 'world.march', sector, count: 5, plan, requireTrail: false })).toEqual({ done: true });
  }
  play.pass(2 * MINUTE);
  expect(landsOf(world, world.commanders[commander(play, play.maud)]!.alliance)).toHaveLength(1);
  const ended = play.see().world!.reports!.filter(({ text }) => text.includes('Aucune de tes terres ne touche'));
  expect(ended).toHaveLength(2);
});

it('soldiers of its own hold a stronghold that is nobody’s: one newcomer loses against them, three win', () => {
  const play = rivals();
  const { world } = scene(play);
  const team = [play.maud, zoe, person(3, 'Noor')];
  play.send({ action: 'join', world: 1 }, team[2]!);
  for (const one of team) {
    edit(play.realm.common, 'seats', one.account).fast = true;
    enter(world, commander(play, one), world.commanders[commander(play, play.maud)]!.alliance);
  }
  const sector = list(world, 'lands').find(({ id }) => wardensOf(world, id))!.id;
  const standing = () => play.see().world!.armies.filter((army) => army.sector === sector && army.phase === 'guard');
  const attack = (people: readonly Actor[]): void => {
    for (const one of people) play.send({ action: 'world.march', sector, count: 60, plan, requireTrail: false }, one);
    play.pass(2 * MINUTE);
  };
  // Wardens appear as a garrison of player 0. No stored army stands behind that entry; it is made
  // for the view from the map's number of wardens.
  expect(standing()).toMatchObject([{ player: 0, count: 150 }]);
  attack([play.maud]);
  expect(play.see().world!.battles).toMatchObject([{ won: false, guards: [{ name: 'Garnison', count: 150 }] }]);
  // Maud's 60 soldiers have lost against 150. The hour lets them rest and walk home, so that she
  // can send all of them again: three times 60 make 180 against 150.
  play.pass(HOUR);
  attack(team);
  // Maud sees her own 60 as an army of hers, and those of her two friends added up in one
  // garrison: 60 + 60 = 120.
  expect(standing().map(({ count }) => count)).toEqual([60, 120]);
  // A world that began without them goes on without them.
  hand(world, sector, 0, 0);
  // Map 1 has the same strongholds as map 2, but zero wardens. The land that has just been handed
  // back to nobody therefore shows no garrison.
  edit(world, 'about', 1).map = 1;
  expect(standing().filter(({ player }) => !player)).toEqual([]);
});

it('whoever leaves a stronghold to its besiegers calls no soldiers against them', () => {
  const play = rivals();
  const { world } = scene(play);
  edit(play.realm.common, 'seats', play.maud.account).fast = true;
  const sector = list(world, 'lands').find(({ id }) => wardensOf(world, id))!.id;
  // Nobody has held the land since this very moment, not since time 0 as in the test before. The
  // wardens are not back yet, so five soldiers take what 60 could not take from them.
  hand(world, sector, 0, play.env.now);
  expect(play.see().world!.armies.filter((army) => army.sector === sector)).toEqual([]);
  play.send({ action: 'world.march', sector, count: 5, plan, requireTrail: false });
  play.pass(2 * MINUTE);
  expect(play.see().world!.battles).toMatchObject([{ won: true, guards: [] }]);
});

it('whoever leaves an alliance takes the soldiers along: no garrison that would not fight, no siege without besiegers', () => {
  const play = rivals();
  const { world } = scene(play);
  const { sector } = target(play, play.maud);
  const side = world.commanders[commander(play, zoe)]!.alliance;
  enter(world, commander(play, play.maud), side);
  hand(world, sector, side, 0);
  const open = play.see().social!.territories!.find(({ available, owner }) => available && !owner)!;
  for (const place of [sector, open.id]) {
    expect(play.send({ action: 'world.march', sector: place, count: 5, plan, requireTrail: false })).toEqual({
      done: true,
    });
    // Waits for the way and no longer. The first army becomes a garrison on the alliance's own
    // land; the second has just begun its siege, whose minute must still be running when Maud
    // leaves.
    play.pass(own(play.see()).at(-1)!.travel);
  }
  const call = { sector, count: 5, plan, requireTrail: false };
  play.send({ action: 'world.rally', ...call }, zoe);
  play.send({ action: 'world.joinRally', ...call, id: play.see().world!.rallies[0]!.id });
  expect(own(play.see()).map(({ phase }) => phase)).toEqual(['guard', 'siege', 'rally']);
  expect(play.send({ action: 'social.leave' })).toEqual({ done: true });
  // The garrison and the besiegers walk home. The soldiers of the rally had not left the city, so
  // their army is dissolved on the spot and has no way back to show.
  expect(own(play.see()).map(({ phase }) => phase)).toEqual(['return', 'return']);
  // No army but Maud's besieged for this alliance, so its siege goes with her. The rally stays,
  // because Zoé, who called it, is still in it.
  expect(list(world, 'sieges').filter((siege) => siege.alliance === side)).toEqual([]);
  expect(play.see(zoe).world!.rallies).toMatchObject([{ participants: 1 }]);
});

it('turns around where it is: a recall takes as long as the way so far, a new order starts from there', () => {
  const play = rivals();
  const { sector } = target(play, play.maud);
  const send = (): StateSnapshot => {
    play.send({ action: 'world.march', sector, count: 5, plan, requireTrail: false });
    return play.see();
  };
  const first = own(send())[0]!;
  play.pass(40 * SECOND);
  // The id is sent as text here, and the order still finds the army.
  play.send({ action: 'world.recall', id: String(first.id) });
  const back = own(play.see())[0]!;
  expect(back).toMatchObject({ phase: 'return', due: play.env.now + 40 * SECOND });
  play.pass(10 * SECOND);
  // The same sector may be chosen again because the army is on its way home. The revision keeps an
  // order from acting on an outdated picture of the army: 7 is refused, the present one is
  // accepted and then rises from 1 to 2.
  const order = { action: 'world.redirect', id: first.id, sector, plan, requireTrail: false };
  expect(play.send({ ...order, revision: 7 })).toHaveProperty('refused');
  expect(play.send({ ...order, revision: back.revision })).toEqual({ done: true });
  const again = own(play.see())[0]!;
  // Measured from the point in the snapshot, which is rounded to a tenth of a unit. The order
  // works out its travel time from that same rounded point, so both results round up to the same
  // second.
  const rest = Math.hypot(center(sector).x - again.from!.x, center(sector).y - again.from!.y);
  expect(again).toMatchObject({ phase: 'out', revision: 2, travel: (30 + Math.ceil(rest)) * SECOND });
});

it('a rally leaves after three minutes and arrives together; its leader can call it off', () => {
  const play = rivals();
  const { world } = scene(play);
  enter(world, commander(play, zoe), world.commanders[commander(play, play.maud)]!.alliance);
  const { sector } = target(play, play.maud);
  const call = { action: 'world.rally', sector, count: 10, plan, requireTrail: false };
  play.send(call);
  const rally = play.see(zoe).world!.rallies[0]!;
  expect(rally).toMatchObject({ sector, joined: false, participants: 1 });
  // Nobody else learns of the target before they march.
  const noor = person(3, 'Noor');
  play.send({ action: 'join', world: 1 }, noor);
  const gathering = (actor: Actor) => play.see(actor).world!.armies.filter(({ phase }) => phase === 'rally').length;
  expect([gathering(zoe), gathering(noor)]).toEqual([1, 0]);
  const answer = { action: 'world.joinRally', id: rally.id, count: 12, plan, requireTrail: false };
  expect(play.send(answer, zoe)).toEqual({ done: true });
  expect(play.send(answer, zoe)).toHaveProperty('refused');
  play.pass(3 * MINUTE);
  const [mine, hers] = [own(play.see())[0], own(play.see(zoe))[0]];
  // Two armies from two homes share one departure and one arrival. They stay separate armies all
  // the same: the battle lists 10 and 12 soldiers, not 22.
  expect([mine!.phase, mine!.depart, mine!.due]).toEqual(['out', hers!.depart, hers!.due]);
  play.pass(mine!.travel + MINUTE);
  expect(play.see().world!.battles![0]).toMatchObject({ won: true, attack: [{ count: 10 }, { count: 12 }] });

  // The land is theirs now: Zoé calls for company, then calls it off.
  play.send(call, zoe);
  const { id } = play.see().world!.rallies[0]!;
  play.send({ ...answer, id, count: 5 });
  // One army is the garrison of the captured land, the other waits in the rally. When the caller
  // leaves, the whole rally ends, Maud's part included, and just the garrison remains.
  expect(own(play.see())).toHaveLength(2);
  expect(play.send({ action: 'world.leaveRally', id }, zoe)).toEqual({ done: true });
  expect([play.see().world!.rallies, own(play.see()).length]).toEqual([[], 1]);
  expect(play.see().world!.reports![0]!.text).toMatch(/^Rassemblement annulé .* Zoé renonce\.$/);

  // Friends hear of each caller once an hour.
  play.send(call, zoe);
  play.send({ action: 'world.leaveRally', id: play.see().world!.rallies[0]!.id }, zoe);
  const { rows } = play.see().social!.rooms.find(({ key }) => key === 'alliance')!;
  // Takes the caller's name out of each message that matches and drops the rest. Zoé has called
  // twice within the hour, yet her name comes up once.
  const calls = rows.flatMap(({ text }) => /^(.*) rassemble l’alliance/.exec(text)?.[1] ?? []);
  expect(calls).toEqual(['Maud', 'Zoé']);
  play.send({ action: 'world.help', player: commander(play, play.maud) }, zoe);
  expect(play.see().world!.reports![0]!.text).toMatch(/^Zoé t’offre/);

  // They came together at the pace of the farther one; each goes home at their own.
  for (const actor of [play.maud, zoe]) {
    play.send({ action: 'world.recall', id: own(play.see(actor))[0]!.id }, actor);
    const { phase, depart, due } = own(play.see(actor))[0]!;
    // Worked out anew from each commander's home, since the way out, equal for both, would be the
    // wrong measure.
    const way = marchSeconds(homeOf(world.commanders[commander(play, actor)]!), center(sector), false);
    expect([phase, due - depart]).toEqual(['return', way * SECOND]);
  }
});

it('friends of a land’s holder are warned of every army, also of one that changes its target or left with a rally', () => {
  const play = rivals();
  const { world } = scene(play);
  const { sector } = target(play, play.maud);
  const order = { plan, requireTrail: false };
  // An alarm is a scheduled moment with the army as its target, so the set holds the numbers of
  // the armies that somebody is warned of.
  const warned = () => new Set(list(world, 'moments').flatMap(({ kind, target: id }) => (kind === 'alarm' ? id : [])));
  play.send({ action: 'world.march', ...order, sector, count: 5 });
  const [first] = own(play.see()) as [WorldArmy];
  expect(warned()).toEqual(new Set());

  const open = list(world, 'lands').find(
    ({ id }) => id !== sector && play.see().social!.territories![id - 1]!.available,
  )!;
  // The land is picked while it is open and neutral, then given to alliance 1. The army that
  // alarmed nobody on its way to a neutral land does so once it is redirected here.
  hand(world, open.id, 1, 0);
  play.send({ action: 'world.redirect', ...order, id: first.id, revision: 1, sector: open.id });
  expect(warned()).toEqual(new Set([first.id]));
  play.send({ action: 'world.rally', ...order, sector: open.id, count: 5 });
  play.pass(3 * MINUTE);
  const rallied = own(play.see()).find(({ id }) => id !== first.id)!;
  expect(warned()).toContain(rallied.id);
});

it('the whole world hears who takes the capital', () => {
  const play = rivals();
  const { world } = scene(play);
  play.pass(5 * DAY);
  // With 25 sectors to a row, 238 lies one row before the capital, 263, and 262 right beside it,
  // so Maud's alliance touches it. The capital itself is then set back to nobody, whatever the
  // five days have brought.
  for (const id of [238, 262]) hand(world, id, world.commanders[commander(play, play.maud)]!.alliance, 0);
  hand(world, 263, 0, 0);
  const order = { action: 'world.march', sector: 263, count: 50, plan, requireTrail: false };
  expect(play.send(order)).toEqual({ done: true });
  play.pass(own(play.see())[0]!.travel + MINUTE);
  const heard = play.see(zoe).social!.rooms.find(({ key }) => key === 'system')!;
  expect(heard.rows.at(-1)!.text).toBe('La capitale change de mains · Lanternes. Maud gouverne le monde.');
});

/** Orders at random, most of them possible. */
function anything(play: Play, actor: Actor, draw: (n: number) => number): void {
  const s = play.see(actor);
  const armies = own(s);
  // Without armies this finds nothing, and the id falls back to 0. Ids of orders start at 1, so
  // such a recall or redirect is refused.
  const army = armies[draw(armies.length || 1)];
  const open = s.social!.territories!.filter(({ available, owner }) => available || owner === s.social!.alliance?.id);
  const sector = open.length ? open[draw(open.length)]!.id : 1 + draw(500);
  const orders = ['balance', 'rush', 'guard', 'flank'];
  const dispatch = { sector, count: 5 + draw(25), plan: [0, 0, 0].map(() => orders[draw(4)]), requireTrail: false };
  const rally = s.world!.rallies[0]?.id ?? 0;
  const id = army?.id ?? 0;
  // A march stands twice among the eight requests and is therefore drawn a quarter of the time.
  // All eight are built at each call, so the draws inside them happen even for those that are not
  // sent.
  const requests = [
    { action: 'world.march', ...dispatch },
    { action: 'world.march', ...dispatch },
    { action: 'world.rally', ...dispatch },
    { action: 'world.joinRally', ...dispatch, id: rally },
    { action: 'world.leaveRally', id: rally },
    { action: 'world.recall', id },
    { action: 'world.redirect', ...dispatch, id, revision: army?.revision ?? 0 },
    { action: 'world.move', sector: 1 + draw(500) },
  ];
  play.send(requests[draw(requests.length)]!, actor);
}

it('every soldier is home or accounted for, through two weeks of war', () => {
  const play = rivals();
  const { world } = scene(play);
  // A fixed start gives the same war at each run, so a failure can be repeated. The product is cut
  // to 32 bits and made unsigned, and dividing by 2 ** 32 keeps the result below n. The first
  // state is 1,025,555,898, about 0.24 of the range: draw(2) gives 0, and Maud acts first.
  let state = 7;
  const draw = (n: number): number => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * n);
  };
  const people = [play.maud, zoe].map((actor) => commander(play, actor));
  const out = (player: number): number =>
    list(world, 'armies').reduce((sum, army) => sum + (army.player === player ? army.lent.count : 0), 0);
  const count = (): void => {
    // Soldiers at home and those lent to armies are stored in different places, and each order
    // moves some from one to the other. A sum other than 60 means that some were lost or counted
    // twice. Simulated commanders keep their number away in the purse, which must agree with their
    // armies too.
    for (const id of people) expect(world.cities[id]!.note.free + out(id)).toBe(60);
    for (const { id, behaviour } of list(world, 'commanders'))
      if (behaviour) expect(world.purses[id]!.away).toBe(out(id));
  };
  let sieges = 0;
  for (let step = 0; step < 350; step++) {
    anything(play, draw(2) ? zoe : play.maud, draw);
    // From 0 to 119 minutes pass, 59.5 on average: 350 steps make about 20,800 minutes, a little
    // over 14 days.
    play.pass(draw(120) * MINUTE);
    sieges = Math.max(sieges, world.about[1]!.ids.sieges ?? 0);
    if (step % 25 === 0) count();
  }
  count();
  // If every order had been refused, the counts of soldiers would hold as well. This makes sure
  // that the random orders led to a real war.
  expect(sieges).toBeGreaterThan(50);
  for (const actor of [play.maud, zoe]) {
    // Armies already on their way home refuse the recall, which does no harm: the two hours that
    // follow bring them back too.
    for (const { id } of own(play.see(actor))) play.send({ action: 'world.recall', id }, actor);
  }
  play.pass(2 * HOUR);
  for (const id of people) expect(world.cities[id]!.note.free).toBe(60);
});

it('nobody loses their last lands while they sleep', () => {
  const play = rivals();
  const { world } = scene(play);
  const mine = world.commanders[commander(play, play.maud)]!.alliance;
  // The first four neutral lands, dated 0, have no fresh capture to protect them. Maud sends no
  // order for two weeks, so nothing that she does keeps them hers.
  for (const { id } of list(world, 'lands')
    .filter(({ owner }) => !owner)
    .slice(0, 4))
    hand(world, id, mine, 0);
  play.pass(14 * DAY);
  // Whoever joined them meanwhile may have taken more.
  expect(list(world, 'lands').filter(({ owner }) => owner === mine).length).toBeGreaterThanOrEqual(4);
});

it('an army whose arrival failed gets there with the next hour', () => {
  const play = rivals();
  const { sector, seconds } = target(play, play.maud);
  play.send({ action: 'world.march', sector, count: 20, plan, requireTrail: false });
  const faults: string[] = [];
  play.env.fault = (_error, where) => faults.push(where);
  const lands = scene(play).world.lands as Record<number, unknown>;
  const land = lands[sector];
  // Without the row of its land the arrival fails and goes to the fault handler instead of
  // stopping the clock. The row is put back right after that moment, so nothing else runs into the
  // gap.
  delete lands[sector];
  play.pass(seconds * SECOND);
  lands[sector] = land;
  expect(faults).toEqual(['moment arrival']);
  expect(own(play.see())[0]!.phase).toBe('out');
  // The army is overdue and still out, with no arrival planned for it. The next hour schedules
  // that moment again, and the two extra minutes leave room for the siege. A second fault would
  // show that the retry had failed as well.
  play.pass(HOUR + 2 * MINUTE);
  expect(own(play.see())[0]!.phase).toBe('guard');
  expect(faults).toHaveLength(1);
});

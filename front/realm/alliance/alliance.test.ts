/*
 * Plays the alliance rules of a small test world through the same actions players send, and reads
 * the results from the snapshots that each of them sees. Each test starts from a new `society()`,
 * then goes on with `does` for what must be accepted and `refused` for what must be turned down
 * without a trace. What would take days or a fortune to reach is written straight into the world
 * with `edit`, `hand` and `insert`, while `pass` moves the clock for rules that run over time.
 * Order matters throughout, since many expectations depend on waits, daily limits and who acted
 * last. Most refusals are matched by a fragment of their French text.
 */
import { expect, it } from 'vitest';
import type { ActionRequest, StateSnapshot } from '../../snapshot.ts';
import { CAPITAL } from '../../ground/geometry.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { type Play, person, testRealm } from '../fixture.ts';
import { hand } from '../map/territories.ts';
import { edit, game, insert, list, takeChanges, type World } from '../record.ts';
import { alarms } from '../../social/rules.ts';
import type { Actor } from '../subject.ts';
import * as alliances from './alliances.ts';
import { leader, members } from './alliances.ts';
import * as treasury from './treasury.ts';

const zoe = person(2, 'Zoé');
const noor = person(3, 'Noor');

interface Society extends Play {
  world: World;
  id: (actor: Actor) => number;
  /** Must be accepted. */
  does: (actor: Actor, action: string, fields?: object) => void;
  refused: (actor: Actor, action: string, fields?: object) => string;
}

/** Maud leads the Lanternes, Zoé has joined her, Noor leads the Givre; nobody else is about. */
function society(): Society {
  const play = testRealm();
  const world = play.realm.worlds[1]!;
  const send = (actor: Actor, action: string, fields: object = {}) =>
    play.send({ action, ...fields } as ActionRequest, actor);
  const party: Society = {
    ...play,
    world,
    id: (actor) => play.see(actor).player!.id,
    does: (actor, action, fields) => expect(send(actor, action, fields), action).toEqual({ done: true }),
    // Empties the record of changes first, so that what is left after the action can only come
    // from it. A refusal that had already written something therefore fails here. An action that
    // is accepted without changes gives '', which callers can tell from a reason.
    refused(actor, action, fields) {
      takeChanges(play.realm);
      const answer = send(actor, action, fields);
      expect(takeChanges(play.realm), action).toEqual([]);
      return 'refused' in answer ? answer.refused : '';
    },
  };
  const { does, id } = party;
  for (const actor of [zoe, noor]) does(actor, 'join', { world: 1 });
  does(play.maud, 'social.create', { name: 'Les Lanternes' });
  does(noor, 'social.create', { name: 'Le Givre' });
  // Written in lower case on purpose: the invitation has to find Zoé all the same.
  does(play.maud, 'social.invite', { target: 'zoé' });
  does(zoe, 'social.join', { id: mine(play.see()) });
  // Comes after the founding, so that whatever was paid before doesn't matter and everybody starts
  // the test with the same 9000.
  for (const actor of [play.maud, zoe, noor]) edit(world, 'purses', id(actor)).gold = 9000;
  return party;
}

/**
 * Throws for whoever has no alliance, so it has to be read before a leave or an exclusion.
 */
const mine = ({ social }: StateSnapshot): number => social!.alliance!.id;

it('a member without the right changes nothing, whatever is sent', () => {
  const play = society();
  const { maud, world, see, id, does, refused } = play;
  const own = mine(see());
  const foreign = mine(see(noor));
  // A simulated commander without an alliance, so that inviting, accepting or rejecting them fails
  // for want of the right and not for want of a target.
  const free = list(world, 'commanders').find(({ behaviour, alliance }) => behaviour && !alliance)!;
  hand(world, 30, own, 0);
  // With gold in the treasury and an event planned, the refusals below can't simply come from an
  // empty treasury or a missing event.
  does(maud, 'social.donate', { amount: 5000 });
  does(maud, 'social.event', { title: 'Garder le gué', sector: 30, hours: 2 });
  const event = see().social!.alliance!.events[0]!;
  // Rank 1 for each right: if Zoé could save this charter, she would give herself all she is
  // refused here.
  const charter = { tag: 'X', badge: '', description: '', welcome: '', color: '', manage: 1, spend: 1, plan: 1 };
  const attempts: [string, object][] = [
    ['social.upgrade', {}],
    ['social.research', { kind: 'Métal' }],
    ['social.stabilize', {}],
    ['social.fortify', { id: 30 }],
    ['social.build', {}],
    ['social.event', { title: 'x', sector: 1, hours: 1 }],
    ['social.cancel', { id: event.id }],
    ['social.invite', { target: free.name }],
    ['social.accept', { id: free.id }],
    ['social.reject', { id: free.id }],
    ['social.treaty', { id: foreign, kind: 'pact' }],
    ['social.rank', { id: id(zoe), rank: 5 }],
    ['social.rank', { id: id(maud), rank: 1 }],
    ['social.kick', { id: id(maud) }],
    ['social.kick', { id: id(noor) }],
    ['social.profile', charter],
    ['social.fill', {}],
    ['social.succeed', {}],
    ['social.create', { name: 'Encore une' }],
    ['social.join', { id: foreign }],
    ['social.objective', { sector: 30, notice: 'x' }],
    ['social.appoint', { target: 'Zoé', role: 'x' }],
    ['social.boost', {}],
    ['social.claim', { id: 31 }],
  ];
  // Zoé joined at rank 1. `refused` also checks after each attempt that nothing was recorded, so a
  // message alone is not enough.
  for (const [action, fields] of attempts) expect(refused(zoe, action, fields), action).not.toBe('');
  // The same for a stranger, on what belongs to others.
  expect(refused(noor, 'social.rsvp', { id: event.id })).toMatch('n’existe plus');
  expect(refused(noor, 'social.fortify', { id: 30 })).toMatch('pas à ton alliance');
  // A leader can do most of it.
  does(maud, 'social.profile', { ...charter, manage: 4, spend: 4, plan: 3, color: '' });
  // The empty colour sent just before must still leave a valid one in the list: # and six
  // hexadecimal digits.
  expect(see().social!.alliances.find((entry) => entry.id === own)!.color).toMatch(/^#[0-9a-f]{6}$/);
  expect(refused(maud, 'social.profile', { ...charter, color: 'red;x:url(//a)' })).toMatch('couleur');
  // Not even the leader can lower their own rank, which would leave nobody of rank 5 for `leader`
  // to find.
  expect(refused(maud, 'social.rank', { id: id(maud), rank: 1 })).not.toBe('');
});

it('an absent leader is replaced by the highest member who plays and has been there as long', () => {
  const { maud, world, see, does, refused, id } = society();
  const ada = person(9, 'Ada');
  does(ada, 'join', { world: 1 });
  does(ada, 'social.join', { id: mine(see()) });
  does(maud, 'social.rank', { id: id(ada), rank: 4 });
  // One day more than the 14 that both the leader's absence and the heir's membership are measured
  // by.
  const long = see().now - 15 * DAY;
  const settle = (actor: Actor) => (edit(world, 'standings', id(actor)).since = long);
  // What the snapshot gives as the obstacle; it has to be the same sentence as the refusal of the
  // action, and '' when nothing stands in the way.
  const blocked = () => see(zoe).social!.alliance!.successionBlock;
  // Only the purse looks old so far. `lastSeen` takes the later of purse and city, so Maud still
  // counts as playing until the city is set back as well.
  edit(world, 'purses', id(maud)).seen = long;
  // Whoever only builds up the city plays, too.
  expect(refused(zoe, 'social.succeed')).toMatch('14 derniers jours');
  edit(world, 'cities', id(maud)).at = long;
  for (const newcomer of [zoe, ada]) expect(refused(newcomer, 'social.succeed')).toMatch('demande 14 jours');
  // Zoé alone has been there long enough now, so Ada's rank 4 doesn't hold her up until Ada is
  // settled too.
  settle(zoe);
  expect(blocked()).toBe('');
  settle(ada);
  expect(refused(zoe, 'social.succeed')).toBe(blocked());
  expect(blocked()).toMatch('Ada a un rang plus élevé');
  // Nor does whoever has only waited come before others of the same rank.
  does(maud, 'social.rank', { id: id(ada), rank: 1 });
  // Giving Ada a rank was a deed of Maud's and made her present again, so her absence has to be
  // restored.
  edit(world, 'purses', id(maud)).seen = long;
  edit(world, 'standings', id(ada)).points = 1000;
  expect(refused(zoe, 'social.succeed')).toBe('Ada a plus de points et passe d’abord.');
  // A member who has only just come holds up nobody, not even with 1000 points.
  edit(world, 'standings', id(ada)).since = see().now;
  expect(blocked()).toBe('');
  // Ada is a member of long standing again and still has more points, so only Zoé's donation can
  // clear the way.
  edit(world, 'standings', id(ada)).since = 0;
  // Old merits hold up nobody who does something now.
  does(zoe, 'social.donate', { amount: 100 });
  does(zoe, 'social.succeed');
  // The command changes hands without anybody leaving: Zoé gets rank 5 and Maud goes down to rank
  // 4, which she is told in a report.
  expect(see(zoe).social!.alliance!.rank).toBe(5);
  expect(see().world!.reports![0]!.text).toBe('Zoé te donne le rang R4 dans l’alliance.');
});

it('an officer excludes three members a day and any number of newcomers, and the officers hear how many', () => {
  const { maud, world, see, does, refused, id, pass } = society();
  const own = mine(see());
  does(maud, 'social.rank', { id: id(zoe), rank: 4 });
  // Goes on to the next full hour, for example by 40 minutes at 20 past, so that the exclusions
  // start at a known point of the hour.
  pass(HOUR - (see().now % HOUR));
  const people = Array.from({ length: 7 }, (_, n) => person(10 + n, `Membre ${'ABCDEFG'[n]}`));
  for (const [n, one] of people.entries()) {
    does(one, 'join', { world: 1 });
    does(one, 'social.join', { id: own });
    // The first five count as members of two days; the last two stay newcomers, whose exclusion is
    // not counted.
    if (n < 5) edit(world, 'standings', id(one)).since = see().now - 2 * DAY;
  }
  does(maud, 'social.fill');
  const heard = () =>
    see()
      .social!.rooms.find(({ key }) => key === 'officers')!
      .rows.map(({ text }) => text);
  const last = (actor = people[3]!) => ({ id: id(actor) });
  // Uses up Zoé's three for the day. The fourth established member is refused, and the message
  // names the leader who may still do it.
  for (const one of people.slice(0, 3)) does(zoe, 'social.kick', last(one));
  expect(refused(zoe, 'social.kick', last())).toBe('Au-delà de trois membres par jour, la décision revient à Maud.');
  const recruit = members(world, own).find(({ account }) => !account)!;
  // Two newcomers and a simulated member go beyond the limit without a refusal. The officers' line
  // counts them all the same: 3 + 2 + 1 = 6, in one line.
  for (const other of [id(people[5]!), id(people[6]!), recruit.id]) does(zoe, 'social.kick', { id: other });
  expect(heard()).toEqual(['Zoé exclut 6 membres.']);
  // The limit doesn't bind the leader, and this exclusion adds nothing to Zoé's count.
  does(maud, 'social.kick', last());
  pass(DAY);
  does(zoe, 'social.kick', last(people[4]));
  // A day later the allowance is new, and so is the line: it starts at 1 instead of raising the
  // old one to 7.
  expect(heard()).toEqual(['Zoé exclut 6 membres.', 'Zoé exclut 1 membre.']);
});

it('members hear of operations, of a new announcement and of their rank, by whom and once', () => {
  const { maud, see, does, refused, id, pass } = society();
  const heard = () =>
    see(zoe)
      .social!.rooms.find(({ key }) => key === 'alliance')!
      .rows.map(({ text }) => text);
  const calls = () => alarms(see(zoe).social!, see().now);
  const plan = { title: 'Des mots qui blessent', sector: 30, hours: 3 };
  does(maud, 'social.event', plan);
  does(maud, 'social.event', { ...plan, hours: 2 });
  expect(heard()).toEqual([3, 2].map((hours) => `Maud prépare une opération au secteur 30, dans ${hours} h.`));
  // Events come by their time and not by when they were planned: the one in 2 hours was sent
  // second and stands first.
  const [soon, late] = see().social!.alliance!.events;
  pass(HOUR - MINUTE);
  // Zoé has to sign up to be called. After 59 minutes there are 61 left before the event and no
  // alarm; one minute later there are 60, and it counts.
  does(zoe, 'social.rsvp', { id: soon!.id });
  expect(calls()).toBe(0);
  pass(MINUTE);
  expect(calls()).toBe(1);
  does(maud, 'social.cancel', { id: late!.id });
  // The time left is worked out when the line is written: planned for 3 hours and cancelled after
  // one, the operation is announced as due in 2.
  expect(heard().slice(-2)).toEqual([
    'Maud prépare une opération au secteur 30, dans 2 h.',
    'Maud annule l’opération au secteur 30, prévue dans 2 h.',
  ]);
  pass(HOUR);
  expect(calls()).toBe(0);
  // Six within the hour are accepted and the seventh has to wait. The two from the start are two
  // hours old and no longer count.
  for (let n = 1; n <= 6; n++) does(maud, 'social.event', { ...plan, sector: n });
  expect(refused(maud, 'social.event', plan)).toMatch('Encore 60 min');

  const { settings } = see().social!.alliance!;
  // The snapshot's settings are sent back in the form an action takes, where '' stands for an open
  // door and for an unchanged colour.
  const charter = { ...settings, closed: '', color: '' };
  for (const welcome of ['Des mots', 'Des mots', 'D’autres mots'])
    does(maud, 'social.profile', { ...charter, welcome });
  // Three savings, of which the second changes nothing and the third follows at once, make a
  // single line.
  expect(heard().filter((text) => text.includes('annonce'))).toEqual(['Maud change l’annonce interne de l’alliance.']);
  // The steps to 3 and to 4 and the repeated 4 leave Zoé one report, which carries the last rank.
  for (const rank of [3, 4, 4]) does(maud, 'social.rank', { id: id(zoe), rank });
  expect(see(zoe).world!.reports!.map(({ text }) => text)).toEqual(['Maud te donne le rang R4 dans l’alliance.']);
});

it('the journal says who has decided for all, and levels or relations that follow each other take one line', () => {
  const { maud, world, see, id, does } = society();
  const [own, other] = [mine(see()), mine(see(noor))];
  hand(world, 30, own, 0);
  // Rank 4 is what a new alliance asks for managing and spending, so Zoé can act beside Maud
  // below.
  does(maud, 'social.rank', { id: id(zoe), rank: 4 });
  does(maud, 'social.donate', { amount: 7000 });
  // From level 1, Maud's two steps share a line that ends at 3. Zoé's step to 4 gets its own,
  // because another person decided it.
  for (const actor of [maud, maud, zoe]) does(actor, 'social.upgrade');
  does(zoe, 'social.fortify', { id: 30 });
  does(zoe, 'social.build');
  for (const kind of ['pact', 'truce', 'war']) {
    // Noor speaks first each time, so her new word no longer matches Zoé's old one and the
    // relation falls back to neutral until Zoé answers. That is why the line about neutrality
    // names nobody, and why six declarations end up as two lines.
    does(noor, 'social.treaty', { id: own, kind });
    does(zoe, 'social.treaty', { id: other, kind });
  }
  edit(world, 'alliances', own).settings.closed = true;
  const paul = person(9, 'Paul');
  does(paul, 'join', { world: 1 });
  does(paul, 'social.apply', { id: own });
  does(zoe, 'social.accept', { id: id(paul) });
  const told = see().social!.alliance!.reports.map(({ text }) => text);
  // The latest comes first.
  expect(told.slice(0, 7)).toEqual([
    'Zoé admet Paul',
    'Zoé · Guerre · Le Givre',
    'Neutralité · Le Givre',
    'Zoé · Relais saisonnier · chantier 1 ouvert',
    'Zoé · Fortifications du secteur 30 · niveau 1',
    'Zoé · Quartier général · niveau 4',
    'Maud · Quartier général · niveau 3',
  ]);
});

it('no alliance passes for another one, and an emblem’s joined emoji stay whole', () => {
  const { maud, see, does, refused } = society();
  does(noor, 'social.leave', {});
  const alone = person(9, 'Paul');
  does(alone, 'join', { world: 1 });
  // The imitations use letters of another alphabet that look alike, a blank that is no ordinary
  // space, or a digit in place of a letter. The others borrow a name that speaks for the game
  // itself. All get the same answer as a name in use.
  for (const name of ['Lеs Lаnternes', 'Les⠀Lanternes', 'Tarr0wen', 'Support Tarrowen', 'Modération']) {
    expect(refused(alone, 'social.create', { name })).toMatch('déjà ce nom');
  }
  // Blank characters and digits alone make no name: at least one letter is needed.
  expect(refused(alone, 'social.create', { name: 'ㅤㅤ 12' })).toMatch('une lettre');
  does(alone, 'social.create', { name: 'La Brume' });

  const { tag } = see(alone).social!.alliance!.settings;
  const charter = { tag, badge: '', description: '', welcome: '', color: '', manage: 4, spend: 4, plan: 3 };
  // The first is Paul's own tag with an invisible character behind it, which must not make it a
  // different one.
  for (const known of [`${tag}​`, 'TARROW', 'Admin']) {
    expect(refused(maud, 'social.profile', { ...charter, tag: known })).toMatch('déjà ce sigle');
  }
  for (const badge of ['❤️‍🔥', '🏳️‍🌈', '👩🏽‍🚀']) {
    // The invisible joiner holds these emoji together and must survive in them. Between two plain
    // letters it has no such use, and the stored text has a space there.
    does(maud, 'social.profile', { ...charter, tag: 'Lan', badge, welcome: `a‍b ${badge}` });
    expect(see().social!.alliance!.settings).toMatchObject({ badge, welcome: `a b ${badge}` });
  }
});

it('an alliance that takes its invitation back cannot ring again the same day, yet the door is open', () => {
  const { maud, see, does, refused, id, pass } = society();
  const alone = person(9, 'Paul');
  does(alone, 'join', { world: 1 });
  does(maud, 'social.invite', { target: 'Paul' });
  // The same action serves to refuse an application and, as here, to take back an invitation.
  does(maud, 'social.reject', { id: id(alone) });
  expect(refused(maud, 'social.invite', { target: 'Paul' })).toMatch('demain');
  pass(DAY + HOUR);
  does(maud, 'social.invite', { target: 'Paul' });
  does(maud, 'social.reject', { id: id(alone) });
  // Taking back an invitation is no exclusion: Paul can still join an open alliance like anybody
  // else.
  does(alone, 'social.join', { id: mine(see()) });
});

it('an exclusion and a refused application close this alliance’s door for a day, and no other one', () => {
  const { maud, see, does, refused, id, pass } = society();
  const [own, other] = [mine(see()), mine(see(noor))];
  const charter = { tag: 'LAN', badge: '', description: '', welcome: '', color: '', manage: 4, spend: 4, plan: 3 };
  const alone = person(9, 'Paul');
  does(alone, 'join', { world: 1 });
  does(maud, 'social.kick', { id: id(zoe) });
  expect(refused(zoe, 'social.join', { id: own })).toMatch('encore 24 h');
  does(zoe, 'social.join', { id: other });
  does(zoe, 'social.leave');
  // Longer than the hour that follows any leave, so the only wait left is that of the exclusion:
  // 24 − 2 = 22 hours.
  pass(2 * HOUR);
  expect(refused(zoe, 'social.join', { id: own })).toMatch('encore 22 h');
  // A closed alliance is entered by application instead of joining; the same 22 hours must hold on
  // that way too.
  does(maud, 'social.profile', { ...charter, closed: 'on' });
  expect(refused(zoe, 'social.apply', { id: own })).toMatch('encore 22 h');
  does(alone, 'social.apply', { id: own });
  does(maud, 'social.reject', { id: id(alone) });
  expect(refused(alone, 'social.apply', { id: own })).toMatch('encore 24 h');
  // Nobody reads it in a list, and a change of mind is an invitation.
  expect(see().social!.alliance!.requests).toEqual([]);
  expect(see(zoe).social!.alliances.find((entry) => entry.id === own)!.request).toBe('');
  // An invitation lifts the wait at once, although Zoé's 24 hours are not over.
  does(maud, 'social.invite', { target: 'Zoé' });
  does(zoe, 'social.join', { id: own });
  pass(DAY);
  does(alone, 'social.apply', { id: own });
});

it('an exclusion that is taken back within a day costs nothing, unless another alliance came between', () => {
  const { maud, see, does, id, pass } = society();
  const [own, other] = [mine(see()), mine(see(noor))];
  const ada = person(9, 'Ada');
  does(ada, 'join', { world: 1 });
  does(ada, 'social.join', { id: own });
  for (const officer of [ada, zoe]) does(maud, 'social.rank', { id: id(officer), rank: 4 });
  // These 100 gold are the weight of 10 that the cases below keep or lose.
  does(zoe, 'social.donate', { amount: 100 });
  const exclude = () => does(maud, 'social.kick', { id: id(zoe) });
  // Invites Zoé, takes the invitation back if asked, and lets her join an hour later; answers the
  // rank and weight she comes back with. The hour also covers the wait after she has left another
  // alliance.
  const returns = (host: Actor, isTakenBack = false) => {
    does(host, 'social.invite', { target: 'Zoé' });
    if (isTakenBack) does(host, 'social.reject', { id: id(zoe) });
    pass(HOUR);
    does(zoe, 'social.join', { id: own });
    const { rank, weight } = see().social!.alliance!.members.find((member) => member.id === id(zoe))!;
    return [rank, weight];
  };
  exclude();
  // The invitation falls a minute before the day is over and the return nearly an hour after it.
  // Rank and weight come back, so it is the invitation that has to be in time.
  pass(DAY - MINUTE);
  expect(returns(maud)).toEqual([4, 10]);
  // No officer gives back what only the leader can.
  exclude();
  expect(returns(ada)).toEqual([1, 10]);
  does(maud, 'social.rank', { id: id(zoe), rank: 4 });
  exclude();
  // With the leader's invitation withdrawn, Zoé enters by the open door: her weight stays, her
  // rank doesn't.
  expect(returns(maud, true)).toEqual([1, 10]);
  exclude();
  // Even a short stay elsewhere ends the claim, and the weight falls to 0.
  does(zoe, 'social.join', { id: other });
  does(zoe, 'social.leave');
  expect(returns(maud)).toEqual([1, 0]);
  // Earns weight anew, or the last case could not show that a full day takes it away.
  does(zoe, 'social.donate', { amount: 100 });
  exclude();
  pass(DAY);
  expect(returns(maud)).toEqual([1, 0]);
});

it('accounts made for it fill no treasury: the first day’s gold stays at home', () => {
  const { see, does, refused, world, id, pass } = society();
  const alone = person(9, 'Paul');
  does(alone, 'join', { world: 1 });
  does(alone, 'social.join', { id: mine(see()) });
  expect(refused(alone, 'social.donate', { amount: 1 })).toMatch('garde 100 or');
  // On the first day 100 gold have to stay in the purse, so of a purse raised by 50 those 50 can
  // go. A day later the 100 may follow.
  edit(world, 'purses', id(alone)).gold += 50;
  does(alone, 'social.donate', { amount: 50 });
  pass(DAY);
  does(alone, 'social.donate', { amount: 100 });
});

it('an hour’s income: half in equal parts, thirty percent by contribution, the rest for the treasury', () => {
  const { maud, world, see, id, does, pass } = society();
  const own = mine(see());
  // Just past the full hour, so that passing one hour brings exactly one payment.
  pass(HOUR - (see().now % HOUR) + 1);
  for (const sector of [28, 33, 73]) hand(world, sector, own, 0);
  edit(world, 'alliances', own).level = 20;
  // 30 and 10 make shares of three quarters and one quarter in the part paid by contribution.
  does(maud, 'social.donate', { amount: 30 });
  does(zoe, 'social.donate', { amount: 10 });
  const before = [maud, zoe].map((actor) => world.purses[id(actor)]!.gold);
  const { gold } = see().social!.alliance!;
  pass(HOUR);
  // Read afterwards, for the hour begins with the infection's own move.
  const { rate } = see().social!.alliance!;
  const gains = [maud, zoe].map((actor, i) => world.purses[id(actor)]!.gold - before[i]!);
  const share = (part: number): number => Math.floor(rate * part);
  // Each part is rounded down by itself. At a rate of 100, Maud would get 25 + 22 and Zoé 25 + 7,
  // and the treasury would keep the other 21, fractions included.
  expect(gains).toEqual([share(0.25) + share(0.3 * 0.75), share(0.25) + share(0.3 * 0.25)]);
  expect(see().social!.alliance!.gold).toBe(gold + rate - gains[0]! - gains[1]!);
  const { income } = see(zoe).social!.alliance!;
  // Zoé finds only her own payment among those that name a player.
  expect(income!.recent.filter(({ player, kind }) => player && kind === 'or')).toMatchObject([
    { player: id(zoe), equalPay: share(0.25), bonus: share(0.3 * 0.25) },
  ]);
  // What is too little for everybody waits until there is a unit for each.
  edit(world, 'alliances', own).level = 1;
  pass(HOUR);
  const units = (): number => see(zoe).social!.inventory.reduce((sum, { amount }) => sum + amount, 0);
  const held = units();
  pass(6 * HOUR);
  expect(units()).toBeGreaterThan(held);
  // A week without a useful deed, and all of it goes to the treasury.
  pass(8 * DAY);
  // Read after the eight days, so that it shows what the next two hours bring: nothing.
  const rest = world.purses[id(zoe)]!.gold;
  pass(2 * HOUR);
  expect(world.purses[id(zoe)]!.gold).toBe(rest);
});

it('help moves 25 gold once a day, and nobody earns points by sending it back', () => {
  const { maud, see, id, does, refused, pass } = society();
  const points = (actor: Actor): number =>
    see(actor).social!.alliance!.members.find((member) => member.id === id(actor))!.points;
  does(zoe, 'social.ask');
  expect(refused(zoe, 'social.ask')).toMatch('aujourd’hui');
  expect(refused(zoe, 'social.help', { id: id(zoe) })).toMatch('autre membre');
  does(maud, 'social.help', { id: id(zoe) });
  expect(refused(maud, 'social.help', { id: id(zoe) })).toMatch('déjà');
  expect(points(maud)).toBe(5);
  does(maud, 'social.ask');
  does(zoe, 'social.help', { id: id(maud) });
  // Maud earned 5 for helping first. Zoé's help in the other direction is accepted but earns 0, or
  // two members could pass the same gold back and forth for points.
  expect(points(zoe)).toBe(0);
  pass(DAY);
  does(zoe, 'social.ask');
});

it('the relay takes a team of each member every six hours, and closes with the season', () => {
  const { maud, realm, env, world, see, does, refused, pass } = society();
  const relay = () => see().social!.alliance!.relay;
  does(maud, 'social.donate', { amount: 1000 });
  does(maud, 'social.build');
  expect(refused(maud, 'social.build')).toMatch('déjà ouvert');
  for (const actor of [maud, zoe]) does(actor, 'social.work');
  expect(refused(zoe, 'social.work')).toMatch('pas encore prête');
  expect(relay()).toMatchObject({ level: 0, required: 3, work: 2 });
  pass(6 * HOUR);
  // `required` is 0 once the stage is done, and a team is sent only if it is still needed.
  if (relay().required) does(zoe, 'social.work');
  expect(relay()).toMatchObject({ level: 1, required: 0 });
  edit(world, 'treasuries', mine(see())).relay.level = 3;
  expect(refused(maud, 'social.build')).toMatch('terminé');
  const scene = { realm, world, secret: env.secret, nameTaken: () => false, subjects: [] };
  // Runs the treasury's hour directly with a time 42 days after the start, instead of letting the
  // whole world live through them.
  treasury.hour({ ...scene, time: game(realm).start + 42 * DAY });
  expect(relay().level).toBe(0);
});

it('whoever leaves waits an hour; the next one leads, and the last one leaves free land', () => {
  const { maud, world, see, does, refused, pass } = society();
  const own = mine(see());
  hand(world, 30, own, 0);
  // Declared only so that the end of the alliance has a treaty to clear away.
  does(maud, 'social.treaty', { id: mine(see(noor)), kind: 'pact' });
  does(maud, 'social.leave');
  expect(see(zoe).social!.alliance).toMatchObject({ id: own, rank: 5 });
  // The newest line stands last in a room. Player 0 means that no player wrote it.
  const [command] = see(zoe)
    .social!.rooms.find(({ key }) => key === 'alliance')!
    .rows.toReversed();
  expect(command).toMatchObject({ player: 0, text: 'Zoé prend le commandement.' });
  expect(refused(maud, 'social.join', { id: own })).toMatch('Encore 60 min');
  does(zoe, 'social.leave');
  expect(world.alliances[own]).toBeUndefined();
  expect(world.lands[30]!.owner).toBe(0);
  expect(list(world, 'treaties')).toEqual([]);
  // Maud's hour is over, and the name went free with the alliance that bore it.
  pass(61 * MINUTE);
  does(maud, 'social.create', { name: 'Les Lanternes' });
});

it('a person who still plays inherits the command before any simulated member', () => {
  const { maud, realm, env, world, see, id, does } = society();
  const own = mine(see());
  does(maud, 'social.fill');
  const [recruit] = members(world, own).filter(({ account }) => !account);
  // Puts the simulated member above Zoé, who has rank 1, so that rank alone would decide against
  // her.
  edit(world, 'commanders', recruit!.id).rank = 4;
  does(maud, 'social.leave');
  expect(leader(world, own)!.id).toBe(id(zoe));

  const leaderless = (away: number): number => {
    // `mend` looks for an heir only where nobody has rank 5, so the present leader is lowered
    // first. The later time is only handed over; the clock stays.
    edit(world, 'commanders', leader(world, own)!.id).rank = 1;
    const time = env.now + away;
    alliances.mend({ realm, world, time, secret: env.secret, nameTaken: () => false, subjects: [] });
    return leader(world, own)!.id;
  };
  // After 13 days Zoé still counts as playing and gets the command back; after 15 she is away and
  // it goes to the recruit. The order matters: the first call leaves Zoé leading for the second.
  expect([leaderless(13 * DAY), leaderless(15 * DAY)]).toEqual([id(zoe), recruit!.id]);
});

it('who left an alliance to simulated members can lead it again after two weeks there', () => {
  const { maud, world, see, id, does, refused, pass } = society();
  const own = mine(see());
  does(maud, 'social.fill');
  // With the simulated members in it, the alliance outlives the leave of both people.
  for (const actor of [zoe, maud]) does(actor, 'social.leave');
  pass(61 * MINUTE);
  does(maud, 'social.join', { id: own });
  expect(refused(maud, 'social.succeed')).toMatch('demande 14 jours');
  // Exactly 14 days are enough.
  edit(world, 'standings', id(maud)).since = see().now - 14 * DAY;
  does(maud, 'social.succeed');
  expect(see().social!.alliance!.rank).toBe(5);

  // Simulated commanders who have founded one keep it.
  const [first] = list(world, 'alliances');
  does(zoe, 'social.join', { id: first!.id });
  edit(world, 'standings', id(zoe)).since = see().now - 14 * DAY;
  expect(refused(zoe, 'social.succeed')).toMatch('14 derniers jours');
});

it('a relation holds when both sides declare it: trade raises sales', () => {
  const { maud, world, see, id, does } = society();
  const [own, other] = [mine(see()), mine(see(noor))];
  const stand = () => see().social!.alliances.find((entry) => entry.id === other)!;
  does(maud, 'social.treaty', { id: other, kind: 'trade' });
  // One side's word shows as outgoing but changes nothing until the other side says the same.
  expect(stand()).toMatchObject({ relation: 'neutral', outgoing: 'trade', incoming: '' });
  // A change of mind doesn't ring again.
  does(maud, 'social.treaty', { id: other, kind: 'pact' });
  does(maud, 'social.treaty', { id: other, kind: 'trade' });
  const heard = see(noor).social!.rooms.find(({ key }) => key === 'officers')!;
  expect(heard.rows).toMatchObject([{ player: 0, text: expect.stringMatching(/^Alliance Les Lanternes .* Commerce/) }]);
  does(noor, 'social.treaty', { id: own, kind: 'trade' });
  expect(stand()).toMatchObject({ relation: 'trade', incoming: 'trade' });
  // Put in directly, so that the gold measured around the sale can only come from the sale.
  insert(world, 'holdings', { id: id(maud), stock: { Métal: 25 } });
  const { gold } = see().player!;
  does(maud, 'social.sell', { kind: 'Métal', amount: '25' });
  expect(see().player!.gold).toBe(gold + 27);
});

it('the leader of the capital’s alliance governs: a motion an hour, votes that can change', () => {
  const { maud, world, see, does, refused, pass } = society();
  expect(see().social!.government).toBeNull();
  hand(world, CAPITAL, mine(see()), 0);
  does(maud, 'social.objective', { sector: 121, notice: 'Allumons la tour' });
  expect(refused(maud, 'social.objective', { sector: 1, notice: 'x' })).toMatch('Prochaine proposition dans 60 min');
  // The time of a motion is what a vote names it by.
  const { time } = see(noor).social!.government!.motion!;
  does(noor, 'social.vote', { time, vote: 'no' });
  does(noor, 'social.vote', { time, vote: 'yes' });
  // The second vote replaces the first: one voice in all, and it is a yes.
  expect(see(noor).social!.government!.motion).toMatchObject({ yes: 1, total: 1, mine: true });
  does(maud, 'social.appoint', { target: 'Noor', role: 'Cartographe' });
  expect(see(noor).social!.rooms.map(({ key }) => key)).toContain('government');
  // This word in place of an office takes the office away, and access to the government's room
  // goes with it.
  does(maud, 'social.appoint', { target: 'Noor', role: 'Retirer' });
  expect(see(noor).social!.rooms.map(({ key }) => key)).not.toContain('government');
  // An office that hurts can be left, for as long as this government lasts.
  does(maud, 'social.appoint', { target: 'Noor', role: 'Idiot du village' });
  does(noor, 'social.appoint', { target: 'Noor', role: 'retirer' });
  expect(see().social!.government!.cabinet).toEqual([]);
  expect(see(noor).social!.rooms.map(({ key }) => key)).not.toContain('government');
  // Having left by her own will, Noor can't be appointed again, whatever the office.
  expect(refused(maud, 'social.appoint', { target: 'Noor', role: 'Bouffon' })).toMatch('ne veut pas');
  pass(61 * MINUTE);
  does(maud, 'social.objective', { sector: 122, notice: 'Plus loin' });
  // A vote for the old motion is refused instead of being counted for the one that took its place.
  expect(refused(noor, 'social.vote', { time, vote: 'yes' })).toMatch('remplacée');
  // Another ruler begins anew.
  hand(world, CAPITAL, mine(see(noor)), 0);
  expect(see().social!.government).toMatchObject({ name: 'Noor', cabinet: [], motion: null });
});

/*
 * Plays the chat from outside: people send actions, and the tests read the refusals and what each
 * person's view then shows. Each test starts its own realm through talk(), so none depends on
 * another, while the steps within one build on each other and on the clock that pass() moves. A
 * few tests reach into the realm directly, to plant old data, skip the limits on writing or look
 * at what is stored. Views are read anew after a change, often through a small function.
 */
import { expect, it } from 'vitest';
import { CAPITAL } from '../../ground/geometry.ts';
import { isSetback } from '../../ground/siege-orders.ts';
import type { ActionRequest, ChatRoom } from '../../snapshot.ts';
import { DAY, MINUTE } from '../clock.ts';
import { type Play, person, playOn, testRealm } from '../fixture.ts';
import { hand } from '../map/territories.ts';
import { restartRealm } from '../realm.ts';
import { list, worlds } from '../record.ts';
import type { Actor } from '../subject.ts';
import { mend } from './chat.ts';
import { editVoice, post } from './rooms.ts';

/**
 * The number is the account's. A commander has another number in each world, so tests that need
 * one read it from a view or from the account's seats.
 */
const zoe = person(2, 'Zoé');
const noor = person(3, 'Noor');
const admin = person(4, 'Ada', true);

interface Talk extends Play {
  room: (actor: Actor, key: string) => ChatRoom;
  /** The words of a refusal, or nothing. */
  tries: (actor: Actor, action: string, fields: object) => string;
  /** Writes, and gives the message's number. */
  says: (actor: Actor, channel: string, text: string, more?: object) => number;
}

/** Maud and Zoé share an alliance; Noor has none; Ada plays in the other world. */
function talk(): Talk {
  const play = testRealm();
  // Finds a room by its key in the actor's own view; a room that the actor may not see comes back
  // undefined in spite of the type, and some tests expect just that.
  const room: Talk['room'] = (actor, key) => play.see(actor).social!.rooms.find((entry) => entry.key === key)!;
  // The fields are loose on purpose, so that tests can also send what a proper client would not;
  // hence the cast.
  const tries: Talk['tries'] = (actor, action, fields) => {
    const answer = play.send({ action, ...fields } as ActionRequest, actor);
    return 'refused' in answer ? answer.refused : '';
  };
  // A refused message fails the test here and not at some later line. The number is that of the
  // last row in the writer's own view of the room.
  const says: Talk['says'] = (actor, channel, text, more) => {
    expect(tries(actor, 'social.chat', { channel, text, ...more })).toBe('');
    return room(actor, channel).rows.at(-1)!.id;
  };
  // Everybody needs a commander in a world before the alliance can be founded and joined. These
  // answers are not checked, so a refusal here shows only in the tests that follow. Without an
  // actor, see() gives Maud's view.
  for (const actor of [zoe, noor]) tries(actor, 'join', { world: 1 });
  tries(admin, 'join', { world: 2 });
  tries(play.maud, 'social.create', { name: 'Les Lanternes' });
  tries(zoe, 'social.join', { id: play.see().social!.alliance!.id });
  return { ...play, room, tries, says };
}

it('a room is closed to whoever does not belong there, also by a message’s bare number', () => {
  const { maud, see, tries, says, room } = talk();
  const secret = says(maud, 'officers', 'Attaque ce soir');
  const inner = says(maud, 'alliance', 'Qui vient ?');
  const open = says(maud, 'world', 'Bonjour');
  // Zoé joined with the lowest rank, so 'officers' is missing from her list although she is in the
  // alliance.
  expect(see(zoe).social!.rooms.map(({ key }) => key)).toEqual(['world', 'alliance', 'system', 'interworld']);
  expect(JSON.stringify(see(zoe))).not.toContain('Attaque ce soir');
  expect(JSON.stringify(see(noor))).not.toContain('Qui vient');
  // Besides rooms she may not write in, these are keys nobody offered her: another alliance's, a
  // made-up private one, and '__proto__', which a careless lookup on a plain object would find.
  for (const channel of ['officers', 'government', 'system', 'alliance/1/7', 'dm:1', '__proto__']) {
    // The second argument names the channel in the failure, as the loop alone would not tell which
    // one got through.
    expect(tries(zoe, 'social.chat', { channel, text: 'x' }), channel).not.toBe('');
  }
  // The refusal is the one for a message that is gone, so the answer does not confirm that the
  // guessed number exists.
  for (const action of ['social.pin', 'social.block', 'social.report']) {
    expect(tries(zoe, action, { id: secret }), action).toBe('Ce message n’est plus là.');
    expect(tries(noor, action, { id: inner }), action).toBe('Ce message n’est plus là.');
  }
  expect(tries(noor, 'social.chat', { channel: 'world', text: 'x', reply: inner })).not.toBe('');
  // Zoé may read both rooms, yet a reply has to stay in the room of the message it answers.
  expect(tries(zoe, 'social.chat', { channel: 'alliance', text: 'x', reply: open })).toMatch('salon du message');
  expect(tries(zoe, 'social.pin', { id: inner })).toMatch('épingler');
  expect(tries(maud, 'social.pin', { id: inner })).toBe('');
  // What is pinned is the same for all members, while pin tells whether this reader may change it.
  expect(room(zoe, 'alliance')).toMatchObject({ pinned: inner, pin: false });
  // The journal stays in the alliance.
  const report = see().social!.alliance!.reports[0]!;
  expect(tries(maud, 'social.chat', { channel: 'world', text: 'x', report: report.id })).toMatch('journal');
  // The same journal entry that the world room refuses is accepted here, and its text is added
  // below the message on a line of its own.
  says(maud, 'alliance', 'Regardez', { report: report.id });
  expect(room(zoe, 'alliance').rows.at(-1)!.text).toBe(`Regardez\nJournal · ${report.text}`);
});

it('counts no more unread messages than there are to read', () => {
  const { says, room, pass } = talk();
  // Each line differs and a minute lies between them, because echoes and floods are refused. Of
  // the 25 lines the page holds 20, and the count has to stop there too.
  for (let n = 1; n <= 25; n++) {
    says(zoe, 'alliance', `Secteur ${n}, qui vient ?`);
    pass(MINUTE);
  }
  const { rows, unread } = room(person(1, 'Maud'), 'alliance');
  expect([rows.length, unread]).toEqual([20, 20]);
});

it('a private room belongs to two, and a blocked commander reaches nobody', () => {
  const { maud, see, tries, says, room } = talk();
  const [mine, theirs] = [see().player!.id, see(noor).player!.id];
  expect(tries(maud, 'social.thread', { target: 'Maud' })).toMatch('autre commandant');
  // The name is found in spite of its small letter and the blanks around it.
  expect(tries(maud, 'social.thread', { target: ' noor ' })).toBe('');
  const { key, target, label } = see().social!.rooms.at(-1)!;
  expect({ target, label }).toEqual({ target: theirs, label: 'Privé · Noor' });
  // Noor sees it with its first message, nobody else ever does.
  expect(room(noor, key)).toBeUndefined();
  // Until this line the room exists for Maud alone. Noor's side names Maud as target, so each sees
  // the other.
  const first = says(maud, key, 'Tu vends du métal ?');
  expect(room(noor, key)).toMatchObject({ unread: 1, target: mine });
  expect(room(zoe, key)).toBeUndefined();
  expect(tries(zoe, 'social.chat', { channel: key, text: 'x' })).not.toBe('');
  says(maud, 'world', 'Je vends du métal');
  // Blocked through a private message, Maud also vanishes from the world room: the block follows
  // the author, not the room.
  expect(tries(noor, 'social.block', { id: first })).toBe('');
  expect(room(noor, 'world').rows).toEqual([]);
  expect(tries(maud, 'social.chat', { channel: key, text: 'Allô ?' })).toMatch('ne reçoit pas');
  // A block has to hold on each way to reach someone: the room already open, a new one asked for
  // by number, and an invitation.
  expect(tries(maud, 'social.thread', { target: String(theirs) })).toMatch('ne reçoit pas');
  expect(tries(maud, 'social.invite', { target: 'Noor' })).toMatch('ne reçoit pas');
  expect(see(noor).social!.blocked).toEqual([{ id: mine, name: 'Maud' }]);
  expect(tries(noor, 'social.unblock', { id: mine })).toBe('');
  expect(tries(maud, 'social.chat', { channel: key, text: 'Allô ?' })).toBe('');
});

it('strangers whom somebody blocks keep no friend’s words out of sight', () => {
  const { maud, see, tries, room, says } = talk();
  // The key of a private room is not known beforehand, so it is looked up as the room whose other
  // side is Maud.
  const writes = (actor: Actor, text: string): string => {
    tries(actor, 'social.thread', { target: 'Maud' });
    const { key } = see(actor).social!.rooms.find(({ target }) => target === see().player!.id)!;
    says(actor, key, text);
    return key;
  };
  // Written first, so that it is the oldest of the private rooms and the first to go if blocked
  // strangers took up places.
  const friend = writes(noor, 'Ils attaquent ta terre ce soir');
  for (let n = 0; n < 12; n++) {
    const stranger = person(10 + n, `Meute ${n}`);
    tries(stranger, 'join', { world: 1 });
    const { rows } = room(maud, writes(stranger, 'Pars d’ici'));
    expect(tries(maud, 'social.block', { id: rows[0]!.id })).toBe('');
  }
  // Still listed and still unread after twelve strangers came and were blocked.
  expect(room(maud, friend)).toMatchObject({ unread: 1 });
});

it('a block is against the person, in every world and after a new game, until it is lifted for good', () => {
  const { maud, realm, env, tries, says, room } = talk();
  // The argument runs first: Noor writes, and Maud blocks by that message's number.
  expect(tries(maud, 'social.block', { id: says(noor, 'world', 'Des mots qui blessent') })).toBe('');
  tries(noor, 'join', { world: 2 });
  says(noor, 'interworld', 'Me revoilà');
  expect(room(maud, 'interworld').rows).toEqual([]);
  // Maud follows into the second world, where both have new commanders and the block must still
  // stop Noor.
  tries(maud, 'join', { world: 2 });
  expect(tries(noor, 'social.thread', { target: 'Maud' })).toMatch('ne reçoit pas');

  // The same accounts in a new game. Noor is now the default actor, so send() and see() without
  // one are his.
  const anew = playOn(restartRealm(realm, env), env, noor);
  const heard = () => anew.see(maud).social!.rooms[0]!.rows.map(({ text }) => text);
  anew.send({ action: 'social.chat', channel: 'world', text: 'Encore moi' });
  expect(heard()).toEqual([]);
  const [blocked] = anew.see(maud).social!.blocked;
  // The list shows the number of Noor's new commander, so the block was carried over by account
  // and not by the old number.
  expect(blocked).toMatchObject({ id: anew.see().player!.id, name: 'Noor' });
  anew.send({ action: 'social.unblock', id: blocked!.id }, maud);
  // A message written during the block appears once it is lifted: blocking hides lines from the
  // reader and does not discard them.
  expect(heard()).toEqual(['Encore moi']);
  for (const world of [1, 2]) {
    anew.send({ action: 'join', world }, maud);
    expect(anew.see(maud).social!.blocked).toEqual([]);
  }
});

it('what an account had blocked in each world becomes one list when the game is loaded', () => {
  const { maud, realm, env, see, tries } = talk();
  // Both now have a commander in each world, and the second is the one Maud sees from.
  for (const actor of [maud, noor]) tries(actor, 'join', { world: 2 });
  const number = (account: number, world: number): number => realm.common.seats[account]!.commanders[world]!;
  // A scene made by hand, since mend() is called here directly and not by loading a realm.
  const scene = { realm, time: env.now, secret: env.secret, nameTaken: () => false, subjects: [] };
  for (const world of worlds(realm)) {
    const bully = { world: world.id, player: number(3, world.id), name: 'Noor' };
    // Plants a list of its own in each world. Noor is in both under two different commander
    // numbers, while the simulated one is the same entry twice.
    editVoice(world, number(1, world.id)).blocked = [bully, { world: 1, player: 5, name: 'Simulé' }];
  }
  for (const world of worlds(realm)) mend({ ...scene, world });
  // Four entries become two. Noor's two commanders count as one person, shown by the number in
  // Maud's present world; the simulated one has no account to go by and is kept as well.
  expect(see().social!.blocked).toEqual([
    { id: number(3, 2), name: 'Noor' },
    { id: expect.any(Number), name: 'Simulé' },
  ]);
});

it('nobody pushes an insult off a private page by writing on alone', () => {
  const { maud, see, tries, says, room, pass } = talk();
  tries(maud, 'social.thread', { target: 'Zoé' });
  const { key } = see().social!.rooms.at(-1)!;
  const insult = says(maud, key, 'Des mots qui blessent');
  for (let n = 2; n < 20; n++) {
    pass(MINUTE);
    says(maud, key, `Ligne ${n}`);
  }
  // A whole day rules out that the refusal is only the limit on writing fast: time does not lift
  // it, an answer does.
  pass(DAY);
  expect(tries(maud, 'social.chat', { channel: key, text: 'Encore une' })).toMatch('Attends une réponse');
  // The insult is still the first row, so Zoé can find and report it.
  expect(room(zoe, key).rows[0]!.id).toBe(insult);
  // Her answer is what lets Maud write again.
  says(zoe, key, 'Arrête');
  says(maud, key, 'Pardon');
});

it('whoever is excluded can report for a day what the alliance’s room held, and reads nothing later', () => {
  const { maud, see, tries, says, pass } = talk();
  const insult = says(maud, 'alliance', 'Des mots qui blessent');
  // The reply gives the old room a second row, with a parent that must still point to the first.
  tries(zoe, 'social.chat', { channel: 'alliance', text: 'Arrête', reply: insult });
  expect(tries(maud, 'social.kick', { id: see(zoe).player!.id })).toBe('');
  // Zoé's own reports open with the exclusion, and its wording has to be one that isSetback()
  // recognizes.
  expect(isSetback(see(zoe).world!.reports![0]!.text)).toBe(true);
  // Written after the exclusion, so it must be missing from the rows expected below.
  says(maud, 'alliance', 'Entre nous');
  const former = () => see(zoe).social!.rooms.find(({ label }) => label === 'Ancienne alliance');
  const { id } = former()!.rows[0]!;
  const rows = [{ text: 'Des mots qui blessent' }, { text: 'Arrête', parent: id }];
  expect(former()).toMatchObject({ rows, write: false, pin: false, unread: 0 });
  // Nor does it help to end the alliance.
  expect(tries(maud, 'social.leave', {})).toBe('');
  // Noor never belonged to the alliance, so the old room is no way in for her.
  expect(tries(noor, 'social.report', { id })).toBe('Ce message n’est plus là.');
  // Blocking works from the old room and takes Maud's line out of it. The report after it still
  // goes through by the number, so whoever blocks first does not lose the right to report.
  expect(tries(zoe, 'social.block', { id })).toBe('');
  expect(former()!.rows).toMatchObject([{ text: 'Arrête' }]);
  expect(tries(zoe, 'social.report', { id })).toBe('');
  expect(see(admin).reports).toMatchObject([{ name: 'Maud', text: 'Des mots qui blessent' }]);
  pass(DAY);
  expect(former()).toBeUndefined();
});

it('an officer who leaves over an insult can report it for a day, whatever the game has told since', () => {
  const { maud, see, tries, says, pass } = talk();
  // Rank 4 opens the officers' room to Zoé, so that she later has two rooms to lose.
  expect(tries(maud, 'social.rank', { id: see(zoe).player!.id, rank: 4 })).toBe('');
  for (const channel of ['alliance', 'officers']) says(maud, channel, `Des mots qui blessent en ${channel}`);
  // Twelve events, six from each planner, make the game write a good deal itself. None of it may
  // push Maud's line out of what Zoé can report later.
  for (const planner of [maud, zoe]) {
    for (let sector = 1; sector <= 6; sector++) {
      expect(tries(planner, 'social.event', { title: 'x', sector, hours: 1 })).toBe('');
    }
  }
  // The prefix fits both labels, "Ancienne alliance" and "Anciens officiers".
  const former = () => see(zoe).social!.rooms.filter(({ label }) => label.startsWith('Ancien'));
  // The officers' room closes to whoever is one no longer, too.
  for (const rank of [3, 4]) expect(tries(maud, 'social.rank', { id: see(zoe).player!.id, rank })).toBe('');
  expect(former()).toMatchObject([{ label: 'Anciens officiers', rows: [{ name: 'Maud' }] }]);
  // Leaving adds the old alliance room; the officers' one from before is not listed twice.
  expect(tries(zoe, 'social.leave', {})).toBe('');
  const [all, few] = former();
  expect([all!.label, all!.rows.length, few!.label, few!.rows.length]).toEqual([
    'Ancienne alliance',
    11,
    'Anciens officiers',
    1,
  ]);
  // The first row of each room has to be a person's line that can be reported, which gives the two
  // reports below.
  for (const { rows } of [all!, few!]) expect(tries(zoe, 'social.report', { id: rows[0]!.id })).toBe('');
  expect(see(admin).reports).toHaveLength(2);
  pass(DAY);
  expect(former()).toEqual([]);
});

it('many accounts that report anything do not push out who reports little', () => {
  const { realm, env, tries, says, see } = talk();
  const crowd = Array.from({ length: 16 }, (_, n) => person(10 + n, `Bande ${n}`));
  for (const one of crowd) tries(one, 'join', { world: 1 });
  // The oldest report of all and Zoé's only one, so it would be the first to go if the list simply
  // dropped from its end.
  tries(zoe, 'social.report', { id: says(noor, 'world', 'Des mots qui blessent') });
  const author = { world: 1, player: see(noor).player!.id, name: 'Noor' };
  for (let n = 0; n < 320; n++) {
    // Posted straight into the room, as one author sending 320 lines at the same moment would be
    // stopped by the limit on writing.
    const { id } = post(realm, 'world/1', env.now, author, `Ligne ${n}`);
    // The remainder deals the reports out evenly: 320 over 16 accounts is 20 each.
    expect(tries(crowd[n % 16]!, 'social.report', { id })).toBe('');
  }
  const reports = see(admin).reports!;
  // 321 reports were made and 300 are kept, so 21 had to go, and Zoé's may not be among them.
  expect(reports).toHaveLength(300);
  expect(reports.map(({ text }) => text)).toContain('Des mots qui blessent');
});

it('floods, echoes and control signs stop at the door', () => {
  const { maud, tries, says, room, pass } = talk();
  // U+202E turns the direction of the text after it and is itself invisible.
  const bidi = String.fromCodePoint(0x202e);
  // Blanks at the edges and the sign go, the line breaks become one space, and the rest is cut to
  // 400 characters.
  says(maud, 'world', `  Bonjour${bidi}\n\nà tous ${'x'.repeat(600)}`);
  const { text } = room(maud, 'world').rows[0]!;
  expect(text).toHaveLength(400);
  expect(text).toMatch(/^Bonjour à tous x+$/);
  expect(tries(maud, 'social.chat', { channel: 'world', text: ' \n ' })).toMatch('quelques mots');
  says(maud, 'world', 'Oui');
  expect(tries(maud, 'social.chat', { channel: 'world', text: 'Oui' })).toMatch('Tu viens d’écrire');
  // These bring Maud to five messages within the same minute. The sixth is refused in another
  // room, so the count goes by person and not by room.
  for (let i = 0; i < 3; i++) says(maud, 'world', `Encore ${i}`);
  expect(tries(maud, 'social.chat', { channel: 'interworld', text: 'Et encore' })).toMatch('Doucement');
  pass(MINUTE);
  // After the minute even the words refused before are accepted again.
  says(maud, 'world', 'Oui');
});

it('whoever is suspended writes nowhere that others read, and goes on leading', () => {
  const { maud, see, tries, says } = talk();
  const { settings } = see().social!.alliance!;
  // The suspension comes the way it does in play, from a report that the administrator acts on.
  tries(zoe, 'social.report', { id: says(maud, 'world', 'Des mots qui blessent') });
  expect(tries(admin, 'adminModerateMute', { id: see(admin).reports![0]!.id })).toBe('');
  const pin = { sector: 7, shared: 'yes' };
  // The cases come in pairs: the same order with new words is refused and without them goes
  // through. Order matters, as Maud has to lead for the first ones and has left the alliance
  // before she tries to found another.
  const orders: [refusal: string, action: string, fields: object][] = [
    ['suspendu', 'social.profile', { ...settings, welcome: 'Des mots' }],
    ['', 'social.profile', { ...settings, closed: 'on' }],
    ['suspendu', 'world.pin', { ...pin, label: 'Des mots' }],
    ['', 'world.pin', pin],
    ['suspendu', 'social.event', { title: 'Des mots', sector: 7, hours: 3 }],
    ['', 'social.leave', {}],
    ['suspendu', 'social.create', { name: 'Des mots' }],
  ];
  for (const [refusal, action, fields] of orders) {
    const answer = tries(maud, action, fields);
    // An empty refusal stays '' and must match exactly, any other has to appear within the answer.
    // The action stands beside it so that a failure names its case.
    expect([action, answer]).toEqual([action, refusal && expect.stringContaining(refusal)]);
  }
});

it('an administrator reads what was reported, hides it and suspends its author for a day', () => {
  const { maud, see, tries, says, room, pass, realm, env } = talk();
  const bad = says(noor, 'world', 'Des mots qui blessent');
  // Two people report the same message, which gives one entry with a count of 2 and not two
  // entries.
  for (const actor of [maud, zoe]) expect(tries(actor, 'social.report', { id: bad })).toBe('');
  expect(tries(maud, 'social.report', { id: bad })).toMatch('déjà');
  expect(tries(noor, 'social.report', { id: bad })).toMatch('autre commandant');
  const report = see(admin).reports![0]!;
  expect(report).toMatchObject({ world: 1, room: '', count: 2, name: 'Noor', text: 'Des mots qui blessent' });
  // Undefined and not an empty list: whoever is no administrator gets no such field.
  expect(see(maud).reports).toBeUndefined();
  expect(tries(maud, 'adminModerateMute', { id: report.id })).toMatch('administration');
  // Suspending also hides the message and settles the report, as the next two lines check.
  expect(tries(admin, 'adminModerateMute', { id: report.id })).toBe('');
  expect(room(maud, 'world').rows).toEqual([]);
  expect(see(admin).reports).toEqual([]);
  expect(tries(noor, 'social.chat', { channel: 'world', text: 'Pardon' })).toMatch('encore 24 h');
  // The other world is no way around it.
  tries(noor, 'join', { world: 2 });
  expect(tries(noor, 'social.chat', { channel: 'interworld', text: 'Me revoilà' })).toMatch('encore 24 h');
  // Nor is a new game for all.
  const anew = playOn(restartRealm(realm, env), env, noor);
  const again = { action: 'social.chat', channel: 'world', text: 'Me revoilà' };
  expect(anew.send(again)).toEqual({ refused: expect.stringContaining('encore 24 h') });
  pass(DAY);
  says(noor, 'world', 'Pardon');
});

it('a governor’s words go from the council’s card when the moderation hides them', () => {
  const { maud, realm, see, tries, room } = talk();
  // Holding the capital makes Maud's alliance govern, without which she could not set an objective
  // with a notice.
  hand(realm.worlds[1]!, CAPITAL, see().social!.alliance!.id, 0);
  expect(tries(maud, 'social.objective', { sector: 7, notice: 'Des mots qui blessent' })).toBe('');
  // The notice is also the latest line of the world room, and through that line it can be
  // reported.
  expect(tries(zoe, 'social.report', { id: room(zoe, 'world').rows.at(-1)!.id })).toBe('');
  expect(see(zoe).social!.government!.motion).toMatchObject({ notice: 'Des mots qui blessent' });
  expect(tries(admin, 'adminModerateHide', { id: see(admin).reports![0]!.id })).toBe('');
  // The card goes with the hidden line, or the words would stay readable there.
  expect(see(zoe).social!.government!.motion).toBeNull();
});

it('nothing remains of a closed room', () => {
  const { maud, realm, tries, says, room, pass } = talk();
  for (const channel of ['alliance', 'officers']) says(maud, channel, 'Bonne nuit');
  tries(maud, 'social.silent', { channel: 'alliance' });
  // Zoé leaves first and Maud last, which ends the alliance and closes both rooms.
  for (const actor of [zoe, maud]) expect(tries(actor, 'social.leave', {})).toBe('');
  // Former members keep the old rooms for a day, so only then can their traces be gone.
  pass(DAY);
  // Looks at what is stored, since a view would not show a leftover mark for a room that no longer
  // exists.
  const { read, silent } = realm.worlds[1]!.voices[realm.common.seats[1]!.commanders[1]!]!;
  expect([read, silent]).toEqual([{}, []]);
  says(maud, 'world', 'Bonjour');
  expect(room(maud, 'world').unread).toBe(0);
});

it('worlds at war share a room, where a number never stands for somebody at home', () => {
  const { maud, says, room, tries, see } = talk();
  const id = says(admin, 'interworld', 'Salut à vous');
  const line = room(maud, 'interworld').rows[0]!;
  expect(line).toMatchObject({ id, name: 'Ada · Valcendre' });
  // Commanders at home have positive numbers, so a negative one cannot be taken for one of them.
  expect(line.player).toBeLessThan(0);
  // The block goes by the message, and works although its author plays in another world.
  expect(tries(maud, 'social.block', { id })).toBe('');
  expect(room(maud, 'interworld').rows).toEqual([]);
  expect(tries(maud, 'social.unblock', { id: see().social!.blocked[0]!.id })).toBe('');
  expect(room(maud, 'interworld').rows).toHaveLength(1);
});

it('simulated commanders answer a person, and never bury one', () => {
  const { maud, realm, see, tries, says, room, pass } = talk();
  // Fills the alliance with simulated members, one of whom Maud then writes to.
  tries(maud, 'social.fill', {});
  const friend = see().social!.alliance!.members.find(({ bot }) => bot)!;
  tries(maud, 'social.thread', { target: friend.name });
  const { key } = see().social!.rooms.at(-1)!;
  const question = says(maud, key, 'Tu viens ce soir ?');
  pass(10 * MINUTE);
  // The answer names the question as its parent, so it is a reply to Maud and not chance talk.
  expect(room(maud, key).rows.at(-1)).toMatchObject({ player: friend.id, parent: question });
  pass(DAY);
  const isRecent = ({ at }: { at: number }): boolean => at > see().now - DAY;
  // Counts the last day's messages of world 1 in all rooms: enough for a lively world, yet fewer
  // than sixty.
  const said = list(realm.common, 'messages').filter((message) => message.world === 1 && isRecent(message));
  expect(said.length).toBeGreaterThan(3);
  expect(said.length).toBeLessThan(60);
  // What they tell each other raises no number.
  const { rows, unread } = room(maud, 'world');
  expect(rows.length).toBeGreaterThan(1);
  expect(unread).toBe(0);
  // Nor do they greet an insult away.
  const insult = says(maud, 'alliance', 'Des mots qui blessent');
  // Read before the loop, because once excluded Zoé no longer has the alliance's number in her
  // view.
  const { social, player } = see(zoe);
  // Twenty returns are as many as a page has rows. If each brought a greeting, they could push the
  // insult off it.
  for (let n = 0; n < 20; n++) {
    tries(maud, 'social.kick', { id: player!.id });
    tries(maud, 'social.invite', { target: 'Zoé' });
    expect(tries(zoe, 'social.join', { id: social!.alliance!.id })).toBe('');
  }
  // Gives the simulated members time to greet before the page is read.
  pass(5 * MINUTE);
  expect(room(zoe, 'alliance').rows.map(({ id }) => id)).toContain(insult);
});

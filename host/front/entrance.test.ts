/*
 * Calls the entrance's handlers directly, over accounts in an in-memory database and with a fake
 * in place of the slow hash. Hashes normally end at once; a test that sets `held` to a list
 * decides itself when each one ends, and can so place one request in the middle of another. The
 * other tests count tries against the limits, or look at what is left after a failure or a jump of
 * the clock. Accounts and limits are built anew before each test, so no tries carry over.
 */
import Database from 'better-sqlite3';
import { beforeEach, expect, it, vi } from 'vitest';
import { type Accounts, openAccounts } from './accounts.ts';
import { type Entrance, entrance, type Fields, lastResort, type Visitor } from './entrance.ts';

/** While it is set, hashes end when the test says so, as slow ones do. */
let held: (() => void)[] | null;
/**
 * With `held` unset the value comes back without waiting. Otherwise the resolver goes into the
 * list, and the caller stays suspended until the test calls it.
 */
const end = async <T>(value: T): Promise<T> => {
  if (held) await new Promise<void>((resolve) => held!.push(resolve));
  return value;
};
// The fake hash is the text behind a `#`, which lets tests store a password such as `#un mot de
// passe` by hand. A stored null matches nothing.
vi.mock('./slow-hash.ts', () => ({
  slowHash: (text: string) => end(`#${text}`),
  isHashOf: (text: string, stored: string | null) => end(stored === `#${text}`),
}));

let accounts: Accounts;
let door: Entrance;
let inviteOnly: boolean;
beforeEach(() => {
  held = null;
  inviteOnly = false;
  accounts = openAccounts(new Database(':memory:'));
  // `inviteOnly` is read at each call, so a test can switch it after the door has been built.
  door = entrance(accounts, { inviteOnly: () => inviteOnly, generation: () => 1, isSimulated: () => false });
});

/**
 * The account is looked up when the visitor is made and not again: a visitor made earlier still
 * carries the account after its session has ended.
 */
const visitor = (token = '', address = '1.1.1.1'): Visitor => ({ account: accounts.visitor(token), token, address });
/**
 * Being async, it turns what a handler throws at once into a rejection, so both kinds of handler
 * are tested alike.
 */
const ask = async (action: string, who: Visitor, fields: Fields = {}) => door[action]!(who, fields);
const user = (token: string) => accounts.visitor(token)?.name;

const LOGIN = { name: 'Ann', password: 'un mot de passe' };
const RECOVER = { name: 'Ann', password: 'un autre mot' };
const register = async () => (await ask('register', visitor(), LOGIN)).token!;
const makeCode = async (token: string) => (await ask('recoveryCode', visitor(token), LOGIN)).once!.recoveryCode!;
/** Lets the hashes end that have begun, or the first of them, and what follows from them begin. */
const settle = async (first = Infinity) => {
  // `splice` empties the list before the resolvers run, so hashes begun in consequence wait for
  // the next call. `setImmediate` then lets all pending promise steps finish first.
  for (const done of held!.splice(0, first)) done();
  await new Promise(setImmediate);
};
const settleAll = async () => {
  while (held!.length) await settle();
};

it('leaves a thief outside who was on the way in while the owner recovered the account', async () => {
  const owner = await register();
  const code = await makeCode(owner);
  const stolen = visitor((await ask('login', visitor('', '6.6.6.6'), LOGIN)).token);

  held = [];
  // The recovery's check of the code is first in the list, and the stolen session's check of the
  // password second. Both end in the next `settle`, while the old password still holds. The
  // expectations are attached at once, so that no rejection goes unhandled.
  const recovered = ask('recover', visitor(), { ...RECOVER, code });
  const replacing = expect(ask('recoveryCode', stolen, LOGIN)).rejects.toThrow('Connecte-toi');
  await settle();
  // This compares against the old password and will find it right. Three hashes are waiting before
  // it: the owner's new password and next code, then the code that the stolen session asked for.
  const entering = expect(ask('login', visitor('', '6.6.6.6'), LOGIN)).rejects.toThrow('incorrect');
  // The owner's new password and next code.
  await settle(2);
  // The two late requests now go on with checks that succeeded. One finds its session gone, the
  // other finds that the stored password is no longer the one it was tested against.
  await settleAll();
  held = null;
  await Promise.all([entering, replacing]);
  const { token, once } = await recovered;
  expect(user(token!)).toBe('Ann');
  expect(user(stolen.token)).toBeUndefined();
  // The browser must be forgotten as well as signed out, or it would keep its own allowance of
  // tries for this account.
  expect(accounts.isKnown(stolen.token, stolen.account!.id)).toBe(false);
  expect(accounts.signals().map(({ kind }) => kind)).toContain('Compte récupéré par son code');
  // The code that was used opens nothing any more; the one that the owner got for it does.
  await expect(ask('recover', visitor(), { ...RECOVER, code })).rejects.toThrow('incorrect');
  expect(user((await ask('recover', visitor(), { ...RECOVER, code: once!.recoveryCode })).token!)).toBe('Ann');
});

it('a code that was replaced in the meantime opens nothing', async () => {
  const owner = await register();
  const code = await makeCode(owner);
  held = [];
  // After the first `settle` the password has passed and the new code's hash is waiting. The
  // recovery then tests the old code while it is still stored, and finds it right. By the time its
  // own two hashes are done the code has been replaced, so the second look at the account refuses
  // it.
  const replaced = makeCode(owner);
  await settle();
  const recovered = expect(ask('recover', visitor(), { ...RECOVER, code })).rejects.toThrow('incorrect');
  await settleAll();
  held = null;
  await Promise.all([recovered, replaced]);
  expect(user(owner)).toBe('Ann');
});

it('opens an account to the operator’s code alone until it is used, and to nobody while it is suspended', async () => {
  const thief = visitor(await register());
  const old = await makeCode(thief.token);
  const { id } = thief.account!;
  held = [];
  const replacing = expect(ask('recoveryCode', thief, LOGIN)).rejects.toThrow('Mot de passe incorrect');
  await settle();
  // Takes the hash of the session's new code out of the list, so that `settleAll` finishes the
  // operator's two hashes without it. Released afterwards, it would overwrite the operator's code
  // if the password were not compared again.
  const [slow] = held.splice(0);
  const handed = lastResort(accounts, id);
  await settleAll();
  const code = await handed;
  slow!();
  await replacing;
  held = null;
  await expect(ask('login', visitor(), LOGIN)).rejects.toThrow('incorrect');
  await expect(ask('recoveryCode', thief, LOGIN)).rejects.toThrow('incorrect');
  await expect(ask('recover', visitor(), { ...RECOVER, code: old })).rejects.toThrow('incorrect');

  accounts.setBlocked(id, true);
  // The code is used up and the new password stored even while the account is suspended, but no
  // session is opened. That is why the login with the new password fails on the suspension and
  // works once it is lifted.
  const { token, once } = await ask('recover', visitor(), { ...RECOVER, code });
  expect([token, once!.recoveryCode]).toEqual([undefined, expect.any(String)]);
  await expect(ask('login', visitor(), RECOVER)).rejects.toThrow('suspendu');
  accounts.setBlocked(id, false);
  expect(user((await ask('login', visitor(), RECOVER)).token!)).toBe('Ann');
});

it('a stolen session neither makes a recovery code nor ends that of the owner', async () => {
  const owner = await register();
  const code = await makeCode(owner);
  const stolen = visitor((await ask('login', visitor(), LOGIN)).token);
  for (const password of [undefined, '', 'deviné deviné'])
    await expect(ask('recoveryCode', stolen, { password })).rejects.toThrow('Mot de passe incorrect');
  // The session may end the owner's other sessions, since that asks for no password. The code made
  // earlier survives it, and using it ends the stolen session in turn.
  await ask('logoutOther', stolen);
  expect(user(owner)).toBeUndefined();
  expect(user((await ask('recover', visitor(), { ...RECOVER, code })).token!)).toBe('Ann');
  expect(user(stolen.token)).toBeUndefined();
});

it('lets the owner in however many guess, at the same address too, by a browser of theirs or by the code', async () => {
  const phone = await register();
  const code = await makeCode(phone);
  await ask('logout', visitor(phone));
  // The 21 addresses send ten guesses each at most, which stays within the ten for one name and
  // address. What runs out is the account's 200, so the guess with `i` at 200 is the first to be
  // told to wait.
  for (let i = 0; i < 210; i++) {
    const guess = ask('login', visitor('', `6.6.6.${i % 21}`), { ...LOGIN, password: 'deviné deviné' });
    await expect(guess).rejects.toThrow(i < 200 ? 'incorrect' : 'Trop d’essais');
  }
  await expect(ask('login', visitor(), LOGIN)).rejects.toThrow('Trop d’essais');
  // Ten of them came from this school, where somebody invents names.
  const school = '6.6.6.0';
  // An address has 50 tries and ten are spent, so 40 invented names, 10 to 49, are still tested.
  // Unknown names have no share in the half kept for calm accounts.
  for (let i = 10; i < 60; i++) {
    const slip = ask('login', visitor('', school), { ...LOGIN, name: `Élève ${i}` });
    await expect(slip).rejects.toThrow(i < 50 ? 'incorrect' : 'viennent de ton réseau');
  }
  // The phone has signed out, but its token is still known for this account and so counts against
  // an allowance of its own. The code is counted apart from passwords altogether.
  expect(user((await ask('login', visitor(phone, school), LOGIN)).token!)).toBe('Ann');
  expect(user((await ask('recover', visitor('', school), { ...RECOVER, code })).token!)).toBe('Ann');
});

it('signs nobody out when the clock comes right after years, and nobody in for years', async () => {
  const DAY = 86_400_000;
  let today = 20_000;
  accounts = openAccounts(new Database(':memory:'), () => today * DAY);
  const { id } = accounts.register('Ann', '#', null)!;
  const sessions = [accounts.open(id, 1)];
  // The clock falls back to day 1 and then returns to day 20001, and `shift` is told of the 20000
  // days between. Both sessions must hold then, whichever clock they were opened under, and both
  // must have ended 61 days later.
  today = 1;
  sessions.push(accounts.open(id, 1));
  today = 20_001;
  accounts.shift(20_000 * DAY);
  expect(sessions.map(user)).toEqual(['Ann', 'Ann']);
  today += 61;
  expect(sessions.map(user)).toEqual([undefined, undefined]);
});

it('changes nothing when the session that belongs to it cannot be stored', async () => {
  const db = new Database(':memory:');
  accounts = openAccounts(db);
  door = entrance(accounts, { inviteOnly: () => false, generation: () => 1, isSimulated: () => false });
  const owner = await register();
  const code = await makeCode(owner);
  // Makes every new session fail, which is the last step of both transactions. The password, the
  // code and the forgotten sessions of the recovery must be rolled back with it, and so must Bob's
  // account, or his name would be taken below.
  db.exec(`CREATE TRIGGER full BEFORE INSERT ON sessions BEGIN SELECT raise(ABORT, 'disk is full'); END`);
  await expect(ask('recover', visitor(), { ...RECOVER, code })).rejects.toThrow('full');
  await expect(ask('register', visitor(), { ...LOGIN, name: 'Bob' })).rejects.toThrow('full');
  expect(user(owner)).toBe('Ann');
  db.exec('DROP TRIGGER full');
  expect(user((await ask('login', visitor(), LOGIN)).token!)).toBe('Ann');
  expect(user((await ask('register', visitor(), { ...LOGIN, name: 'Bob' })).token!)).toBe('Bob');
});

it('still tells of a recovery after any number of wrong passwords', async () => {
  const { id } = accounts.register('Ann', '#', null)!;
  accounts.signal('Compte récupéré par son code', id);
  for (let i = 0; i < 1100; i++) accounts.signal('Mot de passe refusé', id);
  accounts.tidy();
  for (const signals of [accounts.signals(), accounts.signalsOf(id)])
    expect([signals.length, signals.at(-1)!.kind]).toEqual([26, 'Compte récupéré par son code']);
});

it('has room for a school, not for a thousand accounts of whoever rents a thousand addresses, and for the invited', async () => {
  const come = (i: number, invitation?: string) =>
    ask('register', visitor('', `2001:db8:0:${i.toString(16)}`), { ...LOGIN, name: `Foule ${i}`, invitation });
  // All the addresses fall into one neighbourhood, which has 500 new accounts. The requests run
  // together, and since each pays before its hash begins, exactly 20 of the 520 are refused.
  const made = await Promise.allSettled(Array.from({ length: 520 }, (_, i) => come(i)));
  expect(made.filter(({ status }) => status === 'fulfilled')).toHaveLength(500);
  await expect(come(520)).rejects.toThrow('Trop de nouveaux comptes');
  // The neighbourhood's allowance is still empty here. An invited visitor gets in because no such
  // limit is applied to invitations.
  inviteOnly = true;
  accounts.invite('K7QF');
  expect(user((await come(520, 'K7QF')).token!)).toBe('Foule 520');
});

it('lets the owner in on a new device however long a whole network guesses', async () => {
  await register();
  // Counted by network, these guesses share the ten tries of one pair, and refused ones cost
  // nothing, so the account loses 10 of its 200. Counted by single address, they would use up all
  // 200 and shut out the owner's new device.
  const guesses = Array.from({ length: 210 }, (_, i) =>
    ask('login', visitor('', `2001:db8:0:${i.toString(16)}`), { ...LOGIN, password: 'deviné deviné' }),
  );
  await Promise.allSettled(guesses);
  expect(user((await ask('login', visitor(), LOGIN)).token!)).toBe('Ann');
});

it('lets a school in beside one who guesses there, who has no more tries than before', async () => {
  const school = (name: string, password: string) => ask('login', visitor('', '6.6.6.6'), { name, password });
  const pupils = Array.from({ length: 130 }, (_, i) => `Élève ${i}`);
  for (const name of pupils) accounts.register(name, '#un mot de passe', null);
  const guess = async (names: string[]) => {
    const answers = await Promise.allSettled(names.map((name) => school(name, 'deviné deviné')));
    return answers.filter((answer) => 'reason' in answer && answer.reason.message.includes('incorrect')).length;
  };
  const invented = Array.from({ length: 200 }, (_, i) => `Personne ${i}`);
  const attacked = pupils.slice(0, 5);
  // The invented names use up the address's 50 open tries. The five attacked accounts then get two
  // slips each from the calm half, which makes 60, and after that neither half is open to them.
  expect(await guess([...invented, ...Array(20).fill(attacked).flat()])).toBe(60);
  for (const name of pupils.slice(5)) {
    // One slip of the pen is nobody's attack.
    if (name.endsWith('7')) await expect(school(name, 'un mot de pase')).rejects.toThrow('incorrect');
    expect(user((await school(name, LOGIN.password)).token!)).toBe(name);
  }
  await expect(school(attacked[0]!, LOGIN.password)).rejects.toMatchObject({ limit: 'wrong passwords' });
  // Of the 100 tries 60 went to the guesser and 13 to the pupils whose names end in 7. Right
  // passwords gave theirs back, so 27 are left.
  expect(await guess(pupils)).toBe(100 - 60 - 13);
});

it('lets nobody keep the server busy with a password that is right, nor the owner outside by it', async () => {
  const phone = await register();
  const code = await makeCode(phone);
  // Right passwords cost no mistakes but count as entries, 20 for one account from one address.
  // Another address has its own count, and so does the recovery code.
  for (let i = 0; i < 20; i++) await ask('login', visitor('', '6.6.6.6'), LOGIN);
  await expect(ask('login', visitor('', '6.6.6.6'), LOGIN)).rejects.toThrow('Trop d’essais');
  expect(user((await ask('login', visitor(), LOGIN)).token!)).toBe('Ann');
  expect(user((await ask('recover', visitor('', '6.6.6.6'), { ...RECOVER, code })).token!)).toBe('Ann');
});

it('makes so many codes for an account and no more', async () => {
  const phone = await register();
  for (let i = 0; i < 3; i++) await makeCode(phone);
  await expect(makeCode(phone)).rejects.toThrow('Trop d’essais');
});

it('finds accounts by the names that earlier versions took, and lets no new one look like them', async () => {
  const db = new Database(':memory:');
  openAccounts(db);
  // As an earlier version left them.
  db.exec('DROP INDEX accounts_by_shape');
  db.exec('ALTER TABLE accounts DROP COLUMN shape');
  const add = db.prepare('INSERT INTO accounts (name, folded, password, created) VALUES (?, ?, ?, 0)');
  const old = ['Alice', 'Аlice', 'Al\ufe0fice'];
  // All three look alike yet stand side by side, each with only its folded name. Opening the
  // database again must keep them apart for login and still treat their look as taken for new
  // names.
  for (const name of old) add.run(name, name.toLowerCase(), '#un mot de passe');
  accounts = openAccounts(db);
  door = entrance(accounts, { inviteOnly: () => false, generation: () => 1, isSimulated: () => false });
  for (const name of old) expect(user((await ask('login', visitor(), { ...LOGIN, name })).token!)).toBe(name);
  for (const name of ['АLICE', 'AIice', 'Al\u200dice', 'Al\u0301\u0302\u0303ice'])
    await expect(ask('register', visitor(), { ...LOGIN, name })).rejects.toThrow('déjà pris');
  // Whoever types a new name as it was first written gets in too.
  await ask('register', visitor(), { ...LOGIN, name: 'Zo\u200de' });
  // The older cleaning turns the invisible joiner into a space and finds nobody, so the lookup
  // falls back to the newer one, which gives `Zoe`.
  expect(user((await ask('login', visitor(), { ...LOGIN, name: 'Zo\u200de' })).token!)).toBe('Zoe');
});

/** The actions that the host answers from its own books: how people come in, leave, and keep their account. */
import { neighbourhood } from '../address.ts';
import { type Allowance, allowances } from '../allowance.ts';
import { alertLabels } from '../../front/profile/tables.ts';
import { hasLetter, isMixed, newName } from '../../front/sign-in/rules.ts';
import { PASSWORD } from '../../front/sign-in/tables.ts';
import type { Preferences, StateSnapshot } from '../../front/snapshot.ts';
import type { Account, Accounts, Known, SessionAccount } from './accounts.ts';
import { newCode, readCode } from './private-codes.ts';
import { Refusal, TooMany } from './refusal.ts';
import { isHashOf, slowHash } from './slow-hash.ts';

/** Who sends a request. */
export interface Visitor {
  account: SessionAccount | null;
  /** The session's token, or an empty text. */
  token: string;
  address: string;
}

export interface Entered {
  /** A new session. */
  token?: string;
  /** Shown in this one answer. */
  once?: Pick<StateSnapshot, 'recoveryCode' | 'invitation' | 'repeated'>;
}

/** What the entrance must know of the game. */
interface Doorkeeper {
  inviteOnly(): boolean;
  generation(): number;
  /** The game or a simulated commander has this name, or one that looks like it. */
  isSimulated(name: string): boolean;
}

export type Fields = Record<string, unknown>;
export type Entrance = Record<string, (visitor: Visitor, fields: Fields) => Promise<Entered> | Entered>;

/**
 * Wrong passwords: of one name from one address, from one address, and of one account from everywhere. A browser that was
 * signed in to the account before has tries of its own: whoever guesses beside it does not shut the owner out.
 *
 * Half of an address's tries are kept for accounts that have had two slips at most there in the last half hour: whoever
 * guesses, or invents names, does not shut out the others of his school.
 */
const MISTAKES = {
  pair: { most: 10, perSecond: 1 / 60 },
  slips: { most: 2, perSecond: 1 / 1800 },
  address: { most: 50, perSecond: 0.25 },
  calm: { most: 50, perSecond: 0.25 },
  account: { most: 200, perSecond: 0.05 },
  browser: { most: 10, perSecond: 1 / 60 },
};
/** Right passwords or codes of one account from one address: a right one makes the server work as much as a wrong one. */
const ENTRIES = { most: 20, perSecond: 1 / 60 };
/** Wrong recovery codes and invitations. Nobody guesses 100 random bits, so this only spares the server work. */
const WRONG_CODES = { most: 100, perSecond: 0.5 };
/**
 * Behind one address may be a school: all of it at once, then one a minute. More would fill both worlds in a night. Who
 * was invited isn't counted.
 */
const NEW_ACCOUNTS = { most: 500, perSecond: 1 / 60 };
/** Recovery codes that an account may ask for. */
const NEW_CODES = { most: 3, perSecond: 1 / 60 };

const NAME = { least: 2, most: 24 };

const WRONG = {
  login: 'Nom ou mot de passe incorrect.',
  password: 'Mot de passe incorrect.',
  recover: 'Nom ou code de récupération incorrect.',
  invitation: 'Cette invitation n’est pas valable. Demande un nouveau code.',
};
const TAKEN = 'Ce nom est déjà pris. Choisis-en un autre.';
const PATIENCE = 'Trop d’essais. Attends une minute avant de réessayer.';
const GUESSED = 'Trop d’essais viennent de ton réseau. Réessaie dans quelques minutes.';
const CROWDED = 'Trop de nouveaux comptes viennent de ton réseau. Réessaie plus tard.';
const SIGNED_OUT = 'Connecte-toi pour continuer.';

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** A name as it was cleaned when the first accounts were made; they are found by it. */
const cleanName = (value: unknown): string =>
  text(value)
    .slice(0, 100)
    .normalize('NFC')
    .replace(/[\p{C}\u034f\u115f\u1160\u3164\uffa0\s]+/gu, ' ')
    .trim();

function readName(value: unknown): string {
  const name = newName(text(value).slice(0, 100));
  if (name.length < NAME.least || name.length > NAME.most)
    throw new Refusal(`Choisis un nom de ${NAME.least} à ${NAME.most} caractères.`);
  if (!hasLetter(name)) throw new Refusal('Un nom doit contenir au moins une lettre.');
  if (isMixed(name)) throw new Refusal('Écris ton nom avec les lettres d’un seul alphabet.');
  return name;
}

function readPassword(value: unknown): string {
  const password = text(value);
  if (password.length < PASSWORD.least || password.length > PASSWORD.most)
    throw new Refusal(`Choisis un mot de passe de ${PASSWORD.least} à ${PASSWORD.most} caractères.`);
  return password;
}

/** A recovery code to show once, and what is stored of it. */
async function newRecovery(address: string): Promise<{ recoveryCode: string; hash: string }> {
  const recoveryCode = newCode();
  return { recoveryCode, hash: await slowHash(readCode(recoveryCode), address) };
}

/**
 * A recovery code from the operator, for an owner who has lost everything. Until it is used nothing else opens the
 * account: somebody else may know the password, and would replace the code.
 */
export async function lastResort(accounts: Accounts, account: number): Promise<string> {
  const [{ recoveryCode, hash }, nobodys] = await Promise.all([newRecovery(''), slowHash(newCode(), '')]);
  accounts.together(() => {
    accounts.setPassword(account, nobodys);
    accounts.setRecovery(account, hash);
  });
  accounts.signal('Code de récupération créé par l’opérateur', account);
  return recoveryCode;
}

export function entrance(accounts: Accounts, door: Doorkeeper): Entrance {
  const newAccounts = allowances(NEW_ACCOUNTS);
  const newCodes = allowances(NEW_CODES);
  const mistakes = {
    pair: allowances(MISTAKES.pair),
    slips: allowances(MISTAKES.slips),
    address: allowances(MISTAKES.address),
    calm: allowances(MISTAKES.calm),
    account: allowances(MISTAKES.account),
    browser: allowances(MISTAKES.browser),
  };
  const entries = { password: allowances(ENTRIES), code: allowances(ENTRIES) };
  const wrongCodes = allowances(WRONG_CODES);
  const wrongInvitations = allowances(WRONG_CODES);

  /** Takes one permission of each kind, and gives them back when the work could not be done or did not need them. */
  async function allowed<T>(
    limits: Allowance[],
    work: () => Promise<T> | T,
    isFree?: (done: T) => boolean,
  ): Promise<T> {
    if (limits.some((limit) => limit.left() < 1)) throw new Refusal(PATIENCE, 429);
    // Paid in advance, so that many tries at once do not share one permission.
    for (const limit of limits) limit.spend();
    let isPaid = false;
    try {
      const done = await work();
      isPaid = !isFree?.(done);
      return done;
    } finally {
      if (!isPaid) for (const limit of limits) limit.giveBack();
    }
  }

  /** Lets only so many wrong answers pass. Right ones cost nothing of that, and have a limit of their own if need be. */
  async function guarded(
    limits: Allowance[],
    refused: string,
    test: () => Promise<boolean> | boolean,
    rights?: Allowance,
  ): Promise<void> {
    if (rights && rights.left() < 1) throw new Refusal(PATIENCE, 429);
    if (!(await allowed(limits, test, (right) => right))) throw new Refusal(refused, 403);
    rights?.owe(1);
  }

  const entriesOf = (kind: keyof typeof entries, { address }: Visitor, known: Known | null): Allowance =>
    entries[kind](`${neighbourhood(address)} ${known?.id}`);

  const findAccount = (name: unknown): Known | null =>
    accounts.find(cleanName(name)) ?? accounts.find(newName(text(name).slice(0, 100)));

  /** A slow hash takes its time. Whoever was let in by what no longer holds when it is done stays outside. */
  function mustStand(known: Known, secret: 'password' | 'recovery', refused: string): Known {
    const present = accounts.find(known.name);
    if (present?.[secret] !== known[secret]) throw new Refusal(refused, 403);
    return present;
  }

  function triesOf({ address, token }: Visitor, known: Known | null, name: unknown): Allowance[] {
    if (known && accounts.isKnown(token, known.id)) return [mistakes.browser(token)];
    // A whole network counts as one: its tries would else use up those of the account, and keep its owner outside.
    const pair = `${neighbourhood(address)} ${known?.id ?? cleanName(name).toLowerCase()}`;
    const slips = mistakes.slips(pair);
    const isCalm = known && slips.left() >= 1;
    // Everybody's slips of the pen do not add up to those of one guesser.
    const shared = [mistakes.address(address), ...(isCalm ? [mistakes.calm(address)] : [])];
    const open = shared.find((limit) => limit.left() >= 1);
    if (!open) throw new TooMany(GUESSED, 'wrong passwords');
    const limits = [mistakes.pair(pair), open];
    if (isCalm) limits.push(slips);
    if (known) limits.push(mistakes.account(String(known.id)));
    return limits;
  }

  /** Refuses whoever does not know the account's password; nobody's account has none that is right. */
  async function mustKnow(
    visitor: Visitor,
    known: Known | null,
    { name, password }: Fields,
    refused: string,
  ): Promise<Known> {
    const { address } = visitor;
    const test = async () => {
      const right = await isHashOf(text(password).slice(0, PASSWORD.most), known?.password ?? null, address);
      if (!right) accounts.signal('Mot de passe refusé', known?.id);
      return right;
    };
    await guarded(triesOf(visitor, known, name), refused, test, entriesOf('password', visitor, known));
    const present = mustStand(known!, 'password', refused);
    if (present.blocked) throw new Refusal('Ce compte est suspendu.', 403);
    return present;
  }

  function signedIn({ account }: Visitor): Account {
    if (!account) throw new Refusal(SIGNED_OUT, 401);
    return account;
  }

  /** Opens a session in place of the visitor's present one. */
  function enter(visitor: Visitor, account: number): Entered {
    return { token: accounts.open(account, door.generation(), visitor.token) };
  }

  return {
    async register(visitor, fields) {
      const name = readName(fields.name);
      const password = readPassword(fields.password);
      const invitation = door.inviteOnly() ? readCode(text(fields.invitation)) : null;
      const { address } = visitor;
      if (invitation !== null)
        await guarded([wrongInvitations(address)], WRONG.invitation, () => {
          if (accounts.isInvited(invitation)) return true;
          accounts.signal('Invitation refusée');
          return false;
        });
      if (accounts.isTaken(name) || door.isSimulated(name)) throw new Refusal(TAKEN, 409);
      const limits = invitation === null ? [newAccounts(neighbourhood(address))] : [];
      if (limits.some((limit) => limit.left() < 1)) throw new TooMany(CROWDED, 'new accounts');
      const hash = await allowed(limits, () => slowHash(password, address));
      return accounts.together(() => {
        const account = accounts.register(name, hash, invitation);
        if (!account) throw new Refusal(accounts.isTaken(name) ? TAKEN : WRONG.invitation, 409);
        return enter(visitor, account.id);
      });
    },

    async login(visitor, fields) {
      const { id } = await mustKnow(visitor, findAccount(fields.name), fields, WRONG.login);
      return enter(visitor, id);
    },

    async recover(visitor, fields) {
      const { address, token } = visitor;
      const password = readPassword(fields.password);
      const known = findAccount(fields.name);
      const isOwn = known && accounts.isKnown(token, known.id);
      const test = async () => {
        const right = await isHashOf(readCode(text(fields.code).slice(0, 64)), known?.recovery ?? null, address);
        if (!right) accounts.signal('Code de récupération refusé', known?.id);
        return right;
      };
      await guarded([wrongCodes(isOwn ? token : address)], WRONG.recover, test, entriesOf('code', visitor, known));
      // A code opens once. Who has used it needs the next one in hand: there is no other way back in.
      const [hash, next] = await Promise.all([slowHash(password, address), newRecovery(address)]);
      const { blocked } = mustStand(known!, 'recovery', WRONG.recover);
      const entered = accounts.together(() => {
        accounts.setPassword(known!.id, hash);
        accounts.setRecovery(known!.id, next.hash);
        // Whoever had the old password is out, and has no more tries than a stranger.
        accounts.forgetAll(known!.id);
        // Who is suspended has a password again, and stays outside.
        return blocked ? {} : enter(visitor, known!.id);
      });
      accounts.signal('Compte récupéré par son code', known!.id);
      return { ...entered, once: { recoveryCode: next.recoveryCode } };
    },

    logout({ token }) {
      accounts.close(token);
      return {};
    },

    logoutOther(visitor) {
      accounts.closeAll(signedIn(visitor).id, visitor.token);
      return {};
    },

    /** Asks for the password: a stolen session would else become a stolen account. */
    async recoveryCode(visitor, fields) {
      const { id, name } = signedIn(visitor);
      const known = await mustKnow(visitor, accounts.find(name), fields, WRONG.password);
      const { recoveryCode, hash } = await allowed([newCodes(String(id))], () => newRecovery(visitor.address));
      if (accounts.visitor(visitor.token)?.id !== id) throw new Refusal(SIGNED_OUT, 401);
      mustStand(known, 'password', WRONG.password);
      accounts.setRecovery(id, hash);
      accounts.signal('Code de récupération créé', id);
      return { once: { recoveryCode } };
    },

    profile(visitor, fields) {
      const account = signedIn(visitor);
      const avatar = fields.avatar as number;
      if (!Number.isInteger(avatar) || avatar < 1 || avatar > 8) throw new Refusal('Choisis un portrait.');
      accounts.setProfile(account.id, { avatar, preferences: readPreferences(fields.preferences) });
      return {};
    },
  };
}

function readPreferences(raw: unknown): Preferences {
  const fields = (typeof raw === 'object' && raw !== null ? raw : {}) as Fields;
  const hour = (value: unknown) => (/^([01]\d|2[0-3]):[0-5]\d$/.test(text(value)) ? text(value) : '');
  const quietStart = hour(fields.quietStart);
  const quietEnd = hour(fields.quietEnd);
  if (!quietStart !== !quietEnd)
    throw new Refusal('Indique les deux heures de silence ou laisse les deux champs vides.');
  const categories = Object.keys(alertLabels).map((name) => [name, fields[name] !== false]);
  return {
    language: fields.language === 'en' ? 'en' : 'fr',
    alerts: fields.alerts === true,
    quietStart,
    quietEnd,
    ...Object.fromEntries(categories),
  };
}

/** The actions that the host answers from its own books: how people come in, leave, and keep their account. */
import { allowances } from '../allowance.ts';
import { alertLabels } from '../../front/profile/tables.ts';
import type { Preferences } from '../../front/snapshot.ts';
import type { Account, Accounts, Guest } from './accounts.ts';
import { newCode, readCode } from './private-codes.ts';
import { Refusal } from './refusal.ts';
import { isHashOf, slowHash } from './slow-hash.ts';

/** Who sends a request. */
export interface Visitor {
  account: Guest | null;
  /** The session's token, or an empty text. */
  token: string;
  address: string;
}

export interface Entered {
  /** A new session, or an empty text when it ended. Absent: it stays. */
  token?: string;
  /** Shown in this one answer. */
  once?: { recoveryCode?: string; invitation?: string };
}

/** What the entrance must know of the game. */
interface Doorkeeper {
  inviteOnly(): boolean;
  generation(): number;
  /** A simulated commander has this name. */
  isSimulated(name: string): boolean;
}

export type Fields = Record<string, unknown>;
export type Entrance = Record<string, (visitor: Visitor, fields: Fields) => Promise<Entered> | Entered>;

/** Wrong passwords and codes: of one account from one address, from one address, and of one account from everywhere. */
const MISTAKES = {
  pair: { most: 10, perSecond: 1 / 60 },
  address: { most: 100, perSecond: 0.5 },
  account: { most: 200, perSecond: 0.05 },
};
/** A school or a phone network shares one address. */
const NEW_ACCOUNTS = { most: 100, perSecond: 0.1 };

const NAME = { least: 2, most: 24 };
const PASSWORD = { least: 10, most: 128 };

const WRONG = {
  login: 'Nom ou mot de passe incorrect.',
  recover: 'Nom ou code de récupération incorrect.',
  invitation: 'Cette invitation n’est pas valable. Demande un nouveau code.',
};
const TAKEN = 'Ce nom est déjà pris. Choisis-en un autre.';
const PATIENCE = 'Trop d’essais. Attends une minute avant de réessayer.';
const SIGNED_OUT = 'Connecte-toi pour continuer.';

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** A name without signs that nobody sees, and with single spaces. */
const cleanName = (value: unknown): string =>
  text(value)
    .slice(0, 100)
    .normalize('NFC')
    .replace(/[\p{C}\u034f\u115f\u1160\u3164\uffa0\s]+/gu, ' ')
    .trim();

function readName(value: unknown): string {
  const name = cleanName(value);
  if (name.length < NAME.least || name.length > NAME.most)
    throw new Refusal(`Choisis un nom de ${NAME.least} à ${NAME.most} caractères.`);
  if (/^[\p{N}\s]+$/u.test(name)) throw new Refusal('Un nom doit contenir au moins une lettre.');
  return name;
}

function readPassword(value: unknown): string {
  const password = text(value);
  if (password.length < PASSWORD.least || password.length > PASSWORD.most)
    throw new Refusal(`Choisis un mot de passe de ${PASSWORD.least} à ${PASSWORD.most} caractères.`);
  return password;
}

export function entrance(accounts: Accounts, door: Doorkeeper): Entrance {
  const newAccounts = allowances(NEW_ACCOUNTS);
  const mistakes = {
    pair: allowances(MISTAKES.pair),
    address: allowances(MISTAKES.address),
    account: allowances(MISTAKES.account),
  };

  /** Lets only so many wrong answers pass; a right one costs nothing. */
  async function guarded(
    { address }: Visitor,
    name: string,
    refused: string,
    test: () => Promise<boolean> | boolean,
  ): Promise<void> {
    const limits = [
      mistakes.pair(`${address} ${name}`),
      mistakes.address(address),
      ...(name ? [mistakes.account(name)] : []),
    ];
    if (limits.some((limit) => limit.left() < 1)) throw new Refusal(PATIENCE, 429);
    // Paid in advance, so that many tries at once do not share one permission.
    for (const limit of limits) limit.spend();
    if (!(await test())) throw new Refusal(refused, 403);
    for (const limit of limits) limit.giveBack();
  }

  function signedIn({ account }: Visitor): Account {
    if (!account) throw new Refusal(SIGNED_OUT, 401);
    return account;
  }

  /** Opens a session in place of the visitor's present one. */
  function enter(visitor: Visitor, account: number): Entered {
    if (visitor.token) accounts.close(visitor.token);
    return { token: accounts.open(account, door.generation()) };
  }

  return {
    async register(visitor, fields) {
      const name = readName(fields.name);
      const password = readPassword(fields.password);
      const invitation = door.inviteOnly() ? readCode(text(fields.invitation)) : null;
      if (invitation !== null)
        await guarded(visitor, '', WRONG.invitation, () => {
          if (accounts.isInvited(invitation)) return true;
          accounts.signal('Invitation refusée');
          return false;
        });
      if (accounts.isTaken(name) || door.isSimulated(name)) throw new Refusal(TAKEN, 409);
      if (!newAccounts(visitor.address).spend()) throw new Refusal(PATIENCE, 429);
      const account = accounts.register(name, await slowHash(password), invitation);
      if (!account) throw new Refusal(accounts.isTaken(name) ? TAKEN : WRONG.invitation, 409);
      return enter(visitor, account.id);
    },

    async login(visitor, fields) {
      const known = accounts.find(cleanName(fields.name));
      await guarded(visitor, known ? String(known.id) : '', WRONG.login, async () => {
        const right = await isHashOf(text(fields.password).slice(0, PASSWORD.most), known?.password ?? null);
        if (!right) accounts.signal('Mot de passe refusé', known?.id);
        return right;
      });
      if (known!.blocked) throw new Refusal('Ce compte est suspendu.', 403);
      return enter(visitor, known!.id);
    },

    async recover(visitor, fields) {
      const password = readPassword(fields.password);
      const known = accounts.find(cleanName(fields.name));
      await guarded(visitor, known ? String(known.id) : '', WRONG.recover, async () => {
        const right = await isHashOf(readCode(text(fields.code).slice(0, 64)), known?.recovery ?? null);
        if (!right) accounts.signal('Code de récupération refusé', known?.id);
        return right;
      });
      if (known!.blocked) throw new Refusal('Ce compte est suspendu.', 403);
      accounts.setPassword(known!.id, await slowHash(password));
      // Whoever had the old password is out.
      accounts.closeAll(known!.id);
      return enter(visitor, known!.id);
    },

    logout({ token }) {
      accounts.close(token);
      return { token: '' };
    },

    logoutOther(visitor) {
      accounts.closeAll(signedIn(visitor).id, visitor.token);
      return {};
    },

    async recoveryCode(visitor) {
      const account = signedIn(visitor);
      const recoveryCode = newCode();
      accounts.setRecovery(account.id, await slowHash(readCode(recoveryCode)));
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

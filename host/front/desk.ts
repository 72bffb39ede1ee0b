/** What administrators order of the host itself: who may come in, and copies of everything. */
import type { Accounts } from './accounts.ts';
import type { Entrance, Fields, Visitor } from './entrance.ts';
import { newCode, readCode } from './private-codes.ts';
import { Refusal } from './refusal.ts';

/**
 * Returns handlers by action name. Each calls `administrator` before it touches anything, so a
 * refused order leaves no trace, and calls `record` last, so an order that throws on the way is
 * not recorded as done.
 */
export function desk(
  accounts: Accounts,
  backup: () => Promise<void>,
  record: (visitor: Visitor, what: string) => void,
): Entrance {
  const administrator = ({ account }: Visitor) => {
    if (!account?.admin) throw new Refusal('Réservé à l’administration.', 403);
    return account;
  };

  /** What an administrator decides about an account's access. */
  const decisions: Record<string, { signal: string; apply: (account: number) => void }> = {
    disconnect: { signal: 'Sessions fermées', apply: (account) => accounts.closeAll(account) },
    block: {
      signal: 'Compte suspendu',
      // The flag stops later logins, which check it after the password; closing the sessions puts
      // out whoever is already in.
      apply(account) {
        accounts.setBlocked(account, true);
        accounts.closeAll(account);
      },
    },
    allow: { signal: 'Compte réactivé', apply: (account) => accounts.setBlocked(account, false) },
  };

  return {
    adminInvite(visitor) {
      const { id } = administrator(visitor);
      // Only the form that `readCode` gives is stored. Registration puts the typed code through
      // the same function, so the two can be compared.
      const invitation = newCode();
      accounts.invite(readCode(invitation));
      accounts.signal('Invitation créée', id);
      record(visitor, 'Invitation créée');
      return { once: { invitation } };
    },
    adminRevokeInvites(visitor) {
      const { id } = administrator(visitor);
      accounts.voidInvitations();
      accounts.signal('Invitations annulées', id);
      record(visitor, 'Invitations annulées');
      return {};
    },
    adminAccess(visitor, { name, mode }: Fields) {
      const { id } = administrator(visitor);
      // `hasOwn` keeps inherited names out: a mode of `toString` would otherwise find a function
      // instead of a decision.
      const decision = typeof mode === 'string' && Object.hasOwn(decisions, mode) && decisions[mode];
      if (!decision) throw new Refusal('Choisis une décision.');
      const account = typeof name === 'string' && accounts.find(name);
      if (!account) throw new Refusal('Aucun compte ne porte ce nom.', 404);
      if (account.id === id) throw new Refusal('Cette décision te fermerait la porte.');
      decision.apply(account.id);
      // Filed under the account concerned, whereas the signals about invitations go under the
      // administrator's own id.
      accounts.signal(decision.signal, account.id);
      record(visitor, `${decision.signal} · ${account.name}`);
      return {};
    },
    async adminBackup(visitor) {
      administrator(visitor);
      // When the copy fails, the rejection passes through and no verified backup is recorded.
      await backup();
      record(visitor, 'Sauvegarde vérifiée');
      return {};
    },
  };
}

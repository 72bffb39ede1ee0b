import type { Shell } from './state.ts';

/** Messages and rewards. */
export interface MailboxScreen {
  mailbox(): string;
}

// stand-in: mailbox
export function mailboxScreen(_shell: Shell): MailboxScreen {
  return {
    mailbox: () => '',
  };
}

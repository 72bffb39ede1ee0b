import { INVITED_HOURS } from '../admin/tables.ts';
import type { StateSnapshot } from '../snapshot.ts';

/** Whose code was shown last. */
let owner: string | undefined;

/** Shows a code that comes only once, and forgets it. An open one closes when another player comes into the page. */
export function showSecret(state: StateSnapshot): void {
  const dialog = document.querySelector<HTMLDialogElement>('#secret')!;
  const code = state.invitation ?? state.recoveryCode;
  if (!code) {
    if (state.user && state.user !== owner) dialog.close();
    return;
  }
  owner = state.user;
  const [title, text] = state.invitation
    ? [
        'Invitation privée',
        `Copie ce code et transmets-le en privé à une seule personne. Il expire dans ${INVITED_HOURS} heures et ne sera plus affiché.`,
      ]
    : [
        'Code de récupération',
        'Conserve ce code dans un endroit sûr. Il remplace le précédent et ne sera plus affiché.',
      ];
  dialog.querySelector('h2')!.textContent = title;
  dialog.querySelector('p')!.textContent = text;
  dialog.querySelector('code')!.textContent = code;
  delete state.invitation;
  delete state.recoveryCode;
  if (!dialog.open) dialog.showModal();
}

/** Nothing of the code stays in the page once the dialog is closed. */
export function forgetSecrets(): void {
  const dialog = document.querySelector<HTMLDialogElement>('#secret')!;
  dialog.addEventListener('close', () => {
    dialog.querySelector('code')!.textContent = '';
    // The page was drawn anew below it, so its field can't take the focus back.
    if (dialog.contains(document.activeElement) || document.activeElement === document.body) {
      document.querySelector<HTMLElement>('main')?.focus({ preventScroll: true });
    }
  });
}

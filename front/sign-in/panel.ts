/** What a stranger sees first: the game's promise, and the form that opens it. */
import { updateNotice } from '../frame/panel.ts';
import { field, form, link, submit, text } from '../kit/pieces.ts';
import { FILLED } from '../kit/purpose.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { PASSWORD } from './tables.ts';

export type EntryMode = 'register' | 'login' | 'recover';

const MODES: Record<EntryMode, [title: string, submit: string]> = {
  register: ['Créer un compte', 'Fonder ma cité'],
  login: ['Connexion', 'Reprendre ma partie'],
  recover: ['Récupérer mon compte', 'Changer le mot de passe'],
};

/** Names and codes are typed as they are. */
const PLAIN = { required: true, autocapitalize: 'none', spellcheck: 'false' };

export function entry({ inviteOnly, androidVersion }: StateSnapshot, mode: EntryMode): string {
  const [title, label] = MODES[mode];
  return [
    '<div class="entry">',
    promise,
    '<main tabindex="-1">',
    `<h1><img src="crest.png" alt="" width="44" height="44">${title}</h1>`,
    updateNotice(androidVersion),
    form(
      mode,
      'fields',
      field('Nom du commandant', 'name', { ...PLAIN, minlength: 2, maxlength: 24, autocomplete: 'username' }),
      mode === 'register' && inviteOnly && field('Invitation privée', 'invitation', { ...PLAIN, autocomplete: 'off' }),
      mode === 'recover' && field('Code de récupération', 'code', { ...PLAIN, autocomplete: 'off' }),
      field(`${mode === 'recover' ? 'Nouveau mot' : 'Mot'} de passe`, 'password', {
        type: 'password',
        required: true,
        minlength: PASSWORD.least,
        maxlength: PASSWORD.most,
        autocomplete: mode === 'login' ? 'current-password' : 'new-password',
        'aria-describedby': 'password-rule',
      }),
      `<p class="muted" id="password-rule">${PASSWORD.least} à ${PASSWORD.most} caractères. Pour ce test local, utilise un mot de passe unique.</p>`,
      submit(label, 'go'),
    ),
    '<nav class="ways">',
    ...(mode === 'login'
      ? [link('register', 'btn', 'Créer un compte'), link('recover', 'btn', 'Mot de passe oublié')]
      : [link('login', 'btn', 'J’ai déjà un compte')]),
    '</nav></main></div>',
  ].join('');
}

const promise = [
  '<header><i class="portal" aria-hidden="true"><i></i></i><div>',
  '<strong>Le Réveil des Varrows</strong>',
  text('game', 'Tarrowen'),
  text(
    '',
    'Une varrow s’ouvre au cœur de la capitale. Bâtis ta cité, rassemble ton alliance et gagne le droit de traverser.',
  ),
  '</div></header>',
].join('');

/**
 * Strangers fill in the first form that they see, and learn then that they have no account yet. What they typed goes
 * along to the next form; the answer puts it there. What the browser wrote and a forgotten password stay behind.
 */
export function carry(root: HTMLElement, mode: EntryMode): () => void {
  const fields = (): HTMLInputElement[] => [
    ...root.querySelectorAll<HTMLInputElement>(
      `.entry :is([name=name]${mode === 'recover' ? '' : ', [name=password]'})`,
    ),
  ];
  const typed = fields().map((field) => (field.matches(FILLED) ? '' : field.value));
  return () => fields().forEach((field, i) => (field.value = typed[i] ?? ''));
}

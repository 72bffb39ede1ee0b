/** What a stranger sees first: the game's promise, and the form that opens it. */
import { updateNotice } from '../frame/panel.ts';
import type { StateSnapshot } from '../snapshot.ts';

export type EntryMode = 'register' | 'login' | 'recover';

const MODES: Record<EntryMode, [title: string, submit: string]> = {
  register: ['Créer un compte', 'Fonder ma cité'],
  login: ['Connexion', 'Reprendre ma partie'],
  recover: ['Récupérer mon compte', 'Changer le mot de passe'],
};

const PLAIN = 'autocapitalize="none" spellcheck="false"';

export function entry({ inviteOnly, androidVersion }: StateSnapshot, mode: EntryMode): string {
  const [title, submit] = MODES[mode];
  const invitation =
    mode === 'register' && inviteOnly
      ? `<label>Invitation privée<input name="invitation" required autocomplete="off" ${PLAIN}></label>`
      : '';
  const code =
    mode === 'recover'
      ? `<label>Code de récupération<input name="code" required autocomplete="off" ${PLAIN}></label>`
      : '';
  const purpose = mode === 'login' ? 'current-password' : 'new-password';
  const links =
    mode === 'login'
      ? '<a class="btn" href="#register">Créer un compte</a><a class="btn" href="#recover">Mot de passe oublié</a>'
      : '<a class="btn" href="#login">J’ai déjà un compte</a>';
  return `<div class="entry"><header><i class="portal" aria-hidden="true"><i></i></i><div><strong>Le Réveil des Varrows</strong><p class="game">Tarrowen</p><p>Une varrow s’ouvre au cœur de la capitale. Bâtis ta cité, rassemble ton alliance et gagne le droit de traverser.</p></div></header><main tabindex="-1"><h1><img src="crest.png" alt="" width="44" height="44">${title}</h1>${updateNotice(androidVersion)}<form class="fields" data-action="${mode}"><label>Nom du commandant<input name="name" required minlength="2" maxlength="24" autocomplete="username" ${PLAIN}></label>${invitation}${code}<label>${mode === 'recover' ? 'Nouveau mot' : 'Mot'} de passe<input type="password" name="password" required minlength="10" maxlength="128" autocomplete="${purpose}"></label><p class="muted">10 à 128 caractères. Pour ce test local, utilise un mot de passe unique.</p><button class="go">${submit}</button></form><nav class="ways">${links}</nav></main></div>`;
}

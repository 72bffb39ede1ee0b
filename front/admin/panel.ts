/** The tools of those who run the game: clock, accounts, operations, reported messages. */
import { dateTime, esc, grouped, scene } from '../kit/markup.ts';
import type { Operations, StateSnapshot } from '../snapshot.ts';
import type { Send } from '../shell/sync.ts';
import { directory, search } from './directory.ts';
import * as moderation from './moderation.ts';
import * as operations from './operations.ts';

export { search };

const MEBIBYTE = 2 ** 20;

/** The whole screen: administration, operations, account directory and reported messages, in this order. */
export const render = (s: StateSnapshot): string =>
  `<div class="fit"><section class="cover slim">${scene('journal', 1, 28)}<div class="say"><h1>Administration</h1></div></section><div class="pad"><div class="ad">${admin(s)}${operations.render(s)}${directory()}${moderation.render(s)}</div></div></div>`;

/** Called after each render of the screen. */
export const bind = (root: HTMLElement, s: StateSnapshot, send: Send): void => operations.bind(root, s, send);

const button = (action: string, label: string, more = ''): string =>
  `<button type="button" class="btn" data-action="${action}"${more}>${label}</button>`;

function admin(s: StateSnapshot): string {
  const { ops } = s;
  return ops ? fast(ops) + restart(ops) + clock(s, ops) + entrance(s) + server(ops) + journal(ops) : '';
}

const fast = ({ fastTimers }: Operations): string =>
  `<section class="card"><h2>Mode rapide · mon compte</h2><p>Construction, améliorations, recherche et formation en 2 secondes. Les travaux en cours sont aussi accélérés. Les coûts restent les mêmes. Les autres joueurs et le calendrier du monde gardent leur rythme.</p>${button(
    'adminFastTimers',
    fastTimers ? '✓ Actif · Rétablir les délais normaux' : 'Activer les délais de 2 secondes',
    ` data-enabled="${!fastTimers}" aria-label="Délais de 2 secondes" aria-pressed="${!!fastTimers}"`,
  )}</section>`;

const restart = ({ resetBackup }: Operations): string =>
  `<section class="card"><h2>Nouvelle partie</h2><p>Tous les joueurs recommenceront en saison 1 avec un QG de niveau 1. Une sauvegarde sera vérifiée avant la remise à zéro.</p>${resetBackup ? `<p class="muted">Sauvegarde avant la dernière remise à zéro · ${esc(resetBackup)}</p>` : ''}<button type="button" class="btn" data-reset-game>Réinitialiser la partie pour tous</button></section>`;

function clock({ now, appOnly, natural }: StateSnapshot, { remaining }: Operations): string {
  const waiting =
    remaining > 0
      ? `<p class="ok">Simulation en cours · ${grouped(remaining)} heures restantes</p>${button('adminCancel', 'Annuler les heures restantes')}`
      : '';
  const world = appOnly
    ? ''
    : `<form class="fields" data-action="adminWorld"><h3>Nouveau monde</h3><label>Nom<input name="name" required maxlength="30" autocomplete="off"></label><button class="btn">Créer le monde</button></form>`;
  const advance = natural
    ? '<p>Semaine en temps réel. Horloge automatique.</p>'
    : `<form class="fields" data-action="adminAdvance"><h3>Avancer le temps</h3><p>Tous les mondes seront affectés. Sauvegarde avant de simuler une saison.</p><label>Durée en heures<input name="hours" type="number" min="1" value="24" required></label><p class="muted">7 jours = 168 h · 42 jours = 1 008 h</p><button class="btn">Avancer l’horloge</button></form>`;
  return `<section class="card"><h2>Horloge du jeu · ${dateTime(now)}</h2>${waiting}${advance}${world}</section>`;
}

function entrance({ inviteOnly, privateRemote }: StateSnapshot): string {
  const rule = inviteOnly
    ? 'Une invitation par nouveau compte, valable 24 heures.'
    : 'Les joueurs qui ont accès au serveur peuvent créer un compte.';
  const invitations = inviteOnly
    ? button('adminInvite', 'Créer une invitation') + button('adminRevokeInvites', 'Annuler toutes les invitations')
    : '';
  const mode = privateRemote
    ? ''
    : button(
        'adminInvites',
        inviteOnly ? 'Ouvrir les inscriptions et annuler les codes' : 'Exiger une invitation',
        ` data-locked="${!inviteOnly}"`,
      );
  return `<section class="card"><h2>Inscriptions</h2><p>${rule} Les comptes existants gardent leur accès. Ce réglage ne change pas le réseau.</p>${invitations}${mode}</section>`;
}

const server = ({ accounts, dbBytes, rss, backup }: Operations): string =>
  `<section class="card"><h2>Serveur</h2><p>${grouped(accounts)} comptes · Base de données ${grouped(dbBytes)} octets · Mémoire ${grouped(Math.round(rss / MEBIBYTE))} Mio</p>${button('adminBackup', 'Sauvegarder')}${backup ? `<p class="muted">${esc(backup)}</p>` : ''}</section>`;

const journal = ({ audit }: Operations): string =>
  `<section class="card"><h2>Journal</h2><ul class="ad-lines">${audit.map(({ at, action }) => `<li>${dateTime(at)} · ${esc(action)}</li>`).join('')}</ul></section>`;

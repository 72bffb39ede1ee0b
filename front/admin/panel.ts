/** The tools of those who run the game: clock, accounts, operations, reported messages. */
import { FAST_WAIT } from '../../shared/city-numbers.ts';
import { dateTime, esc, grouped, scene } from '../kit/markup.ts';
import { box, cover, field, form, type Inside, item, note, order, section, submit, text } from '../kit/pieces.ts';
import type { Operations, StateSnapshot } from '../snapshot.ts';
import type { Send } from '../shell/sync.ts';
import { directory, search } from './directory.ts';
import * as moderation from './moderation.ts';
import * as operations from './operations.ts';
import { INVITED_HOURS } from './tables.ts';

/**
 * Passed on, so whoever uses this screen can start the account search without importing the
 * directory.
 */
export { search };

/**
 * Bytes in one Mio, for the memory figure of the server card.
 */
const MEBIBYTE = 2 ** 20;

/** The whole screen: administration, operations, account directory and reported messages, in this order. */
export const render = (s: StateSnapshot): string =>
  box(
    'fit',
    cover('slim', scene('journal', 1, 28), '<h1>Administration</h1>'),
    box('pad', box('ad', s.ops && admin(s, s.ops), operations.render(s), directory(), moderation.render(s))),
  );

/** Called after each render of the screen. */
export const bind = (root: HTMLElement, s: StateSnapshot, send: Send): void => operations.bind(root, s, send);

/**
 * False and empty parts may be passed as contents, which lets the cards below write their
 * conditions inline.
 */
const card = (title: string, ...inside: Inside[]): string => section('card', `<h2>${title}</h2>`, ...inside);

/**
 * Sets the order of the cards. Both arguments are needed: the clock and the entrance read the
 * snapshot, the others the operations alone.
 */
const admin = (s: StateSnapshot, ops: Operations): string =>
  fast(ops) + restart(ops) + clock(s, ops) + entrance(s) + server(ops) + journal(ops);

/**
 * A switch: the order asks for the opposite of the present state. When fastTimers is missing it
 * counts as off, so enabled is 'true' and aria-pressed is 'false', not 'undefined'.
 */
const fast = ({ fastTimers: on }: Operations): string =>
  card(
    'Mode rapide · mon compte',
    text(
      '',
      `Construction, améliorations, recherche et formation en ${FAST_WAIT} secondes. Les travaux en cours sont aussi accélérés. Les coûts restent les mêmes. Les autres joueurs et le calendrier du monde gardent leur rythme.`,
    ),
    order(
      'adminFastTimers',
      { enabled: String(!on) },
      on ? '✓ Actif · Rétablir les délais normaux' : `Activer les délais de ${FAST_WAIT} secondes`,
      'btn',
      { 'aria-label': `Délais de ${FAST_WAIT} secondes`, 'aria-pressed': String(!!on) },
    ),
  );

/**
 * The note on the last backup appears only once there is one to name. The button is no order by
 * itself; it bears a marker instead of an action.
 */
const restart = ({ resetBackup }: Operations): string =>
  card(
    'Nouvelle partie',
    text(
      '',
      'Tous les joueurs recommenceront en saison 1 avec un QG de niveau 1. Une sauvegarde sera vérifiée avant la remise à zéro.',
    ),
    resetBackup && note(`Sauvegarde avant la dernière remise à zéro · ${esc(resetBackup)}`),
    '<button type="button" class="btn" data-reset-game>Réinitialiser la partie pour tous</button>',
  );

/**
 * The comparison with 0 matters: remaining alone would hand the number 0 to the card instead of
 * false. A natural clock runs by itself and therefore offers no form to advance it, and appOnly
 * takes away the form for new worlds.
 */
const clock = ({ now, appOnly, natural }: StateSnapshot, { remaining }: Operations): string =>
  card(
    `Horloge du jeu · ${dateTime(now)}`,
    remaining > 0 && text('ok', `Simulation en cours · ${grouped(remaining)} heures restantes`),
    remaining > 0 && order('adminCancel', {}, 'Annuler les heures restantes'),
    natural ? text('', 'Semaine en temps réel. Horloge automatique.') : advance(),
    !appOnly && newWorld(),
  );

/**
 * The field counts hours, so the note helps with longer spans: 7 × 24 = 168 and 42 × 24 = 1 008.
 * It starts at 24, one day.
 */
const advance = (): string =>
  form(
    'adminAdvance',
    'fields',
    '<h3>Avancer le temps</h3>',
    text('', 'Tous les mondes seront affectés. Sauvegarde avant de simuler une saison.'),
    field('Durée en heures', 'hours', { type: 'number', min: 1, value: 24, required: true }),
    note('7 jours = 168 h · 42 jours = 1 008 h'),
    submit('Avancer l’horloge'),
  );

/**
 * The name is limited to 30 characters by the browser and can't be left empty.
 */
const newWorld = (): string =>
  form(
    'adminWorld',
    'fields',
    '<h3>Nouveau monde</h3>',
    field('Nom', 'name', { required: true, maxlength: 30, autocomplete: 'off' }),
    submit('Créer le monde'),
  );

/**
 * Orders for invitations make sense only while one is required. The last button flips that rule:
 * with inviteOnly true it sends locked 'false' and opens the registrations. With privateRemote the
 * rule is shown but can't be changed here.
 */
const entrance = ({ inviteOnly, privateRemote }: StateSnapshot): string =>
  card(
    'Inscriptions',
    text(
      '',
      inviteOnly
        ? `Une invitation par nouveau compte, valable ${INVITED_HOURS} heures.`
        : 'Les joueurs qui ont accès au serveur peuvent créer un compte.',
      ' Les comptes existants gardent leur accès. Ce réglage ne change pas le réseau.',
    ),
    inviteOnly && order('adminInvite', {}, 'Créer une invitation'),
    inviteOnly && order('adminRevokeInvites', {}, 'Annuler toutes les invitations'),
    !privateRemote &&
      order(
        'adminInvites',
        { locked: String(!inviteOnly) },
        inviteOnly ? 'Ouvrir les inscriptions et annuler les codes' : 'Exiger une invitation',
      ),
  );

/**
 * The database is told in bytes, the memory in rounded Mio: an rss of 157 286 400 reads 150. The
 * backup line is left out while there is none.
 */
const server = ({ accounts, dbBytes, rss, backup }: Operations): string =>
  card(
    'Serveur',
    text(
      '',
      `${grouped(accounts)} comptes · Base de données ${grouped(dbBytes)} octets · `,
      `Mémoire ${grouped(Math.round(rss / MEBIBYTE))} Mio`,
    ),
    order('adminBackup', {}, 'Sauvegarder'),
    backup && note(esc(backup)),
  );

/** Lines of a journal, newest first. */
const journal = ({ audit }: Operations): string =>
  card(
    'Journal',
    `<ul class="ad-lines">${audit.map(({ at, action }) => item('', `${dateTime(at)} · ${esc(action)}`)).join('')}</ul>`,
  );

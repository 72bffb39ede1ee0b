/** The account's own screen: portrait, language, alerts, this device, world and access. */
import { preferences } from '../kit/device/preferences.ts';
import { esc, scene } from '../kit/markup.ts';
import {
  attributes,
  box,
  check,
  choice,
  field,
  fold,
  form,
  note,
  order,
  section,
  submit,
  text,
} from '../kit/pieces.ts';
import { worlds } from '../sign-in/worlds.ts';
import type { ActionRecord, AlertKind, Preferences, StateSnapshot } from '../snapshot.ts';
import { journal } from './alerts.ts';
import { portrait } from './portrait.ts';
import { alertLabels, portraits } from './tables.ts';

/**
 * Feeds both the checkboxes and the reading of the form, so a kind added to the labels appears in
 * both.
 */
const KINDS = Object.keys(alertLabels) as AlertKind[];

/**
 * The journal is an empty string when there is nothing to list, and an account without a player
 * gets no list of worlds.
 */
export const profile = (s: StateSnapshot): string =>
  box(
    'fit narrow',
    section('cover slim', scene('journal', 2, 26), box('say', '<span class="kick">Commandant</span>', h1(s.user))),
    box(
      'pad',
      journal(s),
      settings(s),
      preferences(),
      s.player && worlds(s),
      access(),
      order('logout', {}, 'Se déconnecter'),
    ),
  );

const h1 = (name: unknown): string => `<h1>${esc(name)}</h1>`;

/**
 * Stands beside the profile form and not in it, because HTML forms cannot be nested and this one
 * is sent as an action of its own.
 */
const access = (): string =>
  section(
    'card',
    '<h2>Accès au compte</h2>',
    text('', 'Crée un code privé pour retrouver ton compte en cas d’oubli du mot de passe.'),
    form(
      'recoveryCode',
      'fields vd-access',
      field('Mot de passe', 'password', {
        type: 'password',
        required: true,
        maxlength: 128,
        autocomplete: 'current-password',
      }),
      submit('Générer un nouveau code'),
    ),
    order('logoutOther', {}, 'Déconnecter les autres appareils'),
  );

/**
 * Builds the form that `profileData` reads back, so the field names here and there must stay the
 * same. Without saved preferences, alerts as a whole are off but each kind is ticked, which
 * matches how `inform` treats missing values.
 */
function settings({ profile: held }: StateSnapshot): string {
  const wishes = held?.preferences;
  // A missing or unknown number falls back to 1: for 9, `portraits[8]` is undefined. One radio is
  // thus checked from the start; with none, the form would send avatar 0.
  const avatar = portraits[Number(held?.avatar) - 1] ? Number(held!.avatar) : 1;
  const faces = portraits.map(([name], i) => {
    const choose = attributes({ name: 'avatar', value: i + 1, checked: i + 1 === avatar });
    return `<label><input type="radio"${choose}>${portrait(i + 1)}${name}</label>`;
  });
  // A time input yields "23:30" or an empty string, the form that `isQuiet` compares as text.
  const silence = (name: 'quietStart' | 'quietEnd', label: string): string =>
    field(label, name, { type: 'time', value: wishes?.[name] ?? '' });
  return form(
    'profile',
    'card',
    '<fieldset><legend>Portrait du profil</legend>',
    box('vd-faces', ...faces),
    note('Le portrait du profil est indépendant du héros qui dirige ton armée.'),
    '</fieldset>',
    choice('Langue de la cité et des combats', 'language', { fr: 'Français', en: 'English' }, wishes?.language),
    note('Les panneaux du monde et les récits restent en français. Changer de langue recharge la vue de ta cité.'),
    '<h2>Alertes du jeu</h2>',
    check('Activer les alertes', 'alerts', wishes?.alerts === true),
    fold(
      'alert-kinds',
      'Choisir les événements et les heures silencieuses',
      '',
      ...KINDS.map((kind) => check(alertLabels[kind], kind, wishes?.[kind] !== false)),
      box('two', silence('quietStart', 'Silence à partir de'), silence('quietEnd', 'Jusqu’à')),
      note('Heure locale de cet appareil. Laisse les deux champs vides pour recevoir les alertes toute la journée.'),
    ),
    note(
      'Les alertes apparaissent pendant la partie. Les activités de la cité sont vérifiées à ton retour dans la ville. Les alertes ne sont pas envoyées lorsque le jeu est fermé.',
    ),
    permission(),
    submit('Enregistrer mon profil', 'go'),
  );
}

/**
 * Typed by the browser's own permission states, so each of them must have a label.
 */
const PERMISSION: Record<NotificationPermission, string> = {
  default: 'Autoriser les notifications sur cet appareil',
  granted: 'Notifications du navigateur autorisées',
  denied: 'Notifications bloquées dans le navigateur',
};

/** Only where the browser can notify at all. */
function permission(): string {
  // Has to come before the permission is read, since naming `Notification` where it does not exist
  // throws.
  if (!('Notification' in globalThis) || !isSecureContext) return '';
  const state = Notification.permission;
  // Only "default" leaves the button usable: once the player has granted or denied, the page
  // cannot bring up the question again.
  const asks = attributes({ id: 'permission', 'data-permission': true, disabled: state !== 'default' });
  return (
    `<button type="button" class="btn"${asks}>${PERMISSION[state]}</button>` +
    note('En arrière-plan, le navigateur peut retarder ou suspendre les alertes.')
  );
}

/** The order that the profile form stands for. */
export function profileData(form: HTMLFormElement): ActionRecord<'profile'> {
  // An unchecked box is absent from the form data, so its presence is its value.
  const data = new FormData(form);
  const text = (name: string) => String(data.get(name) ?? '');
  // Writes an explicit false for each unticked kind. Were it left out, `inform` would take the
  // kind as switched on, because it silences only on false.
  const kinds = Object.fromEntries(KINDS.map((kind) => [kind, data.has(kind)]));
  return {
    action: 'profile',
    avatar: Number(text('avatar')),
    preferences: {
      language: text('language') as Preferences['language'],
      quietStart: text('quietStart'),
      quietEnd: text('quietEnd'),
      alerts: data.has('alerts'),
      ...kinds,
    },
  };
}

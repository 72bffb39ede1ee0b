/** The account's own screen: portrait, language, alerts, this device, world and access. */
import { preferences } from '../kit/device/preferences.ts';
import { esc, scene } from '../kit/markup.ts';
import { worlds } from '../sign-in/worlds.ts';
import type { ActionRecord, AlertKind, Preferences, StateSnapshot } from '../snapshot.ts';
import { journal } from './alerts.ts';
import { portrait } from './portrait.ts';
import { alertLabels, portraits } from './tables.ts';

const KINDS = Object.keys(alertLabels) as AlertKind[];

export const profile = (s: StateSnapshot): string =>
  `<div class="fit narrow"><section class="cover slim">${scene('journal', 2, 26)}<div class="say"><span class="kick">Commandant</span><h1>${esc(s.user)}</h1></div></section><div class="pad">${journal(s)}${settings(s)}${preferences()}${s.player ? worlds(s) : ''}<section class="card"><h2>Accès au compte</h2><p>Crée un code privé pour retrouver ton compte en cas d’oubli du mot de passe.</p><button type="button" class="btn" data-action="recoveryCode">Générer un nouveau code</button><button type="button" class="btn" data-action="logoutOther">Déconnecter les autres appareils</button></section><button type="button" class="btn" data-action="logout">Se déconnecter</button></div></div>`;

function settings({ profile: held }: StateSnapshot): string {
  const wishes = held?.preferences;
  const avatar = portraits[Number(held?.avatar) - 1] ? Number(held!.avatar) : 1;
  const faces = portraits.map(
    ([name], i) =>
      `<label><input type="radio" name="avatar" value="${i + 1}"${i + 1 === avatar ? ' checked' : ''}>${portrait(i + 1)}${name}</label>`,
  );
  const kinds = KINDS.map((kind) => check(kind, alertLabels[kind], wishes?.[kind] !== false));
  return `<form class="card vd-settings" data-action="profile"><fieldset><legend>Portrait du profil</legend><div class="vd-faces">${faces.join('')}</div><p class="muted">Le portrait du profil est indépendant du héros qui dirige ton armée.</p></fieldset><label>Langue de la cité et des combats<select name="language"><option value="fr">Français</option><option value="en"${wishes?.language === 'en' ? ' selected' : ''}>English</option></select></label><p class="muted">Les panneaux du monde et les récits restent en français. Changer de langue recharge la vue de ta cité.</p><h2>Alertes du jeu</h2>${check('alerts', 'Activer les alertes', wishes?.alerts === true)}<details data-disclosure="alert-kinds"><summary>Choisir les événements et les heures silencieuses</summary>${kinds.join('')}<div class="two">${time('quietStart', 'Silence à partir de', wishes)}${time('quietEnd', 'Jusqu’à', wishes)}</div><p class="muted">Heure locale de cet appareil. Laisse les deux champs vides pour recevoir les alertes toute la journée.</p></details><p class="muted">Les alertes apparaissent pendant la partie. Les activités de la cité sont vérifiées à ton retour dans la ville. Les alertes ne sont pas envoyées lorsque le jeu est fermé.</p>${permission()}<button class="go">Enregistrer mon profil</button></form>`;
}

const check = (name: string, label: string, on: boolean): string =>
  `<label class="check"><input type="checkbox" name="${name}"${on ? ' checked' : ''}>${label}</label>`;

const time = (name: 'quietStart' | 'quietEnd', label: string, wishes: Preferences | undefined): string =>
  `<label>${label}<input type="time" name="${name}" value="${esc(wishes?.[name])}"></label>`;

const PERMISSION: Record<NotificationPermission, string> = {
  default: 'Autoriser les notifications sur cet appareil',
  granted: 'Notifications du navigateur autorisées',
  denied: 'Notifications bloquées dans le navigateur',
};

/** Only where the browser can notify at all. */
function permission(): string {
  if (!('Notification' in globalThis) || !isSecureContext) return '';
  const state = Notification.permission;
  return `<button type="button" class="btn" id="permission"${state === 'default' ? '' : ' disabled'}>${PERMISSION[state]}</button><p class="muted">En arrière-plan, le navigateur peut retarder ou suspendre les alertes.</p>`;
}

/** The order that the profile form stands for. */
export function profileData(form: HTMLFormElement): ActionRecord<'profile'> {
  const data = new FormData(form);
  const text = (name: string) => String(data.get(name) ?? '');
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

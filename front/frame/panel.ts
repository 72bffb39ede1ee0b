/** What surrounds every signed-in screen: who plays and with what, the ways to the other screens, the menu. */
import { esc, grouped, icon, scene } from '../kit/markup.ts';
import { portrait } from '../profile/portrait.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { admissions, unreadMessages } from '../social/rules.ts';
import { compareVersion } from './rules.ts';
import { clientVersion, titles } from './tables.ts';

/** The screens of the rail; all others stand in the menu. */
const PRIMARY = ['city', 'map', 'war', 'alliance', 'chat'];
const PRIMARY_WITHOUT_PLAYER = ['worlds', 'profile'];

const worldName = ({ worlds, player }: StateSnapshot): string | undefined =>
  worlds?.find((world) => world.id === player?.world)?.name;

export function updateNotice(version: unknown): string {
  const difference = compareVersion(version);
  if (difference === null) return '';
  if (difference === 0) return `<small>Application à jour · ${clientVersion}</small>`;
  if (difference < 0) return `<small>Serveur ${esc(version)} · application ${clientVersion}</small>`;
  return `<div class="vd-upgrade"><a class="btn" href="/android.apk">Mettre à jour · ${esc(version)}</a><small>Le téléchargement démarre dans Tarrowen. Confirme l’installation si Android te le demande.</small></div>`;
}

export const updateScreen = (version: unknown): string =>
  `<div class="fit narrow"><section class="cover slim">${scene('signals', 5, 24)}<div class="say"><h1>Mise à jour Android</h1></div></section><div class="pad"><section class="card"><h2>Tarrowen · ${clientVersion}</h2>${
    updateNotice(version) || '<p>Ce serveur ne propose aucune version Android identifiable.</p>'
  }<p>Le jeu vérifie automatiquement la version sur ton serveur actuel.</p><button type="button" class="btn" data-check-update>Vérifier les mises à jour</button><p class="muted" role="status" data-update-status></p></section></div></div>`;

/** `keys` are the screens that this user may open. */
export function frame(s: StateSnapshot, current: string, keys: string[], body: string): string {
  // Those who listen go from heading to heading; the map has none that is seen.
  const heading = body.includes('<h1') ? '' : `<h1 class="unseen">${titles[current]}</h1>`;
  return `${header(s)}<nav class="vd-rail" aria-label="Jeu">${rail(s, current)}${menu(s, current, keys)}</nav><main tabindex="-1">${heading}${body}</main>`;
}

function header(s: StateSnapshot): string {
  const { player, war } = s;
  const place = `${s.scenario ? 'Essai · ' : ''}${esc(worldName(s) ?? 'Tarrowen')}${war ? ` · S${esc(war.season)}` : ''}`;
  const funds = player
    ? `<a class="vd-funds" href="#shop" aria-label="Or et mérite" aria-describedby="vd-gold vd-merit"><span id="vd-gold"><i class="coin"></i><b>${grouped(player.gold)}</b> or</span><span id="vd-merit">${icon('merit')}<b>${grouped(player.merit)}</b> mérite</span></a>`
    : '';
  const news = s.announcement || isNewer(s);
  return `<header class="vd-hud"><a class="vd-who" href="#profile" aria-label="Profil de ${esc(s.user)}">${portrait(s.profile?.avatar)}<span><b>${esc(s.user)}</b><small>${place}</small></span></a>${funds}<button type="button" class="vd-menu" data-open-hub aria-label="Menu du jeu"><svg viewBox="0 0 22 20" aria-hidden="true"><path d="M2 4h18M2 10h18M2 16h18"/></svg>Menu${news ? '<i class="dot"></i>' : ''}</button></header>`;
}

export const isNewer = (s: StateSnapshot): boolean => (compareVersion(s.androidVersion) ?? 0) > 0;

function rail(s: StateSnapshot, current: string): string {
  const back =
    current === 'map' || current === 'worlds'
      ? ''
      : '<button type="button" class="vd-tab-back"><span aria-hidden="true">←</span>Retour</button>';
  const waiting: Record<string, number> = {
    chat: s.social ? unreadMessages(s.social) : 0,
    alliance: s.social ? admissions(s.social) : 0,
  };
  const links = (s.player ? PRIMARY : PRIMARY_WITHOUT_PLAYER).map((key) => {
    const number = waiting[key];
    const count = number ? `<span class="count">${number > 99 ? '99+' : number}</span>` : '';
    return `<a href="#${key}"${key === current ? ' aria-current="page"' : ''}>${icon(key)}${titles[key]}${count}</a>`;
  });
  return back + links.join('');
}

function menu(s: StateSnapshot, current: string, keys: string[]): string {
  const primary = s.player ? PRIMARY : PRIMARY_WITHOUT_PLAYER;
  const tiles = keys
    .filter((key) => key !== 'update' && !primary.includes(key))
    .map((key) => `<a href="#${key}"${key === current ? ' aria-current="page"' : ''}>${icon(key)}${titles[key]}</a>`);
  const { war } = s;
  const date =
    s.player && war
      ? `<p class="muted">${esc(worldName(s))} · Saison ${esc(war.season)} · Semaine ${esc(war.week)} · Jour ${esc(war.day)}</p>`
      : '';
  const version = clientVersion.replace(/\.0$/, '');
  return `<dialog id="vd-hub" aria-labelledby="vd-hub-title"><h2 id="vd-hub-title">Menu <small>· ${version}</small></h2>${
    isNewer(s) ? updateNotice(s.androidVersion) : '<a class="link next" href="#update">Mise à jour Android</a>'
  }${s.announcement ? `<p class="vd-announcement">${esc(s.announcement)}</p>` : ''}<div class="vd-tiles">${tiles.join('')}</div>${date}${
    s.scenario ? '<p class="muted">Partie d’essai indépendante de ta sauvegarde habituelle.</p>' : ''
  }<div class="vd-back-bar"><button type="button" class="btn wide" data-close-hub>← Retour</button></div></dialog>`;
}

/** Makes the frame's own controls work; `restore` opens the menu again that was open before a new render. */
export function bindFrame(root: HTMLElement, back: () => void, restore: boolean): void {
  const hub = root.querySelector<HTMLDialogElement>('#vd-hub');
  if (!hub) return;
  root.querySelector('[data-open-hub]')?.addEventListener('click', () => hub.showModal());
  root.querySelector('.vd-tab-back')?.addEventListener('click', back);
  hub.querySelector('[data-close-hub]')?.addEventListener('click', () => hub.close());
  hub.addEventListener('click', (event) => {
    const target = event.target as HTMLElement;
    if (target.closest('a') || (target === hub && isOutside(hub, event))) hub.close();
  });
  if (restore) hub.showModal();
}

/** The veil around a dialog belongs to it; only the place of the click tells them apart. */
function isOutside(dialog: HTMLDialogElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  const { left, right, top, bottom } = dialog.getBoundingClientRect();
  return x < left || x > right || y < top || y > bottom;
}

/** What surrounds every signed-in screen: who plays and with what, the ways to the other screens, the menu. */
import { giveBack } from '../kit/dialog.ts';
import { esc, grouped, icon, scene } from '../kit/markup.ts';
import { attributes, box, cover, link, note, section, text } from '../kit/pieces.ts';
import { portrait } from '../profile/portrait.ts';
import type { Player, StateSnapshot } from '../snapshot.ts';
import { alarms, unreadMessages } from '../social/rules.ts';
import { compareVersion } from './rules.ts';
import { clientVersion, titles } from './tables.ts';

/** The screens of the rail; all others stand in the menu. */
const PRIMARY = ['city', 'map', 'war', 'alliance', 'chat'];
/**
 * For somebody who is signed in but has no player in a world yet.
 */
const PRIMARY_WITHOUT_PLAYER = ['worlds', 'profile'];
/**
 * Both the rail and the menu ask this, so a screen that leaves the rail turns up in the menu,
 * provided that the user may open it.
 */
const primary = ({ player }: StateSnapshot): string[] => (player ? PRIMARY : PRIMARY_WITHOUT_PLAYER);

const worldName = ({ worlds, player }: StateSnapshot): string | undefined =>
  worlds?.find((world) => world.id === player?.world)?.name;

/**
 * Gives an empty string when the versions cannot be compared, and updateScreen relies on that to
 * put its own sentence there. A positive difference means that the server offers a newer version
 * than this application. `version` comes from outside and may be anything, so it is escaped
 * wherever it is shown.
 */
export function updateNotice(version: unknown): string {
  const difference = compareVersion(version);
  if (difference === null) return '';
  if (difference === 0) return `<small>Application à jour · ${clientVersion}</small>`;
  if (difference < 0) return `<small>Serveur ${esc(version)} · application ${clientVersion}</small>`;
  return box(
    'vd-upgrade',
    `<a class="btn" href="/android.apk">Mettre à jour · ${esc(version)}</a>`,
    '<small>Le téléchargement démarre dans Tarrowen. Confirme l’installation si Android te le demande.</small>',
  );
}

/**
 * The status line starts empty on purpose: with `role="status"`, text that is put there later is
 * read out by screen readers.
 */
export const updateScreen = (version: unknown): string =>
  box(
    'fit narrow',
    cover('slim', scene('signals', 5, 24), '<h1>Mise à jour Android</h1>'),
    box(
      'pad',
      section(
        'card',
        `<h2>Tarrowen · ${clientVersion}</h2>`,
        updateNotice(version) || text('', 'Ce serveur ne propose aucune version Android identifiable.'),
        text('', 'Le jeu vérifie automatiquement la version sur ton serveur actuel.'),
        '<button type="button" class="btn" data-check-update>Vérifier les mises à jour</button>',
        '<p class="muted" role="status" data-update-status></p>',
      ),
    ),
  );

/** `keys` are the screens that this user may open. */
export function frame(s: StateSnapshot, current: string, keys: string[], body: string): string {
  // Those who listen go from heading to heading; the map has none that is seen.
  const heading = body.includes('<h1') ? '' : `<h1 class="unseen">${titles[current]}</h1>`;
  // `body` goes in as markup, so whoever builds it has to escape what users wrote. The `tabindex`
  // of -1 lets scripts move the focus to the new screen without adding a stop for the Tab key.
  return [
    header(s),
    `<nav class="vd-rail" aria-label="Jeu">${rail(s, current)}${menu(s, current, keys)}</nav>`,
    `<main tabindex="-1">${heading}${body}</main>`,
  ].join('');
}

function header(s: StateSnapshot): string {
  const { player, war } = s;
  // Without a known world the game's name stands in, and without a war the season is left out. A
  // trial in season 2 reads "Essai · Tarrowen · S2" when no world is found.
  const place = `${s.scenario ? 'Essai · ' : ''}${worldName(s) ?? 'Tarrowen'}${war ? ` · S${war.season}` : ''}`;
  const who = attributes({ class: 'vd-who', href: '#profile', 'aria-label': `Profil de ${s.user}` });
  // Other modules look these elements up: the treasure measures the bottom of `.vd-hud`, and the
  // purse animation takes the direct spans of `.vd-funds` by position, gold first, and rewrites
  // the `b` in each. Changing the classes or the order breaks both.
  return [
    '<header class="vd-hud">',
    `<a${who}>${portrait(s.profile?.avatar)}<span><b>${esc(s.user)}</b><small>${esc(place)}</small></span></a>`,
    player ? funds(player) : '',
    '<button type="button" class="vd-menu" data-open-hub aria-label="Menu du jeu">',
    '<svg viewBox="0 0 22 20" aria-hidden="true"><path d="M2 4h18M2 10h18M2 16h18"/></svg>Menu',
    s.announcement || isNewer(s) ? '<i class="dot"></i>' : '',
    '</button></header>',
  ].join('');
}

/** The label names the link, the amounts describe it to those who listen. */
const funds = ({ gold, merit }: Player): string =>
  [
    '<a class="vd-funds" href="#shop" aria-label="Or et mérite" aria-describedby="vd-gold vd-merit">',
    `<span id="vd-gold"><i class="coin"></i><b>${grouped(gold)}</b> or</span>`,
    `<span id="vd-merit">${icon('merit')}<b>${grouped(merit)}</b> mérite</span>`,
    '</a>',
  ].join('');

/**
 * Versions that cannot be compared count as not newer, so neither the dot nor the upgrade box
 * appears for them.
 */
export const isNewer = (s: StateSnapshot): boolean => (compareVersion(s.androidVersion) ?? 0) > 0;

/** A way to a screen, with the number of what waits there. */
function way(key: string, current: string, waiting = 0): string {
  // Zero shows no badge, 99 is still written out, and 100 becomes "99+".
  const count = waiting ? `<span class="count">${waiting > 99 ? '99+' : waiting}</span>` : '';
  const state = attributes({ href: `#${key}`, 'aria-current': key === current && 'page' });
  return `<a${state}>${icon(key)}${titles[key]}${count}</a>`;
}

function rail(s: StateSnapshot, current: string): string {
  // The map and the list of worlds get no way back, which is why bindFrame has to cope with a
  // missing button.
  const back =
    current === 'map' || current === 'worlds'
      ? ''
      : '<button type="button" class="vd-tab-back"><span aria-hidden="true">←</span>Retour</button>';
  // Only these two screens have a number; for any other key the lookup gives undefined, and way()
  // falls back to its default of 0.
  const waiting: Record<string, number> = {
    chat: s.social ? unreadMessages(s.social) : 0,
    alliance: s.social ? alarms(s.social, s.now) : 0,
  };
  return (
    back +
    primary(s)
      .map((key) => way(key, current, waiting[key]))
      .join('')
  );
}

function menu(s: StateSnapshot, current: string, keys: string[]): string {
  // The update screen is left out of the tiles because it has its own line above them: the upgrade
  // box when a newer version exists, else a plain link.
  const others = keys.filter((key) => key !== 'update' && !primary(s).includes(key));
  const { war } = s;
  // Still raw text here; it is escaped where it is shown, and it is shown only to somebody with a
  // player.
  const date = war && `${worldName(s)} · Saison ${war.season} · Semaine ${war.week} · Jour ${war.day}`;
  // Only one final ".0" is cut from the version: 3.1.0 reads 3.1, and 3.0.0 reads 3.0.
  return [
    '<dialog id="vd-hub" aria-labelledby="vd-hub-title">',
    `<h2 id="vd-hub-title">Menu <small>· ${clientVersion.replace(/\.0$/, '')}</small></h2>`,
    isNewer(s) ? updateNotice(s.androidVersion) : link('update', 'link next', 'Mise à jour Android'),
    s.announcement ? text('vd-announcement', esc(s.announcement)) : '',
    box('vd-tiles', ...others.map((key) => way(key, current))),
    s.player && date ? note(esc(date)) : '',
    s.scenario ? note('Partie d’essai indépendante de ta sauvegarde habituelle.') : '',
    box('vd-back-bar', '<button type="button" class="btn wide" data-close-hub>← Retour</button>'),
    '</dialog>',
  ].join('');
}

/** Makes the frame's own controls work; `restore` opens the menu again that was open before a new render. */
export function bindFrame(root: HTMLElement, back: () => void, restore: boolean): void {
  // The listeners sit on the elements themselves, so this has to run again after each render that
  // replaces them. A page without the menu gets none.
  const hub = root.querySelector<HTMLDialogElement>('#vd-hub');
  if (!hub) return;
  const opener = root.querySelector('[data-open-hub]');
  opener?.addEventListener('click', () => hub.showModal());
  // Bound to the close event and not to the buttons, so that it also runs when Escape or a chosen
  // link closes the menu.
  hub.addEventListener('close', () => giveBack(hub, opener));
  root.querySelector('.vd-tab-back')?.addEventListener('click', back);
  hub.querySelector('[data-close-hub]')?.addEventListener('click', () => hub.close());
  // A link closes the menu as it leads away. A click on the veil has the dialog itself as its
  // target, but so does one on the dialog's own padding; hence the second test by position.
  hub.addEventListener('click', (event) => {
    const target = event.target as HTMLElement;
    if (target.closest('a') || (target === hub && isOutside(hub, event))) hub.close();
  });
  // Comes last, when the listeners are in place: the new markup starts with a closed dialog, and
  // only showModal brings back the veil and keeps the focus inside.
  if (restore) hub.showModal();
}

/** The veil around a dialog belongs to it; only the place of the click tells them apart. */
function isOutside(dialog: HTMLDialogElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  // A click exactly on the border still counts as inside. With a left edge of 20, x = 20 keeps the
  // menu open and x = 19 closes it.
  const { left, right, top, bottom } = dialog.getBoundingClientRect();
  return x < left || x > right || y < top || y > bottom;
}

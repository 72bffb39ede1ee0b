/**
 * Compares each new snapshot with the last one and tells what the player asked to hear about. Alerts live as long as the
 * page: all go to a short journal, and at most one every 15 seconds is shown.
 */
import { isWithin } from '../../shared/milliseconds.ts';
import { isSetback } from '../ground/siege-orders.ts';
import { TRAILS } from '../ground/travel.ts';
import { commanderOf, has } from '../kit/commander.ts';
import { esc, timeOfDay } from '../kit/markup.ts';
import { announce, forgetNews, say } from '../kit/notice.ts';
import type { AlertKind, ChatRoom, Preferences, StateSnapshot, With } from '../snapshot.ts';
import { severityLimits } from './tables.ts';

const KEPT = 20;
/** Between two alerts that are shown, ms. */
const REST = 15_000;

let journalled: { at: number; text: string; tab: string; commander: string | undefined }[] = [];
let lastAt = 0;

/** `time` is "23:30", as the bounds are; without both bounds, or when they are equal, it is never quiet. */
export function isQuiet({ quietStart: start, quietEnd: end }: Preferences, time: string): boolean {
  if (!start || !end || start === end) return false;
  return start < end ? start <= time && time < end : time >= start || time < end;
}

const severity = (infection: number): number => severityLimits.filter((limit) => infection >= limit).length;

/** Raises one alert that leads to the screen `tab`. */
export function inform(s: StateSnapshot, kind: AlertKind, text: string, tab: string): void {
  const wishes = s.profile?.preferences;
  const now = new Date();
  const time = `${String(now.getHours()).padStart(2, '0')}:${String(now.getMinutes()).padStart(2, '0')}`;
  if (!wishes?.alerts || wishes[kind] === false || isQuiet(wishes, time)) return;
  const at = now.getTime();
  journalled = [{ at, text, tab, commander: commanderOf(s) }, ...journalled].slice(0, KEPT);
  if (isWithin(REST, lastAt, at)) return;
  lastAt = at;
  if (document.hidden) notify(text, tab);
  else announce(text);
}

function notify(text: string, tab: string): void {
  if (!('Notification' in globalThis) || Notification.permission !== 'granted') return;
  try {
    const notification = new Notification('Tarrowen', { body: text, tag: 'varrow-event', icon: '/icon-192.png' });
    notification.onclick = () => {
      window.focus();
      location.hash = tab;
      notification.close();
    };
  } catch {
    // Some phones take only notifications that were pushed.
  }
}

/** Called with each new snapshot, before it takes the place of the held one. */
export function changes(old: StateSnapshot | undefined, s: StateSnapshot): void {
  if (!s.user || s.user !== old?.user || commanderOf(s) !== commanderOf(old)) {
    journalled = [];
    lastAt = 0;
    forgetNews();
    return;
  }
  if (!has(s, 'player', 'war') || !has(old, 'player', 'war')) return;
  const tell = (kind: AlertKind, text: string, tab: string) => inform(s, kind, text, tab);

  const known = sieges(old);
  for (const [key, sector] of sieges(s)) {
    if (!known.has(key)) {
      tell('siege', `Ta garnison est assiégée au secteur ${sector}. Ouvre le bilan pour défendre le rempart.`, 'brief');
    }
  }
  frontier(old, s, tell);
  if (s.war.start !== old.war.start) tell('chapter', `Nouveau chapitre · ${s.war.chapter}`, 'war');
  if (s.war.day === 6 && old.war.day !== 6) tell('war', 'La guerre des Varrows commence.', 'war');
  const { infection } = s.war.self;
  if (severity(infection) !== severity(old.war.self.infection)) {
    tell('infection', `Infection · ${Math.round(infection)} %`, 'war');
  }
  const [before, after] = [old.economy, s.economy];
  if (before && after) {
    if (after.level > before.level) tell('reward', `Passe · niveau ${after.level}`, 'shop');
    if (after.levels.tech > before.levels.tech) tell('research', 'Cartographie terminée.', 'expeditions');
  }
  if (s.announcement && s.announcement !== old.announcement) {
    tell('governor', 'Nouvelle annonce du serveur.', 'profile');
  }
  const motion = s.social?.government?.motion;
  if (motion && motion.sector !== old.social?.government?.motion?.sector) {
    tell('governor', 'Nouvel objectif du gouverneur.', 'map');
  }
  const invitations = (state: StateSnapshot) =>
    (state.social?.alliances ?? []).filter(({ request }) => request === 'invite').map(({ id }) => id);
  const open = invitations(old);
  if (invitations(s).some((id) => !open.includes(id))) {
    tell('invite', 'Une alliance t’invite à la rejoindre.', 'alliance');
  }
  for (const room of s.social?.rooms ?? []) messages(room, old, s, tell);
  outcomes(old, s, tell);
  answers(old, s, tell);
}

type Tell = (kind: AlertKind, text: string, tab: string) => void;

/** One entry for each siege of a land, however many of the player's detachments defend it. */
function sieges(s: With<'player'>): Map<string, number> {
  const own = (s.world?.armies ?? []).filter(({ player }) => player === s.player.id);
  return new Map(
    own.flatMap(({ sector, ramparts = [] }) =>
      ramparts.map(({ enemy, until }) => [`${sector}-${enemy}-${until}`, sector] as const),
    ),
  );
}

/**
 * How a siege ended for its defenders, and for attackers who look at something else than the map, which shows them. And
 * why an army came home without a fight, which stands nowhere else in sight.
 */
function outcomes(old: StateSnapshot, s: With<'player'>, tell: Tell): void {
  const read = old.world?.reports?.[0]?.at ?? 0;
  const setback = s.world?.reports?.find(({ at, text }) => at > read && isSetback(text));
  if (setback) tell('siege', setback.text, 'map');
  const last = old.world?.battles?.[0]?.at ?? 0;
  for (const { at, sector, won, atk, def, guards } of s.world?.battles ?? []) {
    if (at <= last) return;
    if (guards.some(({ player }) => player === s.player.id)) {
      tell('siege', `Secteur ${sector} ${won ? 'perdu' : 'défendu'}, ${def} contre ${atk}.`, 'battles');
    } else {
      const outcome = won ? `Secteur ${sector} conquis` : `Assaut repoussé au secteur ${sector}`;
      const told = `${outcome}, ${atk} contre ${def}.`;
      if (location.hash === '#map') say(told);
      else tell('siege', told, 'battles');
    }
  }
}

/** What became of applications. The alliance's own screen shows it, and there they can be withdrawn. */
function answers(old: StateSnapshot, s: StateSnapshot, tell: Tell): void {
  if (location.hash === '#alliance') return;
  for (const { id, name, request } of old.social?.alliances ?? []) {
    if (request !== 'apply') continue;
    const own = s.social?.alliance;
    if (own?.id === id) tell('invite', `Candidature acceptée · ${name}`, 'alliance');
    else if (!own && s.social?.alliances.some((one) => one.id === id && !one.request)) {
      tell('invite', `Candidature déclinée · ${name}`, 'alliance');
    }
  }
}

function frontier(old: StateSnapshot, s: StateSnapshot, tell: Tell): void {
  const [before, event] = [old.world?.frontier, s.world?.frontier];
  if (!before || !event || before.id !== event.id || event.progress <= before.progress) return;
  const { sector } = event;
  if (before.progress < 2 && event.done) {
    tell(
      'frontier',
      `Défense commune réussie au secteur ${sector}. Dépôt et pistes prolongés à ${TRAILS.together} h.`,
      'brief',
    );
  } else if (before.progress === 0 && !event.mine) {
    const text = `Le premier défenseur a ouvert le dépôt du secteur ${sector}. Tu peux prolonger les pistes.`;
    tell('frontier', text, 'brief');
  }
}

function messages(room: ChatRoom, old: StateSnapshot, s: With<'player'>, tell: Tell): void {
  if (room.silent) return;
  const known = old.social?.rooms.find(({ key, room: id }) => key === room.key && id === room.room);
  const isPrivate = room.key.startsWith('dm:');
  if (!known && !(isPrivate && room.unread)) return;
  const last = Math.max(0, ...(known?.rows ?? []).map(({ id }) => id));
  const fresh = room.rows.filter(({ id, player }) => id > last && player !== s.player.id);
  if (!fresh.length) return;
  const name = `@${s.user!.toLowerCase()}`;
  if (isPrivate) tell('private', 'Nouveau message privé.', 'chat');
  else if (room.key === 'system') tell('governor', 'Nouvelle annonce mondiale.', 'chat');
  else if (fresh.some(({ text }) => text.toLowerCase().includes(name))) {
    tell('chat', 'Un commandant te mentionne.', 'chat');
  }
}

/** The alerts of this visit, newest first. */
export function journal(s: StateSnapshot): string {
  const own = journalled.filter(({ commander }) => commander === commanderOf(s));
  if (!own.length) return '';
  const rows = own.map(
    ({ at, text, tab }) =>
      `<a class="link next" href="#${tab}"><span><small>${timeOfDay(at)}</small>${esc(text)}</span></a>`,
  );
  return `<details class="card" data-disclosure="alerts"><summary>Alertes de cette session · ${own.length}</summary>${rows.join('')}</details>`;
}

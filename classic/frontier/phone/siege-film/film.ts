/** The siege on the screen: opened, fed with snapshots, and played. */
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import { unasked } from '../kit/navigation.ts';
import { unavailable } from '../kit/orders.ts';
import type { FilmState, Phone } from '../kit/phone.ts';
import { muteSiegeAudio } from './audio.ts';

/** A live film runs at most this far ahead of the last snapshot, s. */
const AHEAD = 0.4;
/** Dialogs over which a siege may open by itself. */
const GIVES_WAY = new Set(['', 'front', 'stronghold', 'operations']);

export const rallyOf = ({ v, film }: Phone) => v.rallies.find(({ id }) => id === film?.id);
export const recordOf = ({ m, film }: Phone) => m.replays.find(({ id }) => id === film?.id);

/** A live film whose siege is over. */
export const isOver = (phone: Phone): boolean => !!phone.film && !phone.film.replay && !rallyOf(phone);

/** The film tells how a siege ended, to whoever has its recording: no message has to. */
export const tellsEnd = (phone: Phone): boolean => !!phone.film?.replay || (isOver(phone) && !!recordOf(phone));

/** The host keeps a recording selected only while it is watched. */
function release(phone: Phone): void {
  if (phone.film?.replay || phone.film?.finalRequested) phone.send({ type: 'replay', id: '' });
}

/** What the film shows after this snapshot; nothing new when its recording is still on the way. */
function newData(phone: Phone, film: FilmState): SiegeCombat | undefined {
  const { replayCache } = phone;
  if (film.replay || film.finalRequested) return replayCache?.id === film.id ? replayCache.combat : undefined;
  return (rallyOf(phone) ?? phone.v.siegeEnds?.find(({ id }) => id === film.id))?.combat;
}

function takeData(phone: Phone, film: FilmState): void {
  const data = newData(phone, film);
  if (!data) return;
  const now = performance.now();
  if (!film.data) film.last = now;
  if (film.data?.t !== data.t) phone.sampleAt = now;
  film.data = data;
}

export function openFilm(phone: Phone, id: string, replay: boolean): void {
  if (!replay) release(phone);
  phone.seen.add(id);
  phone.film = {
    id,
    replay,
    paused: false,
    rate: 1,
    position: 0,
    after: 0,
    last: performance.now(),
    data: null,
    pending: 0,
    finalRequested: false,
    coming: false,
    analysis: false,
    chart: '',
    arrivals: 0,
  };
  if (replay) phone.send({ type: 'replay', id });
  else takeData(phone, phone.film);
}

/** `deselect`: the host may forget the recording. */
export function closeFilm(phone: Phone, deselect = true): void {
  if (deselect) release(phone);
  phone.film = null;
  muteSiegeAudio();
}

/** A siege that the seat's troops lay opens once by itself, unless the player is busy; defenders have an alert. */
function openOwnSiege(phone: Phone): void {
  if (phone.film || phone.placement || phone.battle || !GIVES_WAY.has(phone.dialog)) return;
  const siege = phone.v.rallies.find(
    ({ id, combat, members }) => combat && !phone.seen.has(id) && members.some((member) => member.id === phone.m.id),
  );
  if (!siege) return;
  openFilm(phone, siege.id, false);
  unasked(phone.theater);
}

/** Takes a snapshot; `reset`: another seat or campaign. */
export function receiveFilm(phone: Phone, reset: boolean): void {
  if (reset) {
    closeFilm(phone, false);
    phone.seen.clear();
    phone.replayCache = null;
  }
  if (phone.m.replay) phone.replayCache = phone.m.replay;
  openOwnSiege(phone);
  const { film } = phone;
  if (!film) return;
  // Snapshots may miss the closing blow, so the end is taken from the recording.
  if (isOver(phone) && !film.finalRequested && recordOf(phone)) {
    film.finalRequested = true;
    phone.send({ type: 'replay', id: film.id });
  }
  takeData(phone, film);
}

/** The recording of a siege that has just ended is on its way; until it comes, its last moment stands. */
const awaited = ({ replayCache }: Phone, film: FilmState): boolean =>
  film.finalRequested && replayCache?.id !== film.id;

const arrivals = ({ events }: SiegeCombat, t: number): number =>
  events.filter((event) => event.kind === 'arrival' && event.t <= t).length;

function play(phone: Phone, film: FilmState, data: SiegeCombat, now: number): void {
  const { paused } = film;
  if (!paused && !film.coming) {
    film.position = Math.min(data.duration, film.position + (Math.max(0, now - film.last) / 1000) * film.rate);
    film.paused = film.position >= data.duration;
  }
  const arrived = arrivals(data, film.position);
  // The line-ups follow whoever comes and goes, and the button the end.
  const changed = film.paused !== paused || film.arrivals !== arrived;
  film.arrivals = arrived;
  if (changed) phone.render();
}

/** Moves the film to this frame; animation-clock milliseconds. */
export function advanceFilm(phone: Phone, now: number): void {
  const { film } = phone;
  if (!film?.data) return;
  const { data } = film;
  if (film.replay) play(phone, film, data, now);
  else if (isOver(phone) && !awaited(phone, film)) film.position = data.duration;
  else {
    const ahead = unavailable(phone) ? 0 : Math.min(AHEAD, Math.max(0, now - phone.sampleAt) / 1000);
    film.position = Math.min(data.duration, data.t + ahead);
  }
  const ended = film.position >= data.duration && (film.replay || isOver(phone));
  film.after = ended ? film.after + Math.max(0, now - film.last) / 1000 : 0;
  film.last = now;
}

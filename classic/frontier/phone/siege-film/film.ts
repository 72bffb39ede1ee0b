/** The siege on the screen: opened, fed with snapshots, and played. */
import type { Phone } from '../kit/phone.ts';
import { muteSiegeAudio } from './audio.ts';

/** The host keeps a recording selected only while it is watched. */
function release(phone: Phone): void {
  if (phone.film?.replay || phone.film?.finalRequested) phone.send({ type: 'replay', id: '' });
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
    last: performance.now(),
    data: null,
    pending: 0,
    finalRequested: false,
    analysis: false,
    chart: '',
    arrivals: 0,
  };
  if (replay) phone.send({ type: 'replay', id });
}

/** `deselect`: the host may forget the recording. */
export function closeFilm(phone: Phone, deselect = true): void {
  if (deselect) release(phone);
  phone.film = null;
  muteSiegeAudio();
}

/** Takes a snapshot; `reset`: another seat or campaign. */
export function receiveFilm(phone: Phone, reset: boolean): void {
  if (reset) {
    closeFilm(phone, false);
    phone.seen.clear();
    phone.replayCache = null;
    return;
  }
  const { film } = phone;
  if (!film) return;
  const { replay, rallies } = { replay: phone.m.replay, rallies: phone.v.rallies };
  if (film.replay) film.data = replay?.id === film.id ? replay.combat : film.data;
  else film.data = rallies.find(({ id }) => id === film.id)?.combat ?? film.data;
}

/** Plays a recording on; animation-clock milliseconds. */
export function advanceFilm(phone: Phone, now: number): void {
  const { film } = phone;
  if (!film?.replay || !film.data) return;
  const second = Math.floor(film.position);
  if (!film.paused)
    film.position = Math.min(film.data.duration, film.position + ((now - film.last) / 1000) * film.rate);
  film.last = now;
  if (Math.floor(film.position) !== second) phone.render();
}

import './film.css';
import type { SiegePools } from '../../battles/siege/rules.ts';
import type { Order } from '../../engine/commands.ts';
import { baseAt, player } from '../kit/board.ts';
import { button, meter } from '../kit/markup.ts';
import { unavailable } from '../kit/orders.ts';
import type { FilmState, Phone, Screens } from '../kit/phone.ts';
import { clock, esc, n, t } from '../kit/text.ts';
import { muteSiegeAudio, unlockSiegeAudio } from './audio.ts';
import { closeFilm, openFilm } from './film.ts';

/** A jump starts this many seconds before the moment. */
const LEAD_IN = 0.65;
/** Milliseconds for which a siege power counts as on its way. */
const POWER_WAIT = 1300;

// stand-in: siege theatre; both camps' strength stands in for the battle's pictures

const rally = (phone: Phone) => phone.v.rallies.find(({ id }) => id === phone.film?.id);
const record = (phone: Phone) => phone.m.replays.find(({ id }) => id === phone.film?.id);

/** Strength at the shown moment. */
function pools(phone: Phone): SiegePools | null {
  const { film } = phone;
  if (!film?.data) return null;
  return film.replay
    ? (film.data.events.findLast((event) => event.t <= film.position) ?? film.data.initial)
    : film.data;
}

const camp = (name: string, strength: number, most: number, look = '') =>
  `<div class="sf-camp ${look}"><b>${esc(name)}</b><span>${n(strength)} / ${n(most)}</span>${meter(strength / Math.max(1, most))}</div>`;

function status(phone: Phone): string {
  const { film } = phone;
  const over = record(phone);
  if (film!.replay && film!.data) return `${clock(film!.position)} / ${clock(film!.data.duration)}`;
  const attack = rally(phone);
  if (attack) {
    const arrival = attack.phase === 'siege' ? t('Combat', 'Battle') : t('Impact', 'Impact');
    const end = attack.phase === 'siege' ? attack.end : attack.impact;
    return `${arrival} · ${clock(end - phone.v.time)}`;
  }
  return over ? `${t('Victoire', 'Victory')} · ${esc(over.won ? over.attacker : over.defender)}` : '…';
}

/** The layer above every screen. */
function theater(phone: Phone): string {
  const { film } = phone;
  const attack = rally(phone);
  const over = record(phone);
  const home = attack && baseAt(phone, attack.tile);
  const attacker = over?.attacker ?? player(phone, attack?.leader)?.name ?? '';
  const defender = over?.defender ?? home?.name ?? '';
  const strength = pools(phone);
  const pause = film!.paused ? t('Lecture', 'Play') : t('Pause', 'Pause');
  return `<div class="sf-film">
    <h2>${esc(attacker)} → ${esc(defender)}</h2>
    <p class="vr-gold">${status(phone)}</p>
    ${strength ? camp(attacker, strength.attack, strength.attackMax, 'danger') + camp(defender, strength.defense, strength.defenseMax) : ''}
    ${film!.replay ? `<div class="vr-two">${button('toggleFilm', pause)}${button('speedFilm', `× ${film!.rate}`)}</div>` : ''}
    ${button('closeFilm', t('Fermer', 'Close'), { look: 'vr-wide' })}
  </div>`;
}

/** Replaces the film's layer while a film runs. */
export const dialogs: Screens['dialogs'] = { film: theater };

// What its buttons do.

const liveFilm = ({ film }: Phone): FilmState | null => (film && !film.replay ? film : null);

function jump(phone: Phone, id: string): void {
  const film = phone.film?.replay ? phone.film : null;
  if (!film) return;
  film.position = Math.max(0, Number(id) - LEAD_IN);
  film.paused = false;
  film.last = performance.now();
  phone.theater.querySelector('[data-film-orders]')?.scrollTo(0, 0);
}

async function switchSound(phone: Phone): Promise<void> {
  phone.audioOn = !phone.audioOn;
  if (!phone.audioOn) muteSiegeAudio();
  else if (!(await unlockSiegeAudio().catch(() => false))) {
    phone.audioOn = false;
    phone.render();
  }
}

function seek({ film }: Phone, value: string, paused: boolean): void {
  if (!film?.replay) return;
  film.position = Number(value);
  film.last = performance.now();
  if (paused) film.paused = true;
}

export const taps: Screens['taps'] = {
  watchSiege: (phone, id) => openFilm(phone, id, false),
  replay: (phone, id) => openFilm(phone, id, true),
  closeFilm: (phone) => closeFilm(phone),
  toggleFilm({ film }) {
    if (!film) return;
    if (film.data && film.position >= film.data.duration) film.position = 0;
    film.paused = !film.paused;
    film.last = performance.now();
  },
  speedFilm({ film }) {
    if (film) film.rate = film.rate === 1 ? 2 : film.rate === 2 ? 0.5 : 1;
  },
  filmAudio: (phone) => void switchSound(phone),
  siegeOrder(phone, order) {
    const film = liveFilm(phone);
    if (film) phone.send({ type: 'siegeOrder', id: film.id, order: order as Order<'siegeOrder'>['order'] });
  },
  srToggle({ film }) {
    if (film?.replay) film.analysis = !film.analysis;
  },
  siegeSeek: jump,
  srJump: jump,
  siegeSkill(phone, hero) {
    const film = liveFilm(phone);
    if (!film || unavailable(phone)) return;
    film.pending = performance.now() + POWER_WAIT;
    phone.send({ type: 'siegeSkill', id: film.id, hero });
  },
};

export const fields: Screens['fields'] = {
  'data-sr-seek': (phone, value) => seek(phone, value, true),
  'data-seek': (phone, value) => seek(phone, value, false),
};

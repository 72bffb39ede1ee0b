import './film.css';
import { button, clock, esc, meter } from '../kit/markup.ts';
import { set } from '../kit/patch.ts';
import type { Shell } from '../kit/state.ts';
import type { SiegePools } from '../../battles/siege/rules.ts';
import { muteSiegeAudio } from './renderer.ts';

/** The siege film in its layer above every screen. */
export interface SiegeFilm {
  openFilm(id: string, replay: boolean): void;
  /** `deselect`: the host may forget the recording. */
  closeFilm(deselect?: boolean): void;
  /** Takes a snapshot; `reset`: another seat or campaign. */
  receiveFilm(reset: boolean): void;
  renderFilm(): void;
  /** Advances and draws the film; animation-clock milliseconds. */
  paintFilm(now: number): void;
}

// stand-in: siege theatre; both camps' strength stands in for the battle's pictures
export function siegeFilm(shell: Shell): SiegeFilm {
  const { state, theater, t } = shell;
  let shown = '';

  /** The host keeps a recording selected only while it is watched. */
  function release(): void {
    if (state.film?.replay || state.film?.finalRequested) shell.send({ type: 'replay', id: '' });
  }

  const rally = () => shell.v.rallies.find(({ id }) => id === state.film?.id);
  const record = () => shell.m.replays.find(({ id }) => id === state.film?.id);

  /** Strength at the shown moment. */
  function pools(): SiegePools | null {
    const { film } = state;
    if (!film?.data) return null;
    return film.replay
      ? (film.data.events.findLast((event) => event.t <= film.position) ?? film.data.initial)
      : film.data;
  }

  const camp = (name: string, strength: number, most: number, look = '') =>
    `<div class="sf-camp ${look}"><b>${esc(name)}</b><span>${shell.n(strength)} / ${shell.n(most)}</span>${meter(strength / Math.max(1, most))}</div>`;

  function status(): string {
    const { film } = state;
    const over = record();
    if (film!.replay && film!.data) return `${clock(film!.position)} / ${clock(film!.data.duration)}`;
    const attack = rally();
    if (attack) {
      const arrival = attack.phase === 'siege' ? t('Combat', 'Battle') : t('Impact', 'Impact');
      const end = attack.phase === 'siege' ? attack.end : attack.impact;
      return `${arrival} · ${clock(end - shell.v.time)}`;
    }
    return over ? `${t('Victoire', 'Victory')} · ${esc(over.won ? over.attacker : over.defender)}` : '…';
  }

  function body(): string {
    const { film } = state;
    const attack = rally();
    const over = record();
    const home = attack && shell.screens.bases.baseAt(attack.tile);
    const attacker = over?.attacker ?? shell.player(attack?.leader)?.name ?? '';
    const defender = over?.defender ?? home?.name ?? '';
    const strength = pools();
    const pause = film!.paused ? t('Lecture', 'Play') : t('Pause', 'Pause');
    return `<div class="sf-film">
      <h2>${esc(attacker)} → ${esc(defender)}</h2>
      <p class="vr-gold">${status()}</p>
      ${strength ? camp(attacker, strength.attack, strength.attackMax, 'danger') + camp(defender, strength.defense, strength.defenseMax) : ''}
      ${film!.replay ? `<div class="vr-two">${button('toggleFilm', pause)}${button('speedFilm', `× ${film!.rate}`)}</div>` : ''}
      ${button('closeFilm', t('Fermer', 'Close'), 'vr-wide')}
    </div>`;
  }

  function renderFilm(): void {
    theater.hidden = !state.film;
    const markup = state.film ? body() : '';
    if (markup === shown) return;
    shown = markup;
    set(theater, markup);
  }

  function closeFilm(deselect = true): void {
    if (deselect) release();
    state.film = null;
    muteSiegeAudio();
    renderFilm();
  }

  return {
    openFilm(id, replay) {
      if (!replay) release();
      state.seen.add(id);
      state.film = {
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
      if (replay) shell.send({ type: 'replay', id });
      renderFilm();
    },
    closeFilm,
    receiveFilm(reset) {
      if (reset) {
        closeFilm(false);
        state.seen.clear();
        state.replayCache = null;
        return;
      }
      const { film } = state;
      if (!film) return;
      const { replay } = shell.m;
      if (film.replay) film.data = replay?.id === film.id ? replay.combat : film.data;
      else film.data = rally()?.combat ?? film.data;
    },
    renderFilm,
    paintFilm(now) {
      const { film } = state;
      if (!film?.replay || !film.data) return;
      const second = Math.floor(film.position);
      if (!film.paused)
        film.position = Math.min(film.data.duration, film.position + ((now - film.last) / 1000) * film.rate);
      film.last = now;
      if (Math.floor(film.position) !== second) renderFilm();
    },
  };
}

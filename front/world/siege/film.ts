/** The films of past sieges: a state for each report that outlives every render, and one loop while one plays. */
import { isCalm } from '../../../shared/drawing/calm.ts';
import { grouped } from '../../kit/markup.ts';
import type { SiegeRound } from '../../snapshot.ts';
import { damageReport, memory, reports, type ReportFilm, roster, ROUNDS } from './panel.ts';
import { takeReplay } from './replay.ts';
import { initial, resultOf } from './rules.ts';

/** Milliseconds of film a round. */
const DURATION = 2800;
/** A frame sooner than this after the last one is not worth painting. */
const SHORTEST = 15;
/** A stall moves the film by no more than this. */
const LONGEST = 100;
/** Share of a round at which its points are awarded. */
const HIT = 0.48;

interface Moment {
  round: number;
  phase: number;
  settled: boolean;
  credited: boolean;
  /** The last round whose points are counted; nothing before the first. */
  last: SiegeRound | undefined;
}

function momentOf(time: number, rounds: SiegeRound[], reduced: boolean): Moment {
  const round = Math.min(ROUNDS, Math.ceil(time));
  const phase = round ? time - round + 1 : 0;
  const credited = round > 0 && (phase >= HIT || reduced);
  return { round, phase, settled: phase === 1 || reduced, credited, last: rounds[(credited ? round : round - 1) - 1] };
}

type Stage = typeof import('./stage.ts');
let stage: Stage | undefined;
/** Loads the stage and its pictures; without it the film's numbers and controls go on. */
async function loadStage(fort: number): Promise<void> {
  const loaded = await import('./stage.ts');
  await loaded.scenery(fort);
  stage = loaded;
}

function bindFilm(root: HTMLElement, auto: boolean): void {
  const key = root.dataset.filmId!;
  const found = reports.get(key);
  const panel = root.closest<HTMLDetailsElement>('details.siege');
  if (!found || !panel) return;
  const { report, player } = found;
  const film: ReportFilm = memory.get(key) ?? { time: 0, speed: 1, playing: false };
  memory.set(key, film);

  const one = <E extends Element = HTMLElement>(selector: string): E => root.querySelector<E>(selector)!;
  const canvas = one<HTMLCanvasElement>('canvas');
  const start = initial(report);
  const attacking = report.attack.some((side) => side.player === player);
  const outcome = { text: resultOf(report, attacking), victory: attacking === report.won };
  let text = '';
  let picture = '';
  let frame = 0;
  let before = 0;
  let ready = false;

  function words({ round, credited, last }: Moment): void {
    const done = film.time === ROUNDS;
    const stamp = `${round} ${credited} ${film.playing} ${film.speed} ${done}`;
    if (stamp === text) return;
    text = stamp;
    const [attack, defense] = last ? [last.atk, last.def] : [start.attack, start.defense];
    for (const [side, score, i] of [
      ['attack', attack, 0],
      ['defense', defense, 1],
    ] as const) {
      one(`.scores .${side} b`).textContent = grouped(score);
      one(`.scores .${side}`).classList.toggle('ahead', side === 'attack' ? attack > defense : defense >= attack);
      if (!report.endurance) continue;
      const hp = last ? last.hp[i] : report.endurance;
      one<HTMLProgressElement>(`.gauge.${side} progress`).value = Math.max(0, hp);
      one(`.gauge.${side} span`).textContent = `${grouped(hp)} / ${grouped(report.endurance)} PV`;
    }
    if (!report.endurance) one('.balance i').style.width = `${(100 * attack) / Math.max(1, attack + defense)}%`;

    let phase = 'Départ · Puissance initiale';
    if (done) phase = 'Manche 3 · Score final';
    else if (round) phase = `Manche ${round} sur 3 · ${credited ? 'Points attribués' : 'Ordres engagés'}`;
    const dealt = round && credited ? report.rounds[round - 1]!.dealt : undefined;
    if (dealt)
      phase = `Manche ${round} · Dégâts ${grouped(dealt[0])} contre ${grouped(dealt[1])}${done ? ' · Fin' : ''}`;
    one('.film-phase').textContent = phase;

    for (const button of root.querySelectorAll<HTMLElement>('.steps button'))
      button.setAttribute('aria-pressed', String(Number(button.dataset.film) === round));
    const play = one('[data-film="play"]');
    const label = film.playing ? 'Pause' : done ? 'Relire' : film.time ? 'Reprendre' : 'Lire';
    play.textContent = `${film.playing ? 'Ⅱ ' : '▶ '}${label}`;
    play.setAttribute('aria-label', label);
    const speed = one('[data-film="speed"]');
    speed.textContent = `×${film.speed}`;
    speed.setAttribute('aria-label', `Vitesse ×${film.speed}. Changer la vitesse`);

    const now = report.rounds[round - 1];
    one('.film-roster').innerHTML = [
      roster(now?.attack ?? report.attack, player, round, credited, report.attack),
      roster(now?.defense ?? report.guards, player, round, credited, report.guards),
    ]
      .map((column) => `<div>${column}</div>`)
      .join('');
  }

  function render(): void {
    const moment = momentOf(film.time, report.rounds, isCalm());
    words(moment);
    const { round, phase, settled } = moment;
    const stamp = settled ? `still ${round}` : String(film.time);
    if (!stage || !ready || stamp === picture) return;
    picture = stamp;
    stage.paint(canvas, { report, round, phase: settled ? 1 : phase, settled }, outcome);
  }

  function step(now: number): void {
    if (!root.isConnected || !panel!.open || !film.playing) return;
    if (!before) before = now;
    const passed = now - before;
    if (passed >= SHORTEST) {
      before = now;
      film.time = Math.min(ROUNDS, film.time + (Math.min(LONGEST, passed) * film.speed) / DURATION);
      if (film.time === ROUNDS) film.playing = false;
      render();
    }
    if (film.playing) frame = requestAnimationFrame(step);
  }

  function refresh(): void {
    cancelAnimationFrame(frame);
    before = 0;
    if (!panel!.open) {
      film.playing = false;
      return;
    }
    render();
    const run = (): void => {
      if (film.playing) frame = requestAnimationFrame(step);
    };
    if (ready) return run();
    const go = (): void => {
      ready = true;
      picture = '';
      if (!root.isConnected || !panel!.open) return;
      cancelAnimationFrame(frame);
      render();
      run();
    };
    loadStage(report.fort).then(go, go);
  }

  const detail = panel.querySelector<HTMLDetailsElement>('.film-detail');
  const fill = (): void => {
    if (detail?.open && detail.childElementCount === 1)
      detail.insertAdjacentHTML('beforeend', `<div class="detail">${damageReport(report)}</div>`);
  };
  detail?.addEventListener('toggle', fill);
  fill();

  panel.addEventListener('toggle', refresh);
  root.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest<HTMLElement>('[data-film]')?.dataset.film;
    if (control === undefined) return;
    if (control === 'play') {
      if (film.time === ROUNDS) film.time = 0;
      film.playing = !film.playing;
    } else if (control === 'restart') Object.assign(film, { time: 0, playing: true });
    else if (control === 'speed') film.speed = film.speed === 4 ? 1 : film.speed === 2 ? 4 : 2;
    else Object.assign(film, { time: Number(control), playing: false });
    refresh();
    // On a low phone the buttons stand below what they start.
    if (film.playing) canvas.scrollIntoView({ block: 'nearest' });
  });
  if (auto) Object.assign(film, { time: 0, playing: !isCalm() });
  refresh();
}

/** Called after each render of the siege reports, once the open reports are open again. */
export function bindBattles(root: HTMLElement): void {
  const replay = takeReplay();
  const panels = [...root.querySelectorAll<HTMLDetailsElement>('details.siege')];
  const wanted =
    replay &&
    panels.find(({ dataset }) => Number(dataset.sectorId) === replay.sector && Number(dataset.at) === replay.at);
  if (wanted) {
    for (const panel of panels) panel.open = panel === wanted;
    requestAnimationFrame(() => wanted.scrollIntoView({ block: 'nearest' }));
  }
  for (const film of root.querySelectorAll<HTMLElement>('[data-film-id]'))
    bindFilm(film, !!wanted && wanted.contains(film));
}

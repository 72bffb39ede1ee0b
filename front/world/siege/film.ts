/** The films of past sieges: a state for each report that outlives every render, and one loop while one plays. */
import { isCalm } from '../../../shared/drawing/calm.ts';
import { grouped } from '../../kit/markup.ts';
import type { SiegeRound, WorldBattleReport } from '../../snapshot.ts';
import { damageReport, memory, reports, type ReportFilm, roster, ROUNDS } from './panel.ts';
import { takeReplay } from './replay.ts';
import { initial, resultOf } from './rules.ts';
import type { Outcome } from './stage.ts';

/** Milliseconds of film a round. */
const DURATION = 2800;
/** A frame sooner than this after the last one is not worth painting. */
const SHORTEST = 15;
/** A stall moves the film by no more than this. */
const LONGEST = 100;
/** Share of a round at which its points are awarded. */
const HIT = 0.48;

/** Phones held upright are this wide at most, px, as the style sheet has it. */
const UPRIGHT = 620;

type Stage = typeof import('./stage.ts');
let stage: Stage | undefined;
/** Loads the stage and its pictures; without it the film's numbers and controls go on. */
async function loadStage(fort: number): Promise<void> {
  const loaded = await import('./stage.ts');
  await loaded.scenery(fort);
  stage = loaded;
}

/** A film on the page. What outlives the next render is in `tape`. */
interface Film {
  tape: ReportFilm;
  report: WorldBattleReport;
  player: number;
  outcome: Outcome;
  root: HTMLElement;
  panel: HTMLDetailsElement;
  canvas: HTMLCanvasElement;
  /** What the words and the picture show, so that neither is made twice. */
  told: string;
  painted: string;
  /** The pictures are there, or cannot be had. */
  ready: boolean;
  /** The loop's handle, and its last frame's moment; 0 before the first. */
  frame: number;
  last: number;
}

const part = <E extends Element = HTMLElement>({ root }: Film, selector: string): E => root.querySelector<E>(selector)!;

interface Position {
  round: number;
  phase: number;
  settled: boolean;
  credited: boolean;
}

function positionOf(time: number): Position {
  const calm = isCalm();
  const round = Math.min(ROUNDS, Math.ceil(time));
  const phase = round ? time - round + 1 : 0;
  return { round, phase, settled: phase === 1 || calm, credited: round > 0 && (phase >= HIT || calm) };
}

function render(f: Film): void {
  const position = positionOf(f.tape.time);
  tell(f, position);
  const { round, phase, settled } = position;
  const tall = innerWidth <= UPRIGHT;
  const stamp = `${settled ? `still ${round}` : f.tape.time} ${tall}`;
  if (!stage || !f.ready || stamp === f.painted) return;
  f.painted = stamp;
  stage.paint(f.canvas, { report: f.report, round, phase: settled ? 1 : phase, settled }, f.outcome, tall);
}

// Words --------------------------------------------------------------------------------------------------------------

function tell(f: Film, { round, credited }: Position): void {
  const { tape, report, player } = f;
  const done = tape.time === ROUNDS;
  const stamp = `${round} ${credited} ${tape.playing} ${tape.speed} ${done}`;
  if (stamp === f.told) return;
  f.told = stamp;
  scores(f, report.rounds[(credited ? round : round - 1) - 1]);
  part(f, '.film-phase').textContent = phaseOf(report, round, credited, done);
  controls(f, round, done);
  const now = report.rounds[round - 1];
  const columns = [
    roster(now?.attack ?? report.attack, player, round, credited, report.attack),
    roster(now?.defense ?? report.guards, player, round, credited, report.guards),
  ];
  part(f, '.film-roster').innerHTML = columns.map((column) => `<div>${column}</div>`).join('');
}

/** After the last round whose points are counted; before the first, what both sides start with. */
function scores(f: Film, round: SiegeRound | undefined): void {
  const { endurance } = f.report;
  const start = initial(f.report);
  const [attack, defense] = round ? [round.atk, round.def] : [start.attack, start.defense];
  for (const [side, score, i] of [
    ['attack', attack, 0],
    ['defense', defense, 1],
  ] as const) {
    part(f, `.scores .${side} b`).textContent = grouped(score);
    part(f, `.scores .${side}`).classList.toggle('ahead', side === 'attack' ? attack > defense : defense >= attack);
    if (!endurance) continue;
    const hp = round ? round.hp[i] : endurance;
    part<HTMLProgressElement>(f, `.gauge.${side} progress`).value = Math.max(0, hp);
    part(f, `.gauge.${side} span`).textContent = `${grouped(hp)} / ${grouped(endurance)} PV`;
  }
  if (!endurance) part(f, '.balance i').style.width = `${(100 * attack) / Math.max(1, attack + defense)}%`;
}

function phaseOf({ rounds }: WorldBattleReport, round: number, credited: boolean, done: boolean): string {
  if (!round) return 'Départ · Puissance initiale';
  const dealt = credited && rounds[round - 1]!.dealt;
  if (dealt) return `Manche ${round} · Dégâts ${grouped(dealt[0])} contre ${grouped(dealt[1])}${done ? ' · Fin' : ''}`;
  if (done) return 'Manche 3 · Score final';
  return `Manche ${round} sur 3 · ${credited ? 'Points attribués' : 'Ordres engagés'}`;
}

function controls(f: Film, round: number, done: boolean): void {
  const { playing, time, speed } = f.tape;
  for (const button of f.root.querySelectorAll<HTMLElement>('.steps button'))
    button.setAttribute('aria-pressed', String(Number(button.dataset.film) === round));
  const write = (control: string, text: string, name: string): void => {
    const button = part(f, `[data-film="${control}"]`);
    button.textContent = text;
    button.setAttribute('aria-label', name);
  };
  const label = playing ? 'Pause' : done ? 'Relire' : time ? 'Reprendre' : 'Lire';
  write('play', `${playing ? 'Ⅱ ' : '▶ '}${label}`, label);
  write('speed', `×${speed}`, `Vitesse ×${speed}. Changer la vitesse`);
}

// Play ---------------------------------------------------------------------------------------------------------------

const visible = ({ root, panel }: Film): boolean => root.isConnected && panel.open;

/** Shows where the film stands, and goes on if it plays; a closed report stops it. */
function refresh(f: Film): void {
  cancelAnimationFrame(f.frame);
  f.last = 0;
  if (!f.panel.open) f.tape.playing = false;
  if (!visible(f)) return;
  render(f);
  if (f.ready) return roll(f);
  const begin = (): void => {
    if (f.ready) return;
    Object.assign(f, { ready: true, painted: '' });
    refresh(f);
  };
  loadStage(f.report.fort).then(begin, begin);
}

function roll(f: Film): void {
  if (f.tape.playing) f.frame = requestAnimationFrame((now) => step(f, now));
}

function step(f: Film, now: number): void {
  const { tape } = f;
  if (!visible(f) || !tape.playing) return;
  f.last ||= now;
  const passed = now - f.last;
  if (passed >= SHORTEST) {
    f.last = now;
    tape.time = Math.min(ROUNDS, tape.time + (Math.min(LONGEST, passed) * tape.speed) / DURATION);
    if (tape.time === ROUNDS) tape.playing = false;
    render(f);
  }
  roll(f);
}

function press(f: Film, control: string): void {
  const { tape } = f;
  if (control === 'play') {
    if (tape.time === ROUNDS) tape.time = 0;
    tape.playing = !tape.playing;
  } else if (control === 'restart') Object.assign(tape, { time: 0, playing: true });
  else if (control === 'speed') tape.speed = tape.speed === 4 ? 1 : tape.speed === 2 ? 4 : 2;
  else Object.assign(tape, { time: Number(control), playing: false });
  refresh(f);
  // On a low phone the buttons stand below what they start.
  if (tape.playing) f.canvas.scrollIntoView({ block: 'nearest' });
}

function bind(root: HTMLElement, auto: boolean): void {
  const key = root.dataset.filmId!;
  const found = reports.get(key);
  const panel = root.closest<HTMLDetailsElement>('details.siege');
  if (!found || !panel) return;
  const { report, player } = found;
  const attacking = report.attack.some((side) => side.player === player);
  const outcome = { text: resultOf(report, attacking), victory: attacking === report.won };
  const tape: ReportFilm = memory.get(key) ?? { time: 0, speed: 1, playing: false };
  memory.set(key, tape);
  const canvas = root.querySelector('canvas')!;
  const fresh = { told: '', painted: '', ready: false, frame: 0, last: 0 };
  const f: Film = { tape, report, player, outcome, root, panel, canvas, ...fresh };

  const detail = panel.querySelector<HTMLDetailsElement>('.film-detail');
  const fill = (): void => {
    if (detail?.open && detail.childElementCount === 1)
      detail.insertAdjacentHTML('beforeend', `<div class="detail">${damageReport(report)}</div>`);
  };
  detail?.addEventListener('toggle', fill);
  fill();

  panel.addEventListener('toggle', () => refresh(f));
  // A phone that is turned has another stage.
  new ResizeObserver(() => visible(f) && render(f)).observe(canvas);
  root.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest<HTMLElement>('[data-film]')?.dataset.film;
    if (control !== undefined) press(f, control);
  });
  if (auto) Object.assign(tape, { time: 0, playing: !isCalm() });
  refresh(f);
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
    requestAnimationFrame(() => {
      wanted.scrollIntoView({ block: 'nearest' });
      // On a low window its buttons would stay below the edge.
      wanted.querySelector('.controls')?.scrollIntoView({ block: 'nearest' });
    });
  }
  for (const film of root.querySelectorAll<HTMLElement>('[data-film-id]'))
    bind(film, !!wanted && wanted.contains(film));
}

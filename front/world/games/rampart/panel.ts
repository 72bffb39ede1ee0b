/** The rampart's dialog: fifteen seconds at three gates, for a besieged garrison or as an exercise. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { chosen } from '../../../kit/device/preferences.ts';
import { battleSound } from '../../../kit/device/sound.ts';
import { esc } from '../../../kit/markup.ts';
import type { ActionRecord, RampartThreat, WorldArmy } from '../../../snapshot.ts';
import type { Send } from '../../../shell/sync.ts';
import { remaining } from '../../../ground/position.ts';
import { backBar, openGame } from '../dialog.ts';
import { type Draw, load, renderer } from './renderer.ts';
import { CRYSTALS, LIMIT, MS, type RampartState, start, step } from './rules.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

type Mode =
  | 'loading'
  | 'ready'
  | 'starting'
  | 'playing'
  | 'sending'
  | 'result'
  | 'retry-start'
  | 'retry-finish'
  | 'expired';

/** A siege that a garrison stands in; without one the game is an exercise. */
export interface Siege {
  army: WorldArmy;
  enemyName: string;
  threat: RampartThreat;
  /** The server's time now. */
  clock: number;
  send: Send;
}

interface Rampart {
  siege: Siege | null;
  dialog: HTMLDialogElement;
  canvas: HTMLCanvasElement;
  mode: Mode;
  threat: RampartThreat | null;
  /** Monotonic time at which the siege is decided. */
  deadline: number;
  draw: Draw | null;
  state: RampartState;
  trace: number[];
  /** The lane pressed since the last step, or 0. */
  queued: number;
  begun: number;
  frame: number;
}

const GATES = ['Gauche', 'Centre', 'Droite'];
const PERFECT = CRYSTALS;

let isOpen = false;

export function openRampart(siege: Siege | null = null): void {
  if (isOpen) return;
  isOpen = true;
  const onKey = (event: KeyboardEvent): void => {
    const lane = /^(?:Digit|Numpad)([123])$/.exec(event.code)?.[1];
    if (!lane || event.repeat || event.ctrlKey || event.altKey || event.metaKey || g.mode !== 'playing') return;
    event.preventDefault();
    tap(g, Number(lane));
  };
  const timer = setInterval(() => rest(g), 250);
  const dialog = openGame('rampart', '#rp-title', markup(siege), () => {
    document.removeEventListener('keydown', onKey);
    cancelAnimationFrame(g.frame);
    clearInterval(timer);
    watch.disconnect();
    isOpen = false;
  });
  document.addEventListener('keydown', onKey);
  const canvas = dialog.querySelector('canvas')!;
  const g: Rampart = {
    siege,
    dialog,
    canvas,
    mode: 'loading',
    threat: siege?.threat ?? null,
    deadline: siege ? performance.now() + siege.threat.until - siege.clock : Infinity,
    draw: null,
    state: start(0),
    trace: [],
    queued: 0,
    begun: 0,
    frame: 0,
  };
  const watch = new ResizeObserver(() => g.draw?.(g.state, g.state.tick, g.mode === 'ready'));
  watch.observe(canvas);
  dialog.querySelector('[data-close]')!.addEventListener('click', () => dialog.close());
  dialog.querySelector('[data-go]')!.addEventListener('click', () => press(g));
  canvas.addEventListener('pointerdown', (event) => {
    const { left, width } = canvas.getBoundingClientRect();
    if (!event.button) tap(g, Math.min(3, Math.max(1, 1 + Math.floor((3 * (event.clientX - left)) / width))));
  });
  for (const key of keys(g)) {
    const lane = Number(key.dataset.lane);
    // A finger counts when it comes down; the click that follows it doesn't count again.
    key.addEventListener('pointerdown', (event) => void (event.button || tap(g, lane)));
    key.addEventListener('click', ({ detail }) => void (detail || tap(g, lane)));
  }
  void begin(g);
}

function markup(siege: Siege | null): string {
  const title = siege ? `Rempart · secteur ${siege.army.sector}` : 'Rempart · entraînement';
  const place = siege ? `${siege.army.count} soldats contre ${esc(siege.enemyName)}` : 'Exercice local sans gain';
  const gates = GATES.map(
    (name, i) =>
      `<button type="button" data-lane="${i + 1}" aria-keyshortcuts="${i + 1}" disabled><b>${i + 1}</b><span>${name}</span></button>`,
  );
  const figure = (key: string, name: string): string => `<div><dt>${name}</dt><dd data-${key}></dd></div>`;
  return `<header class="corner"><div class="who"><h2 id="rp-title">${title}</h2><small data-place>${place}</small></div></header>
<div class="rp-field"><div class="field"><canvas role="img" aria-label="Trois pistes mènent aux portes. Touche une piste ou sa touche numérotée quand le cristal arrive dans le cercle doré."></canvas></div><div class="rp-keys">${gates.join('')}</div></div>
<div class="rp-info"><dl class="scores rp-stats">${figure('time', 'Temps')}${figure('score', 'Scellés')}${figure('bonus', 'Défense')}</dl>
<div class="rp-marks" aria-hidden="true">${'<i></i>'.repeat(CRYSTALS)}</div>
<h3 role="status">Préparation…</h3><p data-tip></p><small data-deadline></small><button type="button" class="go" data-go disabled>Chargement…</button></div>
${backBar('data-close')}`;
}

const part = <E extends HTMLElement = HTMLElement>(g: Rampart, selector: string): E =>
  g.dialog.querySelector<E>(selector)!;
const keys = (g: Rampart): HTMLButtonElement[] => [...g.dialog.querySelectorAll<HTMLButtonElement>('[data-lane]')];

const timeLeft = (g: Rampart): number => g.deadline - performance.now();
/** A whole run no longer fits before the siege is decided. */
const stale = (g: Rampart): boolean => timeLeft(g) < LIMIT * MS;

// Panels -------------------------------------------------------------------------------------------------------------

const best = ({ threat }: Rampart): string =>
  Number.isInteger(threat?.score)
    ? `Meilleur résultat · ${threat!.score}/10 · +${threat!.points ?? 0} pts pour ce siège.`
    : '';

function show(g: Rampart, mode: Mode, title: string, tip = '', go = ''): void {
  cancelAnimationFrame(g.frame);
  g.mode = g.dialog.dataset.mode = mode;
  part(g, '[role=status]').textContent = title;
  part(g, '[data-tip]').textContent = tip;
  const button = part<HTMLButtonElement>(g, '[data-go]');
  button.hidden = mode === 'playing';
  button.disabled = !go;
  button.textContent = go || 'Validation…';
  keys(g).forEach((key, i) => {
    key.disabled = mode !== 'playing';
    key.className = '';
    key.lastElementChild!.textContent = GATES[i]!;
  });
  figures(g);
  rest(g);
  if (!button.disabled && !button.hidden) button.focus({ preventScroll: true });
}

function ready(g: Rampart): void {
  const go = !g.siege ? 'Essayer · 15 s' : g.threat!.token ? 'Recommencer · 15 s' : 'Tenir le rempart · 15 s';
  const tip = `Touche la bonne piste quand son cercle devient doré. Une erreur bloque les trois portes pendant un instant. Chaque cristal arrêté ajoute 3 % à la force de ta garnison. ${best(g)}`;
  show(g, 'ready', 'Ferme les trois portes', tip.trim(), go);
  g.draw?.(g.state, 0, true);
}

const over = (g: Rampart, title: string, tip: string): void => show(g, 'expired', title, tip, 'Retour à la carte');

function result(g: Rampart): void {
  const { score, bonus } = g.state;
  battleSound(score ? 'won' : 'lost');
  if (!g.siege) {
    const title = `${score} ${score === 1 ? 'cristal arrêté' : 'cristaux arrêtés'} sur 10`;
    return show(g, 'result', title, `En siège, ce score donnerait +${bonus} % à ta garnison.`, 'Rejouer · 15 s');
  }
  const kept = g.threat!.score!;
  const title = `${score} / 10 · ${score === kept ? 'Score retenu' : 'Record précédent conservé'}`;
  const tip = `${best(g)} Garde ces soldats sur place jusqu’au résultat.`;
  show(g, 'result', title, tip, kept === PERFECT ? 'Retour à la carte' : 'Améliorer · 15 s');
}

function figures(g: Rampart): void {
  const { tick, score, bonus, waves } = g.state;
  part(g, '[data-time]').textContent = `${Math.ceil(((LIMIT - tick) * MS) / 1000)} s`;
  part(g, '[data-score]').textContent = `${score} / 10`;
  part(g, '[data-bonus]').textContent = `+${bonus} %`;
  const marks = part(g, '.rp-marks').children;
  waves.forEach(({ status }, i) => (marks[i]!.className = status));
}

/** What the siege's end takes away; four times a second. */
function rest(g: Rampart): void {
  const line = part(g, '[data-deadline]');
  if (!g.siege) {
    line.textContent = 'Entraînement · aucun effet sur la partie';
    return;
  }
  const left = timeLeft(g);
  line.textContent = left > 0 ? `Résultat du siège dans ${remaining(left, 0)}` : 'Siège terminé';
  if (left <= 0 && g.mode === 'retry-finish')
    return over(
      g,
      'Siège terminé',
      'La confirmation n’est pas arrivée. Vérifie le score retenu dans le bilan du siège.',
    );
  const improvable = g.mode === 'result' && g.threat!.score! < PERFECT;
  if (!stale(g) || !(improvable || g.mode === 'ready' || g.mode === 'retry-start')) return;
  const button = part<HTMLButtonElement>(g, '[data-go]');
  button.disabled = !improvable;
  button.textContent = improvable ? 'Retour à la carte' : 'Temps insuffisant pour jouer';
}

// Runs ---------------------------------------------------------------------------------------------------------------

async function begin(g: Rampart): Promise<void> {
  const complete = await load(chosen.light).then(
    () => true,
    () => false,
  );
  if (!g.dialog.open) return;
  if (!complete)
    return show(g, 'expired', 'Illustrations indisponibles', 'Rouvre le rempart pour réessayer.', 'Fermer');
  g.draw = renderer(g.canvas, isCalm());
  ready(g);
}

function press(g: Rampart): void {
  const { mode } = g;
  if (mode === 'expired' || (mode === 'result' && g.siege && (g.threat!.score === PERFECT || stale(g))))
    return g.dialog.close();
  if (mode === 'retry-finish') return void ask(g, 'finish');
  if (!['ready', 'retry-start', 'result'].includes(mode) || stale(g)) return;
  battleSound('start');
  if (g.siege) void ask(g, 'start');
  else play(g, Math.floor(Math.random() * (2 ** 31 - 1)));
}

async function ask(g: Rampart, what: 'start' | 'finish'): Promise<void> {
  const { army, send } = g.siege!;
  const { enemy, until, token } = g.threat!;
  if (what === 'start') show(g, 'starting', 'Ouverture des portes…');
  else show(g, 'sending', 'Vérification du combat…');
  const siege = { id: army.id, enemy, until };
  const order: ActionRecord =
    what === 'start'
      ? { action: 'world.rampartStart', ...siege }
      : { action: 'world.rampartFinish', ...siege, token: token!, trace: [...g.trace] };
  const s = await send(order).catch(() => undefined);
  if (!g.dialog.open) return;
  const threat = s?.world?.armies
    .find(({ id }) => id === army.id)
    ?.ramparts?.find((other) => other.enemy === enemy && other.until === until);
  if ((s?.world && !threat) || timeLeft(g) <= 0)
    return over(g, 'Cette défense est terminée', 'Consulte tes armées et le bilan du siège.');
  const done = what === 'start' ? threat?.token : threat && !threat.token && Number.isInteger(threat.score);
  if (!s || !threat || !done) {
    const advice = 'Vérifie ta connexion et réessaie avant la fin du siège.';
    const again = what === 'start' ? 'Réessayer le départ' : 'Renvoyer le résultat';
    return show(g, `retry-${what}`, 'Confirmation en attente', advice, again);
  }
  g.threat = threat;
  g.deadline = performance.now() + threat.until - s.now;
  if (what === 'start') play(g, threat.seed);
  else result(g);
}

function play(g: Rampart, seed: number): void {
  Object.assign(g, { state: start(seed), trace: [], queued: 0 });
  show(g, 'playing', 'Prépare les portes', 'Touche quand le cercle devient doré. Touches 1, 2 ou 3.');
  keys(g)[1]!.focus({ preventScroll: true });
  g.begun = performance.now();
  const loop = (): void => {
    advance(g);
    if (g.mode === 'playing' && g.dialog.open) g.frame = requestAnimationFrame(loop);
  };
  loop();
}

/** Plays every step that is due, also those of a time in which nobody looked. */
function advance(g: Rampart): void {
  if (g.mode !== 'playing' || !g.dialog.open) return;
  if (timeLeft(g) <= 0) return over(g, 'Siège terminé', 'Consulte le bilan du siège pour connaître le résultat.');
  const { state } = g;
  const frame = Math.min(LIMIT, (performance.now() - g.begun) / MS);
  const before = state.tick;
  while (state.tick < Math.floor(frame)) {
    step(state, g.queued);
    g.trace.push(g.queued);
    g.queued = 0;
    const { feedback, tick } = state;
    if (feedback?.tick === tick) battleSound(feedback.kind === 'sealed' ? 'link' : 'hurt');
    if (state.waves.some(({ open }) => open === tick)) battleSound('power');
  }
  if (state.tick !== before) figures(g);
  g.draw?.(state, frame);
  g.canvas.dataset.tick = String(state.tick);
  if (state.tick === LIMIT) {
    cancelAnimationFrame(g.frame);
    if (g.siege) void ask(g, 'finish');
    else result(g);
    return;
  }
  describe(g);
}

/** What a press would do now: it lands on the coming step. */
function describe(g: Rampart): void {
  const { state } = g;
  const coming = state.tick + 1;
  const next = state.waves.find(({ status }) => status === 'approach');
  const drained = coming < state.ready;
  const active = next && !drained && coming >= next.open ? next.lane : 0;
  keys(g).forEach((key, i) => {
    const lit = i + 1 === active;
    const look = lit ? 'lit' : drained ? 'drained' : '';
    if (key.className === look) return;
    key.className = look;
    key.lastElementChild!.textContent = lit ? 'Touche !' : drained ? 'Attends' : GATES[i]!;
  });
  const text = active
    ? `Touche ${active} · ${GATES[active - 1]}`
    : drained
      ? 'Recharge des portes…'
      : next
        ? `Prépare la porte ${next.lane} · ${GATES[next.lane - 1]}`
        : 'Dernier passage terminé';
  const status = part(g, '[role=status]');
  if (status.textContent !== text) status.textContent = text;
}

/** A press counts on the step that follows it; a second one before that step is dropped. */
function tap(g: Rampart, lane: number): void {
  advance(g);
  if (g.mode === 'playing' && !g.queued) g.queued = lane;
}

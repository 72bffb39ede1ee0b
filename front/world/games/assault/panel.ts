/** The assault's dialog: what is at stake, eighteen seconds of steering, the confirmed result. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { esc, picture } from '../../../kit/markup.ts';
import type { AssaultRecord, StateSnapshot, WorldArmy } from '../../../snapshot.ts';
import type { Send } from '../../../shell/sync.ts';
import { backBar, face, openGame, steerable, whenAway } from '../dialog.ts';
import { type AssaultScene, type Feedback, LINE_SPREAD, scene } from './renderer.ts';
import { activate, type AssaultEvent, type AssaultRun, createRun, powerLeft, powers, step, TICKS } from './rules.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

type Mode =
  | 'intro'
  | 'starting'
  | 'offline'
  | 'running'
  | 'paused'
  | 'sending'
  | 'retry'
  | 'done'
  | 'expired'
  | 'closed';

interface Assault {
  army: WorldArmy;
  send: Send;
  dialog: HTMLDialogElement;
  view: AssaultScene;
  mode: Mode;
  run: AssaultRun;
  /** Aims so far, in thousandths. */
  trace: number[];
  /** 0 to 1. */
  aim: number;
  /** The squad's place before the last step. */
  prev: number;
  fx: Feedback | null;
  /** Held arrow: -1, 0 or 1. */
  key: number;
  /** Monotonic time of step 0, and when the siege is decided. */
  origin: number;
  deadline: number;
  frame: number;
  letGo: () => void;
}

const STEPS_A_SECOND = 30;
const COUNTDOWN = 700;
/** A run needs this long before the siege is decided. */
const NEEDED = 20_000;
/** Stands where the button to play again was. */
const LATE = '<p class="hint">Temps insuffisant pour piloter cet assaut.</p>';
const KEY_STEP = 0.045;
const FULL_BONUS = 30;

let open: Assault | null = null;

export function openAssault(army: WorldArmy, send: Send, serverNow: number): HTMLDialogElement {
  if (open) {
    open.dialog.focus();
    return open.dialog;
  }
  const timer = setInterval(() => g && watch(g), 250);
  const endWatch = whenAway(() => pause(g), 'blur');

  const captain = army.team?.heroes[0];
  const power = captain && Object.hasOwn(powers, captain.skill) ? powers[captain.skill]! : null;
  const dialog = openGame('assault', 'Percée de tarrowen', markup(army, power), () => {
    clearInterval(timer);
    endWatch();
    cancelAnimationFrame(g.frame);
    g.view.close();
    g.mode = 'closed';
    open = null;
  });
  dialog.id = 'assault';
  const field = dialog.querySelector<HTMLElement>('.field')!;
  const until = army.assault?.until;
  const g: Assault = {
    army,
    send,
    dialog,
    view: scene(dialog.querySelector('canvas')!, army),
    mode: 'intro',
    run: createRun(0),
    trace: [],
    aim: 0.5,
    prev: 0.5,
    fx: null,
    key: 0,
    origin: 0,
    deadline: until && serverNow ? performance.now() + until - serverNow : Infinity,
    frame: 0,
    letGo: steerable(
      field,
      () => g.mode === 'running',
      (share) => aimAt(g, 0.5 + (share - 0.5) / LINE_SPREAD),
    ),
  };
  open = g;
  dialog.addEventListener('click', (event) => {
    const command = (event.target as Element).closest<HTMLElement>('[data-as]')?.dataset.as;
    if (command) obey(g, command);
  });
  dialog.addEventListener('keydown', (event) => press(g, event));
  dialog.addEventListener('keyup', ({ key }) => {
    if (key.startsWith('Arrow')) g.key = 0;
  });
  dialog.addEventListener('cancel', (event) => {
    if (g.mode !== 'running') return;
    event.preventDefault();
    pause(g);
  });
  g.view.draw(g.run, 0, 0.5, 0.5, null, true);
  aimAt(g, g.aim);
  if (army.assault?.bonus === undefined) show(g, 'intro');
  else show(g, 'done', result(g, army.assault, false));
  return dialog;
}

// Markup -------------------------------------------------------------------------------------------------------------

function markup(army: WorldArmy, power: (typeof powers)[string] | null): string {
  const captain = army.team?.heroes[0];
  const button = power
    ? `<button type="button" class="power" data-as="power" hidden style="--power:${power.color}" title="${esc(captain!.name)} · ${esc(power.effect)}"><span class="face">${face(captain!.portrait)}</span><b></b></button>`
    : '';
  const figure = (key: string, name: string, value: string): string =>
    `<div><dt>${name}</dt><dd data-${key}>${value}</dd></div>`;
  return `<header class="corner"><div class="who"><small>Secteur ${army.sector}</small><h2>Percée</h2></div>${button}<button type="button" class="btn" data-as="pause" hidden>Pause</button>
<dl class="scores">${figure('time', 'Temps', '18 s')}${figure('score', 'Score', '0 / 120')}${figure('bonus', 'Bonus visé', '+0 %')}</dl>
<div class="bar" aria-hidden="true"><i></i></div><p role="status"></p></header>
<div class="field"><canvas aria-label="Piste de la percée" role="img"></canvas><div class="countdown" hidden>En avant !</div>
<div class="rail" role="slider" tabindex="0" aria-label="Position de l’escouade" aria-valuemin="0" aria-valuemax="100"><span aria-hidden="true">‹</span><span>Glisse pour diriger</span><span aria-hidden="true">›</span><i></i></div>
<div class="shade"><div class="plate"></div></div></div>
${backBar('data-as="close"')}`;
}

interface Panel {
  small: string;
  title: string;
  body?: string;
  /** Command, text and whether it is the one that matters. */
  buttons?: [command: string, text: string, main?: boolean][];
}

const provisional = (g: Assault): string => `Score provisoire · ${g.run.score} / 120`;

function intro({ army }: Assault): Panel {
  const captain = army.team?.heroes[0];
  const power = captain && Object.hasOwn(powers, captain.skill) ? powers[captain.skill]! : null;
  const sign = (cell: [string, number, number, number], name: string, points: string): string =>
    `<div>${picture(...cell)}<b>${name}</b><span>${points}</span></div>`;
  return {
    small: `Secteur ${army.sector} · ${army.count} soldats`,
    title: 'Mène la percée',
    body: `<p>Glisse à gauche ou à droite pour placer le cercle du chef sur la cible quand elle atteint la ligne bleue.</p>
<div class="legend">${sign(['trail-kit', 3, 3, 5], 'Porte', '+10')}${sign(['trail-kit', 3, 3, 8], 'Étendard', '+10')}${sign(['hazards', 3, 2, 4], 'Varrow', '−10')}</div>
<p>Tu as <b>18 secondes</b> pour gagner jusqu’à <b>+30 %</b> de puissance de siège pour ce détachement. Les créatures au bord de la piste sont hors jeu.</p>
${
  power
    ? `<div class="captain"><span class="face">${face(captain!.portrait)}</span><p><b>${esc(captain!.name)} · ${power.name}</b> Touche son portrait une fois par tentative pour activer son pouvoir pendant 4 s. ${power.effect}</p></div>`
    : ''
}<p class="hint">Facultatif. Seul ton meilleur score compte. Le siège continue pendant une pause.</p>`,
    buttons: [['start', 'Lancer la percée', true]],
  };
}

const panels: Partial<Record<Mode, (g: Assault) => Panel>> = {
  intro,
  starting: () => ({ small: 'Connexion au monde', title: 'Préparation de la piste…' }),
  offline: () => ({
    small: 'Départ indisponible',
    title: 'Percée non lancée',
    body: '<p>Vérifie ta connexion et le temps restant avant la fin du siège.</p>',
    buttons: [['start', 'Réessayer', true]],
  }),
  paused: ({ run }) => ({
    small: `Pause · ${run.score} / 120`,
    title: 'Percée en pause',
    body: '<p>Le siège continue dans le monde. Termine avant sa résolution pour faire valider ton score.</p>',
    buttons: [
      ['resume', 'Reprendre', true],
      ['close', 'Quitter cette tentative'],
    ],
  }),
  sending: (g) => ({
    small: provisional(g),
    title: 'Validation du bonus…',
    body: '<p>Le serveur vérifie ta trajectoire.</p>',
  }),
  retry: (g) => ({
    small: provisional(g),
    title: 'Confirmation indisponible',
    body: '<p>Le bonus n’est pas confirmé. Renvoie la même trajectoire avant la fin du siège ou vérifie le détachement sur la carte.</p>',
    buttons: [['retry', 'Renvoyer mon score', true]],
  }),
  expired: () => ({
    small: 'Fin de la tentative',
    title: 'Délai dépassé',
    body: '<p>La fenêtre de percée est terminée. Consulte la carte ou le rapport pour connaître le résultat du siège.</p>',
  }),
};

/** The server's best result; with this attempt's own when one was just played. */
function result(g: Assault, { score = 0, bonus = 0, points = 0 }: AssaultRecord, played: boolean): Panel {
  const few =
    bonus && !points ? `<p>Ce détachement est trop petit pour que +${bonus} % ajoute un point entier.</p>` : '';
  const more = bonus < FULL_BONUS;
  const late = left(g) < NEEDED;
  const attempt = played ? `<p>Cette tentative · ${g.run.score} / 120 · +${g.run.bonus} %</p>` : '';
  return {
    small: `Secteur ${g.army.sector}`,
    title: played ? 'Percée terminée' : 'Ton meilleur résultat',
    body: `${picture('trail-kit', 3, 3, 8)}${attempt}<p>Meilleur score confirmé · ${score} / 120</p><strong class="prize">+${bonus} %</strong>
<p>Ce détachement gagne ${points} ${points === 1 ? 'point' : 'points'} de puissance pour ce siège.</p>${few}<p class="hint">Seul ton meilleur résultat compte. Les bonus ne se cumulent pas.</p>${more && late ? LATE : ''}`,
    buttons: more && !late ? [['start', 'Améliorer mon score', true]] : [],
  };
}

function show(g: Assault, mode: Mode, panel = panels[mode]!(g)): void {
  const { dialog } = g;
  cancelAnimationFrame(g.frame);
  g.mode = dialog.dataset.mode = mode;
  g.key = 0;
  g.letGo();
  for (const part of dialog.querySelectorAll<HTMLElement>('header [data-as], .countdown')) part.hidden = true;
  const plate = dialog.querySelector<HTMLElement>('.plate')!;
  const buttons = (panel.buttons ?? []).map(
    ([command, text, main]) =>
      `<button type="button" class="${main ? 'go' : 'btn'}" data-as="${command}">${text}</button>`,
  );
  plate.innerHTML = `<small>${panel.small}</small><h2>${panel.title}</h2>${panel.body ?? ''}${buttons.join('')}`;
  plate.scrollTop = 0;
  dialog.querySelector<HTMLElement>('.shade')!.hidden = false;
  (plate.querySelector('button') ?? dialog.querySelector<HTMLElement>('.vd-back-bar button')!).focus();
}

// Rounds -------------------------------------------------------------------------------------------------------------

const left = (g: Assault): number => g.deadline - performance.now();

function obey(g: Assault, command: string): void {
  const { mode } = g;
  if (command === 'close') g.dialog.close();
  if (command === 'start' && ['intro', 'offline', 'done'].includes(mode)) void start(g);
  if (command === 'pause') pause(g);
  if (command === 'power') usePower(g);
  if (command === 'resume' && mode === 'paused') resume(g, false);
  if (command === 'retry' && mode === 'retry') void finish(g);
}

/** The army's record in the answer; nothing when there was none. Each answer tells anew how long the siege lasts. */
async function ask(g: Assault, order: Parameters<Send>[0]): Promise<AssaultRecord | undefined> {
  const s: StateSnapshot | undefined = await g.send(order).catch(() => undefined);
  const record = s?.world?.armies.find(({ id }) => id === g.army.id)?.assault;
  if (record?.until && s?.now) g.deadline = performance.now() + record.until - s.now;
  return record;
}

async function start(g: Assault): Promise<void> {
  show(g, 'starting');
  const record = await ask(g, { action: 'world.assaultStart', id: g.army.id });
  if (g !== open) return;
  if (record?.bonus === FULL_BONUS) return show(g, 'done', result(g, record, false));
  if (left(g) <= 0) return show(g, 'expired');
  if (!record || !Number.isInteger(record.seed)) return show(g, 'offline');
  g.run = createRun(record.seed, g.army.team?.heroes[0]?.skill ?? null);
  Object.assign(g, { trace: [], aim: 0.5, prev: 0.5, fx: null });
  resume(g, true);
}

function resume(g: Assault, first: boolean): void {
  if (left(g) <= 0) return show(g, 'expired');
  const { dialog } = g;
  const part = (selector: string): HTMLElement => dialog.querySelector<HTMLElement>(selector)!;
  part('.shade').hidden = true;
  part('[data-as=pause]').hidden = false;
  part('.countdown').hidden = !first;
  g.mode = dialog.dataset.mode = 'running';
  aimAt(g, g.aim);
  figures(g);
  g.origin = performance.now() - (g.run.tick * 1000) / STEPS_A_SECOND + (first ? COUNTDOWN : 0);
  if (first) status(g, 'Franchis les portes et saisis les étendards.');
  part('.rail').focus();
  if (document.hidden) pause(g);
  else g.frame = requestAnimationFrame((now) => play(g, now));
}

function play(g: Assault, now: number): void {
  if (g.mode !== 'running') return;
  if (left(g) <= 0) return show(g, 'expired');
  const { run } = g;
  const due = Math.max(0, ((now - g.origin) * STEPS_A_SECOND) / 1000);
  const before = run.tick;
  while (run.tick < TICKS && run.tick + 1 <= due) advance(g);
  if (run.tick !== before) figures(g);
  if (now >= g.origin) g.dialog.querySelector<HTMLElement>('.countdown')!.hidden = true;
  if (run.tick === TICKS) return void finish(g);
  // One step late, so that the picture always lies between two known steps.
  const share = Math.min(1, Math.max(0, due - run.tick));
  const quiet = isCalm();
  const x = quiet ? run.x : g.prev + (run.x - g.prev) * share;
  g.view.draw(run, Math.max(0, due - 1), x, g.aim, g.fx, quiet);
  g.frame = requestAnimationFrame((next) => play(g, next));
}

function advance(g: Assault): void {
  const { run } = g;
  if (g.key) aimAt(g, g.aim + KEY_STEP * g.key);
  const input = Math.round(g.aim * 1000);
  g.trace.push(input);
  g.prev = run.x;
  const [event] = step(run, input / 1000);
  if (!event && !run.items.some(({ at }) => at === run.tick)) return;
  const text = event ? told(event) : 'Cible manquée';
  g.fx = { tick: run.tick, x: 0.5 + (run.x - 0.5) * LINE_SPREAD, ok: !!event?.ok, missed: !event, text };
  status(g, run.combo > 1 ? `${text} · Série de ${run.combo}` : text);
}

function told({ kind, points, protectedHit }: AssaultEvent): string {
  if (protectedHit) return 'Varrow bloquée';
  if (kind === 'varrow') return points ? `Varrow −${-points}` : 'Varrow · 0';
  return `${kind === 'gate' ? 'Porte' : 'Étendard'} +${points}`;
}

function pause(g: Assault): void {
  if (g.mode === 'running') show(g, 'paused');
}

/** Sends the whole trace; the same one again when no answer came. */
async function finish(g: Assault): Promise<void> {
  show(g, 'sending');
  const { activation } = g.run;
  const path = [...g.trace];
  const trace = activation === null ? path : { path, activate: activation };
  const record = await ask(g, { action: 'world.assaultFinish', id: g.army.id, trace });
  if (g !== open) return;
  if (record?.bonus !== undefined) show(g, 'done', result(g, record, true));
  else show(g, left(g) <= 0 ? 'expired' : 'retry');
}

/** Every quarter of a second: what the siege's end takes away. */
function watch(g: Assault): void {
  const rest = left(g);
  const again = g.mode === 'done' && rest < NEEDED && g.dialog.querySelector('.plate [data-as=start]');
  if (again) again.outerHTML = LATE;
  if (g.mode === 'intro' && rest < NEEDED) return show(g, 'expired');
  if (['paused', 'retry', 'offline'].includes(g.mode) && rest <= 0) show(g, 'expired');
}

// Controls -----------------------------------------------------------------------------------------------------------

function aimAt(g: Assault, aim: number): void {
  g.aim = Math.round(Math.min(1, Math.max(0, aim)) * 1000) / 1000;
  const rail = g.dialog.querySelector<HTMLElement>('.rail')!;
  rail.setAttribute('aria-valuenow', String(Math.round(g.aim * 100)));
  rail.querySelector('i')!.style.left = `${2 + 96 * g.aim}%`;
}

function press(g: Assault, event: KeyboardEvent): void {
  if (g.mode !== 'running') return;
  const { key } = event;
  const places: Record<string, number> = { 1: 0.2, 2: 0.5, 3: 0.8, Home: 0, End: 1 };
  if (key === 'ArrowLeft' || key === 'ArrowRight') {
    g.key = key === 'ArrowLeft' ? -1 : 1;
    if (!event.repeat) aimAt(g, g.aim + KEY_STEP * g.key);
  } else if (Object.hasOwn(places, key)) aimAt(g, places[key]!);
  else if (key === 'p' || key === 'Escape') pause(g);
  else return;
  event.preventDefault();
}

function usePower(g: Assault): void {
  if (g.mode !== 'running' || !activate(g.run)) return;
  figures(g);
  const { name, effect } = powers[g.run.branch!]!;
  status(g, `${name} · ${effect}`);
}

function status(g: Assault, text: string): void {
  g.dialog.querySelector('[role=status]')!.textContent = text;
}

function figures(g: Assault): void {
  const { run, dialog } = g;
  const write = (key: string, text: string): void => {
    dialog.querySelector(`[data-${key}]`)!.textContent = text;
  };
  write('time', `${Math.ceil((TICKS - run.tick) / STEPS_A_SECOND)} s`);
  write('score', `${run.score} / 120`);
  write('bonus', `+${run.bonus} %`);
  dialog.querySelector<HTMLElement>('.bar i')!.style.width = `${100 * (1 - run.tick / TICKS)}%`;
  const button = dialog.querySelector<HTMLButtonElement>('[data-as=power]');
  if (!button || !run.branch) return;
  const rest = powerLeft(run);
  button.hidden = false;
  button.disabled = run.activation !== null;
  button.classList.toggle('active', rest > 0);
  const used = run.activation !== null ? 'Utilisé' : powers[run.branch]!.name;
  button.querySelector('b')!.textContent = rest ? `${Math.ceil(rest / STEPS_A_SECOND)} s` : used;
}

/** The hunt's dialog: formation and captain, a fight that the server assigns, played here, judged there. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { battleSound } from '../../../kit/device/sound.ts';
import { esc } from '../../../kit/markup.ts';
import type { Encounter, FrontierDefense, HuntCaptain, HuntRecord, StateSnapshot } from '../../../snapshot.ts';
import type { Send } from '../../../shell/sync.ts';
import { keepRun, recallRun, slotOf } from '../checkpoint.ts';
import { runSteps, startClock, type StepClock } from '../clock.ts';
import { backBar, face, openGame, steerable, whenAway } from '../dialog.ts';
import { draw, load, type Past, remember } from './renderer.ts';
import { ability, type Echo, type HuntState, over, replay, start, step } from './rules.ts';
import { type Formation, HEAL, MIDDLE, MS, NOVA, ORDER, PIERCE_REACH, WAVES, WIDTH } from './tables.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

type Mode =
  | 'loading'
  | 'ready'
  | 'starting'
  | 'playing'
  | 'paused'
  | 'sending'
  | 'retryStart'
  | 'retry'
  | 'lost'
  | 'won'
  | 'trained'
  | 'expired'
  | 'closed';

interface Hunt {
  event: Encounter;
  send: Send;
  captains: HuntCaptain[];
  dialog: HTMLDialogElement;
  canvas: HTMLCanvasElement;
  /** Where the device keeps the inputs. */
  key: string;
  slot: string;
  /** Already won: a fight without consequences. */
  practice: boolean;
  frost: boolean;
  boss: boolean;
  mode: Mode;
  /** The fight that the server judges; none before a start and in practice. */
  attempt: HuntRecord | null;
  formation: Formation;
  state: HuntState;
  trace: number[];
  /** Where everybody stood before the last step. */
  past?: Past;
  target: number;
  /** Powers asked for since the last step; a set of bits, so that two quick taps ask once. */
  powers: number;
  direction: number;
  clock: StepClock;
  deadline: number;
  frame: number;
  /** False once the device could not keep the inputs. */
  storage: boolean;
  letGo: () => void;
}

const KEY_STEP = 8;
const KEEP = 10;

let isOpen = false;

export function openHunt(event: Encounter, player: number, send: Send, captains: HuntCaptain[] = []): void {
  if (isOpen) return;
  isOpen = true;
  const frost = event.kind === 'frontier';
  const boss = frost || event.kind === 'boss';
  const practice = event.mine;
  const attempt = event.hunt?.status === 'active' ? event.hunt : null;
  const formation = (attempt?.formation ?? 'line') as Formation;
  const endWatch = whenAway(() => pause(g), 'pagehide');
  const dialog = openGame('hunt', '#hunt-name', markup(event, captains, attempt), () => {
    keep(g);
    cancelAnimationFrame(g.frame);
    g.mode = 'closed';
    isOpen = false;
    endWatch();
  });
  const canvas = dialog.querySelector('canvas')!;
  const slot = slotOf(event.id);
  const g: Hunt = {
    event,
    send,
    captains,
    dialog,
    canvas,
    key: `vd-hunt-${player}-${frost ? 'frontier' : slot}`,
    slot,
    practice,
    frost,
    boss,
    mode: 'loading',
    attempt,
    formation,
    state: start(0, boss, formation, null, frost),
    trace: [],
    target: MIDDLE,
    powers: 0,
    direction: 0,
    clock: startClock(0),
    deadline: Infinity,
    frame: 0,
    storage: true,
    letGo: steerable(
      canvas,
      () => g.mode === 'playing',
      (share) => aimAt(g, Math.round(share * 360 - 60)),
    ),
  };
  preview(g);
  listen(g);
  void begin(g);
}

const aimAt = (g: Hunt, target: number): void => void (g.target = Math.min(WIDTH, Math.max(0, target)));

// Markup -------------------------------------------------------------------------------------------------------------

function markup(event: Encounter, captains: HuntCaptain[], attempt: HuntRecord | null): string {
  const chosen = attempt ? (attempt.captain?.id ?? '') : captains[0]?.id;
  const options = captains.map(
    (captain) =>
      `<option value="${esc(captain.id)}"${captain.id === chosen ? ' selected' : ''}>${esc(captain.name)} · niv. ${captain.level} · ${ability(captain)!.name}</option>`,
  );
  const power = (name: string, picture: string, label: string): string =>
    `<button type="button" data-${name}><span class="face">${picture}</span><b>${label}</b><small></small></button>`;
  return `<header><div class="who"><h2 id="hunt-name">${event.mine ? 'Entraînement · sans gain' : esc(event.name)}</h2><small>Secteur ${event.sector}</small></div></header>
<div class="field"><canvas width="720" height="920" tabindex="0" role="img" aria-label="Déplace l’escouade horizontalement avec le doigt ou les flèches. Évite le rouge et aligne-toi sur les créatures."></canvas></div>
<section><h3 role="status">Chargement…</h3><p></p>
<div class="hunt-choice" hidden><button type="button" data-line><b>En ligne</b><small>Portée large</small></button><button type="button" data-guard><b>En garde</b><small>Vie et force +25 %</small></button></div>
<div class="hunt-leader" hidden><span class="face"></span><label>Capitaine de la cité<select>${options.join('')}<option value=""${chosen ? '' : ' selected'}>Sans capitaine</option></select></label><p></p></div>
<div class="hunt-powers" hidden>${power('nova', face(0), 'Onde')}${power('iris', face(2), 'Soin')}${power('captain', '', '')}</div>
<small data-note></small><button type="button" class="go" data-go disabled>Préparation…</button></section>
${backBar('data-close')}`;
}

const part = <E extends HTMLElement = HTMLElement>(g: Hunt, selector: string): E =>
  g.dialog.querySelector<E>(selector)!;

interface Panel {
  title?: string;
  text?: string;
  /** The main button; without it the server is being asked. */
  go?: string;
  note?: string;
}

function ready(g: Hunt): Panel {
  const { event, attempt, frost, boss } = g;
  const captain = attempt?.captain;
  const order = captain ? `${captain.name} · ${ability(captain)!.name}. ` : '';
  const danger = frost ? 'Sors des pointillés avant l’impact de la glace.' : 'Évite le rouge. Ton équipe tire seule.';
  const reward = frost
    ? (event as FrontierDefense).echo
      ? 'Rejoins l’écho bleu du premier vainqueur pour obtenir 12 points de bouclier par vague.'
      : 'Ta victoire ouvre un dépôt et des pistes pour tous. Le premier vainqueur laisse un écho de ses déplacements pour aider les suivants.'
    : `${boss ? 'À deux, gagnez une prime. ' : ''}Victoire · trajets deux fois plus rapides pendant 1 h ici et autour.`;
  const title = frost
    ? `Défends le secteur ${event.sector}`
    : boss
      ? 'Deux victoires, un géant'
      : 'Élimine les trois vagues';
  return {
    title: g.practice ? event.name : title,
    text: `${order}Glisse pour viser et esquiver. ${danger}`,
    go: attempt ? 'Reprendre le combat' : 'Combattre · 30 s max',
    note: g.practice ? 'Entraînement libre, sans gain.' : reward,
  };
}

function won({ event, frost, boss, state }: Hunt): Panel {
  const { sector, gold } = event.hunt!;
  if (frost) {
    const joined = state.links ? ` · Écho rejoint ${state.links} / 3` : '';
    const shared = event.progress >= 2 ? 'Prime commune débloquée.' : 'Un autre joueur peut prolonger cet avantage.';
    return {
      title: `Frontière défendue · secteur ${sector}`,
      text: `+${gold} or · ${event.progress} défenseur${event.progress > 1 ? 's' : ''}${joined}`,
      go: 'Ouvrir le dépôt',
      note: `Récupère les provisions au dépôt. Les marches vers ce secteur et ses voisins sont deux fois plus rapides. ${shared}`,
    };
  }
  const shared = event.done
    ? ' · prime collective de 6 or'
    : ' · un autre commandant doit vaincre le géant pour la prime';
  return {
    title: `Victoire · secteur ${sector}`,
    text: `+${gold} or${boss ? ` · +1 mérite${shared}` : ''}`,
    go: 'Voir le territoire',
    note: 'Pistes ouvertes pendant 1 h. Les nouvelles marches vers ce secteur et ses voisins directs prennent deux fois moins de temps. La tarrowen reste à lancer si le terrain est libre et accessible.',
  };
}

function paused(g: Hunt): Panel {
  const { state, practice, storage } = g;
  const until = new Date(Date.now() + g.deadline - performance.now());
  return {
    title: 'Combat en pause',
    text: `${state.hp} PV · ${state.kills} adversaires vaincus`,
    go: 'Reprendre',
    note: practice
      ? 'Fermer la fenêtre termine cet entraînement.'
      : storage
        ? `Reprends sur ce téléphone avant ${until.toLocaleTimeString('fr-CA')}.`
        : 'Garde cette fenêtre ouverte pour conserver ce combat.',
  };
}

const waiting = (title: string): Panel => ({ title, text: 'Confirmation du serveur en cours…' });
const unconfirmed = (): Panel => ({
  title: 'Confirmation en attente',
  text: 'Réessaie. Si la cible a changé de secteur ou si le délai est écoulé, rouvre la carte.',
  go: 'Réessayer',
});

const panels: Record<Exclude<Mode, 'loading' | 'closed'>, (g: Hunt) => Panel> = {
  ready,
  starting: () => waiting('Déploiement'),
  sending: () => waiting('Fin du combat'),
  retryStart: unconfirmed,
  retry: unconfirmed,
  playing: () => ({ go: 'Pause' }),
  paused,
  won,
  lost: ({ event }) => ({
    title: event.hunt!.life > 0 ? 'Temps écoulé' : 'Escouade à terre',
    text: `${event.hunt!.kills} adversaires vaincus. Aucun gain. Reste près de ta cible et sors du rouge avant l’impact.`,
    go: 'Réessayer',
  }),
  trained: ({ state }) => ({
    title: state.won ? 'Exercice réussi' : 'Fin de l’exercice',
    text: `${state.kills} / 11 adversaires vaincus · ${state.hp} PV`,
    go: 'Rejouer',
    note: 'Aucun gain. Le monde reste inchangé.',
  }),
  expired: () => ({
    title: 'Chasse terminée',
    text: 'Retrouve les créatures disponibles sur la carte.',
    go: 'Retour à la carte',
  }),
};

function show(g: Hunt, mode: keyof typeof panels, panel = panels[mode](g)): void {
  cancelAnimationFrame(g.frame);
  g.mode = g.dialog.dataset.mode = mode;
  const { title = '', text = '', go, note = '' } = panel;
  part(g, '[role=status]').textContent = title;
  part(g, 'section > p').textContent = text;
  part(g, '[data-note]').textContent = note;
  const button = part<HTMLButtonElement>(g, '[data-go]');
  button.textContent = go ?? 'Synchronisation…';
  button.disabled = !go;
  button.className = mode === 'playing' ? 'btn' : 'go';
  const choosing = !g.attempt && (mode === 'ready' || mode === 'lost');
  part(g, '.hunt-choice').hidden = !choosing;
  part(g, '.hunt-leader').hidden = !choosing || !g.captains.length;
  part(g, '.hunt-powers').hidden = mode !== 'playing';
  for (const formation of ['line', 'guard'])
    part(g, `[data-${formation}]`).setAttribute('aria-pressed', String(g.formation === formation));
  leader(g);
  paint(g);
}

const chosenCaptain = (g: Hunt): HuntCaptain | null => {
  const { value } = part<HTMLSelectElement>(g, '.hunt-leader select');
  return g.captains.find(({ id }) => id === value) ?? null;
};

/** The captain's face and order, where they are chosen and where they are used. */
function leader(g: Hunt): void {
  const chosen = chosenCaptain(g);
  const choice = part(g, '.hunt-leader .face');
  choice.innerHTML = chosen ? face(chosen.portrait) : '';
  choice.hidden = !chosen;
  part(g, '.hunt-leader p').textContent = chosen
    ? `${ability(chosen)!.detail} Une fois par vague.`
    : 'Deux pouvoirs de soutien restent disponibles.';
  const { captain } = g.state;
  const button = part(g, '[data-captain]');
  button.hidden = !captain;
  part(g, '.hunt-powers').classList.toggle('with-captain', !!captain);
  if (!captain) return;
  const { name, detail } = ability(captain)!;
  button.title = `${captain.name} · ${detail}`;
  button.querySelector('.face')!.innerHTML = face(captain.portrait);
  button.querySelector('b')!.textContent = name;
}

function paint(g: Hunt): void {
  const { canvas, state, mode } = g;
  Object.assign(canvas.dataset, { tick: state.tick, life: state.hp });
  powers(g);
  if (mode === 'loading' || g.dialog.dataset.bare) return;
  const shown = ['ready', 'lost', 'starting'].includes(mode);
  const showing = { slot: g.slot, preview: shown, calm: isCalm(), practice: g.practice };
  if (mode === 'playing') draw(canvas, state, showing, g.clock.carry / MS, g.past);
  else draw(canvas, state, showing);
}

function powers(g: Hunt): void {
  const { state, mode } = g;
  const set = (name: string, label: string, enabled: boolean): void => {
    const button = part<HTMLButtonElement>(g, `[data-${name}]`);
    const small = button.querySelector('small')!;
    if (small.textContent !== label) small.textContent = label;
    button.disabled = mode !== 'playing' || !enabled;
  };
  const wait = (step: number): number => Math.max(0, Math.ceil((step - state.tick) / 20));
  const [nova, iris] = [wait(state.nova), wait(state.iris)];
  set('nova', nova ? `${nova} s` : 'Zone', !nova);
  set('iris', iris ? `${iris} s` : '+30 PV', !iris && state.hp < state.max);
  const { captain } = state;
  if (!captain) return;
  const used = state.used === state.wave;
  const aligned =
    captain.skill !== 'assault' || state.foes.some(({ hp, x }) => hp && Math.abs(state.x - x) <= PIERCE_REACH);
  const later = state.wave === WAVES ? 'Utilisé' : 'Vague suiv.';
  const label = state.shield ? `Bouclier ${state.shield}` : used ? later : aligned ? 'Prêt' : 'Aligne-toi';
  set('captain', label, !used && !state.shield && aligned);
}

// The fight ----------------------------------------------------------------------------------------------------------

/** The field before the fight, with the squad as chosen. */
function preview(g: Hunt): void {
  g.state = start(0, g.boss, g.formation, chosenCaptain(g), g.frost);
}

async function begin(g: Hunt): Promise<void> {
  // Echoes and attempts may bring captains that are no longer listed.
  const portraits = [...g.captains, ...(g.attempt?.captain ? [g.attempt.captain] : [])].map((q) => q.portrait);
  const complete = await load(g.frost, portraits).then(
    () => true,
    () => false,
  );
  if (!g.dialog.open) return;
  if (!complete) {
    g.dialog.dataset.bare = 'true';
    const panel = { title: 'Illustrations indisponibles', text: 'Rouvre la chasse.', go: 'Retour à la carte' };
    return show(g, 'expired', panel);
  }
  if (g.attempt) restore(g, g.attempt);
  show(g, 'ready');
}

/** Plays again what the device kept of this fight. */
function restore(g: Hunt, attempt: HuntRecord): void {
  const { seed, formation, token } = attempt;
  const captain = attempt.captain ?? null;
  const echo = (attempt.echo as Echo | null | undefined) ?? null;
  const kept = recallRun(g.key, token) ?? [];
  try {
    g.state = replay(seed, g.boss, formation, kept, true, captain, g.frost, echo);
    g.trace = kept as number[];
  } catch {
    g.state = start(seed, g.boss, formation, captain, g.frost, echo);
    g.trace = [];
  }
  g.target = g.state.x;
}

function keep(g: Hunt): void {
  if (g.attempt?.token && g.mode !== 'loading' && !g.dialog.dataset.bare)
    g.storage = keepRun(g.key, g.attempt.token, g.trace) && g.storage;
}

async function submit(g: Hunt, op: 'start' | 'finish'): Promise<void> {
  if (g.practice) return op === 'start' ? train(g) : show(g, 'trained');
  keep(g);
  show(g, op === 'start' ? 'starting' : 'sending');
  const sent = performance.now();
  const { id, sector } = g.event;
  const captain = chosenCaptain(g)?.id;
  const extra =
    op === 'start'
      ? { formation: g.formation, ...(g.frost && { echo: true }), ...(captain && { captain }) }
      : { token: g.attempt!.token, trace: [...g.trace], captainControls: true };
  const s = await g.send({ action: 'world.encounter', id, sector, op, ...extra }).catch(() => undefined);
  if (!g.dialog.open) return;
  const event = updated(g, s);
  const attempt = event?.hunt;
  if (!event || !attempt) {
    const gone = s?.world || (op === 'finish' && performance.now() >= g.deadline);
    return show(g, gone ? 'expired' : op === 'start' ? 'retryStart' : 'retry');
  }
  g.event = event;
  if (attempt.status !== 'active') {
    g.attempt = null;
    battleSound(attempt.status);
    return show(g, attempt.status === 'won' ? 'won' : 'lost');
  }
  g.attempt = attempt;
  g.formation = attempt.formation as Formation;
  g.deadline = sent + attempt.remaining;
  restore(g, attempt);
  if (over(g.state)) return submit(g, 'finish');
  play(g);
}

function updated(g: Hunt, s: StateSnapshot | undefined): Encounter | undefined {
  const frontier = s?.world?.frontier;
  if (g.frost && frontier?.id === g.event.id) return frontier;
  return s?.world?.encounters.find(({ id }) => id === g.event.id);
}

function train(g: Hunt): void {
  const seed = Math.floor(Math.random() * 2 ** 32);
  g.state = start(seed, g.boss, g.formation, chosenCaptain(g), g.frost);
  Object.assign(g, { trace: [], target: MIDDLE, powers: 0, direction: 0, deadline: Infinity });
  g.letGo();
  play(g);
}

function play(g: Hunt): void {
  g.past = undefined;
  g.clock = startClock(performance.now());
  show(g, 'playing');
  g.canvas.focus({ preventScroll: true });
  if (document.hidden) return pause(g);
  g.frame = requestAnimationFrame((now) => next(g, now));
}

function next(g: Hunt, now: number): void {
  if (g.mode !== 'playing') return;
  if (now >= g.deadline) return show(g, 'expired');
  runSteps(g.clock, now, MS, () => {
    if (over(g.state)) return false;
    advance(g);
    return true;
  });
  paint(g);
  if (over(g.state)) return void submit(g, 'finish');
  g.frame = requestAnimationFrame((later) => next(g, later));
}

function advance(g: Hunt): void {
  const { state } = g;
  if (g.direction) aimAt(g, g.target + KEY_STEP * g.direction);
  const input = g.target + g.powers;
  g.powers = 0;
  g.past = remember(state);
  const iced = state.warnings.some(({ ice }) => ice);
  step(state, input);
  g.trace.push(input);
  if (!iced && state.warnings.some(({ ice }) => ice)) battleSound('ice');
  const heard = new Set(state.fx.filter(({ at }) => at === state.tick).map(({ kind }) => kind));
  if (heard.has('hurt')) battleSound('hurt');
  else if (heard.has('link')) battleSound('link');
  else if ((['pierce', 'guard', 'scout', 'nova', 'heal'] as const).some((kind) => heard.has(kind)))
    battleSound('power');
  if (state.tick % KEEP === 0) keep(g);
}

function pause(g: Hunt): void {
  if (g.mode !== 'playing') return;
  g.direction = g.powers = 0;
  g.letGo();
  keep(g);
  show(g, 'paused');
}

// Controls -----------------------------------------------------------------------------------------------------------

function listen(g: Hunt): void {
  const { dialog } = g;
  const tap = (selector: string, does: () => void): void => part(g, selector).addEventListener('click', does);
  const ask = (power: number): void => void (g.mode === 'playing' && (g.powers |= power));
  const choose = (formation: Formation): void => {
    g.formation = formation;
    preview(g);
    show(g, 'ready');
  };
  tap('[data-close]', () => dialog.close());
  tap('[data-go]', () => press(g));
  tap('[data-line]', () => choose('line'));
  tap('[data-guard]', () => choose('guard'));
  part(g, '.hunt-leader select').addEventListener('change', () => choose(g.formation));
  // At once, not when the finger leaves: a blow may land in between.
  for (const [name, power] of [
    ['nova', NOVA],
    ['iris', HEAL],
    ['captain', ORDER],
  ] as const) {
    const button = part<HTMLButtonElement>(g, `[data-${name}]`);
    button.addEventListener('pointerdown', (event) => void (event.button || button.disabled || ask(power)));
    button.addEventListener('click', ({ detail }) => void (detail || ask(power)));
  }
  dialog.addEventListener('keydown', (event) => {
    if (g.mode !== 'playing') return;
    if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') {
      event.preventDefault();
      g.direction = event.key === 'ArrowLeft' ? -1 : 1;
    }
    if (event.key === '1') ask(NOVA);
    if (event.key === '2') ask(HEAL);
    const captain = part<HTMLButtonElement>(g, '[data-captain]');
    if (event.key === '3' && !captain.hidden && !captain.disabled) ask(ORDER);
  });
  dialog.addEventListener('keyup', () => (g.direction = 0));
}

function press(g: Hunt): void {
  const { mode } = g;
  if (mode === 'ready' || mode === 'lost') battleSound('start');
  if (mode === 'ready' || mode === 'lost' || mode === 'retryStart') void submit(g, 'start');
  if (mode === 'retry') void submit(g, 'finish');
  if (mode === 'playing') pause(g);
  if (mode === 'paused') {
    battleSound('start');
    play(g);
  }
  if (mode === 'trained') {
    preview(g);
    show(g, 'ready');
  }
  if (mode !== 'won' && mode !== 'expired') return;
  g.dialog.close();
  if (mode !== 'won') return;
  const detail = { sector: g.event.hunt!.sector, id: g.event.id };
  document.querySelector('.wm-stage')?.dispatchEvent(new CustomEvent('wm-hunt-return', { detail }));
}

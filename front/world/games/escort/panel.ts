/** The convoy's dialog: a trip that the server assigns, driven here, judged there. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { esc } from '../../../kit/markup.ts';
import type { Encounter, EscortRecord } from '../../../snapshot.ts';
import type { Send } from '../../../shell/sync.ts';
import { keepRun, recallRun, slotOf } from '../checkpoint.ts';
import { runSteps, startClock, type StepClock } from '../clock.ts';
import { backBar, openGame, steerable, whenAway } from '../dialog.ts';
import { artwork, draw, steer } from './renderer.ts';
import {
  course,
  type EscortGate,
  type EscortState,
  initial,
  LIVES,
  MIN_CRATES,
  MS,
  over,
  step,
  TICKS,
} from './rules.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

/**
 * A start or finish passes through `sending`; `driving` and `paused` alternate without the server.
 * `ready` and `lost` lead to a start, `retry` to a finish, and `won` and `expired` only to closing
 * the dialog.
 */
type Mode = 'loading' | 'ready' | 'sending' | 'driving' | 'paused' | 'retry' | 'won' | 'lost' | 'expired' | 'closed';

interface Escort {
  encounter: Encounter;
  send: Send;
  /** Where the device keeps the inputs. */
  key: string;
  dialog: HTMLDialogElement;
  canvas: HTMLCanvasElement;
  mode: Mode;
  /** Nothing before the server has assigned one: the road is then a preview. */
  trip: EscortRecord | null;
  gates: EscortGate[];
  state: EscortState;
  /** The vehicle's place after every step. */
  trail: number[];
  /**
   * One input for each step driven, in order. The server gets exactly this list, and replaying it
   * rebuilds the state, so nothing else of the drive is kept.
   */
  trace: number[];
  /**
   * Where the vehicle is asked to go, set by the finger or moved by the arrows; the arrows hold it
   * within 0 to 200.
   */
  target: number;
  clock: StepClock;
  /** Monotonic time by which the trip must be finished. */
  deadline: number;
  /** Held arrow: -1, 0 or 1. */
  keys: number;
  frame: number;
  /** False once the device could not keep the inputs. */
  storage: boolean;
  letGo: () => void;
}

/**
 * Lays out the road behind the first panel only; `restore` replaces it with the course of the
 * assigned trip.
 */
const PREVIEW_SEED = 137;
/** The still picture shows the first gates. */
const PREVIEW_STEP = 26;
const KEY_STEP = 6;
/** The device keeps the inputs every so many steps. */
const KEEP = 10;

let isOpen = false;

/**
 * Opens one convoy at a time. The callbacks below name `g` before it is declared, which works
 * because they run only after this function has filled it.
 */
export function openEscort(encounter: Encounter, player: number, send: Send): void {
  if (isOpen) return;
  isOpen = true;
  const endWatch = whenAway(() => pause(g), 'pagehide');
  // The inputs are kept first, while the trip is still at hand. The mode `closed` then tells a
  // pending `begin` to stop once its pictures arrive.
  const dialog = openGame('escort', '#escort-name', markup(encounter), () => {
    keep(g);
    cancelAnimationFrame(g.frame);
    g.mode = 'closed';
    isOpen = false;
    endWatch();
  });
  const canvas = dialog.querySelector('canvas')!;
  // The key holds the player and the final part of the encounter's id, so a later trip there
  // overwrites the earlier one. The token kept with the inputs tells them apart.
  const g: Escort = {
    encounter,
    send,
    key: `vd-escort-v1-${player}-${slotOf(encounter.id)}`,
    dialog,
    canvas,
    mode: 'loading',
    trip: null,
    gates: course(PREVIEW_SEED),
    state: initial(),
    trail: [100],
    trace: [],
    target: 100,
    clock: startClock(0),
    deadline: 0,
    keys: 0,
    frame: 0,
    storage: true,
    letGo: steerable(
      canvas,
      () => g.mode === 'driving',
      (share) => (g.target = steer(share)),
    ),
  };
  dialog.querySelector('[data-close]')!.addEventListener('click', () => dialog.close());
  dialog.querySelector('[data-drive]')!.addEventListener('click', () => press(g));
  dialog.addEventListener('keydown', (event) => {
    if (g.mode !== 'driving' || !/^Arrow(Left|Right)$/.test(event.key)) return;
    event.preventDefault();
    g.keys = event.key === 'ArrowLeft' ? -1 : 1;
  });
  dialog.addEventListener('keyup', () => (g.keys = 0));
  void begin(g);
}

const markup = (encounter: Encounter): string =>
  `<header><div class="who"><h2 id="escort-name">${esc(encounter.name)}</h2><small>Livre au moins ${MIN_CRATES} coffres</small></div></header>
<div class="field"><canvas width="720" height="1060" tabindex="0" role="img" aria-label="Conduite. Glisse le doigt de gauche à droite ou utilise les flèches."></canvas></div>
<section><h3 role="status"></h3><p></p><small></small><button type="button" class="go" data-drive disabled>Chargement…</button></section>
${backBar('data-close')}`;

// Panels -------------------------------------------------------------------------------------------------------------

/** Without an action the button waits for the server. */
function show(g: Escort, mode: Mode, title: string, detail: string, action = '', note = ''): void {
  const { dialog } = g;
  // Each change of panel stops the running frame and drops held keys and finger, so that no
  // steering carries over into the next drive. `start` must therefore ask for its frame after this
  // call.
  cancelAnimationFrame(g.frame);
  g.keys = 0;
  g.letGo();
  g.mode = dialog.dataset.mode = mode;
  dialog.querySelector('[role=status]')!.textContent = title;
  dialog.querySelector('section p')!.textContent = detail;
  dialog.querySelector('section small')!.textContent = note;
  const button = dialog.querySelector<HTMLButtonElement>('[data-drive]')!;
  button.textContent = action || 'Synchronisation…';
  button.disabled = !action;
  button.className = mode === 'driving' ? 'btn' : 'go';
  paint(g);
}

function ready(g: Escort): void {
  show(
    g,
    'ready',
    `Livre au moins ${MIN_CRATES} coffres`,
    'Glisse un doigt sur la route pour guider le véhicule bleu. Trois chocs immobilisent le convoi.',
    g.trace.length ? 'Reprendre le trajet' : 'Démarrer · 25 s',
    'Un or par groupe de trois coffres et un or sans choc, en plus du gain de livraison. Termine en dix minutes, avant la rotation.',
  );
}

const expired = (g: Escort): void =>
  show(g, 'expired', 'Temps écoulé', 'Retourne sur la carte pour retrouver un convoi disponible.', 'Retour à la carte');

/** What the server found. */
function outcome(g: Escort, { status, crates, life, gold }: EscortRecord): void {
  // `submit` has already put the server's newest encounter in `g`, so `done` tells whether this
  // delivery completed the shared goal.
  if (status === 'won')
    return show(
      g,
      'won',
      'Livraison réussie',
      `${crates} coffres · ${life}/${LIVES} de blindage · +${gold} or de trajet`,
      'Retour à la carte',
      g.encounter.done
        ? 'Prime collective de 3 or également reçue.'
        : 'Une seconde escorte réussie débloquera 3 or de plus pour chacun.',
    );
  show(
    g,
    'lost',
    life > 0 ? 'Cargaison insuffisante' : 'Convoi immobilisé',
    `${crates} coffres · ${life}/${LIVES} de blindage. Aucun gain cette fois.`,
    'Réessayer',
    'Évite les obstacles rouges et ramasse au moins quatre coffres dorés.',
  );
}

function paint(g: Escort): void {
  const { canvas, state } = g;
  // The figures reach the canvas element even when nothing can be drawn. The drawing itself gets
  // the share of a step already elapsed: half of MS carried over gives 0.5.
  Object.assign(canvas.dataset, { tick: state.tick, life: state.life, crates: state.crates });
  if (g.mode === 'loading' || g.dialog.dataset.bare) return;
  draw(canvas, state, g.gates, g.trail, g.clock.carry / MS, isCalm(), !g.trip);
}

// The trip -----------------------------------------------------------------------------------------------------------

async function begin(g: Escort): Promise<void> {
  // A failed load becomes false instead of a rejection, since the caller doesn't wait for this
  // promise.
  const complete = await artwork().then(
    () => true,
    () => false,
  );
  if (g.mode === 'closed') return;
  if (!complete) {
    g.dialog.dataset.bare = 'true';
    const advice = 'Vérifie la connexion puis rouvre le convoi.';
    return show(g, 'expired', 'Illustrations indisponibles', advice, 'Retour à la carte');
  }
  const { escort } = g.encounter;
  if (escort?.status === 'active') {
    restore(g, escort);
    // A drive that ended before the server confirmed it has no steps left, so the player is
    // offered its validation rather than the road.
    if (over(g.state)) {
      const advice = 'Confirme ton trajet enregistré auprès du serveur.';
      return show(g, 'retry', 'Trajet terminé', advice, 'Valider le trajet');
    }
  } else g.state.tick = PREVIEW_STEP;
  ready(g);
}

/** Drives again what the device kept of this trip. */
function restore(g: Escort, trip: EscortRecord): void {
  g.trip = trip;
  g.gates = course(trip.seed);
  // Makes new lists at every call, because a replay that fails halfway has already added to them.
  // The trail starts with the place before any step and stays one longer than the trace.
  const fresh = (): void => void Object.assign(g, { state: initial(), trace: [], trail: [100] });
  fresh();
  g.clock = startClock(performance.now());
  const kept = recallRun(g.key, trip.token) ?? [];
  try {
    // A list longer than a whole trip is not replayed at all. An input that makes `step` throw
    // ends the replay, and the trip begins anew.
    if (kept.length <= TICKS) for (const input of kept) drive(g, input as number);
  } catch {
    fresh();
  }
  // Aims at where the vehicle stands, so that it doesn't veer towards an old target before
  // somebody steers.
  g.target = g.state.x;
}

function drive(g: Escort, input: number): void {
  // The step comes first: if it throws, the input is not recorded. Live driving and replay both
  // pass here, which keeps trace, trail and state in line.
  step(g.state, g.gates, input);
  g.trace.push(input);
  g.trail.push(g.state.x);
}

function keep(g: Escort): void {
  // One failure is remembered for as long as the dialog lives, and the pause panel then asks to
  // keep the window open.
  if (g.trip?.token && !keepRun(g.key, g.trip.token, g.trace)) g.storage = false;
}

async function submit(g: Escort, op: 'start' | 'finish'): Promise<void> {
  if (g.mode === 'sending') return;
  keep(g);
  const title = op === 'start' ? 'Préparation du trajet' : 'Vérification du trajet';
  show(g, 'sending', title, 'Le serveur confirme ta progression.');
  // Taken before the request, so the time on the way counts against the player. Sent at 5,000 with
  // 600,000 remaining and answered 800 later, the deadline is 605,000, not 605,800.
  const sent = performance.now();
  const { id, sector } = g.encounter;
  const run = op === 'finish' ? { token: g.trip!.token, trace: [...g.trace] } : {};
  const s = await g.send({ action: 'world.encounter', id, sector, op, ...run }).catch(() => undefined);
  // It may have been closed while the server thought.
  if (!g.dialog.open) return;
  const encounter = s?.world?.encounters.find((other) => other.id === id);
  const trip = encounter?.escort;
  if (!encounter || !trip) {
    // An answer without this trip means that it is gone. No answer at all leaves room to try
    // again, unless a finish is already past its deadline.
    if (s || (op === 'finish' && performance.now() >= g.deadline)) return expired(g);
    return show(
      g,
      op === 'start' ? 'ready' : 'retry',
      'Confirmation en attente',
      'Réessaie la connexion. Si le convoi a changé ou expiré, retrouve-le sur la carte.',
      op === 'start' ? 'Réessayer' : 'Renvoyer le trajet',
    );
  }
  g.encounter = encounter;
  if (trip.status !== 'active') return outcome(g, trip);
  g.deadline = sent + trip.remaining;
  restore(g, trip);
  if (over(g.state)) {
    // Leaves `sending`, or the guard at the top of `submit` would drop this second call.
    g.mode = 'retry';
    return submit(g, 'finish');
  }
  start(g);
  // Leaving the page while the request was pending paused nothing, as `pause` acts only on a
  // drive. Hence the start first, then the pause.
  if (document.hidden) pause(g);
}

function start(g: Escort): void {
  if (performance.now() >= g.deadline) return expired(g);
  show(g, 'driving', 'Guide le véhicule bleu', 'Glisse horizontalement. Vise les coffres et évite le rouge.', 'Pause');
  // Time spent paused or waiting must not turn into steps; the part of a step already carried
  // stays.
  g.clock.last = performance.now();
  g.canvas.focus({ preventScroll: true });
  g.frame = requestAnimationFrame((now) => play(g, now));
}

function play(g: Escort, now: number): void {
  if (g.mode !== 'driving') return;
  if (performance.now() >= g.deadline) return expired(g);
  runSteps(g.clock, now, MS, () => {
    if (over(g.state)) return false;
    // A held arrow shifts the target by 6 a step: from 198 to the right, 204 is cut to 200.
    g.target = Math.min(200, Math.max(0, g.target + KEY_STEP * g.keys));
    drive(g, g.target);
    if (g.state.tick % KEEP === 0) keep(g);
    return true;
  });
  if (over(g.state)) {
    // When the callback answers false, the clock keeps the step it didn't take, so the carry can
    // be MS or more. Zero makes the last picture show exactly the final state.
    g.clock.carry = 0;
    paint(g);
    return void submit(g, 'finish');
  }
  paint(g);
  g.frame = requestAnimationFrame((next) => play(g, next));
}

function pause(g: Escort): void {
  if (g.mode !== 'driving') return;
  keep(g);
  // The deadline is on the monotonic clock, so what is left of it is added to the time of day. It
  // runs on during a pause.
  const until = new Date(Date.now() + g.deadline - performance.now()).toLocaleTimeString('fr-CA');
  show(
    g,
    'paused',
    'Convoi en pause',
    `${g.state.crates} coffres · ${g.state.life} points de blindage`,
    'Reprendre',
    g.storage ? `Reprise sur cet appareil avant ${until}.` : 'Stockage indisponible. Garde cette fenêtre ouverte.',
  );
}

function press(g: Escort): void {
  // The mode is read once, before anything changes it: `pause` sets `paused`, and a fresh reading
  // further down would start the drive again on the same press.
  const { mode } = g;
  if (mode === 'ready' || mode === 'lost') void submit(g, 'start');
  if (mode === 'retry') void submit(g, 'finish');
  if (mode === 'driving') pause(g);
  if (mode === 'paused') start(g);
  if (mode === 'won' || mode === 'expired') g.dialog.close();
}

/** The rampart: some seconds at three gates, for a besieged garrison or as an exercise. */
import { clamp } from '../../../../shared/arithmetic.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { remaining } from '../../../ground/position.ts';
import { chosen } from '../../../kit/device/preferences.ts';
import { battleSound } from '../../../kit/device/sound.ts';
import { esc, picture } from '../../../kit/markup.ts';
import type { Send } from '../../../shell/sync.ts';
import type { RampartThreat, WorldArmy } from '../../../snapshot.ts';
import { since } from '../finale.ts';
import { backBar } from '../dialog.ts';
import { catchUp, type Game, late, open, part, type Run, show, write } from '../run.ts';
import { type Draw, load, renderer } from './renderer.ts';
import { CRYSTALS, EACH, LIMIT, MS, type RampartState, start, step } from './rules.ts';
import { NEEDED, SECONDS } from '../tables.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

export { PICTURES } from './renderer.ts';

/** A siege that a garrison stands in. */
export interface Siege {
  army: WorldArmy;
  enemyName: string;
  /**
   * Its `until` is on the server's clock; play converts it to a deadline on the page's clock.
   */
  threat: RampartThreat;
  /** The server's time now. */
  clock: number;
}

interface Rampart extends Run<Rampart> {
  /** Without one the game is an exercise. */
  siege?: Siege;
  /**
   * Starts as the siege's threat and is replaced by read when an answer arrives. The one inside
   * `siege` stays as it was at opening, so scores and tokens must be taken from here.
   */
  threat?: RampartThreat;
  state: RampartState;
  /**
   * Unset until the pictures are loaded; paint skips the drawing until then.
   */
  draw?: Draw;
  /** The lane pressed since the last step, or 0. */
  queued: number;
}

const GATES = ['Gauche', 'Centre', 'Droite'];
const LENGTH = `${SECONDS.rampart} s`;
const BACK = 'Retour à la carte';
const UNANSWERED = {
  title: 'Confirmation en attente',
  text: 'Vérifie ta connexion et réessaie avant la fin du siège.',
};

/**
 * Lanes count from 1, as the keys do, because 0 stands for no press. The buttons start disabled
 * and enter opens them for play.
 */
const gate = (name: string, i: number): string => `
<button type="button" data-now="gate" data-lane="${i + 1}" aria-keyshortcuts="${i + 1}" disabled>
  <b>${i + 1}</b><span>${name}</span>
</button>`;

const figure = (key: string, name: string): string => `<div><dt>${name}</dt><dd data-${key}></dd></div>`;

/**
 * An exercise has an infinite deadline, so its time left is infinite too and it is never stale.
 */
const timeLeft = ({ deadline }: Rampart): number => deadline - performance.now();
/** A whole run no longer fits before the siege is decided. */
const stale = (g: Rampart): boolean => timeLeft(g) < NEEDED.rampart;
const keys = ({ dialog }: Rampart): HTMLButtonElement[] => [
  ...dialog.querySelectorAll<HTMLButtonElement>('[data-lane]'),
];

/**
 * The integer test lets a kept score of 0 through and refuses a missing one, which a plain truth
 * test would mix up.
 */
const best = ({ threat }: Rampart): string =>
  Number.isInteger(threat?.score)
    ? `Meilleur résultat · ${threat!.score}/${CRYSTALS} · +${threat!.points ?? 0} pts pour ce siège.`
    : '';

/**
 * What the shared run code calls for this game. Presses go through tap into `queued`, input hands
 * them to step, and paint shows the state; order and read carry the start and the result to the
 * server and back. An exercise has no threat, so code that reads `threat!` must first rule out
 * practice.
 */
const rampart: Game<Rampart> = {
  name: 'rampart',
  label: '#rp-title',
  waiting: 'Validation…',
  names: { unstarted: 'retry-start', unsent: 'retry-finish' },
  // The enemy's name is escaped because it goes into markup. There is one mark a crystal, and
  // figures finds a wave's mark by its index, so waves must not outnumber the marks.
  markup: ({ siege }) => `
<header class="corner"><div class="who">
  <h2 id="rp-title">${siege ? `Rempart · secteur ${siege.army.sector}` : 'Rempart · entraînement'}</h2>
  <small data-place>${siege ? `${siege.army.count} soldats contre ${esc(siege.enemyName)}` : 'Exercice local sans gain'}</small>
</div></header>
<div class="rp-field">
  <div class="field"><canvas role="img" data-now="road" aria-label="Trois pistes mènent aux portes. Touche une piste ou sa touche numérotée quand le cristal arrive dans le cercle doré."></canvas></div>
  <div class="rp-keys">${GATES.map(gate).join('')}</div>
</div>
<div class="rp-info">
  <dl class="scores rp-stats">${figure('time', 'Temps')}${figure('score', 'Scellés')}${figure('bonus', 'Défense')}</dl>
  <div class="rp-marks" aria-hidden="true">${'<i></i>'.repeat(CRYSTALS)}</div>
  <div class="rp-said">
    <h3 role="status">Préparation…</h3><p data-text data-tip></p><small data-note data-deadline></small>
    <button type="button" class="go" data-go disabled>Chargement…</button>
  </div>
</div>
${backBar('data-as="close" data-close')}`,

  panels: {
    ready: (g) => ({
      title: 'Ferme les trois portes',
      text: `Touche la bonne piste quand son cercle devient doré. Une erreur bloque les trois portes pendant un instant. Chaque cristal arrêté ajoute ${EACH} % à la force de ta garnison. ${best(g)}`.trim(),
      go: `${g.practice ? 'Essayer' : g.threat!.token ? 'Recommencer' : 'Tenir le rempart'} · ${LENGTH}`,
    }),
    starting: () => ({ title: 'Ouverture des portes…' }),
    sending: () => ({ title: 'Vérification du combat…' }),
    playing: () => ({
      title: 'Prépare les portes',
      text: 'Touche quand le cercle devient doré. Touches 1, 2 ou 3.',
    }),
    paused: () => ({}),
    unstarted: () => ({ ...UNANSWERED, go: 'Réessayer le départ' }),
    unsent: () => ({ ...UNANSWERED, go: 'Renvoyer le résultat' }),
    result(g) {
      const { score, bonus } = g.state;
      if (g.practice)
        return {
          title: `${score} ${score === 1 ? 'cristal arrêté' : 'cristaux arrêtés'} sur ${CRYSTALS}`,
          text: `En siège, ce score donnerait +${bonus} % à ta garnison.`,
          go: `Rejouer · ${LENGTH}`,
        };
      // This is the server's kept score, which can be higher than the run's: a 6 after a kept 8
      // shows 6 and says that the earlier record stands.
      const kept = g.threat!.score!;
      return {
        title: `${score} / 10 · ${score === kept ? 'Score retenu' : 'Record précédent conservé'}`,
        text: `${best(g)} Garde ces soldats sur place jusqu’au résultat.`,
        ...(kept === CRYSTALS ? { go: BACK, does: 'close' } : { go: `Améliorer · ${LENGTH}` }),
      };
    },
    expired: ({ mode }) => {
      if (mode === 'playing')
        return { title: 'Siège terminé', text: 'Consulte le bilan du siège pour connaître le résultat.', go: BACK };
      // Without an answer the page can't tell whether the result counted, so the text sends the
      // player to the siege's report.
      if (mode === 'unsent')
        return {
          title: 'Siège terminé',
          text: 'La confirmation n’est pas arrivée. Vérifie le score retenu dans le bilan du siège.',
          go: BACK,
        };
      return { title: 'Cette défense est terminée', text: 'Consulte tes armées et le bilan du siège.', go: BACK };
    },
    bare: () => ({ title: 'Illustrations indisponibles', text: 'Rouvre le rempart pour réessayer.', go: 'Fermer' }),
  },

  enter(g) {
    const { mode, practice, state } = g;
    // A siege sounds when its start is asked for; the practice test keeps it from sounding again
    // when play begins.
    if (mode === 'starting' || (mode === 'playing' && practice)) battleSound('start');
    if (mode === 'result') battleSound(state.score ? 'won' : 'lost');
    const button = part<HTMLButtonElement>(g, '[data-go]');
    button.hidden = mode === 'playing';
    // Class and label are reset together, since describe compares the class alone to decide
    // whether a key needs new text.
    keys(g).forEach((key, i) => {
      key.disabled = mode !== 'playing';
      key.className = '';
      key.lastElementChild!.textContent = GATES[i]!;
    });
    // Comes last because it may disable or relabel the button when the deadline is near.
    rampart.watch!(g);
  },
  hands: '[data-lane="2"]',
  ending({ mode, state: { score, bonus }, practice, threat }) {
    if (mode !== 'result') return undefined;
    const title = `${score} / ${CRYSTALS}`;
    if (!score) return { won: false, title };
    // The prize shows only when this run equals the kept score; a weaker run still ends as won,
    // without a prize.
    const kept = !practice && score === threat!.score;
    return { won: true, title, emblem: picture('trail-kit', 3, 3, 1), prize: kept ? `+${bonus} %` : '' };
  },

  /** What the siege's end takes away. */
  watch(g) {
    const { mode, practice, threat } = g;
    const left = timeLeft(g);
    part(g, '[data-deadline]').textContent = practice
      ? 'Entraînement · aucun effet sur la partie'
      : left > 0
        ? `Résultat du siège dans ${remaining(left, 0)}`
        : 'Siège terminé';
    // Past the deadline a resend is pointless, so the panel that offers it gives way.
    if (left <= 0 && mode === 'unsent') return show(g, 'expired');
    const improvable = mode === 'result' && !practice && threat!.score! < CRYSTALS;
    // Only panels whose button would start another run are touched. An unsent result keeps its
    // button until the deadline itself, as sending it needs no time to play.
    if (!stale(g) || !(improvable || mode === 'ready' || mode === 'unstarted')) return;
    const button = part<HTMLButtonElement>(g, '[data-go]');
    button.disabled = !improvable;
    button.textContent = improvable ? BACK : 'Temps insuffisant pour jouer';
    // The button now closes the dialog instead of starting a run that could not finish in time.
    if (improvable) button.dataset.as = 'close';
  },

  async load(g) {
    await load(chosen.light);
    g.draw = renderer(g.canvas, isCalm());
    new ResizeObserver(() => g.dialog.open && rampart.paint(g)).observe(g.canvas);
  },
  paint(g) {
    const { state, carry, mode } = g;
    // The drawing gets a fractional tick, so that movement is smooth between steps: half of MS
    // elapsed at tick 40 gives 40.5. The rules see whole ticks only.
    g.draw?.(state, state.tick + (carry + since(g)) / MS, mode === 'ready');
    g.canvas.dataset.tick = String(state.tick);
    figures(g);
    // Outside play the status line and the gate labels belong to the panels and to enter, and
    // describe would overwrite them.
    if (mode === 'playing') describe(g);
  },

  // The siege goes on without the player: nothing pauses, and all steps are made up for.
  ms: MS,
  stall: Infinity,
  // Clearing the queue keeps a press from an earlier run out of the first step of this one.
  start: (g, seed) => void Object.assign(g, { state: start(seed), queued: 0 }),
  step({ state }, input) {
    const { feedback, tick, waves } = step(state, input);
    // Comparing ticks plays the sound for feedback given in this very step, and not again for
    // feedback still held from an earlier one.
    if (feedback?.tick === tick) battleSound(feedback.kind === 'sealed' ? 'link' : 'hurt');
    if (waves.some(({ open: opens }) => opens === tick)) battleSound('power');
  },
  over: ({ state }) => state.tick === LIMIT,
  input(g) {
    const { queued } = g;
    // Emptied on reading, so that one press counts for one step and does not repeat while several
    // steps are caught up.
    g.queued = 0;
    return queued;
  },
  press(g, event) {
    // `code` names the physical key, so the digit row also works on layouts that need Shift for
    // digits; Shift is therefore not refused. A held key counts once.
    const lane = /^(?:Digit|Numpad)([123])$/.exec(event.code)?.[1];
    if (!lane || event.repeat || event.ctrlKey || event.altKey || event.metaKey) return;
    event.preventDefault();
    tap(g, Number(lane));
  },
  taps: {
    gate: (g, { dataset }) => tap(g, Number(dataset.lane)),
    road(g, canvas, { clientX }) {
      const { left, width } = canvas.getBoundingClientRect();
      // The canvas is cut into thirds. With a width of 300, a touch at 150 gives 1 + floor(1.5) =
      // 2, and one at 300 gives 4, which the clamp brings back to 3.
      tap(g, clamp(1 + Math.floor((3 * (clientX - left)) / width), 1, 3));
    },
  },

  order({ siege, threat, trace }, op) {
    const { enemy, until, token } = threat!;
    // An army can have several ramparts, so enemy and end time are sent with its id; read looks
    // the threat up by the same three values.
    const at = { id: siege!.army.id, enemy, until };
    return op === 'start'
      ? { action: 'world.rampartStart', ...at }
      : { action: 'world.rampartFinish', ...at, token: token!, trace: [...trace] };
  },
  read(g, s, op) {
    const { enemy, until } = g.threat!;
    const threat = s?.world?.armies
      .find(({ id }) => id === g.siege!.army.id)
      ?.ramparts?.find((other) => other.enemy === enemy && other.until === until);
    // A snapshot whose world lacks the threat means that it is gone. A missing snapshot proves
    // nothing, so then only the lateness counts.
    if ((s?.world && !threat) || late(g)) return 'gone';
    // Returns nothing while the answer is not there yet. A start is confirmed by a token; a finish
    // is confirmed when the token is gone and a whole score stands in its place.
    if (!s || !threat || (op === 'start' ? !threat.token : threat.token || !Number.isInteger(threat.score))) return;
    g.threat = threat;
    // The difference of two server times is added to the page's own clock, so a wrong clock on the
    // device does no harm: an end at 90 000 with the server at 60 000 leaves 30 seconds from now.
    g.deadline = performance.now() + until - s.now;
    return op === 'start' ? { seed: threat.seed, token: threat.token, until: g.deadline } : 'judged';
  },
};

/** Without a siege it is an exercise. */
export function play(siege: Siege | undefined, send: Send): void {
  // The state from seed 0 is there to be drawn before play; the start handler replaces it with one
  // from the run's own seed.
  open(rampart, send, {
    siege,
    threat: siege?.threat,
    practice: !siege,
    deadline: siege ? performance.now() + siege.threat.until - siege.clock : Infinity,
    state: start(0),
    queued: 0,
  });
}

function figures(g: Rampart): void {
  const { tick, score, bonus, waves } = g.state;
  // Rounded up, so 0 s appears only once no step is left.
  write(g, '[data-time]', `${Math.ceil(((LIMIT - tick) * MS) / 1000)} s`);
  write(g, '[data-score]', `${score} / ${CRYSTALS}`);
  write(g, '[data-bonus]', `+${bonus} %`);
  const marks = part(g, '.rp-marks').children;
  waves.forEach(({ status }, i) => (marks[i]!.className = status));
}

/** What a press would do now: it lands on the coming step. */
function describe(g: Rampart): void {
  const { state } = g;
  // A press is judged on the next step, so the hints look one tick ahead: a wave that opens at 80
  // lights its key from tick 79, and the gates stop showing as drained one tick before `ready`.
  const coming = state.tick + 1;
  const next = state.waves.find(({ status }) => status === 'approach');
  const drained = coming < state.ready;
  const active = next && !drained && coming >= next.open ? next.lane : 0;
  keys(g).forEach((key, i) => {
    const lit = i + 1 === active;
    const look = lit ? 'lit' : drained ? 'drained' : '';
    // Leaves a key alone while its look is unchanged, which spares the page a rewrite on each
    // paint.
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
  write(g, '[role=status]', text);
}

/** A press counts on the step that follows it; a second one before that step is dropped. */
function tap(g: Rampart, lane: number): void {
  // Steps already due are played first, so that the press lands on the step after the real moment
  // of the touch. They may end the run, which is why the mode is read afterwards.
  catchUp(g);
  if (g.mode === 'playing' && !g.queued) g.queued = lane;
}

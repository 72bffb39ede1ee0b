/** The assault: what is at stake, some seconds of steering, the confirmed result. */
import { clamp } from '../../../../shared/arithmetic.ts';
import { glue } from '../../../../shared/typography.ts';
import { esc, picture } from '../../../kit/markup.ts';
import type { Send } from '../../../shell/sync.ts';
import type { WorldArmy } from '../../../snapshot.ts';
import { moves, rolled, SEEN } from '../finale.ts';
import { backBar, face } from '../dialog.ts';
import { type Game, late, open, type Panel, part, pause, place, type Run, show, write } from '../run.ts';
import { type AssaultScene, type Feedback, LINE_SPREAD, scene } from './renderer.ts';
import { activate, type AssaultEvent, type AssaultRun, createRun, powerLeft, powers, step, TICKS } from './rules.ts';
import { POWER_SECONDS, STEPS_A_SECOND, WORTH } from './tables.ts';
import { FULL_BONUS, NEEDED, PERFECT, SECONDS } from '../tables.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

export { PICTURES } from './renderer.ts';

/**
 * What one attempt carries beyond the shared `Run`. `state` is changed in place by the rules,
 * whereas `army` is replaced by a new object in `read`.
 */
interface Assault extends Run<Assault> {
  army: WorldArmy;
  /**
   * Absent until `load` has built the scene, which is why painting and closing reach it with `?.`.
   */
  view?: AssaultScene;
  state: AssaultRun;
  /** 0 to 1. */
  aim: number;
  /** The squad's place before the last step. */
  prev: number;
  fx: Feedback | null;
  /** The best confirmed score before this attempt. */
  best: number;
}

/** Stands where the button to play again was. */
const LATE = '<p class="hint">Temps insuffisant pour piloter cet assaut.</p>';
/** Steps that the squad runs on after the last one. */
const COAST = 40;
/**
 * Share of the course per key step. From the middle, twelve steps reach the edge: eleven lead to
 * 0.995 and the twelfth is clamped to 1.
 */
const KEY_STEP = 0.045;
/**
 * Keys that jump straight to a place. The three digits match the lane marks that the renderer
 * draws on the squad's line.
 */
const PLACES: Record<string, number> = { 1: 0.2, 2: 0.5, 3: 0.8, Home: 0, End: 1 };

/**
 * Milliseconds to the siege's end on the page's own clock, or Infinity while no end is known, so
 * that no limit strikes.
 */
const left = (g: Assault): number => g.deadline - performance.now();
const provisional = ({ state }: Assault): string => `Score provisoire · ${state.score} / ${PERFECT.assault}`;

/**
 * The first hero of the team, provided that the skill has a power. `Object.hasOwn` keeps inherited
 * names such as `toString` from passing as a skill. With null, both the portrait button and its
 * explanation are left out.
 */
function captainOf({ team }: WorldArmy) {
  const captain = team?.heroes[0];
  return captain && Object.hasOwn(powers, captain.skill) ? { ...captain, power: powers[captain.skill]! } : null;
}

/**
 * The `data-` attribute is the hook by which `figures` finds the value again, so both must use the
 * same key.
 */
const figure = (key: string, name: string, value: string): string =>
  `<div><dt>${name}</dt><dd data-${key}>${value}</dd></div>`;

const sign = (cell: [string, number, number, number], name: string, points: string): string =>
  `<div>${picture(...cell)}<b>${name}</b><span>${points}</span></div>`;

const assault: Game<Assault> = {
  name: 'assault',
  label: 'Percée de tarrowen',
  waiting: '',
  names: { ready: 'intro', unstarted: 'offline', playing: 'running', unsent: 'retry', result: 'done' },
  // The header's two buttons start hidden, and `enter` shows them during play alone. Later updates
  // change parts of this markup instead of writing it anew, so the canvas and its scene stay in
  // place.
  markup({ army }) {
    const captain = captainOf(army);
    const power =
      captain &&
      `<button type="button" class="power" data-as="power" hidden style="--power:${captain.power.color}" title="${esc(captain.name)} · ${esc(captain.power.effect)}"><span class="face">${face(captain.portrait)}</span><b></b></button>`;
    return `
<header class="corner">
  <div class="who"><small>Secteur ${army.sector}</small><h2>Percée</h2></div>
  ${power ?? ''}<button type="button" class="btn" data-as="pause" hidden>Pause</button>
  <dl class="scores">${figure('time', 'Temps', `${SECONDS.assault} s`)}${figure('score', 'Score', `0 / ${PERFECT.assault}`)}${figure('bonus', 'Bonus visé', '+0 %')}</dl>
  <div class="bar" aria-hidden="true"><i></i></div><p role="status"></p>
</header>
<div class="field" data-steer>
  <canvas aria-label="Piste de la percée" role="img"></canvas><div class="countdown" hidden>En avant !</div>
  <div class="rail" role="slider" tabindex="0" aria-label="Position de l’escouade" aria-valuemin="0" aria-valuemax="100"><span aria-hidden="true">‹</span><span>Glisse pour diriger</span><span aria-hidden="true">›</span><i></i></div>
  <div class="shade" style="--seen:${SEEN}ms"><div class="plate"></div></div>
</div>
${backBar('data-as="close"')}`;
  },

  panels: {
    ready({ army }) {
      const captain = captainOf(army);
      const power =
        captain &&
        `<div class="captain"><span class="face">${face(captain.portrait)}</span><p><b>${esc(captain.name)} · ${captain.power.name}</b> Touche son portrait une fois par tentative pour activer son pouvoir pendant ${POWER_SECONDS} s. ${captain.power.effect}</p></div>`;
      return {
        note: `Secteur ${army.sector} · ${army.count} soldats`,
        title: 'Mène la percée',
        body: `<p>Glisse à gauche ou à droite pour placer le cercle du chef sur la cible quand elle atteint la ligne bleue.</p>
<div class="legend">${sign(['trail-kit', 3, 3, 5], 'Porte', `+${WORTH}`)}${sign(['trail-kit', 3, 3, 8], 'Étendard', `+${WORTH}`)}${sign(['hazards', 3, 2, 4], 'Varrow', `−${WORTH}`)}</div>
<p>Tu as <b>${SECONDS.assault} secondes</b> pour gagner jusqu’à <b>+${FULL_BONUS} %</b> de puissance de siège pour ce détachement. Les créatures au bord de la piste sont hors jeu.</p>
${power ?? ''}<p class="hint">Facultatif. Seul ton meilleur score compte. Le siège continue pendant une pause.</p>`,
        go: 'Lancer la percée',
      };
    },
    starting: () => ({ note: 'Connexion au monde', title: 'Préparation de la piste…' }),
    unstarted: () => ({
      note: 'Départ indisponible',
      title: 'Percée non lancée',
      text: 'Vérifie ta connexion et le temps restant avant la fin du siège.',
      go: 'Réessayer',
    }),
    // Nothing to say, since `enter` hides the whole shade in this mode.
    playing: () => ({}),
    paused: ({ state }) => ({
      note: `Pause · ${state.score} / ${PERFECT.assault}`,
      title: 'Percée en pause',
      text: 'Le siège continue dans le monde. Termine avant sa résolution pour faire valider ton score.',
      go: 'Reprendre',
    }),
    sending: (g) => ({
      note: provisional(g),
      title: 'Validation du bonus…',
      text: 'Le serveur vérifie ta trajectoire.',
    }),
    unsent: (g) => ({
      note: provisional(g),
      title: 'Confirmation indisponible',
      text: 'Le bonus n’est pas confirmé. Renvoie la même trajectoire avant la fin du siège ou vérifie le détachement sur la carte.',
      go: 'Renvoyer mon score',
    }),
    result,
    expired: () => ({
      note: 'Fin de la tentative',
      title: 'Délai dépassé',
      text: 'La fenêtre de percée est terminée. Consulte la carte ou le rapport pour connaître le résultat du siège.',
    }),
  },
  // `text` is the short way to fill the panel: it becomes one paragraph unless `body` is given.
  // Without `go` there is no main button.
  tell(g, { note, title, text, body = text ? `<p>${text}</p>` : '', go, does }) {
    const plate = part(g, '.plate');
    const { state, army } = g;
    // Tells a result that follows a full run from the best result shown on opening, which must not
    // be marked as won or lost.
    const played = state.tick === TICKS;
    part(g, '.shade').classList.toggle('after', played);
    const end = played && g.mode === 'result';
    plate.className = `plate ${end ? (isVictory(g.best, state.score, army.assault!) ? 'won' : 'lost') : ''}`;
    // A panel whose button resumes the attempt also offers to quit it.
    const leave =
      does === 'resume' ? '<button type="button" class="btn" data-as="close">Quitter cette tentative</button>' : '';
    const main = go ? `<button type="button" class="go" data-as="${does}" data-go>${go}</button>` : '';
    plate.innerHTML = glue(`<small>${note}</small><h2>${title}</h2>${body}${main}${leave}`);
    // The same element serves one panel after another, so a scroll position could otherwise carry
    // over.
    plate.scrollTop = 0;
  },
  enter(g) {
    const playing = g.mode === 'playing';
    // An empty trace means that no step has been taken yet. Coming back from a pause later on
    // therefore shows neither the countdown nor the opening advice again.
    const first = playing && !g.trace.length;
    part(g, '.shade').hidden = playing;
    for (const button of g.dialog.querySelectorAll<HTMLElement>('header [data-as]')) button.hidden = !playing;
    part(g, '.countdown').hidden = !first;
    if (first) status(g, 'Franchis les portes et saisis les étendards.');
    // It goes on exactly at its last step, without a second countdown.
    if (g.mode === 'paused') g.carry = 0;
  },
  hands: '.rail',

  /** What the siege's end takes away. */
  watch(g) {
    // A new attempt needs `NEEDED.assault` left, not merely a moment before the end, so the offer
    // to play again goes earlier than the siege does.
    const rest = left(g);
    const again = g.mode === 'result' && rest < NEEDED.assault && g.dialog.querySelector('.plate [data-as=start]');
    if (again) {
      again.outerHTML = LATE;
      // Replacing a focused button drops the focus out of the dialog, and the keyboard with it.
      if (!g.dialog.contains(document.activeElement)) place(g);
    }
    // These modes wait on the player, so they hold until the end itself. `ready` expires sooner
    // because a whole attempt must still fit.
    const waits = ['paused', 'unsent', 'unstarted'].includes(g.mode);
    if ((g.mode === 'ready' && rest < NEEDED.assault) || (waits && rest <= 0)) show(g, 'expired');
  },

  load(g) {
    g.dialog.id = 'assault';
    g.view = scene(g.canvas, g.army);
    aimAt(g, g.aim);
    // Escape on a dialog fires `cancel`, which would close it. During play that default is stopped
    // and the attempt pauses; in the other modes it goes ahead.
    g.dialog.addEventListener('cancel', (event) => {
      if (g.mode !== 'playing') return;
      event.preventDefault();
      pause(g);
    });
    return g.view.ready;
  },
  // A bonus of 0 is a confirmed result too, so the test is for undefined and not for a falsy
  // value.
  first: (g) => show(g, g.army.assault?.bonus === undefined ? 'ready' : 'result'),
  end: ({ view }) => view?.close(),
  paint(g) {
    const { state, carry, prev, aim, fx, mode } = g;
    // Progress into the current step: `carry` holds milliseconds, so half a step's worth gives
    // 0.5. Outside play `rolled` supplies the value, with `COAST` as its bound.
    const share = mode === 'playing' ? (carry * STEPS_A_SECOND) / 1000 : rolled(g, COAST);
    if (share >= 0) part(g, '.countdown').hidden = true;
    // One step late, so that the picture always lies between two known steps.
    const quiet = !moves(g);
    // Blends the last two known places: from 0.50 to 0.54 with a share of 0.25 gives 0.51. The
    // clamp keeps the squad at its last place when the share runs beyond 1.
    const x = quiet ? state.x : prev + (state.x - prev) * clamp(share, 0, 1);
    g.view?.draw(state, Math.max(0, state.tick + share - 1), x, aim, fx, quiet);
    figures(g);
  },

  ms: 1000 / STEPS_A_SECOND,
  stall: Infinity,
  countdown: 700,
  away: 'blur',
  // Everything that belongs to one attempt is reset here, since the same object serves the next
  // one.
  start(g, seed) {
    const { team, assault: record } = g.army;
    Object.assign(g, { state: createRun(seed, team?.heroes[0]?.skill ?? null), prev: 0.5, fx: null });
    // Noted now because `read` later replaces the record with the new one. `isVictory` needs the
    // score from before.
    g.best = record?.score ?? 0;
    aimAt(g, 0.5);
  },
  step(g, input) {
    const { state } = g;
    // Must come before `step`, which moves `state.x` in place. Taken afterwards, both ends of the
    // blend in `paint` would be equal and the squad would jerk from step to step.
    g.prev = state.x;
    const [event] = step(state, input / 1000);
    // Most quiet steps end here. An item due at this very step without an event goes on and is
    // reported as missed.
    if (!event && !state.items.some(({ at }) => at === state.tick)) return;
    const text = event ? told(event) : 'Cible manquée';
    // Converts a place on the course into a share of the screen's width: 1 becomes 0.5 + 0.5 ×
    // 0.96 = 0.98.
    g.fx = { tick: state.tick, x: 0.5 + (state.x - 0.5) * LINE_SPREAD, ok: !!event?.ok, missed: !event, text };
    status(g, state.combo > 1 ? `${text} · Série de ${state.combo}` : text);
  },
  over: ({ state }) => state.tick === TICKS,
  // Gives the step's input in whole thousandths, which `step` divides again. A held arrow moves
  // the aim here, at the pace of the steps and not of the keyboard's repeats.
  input(g) {
    if (g.turn) aimAt(g, g.aim + KEY_STEP * g.turn);
    return Math.round(g.aim * 1000);
  },
  // The inverse of the mapping used for feedback: a touch at 0.98 of the width aims at 1. Touches
  // in the outer margin overshoot and are clamped by `aimAt`.
  steer: (g, share) => aimAt(g, 0.5 + (share - 0.5) / LINE_SPREAD),
  press(g, event) {
    const { key } = event;
    // The first press moves at once, even if the key is let go before the next step. Repeats are
    // ignored because `input` already follows a held key.
    if (key.startsWith('Arrow')) return void (event.repeat || aimAt(g, g.aim + KEY_STEP * g.turn));
    // Keys handled here lose their default effect, such as Home scrolling; all others leave above
    // it and keep theirs.
    if (Object.hasOwn(PLACES, key)) aimAt(g, PLACES[key]!);
    else if (key === 'p' || key === 'Escape') pause(g);
    else return;
    event.preventDefault();
  },
  firm: true,
  taps: {
    power(g) {
      // `activate` changes the state and answers whether the power really started, so a refused
      // tap leaves the display alone.
      if (g.mode !== 'playing' || !activate(g.state)) return;
      figures(g);
      const { name, effect } = powers[g.state.branch!]!;
      status(g, `${name} · ${effect}`);
    },
  },

  // Starting needs the detachment's id alone. Finishing sends the recorded path, wrapped together
  // with the moment of activation if the power was used. An activation at 0 still counts, as the
  // test is against null.
  order({ army: { id }, state, trace }, op) {
    if (op === 'start') return { action: 'world.assaultStart', id };
    const path = [...trace];
    const { activation } = state;
    return {
      action: 'world.assaultFinish',
      id,
      trace: activation === null ? path : { path, activate: activation },
    };
  },
  read(g, s, op) {
    const record = s?.world?.armies.find(({ id }) => id === g.army.id)?.assault;
    // Each answer tells anew how long the siege lasts.
    if (record?.until && s?.now) g.deadline = performance.now() + record.until - s.now;
    // A new object with the fresh record, so the army handed in by the caller is not altered.
    if (record) g.army = { ...g.army, assault: record };
    // A start is judged at once if the full bonus is already held, since nothing is left to gain.
    // After a finish any confirmed bonus, even 0, is the verdict. This precedes the check for
    // lateness, so a confirmed result still shows after the end.
    if (op === 'start' ? record?.bonus === FULL_BONUS : record?.bonus !== undefined) return 'judged';
    if (late(g)) return 'gone';
    // Checking for an integer lets a seed of 0 through.
    if (op === 'start' && record && Number.isInteger(record.seed)) return { seed: record.seed, until: g.deadline };
    return undefined;
  },
};

export function play({ army, clock }: { army: WorldArmy; clock: number }, send: Send): void {
  const until = army.assault?.until;
  // The end is carried over to `performance.now()`: with `until` 12,000 ms after `clock`, the
  // deadline lies 12 seconds from now, however the device's clock is set. If either is missing
  // there is no limit until `read` sets one.
  open(assault, send, {
    army,
    deadline: until && clock ? performance.now() + until - clock : Infinity,
    state: createRun(0),
    aim: 0.5,
    prev: 0.5,
    fx: null,
    best: 0,
  });
}

/** Whether an attempt has raised what the server confirms, and the detachment gains by it. */
export const isVictory = (before: number, score: number, confirmed: { score?: number; points?: number }): boolean =>
  score > before && score === confirmed.score && !!confirmed.points;

/** The server's best result; with this attempt's own when one was just played. */
function result(g: Assault): Panel {
  // An attempt just sent is recognised by the mode `sending`; opened directly, the panel speaks of
  // the best result alone. The record is there in both cases, as `first` and `read` require a
  // bonus before leading here.
  const { army, state, mode } = g;
  const { score = 0, bonus = 0, points = 0 } = army.assault!;
  const played = mode === 'sending';
  const few =
    bonus && !points ? `<p>Ce détachement est trop petit pour que +${bonus} % ajoute un point entier.</p>` : '';
  const more = bonus < FULL_BONUS;
  const tooLate = left(g) < NEEDED.assault;
  // Per cent of a perfect score, for the bar of this attempt and the mark of the best one.
  const share = (points: number): number => (100 * points) / PERFECT.assault;
  const attempt = played
    ? `<p>Cette tentative · ${state.score} / ${PERFECT.assault} · +${state.bonus} %</p>
<div class="reached" aria-hidden="true"><i style="width:${share(state.score)}%"></i><b style="left:${share(score)}%"></b></div>`
    : '';
  return {
    note: `Secteur ${army.sector}`,
    title: played ? 'Percée terminée' : 'Ton meilleur résultat',
    body: `${picture('trail-kit', 3, 3, 8)}${attempt}<p>Meilleur score confirmé · ${score} / ${PERFECT.assault}</p><strong class="prize">+${bonus} %</strong>
<p>Ce détachement gagne ${points} ${points === 1 ? 'point' : 'points'} de puissance pour ce siège.</p>${few}<p class="hint">Seul ton meilleur résultat compte. Les bonus ne se cumulent pas.</p>${more && tooLate ? LATE : ''}`,
    go: more && !tooLate ? 'Améliorer mon score' : undefined,
  };
}

/**
 * A blocked hit is tested first, since its kind and points would otherwise give an ordinary
 * message. Points of a Varrow are negative, so −10 is negated and written after a proper minus
 * sign.
 */
function told({ kind, points, protectedHit }: AssaultEvent): string {
  if (protectedHit) return 'Varrow bloquée';
  if (kind === 'varrow') return points ? `Varrow −${-points}` : 'Varrow · 0';
  return `${kind === 'gate' ? 'Porte' : 'Étendard'} +${points}`;
}

/**
 * The one way to change the aim. Rounding to thousandths keeps it equal to what `input` records,
 * and the rail is updated along with it.
 */
function aimAt(g: Assault, aim: number): void {
  g.aim = Math.round(clamp(aim, 0, 1) * 1000) / 1000;
  const rail = part(g, '.rail');
  rail.setAttribute('aria-valuenow', String(Math.round(g.aim * 100)));
  // The knob runs from 2 % to 98 % of the rail, so it stays inside at both ends; an aim of 0.5
  // sits at 50 %.
  rail.querySelector('i')!.style.left = `${2 + 96 * g.aim}%`;
}

/** Written anew each time, so that the same news is read aloud again. */
const status = (g: Assault, text: string): void => void (part(g, '[role=status]').textContent = text);

function figures(g: Assault): void {
  const { state, dialog } = g;
  // Rounded up, so that 0 s appears at the last step and not during the final second.
  write(g, '[data-time]', `${Math.ceil((TICKS - state.tick) / STEPS_A_SECOND)} s`);
  write(g, '[data-score]', `${state.score} / ${PERFECT.assault}`);
  write(g, '[data-bonus]', `+${state.bonus} %`);
  part(g, '.bar i').style.width = `${100 * (1 - state.tick / TICKS)}%`;
  const button = dialog.querySelector<HTMLButtonElement>('[data-as=power]');
  // There is nothing to update without a captain's button or before a run with a skill has begun.
  if (!button || !state.branch) return;
  // A used power stays disabled for the rest of the attempt, while the highlight and the countdown
  // last as long as steps of it remain.
  const rest = powerLeft(state);
  const used = state.activation !== null;
  button.disabled = used;
  button.classList.toggle('active', rest > 0);
  const name = used ? 'Utilisé' : powers[state.branch]!.name;
  write(g, '[data-as=power] b', rest ? `${Math.ceil(rest / STEPS_A_SECOND)} s` : name);
}

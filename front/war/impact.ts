/** What an engagement would change, shown beside its form; and where the points of closed rounds came from. */
import { steadySliders } from '../../shared/drawing/sliders.ts';
import { esc, grouped, meter } from '../kit/markup.ts';
import { box, fold, item, list, note, section, text } from '../kit/pieces.ts';
import { press, type Taps } from '../kit/taps.ts';
import type { RoundDeployment, WarRounds, WarState } from '../snapshot.ts';
import { ENTRY, ROUNDS, SATURDAY, SUNDAY } from './tables.ts';
import { forecast, type ImpactForecast, OBJECTIVES, roundScore } from './rules.ts';

/** What a round is worth in all. */
const POINTS = 10;

const soldiers = (n: number): string => `${grouped(n)} soldat${n === 1 ? '' : 's'}`;

/**
 * Signs are seen from the player's side: positive means the allies hold the objective, negative
 * the rival, 0 nobody.
 */
const result = (sign: number): string => (sign > 0 ? 'Alliés' : sign < 0 ? 'Rival' : 'Égalité');

/**
 * The bar shows the value after the engagement, out of the round's 10 points; the old value
 * appears only in the text. The label also picks the colour, so renaming 'Rival' here or at the
 * call changes the look.
 */
const gauge = (name: string, before: number, after: number): string =>
  box(
    'vg-gauge',
    `<span>${name}</span>`,
    meter(after, POINTS, name === 'Rival' ? 'rival' : ''),
    `<b>${before} → ${after}</b>`,
  );

/**
 * An existing lead is tested first, since no minimum matters then. A threshold of 0 or less means
 * that even the whole available force would not bring the lead.
 */
function hint(before: number, threshold: number): string {
  if (before > 0) return 'Tu renforces une avance existante.';
  return threshold > 0
    ? `Il faut au moins ${soldiers(threshold)} pour prendre l’avantage.`
    : 'Même avec toutes les troupes disponibles, il faut de l’aide pour passer devant.';
}

function impact(w: WarState, choice: number, n: number, { power, current, after, threshold }: ImpactForecast): string {
  const before = current.signs[choice]!;
  // The button appears when the side is level or behind, the lead can be reached, and the number
  // typed isn't already the minimum. With a threshold of 40 it shows for 25 soldiers and also for
  // 60, where it lowers the number, but not for 40.
  const isShort = before <= 0 && threshold > 0 && threshold !== n;
  return [
    box(
      '',
      text('', `<b>${esc(w.objectives[choice])} · +${power} de puissance</b>`),
      text('', `${result(before)} → <b>${result(after.signs[choice]!)}</b>`),
      '<small>Points de la manche</small>',
      gauge('Alliés', current.points[0], after.points[0]),
      gauge('Rival', current.points[1], after.points[1]),
    ),
    box(
      '',
      text('', hint(before, threshold)),
      isShort &&
        `<button type="button" class="btn" data-minimum="${threshold}">Ajuster à ${soldiers(threshold)}</button>`,
      '<small class="muted">Estimation si personne d’autre ne bouge. Le score se fixe à la clôture.</small>',
    ),
  ].join('');
}

/** A slider and the number of soldiers beside it follow each other. */
function bindSliders(root: HTMLElement): void {
  for (const slider of root.querySelectorAll<HTMLInputElement>('[type=range]')) {
    const form = slider.form!;
    const troops = form.querySelector<HTMLInputElement>('[name=troops]')!;
    steadySliders(form);
    // One listener on the form serves both fields. Setting a value from script fires no `input`
    // event, so the two can't trigger each other endlessly.
    form.addEventListener('input', ({ target }) => {
      if (target === slider) troops.value = slider.value;
      // There is none while another is being typed.
      else if (troops.value) slider.value = troops.value;
    });
  }
}

/** Called after each render of the war screen. Only the present round has a forecast. */
export function bindImpact(root: HTMLElement, w: WarState): void {
  // Must come before `paint` is registered below: listeners on the same form run in the order they
  // were added, so a moved slider has already updated `troops` when `paint` reads it.
  bindSliders(root);
  const form = root.querySelector<HTMLFormElement>('form[data-projection]');
  const box = form?.querySelector<HTMLElement>('[data-impact]');
  const slider = form?.querySelector<HTMLInputElement>('[data-slider]');
  const troops = form?.querySelector<HTMLInputElement>('[name=troops]');
  // Screens without a forecast form stop here, with their sliders already bound.
  if (!form || !box || !slider || !troops) return;
  // Redraws the forecast from the form's present state. An empty number field counts as 0
  // soldiers.
  const paint = (): void => {
    const choice = form.querySelector<HTMLInputElement>('[name=choice]:checked')?.value;
    const n = Number(troops.value);
    const trial = choice === undefined ? null : forecast(w, Number(choice), n);
    if (!trial) {
      box.textContent = 'Choisis un objectif et un effectif disponible.';
      return;
    }
    // The revision and the power are written together with the picture, so the form carries the
    // values of the forecast that the player sees.
    form.dataset.roundRevision = w.roundRevision;
    form.dataset.expectedPower = String(trial.power);
    box.innerHTML = impact(w, Number(choice), n, trial);
  };
  // Answers the button that `impact` draws with `data-minimum`. Values set from script fire no
  // `input` event, so `paint` is called by hand. It replaces the pressed button, which would lose
  // the focus; the slider takes it instead.
  const taps: Taps<void> = {
    minimum(_, soldiers) {
      troops.value = slider.value = soldiers;
      paint();
      slider.focus({ preventScroll: true });
    },
  };
  // Bound to the form and not to the button, because `paint` replaces the button with the rest of
  // the box.
  form.addEventListener('click', ({ target }) => void press(taps, undefined, target));
  form.addEventListener('input', paint);
  // Fills the box once before the player touches anything.
  paint();
}

/** The player's own part in a round, and what the round would have been without it. */
function ownPart(w: WarRounds, round: number, own: RoundDeployment | undefined): string {
  if (!own) {
    // An existing list without an entry for the round means the player sent nobody; no list at all
    // means that the details are unknown.
    return w.deployments
      ? 'Aucun détachement personnel dans cette manche.'
      : 'Détail personnel indisponible sur cette version du serveur.';
  }
  // Scores the round again with the player's power taken off the chosen objective: a group of 30
  // within an effort of 120 leaves 90. Everything else stays as it was.
  const [allies, rival] = roundScore(w, round, own.choice, -own.power).points;
  const sent = `Tu as envoyé ${soldiers(own.units)} à ${esc(w.objectives[own.choice])} (+${esc(own.power)}).`;
  return `${sent} À forces identiques ailleurs, sans ton groupe, le score aurait été de ${allies} à ${rival}.`;
}

function objective(w: WarRounds, round: number, i: number, sign: number): string {
  // Efforts of all rounds lie in one flat list, round after round, both counted from 0. With four
  // objectives a round, objective 1 of round 2 would be at 4 * 2 + 1 = 9. A missing entry counts
  // as 0.
  const at = OBJECTIVES * round + i;
  const power = `<small>Puissance ${grouped(w.self.effort[at] ?? 0)} / ${grouped(w.enemy.effort[at] ?? 0)}</small>`;
  const look = sign > 0 ? 'gain' : sign < 0 ? 'loss' : 'muted';
  // An objective is worth its position: the third, `i` = 2, gives 3 points to whichever side holds
  // it, and a tie shows 0.
  return item(
    '',
    `<span><b>${esc(w.objectives[i])}</b>${w.entry[round] === i ? ' · entrée' : ''}${power}</span>`,
    `<b class="${look}">${result(sign)} +${sign ? i + 1 : 0}</b>`,
  );
}

/**
 * `round` counts from 0 and is shown as one more. The fold's key includes the start of the war, so
 * equal rounds of different weeks don't share it.
 */
function closedRound(w: WarRounds, round: number): string {
  const { points, signs } = roundScore(w, round);
  const own = w.deployments?.find(({ slot }) => slot === round);
  return fold(
    `round-${w.start}-${round}`,
    `<span>Manche ${round + 1} · ${points[0]} à ${points[1]}${own ? ' · Tu as joué' : ''}</span>`,
    'vg-plan',
    text('', ownPart(w, round, own)),
    list(
      'vg-lines',
      signs.map((sign, i) => objective(w, round, i, sign)),
    ),
    `<small class="muted">Effectifs de référence · ${grouped(w.self.base)} / ${grouped(w.enemy.base)}. `,
    'Le jeu compare la puissance de chaque camp par membre.</small>',
  );
}

/** Saturday's closed rounds, of this week or the last. */
export function recap(w: WarRounds): string {
  // `window` is the index of the running round and so also the number of closed ones: at 2, rounds
  // 0 and 1 are listed. On Sunday all are closed; on other days, or before the first closes, the
  // section is left out.
  const closed = w.day === SUNDAY ? ROUNDS : w.day === SATURDAY ? w.window : 0;
  if (!closed) return '';
  return section(
    'vg-recap',
    '<h3>D’où viennent les points ?</h3>',
    note(
      'Alliés puis rival. Une égalité sur un objectif donne zéro point aux deux camps.',
      w.entry.length > 0 && ` Le relais d’entrée renforce l’envahisseur de ${ENTRY} %.`,
    ),
    ...Array.from({ length: closed }, (_, round) => closedRound(w, round)),
  );
}

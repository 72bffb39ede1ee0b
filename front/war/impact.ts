/** What an engagement would change, shown beside its form; and where the points of closed rounds came from. */
import { steadySliders } from '../../shared/drawing/sliders.ts';
import { esc, grouped } from '../kit/markup.ts';
import type { RoundDeployment, WarRounds, WarState } from '../snapshot.ts';
import { SATURDAY, SUNDAY } from './tables.ts';
import { forecast, type ImpactForecast, OBJECTIVES, roundScore } from './rules.ts';

const soldiers = (n: number): string => `${grouped(n)} soldat${n === 1 ? '' : 's'}`;

const result = (sign: number): string => (sign > 0 ? 'Alliés' : sign < 0 ? 'Rival' : 'Égalité');

const gauge = (name: string, before: number, after: number): string =>
  `<div class="vg-gauge"><span>${name}</span><div class="meter${name === 'Rival' ? ' rival' : ''}" aria-hidden="true"><i style="width:${10 * after}%"></i></div><b>${before} → ${after}</b></div>`;

function impact(w: WarState, choice: number, n: number, { power, current, after, threshold }: ImpactForecast): string {
  const before = current.signs[choice]!;
  const hint =
    before > 0
      ? 'Tu renforces une avance existante.'
      : threshold > 0
        ? `Il faut au moins ${soldiers(threshold)} pour prendre l’avantage.`
        : 'Même avec toutes les troupes disponibles, il faut de l’aide pour passer devant.';
  const adjust =
    before <= 0 && threshold > 0 && threshold !== n
      ? `<button type="button" class="btn" data-minimum="${threshold}">Ajuster à ${soldiers(threshold)}</button>`
      : '';
  return `<p><b>${esc(w.objectives[choice])} · +${power} de puissance</b></p><p>${result(before)} → <b>${result(after.signs[choice]!)}</b></p><small>Points de la manche</small>${gauge('Alliés', current.points[0], after.points[0])}${gauge('Rival', current.points[1], after.points[1])}<p>${hint}</p>${adjust}<small class="muted">Estimation si personne d’autre ne bouge. Le score se fixe à la clôture.</small>`;
}

/** Called after each render of the war screen that holds an impact box. */
export function bindImpact(root: HTMLElement, w: WarState): void {
  const form = root.querySelector<HTMLFormElement>('form[data-projection]');
  const box = form?.querySelector<HTMLElement>('[data-impact]');
  const slider = form?.querySelector<HTMLInputElement>('[data-slider]');
  const troops = form?.querySelector<HTMLInputElement>('[name=troops]');
  if (!form || !box || !slider || !troops) return;
  const paint = (): void => {
    const choice = form.querySelector<HTMLInputElement>('[name=choice]:checked')?.value;
    const n = Number(troops.value);
    const trial = choice === undefined ? null : forecast(w, Number(choice), n);
    if (!trial) {
      box.textContent = 'Choisis un objectif et un effectif disponible.';
      return;
    }
    slider.value = String(n);
    form.dataset.roundRevision = w.roundRevision;
    form.dataset.expectedPower = String(trial.power);
    box.innerHTML = impact(w, Number(choice), n, trial);
  };
  steadySliders(form);
  form.addEventListener('click', ({ target }) => {
    const minimum = (target as HTMLElement).closest<HTMLElement>('[data-minimum]')?.dataset.minimum;
    if (!minimum) return;
    troops.value = minimum;
    paint();
    slider.focus({ preventScroll: true });
  });
  form.addEventListener('input', ({ target }) => {
    if (target === slider) troops.value = slider.value;
    paint();
  });
  paint();
}

function ownPart(w: WarRounds, round: number, own: RoundDeployment | undefined): string {
  if (own) {
    const [allies, rival] = roundScore(w, round, own.choice, -own.power).points;
    return `Tu as envoyé ${soldiers(own.units)} à ${esc(w.objectives[own.choice])} (+${esc(own.power)}). À forces identiques ailleurs, sans ton groupe, le score aurait été de ${allies} à ${rival}.`;
  }
  return w.deployments
    ? 'Aucun détachement personnel dans cette manche.'
    : 'Détail personnel indisponible sur cette version du serveur.';
}

function closedRound(w: WarRounds, round: number): string {
  const { points, signs } = roundScore(w, round);
  const own = w.deployments?.find(({ slot }) => slot === round);
  const rows = signs.map((sign, i) => {
    const at = OBJECTIVES * round + i;
    return `<li><span><b>${esc(w.objectives[i])}</b>${w.entry[round] === i ? ' · entrée' : ''}<small>Puissance ${grouped(w.self.effort[at] ?? 0)} / ${grouped(w.enemy.effort[at] ?? 0)}</small></span><b class="${sign > 0 ? 'gain' : sign < 0 ? 'loss' : 'muted'}">${result(sign)} +${sign ? i + 1 : 0}</b></li>`;
  });
  return `<details class="vg-plan" data-disclosure="round-${esc(w.start)}-${round}"><summary><span>Manche ${round + 1} · ${points[0]} à ${points[1]}${own ? ' · Tu as joué' : ''}</span></summary><p>${ownPart(w, round, own)}</p><ul class="vg-lines">${rows.join('')}</ul><small class="muted">Effectifs de référence · ${grouped(w.self.base)} / ${grouped(w.enemy.base)}. Le jeu compare la puissance de chaque camp par membre.</small></details>`;
}

/** Saturday's closed rounds, of this week or the last. */
export function recap(w: WarRounds): string {
  const closed = w.day === SUNDAY ? 4 : w.day === SATURDAY ? w.window : 0;
  if (!closed) return '';
  const entry = w.entry.length ? ' Le relais d’entrée renforce l’envahisseur de 10 %.' : '';
  const rounds = Array.from({ length: closed }, (_, round) => closedRound(w, round));
  return `<section class="vg-recap"><h3>D’où viennent les points ?</h3><p class="muted">Alliés puis rival. Une égalité sur un objectif donne zéro point aux deux camps.${entry}</p>${rounds.join('')}</section>`;
}

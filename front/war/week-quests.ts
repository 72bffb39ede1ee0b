/** The week's common objective of a world: in full on the war tab, compact on the map. */
import { dateTime, esc } from '../kit/markup.ts';
import type { Encounter, WeeklyObjective } from '../snapshot.ts';

type Target = Pick<Encounter, 'id' | 'label' | 'name'>;

function action(target: Target | null | undefined): string {
  if (!target) return '<p>Les rencontres de cet objectif reviennent à la prochaine rotation.</p>';
  return `<button type="button" class="btn wide" data-wm-event="${esc(target.id)}">${esc(target.label)} · ${esc(target.name)}</button>`;
}

function past(history: WeeklyObjective['history']): string {
  const rows = history.map(
    (q) =>
      `<p><b>S${esc(q.season)} · ${esc(q.name)} · ${esc(q.progress)}/${esc(q.goal)}</b><br>${esc(q.ending || 'Objectif inachevé.')}</p>`,
  );
  return `<details data-disclosure="week-quest-history"><summary>Les six dernières semaines</summary>${rows.join('')}</details>`;
}

/** `target` is the marked encounter that the player can act on now. */
export function quest(q: WeeklyObjective | null | undefined, target?: Target | null, compact = false): string {
  if (!q) return '';
  const promise = q.won
    ? `${esc(q.ending)} Prime débloquée pour la semaine suivante.`
    : `Ensemble, réalisez ${esc(q.goal)} interventions ★ avant le ${dateTime(q.end)} (heure du jeu). Si vous réussissez, chaque rencontre ★ rapportera 1 or de plus à tous la semaine suivante.`;
  return `<section class="week-quest"><small>Objectif du monde · S${esc(q.season)} · Semaine ${esc(q.week)}</small><h3>${esc(q.name)}</h3><b>${esc(q.task)} · ${esc(q.progress)}/${esc(q.goal)}</b><progress aria-label="Progression du monde" max="${esc(q.goal)}" value="${esc(q.progress)}"></progress><p>${promise}</p>${
    q.boost ? '<p class="boost">Prime active · +1 or par rencontre marquée cette semaine.</p>' : ''
  }${compact ? action(target) : '<a href="#map">Monde → À proximité</a>'}${
    !compact && q.history.length ? past(q.history) : ''
  }</section>`;
}

/** The week's common objective of a world: in full on the war tab, compact on the map. */
import { spelled } from '../../shared/typography.ts';
import { BOOST } from '../ground/encounters.ts';
import { dateTime, esc } from '../kit/markup.ts';
import { attributes, fold, link, section, text } from '../kit/pieces.ts';
import type { Encounter, WeeklyObjective } from '../snapshot.ts';
import { PAST } from './tables.ts';

type Target = Pick<Encounter, 'id' | 'label' | 'name'>;

/**
 * Without a target the player reads that the encounters come back with the next rotation, so the
 * compact card never ends in a dead button.
 */
const action = (target: Target | null | undefined): string =>
  target
    ? `<button type="button" class="btn wide" data-wm-event="${esc(target.id)}">${esc(target.label)} · ${esc(target.name)}</button>`
    : text('', 'Les rencontres de cet objectif reviennent à la prochaine rotation.');

/**
 * The title takes its number from PAST, while the rows are as many as the history holds, in the
 * order it arrives. A week with an empty ending is shown as unfinished.
 */
const past = (history: WeeklyObjective['history']): string =>
  fold(
    'week-quest-history',
    `Les ${spelled(PAST)} dernières semaines`,
    '',
    ...history.map(({ season, name, progress, goal, ending }) =>
      text(
        '',
        `<b>S${esc(season)} · ${esc(name)} · ${esc(progress)}/${esc(goal)}</b><br>`,
        esc(ending || 'Objectif inachevé.'),
      ),
    ),
  );

/**
 * Once the week is won, the ending replaces the call to act, and the deadline is no longer
 * mentioned. Both branches speak of the bonus for the following week; the one that runs now has
 * its own line in the card.
 */
const promise = ({ won, ending, goal, end }: WeeklyObjective): string =>
  won
    ? `${esc(ending)} Prime débloquée pour la semaine suivante.`
    : `Ensemble, réalisez ${esc(goal)} interventions ★ avant le ${dateTime(end)} (heure du jeu). Si vous réussissez, chaque rencontre ★ rapportera ${BOOST} or de plus à tous la semaine suivante.`;

/** `target` is the marked encounter that the player can act on now. */
export function quest(q: WeeklyObjective | null | undefined, target?: Target | null, compact = false): string {
  // A world without an objective gives an empty string, so callers can insert the result
  // unchecked.
  if (!q) return '';
  // The browser draws a value above max as a full bar, while the text before it still shows the
  // real count, such as 12/10.
  const bar = attributes({ 'aria-label': 'Progression du monde', max: q.goal, value: q.progress });
  return section(
    'week-quest',
    `<small>Objectif du monde · S${esc(q.season)} · Semaine ${esc(q.week)}</small>`,
    `<h3>${esc(q.name)}</h3>`,
    `<b>${esc(q.task)} · ${esc(q.progress)}/${esc(q.goal)}</b>`,
    `<progress${bar}></progress>`,
    text('', promise(q)),
    q.boost && text('boost', `Prime active · +${BOOST} or par rencontre marquée cette semaine.`),
    compact ? action(target) : link('map', '', 'Monde → À proximité', { 'data-objective': 'near' }),
    !compact && q.history.length > 0 && past(q.history),
  );
}

/** What an alliance does together: operations, help, the season's relay and its journal. */
import { spelled } from '../../shared/typography.ts';
import { SECTORS } from '../ground/geometry.ts';
import { dateTime, esc, grouped } from '../kit/markup.ts';
import { attributes, box, field, form, item, link, list, note, order, submit, text } from '../kit/pieces.ts';
import type { AllianceDetail } from '../snapshot.ts';
import { card, named, number, sign, ways } from './markup.ts';
import { HELP_PRICE, relayPrice, relayTeams, SERVICE, TEAM_HOURS, TOP_RELAY, YIELD } from './rules.ts';

/** Until an operation begins, hours. */
const LONGEST_DELAY = 168;

/**
 * `player` matters only to the operations and `now` only to the relay. The `text` of a report is
 * renamed to `told` so that it doesn't hide the imported `text`.
 */
export function missions(a: AllianceDetail, player: number, now: number): string {
  const reports = a.reports.map(({ time, text: told }) => item('', `<span>${dateTime(time)}</span> ${esc(told)}`));
  return (
    box('sg-column', operations(a, player), relay(a, now)) +
    card('journal', 'Journal et revenus', list('sg-log', reports, text('', 'Aucun rapport.')))
  );
}

/**
 * The attribute carries the bare number, as in `land-12`, while the visible number goes through
 * `grouped`, whose formatting has no place in a key.
 */
const land = (sector: number): string =>
  link('map', '', `secteur ${grouped(sector)}`, { 'data-objective': `land-${sector}` });

function operations({ events, aid, askBlock, rank, settings }: AllianceDetail, player: number): string {
  // One threshold governs both the form for a new operation and the button that cancels an
  // existing one.
  const plans = rank >= settings.plan;
  // Signing up and signing off are the same order with the same id; only label and colour follow
  // `joined`. The request therefore doesn't say which of the two the player saw.
  const rows = events.map(({ id, title, sector, start, count, joined }) =>
    item(
      'sg-line with-art',
      sign('troops'),
      text(
        '',
        `<b>${esc(title)}</b> · ${land(sector)} · <span class="sg-when">${dateTime(start)}</span> · ${grouped(count)} inscrits`,
      ),
      ways(
        order('social.rsvp', { id }, joined ? 'Me désinscrire' : 'Participer', joined ? 'btn' : 'btn blue', {
          about: title,
        }),
        plans && order('social.cancel', { id }, 'Annuler l’opération', 'btn', { about: title }),
      ),
    ),
  );
  // The viewer's own plea is left out, so nobody is offered to help themselves. Each other plea
  // becomes a button that names who receives the gold.
  const calls = aid
    .filter((plea) => plea.player !== player)
    .map(({ player: id, name }) => order('social.help', { id }, `Aider ${name} · ${HELP_PRICE} or`, 'btn blue'));
  // The start is a delay in hours, not a date: from 1 up to 168, which is a week. The viewer's own
  // plea comes first among the buttons, before those of the others. A text in `askBlock` disables
  // it and is repeated below as the reason.
  return card(
    'heroes',
    'Opérations et entraide',
    plans &&
      form(
        'social.event',
        'sg-plan',
        field('Nom de l’opération', 'title', named(100)),
        number('Secteur', 'sector', 1, SECTORS),
        number('Début dans combien d’heures ?', 'hours', 1, LONGEST_DELAY),
        submit('Planifier'),
      ),
    list('sg-lines', rows),
    '<h3>Entraide</h3>',
    text(
      '',
      `Demande une aide de ${HELP_PRICE} or une fois par jour. Le volontaire paie avec son or personnel et gagne ${spelled(SERVICE)} points de contribution.`,
    ),
    ways(order('social.ask', {}, 'Demander de l’aide', 'btn', { disabled: !!askBlock }), ...calls),
    askBlock && note(esc(askBlock)),
  );
}

/**
 * `required` separates two states. Above 0 a level is being built, and the card shows progress and
 * the button for a team. At 0 nothing is under way, and the next level is offered to those who may
 * spend, as long as `TOP_RELAY` isn't reached; others see only the explanation.
 */
function relay({ relay: { level, required, work, ready }, rank, settings }: AllianceDetail, now: number): string {
  // This is the size of the level that could be opened next, used in that offer alone. A level
  // already under way counts against `required`.
  const teams = relayTeams(level);
  // At the very moment of `ready` the rest is over, since only a later time counts as waiting.
  // Both times must be in the same unit.
  const rests = ready > now;
  // The bar fills by `work` out of `required`: 3 of 12 is a quarter. It is only drawn when
  // `required` isn't 0, because a progress bar needs a maximum above zero.
  const state = { class: 'good', max: required, value: work, 'aria-label': 'Avancement du relais' };
  // While the player's team rests, the time of the next one replaces the button. That branch gives
  // an empty string rather than false, because the array is joined as it is and would print the
  // word.
  return card(
    'buildings',
    `Relais saisonnier · ${grouped(level)} / ${TOP_RELAY}`,
    text(
      '',
      `Chaque niveau terminé ajoute ${spelled(YIELD.relay)} points de rendement jusqu’à la fin de la saison. Chaque membre peut fournir une équipe toutes les ${spelled(TEAM_HOURS)} heures et gagner ${spelled(SERVICE)} points de contribution.`,
    ),
    required
      ? [
          `<progress${attributes(state)}></progress>`,
          text(
            'row',
            `<b class="grow">${grouped(work)} / ${grouped(required)} équipes</b>`,
            rests && `<span>Prochaine équipe · ${dateTime(ready)}</span>`,
          ),
          rests ? '' : order('social.work', {}, 'Envoyer une équipe', 'go'),
        ].join('')
      : rank >= settings.spend &&
          level < TOP_RELAY &&
          order(
            'social.build',
            {},
            `Ouvrir le chantier · ${grouped(relayPrice(level))} or · ${grouped(teams)} équipes`,
          ),
  );
}

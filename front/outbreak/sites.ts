/** The outbreak's sites on the map: their list, and the card of one in its land's sheet. */
import { HOUR } from '../../shared/milliseconds.ts';
import { spelled } from '../../shared/typography.ts';
import { esc, longDate } from '../kit/markup.ts';
import { box, fold, link, note, section, text } from '../kit/pieces.ts';
import { localPct, reliefName, stageName } from './names.ts';
import { CONTAGIOUS, COOPERATION, mine, reduction, RELIEF, RELIEF_PAY, SHIELDED, village, WAVE } from './rules.ts';
import type { Outbreak, OutbreakSite, WarAction, WarState } from '../snapshot.ts';
import { button, go, icon, words } from '../world/markup.ts';
import { COLUMNS } from '../ground/geometry.ts';

const WEDNESDAY = 3;
/**
 * The index is the job's kind in the rules (0 marks, 1 treats, 2 supplies) and also picks the
 * entry of a site's links. Reordering this list would put names and effects on the wrong jobs.
 */
const JOBS = [
  { name: 'Baliser', cell: 10, effect: 'Bloque la sortie pendant une vague' },
  { name: 'Traiter', cell: 6, effect: 'Réduit fortement ce foyer' },
  { name: 'Ravitailler', cell: 7, effect: `Bloque les arrivées pendant ${spelled(SHIELDED)} vagues` },
];

const operations = ({ actions }: WarState): WarAction[] => actions.filter(({ data }) => data.kind === 'event');

function receipt({ last }: Outbreak): string {
  if (!last) return '';
  const linked = last.linked ? ` · Coopération +${COOPERATION} % sur la réduction mondiale` : '';
  const effect = `${localPct(last.before)} → ${localPct(last.after)}${linked}`;
  return text('wm-receipt', `Dernière intervention · ${reliefName(last.sector)}<br>${effect}`);
}

/** The vote on who is relieved, as far as the week has come. */
function priority({ day, outbreak }: WarState): string {
  // The branches follow the week, and their order matters. Monday with a site from last week comes
  // first, then the days before the vote, then Wednesday itself. Whatever passes all three is a
  // later day, where a missing choice means that nobody won.
  const { previous, vote, choice, mine: convoy, village: refuge } = outbreak!;
  if (day === 1 && previous)
    return (
      text('', 'Les rescapés de la semaine passée renforcent chaque intervention locale ici lundi.') +
      go(previous, reliefName(previous))
    );
  if (day < WEDNESDAY) return text('', 'Mercredi, les commandants choisiront entre le convoi minier et le refuge.');
  const votes = text('', `Secours du mercredi · Convoi ${convoy} / Refuge ${refuge}`);
  if (day === WEDNESDAY) return votes + ballot(vote);
  if (!choice) return votes + text('', 'Aucune majorité mercredi. Aucun secteur prioritaire cette semaine.');
  const extra = `${RELIEF_PAY} ${choice === mine ? 'or' : 'mérite'}`;
  return [
    votes,
    go(choice, `${reliefName(choice)} · protégé`),
    note(
      `−${RELIEF} points par vague dès jeudi. Répare dimanche pour gagner aussi ${extra}. Lundi prochain, les rescapés renforceront ce secteur.`,
    ),
  ].join('');
}

/**
 * Shows the vote but casts none: a vote comes with an intervention on either site, as the text
 * says. Without a vote so far, the player reads how to cast one.
 */
const ballot = (vote: number | undefined): string =>
  [
    text(
      '',
      vote
        ? `Ton choix · <b>${reliefName(vote)}</b>`
        : 'Interviens au convoi ou au refuge pour voter une fois. Les autres secteurs restent neutres.',
    ),
    box('wm-pair', go(mine, 'Convoi · or'), go(village, 'Refuge · mérite')),
    note(
      `La majorité protège un secteur dès jeudi. Réparer dimanche rapporte alors ${RELIEF_PAY} or ou ${RELIEF_PAY} mérite de plus. Égalité sans prime.`,
    ),
  ].join('');

/** With the forecast board only its hidden key: any change of it renders the map again. */
export function siteList(war: WarState): string {
  const { outbreak, self } = war;
  if (!outbreak) return '';
  // With a revision the visible list is left out and only the key remains. What should trigger a
  // new rendering has to be part of the key.
  if (outbreak.revision) {
    const slots = operations(war).map(({ data }) => data.slot);
    // Whole percents keep the key steady under small shifts: 40.2 and 40.4 both give 40, while
    // 40.6 gives 41.
    const levels = outbreak.sites.map(({ exact }) => Math.round(exact));
    const key = [
      outbreak.revision,
      outbreak.last?.at ?? 0,
      slots.join(','),
      localPct(self.infection),
      levels.join(','),
    ];
    return `<span hidden>${esc(key.join(' '))}</span>`;
  }
  const wave = outbreak.nextAt ? `Prochaine vague · ${longDate(outbreak.nextAt)}` : 'Bilan du vendredi';
  // Sorting works in place, so a copy keeps the order of the shared outbreak untouched. The worst
  // site comes first, and equal levels keep their order.
  const sites = [...outbreak.sites]
    .sort((a, b) => b.level - a.level)
    .map(({ id, level, next }) =>
      go(id, `${reliefName(id)} · ${localPct(level)}${outbreak.nextAt ? ` → ${localPct(next)}` : ''}`),
    );
  return [
    `<h3>Infection mondiale · ${localPct(self.infection)}</h3>`,
    text(
      '',
      `La Varrow avance toutes les ${spelled(WAVE / HOUR)} heures. Choisis un secteur pour agir sur son foyer et le score mondial avec la même opération.`,
    ),
    receipt(outbreak),
    priority(war),
    `<h3>${wave}</h3>`,
    ...sites,
    link('war', 'btn wide', 'Comparer les deux mondes'),
  ].join('');
}

/** The card of an outbreak's site in its land's sheet. */
export function siteCard(war: WarState | undefined, sector: number): string {
  // The sheet may ask for a land that is no site, or before there is a war or an outbreak; the
  // card is then empty.
  const site = war?.outbreak?.sites.find(({ id }) => id === sector);
  if (!war?.outbreak || !site) return '';
  const { nextAt, revision } = war.outbreak;
  // The revision decides here as it does in the list: without it the operations must stand in the
  // card, with it the card shows the unrounded level and a button that carries the sector.
  if (!revision) return listed(war, war.outbreak, site);
  const forecast = nextAt
    ? `${localPct(site.exact)} → ${localPct(site.next)} sans aide`
    : `${localPct(site.exact)} · bilan final`;
  return section(
    'wm-hazard',
    `<h3>${icon(14)}${reliefName(sector)} · ${stageName(site.exact)}</h3>`,
    `<b>${forecast}</b>`,
    button({ openFoyer: sector }, 'btn blue wide', nextAt ? 'Prévoir et intervenir' : 'Voir le bilan des foyers'),
  );
}

/** Without the board, the day's operations stand in the card itself. */
function listed(war: WarState, outbreak: Outbreak, site: OutbreakSite): string {
  const { id: sector, level, sealed, shield } = site;
  const { nextAt, choice, vote, sites } = outbreak;
  // The same conditions as the ballot in the rules: Wednesday, no vote yet, and one of the two
  // priority sites. They must stay alike, or the card would announce a vote that the rules do not
  // count.
  const votes = war.day === WEDNESDAY && !vote && (sector === mine || sector === village);
  const jobs = operations(war).map((operation) => job(war, outbreak, site, operation, votes));
  // Sites touch when their ids differ by 1 within a row or by COLUMNS between rows. A difference
  // of 1 cannot jump to the next row, since the diamond's rows lie far apart: one ends at 239 and
  // the next begins at 261.
  const near = sites
    .filter(({ id }) => [1, COLUMNS].includes(Math.abs(id - sector)))
    .map((other) => go(other.id, `${reliefName(other.id)} · ${localPct(other.level)}`));
  // A missing nextAt means that no wave is left: the projected level, the warning about the next
  // wave and the promise of more operations tomorrow all give way to the final result. While waves
  // remain, an empty list of jobs only means that there is nothing more to do today.
  return section(
    'wm-hazard',
    `<h3>${reliefName(sector)} · ${stageName(level)}</h3>`,
    `<b>${localPct(level)}${nextAt ? ` → ${localPct(site.next)} sans aide` : ' · bilan final'}</b>`,
    !!nextAt &&
      text(
        '',
        `Vague du ${longDate(nextAt)}. Dès ${CONTAGIOUS} %, un foyer menace ses voisins. `,
        sealed && 'Sortie bloquée. ',
        shield && 'Arrivées bloquées. ',
        sector === choice && 'Secteur prioritaire.',
      ),
    receipt(outbreak),
    votes && text('', `Cette intervention vote pour ${reliefName(sector)}.`),
    jobs.length
      ? note(
          `Utilise une opération quotidienne des Varrows. Combine deux métiers le même jour avec un autre joueur pour renforcer le soin local et gagner ${COOPERATION} % de réduction mondiale supplémentaire.`,
        )
      : text(
          '',
          nextAt ? 'Tes interventions reprendront demain si le confinement continue.' : 'Le confinement est terminé.',
        ),
    ...jobs,
    fold(`foyer-${sector}`, 'Secteurs voisins', '', ...near),
  );
}

function job(war: WarState, outbreak: Outbreak, site: OutbreakSite, { data }: WarAction, votes: boolean): string {
  const { id: sector, level, links } = site;
  // Slots beyond the number of jobs wrap around, so slot 4 is treating, like slot 1.
  const kind = Number(data.slot) % JOBS.length;
  const { name, cell, effect } = JOBS[kind]!;
  const linked = !!links[kind];
  // Monday's bonus for last week's site, on the same condition that the forecast uses.
  const helped = war.day === 1 && sector === outbreak.previous;
  // Foresees the level right after the order with the rules' own reduction, stopped at 0. Treating
  // at full dose with both bonuses takes 24 + 6 + 6 = 36 points, so 40 becomes 4 and 30 becomes 0.
  const left = Math.max(0, level - reduction(kind, outbreak.dose, linked, helped));
  // Every field of the operation travels on the button as a data attribute. They are spread after
  // the action and the sector, so a field of the same name would replace those, whereas the
  // priority comes last and wins.
  const fields = Object.entries(data).map(([field, value]) => [`data-${field}`, value]);
  return button(
    {},
    'wm-city-link',
    icon(cell) +
      words(`${name} · ${localPct(left)} après intervention`, `${effect}${linked ? ' · coopération active' : ''}`),
    {
      'data-action': 'war.play',
      'data-foyer': sector,
      ...Object.fromEntries(fields),
      'data-priority': votes && sector,
    },
  );
}

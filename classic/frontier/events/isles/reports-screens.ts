/** What is left of the matches: reports, the season's standings, and the rules. */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { button, panel, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { icon } from '../../phone/kit/icons.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import { verdict } from '../../phone/kit/verdict.ts';
import { cover, sideTag } from './lobby-screens.ts';
import { scores, siteName, winnerName } from './match-screens.ts';
import type { StormStanding } from './records.ts';
import {
  CLAIM,
  COOLDOWN,
  EFFECTS,
  ELIGIBLE,
  LIMIT,
  MAX_HISTORY,
  PULLING,
  SITES,
  STORM_STAY,
  SUNK,
  WORTH,
} from './tables.ts';
import type { StormPrivate } from './view.ts';

/**
 * One entry of the player's own history, typed from the view itself so that a change to the view's
 * shape shows up here at compile time.
 */
type Report = StormPrivate['history'][number];

const seconds = (time: number): string => `${n(time)} s`;

/** What the match brought to the player, or why it brought nothing. */
function gain({ mine }: Report): string {
  // Without `mine` the player has no seat in this report, so the checks on prize and eligibility
  // below don't apply.
  if (!mine) return t('Spectateur', 'Spectator');
  const { prize, eligible } = mine;
  // The prize is tested before eligibility: a paid report must show its amounts, and the later
  // branches only explain why nothing was paid.
  if (prize) {
    const { cores, tickets, score } = prize;
    const word = tickets === 1 ? t('billet', 'ticket') : t('billets', 'tickets');
    return `+${cores} ${t('cristaux', 'crystals')} · +${tickets} ${word} · +${score} ${t('points de campagne', 'campaign points')}`;
  }
  // Reaching this line means no prize was given. Being eligible all the same leaves the season
  // limit as the reason; otherwise the thresholds from the tables are quoted below.
  if (eligible) return t('Plafond saisonnier déjà atteint.', 'Season reward limit already reached.');
  return t(
    `Prime non obtenue. Il faut ${ELIGIBLE.orders} ordres espacés et ${ELIGIBLE.held} secondes de présence cumulée.`,
    `No prize. You need ${ELIGIBLE.orders} spaced orders and ${ELIGIBLE.held} combined seconds on the islands.`,
  );
}

/**
 * Shows one report in full, with buttons to the others. The report is settled first, in three
 * steps: the one asked for, the live result of the same match, then the first entry of the
 * history.
 */
export function reports(phone: Phone): string {
  const { history } = phone.m.storm;
  // Finds nothing when no report was chosen or when the chosen id isn't in the history; both cases
  // go on to the fallbacks.
  const asked = history.find(({ id }) => id === phone.chosen.isles.report);
  // The match has just ended; until its report comes, the score stands.
  const { storm } = phone.v;
  // This has to come before the fallback to `history[0]`, or a player waiting for the report of
  // the match just ended would be shown a different match under its name.
  if (!asked && storm?.phase === 'result' && storm.id === phone.chosen.isles.report) return cover() + scores(storm, 0);
  const report = asked ?? history[0];
  // Only an empty history gets here, so everything below can count on a report.
  if (!report)
    return (
      cover() + panel(t('Ton premier bilan apparaîtra après une partie.', 'Your first report appears after a match.'))
    );
  const { mine, rows, held } = report;
  // For a spectator `mine?.index` is undefined and equals no seat index, so no row is marked as
  // own. Names are escaped because they go straight into the markup.
  const captains = rows.map((x) => {
    const own = x.index === mine?.index ? ' own' : '';
    return `<div class="si-row${own}">
      ${row(sideTag(x.side), `<b>${esc(x.name)}${x.bot ? t(' · IA', ' · AI') : ''}</b>`)}
      ${row(t('Prises · présence', 'Captures · presence'), `${n(x.captures)} · ${seconds(x.held)}`)}
      ${row(t('Dégâts · soins actifs · retours', 'Damage · active heals · returns'), `${n(x.hits)} · ${n(x.repairs)} · ${n(x.revivals)}`)}
    </div>`;
  });
  // `held` is looked up by island number, not by position in `SITES`, and needs a pair of seconds,
  // side 0 then side 1, for each island listed there.
  const sites = SITES.map((site) =>
    row(
      siteName(site),
      `<b class="si-side s0">${seconds(held[site]![0])}</b> / <b class="si-side s1">${seconds(held[site]![1])}</b>`,
    ),
  );
  // The pressed button follows the report on screen rather than the one asked for, so it stays
  // right when a fallback was used.
  const others = history.map(({ id, scores: result }) =>
    button('siReport', `#${id}<small>${result.join('/')}</small>`, { id, pressed: id === report.id }),
  );
  // Side 0 is a real side, so the result must be compared with undefined below; a plain truth test
  // would treat its captains as spectators.
  const side = rows.find(({ index }) => index === mine?.index)?.side;
  const paid = `<p class="si-gain">${mine?.prize ? icon('gift') : ''}${gain(report)}</p>`;
  // `won` has three values. For a captain on side 0, winner 0 gives true, winner 1 gives false and
  // winner -1, a draw, gives null. Spectators get null whatever the result.
  const banner = verdict({
    won: side === undefined || report.winner === -1 ? null : side === report.winner,
    before: `<small>${t('Saison ', 'Season ')}${report.season} · #${report.id}</small>`,
    word: winnerName(report.winner),
    after: paid + button('siNew', t('Retour aux îles', 'Return to islands'), { look: 'vr-go vr-wide' }),
  });
  // `scores` expects a round, so the stored scores are passed as one that is already over, with
  // its end at 0.
  return `
    <section class="vr-aloft si-result">
      ${cover()}
      ${scores({ scores: report.scores, phase: 'result', end: 0 }, 0)}
      ${banner}
    </section>
    ${panel(tiny(t('Temps de contrôle avec gain de points', 'Scoring control time')) + sites.join(''))}
    ${panel(tiny(t('Les capitaines', 'Captains')) + captains.join(''))}
    ${panel(`${tiny(t(`${capitalized(spelled(MAX_HISTORY))} derniers bilans`, `Last ${inEnglish(MAX_HISTORY)} reports`))}<div class="vr-three">${others.join('')}</div>`)}
  `;
}

/**
 * A tie needs equal points and equal wins. For the first row `one` is undefined, so the points
 * differ and `one.wins` is never read.
 */
const tied = (one: StormStanding | undefined, other: StormStanding): boolean =>
  one?.points === other.points && one.wins === other.wins;

/**
 * Draws the standings of one season, the current one or an archived one, with a button for each.
 */
export function ranks(phone: Phone): string {
  const { v, m, chosen } = phone;
  const { table, archives } = m.storm;
  // The current season goes first, in the same shape as the archives, which also guarantees that
  // the list is never empty.
  const seasons = [{ season: v.season, table }, ...archives];
  // An unknown or unset choice falls back to the current season.
  const shown = seasons.find(({ season }) => season === chosen.isles.season) ?? seasons[0]!;
  // A commander without an alliance is ranked alone under a `solo:` id, which must match the ids
  // in the table for the own row to be found.
  const banner = m.alliance ?? `solo:${m.id}`;
  let rank = 0;
  const rows = shown.table.map((x, i, all) => {
    // Tied rows keep the rank above, and the next one skips ahead: points 9, 7, 7, 4 with equal
    // wins on the two sevens give ranks 1, 2, 2, 4. Only neighbours are compared, so the table
    // must arrive sorted by points, then wins.
    if (!tied(all[i - 1], x)) rank = i + 1;
    // The banner comes from the present alliance, so it is matched against the current season
    // only.
    const own = shown.season === v.season && x.id === banner ? ' own' : '';
    // Losses aren't stored: 10 games with 6 wins and 1 draw leave 3.
    const losses = x.games - x.wins - x.draws;
    const record = `${x.games} ${t('parties', 'matches')} · ${x.wins} ${t('V', 'W')} · ${x.draws} ${t('N', 'D')} · ${losses} ${t('D', 'L')}`;
    return `<div class="si-row${own}">
      ${row(`<b>#${rank} · ${esc(x.name)}</b>`, `<b>${n(x.points)} pts</b>`)}
      ${row(tiny(x.solo ? t('Indépendant', 'Independent') : 'Alliance'), tiny(record))}
    </div>`;
  });
  const choices = seasons.map(({ season }) =>
    button('siSeason', `S${season}`, { id: season, pressed: season === shown.season }),
  );
  // An empty table joins to an empty string, which brings up the invitation instead. The match
  // limit in the text comes from the tables, but the points 3, 2 and 1 are written out in both
  // languages.
  return `
    ${panel(`
      ${tiny(`${t('Palmarès des îles · saison ', 'Island standings · season ')}${shown.season}`)}
      <div class="vr-filters">${choices.join('')}</div>
      ${rows.join('') || t('La première partie primée ouvrira le classement.', 'The first rewarded match opens the standings.')}
    `)}
    ${panel(`
      <b>${t('Égalité des chances', 'Fair scoring')}</b>
      <p>${t(
        `Seules les ${spelled(LIMIT)} premières parties primées de chaque bannière comptent, une fois par partie quelle que soit sa taille, pour le camp noté à l’inscription. Victoire 3, égalité 2, défaite 1 ; les victoires départagent. Ces points ne servent qu’au palmarès des îles.`,
        `Only each banner’s first ${inEnglish(LIMIT)} rewarded matches count, once per match whatever its size, for the side recorded at registration. Win 3, draw 2, loss 1; wins break ties. These points serve only the island standings.`,
      )}</p>
    `)}
  `;
}

/**
 * The figures are read from the same tables as the match rules, so the text follows a change of
 * balance. Where an effect depends on the captain's branch, the value for the other branches is
 * quoted: a guard captain's heal and an assault captain's surge have entries of their own in
 * `EFFECTS`.
 */
export const rules = (): string => `
  ${cover()}
  ${panel(`
    <h3>${t('Prends et conserve les îles', 'Capture and hold islands')}</h3>
    <p>${t(
      `Chaque île rapporte ${WORTH.island} point par seconde, la flèche ${WORTH.spire}, l’île sous l’orage ${WORTH.storm}. L’orage se déplace toutes les ${STORM_STAY} s.`,
      `Each island earns ${WORTH.island} point per second, the spire ${WORTH.spire}, the storm island ${WORTH.storm}. The storm moves every ${STORM_STAY} s.`,
    )}</p>
    <p>${t(
      `Chaque groupe avance la prise d’un cran par seconde, ${PULLING} au plus. Il en faut ${CLAIM}. L’île reste à son camp ; ramener le contrôle adverse à zéro la neutralise. Si les deux camps sont présents, ils se battent et l’île ne rapporte rien.`,
      `Each group advances the capture by one step per second, up to ${PULLING}. It takes ${CLAIM}. An island stays its owner’s; pushing the enemy’s control to zero neutralizes it. While both sides are present they fight, and the island earns nothing.`,
    )}</p>
  `)}
  ${panel(`
    <h3>${t('Donne tes ordres', 'Give orders')}</h3>
    <p>${t(
      `Choisis I ou II, touche une île, confirme. Les éclaireurs sont rapides, la garde est plus lente et plus solide. Un groupe coulé revient au port après ${SUNK} s et repart vers sa destination. Les ports sont protégés.`,
      `Select I or II, tap an island, confirm. Scouts are fast, the guard is slower and tougher. A sunk group returns to port after ${SUNK} s and sails again toward its destination. Ports are protected.`,
    )}</p>
    <p>${t(
      'Les phares accélèrent les traversées, les chantiers réparent. Un signal guide tes équipiers et les capitaines IA alliés. Le mur montre les traversées en cours ; destinations et signaux restent secrets.',
      'Beacons speed up crossings, docks repair. A signal guides teammates and allied AI captains. The wall shows current crossings; destinations and signals stay private.',
    )}</p>
    <p>${t(
      `Les aptitudes agissent sur l’île de ton groupe : Soins +${EFFECTS.restore.others}, Bouclier −${EFFECTS.ward} %, Élan +${EFFECTS.rally} % pendant ${EFFECTS.lasts.others} s. Elles partagent ${COOLDOWN} s d’attente.`,
      `Abilities act on your group’s island: Heal +${EFFECTS.restore.others}, Shield −${EFFECTS.ward}%, Surge +${EFFECTS.rally}% for ${EFFECTS.lasts.others} s. They share a ${COOLDOWN}-s cooldown.`,
    )}</p>
  `)}
`;

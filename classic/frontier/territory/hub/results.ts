/** The results of a past season, as the host archived it. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { theme } from '../../ground/lookups.ts';
import { TOP_TIER } from '../../missions/journal/tables.ts';
import { button, go, panel, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { more, rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import * as passages from '../passages/screens.ts';
import { LAST_STAGE } from '../passages/tables.ts';
import { type FinishLine, SEASON_PRIZE, type SeasonReviewView, type SeasonSideRow } from '../season/archive.ts';
import { EPS, HOLD, SEASON_RULES } from '../season/tables.ts';
import { scene } from './pieces.ts';
import { margin, rivalOf, tieRule } from './standing.ts';

type Person = SeasonReviewView['people'][number];
/**
 * The point breakdown can be absent on a finish line. This type is for code that runs after that
 * has been checked.
 */
type Points = NonNullable<FinishLine['points']>;

/** Cells of the seasons' sheet: the crown and the podium. */
const CROWN = 0;
const PODIUM = 1;

/**
 * The order matters twice: it is the row order of the breakdown table, and on equal gaps the
 * decision row names the earlier entry. Each key must be a field of Points, as it is used to read
 * both sides.
 */
const SOURCES: readonly (readonly [key: keyof Points, fr: string, en: string])[] = [
  ['networkPoints', 'Revenus du réseau', 'Network income'],
  ['capturePoints', 'Premières prises', 'First captures'],
  ['points', 'Priorité de saison', 'Season priority'],
  ['crownPoints', 'Couronne', 'Crown'],
  ['other', 'Autres gains', 'Other gains'],
];

// How the own side ended.

/** What kept a side from the throne, or that it sat there. */
function crownReason({ sovereign }: SeasonReviewView, { id, cities }: SeasonSideRow, finish: FinishLine): string {
  // The tests run from the broadest obstacle to the narrowest, and each relies on the ones before
  // it. The city message may say the capital was linked because the missing and isolated cases
  // have already returned, and the time message assumes that capital and cities were both in
  // order.
  const { capital, need, held } = finish;
  if (sovereign === id) return t('Couronne conservée jusqu’à la clôture.', 'Crown held at the close.');
  if (capital === 'missing') {
    return t('Ton camp ne détenait pas la capitale à la clôture.', 'Your side did not own the capital at the close.');
  }
  if (capital === 'isolated') {
    return t('La capitale était coupée de tous tes QG.', 'The capital was cut off from every friendly HQ.');
  }
  if (cities < need) {
    return t(
      'Capitale reliée, mais il manquait des villes.',
      'The capital was linked, but too few cities were connected.',
    );
  }
  // The time left is rounded up to a whole second and is at least 1, so the text cannot ask for
  // another zero seconds. With a HOLD of 600 and 590.4 held, 9.6 becomes 10. Taking off EPS first
  // stops a rounding error just above a whole number from adding a second.
  const left = clock(Math.max(1, Math.ceil(HOLD - held - EPS)));
  return t(
    `Il manquait ${left} de contrôle continu pour régner.`,
    `Your side needed another ${left} of uninterrupted control to reign.`,
  );
}

/** Where a side won or lost most against its rival. */
function decision(ahead: boolean, own: Points, other: Points): string {
  // The subtraction is turned round when the side is behind, so a positive gap means a lead for
  // the first side or a shortfall for the others. With 80 against 120 and ahead false, the gap is
  // 40 and the row prints it after a minus sign.
  const gap = (key: keyof Points) => (ahead ? own[key] - other[key] : other[key] - own[key]);
  // The reduction keeps the source with the largest gap. The strict comparison leaves the earlier
  // source in place on a tie.
  const [key, fr, en] = SOURCES.reduce((best, source) => (gap(source[0]) > gap(best[0]) ? source : best));
  const name = ahead ? t('Principal avantage', 'Largest lead') : t('Principal retard', 'Largest deficit');
  return row(`${name} · ${t(fr, en)}`, `<b>${ahead ? '+' : '−'}${n(gap(key))} pts</b>`);
}

function sources(own: SeasonSideRow, other: SeasonSideRow | undefined, partial: boolean): string {
  // The assertions hold because comparison, the sole caller, returns early when the own side has
  // no point breakdown. A new caller must make the same check.
  const mine = own.finish!.points!;
  const theirs = other?.finish?.points;
  const cells = (name: string, a: string, b: string) => `<tr><th>${name}</th><td>${a}</td><td>${b}</td></tr>`;
  // Without a rival the second column stays blank instead of showing zeros, which would read as a
  // side that scored nothing.
  const line = ([key, fr, en]: (typeof SOURCES)[number]) =>
    cells(t(fr, en), n(mine[key]), theirs ? n(theirs[key]) : '');
  return `
    <table class="tw-sources">
      ${cells('Points', esc(own.name), esc(other?.name))}
      ${SOURCES.map(line).join('')}
      ${cells('Total', n(own.score), other ? n(other.score) : '')}
    </table>
    ${tiny(
      t(
        'Les points suivent les commandants. Le tableau regroupe les membres présents à la clôture. Les autres gains incluent les guerres, les provinces et les événements.',
        'Points follow commanders. Totals use closing membership. Other gains include wars, provinces and events.',
      ),
    )}
    ${
      partial
        ? tiny(
            t(
              'Le détail a commencé en cours de saison. Les points non classés sont inclus dans les autres gains.',
              'Detailed tracking began mid-season. Earlier unclassified points are included in other gains.',
            ),
          )
        : ''
    }
  `;
}

function comparison(phone: Phone, own: SeasonSideRow, other: SeasonSideRow | undefined, ahead: boolean): string {
  const mine = own.finish?.points;
  const theirs = other?.finish?.points;
  // The whole block is dropped when the own breakdown is missing, or when there is a rival whose
  // breakdown is missing, as half a comparison would mislead. A side with no rival at all still
  // gets its own table.
  if (!mine || (other && !theirs)) return '';
  // One partial record is enough to mark the comparison as partial. That hides the largest lead or
  // deficit, because untracked points sit under other gains and would distort the gaps, and it
  // adds a note below the table.
  const partial = own.finish!.partial || !!other?.finish?.partial;
  // The table's open state lives in the hub's choices, where the twBreakdown press flips it, so it
  // survives a redraw.
  const { expanded } = phone.chosen.hub;
  const toggle = `${expanded ? '−' : '+'} ${t('Origine des points', 'Where points came from')}`;
  return `
    ${theirs && own.score !== other!.score && !partial ? decision(ahead, mine, theirs) : ''}
    ${button('twBreakdown', toggle, { look: 'vr-wide', expanded })}
    ${expanded ? sources(own, other, partial) : ''}
  `;
}

function ownSide(phone: Phone, review: SeasonReviewView, me: Person | undefined): string {
  const { sides } = review;
  const [first, second] = sides;
  // The place comes from the order of the archived sides. When the viewer is not in the report, or
  // their side is not listed, findIndex gives -1, sides[-1] is undefined and the panel is left out
  // below.
  const place = sides.findIndex(({ id }) => id === me?.side);
  const own = sides[place];
  if (!first || !own) return '';
  const { finish } = own;
  // This is about the top two sides, whichever side the viewer was on. Two sides at 0 do not count
  // as tied, in line with the rule that a side needs a positive score to win.
  const tied = first.score > 0 && first.score === second?.score;
  // The city count is shown when the archive gives a non-zero need. Otherwise the line holds just
  // the isolated sectors.
  const cities = finish?.need ? `${t('Villes reliées ', 'Linked cities ')}${own.cities} / ${finish.need} · ` : '';
  // The season here is the one now running, not the one under report, because the button leads to
  // the live map.
  const next = `${t('Prochaine tarrowen', 'Next tarrowen')} · ${t('Saison ', 'Season ')}${phone.v.season} ›`;
  return panel(`
    <h3>${t('Classement du camp', 'Side standings')}</h3>
    ${row(`<b>#${place + 1} · ${esc(own.name)}</b>`, `<b>${n(own.score)} pts</b>`)}
    <p class="vr-note"><b>${margin(sides, own)}</b></p>
    ${tied ? tiny(tieRule()) : ''}
    ${
      finish
        ? `<div>${crownReason(review, own, finish)}${tiny(`${cities}${t('Secteurs isolés ', 'Isolated sectors ')}${finish.cut}`)}</div>`
        : ''
    }
    ${comparison(phone, own, rivalOf(sides, own), place === 0)}
    ${button('twOpen', next, { id: 'map', look: 'vr-go vr-wide' })}
  `);
}

// What the seat got.

function track({ points, tier, ...gains }: NonNullable<SeasonReviewView['track']>): string {
  // These keys also decide which gains are listed and in what order. Anything else left in the
  // rest of the track record is ignored, so a new kind of reward needs an entry here to appear.
  const names = {
    food: t('vivres', 'food'),
    metal: t('métal', 'metal'),
    cores: t('cristaux', 'crystals'),
    tickets: t('billets', 'tickets'),
    badges: t('emblèmes', 'badges'),
  };
  // Rewards of zero are dropped. With 200 food, 0 metal and 3 badges, the list holds one entry for
  // food and one for badges, and if nothing is left the text says there was nothing outstanding.
  const paid = (Object.keys(names) as (keyof typeof names)[])
    .filter((key) => gains[key] > 0)
    .map((key) => `+${n(gains[key])} ${names[key]}`);
  const rest = paid.length
    ? t('Solde du parcours versé automatiquement · ', 'Unclaimed track rewards paid automatically · ') +
      paid.join(' · ')
    : t('Aucun solde de parcours à verser.', 'No outstanding track rewards.');
  return `
    ${row(`${t('Parcours · palier ', 'Track · tier ')}${tier} / ${TOP_TIER}`, `<b>${n(points)}${t(' de renommée', ' renown')}</b>`)}
    <p>${rest}</p>
  `;
}

function ownResults(review: SeasonReviewView, me: Person | undefined): string {
  // A commander who was not in the season has no personal results. The other panels of the report
  // still show.
  if (!me) return '';
  // These two amounts serve the explanation at the foot of the panel. The prize row above it shows
  // review.prize, the sum recorded for this player.
  const { won, lost } = SEASON_PRIZE;
  // The rank comes from indexOf, which compares by identity. It works because me was found in this
  // same people array; a copy of the entry would give -1 and so rank 0.
  return panel(`
    <h3>${t('Ton bilan', 'Your results')}</h3>
    ${rows(
      row(`<b>#${review.people.indexOf(me) + 1} · ${esc(me.name)}</b>`, `<b>${n(me.score)} pts</b>`),
      row(
        t('Prime de classement reçue', 'Standings prize received'),
        `<b class="vr-good">+${n(review.prize)}${t(' cristaux', ' crystals')}</b>`,
      ),
      row(
        t('Priorité de saison déjà versée', 'Season priority already paid'),
        `<b>${n(me.points)} pts · ${n(me.cores)}${t(' cristaux', ' crystals')}</b>`,
      ),
    )}
    ${tiny(
      t(
        `Chaque membre du camp gagnant reçoit ${won} cristaux si son score collectif est positif. Les autres reçoivent ${lost} cristaux.`,
        `Each member of the winning side receives ${won} crystals for a positive team score. Everyone else gets ${lost}.`,
      ),
    )}
    ${passages.archive(review.passagePrizes)}
    ${review.track ? track(review.track) : ''}
  `);
}

// Everybody.

function throne({ sovereign, reigns }: SeasonReviewView): string {
  // The sovereign is looked up among the recorded reigns to get a name and a duration. No
  // sovereign, or one without a recorded reign, leads to the vacant crown panel.
  const ruler = reigns.find(({ id }) => id === sovereign);
  const seat = ruler
    ? scene(
        'seasons',
        CROWN,
        t('Souverain à la clôture', 'Sovereign at close'),
        esc(ruler.name),
        t('Règne cumulé · ', 'Total reign · ') + clock(ruler.duration),
      )
    : panel(`
        <h3>${t('Couronne vacante', 'Vacant crown')}</h3>
        <p>${t('Personne ne détenait la couronne à la clôture.', 'Nobody held the crown at the close.')}</p>
      `);
  // The list of reigns is built on demand, since it is needed only when somebody reigned.
  const times = () =>
    panel(`
      <h3>${t('Temps au pouvoir', 'Time on the throne')}</h3>
      ${rows(...reigns.map(({ name, duration }) => row(esc(name), `<b>${clock(duration)}</b>`)))}
      ${tiny(
        t(
          `La couronne récompense le contrôle continu de la capitale et des villes requises pendant ${spelled(HOLD / 60)} minutes. Le classement dépend du total des points.`,
          `The crown requires ${inEnglish(HOLD / 60)} minutes of continuous control over the capital and required cities. Total points decide the standings.`,
        ),
      )}
    `);
  // The two parts are independent: a crown that was vacant at the close can still be followed by
  // the reigns from earlier in the season.
  return seat + (reigns.length ? times() : '');
}

/**
 * Sides and commanders share this wording so that their rows can be compared. The numbers go in as
 * they are, without the formatting that scores get.
 */
const holdings = (land: number, cities: number, wars: number): string =>
  `${land}${t(' reliés', ' linked')} · ${cities}${t(' villes', ' cities')} · ${wars}${t(' guerres gagnées', ' wars won')}`;

/**
 * The name and the notes are placed in the markup as given, so the callers must escape player text
 * first. The place counts from 0 and is printed from 1.
 */
const line = (place: number, name: string, score: number, own: boolean, notes: string[]): string =>
  `<div class="${own ? 'own' : ''}">${row(
    `<b class="vr-level">${place + 1}.</b> <b>${name}</b>${notes.map(tiny).join('')}`,
    `<b>${n(score)} pts</b>`,
  )}</div>`;

function sideLine(row: SeasonSideRow, place: number, own: boolean): string {
  const { name, score, land, cities, wars, members, path, stages } = row;
  // A side that chose no path gets no route note, and its row then has one note instead of two.
  const route = path ? [`${passages.pathName(path)} · ${stages} / ${LAST_STAGE}`] : [];
  const rest = `${members}${t(' membres', ' members')} · ${holdings(land, cities, wars)}`;
  return line(place, esc(name), score, own, [...route, rest]);
}

function personLine(sides: SeasonSideRow[], row: Person, place: number, own: boolean): string {
  const { name, bot, score, side, land, cities, wars, captures, sieges, defenses, convoys } = row;
  // A commander whose side is missing from the report gets a dash in place of the team name, so
  // the row still shows.
  const team = esc(sides.find(({ id }) => id === side)?.name ?? '—');
  const deeds = [
    captures + ' captures',
    sieges + t(' sièges', ' sieges'),
    defenses + t(' défenses', ' defenses'),
    convoys + t(' convois gagnés', ' convoys won'),
  ];
  // The name is escaped before the AI mark is added, and line is handed the finished markup.
  return line(place, esc(name) + (bot ? ` · ${t('IA', 'AI')}` : ''), score, own, [
    `${team} · ${holdings(land, cities, wars)}`,
    deeds.join(' · '),
  ]);
}

const ranking = (list: string[]): string => `<div class="tw-ranking">${list.join('')}</div>`;

const newSeason = (): string =>
  panel(`
    <h3>${t('Nouvelle saison', 'New season')}</h3>
    <p>${t(
      'Tu gardes ta base, tes héros, tes troupes, tes ressources, tes recherches, tes emblèmes et les projets d’alliance.',
      'You keep your base, heroes, troops, resources, research, badges and alliance projects.',
    )}</p>
    ${tiny(
      t(
        'La carte est régénérée. Les armées reviennent, les guerres prennent fin et les secteurs, la couronne, les points et le parcours de saison repartent à zéro.',
        'The map regenerates. Armies return, wars end, and territories, the crown, scores and the season track reset.',
      ),
    )}
    ${go('msSeason', t('Voir le parcours actuel', 'View current season track'))}
  `);

/** The `twResults` dialog. */
export function results(phone: Phone): string {
  // The hub keeps the season asked for apart from the report last received. They can differ while
  // an answer is on its way, so both are needed to decide what to show.
  const { season, review } = phone.chosen.hub;
  // The archive is checked first. A season that has dropped out of it gets a plain message, even
  // if its report is still in hand, and no button to ask again.
  if (!phone.v.tarrowen.archived.includes(season)) {
    const gone = t('Ce bilan n’est plus dans les archives.', 'This report is no longer in the archive.');
    return panel(`<p>${gone}</p>`);
  }
  // A report for another season, or none yet, counts as still loading, so old results do not
  // appear under a new heading. The button repeats the request with the season as its id, which
  // the twReview press turns back into a number.
  if (review?.season !== season) {
    return panel(`
      <p>${t(
        'Le mur transmet ton bilan. Si la connexion a été interrompue, tu peux le redemander.',
        'The wall is sending your results. If disconnected, request them again.',
      )}</p>
      ${button('twReview', t('Actualiser', 'Refresh'), { id: season, look: 'vr-wide' })}
    `);
  }
  const { sides, people, partial } = review;
  // The first side is the winner only with a positive score. If the best side ended on 0, the
  // scene says there was no winner and leaves out the points.
  const champion = sides[0] && sides[0].score > 0 ? sides[0] : undefined;
  // The viewer is found by seat id and may be absent. Everything that depends on me copes with
  // undefined: two panels vanish and no row is highlighted.
  const me = people.find(({ id }) => id === phone.m.id);
  const late = t(
    'Le suivi détaillé a commencé en cours de saison. Les compteurs d’actions et les durées sont partiels.',
    'Detailed tracking began mid-season. Action counts and reign times are partial.',
  );
  // The order goes from the winner to the viewer's own side and results, then to the crown and the
  // full lists. The commanders are matched by identity with me, the sides by the id stored on me.
  return [
    scene(
      'seasons',
      PODIUM,
      `${t('Saison ', 'Season ')}${season} · ${label(SEASON_RULES[theme({ season })])}`,
      champion ? esc(champion.name) : t('Sans vainqueur', 'No winner'),
      champion ? `${t('Victoire aux points · ', 'Points victory · ')}${n(champion.score)} pts` : '',
    ),
    ownSide(phone, review, me),
    ownResults(review, me),
    throne(review),
    partial ? `<p class="vr-note">${late}</p>` : '',
    panel(`
      <h3>${t('Alliances et indépendants à la clôture', 'Alliances and solo sides at close')}</h3>
      ${ranking(sides.map((entry, i) => sideLine(entry, i, entry.id === me?.side)))}
    `),
    more(t('Commandants', 'Commanders'), ranking(people.map((entry, i) => personLine(sides, entry, i, entry === me)))),
    newSeason(),
  ].join('');
}

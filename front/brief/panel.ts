/** What happened since the last visit, and the next useful step. */
import { DAY } from '../../shared/milliseconds.ts';
import { isExpulsion } from '../ground/siege-orders.ts';
import { TRAILS } from '../ground/travel.ts';
import { amount, esc, icon, longDate, picture, scene } from '../kit/markup.ts';
import {
  type Attributes,
  box,
  cover,
  fold,
  type Inside,
  item,
  kick,
  link,
  list,
  note,
  order,
  section,
  text,
} from '../kit/pieces.ts';
import type { Depot, StateSnapshot, With } from '../snapshot.ts';
import { OFFICER } from '../social/rules.ts';
import { vgIcon } from '../war/rounds.ts';
import { DAYS, SATURDAY } from '../war/tables.ts';
import { type Recommendation, recommend } from './rules.ts';

/** What a briefing is made of; world and people may be missing. */
type Briefed = With<'player' | 'war' | 'brief'>;

/** The signed change since the baseline; `rising` says whether more is good. */
function change(value: number, before: number | undefined, rising = true): string {
  // Compared as formatted text, so a difference that the reader could not see in the figures gives
  // no sign. Without an earlier value there is nothing to compare.
  if (before === undefined || amount(value) === amount(before)) return '';
  const d = value - before;
  // Colour and sign are separate. Infection going from 35 to 40 with rising false gives (+5) in
  // the colour of a loss; going down to 30 gives a gain.
  return ` <span class="${d > 0 === rising ? 'gain' : 'loss'}">(${d > 0 ? '+' : ''}${amount(d)})</span>`;
}

/**
 * The label is escaped here, the value and the sign are markup and go in as they are.
 */
const figure = (label: string, value: string, sign = ''): string =>
  `<div><dt>${sign}${esc(label)}</dt><dd>${value}</dd></div>`;
/**
 * Without an earlier value the row shows the figure alone. Pass rising as false where less is
 * better.
 */
const stat = (label: string, value: number, before?: number, rising = true, sign = ''): string =>
  figure(label, amount(value) + change(value, before, rising), sign);
/**
 * Drops false rows, so callers can write a condition in front of a row.
 */
const stats = (...rows: Inside[]): string => `<dl class="stats">${rows.filter(Boolean).join('')}</dl>`;

/**
 * An empty list says Aucun, as the callers put the result right behind a label.
 */
const amounts = (rows: { amount: number; kind: string }[]): string =>
  rows.length ? rows.map((row) => `${amount(row.amount)} ${esc(row.kind)}`).join(' · ') : 'Aucun';

const lead = (screen: string, words: string): string => link(screen, 'link next', words);
const card = (key: string, title: string, look: string, ...inside: Inside[]): string =>
  section(look, `<h2>${icon(key)}${title}</h2>`, ...inside);

/**
 * The key type asks for a scene for each tab that recommend can return, so a new tab fails the
 * type check until it has one. The three values are spread as the first arguments of scene.
 */
const SCENES: Record<Recommendation['tab'], [sheet: string, cell: number, up: number]> = {
  map: ['signals', 2, 22],
  war: ['signals', 3, 27],
  alliance: ['journal', 5, 22],
  city: ['signals', 4, 16],
};

/**
 * The cover follows the recommendation: its tab chooses the scene and the link, its reason the
 * text. The wolf is added only when the advice is the defence.
 */
function head(s: Briefed): string {
  const { season, week, day, self } = s.war;
  const next = recommend(s);
  const wolf = next.target === 'defense' ? picture('titans', 3, 1, 1, 'wolf') : '';
  // Days count from 1 and the table from 0: day 1 reads DAYS[0].
  return cover(
    '',
    scene(...SCENES[next.tab], wolf),
    kick(`${self.name} · S${season} · Semaine ${week} · ${DAYS[day - 1]}`),
    `<h1>${s.brief.pending ? `Bon retour, ${esc(s.user)}` : 'Bilan de commandement'}</h1>`,
    text('', esc(next.why)),
    link(next.tab, 'go next', `${icon(next.tab)}<b>${esc(next.title)}</b>`, { 'data-objective': next.target ?? '' }),
  );
}

// What must not be missed ---------------------------------------------------------------------------------------------

/** Many never mark the briefing as read: they should not find the same news every morning. */
const FRESH = 3 * DAY;
/**
 * Further losses don't vanish for a leader: otherLosses gathers the lands left over in one line.
 */
const MOST_LOSSES = 3;

/**
 * Title and details go in unescaped, so callers must escape names and reports themselves.
 */
const line = (screen: string, look: string, title: string, more: string, marks?: Attributes): string =>
  link(screen, 'link next', `<span><b class="${look}">${title}</b><small>${more}</small></span>`, marks);

/** Whoever leads reads of all lands that have fallen: one line for those without a line of their own. */
function otherLosses({ social }: Briefed, since: number, told: readonly { sector: number }[]): string {
  // Social data may be missing altogether; the defaults let the checks below run without further
  // tests.
  const { alliance, alliances = [], territories = [] } = social ?? {};
  // Ordinary members and players without an alliance get no common line, only the battles in which
  // they stood guard.
  if (!alliance || alliance.rank < OFFICER) return '';
  // Keeps lands that fell since the limit and have no battle line yet. A land without a lost time
  // counts as 0 and so lies before it.
  const lands = territories.filter(({ id, lost = 0 }) => lost >= since && !told.some(({ sector }) => sector === id));
  if (!lands.length) return '';
  const numbers = lands.map(({ id }) => id).join(', ');
  const title = lands.length > 1 ? `Secteurs ${numbers} perdus` : `Secteur ${numbers} perdu`;
  // Names the present holders, each once even when it took several of the lands. If no known
  // alliance owns any of them, the line says that they belong to nobody.
  const winners = alliances.filter(({ id }) => lands.some(({ owner }) => owner === id));
  const holders = winners.map(({ name }) => esc(name)).join(', ');
  const more = holders ? `Aux mains de ${holders}.` : 'À personne pour l’instant.';
  // The line may name many lands, but the link leads to the first.
  return line('map', 'loss', title, more, { 'data-objective': `land-${lands[0]!.id}` });
}

/** Since the last reading: a new season, why there is no alliance any more, and lands that others hold now. */
function missed(s: Briefed): string {
  const { now, war, world, player, social, brief } = s;
  const { base } = brief;
  const { season, start, week } = war;
  // The baseline's week is stored as the time at which it began, comparable with start. In week 1
  // an earlier value means that the last reading was in another season.
  const isNewSeason = week === 1 && base.week < start;
  // The later of the two limits wins. A baseline 9 days old is cut to 3 days, so a battle of 4
  // days ago is no news; one read yesterday counts from yesterday.
  const since = Math.max(base.at, now - FRESH);
  const own = social?.alliance?.id;
  // True when the player's alliance owns the land again, in which case the loss is no longer worth
  // telling.
  const isBack = (sector: number) => social?.territories?.some(({ id, owner }) => id === sector && owner === own);
  // Here won means the attackers won, so a battle with the player among the guards is a loss. The
  // test of own comes before isBack, because without an alliance undefined would equal the missing
  // owner of a land.
  const losses = (world?.battles ?? [])
    .filter(
      ({ at, won, sector, guards }) =>
        won && at >= since && guards.some((side) => side.player === player?.id) && !(own && isBack(sector)),
    )
    .slice(0, MOST_LOSSES);
  // Looked for only when there is no alliance: whoever has joined another needs no explanation.
  // The first fitting report is taken.
  const expelled = own ? undefined : world?.reports?.find(({ at, text }) => at >= since && isExpulsion(text));
  const lines = [
    ...(isNewSeason
      ? [line('war', '', `La saison ${season} a commencé`, 'Passe, recherche de saison et relais repartent de zéro.')]
      : []),
    ...(expelled ? [line('alliance', 'loss', esc(expelled.text), `Le ${longDate(expelled.at)}.`)] : []),
    ...losses.map(({ sector, def, atk, at }) =>
      line('battles', 'loss', `Secteur ${sector} perdu`, `${amount(def)} contre ${amount(atk)}, le ${longDate(at)}.`),
    ),
    otherLosses(s, since, losses),
  ].filter(Boolean);
  // Without news the whole card disappears, not just its lines.
  return lines.length ? section('card missed', ...lines) : '';
}

// The frontier -------------------------------------------------------------------------------------------------------

const objective = (target: string, words: string): string =>
  link('map', 'link next', `<span>${words}</span>`, { 'data-objective': target });

/**
 * World and frontier can both be missing, hence the two steps; the functions below receive a
 * defence that exists.
 */
type Defence = NonNullable<NonNullable<StateSnapshot['world']>['frontier']>;

/**
 * The order of the tests matters: whoever won reads of the personal gain even when the common
 * defence is done. After that come the finished defence, a first victory, and none yet. A missing
 * hunt counts as 0 gold.
 */
function story({ mine, done, progress, hunt }: Defence): string {
  if (mine) {
    return `Ta victoire a aidé à ouvrir les pistes. Gain personnel de ${amount(hunt?.gold ?? 0)} or, primes comprises.`;
  }
  if (done) return `Le dépôt et les pistes profitent à tous pendant ${TRAILS.together} h.`;
  return progress
    ? `Une deuxième victoire par une autre personne prolonge les pistes et le dépôt à ${TRAILS.together} h.`
    : 'Une victoire ouvre des pistes rapides et un dépôt pour tout le monde.';
}

/**
 * A share already received goes before provisions that can be taken; with neither, the text sends
 * the player to the city.
 */
function depotLink({ sector, until, can, mine }: Depot): string {
  const share = mine ? 'part reçue' : can ? 'provisions disponibles' : 'ouvrir la cité pour récolter';
  const closing = `<small>Fermeture le ${longDate(until)} dans le monde.</small>`;
  return objective(`depot-${sector}`, `Dépôt ${esc(sector)} · ${share}${closing}`);
}

/**
 * A progress of 1 gives the singular, 2 the plural, and 0 says that the wolf passed without any
 * land lost.
 */
function formerDefence({ sector, progress }: NonNullable<Defence['previous']>): string {
  const result = progress
    ? `${amount(progress)} victoire${progress > 1 ? 's' : ''}`
    : 'le loup est passé sans perte de terre';
  return `<small class="muted">Défense précédente · secteur ${esc(sector)} · ${result}.</small>`;
}

/** The common defence of the frontier, and the provisions that it has opened. */
function frontierSummary({ world, now }: Pick<StateSnapshot, 'world' | 'now'>): string {
  // The depots are shown inside this section, so without a frontier they are not listed either.
  const defence = world?.frontier;
  if (!defence) return '';
  const { sector, done, progress, defenders, previous } = defence;
  const state = done ? 'Défense commune réussie' : progress ? 'Une première victoire' : 'Le loup approche';
  // A depot that closes exactly now is already left out.
  const open = (world.depots ?? []).filter(({ until }) => until > now);
  return section(
    'card news',
    icon('map'),
    box(
      '',
      `<h2>Frontière · secteur ${esc(sector)}</h2>`,
      `<b class="big">${state}</b>`,
      defenders.length > 0 && note(defenders.map(esc).join(' · ')),
    ),
    text('', story(defence)),
    objective('defense', 'Voir la défense'),
    ...open.map(depotLink),
    previous && formerDefence(previous),
  );
}

// The ledger ---------------------------------------------------------------------------------------------------------

const unread = ({ social }: StateSnapshot): number => (social?.rooms ?? []).reduce((sum, room) => sum + room.unread, 0);

/**
 * The duel of the week. Scores of 30 against 10 give a bar of 75 %.
 */
function war(s: Briefed): string {
  const { chapter, self, enemy, start, day, status, nextAt } = s.war;
  const { base } = s.brief;
  // The divisor is at least 1, so two scores of 0 give a share of 0 instead of NaN, which would
  // make the width invalid.
  const share = (100 * self.score) / Math.max(1, self.score + enemy.score);
  // Compared only when the baseline comes from the same week. Rounded like the present value, so
  // that decimals don't produce a change.
  const before = base.week === start ? Math.round(base.infection) : undefined;
  const rounds = `${amount(self.battle)} contre ${amount(enemy.battle)}`;
  return card(
    'war',
    esc(chapter),
    'wide',
    box(
      'duel-line',
      `<b>${esc(self.name)}</b>`,
      `<span class="bar" aria-hidden="true"><i style="width:${share}%"></i><i></i></span>`,
      `<b>${esc(enemy.name)}</b>`,
    ),
    stats(
      stat('Infection (%)', Math.round(self.infection), before, false, icon('war')),
      stat(`Confinement · ${self.name}`, self.score, undefined, true, vgIcon('own')),
      stat(`Rival · ${enemy.name}`, enemy.score, undefined, true, vgIcon('rival')),
      day >= SATURDAY && figure(`Guerre · ${self.name}`, rounds),
    ),
    text('', esc(status)),
    note(`Prochaine période du monde le ${longDate(nextAt)} (heure du jeu).`),
    lead('war', 'Varrows et missions'),
  );
}

/**
 * Key in the city's data, cell of the picture, and label. The constant types let the key index
 * both the city and its baseline.
 */
const STOCKS = [
  ['food', 12, 'Vivres'],
  ['metal', 13, 'Métal'],
  ['cores', 14, 'Noyaux'],
] as const;

/**
 * The city's figures are those of its last reading, which is why the note gives that time. Without
 * one, the card only invites the player to open the city.
 */
function city({ world, brief }: Briefed): string {
  const town = world?.city;
  const title = 'Réserves de la cité';
  const open = lead('city', 'Ouvrir la cité');
  if (!town) return card('city', title, '', text('', 'Ouvre ta cité pour retrouver tes réserves.'), open);
  const { base, gains } = brief;
  const stock = STOCKS.map(([kind, cell, name]) => {
    const value = `<dd>${amount(town[kind])}</dd><dt>${name}</dt>`;
    // A baseline without a city shows the stocks without any change.
    return box('', picture('ui-icons', 4, 4, cell), value, `<small>${change(town[kind], base.city?.[kind])}</small>`);
  });
  // Rounded up, so a work with 61 seconds left reads 2 min and one with 5 seconds does not read 0.
  const jobs = town.jobs.map(({ name, seconds }) => `${esc(name)} · ${Math.ceil(seconds / 60)} min`);
  const news = gains.map(({ name, level }) => item('', `${esc(name)} · niveau ${amount(level)}`));
  return card(
    'city',
    title,
    '',
    `<dl class="stock">${stock.join('')}</dl>`,
    text(
      '',
      jobs.length
        ? `<span class="muted">En cours · </span>${jobs.join(' · ')}`
        : 'Aucun chantier ni recherche en cours.',
    ),
    news.length > 0 && fold('brief-gains', 'Améliorations acquises', '', list('', news)),
    note(
      `Dernière lecture le ${longDate(town.at)}. `,
      'La ville actualise ses travaux à l’ouverture sur son horloge propre.',
    ),
    open,
  );
}

/**
 * Compares lands only within the same alliance; after a move the difference would mix two
 * alliances, so the former name is told instead.
 */
function alliance(s: Briefed): string {
  const { base, income } = s.brief;
  const own = s.social?.alliance;
  const name = own?.name ?? '';
  // Compared by name. Having none then and now counts as the same, since both are empty.
  const isSame = base.alliance === name;
  // The land count comes from the list of all alliances, not from the player's own entry; without
  // a match it is 0.
  const lands = s.social?.alliances.find(({ id }) => id === own?.id)?.lands ?? 0;
  const letters = unread(s);
  return card(
    'alliance',
    esc(name || 'Sans alliance mondiale'),
    '',
    !isSame && note(`Au relevé précédent · ${esc(base.alliance || 'aucune alliance')}`),
    stats(
      stat('Territoires collectifs', lands, isSame ? base.land : undefined),
      own && stat('Or de la trésorerie commune', own.gold),
    ),
    note(`Ta part des revenus territoriaux · ${amounts(income)}`),
    note(`Tes stocks du monde · ${amounts(s.social?.inventory ?? [])}`),
    lead('alliance', 'Alliance et partage'),
    lead('chat', `Discussions${letters ? ` · ${amount(letters)} non lus` : ''}`),
  );
}

/**
 * As many march reports as the card shows.
 */
const REPORTS = 4;

/**
 * Counts the player's own armies in the world, with a missing count as 0. The wounded and those in
 * care come from the city and read 0 without one.
 */
function detachments({ world, player, brief }: Briefed): string {
  const town = world?.city;
  const away = (world?.armies ?? []).filter((army) => army.player === player?.id);
  const mobilized = away.reduce((sum, { count }) => sum + (count ?? 0), 0);
  // Runs from the baseline itself, without the three-day limit of the news card, so older reports
  // may still be listed here.
  const news = (world?.reports ?? []).filter(({ at }) => at >= brief.base.at).slice(0, REPORTS);
  return card(
    'map',
    'Détachements',
    'half',
    stats(
      stat('Soldats disponibles', world?.available ?? 0),
      stat('Mobilisés dans le monde', mobilized),
      stat('Blessés en attente', town?.wounded ?? 0),
      stat('En soins', town?.healing ?? 0),
    ),
    list(
      '',
      news.map((report) => item('', esc(report.text))),
      note('Aucun nouveau rapport de marche dans les derniers relevés.'),
    ),
    town && note(`Dernière nouvelle de la cité · ${esc(town.last || 'aucune')}`),
    lead('map', 'Localiser les armées'),
    lead('battles', 'Rapports de siège'),
    town && '<button type="button" class="link next" data-city-reports>Rapports de la cité</button>',
  );
}

/**
 * The field is renamed paid, as its own name is that of this function. Gold and merit show their
 * change since the baseline; the level of the pass has none.
 */
function rewards({ player, brief, economy }: Briefed): string {
  const { base, rewards: paid } = brief;
  return card(
    'merit',
    'Récompenses personnelles',
    'half',
    stats(
      stat('Or du monde', player.gold, base.gold),
      stat('Mérite', player.merit, base.merit),
      stat('Niveau du passe', economy?.level ?? 0),
    ),
    note(`Guerres réglées avec récompense · ${amount(paid.n)}. Or déjà crédité · ${amount(paid.gold)}.`),
    lead('rank', 'Consulter le palmarès'),
    lead('guide', 'Guide d’Ise'),
  );
}

/**
 * A short form of figures that the ledger repeats with more detail, shown only while a briefing is
 * pending.
 */
function digest(s: Briefed): string {
  const { pending, base, gains } = s.brief;
  if (!pending) return '';
  const figures = [
    stat('Or du monde', s.player.gold, base.gold),
    stat('Soldats disponibles', s.world?.available ?? 0),
    stat('Améliorations de la cité', gains.length),
    stat('Messages non lus', unread(s)),
  ];
  return `<dl class="figures" aria-label="En bref">${figures.join('')}</dl>`;
}

/**
 * Puts the news before the frontier and the ledger last. The button that marks it as read sends
 * the revision of the briefing on display, so the order refers to what was actually shown.
 */
export function briefing(s: Briefed): string {
  const { base, revision } = s.brief;
  return box(
    'fit brief',
    head(s),
    box(
      'pad',
      missed(s),
      frontierSummary(s),
      text(
        'muted since',
        `Évolution depuis le ${longDate(base.at)} dans le monde. Les écarts de stock incluent gains et dépenses.`,
      ),
      digest(s),
      box('ledger', war(s), city(s), alliance(s), detachments(s), rewards(s)),
      order('brief.read', { baseline: revision }, 'Marquer ce bilan comme lu', 'btn read'),
      text(
        'muted since',
        'Fixe un nouveau point de comparaison pour ce personnage sur tous tes appareils. Tes gains sont déjà enregistrés.',
      ),
    ),
  );
}

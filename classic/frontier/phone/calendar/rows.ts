/*
 * Turns the phone's two snapshots, the shared view `v` and the seat's own `m`, into the plain data
 * that the calendar draws. `liveRows` gathers what is running and `nextRows` what will start, both
 * as `CalendarRow`s whose `left` is counted from the clock `v.time` or taken from the view.
 * Neither sorts nor filters by time, so the caller has to do both. `overlaps` is independent of
 * the clock: it collects the open objectives by goal and keeps the goals that several of them
 * share. All three only read the snapshots and build new rows on every call.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import type { SeatPrivate } from '../../engine/snapshots.ts';
import { WAVES } from '../../events/breach/tables.ts';
import { DUEL, MIN_HQ } from '../../events/freight/tables.ts';
import { DAY } from '../../ground/lookups.ts';
import { warOf } from '../../ground/sides.ts';
import { CAP, type CupTask, PERIOD, ROUNDS } from '../../missions/duel/tables.ts';
import {
  DAILY,
  EVENT_SECONDS,
  eventSteps,
  FESTIVALS,
  type GoalKind,
  GOALS,
  type Target,
  tierAt,
  TOP_TIER,
  WEEKLY,
} from '../../missions/journal/tables.ts';
import { boardLeft } from '../../missions/radar/tables.ts';
import { SEASON_MARGIN } from '../../territory/convoy/tables.ts';
import { coords } from '../kit/board.ts';
import type { Phone } from '../kit/phone.ts';
import { clock, label, n, t } from '../kit/text.ts';

/** What a festival or a cup round pays for: goal, points, and the units that they take. */
export type ScoringTask = readonly [kind: GoalKind, points: number, step?: number];

/** Whom a deadline concerns. */
export type Group = 'me' | 'guild' | 'both';

/** One deadline. Texts are markup. */
export interface CalendarRow {
  /**
   * Rows for `both` appear under the personal scope and the alliance scope alike.
   */
  group: Group;
  /** Play seconds. */
  left: number;
  /** The action of its button, and that action's id. */
  go: string;
  arg?: string | number;
  icon: string;
  tag: string;
  name: string;
  detail?: string;
  /** Progress; drawn from 0 to 1. */
  ratio?: number;
  /** Banner picture, 0 to 5. */
  pic?: number;
  /** A round to come, whose scoring actions can be previewed. */
  id?: string;
  tasks?: readonly ScoringTask[];
}

export type Source = 'contract' | 'event' | 'duel' | 'day' | 'week';

/** A goal that several objectives count at once. */
export interface OverlapRow {
  k: GoalKind;
  /** [progress, goal]; points a unit for `event`; [points, step] for `duel`. */
  sources: [source: Source, value: number | [number, number]][];
}

/** Rounds to come that the calendar lists. */
const ROUNDS_AHEAD = 3;
/**
 * Serves twice: as the `n` at which a piece counts as uncovered, and as the total the row measures
 * against. Two such pieces read 2 / 3.
 */
const RELIC_CELLS = 3;

/** "2 j 3:05:00" */
export function duration(seconds: number): string {
  // Whole days are split off first and the rest goes to `clock`: 93,784 s gives 1 day and 7,384 s,
  // so "1 d 2:03:04". Below one day the prefix is left out.
  const days = Math.floor(seconds / DAY);
  return (days ? `${days} ${t('j', 'd')} ` : '') + clock(seconds - days * DAY);
}

/**
 * French takes a decimal comma, so 0.5 reads "0,5 pts" there and "0.5 pts" in English.
 */
export const points = (value: number): string => `${t(String(value).replace('.', ','), String(value))} pts`;
export const fraction = (value: number, of: number): string => `${n(value)} / ${n(of)}`;

/**
 * A seat without an operations book counts as having no points.
 */
const festivalPoints = (m: SeatPrivate): number => m.operationsBook?.event.counts.points ?? 0;

/** The seat's entry in the cup, unless it scores for an alliance that the seat has left. */
const cupEntry = ({ duel, alliance }: SeatPrivate) => (duel.me?.team === alliance ? duel.me : undefined);

/**
 * Builds the excavation's row for both lists, since the end of the present site is also the moment
 * of the next one. The result is an empty or one-element array that callers can spread. `rest`
 * comes last and may override the common fields.
 */
function dig(phone: Phone, name: string, rest: Partial<CalendarRow> = {}): CalendarRow[] {
  const { excavation, alliance } = phone.m;
  // Compared with null and undefined rather than tested for truth, so that tile 0 remains a valid
  // site.
  if (!excavation || phone.v.digTile === null || phone.v.digTile === undefined) return [];
  const left = excavation.end - phone.v.time;
  const group = alliance ? 'both' : 'me';
  return [{ group, left, go: 'dgHome', icon: 'dig', tag: t('Monde', 'World'), name, ...rest }];
}

/** What runs now, in the order that decides between equal deadlines. */
export function liveRows(phone: Phone): CalendarRow[] {
  const { v, m } = phone;
  // Negative once the moment has passed. Such rows are still returned, and the timeline drops
  // them.
  const until = (end: number) => end - v.time;
  const world = t('Monde', 'World');
  const season = `${t('Saison', 'Season')} ${v.season}`;

  function excavation(): CalendarRow[] {
    const found = m.excavation?.pieces.filter((piece) => piece.n === RELIC_CELLS).length ?? 0;
    return dig(phone, `${t('Fouilles', 'Excavation')} · ${coords(phone, v.digTile)}`, {
      detail: `${t('Vestiges dégagés', 'Relics uncovered')} · ${fraction(found, RELIC_CELLS)}`,
      ratio: found / RELIC_CELLS,
    });
  }

  function festival(): CalendarRow {
    const score = festivalPoints(m);
    // The first threshold above the score is the next step. A score equal to a threshold has
    // reached it and moves on to the following one. Past the last threshold there is none, and the
    // row shows the bare points with a full meter.
    const step = eventSteps.find((threshold) => threshold > score);
    return {
      group: 'me',
      left: v.festival.left,
      go: 'msEvent',
      icon: 'torch',
      tag: t('Défi individuel', 'Personal event'),
      name: label(v.festival),
      detail: step ? `${fraction(score, step)} pts` : `${points(score)} ✓`,
      ratio: step ? score / step : 1,
      pic: inTurn(FESTIVALS, m.operationsBook?.event.id ?? v.festival.id).pic,
    };
  }

  function cup(): CalendarRow {
    const { round, rows, me } = m.duel;
    const scored = cupEntry(m)?.points ?? 0;
    const team = rows.find(({ id }) => id === m.alliance)?.points ?? 0;
    // Three cases in order: no alliance gives an invitation, an entry for another team means
    // waiting for the next round, and otherwise the scores are shown. A seat that has an alliance
    // but no entry yet falls into the last case with 0 points.
    const detail = !m.alliance
      ? t('Rejoindre une alliance', 'Join an alliance')
      : me && me.team !== m.alliance
        ? t('Participation au prochain duel', 'Join next round')
        : `${fraction(scored, CAP)} pts · ${t('Alliance', 'Alliance')} ${points(team)}`;
    // Rounds count from 0 and last `PERIOD` each, so round 0 ends at one `PERIOD` and round 4 at
    // five. Without an alliance the spread adds nothing, `ratio` stays undefined and no meter is
    // drawn.
    return {
      group: 'guild',
      left: until((round + 1) * PERIOD),
      go: 'duHome',
      icon: 'duel',
      tag: t('Duel des alliances', 'Alliance duel'),
      name: label(inTurn(ROUNDS, round)),
      detail,
      ...(m.alliance && { ratio: scored / CAP }),
    };
  }

  function contract(): CalendarRow[] {
    const job = m.operationsBook?.contract;
    if (!job) return [];
    return [
      {
        group: 'me',
        left: until(job.end),
        go: 'msContracts',
        icon: 'contract',
        tag: t('Contrat', 'Contract'),
        name: label(GOALS[job.kind]),
        detail: fraction(job.progress, job.goal),
        ratio: job.progress / job.goal,
      },
    ];
  }

  function radar(): CalendarRow[] {
    const { offers } = m.radarBoard;
    if (!offers.length) return [];
    const detail = `${t('Disponibles', 'Available')} · ${offers.length}`;
    const name = t('Signaux radar', 'Radar signals');
    // The seat's own record comes less often than the clock: by its count, rows that end together would change places.
    return [{ group: 'me', left: boardLeft(v.time), go: 'msRadar', icon: 'scanner', tag: world, name, detail }];
  }

  // Gives at most one row, for the most pressing state: a running fight, then a coming
  // interception, then the delivery, and only without a truck of its own the offers.
  function freight(): CalendarRow[] {
    const { freight: roads } = m;
    if (!roads) return [];
    const common = { group: 'me', icon: 'freight', tag: t('Transports', 'Freight') } as const;
    const truck = roads.trucks.find(({ id }) => id === roads.own);
    if (truck) {
      const detail = coords(phone, truck.tile);
      const { fight } = roads;
      if (fight) {
        const left = until(fight.start + DUEL);
        return [{ ...common, left, go: 'lgCargo', arg: fight.id, name: t('Duel en direct', 'Live duel'), detail }];
      }
      // A contact whose moment has passed no longer counts, and the row falls back to the
      // delivery.
      if (truck.contact !== null && truck.contact > v.time) {
        const name = t('Contact imminent', 'Incoming interception');
        return [{ ...common, left: until(truck.contact), go: 'ftQuick', name, detail }];
      }
      return [{ ...common, left: until(truck.end), go: 'ftQuick', name: t('Livraison', 'Delivery'), detail }];
    }
    if (m.buildings.hq < MIN_HQ || !roads.offers.length) return [];
    // The deadline of this row is the renewal of the offers. The wait until the next departure
    // appears only in the detail.
    const wait = until(roads.ready);
    const detail =
      wait > 0 ? `${t('Départ dans ', 'Depart in ')}${clock(wait)}` : t('Choisir un camion', 'Choose a truck');
    const name = t('Offres de livraison', 'Delivery offers');
    return [{ ...common, left: until(roads.refreshAt), go: 'ftQuick', name, detail }];
  }

  function titan(): CalendarRow[] {
    const giant = v.titan;
    if (!giant?.active) return [];
    const { left, hp, max } = giant;
    const detail = `${fraction(hp, max)} ${t('PV', 'HP')}`;
    const name = label(giant);
    return [{ group: 'both', left, go: 'msTitan', icon: 'titan', tag: world, name, detail, ratio: hp / max }];
  }

  function isles(): CalendarRow[] {
    const { storm } = v;
    // The result phase has no deadline to show. The lobby and the match both count down to
    // `storm.end` and differ only in tag and detail.
    if (!storm || storm.phase === 'result') return [];
    const lobby = storm.phase === 'lobby';
    return [
      {
        group: 'both',
        left: until(storm.end),
        go: 'twStorm',
        icon: 'isles',
        tag: lobby ? t('Ouverture des îles', 'Islands open') : t('Match en cours', 'Live match'),
        name: t('Les Îles de l’Orage', 'Storm Isles'),
        detail: lobby
          ? m.storm.joined
            ? t('Inscrit', 'Joined')
            : t('Rejoindre', 'Join')
          : storm.scores.map((score) => n(score)).join(' / '),
      },
    ];
  }

  function breach(): CalendarRow[] {
    const { live } = m.breach;
    if (!live) return [];
    const name = t('Défense de la brèche', 'Breach defense');
    const detail = `${t('Vague ', 'Wave ')}${live.wave}/${WAVES}`;
    return [{ group: 'both', left: until(live.end), go: 'bdHome', icon: 'breach', tag: world, name, detail }];
  }

  function territory(): CalendarRow[] {
    const { convoy, wars } = v.tarrowen;
    const rows: CalendarRow[] = [];
    if (convoy) {
      const name = `${t('Convoi vers ', 'Convoy to ')}${coords(phone, convoy.tile)}`;
      rows.push({ group: 'guild', left: until(convoy.end), go: 'twConvoy', icon: 'convoy', tag: world, name });
    }
    // Looked up only for a seat with an alliance, whose id `warOf` needs.
    const war = m.alliance ? warOf(wars, m.alliance) : undefined;
    if (war) {
      const name = t('Guerre d’alliance', 'Alliance war');
      rows.push({ group: 'guild', left: until(war.end), go: 'twWorld', icon: 'castle', tag: world, name });
    }
    return rows;
  }

  // Only groups that are still forming have a departure ahead. The test for an alliance comes
  // before the comparison because two null values would otherwise match.
  const groups = (): CalendarRow[] =>
    v.rallies
      .filter(({ group, phase, alliance }) => group && phase === 'forming' && m.alliance && alliance === m.alliance)
      .map(({ end, tile }) => ({
        group: 'guild',
        left: until(end),
        go: 'stronghold',
        arg: tile,
        icon: 'troops',
        tag: t('Départ du groupe', 'Rally departure'),
        name: coords(phone, tile),
        detail: t('Voir les participants', 'View participants'),
      }));

  function council(): CalendarRow[] {
    // The empty object lets a seat without `command` pass through with all three parts undefined,
    // which yields no rows.
    const { front, boost, handover } = m.command ?? {};
    const row = (name: string, left: number, detail = ''): CalendarRow => ({
      group: 'guild',
      left,
      go: 'twCommand',
      icon: 'council',
      tag: t('Conseil', 'Council'),
      name,
      detail,
    });
    const rows: CalendarRow[] = [];
    if (front) {
      // A post counts as assigned when its `id` is set. With 2 of 5 taken the text starts with 2 /
      // 5.
      const held = front.posts.filter(({ id }) => id).length;
      const posts = `${fraction(held, front.posts.length)} ${t('postes attribués', 'posts assigned')}`;
      const name = t('Objectif commun', 'Shared objective');
      rows.push(row(name, until(front.end), `${coords(phone, front.tile)} · ${posts}`));
    }
    if (boost) rows.push(row(t('Bonus de ville', 'City bonus'), until(boost.end), coords(phone, boost.tile)));
    if (handover) rows.push(row(t('Passation', 'Leadership transfer'), until(handover.end)));
    return rows;
  }

  function seasonEnd(): CalendarRow[] {
    const tier = tierAt(m.operationsBook?.track.points ?? 0);
    const track: CalendarRow = {
      group: 'me',
      left: v.left,
      go: 'msSeason',
      icon: 'pass',
      tag: season,
      name: t('Parcours de saison', 'Season track'),
      detail: `${tier} / ${TOP_TIER}`,
      ratio: tier / TOP_TIER,
    };
    // Both season rows share the deadline `v.left`. The standings are added only for members of an
    // alliance.
    if (!m.alliance) return [track];
    const { objective } = m.tarrowen;
    const standings: CalendarRow = {
      group: 'guild',
      left: v.left,
      go: 'twWorld',
      icon: 'castle',
      tag: season,
      name: t('Tarrowen du monde', 'World tarrowen'),
      detail:
        objective === null
          ? t('Voir le classement', 'View standings')
          : `${t('Objectif ', 'Target ')}${coords(phone, objective)}`,
    };
    return [track, standings];
  }

  // The timeline's sort is stable, so this order survives between rows with the same `left`.
  // Moving an entry can change which of them becomes the banner.
  return [
    ...excavation(),
    festival(),
    cup(),
    ...contract(),
    ...radar(),
    ...freight(),
    ...titan(),
    ...isles(),
    ...breach(),
    ...territory(),
    ...groups(),
    ...council(),
    ...seasonEnd(),
  ];
}

/** What comes next. */
export function nextRows(phone: Phone): CalendarRow[] {
  const { v, m } = phone;
  const world = t('Monde', 'World');
  const until = (end: number) => end - v.time;

  function rounds(): CalendarRow[] {
    const rows: CalendarRow[] = [];
    const event = m.operationsBook?.event.id ?? v.festival.id;
    const length = (seconds: number) => `${t('Durée', 'Duration')} · ${clock(seconds)}`;
    // Starts at 1 because round 0 of this count is the one running now, which `liveRows` lists.
    for (let i = 1; i <= ROUNDS_AHEAD; i++) {
      const festival = inTurn(FESTIVALS, event + i);
      // The next festival starts when the present one ends, so the first has no extra wait, the
      // second waits one `EVENT_SECONDS` more and the third two.
      rows.push({
        group: 'me',
        left: v.festival.left + (i - 1) * EVENT_SECONDS,
        id: `f${event + i}`,
        go: '',
        icon: 'gift',
        tag: t('Défi individuel', 'Personal event'),
        name: label(festival),
        detail: length(EVENT_SECONDS),
        pic: festival.pic,
        tasks: Object.entries(festival.points) as [GoalKind, number][],
      });
      const discipline = inTurn(ROUNDS, m.duel.round + i);
      // With round 4 running, `i` = 1 gives id `d5` and a start at five `PERIOD`s, the moment at
      // which round 4 ends. The prefixes `d` and `f` keep cup and festival ids apart, because one
      // `preview` field holds either. `go` is empty since a row with an id opens its preview
      // instead.
      rows.push({
        group: 'guild',
        left: until((m.duel.round + i) * PERIOD),
        id: `d${m.duel.round + i}`,
        go: '',
        icon: 'alliance',
        tag: t('Duel des alliances', 'Alliance duel'),
        name: label(discipline),
        detail: length(PERIOD),
        tasks: discipline.tasks,
      });
    }
    return rows;
  }

  const rows = [...dig(phone, t('Nouveau site de fouilles', 'New excavation site')), ...rounds()];
  const add = (group: Group, left: number, go: string, icon: string, tag: string, name: string) =>
    rows.push({ group, left, go, icon, tag, name });

  if (m.freight && m.buildings.hq >= MIN_HQ) {
    const name = t('Nouvelles offres', 'New offers');
    add('me', until(m.freight.refreshAt), 'ftHome', 'freight', t('Transports', 'Freight'), name);
  }
  // Asks for the building rather than for open signals, so the next board is announced even when
  // the present one is used up.
  if (m.buildings.radar >= 1) {
    add('me', boardLeft(v.time), 'msRadar', 'scanner', world, t('Nouveaux signaux', 'New signals'));
  }
  const departure = until(v.tarrowen.nextConvoy);
  // A departure is listed only if no convoy is under way and more than `SEASON_MARGIN` of the
  // season would remain after it.
  if (!v.tarrowen.convoy && departure + SEASON_MARGIN < v.left) {
    add('guild', departure, 'twConvoy', 'convoy', world, t('Départ du convoi', 'Convoy departure'));
  }
  if (v.titan && !v.titan.active) {
    add('both', v.titan.left, 'msTitan', 'titan', world, t('Retour du colosse', 'World boss returns'));
  }
  // The season's end enters this list only when it is no further away than the festivals listed
  // above.
  if (v.left <= ROUNDS_AHEAD * EVENT_SECONDS) {
    const tag = `${t('Saison', 'Season')} ${v.season}`;
    add('both', v.left, 'season', 'season', tag, t('Nouvelle saison', 'New season'));
  }
  return rows;
}

/** Goals that at least two open objectives count, most objectives first. */
export function overlaps(m: SeatPrivate): OverlapRow[] {
  const rows: OverlapRow[] = [];
  // Adds a source to the goal's row, or opens a row at its first mention. Kinds missing from
  // `GOALS` are skipped, because their name and destination are later read from that table.
  const add = (kind: GoalKind, ...source: OverlapRow['sources'][number]) => {
    if (!Object.hasOwn(GOALS, kind)) return;
    const row = rows.find(({ k }) => k === kind);
    if (row) row.sources.push(source);
    else rows.push({ k: kind, sources: [source] });
  };
  const book = m.operationsBook;
  const { duel } = m;

  if (book?.contract) add(book.contract.kind, 'contract', [book.contract.progress, book.contract.goal]);
  // The festival stays open until its last step is reached. A score equal to that step already
  // closes it.
  if (book && festivalPoints(m) < eventSteps.at(-1)!) {
    const { points } = inTurn(FESTIVALS, book.event.id);
    for (const [kind, worth] of Object.entries(points)) add(kind as GoalKind, 'event', worth);
  }
  const entry = cupEntry(m);
  // The duel counts for a seat that has no entry yet or one for its present alliance, and only
  // below `CAP`. An entry for a former alliance closes it until the next round.
  if (m.alliance && (!duel.me || entry) && (entry?.points ?? 0) < CAP) {
    const tasks: readonly CupTask[] = inTurn(ROUNDS, duel.round).tasks;
    // A boosted entry earns double, so a task worth 16 is listed with 32. A task without a step
    // pays for each unit.
    for (const [kind, worth, step = 1] of tasks) add(kind, 'duel', [entry?.boost ? worth * 2 : worth, step]);
  }
  if (book) {
    const addOpen = (source: 'day' | 'week', goals: readonly Target[]) => {
      for (const [kind, target] of goals) {
        // A goal that has not been counted yet is absent from `counts` and stands at 0.
        const count = book[source].counts[kind] ?? 0;
        if (count < target) add(kind, source, [count, target]);
      }
    };
    addOpen('day', DAILY);
    addOpen('week', WEEKLY);
  }
  // The sort is stable too: goals with equally many sources keep the order in which they were
  // first added, from contract and festival to duel, day and week.
  return rows.filter(({ sources }) => sources.length > 1).sort((a, b) => b.sources.length - a.sources.length);
}

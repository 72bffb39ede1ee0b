/** The forecast board of the outbreak, in the map's panel of its sites: try an order for free, then give it. */
import { HOUR } from '../../shared/milliseconds.ts';
import { spelled } from '../../shared/typography.ts';
import { amount, esc, scene } from '../kit/markup.ts';
import { type Attributes, attributes, box, link, note, text } from '../kit/pieces.ts';
import type { Outbreak, OutbreakSite, WarAction, WarState } from '../snapshot.ts';
import { count } from '../frame/gain.ts';
import type { Send } from '../shell/sync.ts';
import { servesElsewhere } from '../war/tables.ts';
import type { ForecastDraft } from '../world/choices.ts';
import { remaining } from '../ground/position.ts';
import type { Listen } from '../world/map/life.ts';
import { localPct, reliefName, stage, stageName, stages } from './names.ts';
import {
  ballot,
  capital,
  CAPITAL_GROWTH,
  CONTAGIOUS,
  COOPERATION,
  FINAL,
  forecast,
  GROWTH,
  ids,
  mandate,
  mine,
  neighbours,
  type OutbreakTrial,
  PASSED_ON,
  RELIEF,
  RELIEF_PAY,
  RELIEF_WAVE,
  SHIELDED,
  type SpreadSite,
  village,
  WAVE,
} from './rules.ts';

/**
 * A draft after `normalize`: site and number of waves are set, so the painting functions read them
 * without checks.
 */
type Draft = Required<Pick<ForecastDraft, 'id' | 'steps'>> & ForecastDraft;

/**
 * Days count from Monday as 1.
 */
const WEDNESDAY = 3;
/**
 * Site ids number the cells of a grid row by row, so the site below has an id 25 higher and the
 * one to the right 1 higher.
 */
const COLUMNS = 25;
/** A healed site's number runs so long, ms. */
const HEALING = 900;
/**
 * Levels are fractions, and subtracting two forecasts can leave a tiny remainder; anything smaller
 * than this counts as no change.
 */
const NEGLIGIBLE = 1e-9;
/**
 * The position in this list is the job's number: `jobOf`, a site's `links` and the last order's
 * `kind` all index by it, so the order of the entries must stay.
 */
const JOBS = [
  { name: 'Baliser', effect: 'Bloque les sorties à la prochaine vague.', cell: 10 },
  { name: 'Traiter', effect: 'Réduit fortement le foyer dès maintenant.', cell: 6 },
  { name: 'Ravitailler', effect: `Bloque les arrivées pendant ${spelled(SHIELDED)} vagues.`, cell: 7 },
];

/** What one painting of the board shows. */
interface Board {
  w: WarState;
  o: Outbreak;
  d: Draft;
  orders: WarAction[];
  /**
   * Two runs over the same waves, one with the order and one without; their lists of sites are
   * compared index by index.
   */
  trial: OutbreakTrial;
  /**
   * True once a job is chosen, job 0 included. Code that reads `d.kind!` runs only when this is
   * set.
   */
  tried: boolean;
  icon: (cell: number) => string;
  now: number;
}

/**
 * Slots wrap around the three jobs: slot 4 is job 1, since 4 % 3 = 1.
 */
const jobOf = ({ data }: WarAction): number => Number(data.slot) % JOBS.length;

/**
 * Without a next wave the outbreak is over and there is nothing to order, whatever actions the
 * state still lists.
 */
const available = ({ actions, outbreak }: WarState): WarAction[] =>
  outbreak?.nextAt ? actions.filter(({ data }) => data.kind === 'event') : [];

const isChange = (d: number): boolean => Math.abs(d) >= NEGLIGIBLE;

/**
 * Gives an empty string for no change, which callers use to leave the mark out. A change below
 * 0.05 would round to 0, so it is shown as less than 0,1; −2.5 becomes "−2,5". The result is
 * already escaped for markup.
 */
function difference(d: number): string {
  if (!isChange(d)) return '';
  return `${d < 0 ? '−' : '+'}${Math.abs(d) < 0.05 ? '&lt;0,1' : amount(Math.abs(d))}`;
}

/**
 * `mandate` names the leading site by its id; any answer that is neither of the two candidates
 * reads as a tie.
 */
const majority = (s: { mine: number; village: number }): string =>
  ({ [mine]: 'Convoi', [village]: 'Refuge' })[mandate(s)] ?? 'Égalité';

/** A control of the board, by its key; `pressed` belongs to those that choose. */
function control(key: string, look: string, inside: string, pressed?: boolean, more: Attributes = {}): string {
  // The key serves twice: as the id by which `paint` finds the control again to focus it, and as
  // `data-ob`, which the click listener splits at the dash into option and value.
  const own = { id: `ob-${key}`, 'data-ob': key, 'aria-pressed': pressed?.toString(), ...more };
  return `<button type="button" class="${look}"${attributes(own)}>${inside}</button>`;
}

/** The waves ahead that can be looked at. */
function horizons({ nextAt, wave }: Outbreak): { steps: number; name: string }[] {
  if (!nextAt) return [];
  const left = FINAL - wave;
  // Candidates are the next two waves, the first one after the relief wave, and the last. The set
  // drops those that coincide and the filter those already past: with one wave left, just 1
  // remains.
  const steps = [...new Set([1, 2, RELIEF_WAVE + 1 - wave, left])].filter((n) => n >= 1 && n <= left);
  // The test for 2 comes first, so a last wave that is one step away is called "Vague +1" and not
  // "Fin".
  return steps.map((n) => ({ steps: n, name: n <= 2 ? `Vague +${n}` : n === left ? 'Fin' : 'Jeudi' }));
}

/** Keeps the draft possible: what was planned on an older outbreak is dropped, never sent. */
function normalize(d: ForecastDraft, w: WarState): Draft {
  // Changes the caller's draft in place and returns the same object, so what is corrected here
  // holds for later clicks and paints too.
  const o = w.outbreak!;
  if (!ids.includes(d.id!)) d.id = o.target;
  // A horizon that has passed falls back to the next wave. Once the outbreak is over the list is
  // empty and the value becomes 0, which the rest of the board reads as "show the result".
  if (!horizons(o).some(({ steps }) => steps === d.steps)) d.steps = o.nextAt ? 1 : 0;
  const isTrying = d.kind !== undefined && d.kind !== null;
  // A trial holds for one revision and needs an order of its job that can still be given.
  // Otherwise the job is cleared, and `changed` makes the left column say so.
  if (isTrying && (d.revision !== o.revision || !available(w).some((order) => jobOf(order) === d.kind))) {
    d.kind = null;
    d.changed = true;
  }
  // Must follow the comparison above; set earlier, it would hide that the outbreak has moved on.
  d.revision = o.revision;
  return d as Draft;
}

// Diagram -------------------------------------------------------------------------------------------------------------

const place = (id: number): { column: number; row: number } => ({
  column: (id % COLUMNS) - 10,
  row: Math.floor(id / COLUMNS) - 7,
});

function tile({ d }: Board, without: SpreadSite, planned: SpreadSite): string {
  const { id, level } = planned;
  // Sites take the odd lines of the style grid and leave the even ones to the connections. An id
  // of 212 gives column 2 and row 1, hence grid row 1 and grid column 3.
  const { column, row } = place(id);
  // Positive when the order leaves this site worse off than doing nothing.
  const change = level - without.level;
  const words = difference(change);
  const chip = words && `<em${change > 0 ? ' class="worse"' : ''}>${words}</em>`;
  // The tile shows a rounded level, while the spoken label gives it to a tenth and adds the name
  // and the band.
  const spoken = [`${reliefName(id)} · ${id}`, localPct(level), stageName(level), words && `écart de ${words} points`];
  return control(
    `site-${id}`,
    `ob-tile ob-b${stage(level)} b${stage(level)}`,
    `<small>${id}${chip}</small><b>${Math.round(level)}%</b>`,
    id === d.id,
    {
      'aria-label': spoken.filter(Boolean).join(', '),
      style: `grid-area:${2 * row - 1}/${2 * column - 1}`,
    },
  );
}

/**
 * Index 0 points from the lower id to the higher, 1 back, and 2 both ways.
 */
const ARROWS = { h: ['→', '←', '↔'], v: ['↓', '↑', '↕'] } as const;

type Edges = OutbreakTrial['without']['edges'];
/**
 * Edges have a direction, so the order of `a` and `b` matters.
 */
const has = (edges: Edges, a: number, b: number): boolean =>
  edges.some(([source, target]) => source === a && target === b);

/** What flows between two sites in the last wave shown, and what the order avoids there. */
function connection({ trial }: Board, a: number, b: number): string {
  const { column, row } = place(a);
  // Callers pass the lower id first, so `b` is either the cell to the right or the one below.
  const way = b === a + 1 ? 'h' : 'v';
  // The even line between the two tiles: for 212 and 213, in grid columns 3 and 5, this is column
  // 4.
  const area = way === 'h' ? `${2 * row - 1}/${2 * column}` : `${2 * row}/${2 * column - 1}`;
  const forward = has(trial.withOrder.edges, a, b);
  const back = has(trial.withOrder.edges, b, a);
  // A flow counts as avoided only if it exists without the order and none is left in either
  // direction with it. If one direction remains, its arrow is drawn instead.
  const isCut = !forward && !back && (has(trial.without.edges, a, b) || has(trial.without.edges, b, a));
  const sign = forward || back ? ARROWS[way][forward && back ? 2 : back ? 1 : 0] : isCut ? '×' : '';
  const look = ['ob-line', `ob-${way}`, isCut && 'ob-cut', !sign && 'open'].filter(Boolean).join(' ');
  return `<span class="${look}" style="grid-area:${area}" aria-hidden="true">${sign}</span>`;
}

/**
 * The filter draws a pair that is listed from both ends once, and hands over the left or upper
 * site first, as `connection` expects.
 */
const connections = (board: Board): string =>
  ids.flatMap((a) => neighbours[a]!.filter((b) => a < b).map((b) => connection(board, a, b))).join('');

function diagram(board: Board): string {
  const { w, o, d, trial, tried } = board;
  const legend = tried ? 'Avec ordre' : d.steps ? 'Sans ordre' : 'Résultat';
  // Pairs the two forecasts by index, so both must list the sites in the same order.
  const tiles = trial.withOrder.state.sites.map((site, i) => tile(board, trial.without.state.sites[i]!, site));
  return [
    '<div class="ob-grid" role="group" aria-label="Foyers reliés. Choisis un secteur.">',
    text('ob-help', `<b>${legend}</b>`, tried ? 'Écart en points' : 'Infection locale'),
    text('ob-help r', '<b>→ Propagation</b>', tried ? '× Flux évité' : 'à cette vague'),
    connections(board),
    ...tiles,
    w.day === WEDNESDAY ? control('ballot', 'ob-more ob-vote', `Vote ↓<br>${o.mine} / ${o.village}`) : '',
    control('details', 'ob-more r', tried ? 'Mon ordre ↓' : 'Détails ↓'),
    '</div>',
  ].join('');
}

// Left column ---------------------------------------------------------------------------------------------------------

const title = (...words: string[]): string => text('ob-title', ...words);

/** Told at once to those who listen; the first one can take the focus. */
const warning = (words: string, id?: string): string =>
  `<p class="ob-warning"${attributes({ id, role: 'status', tabindex: id && -1 })}>${words}</p>`;

function jobs({ w, d, orders, icon }: Board, site: OutbreakSite): string {
  // With no orders left, the reason is either service in another world or that the day's
  // operations are used up. After the last wave neither matters, and the line is left out.
  if (!orders.length) {
    const why = w.elsewhere && esc(servesElsewhere(w.elsewhere));
    const words = why || 'Tes opérations des Varrows sont utilisées pour aujourd’hui.';
    return d.steps ? text('ob-title ob-spent', words) : '';
  }
  const buttons = orders.map((order) => {
    const kind = jobOf(order);
    const { name, cell } = JOBS[kind]!;
    const linked = site.links[kind] ? '<small>Coopération</small>' : '';
    return control(`job-${kind}`, 'btn', `${icon(cell)}<span>${name}${linked}</span>`, d.kind === kind);
  });
  return (
    title(`Essai gratuit · ${site.id} à ${localPct(site.exact)} · ${orders.length} / 3 ordres`) +
    box('ob-jobs', ...buttons)
  );
}

function horizonTitle({ o, d, now }: Board): string {
  if (!d.steps) return title('Bilan final');
  // `nextAt` is when the first wave ahead comes, so one step adds nothing and three steps add two
  // wave lengths.
  const end = o.nextAt + (d.steps - 1) * WAVE;
  const left = `<time data-wm-until="${end}">${remaining(end, now)}</time>`;
  return title(`Vague ${o.wave + d.steps} / ${FINAL} · dans ${left}`);
}

function leftColumn(board: Board, site: OutbreakSite): string {
  const { o, d } = board;
  const steps = horizons(o).map((horizon) =>
    control(`step-${horizon.steps}`, '', horizon.name, horizon.steps === d.steps),
  );
  // The first warning carries an id because `commit` moves the keyboard to it when an order got no
  // answer.
  return box(
    'ob-left',
    d.unconfirmed &&
      warning(
        'Ordre non confirmé. Vérifie le dernier ordre et les opérations restantes avant de recommencer.',
        'ob-check',
      ),
    d.changed && warning('Situation modifiée. Choisis à nouveau ton ordre.'),
    jobs(board, site),
    d.steps > 0 && box('tabs ob-steps', ...steps),
    horizonTitle(board),
    diagram(board),
    note(
      d.steps
        ? 'Touche un secteur. Prévision si personne d’autre n’agit.'
        : 'Fin du confinement. Les opérations reprennent lundi.',
    ),
  );
}

// Right column --------------------------------------------------------------------------------------------------------

function selection({ w, o }: Board, site: OutbreakSite): string {
  const { id, exact } = site;
  // Other sites already have their number in the name, "Secteur 12", so it is added just for the
  // three with names of their own.
  const name = [mine, village, capital].includes(id) ? `${reliefName(id)} · ${id}` : reliefName(id);
  const notes = [
    site.sealed && `Sorties bloquées pour ${site.sealEnd - o.wave} vague.`,
    site.shield && `Arrivées bloquées pour ${site.shieldEnd - o.wave} vague(s).`,
    id === o.choice && 'Secours prioritaires.',
    w.day === 1 && id === o.previous && 'Bonus des rescapés.',
  ].filter(Boolean);
  const state = `Actuel ${localPct(exact)} · ${stageName(exact)}`;
  // The negative tabindex lets the "details" control focus this heading by script without making
  // it a tab stop. `paint` also reads it out.
  return `<h2 id="ob-selection" tabindex="-1">${name}</h2>` + note([state, notes.join(' ')].filter(Boolean).join('. '));
}

/** What the order does at once. */
function effects({ d, trial }: Board, site: OutbreakSite): string[] {
  const { name, effect } = JOBS[d.kind!]!;
  const change = `${localPct(site.exact)} → ${localPct(trial.withOrder.immediate)}`;
  const linked = `<b class="gain">Coopération avec un autre commandant. Soin renforcé et +${COOPERATION} % sur la réduction mondiale.</b>`;
  return [`<b>${name} · ${change} immédiatement</b>`, effect, ...(site.links[d.kind!] ? [linked] : [])];
}

/** Where the site stands after the waves that are looked at. */
function outlook({ o, d, trial, tried }: Board): string {
  const levelIn = ({ state }: OutbreakTrial['without']): number => state.sites.find(({ id }) => id === d.id)!.level;
  const level = levelIn(trial.withOrder);
  // Undefined in the highest band, and then no threshold is named. A level of 30 is in band 2, so
  // the next entry starts at 40.
  const next = stages[stage(level) + 1];
  const compared = tried ? `${localPct(levelIn(trial.without))} sans ordre → ` : '';
  const limit = next ? `Prochain seuil à ${next[0]} %.` : '';
  return `Vague ${o.wave + d.steps} · ${compared}${localPct(level)} · ${stageName(level)}. ${limit}`;
}

/** What the order changes elsewhere, and its vote. */
function consequences({ trial }: Board): string {
  const { without, withOrder, priority } = trial;
  const changes = withOrder.state.sites.map(({ level }, i) => level - without.state.sites[i]!.level);
  // Negative changes are improvements. Rounding remainders are kept out of both counts.
  const affected = changes.filter((change) => change < -NEGLIGIBLE).length;
  const worse = changes.filter((change) => change > NEGLIGIBLE).length;
  const better = affected
    ? `${affected} foyer${affected > 1 ? 's moins infectés' : ' moins infecté'}`
    : 'Aucune baisse locale à cette vague';
  const loss = worse ? ` <strong class="loss">${worse} en hausse.</strong>` : '';
  // The forecast with the order already includes its vote, so the majority named here is the one
  // after it.
  const vote = priority
    ? ` Ce geste vote pour ${reliefName(priority)}. ${majority(withOrder.state)} après ce vote.`
    : '';
  return `${better}.${loss}${vote}`;
}

function readout(board: Board, site: OutbreakSite): string {
  const { d, tried } = board;
  // Effects and consequences need a chosen job, the outlook needs a wave ahead; after the outbreak
  // with nothing tried, the readout stays empty.
  const lines = [
    ...(tried ? effects(board, site) : []),
    ...(d.steps ? [outlook(board)] : []),
    ...(tried ? [consequences(board)] : []),
  ];
  const limit = d.steps ? `<small class="muted">Transmission à partir de ${CONTAGIOUS} %.</small>` : '';
  return `<div id="ob-readout">${lines.map((line) => text('', line)).join(' ')}${limit}</div>`;
}

function confirmation({ d, trial, tried }: Board): string {
  if (!tried) return '';
  const words = `Confirmer · ${JOBS[d.kind!]!.name} le ${d.id}${trial.priority ? ' et voter' : ''}`;
  const inside = `<span>${words}</span><small>1 opération des Varrows</small>`;
  return (
    box('ob-commit', control('commit', 'go', inside, undefined, { disabled: d.pending })) +
    control('cancel', 'btn', 'Revenir sans ordre')
  );
}

function ownVote({ vote }: Outbreak, day: number): string {
  if (vote) return `Ton vote · ${reliefName(vote)}`;
  return day === WEDNESDAY
    ? `Ton premier ordre sur le ${mine} ou le ${village} compte comme vote.`
    : 'Tu n’as pas voté.';
}

function votes({ w, o, d, trial }: Board): string {
  // Before Wednesday there is nothing to count, so the section just explains the vote. On Monday
  // it also names the site that earlier relief strengthens, where 0 means there is none.
  if (w.day < WEDNESDAY) {
    const saved = w.day === 1 && o.previous > 0;
    return note(
      `Mercredi, interviens au convoi (${mine}) ou au refuge (${village}) pour voter.`,
      saved && ` Les rescapés renforcent aujourd’hui le secteur ${esc(o.previous)}.`,
    );
  }
  const { state } = trial.withOrder;
  // The tally after the order is shown just for the site it votes for: 4 before and 5 after reads
  // "4 → 5" there, and plain "4" when the order brings no vote.
  const counted = (site: number, before: number, after: number): string =>
    `${before}${trial.priority === site ? ` → ${after}` : ''}`;
  // Pressing a candidate selects its site on the board; it sends nothing. The vote itself goes
  // along with an order.
  const candidate = (site: number, name: string, pay: string, cell: number, up: number): string =>
    control(
      `vote-${site}`,
      '',
      `${scene('signals', cell, up)}<b>${name}</b><small>${site} · ${pay}</small>`,
      d.id === site,
    );
  return [
    '<h3>Secours du mercredi</h3>',
    box(
      'vote',
      candidate(mine, `Convoi · ${counted(mine, o.mine, state.mine)}`, `+${RELIEF_PAY} or`, 1, 34),
      candidate(village, `Refuge · ${counted(village, o.village, state.village)}`, `+${RELIEF_PAY} mérite`, 2, 24),
    ),
    text('', ownVote(o, w.day)),
    note(
      `${w.day === WEDNESDAY ? 'Projection' : 'Résultat'} · ${majority(state)}. `,
      `Le secteur majoritaire perd ${RELIEF} points par vague dès jeudi. Il donne une prime à la réparation du dimanche et un bonus de soin lundi. En cas d’égalité, aucun avantage.`,
    ),
  ].join('');
}

function results({ o }: Board): string {
  const { last, sites, nextAt } = o;
  if (!last) return '';
  const site = sites.find(({ id }) => id === last.sector);
  // Blocked exits and arrivals matter while another wave is to come, so they are dropped once
  // `nextAt` is empty.
  const parts = [
    `${localPct(last.before)} → ${localPct(last.after)}`,
    last.priority && `Vote pour ${reliefName(last.priority)}`,
    last.linked && 'Coopération active',
    nextAt && site?.sealed && 'Sorties bloquées',
    nextAt && site?.shield && 'Arrivées bloquées',
  ].filter(Boolean);
  const name = `<b>Dernier ordre exécuté · ${JOBS[last.kind]?.name ?? ''} · ${esc(last.sector)}</b>`;
  return `<div class="ok ob-result" id="ob-result" role="status" tabindex="-1">${name}<br>${parts.join(' · ')}</div>`;
}

/** A site's levels without and with the order. */
interface Compared {
  id: number;
  /**
   * The level now, before any of the waves looked at.
   */
  exact: number;
  without: number;
  planned: number;
  /**
   * `planned` minus `without`: 35 against 42 gives −7, a gain.
   */
  change: number;
}

function compared({ trial }: Board, { id, exact, without, planned, change }: Compared): string {
  const [before, after] = [stageName(without), stageName(planned)];
  // Taken from the forecast with the order, so a source that the order cuts off is not listed.
  const sources = trial.withOrder.edges.filter(([, target]) => target === id).map(([source]) => source);
  const from = sources.length ? ` · reçoit de ${sources.join(' et ')}` : '';
  const levels = [exact, without, planned].map((level) => `<td>${amount(level)}</td>`).join('');
  const gain = `<td class="${change > 0 ? 'loss' : 'gain'}">${difference(change) || '—'}</td>`;
  const bands = before === after ? after : `${before} → ${after}`;
  return `<tr><th scope="row">${id}</th>${levels}${gain}</tr><tr><td colspan="5">${bands}${from}</td></tr>`;
}

/**
 * In the order of the cells that `compared` writes; its second row spans all five.
 */
const COLUMN_NAMES = ['Lieu', 'Actuel', 'Sans', 'Prévu', 'Écart'];

/** The chosen site, its neighbours, and whatever else the order changes. */
function comparison(board: Board): string {
  const { o, d, trial } = board;
  if (!d.steps) return '';
  const near = neighbours[d.id]!;
  // The site list and both forecasts are matched by index here as well.
  const rows = o.sites.map(({ id, exact }, i): Compared => {
    const without = trial.without.state.sites[i]!.level;
    const planned = trial.withOrder.state.sites[i]!.level;
    return { id, exact, without, planned, change: planned - without };
  });
  const group = ({ id }: { id: number }): number => (id === d.id ? 0 : near.includes(id) ? 1 : 2);
  // The chosen site and its neighbours are listed even when unchanged, distant sites only if the
  // order affects them. Sorting is stable, so sites keep their order within each group.
  const shown = rows.filter((row) => group(row) < 2 || isChange(row.change)).sort((a, b) => group(a) - group(b));
  return [
    '<table class="ob-table"><caption>Secteur, voisins et autres écarts · %</caption>',
    `<thead><tr>${COLUMN_NAMES.map((name) => `<th>${name}</th>`).join('')}</tr></thead>`,
    `<tbody>${shown.map((row) => compared(board, row)).join('')}</tbody></table>`,
  ].join('');
}

/**
 * The figures come from the constants that the board imports from its rules, so these sentences
 * follow when a constant changes. Day names and the last two paragraphs are fixed text.
 */
const RULES = [
  `Chaque vague dure ${WAVE / HOUR} heures. Dès ${CONTAGIOUS} %, un foyer peut transmettre ${PASSED_ON} % de son niveau à ses voisins directs. Seule la source la plus forte compte. Les flèches montrent les apports à la vague affichée. Les égalités ne s’additionnent pas.`,
  `La varrow centrale gagne ${CAPITAL_GROWTH} points par vague. Les autres foyers déjà touchés gagnent ${GROWTH} points. Le secteur prioritaire perd plutôt ${RELIEF} points dès jeudi.`,
  stages.map(([from, name]) => `${from} % · ${name}`).join('<br>'),
  'Les cases affichent des valeurs arrondies. Les seuils utilisent les valeurs exactes. Les paliers locaux décrivent l’intensité. L’infection mondiale suit son propre calcul.',
  'Chaque ordre sert aussi les Varrows. Deux joueurs de métiers différents sur un même secteur le même jour renforcent le second soin et sa réduction mondiale. Chaque métier sert une fois par jour du lundi au vendredi.',
];

/** The summary's id keeps the focus across polls. */
const rules = (): string =>
  [
    '<details class="card" data-disclosure="ob-rules"><summary id="ob-rules">Flèches, seuils et coopération</summary>',
    ...RULES.map((rule) => text('', rule)),
    '</details>',
  ].join('');

function rightColumn(board: Board, site: OutbreakSite): string {
  const { w, d } = board;
  return box(
    'ob-right',
    box('card', selection(board, site), readout(board, site)),
    confirmation(board),
    votes(board),
    !d.justDone && results(board),
    comparison(board),
    rules(),
    text('', `Infection mondiale · ${localPct(w.self.infection)}`),
    box(
      'two',
      `<button type="button" class="btn" id="ob-locate" data-wm-go="${d.id}">Voir le ${d.id} sur la carte</button>`,
      link('war', 'btn', 'Comparer les mondes', { id: 'ob-worlds' }),
    ),
  );
}

/**
 * Expects a state with an outbreak and a draft that `normalize` has just corrected; the lookup of
 * the site relies on its id being valid.
 */
function markup(w: WarState, d: Draft, icon: Board['icon'], now: number): string {
  const o = w.outbreak!;
  // Job 0 is a valid choice, so the test is for a missing value and not for a falsy one.
  const tried = d.kind !== undefined && d.kind !== null;
  const trial = forecast(o, w.day, d.id, d.kind, d.steps);
  const board: Board = { w, o, d, orders: available(w), trial, tried, icon, now };
  const site = o.sites.find(({ id }) => id === d.id)!;
  // A fresh receipt stands on top, an older one in the right column. Both use the same id, so the
  // two conditions on `justDone` must stay opposites. `heal` also relies on the receipt coming
  // before the left column.
  return box('ob', !!d.justDone && results(board), leftColumn(board, site), rightColumn(board, site));
}

/** The number that an order has lowered runs down to where it stands, also while the board is painted anew. */
function heal(last: Outbreak['last']): void {
  if (!last || last.after >= last.before) return;
  // After the next touch the receipt is gone, and the board may show another wave.
  const figure = () => document.querySelector<HTMLElement>(`.ob-result ~ .ob-left #ob-site-${Number(last.sector)} b`);
  // Reads the number that is painted, since the board may show a later wave than the one the order
  // acted on.
  const level = parseInt(figure()?.textContent ?? '', 10);
  // Adds the drop to the painted number: 30 on screen and an order that went from 52.4 to 40 start
  // the count at 42. Capped at 100.
  const before = Math.min(100, Math.round(level + last.before - last.after));
  count(before, level, HEALING, (n) => {
    // Looked up at each step, because a paint replaces the element while the count runs.
    const shown = figure();
    if (!shown) return;
    shown.textContent = `${n}%`;
    shown.style.scale = n === level ? '' : '1.45';
  });
}

// Events --------------------------------------------------------------------------------------------------------------

const STEPS: Record<string, number> = { ArrowUp: -COLUMNS, ArrowDown: COLUMNS, ArrowLeft: -1, ArrowRight: 1 };

/** An order that was done so long ago, ms, covers nothing any more when the board is painted. */
const NEWS = 10_000;

/** Fills the panel's body; answers what to call when the panel opens. */
export function mountBoard(
  body: HTMLElement,
  war: WarState,
  draft: ForecastDraft,
  icon: (cell: number) => string,
  listen: Listen,
  send: Send,
  now: () => number,
): () => void {
  // Placed beside the body and not in it: `paint` replaces the body's content, and a status region
  // that is itself replaced may go unread.
  const announcer = document.createElement('p');
  announcer.className = 'ob-announcer';
  announcer.setAttribute('role', 'status');
  body.after(announcer);
  const find = (id: string): HTMLElement | null => body.querySelector(`#ob-${id}`);

  // With a key, the control of that name gets the keyboard and the selection is read out. Paints
  // that nobody pressed for pass none, and so neither move the focus nor speak.
  function paint(key?: string): void {
    // Replacing the content closes the rules and can lose the scroll position, so both are noted
    // first and restored afterwards.
    const isOpen = !!body.querySelector('details')?.open;
    const top = body.scrollTop;
    // `justDone` is a time of the page's clock, and 0 means no fresh receipt.
    if (performance.now() - (draft.justDone ?? 0) > NEWS) draft.justDone = 0;
    body.innerHTML = markup(war, normalize(draft, war), icon, now());
    const details = body.querySelector('details');
    if (details && isOpen) details.open = true;
    body.scrollTop = top;
    if (!key) return;
    find(key)?.focus({ preventScroll: true });
    announcer.textContent = `${find('selection')?.textContent ?? ''} ${find('readout')?.textContent ?? ''}`;
  }

  async function commit(): Promise<void> {
    const order = available(war).find((action) => jobOf(action) === draft.kind);
    // A trial made on another revision is not sent; the figures the player saw no longer apply.
    if (!order || draft.revision !== war.outbreak!.revision) return;
    const site = draft.id!;
    const priority = ballot(war.outbreak!, war.day, site);
    // Until this is cleared the click listener ignores the controls, so a second press can't send
    // the order again.
    draft.pending = true;
    // Done by hand, since nothing is painted before the answer comes.
    find('commit')?.setAttribute('disabled', '');
    // A copy with the site, the revision and, where the order votes, the candidate added; the
    // action's own data stays as it was.
    const record = {
      ...order.data,
      action: order.action as 'war.play',
      foyer: site,
      forecast: String(draft.revision),
      ...(priority && { priority }),
    };
    // Set before the wait, so that a paint triggered by the answer finds the trial gone and the
    // receipt on top. The order had to be looked up earlier, because that needs `kind`.
    Object.assign(draft, { kind: null, changed: false, justDone: performance.now(), unconfirmed: false });
    const answer = await send(record);
    draft.pending = false;
    // The answer's render has made a new panel, or the poll below does.
    const panel = (): HTMLElement | null => document.querySelector('#wm-fronts-panel:not([hidden])');
    if (answer) {
      // The receipt is at the top of the panel, so the panel scrolls there before it takes the
      // focus.
      panel()?.querySelector('.wm-body')?.scrollTo({ top: 0 });
      panel()?.querySelector<HTMLElement>('#ob-result')?.focus({ preventScroll: true });
      return heal(answer.war?.outbreak?.last);
    }
    // Without an answer the order may or may not have counted. The receipt is withdrawn and a
    // warning asks the player to check; the trial is not restored, so repeating it takes a new
    // choice.
    Object.assign(draft, { justDone: 0, unconfirmed: true });
    await send();
    // If a new panel has replaced this one, this body is detached and painting it would show
    // nothing.
    if (body.isConnected) paint();
    panel()?.querySelector<HTMLElement>('#ob-check')?.focus();
  }

  function choose(option: string, value: number): void {
    // Any choice answers the warnings and ends the fresh receipt.
    Object.assign(draft, { changed: false, justDone: 0, unconfirmed: false });
    if (option === 'site' || option === 'vote') draft.id = value;
    // Looks ahead to the first wave in which the relief counts. If that isn't among the horizons,
    // `normalize` sets the next wave instead.
    if (option === 'vote' && war.day === WEDNESDAY) draft.steps = RELIEF_WAVE + 1 - war.outbreak!.wave;
    if (option === 'step') draft.steps = value;
    // Pressing the chosen job again takes it back.
    if (option === 'job') draft.kind = draft.kind === value ? null : value;
    if (option === 'cancel') draft.kind = null;
  }

  listen<KeyboardEvent>(body, 'keydown', (event) => {
    const tile = (event.target as HTMLElement).closest<HTMLElement>('.ob-tile');
    const step = STEPS[event.key];
    if (!tile || !step) return;
    // From tile 212, the up arrow leads to 187 and the right arrow to 213.
    const next = Number(tile.dataset.ob!.split('-')[1]) + step;
    // `next - step` is the tile the key was pressed on. Keys follow the links between sites;
    // elsewhere the press keeps its usual effect, as the default is not yet prevented.
    if (!neighbours[next - step]!.includes(next)) return;
    event.preventDefault();
    // Goes through the click listener, which selects the site and paints anew; that is why the
    // tile is looked up again for the scroll below.
    find(`site-${next}`)?.click();
    find(`site-${next}`)?.scrollIntoView({ block: 'nearest' });
  });
  // Listens on the body, because its controls are replaced with each paint.
  listen<MouseEvent>(body, 'click', ({ target }) => {
    const pressed = target as HTMLElement;
    // What an order has brought lies on the next orders.
    if (pressed.closest('.ob > .ob-result') && !draft.pending) {
      // Dismissing the receipt on top moves it to the right column, where the paint then focuses
      // it under the same id.
      draft.justDone = 0;
      return paint('result');
    }
    const key = pressed.closest<HTMLElement>('[data-ob]')?.dataset.ob;
    if (!key || draft.pending) return;
    // These two just lead further down the panel; the draft stays as it is and nothing is painted.
    if (key === 'details' || key === 'ballot') {
      const goal = find(key === 'details' ? 'selection' : `vote-${mine}`);
      goal?.focus({ preventScroll: true });
      goal?.scrollIntoView({ block: 'start' });
      return;
    }
    if (key === 'commit') return void commit();
    // "job-2" gives the option "job" and the value 2. "cancel" has no value, and `choose` doesn't
    // read one for it.
    const [option, value] = key.split('-');
    choose(option!, Number(value));
    // Both are pressed below the diagram, and cancelling removes its own button. The keyboard
    // therefore goes to the chosen tile and the panel back to its top; other controls keep the
    // focus.
    const isMoved = option === 'vote' || option === 'cancel';
    paint(isMoved ? `site-${draft.id}` : key);
    if (isMoved) body.scrollTop = 0;
  });
  // Wrapped so that nothing the caller passes can be taken for a key and move the focus.
  return () => paint();
}

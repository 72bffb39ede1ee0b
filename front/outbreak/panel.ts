/** The forecast board of the outbreak, in the map's panel of its sites: try an order for free, then give it. */
import { amount, esc, scene } from '../kit/markup.ts';
import type { Outbreak, OutbreakSite, WarAction, WarState } from '../snapshot.ts';
import type { Send } from '../shell/sync.ts';
import type { ForecastDraft } from '../world/map/rules.ts';
import { remaining } from '../ground/position.ts';
import type { Listen } from '../world/map/life.ts';
import { localPct, reliefName, stage, stageName, stages } from './names.ts';
import {
  ballot,
  capital,
  FINAL,
  forecast,
  ids,
  mandate,
  mine,
  neighbours,
  type OutbreakTrial,
  RELIEF_WAVE,
  type SpreadSite,
  village,
  WAVE,
} from './rules.ts';

type Draft = Required<Pick<ForecastDraft, 'id' | 'steps'>> & ForecastDraft;

const WEDNESDAY = 3;
const COLUMNS = 25;
const NEGLIGIBLE = 1e-9;
const JOBS = [
  { name: 'Baliser', effect: 'Bloque les sorties à la prochaine vague.', cell: 10 },
  { name: 'Traiter', effect: 'Réduit fortement le foyer dès maintenant.', cell: 6 },
  { name: 'Ravitailler', effect: 'Bloque les arrivées pendant deux vagues.', cell: 7 },
];

/** What one painting of the board shows. */
interface Board {
  w: WarState;
  o: Outbreak;
  d: Draft;
  orders: WarAction[];
  trial: OutbreakTrial;
  tried: boolean;
  icon: (cell: number) => string;
  now: number;
}

const jobOf = ({ data }: WarAction): number => Number(data.slot) % JOBS.length;

const available = ({ actions, outbreak }: WarState): WarAction[] =>
  outbreak?.nextAt ? actions.filter(({ data }) => data.kind === 'event') : [];

const isChange = (d: number): boolean => Math.abs(d) >= NEGLIGIBLE;

function difference(d: number): string {
  if (!isChange(d)) return '';
  return `${d < 0 ? '−' : '+'}${Math.abs(d) < 0.05 ? '&lt;0,1' : amount(Math.abs(d))}`;
}

const majority = (s: { mine: number; village: number }): string =>
  ({ [mine]: 'Convoi', [village]: 'Refuge' })[mandate(s)] ?? 'Égalité';

function control(
  key: string,
  text: string,
  options: { pressed?: boolean; classes?: string; more?: string } = {},
): string {
  const { pressed, classes = '', more = '' } = options;
  return `<button type="button" id="ob-${key}" data-ob="${key}" class="${classes}"${pressed === undefined ? '' : ` aria-pressed="${pressed}"`}${more}>${text}</button>`;
}

/** The waves ahead that can be looked at. */
function horizons({ nextAt, wave }: Outbreak): { steps: number; name: string }[] {
  if (!nextAt) return [];
  const left = FINAL - wave;
  const steps = [...new Set([1, 2, RELIEF_WAVE + 1 - wave, left])].filter((n) => n >= 1 && n <= left);
  return steps.map((n) => ({ steps: n, name: n <= 2 ? `Vague +${n}` : n === left ? 'Fin' : 'Jeudi' }));
}

/** Keeps the draft possible: what was planned on an older outbreak is dropped, never sent. */
function normalize(d: ForecastDraft, w: WarState): Draft {
  const o = w.outbreak!;
  if (!ids.includes(d.id!)) d.id = o.target;
  if (!horizons(o).some(({ steps }) => steps === d.steps)) d.steps = o.nextAt ? 1 : 0;
  const isTrying = d.kind !== undefined && d.kind !== null;
  if (isTrying && (d.revision !== o.revision || !available(w).some((order) => jobOf(order) === d.kind))) {
    d.kind = null;
    d.changed = true;
  }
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
  const { column, row } = place(id);
  const change = level - without.level;
  const text = difference(change);
  const chip = text ? `<em${change > 0 ? ' class="worse"' : ''}>${text}</em>` : '';
  const label = `${reliefName(id)} · ${id}, ${localPct(level)}, ${stageName(level)}${text ? `, écart de ${text} points` : ''}`;
  return control(`site-${id}`, `<small>${id}${chip}</small><b>${Math.round(level)}%</b>`, {
    pressed: id === d.id,
    classes: `ob-tile ob-b${stage(level)} b${stage(level)}`,
    more: ` aria-label="${label}" style="grid-area:${2 * row - 1}/${2 * column - 1}"`,
  });
}

const ARROWS = { h: ['→', '←', '↔'], v: ['↓', '↑', '↕'] } as const;

/** The flows of the last wave shown, and those that the order avoids. */
function connections({ trial }: Board): string {
  const has = (edges: OutbreakTrial['without']['edges'], a: number, b: number): boolean =>
    edges.some(([source, target]) => source === a && target === b);
  const pairs = ids.flatMap((a) => neighbours[a]!.filter((b) => a < b).map((b) => [a, b] as const));
  return pairs
    .map(([a, b]) => {
      const { column, row } = place(a);
      const way = b === a + 1 ? 'h' : 'v';
      const area = way === 'h' ? `${2 * row - 1}/${2 * column}` : `${2 * row}/${2 * column - 1}`;
      const forward = has(trial.withOrder.edges, a, b);
      const back = has(trial.withOrder.edges, b, a);
      const isCut = !forward && !back && (has(trial.without.edges, a, b) || has(trial.without.edges, b, a));
      const sign = forward || back ? ARROWS[way][forward && back ? 2 : back ? 1 : 0] : isCut ? '×' : '';
      return `<span class="ob-line ob-${way}${isCut ? ' ob-cut' : ''}${sign ? '' : ' open'}" style="grid-area:${area}" aria-hidden="true">${sign}</span>`;
    })
    .join('');
}

function diagram(board: Board): string {
  const { w, o, d, trial, tried } = board;
  const legend = tried ? 'Avec ordre' : d.steps ? 'Sans ordre' : 'Résultat';
  const tiles = trial.withOrder.state.sites.map((site, i) => tile(board, trial.without.state.sites[i]!, site));
  const vote =
    w.day === WEDNESDAY ? control('ballot', `Vote ↓<br>${o.mine} / ${o.village}`, { classes: 'ob-more ob-vote' }) : '';
  return `<div class="ob-grid" role="group" aria-label="Foyers reliés. Choisis un secteur."><p class="ob-help"><b>${legend}</b>${tried ? 'Écart en points' : 'Infection locale'}</p><p class="ob-help r"><b>→ Propagation</b>${tried ? '× Flux évité' : 'à cette vague'}</p>${connections(board)}${tiles.join('')}${vote}${control('details', tried ? 'Mon ordre ↓' : 'Détails ↓', { classes: 'ob-more r' })}</div>`;
}

// Left column ---------------------------------------------------------------------------------------------------------

function jobs({ o, d, orders, icon }: Board, site: OutbreakSite): string {
  if (!orders.length) {
    return d.steps ? '<p class="ob-title">Tes opérations des Varrows sont utilisées pour aujourd’hui.</p>' : '';
  }
  const buttons = orders.map((order) => {
    const kind = jobOf(order);
    const { name, cell } = JOBS[kind]!;
    const linked = site.links[kind] ? '<small>Coopération</small>' : '';
    return control(`job-${kind}`, `${icon(cell)}<span>${name}${linked}</span>`, {
      pressed: d.kind === kind,
      classes: 'btn',
    });
  });
  return `<p class="ob-title">Essai gratuit · ${site.id} à ${localPct(site.exact)} · ${orders.length} / 3 ordres</p><div class="ob-jobs">${buttons.join('')}</div>`;
}

function leftColumn(board: Board, site: OutbreakSite): string {
  const { o, d, now } = board;
  const steps = horizons(o).map((horizon) =>
    control(`step-${horizon.steps}`, horizon.name, { pressed: horizon.steps === d.steps }),
  );
  const end = o.nextAt + (d.steps - 1) * WAVE;
  const title = d.steps
    ? `Vague ${o.wave + d.steps} / ${FINAL} · dans <time data-wm-until="${end}">${remaining(end, now)}</time>`
    : 'Bilan final';
  return `<div class="ob-left">${
    d.unconfirmed
      ? '<p class="ob-warning" id="ob-check" role="status" tabindex="-1">Ordre non confirmé. Vérifie le dernier ordre et les opérations restantes avant de recommencer.</p>'
      : ''
  }${d.changed ? '<p class="ob-warning" role="status">Situation modifiée. Choisis à nouveau ton ordre.</p>' : ''}${jobs(board, site)}${
    d.steps ? `<div class="tabs ob-steps">${steps.join('')}</div>` : ''
  }<p class="ob-title">${title}</p>${diagram(board)}<p class="muted">${
    d.steps
      ? 'Touche un secteur. Prévision si personne d’autre n’agit.'
      : 'Fin du confinement. Les opérations reprennent lundi.'
  }</p></div>`;
}

// Right column --------------------------------------------------------------------------------------------------------

function selection({ w, o }: Board, site: OutbreakSite): string {
  const { id, exact } = site;
  const name = [mine, village, capital].includes(id) ? `${reliefName(id)} · ${id}` : reliefName(id);
  const notes = [
    site.sealed && `Sorties bloquées pour ${site.sealEnd - o.wave} vague.`,
    site.shield && `Arrivées bloquées pour ${site.shieldEnd - o.wave} vague(s).`,
    id === o.choice && 'Secours prioritaires.',
    w.day === 1 && id === o.previous && 'Bonus des rescapés.',
  ].filter(Boolean);
  return `<h2 id="ob-selection" tabindex="-1">${name}</h2><p class="muted">Actuel ${localPct(exact)} · ${stageName(exact)}${notes.length ? `. ${notes.join(' ')}` : ''}</p>`;
}

function readout(board: Board, site: OutbreakSite): string {
  const { o, d, trial, tried } = board;
  const { without, withOrder, priority } = trial;
  const levelIn = ({ state }: OutbreakTrial['without']): number => state.sites.find(({ id }) => id === d.id)!.level;
  const changes = withOrder.state.sites.map(({ level }, i) => level - without.state.sites[i]!.level);
  const affected = changes.filter((change) => change < -NEGLIGIBLE).length;
  const worse = changes.filter((change) => change > NEGLIGIBLE).length;
  const lines: string[] = [];
  if (tried) {
    const { name, effect } = JOBS[d.kind!]!;
    lines.push(`<b>${name} · ${localPct(site.exact)} → ${localPct(withOrder.immediate)} immédiatement</b>`, effect);
    if (site.links[d.kind!]) {
      lines.push(
        '<b class="gain">Coopération avec un autre commandant. Soin renforcé et +10 % sur la réduction mondiale.</b>',
      );
    }
  }
  if (d.steps) {
    const level = levelIn(withOrder);
    const next = stages[stage(level) + 1];
    const compared = tried ? `${localPct(levelIn(without))} sans ordre → ` : '';
    lines.push(
      `Vague ${o.wave + d.steps} · ${compared}${localPct(level)} · ${stageName(level)}. ${next ? `Prochain seuil à ${next[0]} %.` : ''}`,
    );
  }
  if (tried) {
    const better = affected
      ? `${affected} foyer${affected > 1 ? 's moins infectés' : ' moins infecté'}`
      : 'Aucune baisse locale à cette vague';
    const vote = priority
      ? ` Ce geste vote pour ${reliefName(priority)}. ${majority(withOrder.state)} après ce vote.`
      : '';
    lines.push(`${better}.${worse ? ` <strong class="loss">${worse} en hausse.</strong>` : ''}${vote}`);
  }
  const small = d.steps ? '<small class="muted">Transmission à partir de 20 %.</small>' : '';
  return `<div id="ob-readout">${lines.map((line) => `<p>${line}</p>`).join(' ')}${small}</div>`;
}

function confirmation({ d, trial, tried }: Board): string {
  if (!tried) return '';
  const vote = trial.priority ? ' et voter' : '';
  return `<div class="ob-commit">${control('commit', `<span>Confirmer · ${JOBS[d.kind!]!.name} le ${d.id}${vote}</span><small>1 opération des Varrows</small>`, { classes: 'go', more: d.pending ? ' disabled' : '' })}</div>${control('cancel', 'Revenir sans ordre', { classes: 'btn' })}`;
}

function votes({ w, o, d, trial }: Board): string {
  if (w.day < WEDNESDAY) {
    const saved =
      w.day === 1 && o.previous ? ` Les rescapés renforcent aujourd’hui le secteur ${esc(o.previous)}.` : '';
    return `<p class="muted">Mercredi, interviens au convoi (262) ou au refuge (264) pour voter.${saved}</p>`;
  }
  const { state } = trial.withOrder;
  const counted = (site: number, before: number, after: number): string =>
    `${before}${trial.priority === site ? ` → ${after}` : ''}`;
  const button = (site: number, text: string, pay: string, cell: number, up: number): string =>
    control(`vote-${site}`, `${scene('signals', cell, up)}<b>${text}</b><small>${site} · ${pay}</small>`, {
      pressed: d.id === site,
    });
  const own = o.vote
    ? `Ton vote · ${reliefName(o.vote)}`
    : w.day === WEDNESDAY
      ? 'Ton premier ordre sur le 262 ou le 264 compte comme vote.'
      : 'Tu n’as pas voté.';
  return `<h3>Secours du mercredi</h3><div class="vote">${button(mine, `Convoi · ${counted(mine, o.mine, state.mine)}`, '+2 or', 1, 34)}${button(village, `Refuge · ${counted(village, o.village, state.village)}`, '+2 mérite', 2, 24)}</div><p>${own}</p><p class="muted">${w.day === WEDNESDAY ? 'Projection' : 'Résultat'} · ${majority(state)}. Le secteur majoritaire perd 8 points par vague dès jeudi. Il donne une prime à la réparation du dimanche et un bonus de soin lundi. En cas d’égalité, aucun avantage.</p>`;
}

function results({ o }: Board): string {
  const { last, sites, nextAt } = o;
  if (!last) return '';
  const site = sites.find(({ id }) => id === last.sector);
  const parts = [
    `${localPct(last.before)} → ${localPct(last.after)}`,
    last.priority && `Vote pour ${reliefName(last.priority)}`,
    last.linked && 'Coopération active',
    nextAt && site?.sealed && 'Sorties bloquées',
    nextAt && site?.shield && 'Arrivées bloquées',
  ].filter(Boolean);
  return `<div class="ok ob-result" id="ob-result" role="status" tabindex="-1"><b>Dernier ordre exécuté · ${JOBS[last.kind]?.name ?? ''} · ${esc(last.sector)}</b><br>${parts.join(' · ')}</div>`;
}

function comparison({ o, d, trial }: Board): string {
  if (!d.steps) return '';
  const near = neighbours[d.id]!;
  const rows = o.sites.map((site, i) => {
    const without = trial.without.state.sites[i]!.level;
    const planned = trial.withOrder.state.sites[i]!.level;
    return { ...site, without, planned, change: planned - without };
  });
  const group = ({ id }: { id: number }): number => (id === d.id ? 0 : near.includes(id) ? 1 : 2);
  const shown = rows.filter((row) => group(row) < 2 || isChange(row.change)).sort((a, b) => group(a) - group(b));
  const lines = shown.map(({ id, exact, without, planned, change }) => {
    const [before, after] = [stageName(without), stageName(planned)];
    const sources = trial.withOrder.edges.filter(([, target]) => target === id).map(([source]) => source);
    const from = sources.length ? ` · reçoit de ${sources.join(' et ')}` : '';
    return `<tr><th scope="row">${id}</th><td>${amount(exact)}</td><td>${amount(without)}</td><td>${amount(planned)}</td><td class="${change > 0 ? 'loss' : 'gain'}">${difference(change) || '—'}</td></tr><tr><td colspan="5">${before === after ? after : `${before} → ${after}`}${from}</td></tr>`;
  });
  return `<table class="ob-table"><caption>Secteur, voisins et autres écarts · %</caption><thead><tr><th>Lieu</th><th>Actuel</th><th>Sans</th><th>Prévu</th><th>Écart</th></tr></thead><tbody>${lines.join('')}</tbody></table>`;
}

const rules = (): string =>
  `<details class="card" data-disclosure="ob-rules"><summary id="ob-rules">Flèches, seuils et coopération</summary><p>Chaque vague dure 6 heures. Dès 20 %, un foyer peut transmettre 19 % de son niveau à ses voisins directs. Seule la source la plus forte compte. Les flèches montrent les apports à la vague affichée. Les égalités ne s’additionnent pas.</p><p>La varrow centrale gagne 8 points par vague. Les autres foyers déjà touchés gagnent 2 points. Le secteur prioritaire perd plutôt 8 points dès jeudi.</p><p>${stages.map(([from, name]) => `${from} % · ${name}`).join('<br>')}</p><p>Les cases affichent des valeurs arrondies. Les seuils utilisent les valeurs exactes. Les paliers locaux décrivent l’intensité. L’infection mondiale suit son propre calcul.</p><p>Chaque ordre sert aussi les Varrows. Deux joueurs de métiers différents sur un même secteur le même jour renforcent le second soin et sa réduction mondiale. Chaque métier sert une fois par jour du lundi au vendredi.</p></details>`;

function rightColumn(board: Board, site: OutbreakSite): string {
  const { w, d } = board;
  return `<div class="ob-right"><div class="card">${selection(board, site)}${readout(board, site)}</div>${confirmation(board)}${votes(board)}${d.justDone ? '' : results(board)}${comparison(board)}${rules()}<p>Infection mondiale · ${localPct(w.self.infection)}</p><div class="two"><button type="button" class="btn" id="ob-locate" data-wm-go="${d.id}">Voir le ${d.id} sur la carte</button><a class="btn" id="ob-worlds" href="#war">Comparer les mondes</a></div></div>`;
}

function markup(w: WarState, d: Draft, icon: Board['icon'], now: number): string {
  const o = w.outbreak!;
  const tried = d.kind !== undefined && d.kind !== null;
  const trial = forecast(o, w.day, d.id, d.kind, d.steps);
  const board: Board = { w, o, d, orders: available(w), trial, tried, icon, now };
  const site = o.sites.find(({ id }) => id === d.id)!;
  return `<div class="ob">${d.justDone ? results(board) : ''}${leftColumn(board, site)}${rightColumn(board, site)}</div>`;
}

// Events --------------------------------------------------------------------------------------------------------------

const STEPS: Record<string, number> = { ArrowUp: -COLUMNS, ArrowDown: COLUMNS, ArrowLeft: -1, ArrowRight: 1 };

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
  const announcer = document.createElement('p');
  announcer.className = 'ob-announcer';
  announcer.setAttribute('role', 'status');
  body.after(announcer);
  const find = (id: string): HTMLElement | null => body.querySelector(`#ob-${id}`);

  function paint(key?: string): void {
    const isOpen = !!body.querySelector('details')?.open;
    const top = body.scrollTop;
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
    if (!order || draft.revision !== war.outbreak!.revision) return;
    const site = draft.id!;
    const priority = ballot(war.outbreak!, war.day, site);
    draft.pending = true;
    find('commit')?.setAttribute('disabled', '');
    const record = {
      ...order.data,
      action: order.action as 'war.play',
      foyer: site,
      forecast: String(draft.revision),
      ...(priority && { priority }),
    };
    Object.assign(draft, { kind: null, changed: false, justDone: true, unconfirmed: false });
    const answer = await send(record);
    draft.pending = false;
    // The answer's render has made a new panel, or the poll below does.
    const panel = (): HTMLElement | null => document.querySelector('#wm-fronts-panel:not([hidden])');
    if (answer) {
      panel()?.querySelector('.wm-body')?.scrollTo({ top: 0 });
      panel()?.querySelector<HTMLElement>('#ob-result')?.focus({ preventScroll: true });
      return;
    }
    Object.assign(draft, { justDone: false, unconfirmed: true });
    await send();
    if (body.isConnected) paint();
    panel()?.querySelector<HTMLElement>('#ob-check')?.focus();
  }

  function choose(option: string, value: number): void {
    Object.assign(draft, { changed: false, justDone: false, unconfirmed: false });
    if (option === 'site' || option === 'vote') draft.id = value;
    if (option === 'vote' && war.day === WEDNESDAY) draft.steps = RELIEF_WAVE + 1 - war.outbreak!.wave;
    if (option === 'step') draft.steps = value;
    if (option === 'job') draft.kind = draft.kind === value ? null : value;
    if (option === 'cancel') draft.kind = null;
  }

  listen<KeyboardEvent>(body, 'keydown', (event) => {
    const tile = (event.target as HTMLElement).closest<HTMLElement>('.ob-tile');
    const step = STEPS[event.key];
    if (!tile || !step) return;
    const next = Number(tile.dataset.ob!.split('-')[1]) + step;
    if (!neighbours[next - step]!.includes(next)) return;
    event.preventDefault();
    find(`site-${next}`)?.click();
    find(`site-${next}`)?.scrollIntoView({ block: 'nearest' });
  });
  listen<MouseEvent>(body, 'click', ({ target }) => {
    const key = (target as HTMLElement).closest<HTMLElement>('[data-ob]')?.dataset.ob;
    if (!key || draft.pending) return;
    if (key === 'details' || key === 'ballot') {
      const goal = find(key === 'details' ? 'selection' : `vote-${mine}`);
      goal?.focus({ preventScroll: true });
      goal?.scrollIntoView({ block: 'start' });
      return;
    }
    if (key === 'commit') return void commit();
    const [option, value] = key.split('-');
    choose(option!, Number(value));
    const isMoved = option === 'vote' || option === 'cancel';
    paint(isMoved ? `site-${draft.id}` : key);
    if (isMoved) body.scrollTop = 0;
  });
  return () => paint();
}

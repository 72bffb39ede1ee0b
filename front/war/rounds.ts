/** Saturday's rounds: preparing the next ones, and the battlefield of the present one. */
import { dateTime, esc, grouped, picture } from '../kit/markup.ts';
import type { RoundPlan, WarState } from '../snapshot.ts';
import { FRIDAY, ICONS, OBJECTIVE_ICONS } from './tables.ts';
import { INVADER, OBJECTIVES, roundScore } from './rules.ts';

const ROUND = 21_600_000;
const MINUTE = 60_000;
const LARGEST_ORDER = 50;
/** What a field starts with, if there are so many. */
const FIRST_ORDER = 10;

export const vgIcon = (key: string): string => picture(...ICONS[key]!, `vg-icon vg-${key}`);

const points = (i: number): string => `${i + 1} ${i ? 'pts' : 'pt'}`;

function left(until: number, now: number): string {
  const minutes = Math.max(0, Math.ceil((until - now) / MINUTE));
  return `${Math.floor(minutes / 60)} h ${String(minutes % 60).padStart(2, '0')}`;
}

function entryVote({ start, objectives }: WarState, { slot, vote }: RoundPlan): string {
  const buttons = [0, 1].map(
    (i) =>
      `<button type="button" class="btn" data-action="war.entry" data-start="${esc(start)}" data-slot="${esc(slot)}" data-choice="${i}" aria-pressed="${vote === i}">${vgIcon(OBJECTIVE_ICONS[i]!)}<span>${vote === i ? '✓ ' : ''}${esc(objectives[i])}</span></button>`,
  );
  const own = vote === undefined ? 'Touche une entrée pour voter.' : `Ton vote · ${esc(objectives[vote])}`;
  return `<div class="two vg-entries">${buttons.join('')}</div><p class="muted">${own}</p>`;
}

function reservation(w: WarState, round: RoundPlan): string {
  const { start, objectives, available } = w;
  const { slot, due, order } = round;
  const lead = round === firstOrder(w);
  const most = Math.min(LARGEST_ORDER, available + (order?.units ?? 0));
  if (most <= 0) return '<p>Pas de soldats disponibles dans la cité.</p>';
  const options = objectives.map(
    (name, i) => `<option value="${i}"${order?.choice === i ? ' selected' : ''}>${esc(name)} · ${points(i)}</option>`,
  );
  return `<form class="fields" data-action="war.plan" data-start="${esc(start)}" data-slot="${esc(slot)}"><label>Objectif<select name="choice">${options.join('')}</select></label><label>Soldats · maximum ${esc(most)}<input name="troops" type="number" inputmode="numeric" min="1" max="${esc(most)}" value="${esc(order?.units ?? Math.min(FIRST_ORDER, most))}" required></label><small>Retour prévu le ${dateTime(due + ROUND)}. Les récompenses sont liées à l’engagement effectif.</small><button class="${lead ? 'go' : 'btn'}">${order ? 'Remplacer mon ordre' : 'Réserver ces soldats'}</button></form>`;
}

/** On Friday whoever has reserved nothing yet is led to the first round. */
export const firstOrder = ({ day, plans, available }: WarState): RoundPlan | undefined =>
  day === FRIDAY && available > 0 && plans.every(({ order }) => !order) ? plans[0] : undefined;

function plan(w: WarState, round: RoundPlan, votes: boolean): string {
  const { slot, due, entry, order } = round;
  const state = order ? `${esc(order.units)} réservés · ${esc(w.objectives[order.choice])}` : 'Aucun ordre';
  const cancel = order
    ? `<button type="button" class="btn" data-action="war.cancel" data-start="${esc(w.start)}" data-slot="${esc(slot)}">Annuler et libérer ${esc(order.units)} soldats</button>`
    : '';
  return `<details class="vg-plan" data-disclosure="plan-${esc(w.start)}-${esc(slot)}"><summary${round === firstOrder(w) ? ' class="lead"' : ''}><span>Manche ${esc(slot + 1)} · ${dateTime(due)}<small>${state} · dans ${left(due, w.now)}</small></span></summary><p>Entrée prévue · <b>${esc(w.objectives[entry])}</b></p>${votes ? entryVote(w, round) : ''}${reservation(w, round)}${cancel}</details>`;
}

/** The rounds that can still be prepared. */
export function planning(w: WarState): string {
  if (!w.plans.length) return '';
  const votes = w.day === FRIDAY || w.role === INVADER;
  const entry = votes
    ? 'Vote pour le relais d’entrée. Seuls les votes du monde envahisseur comptent. La majorité décide à l’ouverture. Sans majorité, le premier relais est retenu.'
    : 'L’adversaire choisit son entrée à chaque manche.';
  return `<section class="vg-plans"><h3>Préparer les prochaines manches</h3><p>Un ordre réserve les soldats dès maintenant jusqu’à la fin de la manche. Modifie-le ou annule-le avant son départ automatique, même si tu prévois de jouer hors connexion.</p><p class="muted">${entry} Sur cet objectif, l’envahisseur gagne 10 % de puissance collective.</p>${w.plans.map((round) => plan(w, round, votes)).join('')}</section>`;
}

const LEADS = ['Avantage adverse', 'Égalité', 'Avantage allié'];
const LEAD_CLASSES = ['loss', 'muted', 'gain'];

function objective(w: WarState, i: number, sign: number, choice?: string | number): string {
  const at = OBJECTIVES * w.window + i;
  const tag = w.entry[w.window] === i ? '<em class="tag">Entrée · +10 % pour l’envahisseur</em>' : '';
  const body = `${vgIcon(OBJECTIVE_ICONS[i]!)}<span><b>${esc(w.objectives[i])}</b> · <span class="vg-points">${points(i)}</span></span><small>Puissance · ${grouped(w.self.effort[at] ?? 0)} / ${grouped(w.enemy.effort[at] ?? 0)}</small>${tag}<small class="${LEAD_CLASSES[sign + 1]}">${LEADS[sign + 1]}</small>`;
  return choice === undefined
    ? `<div class="vg-cell">${body}</div>`
    : `<label class="vg-cell"><input type="radio" name="choice" value="${esc(choice)}" required${i ? '' : ' checked'}>${body}</label>`;
}

/** The form that sends soldiers into the present round. */
function engagement(w: WarState, actions: WarState['actions'], cells: string): string {
  const { troops, powers, start, window, roundRevision } = w;
  const first = Math.min(FIRST_ORDER, troops);
  const hidden = Object.entries(actions[0]!.data)
    .filter(([name]) => name !== 'choice')
    .map(([name, value]) => `<input type="hidden" name="${esc(name)}" value="${esc(value)}">`);
  const slider = powers.length
    ? `<label>Ajuster les soldats<input type="range" data-slider min="1" max="${esc(troops)}" value="${esc(first)}"></label><div class="vg-impact" data-impact="${esc(powers.join(','))}" aria-live="polite"></div>`
    : '';
  return `<form class="vg-engage" data-action="war.play" data-projection="${esc(start)}-${esc(window)}" data-round-revision="${esc(roundRevision)}">${hidden.join('')}<fieldset><legend>Choisis un objectif</legend><div class="vg-grid">${cells}</div></fieldset><label><span>Soldats à envoyer <small>${grouped(troops)} disponibles</small></span><input name="troops" type="number" inputmode="numeric" min="1" max="${esc(troops)}" value="${esc(first)}" required></label>${slider}<button class="go wide">${vgIcon('army')}Engager les troupes</button><small class="muted">Un ordre par manche. Tes soldats rentreront à la fin de cette manche.</small></form>`;
}

/** Saturday's four objectives and the way to them. */
export function battlefield(w: WarState): string {
  const actions = w.actions.filter(({ data }) => data.kind === 'battle');
  const ready = actions.length > 0 && w.troops > 0;
  const { signs } = roundScore(w, w.window);
  const cells = signs.map((sign, i) => objective(w, i, sign, ready ? actions[i]?.data.choice : undefined)).join('');
  const side =
    w.role === INVADER ? `Tu envahis le monde ${esc(w.enemy.name)}.` : `Tu défends le monde ${esc(w.self.name)}.`;
  const none = actions.length && !w.troops ? '<p>Aucune unité disponible. Vérifie la garnison de ta ville.</p>' : '';
  const garrison = w.march
    ? `<p class="ok vg-sent">Garnison au secteur ${esc(w.march.territory)} · ${grouped(w.march.units)} unités · puissance ${grouped(w.march.power)}</p>`
    : '';
  const taken = w.occupation.map(({ territory, name }) => `<li>Secteur ${esc(territory)} · ${esc(name)}</li>`);
  return `<p><b>${side}</b><br><small class="muted">Chaque objectif indique ta puissance collective, puis celle du rival. Le résultat tient compte de la taille des deux camps.</small></p>${
    ready ? engagement(w, actions, cells) : `<div class="vg-grid">${cells}</div>${none}`
  }${garrison}${taken.length ? `<ul class="vg-lines">${taken.join('')}</ul>` : ''}`;
}

/** Saturday's rounds: preparing the next ones, and the battlefield of the present one. */
import { DAY, HOUR, MINUTE, WEEK } from '../../shared/milliseconds.ts';
import { capitalized, spelled } from '../../shared/typography.ts';
import { dateTime, esc, grouped, meter, picture, weekdayAndTime } from '../kit/markup.ts';
import {
  attributes,
  box,
  field,
  fold,
  formWith,
  hidden,
  item,
  list,
  note,
  order,
  sends,
  section,
  submit,
  text,
} from '../kit/pieces.ts';
import type { RoundPlan, WarState } from '../snapshot.ts';
import {
  ENLISTED,
  ENTRY,
  FRIDAY,
  ICONS,
  LARGEST_ORDER,
  MERIT,
  OBJECTIVE_ICONS,
  ROUND_HOURS,
  servesElsewhere,
} from './tables.ts';
import { INVADER, OBJECTIVES, roundScore, weigh } from './rules.ts';

/**
 * Milliseconds, to be added to the time a round is due to tell when its soldiers come back.
 */
const ROUND = ROUND_HOURS * HOUR;
/** What a field starts with, if there are so many. */
const FIRST_ORDER = 10;

/**
 * The key must be in the icon table; an unknown one has nothing to spread and throws.
 */
export const vgIcon = (key: string): string => picture(...ICONS[key]!, `vg-icon vg-${key}`);
/**
 * Title and words are put in as markup. Callers escape names that come from the state and may pass
 * tags of their own.
 */
export const remark = (key: string, title: string, words: string): string =>
  box('vg-note', vgIcon(key), `<span><b>${title}</b><small>${words}</small></span>`);

/**
 * An objective is worth its place in the list: the first gives 1 point, the fourth 4.
 */
const points = (i: number): string => `${i + 1} ${i ? 'pts' : 'pt'}`;

function left(until: number, now: number): string {
  // Rounded up, so that a round still 30 seconds away reads 0 h 01 and not 0 h 00. 61.5 minutes
  // become 62, shown as 1 h 02. A time already past stops at 0 h 00 instead of turning negative.
  const minutes = Math.max(0, Math.ceil((until - now) / MINUTE));
  return `${Math.floor(minutes / 60)} h ${String(minutes % 60).padStart(2, '0')}`;
}

/** "Manche 2" */
const named = (slot: number): string => `Manche ${slot + 1}`;

/** The invader's way in: relay or gate. */
function entryVote({ start, objectives }: WarState, { slot, vote }: RoundPlan): string {
  const button = (choice: number): string => {
    // A vote for the first entry is 0, so votes are compared and tested against undefined, never
    // for truth; otherwise that vote would pass for none.
    const isOwn = vote === choice;
    const data = {
      ...sends('war.entry', { start, slot, choice }),
      'aria-pressed': String(isOwn),
      'aria-label': `${objectives[choice]} · voter · ${named(slot)}`,
    };
    const name = `<span>${isOwn ? '✓ ' : ''}${esc(objectives[choice])}</span>`;
    return `<button type="button" class="btn"${attributes(data)}>${vgIcon(OBJECTIVE_ICONS[choice]!)}${name}</button>`;
  };
  const own = vote === undefined ? 'Touche une entrée pour voter.' : `Ton vote · ${esc(objectives[vote])}`;
  // The entries are the first two objectives; the others cannot be voted for.
  return box('two vg-entries', button(0), button(1)) + note(own);
}

/** On Friday whoever still has soldiers is led to the first round without any. */
export const firstOrder = ({ day, plans, available }: WarState): RoundPlan | undefined =>
  day === FRIDAY && available > 0 ? plans.find(({ order: own }) => !own) : undefined;

/**
 * The field starts at 1, so callers have to rule out a maximum of 0 first.
 */
const soldiers = (label: string, most: number, value: number): string =>
  field(label, 'troops', { type: 'number', inputmode: 'numeric', min: 1, max: most, value, required: true });

/** An objective to choose, with its picture. */
function goal(name: string, i: number, chosen: boolean): string {
  const radio = attributes({ type: 'radio', name: 'choice', value: i, required: true, checked: chosen });
  return `<label><input${radio}>${vgIcon(OBJECTIVE_ICONS[i]!)}<span>${esc(name)} · <span class="vg-points">${points(i)}</span></span></label>`;
}

function reservation(w: WarState, round: RoundPlan): string {
  const { start, objectives, available } = w;
  const { slot, due, order: own } = round;
  // The soldiers of the present order count as free, because sending the form replaces that order.
  // With 4 at hand and 10 reserved, up to 14 may go, unless the largest order is smaller.
  const most = Math.min(LARGEST_ORDER, available + (own?.units ?? 0));
  if (most <= 0) return text('', 'Pas de soldats disponibles dans la cité.');
  // An existing order comes back as it was. A new one proposes 10, or all there are if they are
  // fewer.
  const value = own?.units ?? Math.min(FIRST_ORDER, most);
  const spoken = `Ajuster l’effectif · manche ${slot + 1}`;
  // Start and slot go along so that the order names its week and round. The main look is given to
  // the round that firstOrder picks; it returns the very object from the plans, so comparing by
  // identity is enough.
  return formWith(
    sends('war.plan', { start, slot }),
    'vg-order',
    '<fieldset><legend>Objectif</legend>',
    ...objectives.map((name, i) => goal(name, i, i === (own?.choice ?? 0))),
    '</fieldset>',
    soldiers(`Soldats · maximum ${most}`, most, value),
    // It has no name: what is sent is the number beside it.
    `<input${attributes({ type: 'range', min: 1, max: most, value, 'aria-label': spoken })}>`,
    `<small>Retour prévu le ${dateTime(due + ROUND)}. Les récompenses sont liées à l’engagement effectif.</small>`,
    submit(own ? 'Remplacer mon ordre' : 'Réserver ces soldats', round === firstOrder(w) ? 'go' : 'btn', {
      about: named(slot),
    }),
  );
}

function plan(w: WarState, round: RoundPlan, votes: boolean): string {
  const { slot, due, entry, order: own } = round;
  const { start, objectives, now } = w;
  // The closed fold already tells what is reserved and for which objective, so a player can check
  // the rounds without opening them.
  const state = own ? `${esc(own.units)} réservés · ${esc(objectives[own.choice])}` : 'Aucun ordre';
  const title = `${named(slot)} · ${dateTime(due)}<small>${state} · dans ${left(due, now)}</small>`;
  // The key joins the week's start and the slot, which keeps the folds of different rounds and
  // weeks apart. The button to cancel comes only with an order, as there is nothing to free
  // without one.
  return fold(
    `plan-${start}-${slot}`,
    `<span>${title}</span>`,
    round === firstOrder(w) ? 'vg-plan lead' : 'vg-plan',
    text('', `Entrée prévue · <b>${esc(objectives[entry])}</b>`),
    votes && entryVote(w, round),
    reservation(w, round),
    own &&
      order('war.cancel', { start, slot }, `Annuler et libérer ${own.units} soldats`, 'btn wide', {
        about: named(slot),
      }),
  );
}

/** The rounds that can still be prepared. */
export function planning(w: WarState): string {
  if (!w.plans.length) return '';
  // On Friday both sides are asked for an entry; after that the invader alone is. The defender
  // then reads that the rival chooses.
  const votes = w.day === FRIDAY || w.role === INVADER;
  return section(
    'vg-plans',
    '<h3>Préparer les prochaines manches</h3>',
    text(
      '',
      'Un ordre réserve les soldats dès maintenant jusqu’à la fin de la manche. Modifie-le ou annule-le avant son départ automatique, même si tu prévois de jouer hors connexion.',
    ),
    note(
      votes
        ? 'Vote pour le relais d’entrée. Seuls les votes du monde envahisseur comptent. La majorité décide à l’ouverture. Sans majorité, le premier relais est retenu.'
        : 'L’adversaire choisit son entrée à chaque manche.',
      ` Sur cet objectif, l’envahisseur gagne ${ENTRY} % de puissance collective.`,
    ),
    ...w.plans.map((round) => plan(w, round, votes)),
  );
}

// The battlefield ----------------------------------------------------------------------------------------------------

const LEADS = ['Avantage adverse', 'Égalité', 'Avantage allié'];
/**
 * In the same order as the words above, as both are read at sign + 1: -1 gives the loss, 0 the
 * tie, 1 the gain.
 */
const LEAD_CLASSES = ['loss', 'muted', 'gain'];

/** Who leads on an objective, as its card says it. */
export const lead = (sign: number): string => `<small class="${LEAD_CLASSES[sign + 1]}">${LEADS[sign + 1]}</small>`;

/** An objective of the present round; with a `target` it can be chosen. */
function objective(w: WarState, i: number, sign: number, target?: string | number): string {
  // Efforts lie in one flat list, round after round. With four objectives a round, the second
  // objective of window 2 is at 4 * 2 + 1 = 9.
  const at = OBJECTIVES * w.window + i;
  const sent = w.deployments?.find(({ slot, choice }) => slot === w.window && choice === i);
  // The bar shows these weighed values, while the line above it shows the raw efforts. The two can
  // therefore disagree on who is ahead, and the weighed ones also take in the entry and the sizes
  // of the worlds.
  const [own, rival] = weigh(w.self, w.enemy, at, w.role === INVADER, w.entry);
  // The animation of arriving soldiers depends on this markup: it looks for the tug bar and the
  // good tag, and takes the last child for the words on the lead. So the lead has to stay last.
  // Without any power on either side the bar has no tug class and does not run.
  const inside = [
    vgIcon(OBJECTIVE_ICONS[i]!),
    `<span><b>${esc(w.objectives[i])}</b> · <span class="vg-points">${points(i)}</span></span>`,
    `<small>Puissance · ${grouped(w.self.effort[at] ?? 0)} / ${grouped(w.enemy.effort[at] ?? 0)}</small>`,
    meter(own, own + rival, own + rival ? 'tug' : ''),
    w.entry[w.window] === i ? `<em class="tag">Entrée · +${ENTRY} % pour l’envahisseur</em>` : '',
    sent ? `<em class="tag good">Tes soldats · ${grouped(sent.units)}</em>` : '',
    lead(sign),
  ].join('');
  // Compared with undefined because the first objective's target may be 0, which is a valid
  // choice.
  if (target === undefined) return box('vg-cell', inside);
  const radio = attributes({ type: 'radio', name: 'choice', value: target, required: true, checked: !i });
  return `<label class="vg-cell"><input${radio}>${inside}</label>`;
}

/** The form that sends soldiers into the present round; the forecast beside it fills in what it counts on. */
function engagement(w: WarState, actions: WarState['actions'], cells: string): string {
  const { troops, available, powers, start, window, roundRevision } = w;
  // Other screens name all that are in the city.
  const limit = available > troops ? ' par manche' : '';
  // The slider and the number field start at the same figure, 10 or all the troops if they are
  // fewer.
  const first = Math.min(FIRST_ORDER, troops);
  // The choice is taken out because the radio buttons send it; kept as a hidden field, it would be
  // sent twice under one name. The rest is read from the first offer and serves for whichever
  // objective is picked. There must be an offer, which the caller checks.
  const { choice: _chosen, ...data } = actions[0]!.data;
  // It has no name and so is not sent; the number field carries the value.
  const range = attributes({ type: 'range', 'data-slider': true, min: 1, max: troops, value: first });
  const whole = { type: 'number', inputmode: 'numeric', min: 1, max: troops, value: first, required: true };
  // Without a list of powers the form still works: the slider and the forecast are left out, and
  // the number field and the button remain.
  return formWith(
    { ...sends('war.play', { roundRevision }), 'data-projection': `${start}-${window}` },
    'vg-engage',
    ...Object.entries(data).map(([name, value]) => hidden(name, value!)),
    `<fieldset><legend>Choisis un objectif</legend>${box('vg-grid', cells)}</fieldset>`,
    `<label><span>Soldats à envoyer <small>${grouped(troops)} disponibles${limit}</small></span>`,
    `<input${attributes({ name: 'troops', ...whole })}></label>`,
    powers.length ? `<label>Ajuster les soldats<input${range}></label>` : '',
    powers.length ? `<div class="vg-impact" data-impact="${esc(powers.join(','))}" aria-live="polite"></div>` : '',
    `<button class="go wide">${vgIcon('army')}Engager les troupes</button>`,
    '<small class="muted">Un ordre par manche. Tes soldats rentreront à la fin de cette manche.</small>',
  );
}

/** For somebody who is no reference member: what the fight brings, what the soldiers add, and how they count in full. */
function guest({ start, gold }: WarState, room: number): string {
  // A room of 0 means that the guests' share of this round is used up, which is not the same as
  // having no room at all: that marks somebody who is no guest.
  const effect = room
    ? `Tes soldats ajoutent au plus ${room} de puissance à cette manche.`
    : 'Les renforts de cette manche sont au complet : tes soldats n’y ajoutent plus de puissance.';
  // Both days lie in next week. Five days after its Monday is the first moment of Saturday, so the
  // span takes in the whole of Friday.
  const [monday, saturday] = [0, FRIDAY].map((day) => weekdayAndTime(start + WEEK + day * DAY));
  return remark(
    'gift',
    `Tu combats comme les autres, pour ${gold} or et ${MERIT} mérite par manche et la récompense de clôture.`,
    `${effect} ${capitalized(spelled(ENLISTED))} opérations du lundi au vendredi, soit du ${monday} au ${saturday}, les feront compter en entier la semaine prochaine.`,
  );
}

/** Saturday's four objectives and the way to them. */
export function battlefield(w: WarState): string {
  const { troops, march, occupation } = w;
  const actions = w.actions.filter(({ data }) => data.kind === 'battle');
  // Offers without troops are not enough: the form would ask for at least 1 soldier out of 0. The
  // cards are then shown without radio buttons, and a line further down explains why.
  const ready = actions.length > 0 && troops > 0;
  const { signs } = roundScore(w, w.window);
  // The offers are matched to the objectives by position. An objective without an offer gets no
  // target and stays a plain card.
  const cells = signs.map((sign, i) => objective(w, i, sign, ready ? actions[i]?.data.choice : undefined)).join('');
  // The names stay raw here, as the whole sentence is escaped when it is put in.
  const side = w.role === INVADER ? `Tu envahis le monde ${w.enemy.name}.` : `Tu défends le monde ${w.self.name}.`;
  const sent =
    march &&
    `Garnison au secteur ${esc(march.territory)} · ${grouped(march.units)} unités · puissance ${grouped(march.power)}`;
  // The guest's notice tests the room against undefined, so that a full round, with 0 left, is
  // still explained. It stands ahead of the form, to be read before soldiers are sent.
  return [
    text(
      '',
      `<b>${esc(side)}</b><br><small class="muted">Chaque objectif indique ta puissance collective, puis celle du rival. `,
      'Le résultat tient compte de la taille des deux camps.</small>',
    ),
    w.elsewhere ? text('ok', esc(servesElsewhere(w.elsewhere))) : '',
    ready && w.room !== undefined ? guest(w, w.room) : '',
    ready ? engagement(w, actions, cells) : box('vg-grid', cells),
    actions.length && !troops ? text('', 'Aucune unité disponible. Vérifie la garnison de ta ville.') : '',
    sent ? text('ok', sent) : '',
    list(
      'vg-lines',
      occupation.map(({ territory, name }) => item('', `Secteur ${esc(territory)} · ${esc(name)}`)),
    ),
  ].join('');
}

/*
 * Draws the planner's three dialogs from the phone's record and turns their taps into orders.
 * Levels, prices, refunds and dates come from `rules.ts`, while the chosen target is kept in
 * `phone.chosen.planner`. Order buttons carry what the player saw in their id, joined by `|`; the
 * tap handlers split it back into the fields of an order, so that a plan changed in between is
 * refused. Paying for a path and cancelling take two presses, the first of which arms a key. While
 * an order is unanswered, the handlers send no other.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import type { Order } from '../../engine/commands.ts';
import { DAY, MAX_ABSENCE } from '../../ground/lookups.ts';
import type { Cost } from '../../ground/records.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import type { Leader } from '../../numbers/armies.ts';
import { buildCost, expandCost } from '../../numbers/economy/prices.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import { arm, armed, ask, control, unanswered } from '../../phone/kit/orders.ts';
import { buildingName, facilityArt } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { howTo } from '../../phone/kit/pieces.ts';
import { clock, levelName, n, t } from '../../phone/kit/text.ts';
import { FIRST_GOAL, headings } from './panel.ts';
import {
  capacity,
  forecast,
  type PathStep,
  pathTo,
  type PlanEntry,
  type PlanPath,
  type PlanQuote,
  quote,
  removal,
} from './rules.ts';

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1400;

/**
 * Must not exceed the limit of the same name in `rules.ts`: above it `pathTo` gives null and the
 * target page shrinks to a link to the building list.
 */
const TOP_LEVEL = 25;
const QUICK_GOALS = [5, 10, 15, 20, 25];

type Amount = Pick<Cost, 'food' | 'metal'>;

const sum = (list: readonly Amount[]): Amount => ({
  food: list.reduce((total, { food }) => total + food, 0),
  metal: list.reduce((total, { metal }) => total + metal, 0),
});

/** The seat's record serves the rules as a commander's. */
const me = (phone: Phone): Leader => phone.m as unknown as Leader;
/**
 * A record without a plan reads as an empty one at revision 0, the same state that `fresh` in the
 * rules starts from, and the record itself is left unchanged.
 */
const plan = (phone: Phone) => phone.m.plan ?? { revision: 0, queue: [] };
/**
 * The revision is passed along because an accepted order raises it, which lets a changed plan
 * count as the answer.
 */
const waiting = (phone: Phone): boolean => unanswered(phone, 'planner', plan(phone).revision);
/**
 * The order follows `BUILDINGS`, not the layout. Buildings without a place are left out, as
 * `quote` and `pathTo` give null for them.
 */
const placed = (phone: Phone): string[] => Object.keys(BUILDINGS).filter((id) => own(phone.m.layout, id));

const stepName = (step: Pick<PlanEntry, 'id' | 'level'>): string => `${buildingName(step.id)} → ${step.level}`;
const amount = ({ food, metal }: Amount): string =>
  `${n(food)} ${t('vivres', 'food')} · ${n(metal)} ${t('métal', 'metal')}`;

/** A wide link to the feature. */
export const link = (phone: Phone, make = go): string =>
  make('bpHome', `${headings().bpHome} · ${plan(phone).queue.length}/${capacity(phone.m)}`);

// The target.

function targetCard(phone: Phone, { from }: PlanPath): string {
  const { goal, level } = phone.chosen.planner;
  // The level that stands now. `from` also counts running jobs and reservations, so it can be
  // higher.
  const current = phone.m.buildings[goal];
  // The button carries the level it leads to, not a difference, so pressing the same button twice
  // cannot move the target by two.
  const step = (next: number, sign: string) =>
    button('bpLevel', sign, {
      id: next,
      disabled: next < 1 || next > TOP_LEVEL,
      spoken: `${t('Objectif ', 'Target ')}${next}`,
    });
  const quick = (value: number) =>
    button('bpLevel', String(value), { id: value, look: value === level ? 'on' : '', disabled: value === level });
  return panel(`
    <div class="bp-goal">
      ${facilityArt(goal, current)}
      <div>
        <h3>${buildingName(goal)}</h3>
        <p>${t('Niveau actuel ', 'Current level ')}${current} · ${t('Prévu ', 'Planned ')}${from}</p>
      </div>
    </div>
    ${go('bpPick', headings().bpPick)}
    <div class="vr-steps">
      ${step(level - 1, '−')}
      <b>${t('Objectif ', 'Target ')}${level} / ${TOP_LEVEL}</b>
      ${step(level + 1, '+')}
    </div>
    <div class="bp-quick">${QUICK_GOALS.map(quick).join('')}</div>
  `);
}

function reserveAction(phone: Phone, { batch, pay, stamp }: PlanPath): string {
  const { goal, level } = phone.chosen.planner;
  if (!batch.length) return '';
  // Holds everything the confirmation depends on, in the order in which `payPath` takes it apart.
  // Laboratory 5 at revision 4 begins with `lab|5|4|`, followed by the stamp, whose parts are
  // joined by dots and so survive the split. If the goal, the plan or the price changes, the key
  // changes too, and a payment armed for the old one is no longer offered.
  const key = `${goal}|${level}|${plan(phone).revision}|${stamp}`;
  if (!armed(phone, `pay:${key}`)) {
    const text = `${t('Réserver les premiers travaux', 'Reserve first projects')} (${batch.length})`;
    return button('bpReview', text, { id: key, look: 'vr-go vr-wide', disabled: waiting(phone) });
  }
  return `
    <p class="vr-note danger">${t(
      'Les ressources seront déduites maintenant. Les équipes libres commencent immédiatement. Seuls les travaux en attente sont remboursables.',
      'Resources will be deducted now. Free crews start immediately. Only waiting projects can be refunded.',
    )}</p>
    ${control(phone, 'bpPay', `${t('Confirmer', 'Confirm')} · ${amount(pay)}`, { id: key, disabled: waiting(phone) })}
    ${button('bpKeep', t('Annuler', 'Cancel'), { look: 'vr-wide' })}
  `;
}

/** The first step that cannot be reserved, and why. */
function obstacle(phone: Phone, { list, pay }: PlanPath): string {
  // The first blocked step comes right after the batch, so `pay` is the price of exactly the steps
  // before it.
  const step = list.find(({ blocked }) => blocked);
  if (!step) return '';
  // The stock must cover the batch as well as this step. With 120 food, a batch of 100 and a step
  // of 50, 30 food is lacking. A resource that suffices shows 0 instead of a negative amount.
  const lack = (key: 'food' | 'metal') => Math.max(0, Math.ceil(step[key] + pay[key] - phone.m[key]));
  const texts = {
    '': '',
    land: t('Agrandis la ville depuis le QG.', 'Expand the city from HQ.'),
    space: t('Attends une place ou développe le bureau.', 'Wait for a slot or upgrade the builders’ office.'),
    cost: t('Il manque ', 'Still needed ') + amount({ food: lack('food'), metal: lack('metal') }),
  };
  return `<p>${stepName(step)} · ${texts[step.blocked]}</p>`;
}

/** What growing the town up to the path's district costs. */
function expansion(phone: Phone, land: number): string {
  if (land <= phone.m.land) return '';
  // One price for each district to be added, taken from the size before it: going from 2 to 4 adds
  // the prices at 2 and at 3.
  const costs = Array.from({ length: land - phone.m.land }, (_, i) => expandCost({ land: phone.m.land + i })!);
  const cores = costs.reduce((total, cost) => total + cost.cores, 0);
  const text = t(
    'À prévoir séparément pour les extensions jusqu’au district ',
    'Budget separately for expansion to district ',
  );
  return `
    <p>${text}${land} · ${amount(sum(costs))} · ${n(cores)} ${t('cristaux', 'crystals')}</p>
    ${go('building', t('Voir le QG', 'View HQ'), 'hq')}
  `;
}

function stepCard(phone: Phone, step: PathStep, i: number): string {
  // `step.land` is the highest district needed so far, so once a step exceeds the town's land, the
  // steps after it show the requirement too.
  const district = step.land > phone.m.land ? `<p>${t('District requis ', 'District required ')}${step.land}</p>` : '';
  // Shows the building as it stands before this step.
  const picture = facilityArt(step.id, step.level - 1);
  return `<li>${picture}<div><b>${i + 1} · ${stepName(step)}</b><span>${amount(step)}</span>${district}</div></li>`;
}

function pathPage(phone: Phone): string {
  const { goal, level } = phone.chosen.planner;
  const path = pathTo(me(phone), goal, level, buildCost);
  // Without a path there is no projected level to draw the target card with, so only the way to
  // another choice remains.
  if (!path) return go('bpPick', headings().bpPick);
  const { list, batch, pay, total, land } = path;
  // Running jobs and reservations already reach the goal. The target card stays, so that a higher
  // level can be chosen.
  if (!list.length) {
    const done = t('Niveau atteint ou déjà prévu.', 'Already reached or planned.');
    return `${targetCard(phone, path)}${panel(`<p>${done}</p>`)}${link(phone)}`;
  }
  const available = () => `<p>${batch.map(stepName).join(' · ')}</p><b>${amount(pay)}</b>`;
  return `
    ${targetCard(phone, path)}
    ${panel(`
      <h3>${t('Réservable maintenant', 'Available now')} · ${batch.length} / ${list.length}</h3>
      ${batch.length ? available() : ''}
      ${reserveAction(phone, path)}
      ${obstacle(phone, path)}
    `)}
    ${link(phone)}
    ${panel(`
      ${title(t('Budget restant pour la cible', 'Remaining target budget'), amount(total))}
      ${tiny(
        t(
          'Coûts actuels des travaux non réservés, QG inclus.',
          'Current cost of all unreserved work, including HQ upgrades.',
        ),
      )}
      ${expansion(phone, land)}
    `)}
    ${panel(`<ol class="bp-steps">${list.map((step, i) => stepCard(phone, step, i)).join('')}</ol>`)}
  `;
}

// The queue.

function overview(phone: Phone): string {
  return panel(`
    ${row(`<b>${t('En attente', 'Waiting')}</b>`, `<b>${plan(phone).queue.length} / ${capacity(phone.m)}</b>`)}
  `);
}

/** A building's picture beside what is planned for it. */
const work = (phone: Phone, id: string, text: string): string =>
  `<span class="bp-work">${facilityArt(id, phone.m.buildings[id])}<span>${text}</span></span>`;

const runningJob = (phone: Phone, { id, end }: { id: string; end: number }): string =>
  panel(
    row(work(phone, id, `<b>${buildingName(id)}</b>`), `<span class="vr-gold">${clock(end - phone.v.time)}</span>`) +
      go('building', t('Chantier actif', 'Active project'), id, buildingName(id)),
  );

/** The building that an entry still waits for. */
function missing(phone: Phone, { id, level: next }: PlanEntry): string {
  // Prices the entry as if the level below it stood, while the other buildings keep their real
  // levels. A prerequisite that is merely reserved or under construction therefore still counts as
  // missing, and the first such one gets the link.
  const record = { ...me(phone), buildings: { ...phone.m.buildings, [id]: next - 1 } };
  const need = buildCost(record, id)?.requires?.find((entry) => entry.have < entry.level);
  return need ? go('building', `${t('Terminer ', 'Finish ')}${buildingName(need.id)} ${need.level}`, need.id) : '';
}

function cancellation(phone: Phone, index: number, key: string): string {
  // Uses the same `removal` as the order itself, so the names and the refund match what will be
  // cancelled. The refund adds up the amounts stored at reservation, not today's prices: two
  // entries of 10 food and 20 metal give back 20 and 40.
  const gone = removal(me(phone), index, buildCost).map((i) => plan(phone).queue[i]!);
  return `
    <p>${gone.map(stepName).join(' · ')}</p>
    <b>${t('Remboursement', 'Refund')} · ${amount(sum(gone))}</b>
    ${control(phone, 'bpCancel', t('Confirmer l’annulation', 'Confirm cancellation'), { id: key, look: 'vr-danger vr-wide', disabled: waiting(phone) })}
    ${button('bpKeep', t('Conserver', 'Keep'), { look: 'vr-wide' })}
  `;
}

function entryCard(phone: Phone, entry: PlanEntry, index: number, dates: ReturnType<typeof forecast>): string {
  // An index means something only together with the revision, since starting, moving or cancelling
  // an entry shifts the others. `submit` reads the two in this order.
  const key = `${index}|${plan(phone).revision}`;
  // The key has to match the "building:level" form that `forecast` writes. An entry that the
  // forecast does not finish within its passes has no date and shows an ellipsis.
  const date = dates.get(`${entry.id}:${entry.level}`);
  const left = date === undefined ? '…' : `≈ ${clock(date - phone.v.time)}`;
  const about = stepName(entry);
  const choices = () => `
    <div class="vr-two">
      ${control(phone, 'bpFirst', t('Priorité', 'Move up'), { id: key, look: '', disabled: !index || waiting(phone), about })}
      ${button('bpAsk', t('Annuler', 'Cancel'), { id: key, disabled: waiting(phone), about })}
    </div>
  `;
  return panel(`
    ${row(work(phone, entry.id, `<b>${about}</b>`), `<span class="vr-gold">${left}</span>`)}
    ${missing(phone, entry)}
    ${armed(phone, `cancel:${key}`) ? cancellation(phone, index, key) : choices()}
  `);
}

/** What a reservation would need, or that it can be made. */
function offerState(phone: Phone, offer: PlanQuote, full: boolean, short: boolean): string {
  if (waiting(phone)) return t('Enregistrement…', 'Saving…');
  // `allowed` fails for the district, a supporting building or the headquarters. The first two are
  // tested here, so when neither is lacking the headquarters level is what remains.
  if (!offer.allowed) {
    if ((offer.land ?? 1) > phone.m.land) return t('Agrandir la ville', 'Expand town');
    const need = offer.requires?.find((entry) => entry.have < entry.level);
    return need
      ? `${t('Prévoir ', 'Plan ')}${buildingName(need.id)} ${need.level}`
      : `${t('Prévoir le QG ', 'Plan HQ ')}${offer.hq}`;
  }
  if (full) return t('File pleine', 'Queue full');
  return short ? t('Ressources insuffisantes', 'Insufficient resources') : t('Réserver', 'Reserve');
}

function offers(phone: Phone): string {
  const { queue, revision } = plan(phone);
  const full = queue.length >= capacity(phone.m);
  const entry = (id: string) => {
    // The offer is for the level after all running and reserved ones: with laboratory 2 in the
    // queue it is laboratory 3. At the top level there is no offer and no button.
    const offer = quote(me(phone), id, buildCost);
    if (!offer) return '';
    // Reservations are paid at once, so the stock is already reduced by everything in the queue
    // and can be compared with this price alone.
    const short = phone.m.food < offer.food || phone.m.metal < offer.metal;
    const state = offerState(phone, offer, full, short);
    const text = `<b>${stepName(offer)}</b><small>${amount(offer)} · ${state}</small>`;
    return control(phone, 'bpAdd', work(phone, id, text), {
      id: `${id}|${offer.level}|${revision}`,
      look: 'vr-wide bp-offer',
      disabled: waiting(phone) || !offer.allowed || short || full,
    });
  };
  return placed(phone).map(entry).join('');
}

function home(phone: Phone): string {
  // Computed once and shared by the cards, because a forecast plays through the whole plan.
  const dates = forecast(me(phone), phone.v.time, buildCost);
  return `
    ${overview(phone)}
    ${go('bpPick', t('Viser un niveau et réserver plusieurs travaux', 'Set a target and reserve multiple projects'))}
    ${phone.m.jobs.map((entry) => runningJob(phone, entry)).join('')}
    ${plan(phone)
      .queue.map((entry, i) => entryCard(phone, entry, i, dates))
      .join('')}
    <h3>${t('Ajouter une amélioration', 'Add an upgrade')}</h3>
    ${offers(phone)}
    ${howTo(
      t(
        `Les ressources sont réservées immédiatement. Chaque équipe libre démarre le premier chantier possible, même hors ligne pendant ${spelled(MAX_ABSENCE / DAY)} jours maximum. Tu peux annuler et récupérer le coût avant le départ.`,
        `Supplies are prepaid. Each free crew starts the first eligible project, including up to ${inEnglish(MAX_ABSENCE / DAY)} days offline. Cancel before work starts for a refund.`,
      ),
      t(
        'Les délais estimés changent avec les bonus. Améliore le bureau pour allonger la file.',
        'Estimates change with bonuses. Upgrade the builders’ office to extend the queue.',
      ),
    )}
  `;
}

function pick(phone: Phone): string {
  const card = (id: string) => {
    const level = phone.m.buildings[id]!;
    const text = `${facilityArt(id, level)}<b>${buildingName(id)}</b><small>${levelName(level)}</small>`;
    return button('bpTarget', text, { id, look: 'vr-card vr-sitecard built' });
  };
  return `<div class="vr-grid">${placed(phone).map(card).join('')}</div>`;
}

function aim(phone: Phone, id: string): void {
  phone.chosen.planner.goal = id;
  // `from` does not depend on the requested level, so the lowest valid goal is enough to learn the
  // projected level.
  const from = pathTo(me(phone), id, 1, buildCost)?.from ?? 0;
  // Two levels above what is planned, kept between `FIRST_GOAL` and the top. A building at 6 with
  // two levels reserved has `from` 8 and gets 10, one at 1 is raised to 5, and one at 24 is held
  // at 25.
  phone.chosen.planner.level = Math.min(TOP_LEVEL, Math.max(FIRST_GOAL, from + 2));
  openDialog(phone, 'bpPath');
  scrollTop(phone);
}

/**
 * `ask` gets the revision known now, for recognising the answer. The order carries its own from
 * the button, which may be older and is the one that the rules compare.
 */
const send = (phone: Phone, order: Order): void => ask(phone, 'planner', plan(phone).revision, order, ANSWER);

function payPath(phone: Phone, key: string): void {
  if (waiting(phone)) return;
  // Same order of parts as the key in `reserveAction`. A missing revision becomes NaN, which
  // equals no revision, so `order` refuses it.
  const [id = '', target, revision, stamp = ''] = key.split('|');
  send(phone, { type: 'planPath', id, level: Number(target), revision: Number(revision), stamp });
  // Moves to the queue, where the reserved projects appear, without waiting for the answer.
  openDialog(phone, 'bpHome');
  scrollTop(phone);
}

function submit(phone: Phone, action: string, key: string): void {
  if (waiting(phone)) return;
  const fields = key.split('|');
  // An offer's key is building, level and revision. The level is sent so that `reserve` can refuse
  // when the next level is no longer the one shown.
  if (action === 'bpAdd') {
    const [id = '', next, revision] = fields;
    send(phone, { type: 'planAdd', id, level: Number(next), revision: Number(revision) });
    return;
  }
  // The other two actions share a key of index and revision. The defaults of -1 match neither an
  // entry nor a revision.
  const [index = -1, revision = -1] = fields.map(Number);
  send(phone, { type: action === 'bpFirst' ? 'planFirst' : 'planCancel', index, revision });
}

/** A button that aims at a building’s level. */
export const target = (id: string): string =>
  button('bpTarget', t('Viser un niveau', 'Set a target level'), { id, look: 'vr-wide' });

/**
 * The keys are the names that `go` and `openDialog` use, and the same ones under which `headings`
 * gives the titles.
 */
export const dialogs: Screens['dialogs'] = {
  bpHome: home,
  bpPick: pick,
  bpPath: pathPage,
};

export const taps: Screens['taps'] = {
  bpTarget: aim,
  bpLevel(phone, id) {
    phone.chosen.planner.level = Number(id);
  },
  // The prefix keeps this confirmation apart from a cancellation, and it must equal the one that
  // `reserveAction` looks for with `armed`.
  bpReview: (phone, id) => arm(phone, `pay:${id}`),
  bpPay: payPath,
  // Pairs with the `cancel:` test in `entryCard`. With index and revision in the key, the
  // confirmation opens on one card and lapses when the plan changes.
  bpAsk: (phone, id) => arm(phone, `cancel:${id}`),
  bpKeep() {},
  bpAdd: (phone, id) => submit(phone, 'bpAdd', id),
  bpFirst: (phone, id) => submit(phone, 'bpFirst', id),
  bpCancel: (phone, id) => submit(phone, 'bpCancel', id),
};

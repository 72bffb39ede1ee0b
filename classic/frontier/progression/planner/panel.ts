import type { Order } from '../../engine/commands.ts';
import './panel.css';
import type { Leader } from '../../numbers/armies.ts';
import { buildCost, expandCost } from '../../numbers/economy/prices.ts';
import type { Cost } from '../../ground/records.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { facilityArt } from '../../phone/kit/outpost.ts';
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

export interface PlannerPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** A button that aims at a building’s level. */
  target(building: string): string;
}

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1400;

const TOP_LEVEL = 25;
const FIRST_GOAL = 5;
const QUICK_GOALS = [5, 10, 15, 20, 25];

type Amount = Pick<Cost, 'food' | 'metal'>;

const sum = (list: readonly Amount[]): Amount => ({
  food: list.reduce((total, { food }) => total + food, 0),
  metal: list.reduce((total, { metal }) => total + metal, 0),
});

/** The queue of prepaid constructions, and the way to a building's level. */
export function plannerPhone(ui: PanelContext): PlannerPanel {
  const { t } = ui;
  let goal = 'hq';
  let level = FIRST_GOAL;
  /** The path, and the queue entry, that wait for a second tap. */
  let confirm = '';
  let cancel = '';
  /** The plan's revision when the last order left, and the monotonic time at which its block ends. */
  let sent = { revision: -1, until: 0 };

  /** The seat's record serves the rules as a commander's. */
  const me = (): Leader => ui.m as unknown as Leader;
  const plan = () => ui.m.plan ?? { revision: 0, queue: [] };
  const waiting = (): boolean => plan().revision === sent.revision && performance.now() < sent.until;
  const placed = (): string[] => Object.keys(BUILDINGS).filter((id) => own(ui.m.layout, id));

  const headings = () => ({
    bpHome: t('Planifier les travaux', 'Plan construction'),
    bpPick: t('Choisir un bâtiment', 'Choose a building'),
    bpPath: t('Objectif de construction', 'Building target'),
  });

  const siteName = (id: string): string => ui.label(own(BUILDINGS, id));
  const stepName = (step: Pick<PlanEntry, 'id' | 'level'>): string => `${siteName(step.id)} → ${step.level}`;
  const amount = ({ food, metal }: Amount): string =>
    `${ui.n(food)} ${t('vivres', 'food')} · ${ui.n(metal)} ${t('métal', 'metal')}`;

  const link = (): string => ui.go('bpHome', `${headings().bpHome} · ${plan().queue.length}/${capacity(ui.m)}`);

  // The target.

  function targetCard({ from }: PlanPath): string {
    const current = ui.m.buildings[goal];
    const step = (next: number, sign: string) =>
      ui.button(
        'bpLevel',
        sign,
        '',
        next < 1 || next > TOP_LEVEL,
        next,
        `aria-label="${t('Objectif ', 'Target ')}${next}"`,
      );
    const quick = (value: number) =>
      ui.button('bpLevel', String(value), value === level ? 'on' : '', value === level, value);
    return ui.panel(`
      <div class="bp-goal">
        ${facilityArt(goal, current)}
        <div>
          <h3>${siteName(goal)}</h3>
          <p>${t('Niveau actuel ', 'Current level ')}${current} · ${t('Prévu ', 'Planned ')}${from}</p>
        </div>
      </div>
      ${ui.go('bpPick', headings().bpPick)}
      <div class="vr-steps">
        ${step(level - 1, '−')}
        <b>${t('Objectif ', 'Target ')}${level} / ${TOP_LEVEL}</b>
        ${step(level + 1, '+')}
      </div>
      <div class="bp-quick">${QUICK_GOALS.map(quick).join('')}</div>
    `);
  }

  function reserveAction({ batch, pay, stamp }: PlanPath): string {
    if (!batch.length) return '';
    const key = `${goal}|${level}|${plan().revision}|${stamp}`;
    if (confirm !== key) {
      const text = `${t('Réserver les premiers travaux', 'Reserve first projects')} (${batch.length})`;
      return ui.button('bpReview', text, 'vr-go vr-wide', waiting(), key);
    }
    return `
      <p class="vr-note danger">${t(
        'Les ressources seront déduites maintenant. Les équipes libres commencent immédiatement. Seuls les travaux en attente sont remboursables.',
        'Resources will be deducted now. Free crews start immediately. Only waiting projects can be refunded.',
      )}</p>
      ${ui.control('bpPay', `${t('Confirmer', 'Confirm')} · ${amount(pay)}`, waiting(), key)}
      ${ui.button('bpKeep', t('Annuler', 'Cancel'), 'vr-wide')}
    `;
  }

  /** The first step that cannot be reserved, and why. */
  function obstacle({ list, pay }: PlanPath): string {
    const step = list.find(({ blocked }) => blocked);
    if (!step) return '';
    const lack = (key: 'food' | 'metal') => Math.max(0, Math.ceil(step[key] + pay[key] - ui.m[key]));
    const texts = {
      '': '',
      land: t('Agrandis la ville depuis le QG.', 'Expand the city from HQ.'),
      space: t('Attends une place ou développe le bureau.', 'Wait for a slot or upgrade the builders’ office.'),
      cost: t('Il manque ', 'Still needed ') + amount({ food: lack('food'), metal: lack('metal') }),
    };
    return `<p>${stepName(step)} · ${texts[step.blocked]}</p>`;
  }

  /** What growing the town up to the path's district costs. */
  function expansion(land: number): string {
    if (land <= ui.m.land) return '';
    const costs = Array.from({ length: land - ui.m.land }, (_, i) => expandCost({ land: ui.m.land + i })!);
    const cores = costs.reduce((total, cost) => total + cost.cores, 0);
    const text = t(
      'À prévoir séparément pour les extensions jusqu’au district ',
      'Budget separately for expansion to district ',
    );
    return `
      <p>${text}${land} · ${amount(sum(costs))} · ${ui.n(cores)} ${t('cristaux', 'crystals')}</p>
      ${ui.go('building', t('Voir le QG', 'View HQ'), 'hq')}
    `;
  }

  function stepCard(step: PathStep, i: number): string {
    const district = step.land > ui.m.land ? `<p>${t('District requis ', 'District required ')}${step.land}</p>` : '';
    return `<li><b>${i + 1} · ${stepName(step)}</b><span>${amount(step)}</span>${district}</li>`;
  }

  function pathPage(): string {
    const path = pathTo(me(), goal, level, buildCost);
    if (!path) return ui.go('bpPick', headings().bpPick);
    const { list, batch, pay, total, land } = path;
    if (!list.length) {
      const done = t('Niveau atteint ou déjà prévu.', 'Already reached or planned.');
      return `${targetCard(path)}${ui.panel(`<p>${done}</p>`)}${link()}`;
    }
    const available = () => `<p>${batch.map(stepName).join(' · ')}</p><b>${amount(pay)}</b>`;
    return `
      ${targetCard(path)}
      ${ui.panel(`
        <h3>${t('Réservable maintenant', 'Available now')} · ${batch.length} / ${list.length}</h3>
        ${batch.length ? available() : ''}
        ${reserveAction(path)}
        ${obstacle(path)}
      `)}
      ${link()}
      ${ui.panel(`
        ${ui.title(t('Budget restant pour la cible', 'Remaining target budget'), amount(total))}
        ${ui.tiny(
          t(
            'Coûts actuels des travaux non réservés, QG inclus.',
            'Current cost of all unreserved work, including HQ upgrades.',
          ),
        )}
        ${expansion(land)}
      `)}
      ${ui.panel(`<ol class="bp-steps">${list.map(stepCard).join('')}</ol>`)}
    `;
  }

  // The queue.

  function overview(): string {
    return ui.panel(`
      ${ui.row(`<b>${t('En attente', 'Waiting')}</b>`, `<b>${plan().queue.length} / ${capacity(ui.m)}</b>`)}
      <p>${t(
        'Les ressources sont réservées immédiatement. Chaque équipe libre démarre le premier chantier possible, même hors ligne pendant sept jours maximum. Tu peux annuler et récupérer le coût avant le départ.',
        'Supplies are prepaid. Each free crew starts the first eligible project, including up to seven days offline. Cancel before work starts for a refund.',
      )}</p>
      ${ui.tiny(
        t(
          'Les délais estimés changent avec les bonus. Améliore le bureau pour allonger la file.',
          'Estimates change with bonuses. Upgrade the builders’ office to extend the queue.',
        ),
      )}
    `);
  }

  const runningJob = ({ id, end }: { id: string; end: number }): string =>
    ui.panel(
      ui.row(`<b>${siteName(id)}</b>`, `<span class="vr-gold">${ui.clock(end - ui.v.time)}</span>`) +
        ui.go('building', t('Chantier actif', 'Active project'), id),
    );

  /** The building that an entry still waits for. */
  function missing({ id, level: next }: PlanEntry): string {
    const record = { ...me(), buildings: { ...ui.m.buildings, [id]: next - 1 } };
    const need = buildCost(record, id)?.requires?.find((entry) => entry.have < entry.level);
    return need ? ui.go('building', `${t('Terminer ', 'Finish ')}${siteName(need.id)} ${need.level}`, need.id) : '';
  }

  function cancellation(index: number, key: string): string {
    const gone = removal(me(), index, buildCost).map((i) => plan().queue[i]);
    return `
      <p>${gone.map(stepName).join(' · ')}</p>
      <b>${t('Remboursement', 'Refund')} · ${amount(sum(gone))}</b>
      ${ui.control('bpCancel', t('Confirmer l’annulation', 'Confirm cancellation'), waiting(), key, 'vr-danger vr-wide')}
      ${ui.button('bpKeep', t('Conserver', 'Keep'), 'vr-wide')}
    `;
  }

  function entryCard(entry: PlanEntry, index: number, dates: ReturnType<typeof forecast>): string {
    const key = `${index}|${plan().revision}`;
    const date = dates.get(`${entry.id}:${entry.level}`);
    const left = date === undefined ? '…' : `≈ ${ui.clock(date - ui.v.time)}`;
    const choices = () => `
      <div class="vr-two">
        ${ui.control('bpFirst', t('Priorité', 'Move up'), !index || waiting(), key, '')}
        ${ui.button('bpAsk', t('Annuler', 'Cancel'), '', waiting(), key)}
      </div>
    `;
    return ui.panel(`
      ${ui.row(`<b>${stepName(entry)}</b>`, `<span class="vr-gold">${left}</span>`)}
      ${missing(entry)}
      ${cancel === key ? cancellation(index, key) : choices()}
    `);
  }

  /** What a reservation would need, or that it can be made. */
  function offerState(offer: PlanQuote, full: boolean, short: boolean): string {
    if (waiting()) return t('Enregistrement…', 'Saving…');
    if (!offer.allowed) {
      if ((offer.land ?? 1) > ui.m.land) return t('Agrandir la ville', 'Expand town');
      const need = offer.requires?.find((entry) => entry.have < entry.level);
      return need
        ? `${t('Prévoir ', 'Plan ')}${siteName(need.id)} ${need.level}`
        : `${t('Prévoir le QG ', 'Plan HQ ')}${offer.hq}`;
    }
    if (full) return t('File pleine', 'Queue full');
    return short ? t('Ressources insuffisantes', 'Insufficient resources') : t('Réserver', 'Reserve');
  }

  function offers(): string {
    const { queue, revision } = plan();
    const full = queue.length >= capacity(ui.m);
    const entry = (id: string) => {
      const offer = quote(me(), id, buildCost);
      if (!offer) return '';
      const short = ui.m.food < offer.food || ui.m.metal < offer.metal;
      const state = offerState(offer, full, short);
      return ui.control(
        'bpAdd',
        `<b>${stepName(offer)}</b><small>${amount(offer)} · ${state}</small>`,
        waiting() || !offer.allowed || short || full,
        `${id}|${offer.level}|${revision}`,
        'vr-wide bp-offer',
      );
    };
    return placed().map(entry).join('');
  }

  function home(): string {
    const dates = forecast(me(), ui.v.time, buildCost);
    return `
      ${overview()}
      ${ui.go('bpPick', t('Viser un niveau et réserver plusieurs travaux', 'Set a target and reserve multiple projects'))}
      ${ui.m.jobs.map(runningJob).join('')}
      ${plan()
        .queue.map((entry, i) => entryCard(entry, i, dates))
        .join('')}
      <h3>${t('Ajouter une amélioration', 'Add an upgrade')}</h3>
      ${offers()}
    `;
  }

  const pick = (): string =>
    placed()
      .map((id) => ui.go('bpTarget', `${siteName(id)} · ${ui.m.buildings[id]}`, id))
      .join('');

  function aim(id: string): void {
    goal = id;
    const from = pathTo(me(), id, 1, buildCost)?.from ?? 0;
    level = Math.min(TOP_LEVEL, Math.max(FIRST_GOAL, from + 2));
    ui.open('bpPath');
    ui.scrollTop();
  }

  function send(command: Order): void {
    sent = { revision: plan().revision, until: performance.now() + ANSWER };
    ui.send(command);
  }

  function payPath(key: string): void {
    if (waiting()) return;
    const [id, target, revision, stamp] = key.split('|');
    send({ type: 'planPath', id, level: Number(target), revision: Number(revision), stamp });
    ui.open('bpHome');
    ui.scrollTop();
  }

  function submit(action: string, key: string): void {
    if (waiting()) return;
    const fields = key.split('|');
    if (action === 'bpAdd') {
      const [id, next, revision] = fields;
      send({ type: 'planAdd', id, level: Number(next), revision: Number(revision) });
      return;
    }
    const [index, revision] = fields.map(Number);
    send({ type: action === 'bpFirst' ? 'planFirst' : 'planCancel', index, revision });
  }

  return {
    headings,
    link,
    target: (id) => ui.button('bpTarget', t('Viser un niveau', 'Set a target level'), 'vr-wide', false, id),
    panels: () => ({ bpHome: home, bpPick: pick, bpPath: pathPage }),
    click(action, id) {
      if (!action.startsWith('bp')) return false;
      confirm = '';
      switch (action) {
        case 'bpTarget':
          aim(id);
          return true;
        case 'bpLevel':
          level = Number(id);
          return true;
        case 'bpReview':
          confirm = id;
          return true;
        case 'bpPay':
          payPath(id);
          return true;
        case 'bpAsk':
          cancel = id;
          return true;
      }
      cancel = '';
      if (action === 'bpKeep') return true;
      if (action !== 'bpAdd' && action !== 'bpFirst' && action !== 'bpCancel') return false;
      submit(action, id);
      return true;
    },
    reset() {
      cancel = '';
      confirm = '';
      goal = 'hq';
      level = FIRST_GOAL;
    },
  };
}

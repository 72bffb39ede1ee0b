import './panel.css';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { recruitSpace } from '../specialists/rules.ts';
import { groups, limit, room, size, waiting } from './rules.ts';
import { FOOD } from './tables.ts';

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1300;

export interface MusterPanel extends PanelExtension {
  /** A wide button to the queue, for the garrison's screen. */
  link(): string;
}

/** The screen that shows and fills the recruit queue. */
export function musterPhone(ui: PanelContext): MusterPanel {
  /** The amount that the player chose; 0 stands for one group. */
  let chosen = 0;
  /** The queue's revision when the last order left, and the monotonic time at which its block ends. */
  let sent = { revision: -1, until: 0 };

  const revision = () => ui.m.muster?.revision ?? 0;
  const blocked = () => sent.revision === revision() && performance.now() < sent.until;
  const heading = () => ui.t('File de recrutement', 'Recruit queue');

  /** What the garrison, the queue and the food allow now. */
  function offer() {
    const free = Math.max(0, ui.m.capacity - ui.m.troops - recruitSpace(ui.m));
    const top = Math.max(0, Math.min(free, room(ui.m), Math.floor(ui.m.food / FOOD)));
    return { free, top, amount: Math.min(top, chosen || size(ui.m)) };
  }

  const trainingTime = (count: number) =>
    ui.m.fastTimers ? 2 : Math.ceil((6 + Math.ceil(count / 3)) / ui.m.recruitRate);

  const timeLeft = () => (ui.m.training ? Math.max(0, ui.m.training.end - ui.v.time) : 0);

  /** When `count` more recruits would have trained behind everybody else, and what they cost. */
  function estimate(count: number): string {
    const ahead = [...(ui.m.muster?.queue ?? []), ...groups(count, size(ui.m))];
    const seconds = ahead.reduce((sum, group) => sum + trainingTime(group), timeLeft());
    const finish = `${ui.t('Fin estimée dans', 'Estimated finish in')} ${ui.clock(seconds)}`;
    return `${finish} · ${ui.n(FOOD * count)} ${ui.t('rations', 'food')}`;
  }

  /** Why nobody can be ordered now. */
  function obstacle(free: number): string {
    if (!free) return ui.t('Garnison pleine.', 'Garrison full.');
    if (!room(ui.m)) return ui.t('File pleine.', 'Queue full.');
    return ui.t('Rations insuffisantes.', 'Not enough food.');
  }

  const choice = (id: string, text: string, disabled: boolean, name = '') =>
    ui.button('muAmount', text, '', disabled, id, name && `aria-label="${name}"`);

  function orderCard(): string {
    const { free, top, amount } = offer();
    const label = `${ui.t('Former', 'Train')} ${ui.n(amount)}`;
    return ui.panel(`
      ${ui.row(ui.t('Places libres', 'Open beds'), `<b>${ui.n(free)}</b>`)}
      ${ui.row(ui.t('Rations disponibles', 'Available food'), `<b>${ui.n(ui.m.food)}</b>`)}
      <p>${ui.t(
        'Chaque recrue coûte trois rations. Les groupes se forment à la suite, même hors ligne. Les places et les rations sont réservées dès la commande.',
        'Each recruit costs three food. Groups train in order, even offline. Beds and food are reserved when you place the order.',
      )}</p>
      <div class="mu-steps">
        ${choice('-', '−', amount <= 1, ui.t('Réduire', 'Decrease'))}
        <b>${ui.n(amount)}</b>
        ${choice('+', '+', amount >= top, ui.t('Augmenter', 'Increase'))}
      </div>
      <div class="mu-sizes">
        ${choice('group', `+${ui.n(size(ui.m))}`, amount >= top)}
        ${choice('half', '½', !top)}
        ${choice('max', 'Max', !top)}
      </div>
      ${ui.tiny(amount ? estimate(amount) : obstacle(free))}
      ${ui.control('muAdd', label, !amount || blocked(), `${revision()}-${amount}`)}
    `);
  }

  function queueCard(): string {
    const { training, muster } = ui.m;
    const queue = muster?.queue ?? [];
    const active = training ? `+${ui.n(training.count)} · ${ui.clock(timeLeft())}` : '—';
    const hint = ui.t(
      'Retirer un groupe en attente rembourse ses rations. Le groupe en cours termine sa formation.',
      'Removing a waiting group refunds its food. The active group finishes training.',
    );
    return ui.panel(`
      ${ui.row(ui.t('En formation', 'Training'), `<b>${active}</b>`)}
      ${training ? ui.go('fxStock', ui.t('Accélérer à la manufacture', 'Speed up at the factory')) : ''}
      ${ui.row(ui.t('Groupes en attente', 'Waiting groups'), `<b>${queue.length} / ${limit}</b>`)}
      ${queue.length ? ui.tiny(hint) : ''}
      ${queue.map(waitingRow).join('')}
    `);
  }

  function waitingRow(group: number, index: number): string {
    const refund = `${ui.t('Retirer', 'Remove')} · +${ui.n(FOOD * group)}`;
    return ui.row(
      `+${ui.n(group)} · ${ui.clock(trainingTime(group))}`,
      ui.control('muCancel', refund, blocked(), `${revision()}-${index}`, ''),
    );
  }

  function choose(id: string): void {
    const { top, amount } = offer();
    const amounts: Record<string, number> = {
      '-': amount - 1,
      '+': amount + 1,
      group: amount + size(ui.m),
      half: Math.ceil(top / 2),
      max: top,
    };
    chosen = Math.max(1, Math.min(top, amounts[id]));
  }

  /** Sends the order of a control, unless the screen it was tapped on is out of date. */
  function submit(action: string, id: string): void {
    const [seen, number] = id.split('-').map(Number);
    if (blocked() || seen !== revision() || (action === 'muAdd' && number !== offer().amount)) return;
    sent = { revision: seen, until: performance.now() + ANSWER };
    chosen = 0;
    ui.send(
      action === 'muAdd'
        ? { type: 'musterAdd', revision: seen, count: number }
        : { type: 'musterCancel', revision: seen, index: number },
    );
  }

  return {
    headings: () => ({ muHome: heading() }),
    panels: () => ({ muHome: () => orderCard() + queueCard() }),
    link() {
      const recruits = waiting(ui.m);
      return ui.go('muHome', heading() + (recruits ? ` · +${ui.n(recruits)}` : ''));
    },
    click(action, id) {
      if (action === 'muAmount') choose(id);
      else if (action === 'muAdd' || action === 'muCancel') submit(action, id);
      else return false;
      return true;
    },
    reset() {
      chosen = 0;
      sent = { revision: -1, until: 0 };
    },
  };
}

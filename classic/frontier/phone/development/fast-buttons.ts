import type { PanelContext } from '../kit/context.ts';
import { fastQuote } from '../../progression/timed-tasks.ts';

/** Most minutes of the two offers. */
const LIMITS = [5, 30];

/** Buttons that shorten the running study or district restoration; empty when there is nothing to buy. */
export function fastButtons(ui: PanelContext, kind: 'study' | 'district'): string {
  const buttons: string[] = [];
  let shown = 0;
  for (const limit of LIMITS) {
    const quote = fastQuote(ui.m, kind, ui.v.time, limit);
    // A job about to end would get the same offer twice.
    if (!quote || quote.minutes === shown) continue;
    shown = quote.minutes;
    const text = `${ui.t('Accélérer', 'Speed up')} · −${ui.clock(quote.seconds)} · ${ui.n(quote.cost)} ${quote.cost === 1 ? ui.t('noyau', 'core') : ui.t('noyaux', 'cores')}`;
    buttons.push(ui.control('pgFast', text, ui.m.cores < quote.cost, `${kind}|${limit}|${quote.id}`, 'vr-wide'));
  }
  if (!buttons.length) return '';
  const rule = ui.t(
    'Prix par minute commencée. Il augmente toutes les 15 minutes achetées sur ce projet.',
    'Each started minute counts. The rate rises every 15 purchased minutes on this project.',
  );
  return buttons.join('') + ui.tiny(rule);
}

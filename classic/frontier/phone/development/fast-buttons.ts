import { RATE_MINUTES } from '../../progression/construction-crews.ts';
import { fastQuote } from '../../progression/timed-tasks.ts';
import { tiny } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { clock, n, t } from '../kit/text.ts';

/** Most minutes of the two offers. */
const LIMITS = [5, 30];

/** Buttons that shorten the running study or district restoration; empty when there is nothing to buy. */
export function fastButtons(phone: Phone, kind: 'study' | 'district'): string {
  const buttons: string[] = [];
  let shown = 0;
  for (const limit of LIMITS) {
    const quote = fastQuote(phone.m, kind, phone.v.time, limit);
    // A job about to end would get the same offer twice.
    if (!quote || quote.minutes === shown) continue;
    shown = quote.minutes;
    const text = `${t('Accélérer', 'Speed up')} · −${clock(quote.seconds)} · ${n(quote.cost)} ${quote.cost === 1 ? t('noyau', 'core') : t('noyaux', 'cores')}`;
    buttons.push(
      control(phone, 'pgFast', text, {
        id: `${kind}|${limit}|${quote.id}`,
        look: 'vr-wide',
        disabled: phone.m.cores < quote.cost,
      }),
    );
  }
  if (!buttons.length) return '';
  const rule = t(
    `Prix par minute commencée. Il augmente toutes les ${RATE_MINUTES} minutes achetées sur ce projet.`,
    `Each started minute counts. The rate rises every ${RATE_MINUTES} purchased minutes on this project.`,
  );
  return buttons.join('') + tiny(rule);
}

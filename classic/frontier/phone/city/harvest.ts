/** Surpluses that buildings hold ready inside the main front. */
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { control, unavailable } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { resourceName } from '../kit/stocks.ts';
import { n, t } from '../kit/text.ts';

/** Collects a building's surplus. */
export function collect(phone: Phone, id: string): void {
  // A missing harvest table counts as an empty one, so a building without a batch sends no order.
  if (!phone.embedded || unavailable(phone) || !own(phone.m.harvest ?? {}, id)) return;
  phone.send({ type: 'cityHarvest', id });
}

export function harvestButton(phone: Phone, id: string): string {
  const batch = own(phone.m.harvest ?? {}, id);
  // The empty string lets callers paste the result into their markup without asking first whether
  // anything is ready.
  if (!batch) return '';
  const { resource, amount } = batch;
  // The resource name is lowered because it follows the amount inside the button's text.
  const load = `${n(amount)} ${resourceName(resource).toLowerCase()}`;
  const label = `<span class="vr-num ${resource}">${icon(resource)}</span>${t('Récolter', 'Collect')} · ${load}`;
  return control(phone, 'cityHarvest', label, { id, look: 'vr-wide vr-blue' });
}

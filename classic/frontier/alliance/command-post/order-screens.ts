/** Orders to the council: each leaves at its second press. */
import type { Order } from '../../engine/commands.ts';
import { button } from '../../phone/kit/markup.ts';
import { armed, control, sendConfirmed, unavailable } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';

type Base = 'type' | 'alliance' | 'leader' | 'season';
type Without<T> = T extends unknown ? Omit<T, Base> : never;
/** What an order says besides whom it is addressed to. */
type Resolution = Without<Order<'allianceOrder'>>;

/** A button that carries the whole order: a change of season or leader makes it another one, not yet confirmed. */
export function resolve(
  phone: Phone,
  resolution: Resolution,
  text: string,
  { look = 'vr-wide', disabled = false } = {},
): string {
  const { m, v } = phone;
  const head = { type: 'allianceOrder', alliance: m.alliance, leader: m.command!.leader, season: v.season };
  const id = JSON.stringify({ ...head, ...resolution });
  if (!armed(phone, id)) return control(phone, 'cpOrder', text, { id, look, disabled });
  const sure = `${t('Confirmer', 'Confirm')} · ${text}`;
  return (
    control(phone, 'cpOrder', sure, { id, look: 'vr-go vr-wide', disabled }) +
    button('cpCancel', t('Annuler', 'Cancel'), { look: 'vr-wide' })
  );
}

export function order(phone: Phone, id: string): void {
  if (!unavailable(phone)) sendConfirmed(phone, id, JSON.parse(id) as Order<'allianceOrder'>);
}

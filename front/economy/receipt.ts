import { CRATE, TOOL_MINUTES } from '../../shared/city-numbers.ts';
import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import { ALLIANCE_SHARE } from './tables.ts';

/** What a player is asked before gold is spent; nothing about what is free or no longer offered. */
export function purchaseQuestion(
  economy: StateSnapshot['economy'],
  { action, id }: ActionRequest,
  gold: number,
): string | undefined {
  if (action === 'economy.orderGoods') {
    const good = economy?.goods?.find((offer) => offer.id === id);
    if (!good) return undefined;
    return `Acheter ${good.amount} × ${good.name} pour ${good.price} or ? Après cet achat, il te restera ${gold - good.price} or.`;
  }
  const offer = action === 'economy.buyItem' && economy?.supplies?.stock.find(({ key }) => key === id);
  if (!offer) return undefined;
  const name = economy?.supplies?.items[offer.id]?.name ?? offer.id;
  const share = offer.group ? ` Ton alliance recevra ${offer.price / ALLIANCE_SHARE} or.` : '';
  return `Acheter ${name} pour ${offer.price} or ? Il te restera ${gold - offer.price} or.${share}`;
}

/**
 * What the notice line tells when this action is accepted, from the economy as it is before it. Nothing leaves the
 * usual words; false means that the offer is gone.
 */
export function supplyReceipt(economy: StateSnapshot['economy'], action: ActionRequest): string | false | undefined {
  const supplies = economy?.supplies;
  if (!supplies) return undefined;
  const { items, calendar, index, stock } = supplies;
  const item = (id: unknown) => (Object.hasOwn(items, String(id)) ? items[String(id)] : undefined);
  switch (action.action) {
    case 'economy.loginGift':
      return `Reçu dans ton inventaire · ${item(calendar[index])?.name ?? ''}`;
    case 'economy.buyItem': {
      const offer = stock.find(({ key }) => key === action.id);
      return !!offer && `Livré dans ton inventaire · ${item(offer.id)?.name ?? offer.id}`;
    }
    case 'economy.useItem': {
      const used = item(action.id);
      if (used?.chest) return `Reçu · ${used.description}`;
      if (action.id === 'ration') return `Ville · +${CRATE.food} vivres et +${CRATE.metal} métal`;
      if (action.id === 'module') return 'Équipement amélioré de 1 niveau.';
      return `Délai réduit de ${TOOL_MINUTES} min au maximum.`;
    }
    default:
      return undefined;
  }
}

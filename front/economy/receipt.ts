import { CRATE, TOOL_MINUTES } from '../../shared/city-numbers.ts';
import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import { ALLIANCE_SHARE } from './tables.ts';

/**
 * What the notice line tells when this action is accepted, from the economy as it is before it. Nothing leaves the
 * usual words; false means that the action isn't sent.
 */
export function supplyReceipt(
  economy: StateSnapshot['economy'],
  action: ActionRequest,
  gold: number,
): string | false | undefined {
  const supplies = economy?.supplies;
  if (!supplies) return undefined;
  const { items, calendar, index, stock } = supplies;
  const item = (id: unknown) => (Object.hasOwn(items, String(id)) ? items[String(id)] : undefined);
  switch (action.action) {
    case 'economy.loginGift':
      return `Reçu dans ton inventaire · ${item(calendar[index])?.name ?? ''}`;
    case 'economy.buyItem': {
      const offer = stock.find(({ key }) => key === action.id);
      if (!offer) return false;
      const name = item(offer.id)?.name ?? offer.id;
      const share = offer.group ? ` Ton alliance recevra ${offer.price / ALLIANCE_SHARE} or.` : '';
      const question = `Acheter ${name} pour ${offer.price} or ? Il te restera ${gold - offer.price} or.${share}`;
      return confirm(question) && `Livré dans ton inventaire · ${name}`;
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

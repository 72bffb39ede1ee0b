/*
 * Supplies the headings of the factory dialogs, a starting choice of one unit of product 0, and a
 * loader for the screens.
 */
import { t } from '../../phone/kit/text.ts';

interface Choice {
  product: number;
  count: number;
}

export const fresh = (): Choice => ({ product: 0, count: 1 });

export const headings = () => ({
  fxHome: t('Manufacture', 'Factory'),
  fxMake: t('Fabrication', 'Production'),
  fxStock: t('Réserves', 'Supplies'),
  fxTrade: t('Commandes du marché', 'Market orders'),
  fxGifts: t('Dons aux alliés', 'Allied gifts'),
});

export const screens = () => import('./screens.ts');

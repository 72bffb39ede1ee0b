import type { Shell } from './state.ts';

/** The tavern’s shard exchange. */
export interface TradeScreen {
  tradeCard(): string;
  exchangeTitle(): string;
  /** A wide button to the exchange, with the hero who gives chosen already. */
  exchangeLink(hero?: string): string;
}

// stand-in: trade
export function tradeScreen(_shell: Shell): TradeScreen {
  return {
    tradeCard: () => '',
    exchangeTitle: () => '',
    exchangeLink: () => '',
  };
}

import type { exchangeQuote } from '../../progression/hero-mastery/rules.ts';

export type ExchangeQuote = NonNullable<ReturnType<typeof exchangeQuote>>;

/** The shard exchange being prepared. */
export interface Swap {
  /** The five-star hero who gives; may be empty. */
  from: string;
  /** A hero, "sparks" or "minutes"; empty when none is chosen. */
  target: string;
  kind: 'hero' | 'sparks' | 'minutes';
  count: number;
  /** The quote under review; it counts while the confirmation is armed. */
  check: ExchangeQuote | null;
}

export const emptySwap = (from = ''): Swap => ({ from, target: '', kind: 'hero', count: 1, check: null });

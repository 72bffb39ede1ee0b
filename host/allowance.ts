interface Limit {
  most: number;
  perSecond: number;
}

/** A stock of permissions that refills with time: bursts pass, floods do not. */
export interface Allowance {
  /** Below zero while something is owed. */
  left(): number;
  /** Takes one permission, or several, if they are there. */
  spend(count?: number): boolean;
  /** Takes so many for what is done already, also those that only come later. */
  owe(count: number): void;
  /** Gives one back that turned out not to be needed. */
  giveBack(): void;
}

export function allowance({ most, perSecond }: Limit): Allowance {
  let stock = most;
  let counted = performance.now();
  const left = () => {
    const now = performance.now();
    stock = Math.min(most, stock + ((now - counted) / 1000) * perSecond);
    counted = now;
    return stock;
  };
  return {
    left,
    spend(count = 1) {
      if (left() < count) return false;
      stock -= count;
      return true;
    },
    owe(count) {
      stock = left() - count;
    },
    giveBack() {
      stock = Math.min(most, left() + 1);
    },
  };
}

/** With more keys than this, the idle ones are forgotten. */
const MANY = 1000;

/** One allowance for each address, or campaign. */
export function allowances(limit: Limit): (key: string) => Allowance {
  const known = new Map<string, Allowance>();
  let many = MANY;
  return (key) => {
    let found = known.get(key);
    if (found) return found;
    if (known.size >= many) {
      for (const [other, { left }] of known) if (left() >= limit.most) known.delete(other);
      // Looking through a crowd for each newcomer would take longer and longer.
      many = Math.max(MANY, 2 * known.size);
    }
    known.set(key, (found = allowance(limit)));
    return found;
  };
}

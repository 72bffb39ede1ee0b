import type { Shell } from './state.ts';

/** Daily gifts and events. */
export interface DailiesScreen {
  dailies(): string;
}

// stand-in: dailies
export function dailiesScreen(_shell: Shell): DailiesScreen {
  return {
    dailies: () => '',
  };
}

import type { Shell } from './state.ts';

/** The headquarters’ summary, the stocks and the manual. */
export interface CommandScreen {
  command(): string;
  treasury(): string;
  /** The manual. */
  guide(): string;
}

// stand-in: command
export function commandScreen(_shell: Shell): CommandScreen {
  return {
    command: () => '',
    treasury: () => '',
    guide: () => '',
  };
}

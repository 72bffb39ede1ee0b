import type { Shell } from './state.ts';

/** The sheet around the open dialog, and the way to any destination. */
export interface PopupScreen {
  /** The sheet; empty when no dialog is open. */
  popup(): string;
  /** Goes to a destination of the guide. */
  visit(id: string): void;
}

// stand-in: popup
export function popupScreen(_shell: Shell): PopupScreen {
  return {
    popup: () => '',
    visit: () => undefined,
  };
}

import type { Shell } from './state.ts';

/** What cannot wait. */
export interface AlertsScreen {
  /** The chips at the head of the screen. */
  alerts(): string;
  warAlert(): string;
  /** The threat shown on top of every dialog. */
  sheetWarning(): string;
}

// stand-in: alerts
export function alertsScreen(_shell: Shell): AlertsScreen {
  return {
    alerts: () => '',
    warAlert: () => '',
    sheetWarning: () => '',
  };
}

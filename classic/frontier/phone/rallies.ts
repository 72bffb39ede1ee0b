import type { Operation, Shell } from './state.ts';
import type { RallyView } from '../battles/rally/rules.ts';
import type { ArmySummary, PublicCommander } from '../engine/snapshots.ts';

/** Rallies, the defence of the own headquarters, and calling soldiers back. */
export interface RalliesScreen {
  rallyCard(rally: RallyView): string;
  emergency(rally: RallyView, home: PublicCommander): string;
  /** A row that calls a computer ally to guard the headquarters, or to join the rally. */
  supportOrder(ally: PublicCommander, rally?: RallyView | null, compact?: boolean): string;
  requestPanel(): string;
  /** What a headquarters mission means, for the deployment dialog. */
  deploymentInfo(target: PublicCommander | undefined, army: ArmySummary, rally: RallyView | undefined): string;
  recallButton(order: Operation | undefined): string;
}

// stand-in: rallies
export function ralliesScreen(_shell: Shell): RalliesScreen {
  return {
    rallyCard: () => '',
    emergency: () => '',
    supportOrder: () => '',
    requestPanel: () => '',
    deploymentInfo: () => '',
    recallButton: () => '',
  };
}

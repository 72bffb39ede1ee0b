import type { PanelContext, PanelExtension } from '../../phone/context.ts';
import type { MarkGain, PairCast, UnitPlan } from './rules.ts';

export interface PrestigePanel extends PanelExtension {
  /** What a deployment would allow; may be empty. */
  forecast(army: number, count: number): string;
}

// stand-in: regiment prestige
export function prestigePhone(_ui: PanelContext): PrestigePanel {
  return {
    forecast: () => '',
  };
}

/** What a battle brought the regiments' prestige, for its debrief; may be empty. */
export function honorsReport(
  _marks: MarkGain[],
  _pairs: UnitPlan['pairs'],
  _cast: PairCast | null,
  _ui: PanelContext,
): string {
  // stand-in: regiment prestige
  return '';
}

import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { SIEGE_SKILLS } from '../../battles/siege/tables.ts';
import type { Hero } from '../../ground/vocabulary.ts';

export interface GarrisonPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** Who would defend after the army has left; may be empty. */
  forecast(army: number): string;
}

// stand-in: headquarters defence
export function garrisonPhone(
  _ui: PanelContext,
  _heroes: Record<string, Hero>,
  _skills: typeof SIEGE_SKILLS,
): GarrisonPanel {
  return {
    link: () => '',
    forecast: () => '',
  };
}

import type { PanelExtension, RecruitmentContext } from '../../phone/context.ts';

export interface EnlistPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

// stand-in: AI recruitment
export function enlistPhone(_ui: RecruitmentContext): EnlistPanel {
  return {
    link: () => '',
  };
}

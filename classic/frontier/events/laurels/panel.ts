import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { LeaguePanel } from '../league/panel.ts';

export interface LaurelsPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** A button with the hero’s rank. */
  shortcut(hero: string): string;
}

// stand-in: champions' order
export function laurelsPhone(_ui: PanelContext, _league: LeaguePanel): LaurelsPanel {
  return {
    link: () => '',
    shortcut: () => '',
  };
}

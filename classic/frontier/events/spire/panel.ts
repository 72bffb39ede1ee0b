import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { Hero } from '../../ground/vocabulary.ts';
import type { LeaguePanel } from '../league/panel.ts';

export interface SpirePanel extends PanelExtension {
  /** A button with the hero’s heirloom. */
  shortcut(hero: string): string;
  /** Floors cleared, " / 100". */
  progress(): string;
}

// stand-in: lineage towers
export function spirePhone(
  _ui: PanelContext,
  _heroes: Record<string, Hero>,
  _watchTower: LeaguePanel['watchTower'],
): SpirePanel {
  return {
    shortcut: () => '',
    progress: () => '',
  };
}

import type { GuideContext, PanelExtension } from '../../phone/context.ts';

export interface GuidePanel extends PanelExtension {
  /** The next step at the foot of the city; progress from 0 to 1, badge as markup. */
  homeCard(progress: number, badge: string): string;
  /** The `firstSteps` dialog. */
  steps(): string;
  /** The `help` dialog. */
  menu(): string;
  /** The favourites over the city; may be empty. */
  favoriteBar(): string;
  foldButton(): string;
  /** The city shows essential shortcuts only. */
  simple(): boolean;
  /** Takes the search text of the open dialog. */
  search(text: string): void;
  clearMenu(): void;
}

// stand-in: guide
export function guidePhone(_ui: GuideContext): GuidePanel {
  return {
    homeCard: () => '',
    steps: () => '',
    menu: () => '',
    favoriteBar: () => '',
    foldButton: () => '',
    simple: () => false,
    search: () => undefined,
    clearMenu: () => undefined,
  };
}

import type { PanelContext, PanelExtension } from '../../phone/context.ts';
import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import type { Hero } from '../../engine/vocabulary.ts';

export interface JourneysPanel extends PanelExtension {
  /** A journey’s reward waits. */
  hasPending(): boolean;
  /** Links for the heroes of a battle. */
  afterBattle(heroes: string[]): string;
  /** The chapter’s pin on a portrait, or nothing. */
  badge(hero: string): string;
  /** A button to the hero’s story. */
  shortcut(hero: string): string;
  /** A wide link to all journeys. */
  galleryLink(): string;
  /** The hero’s banner under a heading. */
  welcome(hero: string, heading: string): string;
  siegeHint(combat: SiegeCombat, side: SiegeSide, hero: string): string;
  powerHint(hero: string): string;
}

// stand-in: hero journeys
export function journeysPhone(
  _ui: PanelContext,
  _heroes: Record<string, Hero>,
  _selected: () => string,
  _openStory: (hero: string) => void,
): JourneysPanel {
  return {
    hasPending: () => false,
    afterBattle: () => '',
    badge: () => '',
    shortcut: () => '',
    galleryLink: () => '',
    welcome: () => '',
    siegeHint: () => '',
    powerHint: () => '',
  };
}

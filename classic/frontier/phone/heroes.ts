import type { Shell } from './state.ts';

/** The heroes tab, a hero’s profile and the draws. */
export interface HeroesScreen {
  heroes(): string;
  /** The collection with its filters. */
  roster(): string;
  /** The armies as buttons; embedded mode. */
  fieldSquads(): string;
  /** The `selectHero` dialog. */
  heroDetail(): string;
  goalPanel(hero: string): string;
  odds(): string;
  reveal(): string;
  recruitButton(): string;
  drawButtons(): string;
  /** Two tickets for five shards, while the hero needs them. */
  focusButton(hero: string): string;
}

// stand-in: heroes
export function heroesScreen(_shell: Shell): HeroesScreen {
  return {
    heroes: () => '',
    roster: () => '',
    fieldSquads: () => '',
    heroDetail: () => '',
    goalPanel: () => '',
    odds: () => '',
    reveal: () => '',
    recruitButton: () => '',
    drawButtons: () => '',
    focusButton: () => '',
  };
}

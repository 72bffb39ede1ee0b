import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import { type PowerKind, POWERS } from '../../battles/powers/tables.ts';
import type { Hero } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { stories } from './stories.ts';
import './panel.css';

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

/** The light behind a hero, by the kind of their power. */
const TINTS: Record<PowerKind, string> = {
  wave: '#ffc453',
  shield: '#72ddff',
  heal: '#6bffc2',
  strike: '#bdacff',
  fury: '#ff8a65',
  haste: '#a7edff',
};

/** The sheet `legends` shows the heroes of the first days, `paragon-side` those who came later. */
const LEGENDS = 18;

// stand-in: hero journeys; only the welcome of a new hero is there
export function journeysPhone(
  ui: PanelContext,
  heroes: Record<string, Hero>,
  _selected: () => string,
  _openStory: (hero: string) => void,
): JourneysPanel {
  const order = Object.keys(heroes);

  function figure(hero: string): string {
    const cell = order.indexOf(hero);
    return cell < LEGENDS ? picture('legends', 6, 3, cell) : picture('paragon-side', 4, 3, cell - LEGENDS);
  }

  function welcome(hero: string, heading: string): string {
    const story = stories[hero];
    if (!story) return '';
    return `
      <span class="jr-stage enter" style="--tint:${TINTS[POWERS[hero].kind]}">
        ${figure(hero)}
        <span><small>${heading}</small><b>${ui.label(heroes[hero])}</b><span>${ui.esc(ui.label(story))}</span></span>
      </span>
      <q class="jr-words">${ui.esc(ui.t(story.introFr, story.introEn))}</q>
    `;
  }

  return {
    hasPending: () => false,
    afterBattle: () => '',
    badge: () => '',
    shortcut: () => '',
    galleryLink: () => '',
    welcome,
    siegeHint: () => '',
    powerHint: () => '',
  };
}

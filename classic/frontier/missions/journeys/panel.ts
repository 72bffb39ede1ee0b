import './panel.css';
import { type PowerKind, POWERS } from '../../battles/powers/tables.ts';
import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { esc, label, t } from '../../phone/kit/text.ts';
import { stories } from './stories.ts';

// stand-in: hero journeys; only the welcome of a new hero is there

export const headings = () => ({});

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

function figure(hero: string): string {
  const cell = Object.keys(HEROES).indexOf(hero);
  return cell < LEGENDS ? picture('legends', cell) : picture('paragon-side', cell - LEGENDS);
}

/** The hero's banner under a heading. */
export function welcome(hero: string, heading: string): string {
  const story = stories[hero];
  if (!story) return '';
  return `
    <span class="jr-stage enter" style="--tint:${TINTS[POWERS[hero].kind]}">
      ${figure(hero)}
      <span><small>${heading}</small><b>${label(HEROES[hero])}</b><span>${esc(label(story))}</span></span>
    </span>
    <q class="jr-words">${esc(t(story.introFr, story.introEn))}</q>
  `;
}

/** A journey's reward waits. */
export const hasPending = (_phone: Phone): boolean => false;

/** Links for the heroes of a battle. */
export const afterBattle = (_phone: Phone, _heroes: string[]): string => '';

/** The chapter's pin on a portrait, or nothing. */
export const badge = (_phone: Phone, _hero: string): string => '';

/** A button to the hero's story. */
export const shortcut = (_phone: Phone, _hero: string): string => '';

/** A wide link to all journeys. */
export const galleryLink = (_phone: Phone): string => '';

export const siegeHint = (_phone: Phone, _combat: SiegeCombat, _side: SiegeSide, _hero: string): string => '';

export const powerHint = (_phone: Phone, _hero: string): string => '';

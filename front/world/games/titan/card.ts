/** The raid's button on other cards; apart from the game, so that the map doesn't load it. */
import './card.css';
import { esc, picture } from '../../../kit/markup.ts';
import type { TitanRaid } from '../../../snapshot.ts';
import { BEST, LIFE } from './rules.ts';

export function titanCard(raid: TitanRaid | null | undefined): string {
  if (!raid) return '';
  const state = raid.hp > 0 ? `${esc(raid.hp)} / ${LIFE} PV · Deux joueurs minimum` : 'Victoire commune';
  return `<button type="button" class="wm-city-link titan-link" data-titan>${picture('titans', 3, 1, 2, raid.hp > 0 ? 'weaver' : 'weaver beaten')}<span><b>La Tisseuse · Boss coop</b><small>${state} · Ton record ${esc(raid.best)}/${BEST}</small></span><span aria-hidden="true">›</span></button>`;
}

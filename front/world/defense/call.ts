/** The frontier defence: a shared event that commanders call each other to. */
import { TRAILS } from '../../ground/travel.ts';
import { esc } from '../../kit/markup.ts';

/** The fixed call for help. The chat knows it by its letters, so it never varies. */
export const appeal = ({ sector }: { sector: number }): string =>
  `Défense du secteur ${sector} · Qui vient repousser le loup de givre ? Ouvre Monde puis Défendre. Deux commandants peuvent gagner chacun de leur côté pour ouvrir les pistes pendant ${TRAILS.together} h.`;

/** A link that opens the map on this defence. */
export const defenseLink = ({ id }: { id: string | number }, label: string, look = ''): string =>
  `<a class="${look}" href="#map" data-open-defense="${esc(id)}">${esc(label)} →</a>`;

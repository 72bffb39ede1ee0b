/** Small pieces of markup that all of the map's panels share. */
import { esc } from '../../kit/markup.ts';
import type { CityPlace } from '../../ground/geometry.ts';

/** A countdown; the map fills it every second. */
export const timer = (until: number): string => `<time class="wm-time" data-wm-until="${esc(until)}"></time>`;

export const cityLevel = (hq: number): string => (hq > 0 ? `QG niv. ${hq}` : 'Cité en préparation');

export const cityButton = (q: CityPlace): string =>
  `<button type="button" class="wm-city-link" data-wm-city="${esc(q.id)}"><img src="/classic/frontier/outpost/hq.png" alt=""><span><b>${esc(q.name)}</b><small>${cityLevel(q.hq)} · Secteur ${q.sector} · ${q.x}, ${q.y}</small></span><span aria-hidden="true">›</span></button>`;

/** Selects a sector on the map. */
export const go = (id: number, text: string): string =>
  `<button type="button" class="btn" data-wm-go="${esc(id)}">${esc(text)}</button>`;

/** A cell of the illustrated icons, 4 × 4. */
export const icon = (i: number): string =>
  `<i class="wm-icon" aria-hidden="true" style="background-position:${((i % 4) * 100) / 3}% ${(Math.floor(i / 4) * 100) / 3}%"></i>`;

export const panel = (key: string, title: string, badge: number, body: string): string =>
  `<section class="wm-panel" id="wm-${key}-panel" aria-label="${esc(title)}" hidden><header>${icon(badge)}<h2>${esc(title)}</h2></header><div class="wm-body">${body}</div><div class="vd-back-bar"><button type="button" data-wm-close>← Retour</button></div></section>`;

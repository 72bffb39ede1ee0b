/** What the map's panels are built of, beside the pieces that every screen uses. */
import { esc } from '../kit/markup.ts';
import { type Attributes, attributes, box, dataName } from '../kit/pieces.ts';
import type { CityPlace } from '../ground/geometry.ts';
import type { Tap } from './map/taps.ts';

/** What a button does, by its names in the table of taps; a word that isn't there doesn't compile. */
type Does = Partial<Record<Tap, string | number | true>>;

const data = (does: Does): string =>
  attributes(Object.fromEntries(Object.entries(does).map(([word, value]) => [dataName(word), value])));

export const button = (does: Does, look: string, inside: string, more: Attributes = {}): string =>
  `<button type="button" class="${look}"${data(does)}${attributes(more)}>${inside}</button>`;

/** Selects a sector on the map. */
export const go = (id: number, words: string): string => button({ wmGo: id }, 'btn', esc(words));

/** Two lines beside a picture. */
export const words = (title: string, detail: string): string => `<span><b>${title}</b><small>${detail}</small></span>`;

const AHEAD = '›';

/** A line of a list that leads on. */
export const row = (
  does: Does,
  picture: string,
  title: string,
  detail: string,
  look = 'wm-city-link',
  sign = AHEAD,
): string => button(does, look, `${picture}${words(title, detail)}<span aria-hidden="true">${sign}</span>`);

export const cityLevel = (hq: number): string => (hq > 0 ? `QG niv. ${hq}` : 'Cité en préparation');

export const cityButton = ({ id, name, hq, sector, x, y }: CityPlace): string =>
  row(
    { wmCity: id },
    '<img src="/classic/frontier/outpost/hq.png" alt="">',
    esc(name),
    `${cityLevel(hq)} · Secteur ${sector} · ${x}, ${y}`,
  );

/** A countdown; the map fills it every second. */
export const timer = (until: number): string => `<time class="wm-time" data-wm-until="${esc(until)}"></time>`;

/** A cell of the illustrated icons, 4 × 4. */
export const icon = (i: number): string =>
  `<i class="wm-icon" aria-hidden="true" style="background-position:${((i % 4) * 100) / 3}% ${(Math.floor(i / 4) * 100) / 3}%"></i>`;

/** The way back stands at the panel's foot, but comes first for Tab: it has the focus when the panel opens. */
export const panel = (key: string, title: string, badge: number, body: string): string =>
  [
    `<section class="wm-panel" id="wm-${key}-panel" aria-label="${esc(title)}" hidden>`,
    `<header>${icon(badge)}<h2>${esc(title)}</h2></header>`,
    box('vd-back-bar', button({ wmClose: true }, '', '← Retour')),
    box('wm-body', body),
    '</section>',
  ].join('');

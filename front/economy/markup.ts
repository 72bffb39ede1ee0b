/** Pieces that expeditions, inventory and shop share. */
import { esc, picture } from '../kit/markup.ts';
import type { EconomyState, StateSnapshot } from '../snapshot.ts';
import { type Cell, cells } from '../frame/tables.ts';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;

/** What is left until `end`: seconds in the last minute, else started minutes or hours. */
export function duration(end: number, now: number, unit: typeof MINUTE | typeof HOUR = MINUTE): string {
  const left = end - now;
  if (left < MINUTE) return `${Math.max(0, Math.ceil(left / 1000))} s`;
  return `${Math.max(1, Math.ceil(left / unit))} ${unit === HOUR ? 'h' : 'min'}`;
}

/** "4,99 $ CA" */
export const money = (cents: number): string => `${(cents / 100).toFixed(2).replace('.', ',')} $ CA`;

export const act = (verb: string, id: unknown, label: string, attributes = '', classes = 'btn'): string =>
  `<button type="button" class="${classes}" data-action="economy.${verb}" data-id="${esc(id)}" ${attributes}>${esc(label)}</button>`;

export const disabledUnless = (possible: boolean): string => (possible ? '' : 'disabled');

/** Says on which day an offer was seen. */
export const dayStamp = ({ season, day }: EconomyState): string =>
  `data-season="${esc(season)}" data-day="${esc(day)}"`;

export const progress = (n: number, max: number, label: string): string =>
  `<div class="ec-progress"><progress class="good" max="${esc(max)}" value="${esc(Math.min(n, max))}" aria-label="${esc(label)}"></progress><b>${esc(Math.min(n, max))} / ${esc(max)}</b></div>`;

export const reward = (gold: number, merit: number, xp: number): string =>
  `<p class="reward"><span>${esc(gold)} or</span> <span>${esc(merit)} mérite</span> <span>${esc(xp)} XP</span></p>`;

export const check = (label: string): string => `<p class="gain">✓ ${esc(label)}</p>`;

export const options = (entries: readonly (readonly [index: number, name: string])[]): string =>
  entries.map(([index, name]) => `<option value="${esc(index)}">${esc(name)}</option>`).join('');

export const colour = (hue: number): string => `hsl(${Number(hue)}, 90%, 74%)`;

/** Of the equipped banner, or of the first one. */
export function accent({ themes, theme }: EconomyState): string {
  const { hue } = themes.find(({ id }) => id === theme) ?? themes[0] ?? { hue: 210 };
  return `--accent:${colour(hue)}`;
}

export const sign = (cell: Cell, classes = 'vd-icon'): string => picture('ui-icons', 4, 4, cells[cell], classes);
export const crest = (cell: number, classes = 'vd-icon'): string => picture('crests', 3, 2, cell, classes);
export const relic = (cell: number, classes = 'vd-icon'): string => picture('dig-relics', 4, 4, cell, classes);
export const chest = (classes = 'vd-icon'): string => picture('trail-kit', 3, 3, 6, classes);

/** A wide picture, cut to a band; `at` is the part that is shown, percent from above. */
export const view = (name: string, at = 50): string =>
  `<div class="scene" aria-hidden="true"><i class="wide" style="background-image:url(/classic/frontier/${name}.webp);background-position-y:${at}%"></i></div>`;

const ITEM_SIGNS: Record<string, Cell> = { build: 'buildings', study: 'science', module: 'troops', ration: 'food' };

/** An item's picture on the ground of its kind. */
export const tile = (id: string, classes = ''): string =>
  `<span class="tile ${classes}" data-item="${esc(id)}">${Object.hasOwn(ITEM_SIGNS, id) ? sign(ITEM_SIGNS[id]!, '') : chest('')}</span>`;

interface Page {
  name: string;
  icon: Cell;
  /** Something can be collected there. */
  notice?: boolean;
  body: string;
}

/** Radio buttons choose the page, so that a poll keeps it. */
export const pages = (list: readonly Page[]): string =>
  `<div class="switch" role="radiogroup" aria-label="Pages">${list
    .map(
      ({ name, icon, notice }, i) =>
        `<label><input type="radio" name="ec-page" id="ec-page-${i}" value="${i}" ${i ? '' : 'checked'}>${sign(icon)}<span>${name}</span>${notice ? '<span class="count" role="img" aria-label="Prime disponible">!</span>' : ''}</label>`,
    )
    .join('')}</div><div class="ec-pages">${list.map(({ body }) => `<div class="pad">${body}</div>`).join('')}</div>`;

/** Opens another page, from inside one. */
export const pageLink = (page: number, body: string): string =>
  `<label class="card link next ec-link" for="ec-page-${page}">${body}</label>`;

export const banners = ({ themes, theme }: EconomyState): string =>
  `<section class="card"><h2>${sign('alliance')}Bannières des expéditions</h2><div class="ec-banners">${themes
    .map(
      ({ id, name, hue }) =>
        `<div style="--hue:${colour(hue)}"><i aria-hidden="true"></i><b>${esc(name)}</b>${id === theme ? check('Équipée') : act('theme', id, 'Équiper', `aria-label="Équiper · ${esc(name)}"`)}</div>`,
    )
    .join('')}</div></section>`;

/** "Saison 2 · Jour 17/42"; a season that is held open has no last day. */
export const dateLine = ({ economy, heldSeason }: StateSnapshot): string =>
  `Saison ${esc(economy!.season)} · Jour ${esc(economy!.day + 1)}${heldSeason ? '' : '/42'}`;

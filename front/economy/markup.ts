/** Pieces that expeditions, inventory and shop share. */
import { HOUR, MINUTE } from '../../shared/milliseconds.ts';
import { esc, picture } from '../kit/markup.ts';
import { attributes, box, type Inside, order, section, text } from '../kit/pieces.ts';
import type { EconomyState, With } from '../snapshot.ts';
import { type Cell, cells } from '../frame/tables.ts';

/** What is left until `end`: seconds in the last minute, else started minutes or hours. */
export function duration(end: number, now: number, unit: typeof MINUTE | typeof HOUR = MINUTE): string {
  const left = end - now;
  if (left < MINUTE) return `${Math.max(0, Math.ceil(left / 1000))} s`;
  return `${Math.max(1, Math.ceil(left / unit))} ${unit === HOUR ? 'h' : 'min'}`;
}

/** "4,99 $ CA" */
export const money = (cents: number): string => `${(cents / 100).toFixed(2).replace('.', ',')} $ CA`;

/** Says on which day an offer was seen. */
export const dayStamp = ({ season, day }: EconomyState): { season: number; day: number } => ({ season, day });

export const titled = (icon: string, title: string): string => `<h2>${icon}${title}</h2>`;
export const card = (title: string, ...inside: Inside[]): string => section('card', title, ...inside);

/** Half of a page where the window is wide enough for two; else its parts stand below the others. */
export const column = (...inside: Inside[]): string => box('ec-column', ...inside);

export function progress(n: number, max: number, label: string): string {
  const value = Math.min(n, max);
  const state = attributes({ class: 'good', max, value, 'aria-label': label });
  return box('ec-progress', `<progress${state}></progress>`, `<b>${esc(value)} / ${esc(max)}</b>`);
}

export const reward = (gold: number, merit: number, xp: number): string =>
  text('reward', `<span>${esc(gold)} or</span> `, `<span>${esc(merit)} mérite</span> `, `<span>${esc(xp)} XP</span>`);

export const done = (label: string): string => text('gain', `✓ ${esc(label)}`);

export const color = (hue: number): string => `hsl(${Number(hue)}, 90%, 74%)`;

/** Of the equipped banner, or of the first one. */
export function accent({ themes, theme }: EconomyState): string {
  const { hue } = themes.find(({ id }) => id === theme) ?? themes[0] ?? { hue: 210 };
  return `--accent:${color(hue)}`;
}

export const sign = (cell: Cell, classes = 'vd-icon'): string => picture('ui-icons', 4, 4, cells[cell], classes);
export const crest = (cell: number, classes = 'vd-icon'): string => picture('crests', 3, 2, cell, classes);
export const relic = (cell: number, classes = 'vd-icon'): string => picture('dig-relics', 4, 4, cell, classes);
export const chest = (classes = 'vd-icon'): string => picture('trail-kit', 3, 3, 6, classes);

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

const pageTab = ({ name, icon, notice }: Page, i: number): string => {
  // Its name is its own: a link to the page is a label of it, too.
  const label = notice ? `${name} · Prime disponible` : name;
  const own = { id: `ec-page-${i}`, value: i, checked: !i, 'aria-label': label };
  const choose = attributes({ type: 'radio', name: 'ec-page', ...own });
  const news = notice && '<span class="count" aria-hidden="true">!</span>';
  return `<label><input${choose}>${sign(icon)}<span>${name}</span>${news || ''}</label>`;
};

/** Radio buttons choose the page, so that a poll keeps it. */
export const pages = (list: readonly Page[]): string =>
  [
    `<div class="switch" role="radiogroup" aria-label="Pages">${list.map(pageTab).join('')}</div>`,
    box('ec-pages', ...list.map(({ body }) => box('pad', body))),
  ].join('');

/** Opens another page, from inside one. */
export const pageLink = (page: number, body: string): string =>
  `<label class="card link next ec-link" for="ec-page-${page}">${body}</label>`;

export const banners = ({ themes, theme }: EconomyState): string =>
  card(
    titled(sign('alliance'), 'Bannières des expéditions'),
    box(
      'ec-banners',
      ...themes.map(({ id, name, hue }) =>
        [
          `<div style="--hue:${color(hue)}"><i aria-hidden="true"></i><b>${esc(name)}</b>`,
          id === theme ? done('Équipée') : order('economy.theme', { id }, 'Équiper', 'btn', { about: name }),
          '</div>',
        ].join(''),
      ),
    ),
  );

/** "Saison 2 · Jour 17/42"; a season that is held open has no last day. */
export const dateLine = ({ economy, heldSeason }: With<'economy'>): string =>
  `Saison ${esc(economy.season)} · Jour ${esc(economy.day + 1)}${heldSeason ? '' : '/42'}`;

/** What the screens of alliance, chat and council are made of. */
import { esc, grouped, picture } from '../kit/markup.ts';
import type { Stock } from '../snapshot.ts';
import { type Cell, cells } from '../frame/tables.ts';
import * as pieces from '../kit/pieces.ts';

export type { Cell };

export const sign = (cell: Cell): string => picture('ui-icons', 4, 4, cells[cell], 'vd-icon');

/** A button that sends `social.` and a verb; an empty id when the order has no target. */
export const act = (verb: string, id: string | number, label: string, classes = 'btn'): string =>
  `<button type="button" class="${classes}" data-action="social.${verb}" data-id="${esc(id)}">${esc(label)}</button>`;

/** A form with one button; `layout` says how its fields stand. */
export const form = (verb: string, fields: string, label: string, layout = 'form', button = 'btn'): string =>
  `<form class="${layout}" data-action="social.${verb}">${fields}<button class="${button}">${esc(label)}</button></form>`;

export const hidden = (name: string, value: string | number): string =>
  `<input type="hidden" name="${name}" value="${esc(value)}">`;

/** `extra` holds further attributes; a field is required unless they say otherwise. */
export const field = (label: string, name: string, most: number, value: unknown = '', extra = 'required'): string =>
  `<label>${esc(label)}<input name="${name}" maxlength="${most}" value="${esc(value)}" autocomplete="off" ${extra}></label>`;

export const numberField = (label: string, name: string, least: number, most: number, value: number | ''): string =>
  `<label>${esc(label)}<input type="number" inputmode="numeric" name="${name}" min="${least}" max="${most}" value="${value}" required></label>`;

export const number = (label: string, name: string, min: number, max: number, value: number | '' = ''): string =>
  pieces.field(label, name, { type: 'number', inputmode: 'numeric', min, max, value, required: true });

export const commander = (): string =>
  pieces.field('Nom ou numéro du commandant', 'target', {
    maxlength: 60,
    value: '',
    autocomplete: 'off',
    required: true,
  });

export const commanderField = (): string => field('Nom ou numéro du commandant', 'target', 60);

export function choice(label: string, name: string, options: Record<string, string>, current: unknown): string {
  const list = Object.entries(options).map(
    ([key, text]) => `<option value="${esc(key)}"${key === String(current) ? ' selected' : ''}>${esc(text)}</option>`,
  );
  return `<label>${esc(label)}<select name="${name}">${list.join('')}</select></label>`;
}

/** Opened and closed by the player; `key` keeps it so across polls. */
export const fold = (key: string, title: string, inside: string, classes = ''): string =>
  `<details class="${classes}" data-disclosure="${esc(key)}"><summary>${title}</summary>${inside}</details>`;

export const card = (cell: Cell, title: string, inside: string, classes = ''): string =>
  `<section class="card ${classes}"><h2>${sign(cell)}${esc(title)}</h2>${inside}</section>`;

/** Of those who have no shield of their own yet. */
export const GUILD = '<img class="sg-shield" alt="" src="/classic/frontier/guild.webp">';

export const cover = (view: string, kick: string, title: string, shield = ''): string =>
  `<section class="cover sg-cover${shield ? '' : ' slim'}"><div class="scene sg-view" aria-hidden="true" style="background-image:url(/classic/frontier/${view}.webp)"></div><div class="say">${shield}<span class="kick">${esc(kick)}</span><h1>${esc(title)}</h1></div></section>`;

export const jump = (hash: string, cell: Cell, label: string): string =>
  `<a class="btn" href="#${hash}">${sign(cell)}${esc(label)}</a>`;

/** "Métal × 40 · Science × 12" */
export const quantities = (rows: readonly Stock[]): string =>
  rows.length ? rows.map(({ kind, amount }) => `${esc(kind)} × ${grouped(amount)}`).join(' · ') : 'Aucun stock';

export const resourceChoice = (rows: readonly Stock[]): string =>
  `<label>Ressource<select name="kind">${rows
    .map(({ kind, amount }) => `<option value="${esc(kind)}">${esc(kind)} × ${grouped(amount)}</option>`)
    .join('')}</select></label>`;

export const stats = (rows: readonly [name: string, value: string][]): string =>
  `<dl class="stats">${rows.map(([name, value]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`).join('')}</dl>`;

/** What the screens of alliance, chat and council are made of. */
import { esc, grouped, picture } from '../kit/markup.ts';
import type { Stock } from '../snapshot.ts';
import { type Cell, cells } from '../frame/tables.ts';
import * as pieces from '../kit/pieces.ts';

/**
 * Passed on so that a screen can name the icons it gives to `sign` and `card` without a second
 * import.
 */
export type { Cell };

export const sign = (cell: Cell): string => picture('ui-icons', 4, 4, cells[cell], 'vd-icon');

/**
 * The empty default leaves the choice to the player, who must fill the field in; a caller that
 * already knows a value passes it. The limits are those of the browser's form check.
 */
export const number = (label: string, name: string, min: number, max: number, value: number | '' = ''): string =>
  pieces.field(label, name, { type: 'number', inputmode: 'numeric', min, max, value, required: true });

/**
 * One text field takes either a name or a number, so it can't be a numeric input. Which of the two
 * was meant is not marked in what is sent.
 */
export const commander = (): string =>
  pieces.field('Nom ou numéro du commandant', 'target', {
    maxlength: 60,
    value: '',
    autocomplete: 'off',
    required: true,
  });

/**
 * The title is escaped here, the pieces inside are not: whoever passes a player's words has to
 * escape them first.
 */
export const card = (cell: Cell, title: string, ...inside: pieces.Inside[]): string =>
  pieces.section('card', `<h2>${sign(cell)}${esc(title)}</h2>`, ...inside);

/** Of those who have no shield of their own yet. */
export const GUILD = '<img class="sg-shield" alt="" src="/classic/frontier/guild.webp">';

/**
 * `shield` is also the switch for the layout: without one the cover is slim. `view` becomes part
 * of a path, so `embassy` loads `embassy.webp`, and it has to be a bare file name.
 */
export const cover = (view: string, about: string, title: string, shield = ''): string =>
  pieces.cover(
    shield ? 'sg-cover' : 'sg-cover slim',
    `<div class="scene sg-view" aria-hidden="true" style="background-image:url(/classic/frontier/${view}.webp)"></div>`,
    shield,
    pieces.kick(about),
    `<h1>${esc(title)}</h1>`,
  );

export const jump = (screen: string, cell: Cell, label: string): string =>
  pieces.link(screen, 'btn', sign(cell) + esc(label));

/** "Métal × 40 · Science × 12" */
export const quantities = (rows: readonly Stock[]): string =>
  rows.length ? rows.map(({ kind, amount }) => `${esc(kind)} × ${grouped(amount)}`).join(' · ') : 'Aucun stock';

/**
 * The kind is both the label and the value that is sent; the amount is only shown. Without rows
 * the select has no option and adds nothing to the form.
 */
export const resourceChoice = (rows: readonly Stock[]): string =>
  `<label>Ressource<select name="kind">${rows
    .map(({ kind, amount }) => `<option value="${esc(kind)}">${esc(kind)} × ${grouped(amount)}</option>`)
    .join('')}</select></label>`;

/**
 * Names and values go in as markup, so text from players must be escaped by the caller.
 */
export const stats = (rows: readonly [name: string, value: string][]): string =>
  `<dl class="stats">${rows.map(([name, value]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`).join('')}</dl>`;

/** A name that must be given. */
export const named = (maxlength: number) => ({ maxlength, value: '', autocomplete: 'off', required: true });

/**
 * The words are not escaped, which lets a caller pass markup but leaves escaping to it.
 */
export const muted = (words: string): string => `<span class="muted">${words}</span>`;

export const ways = (...inside: pieces.Inside[]): string => pieces.box('sg-ways', ...inside);

/** What the five games of skill share beside their stage: the dialog, a finger that steers, portraits. */
import './games.css';
import { openDialog } from '../../kit/dialog.ts';
import { picture } from '../../kit/markup.ts';
import { strike } from '../../../shared/drawing/stage/canvas.ts';
import type { Sheet } from '../../../shared/drawing/stage/pictures.ts';

/** Shows a game over the page, which it outlives at every poll. */
export function openGame(name: string, label: string, markup: string, ended: () => void): HTMLDialogElement {
  const dialog = document.createElement('dialog');
  dialog.className = `game ${name}-game`;
  dialog.setAttribute(label.startsWith('#') ? 'aria-labelledby' : 'aria-label', label.replace(/^#/, ''));
  dialog.innerHTML = markup;
  openDialog(dialog, () => {
    ended();
    strike();
  });
  return dialog;
}

/** The way out: in a corner of the head while a game needs its foot, or at the foot. */
export const backBar = (attribute: string): string =>
  `<div class="vd-back-bar"><button type="button" class="btn" ${attribute}>← Retour</button></div>`;

/**
 * The first finger on a field steers until it lets go; others are ignored meanwhile. `aim` gets its place as a share of
 * the field's width.
 */
export function steerable(field: HTMLElement, playing: () => boolean, aim: (share: number) => void): () => void {
  let pointer: number | null = null;
  const follow = ({ clientX }: PointerEvent): void => {
    const { left, width } = field.getBoundingClientRect();
    aim((clientX - left) / width);
  };
  field.addEventListener('pointerdown', (event) => {
    if (event.button || pointer !== null || !playing()) return;
    pointer = event.pointerId;
    field.setPointerCapture(pointer);
    follow(event);
  });
  field.addEventListener('pointermove', (event) => {
    if (event.pointerId === pointer && playing()) follow(event);
  });
  field.addEventListener('lostpointercapture', (event) => {
    if (event.pointerId === pointer) pointer = null;
  });
  return () => {
    if (pointer !== null && field.hasPointerCapture(pointer)) field.releasePointerCapture(pointer);
    pointer = null;
  };
}

type Cell = [sheet: string, columns: number, rows: number, cell: number];

/** A hero's portrait by its number, 0 to 29. */
function portraitOf(portrait: number): Cell {
  if (portrait < 6) return ['heroes', 3, 2, portrait];
  if (portrait < 18) return ['champions', 4, 3, portrait - 6];
  return ['paragons', 4, 3, portrait - 18];
}

export const face = (portrait: number): string => picture(...portraitOf(portrait));

/** The same hero in ceremonial dress, for the day of a victory. */
export function ceremony(portrait: number): Cell {
  const [sheet, ...cell] = portraitOf(portrait);
  return [`asc-${sheet}`, ...cell];
}

/** The sheet and cell of a hero seen from behind. */
export const rear = (portrait: number): [sheet: Sheet, cell: number] =>
  portrait < 18 ? ['vanguard', portrait] : ['paragon-rear', portrait - 18];

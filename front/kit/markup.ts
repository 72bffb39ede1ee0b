/**
 * The markup that every screen of the main front is made of. Each value that comes from a snapshot or from a player
 * passes `esc`, attribute values included.
 */
import { esc, grouped } from '../../shared/typography.ts';
import { iconCells } from '../frame/tables.ts';

export { esc, grouped };

const tenths = new Intl.NumberFormat('fr-CA', { maximumFractionDigits: 1 });
const moment = new Intl.DateTimeFormat('fr-CA', { dateStyle: 'short', timeStyle: 'short' });
const long = new Intl.DateTimeFormat('fr-CA', { dateStyle: 'medium', timeStyle: 'short' });
const hour = new Intl.DateTimeFormat('fr-CA', { hour: '2-digit', minute: '2-digit' });
const date = new Intl.DateTimeFormat('fr-CA', { weekday: 'long', day: 'numeric', month: 'long' });

/** "12,5" */
export const amount = (n: number): string => tenths.format(n);
/** "2027-01-17 23 h 59" of a time in Unix milliseconds, where the player is. */
export const dateTime = (at: number): string => moment.format(at);
/** "17 janv. 2027, 23 h 59" */
export const longDate = (at: number): string => long.format(at);
/** "23 h 59" */
export const timeOfDay = (at: number): string => hour.format(at);
/** "jeudi 7 janvier à 1 h", "vendredi 1er janvier à 13 h 30": as sentences say it. */
export function weekdayAndTime(at: number): string {
  const time = new Date(at);
  const minutes = time.getMinutes();
  const past = minutes ? ` ${String(minutes).padStart(2, '0')}` : '';
  return `${date.format(at).replace(' 1 ', ' 1er ')} à ${time.getHours()} h${past}`;
}

/** Shows one cell of a picture sheet of `/classic/frontier` as an element's background. */
function cellStyle(sheet: string, columns: number, rows: number, cell: number): string {
  const place = (step: number, steps: number) => `${steps > 1 ? +((100 * step) / (steps - 1)).toFixed(3) : 0}%`;
  const x = place(cell % columns, columns);
  const y = place(Math.floor(cell / columns), rows);
  return `background:url(/classic/frontier/${sheet}.webp) ${x} ${y}/${columns * 100}% ${rows * 100}%`;
}

/** A square picture, as wide as `--w` says around it. Pictures say nothing that the words beside them don't. */
export const picture = (sheet: string, columns: number, rows: number, cell: number, classes = ''): string =>
  `<i class="pic ${classes}" aria-hidden="true" style="${cellStyle(sheet, columns, rows, cell)}"></i>`;

/** The icon of a screen, or of `merit`. */
export const icon = (key: string): string =>
  key === 'inventory'
    ? picture('trail-kit', 3, 3, 6, 'vd-icon')
    : picture('ui-icons', 4, 4, Object.hasOwn(iconCells, key) ? iconCells[key]! : 0, 'vd-icon');

/**
 * A square scene of a 3 × 2 sheet (`signals`, `journal`, `fronts`), cut to a band whose height the styles
 * give. `up` is the part that is cut off above, in hundredths; `inside` may add pictures in front.
 */
export const scene = (sheet: string, cell: number, up: number, inside = ''): string =>
  `<div class="scene" aria-hidden="true"><i style="--up:${up};${cellStyle(sheet, 3, 2, cell)}"></i>${inside}</div>`;

/** A wide picture, cut to a band; `at` is the part that is shown, percent from above. */
export const view = (name: string, at = 50): string =>
  `<div class="scene" aria-hidden="true"><i class="wide" style="background-image:url(/classic/frontier/${name}.webp);background-position-y:${at}%"></i></div>`;

/** A bar that is `value` of `max` full; the number itself stands beside it in words. */
export const meter = (value: number, max = 100, classes = ''): string =>
  `<div class="meter ${classes}" aria-hidden="true"><i style="width:${Math.min(100, Math.max(0, (100 * value) / max)) || 0}%"></i></div>`;

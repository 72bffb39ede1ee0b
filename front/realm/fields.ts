import { legible } from '../../shared/typed-text.ts';
import { isMixed, newTitle } from '../sign-in/rules.ts';
import { refuse } from './refusal.ts';
import type { OrderPlan, SquadChoice } from '../snapshot.ts';

/** Reads one field of a request, whatever was sent: buttons and forms send texts. Refuses what it cannot use. */
export type Reader<T> = (value: unknown) => T;

const unusable = (): never => refuse('Demande incomplète. Recharge la page, puis réessaie.');

/** Blanks alone, or a name of one letter: no page forbids them. */
const tooShort = (min: number): never =>
  refuse(min > 1 ? `Écris au moins ${min} caractères.` : 'Écris d’abord quelques mots.');

/** A whole number from `min` to `max`, also as text. */
export const whole =
  (min = 0, max = Number.MAX_SAFE_INTEGER): Reader<number> =>
  (value) => {
    const n = typeof value === 'string' && /^-?\d{1,16}$/.test(value) ? Number(value) : value;
    return Number.isSafeInteger(n) && (n as number) >= min && (n as number) <= max ? (n as number) : unusable();
  };

const signs = new Intl.Segmenter('fr', { granularity: 'grapheme' });

/** As much of a text as fits into `max` characters, without half an emoji or a letter that lost its accent. */
function cut(text: string, max: number): string {
  if ([...text].length <= max) return text;
  let left = max;
  let end = 0;
  for (const { segment, index } of signs.segment(text)) {
    left -= [...segment].length;
    if (left < 0) break;
    end = index + segment.length;
  }
  return text.slice(0, end).trim();
}

/** One line without control characters and outer spaces, cut at `max`. */
export const line =
  (max: number, min = 0): Reader<string> =>
  (value) => {
    if (value === undefined || value === null) return min ? unusable() : '';
    if (typeof value !== 'string') return unusable();
    const clean = legible(value.slice(0, 8 * max + 64)).trim();
    return [...clean].length < min ? tooShort(min) : cut(clean, max);
  };

/** What a new alliance or its tag is called: something that can be seen and told apart. */
export const title =
  (max: number, min = 0): Reader<string> =>
  (value) => {
    const name = newTitle(line(max)(value));
    if (isMixed(name)) refuse('Écris ce nom avec les lettres d’un seul alphabet.');
    return [...name].length < min ? tooShort(min) : name;
  };

/** A text that is compared, never shown: a token, a stamp. */
export const exact =
  (max = 200): Reader<string> =>
  (value) =>
    typeof value === 'string' && value.length <= max
      ? value
      : typeof value === 'number'
        ? String(value)
        : value === undefined
          ? ''
          : unusable();

export const flag: Reader<boolean> = (value) =>
  value === true || value === 'true' || value === 'on' || value === 'yes' || value === '1';

export const among =
  <const T extends string | number>(...values: readonly T[]): Reader<T> =>
  (value) =>
    values.find((known) => known === value || String(known) === value) ?? unusable();

/** Absent, null and empty are the same: not given. */
export const optional =
  <T>(read: Reader<T>): Reader<T | undefined> =>
  (value) =>
    value === undefined || value === null || value === '' ? undefined : read(value);

export const listOf =
  <T>(read: Reader<T>, max: number): Reader<T[]> =>
  (value) =>
    Array.isArray(value) && value.length <= max ? value.map(read) : unusable();

const siegeOrder = among('balance', 'rush', 'guard', 'flank');

/** Three orders, as a list or joined by "/". */
export const plan: Reader<OrderPlan> = (value) => {
  const orders = typeof value === 'string' ? value.split(/[/,]/) : value;
  if (!Array.isArray(orders) || orders.length !== 3) return unusable();
  return [siegeOrder(orders[0]), siegeOrder(orders[1]), siegeOrder(orders[2])];
};

/** Absent, null and a record mean three things: see `SquadChoice`. */
export const squad: Reader<SquadChoice | undefined> = (value) => {
  if (value === undefined || value === null) return value;
  if (typeof value !== 'object') return unusable();
  const { army, ids } = value as { army?: unknown; ids?: unknown };
  return { army: whole(0, 9)(army), ids: listOf(exact(40), 20)(ids) };
};

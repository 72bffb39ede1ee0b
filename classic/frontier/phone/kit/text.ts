/**
 * Texts in the language of the page. `speak` sets it once, before the first screen, so nothing may be translated while a
 * module loads: tables hold both languages, and functions choose.
 */
import type { Label } from '../../ground/records.ts';
import { esc } from '../../../../shared/typography.ts';

export { esc };

export type Lang = 'fr' | 'en';

/** Anything with a French and an English name. */
export type Named = Pick<Label, 'fr' | 'en'>;

let language: Lang = 'fr';
let whole = new Intl.NumberFormat('fr-CA', { maximumFractionDigits: 0 });

export function speak(lang: Lang): void {
  language = lang;
  whole = new Intl.NumberFormat(locale(), { maximumFractionDigits: 0 });
}

export const lang = (): Lang => language;
const locale = (): string => (language === 'en' ? 'en-US' : 'fr-CA');

export const t = (fr: string, en: string): string => (language === 'en' ? en : fr);

/** The record's name, escaped. */
export const label = (record: Named | null | undefined): string => esc(record?.[language]);

/** The record's description, escaped. */
export const desc = (record: Pick<Label, 'descFr' | 'descEn'> | null | undefined): string =>
  esc(language === 'en' ? record?.descEn : record?.descFr);

/** A whole number, rounded down. */
export const n = (value: number | null | undefined): string => whole.format(Math.floor(value ?? 0));

const formats = new Map<string, Intl.NumberFormat>();

/**
 * What the rules have to say, with its long numbers grouped as everywhere else. They have a sign, or stand after a point,
 * a slash or a bracket; behind a word they belong to a name.
 */
export const told = (message: { fr: string; en?: string }): string =>
  t(message.fr, message.en || message.fr).replace(
    /((?:^|\s)[+−-]|[·/:(,]\s?)(\d{5,})(?=$|[\s,.)])/g,
    (_, before: string, digits: string) => before + n(Number(digits)),
  );

/** A number with digits behind the point, signed or shortened as `options` say. */
export function decimal(value: number, options: Intl.NumberFormatOptions = {}): string {
  const key = locale() + JSON.stringify(options);
  let format = formats.get(key);
  if (!format) formats.set(key, (format = new Intl.NumberFormat(locale(), options)));
  return format.format(value);
}

/** "12,4 k" */
export const compact = (amount: number): string => decimal(amount, { notation: 'compact', maximumFractionDigits: 1 });

/** "1:02:05" or "2:05"; rounds up, so that nothing reads 0:00 before it is over. */
export function clock(seconds: number): string {
  const rest = Math.max(0, Math.ceil(seconds));
  const two = (part: number): string => String(part).padStart(2, '0');
  const hours = Math.floor(rest / 3600);
  const minutes = Math.floor(rest / 60) % 60;
  return hours ? `${hours}:${two(minutes)}:${two(rest % 60)}` : `${minutes}:${two(rest % 60)}`;
}

/** "Niv. 3" */
export const levelName = (level: number): string => `${t('Niv.', 'Lv.')} ${n(level)}`;

/** A time of the real world, as people of this language write it. */
export const moment = (time: number, options: Intl.DateTimeFormatOptions): string =>
  new Intl.DateTimeFormat(t('fr-CA', 'en-CA'), options).format(time);

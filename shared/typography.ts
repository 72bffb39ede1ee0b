const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** Makes a text from data safe to stand in markup. */
export function esc(value: unknown): string {
  return value === undefined || value === null ? '' : String(value).replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);
}

const grouping = new Intl.NumberFormat('fr-CA');
/** "12 460" */
export const grouped = (n: number): string => grouping.format(n);

const WORDS = 'zéro un deux trois quatre cinq six sept huit neuf dix onze douze treize quatorze quinze seize'.split(
  ' ',
);
/** "trois": a small number as French sentences write it. */
export const spelled = (n: number): string => WORDS[n] ?? grouped(n);
const ENGLISH =
  'zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen'.split(' ');
/** "three": the same for English ones. */
export const inEnglish = (n: number): string => ENGLISH[n] ?? String(n);
/** As it begins a sentence. */
export const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/**
 * Keeps signs and units on the line of what stands before them, in the texts of some markup: French sets a space before
 * "%", "?" or "»", where a line would otherwise break. A line may end with "·", but never begins with it. Texts
 * that somebody edits stay as they are.
 */
export const glue = (html: string): string =>
  html.replace(/(<textarea[^>]*)?>[^<]+/g, (text, written?: string) =>
    written
      ? text
      : text
          .replace(/ (?=[%:;?!»·])/g, '\u00a0')
          .replaceAll('« ', '«\u00a0')
          .replace(/(\d) (?=(?:or|pts?|h|min|s|PV)\b)/g, '$1\u00a0')
          .replace(/(\d) (?=\d{3}\b)/g, '$1\u00a0')
          .replace(/(\d) \/ (?=\d)/g, '$1\u00a0/\u00a0'),
  );

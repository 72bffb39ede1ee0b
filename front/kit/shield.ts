/** The shield that an alliance is known by: its own colour, and its sign in the middle. */
import { esc } from './markup.ts';

const FIELD = 'M22 5 38 10v15c0 10-6 16-16 20C12 41 6 35 6 25V10z';
const SHADE = 'M22 5 38 10v15c0 10-6 16-16 20z';
/** Of alliances that have chosen none. */
const STEEL = '#7d8db0';

const letters = new Intl.Segmenter('fr');
const JOINER = '\u200d';

/** Whether phones draw joined emoji as one picture; older browsers can't tell. */
const isOne = (joined: string): boolean => {
  try {
    return new RegExp('^\\p{RGI_Emoji}$', 'v').test(joined);
  } catch {
    return true;
  }
};

/** Emblems may be whole words: their first sign stands for them, joined emoji in one piece if there is a picture of it. */
export function emblem(badge: string): string {
  const [first] = letters.segment(badge.trim());
  const whole = first?.segment ?? '⚑';
  const sign = whole.includes(JOINER) && !isOne(whole) ? whole.split(JOINER)[0]! : whole;
  // Plain symbols stay white like letters, where a phone would make small pictures of them.
  return [...sign].length > 1 ? sign : `${sign}\ufe0e`;
}

/** As wide as `--shield` says around it. The words beside it tell the alliance's name. */
export const shield = (badge: string, color: string | undefined, look = ''): string =>
  `<svg class="shield ${look}" viewBox="0 0 44 50" aria-hidden="true" style="--house:${/^#[0-9a-f]{6}$/i.test(color ?? '') ? color : STEEL}"><path class="rim" d="${FIELD}"/><path class="field" d="${FIELD}"/><path class="shade" d="${SHADE}"/><text x="22" y="33">${esc(emblem(badge))}</text></svg>`;

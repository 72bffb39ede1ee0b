import './verdict.css';

const CONFETTI = 18;
/** Decoration: the word says it. */
const confetti = `<span class="vr-confetti" aria-hidden="true">${'<i></i>'.repeat(CONFETTI)}</span>`;
const stars = `<span class="vr-triplet" aria-hidden="true">${'<i>★</i>'.repeat(3)}</span>`;

interface Verdict {
  /** Null where nobody lost. */
  won: boolean | null;
  /** One word for it. */
  word: string;
  /** Who against whom, over the word. */
  before?: string;
  /** Stars or medals that were earned; without them a victory has three. */
  rating?: string;
  /** What it brought, and the way on. */
  after?: string;
}

/** How a fight ended, told alike everywhere. All texts are markup. */
export function verdict({ won, word, before = '', rating = '', after = '' }: Verdict): string {
  const look = won ? ' won' : won === false ? ' lost' : '';
  return `<section class="vr-verdict${look}">
    ${won ? confetti : ''}${before}${won && !rating ? stars : ''}
    <h2>${word}</h2>${rating}
    ${after}
  </section>`;
}

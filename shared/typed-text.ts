/** Signs that nobody sees, but for the joint of an emoji that is made of several. */
const UNSEEN = /(?:(?!\u200d\p{Extended_Pictographic})[\p{Cc}\p{Cf}\p{Zl}\p{Zp}\p{Cs}])+/gu;
/** More accents than this on one letter climb over the lines above it; some alphabets need so many. */
const PILED = /(\p{M}{3})\p{M}+/gu;

/** What a player typed, as others may see it: it keeps to its own line, and turns no other words around. */
export const legible = (text: string): string => text.replace(UNSEEN, ' ').replace(PILED, '$1');

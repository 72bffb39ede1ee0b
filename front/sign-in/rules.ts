/**
 * Names that are new. Nobody may pass for somebody else, so they hold nothing that cannot be seen, and are compared by
 * their shape: two of the same shape can hardly be told apart on a screen.
 */

/** What no screen shows, but for the blank of Braille, which shows nothing either. */
const UNSEEN = /[\p{Default_Ignorable_Code_Point}\u2800]+/gu;
/** More accents than this on one letter climb over the lines above it. */
const PILED = /(\p{M}{2})\p{M}+/gu;

/** A new name without unseen signs, with single spaces and at most two accents on a letter. */
export const newName = (typed: string): string =>
  typed
    .normalize('NFD')
    .replace(UNSEEN, '')
    .replace(PILED, '$1')
    .normalize('NFC')
    .replace(/[\p{C}\s]+/gu, ' ')
    .trim();

export const hasLetter = (name: string): boolean => /\p{L}/u.test(name);

/** Letters of other alphabets, small capitals and digits, by the letter that they look like. */
const LOOKALIKES: Record<string, string> = {
  a: 'АаΑαɑᴀꓮᎪ',
  b: 'ВвЬьΒβʙꓐᏴ',
  c: 'СсᴄꓚᏟ',
  d: 'ԀԁᴅꓓᎠ',
  e: 'ЕеΕεᴇꓰᎬ',
  f: 'Ϝϝꜰꓝ',
  g: 'ԌɡɢꓖᏀ',
  h: 'НнҺһΗʜꓧᎻ',
  i: 'ІіΙιıɪꓲ',
  j: 'ЈјᴊꓙᎫ',
  k: 'КкΚκᴋꓗᏦ',
  l: 'IӀӏʟꓡᏞ1|',
  m: 'МмΜᴍꓟᎷ',
  n: 'ΝηПпɴꓠ',
  o: 'ОоΟοσᴏꓳ0',
  p: 'РрΡρᴘꓑᏢ',
  q: 'Ԛԛ',
  r: 'ГгʀꓣᏒ',
  s: 'ЅѕꜱꓢᏚ',
  t: 'ТтΤτᴛꓔᎢ',
  u: 'υᴜꓴ',
  v: 'νѴѵᴠꓦᏙ',
  w: 'ШшѠѡԜԝωᴡꓪᎳ',
  x: 'ХхΧχꓫ',
  y: 'УуΥγʏꓬ',
  z: 'ΖζᴢꓜᏃ',
};
const LETTERS = new Map(
  Object.entries(LOOKALIKES).flatMap(([letter, signs]) => [...signs].map((one) => [one, letter])),
);

/** Accents; the vowel signs of other alphabets are more than that. */
const ACCENTS = /\p{Script=Inherited}+/gu;

/** What is left of a name for the eye: plain small letters, without accents, spaces and stops. */
export function shapeOf(name: string): string {
  const bare = name
    .normalize('NFKD')
    .replace(UNSEEN, '')
    .replace(ACCENTS, '')
    .replace(/[\p{P}\p{Z}\p{C}]+/gu, '');
  // Between capitals an I is itself, else it passes for an l.
  const written = bare === bare.toUpperCase() ? bare.replaceAll('I', 'i') : bare;
  return [...written]
    .map((sign) => LETTERS.get(sign) ?? sign)
    .join('')
    .toLowerCase()
    .replaceAll('rn', 'm')
    .replaceAll('vv', 'w');
}

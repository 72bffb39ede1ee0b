/**
 * Names that are new. Nobody may pass for somebody else, so they hold nothing that cannot be seen, and are compared by
 * their shape: two of the same shape can hardly be told apart on a screen.
 */

/** What no screen shows, but for the blank of Braille, which shows nothing either. */
const UNSEEN = /[\p{Default_Ignorable_Code_Point}\u2800]+/gu;
/** Halves of signs, which make a new one when what stands between them goes. */
const HALF = /\p{Cs}/gu;
/** More accents than this on one letter climb over the lines above it. */
const PILED = /(\p{M}{2})\p{M}+/gu;
/** The game writes "Noé · Valcendre" for a Noé of the other world. Between letters, as in Catalan, it is one of them. */
const DOT = /(?<!\p{L})[·•∙⋅‧ꞏ・]+|[·•∙⋅‧ꞏ・]+(?!\p{L})/gu;

/** A new name without unseen signs, with single spaces and at most two accents on a letter. */
export const newName = (typed: string): string =>
  typed
    .replace(HALF, ' ')
    .normalize('NFD')
    .replace(UNSEEN, '')
    .replace(PILED, '$1')
    .normalize('NFC')
    .replace(DOT, ' ')
    .replace(/[\p{C}\s]+/gu, ' ')
    .trim();

/** An emoji, also one that is made of several. */
const EMOJI =
  /\p{Extended_Pictographic}[\ufe0f\p{Emoji_Modifier}]?(?:\u200d\p{Extended_Pictographic}[\ufe0f\p{Emoji_Modifier}]?)*/gu;

/** The same for what nobody signs in with: its emoji stay whole. */
export function newTitle(typed: string): string {
  const firstOf = (emoji: string): string => String.fromCodePoint(emoji.codePointAt(0)!);
  // One that is newer than this server goes, and must not leave its place to another.
  const whole = (typed.match(EMOJI) ?? []).filter((emoji) => newName(firstOf(emoji)));
  return newName(typed.replace(EMOJI, firstOf)).replace(/\p{Extended_Pictographic}/gu, () => whole.shift()!);
}

export const hasLetter = (name: string): boolean => /\p{L}/u.test(name);

/** Letters and digits of which too many look like Latin ones to know them all. Greek and Russian ones are known. */
const FAR =
  /(?![\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\p{Script=Common}])[\p{L}\p{N}]/u;

/** Whether a name hides letters of a far alphabet among Latin ones. */
export const isMixed = (name: string): boolean => FAR.test(name) && /\p{Script=Latin}/u.test(name);

/** Letters of other alphabets, small capitals and digits, by the letter that they look like. */
const LOOKALIKES: Record<string, string> = {
  a: 'АаΑαɑᴀꓮᎪ',
  b: 'ВвЬьΒβʙꓐᏴßẞþ',
  c: 'СсᴄꓚᏟϲϹ',
  d: 'ԀԁᴅꓓᎠđĐÐꝺ',
  e: 'ЕеΕεᴇꓰᎬЄєҼҽɘ',
  f: 'Ϝϝꜰꓝ',
  g: 'ԌɡɢꓖᏀ',
  h: 'НнҺһΗʜꓧᎻħĦ',
  i: 'ІΙіιıɪꓲ',
  j: 'ЈјᴊꓙᎫ',
  k: 'КкΚκᴋꓗᏦ',
  l: 'ӀӏʟꓡᏞ1|∣│ǀłŁ',
  m: 'МмΜᴍꓟᎷ',
  n: 'ΝηПпɴꓠ',
  o: 'ОоΟοσᴏᴑꓳ0øØᲂꭤꝍ',
  p: 'РрΡρᴘꓑᏢ',
  q: 'Ԛԛ',
  r: 'ГгʀꓣᏒɼ',
  s: 'ЅѕꜱꓢᏚ',
  t: 'ТтΤτᴛꓔᎢŧŦƬƭ',
  u: 'υᴜꓴμ',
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

/** A star, a tick or a letter that is written like a stop makes nobody somebody else; strokes pass for an l. */
const TRIMMINGS = /(?:[\p{P}\p{Z}\p{C}\u02b0-\u02ff\ua700-\ua721\ua788-\ua78f]|(?![|∣│])\p{S})+/gu;

const withoutAccents = (name: string): string => name.normalize('NFKD').replace(UNSEEN, '').replace(ACCENTS, '');

/** What is left of a name for the eye: plain small letters, without accents, spaces and stops. */
export const shapeOf = (name: string): string =>
  [...withoutAccents(name).replace(TRIMMINGS, '')]
    .map((sign) => LETTERS.get(sign) ?? sign)
    .join('')
    .toLowerCase()
    .replaceAll('rn', 'm')
    .replaceAll('vv', 'w');

/** The shapes that a new name passes for: beside small letters an I looks like an l, and at a word's head an l like an I. */
export function guisesOf(name: string): [string, string, string] {
  const written = withoutAccents(name).replace(/[ІΙ]/g, 'I');
  const isCapital = written === written.toUpperCase();
  return [
    shapeOf(name),
    shapeOf(isCapital ? written : written.replaceAll('I', 'l')),
    shapeOf(written.replace(/(?<![\p{L}\p{N}])[l1|]/gu, 'I')),
  ];
}

/** Whether a new name can hardly be told from one that is known. */
export const posesAs = (name: string, known: string): boolean => guisesOf(name).includes(shapeOf(known));

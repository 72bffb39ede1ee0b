/** Codes that are shown once and typed by people: recovery codes and invitations. */
import { createHash, randomInt } from 'node:crypto';

/** No letter that looks like a digit. */
const SIGNS = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const GROUPS = 5;

/** 100 random bits in groups of four. */
export const newCode = (): string =>
  Array.from({ length: GROUPS }, () => Array.from({ length: 4 }, () => SIGNS[randomInt(SIGNS.length)]).join('')).join(
    '-',
  );

/** What was typed, without its spaces and dashes, and with the letters that were meant. */
export const readCode = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[\s\p{Pd}]/gu, '')
    .replaceAll('O', '0')
    .replace(/[IL]/g, '1');

/** Enough for what is random by itself and must be found again: tokens and invitations. */
export const digestOf = (secret: string): Buffer => createHash('sha256').update(secret).digest();

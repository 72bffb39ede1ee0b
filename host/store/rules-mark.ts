/** Which version of the city's rules this is: another price in a table makes another one. */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const SOURCES = fileURLToPath(new URL('../../classic/frontier/', import.meta.url));
/** The rules, or where the host was built to one piece, that piece. */
const RULES = existsSync(SOURCES) ? SOURCES : fileURLToPath(new URL('.', import.meta.url));
/** The screens judge no stored campaign. */
const ASIDE = /^(phone|art)\b|(panel|screens|renderer|\.test)\.ts$/;

function readMark(): string {
  const hash = createHash('sha256');
  for (const file of readdirSync(RULES, { recursive: true, encoding: 'utf8' }).toSorted())
    if (/\.[jt]s$/.test(file) && !ASIDE.test(file)) hash.update(readFileSync(RULES + file));
  return hash.digest('hex').slice(0, 12);
}

let mark: string | undefined;
export const rulesMark = (): string => (mark ??= readMark());

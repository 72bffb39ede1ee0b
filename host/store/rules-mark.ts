/** Which version of the city's rules this is: another price in a table makes another one. */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

/** The rules, or where the host was built to one piece, that piece. */
const [RULES] = ['../../classic/frontier/', '.']
  .map((folder) => fileURLToPath(new URL(folder, import.meta.url)))
  .filter((folder) => existsSync(folder)) as [string];
/** The screens judge no stored campaign. */
const ASIDE = /^(phone|art)\b|(panel|screens|renderer|\.test)\.ts$/;

let mark: string | undefined;

export function rulesMark(): string {
  if (mark) return mark;
  const hash = createHash('sha256');
  for (const file of readdirSync(RULES, { recursive: true, encoding: 'utf8' }).toSorted())
    if (/\.[jt]s$/.test(file) && !ASIDE.test(file)) hash.update(readFileSync(RULES + file));
  return (mark = hash.digest('hex').slice(0, 12));
}

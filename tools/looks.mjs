/** Looks that stand where nobody would search for them; the handbook tells where they belong. */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname } from 'node:path';
import postcss from 'postcss';
import { ROOT } from './install.mjs';

const WINDOWS = 'classic/windows.css';
const MEASURE = /width|height|aspect-ratio|orientation/;
const CITY = 'classic/frontier/';
const KIT = `${CITY}phone/kit`;
const LETTERS = /\.(?!varrow-)([a-z]{2,3})-/g;

const sheets = ['classic', 'front'].flatMap((folder) =>
  readdirSync(ROOT + folder, { recursive: true })
    .filter((file) => file.endsWith('.css'))
    .map((file) => `${folder}/${file.replaceAll('\\', '/')}`)
    .map((sheet) => ({ sheet, tree: postcss.parse(readFileSync(ROOT + sheet, 'utf8')) })),
);
const lineOf = (sheet, node) => `${sheet}:${node.source.start.line}`;

/** Windows that a sheet measures itself. */
function measured() {
  const faults = [];
  for (const { sheet, tree } of sheets)
    tree.walkAtRules('media', (window) => {
      if (MEASURE.test(window.params)) faults.push(`${lineOf(sheet, window)}  ${window.params}: name it in ${WINDOWS}`);
    });
  return faults;
}

/** Rules of the city that reach into another folder's looks. */
function reaching() {
  const rules = [];
  for (const { sheet, tree } of sheets.filter(({ sheet }) => sheet.startsWith(CITY)))
    tree.walkRules((rule) => {
      if (rule.parent.type === 'rule' || rule.parent.name?.endsWith('keyframes')) return;
      const folder = sheet.startsWith(KIT) ? KIT : dirname(sheet);
      for (const selector of rule.selectors) {
        const letters = [...selector.matchAll(LETTERS)].map(([, found]) => found);
        rules.push({ folder, selector, letters, line: lineOf(sheet, rule) });
      }
    });

  // Letters belong to the folder that dresses most of their classes.
  const counts = {};
  for (const { folder, letters } of rules)
    for (const own of letters) {
      counts[own] ??= {};
      counts[own][folder] = (counts[own][folder] ?? 0) + 1;
    }
  const homeOf = (letters) =>
    letters === 'vr' ? KIT : Object.entries(counts[letters]).toSorted(([, a], [, b]) => b - a)[0][0];

  return rules
    .filter(({ folder, selector, letters }) => {
      const homes = letters.map(homeOf);
      if (folder === KIT) return homes.some((home) => home !== KIT);
      // A scene is its room's own.
      return homes.length > 0 && !homes.includes(folder) && !selector.includes('[data-scene');
    })
    .map(({ line, selector }) => `${line}  ${selector.replace(/\s+/g, ' ')}: another folder’s looks`);
}

export const strayLooks = () => [...measured(), ...reaching()];

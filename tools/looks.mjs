/** Looks that stand where nobody would search for them; the handbook tells where they belong. */
import { readdirSync, readFileSync } from 'node:fs';
import postcss from 'postcss';
import { ROOT } from './install.mjs';

const WINDOWS = 'classic/windows.css';
const MEASURE = /width|height|aspect-ratio|orientation/;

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

export { measured as strayLooks };

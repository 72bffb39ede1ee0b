/*
 * Checks the estimate's lines by position, each case overriding some usual values.
 */
import { expect, it } from 'vitest';
import { estimate, type Field } from './budget.ts';

const measured = { state: 3771.4625, city: 1600.625, copy: 112271360, db: 114184192 };
const usual: Record<Field, number> = {
  users: 10,
  city: 50,
  hours: 4,
  watts: 25,
  kwh: 0.12,
  base: 0,
  included: 0,
  over: 0,
  copies: 7,
  storage: 0,
};

// Usual electricity: 25 W × 24 h × 30 days = 18 kWh, at 0.12 gives 2.16. The surplus case adds
// 5.02 − 2 = 3.02 of traffic, 0.9 × 2 = 1.8 and 5, hence 11.98.
it.each([
  ['the usual values', {}, ['5,02 Go/mois · 0,09 Mbit/s', '0,9 Go', 'Électricité 2,16 $', '2,16 $ CA']],
  ['more included than used', { included: 10, over: 5 }, ['5,02', '0,9', 'Trafic 0 $', '2,16 $']],
  [
    'a paid surplus',
    { included: 2, over: 1, storage: 2, base: 5 },
    ['5,02', '0,9', 'Trafic 3,02 $ · Stockage 1,8 $ · Hébergement 5 $', '11,98 $'],
  ],
])('adds up %s', (_name, fields, parts) => {
  const lines = estimate(measured, { ...usual, ...fields });
  parts.forEach((part, i) => expect(lines[i]!.replace(/\s/g, ' ')).toContain(part));
});

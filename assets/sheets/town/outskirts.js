/** The twelve districts outside the walls: restored, splendid and lost. */
import { district } from '../../kit/town/outskirts.js';
import { BUILDING } from '../../studio/stages.js';

const all = (state) => ({
  columns: 4,
  rows: 3,
  stage: { ...BUILDING, width: 3.85, ground: 0.75, reach: 3 },
  cells: Array.from({ length: 12 }, (_, i) => (m) => district(m, i, state)),
});

export const sheets = { outskirts: all(0), 'outskirts-elite': all(1), 'outskirts-lost': all(-1) };

/** The monuments of the town. */
import { MONUMENTS } from '../../kit/town/monuments.js';
import { BUILDING } from '../../studio/stages.js';

/**
 * The spread comes first, so width, ground and reach here win over BUILDING's own.
 */
export const sheets = {
  landmarks: {
    columns: 4,
    rows: 3,
    stage: { ...BUILDING, width: 3.75, ground: 0.7, reach: 3 },
    cells: MONUMENTS,
  },
};

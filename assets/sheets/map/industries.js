/** Industry out on the strategic map: quarry, two power stations, refinery, laboratory. */
import { crystalRefinery } from '../../kit/town/crystal-refinery.js';
import { laboratory } from '../../kit/town/laboratory.js';
import { power } from '../../kit/town/power.js';
import { quarry } from '../../kit/town/quarry.js';
import { BUILDING } from '../../studio/stages.js';

export const sheets = {
  industries: {
    columns: 5,
    stage: BUILDING,
    cells: [quarry[0], power[0], power[1], crystalRefinery[1], laboratory[1]],
  },
};

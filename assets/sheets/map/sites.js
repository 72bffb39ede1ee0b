/** The minor sites of the map: a column for each kind, a row for each climate. */
import { planted } from '../../kit/sites.js';
import { BUILDING } from '../../studio/stages.js';

/** Where plants stand beside each kind, out of its way. */
const KINDS = {
  fort: [],
  farm: [[1.12, -0.32, 0.46]],
  mine: [[-0.62, 0.88, 0.42]],
  relay: [
    [-0.95, 0.25, 0.52],
    [0.5, -0.95, 0.5],
  ],
  ruins: [[-0.5, 1.02, 0.4]],
  lair: [],
};

export const sheets = {
  'districts-map': {
    columns: 6,
    rows: 3,
    stage: { ...BUILDING, width: 3.5, ground: 0.72, reach: 2.6, centre: [0, 0.8, 0], contour: 0.75, shadowMap: 512 },
    cells: ['temperate', 'snow', 'desert'].flatMap((climate) =>
      Object.entries(KINDS).map(([kind, plants]) => planted(kind, climate, plants)),
    ),
  },
};

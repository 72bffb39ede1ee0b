/** The six first buildings in four tiers, and the headquarters through the eras. */
import { barracks } from '../../kit/town/barracks.js';
import { foundry } from '../../kit/town/foundry.js';
import { greenhouses } from '../../kit/town/greenhouses.js';
import { headquarters, trophyOrnament } from '../../kit/town/headquarters.js';
import { infirmary } from '../../kit/town/infirmary.js';
import { laboratory } from '../../kit/town/laboratory.js';
import { BUILDING } from '../../studio/stages.js';

const tier = (first, level) => ({
  columns: 3,
  rows: 2,
  cell: 320,
  stage: BUILDING,
  cells: [first, ...[barracks, foundry, laboratory, greenhouses, infirmary].map((building) => building[level])],
});

export const sheets = {
  village: tier(headquarters.camp, 0),
  upgrades: tier(headquarters.keep, 1),
  /* No headquarters here: the town sets this cup beside buildings of the highest level. */
  'village-elite': tier(trophyOrnament, 2),
  /* The spire was built for the taller cells of `eras`. */
  'village-ascended': tier((m) => m.at(0, 0, 0, { scale: [1, 0.8, 1] }, headquarters.crystalCapital), 3),
  eras: {
    columns: 3,
    rows: 2,
    cell: 384,
    stage: { ...BUILDING, ground: 0.73, width: 6.1 },
    cells: [
      headquarters.fortifiedCamp,
      headquarters.industrialOutpost,
      headquarters.citadel,
      headquarters.solarMetropolis,
      headquarters.crystalCapital,
      headquarters.orbitalPalace,
    ],
  },
};

/** The eight buildings of the works in three tiers. */
import { BUILDING } from '../../studio/stages.js';
import { airfield } from '../../kit/town/airfield.js';
import { armourPlant } from '../../kit/town/armour-plant.js';
import { constructionOffice } from '../../kit/town/construction-office.js';
import { crystalRefinery } from '../../kit/town/crystal-refinery.js';
import { heroInstitute } from '../../kit/town/hero-institute.js';
import { infantrySchool } from '../../kit/town/infantry-school.js';
import { tacticalCentre } from '../../kit/town/tactical-centre.js';
import { vault } from '../../kit/town/vault.js';

/**
 * The order here is the order of the cells in all three sheets, and eight entries fill the four by
 * two grid.
 */
const BUILDINGS = [
  constructionOffice,
  infantrySchool,
  armourPlant,
  airfield,
  tacticalCentre,
  heroInstitute,
  crystalRefinery,
  vault,
];

/**
 * Takes the same level from each building, so every entry of BUILDINGS needs a drawing at 0, 1 and
 * 2; a missing one would leave undefined in its cell.
 */
const tier = (level) => ({
  columns: 4,
  rows: 2,
  cell: 320,
  stage: BUILDING,
  cells: BUILDINGS.map((building) => building[level]),
});

export const sheets = { works: tier(0), 'works-elite': tier(1), 'works-ascended': tier(2) };

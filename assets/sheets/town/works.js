/** The eight buildings of the works in three tiers. */
import { airfield, armourPlant, infantrySchool, tacticalCentre } from '../../kit/town/forces.js';
import { constructionOffice, crystalRefinery, heroInstitute, vault } from '../../kit/town/treasures.js';
import { BUILDING } from '../../studio/stages.js';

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

const tier = (level) => ({
  columns: 4,
  rows: 2,
  cell: 320,
  stage: BUILDING,
  cells: BUILDINGS.map((building) => building[level]),
});

export const sheets = { works: tier(0), 'works-elite': tier(1), 'works-ascended': tier(2) };

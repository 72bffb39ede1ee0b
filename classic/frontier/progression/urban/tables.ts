import type { BuildingId } from '../../ground/vocabulary.ts';

/** Plot centres stand on both axes from the first to the last of these cells of the town grid. */
export const GRID_MIN = 2;
export const GRID_MAX = 26;

/** A plot covers this many cells each way: two centres must lie at least that far apart on one axis. */
export const FOOTPRINT = 4;

/** Saved layouts of a town. The index behind the last one names the layout before the last load. */
export const PLANS = 3;

export type LinkId = 'food' | 'metal' | 'speed' | 'walls' | 'study' | 'build' | 'train' | 'burst';

/** Two buildings, then the link's name and its effect, each in French and English. */
type Link = [a: BuildingId, b: BuildingId, fr: string, en: string, effectFr: string, effectEn: string];

/** The neighbourhood links. No building belongs to two of them. */
export const links: Record<LinkId, Link> = {
  food: ['mill', 'market', 'Marché couvert', 'Covered market', 'Production de rations', 'Food production'],
  metal: ['foundry', 'quarry', 'Forges', 'Foundries', 'Production de métal', 'Metal production'],
  speed: ['depot', 'garage', 'Relais routier', 'Road depot', 'Vitesse des nouvelles marches', 'New march speed'],
  walls: ['hq', 'walltower', 'Enceinte', 'Ramparts', 'Points de défense des remparts', 'Wall defence points'],
  study: ['lab', 'academy', 'Campus', 'Campus', 'Vitesse des nouvelles recherches', 'New research speed'],
  build: [
    'workshop',
    'power',
    'Parc industriel',
    'Industrial park',
    'Vitesse des nouveaux chantiers',
    'New construction speed',
  ],
  train: [
    'barracks',
    'hospital',
    'École de recrues',
    'Recruit school',
    'Vitesse de formation des recrues',
    'Recruit training speed',
  ],
  burst: [
    'radar',
    'hangar',
    'Centre de coordination',
    'Coordination centre',
    'Puissance du pouvoir de groupe sur la route',
    'Road group skill power',
  ],
};

/** Paid once per link. */
export const price = { food: 75, metal: 75, cores: 2, seconds: 0, hq: 1 };

/** Two linked buildings count as neighbours up to this squared distance. */
export const REACH = 36;

import { inTurn } from '../../../shared/arithmetic.ts';
import { mix } from '../../../shared/random-stream.ts';
import { CAPITAL, center, COLUMNS, SECTORS } from '../../ground/geometry.ts';
import { about, type World } from '../record.ts';

/** What never changes about a sector. */
interface LandFacts {
  id: number;
  x: number;
  y: number;
  /** Type of the site, " · " and its own name. */
  name: string;
  /** 1 to 25: five columns by four rows of sectors each. */
  region: number;
  resource: string;
  /** Gold an hour. */
  rate: number;
}

/** Rates that the map's list of objectives goes by. */
const REGIONAL_CAPITAL_RATE = 600;
export const FORTRESS_RATE = 500;

const RESOURCES = ['Métal', 'Nourriture', 'Science', 'Cristaux', 'Vestiges', 'Carburant', 'Énergie'] as const;

/** Ordinary sites; the first ones are more frequent. */
const SITES = [
  { type: 'Mine', resource: 'Métal', rate: 80 },
  { type: 'Ferme', resource: 'Nourriture', rate: 70 },
  { type: 'Ferme', resource: 'Nourriture', rate: 80 },
  { type: 'Mine', resource: 'Métal', rate: 90 },
  { type: 'Centrale', resource: 'Énergie', rate: 110 },
  { type: 'Raffinerie', resource: 'Carburant', rate: 100 },
  { type: 'Laboratoire', resource: 'Science', rate: 120 },
  { type: 'Ruines', resource: 'Vestiges', rate: 100 },
  { type: 'Varrow stabilisée', resource: 'Cristaux', rate: 140 },
] as const;

/** 50 beginnings and ten ends give each of the 500 sectors a name of its own. */
const BEGINNINGS = (
  'Aigre Ambre Arde Aube Basse Belle Bise Blanche Brume Brune Cendre Claire Corne Creuse Dore Épine Esse Fauve Ferre ' +
  'Froide Gaude Gente Givre Grande Grave Haute Houle Jaune Lierre Longue Lune Male Mire Morte Neuve Noire Onde Orge ' +
  'Ourse Pierre Plume Rase Ronce Rousse Sable Saule Sombre Souche Tourbe Verte'
).split(' ');
const ENDS = ['mont', 'val', 'combe', 'rive', 'fosse', 'garde', 'lande', 'roche', 'bourg', 'croix'];

export const column = (id: number): number => (id - 1) % COLUMNS;
const row = (id: number): number => Math.floor((id - 1) / COLUMNS);

/** The land's own name, without its type. */
export function landName(id: number): string {
  // 173 has no common divisor with 500, so neighbours differ and no name comes twice.
  const n = (id * 173) % SECTORS;
  return `${inTurn(BEGINNINGS, n)}${ENDS[Math.floor(n / BEGINNINGS.length)]}`;
}

/** What tells the maps apart. */
interface Plan {
  /** Regions by number that have a capital of their own, and those with a fortress. */
  capitals: readonly number[];
  fortresses: readonly number[];
  /** Gold an hour of the world's capital, and of an ordinary site beside its own rate. */
  crown: number;
  share: number;
  /** Soldiers who hold a regional capital or a fortress while no alliance does. */
  wardens: number;
}

const CENTRAL_REGION = 13;
const REGIONS = Array.from({ length: 25 }, (_, i) => i + 1);

/**
 * The first worlds had strongholds everywhere. Where they are rare and rich, they are worth a war; they lie so far apart,
 * and on dry land, that no alliance holds them all.
 */
const RARE = { capitals: [1, 5, 16, 25], fortresses: [2, 4, 6, 15, 19, 22], crown: 700, share: 0.6 };
const PLANS: readonly Plan[] = [
  {
    capitals: REGIONS.filter((region) => region !== CENTRAL_REGION),
    fortresses: REGIONS,
    crown: 900,
    share: 1,
    wardens: 0,
  },
  { ...RARE, wardens: 0 },
  // A newcomer is no match for them, a few friends are.
  { ...RARE, wardens: 150 },
];

const regionOf = (id: number): number => Math.floor(row(id) / 4) * 5 + Math.floor(column(id) / 5) + 1;

function site(
  id: number,
  { capitals, fortresses, crown, share }: Plan,
): { type: string; resource: string; rate: number } {
  const resource = inTurn(RESOURCES, id * 11);
  if (id === CAPITAL) return { type: 'Capitale mondiale', resource: 'Énergie', rate: crown };
  const [x, y] = [column(id) % 5, row(id) % 4];
  const region = regionOf(id);
  if (x === 2 && y === 1 && capitals.includes(region)) {
    return { type: 'Capitale régionale', resource, rate: REGIONAL_CAPITAL_RATE };
  }
  if (x === 4 && y === 2 && fortresses.includes(region)) return { type: 'Forteresse', resource, rate: FORTRESS_RATE };
  const ordinary = inTurn(SITES, mix(id));
  return { ...ordinary, rate: 10 * Math.round((ordinary.rate * share) / 10) };
}

/** All maps that worlds have begun with: sectors in the order of their numbers, sector n at n − 1. */
export const MAPS: readonly (readonly LandFacts[])[] = PLANS.map((plan) =>
  Array.from({ length: SECTORS }, (_, i) => {
    const id = i + 1;
    const { type, resource, rate } = site(id, plan);
    return { id, ...center(id), name: `${type} · ${landName(id)}`, region: regionOf(id), resource, rate };
  }),
);

/** The map of new worlds. Whoever plays keeps the one that their world began with. */
export const LATEST_MAP = MAPS.length - 1;

export const factsOf = (world: World): readonly LandFacts[] => MAPS[about(world).map]!;
export const factsAt = (world: World, sector: number): LandFacts => factsOf(world)[sector - 1]!;

/** Soldiers of its own that a land has while no alliance holds it. */
export const wardensOf = (world: World, sector: number): number =>
  sector !== CAPITAL && factsAt(world, sector).rate >= FORTRESS_RATE ? PLANS[about(world).map]!.wardens : 0;

/** The world's capital, and strongholds that nobody takes alone. */
export const isPrize = (world: World, sector: number): boolean => sector === CAPITAL || wardensOf(world, sector) > 0;

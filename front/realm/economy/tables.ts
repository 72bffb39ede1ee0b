import { CRATE, TOOL_MINUTES } from '../../../shared/city-numbers.ts';
import { FEWER } from '../../economy/tables.ts';
import type { Goods } from '../city/city.ts';
import type { ChestId, Contents, ItemId, ToolId } from './content.ts';

// Items ---------------------------------------------------------------------------------------------------------------

export interface Item {
  name: string;
  description: string;
  /** Absent for tools. */
  contents?: Contents;
}

export const TOOLS: Record<ToolId, Item> = {
  build: { name: 'Sifflet de chantier', description: `Retire jusqu’à ${TOOL_MINUTES} min à un chantier` },
  study: { name: 'Notes de terrain', description: `Retire jusqu’à ${TOOL_MINUTES} min à une recherche` },
  module: { name: 'Kit d’équipement', description: 'Améliore un équipement de 1 niveau' },
  ration: {
    name: 'Caisse de ravitaillement',
    description: `${CRATE.food} vivres et ${CRATE.metal} métal pour ta cité`,
  },
};

export const CHESTS: Record<ChestId, string> = {
  common: 'Coffre de route',
  rare: 'Coffre rare',
  epic: 'Coffre épique',
};

const counted = (n: number, one: string, many: string): string[] => (n ? [`${n} ${n > 1 ? many : one}`] : []);

export function describe({ gold, tickets, ration, module }: Contents): string {
  const parts = [
    ...counted(gold, 'or', 'or'),
    ...counted(tickets, 'billet de recrutement', 'billets de recrutement'),
    ...counted(ration, 'caisse de ravitaillement', 'caisses de ravitaillement'),
    ...counted(module, 'kit d’équipement', 'kits d’équipement'),
  ];
  return parts.length > 1 ? `${parts.slice(0, -1).join(', ')} et ${parts.at(-1)}` : (parts[0] ?? 'Vide');
}

/** Gifts of seven days in a row; a missed day moves nothing. */
export const CALENDAR: readonly ItemId[] = ['build', 'ration', 'study', 'common', 'build', 'rare', 'epic'];

export const GOODS: Record<keyof Goods, string> = {
  food: 'Vivres',
  metal: 'Métal',
  cores: 'Cristaux',
  tickets: 'Billets de recrutement',
};

// Expeditions ---------------------------------------------------------------------------------------------------------

export const ROLES = ['Cartographe', 'Géologue', 'Sentinelle', 'Secouriste', 'Anomaliste', 'Logisticien'] as const;
/** Whoever begins favours the first route, the only one that is open. */
export const FIRST_ROLE = 1;

/** What each rank of a talent adds; the last one shortens the rest, minutes. */
export const TALENTS = [
  { name: 'Négoce', gold: 1, merit: 0, rest: 0 },
  { name: 'Prestige', gold: 0, merit: 1, rest: 0 },
  { name: 'Marche forcée', gold: 0, merit: 0, rest: 1 },
] as const;

/** Titles by the command's level. */
export const TITLES: readonly [level: number, title: string][] = [
  [40, 'Légende des routes'],
  [28, 'Doyen des convois'],
  [20, 'Maître des horizons'],
  [14, 'Stratège des pistes'],
  [9, 'Capitaine d’expédition'],
  [5, 'Guide de marche'],
  [1, 'Novice des pistes'],
];

/** What the gains of a day's sorties are multiplied by, after each number of `FEWER`. */
const SHARES = [1, 0.5, 0.25];
export const shareOf = (sorties: number): number => SHARES[FEWER.filter((n) => sorties >= n).length]!;

/** Price and minutes of cartography's next level. */
export const cartography = (level: number): { cost: number; minutes: number } => ({
  cost: 60 * (level + 1),
  minutes: 15 * (level + 1),
});

export interface Theme {
  id: string;
  name: string;
  hue: number;
}

export const FIRST_THEME: Theme = { id: 'ember', name: 'Braise', hue: 36 };
/** Colours that stars unlock, in the order of their numbers of stars. */
export const STAR_THEMES: readonly Theme[] = [
  { id: 'dawn', name: 'Aube', hue: 342 },
  { id: 'lagoon', name: 'Lagune', hue: 172 },
  { id: 'orchard', name: 'Verger', hue: 96 },
  { id: 'lavender', name: 'Lavande', hue: 262 },
  { id: 'coral', name: 'Corail', hue: 10 },
  { id: 'azure', name: 'Azur', hue: 208 },
  { id: 'comet', name: 'Comète', hue: 300 },
];

/** Names and colours of what is bought in simulation; each brings a banner of its colour. */
export const OFFERS: Record<string, { name: string; hue: number }> = {
  welcome: { name: 'Coffret de bienvenue', hue: 48 },
  month: { name: 'Mois des lanternes', hue: 28 },
  city: { name: 'Couleurs de la cité', hue: 150 },
  army: { name: 'Étendard des régiments', hue: 0 },
  portrait: { name: 'Cadre d’officier', hue: 222 },
  light: { name: 'Lumière du nord', hue: 186 },
  set: { name: 'Collection des dunes', hue: 60 },
  pass: { name: 'Passe premium', hue: 42 },
};

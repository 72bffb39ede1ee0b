import { inTurn } from '../../../shared/arithmetic.ts';

/** How a simulated commander plays. */
export const BEHAVIOURS = [
  'casual',
  'regular',
  'intensive',
  'industrial',
  'scientist',
  'explorer',
  'conqueror',
  'collaborative',
  'inactive',
] as const;
export type Behaviour = (typeof BEHAVIOURS)[number];

/** What an administrator can ask for: one behaviour, or all of them in turn. */
export const PROFILES = ['mixed', ...BEHAVIOURS] as const;
export type PopulationProfile = (typeof PROFILES)[number];

/** The mix of a living world: most play now and then, a few a lot, some have left. */
export const MIX: readonly Behaviour[] = [
  'regular',
  'casual',
  'conqueror',
  'collaborative',
  'regular',
  'explorer',
  'industrial',
  'casual',
  'scientist',
  'intensive',
  'regular',
  'inactive',
];

/** How often each acts on a day, and what its headquarters gains a week at the start. */
export const RHYTHM: Record<Behaviour, { acts: number; growth: number }> = {
  casual: { acts: 3, growth: 1 },
  regular: { acts: 7, growth: 2 },
  intensive: { acts: 16, growth: 4 },
  industrial: { acts: 7, growth: 4 },
  scientist: { acts: 7, growth: 3 },
  explorer: { acts: 10, growth: 2 },
  conqueror: { acts: 12, growth: 3 },
  collaborative: { acts: 10, growth: 2 },
  inactive: { acts: 0, growth: 0 },
};

/** Those who play a lot do so at five paces, acts a day: whoever races for merit finds somebody to overtake. */
const PACES = [14, 19, 24, 29, 32];

/** How often this commander acts on a day. */
export const actsOf = (id: number, behaviour: Behaviour): number =>
  behaviour === 'intensive' ? inTurn(PACES, Math.floor(id / MIX.length)) : RHYTHM[behaviour].acts;

/** Share of an hour's usual activity, by hour of the day: people sleep. */
export const WAKING = [
  0.3, 0.2, 0.1, 0.1, 0.1, 0.2, 0.5, 0.8, 1, 1, 1, 1.1, 1.4, 1.2, 1, 1, 1.1, 1.3, 1.5, 1.7, 1.8, 1.7, 1.3, 0.7,
] as const;

export const FIRST_NAMES =
  'Alix Anouk Aubin Basile Bérénice Blaise Brune Capucine Célian Clovis Corentin Cyriaque Diane Édern Éloi Elsa ' +
  'Émeric Fantine Faustin Flore Gaspard Gaëlle Géraud Gildas Hélie Hermine Ignace Inès Isaure Jacinthe Joachim ' +
  'Jorane Judith Katel Lazare Léonie Lise Lubin Maëlle Magali Malo Marceau Mathurin Mélisande Merlin Milo Nadège ' +
  'Naël Ninon Noé Octave Odile Ombeline Oriane Pacôme Perrine Philéas Quentin Raoul Régine Rémi Roxane Sabin ' +
  'Salomé Séverin Sidoine Solène Suzon Tancrède Théa Thibault Tiphaine Ulysse Ursule Valère Violette Wilfrid Yaël ' +
  'Yvain Zélie';

export const SECOND_NAMES =
  'Ambre Aubépin Bastion Bourrasque Brandon Brisefer Cendre Charbon Comète Corail Crépin Dune Écluse Embrun Épine ' +
  'Fanal Ferrand Forge Fougère Givre Grisaille Havre Horizon Lanterne Laurier Lierre Marais Mistral Nocturne Orage ' +
  'Ormeau Pavois Quartz Ronce Sablon Sillage Tempête Tisane Tourbe Vigie';

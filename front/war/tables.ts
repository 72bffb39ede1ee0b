/** Names and pictures of the weekly war. Its phases and story come from the server (`realm/war/view.ts`, `tables.ts`). */
export const DAYS = ['Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi', 'Dimanche'];
export const FRIDAY = 5;
export const SATURDAY = 6;
export const SUNDAY = 7;

/** What the containment's score is made of, percent, and how many orders it expects of each reference member. */
export const SCORE = { average: 60, final: 25, operations: 15 };
export const EXPECTED = 15;
/** Percent that a season's technology adds to every order. */
export const TECHNOLOGY = 15;
/** A season lasts so many weeks, each with a war of so many rounds on Saturday. */
export const WEEKS = 6;
export const ROUNDS = 4;
export const ROUND_HOURS = 6;
/** Percent that the invader's way in adds to its power there. */
export const ENTRY = 10;
/** Soldiers that one order can send, and the most power that they add. */
export const LARGEST_ORDER = 50;
export const MOST_POWER = 10;
/** Operations from Monday to Friday that make a reference member: one day's. */
export const ENLISTED = 3;
/** Reference members for each point of power that everybody else may add to a round. */
export const HOSTS = 5;
/** Merit for each operation and engagement. */
export const MERIT = 1;
/** Weeks that the common objective's card looks back on. */
export const PAST = 6;
/** Sunday's gold: for everybody who took part, for the victory, and when two members of an alliance took part. */
export const SPOILS = { all: 20, victory: 10, together: 10 };

/** Bands of a world's infection; single sites have others. */
const BANDS: [from: number, name: string][] = [
  [0, 'Maîtrisée'],
  [10, 'Créatures'],
  [25, 'Contamination régionale'],
  [40, 'Perturbations locales'],
  [60, 'Boss majeurs'],
  [80, 'Crise dimensionnelle'],
];

export const bandName = (infection: number): string =>
  BANDS.findLast(([from]) => infection >= from)?.[1] ?? BANDS[0]![1];

export const ICONS: Record<string, [sheet: string, columns: number, rows: number, cell: number]> = {
  book: ['ui-icons', 4, 4, 9],
  army: ['ui-icons', 4, 4, 7],
  trophy: ['ui-icons', 4, 4, 4],
  science: ['ui-icons', 4, 4, 6],
  chest: ['ui-icons', 4, 4, 5],
  survey: ['ui-icons', 4, 4, 10],
  gift: ['supplies', 4, 2, 7],
  supply: ['props', 4, 3, 4],
  repair: ['supplies', 4, 2, 2],
  own: ['crests', 3, 2, 1],
  rival: ['crests', 3, 2, 4],
  merit: ['crests', 3, 2, 0],
  relay: ['landmarks', 4, 3, 0],
  gate: ['landmarks', 4, 3, 6],
  fort: ['capitals', 3, 3, 7],
  capital: ['capitals', 3, 3, 4],
  tech: ['research', 4, 4, 10],
  boss: ['titans', 3, 1, 2],
  relic: ['relics', 4, 3, 8],
};

/** Icons of the four objectives, in their order. */
export const OBJECTIVE_ICONS = ['relay', 'gate', 'fort', 'capital'];

const JOB_ICONS = ['survey', 'science', 'supply'];

/** The icon of what a button of the war does. */
export function actionIcon({ kind, slot }: { kind: string; slot?: number }): string {
  if (kind === 'event') return JOB_ICONS[Number(slot) % 3] ?? 'book';
  return ['tech', 'boss', 'repair'].includes(kind) ? kind : 'book';
}

/** Why somebody who fights for another world this week has nothing to do in this one. */
export const servesElsewhere = (world: string): string => `Cette semaine, tu sers déjà ${world} dans cette guerre.`;
